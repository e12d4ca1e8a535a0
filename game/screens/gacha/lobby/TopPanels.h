#pragma once
// The panel that a gacha may bring into the lobby: how far it is to the guarantee, or how the rate bonus stands.
#include "game/screens/gacha/lobby/TopWidgets.h"

namespace Radez::QV::UI {

// The camera moves by its offset, so that it does not cover who poses.
class TopUIView : public Engine::Component {
  FIELDS(TopUIView, (vec3, heroPositionOffset), (vec3, equipPositionOffset))

public:
  vec3 PositionOffset(bool isHero) const { return isHero ? heroPositionOffset : equipPositionOffset; }
  virtual void Draw(const Models::Gacha& gacha) = 0;
};

class FixWeightView : public TopUIView {
  FIELDS(FixWeightView, (Ref<Engine::Label>, rarity), (Ref<Engine::Label>, times))

public:
  void Draw(const Models::Gacha& gacha) override;
};

class WeightBonusView : public TopUIView {
  using Root = Ref<SceneObject>;
  using Text = Ref<Engine::Label>;
  FIELDS(WeightBonusView, (Root, initializeRoot), (Root, addRateRoot), (Text, initialRarity), (Text, rarity), (Text, initialAddRate),
         (Text, addRate), (Text, addRateModify), (Root, addRateIconRoot), (Root, descriptionRoot), (Root, maxLabelRoot), (Text, times))

public:
  void Draw(const Models::Gacha& gacha) override;

private:
  void DrawRaised(const Models::GachaWeightBonus& bonus, const Models::UserGachaAddRate& rate) const;
};

// Where the panel of the gacha in front appears.
class TopUIRoot {
  FIELDS(TopUIRoot, (Ref<Engine::Transform>, addonRoot), (Ref<GachaTopCamera>, gachaTopCamera))

public:
  void AddTopUI(const GachaPtr& gacha);  // in place of the last one. Most gachas bring none
  void Close() { addonLoad.Clear(); }

private:
  Ref<SceneObject> addon;
  SubscriptionSlot addonLoad;
};

}  // namespace Radez::QV::UI
