#pragma once

namespace Radez::QV::Screens {

// What one screen tells the next: a plain record, which that looks for by its class.
//
//   if (const auto detail = std::dynamic_pointer_cast<HeroDetailArgument>(argument)) Show(detail->UserHero);
class IScreenArgument {
public:
  virtual ~IScreenArgument() = default;
};

}  // namespace Radez::QV::Screens
