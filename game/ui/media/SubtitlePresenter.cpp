/*
 * Listens for subtitles while enabled, puts each on the label and empties it after the given
 * seconds of game time.
 */
#include "game/ui/media/SubtitlePresenter.h"

#include "engine/data/Localization.h"
#include "game/foundation/events/Media.h"

namespace Radez::QV::Media {

REGISTER(SubtitlePresenter)

void SubtitlePresenter::OnEnabled() {
  Postman::SceneBroker()
      .Receive<Events::Media::Subtitle>()
      .Subscribe([this](const auto& subtitle) {
        const std::string* translated = Engine::Localization::Find(subtitle.Text());
        textRenderer->SetText(translated ? *translated : subtitle.Text());
        StartTimer(subtitle.Duration());
      })
      .AddTo(subscriptions);
}

void SubtitlePresenter::StartTimer(float dueTime) {
  // Kept apart from `subscriptions`: there, OnDisabled would stop the timer and leave the text
  // standing.
  Engine::Timer(Seconds(dueTime), &Engine::Schedulers::GameTime()).Subscribe([this] { textRenderer->SetText(""); }).AddTo(timer);
}

}  // namespace Radez::QV::Media
