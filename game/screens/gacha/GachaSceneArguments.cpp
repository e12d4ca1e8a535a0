/*
 * Builds the arguments with which the gacha scenes are entered. A link to the lobby first sends
 * the init request, then becomes a tab or a gacha to open on. After a draw, either answer of the
 * server is turned into reward models, kept in Results together with the plan and its costs. The
 * animation scene finds them again through Current.
 */
#include "game/screens/gacha/GachaSceneArguments.h"

#include "game/app/links/SchemaController.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"

namespace Radez::QV::SceneManagements {
namespace {

// "scene?name=GachaScene&type=GachaTop&id=3", or "...&tab=Equip", which counts before an id.
UriSchema::SceneLink::Argument LobbyArgumentOf(const UriSchema::UriSchema& link) {
  using Tab = GachaSceneArgument::OpenTabType;
  constexpr auto top = GachaSceneArgument::OpenType::GachaTop;
  if (link.Text("type") != "GachaTop") return nullptr;
  const std::string tab = link.Has("tab") ? link.Text("tab") : "";
  // Only these two names count as a tab. Any other text falls through to the id, as if no tab had
  // been given.
  if (tab == "Chara" || tab == "Equip") return std::make_shared<GachaSceneArgument>(top, tab == "Equip" ? Tab::Equip : Tab::Hero);
  if (!link.Has("id")) return nullptr;
  const auto isNamed = [id = link.Number("id")](const Models::Gacha& gacha) { return gacha.Id == id; };
  // If no gacha in session has this id, the argument holds none and opens on the Hero tab.
  return std::make_shared<GachaSceneArgument>(top, Models::Gachas::InSessionDisplayGachas().First(isNamed));
}

// The link is copied into the inner lambda, because the answer arrives after the outer one has
// returned.
const UriSchema::SceneLink lobbyLink(SceneNames::Gacha, [](const UriSchema::UriSchema& link) {
  return UI::GachaRequest::ExecuteInitRequest().Select([link] { return LobbyArgumentOf(link); });
});

}  // namespace

// StartOpenTabType reads gacha before it is moved away. This holds because members are initialised
// in the order of their declaration, where Gacha comes later.
GachaSceneArgument::GachaSceneArgument(OpenType type, UI::GachaPtr gacha, int focusPreviewIndex)
    : StartOpenType(type),
      StartOpenTabType(gacha && gacha->IsEquipGacha() ? OpenTabType::Equip : OpenTabType::Hero),
      Gacha(std::move(gacha)),
      FocusPreviewIndex(focusPreviewIndex) {}

GachaAnimationSceneArgument::GachaAnimationSceneArgument(UI::GachaPlanPtr plan, const Protocol::GachasLotResponse& response,
                                                         UI::GachaCostBundle focusCostBundle, UI::GachaCostBundles costBundles,
                                                         bool isFirstHeroGacha)
    : GachaPlan(std::move(plan)),
      IsSentPresentBox(response.Payload.SentPresentBox),
      IsFirstHeroGacha(isFirstHeroGacha),
      FocusCostBundle(std::move(focusCostBundle)),
      CostBundles(std::move(costBundles)) {
  // Rewards without a model are left out, so Results can be shorter than the answer and its
  // indices need not match. Readers such as BestRarity can rely on finding no null in it.
  for (const auto& reward : response.Payload.GachaRewards)
    if (const UI::GachaRewardPtr model = UI::MakeRewardModel(reward)) Results.push_back(model);
}

// Who has no account yet owns nobody whom a copy could awaken.
GachaAnimationSceneArgument::GachaAnimationSceneArgument(UI::GachaPlanPtr plan, const Protocol::GachasTutorialResponse& response,
                                                         UI::GachaCostBundles costBundles)
    : GachaPlan(std::move(plan)), CostBundles(std::move(costBundles)) {
  // The tutorial's reward is another type, so its four shared fields are copied over. The
  // awakening and selling data stay unset.
  for (const auto& reward : response.Payload.GachaRewards)
    if (const UI::GachaRewardPtr model = UI::MakeRewardModel({reward.RewardType, reward.RewardId, reward.RewardAmount, reward.FirstGained}))
      Results.push_back(model);
}

std::shared_ptr<const GachaAnimationSceneArgument> GachaAnimationSceneArgument::Current() {
  return SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<GachaAnimationSceneArgument>();
}

int GachaAnimationSceneArgument::BestRarity() const {
  int best = 0;
  for (const UI::GachaRewardPtr& reward : Results) best = std::max(best, reward->Rarity());
  return best;
}

}  // namespace Radez::QV::SceneManagements
