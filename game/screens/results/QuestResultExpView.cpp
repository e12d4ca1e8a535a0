#include "game/screens/results/QuestResultExpView.h"

#include "engine/data/Localization.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/events/App.h"
#include "game/menus/inbox/UserRankUpPopup.h"
#include "game/ui/icons/RowIcons.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(ResultHero)
REGISTER(QuestResultExpView)

namespace {

Subscription TickWhileFilling(const AdditiveExp& gauge) {
  return gauge.NowDisplayExp().SkipCurrent().ThrottleFirst(10ms).Subscribe([] { Media::PlayBuiltin("SE_0018"); });
}

template <class Number>
void ShowNumber(const ReadOnlyProperty<Number>& number, const Ref<Engine::Label>& label) {
  number.Subscribe([label](Number value) { label->SetText(std::to_string(value)); }).AddTo(label);
}

}  // namespace

// --- One hero ---

bool ResultHero::Initialize(const Protocol::QuestCompletePartyHeroViewModelData& hero) {
  const auto evolution = Models::HeroEvolutions::First<&Models::HeroEvolution::Id>(hero.HeroEvolutionId);
  if (!evolution) return false;
  iconView->Icon().SetupBasicParts(Icons::IconOf(*evolution));
  heroName->SetText(evolution->DisplayName());
  levelUpImage->SetActive(false);

  const auto curve = evolution->HeroLevelupExp();
  const std::string key = std::to_string(hero.HeroEvolutionId);
  AdditiveExp::Gain gain{key, hero.BeforeLevel, hero.BeforeExp, hero.AfterLevel, hero.AfterExp, curve->MaxLevel};
  for (int level = hero.BeforeLevel; level <= hero.AfterLevel; ++level)
    gain.requiredExpToNextLevels[static_cast<std::uint16_t>(level)] = static_cast<std::uint32_t>(curve->RequiredExpToNextLevel(level));
  additiveExp.Initialize(std::move(gain));

  additiveExp.NowDisplayLevel()
      .Subscribe([this](int level) { heroLevel->SetText(Engine::Localize("Words/Level_Short", level)); })
      .AddTo(this);
  TickWhileFilling(additiveExp).AddTo(this);
  Postman::GlobalBroker()
      .Receive<Events::LevelUpEvent>()
      .Where([key](const auto& levelUp) { return levelUp.Key() == key; })
      .Subscribe([this] { OnLevelUp(); })
      .AddTo(this);
  return true;
}

void ResultHero::OnLevelUp() {
  levelUpImage->SetActive(true);
  disposable.Clear();
  levelTweenGroup->PlayInwardTweens().Subscribe().AddTo(disposable);
  levelUpEffect.Play();
  Media::PlayBuiltin("SE_0030");
}

// --- The view ---

bool QuestResultExpView::Setup(const ResultPopupInitializeData& data) {
  if (IsStory(data)) return false;
  userExpGroup.Setup(data.Response.Payload);
  userRankUpGroup.Setup(data.Response.Payload);
  heroExpGroup.Setup(data.Response.Payload);
  AddSubView(userExpGroup, Afterwards::GoOn);
  AddSubView(userRankUpGroup, Afterwards::GoOn);
  AddSubView(heroExpGroup, Afterwards::WaitForTap);
  return true;
}

void QuestResultExpView::UserExpGroup::Setup(const Payload& payload) {
  AdditiveExp::Gain gain{"User",
                         payload.BeforeUserRank,
                         payload.BeforeUserExp,
                         payload.AfterUserRank,
                         payload.AfterUserExp,
                         Models::RankParams::UserMaxRank()};
  for (const auto row : Models::RankParams::All())
    if (row->Rank >= payload.BeforeUserRank && row->Rank <= payload.AfterUserRank)
      gain.requiredExpToNextLevels[row->Rank] = row->NextRankExp;
  additiveExp.Initialize(std::move(gain));

  ShowNumber(additiveExp.NowDisplayLevel(), rank);
  ShowNumber(additiveExp.NowDisplayExp(), nowExp);
  ShowNumber(additiveExp.NowDisplayNeedExp(), needExp);
  additiveExp.IsMax().Subscribe([root = expRoot](bool isMax) { root->SetActive(!isMax); }).AddTo(expRoot);
  TickWhileFilling(additiveExp).AddTo(rank);
}

Routine QuestResultExpView::UserExpGroup::WaitForPlaying() {
  co_await MoveIn();
  additiveExp.PlayAdditive();
  co_await UntilOrSkipped([this] { return additiveExp.IsAdditived().Value(); });
  additiveExp.ForceAdditiveComplete();
}

void QuestResultExpView::UserRankUpGroup::Setup(const Payload& payload) {
  beforeRank = payload.BeforeUserRank;
  afterRank = payload.AfterUserRank;
}

Routine QuestResultExpView::UserRankUpGroup::WaitForPlaying() {
  if (afterRank == beforeRank) co_return;
  Popup::UserRankUpPopupInitializeData data(beforeRank, afterRank);
  data.IgnoreOpenSE();
  co_await Popup::Show<Popup::UserRankUpPopup>(data);
}

void QuestResultExpView::HeroExpGroup::Setup(const Payload& payload) {
  for (std::size_t i = 0; i < resultHeroes.size(); ++i) {
    const bool isTaken = i < payload.UserHeroes.size() && resultHeroes[i]->Initialize(payload.UserHeroes[i]);
    resultHeroes[i]->Host()->SetActive(isTaken);
    if (isTaken) shownHeroes.push_back(resultHeroes[i]);
  }
}

Routine QuestResultExpView::HeroExpGroup::WaitForPlaying() {
  co_await MoveIn();
  for (const Ref<ResultHero>& hero : shownHeroes) hero->Gauge().PlayAdditive();
  co_await UntilOrSkipped(
      [this] { return std::ranges::all_of(shownHeroes, [](const auto& hero) { return hero->Gauge().IsAdditived().Value(); }); });
  for (const Ref<ResultHero>& hero : shownHeroes) hero->Gauge().ForceAdditiveComplete();
}

}  // namespace Radez::QV::UI
