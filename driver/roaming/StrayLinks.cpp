/*
 * Makes up deep links at random, spoils them when asked, and hands them to the game's link
 * handling. A caller gets a link from MakeUp, may pass it through Damage, and gives the result to
 * Deliver. Whichever way is picked, the link stays plain text until Deliver. Each step draws from
 * the caller's dice, so the order of calls is part of what a seed reproduces.
 */
#include "driver/roaming/StrayLinks.h"

#include "engine/core/ErrorHook.h"
#include "game/app/links/SchemaController.h"
#include "game/app/links/ShareUri.h"
#include "game/data/account/Users.h"
#include "game/data/quests/Quests.h"
#include "game/data/shops/Gachas.h"

namespace Radez::QV::Roads::StrayLinks {
namespace {

// {0} is a quest, {1} a draw, {2} an account.
constexpr const char* forms[] = {
    "scene?name=HomeScene&type=Top",
    "scene?name=HeroScene&type=HeroTop",
    "scene?name=HeroScene&type=EquipTop",
    "scene?name=HeroScene&type=WeaponGrowup",
    "scene?name=HeroScene&type=AccessoryGrowup",
    "scene?name=HeroScene&type=EquipSell",
    "scene?name=QuestScene&type=Area&id={0}",
    "scene?name=QuestScene&type=QuestSelect&id={0}",
    "scene?name=QuestScene&type=EventTop&tab=Event",
    "scene?name=QuestScene&type=EventTop&tab=DayOfWeek",
    "scene?name=GachaScene&type=GachaTop&id={1}",
    "scene?name=GachaScene&type=GachaTop&tab=Equip",
    "scene?name=ArenaScene&type=PvETop",
    "scene?name=ArenaScene&type=PvEPartySelect&room_id=123456&quest_id={0}",
    "scene?name=ArenaScene&type=PvEPartySelect&room_id=123456&quest_id=501001",
    "popup?category=Menu&label=PresentBox",
    "popup?category=Mission&label=GeneralMission",
    "popup?category=Shop&label=Trade",
    "popup?category=Option&label=BatchDownload",
    "popup?category=Friend&label=IDSearch&account_id={2}",
    "youtube?name=lantern-dance",
    "https://www.qv.example/news?page=1",
};

// Picks from the ids of a table as it stands at this moment. An empty table gives 0, and the dice
// are then not touched.
template <class Row>
std::uint64_t AnyId(const Models::RowList<Row>& rows, Dice& dice) {
  std::vector<std::uint64_t> ids;
  for (const auto row : rows) ids.push_back(row->Id);
  return ids.empty() ? 0 : dice.OneOf(ids);  // a new device has no tables yet
}

}  // namespace

std::string MakeUp(Dice& dice) {
  constexpr std::uint64_t aResident = 900'000'003;
  const std::uint64_t quest = AnyId(Models::Quests::All(), dice), draw = AnyId(Models::Gachas::All(), dice);
  // Login is asked first, so My() is reached only with a user present, and the dice are thrown
  // only then.
  const std::uint64_t account = Models::Users::IsLogin() && dice.OneIn(2) ? Models::Users::My()->AccountId : aResident;
  return Engine::Format(dice.OneOf(forms), quest, draw, account);
}

// The link needs at least one '?' or '&', since a parameter is drawn from those found; every form
// above has a '?'.
std::string Damage(const std::string& link, Dice& dice) {
  static const std::string nonsense[] = {
      "",    "0",    "-1",       "4294967295",          "4294967296", "1e9", "BattleScene", "../..", "<b>{0}%s'\"\\",
      "%00", "あ😀", "\xE3\x81", std::string(2000, '7')};
  std::vector<std::size_t> starts;
  // Each entry is the position just after a separator. "popup?category=Menu&label=PresentBox"
  // gives 6 and 20.
  for (std::size_t at = 0; (at = link.find_first_of("?&", at)) != std::string::npos;) starts.push_back(++at);
  // With start 6 the end is 19, so the parts are "popup?", "category=Menu" and
  // "&label=PresentBox". The last parameter has no '&' behind it and ends with the link.
  const std::size_t start = dice.OneOf(starts), end = std::min(link.find('&', start), link.size());
  const std::string before = link.substr(0, start), parameter = link.substr(start, end - start), after = link.substr(end);
  if (dice.OneIn(8)) return before + after;
  if (dice.OneIn(8)) return link + '&' + parameter;
  // The key and its '=' stay and only the value changes, as in
  // "popup?category=-1&label=PresentBox". Without an '=' the find gives npos, which wraps to 0
  // when one is added, so the whole parameter is replaced.
  return before + parameter.substr(0, parameter.find('=') + 1) + dice.OneOf(nonsense) + after;
}

void Deliver(const std::string& link, Dice& dice) {
  UriSchema::SchemaController& controller = UriSchema::SchemaController::Instance();
  // The second and third ways take the sealed form, the first the plain link.
  const std::string sealed = Social::ShareUri::EncryptDeepLink(link);
  Engine::Guarded([&] {
    switch (dice.Between(1, 3)) {
      case 1: controller.Execute(link); break;
      case 2: controller.Forward(sealed); break;
      default: UriSchema::FollowSharedLink(UriSchema::UriSchema::ApplicationSchema() + "://link?deep_link_id=" + sealed);
    }
  });
}

}  // namespace Radez::QV::Roads::StrayLinks
