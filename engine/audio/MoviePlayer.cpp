#include "engine/audio/MoviePlayer.h"

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

REGISTER(Movie)
REGISTER(MoviePlayer)

const ClassInfo* MoviePlayer::NeededTransform() const { return &ClassOf<RectTransform>(); }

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

void MoviePlayer::Show() {
  const std::vector<Movie::Shot>& shots = movie->Shots();
  const auto next = std::ranges::upper_bound(shots, time, {}, &Movie::Shot::time);
  if (next == shots.begin()) return;
  const Movie::Shot& shot = *std::prev(next);
  const float end = next == shots.end() ? movie->Length() : next->time;
  const float toCut = next == shots.end() ? time - shot.time : std::min(time - shot.time, end - time);  // the end is the scene's affair
  const float brightness = movie->Dip() > 0 ? std::min(toCut / movie->Dip(), 1.0f) : 1;
  for (std::size_t i = 0; i < std::max(shot.layers.size(), sheets.size()); ++i)
    ShowLayer(i, i < shot.layers.size() ? &shot.layers[i] : nullptr, (time - shot.time) / (end - shot.time), brightness);
  if (!subtitle) return;
  subtitle->SetText(shot.subtitle.empty() ? "" : Localize(shot.subtitle));
  subtitle->SetColor(subtitle->Color().WithAlpha(brightness));
}

void MoviePlayer::ShowLayer(std::size_t number, const Movie::Layer* layer, float share, float brightness) {
  if (number == sheets.size()) {
    sheets.push_back(NewObject("sheet", Ref<Engine::Transform>(Transform()))->AddComponent<RawImage>());
    sheets.back()->SetTakesTouches(false);
    sheets.back()->Rectangle()->Fill();
  }
  const Ref<RawImage>& sheet = sheets[number];
  sheet->Host()->SetActive(layer != nullptr);
  if (!layer) return;
  const vec3 place = glm::mix(layer->from, layer->to, share);
  RectTransform& rectangle = *sheet->Rectangle();
  rectangle.SetAnchoredPosition(vec2(place) * RectTransform::Of(Transform())->Size().x);
  rectangle.SetLocalScale(vec3(place.z));
  const Colour colour = layer->color + (layer->toColor.value_or(layer->color) - layer->color) * share;
  sheet->SetTexture(layer->picture);
  sheet->SetColor({colour.r * brightness, colour.g * brightness, colour.b * brightness, colour.a});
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
