/*
 * Registers the component that holds an object's number within its scene.
 */
#include "game/app/scenes/SceneIDHolder.h"

namespace Radez::QV {

REGISTER(SceneIDHolder)

}
