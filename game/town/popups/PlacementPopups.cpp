/*
 * Fills the popups that show a plot and those that confirm building, enhancing, hurrying or adding
 * a carpenter. For the plot popups, Describe stores the plot in placement, which the click
 * handlers and coroutines read later, so it has to run before anything else touches that field. A
 * confirmed action sends its request and waits; a false answer ends the routine with the popup
 * still open. On success the plot popups reload the plot, then publish an event for the rest of
 * the town, then close. The carpenter popup follows the same path but has no plot to reload.
 */
#include "game/town/popups/PlacementPopups.h"

#include "engine/data/Localization.h"
#include "engine/data/content/Theme.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Home.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/net/ApiRequest.h"
#include "game/town/TownController.h"
#include "game/town/buildings/PlacementViews.h"
#include "game/town/buildings/TownPlacement.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/CommonPopupPresets.h"
#include "game/ui/toast/Toaster.h"
#include "protocol/api/Town.h"

namespace Radez::QV::Home {

REGISTER(TownPlacementDetailPopup)
REGISTER(TownBuildCheckPopup)
REGISTER(TownEnhanceCheckPopup)
REGISTER(TownWaitShorteningCheckPopup)
REGISTER(TownIncreaseConstructionCountPopup)

using Engine::Localize;
using Models::Carpenters;
using Networking::Ask;
using UI::Popup::CommonPopupPresets;

namespace {

std::string TimeText(Engine::TimeSpan span) {
  using TimeManagements::TimeCounter;
  return TimeCounter::Instance().GetTimeText(span, TimeCounter::TextType::Time);
}

std::string LevelText(const Models::PlacementLevel& level) { return Localize("Words/Level_Short", static_cast<int>(level.Level)); }

}  // namespace

// Writes a colour in both cases, so a label that once turned to danger goes back to normal when
// this is called again with false.
void MarkShortage(const Ref<Engine::Label>& text, bool isShort) { text->SetColor(Engine::Theme::ColourOf(isShort ? "danger" : "text")); }

void TownCostView::Show(std::uint32_t cost, bool isShort) const {
  value->SetText(std::to_string(cost));
  MarkShortage(value, isShort);
  caution->SetActive(isShort);
}

// --- What it is ---

void TownPlacementDetailPopup::Initialize(const TownPopupInitializeData& data) {
  Describe(data.TownPlacement, data.TownPlacement->PlacementLevel());
}

// The plot and the level are separate arguments because they can differ: the detail popup passes
// the level the plot has now, the confirming popups the level that work leads to. Text, buffs and
// icon then all speak of atLevel.
void TownPlacementDetailPopup::Describe(const TownPlacementPtr& shown, const Models::RowPtr<Models::PlacementLevel>& atLevel) {
  placement = shown;
  placementName->SetText(placement->Placement()->Name);
  description->SetText(placement->Placement()->Description);
  level->SetText(LevelText(*atLevel));
  statusView->Initialize(*atLevel);
  ShowPlacementIcon(icon, placement->IconBundleOf(atLevel));
}

// --- Beginning work ---

void TownConstructionCheckPopup::Initialize(const TownPopupInitializeData& data) {
  // WorkLevel is dereferenced from here on with no test for null, so this popup may only be opened
  // for a plot that still has a level to reach.
  const auto goal = data.TownPlacement->WorkLevel();
  Describe(data.TownPlacement, goal);
  const bool lacksGold = Models::UserWallets::IsGoldShortage(goal->GoldCost),
             lacksMana = Models::UserWallets::IsManaShortage(goal->ManaCost);
  // Reaching the required rank is enough: with 10 required, rank 10 passes and rank 9 brings up
  // the caution.
  const bool lacksRank = Models::Users::My()->Rank < goal->RequiredUserRank;
  timeRequired->SetText(TimeText(std::chrono::seconds(goal->TimeCost)));
  goldCost.Show(goal->GoldCost, lacksGold);
  manaCost.Show(goal->ManaCost, lacksMana);
  rankCaution->SetText(Localize("Messages/Placement_NeedsRank", goal->RequiredUserRank));
  rankCaution->Host()->SetActive(lacksRank);
  // One missing thing is enough to block the start, while each has its own mark above, so the
  // player sees which one it is.
  startButton->SetInteractable(!lacksGold && !lacksMana && !lacksRank);
}

// Shared end of building and enhancing. Both arguments come by value because a coroutine keeps its
// parameters in its own frame; references to the caller's temporaries would dangle once it
// suspends at co_await.
Routine TownConstructionCheckPopup::Start(Observable<Protocol::ResponseBase> answer, std::string toast) {
  if (!co_await answer) co_return;
  // The reload comes before the event, so that whoever receives the event and looks at the plot
  // finds it already at work.
  placement->ReloadUserPlacement();
  StartConstructionEvent().Set(placement).PublishScene();
  Toast::Toaster::RegisterSystemToastMessage(std::move(toast));
  Media::PlayBuiltin("SE_0025");
  CloseWhenOpened();
}

void TownBuildCheckPopup::Initialize(const TownPopupInitializeData& data) {
  TownConstructionCheckPopup::Initialize(data);
  WhenClicked(startButton, [this] {
    Start(Ask(Protocol::TownBuildRequest{.UserPlacementId = placement->UserPlacement()->Id}),
          Localize("Messages/Start_Establish", placement->Placement()->Name));
  });
}

void TownEnhanceCheckPopup::Initialize(const TownPopupInitializeData& data) {
  // The base has to go first: it sets placement, which the next lines read. It also fills the
  // inherited level and icon with the goal, while nowLevel and nowIcon show the present state
  // beside them.
  TownConstructionCheckPopup::Initialize(data);
  nowLevel->SetText(LevelText(*placement->PlacementLevel()));
  ShowPlacementIcon(nowIcon, placement->IconBundle());
  WhenClicked(startButton, [this] {
    Start(Ask(Protocol::TownEnhanceRequest{.UserPlacementId = placement->UserPlacement()->Id}),
          Localize("Messages/Start_Enhance", placement->Placement()->Name));
  });
}

// --- Hurrying it ---

void TownWaitShorteningCheckPopup::Initialize(const TownPopupInitializeData& data) {
  Describe(data.TownPlacement, data.TownPlacement->WorkLevel());
  // Has to be set before the watch below starts, since RefreshRemainingTime puts the header's text
  // into its notice.
  header->SetText(placement->IsEstablished() ? Localize("Words/Enhancement") : Localize("Words/Establish"));
  // Funds are compared again at the click, not taken from the last refresh. The cast to void drops
  // the Routine, because both branches of the conditional must have the same type.
  WhenClicked(doneButton, [this] { IsNonJewel() ? CommonPopupPresets::OpenShortageJewelPopup() : void(Done()); });
  // Once it is done, the popup goes as it stands.
  const auto isAtWork = [this] { return placement->IsConstruction(); };
  Engine::Watch(this, [this] { return placement->RemainingTime(); })
      .Where(isAtWork)
      .Subscribe([this](Engine::TimeSpan remaining) { RefreshRemainingTime(remaining); })
      .AddTo(Disposables());
  placement->Progress().Where(isAtWork).Subscribe([this](float share) { remainingTimeGauge->SetFillAmount(share); }).AddTo(Disposables());
}

bool TownWaitShorteningCheckPopup::IsNonJewel() const { return placement->ShorteningCost() > Models::UserJewels::TotalJewels(); }

// Runs for the whole countdown and also at its end: at zero the notice and the button change from
// finishing at once to plain completion. Price and shortage are worked out anew each time.
void TownWaitShorteningCheckPopup::RefreshRemainingTime(Engine::TimeSpan remaining) const {
  const std::string& name = placement->Placement()->Name;
  notice->SetText(remaining > 0s ? Localize("Messages/Placement_CompletionImmediately", name, header->Text())
                                 : Localize("Messages/Placement_Completed", name, header->Text()));
  doneButtonText->SetText(remaining > 0s ? Localize("Words/CompletionImmediately") : Localize("Words/Done"));
  cost.Show(placement->ShorteningCost(), IsNonJewel());
  remainingTime->SetText(TimeText(remaining));
}

Routine TownWaitShorteningCheckPopup::Done() {
  const std::uint64_t id = placement->UserPlacement()->Id;
  // The time left at the click decides, whatever the button says: above zero the request shortens
  // the work, at zero it only completes it. The choice is made once, before the wait for the
  // answer.
  const Observable<Protocol::ResponseBase> answer = placement->RemainingTime() > 0s
                                                        ? Ask(Protocol::TownShortenRequest{.UserPlacementId = id})
                                                        : Ask(Protocol::TownCompleteRequest{.UserPlacementId = id});
  if (!co_await answer) co_return;
  placement->ReloadUserPlacement();
  CompletedConstructionEvent().Set(placement).PublishScene();
  CloseWhenOpened();
}

// --- More hands ---

void TownIncreaseConstructionCountPopup::Value::Show(std::uint8_t amount) const {
  // An std::uint8_t is promoted to int here, so 3 gives the text "3" and not a control character.
  now->SetText(std::to_string(amount));
  max->SetText(std::to_string(Carpenters::LimitCarpenterAmount()));
}

void TownIncreaseConstructionCountPopup::Initialize(const TownPopupInitializeData&) {
  const auto next = Carpenters::NextCarpenter();
  from.Show(Carpenters::NowCarpenterAmount());
  // Amount is the total after the upgrade, not the number added. With no further carpenter both
  // sides show the same number and the button below is off.
  to.Show(next ? next->Amount : Carpenters::NowCarpenterAmount());
  increaseButton->SetInteractable(static_cast<bool>(next));
  CheckCost();
  // The balance can change while the popup is open, for instance after buying jewels. Without
  // this, isNonJewel would stay true and the button would keep leading to the shortage popup.
  Postman::GlobalBroker().Receive<Events::UserJewelsReloaded>().Subscribe([this] { CheckCost(); }).AddTo(Disposables());
  WhenClicked(increaseButton, [this] { isNonJewel ? CommonPopupPresets::OpenShortageJewelPopup() : void(OnIncrease()); });
}

void TownIncreaseConstructionCountPopup::CheckCost() {
  const auto next = Carpenters::NextCarpenter();
  // With no next carpenter the price is 0, and no total is below that, so no shortage is marked.
  const std::uint32_t price = next ? next->Jewel : 0;
  isNonJewel = Models::UserJewels::TotalJewels() < price;
  cost.Show(price, isNonJewel);
}

Routine TownIncreaseConstructionCountPopup::OnIncrease() {
  if (!co_await Ask(Protocol::CarpentersUpgradeRequest{})) co_return;
  Events::Home::IncreasedConstructionCountEvent::Get().PublishScene();
  CloseWhenOpened();
}

}  // namespace Radez::QV::Home
