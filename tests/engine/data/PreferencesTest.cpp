/*
 * Checks how key-value settings survive the loss of the process: when they reach the disk, how
 * their types are kept apart, and what happens with an unreadable file or a refusing disk. Each
 * test works in temporary folders, and Restart plays the next process by resetting the singles and
 * pointing Folders at the same paths. Whatever has not been written to preferences.json by then is
 * lost.
 */
#include "engine/data/Preferences.h"

#include <gmock/gmock.h>

#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "tests/support/TemporaryFolders.h"

namespace Engine {
namespace {

class PreferencesTest : public testing::Test {
protected:
  // The process dies without a word, and another one begins.
  void Restart() {
    // Taken before the reset, so that the next process can be pointed at the same files.
    const Path data = Folders::Data(), cache = Folders::Cache();
    ResetSingles();
    Folders::Use(data, cache);
  }

  TemporaryFolders folders;
  // Asks Folders only after the member above is constructed, so the order of these two matters.
  const Path file = Folders::Data() / "preferences.json";
};

TEST_F(PreferencesTest, OutliveTheProcessOnceTheyAreFlushedOrASecondOld) {
  Preferences::Set("number", -7);
  Preferences::Set("rate", 2.0f);
  Preferences::Set("text", "é\n\"");
  Preferences::Set("zero", 0);
  Preferences::Flush();
  EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
  // Comes after the flush and no frame runs, so the restart loses it and -7 is read back.
  Preferences::Set("number", 8);
  Restart();
  EXPECT_EQ(Preferences::GetInt("number"), -7);
  EXPECT_EQ(Preferences::GetFloat("rate"), 2);
  EXPECT_EQ(Preferences::GetString("text"), "é\n\"");
  EXPECT_TRUE(Preferences::Has("zero"));

  Preferences::Set("number", 9);
  // Later changes do not put it off.
  for (int frame = 0; frame < 11; ++frame) {
    // Eleven steps of 100 ms make 1.1 s, so number is saved although text changes in each frame.
    Preferences::Set("text", std::to_string(frame));
    FrameLoop::Step(100ms);
  }
  Restart();
  EXPECT_EQ(Preferences::GetInt("number"), 9);
  Preferences::DeleteAll();
  Preferences::Flush();
  Restart();
  EXPECT_FALSE(Preferences::Has("number"));
}

TEST_F(PreferencesTest, GiveTheFallbackForWhatIsMissingOrOfAnotherType) {
  Preferences::Set("text", "5");
  Preferences::Set("number", 5);
  // Nothing is converted: the text "5" is no int, and the int 5 is no float.
  EXPECT_EQ(Preferences::GetInt("text", 3), 3);
  EXPECT_EQ(Preferences::GetFloat("number", 0.5f), 0.5f);
  EXPECT_EQ(Preferences::GetString("number"), "");
  EXPECT_EQ(Preferences::FindString("none"), std::nullopt);
  Preferences::Set("number", "now a text");
  EXPECT_EQ(Preferences::GetString("number"), "now a text");
  Preferences::Delete("number");
  EXPECT_FALSE(Preferences::Has("number"));
}

TEST_F(PreferencesTest, ABrokenFileIsSetAsideAndItsSecretsAreNotLogged) {
  // An object cut short, valid JSON that is no object, and an empty file all count as broken.
  for (const char* broken : {R"({"token":"secret)", R"(["secret"])", ""}) {
    WriteFile(file, broken);
    Log::Recording recording;
    EXPECT_FALSE(Preferences::Has("token"));
    const auto entries = recording.Take();
    ASSERT_EQ(entries.size(), 1u);
    EXPECT_THAT(entries[0].Text, testing::Not(testing::HasSubstr("secret")));
    EXPECT_EQ(ReadText(file.native() + ".broken"), broken);
    Preferences::Set("number", 1);
    Preferences::Flush();
    EXPECT_EQ(ReadText(file), R"({"number":1})");
    Restart();
  }
}

TEST_F(PreferencesTest, AreSavedLaterWhenTheDiskRefuses) {
  WriteFile(Folders::Data(), "a file where the folder should be");
  Log::Recording recording;
  Preferences::Set("number", 1);
  Preferences::Flush();
  EXPECT_EQ(recording.Take().size(), 1u);
  DeleteIfThere(Folders::Data());
  // No further Set or Flush follows: the frames alone bring the second attempt.
  FrameLoop::Steps(35);
  EXPECT_EQ(ReadText(file), R"({"number":1})");
}

}  // namespace
}  // namespace Engine
