#pragma once
// With what the lobby and the two scenes of a draw are entered.
#include "game/app/scenes/ISceneArgument.h"
#include "game/app/scenes/IScreenArgument.h"
#include "game/screens/gacha/GachaRewardModels.h"
#include "game/screens/gacha/GachaSceneModel.h"

namespace Radez::QV {

namespace UI {
struct GachaScreens {
  static constexpr std::string_view Top = "GachaTopScreen", Animation = "GachaAnimationScreen", Result = "GachaResultScreen",
                                    ResultDetail = "GachaResultDetailScreen";
};
}  // namespace UI

namespace SceneManagements {

struct GachaSceneArgument : SceneArgumentBase {
  enum class OpenType : std::uint8_t { GachaTop = 1 };
  enum class OpenTabType : std::uint8_t { Hero, Equip };

  GachaSceneArgument(OpenType type, OpenTabType tab) : StartOpenType(type), StartOpenTabType(tab) {}
  // The gacha may be none.
  GachaSceneArgument(OpenType type, UI::GachaPtr gacha, int focusPreviewIndex = 0);

  OpenType StartOpenType;
  OpenTabType StartOpenTabType;
  UI::GachaPtr Gacha;
  int FocusPreviewIndex = 0;
};

// A draw that is paid for and is yet to be shown.
struct GachaAnimationSceneArgument : SceneArgumentBase {
  GachaAnimationSceneArgument(UI::GachaPlanPtr plan, const Protocol::GachasLotResponse& response, UI::GachaCostBundle focusCostBundle,
                              UI::GachaCostBundles costBundles, bool isFirstHeroGacha);
  GachaAnimationSceneArgument(UI::GachaPlanPtr plan, const Protocol::GachasTutorialResponse& response, UI::GachaCostBundles costBundles);

  // That of the current scene; none when it was entered without one.
  static std::shared_ptr<const GachaAnimationSceneArgument> Current();
  int BestRarity() const;  // 0 without rewards

  UI::GachaPlanPtr GachaPlan;
  std::vector<UI::GachaRewardPtr> Results;  // in the order of the answer, without what cannot be shown
  bool IsSentPresentBox = false;
  bool IsFirstHeroGacha = false;
  std::optional<UI::GachaCostBundle> FocusCostBundle;  // what it was paid with
  UI::GachaCostBundles CostBundles;                    // for drawing again
};

}  // namespace SceneManagements

namespace Screens {
struct GachaResultDetailArgument : IScreenArgument {
  explicit GachaResultDetailArgument(UI::GachaRewardPtr reward) : RewardModel(std::move(reward)) {}
  UI::GachaRewardPtr RewardModel;
};
}  // namespace Screens

}  // namespace Radez::QV
