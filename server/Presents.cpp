/*
 * Lists the presents that wait in the box and pays out those the player asks for. Both requests
 * begin with OpenBox, which leaves out what has expired. Listing then filters and cuts pages
 * without saving; accepting hands the asked presents to Pay, then saves the rest and their count.
 * So expired presents leave the stored box with the next accept.
 */
#include "protocol/api/Presents.h"

#include "protocol/tables/Account.h"
#include "server/Records.h"
#include "server/Rewards.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

constexpr std::size_t pageSize = 30;
using Filter = PresentsAcceptableResponse::PresentFilter;

bool Passes(const StoredPresent& present, Filter filter) {
  const auto type = static_cast<PresentType>(present.Type);
  // The types with a filter of their own; Other takes what is left, such as items and jewels.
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

std::vector<StoredPresent> OpenBox(const Call& call) {
  std::vector<StoredPresent> box = call.Load<StoredPresent>();
  std::erase_if(box, [&](const StoredPresent& each) { return each.ExpiredAt.Ticks <= call.Time().Ticks; });
  return box;
}

PresentsAcceptableResponse Acceptable(Call& call, const PresentsAcceptableRequest& request) {
  std::vector<StoredPresent> box = OpenBox(call);
  std::erase_if(box, [&](const StoredPresent& each) { return !Passes(each, static_cast<Filter>(request.PresentFilter)); });
  PresentsAcceptableResponse response;
  // Rounded up, after filtering: 65 presents make (65 + 29) / 30 = 3 pages. Page 3 shows the
  // indices 60 to 64, which are box[4] down to box[0].
  response.Payload.MaxPage = (box.size() + pageSize - 1) / pageSize;
  // Pages count from 1. A 0 is read as 1, else the unsigned subtraction would wrap.
  const std::size_t first = (std::max<std::uint64_t>(request.Page, 1) - 1) * pageSize;
  // The newest come first.
  for (std::size_t i = first; i < std::min(first + pageSize, box.size()); ++i) {
    const StoredPresent& each = box[box.size() - 1 - i];
    response.Payload.Presents.push_back({each.Id, each.Type, each.ThingId, each.ReasonType, each.ReasonId, each.Amount, each.ExpiredAt});
  }
  return response;
}
const Answers<PresentsAcceptableRequest> acceptable(&Acceptable);

PresentsAcceptResponse Accept(Call& call, const PresentsAcceptRequest& request) {
  std::vector<StoredPresent> box = OpenBox(call);
  PresentsAcceptResponse response;
  std::erase_if(box, [&](const StoredPresent& each) {
    const bool isAsked = std::find(request.PresentIds.begin(), request.PresentIds.end(), each.Id) != request.PresentIds.end();
    // What Pay cannot give stays in the box and is not counted.
    if (!isAsked || !Pay(call, {each.Type, each.ThingId, each.Amount})) return false;
    ++response.Payload.AcceptedCount;
    return true;
  });
  call.Save(box);
  call.Change<UserParam>([&](UserParam& params) { params.PresentCount = static_cast<std::uint16_t>(box.size()); });
  return response;
}
const Answers<PresentsAcceptRequest> accept(&Accept);

}  // namespace
}  // namespace Radez::QV::Server
