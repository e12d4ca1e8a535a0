#pragma once
// The show when a hero or a weapon has grown. All of the scene; animations go by the number of their name.
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Events {

struct StartGrowupAnimation : QVEvent<StartGrowupAnimation, std::int32_t, std::int32_t> {
  PARAMETERS(StartAnimationHash, AnimationId)
};
struct SkipGrowupAnimation : QVEvent<SkipGrowupAnimation, std::int32_t> {
  PARAMETERS(SkipAnimationHash)
};
struct StartEffect : QVEvent<StartEffect> {};
struct StartGrowupAnimationView : QVEvent<StartGrowupAnimationView> {};
struct FinishedGrowupAnimationView : QVEvent<FinishedGrowupAnimationView> {};
struct NextGrowupAnimationView : QVEvent<NextGrowupAnimationView> {};
struct ChangeEvolution : QVEvent<ChangeEvolution> {};
struct CommonAppealWithCV : QVEvent<CommonAppealWithCV> {};
struct EndItemAnimation : QVEvent<EndItemAnimation> {};

}  // namespace Radez::QV::Events
