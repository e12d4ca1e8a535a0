/*
 * Shows, hides and moves the hero at the place in focus. Descriptors creates him once, Arrival
 * reports his loading, and Initialize, called after that, hides him and ties him to three scene
 * events. Whether he stands somewhere is kept in isImmigration, so a repeated order to appear
 * changes nothing.
 */
#include "game/screens/worldmap/scenery/AreaHeroController.h"

#include "game/battle/display/MannequinCharacter.h"
#include "game/data/heroes/UserParties.h"
#include "game/screens/worldmap/WorldController.h"

namespace Radez::QV::World {

using Mannequin::MannequinCommand;
using Mannequin::ModelOf;

std::vector<std::string> AreaHeroController::Descriptors() {
  if (!character) {
    const auto party = Models::UserParties::GetDefaultParty();
    const auto leader = party ? party->LeaderPartyHero() : nullptr;
    if (!leader) return {};
    character = std::make_shared<Mannequin::MannequinCharacter>(leader, leader->Weapon(), Mannequin::MannequinSettings{.Parent = root});
  }
  return character->Descriptors();
}

Observable<Unit> AreaHeroController::Arrival() const { return character ? character->Load() : Engine::ReturnUnit(); }

void AreaHeroController::Initialize() {
  Departure();
  Broker& broker = Postman::SceneBroker();
  broker.Receive<Events::ImmigrationAreaEvent>().Subscribe([this] { Immigration(); }).AddTo(root);
  broker.Receive<Events::DepartureAreaEvent>().Subscribe([this] { Departure(); }).AddTo(root);
  broker.Receive<Events::MoveIntoTargetLocationEvent>().Subscribe([this] { Move(); }).AddTo(root);
}

void AreaHeroController::Immigration() {
  const auto model = ModelOf(character);
  const LocationInfoPtr location = WorldController::Instance()->NowFocusLocationInfo();
  // No place is in focus while the whole region is seen, and then he stays away.
  if (isImmigration || !model || !location) return;
  isImmigration = true;
  Mannequin::DisplayPlace{.Parent = location->LocationSettingData().StandingPoint, .Scale = vec3(scale)}.Put(model->Transform());
  model->SetShadowEnable(true);
  model->ExecuteCommand(MannequinCommand::Spawn);
  model->ChangeAlpha(1);
}

void AreaHeroController::Departure() {
  pendingReturn.Clear();
  const auto model = ModelOf(character);
  if (!model) return;
  model->SetShadowEnable(false);
  // If he stands nowhere, he is hidden at once, without the Back command and the fade.
  if (!std::exchange(isImmigration, false)) return model->ChangeVisible(false);
  model->ExecuteCommand(MannequinCommand::Back);
  model->ChangeAlpha(0, 0.1f, 0.3f);
}

void AreaHeroController::Move() {
  Departure();
  // Departure has cleared any pending return, so moves at 0 and 300 ms bring him back once, at 800
  // ms.
  Engine::Timer(500ms).TakeUntilDestroyed(root).Subscribe([this] { Immigration(); }).AddTo(pendingReturn);
}

}  // namespace Radez::QV::World
