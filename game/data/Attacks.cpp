/*
 * Registers the tables of normal attacks; opening an unregistered table raises.
 */
#include "game/data/Attacks.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Attack)
REGISTER_TABLE(AttackMove)
REGISTER_TABLE(FlickAttack)

}  // namespace Radez::QV::Models
