/*
 * Puts weapons on show in the smithy and lets the smith fade with the background. A WeaponStand
 * holds up to two loaders, the weapon and its evolved stage, each with its own subscriptions, so
 * that either can be replaced alone. Await loads one and, once it has spawned, sets layer, place
 * and rotation for the whole stand. SmithRoot keeps the latest darkness in isDark and applies it
 * both when it changes and when the smith spawns.
 */
#include "game/screens/equipment/Smithy.h"

#include "game/battle/display/MannequinCharacter.h"
#include "game/battle/display/ShowcaseWeapon.h"
#include "game/data/equipment/UserEquips.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/screens/party/stage/HeroCamera.h"
#include "game/ui/BGRotater.h"

namespace Radez::QV::UI {

REGISTER(WeaponStand)
REGISTER(SmithMachine)
REGISTER(SmithRoot)

using QV::Weapon::DisplayPlace;
using QV::Weapon::ShowcaseWeaponLoader;

namespace {

// The subscriptions go first, so that a loader being replaced can no longer call back into the
// stand. The exchange empties the member before Destroy runs.
void TakeAway(std::shared_ptr<ShowcaseWeaponLoader>& loader, Subscriptions& waiting) {
  waiting.Clear();
  if (!loader) return;
  loader->Dispose();
  std::exchange(loader, {})->Destroy();
}

}  // namespace

void WeaponStand::Show(const Models::RowPtr<Models::UserEquip>& weapon) {
  Clear();
  shown = std::make_shared<ShowcaseWeaponLoader>(weapon, DisplayPlace{.Parent = Transform()});
  Await(shown, awaitingShown);
}

void WeaponStand::ShowEvolved(const Models::RowPtr<Models::EquipEvolution>& stage, float shiftX, float scale) {
  // This also sets shift back to 0, so the new shift must be stored after it.
  RemoveEvolved();
  shift = shiftX;
  // The two stand on opposite sides of the middle: with shiftX 2 the weapon moves to 2 and its
  // next stage to -2.
  evolved =
      std::make_shared<ShowcaseWeaponLoader>(stage, DisplayPlace{.Parent = Transform(), .Position = {-shiftX, 0, 0}, .Scale = vec3(scale)});
  Arrange();
  Await(evolved, awaitingEvolved);
}

void WeaponStand::Await(const Loader& loader, Subscriptions& waiting) {
  loader->IsSpawned()
      .First([](bool isSpawned) { return isSpawned; })
      .Subscribe([this] {
        ExtensionMethods::SetLayerRecursively(Host(), HeroCamera::SpotlightLayer);
        Arrange();
        Turn();
      })
      .AddTo(waiting);
  if (!loader->IsSpawned().Value()) loader->Load().Subscribe().AddTo(waiting);
}

void WeaponStand::RemoveEvolved() {
  TakeAway(evolved, awaitingEvolved);
  shift = 0;
  Arrange();
}

void WeaponStand::Clear() {
  RemoveEvolved();
  TakeAway(shown, awaitingShown);
}

Observable<Unit> WeaponStand::Load() const { return shown ? shown->Load() : Engine::ReturnUnit(); }
Ref<Weapon::ShowcaseWeapon> WeaponStand::Weapon() const { return shown ? shown->ShowcaseWeapon() : Ref<QV::Weapon::ShowcaseWeapon>(); }

// Does nothing until the weapon has spawned, which is why Await calls it again then.
void WeaponStand::Arrange() const {
  if (const auto weapon = Weapon()) weapon->Transform()->SetLocalPosition({shift, 0, 0});
}

void WeaponStand::Turn() const {
  // Both start again together, even if only one has just arrived; otherwise their angles would
  // differ by the loading time.
  for (const Loader& loader : {shown, evolved}) {
    if (!loader || !loader->ShowcaseWeapon()) continue;
    loader->ShowcaseWeapon()->ResetRotate();
    loader->ShowcaseWeapon()->SetRotateEnable(true);
  }
}

void SmithRoot::OnCreated() {
  Postman::SceneBroker()
      .Receive<BackgroundColorChange>()
      .Subscribe([this](const BackgroundColorChange& change) {
        isDark = change.IsStart();
        ShowSmith(0.3f);
      })
      .AddTo(this);
}

void SmithRoot::ShowSmith(float duration) const {
  const auto model = smith ? smith->Mannequin() : nullptr;
  if (!model) return;
  model->ChangeAlpha(isDark ? 0 : 1, duration);
  model->SetShadowEnable(!isDark);
}

void SmithRoot::SetSmithCharacter(Mannequin::MannequinCharacterPtr mannequinCharacter) {
  smith = mannequinCharacter;
  // She may spawn after the background has darkened, so the present state is applied at once,
  // without a fade.
  smith->OnSpawned().Subscribe([this] { ShowSmith(0); }).AddTo(this);
  npcController.emplace();
  npcController->Register(std::move(mannequinCharacter));
  npcController->Register(setting);
  npcController->Bind();
}

}  // namespace Radez::QV::UI
