/*
 * Shows one slot of the edited party as a card and takes what is dropped on it. FollowSlot ties
 * the card to the model's bundle, so it redraws itself after an edit from any side; BindTouches
 * turns taps, drags and drops into reports or edits. Heroes are only reported, and the screen
 * changes the model, whereas equipment is put into the model directly. All subscriptions lie in
 * `bindings`, which Initialize and Release empty. The chosen tab, set through ChangeFocus, decides
 * what may be dragged and dropped.
 */
#include "game/screens/party/edit/PartyHeroView.h"

#include "engine/tween/TransformTweens.h"
#include "engine/ui/UiTweens.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/screens/party/popups/PartySkillEffectPopup.h"
#include "game/screens/party/stage/ElementEffectPackage.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

using Engine::Localize;
using Engine::PointerEventRef;

namespace {

constexpr float tweenScaleSize = 1.1f;
constexpr Seconds tweenDuraiton = 0.1s;
constexpr std::string_view placedSound = "SE_0027";

void RefuseDrop(std::string why) { Toast::Toaster::RegisterSystemToastMessage(std::move(why), Toast::MessageType::Warning); }
Ref<Engine::Sprite> SpriteOf(std::int32_t package, int number) { return SpritePackageManager::Instance().FindSprite(package, number); }

template <class DragObject>
Ref<DragObject> Lifted(const PointerEventRef& touch) {
  // Looks upward from the touched object for the wanted kind of drag object. The result is empty
  // if nothing is dragged or if it is of another kind, which is how the handlers below tell heroes
  // from equipment.
  return touch->DragTarget ? touch->DragTarget->GetComponentInParents<DragObject>() : Ref<DragObject>();
}

}  // namespace

REGISTER(PartyHeroView)

UserHeroPtr DraggedHero(const PointerEventRef& touch) {
  const auto lifted = Lifted<HeroDragObject>(touch);
  return lifted ? lifted->UserHero() : UserHeroPtr();
}

UserEquipPtr DraggedEquip(const PointerEventRef& touch) {
  const auto lifted = Lifted<EquipDragObject>(touch);
  return lifted ? lifted->UserEquip() : UserEquipPtr();
}

void PartyHeroView::Initialize(const Ref<PartyEditModel>& edited, int slotIndex, const Ref<SceneObject>& root) {
  // The view is initialized at each entry of the screen; without this a touch would be handled
  // twice after a return.
  bindings.Clear();
  model = edited;
  index = slotIndex;
  screenRoot = root;
  FollowSlot();
  // Has to come after FollowSlot, since showing the slot's current effect there can switch the
  // buff effect on.
  partySkillGauge.HideBuffEffect();  // what he gained earlier is no news
  BindTouches();
}

void PartyHeroView::Release() {
  bindings.Clear();
  effect.SetEffectsActive(false);
  partySkillGauge.HideBuffEffect();
}

// --- What it shows ---

void PartyHeroView::FollowSlot() {
  EditBundle().UserHero().Subscribe([this](const UserHeroPtr& hero) { SetHeroData(hero); }).AddTo(bindings);
  for (const bool isWeapon : {true, false})
    EditBundle()
        .Equip(isWeapon)
        .Subscribe([this, isWeapon](const UserEquipPtr& equip) {
          (isWeapon ? weaponSlot : accessorySlot).Refresh(Hero(), equip, isWeapon);
          // The tab has not changed, but the shading and the draggable are set again, so that the
          // latter belongs to whoever fills the slot now.
          ChangeFocus(nowSelectTabType);
        })
        .AddTo(bindings);
  EditBundle().AdditionalEffect().Subscribe([this](const HeroEquipEditBundle::Effect& gained) { ShowEffect(gained); }).AddTo(bindings);
}

void PartyHeroView::SetHeroData(const UserHeroPtr& hero) {
  const bool isTaken = static_cast<bool>(hero);
  button->SetInteractable(isTaken);
  emptyText->SetActive(!isTaken);
  for (SceneObject* part : {heroIconView->Host(), heroName->Host(), level->Host(), costRoot.Get()}) part->SetActive(isTaken);
  // An empty slot takes the frame with number 0; a filled one is framed by the hero's element.
  frame->SetSprite(SpriteOf(SpritePackageHash::PartyHeroViewFrames, hero ? hero->Hero()->ElementType : 0));
  // Done before the early return, so that a slot which loses its hero does not keep the element
  // effect of the last one.
  effect.DestroyEffects();
  if (!hero) return;
  heroIconView->Icon().SetupBasicParts(IconOf(*hero));
  heroName->SetText(hero->HeroEvolution()->DisplayName());
  level->SetText(Localize("Words/Level_Short", hero->Level));
  costValue->SetText(std::to_string(hero->Hero()->Cost));
  const Colour colour = ElementEffectPackage::Instance()->TextColourOf(hero->Hero()->ElementType);
  for (const Text& label : {costTitle, costValue, elementBonusText}) label->SetColor(colour);
}

void PartyHeroView::EquipSlot::Refresh(const UserHeroPtr& hero, const UserEquipPtr& equip, bool isWeapon) const {
  // Exactly one of the three is visible: the empty mark without a hero, the type mark for a hero
  // without equipment, the icon for a hero who carries some.
  emptyMark->SetActive(!hero);
  equipTypeMark->Host()->SetActive(hero && !equip);
  iconView->Host()->SetActive(hero && equip);
  if (!hero) return;
  // For weapons the mark follows the hero's job, showing what he could wield; accessories share a
  // single mark.
  equipTypeMark->SetSprite(SpriteOf(SpritePackageHash::EquipMarkIcons, isWeapon ? hero->Hero()->JobType : EmptyCell::Accessories));
  if (!equip) return;
  const auto stage = equip->EquipEvolution();
  iconView->Icon().SetupBasicParts(
      Icons::IconInfo::EquipMiniIconInfo(stage->IconAssetBundleName(), stage->Equip()->EquipType, equip->Rarity()));
}

void PartyHeroView::ChangeFocus(PartyEditTabType tabType) {
  nowSelectTabType = tabType;
  const bool isAboutHeroes = tabType == PartyEditTabType::Hero;
  heroIconView->Icon().ChangeColor(isAboutHeroes ? Colour::White : Colour::Grey);
  weaponSlot.ChangeInactive(tabType != PartyEditTabType::Weapon);
  accessorySlot.ChangeInactive(tabType != PartyEditTabType::Accessory);
  // A card lends its hero only while the hero tab is open and the slot is filled; in all other
  // cases an earlier draggable is taken back.
  if (isAboutHeroes && Hero())
    draggable.Initialize(Hero(), screenRoot);
  else
    draggable.Reset();
}

void PartyHeroView::ShowEffect(const HeroEquipEditBundle::Effect& gained) {
  const bool hasBonus = HasElementBonus(gained.Additional);
  elementBonusTag->SetActive(hasBonus);
  // The hero is read only when there is a bonus; an empty slot goes the other way and just
  // switches the effects off.
  if (hasBonus)
    effect.Refresh(Hero()->Hero()->ElementType);
  else
    effect.SetEffectsActive(false);

  partySkillButton->SetInteractable(gained.Additional != nullptr);
  partySkillGauge.Show(gained);
}

void PartyHeroView::SkillGauge::Show(const HeroEquipEditBundle::Effect& gained) {
  // Remembered as the real value, from which ShowDiff draws its comparison and to which HideDiff
  // returns.
  rate = gained.Additional ? gained.Additional->PartySkillScoreRate() : 0;
  // A preview still blinking is ended here, so a later HideDiff finds nothing to do and leaves the
  // new fill running.
  diffTween.Clear();
  diffSkillGauge->SetFillAmount(0);
  // Without an effect the gauge drops to 0 with no animation.
  FillTo(skillGauge, rate, gained.Additional ? partySkillScoreGaugeDuration : 0s).BoundTo(gaugeRun);
  HideBuffEffect();  // so that it begins anew
  partySkillBuffEffect->SetActive(gained.IsScoreUp && rate > 0);
}

void PartyHeroView::SkillGauge::ShowDiff(float diffRate) {
  // A fill still running would overwrite the amount set in the next line.
  gaugeRun.Clear();
  // The solid gauge takes the smaller value and the blinking one the larger, so gain and loss both
  // show as the strip between. With a rate of 0.5, a preview of 0.7 gives 0.5 solid and 0.7
  // blinking; a preview of 0.3 gives 0.3 solid and 0.5 blinking.
  skillGauge->SetFillAmount(std::min(diffRate, rate));
  diffSkillGauge->SetFillAmount(std::max(diffRate, rate));
  // An earlier fade may have stopped halfway, so the blinking starts from full opacity again.
  diffSkillGauge->SetColor(diffSkillGauge->Color().WithAlpha(1));
  FadeTo(Ref<Engine::Graphic>(diffSkillGauge), 0, partySkillScoreDiffGaugeBlinkDuration)
      .Loops(Engine::Endless, Engine::LoopKind::BackAndForth)
      .BoundTo(diffTween);
}

void PartyHeroView::SkillGauge::HideDiff() {
  // This is called for all cards, also right after a drop has already led to Show. Without the
  // test, the gauge would jump to its end and cut that animation short.
  if (diffTween.IsEmpty()) return;
  diffTween.Clear();
  skillGauge->SetFillAmount(rate);
  diffSkillGauge->SetFillAmount(0);
}

// --- What the finger does ---

void PartyHeroView::BindTouches() {
  // SetHeroData makes the button interactable only while the slot is taken, so a tap reports a
  // real hero.
  button->OnClick().Subscribe([this] { heroSelected.OnNext(Hero()); }).AddTo(bindings);
  partySkillButton->OnClick()
      .SelectMany([this] {
        return Popup::Show<Popup::PartySkillEffectPopup>({model->Heroes(), Hero()});
      })
      .Subscribe()
      .AddTo(bindings);

  const Ref<Engine::PointerTrigger> area = Engine::PointerTrigger::Of(background);
  area->OnPointerEnter()
      .Subscribe([this](const PointerEventRef& touch) {
        const UserHeroPtr hero = DraggedHero(touch);
        // The card grows only for something it would take, which tells the player beforehand
        // whether a drop will work.
        if (Accepts(hero) || Accepts(DraggedEquip(touch))) ExpandArea(true);
        // Members dragged from another card cause no preview; it is meant for heroes who would be
        // new to the party.
        if (hero && !model->ContainsHero(hero)) pointerEnter.OnNext(hero);
      })
      .AddTo(bindings);
  area->OnPointerExit()
      .Subscribe([this](const PointerEventRef& touch) {
        ExpandArea(false);
        // The same condition as on entry, so each preview begun there is ended here. The value is
        // empty because the screen only needs the signal.
        if (const UserHeroPtr hero = DraggedHero(touch); hero && !model->ContainsHero(hero)) pointerExit.OnNext({});
      })
      .AddTo(bindings);
  area->OnDrop()
      .Subscribe([this](const PointerEventRef& touch) {
        ExpandArea(false);
        // Both kinds are tried, and the one that is not being dragged comes back empty.
        if (const UserHeroPtr hero = DraggedHero(touch)) DropHero(hero);
        if (const UserEquipPtr equip = DraggedEquip(touch)) DropEquip(equip);
      })
      .AddTo(bindings);

  Postman::SceneBroker()
      .Receive<OnChangeEquipColumnDragStatus>()
      .Subscribe([this](const OnChangeEquipColumnDragStatus& status) {
        // While an item that fits is being dragged, the matching slot of the card is marked. When
        // the dragging stops, `fits` is false and both marks go out.
        const bool fits = status.IsDragging() && Accepts(status.DraggingEquip());
        weaponSlot.ChangeAfford(fits && nowSelectTabType == PartyEditTabType::Weapon);
        accessorySlot.ChangeAfford(fits && nowSelectTabType == PartyEditTabType::Accessory);
      })
      .AddTo(bindings);
}

bool PartyHeroView::Accepts(const UserHeroPtr& dragged) const {
  // Refuses the hero who already stands in this slot, compared by Id, and any exchange the model
  // forbids.
  return dragged && !(Hero() && Hero()->Id == dragged->Id) && model->CanReplace(Hero(), dragged);
}

bool PartyHeroView::Accepts(const UserEquipPtr& dragged) const {
  if (!dragged || !Hero()) return false;
  // Accessories suit every hero, so only the open tab matters. A weapon also needs the right kind:
  // one with EquipType 3 is taken only by a hero whose JobType is 3.
  if (!dragged->IsWeapon()) return nowSelectTabType == PartyEditTabType::Accessory;
  // The kinds of weapons are numbered like the jobs that wield them.
  return nowSelectTabType == PartyEditTabType::Weapon && dragged->EquipEvolution()->Equip()->EquipType == Hero()->Hero()->JobType;
}

void PartyHeroView::DropHero(const UserHeroPtr& dropped) const {
  // Asked before Accepts, which would refuse this too but give no reason. A hero dropped back on
  // his own card passes here and then ends silently in the next line.
  if (!model->CanReplace(Hero(), dropped)) return RefuseDrop(Localize("Messages/NotRemovableLeaderHero"));
  if (!Accepts(dropped)) return;
  // The screen's subscription from BindSlot answers with ReplaceHero; this card changes only
  // through the model.
  heroChanged.OnNext(dropped);
  Media::PlayBuiltin(placedSound);
}

void PartyHeroView::DropEquip(const UserEquipPtr& dropped) const {
  // Stands first because the branches below, and the message about the job, read the hero.
  if (!Hero()) return RefuseDrop(Localize("Messages/NotEquipEmptyHero"));
  if (Accepts(dropped)) {
    model->InsertEquip(index, dropped, dropped->IsWeapon());
    if (dropped->IsWeapon()) Media::PlayBuiltin(placedSound);
  } else if (dropped->IsWeapon() && nowSelectTabType == PartyEditTabType::Weapon) {
    // Told only for a weapon of the wrong kind on the weapon tab; on another tab the drop is
    // passed over without a word.
    RefuseDrop(Localize("Messages/NotEquipOtherJob", Hero()->Hero()->JobName(), dropped->EquipEvolution()->Name));
  }
}

// Entry enlarges the card by a tenth; exit and drop both bring it back to 1, so it does not stay
// large after a drop.
void PartyHeroView::ExpandArea(bool isExpand) { ScaleTo(slot, isExpand ? tweenScaleSize : 1.0f, tweenDuraiton).BoundTo(expansion); }

}  // namespace Radez::QV::UI
