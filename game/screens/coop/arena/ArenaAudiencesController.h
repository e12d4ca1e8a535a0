#pragma once
#include "game/town/residents/TownResident.h"

namespace Radez::QV::Coop {

// Fills the stands with townspeople, other ones at each visit. They appear when somebody has loaded their bundles.
class ArenaAudiencesController : public Engine::Component {
public:
  struct MobNpc {
    FIELDS(MobNpc, (std::uint32_t, personalId), (std::uint32_t, boneType), (std::uint32_t, skinCode), (int, weight))
  };
  FIELDS(ArenaAudiencesController, (Ref<Home::TownResidentStandingPositionSettings>, standingPositionSetting),
         (std::vector<MobNpc>, npcMobs))

  static Ref<ArenaAudiencesController> Instance();
  void OnCreated() override;
  void OnDestroyed() override { audiences.clear(); }

  void Initialize();  // once a visit
  const std::vector<std::shared_ptr<Home::TownResident>>& Audiences() const { return audiences; }

private:
  std::vector<std::shared_ptr<Home::TownResident>> audiences;
};

}  // namespace Radez::QV::Coop
