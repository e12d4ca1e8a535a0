/*
 * Checks how requests are written as form fields and how answers are packed, sealed and read
 * again. Sent turns a request into one line with its verb, key owner, path and fields, and reads
 * the form back on the way, so each row of the table tests both directions. The other tests cover
 * forms that must be refused, sealed parts of an answer and optional parts that are absent.
 */
#include "protocol/api/Endpoint.h"

#include <gtest/gtest.h>

#include "protocol/api/Account.h"
#include "protocol/api/Coop.h"
#include "protocol/api/Equips.h"
#include "protocol/api/Friends.h"
#include "protocol/api/Gachas.h"
#include "protocol/api/Missions.h"
#include "protocol/api/Parties.h"
#include "protocol/api/Presents.h"
#include "protocol/api/Quests.h"
#include "protocol/api/Shops.h"
#include "protocol/api/Syncs.h"
#include "protocol/api/Town.h"
#include "tests/support/FixedKeys.h"

namespace Radez::QV::Protocol {
namespace {

// Keeps the order of the fields and escapes nothing, so the name "a=b, c" appears as it is.
std::string Text(const FormFields& form) {
  std::string text;
  for (const auto& [name, value] : form) text += name + "=" + value + ";";
  return text;
}

// "POST /path form", and what the server reads of it is what was sent.
template <class Request>
std::string Sent(const Request& request) {
  // Compares the forms and not the requests, so a request type needs no comparison of its own.
  const FormFields form = WriteForm(request);
  EXPECT_EQ(WriteForm(ReadForm<Request>(form)), form);
  return std::string(Request::Method == Verb::Get ? "GET " : "POST ") + (Request::Key == KeyOwner::Player ? "player " : "app ") +
         std::string(Request::Path) + " " + Text(form);
}

TEST(Endpoints, AreAskedForWithAllTheirFieldsInOrder) {
  // Fields that were not set are sent too, as 0, False or an empty text. 1 << 63 checks that
  // account numbers are written as unsigned, and two zero bytes become AAA= in Base64.
  const std::pair<std::string, const char*> cases[] = {
      {Sent(SyncsMasterRequest()), "GET app /syncs/master "},
      {Sent(UsersCreateRequest{.Name = "a=b, c", .GachaToken = ""}), "POST app /users/create name=a=b, c;gacha_token=;"},
      {Sent(TransfersUpdateRequest{.AccountId = 1ull << 63, .Code = "x"}),
       "POST app /transfers/update account_id=9223372036854775808;code=x;"},
      {Sent(ProfilesTwitterRequest{.UserId = -5}), "POST player /profiles/twitter user_id=-5;screen_name=;"},
      {Sent(MissionsAcceptRewardsRequest{{5, 17, 102}}), "POST player /missions/accept_rewards user_mission_ids=5,17,102;"},
      {Sent(QuestsStartRequest{.QuestId = 5, .UserPartyId = 9, .Helper = Engine::Bytes(2), .Token = "t"}),
       "POST player /quests/start quest_id=5;user_party_id=9;helper=AAA=;token=t;"},
      // What ends a story quest.
      {Sent(QuestsCompleteRequest()),
       "POST player /quests/complete clear_time=0;mana=0;gold=0;max_damage=0;max_blast_damage=0;max_smash_damage=0;"
       "max_received_damage=0;received_damage_count=0;knockout_enemy_count=0;treasure_source_ids=;account_id=0;knockout_hero_count=0;"
       "continue_count=0;active_skill_count=0;member_change_count=0;smash_knockout_count=0;get_all_treasures=False;party_max_hps=;"
       "party_current_hps=;helper_max_hp=0;helper_current_hp=0;helper_left_time=0;"},
      {Sent(PresentsAcceptableRequest{.Page = 1, .PresentFilter = 255}), "GET player /presents/acceptable page=1;present_filter=255;"},
      {Sent(PartiesUpdateRequest{1, {7, 0}, {8, 0}, {0, 0}}),
       "POST player /parties/update user_party_id=1;user_hero_ids=7,0;user_weapon_ids=8,0;user_accessory_ids=0,0;"},
  };
  for (const auto& [sent, expected] : cases) EXPECT_EQ(sent, expected);
}

TEST(Endpoints, FormsThatDoNotFitAreRefused) {
  // Unknown fields are passed over and a missing one keeps its default of 0, whereas a field that
  // is present must be readable.
  EXPECT_EQ(ReadForm<ShopsInitRequest>({{"other", "x"}}).ShopId, 0u);
  // 4294967296 is 2 to the power of 32, one more than the field can hold. Spaces, signs and lists
  // are refused as well.
  for (const char* text : {"", "x", "-1", "4294967296", "1,2", " 1"})
    EXPECT_THROW(ReadForm<ShopsInitRequest>({{"shop_id", text}}), Engine::FormatError) << text;
  // An empty text is an empty list, as the round trips above show, but an empty entry beside a
  // comma is an error.
  for (const char* text : {",", "1,", "1,x"})
    EXPECT_THROW(ReadForm<EquipsSellRequest>({{"user_equip_ids", text}}), Engine::FormatError) << text;
  EXPECT_THROW(ReadForm<QuestsStartRequest>({{"helper", "*"}}), Engine::FormatError);
}

TEST(Endpoints, SecretPartsOfAnAnswerAreReadableWithTheRightKeyOnly) {
  const FixedKeys keys;
  QuestsTutorialResponse response;
  // The time must be set before sealing, because the sealed part can only be opened with the same
  // time.
  response.Meta.emplace().Now = 1'700'000'000;
  response.Payload.Quest = Engine::Pack(Battle::Quest{.QuestId = 5, .Users = {Battle::User{.Name = "me"}}});
  Seal(response, ApplicationPad());

  const auto arrived = Engine::Unpack<QuestsTutorialResponse>(Engine::Pack(response));
  // Unsealing changes the answer in place, so it works on a copy and arrived stays sealed for the
  // second attempt.
  auto opened = arrived;
  Unseal(opened, ApplicationPad());
  EXPECT_EQ(Engine::Unpack<Battle::Quest>(opened.Payload.Quest).Users.at(0).Name, "me");

  auto late = arrived;
  // One second more in the answer's own time is enough to make the opening fail, though the pad is
  // the same.
  ++late.Meta->Now;
  EXPECT_THROW(Unseal(late, ApplicationPad()), Engine::DataError);
}

TEST(Endpoints, AnswersMayLackWhatIsOptional) {
  GachasLotResponse response;
  response.Payload.GachaRewards.emplace_back().RewardId = 3;
  // Packed and read once, so the checks below show that absent parts stay absent and do not turn
  // into empty values.
  const auto read = Engine::Unpack<GachasLotResponse>(Engine::Pack(response));
  EXPECT_EQ(read.Payload.GachaRewards.at(0).RewardId, 3u);
  EXPECT_FALSE(read.Payload.GachaRewards[0].HeroAutoAwake);
  EXPECT_FALSE(read.Payload.ExtraTutorial);
  EXPECT_FALSE(read.Error);

  // Goes through all 256 values of the byte. The counter is an int because a byte would wrap round
  // to 0 and never reach the end.
  for (int type = 0; type < 256; ++type)
    EXPECT_EQ(QuestsCompleteResponse::IsDefaultOpenReward(static_cast<std::uint8_t>(type)), type == 101 || type == 102 || type == 103);
}

}  // namespace
}  // namespace Radez::QV::Protocol
