#pragma once
// The icons of rows that many screens show.
#include "game/data/Fwd.h"
#include "game/ui/icons/IconInfo.h"

namespace Radez::QV::UI::Icons {

IconInfo IconOf(const Models::HeroEvolution& evolution);
IconInfo IconOf(const Models::QuestEnemy& questEnemy);
IconInfo MiniIconOf(const Models::EquipEvolution& evolution);  // beside whoever carries it

}  // namespace Radez::QV::UI::Icons
