#include "tools/art/Art.h"

#include "protocol/AssetNamingConventions.h"
#include "protocol/TableFile.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Enemies.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Gachas.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Missions.h"
#include "protocol/tables/Quests.h"
#include "protocol/tables/Shops.h"
#include "protocol/tables/Skills.h"
#include "protocol/tables/Town.h"
#include "tools/art/Figure.h"
#include "tools/art/Monster.h"
#include "tools/art/Portrait.h"
#include "tools/art/Scenery.h"
#include "tools/art/Voices.h"
#include "tools/drawing/Symbols.h"

namespace Radez::QV::Tools {
namespace {

using Names = AssetManagements::AssetNamingConventions;
namespace Rows = Protocol;

const Colour ink = *Colour::FromHex("#1c1230");

class Pictures {
public:
  Pictures(OutputFolder& output, BundleBuild& bundles, int smaller) : output(output), bundles(bundles), smaller(smaller) {}

  void Plan() {
    PlanHeroes();
    PlanEnemies();
    PlanThings();
    PlanTown();
    PlanSkills();
    PlanPlaces();
    PlanWebPictures();
  }

private:
  using Draw = std::function<void(Drawing&)>;

  template <class Row>
  std::vector<Row> All() const {
    const std::string file = "tables/" + std::string(Row::ShortName) + ".bin";
    return output.IsPlanned(file) ? Protocol::UnpackTable<Row>(Engine::ReadFile(output.Folder() / file)) : std::vector<Row>();
  }

  static Bytes Make(glm::ivec2 size, const Draw& draw) {
    Drawing drawing(size.x, size.y);
    draw(drawing);
    return Engine::EncodePng(drawing.Finish());
  }
  // The recipe is all that the picture hangs on, beside the packer itself.
  void Add(const std::string& name, Recipe recipe, glm::ivec2 size, Draw draw) {
    if (!bundles.Has(name))
      bundles.AddFile(name, std::move(recipe), [size = size / smaller, draw = std::move(draw)] { return Make(size, draw); });
  }
  void AddToFolder(const std::string& name, Recipe recipe, glm::ivec2 size, Draw draw) {
    if (!output.IsPlanned(name))
      output.Plan(name, std::move(recipe), [size = size / smaller, draw = std::move(draw)] { return Make(size, draw); });
  }

  // A thing that is told by its sign and its colour, and by a small number.
  void AddSign(const std::string& name, const std::string& symbol, std::uint32_t number, glm::ivec2 size = {128, 128}) {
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
  void AddBanner(const std::string& name, std::uint32_t number, const std::string& title, glm::ivec2 size) {
    Add(name, Recipe("banner").Add(number).Add(title), size, [=](Drawing& drawing) { DrawBanner(drawing, number, title); });
  }

  void AddSheet(const std::string& name, std::vector<Tune> tunes) {
    // What a sheet holds follows from its name alone.
    if (!bundles.Has(name)) bundles.AddFile(name, Recipe("sheet"), [tunes = std::move(tunes)] { return MakeSheet(tunes); });
  }
  // A package with the sheet that its user finds by the tag.
  void AddSounds(const std::string& package, const std::string& tag, const std::string& sheet, std::vector<Tune> tunes) {
    AddSheet(sheet + ".sheet.bytes", std::move(tunes));
    bundles.AddContent(package, "type: CueSheetPackage\nCueSheets: [{Tag: " + tag + ", BankFile: " + sheet + ".sheet.bytes}]\n");
  }
  // Of those who have no sounds of their own yet.
  void AddSounds(const std::string& package) { bundles.AddContent(package, "type: CueSheetPackage\n"); }

  void PlanHeroes() {
    std::map<std::uint32_t, Rows::Hero> heroes;
    std::map<std::uint32_t, Rows::HeroSkin> skins;
    for (const Rows::Hero& hero : All<Rows::Hero>()) heroes[hero.Id] = hero;
    for (const Rows::HeroSkin& skin : All<Rows::HeroSkin>()) skins[skin.Id] = skin;
    for (const Rows::HeroEvolution& stage : All<Rows::HeroEvolution>()) {
      if (!heroes.contains(stage.HeroId) || !skins.contains(stage.DefaultHeroSkinId)) continue;
      const Rows::Hero& hero = heroes[stage.HeroId];
      const Rows::HeroSkin& skin = skins[stage.DefaultHeroSkinId];
      const bool isWoman = hero.Sex == static_cast<std::uint8_t>(Rows::Sex::Female);
      const auto recipe = [&](Face face) {
        return Recipe("portrait").Add(hero.HeroPersonalId).Add(isWoman).Add(skin.SkinCode).Add(static_cast<int>(face));
      };
      const auto draw = [looks = LooksOf(hero.HeroPersonalId, isWoman, skin.SkinCode)](Face face) {
        return [=](Drawing& drawing) { DrawPortrait(drawing, looks, face); };
      };
      AddSounds(Names::VoiceCueSheetPackage(hero.HeroPersonalId, skin.BoneType, skin.SkinCode), "cv",
                "soundassets/voices/ch_" + std::to_string(hero.HeroPersonalId), VoiceOf(hero.HeroPersonalId, isWoman));
      AddSounds(Names::CharacterActionCueSheetPackage(skin.MotionCode, skin.BoneType));
      bundles.AddContent(Names::CharacterModel(hero.HeroPersonalId, skin.BoneType, skin.SkinCode),
                         WriteHero("ch_" + std::to_string(hero.HeroPersonalId), LooksOf(hero.HeroPersonalId, isWoman, skin.SkinCode),
                                   hero.CharacterSizeY));
      for (const Face face : {Face::Calm, Face::Happy, Face::Angry, Face::Sad, Face::Surprised})
        Add(Names::HeroIconTexture(hero.HeroPersonalId, skin.BoneType, skin.SkinCode, static_cast<std::uint32_t>(face)), recipe(face),
            {192, 192}, draw(face));
      // What the battle shows of him.
      for (const char* kind : {"player_icon_", "character_icon_"})
        AddToFolder("resources/Textures/Face/" + std::string(kind) + std::to_string(hero.Id) + ".png", recipe(Face::Calm), {160, 160},
                    draw(Face::Calm));
    }
  }

  void PlanEnemies() {
    for (const Rows::Enemy& enemy : All<Rows::Enemy>()) {
      const Monster monster = MonsterOf(enemy.RaceNo, enemy.EnemyNo, enemy.SkinCode);
      Add(Names::EnemyIconTexture(enemy.RaceNo, enemy.EnemyNo, enemy.SkinCode),
          Recipe("monster").Add(enemy.RaceNo).Add(enemy.EnemyNo).Add(enemy.SkinCode), {192, 192},
          [monster](Drawing& drawing) { DrawMonster(drawing, monster); });
      AddSheet(Names::EnemyBattleCueSheetFile(enemy.RaceNo, enemy.EnemyNo, enemy.SkinCode), SoundsOfEnemy(enemy.RaceNo));
      bundles.AddContent(Names::EnemyModel(enemy.RaceNo, enemy.EnemyNo, enemy.SkinCode),
                         WriteMonster("en_" + std::to_string(enemy.Id), monster, enemy.EnemySizeY));
    }
  }

  void PlanThings() {
    constexpr const char* weapons[] = {"sword", "staff", "gun", "fist", "axe", "bow", "swords", "spear", "cannon"};
    constexpr const char* accessories[] = {"moon", "feather", "ring", "bag", "crown", "shield"};
    for (const Rows::EquipSkin& skin : All<Rows::EquipSkin>()) {
      const bool isWeapon = skin.EquipType >= 1 && skin.EquipType <= std::size(weapons);
      AddSign(Names::EquipIconTexture(skin.EquipType, skin.SkinCode),
              isWeapon ? weapons[skin.EquipType - 1] : accessories[skin.SkinCode % std::size(accessories)], skin.SkinCode);
      if (isWeapon)
        AddSounds(Names::WeaponCueSheetPackage(skin.EquipType, skin.SkinCode), "weapon",
                  "soundassets/weapons/we_" + std::to_string(skin.EquipType), SoundsOfWeapon(skin.EquipType));
      for (const int hand : {1, 2})
        if (isWeapon)
          bundles.AddContent(Names::WeaponModel(skin.EquipType, skin.SkinCode, hand),
                             WriteWeapon("we_" + std::to_string(skin.Id), skin.EquipType, skin.SkinCode));
    }
    constexpr const char* items[] = {"ore", "potion", "book", "crystal", "feather", "ore", "gear", "meat", "ticket"};
    for (const Rows::Item& item : All<Rows::Item>()) {
      AddSign(Names::ItemIconTexture(item.IconCode), items[item.ItemType % std::size(items)], item.IconCode);
      bundles.AddContent(Names::ItemModel(item.ModelCode), WriteThing("it_" + std::to_string(item.ModelCode), item.ModelCode));
    }
  }

  void PlanTown() {
    std::map<std::uint32_t, std::uint8_t> types;
    for (const Rows::Placement& placement : All<Rows::Placement>()) types[placement.Id] = placement.PlacementType;
    for (const Rows::PlacementSkin& skin : All<Rows::PlacementSkin>()) {
      const std::uint8_t type = types[skin.PlacementId];
      const std::string model = type == 1   ? Names::BuildingModel(skin.SkinCode)
                                : type == 2 ? Names::DecorationModel(skin.SkinCode)
                                            : Names::InfrastructureModel(skin.SkinCode);
      bundles.AddContent(model, WriteTownPiece("homep_" + std::to_string(skin.Id), type, skin.PlacementId));
      if (type == 1) AddSign(Names::BuildingIconTexture(skin.SkinCode), "house", skin.PlacementId);
      if (type == 2) AddSign(Names::DecorationIconTexture(skin.SkinCode), skin.PlacementId % 2 ? "tree" : "fountain", skin.PlacementId);
      if (type == 3) AddSign(Names::InfrastructureIconTexture(skin.SkinCode), "gear", skin.PlacementId);
    }
  }

  void PlanSkills() {
    constexpr const char* signs[] = {"swords", "flame", "bolt", "heart", "shield", "sun", "moon", "spark", "drop", "leaf"};
    for (const Rows::ActiveSkill& skill : All<Rows::ActiveSkill>()) {
      AddSounds(Names::ActiveSkillCueSheetPackage(skill.SkillMotionId));
      const std::string symbol = signs[skill.Icon % std::size(signs)];
      Add(Names::ActiveSkillButtonBackGround(skill.IconBg), Recipe("skillBackground").Add(skill.IconBg), {160, 160},
          [colour = ColourOf(skill.IconBg)](Drawing& drawing) {
            drawing.Add(Circle({0, 0}, 0.94f), Paint(colour, Darker(colour, 0.6f)));
            drawing.Add(Star({0, 0}, 0.9f, 12, 0.72f), Paint(Lighter(colour, 0.4f).WithAlpha(0.35f)));
          });
      Add(Names::ActiveSkillButtonFrame(skill.IconFrame), Recipe("skillFrame").Add(skill.IconFrame), {160, 160},
          [colour = ColourOf(skill.IconFrame + 3, 0.35f)](Drawing& drawing) {
            drawing.Add(Hollow(Circle({0, 0}, 0.97f), 0.1f), Paint(Lighter(colour, 0.5f), Darker(colour, 0.4f)).Lined(ink, 0.03f));
          });
      Add(Names::ActiveSkillButtonIcon(skill.Icon), Recipe("skillIcon").Add(symbol), {160, 160}, [symbol](Drawing& drawing) {
        drawing.Add(Scaled(Symbol(symbol), 0.58f),
                    Paint(Colour::White, *Colour::FromHex("#ffe9b8")).Lined(ink, 0.06f).Glowing(ink.WithAlpha(0.5f), 0.16f));
      });
      const std::uint32_t motion = skill.SkillMotionId;
      Add(Names::ActiveSkillThumbnail(motion), Recipe("skillThumbnail").Add(symbol).Add(motion), {320, 180}, [=](Drawing& drawing) {
        DrawScenery(drawing, motion);
        const Colour colour = ColourOf(motion);
        drawing.Add(Turned(Star({0, 0}, 0.9f, 9, 0.5f), 12), Paint(Colour::White.WithAlpha(0.9f), colour).Glowing(colour, 0.4f));
        drawing.Add(Scaled(Symbol(symbol), 0.46f), Paint(Lighter(colour), Darker(colour)).Lined(ink, 0.05f));
      });
    }
  }

  void PlanPlaces() {
    for (const Rows::Tip& tip : All<Rows::Tip>()) AddBanner(Names::TipsTexture(tip.Id), tip.Id, "", {640, 360});
    for (const Rows::Mission& mission : All<Rows::Mission>())
      if (mission.PickupId != 0) AddBanner(Names::PickupMissionTexture(mission.PickupId), mission.PickupId, mission.Name, {560, 200});
    for (const Rows::Quest& quest : All<Rows::Quest>())
      AddBanner(Names::QuestMapImageBannerTexture(quest.ThemeNo), quest.ThemeNo, "", {560, 200});
  }

  // Each thing that is announced has a folder of its own.
  void PlanWebPictures() {
    const auto add = [this](const char* kind, const auto& row, const std::string& file, glm::ivec2 size) {
      AddToFolder("webassets/" + std::string(kind) + '/' + row.Digest + '-' + std::to_string(row.Id) + '/' + file,
                  Recipe("banner").Add(row.Id).Add(row.Name).Add(size.x), size,
                  [number = row.Id, title = row.Name](Drawing& drawing) { DrawBanner(drawing, number, title); });
    };
    for (const Rows::Gacha& gacha : All<Rows::Gacha>()) add("gachas", gacha, Names::GachaTopicBanner(), {640, 280});
    for (const Rows::Shop& shop : All<Rows::Shop>()) add("shops", shop, Names::ShopBanner(), {560, 160});
    for (const Rows::EventQuest& event : All<Rows::EventQuest>()) {
      add("event_quests", event, Names::EventQuestTopicBanner(), {640, 280});
      add("event_quests", event, Names::EventQuestListBanner(), {560, 160});
    }
  }

  OutputFolder& output;
  BundleBuild& bundles;
  int smaller;
};

}  // namespace

void PlanPictures(OutputFolder& output, BundleBuild& bundles, int smaller) { Pictures(output, bundles, smaller).Plan(); }

}  // namespace Radez::QV::Tools
