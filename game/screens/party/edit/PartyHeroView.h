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

private:
  using Text = Ref<Engine::Label>;
  FIELDS(PartyHeroView, (Ref<SceneObject>, background), (Ref<Engine::Transform>, slot), (Ref<Engine::Image>, frame),
         (Ref<Engine::Button>, button), (Ref<Icons::IconView>, heroIconView), (Text, heroName), (Text, level), (Ref<SceneObject>, costRoot),
         (Text, costTitle), (Text, costValue), (EquipSlot, weaponSlot), (EquipSlot, accessorySlot), (HeroDraggableIcon, draggable),
         (Icons::IconElementEffect, effect), (Ref<SceneObject>, emptyText), (Ref<SceneObject>, elementBonusTag), (Text, elementBonusText), (Ref<Engine::Button>, partySkillButton),
         (Ref<Engine::Image>, skillGauge), (Ref<Engine::Image>, diffSkillGauge), (Ref<SceneObject>, partySkillBuffEffect),
         (Seconds, partySkillScoreDiffGaugeBlinkDuration, 1.0), (Seconds, partySkillScoreGaugeDuration, 0.8))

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

  // What its gauge would gain or lose blinks.
  void ShowDiffSkillGauge(float diffRate);
  void HideDiffSkillGauge();

private:
  const HeroEquipEditBundle& EditBundle() const { return model->EditBundle(index); }
  const UserHeroPtr& Hero() const { return EditBundle().UserHero().Value(); }
  float SkillRate() const;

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
  SubscriptionSlot gaugeRun, diffTween, expansion;
  Subscriptions bindings;
};

// What hangs at the finger; none when it is something else, or nothing.
UserHeroPtr DraggedHero(const Engine::PointerEventRef& touch);
UserEquipPtr DraggedEquip(const Engine::PointerEventRef& touch);

// Says for a moment what a hero gains from the others of his element.
class ElementBonusTooltip : public Engine::Component {
  FIELDS(ElementBonusTooltip, (Ref<Engine::Label>, title), (Ref<Engine::Label>, description), (Ref<Engine::Image>, background),
         (Seconds, duration, 1.0), (Ref<TweenGroup>, tweenGroup))

public:
  void Play(std::uint8_t elementType, const std::string& text);  // not while it is seen
  void Close();                                                  // at once
  static std::string GetTypeText(std::uint8_t elementType);

private:
  Routine Appear();

  SubscriptionSlot playing;
};

}  // namespace Radez::QV::UI
