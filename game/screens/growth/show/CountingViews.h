/*
 * Declares the pages that the growth screen plays after the opening animation. The presenter hands
 * a page its before and after values through Setup while it prepares the screen, and calls
 * StartView later, when the page's turn comes. Pages with one counting number share a base class
 * with a hook for the number on view, while the level page counts through an experience bar and
 * the stats page through five rows. IsComplete and Complete plug the pages into their common base.
 */
#pragma once
// The pages that tell what a growth has brought: levels, stats, skills.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/screens/growth/show/GrowupAnimation.h"
#include "game/screens/growth/show/GrowupAnimationView.h"
#include "game/ui/AdditiveExp.h"
#include "game/ui/SwingableNumberText.h"
#include "protocol/tables/Growth.h"

namespace Radez::QV::UI {

class GrowupAnimationEffectController;

// growth/pages/Level
class GrowupAnimationLevelUpView : public GrowupAnimationView {
  FIELDS(GrowupAnimationLevelUpView, (Ref<Engine::Label>, level), (AdditiveExp, additiveExp), (Ref<TweenGroup>, levelUpTweenGroup))

public:
  void Setup(Protocol::LevelAndExp before, Protocol::LevelAndExp after, const Protocol::LevelCurve& curve,
             GrowupAnimationEffectController& effects);
  void StartView() override;
  // The presenter listens to this to make the hero jump, so it follows the number on view and not
  // the final level.
  const ReadOnlyProperty<std::uint16_t>& ShownLevel() const { return additiveExp.NowDisplayLevel(); }

private:
  // Either flag is enough, so a bar that has reached its max counts as complete even while
  // IsAdditived is still false.
  bool IsComplete() const override { return additiveExp.IsAdditived().Value() || additiveExp.IsMax().Value(); }
  void Complete() override;
  void CleanUp() override;
  void RefreshLevel(std::int32_t shown);

  // Not owned: the presenter passes its own member by reference, and the pointer is null before
  // Setup.
  GrowupAnimationEffectController* effectController = nullptr;  // of its screen
  std::int32_t afterLevel = 0;
};

// A page with one number that counts up, and jumps at every step.
class GrowupAnimationCountUpView : public GrowupAnimationView {
public:
  void StartView() override;

protected:
  FIELDS(GrowupAnimationCountUpView, (SwingableNumberText, level), (Ref<TweenGroup>, levelUpTweenGroup))

  void SetupCount(std::int32_t before, std::int32_t after);
  // Does nothing by default. The awakening page overrides it, while the max level page leaves it
  // and shows the bare count.
  virtual void OnCounted(std::int64_t /*shown*/) {}

private:
  void Complete() override;

  std::int32_t afterLevel = 0;
};

// growth/pages/MaxLevel
class GrowupAnimationMaxLevelUpView : public GrowupAnimationCountUpView {
  FIELDS(GrowupAnimationMaxLevelUpView, (Ref<Engine::Label>, beforeMaxLevel), (Ref<SceneObject>, combinationTextRoot))

public:
  // isCombinationUp is true when a hero's evolution raises MaxCombinationState, and false for
  // equipment.
  void Setup(std::int32_t before, std::int32_t after, bool isCombinationUp);
};

// growth/pages/AwakenLevel
class GrowupAnimationAwakenLevelUpView : public GrowupAnimationCountUpView {
  FIELDS(GrowupAnimationAwakenLevelUpView, (Ref<Engine::Label>, maxLevelText), (Ref<Engine::Image>, awakenLavelGage),
         (Engine::Ease, awakenChangeEase, Engine::Ease::OutCubic), (Seconds, awakenChangeDuration, 0.3))

public:
  void Setup(std::int32_t before, std::int32_t after, std::int32_t max);

private:
  void OnCounted(std::int64_t shown) override;

  std::int32_t maxLevel = 0;
  SubscriptionSlot gaugeRun;
};

// One line of the next page.
class GrowupParameterRow : public Engine::Component {
  FIELDS(GrowupParameterRow, (Ref<Engine::Label>, before), (SwingableNumberText, after), (Ref<Engine::Label>, gain))

public:
  void Setup(std::int32_t from, std::int32_t to);
  void CountUp() { after.ExecuteTween(target, {.isPlaySE = true}); }
  const SwingableNumberText& Number() const { return after; }

private:
  std::int32_t target = 0;
};

// growth/pages/Parameters
class GrowupAnimationParametersUpView : public GrowupAnimationView {
  using Row = Ref<GrowupParameterRow>;
  FIELDS(GrowupAnimationParametersUpView, (Row, attack), (Row, defense), (Row, hp), (Row, blast), (Row, smash))

public:
  struct Parameters {
    std::int32_t Attack, Defense, Hp, Blast, Smash;

    // Of a hero or a piece of equipment of the player's, in the stage that the row has.
    template <class Owned>
    static Parameters Of(const Owned& owned, std::int32_t level, std::int32_t awakeningLevel) {
      // The level and awakening level come from the caller and not from the owned row, so one row
      // can answer for two stages, such as level 10 before an enhancement and level 15 after it.
      const auto stat = [&](Protocol::Stat which) { return owned.StatOnLevel(which, level, awakeningLevel); };
      return {stat(Protocol::Stat::Attack), stat(Protocol::Stat::Defense), stat(Protocol::Stat::HP), stat(Protocol::Stat::Blast),
              stat(Protocol::Stat::Smash)};
    }
    // When this is false after an enhancement, the presenter leaves the stats page out.
    bool IsAnyAbove(const Parameters& other) const;
  };

  void Setup(GrowupAnimation::ParametersStateID id, const Parameters& before, const Parameters& after);
  void StartView() override;

private:
  void Complete() override;
  // Same order as the fields of Parameters. A further stat needs a place in both, in Of and in the
  // array size.
  std::array<Row, 5> Rows() const { return {attack, defense, hp, blast, smash}; }
};

// growth/pages/Skill: one skill after the other. Without any it is not seen.
class GrowupAnimationSkillView : public GrowupAnimationView {
  FIELDS(GrowupAnimationSkillView, (Ref<Engine::Label>, skillName), (Ref<Engine::Label>, message), (Seconds, animationResultDuration, 0.5))

public:
  struct GrowupAnimationSkill {
    Models::RowPtr<Models::Skill> Skill;
    Protocol::AppearType Type;
  };

  void Setup(std::vector<GrowupAnimationSkill> learnt);
  void StartView() override;

private:
  // An empty list is complete from the start, so a growth without new skills has nothing to wait
  // for here.
  bool IsComplete() const override { return skills.empty(); }
  void Complete() override;
  void ShowFirstSkill();

  std::vector<GrowupAnimationSkill> skills;  // those that are still to be shown
};

}  // namespace Radez::QV::UI
