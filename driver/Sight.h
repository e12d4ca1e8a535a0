#pragma once
// What a player sees of the game, asked for by name:
//
//   okButton            an object that is seen. Of several, the first from the top left; cell#3 is the third
//   cell#2/okButton     one somewhere below another
//   "Receive all"       the label whose text holds these words; @Words/Start, the one that shows this term
//   360,900             a point, in pixels from the top left
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Roads {

struct Mishap : std::runtime_error {
  using std::runtime_error::runtime_error;
};

namespace Sight {

std::vector<Ref<SceneObject>> Find(std::string_view name);
// The scene, the screen that stands in it, the open popup in front ("Menu/HeaderMenu"), or something that is seen.
bool Shows(std::string_view name);
// No scene, screen or popup is coming or going.
bool IsSettled();
std::string FrontPopup();  // empty when none stands open

inline constexpr const char* SwitchedOff = "it is switched off";
struct Touch {
  std::optional<vec2> Point;  // where a finger gets at it
  std::string Hindrance;      // else why not
};
Touch FindTouch(std::string_view name);
Touch TouchOn(const SceneObject& object);
// Of something on a canvas or in the world, whatever lies over it.
vec2 ScreenPointOf(const SceneObject& object);
std::string NameOf(vec2 screenPoint);
std::string PathOf(const SceneObject& object);

// All that listens for a finger, and that a finger gets at now.
struct Target {
  std::string Name;  // its path
  vec2 Point;
};
std::vector<Target> Targets();
std::string WhoTakesTouches();     // in the middle of the screen
std::vector<std::string> Texts();  // all that are seen

std::string StandingScreen();  // none while it changes
std::string Whereabouts();     // the scene, the screen and the popup
// The same, with the buttons and texts that are seen.
std::string Describe();

}  // namespace Sight
}  // namespace Radez::QV::Roads
