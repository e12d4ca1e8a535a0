#pragma once
// What the town grants, in words. The views add nothing up: each text shows one record.
#include "engine/ui/Label.h"
#include "game/data/town/Town.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Home {

class TownBuffViewBase : public Engine::Component {
public:
  using Text = Ref<Engine::Label>;
  using Buffs = std::vector<Protocol::UserTownBuff>;

  struct SingleParameter {
    FIELDS(SingleParameter, (Ref<SceneObject>, root), (Text, title), (Text, value))
  };
  // A count for each rarity.
  struct DropItemParameter {
    FIELDS(DropItemParameter, (Ref<SceneObject>, root), (Text, title), (Text, item1), (Text, item2), (Text, item3))
    void Refresh(const Buffs& buffs) const;
  };
  struct HeroParameter {
    FIELDS(HeroParameter, (Ref<SceneObject>, root), (Text, attack), (Text, defense), (Text, smash), (Text, blast), (Text, maxHP))
    void Refresh(const Buffs& buffs) const;
  };

  // "x2", "12.3%" or "3", always rounded down.
  static std::string AmountToString(Protocol::TownBuffParameter parameter, float amount);

protected:
  FIELDS(TownBuffViewBase, (HeroParameter, heroParameter))
};

// Of the whole town.
class TownBuffView : public TownBuffViewBase {
  FIELDS(TownBuffView, (SingleParameter, partyCost), (SingleParameter, maxEstablishCount), (SingleParameter, mana), (SingleParameter, gold),
         (SingleParameter, userExp), (DropItemParameter, heroExp), (DropItemParameter, weaponExp))

public:
  void Refresh() const;
  void RefreshHeroParameter(Protocol::TownBuffTarget jobOrElement) const;
};

// Of one level of one placement.
class TownPlacementBuffView : public TownBuffViewBase {
  FIELDS(TownPlacementBuffView, (SingleParameter, singleParameter), (DropItemParameter, dropRarityItemParameter))

public:
  void Initialize(const Models::PlacementLevel& level) const;
};

}  // namespace Radez::QV::Home
