/*
 * Shows the panel that belongs to the gacha in front and shifts the camera to make room for it.
 * AddTopUI removes the last panel, loads the bundle of the next and lets the new panel draw
 * itself. Draw switches its own host off when there is nothing to tell, and the camera then stays
 * where it is.
 */
#include "game/screens/gacha/lobby/TopPanels.h"

#include "engine/data/Localization.h"
#include "game/app/bundles/AssetBundleManager.h"

namespace Radez::QV::UI {

REGISTER(FixWeightView)
REGISTER(WeightBonusView)

using Engine::Localize;

// Behind the last guarantee there is nothing to promise.
void FixWeightView::Draw(const Models::Gacha& gacha) {
  const auto guarantee = gacha.GetFixWeight();
  // The band is null both when the guarantee is off and when it names no rarity; either way the
  // panel hides.
  const auto band = guarantee.Enabled ? guarantee.GachaFixWeight->GachaRewardRarity() : nullptr;
  Host()->SetActive(static_cast<bool>(band));
  if (!band) return;
  rarity->SetText(Localize("Words/AnotherTimesToFixReward", band->Rarity));
  // With a count of 10 and 7 draws done, 3 are left.
  times->SetText(Localize("Words/Times", guarantee.GachaFixWeight->Count - guarantee.CurrentCount) + Localize("Words/Exclaimed"));
}

void WeightBonusView::Draw(const Models::Gacha& gacha) {
  const auto bonus = gacha.GachaWeightBonus();
  // The weights must not be empty, because the first of them is read below for the initial rate.
  const bool isComplete = bonus && bonus->GachaRewardRarity() && !bonus->GachaWeightBonusWeights().empty();
  Host()->SetActive(isComplete);
  if (!isComplete) return;
  const auto rate = bonus->RaisedRate();
  // Just one of the two roots is on: the first while the user has no raised rate, the second from
  // then on.
  initializeRoot->SetActive(!rate);
  addRateRoot->SetActive(static_cast<bool>(rate));
  if (rate) return DrawRaised(*bonus, *rate);
  initialRarity->SetText(bonus->GachaRewardRarity()->Rarity);
  initialAddRate->SetText(Engine::Format("{0}", bonus->GachaWeightBonusWeights().First()->AddRate));
}

void WeightBonusView::DrawRaised(const Models::GachaWeightBonus& bonus, const Models::UserGachaAddRate& rate) const {
  const bool isAtMax = bonus.IsAtMax(rate);
  rarity->SetText(bonus.GachaRewardRarity()->Rarity);
  addRate->SetText(rate.AddRateText());
  addRateModify->SetText(Localize("Words/OnAddRate"));
  addRateIconRoot->SetActive(!isAtMax);
  descriptionRoot->SetActive(!isAtMax);
  maxLabelRoot->SetActive(isAtMax);
  times->Host()->SetActive(isAtMax && bonus.IsMatchResetType(Models::GachaWeightBonuses::ResetType::ResetCount));
  // The text is set even while hidden. With a reset after 10 and 4 counted since the maximum, it
  // tells of 6.
  times->SetText(Localize("Words/AnotherTimes") +
                 Localize("Words/Times", static_cast<std::int32_t>(bonus.CountToReset - rate.CountFromMax)));
}

void TopUIRoot::AddTopUI(const GachaPtr& gacha) {
  // A load still under way is dropped first, or the panel of an earlier gacha could arrive late
  // and stand beside the new one.
  addonLoad.Clear();
  // The offset is added to where the camera stands, so without this the offsets of several panels
  // would add up.
  gachaTopCamera->ResetPosition();
  // The handle is emptied in the same step, so the next call does not destroy the panel twice.
  if (addon) Engine::Destroy(std::exchange(addon, {}));
  if (!gacha || !gacha->IsUIAddonGacha() || !gacha->CanExecute()) return;
  AssetManagements::AssetBundleManager::Instance()
      .ReserveAssetBundle(gacha->AddonTopUIAssetPath())
      .First()
      .Subscribe([this, gacha](const AssetManagements::AssetBundleReferenceDataPtr& bundle) {
        addon = Engine::Instantiate(bundle->GetObject<SceneObject>(), addonRoot);
        const auto panel = addon->GetComponent<TopUIView>();
        if (!panel) return;
        panel->Draw(*gacha);
        // This must follow Draw, which decides whether the panel is active.
        if (addon->ActiveSelf()) gachaTopCamera->MoveToSpawnPosition(panel->PositionOffset(gacha->IsHeroGacha()));
      })
      .AddTo(addonLoad);
}

}  // namespace Radez::QV::UI
