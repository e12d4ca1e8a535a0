#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// An amount with its name and the picture of what it counts, as in "Jewels held 120".
class ValueView : public Engine::Component {
  FIELDS(ValueView, (Ref<Engine::Image>, icon), (Ref<Engine::Label>, title), (Ref<Engine::Label>, value))

public:
  // Also the number of the picture.
  enum class ValueType : std::uint8_t { None, Jewel, Gold, Mana, Orb, CommonPoint, CommonTicket, FriendPoint, AwakeSellPoint };
  struct ViewData {
    ViewData(ValueType type, std::string title, std::uint64_t value)
        : IsValid(!title.empty()), Type(type), Title(std::move(title)), Value(std::to_string(value)) {}
    bool IsValid;
    ValueType Type;
    std::string Title, Value;
  };

  void Refresh(const ViewData& data);
};

}  // namespace Radez::QV::UI
