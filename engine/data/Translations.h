#pragma once
// The game's texts in any of its languages: for a server, whose players speak different ones.
#include <string>
#include <string_view>

namespace Engine::Localization {

// Null when there is no such text, or no language in use yet.
const std::string* FindIn(std::string_view language, std::string_view term);

}  // namespace Engine::Localization
