/*
 * Chooses what an actor aims at and holds that choice as the lock. A search filters the markers by
 * reach, cone and visibility, drops gimmicks when an enemy is near, then scores the rest against
 * each other and takes the highest. Each setting of the lock is published on the actor's object
 * together with the shared candidate list. A search needs both transform and property; a targeter
 * without a property can only be given its target.
 */
#include "game/world/targeting/Targeter.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/objects/Tags.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Targeting {
namespace {

struct Candidates : std::vector<Ref<Target>> {};

// The span of one measure over the candidates of a search. Where all are alike, it prefers nobody.
class Range {
public:
  void Set(float value) {
    min = isValid ? std::min(min, value) : value;
    max = isValid ? std::max(max, value) : value;
    isValid = true;
  }
  float Max() const { return max; }
  // Scales a value to 0..1 within the span, and EvaluteMin turns that round. For distances 2, 4
  // and 10, EvaluteMin gives 1, 0.75 and 0. The check for width also prevents a division by zero.
  float EvaluteMax(float value) const { return IsWide() ? (value - min) / (max - min) : 0; }
  float EvaluteMin(float value) const { return IsWide() ? 1 - EvaluteMax(value) : 0; }

private:
  bool IsWide() const { return max - min > std::numeric_limits<float>::denorm_min(); }

  float min = 0, max = 0;
  bool isValid = false;
};

struct PriorityRange {
  Range distance, azimuth, elevation, enemyType, gimmickType, distanceToDensity;
  vec3 targetsDensityPoint{0};
};

// Unlike the engine's angle, this one is 90 degrees for a vector without a direction: what hangs straight above is neither ahead nor level.
float ConeAngle(vec3 a, vec3 b) {
  // Rounding can push the dot product slightly past 1, where acos gives no number; hence the
  // clamp.
  return glm::degrees(std::acos(std::clamp(glm::dot(Engine::Normalized(a), Engine::Normalized(b)), -1.0f, 1.0f)));
}

// A marker as somebody sees it.
struct Bearing {
  Bearing(const Engine::Transform& eye, const Target& marker) : way(marker.Transform()->Position() - eye.Position()), eye(eye) {}
  float Distance() const { return glm::length(way); }
  float Azimuth() const { return ConeAngle(Flat(), eye.Forward()); }
  float Elevation() const { return ConeAngle(way, Flat()); }
  vec3 Flat() const { return {way.x, 0, way.z}; }

  vec3 way;
  const Engine::Transform& eye;
};

}  // namespace

REGISTER(TargetingProperty)

float TargetingProperty::GetEnemyWeight(std::string_view tag) const {
  if (tag == Tags::ActorEnemyMinionBroken) return Weight.enemy.MinionBroken;
  if (tag == Tags::ActorEnemyMinion) return Weight.enemy.Minion;
  if (tag == Tags::ActorEnemyKey) return Weight.enemy.KeyEnemy;
  if (tag == Tags::ActorEnemyBoss) return Weight.enemy.Boss;
  return 0;
}

float TargetingProperty::GetGimmickWeight(std::string_view tag) const {
  if (tag == Tags::GimmickZadezedeSmall) return Weight.gimmick.SmallZadezede;
  if (tag == Tags::GimmickZadezedeMedium) return Weight.gimmick.MediumZadezede;
  if (tag == Tags::GimmickZadezedeLarge) return Weight.gimmick.LargeZadezede;
  if (tag == Tags::GimmickZadezedeItem) return Weight.gimmick.ItemZadezede;
  return 0;
}

// --- The lock ---

void Targeter::SetCurrent(const Ref<ITargetable>& value) {
  const Ref<ITargetable> last = std::exchange(current, value);
  // Without a transform the lock still changes, but nobody is told. The event points to the shared
  // list itself, so a listener that starts a search changes what later listeners read.
  if (transform) Events::Battle::Targeted::Get(this, current, last, &Engine::Single<Candidates>()).PublishObject(transform->Host());
}

Ref<ITargetable> Targeter::Targeting(const std::vector<Ref<Target>>& markers) {
  const Ref<Target> best = GetTarget(markers);
  // A search that finds nothing clears the lock, as null is passed on.
  return Targeting(best ? best->Targetable() : nullptr);
}

Ref<ITargetable> Targeter::Targeting(const Ref<ITargetable>& targetable) {
  SetCurrent(targetable);
  return current;
}

bool Targeter::IsTargeting(const Ref<Engine::Transform>& place) const { return current && place == current->Transform(); }
bool Targeter::IsTargeting(const Ref<Actor>& actor) const { return current && current->Owner() == actor; }

// --- The search ---

Ref<Target> Targeter::GetTarget(const std::vector<Ref<Target>>& markers) const {
  auto& candidates = Engine::Single<Candidates>();
  candidates.clear();
  for (const Ref<Target>& marker : markers)
    if (marker && marker->InScreenObject() && CanTarget(*marker)) candidates.push_back(marker);
  if (candidates.empty()) return {};
  // With an enemy near, even one that cannot be aimed at, boxes and creatures must wait.
  if (std::ranges::any_of(markers, [this](const Ref<Target>& marker) { return marker && IsEnemyInRange(*marker); }))
    std::erase_if(candidates, [](const Ref<Target>& marker) { return !marker->IsEnemy(); });
  // The list may be empty by now: an enemy behind the player removes the gimmicks without being a
  // candidate itself. BestOf then returns none.
  return BestOf(candidates);
}

bool Targeter::CanTarget(const Target& marker) const {
  const TargetingProperty::TargetingFilter& filter = property->Filter;
  const Bearing bearing(*transform, marker);
  // The radius extends the reach: range 10 and radius 1.5 admit a marker at 11.5. The angles are
  // measured from the middle of the cone, so a full width of 120 admits less than 60 to either
  // side. Being alive is not asked here; it only adds to the score.
  return bearing.Distance() <= filter.AttackRange + marker.Radius() && bearing.Azimuth() < filter.Azimuth / 2 &&
         bearing.Elevation() < filter.Elevation / 2 && (filter.ScreenOutTargeting || marker.InScreenObject()->IsIn()) &&
         !Battle::ActorExtentions::IsSmashKnockout(marker.Owner().As<Actor>());
}

bool Targeter::IsEnemyInRange(const Target& marker) const {
  // Neither radius nor cone counts here. With range 10, an enemy at 11 may be a candidate through
  // its radius and still leave the gimmicks in, so BestOf can meet both kinds.
  return marker.IsEnemy() && Bearing(*transform, marker).Distance() <= property->Filter.AttackRange;
}

Ref<Target> Targeter::BestOf(const std::vector<Ref<Target>>& candidates) const {
  const TargetingProperty::TargetingWeight& weight = property->Weight;
  PriorityRange range;
  for (const Ref<Target>& marker : candidates) {
    const Bearing bearing(*transform, *marker);
    const bool isEnemy = marker->IsEnemy();
    // The first pass measures and widens the spans, since no value can be scaled before all are
    // known. The doubled angles match the full widths of the filter and do not alter the scaled
    // result.
    const Target::TargetPriorities& measured = marker->Priorities() = {
        .distance = bearing.Distance(),
        .azimuth = 2 * bearing.Azimuth(),
        .elevation = 2 * bearing.Elevation(),
        .alive = isEnemy && !ITargetableExtensions::IsNullOrDead(marker->Targetable()) ? static_cast<float>(weight.Alive) : 0,
        .lastTarget = marker->Targetable() == current ? static_cast<float>(weight.LastTarget) : 0,
        .enemyType = isEnemy ? property->GetEnemyWeight(marker->CachedTag()) : 0,
        .gimmickType = isEnemy ? 0 : property->GetGimmickWeight(marker->CachedTag()),
    };
    range.distance.Set(measured.distance);
    range.azimuth.Set(measured.azimuth);
    range.elevation.Set(measured.elevation);
    range.enemyType.Set(measured.enemyType);
    range.gimmickType.Set(measured.gimmickType);
    range.targetsDensityPoint += marker->Transform()->Position();
  }
  for (const Ref<Target>& marker : candidates) {
    // The middle of all candidates needs the finished sum, hence a second pass. The marker closest
    // to it gains most from the Density weight.
    const vec3 middle = range.targetsDensityPoint / static_cast<float>(candidates.size());
    marker->Priorities().density = glm::distance(marker->Transform()->Position(), middle);
    range.distanceToDensity.Set(marker->Priorities().density);
  }

  Ref<Target> best;
  float bestScore = 0;
  for (const Ref<Target>& marker : candidates) {
    const Target::TargetPriorities& measured = marker->Priorities();
    float score = range.distance.EvaluteMin(measured.distance) * weight.Distance;
    score += range.azimuth.EvaluteMin(measured.azimuth) * weight.Azimuth;
    score += range.elevation.EvaluteMin(measured.elevation) * weight.Elevation;
    // Scaled by the highest weight present. With types worth 10, 25 and 40, the scores are 0, 20
    // and 40; if all are of one type, each gets 0.
    score += range.enemyType.EvaluteMax(measured.enemyType) * range.enemyType.Max();
    score += range.gimmickType.EvaluteMax(measured.gimmickType) * range.gimmickType.Max();
    score += range.distanceToDensity.EvaluteMin(measured.density) * weight.Density;
    score += measured.alive;
    // The bonus for the last target is added unscaled, which steadies the lock. If Distance weighs
    // 50 and LastTarget 60, the nearer of two otherwise equal markers gets 50 and the locked,
    // farther one 60, so the lock stays. The rate multiplies the bonus too.
    score = marker->PriorityRate() * (measured.lastTarget + score);
    // The first candidate is taken whatever its score, even 0. On a tie the earlier marker in the
    // list stays.
    if (best && score <= bestScore) continue;
    best = marker;
    bestScore = score;
  }
  return best;
}

// --- TargeterAttacher ---

std::shared_ptr<Targeter> TargeterAttacher::Attach(const Ref<Actor>& actor) {
  const bool searches = actor->IsPlayerCharacter();
  // The profile stays that of the hero who came out first.
  const auto targeter =
      std::make_shared<Targeter>(searches ? Battle::BattleAdjusters::Instance()->GetTargeter(actor->Status()->Job()) : nullptr);
  targeter->SetTransform(actor->Transform());
  actor->SetTargeter(targeter);
  if (!searches) return targeter;

  // Only a win ends the answering of Targeting and clears the lock. The subscriptions share
  // ownership of the targeter and are tied to the actor.
  const auto won = Postman::SceneBroker().Receive<Events::Maps::MapFinish>().First(
      [](const Events::Maps::MapFinish& finish) { return finish.Result() == Maps::MapResult::Win; });
  actor->Receive<Events::Battle::Targeting>().TakeUntil(won).Subscribe([targeter] { targeter->Targeting(); }).AddTo(actor);
  won.Subscribe([targeter] { targeter->ResetCurrent(); }).AddTo(actor);
  return targeter;
}

}  // namespace Radez::QV::Targeting
