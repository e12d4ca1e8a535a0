/*
 * Plays the parts of a growth result that count up or announce: level with experience, highest
 * level, awakening level, stats and learnt skills. Setup stores the target and shows the starting
 * values, StartView begins the motion and watches for its end, and Complete hurries it along.
 * Setup has to come first, because StartView relies on what it stored. The end is reported through
 * OnFinishAnimation, found by following the level, by asking the numbers every frame, or by a
 * timer for skills.
 */
#include "game/screens/growth/show/CountingViews.h"

#include "engine/data/Localization.h"
#include "engine/ui/UiTweens.h"
#include "game/data/battle/Skills.h"
#include "game/screens/growth/models/Grower.h"
#include "game/screens/growth/show/GrowupEffects.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

REGISTER(GrowupAnimationLevelUpView)
REGISTER(GrowupAnimationMaxLevelUpView)
REGISTER(GrowupAnimationAwakenLevelUpView)
REGISTER(GrowupParameterRow)
REGISTER(GrowupAnimationParametersUpView)
REGISTER(GrowupAnimationSkillView)

using Engine::Localize;

namespace {

// Puts a starting value in place without counting. It also leaves the number complete, which
// matters to views that wait for completion.
void ShowAtOnce(SwingableNumberText& number, std::int64_t value) {
  number.ExecuteTween(value, {.isSkipTween = true});
  number.ForceComplete();
}

}  // namespace

// --- Level ---

void GrowupAnimationLevelUpView::Setup(Protocol::LevelAndExp before, Protocol::LevelAndExp after, const Protocol::LevelCurve& curve,
                                       GrowupAnimationEffectController& effects) {
  GrowupAnimationView::Setup();
  effectController = &effects;
  afterLevel = after.Level;
  // Without a new level the title stays empty, and only the experience moves.
  title->SetText(before.Level == after.Level ? "" : Localize("Words/Level") + Localize("Words/UP"));
  level->SetText(Localize("Words/Level_Short", before.Level));

  AdditiveExp::Gain gain{.beforeLevel = static_cast<std::uint16_t>(before.Level),
                         .beforeExp = static_cast<std::uint32_t>(before.Exp),
                         .afterLevel = static_cast<std::uint16_t>(after.Level),
                         .afterExp = static_cast<std::uint32_t>(after.Exp),
                         .maxLevel = curve.MaxLevel};
  // The level reached is included, since the gauge still fills within it: from 3 to 5, the needs
  // of 3, 4 and 5 are stored.
  for (std::int32_t passed = before.Level; passed <= after.Level; ++passed)
    gain.requiredExpToNextLevels.Set(static_cast<std::uint16_t>(passed), static_cast<std::uint32_t>(curve.RequiredExpToNextLevel(passed)));
  additiveExp.Initialize(std::move(gain));
}

void GrowupAnimationLevelUpView::StartView() {
  ShowView();
  // The subscriptions are made before PlayAdditive, so they are in place when counting starts. At
  // most one sound passes every 10 ms, however fast the experience runs.
  additiveExp.NowDisplayExp().ThrottleFirst(10ms).Subscribe([] { Media::PlayBuiltin("SE_0018"); }).AddTo(disposable);
  additiveExp.NowDisplayLevel()
      .Where([this](std::int32_t shown) { return shown < afterLevel; })
      .ThrottleFirst(10ms)  // a tap passes all levels in one moment: they make one sound
      .Subscribe([] { Media::PlayBuiltin("SE_0030"); })
      .AddTo(disposable);
  additiveExp.NowDisplayLevel().Subscribe([this](std::int32_t shown) { RefreshLevel(shown); }).AddTo(disposable);
  additiveExp.PlayAdditive();
}

void GrowupAnimationLevelUpView::RefreshLevel(std::int32_t shown) {
  level->SetText(Localize("Words/Level_Short", shown));
  PlayInwardTweens(levelUpTweenGroup);
  // Only reaching the final level reports the end; the levels passed on the way just replay the
  // tweens and the effect.
  if (shown >= afterLevel) OnFinishAnimation();
  // Switched off first, so that the effect starts afresh for each level instead of just staying
  // on.
  effectController->SetLevelUpEffectActive(false);
  effectController->SetLevelUpEffectActive(true);
}

void GrowupAnimationLevelUpView::Complete() {
  // Comes first, because the levels it runs through reach RefreshLevel, which starts the level
  // tweens again. They are completed after it.
  additiveExp.ForceAdditiveComplete();
  ForceCompleteInwardTweens(tweenGroup);
  ForceCompleteInwardTweens(levelUpTweenGroup);
  OnFinishAnimation();
}

// RefreshLevel leaves the effect on, so it has to be switched off here.
void GrowupAnimationLevelUpView::CleanUp() { effectController->SetLevelUpEffectActive(false); }

// --- Highest level, awakening level ---

void GrowupAnimationCountUpView::SetupCount(std::int32_t before, std::int32_t after) {
  GrowupAnimationView::Setup();
  ShowAtOnce(level, before);
  afterLevel = after;
}

void GrowupAnimationCountUpView::StartView() {
  ShowView();
  Media::PlayBuiltin("SE_0019");
  level.ExecuteTween(afterLevel);
  // Each number shown replays the tweens, and OnCounted lets a view move something of its own
  // along with it.
  level.Current()
      .Subscribe([this](std::int64_t shown) {
        PlayInwardTweens(levelUpTweenGroup);
        OnCounted(shown);
      })
      .AddTo(disposable);
  // Asked after ExecuteTween has begun, since SetupCount left the number complete. First ends the
  // asking, so this reports once.
  Engine::EveryFrame().First([this] { return level.IsComplete(); }).Subscribe([this] { OnFinishAnimation(); }).AddTo(disposable);
}

void GrowupAnimationCountUpView::Complete() {
  level.ForceComplete();
  ForceCompleteInwardTweens(tweenGroup);
  ForceCompleteInwardTweens(levelUpTweenGroup);
  OnFinishAnimation();
}

void GrowupAnimationMaxLevelUpView::Setup(std::int32_t before, std::int32_t after, bool isCombinationUp) {
  SetupCount(before, after);
  beforeMaxLevel->SetText(std::to_string(before));
  combinationTextRoot->SetActive(isCombinationUp);
}

void GrowupAnimationAwakenLevelUpView::Setup(std::int32_t before, std::int32_t after, std::int32_t max) {
  SetupCount(before, after);
  maxLevel = max;
  // From 4 to 5 of 5 takes the title for the maximum; from 3 to 4 takes the ordinary one.
  title->SetText(Localize(after < max ? "Words/AwakenLevelUP" : "Words/AwakenLevelMax"));
  maxLevelText->SetText(std::to_string(max));
  // A fill still running from an earlier showing is dropped first, or it would move the gauge away
  // from its starting value.
  gaugeRun.Clear();
  awakenLavelGage->SetFillAmount(AwakeningRate(before, max));
}

void GrowupAnimationAwakenLevelUpView::OnCounted(std::int64_t shown) {
  // The gauge heads for the level now shown, so it climbs along with the number. Past the highest
  // level it stays full, as AwakeningRate stops at 1.
  FillTo(awakenLavelGage, AwakeningRate(shown, maxLevel), awakenChangeDuration).Ease(awakenChangeEase).BoundTo(gaugeRun);
}

// --- Stats ---

void GrowupParameterRow::Setup(std::int32_t from, std::int32_t to) {
  target = to;
  before->SetText(std::to_string(from));
  // 120 to 150 shows +30. An equal or lower value shows nothing, not +0.
  gain->SetText(to > from ? "+" + std::to_string(to - from) : "");
  // The start value is put in before the sound is registered, so setting up stays silent.
  ShowAtOnce(after, from);
  after.RegisterValueChangeSE("SE_0018");
}

// One higher stat is enough, even if others are lower.
bool GrowupAnimationParametersUpView::Parameters::IsAnyAbove(const Parameters& other) const {
  return Attack > other.Attack || Defense > other.Defense || Hp > other.Hp || Blast > other.Blast || Smash > other.Smash;
}

void GrowupAnimationParametersUpView::Setup(GrowupAnimation::ParametersStateID id, const Parameters& before, const Parameters& after) {
  GrowupAnimationView::Setup();
  title->SetText(Localize(id == GrowupAnimation::ParametersStateID::ParametersUp ? "Words/ParameterUP" : "Words/ParameterRelease"));
  attack->Setup(before.Attack, after.Attack);
  defense->Setup(before.Defense, after.Defense);
  hp->Setup(before.Hp, after.Hp);
  blast->Setup(before.Blast, after.Blast);
  smash->Setup(before.Smash, after.Smash);
}

void GrowupAnimationParametersUpView::StartView() {
  ShowView();
  // All rows start before the check below: Setup left their numbers complete, and asking them too
  // early would end the view at once. The slowest row decides when it ends.
  for (const Row& row : Rows()) row->CountUp();
  Engine::EveryFrame()
      .First([this] { return std::ranges::all_of(Rows(), [](const Row& row) { return row->Number().IsComplete(); }); })
      .Subscribe([this] { OnFinishAnimation(); })
      .AddTo(disposable);
}

// Does not report the end itself. The check in StartView finds all numbers complete and does so.
void GrowupAnimationParametersUpView::Complete() {
  for (const Row& row : Rows()) row->Number().ForceComplete();
  ForceCompleteInwardTweens(tweenGroup);
}

// --- Skills ---

void GrowupAnimationSkillView::Setup(std::vector<GrowupAnimationSkill> learnt) {
  GrowupAnimationView::Setup();
  skills = std::move(learnt);
}

void GrowupAnimationSkillView::StartView() {
  // With nothing learnt the view finishes unseen, and ShowFirstSkill is not called on an empty
  // list.
  if (skills.empty()) return FinishView();
  ShowView();
  ShowFirstSkill();
}

// Needs at least one skill left, since front() of an empty vector is undefined. The skill is
// copied before it is erased, and the next call then shows the one after it.
void GrowupAnimationSkillView::ShowFirstSkill() {
  const GrowupAnimationSkill shown = skills.front();
  skills.erase(skills.begin());
  skillName->SetText(shown.Skill->Name);
  message->SetText(shown.Skill->SkillText()->Description);
  title->SetText(Localize(shown.Type == Protocol::AppearType::Enhance ? "Words/SkillEnhancement" : "Words/SkillRelease"));
  Engine::Timer(animationResultDuration).Subscribe([this] { OnFinishAnimation(); }).AddTo(disposable);
}

// Unlike the counting views, this brings up the next skill, with a new timer, instead of ending
// the view.
void GrowupAnimationSkillView::Complete() {
  ForceCompleteInwardTweens(tweenGroup);
  ShowFirstSkill();
}

}  // namespace Radez::QV::UI
