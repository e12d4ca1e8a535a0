/*
 * Plans a picture for the codes that the packed tables name, and draws each from signs, shapes and
 * colours. Rows are read back through the output folder, so the tables must be planned there
 * before this runs. Each picture is handed over as a name, a recipe and a drawing function that
 * owns copies of all it needs. A name that is already taken keeps what it has, so the first one
 * planned wins. Missing illustrations are gathered along the way and come back as a list.
 */
#include "tools/art/Art.h"

#include "engine/data/Localization.h"
#include "protocol/AssetNamingConventions.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Gachas.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Missions.h"
#include "protocol/tables/Quests.h"
#include "protocol/tables/Shops.h"
#include "protocol/tables/Skills.h"
#include "tools/Tables.h"
#include "tools/art/Scenery.h"
#include "tools/art/Trinkets.h"
#include "tools/drawing/Symbols.h"

namespace Radez::QV::Tools {
namespace {

using Names = AssetManagements::AssetNamingConventions;
namespace Rows = Protocol;

const Colour ink = *Colour::FromHex("#1c1230");

class Pictures {
public:
  Pictures(OutputFolder& output, BundleBuild& bundles) : output(output), bundles(bundles) {}

  // The problems come back sorted and without repeats, since they are gathered in a set.
  std::vector<std::string> Plan() {
    PlanThings();
    PlanSkills();
    PlanPlaces();
    for (const std::string_view language : Engine::Localization::Languages) PlanWebPictures(language);
    AddToFolder("icon.png", Recipe("icon"), {128, 128}, DrawGameIcon);
    return {problems.begin(), problems.end()};
  }

private:
  using Draw = std::function<void(Drawing&)>;

  // A language without a file of its own gets the rows of the table's plain file, and a table that
  // was not planned gives none.
  template <class Row>
  std::vector<Row> All(std::string_view language = "en") const {
    return PackedRows<Row>(output, language);
  }

  static Bytes Make(glm::ivec2 size, const Draw& draw) {
    Drawing drawing(size.x, size.y);
    draw(drawing);
    return Engine::EncodePng(drawing.Finish());
  }
  // The recipe is all that the picture hangs on, beside the packer itself.
  void Add(const std::string& name, Recipe recipe, glm::ivec2 size, Draw draw) {
    // Rows often share a code, so the same name is asked for again and again: only the first call
    // adds it. The function is moved into the closure because the caller's copy ends with the
    // call.
    if (!bundles.Has(name)) bundles.AddFile(name, std::move(recipe), [size, draw = std::move(draw)] { return Make(size, draw); });
  }
  void AddToFolder(const std::string& name, Recipe recipe, glm::ivec2 size, Draw draw) {
    if (!output.IsPlanned(name)) output.Plan(name, std::move(recipe), [size, draw = std::move(draw)] { return Make(size, draw); });
  }

  // A thing that is told by its sign and its colour, and by a small number.
  void AddSign(const std::string& name, const std::string& symbol, std::uint32_t number, glm::ivec2 size = {128, 128}) {
    // Here [=] copies symbol and number. A drawing must not use a member of the class, or it would
    // hold a pointer to a Pictures object that ends with PlanPictures.
    Add(name, Recipe("sign").Add(symbol).Add(number), size, [=](Drawing& drawing) {
      const Colour colour = ColourOf(number);
      drawing.Add(Scaled(Symbol(symbol), 0.8f), Paint(Lighter(colour, 0.4f), Darker(colour, 0.15f))
                                                    .Lined(Darker(colour, 0.75f), 0.07f)
                                                    .Shadowed(ink.WithAlpha(0.55f), 0.2f, {0, -0.05f})
                                                    .Shining());
      drawing.Write(std::to_string(number), drawing.Half() - vec2(0.3f, 0.18f), 0.26f,
                    Paint(Colour::White.WithAlpha(0.9f)).Glowing(ink, 0.03f), 0.44f);
    });
  }
  void MissIllustration(const std::string& name) { problems.insert("illustrations: there is no " + name); }
  void AddBanner(const std::string& name, std::uint32_t number, const std::string& title, glm::ivec2 size) {
    // This has to be asked before Add, which fills the name itself.
    if (!bundles.Has(name)) MissIllustration(name);
    Add(name, Recipe("banner").Add(number).Add(title), size, [=](Drawing& drawing) { DrawBanner(drawing, number, title); });
  }

  void PlanThings() {
    constexpr const char* accessories[] = {"moon", "feather", "ring", "bag", "crown", "shield"};
    // Only kinds numbered behind the heavy gunner's weapon get a sign. The sign repeats after six
    // codes: skin 8 takes 8 % 6 = 2, the ring, and the small number tells it from skin 2.
    for (const Rows::EquipSkin& skin : All<Rows::EquipSkin>())
      if (skin.EquipType > static_cast<std::uint8_t>(Rows::EquipType::WeaponHeavyGunner))
        AddSign(Names::EquipIconTexture(skin.EquipType, skin.SkinCode), accessories[skin.SkinCode % std::size(accessories)], skin.SkinCode);
    constexpr const char* items[] = {"ore", "potion", "book", "crystal", "feather", "ore", "gear", "meat", "ticket"};
    for (const Rows::Item& item : All<Rows::Item>()) {
      // The sign follows the type, while number and colour follow the icon's code. Type 10 takes
      // 10 % 9 = 1, the potion. Where items of different types share an icon, the first row
      // decides its sign.
      AddSign(Names::ItemIconTexture(item.IconCode), items[item.ItemType % std::size(items)], item.IconCode);
      bundles.AddContent(Names::ItemModel(item.ModelCode), WriteThing("it_" + std::to_string(item.ModelCode), item.ModelCode));
    }
  }

  void PlanSkills() {
    constexpr const char* signs[] = {"swords", "flame", "bolt", "heart", "shield", "sun", "moon", "spark", "drop", "leaf"};
    // Four pictures for each skill, each named by its own code, so that skills can share some of
    // them and differ in the others.
    for (const Rows::ActiveSkill& skill : All<Rows::ActiveSkill>()) {
      const std::string symbol = signs[skill.Icon % std::size(signs)];
      Add(Names::ActiveSkillButtonBackGround(skill.IconBg), Recipe("skillBackground").Add(skill.IconBg), {160, 160},
          [colour = ColourOf(skill.IconBg)](Drawing& drawing) {
            drawing.Add(Circle({0, 0}, 0.94f), Paint(colour, Darker(colour, 0.6f)));
            drawing.Add(Star({0, 0}, 0.9f, 12, 0.72f), Paint(Lighter(colour, 0.4f).WithAlpha(0.35f)));
          });
      // The shift by 3 keeps a frame from taking the colour number of a background with the same
      // code: for code 1 the background asks for colour 1, the frame for colour 4.
      Add(Names::ActiveSkillButtonFrame(skill.IconFrame), Recipe("skillFrame").Add(skill.IconFrame), {160, 160},
          [colour = ColourOf(skill.IconFrame + 3, 0.35f)](Drawing& drawing) {
            drawing.Add(Hollow(Circle({0, 0}, 0.97f), 0.1f), Paint(Lighter(colour, 0.5f), Darker(colour, 0.4f)).Lined(ink, 0.03f));
          });
      // The recipe holds the symbol instead of the code, because the picture shows nothing else:
      // icons 3 and 13 are both the heart and have equal recipes.
      Add(Names::ActiveSkillButtonIcon(skill.Icon), Recipe("skillIcon").Add(symbol), {160, 160}, [symbol](Drawing& drawing) {
        drawing.Add(Scaled(Symbol(symbol), 0.58f),
                    Paint(Colour::White, *Colour::FromHex("#ffe9b8")).Lined(ink, 0.06f).Glowing(ink.WithAlpha(0.5f), 0.16f));
      });
      // Of a thumbnail, the code gives only the name. What it shows comes from symbol, motion and
      // background, so these three make up the recipe.
      const std::uint32_t motion = skill.SkillMotionId;
      Add(Names::ActiveSkillThumbnail(skill.ThumbnailCode), Recipe("skillThumbnail").Add(symbol).Add(motion).Add(skill.IconBg), {320, 180},
          [=, colour = ColourOf(skill.IconBg)](Drawing& drawing) {
            DrawScenery(drawing, motion);
            drawing.Add(Turned(Star({0, 0}, 0.9f, 9, 0.5f), 12), Paint(Colour::White.WithAlpha(0.9f), colour).Glowing(colour, 0.4f));
            drawing.Add(Scaled(Symbol(symbol), 0.46f), Paint(Lighter(colour), Darker(colour)).Lined(ink, 0.05f));
          });
    }
  }

  void PlanPlaces() {
    for (const Rows::Tip& tip : All<Rows::Tip>()) AddBanner(Names::TipsTexture(tip.Id), tip.Id, "", {640, 360});
    // A PickupId of 0 stands for a mission without a banner.
    for (const Rows::Mission& mission : All<Rows::Mission>())
      if (mission.PickupId != 0) AddBanner(Names::PickupMissionTexture(mission.PickupId), mission.PickupId, "", {560, 200});
    for (const Rows::Quest& quest : All<Rows::Quest>())
      AddBanner(Names::QuestMapImageBannerTexture(quest.ThemeNo), quest.ThemeNo, "", {560, 200});
  }

  // Each thing that is announced has a folder of its own.
  void PlanWebPictures(std::string_view language) {
    const auto add = [&](const char* kind, const auto& row, const std::string& file, glm::ivec2 size) {
      const std::string name = "webassets/" + std::string(kind) + '/' + row.Digest + '-' + std::to_string(row.Id) + '/' + file;
      if (!output.IsPlanned(HostedName(name, language))) MissIllustration(name);
      // The name is in the recipe because it is drawn, and differs by language. The width tells
      // apart the two banners of an event, which share Id and Name. Both values are copied, as the
      // row lives only as long as its loop.
      AddToFolder(HostedName(name, language), Recipe("banner").Add(row.Id).Add(row.Name).Add(size.x), size,
                  [number = row.Id, title = row.Name](Drawing& drawing) { DrawBanner(drawing, number, title); });
    };
    for (const Rows::Gacha& gacha : All<Rows::Gacha>(language)) add("gachas", gacha, Names::GachaTopicBanner(), {640, 280});
    for (const Rows::Shop& shop : All<Rows::Shop>(language)) add("shops", shop, Names::ShopBanner(), {560, 160});
    for (const Rows::EventQuest& event : All<Rows::EventQuest>(language)) {
      add("event_quests", event, Names::EventQuestTopicBanner(), {640, 280});
      add("event_quests", event, Names::EventQuestListBanner(), {560, 160});
    }
  }

  OutputFolder& output;
  BundleBuild& bundles;
  std::set<std::string> problems;
};

}  // namespace

// The Pictures object ends with this line, while the planned drawings stay with output and
// bundles.
std::vector<std::string> PlanPictures(OutputFolder& output, BundleBuild& bundles) { return Pictures(output, bundles).Plan(); }

}  // namespace Radez::QV::Tools
