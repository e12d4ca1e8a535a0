#include "game/talk/player/StageHandlers.h"

#include "engine/ui/Graphic.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/talk/script/TalkEngine.h"
#include "game/talk/stage/TalkStage.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Talk {

namespace {

using Animations::LookAtController;

// Its track would wait for it for ever.
void RequireState(const Ref<Engine::RuntimeAnimatorController>& controller, int layer, std::int32_t state) {
  if (!HasState(controller, layer, state)) throw StepMistake("the controller has no such layer or state");
}

}  // namespace

StageHandlers::StageHandlers(Broker& provider, TalkEngine& story, const TalkStage& stage, const Ref<Engine::Image>& curtainImage)
    : EventHandlers(provider, story), stage(stage) {
  On<Steps::AudioPlayer::Play>([this](const auto& sound, const IEvent& event) { PlayAudio(sound, event); });
  On<Steps::AudioPlayer::Stop>([this](const auto& sound, const IEvent& event) { StopAudio(sound, event); });
  On<Steps::Puppet::PlayAnimation>([this](const auto& animation, const IEvent& event) { PlayAnimation(animation, event); });
  On<Steps::FlowLine::Start>([this](const auto& flow, const IEvent& event) { StartFlowLine(flow, event); });
  ReceiveWaits();
  ReceivePlaces();
  ReceiveFaces();
  ReceiveEffects(curtainImage);
}

// --- What they share ---

Engine::Transform& StageHandlers::PlaceOf(const Steps::Id& puppet) const { return *stage.Puppet(puppet).Body()->Transform(); }

template <class T>
Ref<T> StageHandlers::PartOf(const Steps::Id& puppet) const {
  const Ref<T> part = PlaceOf(puppet).GetComponent<T>();
  if (!part) throw StepMistake(Engine::Format("{0} has no {1}", PlaceOf(puppet).Name(), Engine::ClassOf<T>().ShortName));
  return part;
}

Observable<Unit> StageHandlers::After(float seconds) const {
  return Engine::Timer(Seconds(seconds), &story.Timeline().Scheduler()).AsUnit();
}

void StageHandlers::Blend(const IEvent& event, float duration, std::function<void(float)> show) {
  const auto arrive = [show] { show(1); };
  if (!(duration > 0)) return arrive();
  const auto step = [show, duration](float, float elapsed) { show(std::min(elapsed / duration, 1.0f)); };
  HoldUnlessSkipped(event, Engine::Timer(Seconds(duration), step, &story.Timeline().Scheduler()).AsUnit().Do(arrive), arrive);
}

// --- Waits ---

void StageHandlers::ReceiveWaits() {
  using Steps::Signal;
  On<Steps::WaitFor::Time>([this](const auto& wait, const IEvent& event) { HoldUnlessSkipped(event, After(wait.DueTime)); });
  On<Signal::Send>([this](const auto& signal) { signals.insert(signal.Channel); });
  On<Signal::Receive>([this](const auto& signal, const IEvent& event) {
    HoldUnlessSkipped(event, When([this, &signal] { return signals.contains(signal.Channel); }));
  });
  On<Signal::Reset>([this](const auto& signal) {
    if (signal.IsAll()) signals.clear();
    signals.erase(signal.Channel);
  });
}

// --- Sounds ---

// Music begins even in what is skipped, since it is still heard afterwards.
void StageHandlers::PlayAudio(const Steps::AudioPlayer::Play& sound, const IEvent& event) {
  const auto cue = stage.CueSheet(sound.CueSheetName).Find(sound.CueName);
  if (!cue) throw StepMistake(sound.CueSheetName + " has no cue " + sound.CueName);
  const bool isFinite = cue->Length > 0s;
  if (isFinite && event.IsSkipped().Value()) return;

  const Engine::Playback playback = Media::Play(sound.CueSheetName, sound.CueName);
  const auto isOver = [](const Engine::Playback& each) { return each.Status() == Engine::PlaybackStatus::Removed; };
  std::erase_if(playbacks, [&](const AudioPlayback& each) { return isOver(each.Playback); });
  playbacks.push_back({sound.Channel, sound.CueSheetName, sound.CueName, playback});
  if (isFinite) HoldUnlessSkipped(event, When([=] { return isOver(playback); }), [playback] { playback.StopNow(); });
}

void StageHandlers::StopAudio(const Steps::AudioPlayer::Stop& sound, const IEvent& event) {
  std::erase_if(playbacks, [&](const AudioPlayback& each) {
    if (each.Channel != sound.Channel || each.CueSheetName != sound.CueSheetName || each.CueName != sound.CueName) return false;
    event.IsSkipped().Value() ? each.Playback.StopNow() : each.Playback.Stop();
    return true;
  });
}

// --- Places and motions ---

void StageHandlers::ReceivePlaces() {
  using Steps::Puppet;
  On<Puppet::SetActive>([this](const auto& step) { stage.Puppet(step.PuppetId).Body()->SetActive(step.IsActive); });
  On<Puppet::Translate>([this](const auto& step) { PlaceOf(step.PuppetId).SetLocalPosition(step.Position); });
  On<Puppet::Rotate>([this](const auto& step) { PlaceOf(step.PuppetId).SetLocalRotation(step.Rotation); });
  On<Puppet::Scaling>([this](const auto& step) { PlaceOf(step.PuppetId).SetLocalScale(step.Scale); });
  On<Puppet::Attach>([this](const Puppet::Attach& step) {
    const auto bone = PartOf<Battle::CharacterSkeleton>(step.PuppetId)->GetBoneTransform(step.BoneId);
    Engine::Transform& attachment = PlaceOf(step.AttachmentPuppetId);
    if (bone && bone->IsBelow(attachment)) throw StepMistake(attachment.Name() + " would hang on itself");
    attachment.SetParent(bone, false);
  });
  On<Steps::FlowLine::Bind>([this](const auto& step) {
    const auto point = stage.FlowLine(step.Name).FindMovingPoint(step.MovingPointName);
    if (!point || point->IsBelow(PlaceOf(step.PuppetId))) throw StepMistake(step.Name + " has no point " + step.MovingPointName);
    PlaceOf(step.PuppetId).SetParent(point, false);
  });
  On<Steps::Location::SetLocationActive>([this](const auto& step) { stage.SetLocationActive(step.LocationName, step.IsActive); });
}

// A hidden figure does not move, so nobody waits for it.
void StageHandlers::PlayAnimation(const Steps::Puppet::PlayAnimation& animation, const IEvent& event) {
  const PuppetController& puppet = stage.Puppet(animation.PuppetId);
  if (!puppet.BodyAnimator()) throw StepMistake(puppet.Body()->Name() + " cannot be animated");
  const PuppetAnimatorControllerWrapper body(puppet);
  const int layer = animation.HasLayerName() ? body.GetLayerIndex(animation.layerName) : 0;
  const std::int32_t state = animation.StateNameHash;
  RequireState(body.Controller(), layer, state);

  if (animation.IsCrossFade())
    body.CrossFadeInFixedTime(state, animation.TransitionDuration, layer);
  else
    body.Play(state, layer);
  HoldUnlessSkipped(event, When([=, &puppet] { return !puppet.IsActive() || body.IsAnimationFinished(layer, state); }),
                    [=] { body.JumpToEnd(state, layer); });
}

void StageHandlers::StartFlowLine(const Steps::FlowLine::Start& flow, const IEvent& event) {
  FlowLineController& line = stage.FlowLine(flow.Name);
  const Ref<Engine::Animator> animator = line.AttachedAnimator();
  const int layer = animator ? animator->LayerIndex(flow.LayerName) : -1;
  const std::int32_t state = flow.StateNameHash;
  RequireState(animator ? animator->Controller() : nullptr, layer, state);

  event.IsPaused().Subscribe([animator](bool isPaused) { animator->SetSpeed(isPaused ? 0 : 1); }).AddTo(animator);
  HoldUnlessSkipped(event, line.Play(state, layer), [=, &line] { line.JumpToEnd(state, layer); });
}

// --- Faces ---

void StageHandlers::ReceiveFaces() {
  using Steps::Puppet;
  On<Puppet::LookAt>([this](const auto& step, const IEvent& event) {
    LookAt(step.PuppetId, {step.Horizontal, step.Vertical}, step.Duration, event);
  });
  On<Puppet::LookAtTarget>([this](const Puppet::LookAtTarget& step, const IEvent& event) {
    const Engine::Transform& target = PlaceOf(step.TargetPuppetId);
    const auto eyes = target.GetComponent<LookAtController>();
    const vec3 direction = PartOf<LookAtController>(step.PuppetId)->GetLookAtDirection(eyes ? eyes->EyePosition() : target.Position());
    LookAt(step.PuppetId, vec2(direction), step.Duration, event);
  });
  On<Puppet::Mouth>(
      [this](const auto& step, const IEvent& event) { BlendFace(step.PuppetId, &Face::Mouth, step.Parameters, step.Duration, event); });
  On<Puppet::Brow>(
      [this](const auto& step, const IEvent& event) { BlendFace(step.PuppetId, &Face::Brow, step.Parameters, step.Duration, event); });
  On<Puppet::Eye>([this](const auto& step, const IEvent& event) { BlendFace(step.PuppetId, &Face::Eye, step.Parameters, 0, event); });
  On<Puppet::PlayMouthAnimation>([this](const auto& step, const IEvent& event) {
    PlayFace(step.PuppetId, &Face::Mouth, step.StateNameHash, step.TransitionDuration, event);
  });
  On<Puppet::PlayEyeAnimation>(
      [this](const auto& step, const IEvent& event) { PlayFace(step.PuppetId, &Face::Eye, step.StateNameHash, 0, event); });
  On<Puppet::SwitchAutoBlink>([this](const auto& step) { PartOf<Face>(step.PuppetId)->SetAutoBlinkEnabled(step.IsEnabled); });
  On<Puppet::SetAutoBlinkParameter>(
      [this](const auto& step) { PartOf<Face>(step.PuppetId)->SetEyeBlinkInterval(step.MinInterval, step.MaxInterval); });
}

void StageHandlers::LookAt(const Steps::Id& puppet, vec2 target, float duration, const IEvent& event) {
  const auto gaze = PartOf<LookAtController>(puppet);
  Blend(event, duration, [gaze, from = gaze->LookAt(), target](float share) { gaze->SetLookAt(glm::mix(from, target, share)); });
}

// A look that the step does not name goes.
void StageHandlers::BlendFace(const Steps::Id& puppet, FacePart partOf, const Steps::BlendParameters& looks, float duration,
                              const IEvent& event) {
  struct Change {
    std::int32_t Parameter;
    float From, To;
  };
  const auto face = PartOf<Face>(puppet);
  const Face::Part& part = std::invoke(partOf, *face);
  std::vector<Change> changes;
  for (const std::int32_t id : part.Parameters) {
    const auto named = std::ranges::find(looks, id, [&](const auto& look) { return part.ParameterId(look.first); });
    changes.push_back({id, face->GetBlendParameter(id), named == looks.end() ? 0 : named->second});
  }
  Blend(event, duration, [face, changes](float share) {
    for (const Change& change : changes) face->SetBlendParameter(change.Parameter, std::lerp(change.From, change.To, share));
  });
}

void StageHandlers::PlayFace(const Steps::Id& puppet, FacePart partOf, std::int32_t state, float transition, const IEvent& event) {
  const auto face = PartOf<Face>(puppet);
  if (!face->IsActiveAndEnabled()) return;
  const int layer = std::invoke(partOf, *face).LayerIndex;
  RequireState(face->AnimatorController(), layer, state);
  face->Play(state, layer, transition);
  const auto hasPlayed = [=] {
    return !face->IsActiveAndEnabled() || HasPlayed(state, face->GetCurrentAnimatorStateInfo(layer), face->IsInTransition(layer));
  };
  HoldUnlessSkipped(event, When(hasPlayed), [=] { face->JumpToEnd(state, layer); });
}

// --- The curtain, and effects ---

void StageHandlers::ReceiveEffects(const Ref<Engine::Image>& curtainImage) {
  using Steps::Effect;
  On<Effect::Curtain::SetColor>([this, curtainImage](const auto& step, const IEvent& event) {
    Blend(event, step.Duration, [curtainImage, from = curtainImage->Color(), to = step.Color](float share) {
      curtainImage->SetColor(share < 1 ? Engine::Lerp(from, to, share) : to);
    });
  });

  const auto holdUntilGone = [this](const Ref<EffectPlayer>& effect, const IEvent& event) {
    HoldUnlessSkipped(event, When([effect] { return !effect->IsPlaying(); }), [effect] { effect->Abort(); });
  };
  On<Effect::Play>([this, holdUntilGone](const auto& step, const IEvent& event) {
    const auto effect = PartOf<EffectPlayer>(step.PuppetId);
    if (event.IsSkipped().Value()) return;
    effect->Play();
    if (!effect->IsLooping()) holdUntilGone(effect, event);
  });
  On<Effect::Stop>([this, holdUntilGone](const auto& step, const IEvent& event) {
    const auto effect = PartOf<EffectPlayer>(step.PuppetId);
    effect->Stop();
    holdUntilGone(effect, event);
  });
}

}  // namespace Radez::QV::Talk
