#pragma once
#include "game/world/ai/Gambit.h"

namespace Radez::QV::AI {

enum class IntervalMode : std::int32_t { SpecifiedFrame, SpecifiedSeconds };
ENUM_NAMES(IntervalMode, SpecifiedFrame, SpecifiedSeconds)

// How often an enemy thinks: in physics steps, or in seconds of the enemies' time.
struct UpdateInterval {
  FIELDS(UpdateInterval, (IntervalMode, Mode), (int, Frames), (float, Seconds))
};

// The mind of one enemy. It decides at its ticks, and only on the room's master; a running task steers in the frames between.
class AIController : public Engine::Component {
  FIELDS(AIController, (AI::UpdateInterval, updateInterval), (std::vector<Ref<AIArchive>>, aiArchives))

public:
  static constexpr int BattleModeGambitArchiveIndex = 1;  // an enemy begins with archive 0, in which it waits

  void OnFrame() override;
  void OnDisabled() override { Terminate(); }

  // --- Before Initialize ---
  std::int32_t ID() const { return id; }
  void SetID(std::int32_t value) { id = value; }
  const AI::UpdateInterval& UpdateInterval() const { return updateInterval; }
  void SetUpdateInterval(const AI::UpdateInterval& value) { updateInterval = value; }
  const std::vector<Ref<AIArchive>>& Archives() const { return aiArchives; }
  void SetArchives(const std::vector<Ref<AIArchive>>& archives);  // keeps copies

  // --- Its life ---
  void Initialize();  // starts at archive 0; without archives the enemy never acts
  void Terminate();
  bool IsInitialized() const { return isInitialized; }
  void UpdateController(float now);  // one tick
  void SwitchGambits(int index);     // aborts what runs; an index without an archive does no more than that

  int ActiveArchiveIndex() const { return activeArchiveIndex; }
  Ref<AIArchive> ActiveArchive() const;

  // --- For conditions and tasks. Each answer is none without a target ---
  const Ref<QV::Actor>& Actor();
  GambitTarget& TargetHolder() { return targetHolder; }
  std::optional<vec3> TryGetTargetPosition(bool allowDeadTargets);
  // Where a body of that radius touches the target's box.
  std::optional<vec3> TryGetOBBTargetPosition(float selfRadius, bool allowDeadTargets, bool useTargetHeight);
  std::optional<quat> TryGetTargetRotation(bool onlyY, bool allowDeadTargets);

private:
  bool IsThinking() const;
  void StopRunningGambit(GambitTask::Status ofTask, Gambit::Status ofGambit);

  std::int32_t id = 0;
  Ref<AIScheduler> scheduler;
  Ref<QV::Actor> actor;
  GambitTarget targetHolder;
  Gambit* runningGambit = nullptr;  // of one of the archives
  int activeArchiveIndex = 0;
  bool ownsArchives = false;
  bool isInitialized = false;
};

// Ticks the minds of the scene, each at its own pace, until the battle is over.
class AIScheduler : public Engine::Component {
public:
  static Ref<AIScheduler> GetScheduler();   // made on first use
  static Ref<AIScheduler> FindScheduler();  // or none

  void OnCreated() override;
  void OnDestroyed() override { DisableAllControllers(); }

  void EnableController(const Ref<AIController>& controller);
  void DisableController(const Ref<AIController>& controller);
  void DisableAllControllers();
  std::vector<Ref<AIController>> AIControllers() const;

  bool IsPaused() const { return isPaused; }
  void SetPaused(bool value) { isPaused = value; }

private:
  using Tick = std::pair<Ref<AIController>, Subscription>;

  std::vector<Tick> ticks;
  bool isPaused = false;
};

}  // namespace Radez::QV::AI
