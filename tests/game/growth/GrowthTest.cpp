// Growing off the usual way. With the game's own tables: hero 1 is red and rarity 3, and 6000 experience lead him to level 20.
#include "driver/Fighter.h"
#include "driver/Road.h"
#include "engine/net/Http.h"
#include "game/battle/actors/HitMessages.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserItems.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/screens/equipment/SlotExpansionPopup.h"
#include "game/screens/growth/GrowupArgument.h"
#include "game/screens/growth/models/EvolveModel.h"
#include "game/screens/growth/models/GrowupModels.h"
#include "game/screens/growth/tabs/AccelerateButton.h"
#include "game/ui/TabGroup.h"
#include "server/player/Heroes.h"
#include "tests/support/GameStage.h"

namespace Radez::QV::UI {
namespace {

namespace Sight = Roads::Sight;

// Goes through growth in the running game with a driver and its local server. Some tests tap
// through the screens, others build the models directly on the same player data.
class Growing : public testing::Test {
protected:
  Growing() { Go("follow common/home"); }
  void Go(const std::string& steps) { Roads::Go(driver, steps); }
  void EnterHeroGrowth() { Go("tap heroIcon\ntap slot0\ntap growupButton\nwait HeroGrowupScreen"); }

  // About four taps a second.
  void TapThroughTheShow() {
    // The show has to be seen first: before it opens its screen cannot be found either, and the
    // wait for its end would be over at once.
    driver.WaitUntil(
        "the show", [] { return !Sight::Find("GrowupAnimationScreen/screenUIRoot").empty(); }, 0.3s);
    driver.WaitUntil(
        "its end",
        [&] {
          // The tap is part of the condition, so it is repeated until the screen is gone or three
          // seconds are over.
          driver.Tap(vec2(360, 900));
          driver.Frames(4);
          return Sight::Find("GrowupAnimationScreen/screenUIRoot").empty();
        },
        3s);
  }
  // Expects the materials to be chosen already, and returns when the show is gone.
  void Confirm(const std::string& tab) {
    Go("tap " + tab + "/button\ntap decideButton");
    TapThroughTheShow();
  }

  static Grower Hero() { return Models::UserHeroes::All().First(); }
  static Grower Equip(std::uint64_t id) { return Models::UserEquips::First<&Models::UserEquip::Id>(id); }
  // Changes one unit at a time, as a tap does, so units past a limit are refused one by one; a
  // negative number takes units back.
  static void Choose(GrowupModel& model, std::uint32_t itemId, int units) {
    const auto stack = Models::UserItems::First<&Models::UserItem::ItemId>(itemId);
    for (int unit = 0; unit < std::abs(units); ++unit) model.ChangeAmount(*stack, units > 0 ? 1 : -1);
  }
  static std::string TextOf(std::string_view name) { return Sight::Find(name).at(0)->GetComponent<Engine::Label>()->Text(); }

  Roads::Driver driver{HOUSE_ROOT};
};

TEST_F(Growing, TheChoiceOfMaterialsPromisesLevelAndCost) {
  // Item 203 is given and then set to 0, so its row exists but has nothing in it.
  Go("give item 201 25\ngive item 202 9\ngive item 203 1\nset UserItems[ItemId=203].Amount 0\nset UserWallets[WalletType=1].Amount 200");
  EnhanceModel model(Hero());
  std::vector<std::pair<std::uint32_t, std::int64_t>> listed;
  for (const GrowupItem& item : model.GrowupItems()) listed.emplace_back(item.Item->Id, item.Value);
  EXPECT_EQ(listed, (decltype(listed){{206, 2250}, {201, 300}, {202, 200}})) << "those with a bonus first, and none that is used up";

  // Keeps only the last change, so after several units the flags are those of the final one.
  EnhanceModel::RefreshExpParameter told{};
  model.OnChangeExpAsObservable().Subscribe([&told](const auto& change) { told = change; });
  // One after the other. A unit costs 20 gold, and there are 60 on top.
  const struct {
    std::uint32_t item;
    int units;
    std::int32_t exp, level;
    std::int64_t gold;
    bool canPay, canAdd, isLevelChange, isIncrease;
  } steps[] = {
      {202, 1, 200, 2, 80, true, true, true, true},         {206, 2, 2450, 11, 100, true, true, false, false},  // he has only one
      {201, 5, 3950, 15, 200, true, true, true, true},      {201, 1, 4250, 16, 220, false, true, true, true},
      {201, 20, 6000, 20, 340, false, false, false, false},  // the sixth of them is the last to be taken
      {206, -1, 3800, 15, 320, false, true, true, false},
  };
  for (const auto& step : steps) {
    SCOPED_TRACE(step.exp);
    Choose(model, step.item, step.units);
    EXPECT_EQ(std::tuple(told.StackExp, model.NextLevel().Value(), model.TotalGoldCost().Value()),
              std::tuple(step.exp, step.level, step.gold));
    EXPECT_EQ(std::tuple(model.CanPayGold().Value(), model.CanAddItem().Value(), told.IsLevelChange, told.IsIncrease),
              std::tuple(step.canPay, step.canAdd, step.isLevelChange, step.isIncrease));
  }
  model.ResetItems();
  // The 60 gold on top are due only when something is chosen, so an empty choice costs 0.
  EXPECT_EQ(std::tuple(model.NextLevel().Value(), model.TotalGoldCost().Value(), model.IsSelectAnyItem().Value()), std::tuple(1, 0, false));

  Go("give item 503 1\ngive item 504 1");
  listed.clear();
  const EnhanceModel sword(Equip(1));
  for (const GrowupItem& item : sword.GrowupItems()) listed.emplace_back(item.Item->Id, item.Value);
  // The bonus counts before the value: 501 with 225 stands ahead of 504 with 400.
  EXPECT_EQ(listed, (decltype(listed){{503, 600}, {501, 225}, {504, 400}}));

  // Unlike materials for enhancing, the one for awakening is listed even when there is none of it.
  EXPECT_EQ(AwakenModel(Hero()).GrowupItems().at(0).MaxAmout(), 0) << "listed, although he has never had it";
  Go("give item 401 5\nset UserHeroes[Id=1].AwakeningLevel 8");
  AwakenModel awakening(Hero());
  Choose(awakening, 401, 5);
  // Five are chosen from level 8, but the level stops at 10.
  EXPECT_EQ(std::tuple(awakening.AwakenLevel().Value(), awakening.TotalGoldCost().Value()), std::tuple(10, 0));
}

// Number 11 is worn and 12 is the one to evolve, so 10 and 13 are the first two left. Amount is 3,
// more than the two that are taken. Four of item 602 are not enough, and with the fifth it can
// evolve.
TEST_F(Growing, AnAccessoryTakesTheFirstOthersThatNobodyWears) {
  Go("give equip 990010 5\ngive item 602 4\nset UserWallets[WalletType=1].Amount 6000\nset UserPartyHeroEquips[Id=1].UserEquipId 11");
  const EvolveModel model(Equip(12));
  ASSERT_EQ(model.EvolveItems.size(), 2u);
  EXPECT_EQ(model.EvolveItems[0].UserEquips, (std::vector<std::uint64_t>{10, 13}));
  EXPECT_EQ(model.EvolveItems[0].Amount, 3);
  EXPECT_EQ(std::tuple(model.IsNonItem, model.IsNonLevel, model.CanPayGold), std::tuple(true, false, true));
  Go("give item 602 1");
  // The model is built anew, because the item arrived after the first one had been made.
  EXPECT_TRUE(EvolveModel(Equip(12)).CanEvolve());
}

TEST_F(Growing, AfterARefusalTheButtonWorksAgain) {
  EnterHeroGrowth();
  // The gold goes after the choice is made, so the screen still lets the tap through and the
  // refusal comes later.
  Go("tap addButton#1\ntap enhanceTab/button\nwait Growup/Enhance\nset UserWallets[WalletType=1].Amount 0\ntap decideButton");
  // The refusal must not use up the material. The 80 gold are exactly the price of one unit, 60 +
  // 20.
  Go("tap @Words/Stop\nwait Growup/Enhance\nexpect UserItems[ItemId=206].Amount == 1\ngive wallet 1 80");

  const vec2 decide = driver.Reach("decideButton");
  // Two taps in a row on a place looked up beforehand. Together they may send one request: with
  // the refused one that makes 2, and the gold ends at 0.
  driver.Tap(decide);
  driver.Tap(decide);
  TapThroughTheShow();
  Go("wait HeroGrowupScreen\nexpect /heroes/enhance == 2\nexpect UserWallets[WalletType=1].Amount == 0\nexpect UserHeroes[Id=1].Level >= "
     "10");
}

// Goes through enhancing, evolving and awakening of a hero and a weapon, and the evolving of an
// accessory, each with its own show. Confirm() fails if one of them is not gone in time.
TEST_F(Growing, EveryShowIsSoonTappedThrough) {
  Go("give item 206 9\ngive item 301 17\ngive item 306 1\ngive item 401 1\ngive wallet 1 90000");
  EnterHeroGrowth();
  Go("hold addButton#1 1");
  Confirm("enhanceTab");
  Go("tap evolution");
  Confirm("evolveTab");
  Go("tap awakening\ntap addButton");
  Confirm("awakenTab");
  // The level is set directly, which spares a second enhancing. Going back and in again makes the
  // screen read it.
  Go("set UserHeroes[Id=1].Level 30\nback\ntap growupButton");
  Confirm("evolveTab");
  Go("expect UserHeroes[Id=1].HeroEvolutionId == 12\nback\nwait HeroDetailScreen\nback");

  // The same for equipment, with copies and items given beforehand so that no step lacks material.
  Go("give equip 10020\ngive equip 990010 3\ngive item 502 4\ngive item 601 1\ngive item 602 10");
  Go("tap equipButton\ntap weaponGrowupButton\ntap equip#1\ntap decideButton\nhold addButton#1 1");
  Confirm("enhanceTab");
  Go("tap evolution");
  Confirm("evolveTab");
  Go("tap awakening\ntap addButton");
  Confirm("awakenTab");
  Go("back\nwait EquipSelectScreen\nback\ntap accessoryGrowupButton\ntap equip#1\ntap decideButton");
  Confirm("evolveTab");
}

TEST_F(Growing, AnEnhancedHeroHitsHarder) {
  // Plays the quest until the first hit that is not critical and returns its damage, then leaves
  // for the home scene so that it can be called again.
  const auto firstBlow = [this] {
    Go("quest 110110101\nwait Playing");
    std::int32_t damage = 0;
    Subscriptions watching;
    Postman::SceneBroker()
        .Receive<Events::Battle::EnemyDamaged>()
        .First([](const auto& blow) { return !blow.HitResult().Hit.IsCriticalHit; })
        .Subscribe([&damage](const auto& blow) { damage = blow.HitResult().Damage; })
        .AddTo(watching);
    Roads::Fighter(driver).Play(30s, [&damage] { return damage > 0; });
    Go("fight\nscene HomeScene");
    return damage;
  };
  const std::int32_t before = firstBlow();
  // With a damage of 0 the comparison at the end would say nothing.
  ASSERT_GT(before, 0);
  Go("give item 206 3");
  EnterHeroGrowth();
  Go("hold addButton#1 1");
  Confirm("enhanceTab");
  // More than a quarter is asked for: a first blow of 100 needs at least 126.
  EXPECT_GT(firstBlow(), before * 5 / 4);
}

TEST_F(Growing, TheScreenComesOnceItsPicturesCanBeHad) {
  Go("give item 301 5\ngive wallet 1 5000\nset UserHeroes[Id=1].Level 20\ntap heroIcon\ntap slot0\nwait HeroDetailScreen");
  // Shared between the test and the transport, which looks at it anew for each request; so the
  // network can come back without a new transport.
  const auto isDown = std::make_shared<bool>(true);
  Engine::Http::SetTransport([this, isDown](const Engine::HttpRequest& request) {
    return Engine::Return(*isDown ? Engine::HttpResponse{.Status = 503} : driver.LocalServer().Answer(request));
  });
  // The first retry still meets the dead network, so the message has to come a second time.
  Go("tap growupButton\ntap @Words/Retry\nseconds 1\nwait @Messages/LoadingError_Message");
  *isDown = false;
  Go("tap @Words/Retry\nwait HeroGrowupScreen");
  // The screen must not only open but work: the evolution goes through afterwards.
  Confirm("evolveTab");
  Go("expect UserHeroes[Id=1].HeroEvolutionId == 11");
}

// The finger goes down and is not lifted again in this test, so what ends the hold is the change
// of tab alone.
TEST_F(Growing, AHoldEndsWithItsTab) {
  Go("give item 202 90");
  EnterHeroGrowth();
  driver.Press(driver.Reach("addButton#2"));
  driver.Pass(0.6s);
  EXPECT_EQ(TextOf("selectedAmount#2"), "2");
  const auto list = Sight::Find("enhanceTab/scroller").at(0)->GetComponent<Engine::ListView>();
  // While the button is held the list must not scroll away under the finger.
  EXPECT_FALSE(list->Scroll()->Enabled());

  const auto tabs = Sight::Find("HeroGrowupScreen/tabGroup").at(0)->GetComponent<TabGroup>();
  tabs->ChangeTab(1);
  tabs->ChangeTab(0);
  driver.Pass(1s);
  // Coming back starts from an empty choice, and a second later it is still 0, though the finger
  // is down.
  EXPECT_EQ(TextOf("selectedAmount#2"), "0");
  EXPECT_TRUE(list->Scroll()->Enabled());
}

TEST_F(Growing, WhatIsGoneOrUnknownLeadsBackAScreen) {
  Go("give equip 10020\ntap heroIcon\ntap equipButton\ntap weaponGrowupButton\ntap equip#1");
  // Takes the last piece away on the server only, so the game still shows it and learns of the
  // loss when it asks.
  driver.ChangePlayer([](Server::Call& call) {
    std::vector<Protocol::UserEquip> equips = call.Load<Protocol::UserEquip>();
    equips.pop_back();
    Server::KeepEquips(call, equips);
  });
  // Of ten pieces nine are left, which shows that the list was read again.
  Go("tap decideButton\nseconds 2\nwait EquipSelectScreen\nwait nowPossessionNum/\"9\"");

  // Opened without anything having been grown, the show has nothing to display and must lead back
  // as well.
  SceneManagements::SceneRootManager::Instance().NowSceneRoot()->ScreenChanger().ChangeScreen(HeroScreens::GrowupAnimation, true);
  Go("seconds 2\nwait EquipSelectScreen");
}

TEST_F(Growing, TheBoxGrowsForEnoughJewelsUpToItsLastStep) {
  // The step costs 20: 19 jewels are too few, and one more is enough. Inventory 10 is the last but
  // one, so a single step reaches the end.
  Go("set UserJewels.Amount 19\nset UserParams.InventoryId 10");
  Popup::SlotExpansionPopup::Open();
  Go("tap decideButton\nwait @Words/Shortage_Jewel\nback\nwait Slot/SlotExpansion\ngive jewel 0 1\ntap decideButton\ntap button1");
  // The first button of the question declines, and no request may have been sent; the second one
  // buys.
  Go("wait Slot/SlotExpansion\nexpect /inventories/upgrade == 0\ntap decideButton\ntap button2\nwait Common/SingleButton\nwait "
     "\"200\"\nback");
  Popup::SlotExpansionPopup::Open();
  Go("wait Slot/SlotExpansion");
  // At the last step there is no next size to name and nothing to buy.
  EXPECT_EQ(TextOf("nextSlot"), "-");
  EXPECT_FALSE(Sight::Find("decideButton").at(0)->GetComponent<Engine::Button>()->Interactable());
}

TEST_F(Growing, APresentThatFindsNoRoomLeadsToTheLargerBox) {
  // With the nine pieces from the start this makes 100, which fills the box.
  Go("give equip 10020 91");
  driver.ChangePlayer([](Server::Call& call) {
    Server::PutIntoBox(call, {Server::NumberOf(Protocol::PresentType::Equip), 10030, 1}, Server::PresentReason::Quest);
  });
  Go("tap presentButton\ntap filterTabGroup/equip\ntap receiveButton\nwait Slot/SlotExpansion\nwait @Messages/PresentNotReceived");
  // After the larger box is bought the same present can be received, which makes 101.
  Go("tap decideButton\ntap button2\ntap @Words/OK\ntap receiveButton\nwait Menu/PresentBoxReceive\nexpect UserEquips.count == 101");
}

TEST(AccelerateButton, StepsFasterStageByStageAndStopsAtItsBounds) {
  GameStage stage;
  // The two buttons are 100 wide and stand 200 apart, so a press reaches only one of them.
  const auto button = [&](const char* name, float x) {
    const Ref<SceneObject> object = stage.Place(name, {x, 0}, {100, 100});
    object->AddComponent<Engine::RaycastArea>();
    return object->AddComponent<Engine::Button>();
  };
  // 6 a second for 0.8 seconds, 12 for as long, then 30.
  AccelerateButton counter(Engine::BuiltIn::Load<AccelerateButtonSetting>("Growth/Hold"), button("more", 100), button("less", -100));
  const auto after = [&](int frames) {
    stage.Frames(frames);
    return counter.NowValue().Value();
  };
  counter.Initialize(0, 0, 60);
  // At the lower bound a step down does nothing, so the click on the other button leads to 1.
  stage.Click("less");
  stage.Click("more");
  EXPECT_EQ(after(1), 1);

  stage.Press("more");
  EXPECT_NEAR(after(28), 5, 1);
  // 24 frames are 0.8 s, and at 12 a second they add about 10.
  EXPECT_NEAR(after(24), 15, 1);
  EXPECT_NEAR(after(30), 45, 2);
  // Another 60 frames would add 60, but the upper bound holds it at 60.
  EXPECT_EQ(after(60), 60);
  stage.Release();

  // Ended under the finger, it does not go on by itself.
  stage.Press("less");
  EXPECT_NEAR(after(28), 56, 1) << "from the first stage again";
  // Begun anew while the button is still pressed: the hold is over, and the start value stays 70
  // although it lies above the bound.
  counter.Initialize(70, 0, 60);
  EXPECT_EQ(after(30), 70);
}

}  // namespace
}  // namespace Radez::QV::UI
