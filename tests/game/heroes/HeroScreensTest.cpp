// What the hero screens do off the usual way. With the game's own tables: the new player has heroes 1 to 4, with ids 1 to 4, in party 1.
#include "driver/Road.h"
#include "game/battle/display/MannequinCharacter.h"
#include "game/data/account/Items.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/quests/Quests.h"
#include "game/screens/heroes/HeroRequest.h"
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/heroes/details/HeroDetailPopup.h"
#include "game/screens/heroes/items/ItemDetailPopup.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/ui/popup/OpenPopup.h"

namespace Radez::QV::UI {
namespace {

namespace Sight = Roads::Sight;
using Models::UserHeroes;

// A fixture that starts a driver and walks it to the home screen before a test begins. The driver
// is declared last, yet it is ready when the constructor's body calls Go, because members are
// built before that body runs.
class HeroRoom : public testing::Test {
protected:
  HeroRoom() { Go("follow common/home"); }
  void Go(const std::string& steps) { Roads::Go(driver, steps); }
  // The request that was made to fail is not tried again.
  void GiveUp() {
    // Wait for the error's button first: closing the popups before the error is up would leave it
    // to appear in the middle of the next steps.
    driver.WaitFor("Common/SingleButton");
    Popup::PopupManager::Instance().CloseAll();
  }

  // The ids of what the leader of a stored party carries.
  static std::vector<std::uint64_t> CarriedIn(std::size_t party) {
    // Reads the stored parties, not the editor's model, so a change shows here once it has been
    // saved. The index counts from 0, so 0 is party 1.
    std::vector<std::uint64_t> ids;
    for (const auto equip : Models::UserParties::All()[party]->LeaderPartyHero()->UserEquips()) ids.push_back(equip->Id);
    return ids;
  }
  // Another player's first hero, with the plain sword.
  static BattleDetail Stranger(std::string name) {
    // The four attack values each fill a different digit, so the sum on the screen tells which
    // were added: 9000 + 800 + 70 is 9870, and the town's 6 would make it 9876.
    BattleDetail stranger{.UserName = std::move(name)};
    Models::Battle::Hero& hero = stranger.Hero;
    hero.HeroEvolutionId = 10;
    hero.SelectedHeroSkinId = UserHeroes::All().First()->DefaultHeroSkin()->Id;
    hero.NormalStatus.Attack = 9000;
    hero.AwakeningStatus.Attack = 800;
    hero.Weapon.EquipStatus.Attack = 70;
    hero.TownStatus.Attack = 6;
    hero.Weapon.EquipEvolutionId = 10010;
    hero.Weapon.SelectedEquipSkinId = 101;
    return stranger;
  }

  Roads::Driver driver{HOUSE_ROOT};
};

TEST_F(HeroRoom, LinksLeadToTheirScreens) {
  // Going back to the home scene after each link keeps a screen left open by the last one from
  // satisfying the next wait.
  for (const auto& [type, screen] : {std::pair("EquipTop", HeroScreens::EquipTop),
                                     {"AccessoryGrowup", HeroScreens::EquipSelect},
                                     {"EquipSell", HeroScreens::EquipSell},
                                     {"HeroTop", HeroScreens::HeroTop}}) {
    SCOPED_TRACE(type);
    Go(Engine::Format("link scene?name=HeroScene&type={0}\nwait {1}\nscene HomeScene\nwait HomeTopScreen", type, screen));
  }
}

TEST_F(HeroRoom, WithoutHisPartiesThePlayerIsLedHome) {
  // The failure is set up before the tap, since the tap sends the request. The second tap goes
  // through without resetting anything, so the failure holds for one request.
  Go("fail 500\ntap heroIcon");
  GiveUp();
  Go("wait HomeTopScreen\ntap heroIcon\nwait HeroTopScreen");
}

TEST_F(HeroRoom, AFlickOverAHeroTurnsToTheNextPartyAndOpensNothing) {
  // The swipe starts on the hero himself, where a tap would open his details. The extra second
  // gives a wrongly opened screen time to show before the last wait looks for HeroTopScreen.
  Go(R"(set UserParties[Id=2].Name Second
        tap heroIcon
        swipe slot0 -90 0
        wait partyName/"Second"
        seconds 1
        wait HeroTopScreen)");
}

TEST_F(HeroRoom, EquipmentThatWasNotSavedLeavesThePartyAsItWas) {
  const auto before = CarriedIn(0);
  Go(R"(give equip 10030
        tap heroIcon
        tap slot0
        tap equipButton
        wait HeroEquipScreen
        tap equip#1
        fail 500
        tap decideButton)");
  GiveUp();
  // The second lets a late change or screen switch come to light before the party is compared.
  Go("seconds 1\nwait HeroEquipScreen");
  EXPECT_EQ(CarriedIn(0), before);
  // Nothing is chosen anew here, so the choice made before the failure must have outlived it.
  Go("tap decideButton\nwait HeroDetailScreen");
  EXPECT_EQ(CarriedIn(0), std::vector{Models::UserEquips::All().Last()->Id});
}

TEST_F(HeroRoom, FromTheEditorEquipmentIsKeptOrTakenBackButNeverSent) {
  Go("give equip 10030\ntap heroIcon\ntap partyButton\nwait PartyEditScreen");
  const auto model = Engine::FindObject<PartyEditModel>();
  // Looks the weapon up in the edited party at each call, so the same lambda serves before and
  // after a change.
  const auto weapon = [&] { return model->EditBundle(0).UserEquipWeapon().Value()->Id; };
  const std::uint64_t before = weapon();
  SceneManagements::SceneRootManager::Instance().NowSceneRoot()->ScreenChanger().ChangeScreen(
      HeroScreens::HeroDetail, true, std::make_shared<Screens::HeroDetailArgument>(UserHeroes::All().First(), true, false));

  Go("wait HeroDetailScreen\ntap equipButton\nwait HeroEquipScreen\ntap equip#1\nback\nwait HeroDetailScreen");
  // Leaving by back drops the choice, and the model does not count as changed either.
  EXPECT_EQ(weapon(), before);
  EXPECT_FALSE(model->Changed());
  // Deciding writes the choice into the edited party, while the number of update requests stays at
  // 0.
  Go("tap equipButton\nwait HeroEquipScreen\ntap equip#1\ntap decideButton\nwait HeroDetailScreen\nexpect /parties/update == 0");
  EXPECT_NE(weapon(), before);
  EXPECT_TRUE(model->Changed());
}

TEST_F(HeroRoom, SoldEquipmentIsTakenOffPartyAfterPartyUntilOneFails) {
  Go("tap heroIcon\nwait HeroTopScreen");
  const auto model = Engine::FindObject<PartyEditModel>();
  const auto sword = Models::UserEquips::All().Where([](const Models::UserEquip& equip) { return equip.Id == 1; });
  int answers = 0;
  // Counts the answers that reach the subscriber: a chain that breaks off must give none, a
  // finished one exactly one for both parties together.
  const auto takeOff = [&] { HeroRequest::ExecuteEquipRemovePartyRequest(model, {1, 2}, sword).Subscribe([&] { ++answers; }); };

  Go("fail 500");
  takeOff();
  GiveUp();
  // One request means that party 2 was not asked after party 1 had failed.
  Go("seconds 1\nexpect /parties/update == 1");
  EXPECT_EQ(answers, 0);

  takeOff();
  // The second try starts again with party 1, so the total is 1 + 2 = 3.
  Go("seconds 1\nexpect /parties/update == 3");
  EXPECT_EQ(answers, 1);
  EXPECT_TRUE(
      sword.First()->UserPartyHeroEquips().Where([](const auto& carried) { return carried.UserPartyHero()->UserPartyId <= 2; }).empty());
  // The removal is already stored, so the editor must not take it for an unsaved edit.
  EXPECT_FALSE(model->Changed());
}

TEST_F(HeroRoom, AStrangersHeroIsShownUnderHisNameAndWithoutHisTown) {
  Popup::Open(Popup::HeroDetailPopupInitializeData(Stranger("<size=99>Zed")));
  Go(R"(wait Detail/Hero
        wait attackView/"9870"
        gone townRoot
        gone favoriteButton/button)");
  // The tag must be shown as plain text: "<size=99>" has 9 characters and "Zed" 3, which makes 12.
  // Read as markup, it would leave 3.
  const auto name = Sight::Find("characterName").at(0)->GetComponent<Engine::Label>();
  EXPECT_EQ(name->CharacterCount(), 12);
  Go("tap pages/rightButton\nseconds 1\ngone equipName");
}

TEST_F(HeroRoom, AHeroWhosePopupHasClosedNeverAppears) {
  BattleDetail stranger = Stranger("Zed");
  const auto stage = Models::HeroEvolutions::First<&Models::HeroEvolution::Id>(150);
  stranger.Hero.HeroEvolutionId = stage->Id;
  stranger.Hero.SelectedHeroSkinId = stage->HeroSkin()->Id;
  // Mannequins may be standing already, so the test compares with their number instead of with 0.
  const std::size_t standing = Engine::FindObjects<Mannequin::Mannequin>().size();

  Popup::Open(Popup::HeroDetailPopupInitializeData(stranger));
  // No time passes between opening and closing, so the popup closes while its hero may still be
  // loading.
  Popup::PopupManager::Instance().CloseAll();
  // Loads the same bundles once more, so that the hero's look does arrive within the two seconds.
  // Otherwise the test could pass merely because nothing had been loaded yet.
  AssetManagements::AssetBundleManager::Instance().LoadAll(Mannequin::MannequinLook::Of(stranger.Hero).Bundles()).Subscribe();
  Go("seconds 2");
  EXPECT_EQ(Engine::FindObjects<Mannequin::Mannequin>().size(), standing);
}

TEST_F(HeroRoom, AnItemNamesOnlyQuestsThatThePlayerHasComeToAndLeadsThere) {
  const auto drop = Models::Items::First<&Models::Item::Id>(201);
  const auto sources = ItemGettableQuestCellData::SourcesOf(*drop);
  // Some source must be left out of the list, or the test would prove nothing about the filter.
  ASSERT_GT(drop->ItemSources().size(), sources.size());
  ASSERT_FALSE(sources.empty());
  EXPECT_EQ(sources[0].Quest->Id, 110110101u);

  Popup::Open(Popup::ItemDetailPopupInitializeData(drop, {}));
  Go("tap questName\nwait QuestSelectScreen");
}

}  // namespace
}  // namespace Radez::QV::UI
