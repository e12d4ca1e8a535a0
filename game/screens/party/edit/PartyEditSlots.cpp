// How the four slots of the edited party are tied to their cards, the lists and the stage.
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/party/edit/PartyEditScreenPresenter.h"
#include "game/ui/lists/GridScrollerControllerBase.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {
namespace {

constexpr Seconds toasterThrottleTime = 3s;

}  // namespace

void PartyEditScreenPresenter::BindTabs() {
  // Each tab fills its list during this call, and its bindings end with the screen's.
  for (const Ref<PartyEditTab>& tab : Tabs()) tab->Initialize(model, UIRoot(), Disposable());
  tabGroup->CurrentTabIndex()
      .Subscribe([this](int chosen) {
        // The views follow the tab too, since it decides whether a card lends its hero for
        // dragging and which equipment it takes.
        for (const Ref<PartyHeroView>& view : partyHeroViews) view->ChangeFocus(static_cast<PartyEditTabType>(chosen));
        // Relies on Tabs() having the order of PartyEditTabType: with 1 chosen, the weapon tab is
        // shown and the other two are hidden.
        for (int index = 0; const Ref<PartyEditTab>& tab : Tabs()) tab->ChangeVisible(index++ == chosen);
      })
      .AddTo(Disposable());
  heroTab->HeroGridController()
      .OnSelectColumnAsObservable()
      .Subscribe([this](const HeroGridColumn& column, const auto&) {
        ChangeScreen(HeroScreens::HeroDetail, true, std::make_shared<Screens::HeroDetailArgument>(column->UserHero, false, false));
      })
      .AddTo(Disposable());

  // The lists have just been filled with the right marks, so the current values are skipped and
  // only later edits refresh the cells. Each kind of change touches its own list alone.
  for (const HeroEquipEditBundle& slot : model->EditBundles()) {
    slot.UserHero().SkipCurrent().Subscribe([this] { heroTab->RefreshScrollerCells(); }).AddTo(Disposable());
    slot.UserEquipWeapon().SkipCurrent().Subscribe([this] { weaponTab->RefreshScrollerCells(); }).AddTo(Disposable());
    slot.UserEquipAccessory().SkipCurrent().Subscribe([this] { accessoryTab->RefreshScrollerCells(); }).AddTo(Disposable());
  }
}

void PartyEditScreenPresenter::BindSlot(int index) {
  PartyHeroView& view = *partyHeroViews.at(index);
  view.Initialize(model, index, UIRoot());
  // The view only reports the hero dropped on it. The change is made in the model, and the card is
  // redrawn because it follows the model's slot.
  view.HeroChangedAsObservable().Subscribe([this, index](const UserHeroPtr& hero) { model->ReplaceHero(index, hero); }).AddTo(Disposable());
  view.HeroSelectedAsObservable()
      .Subscribe([this, index](const UserHeroPtr& hero) {
        // Unlike the call from the list, this hands over the mannequin that stands on the stage
        // for this slot.
        ChangeScreen(HeroScreens::HeroDetail, true,
                     std::make_shared<Screens::HeroDetailArgument>(hero, partyListController->CurrentMannequinByIndex(index), true, false));
      })
      .AddTo(Disposable());
  // The view reports only heroes from outside the party, so this previews what the newcomer would
  // change in all the slots.
  view.PointerEnter().Subscribe([this, index](const UserHeroPtr& hero) { ShowDiffSkillGauge(index, hero); }).AddTo(Disposable());
  view.PointerExit().Subscribe([this] { HideDiffSkillGauge(); }).AddTo(Disposable());

  // A flick that begins on a hero turns the parties like any other.
  const Button& area = partyHeroClickAreas.at(index);
  HandOnTouches(area, partyListHandler->Host()).AddTo(Disposable());
  WhenClicked(area, [this, index] { TapStage(index); });
}

void PartyEditScreenPresenter::TapStage(int index) const {
  // Sent for every tap, whether or not a tooltip follows.
  OnAppeal::Get(index).PublishScene();
  const HeroEquipEditBundle& slot = model->EditBundle(index);
  // An active bonus is what allows the hero and the additional effect to be read below without a
  // test.
  if (!slot.IsElementBonusActive()) return;
  tooltips.at(index)->Play(slot.UserHero().Value()->Hero()->ElementType,
                           slot.AdditionalEffect().Value().Additional->FormationDescription());
}

// The stage is never touched directly: each kind of edit the model reports is turned into a scene
// message. This way one drop updates card, cost and mannequin from the same source.
void PartyEditScreenPresenter::BindStage() {
  const auto tell = [this](const auto& edits, auto messageOf) {
    // `messageOf` is captured by value because the subscription outlives this call. The lambdas
    // return `auto&` so that the message handed out by Get is published itself and not a copy.
    edits.Subscribe([messageOf](const auto& edit) { messageOf(edit).PublishScene(); }).AddTo(Disposable());
  };
  tell(model->OnInsertAsObservable(),
       [](const auto& edit) -> auto& { return InsertMannequin::Get(edit.Index, edit.UserHero, edit.IsBonusActive); });
  tell(model->OnDeleteAsObservable(), [](const auto& edit) -> auto& { return DeleteMannequin::Get(edit.Index); });
  tell(model->OnExchangeAsObservable(), [](const auto& edit) -> auto& { return ExchangeMannequin::Get(edit.Index1, edit.Index2); });
  tell(model->OnMoveAsObservable(), [](const auto& edit) -> auto& { return MoveMannequin::Get(edit.PreviousIndex, edit.NextIndex); });
  tell(model->OnElementBonusObservable(), [](const auto& edit) -> auto& { return ElementBonusChange::Get(edit.Index, edit.IsActive); });
  tell(model->OnWeaponChangeAsObservable(), [](const auto& edit) -> auto& { return WeaponChange::Get(edit.Index, edit.Weapon); });
}

// --- A member who is dropped beside the slots leaves the party ---

void PartyEditScreenPresenter::BindRemovalArea() {
  const Ref<Engine::PointerTrigger> area = Engine::PointerTrigger::Of(partyResetArea);
  // Reduces touches to the hero being dragged and lets him through only if he is in the party, so
  // someone carried over from the list has no effect here.
  const auto members = [this](const Observable<Engine::PointerEventRef>& touches) {
    return touches.Select(&DraggedHero).Where([this](const UserHeroPtr& hero) { return model->ContainsHero(hero); });
  };
  // The filter stands before the throttle, so a drop that concerns no member does not start the
  // waiting time. Of members dropped at 0, 1 and 4 seconds, the first and the last are handled and
  // the second is ignored.
  members(area->OnDrop())
      .ThrottleFirst(toasterThrottleTime)
      .Subscribe([this](const UserHeroPtr& hero) { RemoveHero(hero); })
      .AddTo(Disposable());
  members(area->OnPointerEnter())
      .Subscribe([this](const UserHeroPtr& hero) { ShowDiffSkillGauge(model->GetIndex(hero), {}); })
      .AddTo(Disposable());
  // Bound to the raw touches without the filter, so the preview ends whatever was dragged.
  Engine::Merge(area->OnPointerExit(), area->OnDrop()).Subscribe([this] { HideDiffSkillGauge(); }).AddTo(Disposable());
}

void PartyEditScreenPresenter::RemoveHero(const UserHeroPtr& hero) const {
  if (model->IsLeader(hero))
    return Toast::Toaster::RegisterSystemToastMessage(Engine::Localize("Messages/LeaderStays"), Toast::MessageType::Warning);
  // There is no separate removal in the model's use here: the slot's hero is replaced by an empty
  // one.
  model->ReplaceHero(model->GetIndex(hero), {});
  Media::PlayBuiltin("SE_0028");
}

// --- What a drop would do to the party's skills ---

void PartyEditScreenPresenter::ShowDiffSkillGauge(int index, const UserHeroPtr& dragHero) const {
  // The model gives the effects in slot order, and a slot without one counts as rate 0. Effects of
  // 0.4, none and 0.2 put 0.4, 0 and 0.2 on the first three cards. There must not be more effects
  // than views, or at() throws.
  for (int slot = 0; const Battle::AdditionalEffectPtr& effect : model->DiffAdditionalEffects(index, dragHero))
    partyHeroViews.at(slot++)->ShowDiffSkillGauge(effect ? effect->PartySkillScoreRate() : 0);
}

void PartyEditScreenPresenter::HideDiffSkillGauge() const {
  for (const Ref<PartyHeroView>& view : partyHeroViews) view->HideDiffSkillGauge();
}

}  // namespace Radez::QV::UI
