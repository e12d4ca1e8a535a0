/*
 * Checks how labels parse markup, break lines and build their meshes. The fixture has a label of
 * 400 by 100 units at font size 20, so that a full-width letter takes 20 units and distances can
 * be counted in letters. Line breaking is tested on TextLayout directly, the rest through the
 * label: its character count, vertices, colours, links and text. Each test sets a text and reads
 * the result after every change.
 */
#include "engine/ui/Label.h"

#include <gtest/gtest.h>

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/ui/Screen.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Stage.h"

namespace Engine {
namespace {

class Labels : public testing::Test {
protected:
  Labels() {
    label = stage.Place("label", vec2(0), vec2(400, 100))->AddComponent<Label>();
    label->SetFontSize(20);
  }
  // The texts of the lines.
  std::string Lines(const std::string& text, float letters) {
    RichText::Text parsed;
    RichText::Parse(text, false, parsed);
    TextLayout layout;
    layout.Make(parsed, {}, Label::Letters(), {.FontSize = 20, .Width = letters * 20});
    std::string lines;
    for (const TextLayout::Line& line : layout.Lines()) {
      if (!lines.empty()) lines += "|";
      // Cutting goes by code points, since a Japanese letter takes several bytes. The line is what
      // its end's prefix has beyond its beginning's.
      const std::string_view all = FirstCodePoints(text, line.End), before = FirstCodePoints(text, line.Begin);
      lines += all.substr(before.size());
    }
    return lines;
  }

  Stage stage;
  Ref<Label> label;
};

TEST_F(Labels, CountWhatIsLaidOut) {
  struct Case {
    const char* text;
    int count;
  };
  // A line break and a sprite count as one character each, a tag as none. What is not understood
  // is plain text: in the last case font and size=x count with their brackets, while the stray
  // closing tag counts nothing.
  const Case cases[] = {
      {"", 0},
      {"かな", 2},
      {"a b<br>c\nd", 7},
      {"<color=#ff0000>赤</color><b><i>太</i></b><size=30>大</size>", 3},
      {"<sprite name=\"x\", color=#11223344> <link=\"id\">here</link>", 6},
      {"<sprite name=\"x\">x<sprite name=\"x\", color=#RRGGBBAA>", 36},  // no colour, so no markup
      {"a<lt>b>c <font> </b> <size=x> <", 24},
  };
  Log::Recording log;
  for (const Case& each : cases) {
    label->SetLiteral(false);
    label->SetText(each.text);
    EXPECT_EQ(label->CharacterCount(), each.count) << each.text;
    // Taken literally, the markup counts letter by letter as well.
    label->SetLiteral(true);
    EXPECT_EQ(label->CharacterCount(), CountCodePoints(each.text)) << each.text;
  }
  RichText::Text text;
  // Escaped, the tag survives as the letters it is written with: three for the tag and one for the
  // x.
  RichText::Parse(RichText::Escape("<b>x"), false, text);
  EXPECT_EQ(text.Letters.size(), 4u);
  EXPECT_EQ(text.Letters.front().Character, U'<');
}

TEST_F(Labels, BreakLinesAsReadersExpect) {
  struct Case {
    const char* text;
    float letters;
    const char* lines;
  };
  // A line break stays at the end of the line it closes, so a text that ends with one has an empty
  // last line. Latin letters are narrower than the full-width ones, which is why ten of them fit
  // into a width of 5.
  const Case cases[] = {
      {"漢字漢字漢字", 4, "漢字漢字|漢字"},
      {"漢字漢字。漢字", 4, "漢字漢|字。漢字"},  // no line begins with a full stop,
      {"漢字漢ちょっと", 4, "漢字漢|ちょっと"},  // nor with a small letter,
      {"漢字漢「字」", 4, "漢字漢|「字」"},      // none ends with a bracket
      {"漢字\n\n漢字\n", 4, "漢字\n|\n|漢字\n|"},
      {"the quick brown fox", 5, "the quick |brown fox"},
      {"Extraordinary", 3, "Extra|ordin|ary"},
      // A phrase stays whole unless that leaves hardly anything on the line before it,
      {"ここの水を飲んだザデゼデは、マナを多くためこみます。", 20, "ここの水を飲んだザデゼデは、マナを|多くためこみます。"},
      {"ついてきて！道はだいたいわかる。", 13, "ついてきて！|道はだいたいわかる。"},
      {"水の漢字漢字漢字漢", 8, "水の漢字漢字漢字|漢"},
      // nothing is left alone on the last line,
      {"水を飲んだ鳥は、水を多くためこみます。", 17, "水を飲んだ鳥は、水を|多くためこみます。"},
      {"赤のヒーローによくなじむ経験のしずく。\n次", 16, "赤のヒーローによくなじむ|経験のしずく。\n|次"},
      {"see where to find it.", 8.5f, "see where to |find it."},
      {"漢字漢字漢字の。", 7, "漢字漢字漢字|の。"},  // unless nobody would pause before it
  };
  for (const Case& each : cases) EXPECT_EQ(Lines(each.text, each.letters), each.lines);
}

TEST_F(Labels, TypeLetterByLetter) {
  Log::Recording log;
  label->SetText("一二三四五<sprite name=\"none\">六");
  // A copy, because the label builds its mesh anew below.
  const std::vector<Picture::Vertex> all = label->Mesh().Vertices();
  EXPECT_EQ(all.size(), 6 * 4u) << "an unknown sprite leaves a gap";
  EXPECT_EQ(log.Take().size(), 1u);
  // The sixth character is the missing sprite, which has no quad, so showing 6 gives the same five
  // quads as showing 5.
  for (const int count : {0, 2, 6}) {
    label->SetMaxVisibleCharacters(count);
    const auto& some = label->Mesh().Vertices();
    ASSERT_EQ(some.size(), std::min(count, 5) * 4u);
    // Letters keep the places they have in the full text, so nothing jumps while it is typed.
    for (std::size_t i = 0; i < some.size(); ++i) EXPECT_EQ(some[i].position, all[i].position);
  }
  // With no limit a longer text shows whole: seven letters and the gap.
  label->SetMaxVisibleCharacters(std::numeric_limits<int>::max());
  label->SetText(label->Text() + "七");
  EXPECT_EQ(label->Mesh().Vertices().size(), 7 * 4u);
}

TEST_F(Labels, DrawOutlineAndUnderlayAsTheirStyleSays) {
  const auto assets = std::make_shared<AssetSet>();
  // The style's fields are set through its record, by name.
  const auto styled = [&](bool outline, bool underlay) {
    const Ref<TextStyle> style = assets->Add(std::make_unique<TextStyle>());
    const RecordType& fields = RecordTypeOf<TextStyle>();
    *static_cast<bool*>(fields.Find("hasOutline")->In(style.Get())) = outline;
    *static_cast<bool*>(fields.Find("hasUnderlay")->In(style.Get())) = underlay;
    return style;
  };
  label->SetText("字");
  label->SetStyle(styled(true, true));
  // Each channel is held between 0 and 1 and rounded to eight bits: 0.5 becomes 128 of 255 and 2
  // becomes 1. In the vertex, with red in the lowest byte, that reads ff00ff80.
  label->SetOutlineColor({0.5f, 2, 0});
  EXPECT_EQ(label->OutlineColor(), (Colour{128 / 255.0f, 1, 0})) << "eight bits a channel";
  const auto& vertices = label->Mesh().Vertices();
  // The layers are written from back to front, four vertices each, so the outline starts at 4 and
  // the letter at 8.
  ASSERT_EQ(vertices.size(), 3 * 4u) << "underlay, outline, letter";
  EXPECT_EQ(vertices[4].colour, 0xff00ff80u);
  EXPECT_EQ(vertices[8].colour, 0xffffffffu);
  label->SetStyle(styled(true, false));
  EXPECT_EQ(label->OutlineColor(), Colour::Black) << "a new style drops the label's own colour";
  EXPECT_EQ(label->Mesh().Vertices().size(), 2 * 4u);
}

TEST_F(Labels, FindTheLinkUnderTheFinger) {
  label->SetText("あ<link=\"news\">いう</link>え<br><link=\"more\">お</link>");
  // Takes a place in letters from the left and lines from the top. The label is centred, so its
  // top left corner is at -200 and 50, and a line is taken as 22 units high.
  const auto at = [&](float letters, float lines) {
    return label->LinkAt(Screen::FromCanvas(vec2(-200 + letters * 20, 50 - lines * 22))).value_or("none");
  };
  EXPECT_EQ(at(0.5f, 0.5f), "none");
  EXPECT_EQ(at(2.5f, 0.5f), "news");
  EXPECT_EQ(at(3.5f, 0.5f), "none");
  EXPECT_EQ(at(0.5f, 1.5f), "more");
  EXPECT_EQ(at(0.5f, 2.5f), "none");
}

TEST_F(Labels, ShrinkIntoTheirRectangleWhenTheyMay) {
  label->SetWrap(false);
  label->SetText("A rather long name of a hero, which nobody expected here");
  // From the first letter's left edge to the last one's right, as the mesh has them.
  const auto width = [&] { return label->Mesh().Vertices().back().position.x - label->Mesh().Vertices().front().position.x; };
  EXPECT_GT(width(), 400);
  // Allowed down to size 8, the text shrinks until it fits into 400 units. The lower bound of 370
  // shows that it shrinks no further than needed.
  label->SetSmallestFontSize(8);
  EXPECT_LT(width(), 401);
  EXPECT_GT(width(), 370);

  // Even its smallest letters are too wide: what a player has written is cut off.
  label->SetSmallestFontSize(label->FontSize() - 1);
  EXPECT_GT(width(), 401);
  label->SetLiteral(true);
  EXPECT_LT(width(), 401);
  EXPECT_GT(width(), 370);
}

TEST_F(Labels, SayWhatTheTermMeansThatContentWrote) {
  ContentFolder folder;
  folder.Write("texts/en.yaml", "Words/Start: Start");
  folder.Write("templates/Start.yaml", "name: Start\ncomponents: [{Label: {text: Words/Start}}]");
  // The files are written first, so that the language finds its texts.
  Localization::Use("en");
  const Ref<Label> original = BuiltIn::Load<Label>("Start");
  // The copy gets the translation while the original keeps the term, which is why a literal copy
  // made later still says Words/Start.
  EXPECT_EQ(Instantiate(original)->Text(), "Start");
  original->SetLiteral(true);
  EXPECT_EQ(Instantiate(original)->Text(), "Words/Start");
}

}  // namespace
}  // namespace Engine
