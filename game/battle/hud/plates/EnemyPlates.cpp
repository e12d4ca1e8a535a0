/*
 * Fills the bars of enemies and decides which small ones show. Small plates do not update
 * themselves: in the late frame the updater drops those whose enemy is gone, gathers those that
 * may show, and calls OnUpdate(true) on the picked ones and OnUpdate(false) on the rest. Boss
 * plates are rented when the map asks for them and stay until the boss is beaten or has no hit
 * points left. Both kinds hand their gauges to EnemyGauges, which ties its subscriptions to the
 * plate's own.
 */
#include "game/battle/hud/plates/EnemyPlates.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/status/ActorStatus.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV::Battle::UI {

REGISTER(EnemyStatusUIController)
REGISTER(EnemyStatusUIUpdater)
REGISTER(BossStatusUIController)
REGISTER(BossStatusUISpawner)

namespace {

const Adjusters::EnemyStatusUIAdjuster& EnemyPlateTuning() { return *BattleAdjusters::Instance()->EnemyStatusUiAdjuster; }

}  // namespace

void EnemyGauges::Follow(const ActorStatusPtr& status, PoolableHudPart& plate, Subscriptions& use) const {
  ShowElement(*elementIcon, QV::UI::SpritePackageHash::MarkElementsSmall, *status);
  Write(*actorStatusText, Engine::Localize("Words/Level_Name", status->Level(), status->Name()));
  blastGauge->SetActive(BattleAdjusters::Instance()->EnemyRankConfig->IsVisibleBlastGauge(status->EnemyRank()));
  // Not from where the plate's last enemy left them.
  hitPoint->SetImmediate(status->HPRate());
  // Turned round: a durability rate of 0.3 fills the gauge to 0.7, and a rate of 0 fills it up.
  blast->SetImmediate(1 - status->BlastDurabilityRate());

  Moments::BlastDurability(*status)
      .Subscribe([this, status] {
        blast->Set(1 - status->BlastDurabilityRate());
        blastGaugeMaxEffect->SetActive(status->BlastDurabilityRate() <= 0);
      })
      .AddTo(use);
  Moments::HitPoints(*status)
      .Subscribe([this, status, &plate] {
        hitPoint->Set(status->HPRate());
        if (!status->IsAlive()) plate.Remove();
      })
      .AddTo(use);
}

// --- Over an enemy's head ---

void EnemyStatusUIController::Initialize(const Ref<Actor>& enemy) {
  Follow(enemy, EnemyPlateTuning().VisibleOnDamageDuration);
  // Without models there is no front() to take. The null makes the plate float at the enemy's own
  // transform.
  FindHead(enemy->CharacterModels().empty() ? nullptr : enemy->CharacterModels().front());
  canvasGroup->SetAlpha(0);
  // A fade from the last use would go on changing the alpha that is set next.
  statusTextFadeOut.Kill();
  actorStatusTextParent->SetAlpha(0);

  const auto marks = QV::UI::SpritePackageManager::Instance().FindPackage(QV::UI::SpritePackageHash::EnemyStatusUIEnemyMarks);
  // The rank's number picks the sprite. OnUpdate turns the mark on only if there is one.
  mark->SetSprite(marks->Find(static_cast<int>(enemy->Status()->EnemyRank())));
  mark->Host()->SetActive(false);

  Environment::Instance()
      .Player()
      .NotNull()
      .SelectMany([](const Ref<Actor>& player) { return player->Receive<Events::Battle::Targeted>(); })
      .Subscribe([this](const Events::Battle::Targeted& targeted) { OnTargeted(targeted); })
      .AddTo(use);
  gauges.Follow(enemy->Status(), *this, use);
  // Half the width, as KeepNameOnScreen reckons from the middle of the name. It is measured after
  // gauges.Follow has written the level and name.
  nameReach = actorStatusTextParent->GetComponentInChildren<Engine::Label>(Engine::IncludeInactive)->PreferredSize().x / 2;
}

// An enemy's name shows for a moment when the player turns to him.
void EnemyStatusUIController::OnTargeted(const Events::Battle::Targeted& targeted) {
  const bool isTarget = targeted.CurrentOwner() == actor;
  // When the player turns from one enemy to another, the first hides his name and the second shows
  // it, while the plates of others return here. A move between two targets of the same enemy
  // counts as a change too and shows his name again.
  const bool hasChanged = isTarget ? targeted.CurrentTarget() != targeted.LastTarget() : targeted.LastOwner() == actor;
  if (!hasChanged) return;
  // A fade that still runs would overwrite the alpha set below.
  statusTextFadeOut.Kill();
  actorStatusTextParent->SetAlpha(isTarget ? 1 : 0);
  if (!isTarget) return;
  const Adjusters::EnemyStatusUIAdjuster& tuning = EnemyPlateTuning();
  statusTextFadeOut = Engine::FadeTo(actorStatusTextParent, 0, tuning.TargetedStatusTextVisibleDuration)
                          .Delay(tuning.TargetedStatusTextVisibleDelay)
                          .Ease(tuning.TargetedStatusTextFadeOutEase);
}

bool EnemyStatusUIController::IsTargeted(const Ref<Actor>& player) const {
  return player->Targeter() && player->Targeter()->IsTargeting(actor);
}

bool EnemyStatusUIController::CanVisible(const Ref<Actor>& player) const {
  // The order matters: a rank without a plate stays hidden even when targeted, and a target shows
  // without the test of his position. The others have to pass that test and then need few hit
  // points, nearness or a recent hit.
  if (!BattleAdjusters::Instance()->EnemyRankConfig->IsVisibleStatusUI(actor->Status()->EnemyRank())) return false;
  if (IsTargeted(player)) return true;
  if (!PointOver(actor->Transform()->Position())) return false;
  const Adjusters::EnemyStatusUIAdjuster& tuning = EnemyPlateTuning();
  // DistanceTo gives a square, so the limit is squared as well: a VisibleDistance of 10 is
  // compared as 100.
  return actor->HPRate() <= tuning.VisibleOnRemainHP || DistanceTo(player) <= tuning.VisibleDistance * tuning.VisibleDistance ||
         afterDamage.IsRunning();
}

void EnemyStatusUIController::OnUpdate(bool canVisible) {
  if (canVisible && mark->Sprite()) mark->Host()->SetActive(true);
  // The mark is not hidden by the group's alpha, so a plate whose mark is on has to keep moving
  // even while its bar is hidden.
  if (canVisible || mark->Host()->ActiveSelf()) FloatOver(TargetPosition());
  // After FloatOver, because the shift is worked out from where the plate stands in this frame.
  if (canVisible && actorStatusTextParent->Alpha() > 0) KeepNameOnScreen();
  // A boss has the large plate.
  canvasGroup->SetAlpha(canVisible && actor->Status()->EnemyRank() != EnemyRank::Boss ? 1 : 0);
  // The updater calls OnUpdate once a frame for a plate, shown or not. A second call would make
  // the countdown run twice as fast.
  afterDamage.Tick();
}

// Of one who is at the edge himself.
void EnemyStatusUIController::KeepNameOnScreen() {
  const Engine::Rect& layer = Engine::RectTransform::Of(Transform()->Parent())->Rect();
  const float head = Transform()->LocalPosition().x;
  const Ref<Engine::Transform> name = actorStatusTextParent->Transform();
  const vec3 place = name->LocalPosition();
  // The resting place is stored once, before the first shift, so that shifts replace each other
  // and do not add up.
  if (!nameRest) nameRest = place.x;
  const bool isSeen = head > layer.min.x && head < layer.max.x;
  // On a layer from -360 to 360 with a nameReach of 80, a head at 320 is clamped to 280 and the
  // name moves by -40. Once the head itself is outside, the name goes back to its rest.
  const float shift = isSeen ? std::clamp(head, layer.min.x + nameReach, layer.max.x - nameReach) - head : 0;
  name->SetLocalPosition({*nameRest + shift, place.y, place.z});
}

// --- Which of them show ---

void EnemyStatusUIUpdater::OnCreated() {
  BattleManager::WhenBattleIsOver().Subscribe([this] { Host()->SetActive(false); }).AddTo(this);
}

void EnemyStatusUIUpdater::Add(const Ref<EnemyStatusUIController>& plate) {
  std::erase(plates, plate);  // from its last use
  plates.push_back(plate);
}

std::size_t EnemyStatusUIUpdater::Pick(std::span<const Candidate> candidates) {
  std::size_t pick = 0;
  // Stops as soon as the pick is the target. Squared distances 9, 4, 4 without a target give index
  // 2. With 9, 4, 1 and the second as target it stays at 1, and with 4, 9 and the second as target
  // it stays at 0.
  for (std::size_t next = 1; next < candidates.size() && !candidates[pick].IsTargeted; ++next)
    if (candidates[next].Distance <= candidates[pick].Distance) pick = next;
  return pick;
}

void EnemyStatusUIUpdater::OnLateFrame() {
  if (plates.empty()) return;
  const Ref<Actor> player = Environment::Instance().Player().Value();
  for (const Ref<EnemyStatusUIController>& plate : plates)
    if (!plate->CanUpdate()) plate->Remove();
  // This also takes out plates that removed themselves when their enemy ran out of hit points.
  std::erase_if(plates, [](const Ref<EnemyStatusUIController>& plate) { return plate->IsPooledInstance(); });

  willVisibleUIs.clear();
  for (const Ref<EnemyStatusUIController>& plate : plates) {
    if (player && plate->CanVisible(player))
      willVisibleUIs.push_back({plate->DistanceTo(player), plate->IsTargeted(player), plate});
    else
      plate->OnUpdate(false);
  }
  for (std::int32_t shown = 0; shown < EnemyPlateTuning().VisibleLimit && !willVisibleUIs.empty(); ++shown) {
    // Picks again from what is left in each round. Erasing keeps the order of the others, on which
    // Pick depends between equals, and it ends the iterator, so the plate is updated first.
    const auto pick = willVisibleUIs.begin() + static_cast<std::ptrdiff_t>(Pick(willVisibleUIs));
    pick->Plate->OnUpdate(true);
    willVisibleUIs.erase(pick);
  }
  for (const Candidate& passedOver : willVisibleUIs) passedOver.Plate->OnUpdate(false);
}

// --- Bosses ---

void BossStatusUIController::Initialize(const Ref<Actor>& boss) {
  Moments::Defeat(boss).Subscribe([this] { Remove(); }).AddTo(use);  // the map may also send a boss away alive
  gauges.Follow(boss->Status(), *this, use);
}

void BossStatusUISpawner::OnCreated() {
  Postman::SceneBroker()
      .Receive<Events::Maps::MapTriggerShowStatusUI>()
      .Subscribe([this](const auto& request) {
        // Enemies who are already there get their plate at once, those still to come when they
        // spawn.
        for (const Ref<Actor>& boss : request.SpawnedEnemies()) Create(boss);
        request.WillSpawnAsObservable().Subscribe([this](const Ref<Actor>& boss) { Create(boss); }).AddTo(this);
      })
      .AddTo(this);
}

void BossStatusUISpawner::Create(const Ref<Actor>& boss) {
  // EnemyGauges reads the status right away, so an enemy without one gets no plate.
  if (boss && boss->Status()) pools.Rent(bossStatusUIController, Transform())->Initialize(boss);
}

}  // namespace Radez::QV::Battle::UI
