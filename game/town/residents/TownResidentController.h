#pragma once
#include "game/town/residents/TownResident.h"

namespace Radez::QV::Home {

// Draws who is in town today, and where: some of the player's heroes, and then Milia and Berta. Nobody is there twice.
class TownResidentController : public Engine::Component {
  FIELDS(TownResidentController, (Ref<TownResidentStandingPositionSettings>, standingPositionSetting))

public:
  static constexpr std::size_t MaxPossessionHeroDeplyableCount = 5;

  static Ref<TownResidentController> Instance();

  void Initialize();  // once
  std::vector<std::string> AssetBundleNames() const;
  void RegisterReactionTarget(const Ref<Engine::Transform>& target) const;
  // Whoever stands before that place goes; without one, all are there.
  void ClearTheView(std::optional<vec3> place) const;

  void OnCreated() override;
  void OnDestroyed() override { residents.clear(); }

private:
  std::vector<std::shared_ptr<TownResident>> residents;
  bool isInitialized = false;
};

}  // namespace Radez::QV::Home
