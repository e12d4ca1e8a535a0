/*
 * Shows one toast, talk or banner at a time in each view. Text and talk views fill their widgets
 * and start Show, which plays the tweens in, waits, and plays them back; a banner is switched on
 * and taken away by a timer. The views keep no queue, so Toaster checks IsPlaying before it calls
 * Play.
 */
#include "game/ui/toast/ToastViews.h"

#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Toast {

REGISTER(TextToastView)
REGISTER(InstantTalkView)
REGISTER(EffectToastView)

Routine ToastView::Show(Seconds duration) {
  // The deleter runs even for a null pointer, so isPlaying falls back to false however the
  // coroutine ends, also when it is destroyed midway.
  const std::shared_ptr<void> end(nullptr, [isPlaying = isPlaying](void*) { isPlaying.Set(false); });
  isPlaying.Set(true);
  // A Dismiss left over from before must not cut this showing short.
  isDismissed = false;
  Media::PlayBuiltin("SE_0020");
  const Ref<TweenGroup> motion = GetComponent<TweenGroup>();
  co_await motion->PlayInwardTweens();
  co_await Engine::EveryFrame().Where([this] { return isDismissed; }).TakeUntil(Engine::Timer(duration)).Take(1);
  co_await motion->PlayInwardTweens(true);
}

void TextToastView::Play(const ToastMessage& toast) {
  message->SetText(toast.Message);
  // Info gives 0 and Warning 1. None wraps round to the largest size_t, fails the range check and
  // keeps the present frame.
  const auto style = static_cast<std::size_t>(toast.MessageType) - 1;
  if (style < frameStyles.size()) frame->SetShape(frameStyles[style]);
  Show(toast.Duration);
}

void InstantTalkView::Play(const InstantTalk& talk) {
  talkerNameFrame->SetActive(!talk.TalkerName.empty());
  talkerName->SetText(talk.TalkerName);
  message->SetText(talk.Message);
  icon->SetTexture(talk.Icon);
  icon->SetUvRect(talk.IconArea);
  Show(talk.Duration);
}

void EffectToastView::Play(const ToastMessage& toast) {
  const auto effect = std::ranges::find(effects, toast.EffectType, &EffectData::type);
  if (effect == effects.end()) return;
  effect->text->SetText(toast.Message);
  isPlaying.Set(true);
  shownBanner = effect->banner;
  shownBanner->SetActive(true);  // its motion plays by itself
  Engine::Timer(effect->duration).Subscribe([this] { Dismiss(); }).AddTo(end);
}

void EffectToastView::Dismiss() {
  // Drops the pending timer, which could otherwise dismiss a later banner too early.
  end.Clear();
  isPlaying.Set(false);
  if (shownBanner) shownBanner->SetActive(false);
}

}  // namespace Radez::QV::Toast
