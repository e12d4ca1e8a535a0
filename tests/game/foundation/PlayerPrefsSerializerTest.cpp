/*
 * Checks that stored settings win over defaults whatever their value, how types convert into one
 * another, and that the keys carry the game's prefix.
 */
#include "game/foundation/PlayerPrefsSerializer.h"

#include <gtest/gtest.h>

#include "engine/data/Preferences.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Serialization {
namespace {

using Prefs = PlayerPrefsSerializer;

TEST(PlayerPrefs, GiveTheDefaultOnlyWhenThereIsNoEntry) {
  const Engine::TemporaryFolders folders;
  EXPECT_TRUE(Prefs::GetBoolOrDefault("a", true));
  EXPECT_EQ(Prefs::GetStringOrDefault("a", std::nullopt), std::nullopt);
  EXPECT_EQ(Prefs::GetString("a"), "");
  // A stored 0 is an entry and beats the default of true.
  Prefs::SetInt("a", 0);
  EXPECT_FALSE(Prefs::GetBoolOrDefault("a", true));
  Prefs::SetInt("a", 7);
  // A number other than 0 such as 7 reads as true, while true itself is stored as 1.
  EXPECT_TRUE(Prefs::GetBool("a"));
  Prefs::SetBool("a", true);
  EXPECT_EQ(Prefs::GetIntOrDefault("a", 5), 1);
  // An empty text is an entry too, unlike a missing one.
  Prefs::SetString("b", "");
  EXPECT_EQ(Prefs::GetStringOrDefault("b", "x"), "");
  Prefs::DeleteKey("a");
  EXPECT_FALSE(Prefs::HasKey("a"));
  EXPECT_TRUE(Prefs::HasKey("b"));
}

TEST(PlayerPrefs, StandUnderThePrefixOfTheGame) {
  const Engine::TemporaryFolders folders;
  Prefs::SetString("AssetBundle.Key", "k");
  EXPECT_EQ(Engine::Preferences::GetString("Radez.QV.AssetBundle.Key"), "k");
  // Written without the prefix, this key is invisible to the game's own settings.
  Engine::Preferences::Set("Home.FinishedTime", "1");
  EXPECT_FALSE(Prefs::HasKey("Home.FinishedTime"));
}

}  // namespace
}  // namespace Radez::QV::Serialization
