#include "engine/data/Localization.h"
#include "engine/data/content/Content.h"
#include "protocol/api/Gachas.h"
#include "protocol/api/Quests.h"
#include "protocol/api/Shops.h"
#include "protocol/api/Syncs.h"
#include "protocol/records/Items.h"
#include "protocol/records/Shops.h"
#include "protocol/tables/Gachas.h"
#include "protocol/tables/Quests.h"
#include "protocol/tables/Shops.h"
#include "server/player/Rewards.h"
#include "server/quests/Progress.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

using Engine::ClockKind;
using Engine::DateTime;
using Engine::WallClock;

// Players in other zones than their server, which stands in Tokyo.
class DaysTest : public ServerWithContentTest {
protected:
  static constexpr int NewYork = -5, Berlin = 1, BerlinInSummer = 2, Tokyo = 9;

  // By the player's own clock.
  void BeAt(int year, int month, int day, int hour, int zone, int minute = 0) {
    hoursAhead = zone;
    WallClock::SetForTests(DateTime::Of(year, month, day, hour, minute, 0, ClockKind::Universal) - std::chrono::hours(zone), "Asia/Tokyo");
  }
  void TravelTo(int zone) { hoursAhead = zone; }

  template <class Request>
  typename Request::Response Ask(const Request& request, std::string_view language = "en") {
    return Send(request, [&](Engine::HttpRequest& call) {
      call.Headers.emplace_back("UtcOffset", std::to_string(hoursAhead * 3600));
      call.Headers.emplace_back("Accept-Language", std::string(language));
    });
  }
  std::size_t Gifts() { return Ask(UsersDawnRequest{}).Payload.LoginBonusSheets.size(); }
  std::string DrawOfTheDay() {
    constexpr std::uint32_t dailyHero = 23;
    server->AsPlayer(std::stoull(account), [](Call& call) { Pay(call, Reward::Jewels(10)); });
    return Refusal(Ask(GachasLotRequest{dailyHero, 1}));
  }

private:
  int hoursAhead = 0;
};

TEST_F(DaysTest, BeginAtFourWhereThePlayerIs) {
  BeAt(2027, 3, 3, 3, NewYork);
  Gifts();
  EXPECT_EQ(DrawOfTheDay(), "");
  BeAt(2027, 3, 3, 3, NewYork, 59);
  EXPECT_EQ(Gifts(), 0u);
  EXPECT_EQ(DrawOfTheDay(), "GachaLimit");
  BeAt(2027, 3, 3, 4, NewYork);
  EXPECT_EQ(Gifts(), 1u);
  EXPECT_EQ(DrawOfTheDay(), "");

  // Sunday evening in New York, Monday in Tokyo.
  const auto granaryIsOpen = [this] {
    const auto banners = Ask(QuestsInitRequest{}).Payload.MiniBanners;
    return std::ranges::count_if(banners, [](const auto& each) { return each.DestinationUrl.ends_with("tab=DayOfWeek"); });
  };
  BeAt(2027, 3, 7, 20, NewYork);
  EXPECT_EQ(granaryIsOpen(), 2) << "on Sundays both are open";
  for (const auto& banner : Ask(QuestsInitRequest{}).Payload.MiniBanners)
    if (banner.DestinationUrl.ends_with("tab=DayOfWeek")) {
      EXPECT_EQ(banner.EndedAt.ToUnixSeconds() - WallClock::Now().ToUnixSeconds(), 4 * 3600) << "a banner ends with its day";
    }
  TravelTo(Tokyo);
  EXPECT_EQ(granaryIsOpen(), 1);
}

TEST_F(DaysTest, LastTwentyHoursAtLeastWhereverHeTravels) {
  BeAt(2027, 3, 3, 4, NewYork);
  EXPECT_EQ(Gifts(), 1u);
  EXPECT_EQ(DrawOfTheDay(), "");
  TravelTo(Tokyo);  // where it is evening
  WallClock::Advance(std::chrono::hours(11));
  EXPECT_EQ(Gifts(), 0u);
  EXPECT_EQ(DrawOfTheDay(), "GachaLimit");
  TravelTo(NewYork);
  EXPECT_EQ(Gifts(), 0u);
  TravelTo(Tokyo);
  WallClock::Advance(std::chrono::hours(9));
  EXPECT_EQ(Gifts(), 1u);
  EXPECT_EQ(DrawOfTheDay(), "");
  TravelTo(NewYork);  // where the same day begins once more
  WallClock::Advance(std::chrono::hours(5));
  EXPECT_EQ(Gifts(), 0u);
  EXPECT_EQ(DrawOfTheDay(), "GachaLimit");
}

TEST_F(DaysTest, WeeksAndMonthsOutlastTheChangeToSummerTime) {
  constexpr std::uint32_t threeAWeek = 303;
  server->AsPlayer(std::stoull(account), [](Call& call) { Pay(call, Reward::Item(701, 100)); });
  const auto buy = [&] { return Refusal(Ask(ShopsBuyRequest{threeAWeek})); };
  const auto refill = [&] {
    for (const UserShopProduct& trade : Records<UserShopProduct>())
      if (trade.ShopProductId == threeAWeek) return trade.ResetAt.ToUnixSeconds();
    return 0.0;
  };
  // The last Sunday of March, and that of October: Monday's four o'clock comes an hour earlier, or later.
  for (const auto& [month, day, before, after] : {std::tuple(3, 28, Berlin, BerlinInSummer), std::tuple(10, 31, BerlinInSummer, Berlin)}) {
    BeAt(2027, month, day, 1, before);
    Ask(UsersLoginRequest{});
    for (int trade = 0; trade < 3; ++trade) EXPECT_EQ(buy(), "");
    BeAt(2027, month, day, 12, after);
    EXPECT_EQ(buy(), "SoldOut");
    Ask(ShopsInitRequest{.ShopId = 3});
    EXPECT_EQ(refill() - WallClock::Now().ToUnixSeconds(), 16 * 3600);
    WallClock::Advance(std::chrono::hours(16) - std::chrono::seconds(1));
    EXPECT_EQ(buy(), "SoldOut");
    WallClock::Advance(std::chrono::seconds(1));
    EXPECT_EQ(buy(), "");
  }
}

// Whatever can be visited on a day of the first year can be visited on that day of any other.
TEST_F(DaysTest, ComeBackEachYearWithAllThatTheyHad) {
  const auto open = [this](int year, int month) {
    BeAt(year, month, 15, 12, Berlin);
    EXPECT_EQ(Refusal(Ask(UsersLoginRequest{})), "") << year;
    std::set<std::string> names;
    server->AsPlayer(std::stoull(account), [&](Call& call) {
      for (const Shop& each : call.Masters.Rows<Shop>())
        if (call.IsWithin(each.PublishedAt, each.ExpiredAt)) names.insert(each.Name);
      for (const Gacha& each : call.Masters.Rows<Gacha>())
        if (call.IsWithin(each.PublishedAt, each.ExpiredAt)) names.insert(each.Name);
      for (const EventQuest& each : call.Masters.Rows<EventQuest>())
        if (call.IsWithin(each.StartedAt, each.EndedAt)) names.insert(each.Name);
    });
    return names;
  };
  for (const int month : {1, 6, 10, 11, 12}) {
    const std::set<std::string> first = open(month < 11 ? 2027 : 2026, month);
    EXPECT_TRUE(first.contains("The Festival Stall") && first.contains("Golden Night Festival") && first.contains("The Lantern Works"));
    EXPECT_EQ(first.contains("The Traders' Fair"), month == 1 || month == 12);
    for (const int year : {2027, 2028, 2030, 2038, 2040}) EXPECT_EQ(open(year, month), first) << year << "-" << month;
  }
  // Nobody counts the days of what is always open, or is shut out of it in the last night of October.
  BeAt(2040, 10, 31, 12, Berlin);
  Ask(UsersLoginRequest{});
  server->AsPlayer(std::stoull(account), [](Call& call) {
    for (const Gacha& festival : call.Masters.Rows<Gacha>())
      if (festival.Name == "Golden Night Festival") EXPECT_EQ(festival.ExpiredAt.Ticks, 0);
  });
  // January's gifts are a sheet of their own, each year anew.
  for (const int year : {2028, 2029, 2040}) {
    BeAt(year, 1, 20, 12, Berlin);
    const auto sheets = Ask(UsersDawnRequest{}).Payload.LoginBonusSheets;
    ASSERT_EQ(sheets.size(), 2u) << year;
    EXPECT_EQ(sheets[1].Day, 1);
    EXPECT_EQ(sheets[1].EndedOn.ToUniversal().Day(), 31) << "the last day is one";
  }
  // It begins on New Year's morning, wherever that is.
  BeAt(2041, 1, 1, 5, Tokyo);
  const auto sheets = Ask(UsersDawnRequest{}).Payload.LoginBonusSheets;
  ASSERT_EQ(sheets.size(), 2u);
  EXPECT_EQ((sheets[1].StartedOn.ToUniversal() + std::chrono::hours(Tokyo)).Day(), 1);
  // And it lasts until January's last day is over, at four in the morning, wherever that is.
  for (const auto& [year, zone] : {std::pair(2042, NewYork), std::pair(2043, Tokyo)})
    for (const auto& [month, day, hour, sheetsOfTheDay] : {std::tuple(1, 30, 22, 2u), std::tuple(2, 1, 3, 2u), std::tuple(2, 1, 5, 1u)}) {
      BeAt(year, month, day, hour, zone);
      EXPECT_EQ(Gifts(), sheetsOfTheDay) << month << "-" << day << ", " << hour << " o'clock, " << zone;
    }
}

TEST_F(DaysTest, SpeakTheLanguageOfEachRequest) {
  Engine::Content::Open({Engine::Path(HOUSE_ROOT) / "content"});
  Engine::Localization::Use("en");
  const auto refusal = [this](std::string_view language) { return Ask(ShopsBuyRequest{999}, language).Error.value().Message; };
  EXPECT_NE(refusal("ja"), refusal("en"));
  EXPECT_EQ(refusal("fr"), refusal("en"));
  const auto nameOfAShop = [this](std::string_view language) {
    for (const SyncableData& table : Ask(SyncsMasterRequest{}, language).Masters)
      if (table.Name == Shop::ShortName) return UnpackTable<Shop>(table.Body).at(0).Name;
    return std::string();
  };
  EXPECT_EQ(nameOfAShop("en"), "The Jewel Counter");
  EXPECT_EQ(nameOfAShop("ja"), "ジュエルの店");
}

}  // namespace
}  // namespace Radez::QV::Server
