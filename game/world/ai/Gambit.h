#pragma once
// A gambit is one rule of an enemy's mind: gather candidates, test them, pick the targets, do something. Content writes them so:
//
//   - filter: {type: Foes, targetChoice: Closest}
//     condition: {type: WithinDistance, distance: 2.5}
//     task: {type: Attack, motion: ActiveSkill1}
//
// All rules of one enemy share one set of targets, so a rule without a filter goes on with what the rule before it left.
#include "engine/core/Asset.h"
#include "game/world/ai/Fwd.h"
#include "game/world/targeting/Targetable.h"

namespace Radez::QV::AI {

using Targeting::ITargetable;

// Whom an enemy has in mind.
class GambitTarget {
public:
  enum class Choice : std::int32_t { Random, Closest, Farthest, Forward };
  using Match = std::function<bool(const Ref<ITargetable>&)>;

  void SetAIController(const Ref<Engine::Component>& value) { owner = value; }
  const Targeting::TargetList& Targets() const { return targets; }  // each once, in the order in which they came

  void SetTargets(const Targeting::TargetList& candidates, bool includeDeadTargets, Choice choice);
  void AddTargets(const Targeting::TargetList& candidates, bool includeDeadTargets, Choice choice);
  bool FilterTargets(const Match& match);  // keeps those that match; true when one is left
  bool AnyTargets(const Match& match) const;
  void ClearTargets();
  // Chosen once after each filling: a target that dies is not replaced.
  Ref<ITargetable> GetTarget(bool allowDeadTargets);

private:
  Ref<ITargetable> Choose() const;

  Ref<Engine::Component> owner;
  Targeting::TargetList targets;
  Ref<ITargetable> target;
  Choice targetChoice = Choice::Random;
  bool isChoiceApplied = false;
};
ENUM_NAMES(GambitTarget::Choice, Random, Closest, Farthest, Forward)

// A filter, a condition or a task. Every enemy has copies of its own, so they may remember things.
class GambitObject : public Engine::Asset {
  FIELDS(GambitObject, (std::string, description))

public:
  void Initialize(AI::AIController& controller);

protected:
  virtual void OnAwake() {}  // it has just been given to its enemy

  bool IsBound() const { return aiController != nullptr; }  // the shared defaults never are
  AI::AIController& AIController() const { return *aiController; }
  GambitTarget& TargetHolder() const;
  Ref<QV::Actor> Actor() const;  // the enemy itself

private:
  AI::AIController* aiController = nullptr;  // owns this copy
};

class GambitFilter : public GambitObject {
protected:
  FIELDS(GambitFilter, (GambitTarget::Choice, targetChoice), (bool, allowDead))

public:
  static GambitFilter& DefaultFilter();

  virtual void OnFilter() {}

protected:
  void SetTargets(const Targeting::TargetList& targets, bool includeDeadTargets) const;
};

class GambitCondition : public GambitObject {
  FIELDS(GambitCondition, (bool, keepTargetsUnchanged))

public:
  static GambitCondition& DefaultCondition();

  bool OnEvaluate() { return FinalEvaluate(IsBound() && EvaluateAllTargets()); }

  virtual bool KeepTargetsUnchanged() const { return keepTargetsUnchanged; }  // else those who fail leave the set
  virtual bool IsFinalEvaluateOnly() const { return false; }                  // it does not look at the targets
  virtual bool EvaluateAllTargets();
  virtual bool EvaluateTarget(const Ref<ITargetable>& /*target*/) { return true; }
  virtual bool FinalEvaluate(bool result) { return result; }

  GambitTarget::Match Match() {
    return [this](const Ref<ITargetable>& target) { return EvaluateTarget(target); };
  }

protected:
  void InitializeMemberCondition(Ref<GambitCondition>& member) const;
};

class GambitTask : public GambitObject {
public:
  enum class Status : std::int32_t { Inactive, Failure, Success, Running };

  static GambitTask& DefaultTask();

  // --- At the ticks ---
  virtual bool IsValid() { return true; }   // asked before any filter
  virtual bool CanStart() { return true; }  // asked when the targets are chosen
  virtual void OnStart() {}
  virtual Status OnUpdate() { return Status::Success; }
  virtual bool CanAbort() { return false; }
  virtual void OnEnd() {}  // CurrentStatus tells how it ended

  // --- In every frame while it runs ---
  virtual void OnEngineUpdate() {}

  Status CurrentStatus() const { return currentStatus; }
  bool IsRunning() const { return currentStatus == Status::Running; }

private:
  friend class Gambit;
  Status currentStatus = Status::Inactive;
};

class Gambit {
  FIELDS(Gambit, (Ref<GambitFilter>, filter), (Ref<GambitCondition>, condition), (Ref<GambitFilter>, target), (Ref<GambitTask>, task))

public:
  enum class Status : std::int32_t { Inactive, ConditionFailure, TaskInvalid, TaskAborted, TaskRunning, TaskFailure, TaskSuccess };

  // What is left out does nothing, or is always true.
  GambitFilter& Filter() const { return filter ? *filter : GambitFilter::DefaultFilter(); }
  GambitCondition& Condition() const { return condition ? *condition : GambitCondition::DefaultCondition(); }
  GambitFilter& Target() const { return target ? *target : GambitFilter::DefaultFilter(); }
  GambitTask& Task() const { return task ? *task : GambitTask::DefaultTask(); }

  void CreateRuntimeInstance(Engine::Component& owner);
  void Initialize(AIController& controller);

  // True when it took the tick, whatever came of its task. A running gambit keeps its targets: it is updated without resetting them.
  bool Update(float now, bool forceResetTargets);
  void OneShotUpdate();  // from start to end in one go, leaving no status behind
  void OnTaskEnd(GambitTask::Status status);

  Status CurrentStatus() const { return currentStatus; }
  float StatusChangedTime() const { return statusChangedTime; }  // real seconds since the start
  void SetCurrentStatus(Status status, float now);

private:
  bool GiveUp(Status reason, float now);

  Status currentStatus = Status::Inactive;
  float statusChangedTime = 0;
};

// The rules of one mood of an enemy, the most urgent first.
class AIArchive : public Engine::Asset {
  FIELDS(AIArchive, (std::string, description), (std::vector<Gambit>, preProcesses), (std::vector<Gambit>, gambits),
         (std::vector<Gambit>, postProcesses))

public:
  Ref<AIArchive> CreateRuntimeInstance(Engine::Component& owner);  // a copy that shares nothing, and goes with its owner
  void Initialize(AIController& controller, int index);
  void Activate();    // runs the pre-processes, unless it is active
  void Deactivate();  // runs the post-processes, if it is

  std::vector<Gambit>& Gambits() { return gambits; }
  int ArchiveIndex() const { return archiveIndex; }
  bool IsActive() const { return isActive; }

private:
  int archiveIndex = 0;
  bool isActive = false;
};

}  // namespace Radez::QV::AI
