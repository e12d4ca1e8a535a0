#pragma once
#include "engine/tween/Tween.h"
#include "game/screens/party/edit/PartyEditTab.h"
#include "game/ui/icons/IconElementEffect.h"

namespace Radez::QV::UI {

// The card of one slot of the edited party. It follows its slot by itself, and takes the equipment that is dropped on it; of heroes it
// only tells.
class PartyHeroView : public Engine::Component {
public:
  // The place of a weapon or an accessory.
  class EquipSlot {
    FIELDS(EquipSlot, (Ref<SceneObject>, emptyMark), (Ref<Engine::Image>, equipTypeMark), (Ref<Icons::IconView>, iconView),
           (Ref<SceneObject>, afford), (Ref<SceneObject>, inactive))

  public:
    void Refresh(const UserHeroPtr& hero, const UserEquipPtr& equip, bool isWeapon) const;
    // Neither shows while the slot has no hero.
    void ChangeInactive(bool isOn) const { inactive->SetActive(isOn && !emptyMark->ActiveSelf()); }
    void ChangeAfford(bool isOn) const { afford->SetActive(isOn && !emptyMark->ActiveSelf()); }
  };

  // How far the party's skills help this hero.
  class SkillGauge {
    FIELDS(SkillGauge, (Ref<Engine::Image>, skillGauge), (Ref<Engine::Image>, diffSkillGauge), (Ref<SceneObject>, partySkillBuffEffect),
           (Seconds, partySkillScoreDiffGaugeBlinkDuration, 1.0), (Seconds, partySkillScoreGaugeDuration, 0.8))

  public:
    void Show(const HeroEquipEditBundle::Effect& gained);
    void HideBuffEffect() const { partySkillBuffEffect->SetActive(false); }
    // What it would gain or lose blinks.
    void ShowDiff(float diffRate);
    void HideDiff();

  private:
    float rate = 0;
    SubscriptionSlot gaugeRun, diffTween;
  };

private:
  using Text = Ref<Engine::Label>;
  FIELDS(PartyHeroView, (Ref<SceneObject>, background), (Ref<Engine::Transform>, slot), (Ref<Engine::Image>, frame),
         (Ref<Engine::Button>, button), (Ref<Icons::IconView>, heroIconView), (Text, heroName), (Text, level), (Ref<SceneObject>, costRoot),
         (Text, costTitle), (Text, costValue), (EquipSlot, weaponSlot), (EquipSlot, accessorySlot), (HeroDraggableIcon, draggable),
         (Icons::IconElementEffect, effect), (Ref<SceneObject>, emptyText), (Ref<SceneObject>, elementBonusTag), (Text, elementBonusText),
         (Ref<Engine::Button>, partySkillButton), (SkillGauge, partySkillGauge))

public:
  // In place of the slot before. Its hero is dragged about inside the root.
  void Initialize(const Ref<PartyEditModel>& edited, int slotIndex, const Ref<SceneObject>& root);
  void ChangeFocus(PartyEditTabType tabType);
  void Release();  // until it is initialized again

  Observable<UserHeroPtr> HeroChangedAsObservable() const { return heroChanged; }  // was dropped here, and may have the slot
  Observable<UserHeroPtr> HeroSelectedAsObservable() const { return heroSelected; }
  // Of a dragged hero who would be new to the party.
  Observable<UserHeroPtr> PointerEnter() const { return pointerEnter; }
  Observable<Unit> PointerExit() const { return pointerExit; }

  void ShowDiffSkillGauge(float diffRate) { partySkillGauge.ShowDiff(diffRate); }
  void HideDiffSkillGauge() { partySkillGauge.HideDiff(); }

private:
  const HeroEquipEditBundle& EditBundle() const { return model->EditBundle(index); }
  const UserHeroPtr& Hero() const { return EditBundle().UserHero().Value(); }

  void FollowSlot();
  void SetHeroData(const UserHeroPtr& hero);
  void ShowEffect(const HeroEquipEditBundle::Effect& gained);

  void BindTouches();
  bool Accepts(const UserHeroPtr& dragged) const;
  bool Accepts(const UserEquipPtr& dragged) const;
  void DropHero(const UserHeroPtr& dropped) const;
  void DropEquip(const UserEquipPtr& dropped) const;
  void ExpandArea(bool isExpand);

  Ref<PartyEditModel> model;
  int index = 0;
  Ref<SceneObject> screenRoot;
  PartyEditTabType nowSelectTabType = PartyEditTabType::Hero;
  Subject<UserHeroPtr> heroChanged, heroSelected, pointerEnter;
  Subject<Unit> pointerExit;
  SubscriptionSlot expansion;
  Subscriptions bindings;
};

// What hangs at the finger; none when it is something else, or nothing.
UserHeroPtr DraggedHero(const Engine::PointerEventRef& touch);
UserEquipPtr DraggedEquip(const Engine::PointerEventRef& touch);

}  // namespace Radez::QV::UI
