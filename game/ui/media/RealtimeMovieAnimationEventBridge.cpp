/*
 * Passes the calls of animation clips on as scene messages and keeps no state between them.
 */
#include "game/ui/media/RealtimeMovieAnimationEventBridge.h"

#include "engine/core/Methods.h"
#include "game/foundation/events/Media.h"

namespace Radez::QV::Media {

REGISTER(RealtimeMovieAnimationEventBridge)
METHODS(RealtimeMovieAnimationEventBridge, 字幕を表示する, 音声を再生する, ムービーの終了)

void RealtimeMovieAnimationEventBridge::字幕を表示する(const std::string& text, float duration) {
  std::string lines = text;
  // Resumes at the replaced spot. In a, backslash, n, b the pair at index 1 becomes one line
  // break; the search goes on from 1 and finds no more.
  for (auto at = lines.find("\\n"); at != std::string::npos; at = lines.find("\\n", at)) lines.replace(at, 2, "\n");
  Events::Media::Subtitle::Get(lines, duration).PublishScene();
}

void RealtimeMovieAnimationEventBridge::音声を再生する(const std::string& cueName) {
  Events::Media::PlaySound::Get(cueName).PublishScene();
}

void RealtimeMovieAnimationEventBridge::ムービーの終了() { Events::Media::MoviePlaybackFinished::Get().PublishScene(); }

}  // namespace Radez::QV::Media
