/*
 * Rents a plate when a character spawns or when something else asks for a bar. Allies get a hero's
 * plate, which runs by itself, and others an enemy's plate, which is handed to the updater. A bar
 * on request follows the transform and value it was given until its remove signal comes or the
 * transform is gone.
 */
#include "game/battle/hud/plates/StatusUISpawner.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/hud/plates/EnemyPlates.h"
#include "game/battle/hud/plates/PlayerStatusUIController.h"
#include "game/foundation/events/Battle.h"

namespace Radez::QV::Battle::UI {

REGISTER(OtherStatusUIController)
REGISTER(StatusUISpawner)

void OtherStatusUIController::Setup(const ReadOnlyProperty<float>& gaugeValue, const std::string& text,
                                    const Ref<Engine::Transform>& subject, const Observable<Unit>& removeObservable) {
  target = subject;
  Write(*description, text);
  gaugeValue.Subscribe([this](float value) { gauge->SetImmediate(value); }).AddTo(use);
  removeObservable.First().Subscribe([this] { Remove(); }).AddTo(use);
}

void OtherStatusUIController::OnLateFrame() {
  // Covers a target that goes away before its remove signal has come.
  if (!target) return Remove();
  FloatOver(target->Position());
}

void StatusUISpawner::OnCreated() {
  Moments::CharacterSpawned().Subscribe([this](const Ref<Actor>& actor) { CreateCharacterStatusUI(actor); }).AddTo(this);
  Postman::SceneBroker()
      .Receive<Events::Battle::CreateRequestOtherStatusUI>()
      .Subscribe([this](const auto& request) {
        pools.Rent(otherStatusUI, otherStatusUIParent)
            ->Setup(request.GaugeValue(), request.Description(), request.Target(), request.RemoveObservable());
      })
      .AddTo(this);
}

void StatusUISpawner::CreateCharacterStatusUI(const Ref<Actor>& actor) {
  if (actor->IsAlly()) return pools.Rent(playerStatusUI, playerStatusUIParent)->Initialize(actor);
  const Ref<EnemyStatusUIController> plate = pools.Rent(enemyStatusUI, enemyStatusUIParent->Transform());
  plate->Initialize(actor);
  // Initialize leaves the plate at alpha 0, and it is the updater that calls OnUpdate, so without
  // this it would stay hidden.
  enemyStatusUIParent->Add(plate);
}

}  // namespace Radez::QV::Battle::UI
