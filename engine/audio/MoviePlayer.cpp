/*
 * Plays a movie as a timeline of shots with one sound beside it. Start loads the movie if Prepare
 * has not, and from then on OnFrame adds real time, lets Show pick the shot and its brightness,
 * and ends at the movie's length. CutTo swaps the stage, and the last stage stays until the player
 * is destroyed.
 */
#include "engine/audio/MoviePlayer.h"

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/ui/Graphic.h"

namespace Engine {

REGISTER(Movie)
REGISTER(MoviePlayer)

void MoviePlayer::Prepare() {
  status = MovieStatus::Preparing;
  movie = BuiltIn::Load<Movie>(file);
  if (movie) return;
  Log::Warn("There is no movie {0}", file);
  status = MovieStatus::Error;
}

void MoviePlayer::Start() {
  if (!movie) Prepare();
  if (!movie) return;
  time = 0;
  status = MovieStatus::Playing;
  if (movie->CueName().empty()) return;
  const Ref<SoundSource> source = GetComponent<SoundSource>() ? GetComponent<SoundSource>() : AddComponent<SoundSource>();
  source->SetCueSheet(movie->CueSheet());
  source->SetCueName(movie->CueName());
  sound = source->Play();
}

void MoviePlayer::Stop() {
  sound.Stop();
  status = MovieStatus::Stopped;
}

void MoviePlayer::OnDestroyed() {
  sound.Stop();
  if (stage) Destroy(stage);
}

void MoviePlayer::Show() {
  const std::vector<Movie::Shot>& shots = movie->Shots();
  // The first shot later than now; the one before it is showing. Until the first shot's time has
  // come, nothing changes.
  const auto next = std::ranges::upper_bound(shots, time, {}, &Movie::Shot::time);
  if (next == shots.begin()) return;
  const Movie::Shot& shot = *std::prev(next);
  if (shown != &shot) CutTo(shot);
  // Seconds to the nearer cut, behind or ahead. With a dip of 0.5 and a shot from 4 to 10, second
  // 9.8 gives 0.2, so a brightness of 0.4 and a veil of 0.6.
  const float toCut =
      next == shots.end() ? time - shot.time : std::min(time - shot.time, next->time - time);  // the end is the scene's affair
  const float brightness = movie->Dip() > 0 ? std::clamp(toCut / movie->Dip(), 0.0f, 1.0f) : 1;
  if (veil) veil->SetColor(veil->Color().WithAlpha(1 - brightness));
  if (subtitle) subtitle->SetColor(subtitle->Color().WithAlpha(brightness));
}

void MoviePlayer::CutTo(const Movie::Shot& shot) {
  // Points into the movie's own list, so the movie must be held as long as this is compared.
  shown = &shot;
  if (stage) {
    stage->SetActive(false);
    Destroy(stage);
  }
  stage = shot.stage ? Instantiate(shot.stage) : nullptr;
  if (subtitle) subtitle->SetText(shot.subtitle.empty() ? "" : Localize(shot.subtitle));
}

void MoviePlayer::OnFrame() {
  if (status != MovieStatus::Playing || isPaused) return;
  time += Clock::RealFrameTime();
  // Shown before the end is tested, so that the last frame is still drawn.
  Show();
  if (time < movie->Length()) return;
  sound.Stop();
  status = MovieStatus::PlayEnd;
}

}  // namespace Engine
