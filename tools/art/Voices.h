#pragma once
// What people, weapons and enemies sound like, by the cues that the game plays of them.
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

// Each person speaks in a key of his own, a few syllables a line.
void PlanVoice(BundleBuild& bundles, const std::string& package, std::uint32_t person, bool isWoman);
void PlanWeaponSounds(BundleBuild& bundles, const std::string& package, std::uint32_t type);
void PlanEnemySounds(BundleBuild& bundles, const std::string& sheet, std::uint32_t race);
// The package of what has no sounds of its own.
void PlanSilence(BundleBuild& bundles, const std::string& package);

}  // namespace Radez::QV::Tools
