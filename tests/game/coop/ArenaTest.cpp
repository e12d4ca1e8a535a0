/*
 * Checks what the arena says and offers, how its camera moves, and how text styles are found by
 * name. The arena tests start the whole game through a Driver and walk its screens by road. The
 * other two write a small template into a content folder, open a stage, instantiate the template
 * and step frames by hand. The folder and its file have to be there before the template is loaded.
 */
#include <gmock/gmock.h>

#include "driver/Road.h"
#include "engine/data/Files.h"
#include "engine/data/content/BuiltIn.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/display/NpcControllers.h"
#include "game/data/quests/EventQuests.h"
#include "game/screens/coop/arena/ArenaCamera.h"
#include "game/ui/MaterialPresetAccessor.h"
#include "protocol/TableFile.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Stage.h"

namespace Radez::QV::Coop {
namespace {

TEST(ArenaTop, NoaGreetsAndSpeaksOfTheLastBattleButNotToWhoComesBack) {
  using enum Mannequin::ArenaEmotion;
  using Argument = SceneManagements::ArenaSceneArgument;
  Roads::Driver driver{HOUSE_ROOT};
  Go(driver, "follow common/home");
  // One round for a battle won and one for a battle lost. Each ends at the home screen, so the
  // second starts like the first.
  for (const auto& [result, answer] : {std::pair(Argument::PvEResultType::Win, QuestClear), {Argument::PvEResultType::Lose, QuestFailed}}) {
    SceneManagements::SceneRootManager::Instance().LoadNextScene("ArenaScene",
                                                                 std::make_shared<Argument>(Argument::OpenType::PvETop, result));
    // Listening begins only when the arena is the current scene, so nothing said before it gets
    // into the list.
    driver.WaitUntil("the arena", [] { return SceneManagements::SceneRootManager::Instance().NowSceneName().Value() == "ArenaScene"; });
    std::vector<Mannequin::ArenaEmotion> said;
    Subscriptions listening;
    Postman::SceneBroker()
        .Receive<Mannequin::ReserveArenaEmotion>()
        .Subscribe([&](const auto& reserved) { said.push_back(reserved.Emotion()); })
        .AddTo(listening);
    Go(driver, "tap searchQuestButton \n wait PvEQuestTopScreen \n back \n tap npcTapButton \n back \n wait HomeTopScreen");
    // The list must match exactly. Coming back from the quest screen therefore adds no second
    // greeting between the answer and the tap.
    EXPECT_THAT(said, testing::ElementsAre(ArenaTop, answer, TapCharacter));
  }
}

TEST(ArenaTop, WhenTheLastEventEndsItSaysSoAndOffersNoSearch) {
  Roads::Driver driver{HOUSE_ROOT};
  Go(driver, "follow common/home \n tap arenaIcon \n wait PvETopScreen");
  // The table is emptied and reloaded while the screen is open, so the player learns of the end
  // only when he taps the search. After that both searches are locked.
  Engine::WriteFile(Models::EventQuests::BinaryPath(), Protocol::PackTable(std::vector<Protocol::EventQuest>()));
  Models::Reloader::Reload(Models::EventQuests::ShortName);
  Go(driver, R"(tap searchQuestButton
                wait Common/SingleButton
                back
                wait PvETopScreen
                wait emptyEventCaution
                locked searchQuestButton
                locked searchRoomButton
                back
                wait HomeTopScreen)");
}

TEST(ArenaCamera, MakesOneMoveAtATimeAtItsSpeed) {
  using enum ArenaCamera::ModeType;
  const Engine::ContentFolder folder;
  // The second setting gives speeds where the first would give times: 10 units at 5 a second take
  // 2 seconds. The turn to 350 goes the short way, 10 degrees in one second; the long way would
  // take 35. There is no setting for PvP.
  folder.Write("templates/Eye.yaml", R"(
name: eye
components:
  - Camera
  - ArenaCamera:
      targetCamera: eye
      defaultModeSetting: {type: ArenaCameraSettings, Position: [0, 0, 1], FieldOfView: 40}
      pveModeSetting: {type: ArenaCameraSettings, IsSpeedBase: true, Position: [0, 0, 11], PositionDuration: 5,
                       Rotation: [0, 350, 0], RotationDuration: 10, FieldOfView: 50, FieldOfViewDuration: 10}
)");
  const Engine::Stage stage;
  const auto camera = Engine::Instantiate(Engine::BuiltIn::Load<ArenaCamera>("Eye"));
  EXPECT_EQ(camera->Transform()->LocalPosition().z, 1);
  // Neither the mode it already has nor one without a setting may start a move.
  for (const auto mode : {Default, PvP}) camera->ChangeMode(mode);
  EXPECT_FALSE(camera->IsMoving());

  camera->ChangeMode(PvE);
  // After 30 frames, one second, it has gone 5 of the 10 units, from 1 to 6. The change asked for
  // on the way is refused, and the mode stays Default until the camera arrives.
  stage.Frames(30);
  camera->ChangeMode(Default);
  EXPECT_NEAR(camera->Transform()->LocalPosition().z, 6, 0.3f);
  EXPECT_TRUE(camera->IsMoving());
  EXPECT_EQ(camera->NowMode(), Default);
  // With these 32 frames the 2 seconds are just over. It stands at the goal of the first move in
  // mode PvE, so the refused change was not kept for later either.
  stage.Frames(32);
  EXPECT_FALSE(camera->IsMoving());
  EXPECT_EQ(camera->NowMode(), PvE);
  EXPECT_FLOAT_EQ(camera->Transform()->LocalPosition().z, 11);
  EXPECT_NEAR(camera->GetComponent<Engine::Camera>()->FieldOfView(), 50, 0.01f);
}

TEST(MaterialPresetAccessor, TheNewestFindsTheFirstStyleOfAName) {
  using UI::MaterialPresetAccessor;
  const Engine::ContentFolder folder;
  // Both presets have the same name and only the first has an outline, so the outline tells which
  // one was found.
  folder.Write("templates/Styles.yaml", R"(
name: styles
components:
  - MaterialPresetAccessor:
      referenceData:
        type: MaterialPresetReferenceData
        materialPresets: [{name: Ready, style: {type: TextStyle, hasOutline: true}}, {name: Ready, style: {type: TextStyle}}]
)");
  const Engine::Stage stage;
  const auto model = Engine::BuiltIn::Load<MaterialPresetAccessor>("Styles");
  const auto older = Engine::Instantiate(model), newer = Engine::Instantiate(model);
  // The older one goes after the newer has taken its place. Its end must not clear the instance
  // that now belongs to the other.
  Engine::Destroy(Ref<SceneObject>(older->Host()));
  stage.Frames();
  ASSERT_EQ(MaterialPresetAccessor::Instance(), newer);
  EXPECT_TRUE(newer->FindPreset("Ready")->HasOutline());
  // Names are compared with their case, and an unknown name gives null.
  EXPECT_FALSE(newer->FindPreset("ready"));
}

}  // namespace
}  // namespace Radez::QV::Coop
