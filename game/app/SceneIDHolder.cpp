#include "game/app/SceneIDHolder.h"

namespace Radez::QV {

REGISTER(SceneIDHolder)

}
