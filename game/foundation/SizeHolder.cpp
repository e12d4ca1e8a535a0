/*
 * Passes SizeHolder to REGISTER; nothing else is defined here.
 */
#include "game/foundation/SizeHolder.h"

namespace Radez::QV {
REGISTER(SizeHolder)
}
