/*
 * Runs an enemy's rules. Gambit::Update asks the task whether it is valid, fills the target set
 * through the filter, lets the condition test or narrow it, lets Target() filter once more and
 * then drives the task. The set lives in the controller's GambitTarget, so all gambits of one
 * enemy share it, and the target is picked from it when GetTarget is first called. Objects are
 * duplicated by CreateRuntimeInstance and then bound to their controller by Initialize; both come
 * before the first Update.
 */
#include "game/world/ai/Gambit.h"

#include "engine/core/Single.h"
#include "engine/maths/Random.h"
#include "game/foundation/Extensions.h"
#include "game/world/ai/AIController.h"
#include "game/world/ai/Conditions.h"

namespace Radez::QV::AI {

using Targeting::ITargetableExtensions::IsNull, Targeting::ITargetableExtensions::IsNullOrDead;

REGISTER(AIArchive)

// --- GambitTarget ---

void GambitTarget::SetTargets(const Targeting::TargetList& candidates, bool includeDeadTargets, Choice choice) {
  targets.clear();
  AddTargets(candidates, includeDeadTargets, choice);
}

void GambitTarget::AddTargets(const Targeting::TargetList& candidates, bool includeDeadTargets, Choice choice) {
  for (const Ref<ITargetable>& candidate : candidates)
    if (std::find(targets.begin(), targets.end(), candidate) == targets.end()) targets.push_back(candidate);
  // Goes over the whole set, not just the newcomers: without includeDeadTargets, dead members
  // added earlier leave too.
  std::erase_if(targets, includeDeadTargets ? IsNull : IsNullOrDead);
  targetChoice = choice;
  isChoiceApplied = false;
}

bool GambitTarget::FilterTargets(const Match& match) {
  std::erase_if(targets, [&](const Ref<ITargetable>& member) { return IsNull(member) || !match(member); });
  // The chosen target may just have been removed, so the next GetTarget chooses again from what is
  // left.
  isChoiceApplied = false;
  return !targets.empty();
}

bool GambitTarget::AnyTargets(const Match& match) const {
  return std::ranges::any_of(targets, [&](const Ref<ITargetable>& member) { return !IsNull(member) && match(member); });
}

void GambitTarget::ClearTargets() {
  targets.clear();
  // Needed besides the empty set, because GetTarget returns the stored target once a choice has
  // been applied.
  target = {};
}

Ref<ITargetable> GambitTarget::GetTarget(bool allowDeadTargets) {
  // Chooses once per change of the set. Later calls get the same target, so a random choice does
  // not jump about while a task runs.
  if (!std::exchange(isChoiceApplied, true)) {
    std::erase_if(targets, IsNull);  // the set may have been filled ticks ago
    target = Choose();
  }
  // A target that has died is not replaced by another member: the caller gets null until the set
  // changes. It stays stored, so a caller that allows the dead still gets it.
  return (allowDeadTargets ? IsNull(target) : IsNullOrDead(target)) ? nullptr : target;
}

Ref<ITargetable> GambitTarget::Choose() const {
  // The random index and front() below need at least one member.
  if (targets.empty()) return {};
  const Engine::Transform& self = *owner->Transform();
  const auto wayTo = [&](const Ref<ITargetable>& member) { return member->Transform()->Position() - self.Position(); };
  // The squared distance is enough for an order: a way of (3, 0, 4) counts as 25.
  const auto distance = [&](const Ref<ITargetable>& member) { return glm::dot(wayTo(member), wayTo(member)); };
  const auto angle = [&](const Ref<ITargetable>& member) { return Engine::Angle(self.Forward(), wayTo(member)); };
  switch (targetChoice) {
    case Choice::Random: return targets[static_cast<std::size_t>(Engine::Random::Range(0, static_cast<int>(targets.size())))];
    case Choice::Closest: return ExtensionMethods::MinBy(targets, distance);
    case Choice::Farthest: return ExtensionMethods::MaxBy(targets, distance);
    case Choice::Forward: return ExtensionMethods::MinBy(targets, angle);
  }
  // For a choice without a case above: the first member, in the order in which the candidates were
  // added.
  return targets.front();
}

// --- Filters, conditions and tasks ---

void GambitObject::Initialize(AI::AIController& controller) {
  // Set before OnAwake, which may already need the controller, as WithinDistance does.
  aiController = &controller;
  OnAwake();
}

GambitTarget& GambitObject::TargetHolder() const { return aiController->TargetHolder(); }
Ref<Actor> GambitObject::Actor() const { return aiController->Actor(); }

GambitFilter& GambitFilter::DefaultFilter() { return Engine::Single<GambitFilter>(); }
GambitCondition& GambitCondition::DefaultCondition() { return Engine::Single<GambitConditions::AlwaysTrue>(); }
GambitTask& GambitTask::DefaultTask() { return Engine::Single<GambitTask>(); }

void GambitFilter::SetTargets(const Targeting::TargetList& targets, bool includeDeadTargets) const {
  TargetHolder().SetTargets(targets, includeDeadTargets, targetChoice);
}

bool GambitCondition::EvaluateAllTargets() {
  // Both ways succeed when at least one member matches, but FilterTargets also removes those that
  // fail, for the conditions, filters and tasks that follow.
  return KeepTargetsUnchanged() ? TargetHolder().AnyTargets(Match()) : TargetHolder().FilterTargets(Match());
}

void GambitCondition::InitializeMemberCondition(Ref<GambitCondition>& member) const {
  if (!member || member == &DefaultCondition()) {
    // The default is shared between enemies, so it is neither duplicated nor bound to one
    // controller.
    member = &DefaultCondition();
    return;
  }
  member = Engine::Duplicate(member, AIController());
  member->Initialize(AIController());
}

// --- Gambit ---

void Gambit::CreateRuntimeInstance(Engine::Component& owner) {
  // These objects store their controller, and tasks also their status, so enemies must not share
  // them. Empty fields stay empty.
  const auto duplicate = [&](auto& object) {
    if (object) object = Engine::Duplicate(object, owner);
  };
  duplicate(filter), duplicate(condition), duplicate(target), duplicate(task);
}

void Gambit::Initialize(AIController& controller) {
  for (GambitObject* object : std::initializer_list<GambitObject*>{filter.Get(), condition.Get(), target.Get(), task.Get()})
    if (object) object->Initialize(controller);
}

// Returns true if the gambit used the tick. Without forceResetTargets the filter, the condition
// and CanStart are skipped, and the task goes on with the set as it stands.
bool Gambit::Update(float now, bool forceResetTargets) {
  GambitTask& work = Task();
  if (!work.IsValid()) return GiveUp(Status::TaskInvalid, now);
  if (forceResetTargets) {
    Filter().OnFilter();
    if (!Condition().OnEvaluate()) return GiveUp(Status::ConditionFailure, now);
    Target().OnFilter();
    if (!work.CanStart()) return false;
  }
  // OnStart runs once per run of the task. A running task that can be aborted is ended here
  // instead of updated.
  if (work.currentStatus == GambitTask::Status::Inactive)
    work.OnStart();
  else if (work.IsRunning() && work.CanAbort())
    return GiveUp(Status::TaskAborted, now);

  const GambitTask::Status result = work.OnUpdate();
  if (result == GambitTask::Status::Failure || result == GambitTask::Status::Success) {
    OnTaskEnd(result);
    SetCurrentStatus(result == GambitTask::Status::Success ? Status::TaskSuccess : Status::TaskFailure, now);
  } else {
    // Keeps the task out of Inactive, so the next tick continues it without another OnStart.
    work.currentStatus = result;
    SetCurrentStatus(Status::TaskRunning, now);
  }
  return true;
}

// Leaves the tick to the next gambit.
bool Gambit::GiveUp(Status reason, float now) {
  // A running task must still get its OnEnd, for example when its condition fails halfway; one
  // that has not started gets none.
  if (Task().IsRunning()) OnTaskEnd(GambitTask::Status::Failure);
  SetCurrentStatus(reason, now);
  return false;
}

// For the pre- and postprocesses of an archive. The task gets a single OnUpdate whose result is
// ignored, so work that needs several ticks is cut short; the gambit's status is not touched.
void Gambit::OneShotUpdate() {
  GambitTask& work = Task();
  if (!work.IsValid()) return;
  Filter().OnFilter();
  if (!Condition().OnEvaluate()) return;
  Target().OnFilter();
  if (!work.CanStart()) return;
  work.OnStart();
  work.OnUpdate();
  work.OnEnd();
}

void Gambit::OnTaskEnd(GambitTask::Status status) {
  GambitTask& work = Task();
  // OnEnd can read here how the task ended. The reset to Inactive has to follow it, so that the
  // next Update starts the task afresh.
  work.currentStatus = status;
  work.OnEnd();
  work.currentStatus = GambitTask::Status::Inactive;
}

void Gambit::SetCurrentStatus(Status status, float now) {
  currentStatus = status;
  statusChangedTime = now;
}

// --- AIArchive ---

Ref<AIArchive> AIArchive::CreateRuntimeInstance(Engine::Component& owner) {
  const Ref<AIArchive> copy = Engine::Duplicate(Ref<AIArchive>(this), owner);
  // Covers the pre- and postprocesses as well, so no gambit of the copy is left with objects
  // shared with the source.
  for (std::vector<Gambit>* list : {&copy->gambits, &copy->preProcesses, &copy->postProcesses})
    for (Gambit& gambit : *list) gambit.CreateRuntimeInstance(owner);
  return copy;
}

void AIArchive::Initialize(AIController& controller, int index) {
  archiveIndex = index;
  for (std::vector<Gambit>* list : {&gambits, &preProcesses, &postProcesses})
    for (Gambit& gambit : *list) gambit.Initialize(controller);
}

void AIArchive::Activate() {
  // The flag is set before the loop, so a second call, even one from a preprocess, does nothing
  // until Deactivate has run.
  if (std::exchange(isActive, true)) return;
  for (Gambit& gambit : preProcesses) gambit.OneShotUpdate();
}

void AIArchive::Deactivate() {
  // An archive that was never activated runs no postprocesses, and an active one runs them once
  // per activation.
  if (!std::exchange(isActive, false)) return;
  for (Gambit& gambit : postProcesses) gambit.OneShotUpdate();
}

}  // namespace Radez::QV::AI
