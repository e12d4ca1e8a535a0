/*
 * Shows what a growth would bring: the next level, the gold, and a gauge that runs to its new
 * value. The shared base fills those labels that are set and remembers the shown level, which
 * SetNextLevel compares with, so Initialize has to come first. The enhance and awaken windows put
 * their values in place at once in Initialize and animate later changes. The evolve window has
 * fixed texts only.
 */
#include "game/screens/growth/tabs/PreviewWindows.h"

#include "engine/tween/Sequence.h"
#include "engine/ui/UiTweens.h"
#include "game/data/account/Currencies.h"
#include "game/ui/icons/SpriteSheetUtility.h"

namespace Radez::QV::UI {

REGISTER(EnhancePreviewWindow)
REGISTER(AwakenPreviewWindow)
REGISTER(EvolvePreviewWindow)

void GrowupPreviewWindow::Initialize(const Grower& base, std::int32_t shownLevel) {
  level = shownLevel;
  if (currentLevelText) currentLevelText->SetText(std::to_string(level));
  if (levelRoot) levelRoot->SetActive(!base.IsAccessory());
  if (goldText) goldText->SetText(std::to_string(Models::UserWallets::GoldCount()));
  if (goldCostText.DisplayText()) goldCostText.ExecuteTween(0, {.isSkipTween = true, .initialValue = 0});
}

void GrowupPreviewWindow::SetNextLevel(std::int32_t nextLevel) const {
  const bool isShown = nextLevel > 0 && nextLevel != level;
  arrow->SetActive(isShown);
  nextLevelText->SetText(isShown ? std::to_string(nextLevel) : "");
}

void GrowupPreviewWindow::SetGoldCost(std::int64_t cost) {
  if (goldCostText.DisplayText()) goldCostText.ExecuteTween(cost);
}

void EnhancePreviewWindow::Initialize(const Grower& base) {
  GrowupPreviewWindow::Initialize(base, base.Level());
  sequence.Clear();
  needExp->SetText(std::to_string(base.IsMaxLevel() ? 0 : base.Curve().RequiredExpToNextLevel(base.Level())));
  // A count that is still running would write over the new text, so it is ended first.
  stackExp.ForceComplete();
  stackExp.DisplayText()->SetText(std::to_string(base.Exp()));
  stackExp.RegisterValueChangeSE("SE_0018");
  expGauge->SetFillAmount(base.RateOfCurrentExp());
}

// However many levels are passed, the gauge runs to the end of one only.
void EnhancePreviewWindow::RefreshExp(const EnhanceModel::RefreshExpParameter& change) {
  const Engine::Sequence run = Engine::NewSequence();
  run.BoundTo(sequence);
  // Going up, a gauge at 0.7 that lands on 0.3 of a later level fills to 1, starts again from 0
  // and stops at 0.3. Going down, it empties to 0 and starts again from 1. Without a change of
  // level it moves straight from where it stands.
  const float end = change.IsIncrease ? 1 : 0;
  if (change.IsLevelChange) run.Append(FillTo(expGauge, end, levelChangeDuration).Ease(levelChangeEase));
  const float start = change.IsLevelChange ? 1 - end : expGauge->FillAmount();
  run.Append(FillTo(expGauge, change.RateOfExp, expChangeDuration).From(start).Ease(expChangeEase));
  stackExp.ExecuteTween(change.StackExp, {.isPlaySE = true});
}

void AwakenPreviewWindow::Initialize(const Grower& base) {
  GrowupPreviewWindow::Initialize(base, base.Level());
  maxAwakeningLevel = base.MaxAwakeningLevel();
  stackAwaken.DisplayText()->SetText(std::to_string(base.AwakeningLevel()));
  maxAwaken->SetText(std::to_string(maxAwakeningLevel));
  awakenGauge->SetFillAmount(AwakeningRate(base.AwakeningLevel(), maxAwakeningLevel));
}

void AwakenPreviewWindow::RefreshAwaken(std::int64_t awakenLevel) {
  stackAwaken.ExecuteTween(awakenLevel);
  FillTo(awakenGauge, AwakeningRate(awakenLevel, maxAwakeningLevel), awakenChangeDuration).Ease(awakenChangeEase).BoundTo(sequence);
}

void EvolvePreviewWindow::Initialize(const Grower& base) {
  GrowupPreviewWindow::Initialize(base, base.Curve().MaxLevel);
  // What can still evolve is shown going from its maximum level to level 1. At the last stage the
  // 0 hides the arrow and the next level.
  SetNextLevel(base.IsMaxEvolve() ? 0 : 1);
  rarity->SetText(base.IsMaxEvolve() ? "" : SpriteSheetUtility::EvolveRaritySpriteText(base.Rarity(), base.Rarity() + 1));
}

}  // namespace Radez::QV::UI
