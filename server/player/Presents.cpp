#include "protocol/api/Presents.h"

#include "protocol/tables/Account.h"
#include "protocol/tables/Equips.h"
#include "server/Records.h"
#include "server/player/Heroes.h"
#include "server/player/Rewards.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

constexpr std::size_t pageSize = 30;
using Filter = PresentsAcceptableResponse::PresentFilter;

bool Passes(const StoredPresent& present, Filter filter) {
  const auto type = static_cast<PresentType>(present.Type);
  const bool isNamed = type == PresentType::Hero || type == PresentType::Equip || type == PresentType::UserExp;
  switch (filter) {
    case Filter::Whole: return true;
    case Filter::Hero: return type == PresentType::Hero;
    case Filter::Equip: return type == PresentType::Equip;
    case Filter::UserExp: return type == PresentType::UserExp;
    case Filter::Other: return !isNamed;
  }
  return true;
}

// A hero who has come by another way meanwhile lies there as his memories.
StoredPresent Unwrapped(const Call& call, StoredPresent present) {
  if (present.Type != NumberOf(PresentType::Hero)) return present;
  if (const std::optional<Reward> memories = MemoriesInsteadOf(call, present.ThingId)) {
    present.Type = memories->Type;
    present.ThingId = memories->Id;
    present.Amount *= memories->Amount;
  }
  return present;
}

PresentsAcceptableResponse Acceptable(Call& call, const PresentsAcceptableRequest& request) {
  RecountBox(call);
  std::vector<StoredPresent> box = OpenBox(call);
  for (StoredPresent& each : box) each = Unwrapped(call, each);
  std::erase_if(box, [&](const StoredPresent& each) { return !Passes(each, static_cast<Filter>(request.PresentFilter)); });
  PresentsAcceptableResponse response;
  response.Payload.MaxPage = (box.size() + pageSize - 1) / pageSize;
  const std::size_t first = (std::max<std::uint64_t>(request.Page, 1) - 1) * pageSize;
  // The newest come first.
  for (std::size_t i = first; i < std::min(first + pageSize, box.size()); ++i) {
    const StoredPresent& each = box[box.size() - 1 - i];
    response.Payload.Presents.push_back({each.Id, each.Type, each.ThingId, each.ReasonType, each.ReasonId, each.Amount, each.ExpiredAt});
  }
  return response;
}
const Answers<PresentsAcceptableRequest> acceptable(&Acceptable);

bool IsAccessory(Call& call, const StoredPresent& present) {
  if (present.Type != NumberOf(PresentType::Equip)) return false;
  const Equip& equip = call.Masters.Get<Equip>(call.Masters.Get<EquipEvolution>(present.ThingId).EquipId);
  return equip.EquipType == NumberOf(EquipType::Accessory);
}

// Where a thing of that kind is put to use; empty when that is nowhere in particular.
std::string LinkToUseOf(std::string_view typeName) {
  if (typeName == "Jewel" || typeName == "FriendPoint") return "scene?name=GachaScene&type=GachaTop&tab=Chara";
  if (typeName == "Chara" || typeName == "Weapon" || typeName == "Accessory") return "scene?name=HeroScene&type=HeroTop";
  return typeName == "AwakeSellPoint" ? "popup?category=Shop&label=Trade" : "";
}

void AddUp(std::vector<PresentAcceptViewModelData>& kinds, const std::string& typeName, std::uint32_t amount) {
  const auto found = std::ranges::find(kinds, typeName, &PresentAcceptViewModelData::TypeName);
  if (found == kinds.end())
    kinds.push_back({.TypeName = typeName, .Count = amount, .Scheme = LinkToUseOf(typeName)});
  else
    found->Count += amount;
}

PresentsAcceptResponse Accept(Call& call, const PresentsAcceptRequest& request) {
  std::vector<StoredPresent> box = OpenBox(call);
  PresentsAcceptResponse response;
  std::erase_if(box, [&](const StoredPresent& stored) {
    const bool isAsked = std::find(request.PresentIds.begin(), request.PresentIds.end(), stored.Id) != request.PresentIds.end();
    const StoredPresent each = Unwrapped(call, stored);
    const Reward reward{each.Type, each.ThingId, each.Amount};
    if (!isAsked || !HasRoomFor(call, reward) || !Pay(call, reward)) return false;
    ++response.Payload.AcceptedCount;
    AddUp(response.Payload.Presents, TypeNameOf(static_cast<PresentType>(each.Type), each.ThingId, IsAccessory(call, each)), each.Amount);
    return true;
  });
  KeepBox(call, box);
  return response;
}
const Answers<PresentsAcceptRequest> accept(&Accept);

}  // namespace
}  // namespace Radez::QV::Server
