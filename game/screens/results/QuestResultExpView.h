#pragma once
#include "game/menus/inbox/RewardEffect.h"
#include "game/screens/results/QuestResultView.h"
#include "game/ui/AdditiveExp.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

// A hero of the party, whose gauge fills. Each new level is cheered.
class ResultHero : public Engine::Component {
  FIELDS(ResultHero, (Ref<Icons::IconView>, iconView), (Ref<Engine::Label>, heroName), (Ref<Engine::Label>, heroLevel),
         (AdditiveExp, additiveExp), (Ref<TweenGroup>, levelTweenGroup), (Ref<SceneObject>, levelUpImage), (RewardEffect, levelUpEffect))

public:
  // False for a hero whom the tables do not know.
  bool Initialize(const Protocol::QuestCompletePartyHeroViewModelData& hero);
  const AdditiveExp& Gauge() const { return additiveExp; }

private:
  void OnLevelUp();

  SubscriptionSlot disposable;  // the cheer that is running
};

// Experience: first the player's, with the popup of a new rank, then that of all his heroes at once.
class QuestResultExpView : public QuestResultView {
public:
  using Payload = Protocol::QuestsCompleteResponse::PayloadData;

  class UserExpGroup : public QuestResultSubView {
    FIELDS(UserExpGroup, (Ref<Engine::Label>, rank), (Ref<Engine::Label>, nowExp), (Ref<Engine::Label>, needExp),
           (Ref<SceneObject>, expRoot),  // holds the last two; the highest rank has none
           (AdditiveExp, additiveExp))

  public:
    void Setup(const Payload& payload);

  protected:
    Routine WaitForPlaying() override;
  };

  // It cannot be skipped.
  class UserRankUpGroup : public QuestResultSubView {
    FIELDS(UserRankUpGroup)

  public:
    void Setup(const Payload& payload);

  protected:
    Routine WaitForPlaying() override;

  private:
    std::uint16_t beforeRank = 0, afterRank = 0;
  };

  class HeroExpGroup : public QuestResultSubView {
    FIELDS(HeroExpGroup, (std::vector<Ref<ResultHero>>, resultHeroes))

  public:
    void Setup(const Payload& payload);

  protected:
    Routine WaitForPlaying() override;

  private:
    std::vector<Ref<ResultHero>> shownHeroes;
  };

private:
  FIELDS(QuestResultExpView, (UserExpGroup, userExpGroup), (UserRankUpGroup, userRankUpGroup), (HeroExpGroup, heroExpGroup))

public:
  bool Setup(const ResultPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI
