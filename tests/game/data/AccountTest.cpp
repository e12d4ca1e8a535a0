/*
 * Checks what the game works out from the player's own tables: login and tutorial, stamina,
 * currencies, item stacks, the size of the bag and the tips. A test gives rows to the tables and
 * then asks the static models, which look at the rows of that moment; giving a table again
 * replaces its rows. The stamina manager differs, as it holds its values until it is refreshed or
 * told to calculate. The clock, the player prefs and the keychain are reached through static calls
 * and are not members of the fixture.
 */
#include <gmock/gmock.h>

#include "engine/data/WallClock.h"
#include "engine/device/App.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/account/Items.h"
#include "game/data/account/StaminaManager.h"
#include "game/data/account/Tips.h"
#include "game/data/account/UserItems.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/quests/Quests.h"
#include "game/data/quests/UserQuests.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/events/App.h"
#include "game/foundation/time/Times.h"
#include "game/net/Keychain.h"
#include "protocol/Ciphers.h"
#include "protocol/api/Account.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Models {
namespace {

using namespace std::chrono_literals;
using Engine::DateTime;
using Engine::WallClock;
using testing::ElementsAre;
using testing::IsEmpty;

class AccountTest : public testing::Test {
protected:
  GameTables tables;
};

TEST_F(AccountTest, TheTutorialIsOverWhenItsQuestsAreCleared) {
  EXPECT_FALSE(Users::IsLogin());
  EXPECT_FALSE(Users::IsTutorialCompleted());
  // No quest rows are there yet, so there is no tutorial quest left to clear and the tutorial
  // counts as over.
  tables.Give<Protocol::User>({{.Rank = 1, .AccountId = 42}});
  EXPECT_TRUE(Users::IsLogin());
  EXPECT_TRUE(Users::IsTutorialCompleted());

  tables.Give<Protocol::Quest>({{.Id = 110110501}, {.Id = 7}});
  // Between the calls only the status of quest 110110501 changes, so it alone decides. Quest 99
  // has no row in the quest table and must not hold back the result.
  const auto withStatus = [this](UserQuests::Status status) {
    // One quest is no tutorial, and one is unknown.
    tables.Give<Protocol::UserQuest>(
        {{.QuestId = 7, .Status = 2}, {.QuestId = 99, .Status = 1}, {.QuestId = 110110501, .Status = static_cast<std::uint8_t>(status)}});
    return Users::IsTutorialCompleted();
  };
  EXPECT_FALSE(withStatus(UserQuests::Status::Opened));
  EXPECT_TRUE(withStatus(UserQuests::Status::Cleared));
  EXPECT_TRUE(withStatus(UserQuests::Status::Completed));
}

TEST_F(AccountTest, ClearingThePlayersTablesTellsWhoShowsThem) {
  std::string heard;
  const auto listen = [&]<class Event>(std::type_identity<Event>, std::string_view name) {
    // The name is captured by value because the handler runs after this lambda has returned; its
    // characters are literals and outlive both.
    Postman::GlobalBroker().Receive<Event>().Subscribe([&heard, name](const Event&) { heard.append(name) += ' '; });
  };
  listen(std::type_identity<Events::UserWalletsReloaded>(), "wallets");
  listen(std::type_identity<Events::UserProfilesReloaded>(), "profile");
  listen(std::type_identity<Events::UserParamsReloaded>(), "params");
  listen(std::type_identity<Events::UserJewelsReloaded>(), "jewels");
  listen(std::type_identity<Events::UsersReloaded>(), "user");
  Reloader::ReloadAll();
  // The order is that of the reloader and not of the subscriptions above, which begin with the
  // wallets. Reloading "upa" alone then adds the params and nothing else.
  EXPECT_EQ(heard, "user jewels params profile wallets ");
  Reloader::Reload("upa");
  EXPECT_EQ(heard, "user jewels params profile wallets params ");
}

TEST_F(AccountTest, AnotherAccountTakesTheDeviceOver) {
  const auto response = [] {
    Protocol::UsersCreateResponse response;
    response.Payload.Key = Protocol::PackUserKey(Engine::RandomBytes(Protocol::SecureSessionPad::Size));
    return response;
  };
  tables.Give<Protocol::User>({{.AccountId = 42}});
  Users::Create(response());
  const auto key = [] { return Security::Keychain::Of(Protocol::KeyOwner::Player).GetKeyByEpoch(1); };
  const auto first = key();
  Serialization::PlayerPrefsSerializer::SetInt("Option.Sound.BGM", 3);

  tables.Give<Protocol::User>({{.AccountId = 43}});
  // The new key takes the place of the old under the same epoch 1, and options and table versions
  // go, but the row of account 43, given just before, has to survive.
  Users::Transfer(response());
  EXPECT_NE(key(), first);
  EXPECT_FALSE(Serialization::PlayerPrefsSerializer::HasKey("Option.Sound.BGM"));
  EXPECT_FALSE(SyncableVersions::User().Get("u")) << "the server sends everything again";
  EXPECT_EQ(Users::My()->AccountId, 43u);
}

TEST_F(AccountTest, LocalDataIsFetchedAgainOrGoneForGood) {
  tables.Give<Protocol::User>({{.AccountId = 42}});
  // Drops the stored versions while the rows in memory stay, so the player is still logged in.
  // Truncate below takes the rows as well.
  Users::ClearLocalCacheFiles();
  EXPECT_FALSE(Serialization::PlayerPrefsSerializer::HasKey("Syncable.UserVersions"));
  EXPECT_EQ(SyncableVersions::User().ToString(), "");
  EXPECT_TRUE(Users::IsLogin());
  Users::Truncate();
  EXPECT_FALSE(Users::IsLogin());
}

class StaminaTest : public AccountTest {
protected:
  StaminaTest() {
    // Berlin leaves winter time at 01:00 UTC, ten minutes after the start. Elapsed time taken from
    // the local clock would then be an hour too long, which is twelve points at one every 300
    // seconds.
    WallClock::SetForTests(start, "Europe/Berlin");
    tables.Give<Protocol::User>({{.Rank = 5}});
    // Rank 5 has two rows, and the maximum of 100 in the tests shows that the first one counts,
    // not the 2 behind it nor the row of rank 4.
    tables.Give<Protocol::RankParam>({{.Rank = 4, .MaxStamina = 1}, {.Rank = 5, .MaxStamina = 100}, {.Rank = 5, .MaxStamina = 2}});
  }
  void Refresh(std::uint16_t points) {
    tables.Give<Protocol::UserParam>({{.Stamina = points, .StaminaRecoveredAt = start}});
    manager.Refresh();
  }
  // "points/seconds to the next", with a "!" when it is full.
  std::string Shown() const {
    return Engine::Format("{0}/{1}{2}", manager.NowStamina().Value(), manager.RestTimePerStamina().Value(),
                          manager.IsMax().Value() ? "!" : "");
  }
  // Some minutes before the clocks are put forward by an hour.
  const DateTime start = DateTime::Of(2024, 3, 31, 0, 50, 0, Engine::ClockKind::Universal);
  Stamina::StaminaManager& manager = Stamina::StaminaManager::Instance();
};

TEST_F(StaminaTest, RisesByAPointEveryFiveMinutes) {
  EXPECT_EQ(Shown(), "0/0");
  Refresh(90);
  EXPECT_EQ(Shown(), "90/0");
  // Moving the clock does not change the shown values by itself; Calculate has to follow.
  const auto after = [this](Engine::Seconds time) {
    WallClock::Advance(time);
    manager.Calculate();
    return Shown();
  };
  EXPECT_EQ(after(1s), "90/299");
  // Exactly 300 seconds have passed: the point is there and the rest shows 0, not 300.
  EXPECT_EQ(after(299s), "91/0");
  EXPECT_EQ(after(1s), "91/299");
  // Now 2999 seconds have passed, nine whole steps of 300 and 299 seconds more, hence 99 points
  // with one second to go.
  EXPECT_EQ(after(2698s), "99/1");
  EXPECT_EQ(after(1s), "100/0!");
  EXPECT_EQ(after(5000s), "100/0!");
}

TEST_F(StaminaTest, KeepsWhatIsAboveTheMaximumAndNeverFallsBelowNothing) {
  Refresh(120);
  EXPECT_EQ(Shown(), "120/0!");
  EXPECT_EQ(UserParams::My()->StaminaRecoveryCompletedAt(), DateTime());
  Refresh(90);
  // Puts the server's time a day before the recovery time. That is 288 steps backwards, and 90
  // less 288 would be below zero, so the result is held at 0.
  TimeManagements::Times::SetServerUnixTime(start.ToUnixSeconds() - 86400);
  manager.Calculate();
  EXPECT_EQ(Shown(), "0/0");
}

TEST_F(StaminaTest, FollowsThePlayersReturnAndKeepsItsValuesWhenRowsAreMissing) {
  // The manager does not follow the table at once, nor the pause, but the return from it. With 110
  // above the maximum of 100, the recovery time left unset plays no part.
  tables.Give<Protocol::UserParam>({{.Stamina = 110}});
  Engine::App::SetPaused(true);
  EXPECT_EQ(manager.NowStamina().Value(), 0);
  Engine::App::SetPaused(false);
  EXPECT_EQ(manager.NowStamina().Value(), 110);
  tables.Give<Protocol::RankParam>({});
  // Without a row for the rank there is no maximum to reckon with, so the 110 stays instead of
  // becoming 50.
  Refresh(50);
  EXPECT_EQ(manager.NowStamina().Value(), 110);
  EXPECT_NO_THROW(manager.OpenStaminaRecoveryItemPopup()) << "also where no popup can open";
}

TEST_F(AccountTest, CurrenciesAreCountedByTheirKinds) {
  const auto jewels = [] { return std::vector{UserJewels::TotalJewels(), UserJewels::FreeJewels(), UserJewels::CompensationJewels()}; };
  using Counts = std::vector<std::uint32_t>;
  // Without rows and without the key Tutorial.GachaToken the total is 250; as soon as the key
  // exists it is 0.
  EXPECT_EQ(jewels(), (Counts{250, 0, 0}));
  Serialization::PlayerPrefsSerializer::SetString("Tutorial.GachaToken", "");
  EXPECT_EQ(jewels(), (Counts{0, 0, 0}));
  Serialization::PlayerPrefsSerializer::DeleteKey("Tutorial.GachaToken");
  tables.Give<Protocol::UserJewel>({{.JewelType = 2, .Amount = 500}});
  EXPECT_EQ(jewels(), (Counts{0, 0, 0}));
  // The total adds all three rows, 10 + 5 + 20. The free jewels are 20, the amount of one row of
  // type 1 and not the sum of 30, and type 3 gives the compensation.
  tables.Give<Protocol::UserJewel>({{.JewelType = 1, .Amount = 10}, {.JewelType = 3, .Amount = 5}, {.JewelType = 1, .Amount = 20}});
  EXPECT_EQ(jewels(), (Counts{35, 20, 5}));

  EXPECT_EQ(UserWallets::GoldCount(), 0u);
  EXPECT_EQ(UserWallets::FrindPointCount(), 0u);
  tables.Give<Protocol::UserWallet>({{.WalletType = 2, .Amount = 7}, {.WalletType = 1, .Amount = 100}, {.WalletType = 1, .Amount = 5}});
  // Gold is type 1 and its first row counts: 100, not 105. Having exactly the price is no
  // shortage, one less is.
  EXPECT_FALSE(UserWallets::IsGoldShortage(100));
  EXPECT_TRUE(UserWallets::IsGoldShortage(101));
  EXPECT_EQ(UserWallets::All()[0]->Name(), "Words/Mana");
  EXPECT_EQ(UserWallets::WalletName(0) + UserWallets::WalletName(5), "");
}

TEST_F(AccountTest, StacksAreListedByWhatTheirItemsAreFor) {
  tables.Give<Protocol::Item>({{.Id = 1, .ItemType = 1}, {.Id = 2, .ItemType = 4}, {.Id = 7, .ItemType = 7}, {.Id = 8, .ItemType = 8}});
  tables.Give<Protocol::UserItem>({{.Id = 1, .ItemId = 8},
                                   {.Id = 2, .ItemId = 7},
                                   {.Id = 3, .ItemId = 2},
                                   {.Id = 4, .ItemId = 1},
                                   {.Id = 5, .ItemId = 99},
                                   {.Id = 6, .ItemId = 2}});
  // Hero 5 needs items 2 and 8, so stacks 3, 6 and 1 fit, listed in the order of the stacks. The
  // row of hero 6 must not bring in stack 4, which holds item 1.
  tables.Give<Protocol::HeroAwakeningItem>({{.HeroId = 5, .ItemId = 2}, {.HeroId = 5, .ItemId = 8}, {.HeroId = 6, .ItemId = 1}});
  EXPECT_THAT(Ids(UserItems::CommonItems()), ElementsAre(2, 4));
  EXPECT_THAT(Ids(UserItems::MaterialItems()), ElementsAre(3, 6));
  EXPECT_THAT(Ids(UserItems::HeroEvolveItems()), IsEmpty());
  Hero hero;
  hero.Id = 5;
  EXPECT_THAT(Ids(UserItems::HeroAwakenItems(hero)), ElementsAre(1, 3, 6));
}

TEST_F(AccountTest, TheBagGrowsStepByStep) {
  tables.Give<Protocol::Inventory>({{.Id = 2, .Amount = 120}, {.Id = 1, .Amount = 100}});
  tables.Give<Protocol::UserParam>({{.InventoryId = 1}});
  EXPECT_EQ(UserParams::My()->NextInventory()->Amount, 120);
  tables.Give<Protocol::UserParam>({{.InventoryId = 2}});
  EXPECT_FALSE(UserParams::My()->NextInventory());
}

TEST_F(AccountTest, TipsSuitTheirPlaceAndTheirTime) {
  WallClock::SetForTests(DateTime::Of(2024, 5, 1, 12));
  const DateTime now = TimeManagements::Times::UtcNow();
  const auto tip = [](std::uint16_t id, Tips::Category category, DateTime from = {}, DateTime to = {}) {
    return Protocol::Tip{.Id = id, .Category = static_cast<std::uint8_t>(category), .StartedAt = from, .EndedAt = to};
  };
  using enum Tips::Category;
  // Asked for Quest, tip 1 has the wrong place, tip 2 begins in a second and tip 3 ended a second
  // ago. Tip 4 has begun and has no end, and tip 5 suits every place.
  tables.Give<Protocol::Tip>(
      {tip(1, Home), tip(2, Quest, now + 1s), tip(3, Quest, now - 9s, now - 1s), tip(4, Quest, now - 1s), tip(5, Every)});
  std::set<int> seen;
  // The choice is random, so it is drawn often enough that both tips are all but certain to turn
  // up.
  for (int i = 0; i < 100; ++i) seen.insert(Tips::GetRandomTip(Quest)->Id);
  EXPECT_EQ(seen, (std::set{4, 5}));
  EXPECT_EQ(Tips::GetRandomTip(Every)->Id, 5);
  tables.Give<Protocol::Tip>({tip(1, Home)});
  EXPECT_FALSE(Tips::GetRandomTip(Quest));
}

}  // namespace
}  // namespace Radez::QV::Models
