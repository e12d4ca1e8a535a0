#pragma once
#include "game/battle/hud/HudParts.h"
#include "game/ui/GaugeUI.h"

namespace Radez::QV::Battle::UI {

class EnemyStatusUIController;
class EnemyStatusUIUpdater;
class PlayerStatusUIController;

// The bar of what is no character, such as a barricade that can be broken.
class OtherStatusUIController : public PoolableHudPart {
  FIELDS(OtherStatusUIController, (Ref<QV::UI::SliderToGaugeUI>, gauge), (Ref<Engine::Label>, description))

public:
  void Setup(const ReadOnlyProperty<float>& gaugeValue, const std::string& text, const Ref<Engine::Transform>& subject,
             const Observable<Unit>& removeObservable);
  void OnLateFrame() override;

private:
  Ref<Engine::Transform> target;
};

// Gives a plate to every character who comes, and to every gimmick that asks for one.
class StatusUISpawner : public Engine::Component {
  FIELDS(StatusUISpawner, (Ref<EnemyStatusUIController>, enemyStatusUI), (Ref<PlayerStatusUIController>, playerStatusUI),
         (Ref<OtherStatusUIController>, otherStatusUI), (Ref<EnemyStatusUIUpdater>, enemyStatusUIParent),
         (Ref<Engine::Transform>, playerStatusUIParent), (Ref<Engine::Transform>, otherStatusUIParent))

public:
  void OnCreated() override;

private:
  void CreateCharacterStatusUI(const Ref<Actor>& actor);

  HudPools pools;
};

}  // namespace Radez::QV::Battle::UI
