#pragma once
#include "engine/ui/controls/Button.h"
#include "game/ui/SwingableNumberText.h"
#include "game/ui/icons/BadgeIcon.h"
#include "game/ui/menu/GlobalUIBase.h"

namespace Radez::QV::UI {

// The strip at the top: who plays, his rank, his stamina and what he can pay with. It follows the player's tables by itself.
class HeaderUI : public GlobalUIBase {
  FIELDS(HeaderUI, (Ref<Engine::Button>, menuButton), (Icons::BadgeIcon, badgeIcon), (Ref<SceneObject>, newMark),
         (Ref<Engine::Label>, userName), (Ref<Engine::Label>, userRank), (Ref<Engine::Image>, userRankExpGauge),
         (SwingableNumberText, gold), (SwingableNumberText, mana), (SwingableNumberText, jewel), (SwingableNumberText, nowStamina),
         (SwingableNumberText, maxStamina), (Ref<Engine::Label>, recoveryRestTimePerStamina), (Ref<Engine::Button>, staminaButton),
         (Ref<Engine::Transform>, goldIcon), (Ref<Engine::Transform>, manaIcon))

public:
  void Initialize() override;
  Observable<Unit> Open(GlobalMenuUIFadeType type) override;  // closes it while nobody is logged in
  void ChangeInteractable(bool isEnable) override;

  // Where picked up gold and mana fly to.
  const Ref<Engine::Transform>& GoldIconTransform() const { return goldIcon; }
  const Ref<Engine::Transform>& ManaIconTransform() const { return manaIcon; }
  // What the town has gathered shows at once, before the server has credited it.
  void RefreshGoldLocal(std::int64_t amount, bool isSkipTween);
  void RefreshManaLocal(std::int64_t amount, bool isSkipTween);

private:
  void FollowAccount();  // what was gathered for another one no longer counts
  void FollowTables();
  void FollowStamina();

  void RefreshUser();
  void RefreshRank();
  void RefreshExp();
  void RefreshBadge();
  void RefreshWallet(bool isSkipTween);
  void RefreshJewel(bool isSkipTween);
  void RefreshStamina(bool isSkipTween);
  void RefreshStaminaRecoveryRestTime(std::uint32_t restTime);

  std::int64_t localGold = 0, localMana = 0;
  std::uint64_t gatherer = 0;  // the account that they were gathered for
  int newAnnounceCount = 0;
};

}  // namespace Radez::QV::UI
