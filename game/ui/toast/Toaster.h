#pragma once
#include <deque>

#include "engine/ui/Canvas.h"
#include "game/ui/toast/ToastViews.h"

namespace Radez::QV::Toast {

// Short messages that slide in, stay for a while and go: one after the other, each kind in its place.
//
//   Toaster::RegisterSystemToastMessage(Localize("Messages/CacheCleared"));
//
// They wait while the scene has no room for their kind. A battle has one place for all that is said in it, and so one voice at a time.
// Escape what other players wrote: messages may carry markup.
class Toaster : public Engine::Component {
public:
  using ToastType = Toast::ToastType;
  using MessageType = Toast::MessageType;
  using EffectType = Toast::EffectType;
  using TalkerType = Toast::TalkerType;
  using IconType = Toast::IconType;
  struct FacialIcon {
    FIELDS(FacialIcon, (Toast::TalkerType, talkerType), (Ref<Engine::SpritePackage>, package))  // a face for each IconType
  };

private:
  FIELDS(Toaster, (Ref<TextToastView>, systemToast), (Ref<TextToastView>, battleToast), (Ref<EffectToastView>, effectToast),
         (Ref<InstantTalkView>, instantTalk), (Ref<Engine::Transform>, headerPlace), (Ref<Engine::Transform>, titlePlace),
         (Ref<Engine::Transform>, lowTalkPlace), (Ref<Engine::Transform>, highTalkPlace), (Ref<Engine::Transform>, stageTalkPlace),
         (Ref<Engine::Transform>, stageBannerPlace), (std::vector<FacialIcon>, facialIcons))

public:
  static constexpr Seconds ToastDefaultDuration{2};
  static constexpr Seconds InstantTalkDefaultDuration{4};

  static void RegisterSystemToastMessage(std::string message, MessageType messageType = MessageType::Info,
                                         Seconds duration = ToastDefaultDuration);
  // A system toast that waits while the player is among others in the arena: what he has won there can be read later.
  static void RegisterNews(std::string message);
  static void RegisterBattleToastMessage(std::string message, MessageType messageType = MessageType::Info,
                                         Seconds duration = ToastDefaultDuration);
  static void RegisterEffectToastMessage(std::string message, EffectType effectType);
  static void RegisterForceToastMessage(std::string message, MessageType messageType = MessageType::Info,
                                        Seconds duration = ToastDefaultDuration);
  // Without a name its frame is left out. A negative duration is the usual one.
  static void RegisterInstantTalk(TalkerType talkerType, IconType facialType, std::string talkerName, std::string message,
                                  Seconds duration = InstantTalkDefaultDuration);
  static void RegisterInstantTalk(const Ref<Engine::Texture>& icon, std::string talkerName, std::string message,
                                  Seconds duration = InstantTalkDefaultDuration);

  // Between the two, the toasts of a kind (System or Battle) wait.
  static void DamUp(ToastType toastType);
  static void BurstOut(ToastType toastType);
  static void ClearMessages(ToastType type);  // but for forced ones
  // What a battle or a draw still had to say does not matter any more.
  static void ForgetFight();
  // Another great word stands where the battle speaks.
  static void KeepSilent(Seconds duration);
  // While somebody has the battle's picture to himself, what is said stands below him, and need not wait for the banner with his name.
  static void GiveStage(bool isGiven);
  // Meanwhile no gauges are at the top, and a banner stands there, above all heads.
  static void FreeTop(bool isFree);

  // Something other than a banner is on the screen.
  ReadOnlyProperty<bool> IsPlaying() const { return isPlaying; }

  void OnCreated() override;
  void OnFrame() override;

private:
  using Queue = std::deque<ToastMessage>;
  struct Waiting;

  void FollowScene(const std::string& name);
  void SpeakInBattle();
  const Ref<Engine::Transform>& TalkPlace() const;
  void ClearStage();
  void TakeTop();
  void ClearTop();
  void InterruptTalk();
  void InterruptToast();
  void ShowNextBanner();
  void ShowNextTalk();
  bool MayShow(ToastType type) const;
  void ShowNext(Queue& queue, ToastType type, const Ref<TextToastView>& view);
  void PlaceSystemToast() const;

  ReadOnlyProperty<bool> isPlaying;
};

}  // namespace Radez::QV::Toast
