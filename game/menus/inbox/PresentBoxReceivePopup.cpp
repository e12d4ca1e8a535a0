/*
 * Shows what was received as rows, one for each kind the server reports, with a button to the
 * place where it is of use. Initialize builds the cell data, adds the single things by matching
 * the report with the requested presents, and fits the height of the list to the rows. If the
 * guidance is still due, OnOpened shows a talk and an arrow. The row of the jewels publishes its
 * position on its frames, and the popup moves the arrow there.
 */
#include "game/menus/inbox/PresentBoxReceivePopup.h"

#include "engine/data/Localization.h"
#include "game/app/links/SchemaController.h"
#include "game/data/account/Currencies.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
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
  // A kind without a term gets an empty label. Whether the button is shown at all depends on the
  // scheme from the server, not on this text.
  return term == terms.end() ? "" : Localize(term->second);
}

bool CanBundleGacha(std::string_view typeName) {
  if (typeName != jewel) return false;
  // Without such a plan there is no promotion. The whole stock of jewels counts, not just those
  // received now, and having exactly the price is enough.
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

// Appends to Things, so it is meant to be called once for a row. Several things keep the numbers
// on their icons; with a single one the amount of the row says it, and its name is added if it
// differs from that of the kind.
void PresentBoxReceiveCellData::SetThings(const Present::PresentInfos& infos) {
  for (const Present::PresentInfo& info : infos) Things.push_back(info.IconInfo);
  if (infos.size() != 1) return;
  Things[0].ValueType = {};  // the row says how many
  if (infos[0].Name != Name) ThingName = infos[0].Name;
}

void PresentBoxReceiveCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  // The handler reads the scheme at the press, so this one subscription stays right when SetData
  // puts other data into the view.
  gotoButton->OnClick().Subscribe([this] { UriSchema::SchemaController::Instance().Execute(scheme); }).AddTo(this);
}

// The arrow follows its row while the list moves.
void PresentBoxReceiveCellView::OnFrame() {
  if (isArrowTarget) RefreshArrowTargetPresentReceiveCellViewPositionEvent::Get(Transform()->Position()).PublishGlobal();
}

void PresentBoxReceiveCellView::SetData(const PresentBoxReceiveCellData& data) {
  // Goes through all icons of the view and not just the things, so that those left from earlier
  // data are hidden. Things beyond the last icon are not drawn.
  for (std::size_t i = 0; i < things.size(); ++i) {
    things[i]->Host()->SetActive(i < data.Things.size());
    if (i < data.Things.size()) things[i]->Icon().SetupBasicParts(data.Things[i]);
  }
  nameText->SetText(data.Name);
  amountText->SetText(Localize("Words/Multiply_WithValue", data.Amount));
  thingText->SetText(data.ThingName);
  scheme = data.Scheme;
  gotoButtonText->SetText(data.SceneName);
  gotoButton->Host()->SetActive(!scheme.empty());
  GoldButton::Set(gotoButton, data.IsGachaPromotion);
  gachaPromotion->SetActive(data.IsGachaPromotion);
  // Written for rows without an arrow too, as a view that was the target before would otherwise go
  // on sending its position.
  isArrowTarget = data.IsShowGachaArrow;
}

float PresentBoxReceiveCellView::HeightFor(const PresentBoxReceiveCellData& data) const {
  // A row without things counts as one with a single thing, so it keeps the basic height. The view
  // needs at least one icon, as clamp requires a lower bound not above the upper one.
  const auto shown = static_cast<int>(std::clamp<std::size_t>(data.Things.size(), 1, things.size()));
  // With 5 columns, 5 things give (5 - 1) / 5 = 0 further lines, 6 give 1 and 11 give 2.
  const int furtherLines = (shown - 1) / thingsLayout->Columns();
  return CellHeight() + static_cast<float>(furtherLines) * (thingsLayout->CellSize() + thingsLayout->Spacing()).y;
}

float PresentBoxReceiveScrollerController::GetCellViewSize(Engine::ListView&, int dataIndex) {
  // Measured on the prefab, so the height is known from the data alone, without a view for that
  // row.
  return cellViewPrefab->HeightFor(cells[static_cast<std::size_t>(dataIndex)]);
}

float PresentBoxReceiveScrollerController::WantedHeight() {
  const auto frame =
      Engine::RectTransform::Of(scroller->Transform()->Parent())->Size() - Engine::RectTransform::Of(scroller->Transform())->Size();
  // One spacing is taken off because the loop adds one for each cell, though there are gaps just
  // between them. With a frame of 40, padding of 10 and 10, spacing of 5 and three cells of 100 it
  // is 40 + 20 - 5 + 3 * 105 = 370.
  float height = frame.y + scroller->Padding().x + scroller->Padding().y - scroller->Spacing();
  for (const PresentBoxReceiveCellData& cell : cells) height += cellViewPrefab->HeightFor(cell) + scroller->Spacing();
  return height;
}

namespace Popup {

REGISTER(PresentBoxReceivePopup)

using Serialization::PlayerPrefsSerializer;

namespace {

bool IsAccessory(const Protocol::PresentsViewModelData& present) {
  const auto stage = Models::EquipEvolutions::First<&Models::EquipEvolution::Id>(present.PresentId);
  // An id of another kind of present may equal that of an equipment stage by chance, so the row
  // found counts only together with the type.
  return Models::IsMember(present.PresentType, Protocol::PresentType::Equip) && stage && !stage->Equip()->IsWeapon();
}

// Equal ones together; none where some have stayed in the box, as nobody says which.
Present::PresentInfos ThingsOf(const Protocol::PresentAcceptViewModelData& received,
                               const std::vector<Protocol::PresentsViewModelData>& requested) {
  std::map<std::uint32_t, Protocol::PresentsViewModelData> sums;
  std::uint32_t count = 0;
  for (const Protocol::PresentsViewModelData& present : requested) {
    const auto type = static_cast<Protocol::PresentType>(present.PresentType);
    if (Protocol::TypeNameOf(type, present.PresentId, IsAccessory(present)) != received.TypeName) continue;
    // The first present of an id is copied as the base, and further ones add their amount to it: 2
    // and 3 of the same thing become one icon with 5.
    const auto [sum, isNew] = sums.try_emplace(present.PresentId, present);
    if (!isNew) sum->second.Amount += present.Amount;
    count += present.Amount;
  }
  Present::PresentInfos things;
  // If 6 of a kind were requested and the server reports 3, the row keeps its name and amount but
  // shows no things.
  if (count != received.Count) return things;
  for (const auto& [id, sum] : sums)
    if (auto info = Present::PresentInfoGenerator::Generate(sum.PresentType, id, sum.Amount)) things.push_back(std::move(*info));
  return things;
}

}  // namespace

void PresentBoxReceivePopup::Initialize(const PresentBoxReceiveInitializeData& data) {
  scrollerController.Initialize();
  // Decided before the loop, as the cells take it over to mark the row of the jewels for the
  // arrow.
  isShowInstantTalk = IsShowInstantTalk(data.RequestPresents);
  receiveMessage->SetText(Localize("Messages/PresentReceived", data.AcceptedCount));
  std::vector<PresentBoxReceiveCellData> cells;
  for (const auto& received : data.Presents) {
    cells.emplace_back(received, isShowInstantTalk);
    cells.back().SetThings(ThingsOf(received, data.RequestPresents));
    LoadPictures(cells.back().Things).Subscribe().AddTo(Disposables());
  }
  scrollerController.Register(std::move(cells));
  // WantedHeight adds up the registered cells, so Register has to come first. Few rows make the
  // list smaller; many leave it at its preferred height, and the rest is scrolled.
  list->SetPreferredSize({-1, std::min(scrollerController.WantedHeight(), list->PreferredSize().y)});
  arrow->SetActive(false);
}

bool PresentBoxReceivePopup::IsShowInstantTalk(const std::vector<Protocol::PresentsViewModelData>& requested) const {
  // All three are needed: guidance not yet done, enough jewels in the whole stock, and jewels
  // among what was requested.
  return PlayerPrefsSerializer::GetBoolOrDefault(Serialization::PrefsKeys::PresentGuidance, true) &&
         UserJewels::TotalJewels() >= minInstantTalkJewels &&
         std::ranges::any_of(requested, [](const Protocol::PresentsViewModelData& present) {
           return Models::IsMember(present.PresentType, Protocol::PresentType::Jewel);
         });
}

void PresentBoxReceivePopup::OnOpened() {
  // The flag is cleared as it is read, so opening again does not repeat the talk or subscribe a
  // second time.
  if (!std::exchange(isShowInstantTalk, false)) return;
  ShowInstantTalkTutorial();
  PlayerPrefsSerializer::SetBool(Serialization::PrefsKeys::PresentGuidance, false);
  // Listening starts before the timer, so the arrow can follow its row while still hidden and is
  // in place when it appears, by default after 800 milliseconds.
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
