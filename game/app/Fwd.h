#pragma once

namespace Radez::QV::SceneManagements {
class ISceneArgument;
class SceneControlData;
class SceneRoot;
class SceneRootManager;
class SceneTransitionData;
class ScreenChanger;
class ScreenPresenterBase;
struct SceneData;
}  // namespace Radez::QV::SceneManagements

namespace Radez::QV::Screens {
class IScreenArgument;
}
