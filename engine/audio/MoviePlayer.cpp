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

Ref<Texture> MoviePlayer::Picture() const {
  Ref<Texture> seen;
  if (movie)
    for (const Movie::Still& still : movie->Stills())
      if (still.time <= time) seen = still.picture;
  return seen;
}

void MoviePlayer::Show() const {
  float brightness = 1;
  std::string_view term;
  for (const Movie::Still& still : movie->Stills()) {
    if (movie->Dip() > 0) brightness = std::min(brightness, std::abs(time - still.time) / movie->Dip());
    if (still.time <= time) term = still.subtitle;
  }
  if (const Ref<RawImage> screen = GetComponent<RawImage>()) {
    screen->SetTexture(Picture());
    screen->SetColor({brightness, brightness, brightness, 1});
  }
  if (!subtitle) return;
  subtitle->SetText(term.empty() ? "" : Localize(term));
  subtitle->SetColor(subtitle->Color().WithAlpha(brightness));
}

void MoviePlayer::OnFrame() {
  if (status != MovieStatus::Playing || isPaused) return;
  time += Clock::RealFrameTime();
  Show();
  if (time < movie->Length()) return;
  sound.Stop();
  status = MovieStatus::PlayEnd;
}

}  // namespace Engine
