/*
 * Runs the layered states of one controller on a figure and yields a pose, callbacks and due
 * events. Requests wait as wishes until Advance, which starts states, moves their time, mixes
 * their clips layer by layer and writes the result. States and layers are held by index, so a
 * callback that resets the player makes indexes and references stale; a counter of resets reveals
 * this and the update breaks off. FireEvents has to follow each Advance, because the next one
 * empties the list of due events.
 */
#include "engine/animation/AnimatorPlayer.h"

#include "engine/core/ErrorHook.h"
#include "engine/core/NameId.h"
#include "engine/core/Transform.h"
#include "engine/data/Log.h"

namespace Engine::Detail {
namespace {

// How much each motion counts at the point of the parameters: on a line its two neighbours, in a plane by nearness.
void WeighMotions(const std::vector<AnimatorMotion>& motions, vec2 point, std::vector<float>& weights) {
  weights.assign(motions.size(), 0);
  float sum = 0;
  // Each motion starts at 1 and loses weight the further the point lies towards another one; the
  // strictest neighbour decides. With motions at 0, 1 and 3 and the point at 2, the one at 0 falls
  // to -1 and is clamped to 0, the other two get 0.5 each.
  for (std::size_t i = 0; i < motions.size(); ++i) {
    float weight = 1;
    for (std::size_t j = 0; j < motions.size(); ++j) {
      const vec2 way = motions[j].at - motions[i].at;
      const float length = glm::dot(way, way);
      // Motions at the same place have no direction between them and are skipped here; they end up
      // with equal weights.
      if (i != j && length > 0) weight = std::min(weight, 1 - glm::dot(point - motions[i].at, way) / length);
    }
    weights[i] = std::clamp(weight, 0.0f, 1.0f);
    sum += weights[i];
  }
  // The weights are brought to a sum of 1, since in a plane several motions can overlap to more
  // than that.
  for (float& weight : weights) weight = sum > 0 ? weight / sum : 1.0f / static_cast<float>(motions.size());
}

}  // namespace

AnimatorPlayer::~AnimatorPlayer() = default;

// Behaviours are duplicated for this owner, so two animators with one controller do not share
// their state. Ids are computed once here and later compared as numbers. Slots stay, and BindingOf
// finds them again for the new clips.
void AnimatorPlayer::SetController(const Ref<RuntimeAnimatorController>& value) {
  controller = value;
  behaviours.clear();
  behavioursOf.clear();
  bindings.clear();
  stateIds.clear();
  Reset();
  const AnimatorController* base = controller ? controller->Base() : nullptr;
  if (!base) return;
  const auto addCopies = [this](const std::vector<Ref<StateBehaviour>>& originals, std::vector<Ref<StateBehaviour>> list) {
    for (const Ref<StateBehaviour>& original : originals)
      if (original) list.push_back(behaviours.emplace_back(Duplicate(original, owner)));
    return list;
  };
  const std::vector<Ref<StateBehaviour>> ofAllStates = addCopies(base->Behaviours(), {});
  for (const AnimatorLayer& layer : base->Layers()) {
    const int index = static_cast<int>(stateIds.size());
    std::vector<StateIds>& ids = stateIds.emplace_back();
    for (const AnimatorState& state : layer.states) {
      // The size of ids is the index of the state being added, so this has to come before the
      // push_back below. The copies for all states stand first in each list and are called first.
      if (auto own = addCopies(state.behaviours, ofAllStates); !own.empty())
        behavioursOf[{index, static_cast<int>(ids.size())}] = std::move(own);
      ids.push_back({NameId(state.name), NameId(layer.name + "." + state.name)});
    }
  }
}

// Parameters return to the controller's values and every layer forgets what it played. The counter
// goes up first of all, which is how a Tell that is under way learns that its layers are gone.
void AnimatorPlayer::Reset() {
  ++resets;
  parameters.clear();
  layers.clear();
  wishes.clear();
  velocity = vec3(0);
  const AnimatorController* base = controller ? controller->Base() : nullptr;
  if (!base) return;
  for (const AnimatorParameter& parameter : base->Parameters()) parameters.emplace_back(NameId(parameter.name), parameter.value);
  layers.resize(base->Layers().size());
  for (std::size_t i = 0; i < layers.size(); ++i) {
    const AnimatorLayer& layer = base->Layers()[i];
    const auto start = std::ranges::find(layer.states, layer.start, &AnimatorState::name);
    // A start name that is empty or unknown falls back to the first state; a layer without states
    // gets -1 and no wish.
    const int state = layer.states.empty() ? -1 : start == layer.states.end() ? 0 : static_cast<int>(start - layer.states.begin());
    // The start state is a wish like any other, so its enter callbacks come with the next Advance.
    // A Request made before that replaces it, and the start state is then not entered at all.
    if (state >= 0) wishes.push_back({static_cast<int>(i), state, 0, false, 0, false});
  }
}

// A negative layer means the lowest layer that has the state; otherwise that one layer is
// searched. An index past the end finds nothing and the request is dropped.
void AnimatorPlayer::Request(std::int32_t id, int layer, float fade, bool isFraction, float time, bool isOffsetInSeconds) {
  if (id == 0) return;
  for (int i = std::max(layer, 0); i < static_cast<int>(stateIds.size()) && (layer < 0 || i == layer); ++i) {
    const std::vector<StateIds>& states = stateIds[static_cast<std::size_t>(i)];
    for (std::size_t state = 0; state < states.size(); ++state) {
      if (states[state].name != id && states[state].path != id) continue;
      // At most one wish per layer is kept, so the later request replaces the earlier one before
      // either has started.
      std::erase_if(wishes, [i](const Wish& wish) { return wish.layer == i; });
      wishes.push_back({i, static_cast<int>(state), fade, isFraction, time, isOffsetInSeconds});
      return;
    }
  }
}

// The pointer leads into the vector and holds until the next Reset. Null means that the controller
// has no such parameter.
float* AnimatorPlayer::Parameter(std::int32_t id) {
  const auto found = std::ranges::find(parameters, id, &std::pair<std::int32_t, float>::first);
  return found == parameters.end() ? nullptr : &found->second;
}

const AnimatorState& AnimatorPlayer::StateOf(int layer, const Playing& playing) const {
  return controller->Base()->Layers()[static_cast<std::size_t>(layer)].states[static_cast<std::size_t>(playing.state)];
}

// The result is a member that the next call overwrites. LengthOf and LoopsOf call this too, so a
// caller has to ask them before it takes the samples, as Move and AddPose do.
std::vector<AnimatorPlayer::Sample>& AnimatorPlayer::Samples(const AnimatorState& state) {
  static std::vector<float> weights;
  samples.clear();
  if (state.motions.empty()) {
    if (const Ref<AnimationClip> clip = controller->ClipFor(state.clip)) samples.push_back({clip, 1});
    return samples;
  }
  const auto read = [this](const std::string& name) {
    const float* value = name.empty() ? nullptr : Parameter(NameId(name));
    return value ? *value : 0.0f;
  };
  WeighMotions(state.motions, {read(state.blendX), read(state.blendY)}, weights);
  for (std::size_t i = 0; i < state.motions.size(); ++i)
    if (const Ref<AnimationClip> clip = weights[i] > 0 ? controller->ClipFor(state.motions[i].clip) : Ref<AnimationClip>())
      samples.push_back({clip, weights[i]});
  return samples;
}

// The mean by weight: clips of 1 s and 2 s at 0.25 and 0.75 give 1.75 s, so the length shifts with
// the blend parameters. Without clips a state counts as one second long, which keeps the divisions
// by it away from zero and lets exit times work.
float AnimatorPlayer::LengthOf(const AnimatorState& state) {
  float length = 0;
  for (const Sample& sample : Samples(state)) length += sample.clip->Length() * sample.weight;
  return length > 0 ? length : 1;
}

bool AnimatorPlayer::LoopsOf(const AnimatorState& state) {
  if (state.loops) return *state.loops;
  const auto& all = Samples(state);
  return !all.empty() && all.front().clip->Loops();
}

AnimatorStateInfo AnimatorPlayer::InfoOf(int layer, const Playing& playing) const {
  if (playing.state < 0) return {};
  const AnimatorState& state = StateOf(layer, playing);
  // The cast is there because measuring the length fills the shared samples; nothing of what is
  // played changes.
  auto& self = const_cast<AnimatorPlayer&>(*this);
  const StateIds& ids = stateIds[static_cast<std::size_t>(layer)][static_cast<std::size_t>(playing.state)];
  return {ids.name, ids.path, state.tag, playing.time, self.LengthOf(state), self.LoopsOf(state)};
}

// Between a Reset and the next Advance this is empty as well, since the start state is still a
// wish.
AnimatorStateInfo AnimatorPlayer::Info(int layer) const {
  if (!controller || layer < 0 || layer >= static_cast<int>(layers.size())) return {};
  return InfoOf(layer, layers[static_cast<std::size_t>(layer)].current);
}

bool AnimatorPlayer::IsInTransition(int layer) const {
  return layer >= 0 && layer < static_cast<int>(layers.size()) && layers[static_cast<std::size_t>(layer)].next.state >= 0;
}

int AnimatorPlayer::LayerIndex(std::string_view name) const {
  const AnimatorController* base = controller ? controller->Base() : nullptr;
  if (!base) return -1;
  const auto found = std::ranges::find(base->Layers(), name, &AnimatorLayer::name);
  return found == base->Layers().end() ? -1 : static_cast<int>(found - base->Layers().begin());
}

bool AnimatorPlayer::Tell(int layer, const Playing& playing, Subject<AnimatorStateEvent> Animator::*stream,
                          void (StateBehaviour::*call)(Animator&, const AnimatorStateInfo&, int)) {
  if (playing.state < 0) return true;
  const std::uint32_t resetsBefore = resets;
  // Taken before any callback, because `playing` may refer into layers that a callback clears.
  const AnimatorStateInfo info = InfoOf(layer, playing);
  if (const auto found = behavioursOf.find({layer, playing.state}); found != behavioursOf.end())
    for (const Ref<StateBehaviour>& behaviour : std::vector(found->second))
      if (behaviour) Guarded([&] { ((*behaviour).*call)(owner, info, layer); });
  // Mixers run players of their own on the same animator; their behaviours are called, but the
  // animator's streams carry the states of its main player alone.
  if (owner.player.get() == this) (owner.*stream).OnNext({info, layer});
  return resets == resetsBefore;
}

bool AnimatorPlayer::Start(int index, int state, float seconds, float time) {
  Layer& layer = layers[static_cast<std::size_t>(index)];
  const Playing started{state, time, true};
  // Without a fade time, or with nothing to fade from, the state is replaced at once. The layer is
  // changed before the callbacks, so they already see the new state, and a cross-fade that was
  // running ends with an exit for both of its states.
  if (seconds <= 0 || layer.current.state < 0) {
    const Playing old = layer.current, entering = layer.next;
    layer.current = started;
    layer.next = {};
    if (!Tell(index, old, &Animator::exited, &StateBehaviour::OnStateExit)) return false;
    if (!Tell(index, entering, &Animator::exited, &StateBehaviour::OnStateExit)) return false;
  } else {
    if (layer.next.state >= 0) {
      // A new start during a cross-fade: what was being entered is the current one now, and the pose stays as it is.
      if (!Tell(index, layer.current, &Animator::exited, &StateBehaviour::OnStateExit)) return false;
      layer.current = layer.next;
      layer.fromPose = true;
      // The bones and slots as last computed are stored, since the pose half way through a fade
      // belongs to neither state and could not be sampled again.
      layer.heldBones = layer.bones;
      for (Slot& slot : slots)
        if (slot.layer == index) slot.old = slot.pose;
    } else {
      layer.fromPose = false;
    }
    layer.next = started;
    layer.fade = 0;
    layer.fadeLength = seconds;
  }
  return Tell(index, started, &Animator::entered, &StateBehaviour::OnStateEnter);
}

// Time is not wrapped at a loop: an exit time of 0.75 holds from 0.75 on, also at 1.2. A
// transition with neither exit time nor conditions does not fire by itself. Parameters that are
// missing count as 0, so IfNot holds for them.
bool AnimatorPlayer::Holds(const AnimatorTransition& transition, const Playing& playing) {
  if (transition.exitTime && playing.time < *transition.exitTime) return false;
  if (!transition.exitTime && transition.conditions.empty()) return false;
  return std::ranges::all_of(transition.conditions, [this](const AnimatorCondition& condition) {
    const float* parameter = Parameter(NameId(condition.parameter));
    const float value = parameter ? *parameter : 0;
    switch (condition.is) {
      case AnimatorComparison::If: return value != 0;
      case AnimatorComparison::IfNot: return value == 0;
      case AnimatorComparison::Greater: return value > condition.value;
      case AnimatorComparison::Less: return value < condition.value;
      case AnimatorComparison::Equals: return value == condition.value;
      case AnimatorComparison::NotEqual: return value != condition.value;
    }
    return false;
  });
}

bool AnimatorPlayer::TakeTransitions(int index) {
  const Layer& layer = layers[static_cast<std::size_t>(index)];
  // During a cross-fade the state being entered decides, so its own transitions can cut the fade
  // off.
  const Playing& playing = layer.next.state >= 0 ? layer.next : layer.current;
  if (playing.state < 0) return true;
  const AnimatorLayer& plan = controller->Base()->Layers()[static_cast<std::size_t>(index)];
  // Transitions from any state go before the state's own, and the first that holds wins. One whose
  // target is missing is passed over and leaves its triggers set.
  for (const auto* list : {&plan.fromAny, &StateOf(index, playing).transitions}) {
    for (const AnimatorTransition& transition : *list) {
      if (!Holds(transition, playing)) continue;
      const auto target = std::ranges::find(plan.states, transition.to, &AnimatorState::name);
      if (target == plan.states.end()) continue;
      for (const AnimatorCondition& condition : transition.conditions) {
        // A trigger stays set until a transition uses it.
        const auto& all = controller->Base()->Parameters();
        const auto parameter = std::ranges::find(all, condition.parameter, &AnimatorParameter::name);
        // Cleared before Start, so that a callback of the new state can set the trigger again.
        // Layers go in order: a trigger used on layer 0 is already gone for layer 1 in the same
        // update.
        if (parameter != all.end() && parameter->kind == AnimatorParameterKind::Trigger) *Parameter(NameId(condition.parameter)) = 0;
      }
      return Start(index, static_cast<int>(target - plan.states.begin()), transition.duration, 0);
    }
  }
  return true;
}

// Moves the time of a state and gathers the events on the way.
void AnimatorPlayer::Move(int index, Playing& playing, float seconds, float share) {
  if (playing.state < 0) return;
  const AnimatorState& state = StateOf(index, playing);
  float rate = state.speed;
  // The parameter multiplies the state's own speed; a name that is unknown leaves the rate as it
  // was.
  if (const float* parameter = state.speedParameter.empty() ? nullptr : Parameter(NameId(state.speedParameter))) rate *= *parameter;
  const float length = LengthOf(state);
  const bool loops = LoopsOf(state);
  const float from = playing.time;
  // One that has just started stands at its start.
  if (!std::exchange(playing.isNew, false)) playing.time += seconds * rate / length;
  const auto& all = Samples(state);
  if (all.empty()) return;
  // Events come from the heaviest clip alone, so a walk blended with a run does not step twice.
  const Sample& main = *std::ranges::max_element(all, {}, &Sample::weight);
  // The lowest layer alone moves the figure. The shares of the two states of a cross-fade add up
  // to 1.
  if (index == 0)
    for (const Sample& sample : all) velocity += sample.clip->Velocity(from, playing.time, loops) * (sample.weight * share * rate);
  // Standing still or running backwards fires nothing. A state that has just started also returns
  // here, and its event at 0 fires with the next move.
  if (playing.time <= from) return;
  // Every loop passed is visited, so a long frame loses no event: from 0.9 to 2.1 an event at a
  // quarter is tried at 0.25, 1.25 and 2.25, and fires once, at 1.25.
  const long firstLoop = loops ? static_cast<long>(std::floor(from)) : 0,
             lastLoop = loops ? static_cast<long>(std::floor(playing.time)) : 0;
  for (long loop = firstLoop; loop <= lastLoop; ++loop)
    for (const AnimationEvent& event : main.clip->Events()) {
      const float at = static_cast<float>(loop) + event.time / main.clip->Length();
      const bool isAtEnd = event.time >= main.clip->Length();
      // An event on the border between two updates belongs to the later one, so it fires once. One
      // at the clip's end counts as soon as the end is reached, because a transition with an exit
      // time of 1 may replace the state before it moves again.
      if (isAtEnd ? from < at && playing.time >= at : from <= at && at < playing.time) due.emplace_back(event.method, event.with);
    }
}

// Looked up once per clip and kept until the controller changes, so a missing target is also
// logged once.
const AnimatorPlayer::Binding& AnimatorPlayer::BindingOf(const Ref<AnimationClip>& clip) {
  auto [entry, isNew] = bindings.try_emplace(clip);
  if (!isNew) return entry->second;
  for (const AnimationChannel& channel : clip->Channels()) {
    const Ref<Transform> target = channel.path.empty() ? Ref<Transform>(owner.Transform()) : owner.Transform()->FindChild(channel.path);
    const AnimatedProperty::Setter* setter = channel.value == AnimatedValue::Property ? AnimatedProperty::Find(channel.property) : nullptr;
    if (!target || (channel.value == AnimatedValue::Property && !setter)) {
      Log::Warn("The clip {0} moves {1} {2}, which is not there", clip->Name(), channel.path, channel.property);
      // The -1 keeps this list in step with the clip's channels, which AddPose reads by the same
      // index.
      entry->second.slots.push_back(-1);
      continue;
    }
    const Ref<SceneObject> object(target->Host());
    // Clips that move the same value share a slot; that is what lets them mix. Indexes are stored,
    // not pointers, since the vector grows.
    const auto found = std::ranges::find_if(
        slots, [&](const Slot& slot) { return slot.object == object && slot.value == channel.value && slot.setter == setter; });
    entry->second.slots.push_back(static_cast<int>(found - slots.begin()));
    if (found == slots.end())
      slots.push_back({.object = object, .value = channel.value, .setter = setter, .filled = 0, .isMoved = false, .layer = -1});
  }
  // A figure need not have every bone that a motion moves: a slime has no legs.
  if (const BoneMotion* motion = clip->Motion())
    for (const BoneTrack& track : motion->tracks)
      entry->second.bones.push_back(owner.bones->Bind(*owner.Transform(), track.bone, track.value));
  return entry->second;
}

void AnimatorPlayer::AddPose(const AnimatorState& state, float time, float share, BonePose::Layer& bones) {
  if (share <= 0) return;
  const bool loops = LoopsOf(state);
  // A loop wraps, so 1.5 becomes 0.5; a clip that does not loop holds its end.
  const float part = loops ? time - std::floor(time) : std::min(time, 1.0f);
  for (const Sample& sample : Samples(state)) {
    const Binding& binding = BindingOf(sample.clip);
    // All clips of a blend stand at the same part of their own length: at 0.5, clips of 1 s and
    // 0.6 s are read at 0.5 s and 0.3 s. This keeps their steps together.
    const float seconds = part * sample.clip->Length();
    const BoneMotion* motion = sample.clip->Motion();
    for (std::size_t i = 0; motion && i < binding.bones.size(); ++i) {
      const BoneTrack& track = motion->tracks[i];
      if (binding.bones[i] >= 0)
        bones.Add(static_cast<std::size_t>(binding.bones[i]), track.value, track.At(seconds), sample.weight * share);
    }
    const auto& channels = sample.clip->Channels();
    for (std::size_t i = 0; i < channels.size(); ++i) {
      if (binding.slots[i] < 0) continue;
      Slot& slot = slots[static_cast<std::size_t>(binding.slots[i])];
      vec4 value(0);
      for (std::size_t curve = 0; curve < std::min<std::size_t>(channels[i].curves.size(), 3); ++curve)
        value[static_cast<int>(curve)] = channels[i].curves[curve].Evaluate(seconds);
      if (slot.value == AnimatedValue::Rotation) {
        const quat turn = FromEuler(vec3(value));
        value = {turn.x, turn.y, turn.z, turn.w};
        // A quaternion and its negative are the same turn, but added together they would cancel
        // out, so the sign follows what is already in the sum.
        if (glm::dot(value, slot.mixed) < 0) value = -value;
      }
      slot.mixed += value * (sample.weight * share);
      slot.filled += sample.weight * share;
    }
  }
}

// A layer covers what it moves with its weight; the rest stays as the layers below left it.
void AnimatorPlayer::CloseLayer(int layer, float over) {
  for (Slot& slot : slots) {
    if (slot.filled > 0) {
      // Divided by the weight that really came in: a value moved by one state of a cross-fade
      // alone, at 0.3, still arrives whole.
      vec4 value = slot.mixed / slot.filled;
      if (slot.isMoved && slot.value == AnimatedValue::Rotation && glm::dot(value, slot.result) < 0) value = -value;
      // The first layer to move a value sets it in full; later ones pull it over. From 2 towards 4
      // with 0.25 gives 2.5.
      slot.result = slot.isMoved ? slot.result + (value - slot.result) * over : value;
      slot.isMoved = true;
      slot.layer = layer;
    }
    slot.mixed = vec4(0);
    slot.filled = 0;
  }
}

void AnimatorPlayer::WritePose() {
  for (Slot& slot : slots) {
    // Clearing the mark here readies the slot for the next update. What no layer moved is not
    // written, so other code can set it.
    if (!std::exchange(slot.isMoved, false) || !slot.object) continue;
    vec4 value = slot.result;
    Transform& place = *slot.object->Transform();
    switch (slot.value) {
      case AnimatedValue::Position:
        // The pose is kept before the player's weight is applied, because an interrupted
        // cross-fade goes on from it and the weight would otherwise count twice.
        slot.pose = value;
        place.SetLocalPosition(weight >= 1 ? vec3(value) : Lerp(place.LocalPosition(), vec3(value), weight));
        break;
      case AnimatedValue::Rotation: {
        // Mixing shortens the quaternion, so it is brought back to length 1 before use.
        slot.pose = value = glm::normalize(value);
        const quat turn(value.w, value.x, value.y, value.z);
        place.SetLocalRotation(weight >= 1 ? turn : Slerp(place.LocalRotation(), turn, weight));
        break;
      }
      case AnimatedValue::Scale:
        slot.pose = value;
        place.SetLocalScale(weight >= 1 ? vec3(value) : Lerp(place.LocalScale(), vec3(value), weight));
        break;
      case AnimatedValue::Active:
        slot.pose = value;
        // On and off cannot be blended: the mixed value switches at one half.
        if (weight > 0) slot.object->SetActive(value.x >= 0.5f);
        break;
      case AnimatedValue::Property:
        slot.pose = value;
        if (weight > 0) (*slot.setter)(*slot.object, value.x);
        break;
    }
  }
}

// After a reset the second run takes no time and enters the start states. Events gathered before
// the reset are dropped with it.
void AnimatorPlayer::Advance(float seconds) {
  // Reset on the way, it shows the start of its new states.
  if (!PlayOn(seconds)) PlayOn(0);
  WritePose();
}

bool AnimatorPlayer::PlayOn(float seconds) {
  due.clear();
  velocity = vec3(0);
  if (!controller || !controller->Base()) return true;
  for (Layer& layer : layers) layer.isAsked = false;
  // What the callbacks of these changes ask for waits for the next update.
  for (const Wish& wish : std::exchange(wishes, {})) {
    const Layer& layer = layers[static_cast<std::size_t>(wish.layer)];
    // A fade given as a fraction counts in lengths of the state being left: 0.25 of 2 s is 0.5 s.
    const float length = layer.current.state >= 0 ? LengthOf(StateOf(wish.layer, layer.current)) : 0;
    // Offsets in seconds become lengths of the target state: 0.5 s into a state of 2 s is 0.25.
    const float time = wish.isOffsetInSeconds ? wish.time / LengthOf(StateOf(wish.layer, {wish.state})) : wish.time;
    if (!Start(wish.layer, wish.state, wish.isFraction ? wish.fade * length : wish.fade, time)) return false;
    layers[static_cast<std::size_t>(wish.layer)].isAsked = true;
  }
  for (int index = 0; index < static_cast<int>(layers.size()); ++index) {
    Layer& layer = layers[static_cast<std::size_t>(index)];
    // A layer that was just asked for a state skips its transitions once, so that they do not
    // replace it before it has shown.
    if (!layer.isAsked && !TakeTransitions(index)) return false;
    // The share at the end of this update. Start enters a fade only with a time above 0, so the
    // division holds.
    const float share = layer.next.state >= 0 ? std::min((layer.fade + seconds) / layer.fadeLength, 1.0f) : 0;
    Move(index, layer.current, seconds, 1 - share);
    Move(index, layer.next, seconds, share);
    // The fade runs from the first update on, although the new state still stands at its start.
    // With 0.2 s and frames of 0.1 s it is half way after the first and over after the second.
    if (layer.next.state >= 0 && (layer.fade += seconds) >= layer.fadeLength) {
      const Playing old = layer.current;
      layer.current = layer.next;
      layer.next = {};
      if (!Tell(index, old, &Animator::exited, &StateBehaviour::OnStateExit)) return false;
    } else if (layer.next.state >= 0) {
      if (!Tell(index, layer.next, &Animator::updated, &StateBehaviour::OnStateUpdate)) return false;
    }
    if (!Tell(index, layer.current, &Animator::updated, &StateBehaviour::OnStateUpdate)) return false;

    if (layer.current.state < 0) continue;
    const float part = layer.next.state >= 0 ? layer.fade / layer.fadeLength : 0;
    layer.bones.Clear();
    // The stored pose takes the place of the current state and fades out, while that state's time
    // and events go on.
    if (layer.next.state >= 0 && layer.fromPose) {
      layer.bones.Add(layer.heldBones, 1 - part);
      for (Slot& slot : slots) {
        // Limited to the values this layer moved last; those of other layers are not its to hold.
        if (slot.layer != index) continue;
        slot.mixed += slot.old * (1 - part);
        slot.filled += 1 - part;
      }
    } else {
      AddPose(StateOf(index, layer.current), layer.current.time, 1 - part, layer.bones);
    }
    if (layer.next.state >= 0) AddPose(StateOf(index, layer.next), layer.next.time, part, layer.bones);
    const float over = controller->Base()->Layers()[static_cast<std::size_t>(index)].weight;
    CloseLayer(index, over);
    // Bones take the player's weight here, together with the layer's; the slots get theirs in
    // WritePose.
    owner.bones->Cover(layer.bones, over * weight);
  }
  return true;
}

void AnimatorPlayer::FireEvents() {
  const Ref<Animator> animator(&owner);
  // The list is taken out first, so an event that updates the animation can fill a new one without
  // disturbing this loop.
  for (const auto& [method, with] : std::exchange(due, {})) {
    // Checked before each event, since the one before may have switched the object off or removed
    // it; the remaining events are then dropped.
    if (!animator || !owner.Host()->ActiveInHierarchy() || owner.Host()->IsLeaving()) return;
    // Starts as true, so a call that breaks off before it answers is not reported as a missing
    // method.
    bool isKnown = true;
    Guarded([&] { isKnown = Methods::Call(*owner.Host(), method, with); });
    if (!isKnown) Log::Warn("No component of {0} has the method {1}", owner.Name(), method);
  }
}

}  // namespace Engine::Detail
