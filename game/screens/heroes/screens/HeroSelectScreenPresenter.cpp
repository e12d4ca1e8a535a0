#include "game/screens/heroes/screens/HeroSelectScreenPresenter.h"

#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/screens/heroes/HeroBundles.h"
#include "game/screens/party/stage/ElementEffectPackage.h"
#include "game/screens/party/stage/StageMessages.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::UI {

REGISTER(HeroSelectScreenPresenter)

void HeroSelectScreenPresenter::SetupScreen(bool isBack, const ScreenArgument& /*argument*/) {
  if (!order) order.emplace(Name(), ListOrder::Kind::Hero);
  if (!isBack) heroMannequinManager->DestroyModel();
  nowPossessionNum->SetText(std::to_string(Models::UserHeroes::All().size()));
}

Routine HeroSelectScreenPresenter::OnStartMoveIn(bool isBack) {
  const Ref<PartyListAlignCell> party = partyListController->FocusElement().Cell;
  FocusHero::Get(HeroCamera::HeroFocusType::Select, Standalone(), party->Transform()->Position()).PublishScene();
  const int lastPage = heroGridController.CurrentIndex();
  ShowList();
  if (isBack) heroGridController.Snap(lastPage);
  Select(Standalone() ? Standalone()->UserHero() : nullptr);  // he who has just grown
  co_await Engine::WhenAll(GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween), HeroBundles::LoadHeroIcons());
  party->SetActiveMannequins(false);  // they have faded

  heroGridController.OnSelectColumnAsObservable()
      .Subscribe([this](const HeroGridColumn& column, const Ref<HeroGridColumnView>&) {
        if (IsSelected(*column->UserHero)) return;
        Select(column->UserHero);
        CallOntoStage();
      })
      .AddTo(Disposable());
  sortFilterButton->OnClick().SelectMany([this] { return order->Edit(); }).Subscribe([this] { ShowList(); }).AddTo(Disposable());
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
  WhenClicked(decideButton, [this] {
    ChangeScreen(HeroScreens::HeroGrowup, true,
                 std::make_shared<Screens::HeroGrowupArgument>(selectedHero, Screens::NextGrowupOf(*selectedHero), Standalone(), false));
  });
  Mannequin::BindTouchArea(heroClickArea, [this] { return ModelOf(Standalone()); }).AddTo(Disposable());
}

void HeroSelectScreenPresenter::OnClickedBackButton() {
  arrival.Clear();
  if (const auto model = ModelOf(Standalone())) model->ChangeAlpha(0, 0.2f);
  isLeaving = true;
  ScreenPresenterBase::OnClickedBackButton();
}

Routine HeroSelectScreenPresenter::OnEndMoveOut(bool /*isBack*/) {
  if (!std::exchange(isLeaving, false)) co_return;
  heroMannequinManager->DestroyModel();
  partyListController->FocusElement().Cell->SetActiveMannequins(true);
  partyListController->Refresh(false);  // some may have evolved
}

void HeroSelectScreenPresenter::ShowList() {
  std::vector<HeroGridColumn> columns;
  for (const auto hero : order->Arranged(Models::UserHeroes::All())) {
    const bool canEvolve = Screens::NextGrowupOf(*hero) == Screens::GrowupType::Evolution;
    columns.push_back(HeroGridColumnData::Of(hero, false, order->Setting(), canEvolve));
    columns.back()->IsSelected.Set(IsSelected(*hero));
  }
  heroGridController.Show(columns);
  sortLabel->SetText(order->SortTypeName());
}

void HeroSelectScreenPresenter::Select(const Models::RowPtr<Models::UserHero>& hero) {
  selectedHero = hero;
  for (const HeroGridColumn& column : heroGridController.Columns()) column->IsSelected.Set(IsSelected(*column->UserHero));
  heroSpecView.SetHeroSpecWithParameter(hero);
  specCard->SetActive(static_cast<bool>(hero));
  hint->SetActive(!hero);
  decideButton->SetInteractable(static_cast<bool>(hero));
}

void HeroSelectScreenPresenter::CallOntoStage() {
  arrival.Clear();
  heroMannequinManager->DestroyModel();
  heroMannequinManager->GenerateModel(selectedHero);
  Standalone()
      ->OnSpawned()
      .Subscribe([this] {
        const auto model = Standalone()->Mannequin();
        model->SetShadowEnable(true);
        model->ExecuteCommand(Mannequin::MannequinCommand::Spawn);
        ElementEffectPackage::Instance()->Attach(*model, selectedHero->Hero()->ElementType, false);
      })
      .AddTo(arrival);
  Standalone()->Load().Subscribe().AddTo(this);  // to its end: who browses comes back to him
}

}  // namespace Radez::QV::UI
