/*
 * Asks for confirmation of a draw, sends it and starts the scene that shows the result. Initialize
 * shows the cost and what is owned, and binds the execute button to Confirm. Confirm closes the
 * popup, checks session and cost, and then starts one of two routines: the ordinary draw, or the
 * tutorial draw while the tutorial isn't completed. Both wait for the server and meet in ShowDraw,
 * which loads the hero or equipment scene with the answer.
 */
#include "game/screens/gacha/widgets/GachaExecutePopup.h"

#include "engine/data/Localization.h"
#include "engine/data/content/Theme.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/screens/gacha/GachaAnimationEvent.h"
#include "game/screens/gacha/GachaSceneArguments.h"
#include "game/ui/ButtonFace.h"
#include "game/ui/popup/CommonPopupPresets.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::UI::Popup {

REGISTER(GachaExecutePopup)

namespace {

using Engine::Localize;
using SceneManagements::GachaAnimationSceneArgument;

// True if the user's counts include a plan of a hero gacha. Counts whose plan or gacha can't be
// found are passed over.
bool HasDrawnHeroes() {
  return static_cast<bool>(Models::UserGachaCounts::All().First([](const Models::UserGachaCount& count) {
    const GachaPlanPtr plan = count.GachaPlan();
    return plan && plan->Gacha() && plan->Gacha()->IsHeroGacha();
  }));
}

void ShowDraw(bool isHero, std::shared_ptr<GachaAnimationSceneArgument> draw) {
  namespace Scenes = SceneManagements::SceneNames;
  SceneManagements::SceneRootManager::Instance().LoadNextScene(isHero ? Scenes::HeroGachaNormal : Scenes::EquipGachaNormal,
                                                               std::move(draw));
  GachaAnimationEvent::OnDeleteAllModel::Get().PublishScene();
}

// Takes its data by value: the routine goes on after the popup has closed, and its frame must own
// what it uses after the wait.
Routine ExecuteGachaAPI(GachaExecuteInitializeData data) {
  const bool isHero = data.GachaPlan->Gacha()->IsHeroGacha();
  // Asked before the request, so that the draw now being made can't count as an earlier one.
  const bool isFirstHeroGacha = isHero && !HasDrawnHeroes();
  const auto answer = co_await GachaRequest::ExecuteLotRequest(*data.GachaPlan);
  // Without an answer no scene is loaded, and the player stays where he was.
  if (!answer) co_return;
  ShowDraw(isHero, std::make_shared<GachaAnimationSceneArgument>(data.GachaPlan, *answer, data.FocusCostBundle, data.CostBundles,
                                                                 isFirstHeroGacha));
}

// The token brings the player his hero when his account is made.
Routine ExecuteTutorialAPI(GachaExecuteInitializeData data) {
  const auto answer = co_await GachaRequest::ExecuteTutorialRequest();
  if (!answer) co_return;
  // Stored before the scene changes, so the token is already kept when the show begins.
  Serialization::PlayerPrefsSerializer::SetString(Serialization::PrefsKeys::TutorialGachaToken, answer->Payload.ExtraTutorial->Token);
  ShowDraw(true, std::make_shared<GachaAnimationSceneArgument>(data.GachaPlan, *answer, data.CostBundles));
}

}  // namespace

void GachaExecutePopup::Initialize(const GachaExecuteInitializeData& data) {
  const Models::GachaPlan& plan = *data.GachaPlan;
  message->SetText(Localize("Messages/GachaExecuteMessage", plan.CostName().value_or(""), plan.CostAmount));
  ownCost->SetText(std::to_string(plan.OwnCostAmount()));
  costIcon->Icon().SetupBasicParts(Icons::IconInfo::SimpleIconInfo(plan.CostIconAssetBundleName()));
  const bool isEnough = plan.OwnCostAmount() >= plan.CostAmount;
  // Owning 200 at a cost of 300 colours the amount and names 100 as missing. The subtraction stays
  // inside this branch, where it can't fall below zero. The button loses only its gold: Confirm
  // still answers a tap.
  if (!isEnough) {
    ownCost->SetColor(Engine::Theme::ColourOf("danger"));
    shortage->SetText(Localize("Messages/Gacha_Shortage", plan.CostAmount - plan.OwnCostAmount()));
  }
  shortage->Host()->SetActive(!isEnough);
  GoldButton::Set(executeButton, isEnough);
  // Two quick taps pay once.
  executeButton->OnClick().First().Subscribe([this, data] { Confirm(data); }).AddTo(Disposables());
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
}

void GachaExecutePopup::Confirm(const GachaExecuteInitializeData& data) {
  // Comes before the checks, so the popup closes whether a message or a draw follows.
  CloseWhenOpened();
  const Models::GachaPlan& plan = *data.GachaPlan;
  // Checked at the tap, because the session may end while the popup is open. A plan without a
  // gacha counts as out of session.
  if (const GachaPtr gacha = plan.Gacha(); !gacha || !gacha->InSession()) return CommonPopupPresets::OpenNotInSessionPopup();
  // Tested again before sending; a shortage ends in a message, with no request.
  if (plan.OwnCostAmount() < plan.CostAmount) {
    const bool isJewel = plan.IsMatchCostType(Models::GachaPlans::CostType::Jewel);
    const std::string name = isJewel ? Localize("Words/Jewel") : Localize("Words/Cost");
    const std::string message = Localize("Messages/NotEnoughCost", name, plan.CostAmount - plan.OwnCostAmount());
    CommonPopupUtility::OpenSingleButtonPopup("", message, Localize("Words/Close")).Subscribe();
    return;
  }
  if (Models::Users::IsTutorialCompleted())
    ExecuteGachaAPI(data);
  else
    ExecuteTutorialAPI(data);
}

}  // namespace Radez::QV::UI::Popup
