/*
 * Ties the visible objects of a scene to the gimmick behaviors that drive them. A connector looks
 * its gimmick up by id when it starts and, if that fails, tries again as additive scenes load;
 * Attach then stores the behavior that the effects are spawned through. Breakable connectors go on
 * to watch the gimmick's health and answer with effects, flashes and motions. Treasure connectors
 * skip the search: they are handed their gimmick through ConnectToGimmick, which has to run before
 * OnStarted.
 */
#include "game/world/gimmicks/Connectors.h"

#include "engine/animation/Animator.h"
#include "game/battle/effects/RendererFlashController.h"
#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/events/Maps.h"
#include "game/foundation/events/Scenes.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/world/gimmicks/Targets.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickConnector)
REGISTER(BreakableConnector)
REGISTER(BreakableAnimatorConnector)
REGISTER(TreasureConnector)

std::int32_t BaseConnector::GimmickID() const {
  // An id of its own wins over the hierarchy. Attach writes the found id back here, so later calls
  // no longer depend on the parents.
  if (gimmickID != 0) return gimmickID;
  const auto above = GetComponentInParents<GimmickBehavior>();
  return above ? above->ID() : 0;
}

void BaseConnector::OnStarted() {
  if (Connect()) return;
  // Later events do no harm once connected, because Connect then returns false at once. The call
  // is virtual, so a breakable that connects late still gets its health subscription.
  Postman::SceneBroker().Receive<Events::LoadedAdditiveSceneEvent>().Subscribe([this] { Connect(); }).AddTo(this);
}

bool BaseConnector::Connect() {
  const Ref<GimmickBehavior> gimmick = GimmickBuilder::FindBehavior(GimmickID());
  if (behavior || !gimmick) return false;
  if (collisionAsParent && !Transform()->IsBelow(*gimmick->Transform())) Transform()->SetParent(gimmick->Transform());
  if (syncTransform) ExtensionMethods::SyncTransform(Transform(), gimmick->Transform());
  Attach(gimmick);
  return true;
}

void BaseConnector::Attach(const Ref<GimmickBehavior>& gimmick) {
  behavior = gimmick;
  gimmickID = gimmick->ID();
  gimmick->OnConnected(Host());
}

// --- Of breakables ---

bool BreakableConnector::Connect() {
  // False also means "already connected", which keeps the health from being subscribed to twice.
  if (!BaseConnector::Connect()) return false;
  for (const auto& breakable : GimmickBuilder::Resolve<GimmickBehaviorBreakable>({GimmickID()}))
    breakable->HealthProperty().Subscribe([this](std::int32_t health) { health < 1 ? OnBroken() : OnDamaged(); }).AddTo(this);
  return true;
}

void BreakableConnector::OnDamaged() {
  behavior->SpawnEffect(damagedEffect.value_or(nullptr), Transform()->Position(), damagedEffectDuration);
}

void BreakableConnector::SpawnBrokenEffect() {
  behavior->SpawnEffect(brokenEffect.value_or(nullptr), Transform()->Position(), brokenEffectDuration);
}

void BreakableConnector::OnBroken() {
  SpawnBrokenEffect();
  Host()->SetActive(false);
}

void BreakableAnimatorConnector::OnCreated() {
  if (animator && controller) {
    animator->SetController(controller->ToRuntimeAnimatorController());
    animator->SetFireEvents(false);  // the clips may be an enemy's, whose events strike
  }
  if (animator) animator->CrossFade(Engine::NameId(defaultMotion), 0);
}

void BreakableAnimatorConnector::OnDamaged() {
  BreakableConnector::OnDamaged();
  Flash();
}

// Does not call the base version, which would switch the host off and hide the down motion.
void BreakableAnimatorConnector::OnBroken() {
  SpawnBrokenEffect();
  Flash();
  if (animator) animator->CrossFade(Engine::NameId(downMotion), 0.2f);
  if (drawsCamera) Events::CameraControllers::FocusOn::Get(Transform()).PublishScene();
}

void BreakableAnimatorConnector::Flash() {
  const Ref<Battle::BattleAdjusters> tuning = Battle::BattleAdjusters::Instance();
  if (!tuning) return;
  // Built at the first flash and kept; renderers added to the object after that are not part of
  // it.
  if (!flashController) {
    flashController = std::make_shared<Battle::RendererFlashController>(tuning->RendererFlashAdjuster->Player, nullptr);
    flashController->AddRenderers(GetComponentsInChildren<Engine::Renderer>());
  }
  flashController->CreateDamageTweener();
}

// --- Of treasures ---

void TreasureConnector::ConnectToGimmick(const Ref<GimmickBehavior>& gimmick) {
  sound.Initialize();
  // Set before the null check, so that an object made without a gimmick still survives OnStarted.
  isCreatedByCollisionScene = true;
  if (!gimmick) return;
  Attach(gimmick);
  Postman::GetObjectBroker(gimmick->Host())
      ->Receive<Events::Maps::MapGimmickTreasureOpened>()
      .First()
      .Subscribe([this] { OnOpened(); })
      .AddTo(this);
}

Ref<GimmickBehaviorTreasure> TreasureConnector::Treasure() const { return behavior.As<GimmickBehaviorTreasure>(); }

void TreasureConnector::OnStarted() {
  if (!isCreatedByCollisionScene) Engine::Destroy(Host());
}

void TreasureConnector::OnOpened() {
  // The optional may be empty or hold a null reference, hence two tests.
  if (animator && *animator && !stateName.empty()) (*animator)->Play(Engine::NameId(stateName));
  sound.Play(*behavior);
  behavior->SpawnEffect(openEffect.value_or(nullptr), Transform()->Position(), openEffectDuration);
  if (Treasure() && Treasure()->IsWoodBox()) Host()->SetActive(false);
}

}  // namespace Radez::QV::Maps::Gimmicks
