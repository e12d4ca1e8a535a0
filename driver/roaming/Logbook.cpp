/*
 * Counts how often each screen and popup was seen, and measures memory and objects at each
 * homecoming. Homecomings are written as lines at once, while the looks are gathered by class and
 * become lines only in Text. That goes through all registered classes, so places never seen appear
 * with 0.
 */
#include "driver/roaming/Logbook.h"

#include <fstream>

#include "engine/device/Memory.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::Roads {
namespace {

// The class record is tested by making an object of it and casting that. A class that cannot be
// created gives a null sample, and the casts of null are null, so it is no place.
bool IsPlace(const Engine::ClassInfo& info) {
  const std::unique_ptr<Engine::Object> sample = info.Create ? info.Create() : nullptr;
  return dynamic_cast<UI::Popup::PopupBase*>(sample.get()) || dynamic_cast<SceneManagements::ScreenPresenterBase*>(sample.get());
}

// In kB, since it was last asked.
std::size_t TakeMostResidentMemory() {
  // Read before the peak is reset; the other way round, the height reached on the way would be
  // lost.
  const std::size_t most = Engine::Device::SystemCount("VmHWM");
  constexpr int forgetThePeak = 5;
  std::ofstream("/proc/self/clear_refs") << forgetThePeak;
  return most;
}

std::size_t CountObjects(const Engine::Transform& top) {
  std::size_t count = 1;
  for (const Engine::Transform* child : top.Children()) count += CountObjects(*child);
  return count;
}

}  // namespace

void Logbook::NotePlace() {
  if (const auto& scene = SceneManagements::SceneRootManager::Instance().NowSceneRoot())
    if (const auto& screen = scene->ScreenChanger().NowScreen()) ++looks[&screen->Class()];
  // Only popups that are fully open count, not those still on their way in or out.
  for (const Ref<UI::Popup::PopupBase>& popup : UI::Popup::PopupManager::Instance().Opened())
    if (popup->NowStatus() == UI::Popup::PopupBase::StatusType::Opened) ++looks[&popup->Class()];
}

void Logbook::NoteHomecoming(Seconds time) {
  std::size_t objects = 0;
  for (const SceneObject* root : Engine::Detail::ActiveRoots()) objects += CountObjects(*root->Transform());
  homecomings += Engine::Format("home {0} {1} {2} {3}\n", std::lround(time.count()), Engine::Device::HeapInUse() / 1024,
                                TakeMostResidentMemory(), objects);
}

std::string Logbook::Text() const {
  std::string text = homecomings;
  for (const Engine::ClassInfo* info : Engine::Registry::All())
    if (IsPlace(*info)) text += Engine::Format("place {0} {1}\n", info->ShortName, looks.contains(info) ? looks.at(info) : 0);
  return text;
}

}  // namespace Radez::QV::Roads
