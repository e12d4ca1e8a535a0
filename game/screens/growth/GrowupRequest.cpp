/*
 * Builds the requests for enhancing, awakening and evolving, for heroes and equipment alike. Each
 * starts a GrowupArgument with the base and the materials spent, and AskToGrow completes it from
 * the answer, so the show has both what was given and what came of it. Enhancement and awakening
 * share SpendChosen, as both spend chosen amounts of items; evolution takes its fixed needs from
 * its own model.
 */
#include "game/screens/growth/GrowupRequest.h"

#include "game/data/account/Items.h"
#include "game/data/account/UserItems.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/net/ApiRequest.h"
#include "game/screens/growth/models/EvolveModel.h"
#include "game/screens/growth/models/GrowupModels.h"
#include "protocol/api/Equips.h"

namespace Radez::QV::UI {

using Screens::GrowupArgument;

namespace {

// Adds to the argument whatever the answer tells.
template <class Request>
GrowupRequest::Result AskToGrow(const Request& request, std::shared_ptr<GrowupArgument> grown) {
  // The handler shares ownership of the argument, which therefore lives until the answer comes. A
  // request subscribed twice fills the same object twice.
  return Networking::Ask(request).Select([grown]([[maybe_unused]] const typename Request::Response& answer) {
    const auto number = [](std::uint32_t value) { return static_cast<std::int32_t>(value); };
    // Each requires test is settled at compile time for the answer type, so one template serves
    // all the requests. Fields that an answer lacks keep the argument's defaults, such as false or
    // 0.
    if constexpr (requires { answer.Payload.ScenarioOpened; }) grown->ScenarioOpened = answer.Payload.ScenarioOpened;
    if constexpr (requires { answer.Payload.LotResult; }) {
      // Whatever doesn't match Normal counts as lucky.
      grown->IsLucky = !Models::IsMember(answer.Payload.LotResult, Protocol::LotResultType::Normal);
      grown->Before = {number(answer.Payload.BeforeLevel), number(answer.Payload.BeforeExp)};
      grown->After = {number(answer.Payload.AfterLevel), number(answer.Payload.AfterExp)};
    }
    if constexpr (requires { answer.Payload.AfterAwakeningLevel; }) {
      grown->BeforeAwakeningLevel = number(answer.Payload.BeforeAwakeningLevel);
      grown->AfterAwakeningLevel = number(answer.Payload.AfterAwakeningLevel);
    }
    return grown;
  });
}

template <class ForHero, class ForEquip>
GrowupRequest::Result SpendChosen(Screens::GrowupType type, const GrowupModel& model) {
  const Grower& base = model.Base();
  const auto grown = std::make_shared<GrowupArgument>(type, base);
  // Two parallel lists: the amount at an index belongs to the id at the same index. Three of item
  // 17 and one of item 20 become {17, 20} and {3, 1}, so both must grow together.
  std::vector<std::uint64_t> userItemIds, amounts;
  for (const GrowupItem& item : model.ChosenItems()) {
    userItemIds.push_back(item.UserItem->Id);
    amounts.push_back(static_cast<std::uint64_t>(item.Amount.Value()));
    grown->Materials.push_back({item.Item->IconAssetBundleName(), item.Amount.Value()});
  }
  // A base that is no hero is taken for equipment and dereferenced without a test, so it must hold
  // one of the two.
  return base.Hero() ? AskToGrow(ForHero{base.Hero()->Id, userItemIds, amounts}, grown)
                     : AskToGrow(ForEquip{base.Equip()->Id, userItemIds, amounts}, grown);
}

}  // namespace

GrowupRequest::Result GrowupRequest::ExecuteEnhanceRequest(const EnhanceModel& model) {
  return SpendChosen<Protocol::HeroesEnhanceRequest, Protocol::EquipsEnhanceRequest>(Screens::GrowupType::Enhancement, model);
}

GrowupRequest::Result GrowupRequest::ExecuteAwakeRequest(const AwakenModel& model) {
  return SpendChosen<Protocol::HeroesAwakeRequest, Protocol::EquipsAwakeRequest>(Screens::GrowupType::Awakening, model);
}

GrowupRequest::Result GrowupRequest::ExecuteEvolveRequest(const EvolveModel& model) {
  const Grower& base = model.BaseData;
  const auto grown = std::make_shared<GrowupArgument>(Screens::GrowupType::Evolution, base);
  std::vector<std::uint64_t> givenUp;
  for (const EvolveItem& item : model.EvolveItems) {
    // The equipment of all the needs goes into one flat list: needs holding 2 and 1 pieces give
    // three ids.
    givenUp.insert(givenUp.end(), item.UserEquips.begin(), item.UserEquips.end());
    grown->Materials.push_back({item.IconInfo.AssetBundleName, item.NeedAmount});
  }
  // A hero's request carries only his id. The ids in givenUp are sent for equipment alone, while
  // Materials is filled for both.
  return base.Hero() ? AskToGrow(Protocol::HeroesEvolveRequest{base.Hero()->Id}, grown)
                     : AskToGrow(Protocol::EquipsEvolveRequest{base.Equip()->Id, givenUp}, grown);
}

}  // namespace Radez::QV::UI
