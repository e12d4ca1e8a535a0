/*
 * Gives each standing place, in shuffled order, a townsperson whose looks are drawn by weight, and
 * keeps them until it is destroyed. Initialize appends to the list, so it must run only once.
 */
#include "game/screens/coop/arena/ArenaAudiencesController.h"

#include "game/foundation/maths/MathUtility.h"
#include "game/foundation/objects/SceneSingle.h"

namespace Radez::QV::Coop {

REGISTER(ArenaAudiencesController)

Ref<ArenaAudiencesController> ArenaAudiencesController::Instance() { return SceneSingle<ArenaAudiencesController>(); }
void ArenaAudiencesController::OnCreated() { SceneSingle<ArenaAudiencesController>() = this; }

void ArenaAudiencesController::Initialize() {
  std::vector<int> weights;
  for (const MobNpc& mob : npcMobs) weights.push_back(mob.weight);
  for (const Home::TownResidentParameter& place : Home::Shuffled(standingPositionSetting->Parameters())) {
    const int drawn = MathUtility::GetRandomIndex(weights);
    // A negative index means that nothing could be drawn, so the remaining places stay empty.
    if (drawn < 0) return;
    const MobNpc& mob = npcMobs[static_cast<std::size_t>(drawn)];
    const Mannequin::NpcRegulations::Data looks{mob.personalId, mob.boneType, mob.skinCode};
    audiences.push_back(std::make_shared<Home::TownResident>(looks, place));
  }
}

}  // namespace Radez::QV::Coop
