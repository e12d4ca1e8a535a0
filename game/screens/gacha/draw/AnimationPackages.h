#pragma once
// What a draw's animation is made of. Which of the pieces appear is left to chance, with weights by the best rarity that was drawn: so
// they are omens, and a player learns to read them.
#include "engine/animation/AnimatorController.h"
#include "engine/data/content/BuiltIn.h"
#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

struct WeightSetting {
  FIELDS(WeightSetting, (std::vector<int>, weights))
  int GetCutNumber() const;  // -1 when nothing has a weight
};

// An omen never takes back what an earlier one has promised.
struct RankWeightSetting {
  struct RankWeight {
    FIELDS(RankWeight, (int, EffectRank), (int, Weight))
  };
  FIELDS(RankWeightSetting, (std::vector<RankWeight>, weights))
  int GetCutNumber(int minimumRank) const;  // -1 when nothing of that rank or a higher one has a weight
  int RankOf(int cutNumber) const { return cutNumber < 0 ? 0 : weights[static_cast<std::size_t>(cutNumber)].EffectRank; }
};

template <class RaritySetting>
struct SettingsByRarity {
  FIELDS(SettingsByRarity, (RaritySetting, rarity3), (RaritySetting, rarity4), (RaritySetting, rarity5))
  const RaritySetting* GetRaritySetting(int rarity) const {  // or null
    return rarity == 3 ? &rarity3 : rarity == 4 ? &rarity4 : rarity == 5 ? &rarity5 : nullptr;
  }
};

class HeroGachaAnimationPackage : public Engine::Asset {
public:
  struct RaritySetting {
    // Chara: 1 and 2 are the two heroines, any other is nobody.
    FIELDS(RaritySetting, (WeightSetting, Bg), (WeightSetting, Chara), (WeightSetting, Enemy), (WeightSetting, Cutin),
           (RankWeightSetting, SmashEffect1), (RankWeightSetting, SmashEffect2), (WeightSetting, HeroSmashEffect))
  };
  using Piece = Ref<SceneObject>;
  using Pieces = std::vector<Piece>;
  // The figures bring their controllers along; the enemy stands there once for each of his.
  FIELDS(HeroGachaAnimationPackage, (Piece, Hero), (Piece, Heroine1), (Piece, Heroine2), (Pieces, Enemies),
         (std::vector<Ref<Animations::SerializableAnimatorOverrideController>>, EnemyControllers), (Pieces, Cutins), (Pieces, Bgs),
         (Piece, Cut4Effect), (Pieces, Cut5Effects), (Pieces, Cut6Effects), (Pieces, Cut8Effects), (Pieces, Cut9lazerEffects),
         (Piece, Cut9sphereEffect), (Pieces, Cut9HitEffects), (SettingsByRarity<RaritySetting>, Setting), (Ref<Engine::DataFile>, CueSheet))
};

class EquipGachaNormalAnimationPackage : public Engine::Asset {
public:
  struct RaritySetting {
    FIELDS(RaritySetting, (WeightSetting, Cut1), (WeightSetting, Cut2))
  };
  // One controller moves the smith, the effect and the scene's camera.
  FIELDS(EquipGachaNormalAnimationPackage, (Ref<SceneObject>, Smith), (Ref<SceneObject>, Effect),
         (Ref<Engine::RuntimeAnimatorController>, Controller), (SettingsByRarity<RaritySetting>, Setting),
         (Ref<Engine::DataFile>, CueSheet))
};

}  // namespace Radez::QV::UI
