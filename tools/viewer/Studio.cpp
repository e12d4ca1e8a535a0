/*
 * Photographs bundles in a hidden window and lays the pictures out on one sheet. Photograph sends
 * scenes one way and things the other; both aim the camera, let frames pass and call Shoot, which
 * appends to `pictures`. Sheet then copies these in the order they were taken. Time moves only
 * when frames are stepped, so clips and effects are caught at chosen moments, however long the
 * drawing takes.
 */
#include "tools/viewer/Studio.h"

#include <unistd.h>

#include "engine/core/Scenes.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/Wiring.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Screen.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/foundation/objects/Layers.h"

namespace Radez::QV::Viewer {

using Engine::Bounds;
using Engine::SceneObject;

namespace {

constexpr float studioFrame = 1.0f / 60;

void Pass(float seconds) { Engine::FrameLoop::Step(Engine::Seconds(seconds)); }

// Empty when nothing has a renderer, so that the callers can put in bounds of their own.
std::optional<Bounds> BoundsOfAll(const std::vector<Ref<SceneObject>>& roots) {
  std::optional<Bounds> all;
  for (const Ref<SceneObject>& root : roots)
    for (const auto& renderer : root->GetComponentsInChildren<Engine::Renderer>()) {
      const Bounds one = renderer->Bounds();
      all = all ? Bounds::FromCorners(glm::min(all->Min(), one.Min()), glm::max(all->Max(), one.Max())) : one;
    }
  return all;
}

}  // namespace

Studio::Studio(Shelf& shelf, glm::ivec2 cell) : shelf(shelf), cell(cell), display(Engine::MakeWindow()) {
  // The window is as large as one cell, because Sheet copies each picture as exactly that many
  // pixels.
  display->Open({.width = cell.x, .height = cell.y, .hidden = true});
  Engine::Screen::Set(cell.x, cell.y);
  const Ref<SceneObject> studio = Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>("viewer/Studio"));
  // The camera, floor and label have to outlast the scenes that PhotographScene loads and unloads.
  Engine::KeepAcrossScenes(studio);
  camera = studio->GetComponentInChildren<Engine::Camera>();
  floor = studio->Transform()->FindChild("Floor")->Host();
  label = studio->GetComponentInChildren<Engine::Label>();
  label->SetFontSize(13 / Engine::Screen::PixelsPerUnit());
}

// The screen must let go of the display before the members are destroyed.
Studio::~Studio() { Engine::Screen::ShowOn(nullptr); }

// A scene is taken once from each angle, whatever the states. For a thing, no states count as one
// empty state, which leaves the animator in the state it starts with.
void Studio::Photograph(const std::string& name, const Wishes& wishes) {
  if (shelf.Open(name)->IsScene()) return PhotographScene(name, wishes);
  for (const std::string& state : wishes.states.empty() ? std::vector<std::string>{""} : wishes.states)
    for (const Angle& angle : wishes.angles) PhotographThing(name, wishes, state, angle);
}

void Studio::PhotographScene(const std::string& name, const Wishes& wishes) {
  floor->SetActive(false);
  const std::string scene = Engine::Path(name).stem();
  const auto roots = shelf.LoadScene(name).RootObjects();
  // Without a wish for seconds, a tenth of a second passes, about six frames.
  for (float time = 0; time < wishes.seconds.value_or(0.1f); time += studioFrame) Pass(studioFrame);
  // The camera looks at the middle of the scene at height 0, and a fixed extent of 4 replaces the
  // scene's own size.
  for (const Angle& angle : wishes.angles) {
    // A map's sky and cloud sea reach far beyond what one wants to see.
    Aim(angle, {BoundsOfAll(roots).value_or(Bounds{}).centre * vec3(1, 0, 1), vec3(4)}, 45);
    Shoot(scene);
  }
  Await(Engine::Scenes::Unload(scene));
  floor->SetActive(true);
}

// Each state and angle gets a fresh copy, so none begins with the pose or the time of the one
// before.
void Studio::PhotographThing(const std::string& name, const Wishes& wishes, const std::string& state, const Angle& angle) {
  const Ref<SceneObject> thing = Make(name);
  // Things of the interface go under the label's parent; `false` keeps their local placement.
  if (thing->Layer() == Layers::UI) thing->Transform()->SetParent(label->Transform()->Parent(), false);
  thing->Transform()->SetLocalPosition(thing->Transform()->LocalPosition() + vec3(0, wishes.lift, 0));
  thing->Transform()->SetLocalScale(thing->Transform()->LocalScale() * wishes.scale);
  const Bounds bounds = BoundsOfAll({thing}).value_or(Bounds{{0, 0.7f, 0}, vec3(1.7f)});
  // Bounds are measured before weapons are attached and before the animation starts. A named state
  // therefore gets 1.4 times the room for its movement.
  Aim(angle, {bounds.centre, bounds.extents * (state.empty() ? 1.0f : 1.4f)}, 25);
  for (const auto& [held, bone] : wishes.held) {
    // The search also does the work: at the bone it makes the weapon and hangs it there, and its
    // result tells whether the bone was found.
    const bool isThere = Engine::FindNearest(*thing, [&, &held = held, &bone = bone](SceneObject& object) {
      if (object.Name() == bone) Make(shelf.Matching(held).front())->Transform()->SetParent(object.Transform(), false);
      return object.Name() == bone;
    });
    if (!isThere) throw std::runtime_error(name + " has no " + bone);
  }

  float length = 0;
  // A clip's length takes precedence over that of the particles, and wished seconds over both.
  if (const auto particles = thing->GetComponentInChildren<Engine::ParticleSystem>()) length = particles->Duration();
  if (const auto animator = Animate(*thing, wishes, state)) length = animator->State().Length;
  length = wishes.seconds.value_or(length);
  float time = 0;
  for (int frame = 0; frame < wishes.frames; ++frame) {
    // Pictures are taken 0.3 into each equal share of the length: for 2 seconds and 4 frames at
    // about 0.15, 0.65, 1.15 and 1.65. The loop stops a frame early because Shoot steps one
    // itself, which the next line counts.
    for (; time < length * (frame + 0.3f) / wishes.frames - studioFrame; time += studioFrame) Pass(studioFrame);
    time += studioFrame;
    // The first picture bears the state or the bundle's name, later ones their time: "0.650000" is
    // cut to "0.65".
    Shoot(frame > 0 ? std::to_string(time).substr(0, 4) : state.empty() ? Engine::Path(name).stem().string() : state);
  }
  Engine::Destroy(thing);
  Pass(studioFrame);
}

// A template is instantiated. A bare mesh has neither object nor material, so it gets a new object
// and the built-in figure material.
Ref<SceneObject> Studio::Make(const std::string& name) {
  const Ref<Engine::Object> loaded = shelf.Load(name);
  if (const auto original = loaded.As<SceneObject>()) return Engine::Instantiate(original);
  const auto mesh = loaded.As<Engine::Mesh>();
  if (!mesh) throw std::runtime_error(name + " is neither a scene, a template nor a mesh");
  const Ref<SceneObject> thing = Engine::NewObject(name);
  const auto renderer = thing->AddComponent<Engine::MeshRenderer>();
  renderer->SetMesh(mesh);
  renderer->SetSharedMaterials({Engine::BuiltIn::Load<Engine::Material>("Materials/Figure")});
  return thing;
}

// Returns null without an animator or a controller, and PhotographThing then keeps the length it
// has.
Ref<Engine::Animator> Studio::Animate(SceneObject& thing, const Wishes& wishes, const std::string& state) {
  const auto animator = thing.GetComponentInChildren<Engine::Animator>();
  if (!animator) return {};
  animator->SetFireEvents(false);  // nobody is there to hear them
  if (!wishes.controller.empty()) {
    const Ref<Engine::Object> loaded = shelf.Load(shelf.Matching(wishes.controller).front());
    const auto clips = loaded.As<Animations::SerializableAnimatorOverrideController>();
    // Only an override controller can have its clips replaced, so a skill has no effect on another
    // kind. That one is set as it was loaded.
    const Ref<Engine::AnimatorOverrideController> own = clips ? clips->ToRuntimeAnimatorController() : nullptr;
    if (own && !wishes.skill.empty()) Teach(*own, wishes.skill);
    animator->SetController(own ? Ref<Engine::RuntimeAnimatorController>(own) : loaded.As<Engine::RuntimeAnimatorController>());
  }
  if (!animator->Controller()) return {};
  // "Move:Velocity=1" sets a parameter too.
  std::istringstream words(state);
  // "Move:Velocity=1" splits into the state "Move" and the pair "Velocity", "1"; more pairs may
  // follow, each after a colon. With nothing before the first colon, only parameters are set.
  std::string name;
  std::getline(words, name, ':');
  for (std::string parameter, value; std::getline(words, parameter, '=') && std::getline(words, value, ':');)
    animator->SetFloat(Engine::NameId(parameter), std::stof(value));
  if (!name.empty()) animator->Play(Engine::NameId(name));
  // An update of no seconds, after Play and before PhotographThing reads the length of the current
  // state.
  animator->Update(0);
  return animator;
}

// Puts the package's three clips in place of those the controller knows by these names, so it has
// to come before the controller is set and played.
void Studio::Teach(Engine::AnimatorOverrideController& controller, const std::string& skill) {
  const auto package = shelf.Load(shelf.Matching(skill).front()).As<ActorControllers::ActiveSkillAnimationPackage>();
  if (!package) throw std::runtime_error(skill + " is no skill's motion");
  controller.Replace("active_skill_start_1", package->Start);
  controller.Replace("active_skill_loop_1", package->Loop);
  controller.Replace("active_skill_end_1", package->End);
}

void Studio::Aim(const Angle& angle, const Bounds& bounds, float fieldOfView) {
  // `half` is the half height that must fit, with the width converted by the aspect. At an aspect
  // of 0.8, extents 1 wide and 0.9 high give 1.25. With a field of view of 25 degrees the distance
  // is then 1.25 * 1.15 / 0.222 + 0.5, about 7; the last term allows for the depth.
  const float width = std::max(bounds.extents.x, bounds.extents.z), half = std::max(bounds.extents.y, width / camera->Aspect());
  const float distance = angle.distance.value_or(half * 1.15f / std::tan(glm::radians(fieldOfView / 2)) + width * 0.5f);
  const quat turn = Engine::FromEuler(angle.pitch, angle.yaw, 0);
  camera->SetFieldOfView(fieldOfView);
  camera->Transform()->Set(angle.target.value_or(bounds.centre) - turn * Engine::Axis::Forward * distance, turn);
}

// The capture is only requested before the frame, and the file is read after it, so the step
// between them has to stay. The display is shown for this one frame. The process number keeps
// viewers that run side by side from sharing a file.
void Studio::Shoot(const std::string& caption) {
  const Engine::Path file = std::filesystem::temp_directory_path() / ("viewer-" + std::to_string(getpid()) + ".png");
  label->SetText(caption);
  Engine::Screen::ShowOn(display.get());
  Engine::Screen::Capture(file);
  Pass(studioFrame);
  Engine::Screen::ShowOn(nullptr);
  pictures.push_back(Engine::DecodeImage(Engine::ReadFile(file)).value());
  std::filesystem::remove(file);
}

Engine::Pixels Studio::Sheet(int columns) const {
  const int count = static_cast<int>(pictures.size());
  columns = std::clamp(columns, 1, std::max(count, 1));
  // Rows are rounded up: 10 pictures in 8 columns need (10 + 7) / 8 = 2. Places left over stay
  // zero, that is transparent.
  Engine::Pixels sheet{.width = columns * cell.x, .height = (count + columns - 1) / columns * cell.y};
  sheet.bytes.resize(std::size_t{4} * sheet.width * sheet.height);
  for (int i = 0; i < count; ++i)
    for (int row = 0; row < cell.y; ++row) {
      // Counted in pixels, hence the 4 below. Picture 9 of 8 columns begins at one cell across and
      // one cell down.
      const std::size_t to = static_cast<std::size_t>(i / columns * cell.y + row) * sheet.width + i % columns * cell.x;
      std::copy_n(pictures[i].bytes.begin() + 4 * row * cell.x, 4 * cell.x, sheet.bytes.begin() + 4 * to);
    }
  return sheet;
}

}  // namespace Radez::QV::Viewer
