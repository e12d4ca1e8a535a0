// The new player has heroes 1 to 4 (saber, mage, gunner, warrior) and the plain weapons 1 to 9, numbered like their jobs.
#include "protocol/api/Parties.h"

#include "protocol/tables/Town.h"
#include "server/parties/Parties.h"
#include "server/player/Heroes.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

using PartiesTest = ServerWithContentTest;

TEST_F(PartiesTest, OnlyAPartyThatCouldFightIsKept) {
  // They become heroes 5 and 6; the second is a mage like hero 2.
  server->AsPlayer(std::stoull(account), [](Call& call) {
    AddHero(call, 110);
    AddHero(call, 140);
  });
  const Engine::Bytes before = Engine::PackRows(Records<UserPartyHero>());
  // A request names the party, the heroes, their weapons and their second pieces, with 0 for an
  // empty place. Heroes 2 and 6 could both use weapon 2, but not at once. A weapon can't lie at an
  // empty place, the first place must be filled, and weapon 1 is no second piece.
  const std::pair<PartiesUpdateRequest, std::string> cases[] = {
      {{9, {1}, {0}, {0}}, "NotOwned"},
      {{2, {77}, {0}, {0}}, "NotOwned"},
      {{2, {1}, {77}, {0}}, "NotOwned"},
      {{2, {}, {}, {}}, "BadCall"},
      {{2, {1, 2}, {0}, {0, 0}}, "BadCall"},
      {{2, {1, 2, 3, 4, 5}, {0, 0, 0, 0, 0}, {0, 0, 0, 0, 0}}, "BadCall"},
      {{2, {1, 1}, {0, 0}, {0, 0}}, "BadCall"},
      {{2, {2, 6}, {2, 2}, {0, 0}}, "BadCall"},
      {{2, {1, 0}, {0, 2}, {0, 0}}, "BadCall"},
      {{2, {0, 1}, {0, 0}, {0, 0}}, "NoLeader"},
      {{2, {1}, {2}, {0}}, "WrongEquip"},
      {{2, {1}, {0}, {1}}, "WrongEquip"},
      {{2, {5, 6, 1, 3}, {0, 0, 0, 0}, {0, 0, 0, 0}}, "CostOver"},
  };
  for (const auto& [request, refusal] : cases) EXPECT_EQ(Refusal(Send(request)), refusal) << Engine::FormEncode(WriteForm(request));
  EXPECT_EQ(Engine::PackRows(Records<UserPartyHero>()), before);
  EXPECT_EQ(Refusal(Send(PartiesRenameRequest{2, "<b>"})), "Name");
  EXPECT_EQ(Refusal(Send(PartiesRenameRequest{9, "Ninth"})), "NotOwned");

  // Hero 4 leads with weapon 5. The two zeros at the end make no members, so two rows remain.
  EXPECT_EQ(Refusal(Send(PartiesUpdateRequest{2, {4, 1, 0, 0}, {5, 0, 0, 0}, {0, 0, 0, 0}})), "");
  server->AsPlayer(std::stoull(account), [](Call& call) {
    const std::vector<UserPartyHero> members = MembersOf(call, 2);
    // A failed ASSERT leaves just this function, which keeps the accesses below from reading past
    // the end.
    ASSERT_EQ(members.size(), 2u);
    EXPECT_EQ(members[0].UserHeroId, 4u);
    const std::vector<UserPartyHeroEquip> carried = call.Load<UserPartyHeroEquip>();
    EXPECT_EQ(FindRow(carried, &UserPartyHeroEquip::UserPartyHeroId, members[0].Id)->UserEquipId, 5u);
    // A member without a weapon has no row at all, rather than one with the number 0.
    EXPECT_EQ(FindRow(carried, &UserPartyHeroEquip::UserPartyHeroId, members[1].Id), nullptr);
    EXPECT_EQ(MembersOf(call, 1).size(), 4u);
    const std::vector<StoredMission> missions = call.Load<StoredMission>();
    EXPECT_EQ(FindRow(missions, &StoredMission::MissionId, 4)->Amount, 1u) << "Form a party";
  });
}

// Milia stays beside Aurel, who is a mage too.
TEST_F(PartiesTest, TheHeroOfTheFirstDrawTakesNobodysWeapon) {
  server->AsPlayer(std::stoull(account), [](Call& call) {
    AddHero(call, 140);
    LetNewestFight(call);
    std::vector<std::uint64_t> weapons;
    for (const UserPartyHero& member : MembersOf(call, 1))
      for (const UserPartyHeroEquip& piece : call.Load<UserPartyHeroEquip>())
        if (piece.UserPartyHeroId == member.Id) weapons.push_back(piece.UserEquipId);
    // The newcomer, hero 5, stands last in the party. Weapon 2 would suit her but is with hero 2,
    // so only three weapons are carried.
    EXPECT_EQ(MembersOf(call, 1).back().UserHeroId, 5u);
    EXPECT_EQ(weapons, (std::vector<std::uint64_t>{1, 2, 3}));
  });
}

// On an older server, Aurel took Milia's staff.
TEST_F(PartiesTest, APartyWithOnePieceTwiceIsPutRightAtTheNextLogin) {
  server->AsPlayer(std::stoull(account), [](Call& call) {
    AddHero(call, 140);
    LetNewestFight(call);
    std::vector<UserPartyHeroEquip> carried = call.Load<UserPartyHeroEquip>();
    // Member 4 now carries piece 2, which member 2 of the same party has already.
    carried.push_back({NextId(carried), 4, 2, 201, NumberOf(EquipPositionType::Weapon)});
    call.Save(carried);
  });
  Send(UsersLoginRequest());
  std::vector<std::pair<std::uint64_t, std::uint64_t>> carried;
  for (const UserPartyHeroEquip& piece : Records<UserPartyHeroEquip>()) carried.emplace_back(piece.UserPartyHeroId, piece.UserEquipId);
  // The pairs are member and piece. Member 4 loses the staff and member 2 keeps it. Piece 1 stays
  // with members 1 and 5 to 8, as a piece may serve in several parties but only once in each.
  EXPECT_EQ(carried, (std::vector<std::pair<std::uint64_t, std::uint64_t>>{{1, 1}, {2, 2}, {3, 3}, {5, 1}, {6, 1}, {7, 1}, {8, 1}}));
}

}  // namespace
}  // namespace Radez::QV::Server
