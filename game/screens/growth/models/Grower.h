#pragma once
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Growth.h"

namespace Radez::QV::UI {

// He who grows, or that which does: a hero or a piece of equipment of the player's. Like the row that it holds, it stays as it was when
// the tables change.
class Grower {
  template <class Row>
  using RowPtr = Models::RowPtr<Row>;

public:
  Grower() = default;
  Grower(RowPtr<Models::UserHero> hero) : hero(std::move(hero)) {}
  Grower(RowPtr<Models::UserEquip> equip) : equip(std::move(equip)) {}

  explicit operator bool() const { return hero || equip; }
  Grower Refreshed() const;  // none when the player no longer has it

  // One of the two is none.
  const RowPtr<Models::UserHero>& Hero() const { return hero; }
  const RowPtr<Models::UserEquip>& Equip() const { return equip; }
  bool IsWeapon() const;
  bool IsAccessory() const { return equip && !IsWeapon(); }
  std::string Name() const;
  std::string IconAssetBundleName() const;

  std::uint16_t Level() const;
  std::int32_t Exp() const;  // within the level
  float RateOfCurrentExp() const;
  Protocol::LevelCurve Curve() const;
  bool IsMaxLevel() const { return Level() >= Curve().MaxLevel; }

  std::int32_t AwakeningLevel() const;
  std::int32_t MaxAwakeningLevel() const;

  std::int32_t Rarity() const;
  bool IsFirstEvolve() const;
  bool IsMaxEvolve() const;
  bool IsEvolvable() const { return !IsAccessory() && IsMaxLevel() && !IsMaxEvolve(); }  // as far as its level goes

  std::int32_t StatOnLevel(Protocol::Stat stat, std::int32_t level, std::int32_t awakeningLevel) const;

private:
  template <class Question>
  auto OfRow(Question ask) const;
  template <class Question>
  auto OfStage(Question ask) const;

  RowPtr<Models::UserHero> hero;
  RowPtr<Models::UserEquip> equip;
};

// How full a gauge of awakening is: 0 to 1.
float AwakeningRate(std::int64_t level, std::int32_t maxLevel);

}  // namespace Radez::QV::UI
