#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

class PartyEditModel;

// Stands in a list of heroes or equipment that has nothing to show, with the way to where more can be drawn.
class EmptyCell : public Engine::Component {
  FIELDS(EmptyCell, (Ref<Engine::Label>, emptyText), (Ref<Engine::Label>, buttonText), (Ref<Engine::Button>, button))

public:
  static constexpr std::uint8_t AnyWeapon = 0, Accessories = 99;  // other types are the weapons of a job

  void OnCreated() override;

  void SetText(bool isHeroList, std::uint8_t type);
  void SetEnabled(bool isEnabled);
  // Where a party is being edited: the player is asked about its changes before he leaves.
  void SetModel(const Ref<PartyEditModel>& edited);

private:
  Routine GoToGacha();

  Ref<Engine::Component> model;
  bool isHero = false, isAccessory = false;
};

}  // namespace Radez::QV::UI
