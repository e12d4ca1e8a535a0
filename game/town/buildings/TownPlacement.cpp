/*
 * Keeps a plot in step with its record: the gauge, the hero's nearness, the model and what a tap
 * does. RefreshUserPlacement takes a new record and restarts the subscriptions that depend on it,
 * while the model changes only when ReplaceModel is called. A tap runs Act, which either completes
 * work whose time is up or lets Decide choose a popup. Loads and actions have slots of their own,
 * so a new record does not cut them off.
 */
#include "game/town/buildings/TownPlacement.h"

#include "engine/tween/TransformTweens.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/battle/actors/Actor.h"
#include "game/foundation/time/Times.h"
#include "game/net/ApiRequest.h"
#include "game/town/TownController.h"
#include "game/town/popups/TownPopupController.h"
#include "game/town/zadezede/TownRequestZadezedeGather.h"
#include "game/ui/IndicatorUI.h"
#include "protocol/api/Town.h"

namespace Radez::QV::Home {

REGISTER(TownPlacementSettings)
REGISTER(TownPlacementSettingsViewer)

using Models::RowPtr;
using Protocol::PlacementStatus;

// --- Its place ---

bool TownPlacementSettings::Point::IsInsideDetectionRange(vec3 target) const {
  // Squares are compared, which spares the root, and the edge counts as inside. With a range of 4,
  // a hero at height 0 who is 3 away along x and 2 along z gives 9 + 4 = 13, not above 16, and so
  // is near.
  const vec3 way = vec3(position.x, 0, position.z) - target;
  return glm::dot(way, way) <= detectionRange * detectionRange;
}

Ref<SceneObject> TownPlacementSettings::Point::Generate(const Template& effect, float scale) const {
  // The template may be unset or set to an empty reference; both mean no effect.
  if (!effect || !*effect) return {};
  const Ref<SceneObject> made = Engine::Instantiate(*effect, {}, {.Position = position});
  made->Transform()->SetLocalScale({scale, scale, 1});
  return made;
}

const TownPlacementSettings::Point* TownPlacementSettingsViewer::FindPoint(int placeNo) const {
  const auto found = std::ranges::find(settings->points, placeNo, &TownPlacementSettings::Point::placeNo);
  return found == settings->points.end() ? nullptr : &*found;
}

// --- Its rows ---

TownPlacement::TownPlacement(const RowPtr<Models::UserPlacement>& record, const Ref<Engine::Transform>& root,
                             TownPlacementSettings::Point point)
    : root(root), point(std::move(point)) {
  // The record has to come first, since ReplaceModel reads status and skin from it.
  RefreshUserPlacement(record);
  ReplaceModel(true);
}

void TownPlacement::Dispose() {
  disposable.Clear();
  loadDisposable.Clear();
  action.Clear();
}

void TownPlacement::RefreshUserPlacement(RowPtr<Models::UserPlacement> record) {
  // Ends what followed the old record. Without this, each refresh would add another subscription
  // that runs every frame.
  disposable.Clear();
  userPlacement = std::move(record);
  if (IsConstruction())
    FollowWork();
  else
    progress.Set(0);
  // For infrastructure nobody updates the flag, so it stays false.
  if (!IsMatchCategory(Protocol::PlacementType::Infra)) Engine::EveryFrame().Subscribe([this] { FollowPlayer(); }).AddTo(disposable);
}

void TownPlacement::ReloadUserPlacement() {
  if (const auto record = Models::UserPlacements::First<&Models::UserPlacement::Id>(userPlacement->Id)) RefreshUserPlacement(record);
}

// A building that stands at level 2 is worked on towards 3, but one that is first being built at
// level 1 is worked on towards 1 itself.
RowPtr<Models::PlacementLevel> TownPlacement::WorkLevel() const { return IsEstablished() ? NextPlacementLevel() : PlacementLevel(); }

RowPtr<Models::PlacementLevelBuff> TownPlacement::MaxPlacementsBuff() const {
  return PlacementLevel()->PlacementLevelBuffs().First(
      [](const Models::PlacementLevelBuff& buff) { return buff.IsMatchParameter(Protocol::TownBuffParameter::MaxPlacements); });
}

bool TownPlacement::IsEstablished() const {
  return userPlacement->IsMatchStatus(PlacementStatus::Built) || userPlacement->IsMatchStatus(PlacementStatus::Enhance);
}

// --- Work on it ---

Engine::TimeSpan TownPlacement::RemainingTime() const {
  // Without work this is 0 as well, so ask IsConstruction too when finished work must be told from
  // none.
  return std::max(IsConstruction() ? TimeManagements::Times::Future(userPlacement->EndedAt) : 0s, Engine::TimeSpan(0));
}

// The gauge glides from each second that the clock tells to the end, and so also follows a clock that jumps.
void TownPlacement::FollowWork() {
  // Shared by the ticks, which put a new glide into it, and by the clean-up below.
  const auto gliding = std::make_shared<SubscriptionSlot>();
  Engine::EveryFrame()
      .StartWith(Unit{})
      .Select([this] { return RemainingTime(); })
      .DistinctUntilChanged()
      .Subscribe([this, gliding](Seconds left) {
        const Seconds whole = userPlacement->EndedAt - userPlacement->StartedAt;
        // Of 100 seconds with 25 left, the gauge is set to 0.75 and then glides evenly to 1 in 25
        // seconds. The lower bound holds it at 0 if more time is left than the work takes in all,
        // and work without a length counts as full.
        progress.Set(whole > 0s ? std::max(static_cast<float>(1 - left / whole), 0.0f) : 1);
        Engine::Animate([this] { return progress.Value(); }, [this](float value) { progress.Set(value); }, 1.0f, left)
            .Ease(Engine::Ease::Linear)
            .BoundTo(*gliding);
      })
      .AddTo(disposable);
  // The glide is not in the record's own subscriptions. Left running, it would go on writing to
  // the gauge after the record was replaced.
  Subscription::Of([gliding] { gliding->Clear(); }).AddTo(disposable);
  // A refresh in the middle of the work keeps the effect that is already there.
  if (!generatedConstructionEffect) generatedConstructionEffect = point.GenerateConstructionEffect();
}

void TownPlacement::ExecutePlacementAction() {
  using UI::IndicatorUI;
  const Ref<TownRequestZadezedeGather> reporter = TownRequestZadezedeGather::Instance();
  // The lock is the reporter's, which all plots share: while one action runs, a tap on any plot is
  // dropped.
  if (reporter->IsLocked()) return;
  reporter->Lock();
  IndicatorUI::Enable(IndicatorUI::UseType::Town, true);
  // Finally frees the lock and the indicator however the action ends: done, failed, or cut off by
  // Dispose.
  Engine::FromRoutine([this] { return Act(); })
      .Finally([reporter] {
        if (reporter) reporter->Unlock();
        IndicatorUI::Disable(IndicatorUI::UseType::Town);
      })
      .Subscribe()
      .AddTo(action);
}

Routine TownPlacement::Act() {
  if (!co_await TownRequestZadezedeGather::Instance()->ReportAll()) co_return;
  // The time is read after the report, so work that ran out during the report is completed here
  // and not offered for shortening.
  if (!IsConstruction() || RemainingTime() > 0s) co_return Decide();
  if (!co_await Networking::Ask(Protocol::TownCompleteRequest{.UserPlacementId = userPlacement->Id})) co_return;
  // Reloaded before the event goes out, so that its receivers find the new record in the plot.
  ReloadUserPlacement();
  CompletedConstructionEvent().Set(shared_from_this()).PublishScene();
}

void TownPlacement::Decide() {
  using Popups = TownPopupController;
  if (IsConstruction()) return Popups::OpenWaitShorteningCheckPopup(shared_from_this());
  // Any status other than these leaves the tap without effect.
  if (!IsUnused() && !IsEstablished()) return;
  const Ref<TownController> town = TownController::Instance();
  // Both building and enhancing need a free carpenter: with two of them and two works under way, a
  // third is refused. The limit on buildings is asked only for an empty plot further down, since
  // enhancing adds none.
  if (town->ConstructionCount() >= Models::Carpenters::NowCarpenterAmount())
    return Models::Carpenters::IsAtLimit() ? Popups::OpenMaxConstructionLimitCautionPopup()
                                           : Popups::OpenMaxConstructionIncreaseCautionPopup();
  if (IsEstablished()) return Popups::OpenEnhanceCheckPopup(shared_from_this());
  town->IsEstablishable() ? Popups::OpenBuildCheckPopup(shared_from_this()) : Popups::OpenMaxEstablishCountCautionPopup();
}

// --- Its looks ---

void TownPlacement::FollowPlayer() {
  // Until there is a hero, the flag keeps its last value.
  if (const Ref<Actor> player = TownController::Instance()->Player().Value())
    isInsideDetectionRange.Set(point.IsInsideDetectionRange(player->Transform()->LocalPosition()));
}

std::string TownPlacement::ModelBundle() const {
  return AssetManagements::TownModelAssetBundleDescriptor(Placement()->PlacementType, userPlacement->PlacementSkin()->SkinCode).Path();
}

std::string TownPlacement::IconBundle() const { return IconBundleOf(PlacementLevel()); }

std::string TownPlacement::IconBundleOf(const RowPtr<Models::PlacementLevel>& level) const {
  const auto skin = level->Id == userPlacement->PlacementLevelId ? userPlacement->PlacementSkin() : level->PlacementSkin();
  return AssetManagements::TownIconAssetBundleDescriptor(Placement()->PlacementType, skin->SkinCode).Path();
}

void TownPlacement::ReplaceModel(bool isSkipTween) {
  // A plot that is still being built for the first time gets no model. The name of the bundle is
  // noted only once its model is made, so a call before that asks for it again.
  if (!IsEstablished() || generatedBundle == ModelBundle()) return;
  const Seconds duration = isSkipTween || IsMatchCategory(Protocol::PlacementType::Infra) ? 0s : 200ms;
  // The field is emptied at once, while the old model shrinks and is destroyed after the same
  // time. If the bundle is at hand, the old one shrinks for 200 ms, and the new one waits that
  // long and then grows for 200 ms.
  if (const Ref<SceneObject> old = std::exchange(generatedModel, {})) {
    ScaleTo(old->Transform(), 0.0f, duration);
    Engine::Destroy(old, duration.count());
  }
  // Only the latest request counts, since the slot lets go of one that still waits.
  AssetManagements::AssetBundleManager::Instance()
      .ReserveAssetBundle(ModelBundle())
      .First()
      .Subscribe([this, duration](const auto& bundle) { GenerateModel(bundle->template GetObject<SceneObject>(), duration); })
      .AddTo(loadDisposable);
}

void TownPlacement::GenerateModel(const Ref<SceneObject>& original, Seconds duration) {
  generatedBundle = ModelBundle();
  generatedModel = Engine::Instantiate(original, root);
  const Ref<Engine::Transform> place = generatedModel->Transform();
  place->SetLocalPosition(point.position);
  place->SetLocalEuler(point.rotation);
  if (duration == 0s) return;
  place->SetLocalScale(vec3(0.001f));
  ScaleTo(place, 1.0f, duration).Delay(duration).Ease(Engine::Ease::OutBack);
}

void TownPlacement::PlayCompleteConstructionEffect() {
  // The field is emptied too, or FollowWork would make no effect for the next work on this plot.
  if (generatedConstructionEffect) Engine::Destroy(std::exchange(generatedConstructionEffect, {}));
  if (const Ref<SceneObject> effect = point.GenerateCompleteConstructionEffect()) Engine::Destroy(effect, 5);
}

}  // namespace Radez::QV::Home
