#pragma once
#include "engine/data/DateTime.h"
#include "engine/ui/controls/Button.h"
#include "game/data/battle/BattleRecords.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

// Another player in a list: his leader, his name, and what the two are to each other. A plain member of a cell (templates/ui/OtherUser).
class OtherUserView {
  FIELDS(OtherUserView, (Ref<Icons::IconView>, heroIconView), (Ref<Engine::Label>, userName), (Ref<Engine::Image>, followType),
         (Ref<Engine::Label>, comment), (Ref<Engine::Label>, availableTime), (Ref<Engine::Label>, lastLogin))  // these three may be missing

public:
  struct ButtonView {
    FIELDS(ButtonView, (Ref<Engine::Button>, Button), (Ref<Engine::Label>, Text))
  };

  static Icons::IconInfo LeaderIconOf(const Models::Battle::User& user);  // with his level

  void Initialize(const Models::Battle::User& user) const;
  void RefreshFollowType(std::uint8_t relation) const;
};

struct LastLoginText {
  static constexpr std::chrono::minutes loggingInTime{5};  // so long he counts as being there

  static std::string Convert(Engine::DateTime lastLoginedAt);  // "3 h ago"
};

}  // namespace Radez::QV::UI
