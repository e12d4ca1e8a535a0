#pragma once
// What a battle tells without naming actors, parties or hits; the messages that do stand beside those.
#include "engine/ui/Fwd.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Tweening {
class ShakeRotate;
}

namespace Radez::QV::Events {

namespace CameraControllers {
// Of the scene.
struct FocusOn : QVEvent<FocusOn, Ref<Engine::Transform>> {
  PARAMETERS(Focus)
};
}  // namespace CameraControllers

namespace Battle {

// --- To one actor, by its broker. A skill's button speaks to the whole scene first ---
struct ActiveSkill : QVEvent<ActiveSkill, std::int32_t, std::int32_t> {
  PARAMETERS(SkillId, Index)  // the index is that of the actor's skill slot
};
struct Attack : QVEvent<Attack> {};
struct Dodge : QVEvent<Dodge, vec3, vec2> {
  PARAMETERS(Direction, DirectionOnScreen)  // the first in the world
};
struct Idle : QVEvent<Idle> {};
struct Spring : QVEvent<Spring> {};
struct RecoveryCombination : QVEvent<RecoveryCombination> {};
struct ReceivePrecedeInput : QVEvent<ReceivePrecedeInput> {};
struct Targeting : QVEvent<Targeting> {};
struct StartRotation : QVEvent<StartRotation, float, float> {
  PARAMETERS(DegreePerSecond, AngleEpsilon)
};
struct EndRotation : QVEvent<EndRotation> {};

// --- From one actor, by its broker ---
struct StartActiveSkill : QVEvent<StartActiveSkill, std::int32_t, std::int32_t> {
  PARAMETERS(SkillId, Index)
};
struct EndActiveSkill : QVEvent<EndActiveSkill> {};
struct StartUsingHelper : QVEvent<StartUsingHelper> {};
struct EndUsingHelper : QVEvent<EndUsingHelper> {};
struct EndHelperAvailableTime : QVEvent<EndHelperAvailableTime> {};
struct SpawnRequestItemEffect : QVEvent<SpawnRequestItemEffect> {};

// --- Of the scene ---
struct StartLoad : QVEvent<StartLoad> {};
struct BattleStart : QVEvent<BattleStart> {};
struct CompleteMemberChange : QVEvent<CompleteMemberChange> {};
struct OnContinued : QVEvent<OnContinued> {};
struct DisconnectedFromRoomService : QVEvent<DisconnectedFromRoomService> {};
struct AcquireItems : QVEvent<AcquireItems, std::int32_t, std::int32_t, std::vector<std::uint8_t>> {
  PARAMETERS(Gold, Mana, TreasureDisplayTypes)
};
struct ShakeCamera : QVEvent<ShakeCamera, float, float> {
  PARAMETERS(Duration, Magnitude)  // seconds, degrees
  // Shakes the target at each message from now on. The shake must live as long as the subscription.
  static Subscription Receive(Tweening::ShakeRotate& shake, const Ref<Engine::Transform>& target);
};
// The finish: A is the last blow in slow motion, B the victory pose.
struct CompleteBattleFinishPhaseA : QVEvent<CompleteBattleFinishPhaseA> {};
struct StartBattleFinishPhaseB : QVEvent<StartBattleFinishPhaseB> {};
struct ShowRequestVictoryMessage : QVEvent<ShowRequestVictoryMessage> {};
struct SkipRequestBattleFinishPhaseB : QVEvent<SkipRequestBattleFinishPhaseB> {};
struct CompleteBattleFinishPhaseB : QVEvent<CompleteBattleFinishPhaseB> {};
struct EndBlackOut : QVEvent<EndBlackOut> {};
struct ShowRequestTimerUI : QVEvent<ShowRequestTimerUI, ReadOnlyProperty<float>> {
  PARAMETERS(Time)
};
struct CreateRequestOtherStatusUI
    : QVEvent<CreateRequestOtherStatusUI, ReadOnlyProperty<float>, std::string, Ref<Engine::Transform>, Observable<Unit>> {
  PARAMETERS(GaugeValue, Description, Target, RemoveObservable)
};
struct CreateRequestMinimapIcon : QVEvent<CreateRequestMinimapIcon, Ref<Engine::Transform>, Ref<Engine::Sprite>, Observable<Unit>> {
  PARAMETERS(Target, Icon, RemoveObservable)
};

}  // namespace Battle
}  // namespace Radez::QV::Events
