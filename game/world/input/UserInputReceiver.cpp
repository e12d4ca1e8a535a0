/*
 * Ties an actor to the player's commands by handing messages to ActorActions. Finger messages come
 * from the global broker, those of the battle from the scene's. Each subscription ends by itself
 * when either finish phase starts, and is also bound to the actor.
 */
#include "game/world/input/UserInputReceiver.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorActions.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/foundation/events/Battle.h"
#include "game/world/input/Cameraman.h"
#include "game/world/input/InputSettings.h"

namespace Radez::QV::InputSystems {

Subscription UserInputReceiver::Attach(const Ref<Actor>& actor) {
  using Battle::ActorActions;
  using Events::Battle::ActiveSkill, Events::Battle::MemberChange;
  using Events::InputSystems::Flick, Events::InputSystems::JoystickMove, Events::InputSystems::Tap;

  Broker &finger = Postman::GlobalBroker(), &scene = Postman::SceneBroker();
  const Observable<Unit> finish = Engine::Merge(scene.Receive<Events::Battle::StartBattleFinishPhaseA>().AsUnit(),
                                                scene.Receive<Events::Battle::StartBattleFinishPhaseB>().AsUnit());
  // Captures by reference, which holds because it is called only inside Attach; the actions
  // outlive the call and so copy the actor.
  const auto obey = [&](const auto& orders, auto action) { return orders.TakeUntil(finish).Subscribe(action).AddTo(actor); };

  // The handle is dropped on purpose of the contract: it is not among the controls, so disposing
  // the result leaves it working.
  obey(scene.Receive<ActiveSkill>(),
       [actor](const ActiveSkill& skill) { ActorActions::OnActiveSkill(actor, skill.SkillId(), skill.Index()); });
  const std::array controls{
      obey(InputSystemUtility::OfPrimaryInput(finger.Receive<JoystickMove>()),
           [actor](const JoystickMove& push) {
             // Converted at each message, so the move follows the camera as it stands then.
             ActorActions::OnMove(actor, ThirdPersonViewUtility::ScreenToMainCameraDirection(push.EventData()->JoystickDirection), &push);
           }),
      obey(finger.Receive<Flick>(),
           [actor](const Flick& flick) {
             const vec2 onScreen = flick.EventData()->JoystickDirection;
             ActorActions::OnDodge(actor, ThirdPersonViewUtility::ScreenToMainCameraDirection(onScreen), onScreen);
           }),
      obey(finger.Receive<Tap>(), [actor] { ActorActions::OnAttack(actor); }),
      obey(scene.Receive<MemberChange>(),
           [actor](const MemberChange& change) { ActorActions::OnMemberChange(actor, change.ChangeMember()); }),
  };
  // Holds its own copy of the handles, since the local array is gone once Attach returns.
  return Subscription::Of([controls] {
    for (const Subscription& control : controls) control.Dispose();
  });
}

}  // namespace Radez::QV::InputSystems
