#pragma once
// Everybody and everything that the tables name and that has a figure.
#include "protocol/tables/Enemies.h"
#include "protocol/tables/Equips.h"
#include "tools/art/figures/Figure.h"

namespace Radez::QV::Tools::Figures {

struct Cast {
  using FigurePtr = std::shared_ptr<const Figure>;
  static constexpr std::uint16_t TownMotionCode = 993;  // of those who stand in the town's rooms

  // In one of his skins.
  struct Hero {
    std::uint16_t id, person;
    std::uint32_t boneType, skinCode;
    std::uint16_t motionCode;
    std::uint8_t job;  // 0: he does not fight
    bool isWoman;
    float height;
    FigurePtr figure;
    std::uint8_t element = 0;  // none for one who does not fight
  };
  struct Enemy {
    bool IsBoss() const { return row.EnemyRank == static_cast<std::uint8_t>(Protocol::EnemyRank::Boss); }

    Protocol::Enemy row;
    std::string colour;  // of his effects
    FigurePtr figure;
  };
  struct Weapon {
    Protocol::EquipSkin skin;
    FigurePtr figure;
  };

  static Cast Of(const OutputFolder& tables, const FigureBook& book);
  // That its effects have; gold for no element.
  static std::string ColourOfElement(std::uint32_t element);

  std::vector<Hero> heroes;  // each first in the skin that he begins with
  std::vector<Enemy> enemies;
  std::vector<Weapon> weapons;
};

}  // namespace Radez::QV::Tools::Figures
