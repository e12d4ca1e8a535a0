/*
 * Runs the two screens on which a hero or a piece of equipment grows. Going in keeps the subject
 * and picks the first tab. Moving in then fetches the subject anew, loads its model and icons
 * together, presents it and hands both to the tabs. The shared base holds that order and leaves
 * loading and presenting to the hero and equipment screens. A subject that the player no longer
 * has stops the move in early, and the screen goes back as soon as it has started.
 */
#include "game/screens/growth/GrowupScreens.h"

#include "game/app/bundles/AssetBundleManager.h"
#include "game/battle/display/MannequinCharacter.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/screens/equipment/Smithy.h"
#include "game/screens/growth/tabs/GrowupTabs.h"
#include "game/screens/party/stage/PartyListAlignController.h"
#include "game/screens/party/stage/StageMessages.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::UI {

REGISTER(HeroGrowupScreenPresenter)
REGISTER(EquipGrowupScreenPresenter)

namespace {

// The icons of all three tabs, and the looks of the next stage.
std::vector<std::string> BundlesForGrowing(const Grower& grower) {
  std::vector<std::string> bundles{grower.IconAssetBundleName()};
  // These three models are built just to read which materials they list, and are dropped on
  // return.
  const EnhanceModel enhancing(grower);
  const AwakenModel awakening(grower);
  const EvolveModel evolving(grower);
  for (const auto* items : {&enhancing.GrowupItems(), &awakening.GrowupItems()})
    for (const GrowupItem& item : *items) bundles.push_back(item.Item->IconAssetBundleName());
  for (const EvolveItem& item : evolving.EvolveItems) bundles.push_back(item.IconInfo.AssetBundleName);
  // What follows dereferences the next evolution, so the last stage has to leave here with the
  // icons gathered so far.
  if (grower.IsMaxEvolve()) return bundles;

  const auto add = [&](const auto& next, const std::vector<std::string>& look) {
    bundles.push_back(next.IconAssetBundleName());
    bundles.insert(bundles.end(), look.begin(), look.end());
  };
  if (grower.Hero()) {
    const auto next = grower.Hero()->NextEvolution();
    add(*next, Mannequin::MannequinLook::Of(*next).Bundles());
  } else {
    const auto next = grower.Equip()->NextEvolution();
    // An accessory adds the icon of its next stage alone, as no weapon look is read for it.
    add(*next, grower.IsWeapon() ? Weapon::WeaponLook::Of(*next->EquipSkin()).Bundles() : std::vector<std::string>());
  }
  return bundles;
}

}  // namespace

// --- Both ---

void GrowupScreenPresenter::Enter(Grower grower, Screens::GrowupType firstTab) {
  // Called on the way in but not on a return, so base then still holds the earlier subject until
  // OnStartMoveIn refreshes it.
  base = std::move(grower);
  tabViewController.TabGroup()->InitializeTab(static_cast<int>(firstTab));
}

Routine GrowupScreenPresenter::OnStartMoveIn(bool) {
  // The held row is a snapshot, so growth that happened since is picked up here. Refreshed
  // dereferences the row, hence the test before it; the second test catches a subject that is
  // gone.
  if (base) base = base.Refreshed();
  if (!base) co_return;
  // All three are awaited together, so Present and the tabs start with the model and the bundles
  // loaded.
  co_await Engine::WhenAll(LoadModel(), AssetManagements::AssetBundleManager::Instance().LoadAll(BundlesForGrowing(base)),
                           GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween));
  const Ref<Engine::Transform> model = Present(base);
  // Every tab has its subject before the controller is initialized. The transform may be none, as
  // Present allows.
  for (const Ref<TabView>& tab : tabViewController.TabViews()) tab.As<GrowupTab>()->SetBaseData(base, model);
  tabViewController.Initialize();
  // Level and stage alone decide this: a hero or weapon at its highest level with a stage left
  // shows the mark even if materials or gold are short. An accessory does not.
  evolvable->SetActive(base.IsEvolvable());
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
}

// When the subject is gone, OnStartMoveIn has returned before wiring the back button, so this call
// is the way out.
void GrowupScreenPresenter::OnStartScreen() {
  if (!base) OnClickedBackButton();
}

Routine GrowupScreenPresenter::OnEndMoveOut(bool) {
  tabViewController.CurrentTabViewClose();
  co_return;
}

// --- A hero ---

void HeroGrowupScreenPresenter::SetupScreen(bool isBack, const ScreenArgument& argument) {
  // On a return the argument is not read: base and character stay as they were left, including a
  // character that SetGrowupMannequinCharacter has put in.
  if (isBack) return;
  // A cast to a reference: an argument of another kind throws std::bad_cast instead of giving
  // null.
  const auto& growup = dynamic_cast<const Screens::HeroGrowupArgument&>(*argument);
  character = growup.MannequinCharacter;
  Enter(growup.UserHero, growup.SelectGrowupType);
}

Observable<Unit> HeroGrowupScreenPresenter::LoadModel() { return character->Load(); }

Ref<Engine::Transform> HeroGrowupScreenPresenter::Present(const Grower& grower) {
  specView.SetHeroSpec(grower.Hero());
  elementIcon->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::MarkElements, grower.Hero()->Hero()->ElementType));
  tabViewController.TabGroup()->CurrentTabIndex().Subscribe([this] { ResetRotate(); }).AddTo(Disposable());
  // The model is looked up through character when asked for, not captured, because
  // SetGrowupMannequinCharacter can swap the character while the screen is open.
  Mannequin::BindTouchArea(heroClickArea, [this] { return ModelOf(character); }).AddTo(Disposable());

  const auto model = ModelOf(character);
  if (!model) return {};
  FocusHero::Get(HeroCamera::HeroFocusType::GrowupTop, character, model->Transform()->Position()).PublishScene();
  return model->Transform();
}

Routine HeroGrowupScreenPresenter::OnStartMoveOut(bool) {
  ResetRotate();
  co_return;
}

void HeroGrowupScreenPresenter::ResetRotate() const {
  if (const auto model = ModelOf(character)) model->ResetRotate();
}

void HeroGrowupScreenPresenter::SetGrowupMannequinCharacter(Screens::Character evolved) {
  // Compare before the assignment below, which overwrites the old character. The manager's
  // mannequin is replaced only if it is the one shown here, and evolved may be moved from only
  // after Replace has had it.
  if (heroMannequinManager->GeneratedStandaloneMannequinCharacter() == character) heroMannequinManager->Replace(evolved);
  character = std::move(evolved);
}

// --- A piece of equipment ---

void EquipGrowupScreenPresenter::SetupScreen(bool isBack, const ScreenArgument& argument) {
  // A return skips this block, since OnEndMoveOut leaves the showcase filled when going forward.
  // The turn and the camera focus after it are needed both ways.
  if (!isBack) {
    const auto& growup = dynamic_cast<const Screens::EquipGrowupArgument&>(*argument);
    Enter(growup.BaseEquip, growup.Growup);
    tabViewController.TabGroup()->Host()->SetActive(growup.IsWeapon);  // an accessory only evolves
    if (growup.IsWeapon) smithMachine->Showcase()->Show(growup.BaseEquip);
  }
  smithMachine->Showcase()->Turn();
  FocusTarget::Get(HeroCamera::TargetFocusType::SmithMachinePrepare, smithMachine->Transform()->Position()).PublishScene();
}

Observable<Unit> EquipGrowupScreenPresenter::LoadModel() { return smithMachine->Showcase()->Load(); }

Ref<Engine::Transform> EquipGrowupScreenPresenter::Present(const Grower& grower) {
  equipStatusView.SetEquipStatusTop(grower.Equip());
  return smithMachine->Showcase()->Transform();
}

Routine EquipGrowupScreenPresenter::OnEndMoveOut(bool isBack) {
  co_await GrowupScreenPresenter::OnEndMoveOut(isBack);
  // Going forward, the piece and the focus stay for the return. Only going back resets the camera
  // and empties the showcase.
  if (!isBack) co_return;
  FocusReset::Get().PublishScene();
  smithMachine->Showcase()->Clear();
}

}  // namespace Radez::QV::UI
