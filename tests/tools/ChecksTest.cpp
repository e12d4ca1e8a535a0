// Mistakes that anybody may make in the game's own content, and what the packer says of them.
#include <gmock/gmock.h>

#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "game/battle/status/StatusModifierType.h"
#include "protocol/tables/Attacks.h"
#include "protocol/tables/Skills.h"
#include "tests/support/TemporaryFolders.h"
#include "tools/Packer.h"
#include "tools/Tables.h"
#include "tools/checks/Findings.h"

namespace Radez::QV::Tools {
namespace {

const Path gameContent = Path(HOUSE_ROOT) / "content";
constexpr const char* version =
#include "PackerVersion.inc"
    ;

struct Slip {
  std::string file, text, mistake, told;
};

class Checks : public testing::Test {
protected:
  Checks() {
    std::filesystem::create_directories(content);
    std::filesystem::copy(gameContent, content, std::filesystem::copy_options::recursive);
    // What lies packed in the house is not made again.
    std::filesystem::copy(Path(HOUSE_ROOT) / "build/content", packed, std::filesystem::copy_options::recursive);
  }
  // What stops the packer, if anything.
  std::string Pack() const {
    Engine::Log::Recording log;
    Engine::ResetSingles();  // as in a program of its own
    try {
      EXPECT_THAT(Tools::Pack(content, packed, version).Problems, testing::IsEmpty());
      return "";
    } catch (const Engine::FormatError& mistake) { return mistake.what(); }
  }
  // All at once: those of one check are told together.
  void ExpectToBeTold(const std::vector<Slip>& slips) const {
    std::vector<std::string> lines;
    for (const Slip& slip : slips) {
      std::string text = Engine::ReadText(content / slip.file);
      const std::size_t place = text.find(slip.text);
      ASSERT_NE(place, std::string::npos) << slip.text;
      lines.push_back(std::to_string(1 + std::ranges::count(text.begin(), text.begin() + std::ptrdiff_t(place), '\n')));
      Engine::WriteFile(content / slip.file, text.replace(place, slip.text.size(), slip.mistake));
    }
    const std::string said = Pack();
    for (std::size_t i = 0; i < slips.size(); ++i) {
      const Slip& slip = slips[i];
      EXPECT_THAT(said, testing::HasSubstr(Engine::Format(slip.told, lines[i])));
      Engine::WriteFile(content / slip.file, Engine::ReadText(gameContent / slip.file));
    }
  }

  const Engine::TemporaryFolders folders;
  const Path content = Engine::Folders::Data() / "content", packed = Engine::Folders::Data() / "packed";
};

TEST_F(Checks, NameThePlaceOfEachMistake) {
  ASSERT_EQ(Pack(), "");
  ExpectToBeTold({
      {"scenes/HomeScene.yaml", "LoginBonusScreen, ", "",
       "scenes/HomeScene.yaml: LoginBonusScreen is not among the `screens` of HomeScene"},
      {"scenes/HomeScene.yaml", "Words/Town", "Wurds/Town", "shows Wurds/Town, which no file of texts/ has"},
      {"templates/quests/Screen.yaml", "tweenAnimation: screenUIRoot", "tweenAnimation: root",
       "templates/quests/Screen.yaml:5: inwardTweens.tweenAnimation of TweenGroup in Screen/tweenGroup finds no root"},
      {"scenes/HomeScene.yaml", "name: townButton", "name: townButon", "HomeTopScreen finds nothing; is it this townButon?"},
  });
  ExpectToBeTold(
      {{"maps/VillagePath.yaml", "Maps/FirstWalk", "Maps/FirstWlk", "maps/VillagePath.yaml:{0}: no file of texts/ has Maps/FirstWlk"}});
  const Path source = content.parent_path() / "game/Inn.cpp";
  Engine::WriteFile(source, "// The inn.\nconst std::string sign = Localize(\"Words/Inm\");\n");
  EXPECT_THAT(Pack(), testing::HasSubstr("game/Inn.cpp:2: no file of texts/ has Words/Inm"));
  std::filesystem::remove(source);
  Engine::WriteFile(content / "texts/inn.yaml", "Words/Inn: {en: Inn}\n");
  EXPECT_EQ(Pack(), "texts/inn.yaml:1: this text has no ja");  // and no word of the scenes, which then have no texts at all
  std::filesystem::remove(content / "texts/inn.yaml");
  ExpectToBeTold({{"tables/Quests.yaml", "1, 2, 4, 1, 1, 1, 3, 15", "1, 2, 4, 1, 9, 1, 3, 15",
                   "tables/Quests.yaml:18: quest 110110101 names no map"}});
  ExpectToBeTold({
      {"heroes/rio.yaml", "speed:", "speed: -1 #", "heroes/rio.yaml: 10 Rio needs a MoveSpeed above 0"},
      {"tables/Quests.yaml", "[110110101, 1101101, 0", "[110110101, 1101101, 120210301",
       "tables/Quests.yaml:{0}: 110110101 First Walk can never be reached"},
      {"tables/Quests.yaml", "120210301, 4, 1006,", "120210301, 4, 1999,", "tables/Quests.yaml:{0}: 120210302 tells the story 1999"},
      {"heroes/sion.yaml", "stories: [2051,", "stories: [2999,", "heroes/sion.yaml: 51 tells the story 2999"},
      {"tables/SkillTexts.yaml", "[101, 101,", "[101, 102,", "tables/Skills.yaml:6: 101 Swallow Slash has no row in SkillTexts"},
      {"tables/PassiveSkillEffects.yaml", "[1121, 112,", "[1121, 111,", "tables/PassiveSkills.yaml:5: 112 does nothing"},
  });
  ExpectToBeTold({{"heroes/rio.yaml", "cost: 4", "cost: four", "heroes/rio.yaml:{0}: expected a whole number"}});
  const std::string road = "stories/road/", anotherPage = '"' + std::string(60, 'W') + '"';
  ExpectToBeTold({
      {road + "1001-a-lantern-goes-out.lua", "toto:enters()", "tooto:enters()", "1001-a-lantern-goes-out.lua:6: there is no tooto"},
      {road + "1002-what-the-warden-saw.lua", "music = \"", "music = \"x",
       "1002-what-the-warden-saw.lua:1: there is no soundassets/talk/x"},
      {"stories/heroes/2081-noa.lua", "\"I fought here once.", anotherPage + ", \"あ\") --",
       "2081-noa.lua:5: this is longer than its page"},
  });
  ExpectToBeTold({{road + "1001-a-lantern-goes-out.lua", "toto(waving,", "toto({gesture = 'Wavy'},",
                   "1001-a-lantern-goes-out.lua:7: Puppet::PlayAnimation is left out"}});
}

// A build that another start has begun puts a new program where this one lay.
TEST(Packer, GoesOnWhenItsFileIsReplaced) {
  const Path program = std::filesystem::read_symlink("/proc/self/exe"), kept = program.string() + ".kept";
  std::filesystem::create_hard_link(program, kept);
  std::filesystem::remove(program);
  EXPECT_NO_THROW(CheckRecipe("terms"));
  std::filesystem::rename(kept, program);
}

TEST(GameSkills, UseEveryRule) {
  std::set<int> modifiers, kindsOfHit, conditions;
  for (const auto& hit : ReadRows<Protocol::SkillCollider>(gameContent)) {
    modifiers.insert(hit.SmType);
    kindsOfHit.insert(hit.HitType);
  }
  for (const auto& skill : ReadRows<Protocol::PassiveSkill>(gameContent)) conditions.insert(skill.LimitConditionType);
  for (const auto& effect : ReadRows<Protocol::PassiveSkillEffect>(gameContent)) modifiers.insert(effect.Effect);
  for (const auto& effect : ReadRows<Protocol::PartySkillEffect>(gameContent)) modifiers.insert(effect.Effect);
  // No rule of the battle reads the attack speed: a skill that changed it would promise what never happens.
  for (const Engine::EnumName& type : EnumNamesOf(Battle::StatusModifierType{}))
    EXPECT_EQ(modifiers.contains(static_cast<int>(type.Value)), type.Name != "AttackSpeed") << type.Name;
  EXPECT_THAT(kindsOfHit, testing::ElementsAre(1, 2, 3, 4));
  EXPECT_THAT(conditions, testing::ElementsAre(1, 2, 3));
}

}  // namespace
}  // namespace Radez::QV::Tools
