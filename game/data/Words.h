#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

namespace Radez::QV::Models {

// What the player reads for a member of an enumeration that counts from 1, of which these are the terms: "Job_Saber" for "Words/Job_Saber".
// A member without a term, and any other number, gives the empty text.
std::string WordOf(std::size_t member, std::initializer_list<std::string_view> terms);

}  // namespace Radez::QV::Models
