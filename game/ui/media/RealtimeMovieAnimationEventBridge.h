#pragma once
#include "engine/core/Component.h"

namespace Radez::QV::Media {

// Stands on what a movie animates. The clips call these methods at their moments, by these very names, and the scene hears of it.
class RealtimeMovieAnimationEventBridge : public Engine::Component {
public:
  void 字幕を表示する(const std::string& text, float duration);  // shows a subtitle; "\n" written in two characters breaks the line
  void 音声を再生する(const std::string& cueName);               // plays a sound
  void ムービーの終了();                                         // the movie has ended
};

}  // namespace Radez::QV::Media
