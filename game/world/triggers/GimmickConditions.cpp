/*
 * Turns events on a gimmick's own object, the passing of quest time and the fever of the player's
 * hero into streams of bare signals. Condition::Initialize asks for such a stream each time a
 * trigger starts, cuts it to the repeat count and shares it, so the filters here only decide what
 * counts. They read fields such as tags through the captured this when an event arrives, so a
 * condition must outlive its stream. AttackedBy and Timer also keep state beside the stream, the
 * last hit and the countdown, for others to read.
 */
#include "game/world/triggers/GimmickConditions.h"

#include "engine/physics/Collider.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/runtime/Environment.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/foundation/objects/Tags.h"
#include "game/world/gimmicks/Cues.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

REGISTER(Activated)
REGISTER(AttackedBy)
REGISTER(CharacterEnter)
REGISTER(CollidedBy)
REGISTER(IsBroken)
REGISTER(Timer)
REGISTER(FeverChanged)
REGISTER(CharacterChanged)

namespace {

// Only components hear of solid touches.
class CollisionEar : public Engine::Component {
public:
  void OnCollisionEnter(Engine::Collider& other, vec3 normal) override { Collisions.OnNext({other.Host(), normal}); }

  Subject<std::pair<Ref<SceneObject>, vec3>> Collisions;
};

}  // namespace

Observable<Unit> Activated::Watch(GimmickBehaviorWall& wall) {
  return wall.ActivenessAsObservable().Where([this](bool value) { return value == isActive; }).AsUnit();
}

Observable<Unit> AttackedBy::InitializeCondition(const Owner& owner) {
  using ActorControllers::Hit;
  // The hit is stored behind the filter but before the signal goes on, so BreakGimmick, which runs
  // inside that signal, finds in LastHit the very blow that set it off.
  return Postman::GetObjectBroker(owner->Host())
      ->Receive<Hit>()
      .Where([this](const Hit& hit) { return hit.Attacker() && ExtensionMethods::CompareTags(hit.Attacker()->Host(), tags); })
      .Do([this](const Hit& hit) { lastHit = hit; })
      .AsUnit();
}

Observable<Unit> CharacterEnter::InitializeCondition(const Owner& owner) {
  // The check point is set ahead of the tag filter, which is why tags do not matter to it. It
  // needs a live stream, though: with a repeat count of 1, the first object that passes the tags
  // ends it.
  return owner->WhenTriggerEnter()
      .Select([](const Ref<Engine::Collider>& other) { return Ref<SceneObject>(other->Host()); })
      .Do([isCheckPoint = static_cast<bool>(owner.As<GimmickBehaviorTrigger>())](const Ref<SceneObject>& object) {
        if (!isCheckPoint || object->Tag() != Tags::ActorAlly) return;
        if (const Ref<Actor> hero = Battle::Environment::Instance().GetActor(object)) hero->SetCheckPoint(hero->Transform()->Position());
      })
      .Where([this](const Ref<SceneObject>& object) { return ExtensionMethods::CompareTags(object, tags); })
      .AsUnit();
}

Observable<Unit> CollidedBy::InitializeCondition(const Owner& owner) {
  return ExtensionMethods::RequireComponent<CollisionEar>(owner->Host())
      ->Collisions
      .Where([this](const Ref<SceneObject>& other, vec3 normal) {
        return ExtensionMethods::CompareTags(other, tags) && ComesFromItsSide(normal);
      })
      .AsUnit();
}

bool CollidedBy::ComesFromItsSide(vec3 normal) const {
  // The order must follow CollisionDirection, from Up at 0 to Left at 5. Any is -1 and has to
  // return before the lookup, as the cast would make it a huge index.
  static constexpr std::array<vec3, 6> worldDirections{{{0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-1, 0, 0}}};
  if (direction == Direction::Any) return true;
  // The negative cosine grows with the angle.
  const float cosine = glm::dot(-normal, worldDirections.at(static_cast<std::size_t>(direction)));
  // Negating both cosines keeps the order of the angles without an arccosine. For Up and a normal
  // of (0, -1, 0) the cosine is 1, so -1 stands for 0 degrees; 60 degrees give -0.5, which is
  // rightly the greater.
  return ConditionUtility::Evaluate(mode, -cosine, -std::cos(glm::radians(degree)));
}

Observable<Unit> IsBroken::Watch(GimmickBehaviorBreakable& breakable) {
  return breakable.HealthProperty().Where([](std::int32_t health) { return health < 1; }).AsUnit();
}

ReadOnlyProperty<float> Timer::CountDownProperty() const {
  // A reader may come before the trigger has started; it then sees the full duration.
  if (!countDown.HasValue()) countDown.Set(duration);
  return countDown;
}

Observable<Unit> Timer::InitializeCondition(const Owner& owner) {
  auto& questTime = TimeManagements::VirtualTimeScaleSchedulers::Quest();
  // Reset before the count begins: after an earlier run the value may stand at 0, and TakeWhile
  // would end the new count on its first frame.
  countDown.Set(duration);
  // This only feeds the countdown; the signals come from the interval below. With a duration of 2
  // and frames of 0.5 it shows 1.5, 1, 0.5 and 0, then stays at 0 while the interval goes on.
  Engine::EveryFrame()
      .TakeUntilDisabled(owner)
      .TakeWhile([this] { return CountDown() > 0; })
      .Subscribe([this, &questTime] { countDown.Set(std::max(CountDown() - questTime.DeltaTime(), 0.0f)); })
      .AddTo(counting);
  return Engine::Interval(Seconds(duration), &questTime).TakeUntilDisabled(owner).AsUnit();
}

Observable<Unit> FeverChanged::InitializeCondition(const Owner&) {
  using Events::Battle::FeverNotifier;
  // Waits until there is a player's hero and then listens to that one; a later change of hero is
  // not followed until the trigger starts anew.
  return Battle::Environment::Instance()
      .Player()
      .NotNull()
      .First()
      .SelectMany([](const Ref<Actor>& player) { return player->Receive<FeverNotifier>(); })
      .Where([this](const FeverNotifier& fever) { return fever.IsStarted() ? triggerOnFeverStarted : triggerOnFeverFinished; })
      .AsUnit();
}

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
