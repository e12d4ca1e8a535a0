/*
 * Times two services that battles and screens lean on: sending a message through the global
 * broker, and stepping a frame while many timers wait.
 */
#include <benchmark/benchmark.h>

#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "game/foundation/events/Popups.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"

namespace Radez::QV {
namespace {

// A message to ten receivers.
void PublishMessage(benchmark::State& state) {
  std::uint32_t sum = 0;
  // The receivers add to a local by reference, so none of them may be called once this function
  // has returned.
  for (int i = 0; i < 10; ++i)
    Postman::GlobalBroker().Receive<Events::PopupClosedEvent>().Subscribe([&](const auto& closed) { sum += closed.PopupID(); });
  for (auto _ : state) Events::PopupClosedEvent::Get(1).PublishGlobal();
  benchmark::DoNotOptimize(sum);
  Engine::ResetSingles();
}
BENCHMARK(PublishMessage);

// A frame with a thousand timers of a battle.
void VirtualTimers(benchmark::State& state) {
  // A million seconds is more than eleven days, so no timer comes due and all thousand still wait
  // in the last frame.
  for (int i = 0; i < 1000; ++i) TimeManagements::VirtualTimeScaleSchedulers::Ally().Schedule(Engine::Seconds(1e6), [] {});
  for (auto _ : state) Engine::FrameLoop::Step();
  Engine::ResetSingles();
}
BENCHMARK(VirtualTimers);

}  // namespace
}  // namespace Radez::QV
