/*
 * Drives the animators once a frame and holds the logic of clips, override controllers and mixers
 * around the players that do the playing. The frame hook calls Step, which picks a clock and calls
 * Update; that advances the animator's own player and those of its mixers between the start and
 * the writing of one bone pose, then fires events, then moves the object. Mixers own their players
 * and the animator only watches them, so dropping a mixer ends its part. Event handlers may
 * destroy the animator, and Update is built to survive that.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/AnimatorPlayer.h"
#include "engine/core/Single.h"
#include "engine/core/Transform.h"

namespace Engine {

REGISTER(AnimationClip)
REGISTER(AnimatorController)
REGISTER(AnimatorOverrideController)
REGISTER(Animator)

namespace {

// Plain pointers that own nothing: OnCreated adds an animator and OnDestroyed must take it out
// again.
struct Animators {
  std::vector<Animator*> all;  // in order of creation
};

// The loop runs over a copy, since a step can create or destroy animators and so change the list.
// One created meanwhile waits for the next frame.
const FrameLoop::Hook hook(Phase::Animators, [] {
  for (const Ref<Animator>& animator : [] {
         const auto& all = Single<Animators>().all;
         return std::vector<Ref<Animator>>(all.begin(), all.end());
       }())
    if (animator && animator->IsActiveAndEnabled()) animator->Step();
});

// Made at first use, because AnimatedProperty objects in other sources may be constructed before
// anything here. It is never deleted, so it also outlasts them at exit.
std::map<std::string, AnimatedProperty::Setter, std::less<>>& Properties() {
  static auto* properties = new std::map<std::string, AnimatedProperty::Setter, std::less<>>();
  return *properties;
}

}  // namespace

// The first setter under a name stays; emplace ignores a second one.
AnimatedProperty::AnimatedProperty(std::string name, Setter set) { Properties().emplace(std::move(name), std::move(set)); }
const AnimatedProperty::Setter* AnimatedProperty::Find(std::string_view name) {
  const auto found = Properties().find(name);
  return found == Properties().end() ? nullptr : &found->second;
}

const BoneMotion* AnimationClip::Motion() const {
  if (!library) return nullptr;
  // The search is by name, so its result is kept for later calls; SetMotion clears it, as it
  // belongs to the old library.
  if (!found) found = library->Find(motion.empty() ? name : motion);
  return found;
}

void AnimationClip::SetMotion(const Ref<MotionLibrary>& from, std::string motionName) {
  library = from;
  motion = std::move(motionName);
  found = nullptr;
}

// The average speed over the span, on top of the steady velocity. With equal moments only the
// steady part is left, which also avoids dividing by zero.
vec3 AnimationClip::Velocity(float from, float to, bool isLooping) const {
  vec3 result = velocity;
  for (std::size_t axis = 0; to != from && axis < std::min<std::size_t>(travel.size(), 3); ++axis) {
    const Curve& way = travel[axis];
    const auto placeAt = [&](float time) {
      const float laps = isLooping ? std::floor(time) : 0;
      // A finished lap adds the full way of the curve, so the root doesn't jump back at the seam.
      // For length 2 and a straight way from 0 to 3, the moments 0.75 and 1.25 give 2.25 and 3.75,
      // so 1.5 units in one second. Without looping, time stops at 1 and the root stands still.
      return laps * (way.Evaluate(Length()) - way.Evaluate(0)) + way.Evaluate(std::min(time - laps, 1.0f) * Length());
    };
    result[static_cast<int>(axis)] += (placeAt(to) - placeAt(from)) / ((to - from) * Length());
  }
  return result;
}

// Lists what would really play: overrides are applied before duplicates are dropped, so two
// originals replaced by one clip yield one entry.
std::vector<Ref<AnimationClip>> RuntimeAnimatorController::Clips() const {
  std::vector<Ref<AnimationClip>> clips;
  const auto add = [&](const Ref<AnimationClip>& original) {
    const Ref<AnimationClip> clip = original ? ClipFor(original) : Ref<AnimationClip>();
    if (clip && std::ranges::find(clips, clip) == clips.end()) clips.push_back(clip);
  };
  if (const AnimatorController* base = Base())
    for (const AnimatorLayer& layer : base->Layers())
      for (const AnimatorState& state : layer.states) {
        add(state.clip);
        for (const AnimatorMotion& motion : state.motions) add(motion.clip);
      }
  return clips;
}

void AnimatorOverrideController::Replace(const std::string& clipName, const Ref<AnimationClip>& clip) { replacements[clipName] = clip; }

Ref<AnimationClip> AnimatorOverrideController::ClipFor(const Ref<AnimationClip>& clip) const {
  if (!clip) return {};
  const auto found = replacements.find(clip->Name());
  // A replacement set to null counts as none, and the original plays.
  return found != replacements.end() && found->second ? found->second : clip;
}

Animator::Animator() : player(std::make_shared<Detail::AnimatorPlayer>(*this)), bones(std::make_unique<Detail::BonePose>()) {}
Animator::~Animator() = default;

void Animator::OnCreated() {
  Single<Animators>().all.push_back(this);
  player->SetController(controller);
}

void Animator::OnEnabled() {
  // The reset waits until the object is enabled again, and the flag is cleared so that it happens
  // once.
  if (std::exchange(mustReset, false)) Rebind();
}

void Animator::OnDisabled() {
  // An object that goes begins anew; a component that is switched off alone keeps its place.
  mustReset = mustReset || !Host()->ActiveInHierarchy();
}

void Animator::OnDestroyed() { std::erase(Single<Animators>().all, this); }

void Animator::SetController(const Ref<RuntimeAnimatorController>& value) {
  controller = value;
  player->SetController(controller);
}

void Animator::Rebind() {
  player->Reset();
  for (const auto& mixer : mixers)
    if (const auto each = mixer.lock()) each->Reset();
}

// All three end in one Request. Its fourth argument tells whether the fade before it is a fraction
// or in seconds.
void Animator::Play(std::int32_t state, int layer, float time) { player->Request(state, layer, 0, false, time, false); }
void Animator::CrossFade(std::int32_t state, float fraction, int layer) { player->Request(state, layer, fraction, true, 0, false); }
void Animator::CrossFadeInSeconds(std::int32_t state, float seconds, int layer, float offset) {
  player->Request(state, layer, seconds, false, offset, true);
}

// The value reaches the animator's player and each living mixer; a player without this parameter
// is passed over.
void Animator::SetFloat(std::int32_t id, float value) {
  if (float* parameter = player->Parameter(id)) *parameter = value;
  for (const auto& mixer : mixers)
    if (const auto each = mixer.lock())
      if (float* parameter = each->Parameter(id)) *parameter = value;
}

void Animator::SetFloat(std::int32_t id, float value, float dampTime, float deltaTime) {
  if (dampTime <= 0) return SetFloat(id, value);
  const float present = GetFloat(id);
  // Exponential approach: with dampTime and deltaTime both 0.1, the step covers 1 - 1/e, about 63%
  // of the gap, so 0 towards 10 gives 6.3. Two half steps end at the same value, so the frame rate
  // doesn't matter.
  SetFloat(id, present + (value - present) * (1 - std::exp(-deltaTime / dampTime)));
}

float Animator::GetFloat(std::int32_t id) const {
  const float* parameter = player->Parameter(id);
  return parameter ? *parameter : 0;
}

AnimatorStateInfo Animator::State(int layer) const { return player->Info(layer); }
bool Animator::IsInTransition(int layer) const { return player->IsInTransition(layer); }
int Animator::LayerIndex(std::string_view name) const { return player->LayerIndex(name); }
std::vector<Ref<StateBehaviour>> Animator::AllBehaviours() const { return player->Behaviours(); }

void Animator::Step() {
  const float time = usesUnscaledTime ? Clock::RealFrameTime() : Clock::FrameTime();
  // While the chosen clock stands still nothing is updated, and no pose is written.
  if (time > 0) Update(time);
}

void Animator::Update(float seconds) {
  // Tells after the events whether the animator still exists.
  const Ref<Animator> self(this);
  const float time = seconds * speed;
  // These shared copies keep the players alive through their own events, even if a handler
  // destroys the animator or disposes a mixer. They also leave the loops undisturbed when a
  // handler adds one.
  const std::shared_ptr<Detail::AnimatorPlayer> kept = player;
  std::vector<std::shared_ptr<Detail::AnimatorPlayer>> others;
  for (const auto& mixer : mixers)
    if (auto each = mixer.lock()) others.push_back(std::move(each));
  if (others.size() < mixers.size()) std::erase_if(mixers, [](const auto& mixer) { return mixer.expired(); });
  bones->Begin();
  kept->Advance(time);
  // Mixers run on plain seconds, without the animator's speed. A stopped one is advanced by zero,
  // not skipped.
  for (const auto& each : others) each->Advance(each->isPlaying ? seconds : 0);
  bones->Write();
  // Events come after the pose is written, since a handler may end the animator, and its bones
  // with it.
  if (firesEvents && seconds > 0) {
    kept->FireEvents();
    for (const auto& each : others) each->FireEvents();
  }
  // From here on members are used again, so a destroyed animator must leave now.
  if (!self) return;
  // The player's velocity is in the object's own directions and is turned into the world's.
  velocity = time != 0 ? Transform()->Rotation() * player->Velocity() : vec3(0);
  // A receiver takes over the movement entirely and is called even at zero velocity. Otherwise the
  // object is moved here: at speed 2, a frame of 0.05 seconds and a velocity of 3 give 0.3 units.
  if (const Ref<AnimatorMoveReceiver> receiver = GetComponent<AnimatorMoveReceiver>())
    receiver->OnAnimatorMove();
  else if (velocity != vec3(0))
    Transform()->SetPosition(Transform()->Position() + velocity * time);
}

// The mixer holds the player and the animator gets only a weak reference, so the mixer must be
// kept for as long as it should play.
AnimatorMixer::AnimatorMixer(const Ref<Animator>& animator, const Ref<RuntimeAnimatorController>& controller)
    : player(std::make_shared<Detail::AnimatorPlayer>(*animator)) {
  player->SetController(controller);
  animator->mixers.push_back(player);
}

float AnimatorMixer::Weight() const { return player ? player->weight : 0; }
void AnimatorMixer::SetWeight(float value) {
  if (player) player->weight = std::clamp(value, 0.0f, 1.0f);
}
void AnimatorMixer::Play() {
  if (player) player->isPlaying = true;
}
void AnimatorMixer::Stop() {
  if (player) player->isPlaying = false;
}
// The other methods check for the missing player, so calls after this do nothing or return
// defaults. The animator drops its expired reference at its next Update.
void AnimatorMixer::Dispose() { player = nullptr; }
void AnimatorMixer::PlayState(std::int32_t state, int layer, float time) {
  if (player) player->Request(state, layer, 0, false, time, false);
}
void AnimatorMixer::CrossFadeInSeconds(std::int32_t state, float seconds, int layer, float offset) {
  if (player) player->Request(state, layer, seconds, false, offset, true);
}
// Sets this mixer's player alone, whereas the animator's SetFloat reaches its mixers too.
void AnimatorMixer::SetFloat(std::int32_t id, float value) {
  if (float* parameter = player ? player->Parameter(id) : nullptr) *parameter = value;
}
float AnimatorMixer::GetFloat(std::int32_t id) const {
  const float* parameter = player ? player->Parameter(id) : nullptr;
  return parameter ? *parameter : 0;
}
AnimatorStateInfo AnimatorMixer::State(int layer) const { return player ? player->Info(layer) : AnimatorStateInfo(); }
bool AnimatorMixer::IsInTransition(int layer) const { return player && player->IsInTransition(layer); }
int AnimatorMixer::LayerIndex(std::string_view name) const { return player ? player->LayerIndex(name) : -1; }

}  // namespace Engine
