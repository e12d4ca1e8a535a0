// How the sensible player makes his party stronger: whom he takes, what he arms them with, and how they and their weapons grow.
#include "driver/Road.h"
#include "driver/player/Bearings.h"
#include "game/data/account/Currencies.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/screens/growth/models/EvolveModel.h"
#include "game/screens/growth/models/GrowupModels.h"
#include "game/screens/heroes/lists/EquipGrid.h"
#include "game/screens/heroes/lists/HeroGrid.h"
#include "game/screens/party/model/PartyEditModel.h"

namespace Radez::QV::Roads {
namespace {

using Models::UserEquip;
using Models::UserHero;
using UI::Grower;
using UI::UserEquipPtr;
using UI::UserHeroPtr;

// --- The lists of heroes and equipment ---

std::uint64_t IdOf(const UI::HeroGridColumn& column) { return column->UserHero->Id; }
// With one overload for each kind of column, FindInList needs a single body for heroes and
// equipment.
std::uint64_t IdOf(const UI::EquipGridColumn& column) { return column->UserEquip->Id; }

// Where a finger gets at it. He turns the pages to the last, and then back.
template <class Page>
vec2 FindInList(Driver& driver, std::uint64_t id) {
  // Stays empty when the entry is there but cannot be touched, so the search goes on. Data and
  // views of a page are matched by their place.
  std::optional<vec2> point;
  const auto isInSight = [&] {
    for (const Ref<Page>& page : Engine::FindObjects<Page>())
      for (std::size_t place = 0; place < page->CellData().Columns.size(); ++place)
        if (!point && IdOf(page->CellData().Columns[place]) == id) point = Sight::TouchOn(*page->ColumnViews()[place]->Host()).Point;
    return point.has_value();
  };
  // Once the right button fails he only turns left, starting in that same move. If the list opens
  // on the second of three pages, he sees 2, 3, 2, 1. Without this memory he would go to and fro
  // between the last two pages.
  bool turnsBack = false;
  Muddle(driver, "an entry of the list", isInSight, [&] {
    turnsBack = turnsBack || !TapAny(driver, {"rightButton"});
    return !turnsBack || TapAny(driver, {"leftButton"});
  });
  return *point;
}

// --- Forming the party ---

// He judges by what can come of it in its present stage.
std::uint64_t WorthOf(const UserHero& hero) { return std::uint64_t{hero.HeroEvolution()->MaxAttack} * hero.HeroEvolution()->MaxHp; }
// Eight points of health weigh as much as one of attack: 100 attack and 80 health make 110.
double WorthOf(const UserEquip& equip) { return equip.EquipEvolution()->MaxAttack + equip.EquipEvolution()->MaxHp / 8.0; }

using Member = UI::HeroEquipSubmissionBunlde;

// Keeps the order of the party, because places in this list later name the slots on the screen. An
// empty slot becomes a null piece.
std::vector<Member> PresentParty() {
  std::vector<Member> party;
  const auto carried = [](const auto& slot) { return slot ? slot->UserEquip() : nullptr; };
  for (const auto member : Models::UserParties::GetDefaultParty()->UserPartyHeroes())
    party.push_back({member->UserHero(), carried(member->Weapon()), carried(member->Accesssory())});
  return party;
}

// Behind the leader, the weakest makes way for a better hero, as long as the party can afford him.
void TakeBetterHeroes(std::vector<Member>& party) {
  const auto costOf = [](const Member& member) { return member.UserHero->Hero()->Cost; };
  // The complement turns the order of unsigned numbers round, so that a worth of 9 is sorted
  // before a worth of 5 and the best heroes are tried first.
  for (const auto hero : Models::UserHeroes::All().OrderBy([](const UserHero& each) { return ~WorthOf(each); })) {
    if (std::ranges::any_of(party, [&](const Member& member) { return member.UserHero->Id == hero->Id; })) continue;
    // The search starts behind place 0, which keeps the leader out of it; the party must therefore
    // have at least two members. It is repeated for each hero, as the weakest changes with every
    // exchange.
    Member& weakest =
        *std::ranges::min_element(party.begin() + 1, party.end(), {}, [](const Member& each) { return WorthOf(*each.UserHero); });
    // Becomes the cost of the party after the exchange. With costs 10, 8 and 6, and a hero of 9 in
    // place of the 6, it starts at 3 and ends at 27.
    int cost = hero->Hero()->Cost - costOf(weakest);
    for (const Member& member : party) cost += costOf(member);
    // Without a limit the cost is compared with itself and passes. The newcomer is put in with
    // empty slots, so his pieces are chosen afresh.
    if (WorthOf(*hero) > WorthOf(*weakest.UserHero) && cost <= UI::PartyEditModel::CostLimitOfTown().value_or(cost)) weakest = {hero};
  }
}

// Nobody takes from another.
void TakeBetterPiece(std::vector<Member>& party, Member& member, UserEquipPtr Member::*slot, const Models::RowList<UserEquip>& suitable) {
  for (const auto piece : suitable) {
    // Asks the party as it is wanted by now, so a piece that an earlier member has given up is
    // free for those after him. The member's own piece counts as carried too, which does no more
    // than skip it.
    const bool isCarried = std::ranges::any_of(party, [&](const Member& each) { return each.*slot && (each.*slot)->Id == piece->Id; });
    const bool isPlain = piece->Rarity() < 3;  // he has that anyway
    if (!isCarried && !isPlain && (!(member.*slot) || WorthOf(*piece) > WorthOf(*(member.*slot)))) member.*slot = piece;
  }
}

void FormParty(Driver& driver) {
  // The whole party is planned from the records first, and then only the places that differ are
  // touched. Heroes are settled before pieces, since the suitable weapons depend on who carries
  // them.
  const std::vector<Member> present = PresentParty();
  std::vector<Member> wanted = present;
  TakeBetterHeroes(wanted);
  for (Member& member : wanted) {
    TakeBetterPiece(wanted, member, &Member::UserEquipWeapon, member.UserHero->EquippableWeapons());
    TakeBetterPiece(wanted, member, &Member::UserEquipAccessory, Models::UserEquips::UserAccessorys());
  }

  bool isEditing = false;
  // The slot is auto because the pointers to a hero and to a piece have different types.
  const auto fill = [&](auto slot, std::string_view tabButton, vec2 (*find)(Driver&, std::uint64_t)) {
    for (std::size_t place = 0; place < wanted.size(); ++place) {
      const auto &now = present[place].*slot, &then = wanted[place].*slot;
      // An empty wish leaves the slot as it is. The same piece is still dragged again when the
      // hero at that place has changed, because it has to go to the new one.
      if (!then || (now && now->Id == then->Id && present[place].UserHero == wanted[place].UserHero)) continue;
      // The exchange gives the old value, so the screen is opened before the first drag only, and
      // not at all if nothing differs.
      if (!std::exchange(isEditing, true)) {
        Visit(driver, Room::Heroes);
        driver.Tap("partyButton");
        ReturnTo(driver, "PartyEditScreen");
      }
      TapAny(driver, {tabButton});
      const vec2 from = find(driver, then->Id);
      driver.Drag(from, driver.Reach(Engine::Format("view{0}/button", place)), 1s, 0.2s);
    }
  };
  // Heroes go in first, for each piece was chosen for the hero who is to stand at that place.
  fill(&Member::UserHero, "heroesButton", FindInList<UI::HeroGridCellView>);
  fill(&Member::UserEquipWeapon, "weaponsButton", FindInList<UI::EquipGridCellView>);
  fill(&Member::UserEquipAccessory, "accessoriesButton", FindInList<UI::EquipGridCellView>);
  if (!isEditing) return;
  driver.Tap("decideButton");
  driver.WaitFor("HeroTopScreen");
}

// --- Growing; heroes and weapons do it alike ---

std::int64_t ExpUpTo(const Grower& grower, int level) {
  const Protocol::LevelCurve curve = grower.Curve();
  // From the stacked experience of the goal go that of the present level and what is gained within
  // it. With 100 stacked at level 2 and 300 at level 3, one at level 2 with 50 more needs 150. The
  // goal is capped at the highest level of the curve, and one already past it needs 0.
  return std::max(curve.StackExpOnLevel(std::min<int>(level, curve.MaxLevel)) - curve.StackExpOnLevel(grower.Level()) - grower.Exp(), 0);
}

std::int64_t ValueOf(const UI::GrowupModel& materials) {
  std::int64_t value = 0;
  // What they give if all are used: three worth 100 and two worth 50 make 400.
  for (const UI::GrowupItem& item : materials.GrowupItems()) value += item.Value * item.MaxAmout();
  return value;
}

// The level to which his materials bring all of them.
int CommonLevel(std::span<const Grower> growers) {
  constexpr int highest = 100;
  const auto isReached = [&](int level) {
    // The growers draw on the same materials, so each need is taken as a part of what there is and
    // the parts are added. Needs of 300 and 600 out of 1000 make 0.9, which is enough for both.
    // Counting at least 1 as value avoids a division by zero where there are no materials.
    double share = 0;
    for (const Grower& each : growers)
      share += static_cast<double>(ExpUpTo(each, level)) / static_cast<double>(std::max<std::int64_t>(ValueOf(UI::EnhanceModel(each)), 1));
    return share <= 1;
  };
  // Levels that all have already cost nothing, so the count may start at 1. It ends at the first
  // level that is out of reach, as the needs do not fall with higher levels.
  int level = 1;
  while (level < highest && isReached(level + 1)) ++level;
  return level;
}

bool WantsLevels(const Grower& grower, int level) {
  constexpr std::uint32_t purse = 1000;  // pays for any one material
  return !grower.IsMaxLevel() && grower.Level() < level && ValueOf(UI::EnhanceModel(grower)) > 0 &&
         Models::UserWallets::GoldCount() >= purse;
}
bool CanEvolve(const Grower& grower) { return UI::EvolveModel(grower).CanEvolve(); }
bool CanAwaken(const Grower& grower) {
  return grower.AwakeningLevel() < grower.MaxAwakeningLevel() && ValueOf(UI::AwakenModel(grower)) > 0;
}

// From the top of the list, which has the most suitable.
void ChooseMaterials(Driver& driver, const std::function<bool()>& isEnough) {
  driver.Reach("addButton");
  // Asked before each tap, so nothing is added once it is enough. It also ends when the button
  // takes no more touches.
  while (!isEnough() && TapAny(driver, {"addButton"})) {
    driver.Pass(0.2s);
    // The material just added is more than his gold pays for, so it is taken off again and the
    // choice ends with those before it.
    if (Sight::Shows("noGoldHelpBoxText")) return driver.Tap("removeButton");
  }
}

void Confirm(Driver& driver, const std::string& tab, std::string_view screen) {
  driver.Tap(tab + "/button");
  driver.Tap("decideButton");
  driver.WaitFor("GrowupAnimationScreen");
  // Taps through the animation until the screen stands again; the next kind of growth starts from
  // there.
  TapOnTo(driver, screen);
}

// On its growth screen.
void Grow(Driver& driver, const Grower& grower, int level, std::string_view screen) {
  if (WantsLevels(grower, level)) {
    TapAny(driver, {"enhancement"});
    ChooseMaterials(driver, [level] {
      // While the text is not there, no level is promised and it is not yet enough.
      const auto promised = Sight::Find("nextLevelText");
      return !promised.empty() && Engine::Parse<int>(promised.front()->GetComponent<Engine::Label>()->Text()) >= level;
    });
    Confirm(driver, "enhanceTab", screen);
  }
  // The grower was read before the levels were added, so it is read anew: the new level may be
  // what the evolution was waiting for. The same holds for the awakening below.
  if (CanEvolve(grower.Refreshed())) {
    TapAny(driver, {"evolution"});
    Confirm(driver, "evolveTab", screen);
  }
  if (CanAwaken(grower.Refreshed())) {
    TapAny(driver, {"awakening"});
    // Never enough, so he adds materials until no more can be added or the gold runs short.
    ChooseMaterials(driver, [] { return false; });
    Confirm(driver, "awakenTab", screen);
  }
}

void GrowAll(Driver& driver, const std::vector<Grower>& growers, std::string_view screen, const std::function<void(std::size_t)>& open) {
  for (std::size_t place = 0; place < growers.size(); ++place) {
    const Grower& grower = growers[place];
    // Reckoned anew for this one and those after it, since those before have had their share of
    // the materials.
    const int level = CommonLevel(std::span(growers).subspan(place));
    // Asked before the way is gone, so a grower with nothing to gain opens no screen.
    if (!WantsLevels(grower, level) && !CanEvolve(grower) && !CanAwaken(grower)) continue;
    open(place);
    driver.WaitFor(screen);
    ReturnTo(driver, screen);
    Grow(driver, grower, level, screen);
  }
}

const Step formParty("form-party", [](Driver& driver, const Words&) { FormParty(driver); });

const Step train("train", [](Driver& driver, const Words&) {
  std::vector<Grower> heroes;
  for (const Member& member : PresentParty()) heroes.emplace_back(member.UserHero);
  GrowAll(driver, heroes, "HeroGrowupScreen", [&driver](std::size_t place) {
    Visit(driver, Room::Heroes);
    driver.Tap(Engine::Format("slot{0}", place));
    driver.Tap("growupButton");
  });
});

const Step forge("forge", [](Driver& driver, const Words&) {
  // Weapons below rarity 3 are kept aside and grow only if the party carries no better one. Places
  // given to the function below count in the list that is chosen here, and not in the party.
  std::vector<Grower> weapons, plain;
  for (const Member& member : PresentParty())
    if (member.UserEquipWeapon) (member.UserEquipWeapon->Rarity() >= 3 ? weapons : plain).emplace_back(member.UserEquipWeapon);
  if (weapons.empty()) weapons = std::move(plain);  // the draws have brought nothing for his heroes
  GrowAll(driver, weapons, "EquipGrowupScreen", [&](std::size_t place) {
    // After the first weapon its growth screen is still open, and one step back leads to the
    // selection. Otherwise he goes the whole way from the heroes' room.
    if (!Sight::Shows("EquipGrowupScreen")) {
      Visit(driver, Room::Heroes);
      driver.Tap("equipButton");
      driver.WaitFor("EquipTopScreen");
      ReturnTo(driver, "EquipTopScreen");
      driver.Tap("weaponGrowupButton");
    } else {
      driver.PressBack();
    }
    driver.WaitFor("EquipSelectScreen");
    driver.Tap(FindInList<UI::EquipGridCellView>(driver, weapons[place].Equip()->Id));
    driver.Tap("decideButton");
  });
});

}  // namespace
}  // namespace Radez::QV::Roads
