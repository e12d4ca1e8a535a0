#pragma once
#include <string_view>

namespace Engine::Script {

// How many steps the library may need at worst to look for this pattern in this text. It can only be asked before: nothing stops a search.
double MostStepsOfSearch(std::string_view pattern, std::string_view text, bool isAnchored);

}  // namespace Engine::Script
