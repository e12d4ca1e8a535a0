/*
 * Gathers the cast from the packed tables and pairs each member with a figure from the book.
 * Cast::Of takes the heroes first, then the arena's onlookers, then enemies and weapons, and
 * returns the filled lists. Every entry gets a Figure of its own, read for its skin or its
 * element.
 */
#include "tools/art/figures/Cast.h"

#include "engine/data/Text.h"
#include "protocol/tables/Heroes.h"
#include "tools/Tables.h"

namespace Radez::QV::Tools::Figures {
namespace {

// Milia, Berta and Noa also keep the town's rooms, in a skin that no table has.
constexpr std::uint16_t townsfolk[] = {2, 11, 12};
constexpr std::uint32_t townBoneType = 12, townSkinCode = 99361101;
// The arena's audience is one figure, in so many skins.
constexpr std::uint16_t onlooker = 100;
constexpr std::uint32_t onlookerSkins = 8;

void AddHeroes(Cast& cast, const OutputFolder& tables, const FigureBook& book) {
  const auto skins = PackedRows<Protocol::HeroSkin>(tables);
  const auto stages = PackedRows<Protocol::HeroEvolution>(tables);
  for (const Protocol::Hero& row : PackedRows<Protocol::Hero>(tables)) {
    // Find would fall back on a figure for person 0, so a hero without one of his own is refused
    // here, before that can happen unnoticed.
    if (!book.Has("person", row.HeroPersonalId))
      throw Engine::FormatError("art/figures/heroes.yaml",
                                Engine::Format("no figure says `person: {0}`, as hero {1} does", row.HeroPersonalId, row.Id));
    // Job 0 takes the element away, whatever the table says of the hero.
    const auto add = [&](std::uint32_t boneType, std::uint32_t skinCode, std::uint16_t motionCode, std::uint8_t job) {
      cast.heroes.push_back({row.Id, row.HeroPersonalId, boneType, skinCode, motionCode, job,
                             row.Sex == static_cast<std::uint8_t>(Protocol::Sex::Female), row.CharacterSizeY,
                             std::make_shared<Figure>(book.Find("person", row.HeroPersonalId, skinCode)),
                             job == 0 ? std::uint8_t{0} : row.ElementType});
    };
    // No table says whose an extra skin is: its number does, which is ten times the hero's and a digit.
    for (const Protocol::HeroSkin& skin : skins) {
      const auto wearsIt = [&](const Protocol::HeroEvolution& stage) {
        return stage.HeroId == row.Id && stage.DefaultHeroSkinId == skin.Id;
      };
      // Hero 12 gets skin 123, as 123 / 10 is 12, and also a skin with another number that one of
      // his stages begins with. A skin that fits both ways is still added once.
      if (skin.Id / 10 == row.Id || std::ranges::any_of(stages, wearsIt)) add(skin.BoneType, skin.SkinCode, skin.MotionCode, row.JobType);
    }
    // Compared by person and not by hero id. The town's entry follows those from the table.
    if (std::ranges::find(townsfolk, row.HeroPersonalId) != std::end(townsfolk)) add(townBoneType, townSkinCode, Cast::TownMotionCode, 0);
  }
}

void AddOnlookers(Cast& cast, const FigureBook& book) {
  for (std::uint32_t skin = 1; skin <= onlookerSkins; ++skin) {
    const auto figure = std::make_shared<Figure>(book.Find("person", onlooker, skin));
    // Even skins are women, so four of the eight.
    cast.heroes.push_back({0, onlooker, townBoneType, skin, Cast::TownMotionCode, 0, skin % 2 == 0, 1.3f, figure});
  }
}

}  // namespace

std::string Cast::ColourOfElement(std::uint32_t element) {
  constexpr const char* colours[] = {"gold", "red", "blue", "green", "yellow", "purple"};
  // Element 2 gives blue; 6 and above lie past the list and give gold, like 0.
  return colours[element < std::size(colours) ? element : 0];
}

Cast Cast::Of(const OutputFolder& tables, const FigureBook& book) {
  Cast cast;
  AddHeroes(cast, tables, book);
  AddOnlookers(cast, book);
  // The race picks the figure, and the element picks its variant.
  for (const Protocol::Enemy& row : PackedRows<Protocol::Enemy>(tables))
    cast.enemies.push_back(
        {row, ColourOfElement(row.ElementType), std::make_shared<Figure>(book.Find("race", row.RaceNo, row.ElementType))});
  for (const Protocol::EquipSkin& skin : PackedRows<Protocol::EquipSkin>(tables))
    if (skin.EquipType >= 1 && skin.EquipType <= static_cast<std::uint8_t>(Protocol::EquipType::WeaponHeavyGunner))
      cast.weapons.push_back({skin, std::make_shared<Figure>(book.Find("weapon", skin.EquipType, skin.SkinCode))});
  return cast;
}

}  // namespace Radez::QV::Tools::Figures
