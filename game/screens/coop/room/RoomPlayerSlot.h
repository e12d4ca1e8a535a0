#pragma once
#include "engine/ui/controls/Button.h"
#include "game/battle/display/Fwd.h"
#include "game/coop/rooms/RoomProtocol.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

// The ground on which a member's leader stands.
class RoomStand : public Engine::Component {
  FIELDS(RoomStand, (Ref<Engine::Transform>, standngPoint), (Ref<SceneObject>, takenLight), (Ref<SceneObject>, readyLight))

public:
  const Ref<Engine::Transform>& Point() const { return standngPoint; }
  void ShowTaken(bool isTaken) const { takenLight->SetActive(isTaken); }
  void ShowReady(bool isReady) const { readyLight->SetActive(isReady); }
};

// One of a room's places: the card of whoever has it, and his leader standing in the arena.
class RoomPlayerSlot : public Engine::Component {
  FIELDS(RoomPlayerSlot, (int, slotId), (Ref<Engine::Label>, userName), (Ref<Engine::Label>, readyStatus), (Ref<SceneObject>, masterMark),
         (Ref<SceneObject>, myselfMark), (Ref<Icons::IconView>, iconView), (Ref<SceneObject>, staminaRoot),
         (Ref<Engine::Label>, nowStamina), (Ref<Engine::Label>, maxStamina), (Ref<Engine::Button>, masterMigrationButton),
         (Ref<Engine::Button>, appealButton), (Ref<SceneObject>, takenCard), (Ref<SceneObject>, readyFrame), (Ref<RoomStand>, stand))

public:
  void OnCreated() override;

  const std::string& AccountId() const { return accountId; }  // empty while it is free
  // With complete information. The character is built once for each member.
  void Refresh(const Engine::RoomMemberPtr& member, const Coop::MemberInfo& info);
  // Both free the place: the character jumps away, or is gone at once.
  void LeaveLeaderHero();
  void DestroyLeaderHero();

private:
  void RefreshUser(const Coop::MemberInfo& info);
  void RefreshHero(const Coop::MemberInfo& info);
  void ShowStatus(std::string_view term, bool isReady) const;
  Mannequin::MannequinCharacterPtr MakeCharacter(const Coop::MemberInfo& info) const;
  Routine GenerateLeaderHero();
  Routine SendAway(Mannequin::MannequinCharacterPtr character);
  void PlayAppeal() const;
  void ShowLoading(bool isLoading) const;
  void Reset();

  std::string accountId;
  Engine::RoomMemberPtr roomPlayer;
  Mannequin::MannequinCharacterPtr mannequinCharacter;
  SubscriptionSlot disposable;  // the wait for the character
};

}  // namespace Radez::QV::UI
