/*
 * Puts a hero's own face clips into the victory controller, and turns the event in his clip into
 * the request for the message.
 */
#include "game/battle/screens/VictoryPose.h"

#include "game/foundation/events/Battle.h"

namespace Radez::QV::Battle {

REGISTER(BattleFinishPhaseBFacialPackage)
REGISTER(BattleFinishPhaseBAnimationEventBridge)
METHODS(BattleFinishPhaseBAnimationEventBridge, ShowVictoryMessage)

void BattleFinishPhaseBFacialPackage::Override(Engine::AnimatorOverrideController& controller) const {
  // Clips are found by their original names, so the controller's placeholders have to keep them.
  controller.Replace(std::string(OriginalStartClipName), Start);
  controller.Replace(std::string(OriginalLoopClipName), Loop);
}

void BattleFinishPhaseBAnimationEventBridge::ShowVictoryMessage() { Events::Battle::ShowRequestVictoryMessage::Get().PublishScene(); }

}  // namespace Radez::QV::Battle
