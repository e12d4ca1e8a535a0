// Stories in the real game: all that the content has, and some that are written for the occasion.
#include <gtest/gtest.h>

#include "driver/Road.h"
#include "driver/StorySteps.h"
#include "engine/core/Clock.h"
#include "engine/data/Files.h"
#include "engine/render/Camera.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/events/App.h"
#include "game/talk/dialogue/TalkWidgets.h"
#include "game/talk/stage/Faces.h"
#include "game/talk/stage/Puppets.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Roads {
namespace {

using Engine::FindObject;
using Log = std::vector<Talk::TalkLogCellData>;
constexpr std::uint32_t tutorialStory = SceneManagements::PlayTalkArgument::TutorialStory;

// This and Page reach into the objects of the open story and do not check for them, so they may be
// called only while a story is on the screen.
Log StoryLog() { return FindObject<Talk::TalkLogPresenter>()->Entries(); }
Engine::Label& Page() { return FindObject<Talk::TypewriterEffect>()->TextMesh(); }

// Who looks half into the picture, or from behind the text, or stands with his shoes below it.
std::string WhoIsCut() {
  // Half the width of a face in units of the stage. Projected to the side of the eyes it gives
  // reach, the same half width in pixels, which shrinks as a hero stands farther away.
  constexpr float halfAFace = 0.3f;
  const auto box = FindObject<Talk::TextBoxPresenter>();
  // Where no text is shown there is no edge to hide behind, and nobody is counted as cut.
  if (!box || !box->Visibility().Value()) return {};
  const Engine::RectTransform& text = *Engine::RectTransform::Of(box->Transform());
  // Heights on the screen grow upwards: floor is the upper edge of the text, which a face must
  // clear, and cellar is its lower edge.
  const float floor = Engine::Ui::LocalToScreenPoint(text, text.Rect().max).y;
  const float cellar = Engine::Ui::LocalToScreenPoint(text, text.Rect().min).y;
  // The first camera that does not draw the canvas is taken for that of the stage. The result is
  // used unchecked, so there must be one.
  const Engine::Camera& camera = **std::ranges::find_if(Engine::CamerasInOrder(), [](const auto* each) { return !each->SeesCanvas(); });
  const vec2 screen(Engine::Screen::Width(), Engine::Screen::Height());
  for (const auto& head : Engine::FindObjects<Animations::LookAtController>()) {
    const vec3 face = head->EyePosition();
    const vec2 middle = camera.WorldToScreenPoint(face);
    const vec2 reach(std::abs(camera.WorldToScreenPoint(face + camera.Transform()->Right() * halfAFace).x - middle.x));
    // With a reach of 50, a face at x = -20 is seen, as it lies above -50, but not whole, as it
    // would have to lie above 50: that hero is cut. At x = -60 he is out of the picture
    // altogether, which is allowed.
    const bool isSeen = glm::all(glm::greaterThan(middle, -reach)) && glm::all(glm::lessThan(middle, screen + reach));
    const bool isWhole = glm::all(glm::greaterThan(middle, reach + vec2(0, floor))) && glm::all(glm::lessThan(middle, screen - reach));
    // A point slightly nearer to the camera than where the hero stands, for the tips of the shoes.
    const vec3 toes = head->Transform()->Position() - camera.Transform()->Forward() * 0.15f;
    const float shoes = camera.WorldToScreenPoint(toes).y;
    // Shoes between 0 and cellar would show in the strip beneath the text. Below 0 they are out of
    // the picture, and from cellar upwards they do not come out under the text.
    if (isSeen && (!isWhole || (shoes > 0 && shoes < cellar))) return head->Host()->Name();
  }
  return {};
}

// --- Every story ---

class EveryStory : public testing::TestWithParam<const char*> {
protected:
  // A name that a script does not know is an error in the log, and so a mishap of the driver.
  Log Read(std::uint32_t code, int answer) {
    bool isOver = false;
    // The callback holds a local by reference. That works because ReadOn goes on until isOver is
    // set, so the story is finished before this method returns.
    OpenStory(driver, code, [&] { isOver = true; });
    ReadOn(
        driver,
        [&] {
          // Checked whenever ReadOn asks whether to stop, so that the picture is judged throughout
          // the story and not just at its end.
          EXPECT_EQ(WhoIsCut(), "") << Page().Text();
          if (Sight::FrontPopup() == "Tutorial/UserContract") {
            // In place of filling in the contract, the test closes it and sends the event of a
            // registered name itself, so that the story can go on.
            UI::Popup::PopupManager::Instance().CloseAll(false);
            Events::RegisteredUserNameEvent::Get().PublishGlobal();
          }
          return isOver;
        },
        answer);
    return StoryLog();
  }

  // Writes each logged text into the page of the story on the screen and compares the size it
  // would like with the size it has. This overwrites the page, so it belongs after the reading.
  static void ExpectToFit(const Log& log) {
    Engine::Label& page = Page();
    const vec2 box = Engine::RectTransform::Of(page.Transform())->Size();
    for (const Talk::TalkLogCellData& entry : log) {
      page.SetText(entry.Text);
      EXPECT_LE(page.PreferredSize().x, box.x) << entry.Text;
      EXPECT_LE(page.PreferredSize().y, box.y) << entry.Text;
    }
  }

  Driver driver{HOUSE_ROOT};
};

TEST_P(EveryStory, PlaysToItsEndDownEachBranchAndFitsItsBoxAndTheScreen) {
  const bool isJapanese = GetParam() == std::string_view("ja");
  driver.SetLanguage(GetParam());
  // The name is long for its language, so that pages which address the player are measured with a
  // wide one.
  Go(driver,
     isJapanese ? "follow common/home\nset UserProfiles.Name ながいながいなま" : "follow common/home\nset UserProfiles.Name Wilhelma");

  // A set, so that a story named by several quests or heroes is played once. The tutorial's story
  // is put in by hand, in case neither table names it.
  std::set<std::uint32_t> codes{tutorialStory};
  for (const auto quest : Models::Quests::All())
    if (quest->IsMatchQuestType(Protocol::QuestType::Story)) codes.insert(quest->StoryCode);
  for (const auto scenario : Models::HeroScenarios::All()) codes.insert(scenario->StoryCode);
  ASSERT_GE(codes.size(), 26u);

  for (const std::uint32_t code : codes) {
    SCOPED_TRACE(code);
    const Log first = Read(code, 1), second = Read(code, 2);
    EXPECT_TRUE(first != second) << "a story puts one question to the player, and each of its two answers leads elsewhere";
    // Looks at the last byte of the UTF-8 text. A Japanese full stop ends in a byte of 130, and
    // parts of such longer characters all lie above 127, while an English full stop is 46. A story
    // in the wrong language is thus noticed at its first entry.
    EXPECT_EQ(static_cast<unsigned char>(first.front().Text.back()) > 127, isJapanese) << first.front().Text;
    ExpectToFit(first);
    ExpectToFit(second);
  }
}
INSTANTIATE_TEST_SUITE_P(In, EveryStory, testing::Values("en", "ja"));

// --- Stories for the occasion ---

class Rehearsal : public testing::Test {
protected:
  static constexpr std::uint32_t code = 1001;

  Rehearsal() { Go(driver, "follow common/home"); }

  // In place of that story's own script, after the common package.
  void Open(const std::string& script) {
    // The order matters: the script's bytes can be replaced only once its bundle is loaded, and
    // this must happen before OpenStory reads them. The file is changed in memory, not on the
    // disk.
    auto& bundles = AssetManagements::AssetBundleManager::Instance();
    const std::string name = AssetManagements::AssetNamingConventions::TalkScript(code);
    bundles.LoadAll({name}).Subscribe();
    driver.WaitUntil("the script", [&] { return static_cast<bool>(bundles.Loaded<Engine::DataFile>(name)); });
    const auto bytes = Engine::AsBytes(script);
    bundles.Loaded<Engine::DataFile>(name)->SetBytes({bytes.begin(), bytes.end()});
    OpenStory(driver, code, [this] { ++finishes; });
  }
  void OpenOnStage(const std::string& script) {
    // V adds the prefix to a name, so that V.Dialogue_Word calls Vidivuvi_Dialogue_Word. page
    // writes one page out of its words and marks the word "secret" as one to be kept out of the
    // log. The given script follows inside an open text track, so it can begin with a page at
    // once.
    Open(R"(local V = setmetatable({}, {__index = function(_, name) return _G["Vidivuvi_" .. name] end})
            local function page(...)
              V.Dialogue_Page_Begin(false)
              for _, word in ipairs {...} do V.Dialogue_Word(word, word == "secret") end
              V.Dialogue_Page_End(false)
            end
            scene {hill, noon, cast = {you, milia}}
            V.Timeline_Block_Begin() V.Timeline_Track_Begin(Talk_TextTrackId) )" +
         script);
    // Leaves time for the stage to be set and for the first steps of the script to run.
    driver.Pass(1s);
  }
  void Tap() { driver.Tap(vec2(360, 640)); }
  // The whole text is in the label from the start and is uncovered character by character, so a
  // page is complete when as many are visible as it has.
  static bool IsTyping() { return Page().MaxVisibleCharacters() < Page().CharacterCount(); }

  Driver driver{HOUSE_ROOT};
  int finishes = 0;
};

TEST_F(Rehearsal, ATapCompletesThePageTheNextTurnsItAndTheLogKeepsNoSecret) {
  OpenOnStage(R"(V.Dialogue_SpeechRate(2) V.Dialogue_Speech("Milia") page("A long ", "secret", "line")
                 V.Dialogue_SpeechRate(0) V.Dialogue_Narration() page("quick", "", "ly") page("secret") page("last"))");
  // At rate 2 the first page is still being written after the second that OpenOnStage lets pass,
  // so the first tap has something to complete and does not turn the page.
  EXPECT_TRUE(IsTyping());
  Tap();
  driver.Pass(1s);
  EXPECT_EQ(Page().Text(), "A long secretline");
  EXPECT_FALSE(IsTyping());
  Tap();
  driver.Pass(1s);
  EXPECT_EQ(Page().Text(), "quickly") << "an empty word does not hold the page";
  // The page that is nothing but a secret needs no tap of its own and leaves no empty entry: after
  // this tap the log already ends with "last", and the next one finishes the story.
  Tap();
  driver.Pass(1s);
  EXPECT_EQ(StoryLog(), (Log{{"Milia", "A long line"}, {std::nullopt, "quickly"}, {std::nullopt, "last"}}));
  EXPECT_EQ(finishes, 0);
  Tap();
  driver.Pass(1s);
  EXPECT_EQ(finishes, 1);
  // Time stands still when the story is over, and must run again once another scene has taken its
  // place.
  EXPECT_EQ(Engine::Clock::Scale(), 0);
  Go(driver, "scene HomeScene\nwait HomeTopScreen");
  EXPECT_EQ(Engine::Clock::Scale(), 1);
}

TEST_F(Rehearsal, ThePlayersNameIsNoMarkup) {
  Go(driver, "set UserProfiles.Name <b>Al");
  Open(R"(scene {hill, noon, cast = {you}} narrate("{you}!", "{you}!"))");
  driver.WaitUntil("the page", [] { return FindObject<Talk::TypewriterEffect>() && !Page().Text().empty(); });
  // "<b>Al!" has six characters when it is taken literally. Read as markup, the tag would vanish
  // and leave the three of "Al!".
  EXPECT_EQ(Page().CharacterCount(), 6) << Page().Text();
}

TEST_F(Rehearsal, AutoModeCountsOnlyTheTimeInWhichTheStoryRuns) {
  OpenOnStage(R"(Talk_SetAutoModeWaitTime(3) page("one") page("two"))");
  // One second of the three counts before the log is opened. The log, the pause and the question
  // about skipping then each last 4 s, long enough to turn the page if their time were counted.
  Go(driver, "tap autoModeButton\nseconds 1\ntap openTalkLogButton\nseconds 4\ntap close\ntap pauseButon\nseconds 4");
  // Comes during the pause, and must not turn the page either: it is still "one" below.
  Tap();
  Go(driver, "away 1 minutes\nwait @Messages/ConfirmSkip\nseconds 4\ntap @Words/No\ngone @Messages/ConfirmSkip");
  EXPECT_EQ(Page().Text(), "one");
  // Together with the second before the interruptions this makes the 3 s of the waiting time, so
  // the page turns now.
  driver.Pass(2s);
  EXPECT_EQ(Page().Text(), "two");
  // The mode is switched off again; five seconds are more than the waiting time, yet the last page
  // must stay.
  Go(driver, "tap autoModeButton\nseconds 5");
  EXPECT_EQ(finishes, 0);
}

TEST_F(Rehearsal, WorkTakesItsTimeAndWhatIsSkippedComesToTheSameEnd) {
  OpenOnStage(R"(V.Dialogue_Page_Begin(true) V.Signal_Receive("go") page("signalled")
                 V.Timeline_Track_Begin("gaze") V.Puppet_LookAt(milia.id, 0, 0, 0) V.Puppet_LookAt(milia.id, 1, -2, 8) V.Signal_Send("go")
                 V.Timeline_Track_Begin("face") V.Puppet_Mouth(milia.id, {Sad = 1}, 0) V.Puppet_Mouth(milia.id, {Open = 1.7}, 9)
                 V.Timeline_Track_Begin("flow") V.WaitFor_Time(9) V.FlowLine_Start(FLOW_LINES, "Crane", "Ascend")
                 V.AudioPlayer_Play(SOUNDS, "bang", Talk_AudioTypeId.SE, 1)
                 V.AudioPlayer_Play(need(Asset.AudioLibrary, "soundassets/talk/warm.sheet.bytes"), "BGM", Talk_AudioTypeId.BGM, 0)
                 effectAt("actions/ef_sparkle_gold", 0, 0, 0, 1) V.WaitFor_Time(9) V.Effect_Stop(effects["actions/ef_sparkle_gold"]))");
  // The last in the list is milia, whom the script moves.
  const auto gaze = Engine::FindObjects<Animations::LookAtController>().back();
  const auto face = gaze->GetComponent<Animations::FacialController>();
  const auto effect = FindObject<Talk::EffectPlayer>();
  const float before = gaze->LookAt().x;
  driver.Pass(2s);
  // Her gaze goes from 0 to 1 in 8 s, which is 0.125 a second and so 0.25 in these two.
  EXPECT_NEAR(gaze->LookAt().x - before, 0.25f, 0.01f);
  EXPECT_TRUE(effect->IsPlaying());
  EXPECT_EQ(Page().Text(), "");

  // The text waits for a signal that the gaze sends after its 8 s. The tap skips the time that is
  // left, and the other tracks must arrive at their ends as well, within two frames.
  Tap();
  driver.Frames(2);
  EXPECT_EQ(Page().Text(), "signalled");
  // The script asked for -2 and gets -1, and the mouth's 1.7 below becomes 1: the values are held
  // within their range after a skip too.
  EXPECT_EQ(gaze->LookAt(), vec2(1, -1));
  EXPECT_EQ(face->GetBlendParameter(face->Mouth().ParameterId("Open")), 1);
  EXPECT_EQ(face->GetBlendParameter(face->Mouth().ParameterId("Sad")), 0);
  EXPECT_FLOAT_EQ(FindObject<Talk::FlowLineController>()->FindMovingPoint("Crane")->Position().y, 4);
  EXPECT_FALSE(effect->IsPlaying());
  EXPECT_EQ(Engine::Audio::Log().back().Cue, "BGM");
  // The bang belongs to the stretch that was skipped and would come late, so it is not played at
  // all. The music is started nevertheless, because it is to be heard from there on.
  EXPECT_EQ(std::ranges::count(Engine::Audio::Log(), "bang", &Engine::Audio::Entry::Cue), 0);
}

TEST_F(Rehearsal, HeroesBlinkAndTurnTheirHeadsToEachOther) {
  OpenOnStage(R"(V.Puppet_LookAtTarget(milia.id, you.id, 0.2) page("well?"))");
  // Relies on the heads coming in the order of the cast: heads[0] is you and heads[1] is milia.
  const auto heads = Engine::FindObjects<Animations::LookAtController>();
  EXPECT_GT(heads[1]->LookAt().x, 0.5f) << "he stands to her right";
  EXPECT_GT(heads[1]->GetLookAtDirection(heads[0]->EyePosition()).z, 0.9f);
  const auto face = heads[1]->GetComponent<Animations::FacialController>();
  // Waited for in this order, so that a blink has to begin and also to end with the eyes at rest
  // again.
  for (const char* state : {"Idle", "Blink", "Idle"})
    driver.WaitUntil(
        state, [&] { return face->GetCurrentAnimatorStateInfo(face->Eye().LayerIndex).Is(Engine::NameId(state)); }, 6s);
}

TEST_F(Rehearsal, AStepThatNamesNothingIsLeftOut) {
  driver.AllowInLog("is left out");
  // Each of these steps names a puppet, place, motion or sound that is not there, or gives nothing
  // at all. The page at the end shows that the track runs on past them.
  OpenOnStage(R"(V.Location_BindToPuppet(set.location, "Nothing", "ghost") V.Location_BindToPuppet("nowhere", "Camera", "lost")
                 V.Puppet_BindAsset(you.assets.FacialAnimatorController, "nobody")
                 V.Puppet_Translate("ghost", 1, 2, 3) V.Puppet_SetActive("lost", true) V.Puppet_LookAt(set.camera, 1, 1, 1)
                 V.Puppet_PlayAnimation(you.id, "", "Cartwheel", 0) V.Puppet_PlayAnimation(set.camera, "", "Idle", 0)
                 V.Puppet_PlayEyeAnimation(you.id, "Wink") V.Puppet_Attach(you.id, "Head", you.id) V.Effect_Play(you.id)
                 V.FlowLine_Start(FLOW_LINES, "Crane", "Swoop") V.FlowLine_Bind("none", you.id, "Sky") V.Location_SetLocationActive("x", true)
                 V.AudioPlayer_Play("none", "BGM", 0, 0) V.Dialogue_Choose(nil, {}) V.Signal_Send(nil) V.Signal_Receive(nil)
                 page("still here"))");
  EXPECT_EQ(Page().Text(), "still here");
}

TEST_F(Rehearsal, AStoryThatCannotBePlayedIsNotCountedAndLeadsToTheTitle) {
  const std::pair<const char*, const char*> cases[] = {
      {"\nmilia(calm, 'Where am I?', 'ここは？')", "story 1001, line 2: Milia is not on the stage"},
      {"Vidivuvi_RegisterAsset(0, '../../etc/passwd')", "there is no bundle ../../etc/passwd"},
      {"Vidivuvi_ConditionalBranch_Begin(1, function() error('late') end) Vidivuvi_Timeline_Block_Begin()", "story 1001, line 1: late"},
      {nullptr, "there is no bundle storyassets/talkscripts/00000999.lua.txt"},
  };
  for (const auto& [script, told] : cases) {
    SCOPED_TRACE(told);
    driver.AllowInLog(told);
    script ? Open(script) : OpenStory(driver, 999, [this] { ++finishes; });
    Go(driver, "wait @Messages/StoryFailed\nback\nwait TitleScreen");
  }
  // The finish callback is what would count a story as played, so a failed one must never reach
  // it.
  EXPECT_EQ(finishes, 0);
}

}  // namespace
}  // namespace Radez::QV::Roads
