/*
 * Plays the result of an enhancement, evolution or awakening as a queue of pages over the hero or
 * weapon of the growth screen. SetupScreen fills the queue by growth type, OnStartMoveIn sets the
 * stage and starts the first page, and each NextGrowupAnimationView starts the following one until
 * the queue is empty and the screen goes back. During an evolution, ChangeEvolution swaps the
 * model in the middle of the show. What the stage changed on the model is undone in OnEndMoveOut.
 * grown stays null when there is nothing to show, and the steps check it first.
 */
#include "game/screens/growth/show/GrowupAnimationScreenPresenter.h"

#include "engine/data/Localization.h"
#include "game/battle/display/MannequinCharacter.h"
#include "game/battle/display/ShowcaseWeapon.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/events/Growup.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/screens/equipment/EquipTopScreenPresenter.h"
#include "game/screens/equipment/Smithy.h"
#include "game/screens/growth/GrowupScreens.h"
#include "game/screens/heroes/screens/HeroDetailScreenPresenter.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/screens/party/stage/ElementEffectPackage.h"
#include "game/screens/party/stage/StageMessages.h"
#include "game/ui/BGRotater.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

REGISTER(GrowupAnimationScreenPresenter)

using Screens::GrowupType;
using GrowthStats = GrowupAnimationParametersUpView::Parameters;
using ResultState = GrowupAnimation::GrowupResultStateID;
using StatsState = GrowupAnimation::ParametersStateID;

namespace {

// Rows marked Keep are skills that were there before and are left out. The lambda is generic
// because heroes and equipment have different row types with the same members.
std::vector<GrowupAnimationSkillView::GrowupAnimationSkill> NewSkillsOf(const Grower& evolved) {
  const auto newOnes = [](const auto& rows) {
    std::vector<GrowupAnimationSkillView::GrowupAnimationSkill> skills;
    for (const auto row : rows)
      if (!row->IsMatchAppearType(Protocol::AppearType::Keep)) skills.push_back({row->Skill(), Protocol::AppearType{row->AppearType}});
    return skills;
  };
  return evolved.Hero() ? newOnes(evolved.Hero()->HeroEvolution()->HeroEvolutionSkills())
                        : newOnes(evolved.Equip()->EquipEvolution()->EquipEvolutionSkills());
}

// For the time of the show a hero stands in the spotlight, without the lights of his element.
void Spotlight(Mannequin::Mannequin& model, bool isOn) {
  // The whole tree below the host changes its layer, so parts that are attached later need another
  // call.
  ExtensionMethods::SetLayerRecursively(model.Host(), isOn ? HeroCamera::SpotlightLayer : Layers::Default);
  model.SetAddonObjectsEnable(!isOn);
}

}  // namespace

// --- The pages ---

std::array<Ref<GrowupAnimationView>, 7> GrowupAnimationScreenPresenter::AllViews() const {
  // Includes pages that the present growth does not use, so that Initialize and Dispose reach them
  // too, whatever the type.
  return {startView, levelView, awakenLevelUpView, parametersView, rarityView, skillView, maxLevelUpView};
}

void GrowupAnimationScreenPresenter::SetupScreen(bool, const ScreenArgument& argument) {
  for (const Ref<GrowupAnimationView>& view : AllViews()) view->Initialize();
  views.clear();
  // Null when the argument is missing or of another type.
  grown = std::dynamic_pointer_cast<Screens::GrowupArgument>(argument);
  // Without a refreshed state the growth is dropped too, so the later steps use Refreshed()
  // without checking it.
  if (grown && !grown->Base.Refreshed()) grown.reset();
  // Stands before the return, so that the icon is also hidden when there is nothing to show.
  accessoryIcon->Host()->SetActive(grown && grown->Base.IsAccessory());
  if (!grown) return;

  itemManager.Setup(grown->Materials, grown->Type, effectController);
  switch (grown->Type) {
    case GrowupType::Enhancement: return PrepareEnhancement();
    case GrowupType::Evolution: return PrepareEvolution();
    case GrowupType::Awakening: return PrepareAwakening();
  }
}

void GrowupAnimationScreenPresenter::PrepareEnhancement() {
  const Grower& base = grown->Base;
  const ResultState normal = base.Hero() ? ResultState::HeroNormal : ResultState::EquipNormal;
  const ResultState lucky = base.Hero() ? ResultState::HeroLucky : ResultState::EquipLucky;
  startView->Setup(grown->IsLucky ? lucky : normal, static_cast<bool>(base.Hero()), &itemManager, &effectController);
  levelView->Setup(grown->Before, grown->After, base.Curve(), effectController);
  views = {startView, levelView};

  // Only the level differs between the two, and the awakening level is the same, so the page shows
  // what the levels alone brought.
  const GrowthStats before = GrowthStats::Of(base, grown->Before.Level, base.AwakeningLevel());
  const GrowthStats after = GrowthStats::Of(base, grown->After.Level, base.AwakeningLevel());
  // Experience that fills the bar without reaching a new level gives equal stats twice, and the
  // show ends after the level page.
  if (!after.IsAnyAbove(before)) return;
  parametersView->Setup(StatsState::ParametersUp, before, after);
  views.push_back(parametersView);
}

void GrowupAnimationScreenPresenter::PrepareAwakening() {
  const Grower& base = grown->Base;
  startView->Setup(base.Hero() ? ResultState::HeroAwake : ResultState::EquipAwake, static_cast<bool>(base.Hero()), &itemManager,
                   &effectController);
  awakenLevelUpView->Setup(grown->BeforeAwakeningLevel, grown->AfterAwakeningLevel, base.MaxAwakeningLevel());
  // The reverse of an enhancement: the level stays and the awakening level changes.
  parametersView->Setup(StatsState::ParametersUp, GrowthStats::Of(base, base.Level(), grown->BeforeAwakeningLevel),
                        GrowthStats::Of(base, base.Level(), grown->AfterAwakeningLevel));
  views = {startView, awakenLevelUpView, parametersView};
}

void GrowupAnimationScreenPresenter::PrepareEvolution() {
  using enum GrowupAnimation::RarityUpStateID;
  // The & belongs to base alone, and evolved is a value of its own. base holds the state before
  // the evolution, evolved the one after it.
  const Grower &base = grown->Base, evolved = base.Refreshed();
  const auto first = base.Hero() ? HeroEvolve1 : EquipEvolve1, later = base.Hero() ? HeroEvolve2 : EquipEvolve2;
  rarityView->Setup(evolved.Name(), base.Rarity(), base.IsFirstEvolve() ? first : later, &itemManager, &effectController);
  skillView->Setup(NewSkillsOf(evolved));
  // Accessories show neither a new max level nor stats, only the rarity and the skills.
  if (base.IsAccessory()) {
    views = {rarityView, skillView};
    return;
  }

  // The stats are those that the new last level will bring.
  const std::int32_t maxLevel = evolved.Curve().MaxLevel;
  const bool isCombinationUp =
      base.Hero() && base.Hero()->HeroEvolution()->MaxCombinationState < evolved.Hero()->HeroEvolution()->MaxCombinationState;
  maxLevelUpView->Setup(base.Curve().MaxLevel, maxLevel, isCombinationUp);
  // Compares the stats of today with those at the end of the new curve. If a hero at level 50 may
  // now reach 60, the page sets level 50 before the evolution against level 60 after it, with the
  // same awakening level.
  parametersView->Setup(StatsState::ParametersLimiterOff, GrowthStats::Of(base, base.Level(), base.AwakeningLevel()),
                        GrowthStats::Of(evolved, maxLevel, base.AwakeningLevel()));
  views = {rarityView, maxLevelUpView, parametersView, skillView};
}

// The stage comes first, so that its listeners and effects are ready when a page begins. The
// direct call at the end starts the first page, and the message brings the others.
Routine GrowupAnimationScreenPresenter::OnStartMoveIn(bool) {
  if (!grown) co_return;
  if (grown->Base.Hero())
    StageHero();
  else
    StageEquip();
  Postman::SceneBroker().Receive<Events::NextGrowupAnimationView>().Subscribe([this] { OnFinishedResultView(); }).AddTo(Disposable());
  OnFinishedResultView();
}

void GrowupAnimationScreenPresenter::OnStartScreen() {
  // This class overrides the back button with an empty body to keep the player in the show, so the
  // way out has to name the base class.
  if (!grown) ScreenPresenterBase::OnClickedBackButton();
}

void GrowupAnimationScreenPresenter::OnFinishedResultView() {
  if (!views.empty()) {
    // A copy, since pop_front destroys the element. It leaves the queue before StartView, so a
    // page that asks for the next one at once gets its follower and not itself.
    const Ref<GrowupAnimationView> next = views.front();
    views.pop_front();
    return next->StartView();
  }
  if (grown->ScenarioOpened)
    Toast::Toaster::RegisterNews(Engine::Localize("Messages/ScenarioOpen", Engine::RichText::Escape(grown->Base.Refreshed().Name())));
  ScreenPresenterBase::OnClickedBackButton();
}

// Also runs when nothing was shown.
Routine GrowupAnimationScreenPresenter::OnStartMoveOut(bool) {
  for (const Ref<GrowupAnimationView>& view : AllViews()) view->Dispose();
  effectController.End();
  equipTopScreenPresenter->SetGrowupExecuted(true);
  co_return;
}

// Gives back what StageHero or StageEquip borrowed. The model is looked up anew, because after an
// evolution it is another one than at the start.
Routine GrowupAnimationScreenPresenter::OnEndMoveOut(bool) {
  if (!grown) co_return;
  if (grown->Base.Hero()) {
    BackgroundColorChange::Get(0, false).PublishScene();
    if (const auto model = ModelOf(Character())) {
      model->ChangeBlendWeightMode(true, changeBlendWeightDuration);
      Spotlight(*model, false);
      // Must follow Spotlight, which switches the add-on objects on again as a group. The bonus
      // light then returns to the state it had before the show.
      model->SetAddonObjectEnable(ElementEffectPackage::GetEffectKey(ElementEffectPackage::EffectType::Bonus), isBounse);
    }
  } else if (const auto weapon = smithMachine->Showcase()->Weapon()) {
    weapon->ChangeBlendWeightMode(true, changeBlendWeightDuration);
  }
}

// --- A hero ---

const Screens::Character& GrowupAnimationScreenPresenter::Character() const {
  // Asked for anew at each use and not kept, since ChangeHeroSkin replaces the character during
  // the show.
  return heroGrowupScreenPresenter->GrowupMannequinCharacter();
}

void GrowupAnimationScreenPresenter::StageHero() {
  BackgroundColorChange::Get(0, true).PublishScene();
  const auto model = ModelOf(Character());
  // Without a model there is no focus, effect or swap, but the pages still run.
  if (!model) return;
  // Has to be read before Spotlight switches the add-on objects off.
  isBounse = model->GetAddonObjectEnable(ElementEffectPackage::GetEffectKey(ElementEffectPackage::EffectType::Bonus));
  model->ChangeBlendWeightMode(false, changeBlendWeightDuration);
  Spotlight(*model, true);
  model->Grow();
  FocusHero::Get(HeroCamera::HeroFocusType::HeroGrouupAnimation, Character(), model->Transform()->Position()).PublishScene();
  effectController.Begin(model->Transform()->Position(), true);

  Postman::SceneBroker().Receive<Events::CommonAppealWithCV>().Subscribe([this] { Appeal(); }).AddTo(Disposable());
  constexpr Seconds jump = 550ms;  // one for several levels, when they pass quickly
  // The level at the time of subscribing is no rise and is skipped. If levels change at 0, 200,
  // 400 and 600 ms, the hero jumps at 0 and at 600.
  levelView->ShownLevel()
      .SkipCurrent()
      .ThrottleFirst(jump)
      .Subscribe([this] {
        if (const auto hero = ModelOf(Character())) hero->CrossFadeAnimation(Mannequin::MannequinStateName::LevelUp, 0.05f);
      })
      .AddTo(Disposable());
  // First keeps a repeated clip event from building a second model.
  Postman::SceneBroker().Receive<Events::ChangeEvolution>().First().Subscribe([this] { ChangeHeroSkin(); }).AddTo(Disposable());
}

void GrowupAnimationScreenPresenter::Appeal() const {
  using enum Mannequin::CVType;
  // Indexed by GrowupType, so the order must follow that enum.
  constexpr Mannequin::CVType lines[] = {SuccessEnhance, SuccessEvolve, SuccessAwaken};
  if (const auto model = ModelOf(Character())) {
    model->PlayAnimation(Mannequin::MannequinStateName::FacialIdle);
    model->ExecuteCommand(Mannequin::MannequinCommand::CommonAppeal);
    model->ExecuteCV(lines[static_cast<std::size_t>(grown->Type)]);
  }
}

void GrowupAnimationScreenPresenter::ChangeHeroSkin() {
  // Holds the old character itself, so that it can still be read and removed whatever Character()
  // returns by then.
  const Screens::Character old = Character();
  const auto hero = grown->Base.Refreshed().Hero();
  const Ref<Engine::Transform> place = old->Mannequin()->Transform();
  // Takes the same parent and local position, so the new model appears just where the old one
  // stood.
  const auto evolved = std::make_shared<Mannequin::MannequinCharacter>(
      hero, Mannequin::MannequinSettings{.Parent = place->Parent(), .Position = place->LocalPosition()});

  // A member of a party brings the weapon worn there, if there is one. A hero who is only in a
  // party with unsaved changes gets the weapon from the edit model. For others it stays null, and
  // no EvolveMannequin is sent.
  Models::RowPtr<Models::UserEquip> weapon;
  const auto member = old->UserPartyHero();
  if (member || (partyEditModel->Changed() && partyEditModel->ContainsHero(hero))) {
    if (!member)
      weapon = partyEditModel->GetHaveHeroEquip(hero);
    else if (member->Weapon())
      weapon = member->Weapon()->UserEquip();
    EvolveMannequin::Get(evolved).PublishScene();
  }
  old->Remove();
  // Both screens get the new character, or they would go on holding the one just removed. It also
  // has to be set before the spawn handler, whose appeal goes through Character().
  heroGrowupScreenPresenter->SetGrowupMannequinCharacter(evolved);
  heroDetailScreenPresenter->SetMannequinCharacter(evolved);

  // The rest needs the model, so it waits for the spawn. The weapon and element are captured by
  // value because this function has returned by then.
  evolved->OnSpawned()
      .Subscribe([this, evolved, weapon, element = hero->Hero()->ElementType] {
        Mannequin::Mannequin& model = *evolved->Mannequin();
        evolved->ChangeWeapon(weapon);
        model.SetIdleIndex(model.IdleIndex());
        Events::CommonAppealWithCV::Get().PublishScene();
        ElementEffectPackage::Instance()->Attach(model, element, isBounse);
        // Last, so that the layer and the switched-off add-ons also cover what ChangeWeapon and
        // Attach have just put on the model.
        Spotlight(model, true);
      })
      .AddTo(Disposable());
}

// --- Equipment ---

void GrowupAnimationScreenPresenter::StageEquip() {
  const Ref<WeaponStand>& stand = smithMachine->Showcase();
  FocusTarget::Get(HeroCamera::TargetFocusType::SmithMachineAnimation, smithMachine->Transform()->Position()).PublishScene();
  effectController.Begin(stand->Transform()->Position(), false);
  // An accessory is shown as an icon, so it needs neither the weapon's handling nor a swap at
  // ChangeEvolution.
  if (grown->Base.IsAccessory())
    return accessoryIcon->Icon().SetupBasicParts(Icons::IconInfo::SimpleIconInfo(grown->Base.IconAssetBundleName()));

  if (const auto weapon = stand->Weapon()) {
    weapon->ChangeBlendWeightMode(false, changeBlendWeightDuration);
    weapon->StopResetRotate(stopWeponRotate);
  }
  // Registered even when the stand is empty, since Show puts the evolved weapon there by itself.
  Postman::SceneBroker().Receive<Events::ChangeEvolution>().First().Subscribe([this] { ChangeWeaponSkin(); }).AddTo(Disposable());
}

void GrowupAnimationScreenPresenter::ChangeWeaponSkin() {
  const auto evolved = grown->Base.Refreshed().Equip();
  smithMachine->Showcase()->Show(evolved);
  // Sent only if some party hero wears this weapon, so that others who show it can follow the
  // change.
  if (!evolved->UserPartyHeroEquips().empty()) WeaponEvolutionChange::Get(evolved).PublishScene();
}

}  // namespace Radez::QV::UI
