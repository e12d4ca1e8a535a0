/*
 * Checks how terms from the content's text files become texts of the chosen language, with one
 * text for every language or one for each, and what stands in for a missing one.
 */
#include "engine/data/Localization.h"

#include <gtest/gtest.h>

#include "engine/data/Log.h"
#include "tests/support/ContentFolder.h"

namespace Engine {
namespace {

TEST(Localization, TermsBecomeTextsOfTheLanguageInUse) {
  ContentFolder folder;
  folder.Write("texts/words.yaml", "Words/Level_Short: Lv. {0}\nWords/Nothing: ''\nWords/Number: 0012");
  folder.Write("texts/title.yaml", "Words/Start: {en: Start, ja: はじめる}");
  // Before a language is chosen the term itself comes back.
  EXPECT_EQ(Localize("Words/Start"), "Words/Start");
  Localization::Use("ja");
  EXPECT_EQ(Localize("Words/Start"), "はじめる");
  Localization::Use("fr");
  EXPECT_EQ(Localization::Language(), "en");
  EXPECT_EQ(Localize("Words/Level_Short", 12), "Lv. 12");
  EXPECT_EQ(Localize("Words/Number"), "0012");
  Log::Recording log;
  EXPECT_EQ(Localize("Words/Nothing") + Localize(""), "");
  EXPECT_EQ(Localize("Words/Missing") + Localize("Words/Missing"), "Words/MissingWords/Missing");
  // The missing term was asked for twice but logged once. The empty text and the empty term are no
  // mistakes and log nothing.
  EXPECT_EQ(log.Take().size(), 1u);

  folder.Write("texts/title.yaml", "Words/Start: {en: Start}");
  // The file no longer has a Japanese text for the term, and choosing the language again notices
  // it.
  EXPECT_THROW(Localization::Use("ja"), FormatError);
}

}  // namespace
}  // namespace Engine
