/*
 * Turns the damage that spawned actors report into numbers that spring up, play their tween and go
 * back to the pool. The spawner subscribes to an actor when it appears, rents a number for a hit,
 * lets SetProperty fill and place it, and puts it at the front of its list. Then it lifts older
 * numbers out of the way of newer ones. That layout rests on Room(), which is right only after
 * SetProperty has worked out the number's extent.
 */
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

namespace {

constexpr std::size_t mostKeptApart = 16;  // more would not find room on the screen
constexpr float gapBetweenNumbers = 2;

}  // namespace

void DamageUI::SetProperty(const Ref<Actor>& receiver, const Events::Battle::DamageValues& value) {
  const Adjusters::DamageUIAdjuster& looks = *BattleAdjusters::Instance()->DamageUIAdjuster;
  const Adjusters::DamageUIAdjuster::Regulation& regulation = receiver->IsAlly() ? looks.EnemyToPlayer : looks.PlayerToEnemy;
  regulation.GetWordRegulation(value.ElementAffinity, value.IsCritical).Number.Apply(*number);
  number->SetText(Engine::Format(pattern, value.Damage));
  critical->SetEnabled(value.IsCritical);
  // The room is reckoned from the count of characters, not measured. Four digits of 20 by 30 at
  // scale 0.5 cover 40 by 15, so half is 20 by 7.5.
  const auto digits = static_cast<float>(std::to_string(value.Damage).size());
  const vec2 half = digitSize * vec2(digits, 1) * number->Transform()->LocalScale().x / 2.0f;
  ownRoom = {-half - vec2(0, wordHeight), half + vec2(0, value.IsCritical ? criticalHeight : 0)};
  PlaceOver(receiver->Transform()->Position(), Engine::Random::InUnitCircle() * randomPosition);
  // Has to follow PlaceOver: it asks Room(), which adds the number's present local position.
  KeepWordsInPicture();
  PlayWordTweenAsObservable().Subscribe([this] { Remove(); }).AddTo(use);
}

// Over somebody at the side they move inwards. Those of one who is out of the picture stay there with him.
void DamageUI::KeepWordsInPicture() {
  const float margin = digitSize.x;  // they slam in larger than they stay
  const Engine::Rect picture = Engine::RectTransform::Of(Transform()->Parent())->Rect(), room = Room();
  vec2 inwards(0);
  // Only sideways, and only if the number overlaps the picture at all. With a picture from -360 to
  // 360, a margin of 20 and a room from 300 to 380, the second term gives 340 - 380 = -40, so the
  // words move 40 to the left.
  if (room.min.x < picture.max.x && picture.min.x < room.max.x)
    inwards.x = std::max(picture.min.x + margin - room.min.x, 0.0f) + std::min(picture.max.x - margin - room.max.x, 0.0f);
  // Written even when the shift is zero, which undoes the shift of an earlier use.
  words->SetLocalPosition(vec3(inwards, 0));
  // Room() has to tell where the words really are, or the spawner would stack against the old
  // place.
  ownRoom = {ownRoom.min + inwards, ownRoom.max + inwards};
}

Engine::Rect DamageUI::Room() const {
  const vec2 place(Transform()->LocalPosition());
  return {place + ownRoom.min, place + ownRoom.max};
}

Observable<Unit> DamageUI::PlayWordTweenAsObservable() {
  // The sequence is built at the first use and kept, so that later uses of the same pooled number
  // just restart it.
  if (!appearance.IsActive()) {
    appearance = Engine::NewSequence();
    for (const Ref<TweenGroup>& group : tweenGroups) group->JoinWayInAndOut(appearance);
    appearance.Keep().BoundTo(this);
  }
  return appearance.Restart().Completed();
}

void DamageUISpawner::OnCreated() {
  SceneSingle<DamageUISpawner>() = this;
  Moments::CharacterSpawned()
      .Subscribe([this](const Ref<Actor>& actor) {
        // The subscription ends with the spawner or with the actor, whichever goes first.
        actor->Receive<Events::Battle::DamageNotifier>()
            .TakeUntilDestroyed(this)
            .Subscribe([this](const auto& damage) { Create(damage.Receiver(), damage.Values()); })
            .AddTo(actor);
      })
      .AddTo(this);
}

void DamageUISpawner::Create(const Ref<Actor>& receiver, const Events::Battle::DamageValues& values) {
  // Has to come before Rent: the pool may hand out a number that is still listed from its last
  // use, and it would then stand in the list twice.
  std::erase_if(shown, [](const Ref<DamageUI>& number) { return !number || number->IsPooledInstance(); });
  const Ref<DamageUI> number = pools.Rent(IsSmash(values.SmashScale) ? smashElementTemplate : defaultElementTemplate, Transform());
  number->SetProperty(receiver, values);
  shown.insert(shown.begin(), number);
  // MakeRoomForNewest has a fixed array of this size. The oldest number drops out of the list but
  // plays on where it is.
  if (shown.size() > mostKeptApart) shown.pop_back();
  MakeRoomForNewest();
}

// It keeps its place over who was hit. Older ones that are in a newer one's way climb on top of it.
void DamageUISpawner::MakeRoomForNewest() {
  std::array<Engine::Rect, mostKeptApart> taken;
  for (std::size_t count = 0; count < shown.size(); ++count) {
    const std::span newer(taken.data(), count);
    const Engine::Rect before = shown[count]->Room();
    Engine::Rect& room = taken[count] = before;
    const auto isInTheWay = [&room](const Engine::Rect& other) {
      return glm::all(glm::lessThan(room.min, other.max) && glm::lessThan(other.min, room.max));
    };
    // The search starts again from the newest after a climb, since the new place may be in the way
    // of another. A room from 0 to 30 that meets one from 10 to 40 goes to 42 to 72. It ends
    // because a climb puts the room above the one it met.
    for (auto other = newer.begin(); (other = std::ranges::find_if(newer, isInTheWay)) != newer.end();)
      room = Engine::Rect::Sized({room.min.x, other->max.y + gapBetweenNumbers}, before.Size());
    if (room == before) continue;
    // The climb goes into the transform, so the next hit starts its layout from the raised place.
    const Ref<Engine::Transform> place = shown[count]->Transform();
    place->SetLocalPosition(place->LocalPosition() + vec3(room.min - before.min, 0));
  }
}

Routine DamageUISpawner::PreloadDamageUI(int preloadNum, int intervalCount) {
  return SceneSingle<DamageUISpawner>()->Preload(preloadNum, intervalCount);
}

Routine DamageUISpawner::Preload(int preloadNum, int intervalCount) {
  std::vector<Ref<DamageUI>> made;
  // With an intervalCount of 2 it waits a frame after pairs 3, 6 and so on. A negative count is
  // taken as 0, which keeps the divisor at 1 or more.
  for (int pairs = 1; pairs <= preloadNum; ++pairs) {
    made.push_back(pools.Rent(defaultElementTemplate, Transform()));
    made.push_back(pools.Rent(smashElementTemplate, Transform()));
    if (pairs % (std::max(intervalCount, 0) + 1) == 0) co_await Engine::NextFrame{};
  }
  // They are given back together at the end. Given back at once, the same number would be rented
  // again and no stock would build up.
  for (const Ref<DamageUI>& spare : made) spare->Remove();
}

}  // namespace Radez::QV::Battle::UI
