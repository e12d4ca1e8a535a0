#pragma once
#include <string>

namespace Radez::QV::SceneManagements {

// What whoever starts a scene change tells the new scene. Its screens look for it by its class: SceneRoot::TransferredDataAs.
class ISceneArgument {
public:
  virtual ~ISceneArgument() = default;
  virtual std::string StartScreenName() const = 0;
  virtual bool OverrideStartScreen() const = 0;  // the scene begins with that screen instead of its own first one
};

// The argument of each scene derives from this one.
class SceneArgumentBase : public ISceneArgument {
public:
  std::string StartScreenName() const override { return startScreenName; }
  bool OverrideStartScreen() const override { return overrideStartScreen; }

protected:
  std::string startScreenName;
  bool overrideStartScreen = false;
};

}  // namespace Radez::QV::SceneManagements
