#pragma once
#include <string>
#include <string_view>

namespace Engine {

// A reference that was empty does not know whose field it was. These are the components that are active and have an empty one of that
// class: "HomeScene/HomeTopScreen: HomeTopScreenPresenter.closeButton, ...". Fields of their own come before those of their records.
std::string EmptyFieldsOf(std::string_view typeName);

}  // namespace Engine
