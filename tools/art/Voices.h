#pragma once
// What people, weapons and enemies sound like, by the cues that the game plays of them.
#include "tools/Sounds.h"

namespace Radez::QV::Tools {

// Each person speaks in a key of his own, a few syllables a line.
std::vector<Tune> VoiceOf(std::uint32_t person, bool isWoman);
std::vector<Tune> SoundsOfWeapon(std::uint32_t type);
std::vector<Tune> SoundsOfEnemy(std::uint32_t race);

}  // namespace Radez::QV::Tools
