/*
 * Lets an actor choose and run gambits from the active one of its archives. The scheduler holds
 * one tick subscription for each enabled controller and calls UpdateController, which goes on with
 * the running gambit or searches the list for another. OnFrame drives the running task between
 * ticks. Initialize must come before any of this, and Terminate undoes it by stopping the gambit
 * and leaving the scheduler.
 */
#include "game/world/ai/AIController.h"

#include "engine/maths/Random.h"
#include "engine/net/Rooms.h"
#include "game/battle/actors/Actor.h"
#include "game/foundation/maths/MathUtility.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::AI {
namespace {

struct SchedulerOfScene {
  Ref<AIScheduler> instance;
};

float RealNow() { return static_cast<float>(Engine::Clock::RealTime()); }

// Each begins after a delay of its own, so that a wave of enemies does not think in one frame.
Observable<Unit> TicksOf(const UpdateInterval& interval) {
  // Counts physics steps, at least one even if Frames is 0 or less. This mode has neither the
  // random delay nor the enemies' time scale.
  if (interval.Mode == IntervalMode::SpecifiedFrame)
    return Engine::EveryFrames(std::max(interval.Frames, 1), Engine::FrameKind::PhysicsStep);
  const Seconds period(interval.Seconds);
  // With a period of 0.5 s and a random value of 0.4, the interval starts after 0.2 s.
  return Engine::Timer(period * Engine::Random::Value()).SelectMany([period] {
    return Engine::Interval(period, &TimeManagements::VirtualTimeScaleSchedulers::Enemy()).AsUnit();
  });
}

}  // namespace

REGISTER(AIController)
REGISTER(AIScheduler)

// --- Its life ---

void AIController::SetArchives(const std::vector<Ref<AIArchive>>& archives) {
  // The running gambit belongs to the archives that are about to be replaced, so it is stopped
  // first. Ticks begin again only after another Initialize.
  Terminate();
  std::vector<Ref<AIArchive>> copies;
  for (const Ref<AIArchive>& archive : archives)
    if (archive) copies.push_back(archive->CreateRuntimeInstance(*this));
  // Initialize passes aiArchives itself as the argument, so the list must not change until all
  // copies are made.
  aiArchives = std::move(copies);
  ownsArchives = true;
}

void AIController::Initialize() {
  if (isInitialized) return;
  if (!ownsArchives) SetArchives(aiArchives);  // those of its template are shared with all its copies
  // Without archives the controller stays uninitialized, and a later call can try again.
  if (aiArchives.empty()) return;
  isInitialized = true;
  runningGambit = nullptr;
  activeArchiveIndex = 0;
  targetHolder.SetAIController(this);
  scheduler = AIScheduler::GetScheduler();
  scheduler->EnableController(this);
}

void AIController::Terminate() {
  if (std::exchange(isInitialized, false)) StopRunningGambit(GambitTask::Status::Inactive, Gambit::Status::Inactive);
  if (scheduler) scheduler->DisableController(this);
}

void AIController::StopRunningGambit(GambitTask::Status ofTask, Gambit::Status ofGambit) {
  // Cleared before the callbacks below, so that a nested call would find nothing left to stop.
  Gambit* stopped = std::exchange(runningGambit, nullptr);
  if (!stopped) return;
  if (stopped->Task().IsRunning()) stopped->OnTaskEnd(ofTask);
  stopped->SetCurrentStatus(ofGambit, RealNow());
}

// --- Thinking ---

bool AIController::IsThinking() const { return isInitialized && scheduler && !scheduler->IsPaused() && !Maps::MapStatus::IsPaused(); }

void AIController::UpdateController(float now) {
  const Engine::RoomMemberPtr master = Engine::RoomService::Get().Master();
  // Only the client whose local member is the room's master makes decisions.
  if (!IsThinking() || !master || !master->IsLocal()) return;
  const auto takesTick = [this, now](Gambit& gambit, bool forceResetTargets) {
    const bool hasTaken = gambit.Update(now, forceResetTargets);
    // A gambit is remembered only if its task still runs after the update. One that declines, or
    // finishes within the tick, leaves null, and the next tick searches from the top.
    runningGambit = hasTaken && gambit.Task().IsRunning() ? &gambit : nullptr;
    return hasTaken;
  };
  // The running gambit goes first and keeps its targets. If A declines and B takes the tick and
  // keeps running, C is not asked, and the next tick goes straight to B without trying A.
  if (runningGambit && takesTick(*runningGambit, false)) return;
  ActiveArchive()->Activate();
  for (Gambit& gambit : ActiveArchive()->Gambits())
    if (takesTick(gambit, true)) return;
}

void AIController::OnFrame() {
  if (runningGambit && IsThinking()) runningGambit->Task().OnEngineUpdate();
}

void AIController::SwitchGambits(int index) {
  // Stops the gambit even when the index turns out to be out of range; the active archive then
  // stays as it is.
  StopRunningGambit(GambitTask::Status::Failure, Gambit::Status::TaskAborted);
  if (index < 0 || index >= std::ssize(aiArchives)) return;
  // The range check above also proves that the list is not empty, so there is an archive here. The
  // new one is activated by the next search in UpdateController.
  ActiveArchive()->Deactivate();
  activeArchiveIndex = index;
}

Ref<AIArchive> AIController::ActiveArchive() const {
  return activeArchiveIndex < std::ssize(aiArchives) ? aiArchives[static_cast<std::size_t>(activeArchiveIndex)] : nullptr;
}

// --- For conditions and tasks ---

const Ref<Actor>& AIController::Actor() {
  if (!actor) actor = GetComponent<QV::Actor>();
  return actor;
}

std::optional<vec3> AIController::TryGetTargetPosition(bool allowDeadTargets) {
  const Ref<ITargetable> target = targetHolder.GetTarget(allowDeadTargets);
  if (!target) return {};
  return target->Transform()->Position();
}

std::optional<vec3> AIController::TryGetOBBTargetPosition(float selfRadius, bool allowDeadTargets, bool useTargetHeight) {
  const Ref<ITargetable> target = targetHolder.GetTarget(allowDeadTargets);
  if (!target) return {};
  vec3 point = MathUtility::GetDestinationToBox(Transform()->Position(), selfRadius, target->Transform(), vec3(0), target->ColliderSize());
  if (useTargetHeight) point.y = target->Transform()->Position().y;
  return point;
}

std::optional<quat> AIController::TryGetTargetRotation(bool onlyY, bool allowDeadTargets) {
  const std::optional<vec3> position = TryGetTargetPosition(allowDeadTargets);
  if (!position) return {};
  vec3 way = *position - Transform()->Position();
  if (onlyY) way.y = 0;
  // Too short a way has no usable direction, so the present rotation is kept. A distance of 0.03
  // gives 0.0009 and keeps it; 0.04 gives 0.0016 and turns.
  return glm::dot(way, way) > 0.001f ? Engine::LookRotation(way) : Transform()->Rotation();
}

// --- AIScheduler ---

Ref<AIScheduler> AIScheduler::FindScheduler() { return Engine::Single<SchedulerOfScene>().instance; }

// Creates the scheduler on first need, whereas FindScheduler may return null.
Ref<AIScheduler> AIScheduler::GetScheduler() {
  Ref<AIScheduler>& instance = Engine::Single<SchedulerOfScene>().instance;
  if (!instance) instance = Engine::NewObject("AIScheduler")->AddComponent<AIScheduler>();
  return instance;
}

void AIScheduler::OnCreated() {
  // Finishes after which the battle can continue are passed over. The controllers dropped here
  // keep isInitialized, so one needs Terminate before Initialize will enable it again.
  Postman::SceneBroker()
      .Receive<Events::Maps::MapFinish>()
      .First([](const Events::Maps::MapFinish& finish) { return !finish.CanBattleContinue(); })
      .Subscribe([this] { DisableAllControllers(); })
      .AddTo(this);
}

void AIScheduler::EnableController(const Ref<AIController>& controller) {
  // A second subscription would make the controller think twice in each period.
  if (std::ranges::find(ticks, controller, &Tick::first) != ticks.end()) return;
  int index = 0;
  // The archives are initialized before the subscription, so the first tick finds them ready.
  for (const Ref<AIArchive>& archive : controller->Archives()) archive->Initialize(*controller, index++);
  ticks.emplace_back(controller,
                     TicksOf(controller->UpdateInterval()).Subscribe([controller] { controller->UpdateController(RealNow()); }));
}

void AIScheduler::DisableController(const Ref<AIController>& controller) {
  const auto found = std::ranges::find(ticks, controller, &Tick::first);
  if (found == ticks.end()) return;
  found->second.Dispose();
  ticks.erase(found);
}

void AIScheduler::DisableAllControllers() {
  for (const Tick& tick : std::exchange(ticks, {})) tick.second.Dispose();
}

// Returns a copy of the list, so a caller may enable or disable controllers while walking through
// it.
std::vector<Ref<AIController>> AIScheduler::AIControllers() const {
  std::vector<Ref<AIController>> controllers;
  for (const Tick& tick : ticks) controllers.push_back(tick.first);
  return controllers;
}

}  // namespace Radez::QV::AI
