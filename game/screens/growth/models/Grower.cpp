/*
 * Answers questions about growth for whichever row is held, so that callers need not tell a hero
 * from equipment. Questions that both kinds answer alike go through two templates, to the row or
 * to its present stage; the others choose between the two by hand. Apart from IsWeapon, the
 * methods here dereference a row unchecked, so an empty Grower must be tested first.
 */
#include "game/screens/growth/models/Grower.h"

#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::UI {

// The question is compiled for both row types, so it has to be a generic lambda whose two answers
// share a common type.
template <class Question>
auto Grower::OfRow(Question ask) const {
  return hero ? ask(*hero) : ask(*equip);
}
template <class Question>
auto Grower::OfStage(Question ask) const {
  return hero ? ask(*hero->HeroEvolution()) : ask(*equip->EquipEvolution());
}

// The held row is left as it is; the caller has to take the result, and test it, since it may be
// none.
Grower Grower::Refreshed() const {
  return OfRow([](const auto& row) { return Grower(row.RefreshedInstance()); });
}

bool Grower::IsWeapon() const { return equip && equip->IsWeapon(); }
std::string Grower::Name() const { return hero ? hero->HeroEvolution()->DisplayName() : equip->EquipEvolution()->Name; }
std::string Grower::IconAssetBundleName() const {
  return OfStage([](const auto& stage) { return stage.IconAssetBundleName(); });
}

std::uint16_t Grower::Level() const { return hero ? hero->Level : equip->Level; }
std::int32_t Grower::Exp() const { return static_cast<std::int32_t>(hero ? hero->Exp : equip->Exp); }
float Grower::RateOfCurrentExp() const { return hero ? hero->RateOfCurrentExp() : equip->RateOfCurrentExp(); }
// Either row is turned into a LevelCurve by value, so the caller's curve does not depend on the
// row.
Protocol::LevelCurve Grower::Curve() const {
  if (hero) return *hero->HeroEvolution()->HeroLevelupExp();
  return *equip->EquipEvolution()->EquipLevelupExp();
}

std::int32_t Grower::AwakeningLevel() const { return hero ? hero->AwakeningLevel : equip->AwakeningLevel; }
std::int32_t Grower::MaxAwakeningLevel() const {
  return OfStage([](const auto& stage) { return stage.MaxAwakeningLevel; });
}

std::int32_t Grower::Rarity() const { return hero ? hero->Rarity() : equip->Rarity(); }
bool Grower::IsFirstEvolve() const { return hero ? hero->IsFirstEvolve() : equip->IsFirstEvolve(); }
bool Grower::IsMaxEvolve() const { return hero ? hero->IsMaxEvolve() : equip->IsMaxEvolve(); }

std::int32_t Grower::StatOnLevel(Protocol::Stat stat, std::int32_t level, std::int32_t awakeningLevel) const {
  return OfRow([&](const auto& row) { return row.StatOnLevel(stat, level, awakeningLevel); });
}

// 2 of 5 gives 0.4, and 7 of 5 stays at 1. A highest level of 0 gives 0 instead of a division by
// zero.
float AwakeningRate(std::int64_t level, std::int32_t maxLevel) {
  return maxLevel > 0 ? std::clamp(static_cast<float>(level) / static_cast<float>(maxLevel), 0.0f, 1.0f) : 0;
}

}  // namespace Radez::QV::UI
