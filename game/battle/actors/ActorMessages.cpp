/*
 * Works out the battle messages that need more than their own fields: whom a hit stop slows, and
 * how the parties stand at the moment of asking.
 */
#include "game/battle/actors/ActorMessages.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/hits/HitReturn.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"

namespace Radez::QV::Events::Battle {

using QV::Battle::Environment;

void HitStop::Subscribe(float duration, float timeScale, const Ref<Actor>& attacker, const Ref<Actor>& hitActor) {
  using TimeManagements::TimeScales;
  using enum QV::Battle::Adjusters::HitReturn::HitStopTarget;
  // What is not tuned must not cost a frame.
  if (duration <= 0) return;
  const auto& tuning = *QV::Battle::BattleAdjusters::Instance()->HitReturn;
  const auto whom = Environment::Instance().IsMultiPlay() ? tuning.MultiHitStop : tuning.SingleHitStop;
  // The attacker must exist when the tuning names him; the one who was hit may be missing.
  if (whom == Attacker || whom == Both) attacker->Publish<HitStop>(duration, timeScale);
  if (whom == Both && hitActor) hitActor->Publish<HitStop>(duration, timeScale);
  if (whom != All) return;
  // Stops that overlap end with the first of them.
  TimeScales::Actors()->SetRawValue(timeScale);
  // The scale goes back to 1, not to what it was before. A stop of 0.2 seconds begun 0.1 seconds
  // into another of the same length therefore lasts only 0.1.
  TimeManagements::VirtualTimeScaleSchedulers::Root().Schedule(Seconds(duration), [] { TimeScales::Actors()->SetRawValue(1); });
}

bool FeverNotifier::OnFeverAny() const {
  const QV::Battle::PartyPtr party = Environment::Instance().PartyOf(Receiver());
  return party && std::ranges::any_of(party->Members(), [](const auto& member) { return member->Status()->OnFever(); });
}

bool PartyDestroyed::IsPlayableParty() const {
  const Environment& environment = Environment::Instance();
  // A missing party is turned away first, or it would equal the missing party of a player who has
  // none.
  return Party() && environment.Player().Value() && Party() == environment.PartyOf(environment.Player().Value());
}

}  // namespace Radez::QV::Events::Battle
