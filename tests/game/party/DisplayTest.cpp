// Models outside the battle, made of the game's own content.
#include "driver/Road.h"
#include "game/battle/display/MannequinCharacter.h"
#include "game/battle/display/ModelViewController.h"
#include "game/battle/display/NpcControllers.h"
#include "game/battle/display/ShowcaseWeapon.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/Heroes.h"
#include "tests/support/Trace.h"

namespace Radez::QV::Mannequin {
namespace {

// Puts models of heroes, a smith and weapons into the running game, outside a battle, and checks
// what they show while they load, change, fade and go away. The fixture brings the player to the
// home scene first. Spawned makes a character for a hero and passes it to Loaded, which starts the
// load and lets the driver run the game until the loader reports that it has spawned. The tests
// then hold the model by a Ref, which turns false once the model is destroyed, and let frames or
// time pass through the driver before they look again.
class Display : public testing::Test {
protected:
  Display() { Roads::Go(driver, "follow common/home"); }

  static auto Hero(int id) { return Models::Heroes::First<&Models::Hero::Id>(id); }
  template <class Loader>
  std::shared_ptr<Loader> Loaded(std::shared_ptr<Loader> loader) {
    // The result of the load is not used here; IsSpawned tells when the model is there.
    loader->Load().Subscribe();
    driver.WaitUntil("the model", [&] { return loader->IsSpawned().Value(); });
    return loader;
  }
  MannequinCharacterPtr Spawned(int heroId, const MannequinSettings& settings = {}) {
    return Loaded(std::make_shared<MannequinCharacter>(Hero(heroId), settings));
  }

  Roads::Driver driver{HOUSE_ROOT};
};

TEST_F(Display, ACharacterSpawnsOnceItsBundlesAreThereUnlessItWasGivenUp) {
  Trace told;
  told.Follow(Postman::SceneBroker().Receive<MannequinWillSpawn>().Select([] { return "will"; }));
  told.Follow(Postman::SceneBroker().Receive<MannequinSpawned>().Select([] { return "spawned"; }));
  const auto givenUp = std::make_shared<MannequinCharacter>(Hero(5));
  // Given up without a load: it accounts for the first "will" below, which no "spawned" follows.
  // The weapon change after Dispose must not bring it back.
  givenUp->Dispose();
  givenUp->ChangeWeapon({});
  const auto archer = Spawned(5);
  // Take also empties the trace, so the next check sees just what came after this one.
  EXPECT_EQ(told.Take(), "will will spawned");
  EXPECT_FALSE(givenUp->Mannequin());
  EXPECT_TRUE(archer->Mannequin()->LeftLocationRendererHodler());
  EXPECT_FALSE(archer->Mannequin()->RightLocationRendererHodler());

  // Nobody loads or waits here. The archer has already brought the bundles of hero 5, so the model
  // is there when the constructor returns.
  const MannequinCharacter atOnce(Hero(5), {.IgnoreEquip = true});
  EXPECT_EQ(told.Take(), "will spawned");
  EXPECT_FALSE(atOnce.Mannequin()->LeftLocationRendererHodler());

  driver.AllowInLog("cannot be shown");
  EXPECT_FALSE(MannequinCharacter(NpcRegulations::Data{999, 12, 1}).Mannequin());
}

TEST_F(Display, AWeaponThatComesWhileHeLoadsOrHidesIsTakenAsHeIs) {
  Roads::Go(driver, "give equip 10030");
  const auto character = std::make_shared<MannequinCharacter>(Hero(8));
  // The weapon is handed over before the load begins, and the model must come up with it.
  character->ChangeWeapon(Models::UserEquips::All().Last());
  const Ref<Mannequin> model = Loaded(character)->Mannequin();
  const auto fine = model->RightLocationRendererHodler();

  // Hidden first, so that the next weapon arrives on a model that is switched off.
  model->SetEnable(false);
  character->ChangeWeapon({});
  character->Load().Subscribe();
  // The reference to the old weapon turns false when that weapon is destroyed, which marks the end
  // of the exchange.
  driver.WaitUntil("the plain sword", [&] { return !fine; });
  // One child means that the old weapon has left the hand and did not stay beside the new one.
  EXPECT_EQ(model->RightLocation()->ChildCount(), 1);
  EXPECT_FALSE(model->RightLocationRendererHodler()->IsEnable());
}

TEST_F(Display, AModelReturnsToItsOwnIdleAndTheLaterFadeHolds) {
  const Ref<Mannequin> model = Spawned(1, {.IdleIndex = MannequinIdle::Position2})->Mannequin();
  const auto standsInItsIdle = [&] { return model->CurrentStateInfo().Is(Engine::NameId("Position2Idle")); };
  EXPECT_TRUE(standsInItsIdle());
  model->ExecuteCommand(MannequinCommand::CommonAppealWithCV);
  driver.WaitUntil(
      "the appeal", [&] { return model->IsCurrentAppeal(); }, 1s);
  driver.WaitUntil("the idle", standsInItsIdle, 5s);
  // Switching the host off and on must end in Position2Idle again, the idle asked for in the
  // settings.
  model->Host()->SetActive(false);
  model->Host()->SetActive(true);
  driver.Frames();
  EXPECT_TRUE(standsInItsIdle());

  const auto isSeenAfter = [&](Seconds time) { return driver.Pass(time), model->CharacterRendererHolder()->IsEnable(); };
  // To alpha 0 in 0.5 s after a delay of 0.2 s, so it ends at 0.7 s: still seen at 0.6 s, gone at
  // 0.8 s.
  model->ChangeAlpha(0, 0.5f, 0.2f);
  EXPECT_TRUE(isSeenAfter(0.6s));
  EXPECT_FALSE(isSeenAfter(0.2s));
  model->ChangeAlpha(0, 0.5f);
  // This fade would be over after 0.1 s, the one before it after 0.5 s. If both went on, the
  // earlier would end last and hide the model.
  model->ChangeAlpha(1, 0.1f);
  EXPECT_TRUE(isSeenAfter(1s));
}

TEST_F(Display, TheSmithSaysOneLineAtATimeAndEndsHerGestureWithIt) {
  const auto smith = Loaded(std::make_shared<MannequinCharacter>(NpcRegulations::GetNpcData(NPCType::Smith)));
  const auto stands = [&](std::string_view state) { return smith->Mannequin()->CurrentStateInfo().Is(Engine::NameId(state)); };
  SmithNpcController voice;
  voice.Register(smith);
  voice.PlayEmotion(4, EmoitonType::Talk, false);
  // She is still busy with the first line, so this one is dropped and TalkStart is what must
  // follow.
  voice.PlayEmotion(1, EmoitonType::Proud, false);
  driver.WaitUntil(
      "her talk", [&] { return stands("TalkStart"); }, 0.3s);
  // With true as the last argument the new line breaks into the one that is running.
  voice.PlayEmotion(4, EmoitonType::WaveHand, true);
  driver.WaitUntil(
      "her wave", [&] { return stands("WaveHandsStart"); }, 0.3s);
  driver.WaitUntil(
      "her idle", [&] { return stands("BareHandsIdle"); }, 5s);
}

TEST_F(Display, EveryWeaponLiesOnATurntableThatTurnsOnceAndStops) {
  Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>("display/ShowcaseWeaponPackage"));
  Ref<Weapon::ShowcaseWeapon> showcase;
  for (const auto weapon : Models::UserEquips::UserWeapons()) {
    const auto loader = Loaded(std::make_shared<Weapon::ShowcaseWeaponLoader>(weapon));
    showcase = loader->ShowcaseWeapon();
    // A weapon made of several bundles needs a renderer holder for each of them.
    EXPECT_EQ(showcase->RendererHolders().size(), loader->WeaponModelAssetBundleDescriptors().size());
  }
  const auto turnAfter = [&](Seconds time) { return driver.Pass(time), showcase->Transform()->Child(0)->Euler().y; };
  showcase->SetRotateEnable(true);
  // Asking twice must not turn it twice as fast: half a second gives about 60 degrees, and two
  // turns at once would give 120.
  showcase->SetRotateEnable(true);
  const float turned = turnAfter(0.5s);
  EXPECT_NEAR(turned, 60, 5);
  showcase->SetRotateEnable(false);
  EXPECT_EQ(turnAfter(0.5s), turned);
}

TEST_F(Display, TheModelViewOwnsOneModelUntilItIsClearedOrItsSceneIsLeft) {
  const auto view = ModelViewController::Instance();
  const Ref<Mannequin> first = Spawned(1)->Mannequin(), second = Spawned(2)->Mannequin();
  const auto picture = view->Register(first->Transform());
  EXPECT_EQ(view->Register(second->Transform()), picture);
  // The first model goes when the second is registered, but that can be seen only after frames
  // have run.
  driver.Frames();
  EXPECT_FALSE(first);
  EXPECT_EQ(second->RightLocationRendererHodler()->Renderers()[0]->Host()->Layer(), Layers::UIModel);
  Roads::Go(driver, "tap heroIcon\n wait HeroScene");
  EXPECT_FALSE(second);
  EXPECT_FALSE(picture);
}

}  // namespace
}  // namespace Radez::QV::Mannequin
