#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

namespace Radez::QV::Models {

// What the player reads for a member of an enumeration that counts from 1, of which these are the terms: "Job_Saber" for "Words/Job_Saber".
// A member without a term, and any other number, gives the empty text.
std::string WordOf(std::size_t member, std::initializer_list<std::string_view> terms);

// How hard it is, of quests and of levels of an area.
std::string LevelName(std::uint8_t level);
// How far the player has come, of quests and of locations: new, clear, complete. Nothing is said of what is merely open.
std::string ProgressName(std::uint8_t status);

}  // namespace Radez::QV::Models
