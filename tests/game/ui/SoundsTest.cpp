/*
 * Checks how cue sheets are kept by name and how the game's sounds are played, stopped and held
 * through them. CueSheetManager holds the sheets, packages and the system sheets add to it, and
 * Play looks up a sheet by name and returns a Playback whose status tells what became of the
 * sound. A sound that cannot be played has the status Removed and raises no error. The system
 * sheets are there only after PrepareSounds, so the tests of the game's sounds call it first.
 */
#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "engine/data/Log.h"
#include "game/app/sound/SharedSoundSource.h"
#include "game/app/sound/SoundConfiguration.h"
#include "game/ui/media/CueSheetManager.h"
#include "game/ui/media/CueSheetPackage.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"
#include "tests/support/SoundSheets.h"

namespace Radez::QV::Media {
namespace {

using Engine::PlaybackStatus;
using Engine::SheetOf;

TEST(CueSheets, AreLoadedOnceAndLeaveWithTheirSceneUnlessTheyArePersistent) {
  const auto first = CueSheetManager::AddCueSheet("scene", SheetOf({"a"}));
  // The name decides: a second sheet under a name in use is ignored and the first is returned.
  EXPECT_EQ(CueSheetManager::AddCueSheet("scene", SheetOf({"b"})), first);
  EXPECT_EQ(CueSheetManager::GetCueSheet("scene"), first);
  // The mark for keeping holds whichever call sets it. A later call without it does not take it
  // away, and a later call with it adds it to a sheet already loaded.
  CueSheetManager::AddCueSheet("kept", SheetOf({}), true);
  CueSheetManager::AddCueSheet("kept", SheetOf({}), false);
  CueSheetManager::AddCueSheet("kept later", SheetOf({}), false);
  CueSheetManager::AddCueSheet("kept later", SheetOf({}), true);

  CueSheetManager::ClearCueSheets();
  // Both places are asked, because a sheet forgotten by the manager but still held by the audio
  // engine would stay in memory.
  EXPECT_FALSE(CueSheetManager::GetCueSheet("scene") || Engine::Audio::FindCueSheet("scene"));
  EXPECT_TRUE(CueSheetManager::GetCueSheet("kept") && CueSheetManager::GetCueSheet("kept later"));
  EXPECT_FALSE(CueSheetManager::RemoveCueSheet("scene"));
  EXPECT_TRUE(CueSheetManager::RemoveCueSheet("kept"));
  // With true the persistent ones go as well.
  CueSheetManager::ClearCueSheets(true);
  EXPECT_FALSE(CueSheetManager::GetCueSheet("kept later") || Engine::Audio::FindCueSheet("kept later"));
}

TEST(CueSheets, ThatAreDamagedOrMissingAreSilentAndCanBeAddedLater) {
  const Engine::Log::Recording log;
  // Three bytes are no sheet. A failed attempt must not occupy the name, or the good sheet added
  // below would be ignored as a second one.
  EXPECT_FALSE(CueSheetManager::AddCueSheet("sheet", Engine::Bytes(3)));
  EXPECT_FALSE(CueSheetManager::AddCueSheet("sheet", "no such file", ""));
  EXPECT_FALSE(CueSheetManager::GetCueSheet("sheet"));
  const auto source = Engine::NewObject("source")->AddComponent<Engine::SoundSource>();
  EXPECT_EQ(Play(source, "sheet", "a").Status(), PlaybackStatus::Removed);
  CueSheetManager::AddCueSheet("sheet", SheetOf({"a"}));
  EXPECT_EQ(Play(source, "sheet", "a").Status(), PlaybackStatus::Playing);
}

TEST(CueSheets, OfAPackageAreFoundByTheirTags) {
  Engine::ContentFolder content;
  content.Write("resources/voice_7.sheet.bytes", Engine::AsText(SheetOf({"005"})));
  CueSheetPackage package;
  package.CueSheets = {{"cv", Engine::BuiltIn::Load<Engine::DataFile>("voice_7.sheet")}, {"weapon", {}}};
  const auto sheets = package.AddCueSheets();
  // "weapon" has no file and is left out of the result. The result is keyed by tag, "cv", while
  // the manager knows the same sheet by its file's name.
  ASSERT_EQ(sheets.size(), 1u);
  EXPECT_EQ(sheets.at("cv"), CueSheetManager::GetCueSheet("voice_7.sheet"));
}

class GameSounds : public testing::Test {
protected:
  // The content folder is a member and so already exists when the constructor's body writes the
  // sheets.
  GameSounds() { Engine::WriteSystemSheets({"BGM_004", "SE_0004"}); }
  Engine::ContentFolder content;
};

TEST_F(GameSounds, AreSilentBeforeTheBootAndThereAfterIt) {
  EXPECT_EQ(PlayBuiltin("SE_0004").Status(), PlaybackStatus::Removed);
  // Nothing plays yet; the call only has to return without harm.
  SendStopAll(SharedSoundSource::Instance());
  Media::PrepareSounds();
  EXPECT_TRUE(SoundConfiguration::IsRegistered());
  // The end of a scene clears what belongs to it, and the system sheets checked below must survive
  // that.
  Media::EndSceneSounds();
  EXPECT_EQ(SystemCueSheets::SmithNpcSystemCv()->Name(), "ch_0011_system_cv.sheet");
  EXPECT_EQ(SystemCueSheets::ArenaNpcSystemCv()->Name(), "ch_0012_system_cv.sheet");
  EXPECT_EQ(Play(SystemCueSheets::Battle()->Name(), "SE_028").Status(), PlaybackStatus::Playing);
  EXPECT_EQ(PlayBuiltin("SE_0004").Status(), PlaybackStatus::Playing);
}

TEST_F(GameSounds, LeaveASourceAsItWasSet) {
  Media::PrepareSounds();
  const Ref<Engine::SoundSource> source = SharedSoundSource::Instance();
  source->SetCueSheet("own");
  source->SetCueName("BGM_004");
  source->SetLoop(true);
  // The shared source is used for this sound, yet its own sheet, cue and loop setting must be the
  // same afterwards. With the loop taken over, the effect would go on without end.
  const Engine::Playback sound = PlayBuiltin("SE_0004");
  EXPECT_EQ(Engine::Audio::Log().back().Cue, "SE_0004");
  SendStopAll(source);
  EXPECT_EQ(sound.Status(), PlaybackStatus::Removed);
  EXPECT_TRUE(source->Loop());
  EXPECT_EQ(source->CueSheet() + "/" + source->CueName(), "own/BGM_004");
}

TEST_F(GameSounds, OfTheGamesTimeAreHeldWhileItIsPaused) {
  Media::PrepareSounds();
  const Engine::Playback sound = PlayBuiltin("SE_0004");
  SoundUtility::OnGamePaused(true);
  // Twenty steps of 0.1 s are 2 s, more than the sound lasts. After the pause 1.1 s are enough to
  // end it, so the paused time was not counted.
  Engine::FrameLoop::Steps(20, Seconds(0.1));
  EXPECT_EQ(sound.Status(), PlaybackStatus::Playing);
  SoundUtility::OnGamePaused(false);
  Engine::FrameLoop::Steps(11, Seconds(0.1));
  EXPECT_EQ(sound.Status(), PlaybackStatus::Removed);
}

TEST(SharedSource, OfLaterTakesThePlaceOfTheFirst) {
  const auto first = Engine::NewObject("first"), second = Engine::NewObject("second");
  first->AddComponent<SharedSoundSource>();
  const auto later = second->AddComponent<SharedSoundSource>();
  // The first is destroyed after the second has taken over. Its leaving must not clear the
  // instance, which belongs to the later one by now.
  Engine::Destroy(first);
  Engine::FrameLoop::Step();
  EXPECT_EQ(SharedSoundSource::Instance(), later);
  Engine::Destroy(second);
  Engine::FrameLoop::Step();
  EXPECT_FALSE(SharedSoundSource::Instance());
}

}  // namespace
}  // namespace Radez::QV::Media
