/*
 * Registers toasts, banners and talks through Toaster's static calls and reads from the views what
 * a player could see at a given moment. Messages wait in turn by kind: a forced one goes first, a
 * talk waits for the system's toasts, and a banner interrupts a talk. The scene decides as well,
 * since some scenes have no room for some kinds and a message then waits or is dropped. The stage
 * is stepped at 30 frames a second, and each reading depends on all the time stepped before it.
 */
#include "game/ui/toast/Toaster.h"

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "game/app/scenes/SceneRootManager.h"
#include "tests/support/GameStage.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Toast {
namespace {

using SceneManagements::SceneRootManager;

class Toasts : public testing::Test {
protected:
  // What can be read now: "system: a", with the battle's and the talk behind it.
  std::string Read() {
    std::string all;
    // The order is fixed, so a text with two parts tells what is shown together and not which came
    // first.
    for (const char* name : {"systemToast", "battleToast", "instantTalk"}) {
      const auto view = toaster->Host()->FindBelow(name)->GetComponent<ToastView>();
      if (view->IsPlaying().Value())
        all += std::string(name) + ": " + view->Host()->FindBelow("message")->GetComponent<Engine::Label>()->Text() + " ";
    }
    // The canvas must be on exactly while something can be read; every call of Read checks this
    // along the way.
    EXPECT_EQ(toaster->GetComponent<Engine::Canvas>()->Enabled(), !all.empty());
    return all;
  }
  void Seconds(int count) { stage.Frames(30 * count); }

  GameStage stage;
  // Declared after the stage, and so made after it, because the template is added to that stage.
  Ref<Toaster> toaster = GameStage::Add("ui/Toaster")->GetComponent<Toaster>();
};

TEST_F(Toasts, FollowOneAnotherEachForItsTime) {
  EXPECT_EQ(Read(), "");
  Toaster::RegisterSystemToastMessage("a", MessageType::Info, 1s);
  Toaster::RegisterSystemToastMessage("b");
  // Registered third but read first: a forced message does not queue behind those already waiting.
  Toaster::RegisterForceToastMessage("now");
  Toaster::RegisterBattleToastMessage("battle");
  Toaster::RegisterInstantTalk({}, "Mia", "would cover them");
  stage.Frames();
  EXPECT_EQ(Read(), "systemToast: now ");
  Seconds(3);
  // Three seconds end the forced message. "a" has one second and "b" the usual time, which is why
  // the steps differ.
  EXPECT_EQ(Read(), "systemToast: a ");
  Seconds(2);
  EXPECT_EQ(Read(), "systemToast: b ");
  Seconds(3);
  EXPECT_EQ(Read(), "instantTalk: would cover them ");
  // A talk that has begun is not cut short by a system toast, which waits until the talk is over.
  Toaster::RegisterSystemToastMessage("c");
  Seconds(1);
  EXPECT_EQ(Read(), "instantTalk: would cover them ");
  Seconds(3);
  EXPECT_EQ(Read(), "systemToast: c ");
}

TEST_F(Toasts, WaitWhileTheyAreHeldBack) {
  Toaster::DamUp(ToastType::System);
  Toaster::RegisterSystemToastMessage("old");
  // Clearing drops what has gathered behind the dam but leaves the dam up: "old" is gone for good,
  // "late" still waits.
  Toaster::ClearMessages(ToastType::System);
  Toaster::RegisterSystemToastMessage("late");
  // A forced message passes the dam.
  Toaster::RegisterForceToastMessage("forced");
  stage.Frames(2);
  EXPECT_EQ(Read(), "systemToast: forced ");
  Seconds(4);
  EXPECT_EQ(Read(), "");
  Toaster::BurstOut(ToastType::System);
  stage.Frames(2);
  EXPECT_EQ(Read(), "systemToast: late ");
}

TEST_F(Toasts, ATalkStaysFourSecondsAndNeedsNeitherNameNorFace) {
  // A time below zero stands for the usual one, four seconds: "hello" is there after three and has
  // made way after five. An empty name hides the name's frame.
  Toaster::RegisterInstantTalk(TalkerType::Heroine02, IconType::Joy, "", "hello", -1s);
  Toaster::RegisterInstantTalk({}, "Mia", "again");
  // No banner shows this here, and it must not hold up the talks either.
  Toaster::RegisterEffectToastMessage("nobody shows this", EffectType::NegativeB);
  Seconds(3);
  EXPECT_EQ(Read(), "instantTalk: hello ");
  EXPECT_FALSE(stage.Find("talkerNameFrame")->ActiveSelf());
  Seconds(2);
  EXPECT_EQ(Read(), "instantTalk: again ");
  EXPECT_TRUE(stage.Find("talkerNameFrame")->ActiveSelf());
}

// What is to be read in a battle: a banner interrupts a talk, which comes again unless it has been read, or a boss has made it old.
void TalkInTurn(Engine::Stage& stage) {
  const auto read = [&stage] {
    // Each reading steps 20 frames itself, two thirds of a second, and these count towards the
    // times of the messages. Leaving out a reading shifts all that follow.
    stage.Frames(20);
    std::string all;
    for (const char* name : {"battleToast", "instantTalk"})
      if (const auto view = stage.Find(name)->GetComponent<ToastView>(); view->IsPlaying().Value())
        all += view->Host()->FindBelow("message")->GetComponent<Engine::Label>()->Text();
    for (const char* banner : {"goodNews", "warning", "danger"})
      if (const Ref<SceneObject> shown = stage.Find(banner); shown && shown->ActiveInHierarchy())
        all += shown->FindBelow("text")->GetComponent<Engine::Label>()->Text();
    return all;
  };
  const auto wait = [&stage](int seconds) { stage.Frames(30 * seconds); };
  wait(2);
  Toaster::RegisterInstantTalk({}, "Milia", "hint");
  EXPECT_EQ(read(), "hint");
  // The banner comes first, then the battle's toast, and at last the hint that the banner had
  // interrupted, since it had not been up long enough to be read.
  Toaster::RegisterEffectToastMessage("Imps!", EffectType::NegativeA);
  Toaster::RegisterBattleToastMessage("open");
  EXPECT_EQ(read(), "Imps!");
  wait(2);
  EXPECT_EQ(read(), "open");
  wait(2);
  EXPECT_EQ(read(), "hint");
  wait(4);
  // A warning that a boss interrupts is given again, what is only news is not.
  Toaster::RegisterBattleToastMessage("Kai has left", MessageType::Warning);
  EXPECT_EQ(read(), "Kai has left");
  Toaster::RegisterEffectToastMessage("The Elder!", EffectType::NegativeB);
  EXPECT_EQ(read(), "The Elder!");
  wait(2);
  EXPECT_EQ(read(), "Kai has left");
  wait(3);
  Toaster::RegisterBattleToastMessage("open");
  EXPECT_EQ(read(), "open");
  // "open" is plain news: interrupted by the boss it does not return, unlike the warning above.
  Toaster::RegisterEffectToastMessage("The Elder!", EffectType::NegativeB);
  EXPECT_EQ(read(), "The Elder!");
  wait(2);
  EXPECT_EQ(read(), "");
  // This talk was registered just before the boss and not yet seen, so it is given after his name.
  Toaster::RegisterInstantTalk({}, "Milia", "Red ground!");
  Toaster::RegisterEffectToastMessage("The Warden!", EffectType::NegativeB);
  EXPECT_EQ(read(), "The Warden!");
  wait(2);
  EXPECT_EQ(read(), "Red ground!");
  // Silence also ends what is on show, not only what would come next.
  Toaster::KeepSilent(1s);
  EXPECT_EQ(read(), "");
  wait(8);
  // What was said on the way to a boss is not about him.
  Toaster::RegisterInstantTalk({}, "Milia", "A spring!");
  EXPECT_EQ(read(), "A spring!");
  Toaster::RegisterEffectToastMessage("The Warden!", EffectType::NegativeB);
  EXPECT_EQ(read(), "The Warden!");
  wait(2);
  EXPECT_EQ(read(), "");
  // A boss speaks while his name is still there, and neither is across his own face. The name leaves when the gauges come back to the top.
  const auto height = [&stage](const char* name) { return stage.Find(name)->Transform()->Position().y; };
  // Kept as the measure for the two checks below, the raised banner and its return.
  const float usualHeight = height("danger");
  Toaster::RegisterEffectToastMessage("Imps!", EffectType::NegativeA);
  EXPECT_EQ(read(), "Imps!");
  Toaster::FreeTop(true);
  Toaster::RegisterEffectToastMessage("Vento!", EffectType::NegativeB);
  // His words wait until GiveStage lets them appear beside his name. The reading lists the talk
  // before the banner, whatever came first.
  Toaster::RegisterInstantTalk({}, "Vento", "Mine! ");
  EXPECT_EQ(read(), "Vento!");
  Toaster::GiveStage(true);
  EXPECT_EQ(read(), "Mine! Vento!");
  EXPECT_LT(height("instantTalk"), height("battleToast"));
  EXPECT_GT(height("danger"), usualHeight);
  // He still speaks when the fight goes on, and not across the ground before one's feet.
  Toaster::GiveStage(false);
  Toaster::FreeTop(false);
  EXPECT_EQ(read(), "Mine! ");
  EXPECT_FLOAT_EQ(height("danger"), usualHeight);
  // The talk has moved down to the place marked "lowTalkPlace".
  EXPECT_FLOAT_EQ(height("instantTalk"), height("lowTalkPlace"));
  wait(8);
  // In a room he may be there before his name.
  Toaster::FreeTop(true);
  // Freeing the top shows nothing by itself.
  EXPECT_EQ(read(), "");
  Toaster::RegisterEffectToastMessage("Vento!", EffectType::NegativeB);
  EXPECT_EQ(read(), "Vento!");
  Toaster::FreeTop(false);
  EXPECT_EQ(read(), "Vento!");
  wait(2);
}

// The game's own system scene, and next to nothing in the others.
TEST(ToastsOfScenes, HaveTheirRoomOnlyInSome) {
  const Engine::TemporaryFolders folders;
  const Engine::Path content = Engine::Folders::Data() / "content";
  // A bare scene root is all these need, as the toaster comes with the system scene.
  for (const std::string name : {"TitleScene", "BattleScene", "TalkScene", "ArenaScene"})
    Engine::WriteFile(content / "scenes" / (name + ".yaml"), "- {name: " + name + ", components: [SceneRoot]}");
  const Engine::Path house(HOUSE_ROOT);
  Engine::Content::Open({content, house / "content", house / "build" / "content"});
  Engine::Stage stage;
  SceneRootManager& scenes = SceneRootManager::Instance();
  const auto enter = [&](const std::string& name) {
    scenes.LoadNextScene(name);
    // One frame is stepped before the first question, so that a load that has only been asked for
    // is not taken for one already over.
    do stage.Frames();
    while (scenes.IsLoading().Value());
    EXPECT_EQ(scenes.NowSceneName().Value(), name);
  };
  const auto canRead = [&](const char* view) {
    stage.Frames(2);
    return stage.Find(view)->GetComponent<ToastView>()->IsPlaying().Value();
  };
  Engine::Scenes::Load("TitleScene");
  stage.Frames();
  scenes.Initialize(Engine::Scenes::Find("TitleScene").RootObjects().front()->Transform()).Subscribe();
  stage.Frames(30);

  // Registered outside a battle, it is kept for the next one; a time of 0 s must still let it be
  // seen.
  Toaster::RegisterBattleToastMessage("for the next battle", MessageType::Info, 0s);
  EXPECT_FALSE(canRead("battleToast"));
  enter("BattleScene");
  EXPECT_TRUE(canRead("battleToast"));
  // Runs inside the battle scene because the banners and talks have their room there. It begins
  // with a wait of two seconds, in which the message above leaves.
  TalkInTurn(stage);
  Toaster::RegisterBattleToastMessage("too late");
  Toaster::RegisterSystemToastMessage("after the battle");
  // Nine talks of a second each are more than can be read before the scene is left. The rest must
  // be dropped and not follow the player into the next scene.
  for (int advice = 0; advice < 9; ++advice) Toaster::RegisterInstantTalk({}, "Milia", "Behind you!", 1s);
  EXPECT_FALSE(canRead("systemToast"));
  enter("TalkScene");
  stage.Frames(60);
  EXPECT_FALSE(canRead("instantTalk"));
  // The talk scene has no room for system toasts either, so the message lives through two scenes
  // and is read in the title.
  EXPECT_FALSE(canRead("systemToast"));
  enter("TitleScene");
  EXPECT_TRUE(canRead("systemToast"));
  Toaster::RegisterInstantTalk({}, "Milia", "The map has more.");
  enter("BattleScene");
  // "too late" belonged to the battle that was left and may not turn up in this one. Nor may the
  // talk registered in the title scene.
  EXPECT_FALSE(canRead("battleToast"));
  EXPECT_FALSE(canRead("instantTalk"));

  // With others in a room he has no time for what he won with them.
  stage.Frames(120);
  // News is shown in the system toast's view. It is held through the arena and read back in the
  // title scene, not lost.
  Toaster::RegisterNews("a new story");
  enter("ArenaScene");
  EXPECT_FALSE(canRead("systemToast"));
  enter("TitleScene");
  EXPECT_TRUE(canRead("systemToast"));
}

}  // namespace
}  // namespace Radez::QV::Toast
