/*
 * Finds what the hero can still do on the map, and how to get there. Choose collects the open
 * errands through All, asks FindWay for a way to each and keeps the one of lowest rank; what has
 * no way drops out. FindWay walks on the navigation mesh where it can, and otherwise chains
 * springs until the rest can be walked. PutOff hides an errand for a while by an entry in
 * putOffUntil, which All reads and TakeUpAll clears.
 */
#include "driver/Errands.h"

#include "engine/navigation/Navigation.h"
#include "engine/navigation/Route.h"
#include "engine/physics/Collider.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/Environment.h"
#include "game/foundation/objects/Tags.h"
#include "game/world/ai/Filters.h"
#include "game/world/gimmicks/Cues.h"
#include "game/world/gimmicks/Spring.h"
#include "game/world/gimmicks/Targets.h"
#include "game/world/triggers/GimmickConditions.h"

namespace Radez::QV::Roads {
namespace {

namespace Gimmicks = Maps::Gimmicks;

template <class Kind>
std::vector<Ref<Kind>> ActiveGimmicks() {
  std::vector<Ref<Kind>> gimmicks;
  Gimmicks::GimmickBuilder::GetGimmicks(gimmicks);
  std::erase_if(gimmicks, [](const Ref<Kind>& gimmick) { return !gimmick->IsActiveAndEnabled(); });
  return gimmicks;
}

// Not what the heroes guard, nor what only a rock can break.
bool IsForBeating(Gimmicks::GimmickBehaviorBreakable& breakable) {
  // One trigger that an ally's attack sets off is enough; triggers with other conditions give null
  // here and are passed over.
  const auto answersHeroes = [](const Gimmicks::Triggers::Trigger& trigger) {
    const auto attacked = trigger.Condition().As<Gimmicks::Triggers::AttackedBy>();
    return attacked && std::ranges::count(attacked->Tags(), Tags::ActorAlly) > 0;
  };
  return std::ranges::any_of(breakable.TriggerSettingList().Triggers(), answersHeroes) &&
         !AI::GambitFilters::CrucialBreakable::IsCrucial(breakable);
}

// The order is the ranking: Choose compares these by value, so moving one changes what the hero
// does first.
enum class Urgency { NearFollower, NearBoss, NearThing, FarEnemy, Onward, IgnoredEnemy };

// Things count as near up to twice as far as enemies: with both 15 away, the chest is NearThing
// and goes before the enemy, who is FarEnemy. A place is Onward however close it is.
Urgency UrgencyOf(const Errand& errand, float wayLength, bool mindsEnemies) {
  constexpr float near = 10;
  if (errand.Is == Errand::Kind::Place) return Urgency::Onward;
  if (errand.Is != Errand::Kind::Enemy) return wayLength < 2 * near ? Urgency::NearThing : Urgency::Onward;
  if (!mindsEnemies) return Urgency::IgnoredEnemy;
  if (wayLength >= near) return Urgency::FarEnemy;
  return errand.Object->Tag() == Tags::ActorEnemyBoss ? Urgency::NearBoss : Urgency::NearFollower;
}

// None when the way ends farther from it than a blow or a step reaches.
std::optional<Errands::Way> WalkTo(vec3 from, const Errand& errand) {
  const std::shared_ptr<Engine::NavMesh> mesh = Engine::Navigation::MeshFor(Engine::Navigation::AgentTypes().front().Id);
  const std::unique_ptr<Engine::Route> route = mesh ? Engine::Route::From(mesh, from) : nullptr;
  if (!route) return {};
  route->PlanTo(errand.Position());
  // A place has to be entered, so the way must end almost in it. A partial route stopped short of
  // its goal and is allowed less of a gap than a whole one. The gap is level only, hence the
  // separate limit on height.
  const float farthest = errand.Is == Errand::Kind::Place ? 0.3f : route->IsPartial() ? 1.5f : 3;
  if (!route->IsPlanned() || errand.GapFrom(route->End()) > farthest || std::abs(route->End().y - errand.Position().y) > 4) return {};
  constexpr float lastSteps = 0.4f;
  // The route may end a little short of the errand, so the last steps make straight for the errand
  // itself.
  return Errands::Way{route->Remaining() > lastSteps ? route->NextCorner() : errand.Position(), route->Remaining()};
}

// Each spring that can be walked to from here is taken off this call's own copy of the list before
// the search goes on from the landings. The list shrinks with each level, so the recursion ends
// even where springs lead back to each other.
std::optional<Errands::Way> WalkOrLeapTo(vec3 from, const Errand& errand, std::vector<Ref<Gimmicks::GimmickBehaviorSpring>> springs) {
  if (const auto way = WalkTo(from, errand)) return way;
  // The springs of this island; none of them is tried again farther on.
  std::vector<std::pair<vec3, Errands::Way>> leaps;
  std::erase_if(springs, [&](const Ref<Gimmicks::GimmickBehaviorSpring>& spring) {
    const auto way = spring->Target() ? WalkTo(from, {Errand::Kind::Thing, spring->Host()}) : std::nullopt;
    if (way) leaps.emplace_back(spring->Target()->Position(), *way);
    return way.has_value();
  });
  std::optional<Errands::Way> best;
  // The next corner is that of the walk to the first spring, and the flight adds no length: 6 to
  // the spring and 9 from its landing make 15.
  for (const auto& [landing, way] : leaps)
    if (const auto rest = WalkOrLeapTo(landing, errand, springs); rest && (!best || way.Length + rest->Length < best->Length))
      best = {way.NextCorner, way.Length + rest->Length, true};
  return best;
}

}  // namespace

// Measured to the nearest point of the collider's box, or to the position where there is no
// collider. It is 0 anywhere above, below or inside the box, since height is left out.
float Errand::GapFrom(vec3 position) const {
  const Ref<Engine::Collider> collider = Object->GetComponent<Engine::Collider>();
  const Engine::Bounds body = collider ? collider->Bounds() : Engine::Bounds{Position(), vec3(0)};
  return glm::length((glm::clamp(position, body.Min(), body.Max()) - position) * vec3(1, 0, 1));
}

// Health decides for whatever can break. Other things, switches and enemies must carry an
// ITargetable, while a place is open as long as it is active.
bool Errand::IsOpen() const {
  if (!Object || !Object->ActiveInHierarchy()) return false;
  if (const auto breakable = Object->GetComponent<Gimmicks::GimmickBehaviorBreakable>()) return breakable->CurrentHealth() > 0;
  return Is == Kind::Place || Object->GetComponent<Targeting::ITargetable>()->IsAlive();
}

std::optional<Errands::Way> Errands::FindWay(vec3 from, const Errand& errand) {
  return WalkOrLeapTo(from, errand, ActiveGimmicks<Gimmicks::GimmickBehaviorSpring>());
}

std::vector<Errand> Errands::All() const {
  using enum Errand::Kind;
  std::vector<Errand> all;
  for (const Ref<Actor>& enemy : Battle::Environment::Instance().Enemies())
    if (enemy) all.push_back({Enemy, enemy->Host()});
  for (const auto& chest : ActiveGimmicks<Gimmicks::GimmickBehaviorTreasure>()) all.push_back({Thing, chest->Host()});
  for (const auto& breakable : ActiveGimmicks<Gimmicks::GimmickBehaviorBreakable>())
    if (IsForBeating(*breakable)) all.push_back({Thing, breakable->Host()});
  for (const auto& lever : ActiveGimmicks<Gimmicks::GimmickBehaviorSwitch>()) all.push_back({Switch, lever->Host()});
  for (const auto& volume : ActiveGimmicks<Gimmicks::GimmickBehaviorTrigger>()) all.push_back({Place, volume->Host()});
  // An entry whose time has passed no longer hides its errand, so nothing has to remove it.
  std::erase_if(all, [this](const Errand& errand) {
    const auto putOff = putOffUntil.find(errand.Object);
    return !errand.IsOpen() || (putOff != putOffUntil.end() && putOff->second > Engine::Clock::RealTime());
  });
  return all;
}

// Ranks compare by spring, then urgency, then length: a place 60 away on foot goes before an enemy
// whose way takes a spring. On a tie the one found first stays.
std::optional<Errand> Errands::Choose(vec3 from, bool mindsEnemies) const {
  std::optional<Errand> best;
  std::tuple<bool, Urgency, float> bestRank;
  for (const Errand& errand : All()) {
    const std::optional<Way> way = FindWay(from, errand);
    if (!way) continue;
    const std::tuple rank(way->TakesSpring, UrgencyOf(errand, way->Length, mindsEnemies), way->Length);
    // bestRank means nothing until there is a best, so that is asked first.
    if (best && rank >= bestRank) continue;
    best = errand;
    bestRank = rank;
  }
  return best;
}

void Errands::NoteWhereHeIs(vec3 position) {
  for (const auto& volume : ActiveGimmicks<Gimmicks::GimmickBehaviorTrigger>())
    if (const Errand place{Errand::Kind::Place, volume->Host()}; place.GapFrom(position) == 0) PutOff(place, 1h);
}

// A later call replaces the earlier time, even with a shorter one.
void Errands::PutOff(const Errand& errand, Seconds span) { putOffUntil[errand.Object] = Engine::Clock::RealTime() + span.count(); }

}  // namespace Radez::QV::Roads
