// From a script to the order in which its events are played, without a stage.
#include "game/talk/script/TalkEngine.h"

#include <gtest/gtest.h>

namespace Radez::QV::Talk {
namespace {

using Steps::Dialogue;

// Words are written down as they are executed; one that ends in "..." holds its track until it is let go.
class Scripted : public testing::Test {
protected:
  // Each word is written down when its turn comes, held or not. A held one must be begun here, so
  // that its track waits until a test calls End on the kept pointer; a skipped one passes without
  // being held.
  Scripted() {
    broker.Receive<InteractiveEvent<Dialogue::Word>>()
        .Subscribe([this](const auto& word) {
          said += word.Arguments.Content + ' ';
          if (!word.Arguments.Content.ends_with("...") || word.IsSkipped().Value()) return;
          word.Begin();
          held[word.Arguments.Content] = &word;
        })
        .AddTo(subscriptions);
  }

  // Run turns the whole script into a timeline before anything plays, so an error in the script
  // itself is thrown from here, while one raised during play arrives as "error" in the text.
  void Play(const std::string& script) {
    story.Run(7, package, script);
    story.Timeline()
        .Play()
        .Subscribe([] {}, [this](const std::exception_ptr&) { said += "error"; }, [this] { said += "end"; })
        .AddTo(subscriptions);
  }
  // Uses an engine of its own and only runs the script without playing it, so it catches just the
  // errors of the first stage.
  std::string ErrorOf(const std::string& script) {
    TalkEngine failing(broker);
    try {
      failing.Run(7, package, script);
    } catch (const Engine::ScriptError& error) { return failing.Describe(error); }
    return "none";
  }

  // The order of these lines matters: fail stands on the third, and a test below expects that
  // number in its message.
  const std::string package =
      "say, block, track = Vidivuvi_Dialogue_Word, Vidivuvi_Timeline_Block_Begin, Vidivuvi_Timeline_Track_Begin\n"
      "when, otherwise = Vidivuvi_ConditionalBranch_Begin, Vidivuvi_ConditionalBranch_End\n"
      "function fail() error('broken') end\n";
  Broker broker;
  TalkEngine story{broker};
  std::string said;
  std::map<std::string, const IEvent*> held;
  // Declared last and so destroyed first, before the string and the map its callbacks write to.
  Subscriptions subscriptions;
};

// The number 1 and the text "1" name two tracks: "e" is said while "c..." still holds the other.
// Ending "c..." frees only "d"; "f" waits until "a..." and the "b" behind it are through as well.
TEST_F(Scripted, TracksPlaySideBySideAndBlocksWaitForTheLongest) {
  Play(R"(say "a..." say "b" track(1) say "c..." say "d" track "1" say "e" block() say "f" track(nil) say "g")");
  EXPECT_EQ(said, "a... c... e ");
  held["c..."]->End();
  EXPECT_EQ(said, "a... c... e d ");
  held["a..."]->End();
  EXPECT_EQ(said, "a... c... e d b f g end");
}

// The choice is made after the script has run, so the functions can only see the 2 if they are
// called during play. The first compares it with 1 and fails, which also keeps the nested fail
// from being called. Returning 2 opens a block, while the inner 0 does not, though Lua counts 0 as
// true. The opening otherwise() has nothing to close and does no harm.
TEST_F(Scripted, BranchesAreAskedWhenTheirBlockIsReached) {
  Play(R"(otherwise() say "asking..."
          when("key", function(answer) return answer == 1 end) block() say "one"
            when("key", fail) block() say "never" otherwise()
          otherwise()
          when("key", function(answer) return answer end) block() say "two"
            when(nil, function() return 0 end) block() say "zero" otherwise()
          otherwise()
          block() say "both"
          when("key", fail) block() say "lost")");
  story.SetChoice(Steps::Id(std::string("key")), 2);
  held["asking..."]->End();
  EXPECT_EQ(said, "asking... two both error");
}

TEST_F(Scripted, ASkipEndsAtThePagesEndAndAPauseAtTheFirstThatTakesIt) {
  Play(R"(say "a..." say "b..." Vidivuvi_Dialogue_Page_End(false) say "c...")");
  const Track& track = story.Timeline().RunningBlock()->Tracks().begin()->second;
  track.Pause(true);
  EXPECT_TRUE(held["a..."]->IsPaused().Value());
  // The skip passes over "b...", which is therefore not held, and is used up at the page's end, so
  // "c..." holds again. The pause went to "a..." and does not reach "c...".
  track.Skip();
  held["a..."]->End();
  EXPECT_FALSE(held.contains("b..."));
  ASSERT_TRUE(held.contains("c..."));
  EXPECT_FALSE(held["c..."]->IsPaused().Value());
}

// The first loop fills one block with steps, the second makes 9000 blocks. If each finished step
// called the next from within itself, the stack would grow with their number.
TEST_F(Scripted, ALongRunOfStepsThatTakeNoTimeDoesNotGoDeeper) {
  Play("for i = 1, 9000 do Vidivuvi_Signal_Reset() end for i = 1, 9000 do block() Vidivuvi_Signal_Reset() end");
  EXPECT_EQ(said, "end");
}

TEST_F(Scripted, ArgumentsBecomeRecords) {
  Steps::BlendParameters looks;
  broker.Receive<Steps::Puppet::Mouth>().Subscribe([&](const auto& mouth) { looks = mouth.Parameters; }).AddTo(subscriptions);
  // Only Open survives from the table: 0.3 and 0.4 have no name and "much" is no number. FlowLine
  // is registered twice but kept once, and the story's number 7 ends up in the lower-cased path.
  Play(R"(Vidivuvi_Puppet_Mouth(1, {0.3, 0.4, Open = 0.5, Sad = "much"}, 0)
          for _, kind in ipairs {"FlowLine", "FlowLine", "Effect"} do
            Vidivuvi_RegisterAsset(Talk_AssetTypeId[kind], QV_AssetNameGenerator_Effect("Ring_" .. TALK_STORY_CODE))
          end
          assert(Tutorial_ShowUserContract == nil))");
  EXPECT_EQ(looks, (Steps::BlendParameters{{"Open", 0.5f}}));
  const std::string name = "artassets/effects/quelms/ring_7.quelm";
  EXPECT_EQ(story.AssetRegistrations(), (std::vector<Steps::RegisterAsset>{{6, name}, {7, name}}));
}

TEST_F(Scripted, AFailureNamesTheStoryAndItsOwnLine) {
  // Only the beginning is compared, as the rest may be Lua's own wording. An error inside the
  // package is told with the story's line first. The endless loop ends at a limit on steps, which
  // must still leave room for the 27000 calls of the long run above.
  const std::pair<const char*, const char*> cases[] = {
      {"say 'a'\nnothing()", "story 7, line 2: attempt to call"},
      {"\n\nVidivuvi_Dialogue_Choose(1, 'yes')", "story 7, line 3: argument 2 of Vidivuvi_Dialogue_Choose must be a list"},
      {"\nfail()", "story 7, line 2: broken (line 3 of the common package)"},
      {"\nfunction() {\n}", "story 7, line 2"},
      {"while true do Vidivuvi_Timeline_Block_End() end", "story 7, line 1: the story has too many steps"},
  };
  for (const auto& [script, told] : cases) EXPECT_TRUE(ErrorOf(script).starts_with(told)) << ErrorOf(script);
}

}  // namespace
}  // namespace Radez::QV::Talk
