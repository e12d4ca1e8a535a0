// Steps that only a window has: its focus, and its keyboard.
#include "driver/Road.h"
#include "engine/device/App.h"
#include "engine/input/Input.h"

namespace Radez::QV::Roads {
namespace {

const Step elsewhere("elsewhere", [](Driver&, const Words&) { Engine::App::SetLeft(true); });
const Step minimise("minimise", [](Driver& driver, const Words&) { driver.Hide(true); });
// One frame runs after the window is shown again, so that the next step meets a game that has
// already moved on.
const Step comeBack("come-back", [](Driver& driver, const Words&) {
  driver.Hide(false);
  driver.Frames();
});

const Step key("key", [](Driver& driver, const Words& words) {
  using Engine::Key;
  static const std::map<std::string, Key> keys{{"Enter", Key::Enter}, {"End", Key::End}, {"SelectAll", Key::SelectAll}, {"Tab", Key::Tab}};
  const auto found = keys.find(words[0]);
  // A key without an entry in the table fails loudly instead of pressing nothing; a new key needs
  // its entry above.
  if (found == keys.end()) throw Mishap("no road has pressed that key yet");
  Engine::Input::Put({.kind = Engine::WindowEvent::Kind::KeyDown, .key = found->second});
  // The event is only put in line, and the game needs frames to act on it.
  driver.Frames(2);
});

}  // namespace
}  // namespace Radez::QV::Roads
