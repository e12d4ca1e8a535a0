/*
 * Registers the skill table; opening it unregistered would raise.
 */
#include "game/data/Skills.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Skill)

}  // namespace Radez::QV::Models
