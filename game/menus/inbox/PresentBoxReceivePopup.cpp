#include "game/menus/inbox/PresentBoxReceivePopup.h"

#include "engine/data/Localization.h"
#include "game/app/links/SchemaController.h"
#include "game/data/account/Currencies.h"
#include "game/data/shops/Gachas.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/events/Inbox.h"
#include "game/ui/ButtonFace.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

REGISTER(PresentBoxReceiveCellView)

using Engine::Localize;
using Events::RefreshArrowTargetPresentReceiveCellViewPositionEvent;
using Models::UserJewels;

namespace {

constexpr std::string_view jewel = "Jewel";

std::string GenerateSceneName(std::string_view typeName) {
  static const std::map<std::string_view, std::string_view> terms{
      {jewel, "Words/Gacha"},
      {"HeroGachaTicket", "Words/HeroGacha"},
      {"EquipGachaTicket", "Words/EquipGacha"},
      {"Chara", "Words/Edit"},
      {"Weapon", "Words/Edit"},
      {"Accessory", "Words/Edit"},
      {"FriendPoint", "Words/Gacha"},
      {"AwakeSellPoint", "Words/TradeShop"},
  };
  const auto term = terms.find(typeName);
  return term == terms.end() ? "" : Localize(term->second);
}

bool CanBundleGacha(std::string_view typeName) {
  if (typeName != jewel) return false;
  const auto tenDraws = Models::GachaPlans::RegularJewelPlan(10);
  return tenDraws && UserJewels::TotalJewels() >= tenDraws->CostAmount;
}

}  // namespace

PresentBoxReceiveCellData::PresentBoxReceiveCellData(const Protocol::PresentAcceptViewModelData& received, bool isFirstView)
    : Name(Localize("Words/" + received.TypeName)),
      Amount(received.Count),
      Scheme(received.Scheme),
      SceneName(GenerateSceneName(received.TypeName)),
      IsGachaPromotion(CanBundleGacha(received.TypeName)),
      IsShowGachaArrow(isFirstView && received.TypeName == jewel) {}

void PresentBoxReceiveCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  gotoButton->OnClick().Subscribe([this] { UriSchema::SchemaController::Instance().Execute(scheme); }).AddTo(this);
}

// The arrow follows its row while the list moves.
void PresentBoxReceiveCellView::OnFrame() {
  if (isArrowTarget) RefreshArrowTargetPresentReceiveCellViewPositionEvent::Get(Transform()->Position()).PublishGlobal();
}

void PresentBoxReceiveCellView::SetData(const PresentBoxReceiveCellData& data) {
  nameText->SetText(data.Name);
  amountText->SetText(Localize("Words/Multiply_WithValue", data.Amount));
  scheme = data.Scheme;
  gotoButtonText->SetText(data.SceneName);
  gotoButton->Host()->SetActive(!scheme.empty());
  GoldButton::Set(gotoButton, data.IsGachaPromotion);
  gachaPromotion->SetActive(data.IsGachaPromotion);
  isArrowTarget = data.IsShowGachaArrow;
}

namespace Popup {

REGISTER(PresentBoxReceivePopup)

using Serialization::PlayerPrefsSerializer;

void PresentBoxReceivePopup::Initialize(const PresentBoxReceiveInitializeData& data) {
  scrollerController.Initialize();
  isShowInstantTalk = IsShowInstantTalk(data.RequestPresents);
  receiveMessage->SetText(Localize("Messages/PresentReceived", data.AcceptedCount));
  ShowThings(data);
  std::vector<PresentBoxReceiveCellData> cells;
  for (const auto& received : data.Presents) cells.emplace_back(received, isShowInstantTalk);
  // As high as its rows, of which it shows three.
  constexpr float row = 102, frame = 14;
  list->SetPreferredSize({-1, static_cast<float>(std::clamp<std::size_t>(cells.size(), 1, 3)) * row + frame});
  scrollerController.Register(std::move(cells));
  arrow->SetActive(false);
}

// Equal ones together, as many as there are places. Only equipment may have stayed in the box, for want of room.
void PresentBoxReceivePopup::ShowThings(const PresentBoxReceiveInitializeData& data) {
  std::map<std::pair<std::uint8_t, std::uint32_t>, std::uint32_t> amounts;
  for (const Protocol::PresentsViewModelData& present : data.RequestPresents)
    if (data.AcceptedCount == data.RequestPresents.size() || !Models::IsMember(present.PresentType, Protocol::PresentType::Equip))
      amounts[{present.PresentType, present.PresentId}] += present.Amount;
  std::vector<Icons::IconInfo> icons;
  for (const auto& [thing, amount] : amounts)
    if (const auto info = Present::PresentInfoGenerator::Generate(thing.first, thing.second, amount)) icons.push_back(info->IconInfo);
  for (std::size_t i = 0; i < things.size(); ++i) {
    things[i]->Host()->SetActive(i < icons.size());
    if (i < icons.size()) things[i]->Icon().SetupBasicParts(icons[i]);
  }
  LoadPictures(icons).Subscribe().AddTo(Disposables());
}

bool PresentBoxReceivePopup::IsShowInstantTalk(const std::vector<Protocol::PresentsViewModelData>& requested) const {
  return PlayerPrefsSerializer::GetBoolOrDefault(Serialization::PrefsKeys::PresentGuidance, true) &&
         UserJewels::TotalJewels() >= minInstantTalkJewels &&
         std::ranges::any_of(requested, [](const Protocol::PresentsViewModelData& present) {
           return Models::IsMember(present.PresentType, Protocol::PresentType::Jewel);
         });
}

void PresentBoxReceivePopup::OnOpened() {
  if (!std::exchange(isShowInstantTalk, false)) return;
  PlayerPrefsSerializer::SetBool(Serialization::PrefsKeys::PresentGuidance, false);
  WhenGone().Subscribe([] { ShowInstantTalkTutorial(); });  // her balloon would cover the button
  Postman::GlobalBroker()
      .Receive<RefreshArrowTargetPresentReceiveCellViewPositionEvent>()
      .Subscribe([this](const auto& target) { arrowRoot->SetPosition(target.TargetPosition()); })
      .AddTo(Disposables());
  Engine::Timer(std::chrono::milliseconds(arrowViewDelayMilliseconds)).Subscribe([this] { arrow->SetActive(true); }).AddTo(Disposables());
}

void PresentBoxReceivePopup::ShowInstantTalkTutorial() {
  using namespace Toast;
  Toaster::RegisterInstantTalk(TalkerType::Heroine01, IconType::Default, Localize("BuiltinInstantTalk/Name_Heroine1"),
                               Localize("BuiltinInstantTalk/Message_InductionGacha"), 4s);
}

}  // namespace Popup
}  // namespace Radez::QV::UI
