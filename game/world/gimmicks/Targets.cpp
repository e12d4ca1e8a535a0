/*
 * Runs what heroes can strike: treasures that open, switches that fire triggers and breakables
 * that lose health. Blows and damage come in through the broker of the gimmick's own object. A
 * treasure doesn't open on the blow itself: it asks the synchronizer, and OpenTreasure does the
 * work when the call comes back. A breakable counts its health down by one for each damage message
 * that gets through, tells its listeners and switches its object off at zero. Mark makes a gimmick
 * something to aim at, and the minimap icons and status bars are given a signal that ends them.
 */
#include "game/world/gimmicks/Targets.h"

#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/battle/runtime/Environment.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/events/Maps.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/world/gimmicks/Connectors.h"
#include "game/world/gimmicks/GimmickArchive.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickBehaviorTreasure)
REGISTER(GimmickBehaviorSwitch)
REGISTER(GimmickBehaviorBreakable)

namespace {

using ActorControllers::Hit;

// The attacker feels that he has struck something.
void AnswerBlow(const Hit& hit) {
  // A blow may come without an attacker, and then there is nobody to answer.
  if (!hit.Attacker()) return;
  const ActorControllers::HitResult result = hit.ResultOnGimmick();
  hit.Attacker()->Publish<Events::ActorControllers::ValidHit>(&result);
}

// The triggers are owned by the object named in the settings or, if none is named, by the gimmick
// itself.
Triggers::Owner StruckPart(const GimmickBehavior& gimmick, const OptionalObject& colliderObject) {
  const Ref<SceneObject> object = colliderObject.value_or(nullptr);
  return object ? object->Transform() : gimmick.Transform();
}

}  // namespace

// Without a box collider the size is zero, not an error.
vec3 TargetableGimmick::ColliderSize() const {
  const auto box = GetComponent<Engine::BoxCollider>();
  return box ? box->Size() : vec3(0);
}

Ref<Targeting::Target> TargetableGimmick::Mark(const Ref<Engine::Renderer>& renderer, bool hasMultipleRenderer) {
  const Ref<Targeting::Target> point = Targeting::Target::MarkWhole(this, Host());
  point->SetHasMultipleRenderer(hasMultipleRenderer);
  point->SetInScreenRenderer(renderer);
  return point;
}

// --- Treasures ---

void GimmickBehaviorTreasure::OnStarted() {
  const Ref<MapStatus> map = MapStatus::Current();
  const Ref<SceneObject> original = !map ? nullptr : IsWoodBox() ? map->WoodBoxTemplate() : map->TreasureTemplate();
  if (original) {
    // The looks become a child at the gimmick's own place and turn, so the two boxes differ by no
    // more than the child's local scale.
    const Ref<SceneObject> art = Engine::Instantiate(original, Transform(), {.Position = Position(), .Rotation = Transform()->Rotation()});
    ExtensionMethods::RequireComponent<TreasureConnector>(art)->ConnectToGimmick(this);
    const auto shape = art->GetComponent<Engine::BoxCollider>(), own = GetComponent<Engine::BoxCollider>();
    if (shape && own) {
      // Centre and size are both brought into the gimmick's space: a box 2 wide on looks scaled by
      // 0.5 becomes 1 wide here.
      own->SetCentre(shape->Centre() * art->Transform()->LocalScale());
      own->SetSize(shape->Size() * art->Transform()->LocalScale());
    }
  }
  // Without connected looks its own renderer stands in. That one may be null, so whoever walks the
  // list has to check.
  if (treasureRenderers.empty()) treasureRenderers = {CachedRenderer()};
}

void GimmickBehaviorTreasure::OnConnected(const Ref<SceneObject>& art) {
  treasureRenderers = art->GetComponentsInChildren<Engine::Renderer>();
  // At this point of the battle's end the looks are hidden, but the object stays active, so no
  // disabled message goes out.
  Postman::SceneBroker()
      .Receive<Events::Battle::CompleteBattleFinishPhaseA>()
      .First()
      .Subscribe([this] {
        for (const Ref<Engine::Renderer>& renderer : treasureRenderers)
          if (renderer) renderer->SetEnabled(false);
      })
      .AddTo(this);
}

void GimmickBehaviorTreasure::Initialize() {
  // An opened box gets no new listener, target or icon if this runs again.
  if (!Battle::BattleManager::Instance() || isOpened) return;
  // Each player answers for the blows of his own hero. The box opens when the room has heard of the first.
  Postman::GetObjectBroker(Host())
      ->Receive<Hit>()
      .First([](const Hit& hit) { return hit.Attacker() && hit.Attacker()->IsPlayerCharacter(); })
      .Subscribe([this](const Hit& hit) {
        AnswerBlow(hit);
        // First lets one request through for each listener. Two players may still both send one,
        // and OpenTreasure ignores the second.
        Battle::BattleManager::Instance()->Synchronizer()->SyncOpenTreasure(hit.Attacker(), ID());
      })
      .AddTo(hits);
  Mark(treasureRenderers.empty() ? nullptr : treasureRenderers.front(), true)->SetRadius(1);
  ShowOnMinimap();
}

void GimmickBehaviorTreasure::ShowOnMinimap() {
  const Ref<MapStatus> map = MapStatus::Current();
  const Ref<Engine::Sprite> icon = !map ? nullptr : IsWoodBox() ? map->WoodBoxIcon() : map->TreasureIcon();
  if (!icon) return;
  const auto broker = Postman::GetObjectBroker(Host());
  // The icon goes at whichever comes first, the opening or the switching off.
  const auto gone = Engine::Merge(broker->Receive<Events::Maps::MapGimmickTreasureOpened>().AsUnit(),
                                  broker->Receive<Events::Maps::MapGimmickTreasureDisabled>().AsUnit());
  Events::Battle::CreateRequestMinimapIcon::Get(Transform(), icon, gone.First()).PublishScene();
}

void GimmickBehaviorTreasure::OnDisabled() {
  // After an opening the icon has already had its signal, so switching off stays silent.
  if (!isOpened) Events::Maps::MapGimmickTreasureDisabled::Get().PublishObject(Host());
}

void GimmickBehaviorTreasure::OpenTreasure() {
  // The flag is set before anything else, so a repeated call can't open the box or give its drops
  // twice.
  if (std::exchange(isOpened, true)) return;
  DoOpen();
  const Ref<GimmickArchive> archive = MapStatus::Archive();
  // Outside a quest, or without an archive, the source is 0: the box still opens, but nothing
  // drops.
  const std::uint16_t sourceId = archive && Battle::BattleManager::QuestData() ? archive->TreasureSourceId(ID()) : 0;
  if (sourceId == 0) return;
  Battle::BattleDrops& drops = Battle::Environment::Instance().Drops();
  drops.OpenTreasure(sourceId);
  if (IsWoodBox()) drops.GetGoldAndManaFromWoodBox(TargetID(), Transform());
  Battle::BattleDrops::CreateEffects(Transform(), 0, sourceId);
}

// A chest stays in the way.
void GimmickBehaviorTreasure::DoOpen() {
  // From here on blows find no listener and heroes can't aim at it. The object itself stays
  // active, for a wooden box too.
  hits.Clear();
  if (Target()) Target()->SetEnabled(false);
  if (IsWoodBox()) {
    if (const auto box = GetComponent<Engine::BoxCollider>()) box->SetEnabled(false);
    if (const auto obstacle = GetComponent<Engine::NavObstacle>()) obstacle->SetEnabled(false);
  }
  Events::Maps::MapGimmickTreasureOpened::Get().PublishObject(Host());
}

// The names mean wooden box and treasure chest.
std::vector<TreasureSource> GimmickBehaviorTreasure::Sources() const { return {{ID(), 0, IsWoodBox() ? "木箱" : "宝箱"}}; }

// --- Switches ---

void GimmickBehaviorSwitch::Initialize() { triggerSettings.Initialize(ID(), StruckPart(*this, cachedColliderObject)); }

void GimmickBehaviorSwitch::OnConnected(const Ref<SceneObject>& art) { Mark(art->GetComponentInChildren<Engine::Renderer>()); }

// --- Breakables ---

void GimmickBehaviorBreakable::OnCreated() {
  TargetableGimmick::OnCreated();
  // Initialize asks for a bar only if this locator exists, so an empty text leaves the bar out
  // altogether.
  if (statusBarText.empty()) return;
  statusBarLocator = ExtensionMethods::NewChild(Transform(), "StatusBarLocator");
  statusBarLocator->SetLocalPosition(statusBarOffset);
}

// The first message counts and those within throttleTime after it are dropped. At 0.5 seconds,
// blows at 0, 0.2 and 0.6 cost two points, and the one at 0.2 isn't answered to its attacker
// either.
void GimmickBehaviorBreakable::RegisterEvents() {
  Postman::GetObjectBroker(Host())
      ->Receive<Events::Maps::MapGimmickDamaged>()
      .ThrottleFirst(throttleTime, &TimeScheduler())
      .Subscribe([this](const Events::Maps::MapGimmickDamaged& damage) { OnDamaged(damage); })
      .AddTo(this);
}

void GimmickBehaviorBreakable::OnConnected(const Ref<SceneObject>& art) {
  if (canTarget) Mark(art->GetComponentInChildren<Engine::Renderer>());
}

void GimmickBehaviorBreakable::Initialize() {
  // At least one point, so that a breakable set up with 0 breaks at its first blow.
  SetCurrentHealth(std::max(healthPoint, 1));
  triggerSettings.Initialize(ID(), StruckPart(*this, cachedColliderObject));
  // The health is announced from OnDamaged and not from SetCurrentHealth, so setting the start
  // value can't end the icon or the bar.
  const Observable<Unit> broken = HealthProperty().First([](std::int32_t health) { return health < 1; }).AsUnit();
  if (minimapIcon) Events::Battle::CreateRequestMinimapIcon::Get(Transform(), minimapIcon, broken).PublishScene();
  if (statusBarLocator)
    Events::Battle::CreateRequestOtherStatusUI::Get(hpRateProperty, Engine::Localize(statusBarText), statusBarLocator, broken)
        .PublishScene();
}

void GimmickBehaviorBreakable::SetCurrentHealth(std::int32_t value) {
  currentHealth = value;
  // With 4 points, 3 left give 0.75. A healthPoint below 1 gives 0 instead of a division by zero.
  hpRateProperty.Set(healthPoint < 1 ? 0 : static_cast<float>(value) / static_cast<float>(healthPoint));
}

void GimmickBehaviorBreakable::OnDamaged(const Events::Maps::MapGimmickDamaged& damage) {
  // Damage may come without a hit. It costs a point just the same.
  if (damage.LastHit()) AnswerBlow(*damage.LastHit());
  SetCurrentHealth(currentHealth - 1);
  // The rate is already up to date when listeners hear of the blow, and they hear of the last one
  // before the object is switched off.
  healthSubject.OnNext(std::int32_t{currentHealth});
  if (currentHealth < 1) Host()->SetActive(false);
}

}  // namespace Radez::QV::Maps::Gimmicks
