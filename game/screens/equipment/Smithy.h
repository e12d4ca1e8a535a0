#pragma once
// What stands in Berta's smithy.
#include "game/battle/display/Fwd.h"
#include "game/battle/display/NpcControllers.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"

namespace Radez::QV::UI {

// Where a weapon turns in the air. It appears when it has loaded; a newer one takes its place, loaded or not.
class WeaponStand : public Engine::Component {
  FIELDS(WeaponStand)

public:
  void Show(const Models::RowPtr<Models::UserEquip>& weapon);
  void Clear();
  Observable<Unit> Load() const;  // one value when it stands there, or never will
  Ref<Weapon::ShowcaseWeapon> Weapon() const;

  // The weapon makes room for its next stage, and both turn in step.
  void ShowEvolved(const Models::RowPtr<Models::EquipEvolution>& stage, float shiftX, float scale);
  void RemoveEvolved();
  void Turn() const;  // from the beginning

private:
  using Loader = std::shared_ptr<QV::Weapon::ShowcaseWeaponLoader>;
  void Arrange() const;
  void Await(const Loader& loader, Subscriptions& waiting);

  Loader shown, evolved;
  float shift = 0;
  Subscriptions awaitingShown, awaitingEvolved;
};

// The anvil, over which equipment grows.
class SmithMachine : public Engine::Component {
  FIELDS(SmithMachine, (Ref<WeaponStand>, showcaseRoot))

public:
  const Ref<WeaponStand>& Showcase() const { return showcaseRoot; }
};

// Has the smith answer what happens in her screens.
class SmithRoot : public Engine::Component {
  FIELDS(SmithRoot, (Ref<Mannequin::SmithEmotionSetting>, setting))

public:
  void SetSmithCharacter(Mannequin::MannequinCharacterPtr mannequinCharacter);
  void OnCreated() override;
  void OnDestroyed() override { npcController.reset(); }

private:
  void ShowSmith(float duration) const;

  std::optional<Mannequin::SmithNpcController> npcController;
  Mannequin::MannequinCharacterPtr smith;
  bool isDark = false;  // she would only stare out of it, from behind her goods
};

}  // namespace Radez::QV::UI
