/*
 * Fills the cards that tell what a reward is: its icon, its stats and whether it is new, was
 * awakened or was turned into points. The spec view hands each reward to its optional preview card
 * and to the status view, then sets its own icon and numbers. The awakening count goes in two
 * steps: SetSpec writes the level before the draw, and StartAwakeCountTweenIfNeeded moves it to
 * the level after, so SetSpec must come first. The single view runs both steps after the reward's
 * effect has ended.
 */
#include "game/screens/gacha/results/ResultViews.h"

#include "engine/data/Localization.h"
#include "game/data/account/Currencies.h"
#include "game/data/equipment/Equips.h"
#include "game/data/heroes/Heroes.h"
#include "game/screens/gacha/results/GachaResultEffectManager.h"
#include "game/screens/gacha/results/ResultEffects.h"

namespace Radez::QV::UI {

REGISTER(GachaResultStatusView)
REGISTER(GachaResultSpecView)
REGISTER(GachaResultSingleView)

using Engine::Localize;

void GachaResultStatusView::SetSpec(const IGachaRewardModel& model) {
  // Drops the count of an earlier reward, so that a view used again does not run it for one that
  // was not awakened.
  awakeCount.reset();
  const HeroRewardModel* hero = AsHero(model);
  const bool isAwakened = hero && hero->AutoAwakeData, isSold = hero && hero->AutoSellData;
  newLabel->SetActive(model.IsNew());
  existRoot->SetActive(isAwakened || isSold);
  sellRoot->SetActive(isSold);
  if (isSold) {
    constexpr auto points = static_cast<std::uint32_t>(Models::UserWallets::WalletType::AwakeSellPoint);
    sellPointIcon->Icon().SetupBasicParts(Icons::IconInfo::SimpleIconInfo(Models::UserWallets::WalletIconAssetBundleName(points)));
    sellPointText->SetText(Engine::Format("+{0}", hero->AutoSellData->AwakeSellPoint));
    awakeText.DisplayText()->SetText(Localize("Words/AwakeUIMax") + Localize("Words/AwakeSuccess"));
  }
  // awakeCount stays empty from here on for equipment, new heroes without an awakening and sold
  // ones, and the later tween call then does nothing.
  if (!isAwakened) return;
  const std::uint16_t most = hero->Evolution()->MaxAwakeningLevel;
  // At the last level there is nothing to count up to, so the text is final at once and awakeCount
  // stays empty.
  if (hero->AutoAwakeData->AfterAwakeningLevel == most)
    return awakeText.DisplayText()->SetText(Localize("Words/AwakeUIMax") + Localize("Words/AwakeSuccess"));
  // Going from level 2 to 3 with a maximum of 5, the text ends in "2/5" now and in "3/5" after
  // StartAwakeCountTweenIfNeeded. The format keeps its {0} for that second step.
  awakeCount = hero->AutoAwakeData;
  awakeCountFormatText = Localize("Words/AwakeSuccess") + " {0}/" + std::to_string(most);
  awakeText.DisplayText()->SetText(Engine::Format(awakeCountFormatText, awakeCount->BeforeAwakeningLevel));
}

void GachaResultStatusView::StartAwakeCountTweenIfNeeded(bool isTween) {
  if (!awakeCount) return;
  if (isTween)
    awakeText.ExecuteTween(awakeCount->AfterAwakeningLevel,
                           {.prefix = awakeCountFormatText, .initialValue = awakeCount->BeforeAwakeningLevel});
  else
    awakeText.DisplayText()->SetText(Engine::Format(awakeCountFormatText, awakeCount->AfterAwakeningLevel));
}

void GachaResultSpecView::SetSpec(const GachaRewardPtr& model) const {
  if (specView) specView->SetSpec(model);
  statusView->SetSpec(*model);

  const HeroRewardModel* hero = AsHero(*model);
  const auto job = static_cast<std::uint8_t>(model->JobType());
  // With isIconOnlyWithoutModel set, the icon shows only for equipment that is no weapon;
  // otherwise it shows for every reward. Testing hero first keeps AsEquip from being dereferenced
  // for a hero.
  icon->Host()->SetActive(!isIconOnlyWithoutModel || (!hero && !AsEquip(*model)->Evolution()->Equip()->IsWeapon()));
  icon->Icon().SetupBasicParts(hero ? Icons::IconInfo::OutgameHeroIconInfo(model->IconAssetBundleName(),
                                                                           hero->Evolution()->Hero()->ElementType, job, model->Rarity())
                                    : Icons::IconInfo::EquipIconInfo(model->IconAssetBundleName(), job, model->Rarity(), {}));

  using enum Models::Stat;
  for (const auto& [label, stat] : {std::pair(attack, Attack), {defense, Defense}, {blast, Blast}, {smash, Smash}, {hp, HP}})
    if (label) label->SetText(std::to_string(model->StatOf(stat)));
}

void GachaResultSingleView::SetData(GachaRewardPtr model) {
  target = std::move(model);
  specView->Host()->SetActive(false);
}

Routine GachaResultSingleView::Play() {
  // Without a target the routine ends at once, and the card stays hidden as SetData left it.
  if (!target) co_return;
  // The card waits for the effect to finish; a reward without one gets its card immediately.
  if (const auto effect = GachaResultEffectManager::Instance()->Get2D(*target)) co_await effect->Play(target);
  specView->Host()->SetActive(true);
  specView->SetSpec(target);
  specView->StartAwakeCountTweenIfNeeded(false);
}

}  // namespace Radez::QV::UI
