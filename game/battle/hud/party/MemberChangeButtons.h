#pragma once
// The heroes who wait: a button calls each of them in, and then shows the one who went. Its number is his turn when the one who is out
// falls.
#include "engine/ui/controls/Button.h"
#include "game/battle/hud/HudParts.h"
#include "game/ui/GaugeUI.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::Battle::UI {

class MemberChangeButtonSpawner;

class MemberChangeButtonController : public Engine::Component {
  FIELDS(MemberChangeButtonController, (Ref<QV::UI::Icons::IconView>, icon), (Ref<QV::UI::SliderToGaugeUI>, hitPoint),
         (Ref<SceneObject>, availableTimeParent), (Ref<Engine::Label>, availableTime), (Ref<Engine::Image>, elementIcon),
         (Ref<Engine::Transform>, elementMatchEffectParent))

public:
  void Initialize(const Ref<Actor>& actor, int number, const PartyMemberPtr& waiting, const Ref<MemberChangeButtonSpawner>& spawner);
  const PartyMemberPtr& Member() const { return member; }
  const Ref<Engine::Button>& CachedButton() const { return button; }
  void SetInteractable(bool interactable);  // never on for one who cannot fight
  void SetButtonIndex(int number);

private:
  void SetPartyMember(PartyMemberPtr waiting);
  void ReceiveMemberEvent();
  void CreateElementMatchEffect();
  void OnContinued();

  Ref<Engine::Button> button;
  Ref<MemberChangeButtonSpawner> parent;
  PartyMemberPtr member;
  int index = 0;
  ElementMatchEffect elementMatchLoopEffect;
  Subscriptions memberEvents;
};

// The row of the buttons. The last of them is the first to take over; the helper stands first, and so comes last.
class MemberChangeButtonSpawner : public Engine::Component {
  FIELDS(MemberChangeButtonSpawner, (Ref<MemberChangeButtonController>, controller))

public:
  void OnCreated() override;
  void RefreshButtonIndex() const;

private:
  void Create(const Ref<Actor>& player);
};

}  // namespace Radez::QV::Battle::UI
