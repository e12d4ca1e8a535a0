#include "game/screens/gacha/draw/AnimationPackages.h"

#include "game/foundation/maths/MathUtility.h"

namespace Radez::QV::UI {

REGISTER(HeroGachaAnimationPackage)
REGISTER(EquipGachaNormalAnimationPackage)

int WeightSetting::GetCutNumber() const { return MathUtility::GetRandomIndex(weights); }

int RankWeightSetting::GetCutNumber(int minimumRank) const {
  std::vector<int> allowed;
  for (const RankWeight& each : weights) allowed.push_back(each.EffectRank >= minimumRank ? each.Weight : 0);
  return MathUtility::GetRandomIndex(allowed);
}

}  // namespace Radez::QV::UI
