/*
 * Registers the component that holds a character's measurements.
 */
#include "game/foundation/rendering/SizeHolder.h"

namespace Radez::QV {
REGISTER(SizeHolder)
}
