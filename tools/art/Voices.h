#pragma once
// What people, weapons, skills and enemies sound like, by the cues that the game plays of them.
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

// The moments of a hero's skill: he gathers its power; a blow on the way; the last blow, by its shape; what he gives to friends.
enum class SkillSound : std::uint8_t { Gather, Flurry, Cleave, Whirl, Thrust, Shot, Blast, Heal, Bless };
ENUM_NAMES(SkillSound, Gather, Flurry, Cleave, Whirl, Thrust, Shot, Blast, Heal, Bless)

// What motions may play, as tag and cue: "cv/003", "enemy/SE_dead".
const std::set<std::string>& SoundsOfFigures();

// What is heard again and again has several takes, a half step apart, which follow one another: the cue of the one whose turn it is.
std::string TakeOf(const std::string& cue, int turn);

// A hero holds the sheets of all his skills at once, so each has a tag of its own.
std::string SkillSheetTag(std::uint32_t motion);
std::string CueOf(SkillSound sound);

// Each person speaks in a key of his own, a few syllables a line.
void PlanVoice(BundleBuild& bundles, const std::string& package, std::uint32_t person, bool isWoman);
void PlanWeaponSounds(BundleBuild& bundles, const std::string& package, std::uint32_t type);
// The moment gives the figure and the weight; the element the key, the instrument and the noise about it.
void PlanSkillSounds(BundleBuild& bundles, const std::string& package, std::uint32_t motion, std::uint32_t element,
                     const std::set<SkillSound>& sounds);
// What a hero's blows have of his element, beside the sound of his weapon.
void PlanElementSounds(BundleBuild& bundles, const std::string& package, std::uint32_t element);
void PlanEnemySounds(BundleBuild& bundles, const std::string& sheet, std::uint32_t race);

}  // namespace Radez::QV::Tools
