#pragma once

namespace Radez::QV::SceneManagements {
class ISceneArgument;
}
