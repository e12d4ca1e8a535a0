/*
 * Draws the minimap by moving the map's picture under a fixed window. When a map status arrives,
 * its picture and projection matrix are stored. Spawned characters and icon requests then rent
 * icons from the pools. Each late frame the controller puts the picture's pivot on the player's
 * hero and turns it by the camera's heading, while every icon asks the controller where its own
 * subject lies on the same picture. Field and icons share one projection, so they agree only while
 * both go through ShareOfField.
 */
#include "game/battle/hud/guides/Minimap.h"

#include "engine/render/Camera.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Battle.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::Battle::UI::Minimap {

using QV::UI::SpritePackageHash;

REGISTER(EnemyIconController)
REGISTER(PlayerIconController)
REGISTER(OtherIconController)
REGISTER(MinimapController)

namespace {

float CameraHeading() {
  // Without a main camera the heading is 0, so the picture simply stays unturned.
  const Ref<Engine::Camera> camera = Engine::Camera::Main();
  return camera ? camera->Transform()->Euler().y : 0;
}

}  // namespace

// --- Icons ---

void PoolableMinimapIcon::Follow(const Ref<MinimapController>& map, const Ref<Engine::Transform>& followed, Facing wanted) {
  controller = map;
  subject = followed;
  facing = wanted;
}

void PoolableMinimapIcon::OnLateFrame() {
  // The subject can be destroyed while its icon is still shown, so this test must come before its
  // position is read.
  if (!subject) return Remove();
  Engine::RectTransform::Of(Transform())->SetAnchoredPosition(controller->GetFieldPosition(subject->Position()));
  // The icon's layer turns with the field. An upright icon therefore gets the identity rotation
  // outright, or it would tilt with the picture.
  Transform()->SetRotation(facing == Facing::Upright ? quat(1, 0, 0, 0) : MinimapController::GetRotation(subject->Rotation()));
}

void EnemyIconController::Initialize(const Ref<MinimapController>& map, const Ref<Actor>& enemy) {
  Follow(map, enemy->Transform(), Facing::Upright);
  const EnemyRank rank = enemy->Status()->EnemyRank();
  ShowElement(*elementIcon, SpritePackageHash::MinimapEnemyIcons, *enemy->Status());
  rankIcon->SetSprite(QV::UI::SpritePackageManager::Instance().FindSprite(SpritePackageHash::EnemyMarkIcons, static_cast<int>(rank)));
  rankIcon->SetEnabled(rank >= EnemyRank::Key);  // on a minion's small dot it could not be made out
  // The scale is written for every rank, 1 included, because a pooled icon may have served a boss
  // before.
  Transform()->SetLocalScale(vec3(rank == EnemyRank::Boss ? bossScale : rank == EnemyRank::Key ? keyScale : 1));
  Moments::Defeat(enemy).Subscribe([this] { Remove(); }).AddTo(use);
}

void PlayerIconController::Initialize(const Ref<MinimapController>& map, const Ref<Actor>& ally) {
  Follow(map, ally->Transform(), Facing::AsItsSubject);
  // StartWith draws the element once at the start, for the hero who is out now; later member
  // changes draw it again.
  ally->Receive<Events::Battle::MemberChanged>()
      .AsUnit()
      .StartWith({})
      .Subscribe([this, ally] { ShowElement(*elementIcon, SpritePackageHash::MinimapPlayerIcons, *ally->Status()); })
      .AddTo(use);
  // The others fight on where a party has fallen, and it may get up again.
  EveryLateFrame().Subscribe([this, ally] { elementIcon->Host()->SetActive(ally && ally->IsAlive()); }).AddTo(use);
}

void OtherIconController::Initialize(const Ref<MinimapController>& map, const Ref<Engine::Transform>& target,
                                     const Ref<Engine::Sprite>& sprite, const Observable<Unit>& removeAsObservable) {
  Follow(map, target, Facing::Upright);
  image->SetSprite(sprite);
  removeAsObservable.First().Subscribe([this] { Remove(); }).AddTo(use);
}

// --- The window ---

void MinimapController::OnCreated() {
  Maps::MapStatus::AsObservable()
      .NotNull()
      .Subscribe([this](const Ref<Maps::MapStatus>& map) {
        fieldImage->SetTexture(map->Minimap());
        worldToViewMatrix = map->MinimapMatrix();
      })
      .AddTo(this);
  Moments::CharacterSpawned().Subscribe([this](const Ref<Actor>& actor) { CreateIcon(actor); }).AddTo(this);
  Postman::SceneBroker()
      .Receive<Events::Battle::CreateRequestMinimapIcon>()
      .Subscribe([this](const auto& request) {
        pools.Rent(otherIconController, otherIconParent)->Initialize(this, request.Target(), request.Icon(), request.RemoveObservable());
      })
      .AddTo(this);
}

void MinimapController::CreateIcon(const Ref<Actor>& actor) {
  if (actor->IsPlayerCharacter()) {
    // OnLateFrame leaves the field alone until this is set.
    player = actor;
    return pools.Rent(playerIcon, playerIconParent)->Initialize(this, actor);
  }
  if (actor->IsAlly()) return pools.Rent(remotePlayerIcon, remotePlayerIconParent)->Initialize(this, actor);

  const EnemyRank rank = actor->Status()->EnemyRank();
  // An enemy without a rank gets no icon at all.
  if (rank == EnemyRank::Unspecified) return;
  pools.Rent(enemyIcon, rank == EnemyRank::Boss  ? bossIconParent
                        : rank == EnemyRank::Key ? keyIconParent
                                                 : minionIconParent)
      ->Initialize(this, actor);
}

// The field hangs in the window's middle by its pivot.
void MinimapController::OnLateFrame() {
  if (!player) return;
  // Turning also happens about the pivot, so the hero stays put. With a share of (0.25, 0.5), the
  // point a quarter of the way across the picture lies in the middle.
  field->SetPivot(ShareOfField(player->Transform()->Position()));
  field->SetLocalEuler({0, 0, CameraHeading()});
  viewport->SetLocalScale(vec3(BattleAdjusters::Instance()->MinimapAdjuster->Scale));
}

vec2 MinimapController::ShareOfField(vec3 position) const {
  const Engine::vec4 projected = worldToViewMatrix * Engine::vec4(position, 1);
  // The division by w gives -1 to 1, which becomes 0 to 1: -0.5 turns into 0.25. Positions off the
  // picture fall outside that range and are not clamped.
  return vec2(projected) / projected.w * 0.5f + 0.5f;
}

// Heights count downwards as negative numbers. On a field of 400 by 400 a share of (0.25, 0.75)
// gives (100, -100).
vec2 MinimapController::GetFieldPosition(vec3 position) const { return (ShareOfField(position) - vec2(0, 1)) * field->Size(); }

// Yaw is taken from the heading, so one who faces as the camera does gets 0 and points up. With
// the camera at 90, a yaw of 30 gives 60.
quat MinimapController::GetRotation(quat rotation) { return Engine::FromEuler({0, 0, CameraHeading() - Engine::ToEuler(rotation).y}); }

}  // namespace Radez::QV::Battle::UI::Minimap
