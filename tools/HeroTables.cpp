/*
 * Derives the rows of a dozen tables, and the cast for story scripts, from one description per
 * hero. Read parses and checks the descriptions and returns them ordered by id; RowsOf then picks
 * the Add function that belongs to the table asked for. Tables are built in separate calls and
 * share nothing but arithmetic: a row refers to another by working out the same id from the hero's
 * id, stage or draw. A formula changed in one function therefore has to change wherever that id is
 * used. SourcesOfHeroRows returns the text of the files that all this reads.
 */
#include "tools/HeroTables.h"

#include "engine/data/Localization.h"
#include "engine/data/Text.h"
#include "protocol/tables/Gachas.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Skills.h"
#include "tools/TableWords.h"
#include "tools/Tables.h"
#include "tools/art/Descriptions.h"

namespace Radez::QV::Tools {
namespace {

namespace HeroFiles {

using Engine::Format;
using namespace Protocol;

constexpr std::uint32_t stages = 3;
// Gives both the skin's number within the hero and its SkinCode. AddStages and AddSkins build the
// skin's id from it, so that a stage's default skin exists.
constexpr std::uint32_t skinOfStage[stages] = {1, 4, 2};
constexpr const char* stats[] = {"hp", "attack", "defense", "blast", "smash"};

// One parsed description. Copies share the Description through the pointer, so heroes can be put
// into a map and a list without copying the text. The order of the fields matters: file is made
// from description, and the fields after it are read through file.
struct HeroFile {
  explicit HeroFile(Description text)
      : description(std::make_shared<const Description>(std::move(text))),
        file(description->node, {"id",        "person",  "name",   "about",       "rarity",  "job",    "element", "sex",   "size",
                                 "strength",  "cost",    "speed",  "battleSpeed", "hp",      "attack", "defense", "blast", "smash",
                                 "awakening", "stories", "memory", "memoryText",  "isDrawn", "draws",  "skillsOf"}),
        id(file.Need<std::uint32_t>("id")),
        job(Member<JobType>("job", "JobType")),
        element(Member<ElementType>("element", "ElementType")) {
    if (id == 0) file.At("id").Refuse("a hero's id begins at 1");
  }

  // Numbered turns the word in the file into the number that stands for it in that column; the
  // result has to fit into a byte.
  template <class Enum>
  Enum Member(const char* key, std::string_view column) const {
    return static_cast<Enum>(ReadPlainValue<std::uint8_t>(Numbered(file.At(key), column)));
  }
  bool IsDrawn() const { return file.Get("isDrawn", true); }
  // The id of the item that awakens him: hero 5 has item 405. AddMemory makes the item and
  // AddMemoryUse refers to it, both through this method.
  std::uint32_t Memory() const { return 400 + id; }
  std::uint32_t Bones() const { return Member<Sex>("sex", "Sex") == Sex::Male ? 11 : 12; }

  std::shared_ptr<const Description> description;
  Entry file;
  std::uint32_t id;
  JobType job;
  ElementType element;
};

// A second hero with the same id is refused under his own file, with the name of the first. The
// map puts the list in the order of ids, whatever the order of the files; AddSkins and AddChances
// number by that order.
std::vector<HeroFile> Read(const Path& content) {
  std::map<std::uint32_t, HeroFile> heroes;
  for (const Description& description : ReadDescriptions(content, "heroes"))
    description.Read([&] {
      const HeroFile hero(description);
      const auto [same, isNew] = heroes.emplace(hero.id, hero);
      if (!isNew) hero.file.At("id").Refuse(same->second.description->name + " has this id");
    });
  std::vector<HeroFile> list;
  for (const auto& [id, hero] : heroes) list.push_back(hero);
  return list;
}

// --- One row: columns with their cells ---

ContentNode Cell(const ContentNode& node) { return node; }
// A plain int would suit this overload and the one for float equally well and not compile, which
// is why the callers write 1u.
ContentNode Cell(std::uint32_t number) { return TextNode(std::to_string(number), 0); }
ContentNode Cell(float number) { return TextNode(Written(number), 0); }
// Has the same form as a name in a hero's file, so a made text and a written one can stand in the
// same column.
ContentNode Words(const std::string& english, const std::string& japanese) {
  return {.form = ContentNode::Form::Map, .keys = {"en", "ja"}, .items = {TextNode(english, 0), TextNode(japanese, 0)}};
}

// Builds a row in one chain. With works on an rvalue and returns the same object, and the
// conversion at the end moves the cells out, so a finished row is not copied.
class Row {
public:
  template <class T>
  Row&& With(const std::string& column, const T& cell) && {
    // Keys and items grow together: the cell at an index belongs to the key at that index.
    node.keys.push_back(column);
    node.items.push_back(Cell(cell));
    return std::move(*this);
  }
  operator ContentNode() && { return std::move(node); }

private:
  ContentNode node{.form = ContentNode::Form::Map};
};

using Rows = std::vector<ContentNode>;
// Holds references only, so the path and the list have to outlive the call that uses them.
struct Asked {
  const Path& content;
  const std::vector<HeroFile>& heroes;
};

// --- The tables ---

void AddHero(const HeroFile& hero, Rows& rows) {
  struct Body {
    float width, height;
  };
  // Indexed by the size's number, which counts from 1: size 2 is 0.6 wide and 1.7 high. The width
  // serves as depth too.
  static constexpr Body bodies[] = {{0.5f, 1.3f}, {0.6f, 1.7f}, {0.75f, 2}};
  const auto size = static_cast<std::uint32_t>(hero.Member<CharacterSize>("size", "CharacterSize"));
  const Body& body = bodies[size - 1];
  rows.push_back(Row()
                     .With("Id", hero.id)
                     .With("HeroPersonalId", hero.file.At("person"))
                     .With("Rarity", hero.file.At("rarity"))
                     .With("JobType", static_cast<std::uint32_t>(hero.job))
                     .With("ElementType", static_cast<std::uint32_t>(hero.element))
                     .With("Cost", hero.file.At("cost"))
                     .With("MoveSpeed", hero.file.At("speed"))
                     .With("BattleMoveSpeed", hero.file.At("battleSpeed"))
                     .With("CharacterSize", size)
                     .With("CharacterSizeX", body.width)
                     .With("CharacterSizeY", body.height)
                     .With("CharacterSizeZ", body.width)
                     .With("Sex", Numbered(hero.file.At("sex"), "Sex"))
                     .With("ParameterType", Numbered(hero.file.At("strength"), "ParameterType")));
}

void AddText(const HeroFile& hero, Rows& rows) {
  rows.push_back(
      Row().With("Id", hero.id).With("HeroId", hero.id).With("FullName", hero.file.At("name")).With("Description", hero.file.At("about")));
}

// A stage begins at level 1 with the stats at which the one before ended: evolving never weakens a hero.
void AddStages(const HeroFile& hero, Rows& rows) {
  constexpr std::uint32_t gold[stages] = {0, 5000, 20000};
  // Awakening has one number for each stage, three in all, while the stats of the file have four:
  // a start and the end of each stage.
  const Entry awakening(hero.file.At("awakening"), {"hp", "attack", "defense", "blast", "smash"});
  const auto numbers = [](const Entry& from, const char* key, std::size_t count) {
    if (from.List(key).size() != count) from.At(key).Refuse(Format("expected {0} numbers", count));
    return from.List(key);
  };
  for (std::uint32_t stage = 0; stage < stages; ++stage) {
    Row row = Row()
                  .With("Id", 10 * hero.id + stage)
                  .With("HeroId", hero.id)
                  .With("EvolutionLevel", stage)
                  .With("Name", hero.file.At("name"))
                  .With("HeroLevelupExpId", stage + 1)
                  .With("DefaultHeroSkinId", 10 * hero.id + skinOfStage[stage])
                  .With("GoldCost", gold[stage]);
    for (const char* stat : stats) {
      // Makes the column's name from the key: "hp" becomes "Hp", and so MinHp, MaxHp and AwakeHp.
      const std::string column = static_cast<char>(std::toupper(stat[0])) + std::string(stat + 1);
      // Neighbouring stages share a number: hp of [855, 1710, 2480, 3950] gives 855 to 1710, then
      // 1710 to 2480, then 2480 to 3950.
      const auto levels = numbers(hero.file, stat, stages + 1);
      // The move is a mere cast here: With adds to this very row and returns a reference to it, so
      // the row is still whole for the next stat.
      std::move(row)
          .With("Min" + column, levels[stage])
          .With("Max" + column, levels[stage + 1])
          .With("Awake" + column, numbers(awakening, stat, stages)[stage]);
    }
    rows.push_back(std::move(row));
  }
}

// Effects and sounds go with the motion code: who shares job and skeleton with a hero of another element has a thousand more.
void AddSkins(const HeroFile& hero, const std::vector<HeroFile>& heroes, Rows& rows) {
  // The elements found among heroes of this job and skeleton, in the order of their lowest hero
  // id. The hero is in the list himself, so his element is found. With job number 3, the first
  // element has motion code 3 and the second 1003. A new hero with a lower id and another element
  // can thus shift the codes of the others.
  std::vector<ElementType> elements;
  for (const HeroFile& other : heroes)
    if (other.job == hero.job && other.Bones() == hero.Bones() && std::ranges::count(elements, other.element) == 0)
      elements.push_back(other.element);
  const auto thousands = static_cast<std::uint32_t>(std::ranges::find(elements, hero.element) - elements.begin());
  const ContentNode names[stages] = {Words("Traveller", "旅じたく"), Words("Skyfarer", "空わたり"), Words("Finery", "晴れすがた")};
  for (std::uint32_t stage = 0; stage < stages; ++stage)
    rows.push_back(Row()
                       .With("Id", 10 * hero.id + skinOfStage[stage])
                       .With("Name", names[stage])
                       .With("SkinType", 1u)
                       .With("SkinCode", skinOfStage[stage])
                       .With("BoneType", hero.Bones())
                       .With("MotionCode", 1000 * thousands + static_cast<std::uint32_t>(hero.job)));
}

// The second stage brings the party skill; the third a stronger first skill and one more passive one.
void AddSkills(const HeroFile& hero, const std::vector<ActiveSkill>& known, Rows& rows) {
  struct Kept {
    std::uint32_t skill, appears;  // new, kept, or in place of a weaker one
  };
  // Skill 1 is new in the first stage, kept in the second, and gives way to skill 3 in the third,
  // which is marked 3 for that reason.
  static const std::vector<Kept> skills[stages] = {
      {{1, 1}, {2, 1}, {11, 1}}, {{1, 2}, {2, 2}, {11, 2}, {21, 1}}, {{3, 3}, {2, 2}, {11, 2}, {12, 1}, {21, 2}}};
  for (std::uint32_t stage = 0; stage < stages; ++stage)
    for (std::uint32_t index = 0; index < skills[stage].size(); ++index) {
      const auto [skill, appears] = skills[stage][index];
      // The skill's id may come from the hero named by `skillsOf`, while the row's own id below
      // always uses his own number. Two heroes with the same skills therefore still have different
      // rows.
      const std::uint32_t id = 100 * hero.file.Get("skillsOf", hero.id) + skill;
      const auto active = std::ranges::find(known, id, &ActiveSkill::SkillId);
      // Numbers up to 3 are active skills and must have a row in ActiveSkills. The higher ones,
      // from 11 on, are not looked up here.
      if (skill <= 3 && active == known.end())
        hero.file.At("id").Refuse(
            Format("tables/ActiveSkills.yaml has no skill {0} for him; `skillsOf` would lend him another hero's", id));
      // Lent skills have to match as well: their IconBg must be the number of this hero's element.
      if (skill <= 3 && active->IconBg != static_cast<std::uint16_t>(hero.element))
        hero.file.At("element").Refuse(Format("his skill {0} is of another element (IconBg in tables/ActiveSkills.yaml)", id));
      rows.push_back(Row()
                         .With("Id", 100 * hero.id + 10 * stage + index + 1)
                         .With("HeroEvolutionId", 10 * hero.id + stage)
                         .With("SkillId", id)
                         .With("AppearType", appears));
    }
}

// Gems of his colour, and for the last stage a compass.
void AddMaterials(const HeroFile& hero, Rows& rows) {
  constexpr std::uint32_t gems[] = {301, 302, 303, 304, 305}, compass = 306;
  // An element of 0 wraps round to a huge number here, so the one comparison below refuses it
  // along with those above 5. It has to come before the needs, which read the gem at this index.
  const auto colour = static_cast<std::size_t>(hero.element) - 1;
  if (colour >= std::size(gems)) hero.file.At("element").Refuse("no gem evolves a hero without an element");
  // Stage, item and amount. The first stage, 0, needs nothing. Hero 5 gets the rows 501 to 503,
  // the last of them for the compass.
  const std::uint32_t needs[][3] = {{1, gems[colour], 5}, {2, gems[colour], 12}, {2, compass, 1}};
  for (std::uint32_t index = 0; const auto& [stage, item, amount] : needs)
    rows.push_back(Row()
                       .With("Id", 100 * hero.id + ++index)
                       .With("HeroEvolutionId", 10 * hero.id + stage)
                       .With("ItemId", item)
                       .With("Amount", amount));
}

// A title or text from the file replaces the made one, each on its own. Without them, Sion's item
// is called "Sion's Memory" in English.
void AddMemory(const HeroFile& hero, Rows& rows) {
  const ContentNode& name = hero.file.At("name");
  const std::string english = Engine::Localization::TextIn("en", name).text, japanese = Engine::Localization::TextIn("ja", name).text;
  const ContentNode *title = hero.file.Find("memory"), *text = hero.file.Find("memoryText");
  rows.push_back(Row()
                     .With("Id", hero.Memory())
                     .With("ItemType", static_cast<std::uint32_t>(ItemType::HeroAwake))
                     .With("ModelCode", 4u)
                     .With("IconCode", hero.Memory())
                     .With("Rarity", 3u)
                     .With("Name", title ? *title : Words(english + "'s Memory", japanese + "の記憶"))
                     .With("Description", text ? *text
                                               : Words("A keepsake of the journey. Awakens " + english + ".",
                                                       japanese + "の覚醒に使う、旅の記憶のかけら。")));
}

void AddMemoryUse(const HeroFile& hero, std::uint32_t amount, Rows& rows) {
  rows.push_back(Row().With("Id", hero.id).With("HeroId", hero.id).With("ItemId", hero.Memory()).With("Amount", amount));
}

// The phase is the story's place in the list, from 1: the second story of hero 5 is row 52 with
// phase 2. Putting a story in between renumbers those after it.
void AddStories(const HeroFile& hero, Rows& rows) {
  for (std::uint32_t phase = 0; const ContentNode& story : hero.file.List("stories")) {
    ++phase;
    rows.push_back(Row().With("Id", 10 * hero.id + phase).With("HeroId", hero.id).With("ScenarioPhase", phase).With("StoryCode", story));
  }
}

// The reward has the same id as the hero's first stage, which is also what it gives. AddChances
// refers to it by that number and skips the same heroes, so no chance points to a reward that is
// not there.
void AddReward(const HeroFile& hero, Rows& rows) {
  if (!hero.IsDrawn()) return;
  const std::uint32_t firstStage = 10 * hero.id;
  rows.push_back(Row()
                     .With("Id", firstStage)
                     .With("PresentType", static_cast<std::uint32_t>(PresentType::Hero))
                     .With("PresentId", firstStage)
                     .With("Amount", 1u));
}

// Every draw for heroes has all of them, the rarest first.
void AddChances(const Asked& asked, std::vector<HeroRow>& rows) {
  const auto gachas = std::static_pointer_cast<std::vector<Gacha>>(ReadWritten(asked.content, InfoOf<Gacha>()));
  for (const Gacha& gacha : *gachas) {
    if (gacha.RewardKind != static_cast<std::uint8_t>(GachaRewardKind::Hero) ||
        gacha.GachaPlanType != static_cast<std::uint8_t>(GachaPlanType::Normal))
      continue;
    // The rows are numbered anew within each band: draw 7 and rarity 5 make band 75, with rows
    // 7501, 7502 and so on. The index counts the heroes taken, in the order of their ids, not
    // those passed over.
    for (std::uint32_t rarity = 5; rarity >= 3; --rarity)
      for (std::uint32_t index = 0; const HeroFile& hero : asked.heroes) {
        if (!hero.IsDrawn() || hero.file.Need<std::uint32_t>("rarity") != rarity) continue;
        // The file's `draws` is keyed by the Digest of the draw.
        const ContentNode *draws = hero.file.Find("draws"), *own = draws ? draws->Find(gacha.Digest) : nullptr;
        // Stands in for a hero who says nothing of this draw, so that the same lines below give
        // him the defaults, weight 1 and pose 0.
        const ContentNode nothing{.form = ContentNode::Form::Map};
        const Entry place(own ? *own : nothing, {"weight", "pose"});
        const std::uint32_t band = 10 * gacha.Id + rarity;
        rows.push_back({Row()
                            .With("Id", 100 * band + ++index)
                            .With("GachaRewardRarityId", band)
                            .With("GachaRewardId", 10 * hero.id)
                            .With("Weight", place.Find("weight") ? place.At("weight") : Cell(1u))
                            .With("Preview", place.Find("pose") ? place.At("pose") : Cell(0u)),
                        hero.description->file});
      }
  }
}

// A table whose name matches none of these gets no rows.
std::vector<HeroRow> RowsOf(const Asked& asked, const TableInfo& table) {
  const std::string_view name = table.ShortName;
  std::vector<HeroRow> all;
  // Stands outside the loop over heroes because its rows go by draw and rarity first, and by hero
  // last.
  if (name == GachaRewardWeight::ShortName) AddChances(asked, all);
  const std::vector<ActiveSkill> skills =
      name == HeroEvolutionSkill::ShortName ? ReadRows<ActiveSkill>(asked.content) : std::vector<ActiveSkill>();
  // Each hero is worked on inside his description's Read, so that a mistake found on the way is
  // told of his file.
  for (const HeroFile& hero : asked.heroes)
    hero.description->Read([&] {
      Rows rows;
      if (name == Hero::ShortName) AddHero(hero, rows);
      if (name == HeroText::ShortName) AddText(hero, rows);
      if (name == HeroEvolution::ShortName) AddStages(hero, rows);
      if (name == HeroSkin::ShortName) AddSkins(hero, asked.heroes, rows);
      if (name == HeroEvolutionSkill::ShortName) AddSkills(hero, skills, rows);
      if (name == HeroEvolutionItem::ShortName) AddMaterials(hero, rows);
      if (name == Item::ShortName) AddMemory(hero, rows);
      if (name == HeroAwakeningItem::ShortName) AddMemoryUse(hero, 1, rows);
      if (name == HeroToAwakeningItem::ShortName) AddMemoryUse(hero, 2, rows);
      if (name == HeroScenario::ShortName) AddStories(hero, rows);
      if (name == GachaReward::ShortName) AddReward(hero, rows);
      for (ContentNode& row : rows) all.push_back({std::move(row), hero.description->file});
    });
  return all;
}

}  // namespace HeroFiles
}  // namespace

std::vector<HeroRow> HeroRows(const Path& content, const Protocol::TableInfo& table) {
  // The list is a temporary that Asked refers to; it lives until RowsOf has returned.
  return HeroFiles::RowsOf({content, HeroFiles::Read(content)}, table);
}

// Writes a line of script for each hero: the name of his file, both names, person, skeleton and
// height. A woman with person 5 in sion.yaml begins as sion = hero("Sion", and has 5 and 12 before
// the height.
std::string CastOfStories(const Path& content) {
  using namespace HeroFiles;
  // These are heights for stories and differ from those that AddHero writes: size 1 is 1.49 here
  // and 1.3 there.
  constexpr float heights[] = {1.49f, 1.7f, 1.84f};  // by size
  std::string cast;
  for (const HeroFile& hero : Read(content))
    hero.description->Read([&] {
      const auto size = static_cast<std::size_t>(hero.Member<CharacterSize>("size", "CharacterSize"));
      const auto name = [&](const char* language) { return Engine::Localization::TextIn(language, hero.file.At("name")).text; };
      cast += Format("{0} = hero(\"{1}\", \"{2}\", {3}, {4}, {5})\n", hero.description->name, name("en"), name("ja"),
                     hero.file.Need<std::uint32_t>("person"), hero.Bones(), Written(heights[size - 1]));
    });
  return cast;
}

std::string SourcesOfHeroRows(const Path& content) {
  std::string sources;
  for (const Path& file : Engine::FilesIn(content / "heroes")) sources += Engine::ReadText(file);
  // The two tables that rows are checked against or made from: AddSkills looks into the first,
  // AddChances goes through the second. Another table read for hero rows has to be named here too.
  for (const char* table : {"ActiveSkills.yaml", "Gachas.yaml"})
    if (const Path file = content / "tables" / table; std::filesystem::exists(file)) sources += Engine::ReadText(file);
  return sources;
}

}  // namespace Radez::QV::Tools
