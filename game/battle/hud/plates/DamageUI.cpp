#include "game/battle/hud/plates/DamageUI.h"

#include "engine/maths/Random.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hits/HitData.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/foundation/objects/SceneSingle.h"

namespace Radez::QV::Battle::UI {

REGISTER(DamageUI)
REGISTER(DamageUISpawner)

void DamageUI::SetProperty(const Ref<Actor>& receiver, const Events::Battle::DamageValues& value) {
  const Adjusters::DamageUIAdjuster& looks = *BattleAdjusters::Instance()->DamageUIAdjuster;
  const Adjusters::DamageUIAdjuster::Regulation& regulation = receiver->IsAlly() ? looks.EnemyToPlayer : looks.PlayerToEnemy;
  regulation.GetWordRegulation(value.ElementAffinity, value.IsCritical).Number.Apply(*number);
  number->SetText(Engine::Format(pattern, value.Damage));
  critical->SetEnabled(value.IsCritical);
  PlaceOver(receiver->Transform()->Position(), Engine::Random::InUnitCircle() * randomPosition);
  PlayWordTweenAsObservable().Subscribe([this] { Remove(); }).AddTo(use);
}

Observable<Unit> DamageUI::PlayWordTweenAsObservable() const {
  std::vector<Observable<Unit>> comingAndGoing;
  for (const Ref<TweenGroup>& group : tweenGroups) {
    group->ForceCompleteOutwardTweens(true);  // takes back how its last use ended
    comingAndGoing.push_back(group->PlayInwardTweens().Then([group] { return group->PlayOutwardTweens(); }));
  }
  return Engine::WhenAll(comingAndGoing).AsUnit();
}

void DamageUISpawner::OnCreated() {
  SceneSingle<DamageUISpawner>() = this;
  Moments::CharacterSpawned()
      .Subscribe([this](const Ref<Actor>& actor) {
        actor->Receive<Events::Battle::DamageNotifier>()
            .TakeUntilDestroyed(this)
            .Subscribe([this](const auto& damage) { Create(damage.Receiver(), damage.Values()); })
            .AddTo(actor);
      })
      .AddTo(this);
}

void DamageUISpawner::Create(const Ref<Actor>& receiver, const Events::Battle::DamageValues& values) {
  pools.Rent(IsSmash(values.SmashScale) ? smashElementTemplate : defaultElementTemplate, Transform())->SetProperty(receiver, values);
}

Routine DamageUISpawner::PreloadDamageUI(int preloadNum, int intervalCount) {
  return SceneSingle<DamageUISpawner>()->Preload(preloadNum, intervalCount);
}

Routine DamageUISpawner::Preload(int preloadNum, int intervalCount) {
  std::vector<Ref<DamageUI>> made;
  for (int pairs = 1; pairs <= preloadNum; ++pairs) {
    made.push_back(pools.Rent(defaultElementTemplate, Transform()));
    made.push_back(pools.Rent(smashElementTemplate, Transform()));
    if (pairs % (std::max(intervalCount, 0) + 1) == 0) co_await Engine::NextFrame{};
  }
  for (const Ref<DamageUI>& spare : made) spare->Remove();
}

}  // namespace Radez::QV::Battle::UI
