#pragma once
// Where the viewer takes its pictures: a floor in the evening light, a camera, and the sheet that they go on.
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/ImageFile.h"
#include "engine/ui/Label.h"
#include "tools/viewer/Shelf.h"

namespace Radez::QV::Viewer {

// From where a thing is seen. What is left open follows from its size.
struct Angle {
  float pitch = 0, yaw = 0;
  std::optional<float> distance;
  std::optional<Engine::vec3> target;
};

struct Wishes {
  std::vector<Angle> angles;                              // a picture from each
  int frames = 1;                                         // and so many of each, spread over
  std::optional<float> seconds;                           // this time, or that of the clip or effect
  float lift = 0, scale = 1;                              // of the thing
  std::string controller;                                 // bundle
  std::string skill;                                      // bundle, for its first slot
  std::vector<std::string> states;                        // of it; a row for each
  std::vector<std::pair<std::string, std::string>> held;  // bundles, and the bones that they are put on
};

class Studio {
public:
  Studio(Shelf& shelf, glm::ivec2 cell);
  ~Studio();

  // A bundle with a scene, a template or a mesh.
  void Photograph(const std::string& name, const Wishes& wishes);
  Engine::Pixels Sheet(int columns) const;

private:
  void PhotographScene(const std::string& name, const Wishes& wishes);
  void PhotographThing(const std::string& name, const Wishes& wishes, const std::string& state, const Angle& angle);
  Engine::Ref<Engine::SceneObject> Make(const std::string& name);
  Engine::Ref<Engine::Animator> Animate(Engine::SceneObject& thing, const Wishes& wishes, const std::string& state);
  void Teach(Engine::AnimatorOverrideController& controller, const std::string& skill);
  void Aim(const Angle& angle, const Engine::Bounds& bounds, float fieldOfView);
  void Shoot(const std::string& caption);

  Shelf& shelf;
  glm::ivec2 cell;
  std::unique_ptr<Engine::Display> display;
  Engine::Ref<Engine::Camera> camera;
  Engine::Ref<Engine::SceneObject> floor;
  Engine::Ref<Engine::Label> label;
  std::vector<Engine::Pixels> pictures;
};

}  // namespace Radez::QV::Viewer
