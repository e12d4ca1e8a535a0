/*
 * Puts a character model on display: plays its poses and voice, holds its weapons, shadow and
 * add-ons, turns it under a finger and fades it. InstantiateMannequin builds one, and Setup must
 * have run before the other methods are used, as they rely on the skeleton, animator and renderers
 * it stores. Poses are played by ids hashed from state names. Blend weight and alpha live in one
 * property block, which ApplyProperties hands to body and weapons alike, so a weapon put in later
 * looks like the body that holds it.
 */
#include "game/battle/display/Mannequin.h"

#include "engine/data/content/BuiltIn.h"
#include "engine/input/Pointer.h"
#include "engine/tween/TransformTweens.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/battle/models/UniqueClipPackage.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/ui/media/CueSheetPackage.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Mannequin {

using Rendering::RendererHolder;
using State = MannequinStateName;

namespace {

// Ids of the animator's parameters, hashed once at compile time. Idle holds a number; the others
// are triggers.
struct Parameter {
  static constexpr std::int32_t Idle = Engine::NameId("Idle"), Run = Engine::NameId("Run");
  static constexpr std::int32_t CommonAppeal = Engine::NameId("CommonAppeal"), ToEnd = Engine::NameId("ToEnd");
};

// clang-format off
constexpr std::string_view stateNames[] = {
    "Idle", "Facial.Idle", "Position1Idle", "Position2Idle", "Position3Idle", "BareHandsIdle", "UniqueIdle", "Run", "Walk",
    "CommonAppealStart", "GachaAppealStart", "GachaAppealLoop", "Facial.GachaAppealStart", "Facial.GachaAppealLoop", "OutgameIn", "OutgameOut",
    "TalkStart", "", "TalkEnd", "Think1Start", "", "Think1End", "Think2Start", "", "Think2End",
    "WaveHandsStart", "", "WaveHandsEnd", "ProudStart", "", "ProudEnd", "SurpriseStart", "", "SurpriseEnd",
    "Borne", "Facial.Borne", "LevelUp",
};
// clang-format on
static_assert(std::size(stateNames) == static_cast<std::size_t>(State::LevelUp) + 1);

// By MannequinIdle, and by EmoitonType from the first that is one.
constexpr State idles[] = {State::Idle,          State::Position1Idle, State::Position2Idle,
                           State::Position3Idle, State::BareHandsIdle, State::UniqueIdle};
constexpr State emotions[] = {State::BareHandsIdle, State::Walk,           State::TalkStart,  State::Think1Start,
                              State::Think2Start,   State::WaveHandsStart, State::ProudStart, State::SurpriseStart};
// While one of these plays, a tap starts neither another appeal nor its voice.
constexpr State appeals[] = {State::CommonAppealStart, State::GachaAppealStart, State::GachaAppealLoop};

constexpr float emotionFadeSeconds = 0.1f, growthFadeSeconds = 0.5f;
constexpr float enabledBlendWeight = 0.5f;
// A type with the value 2 thus asks for the cue named 103.
constexpr int firstVoiceCue = 101;  // the others follow in the order of CVType

// Inactive objects are searched too, so a weapon that is switched off still gets its settings. No
// hand gives no holder.
Ref<RendererHolder> HolderBelow(const Ref<Engine::Transform>& hand) {
  return hand ? hand->GetComponentInChildren<RendererHolder>(Engine::IncludeInactive) : Ref<RendererHolder>();
}

}  // namespace

REGISTER(Mannequin)

std::int32_t MannequinStateNameHashes::FromStateName(MannequinStateName name) {
  // The name is looked up by the enum's value, so the table must keep the enum's order; the
  // assertion above checks only the length.
  return Engine::NameId(stateNames[static_cast<std::size_t>(name)]);
}

// The parts are stored first, because the blend weight and alpha set below already reach for the
// skeleton and the renderers. The idle is forced, as its index may equal the one held from the
// start, and nothing would be played then.
void Mannequin::Setup(const Ref<SceneObject>& model, const Ref<Engine::Animator>& animator, int idle, CueSheets voices) {
  characterModel = model;
  cachedAnimator = animator;
  cachedCharacterSkeleton = ExtensionMethods::RequireComponent<Battle::CharacterSkeleton>(model);
  characterRendererHolder = ExtensionMethods::RequireComponent<RendererHolder>(model);
  cueSheets = std::move(voices);
  ChangeBlendWeightMode(true);
  ChangeAlpha(1);
  SetIdleIndex(idle, true);
  // Its animator begins anew whenever the model is switched on.
  model->WhenEnabled().Subscribe([this] { SetIdle(idleIndex); }).AddTo(this);
  cachedAnimator->Update(0);  // it is never seen in its rest pose
}

void Mannequin::OnDestroyed() {
  // The animator may already be destroyed by now, yet its controller must still be reached through
  // it. As the controller goes with the mannequin, no two mannequins may share one.
  if (const Engine::Animator* animator = cachedAnimator.EvenDestroyed()) Engine::Destroy(animator->Controller());
}

// --- Its parts ---

Ref<Engine::Transform> Mannequin::RightLocation() const { return cachedCharacterSkeleton->GetBoneTransform(Battle::Bones::RightWeapon); }
Ref<Engine::Transform> Mannequin::LeftLocation() const { return cachedCharacterSkeleton->GetBoneTransform(Battle::Bones::LeftWeapon); }
Ref<RendererHolder> Mannequin::RightLocationRendererHodler() const { return HolderBelow(RightLocation()); }
Ref<RendererHolder> Mannequin::LeftLocationRendererHodler() const { return HolderBelow(LeftLocation()); }

// Gathered anew at each call, since CreateWeapon may have changed what the hands hold. Empty hands
// are left out.
std::vector<Ref<RendererHolder>> Mannequin::WeaponHolders() const {
  std::vector<Ref<RendererHolder>> holders{RightLocationRendererHodler(), LeftLocationRendererHodler()};
  std::erase_if(holders, [](const Ref<RendererHolder>& holder) { return !holder; });
  return holders;
}

// A camera that shows the body shows what is put on it.
Ref<SceneObject> Mannequin::Attach(const Ref<SceneObject>& original, const Ref<Engine::Transform>& bone) const {
  const Ref<SceneObject> copy = Engine::Instantiate(original, bone);
  if (const auto& body = characterRendererHolder->Renderers(); !body.empty())
    ExtensionMethods::SetLayerRecursively(copy, body.front()->Host()->Layer());
  return copy;
}

// Replaces what the hand holds; without a weapon object it only empties the hand. A skeleton that
// lacks the bone is left as it is.
void Mannequin::CreateWeapon(const Ref<SceneObject>& weaponObject, bool isRight) {
  const Ref<Engine::Transform> hand = isRight ? RightLocation() : LeftLocation();
  if (!hand) return;
  if (hand->ChildCount() > 0) {
    Engine::Destroy(Ref<SceneObject>(hand->Child(0)->Host()));
    // With the old weapon detached, HolderBelow can find only the new one when ApplyProperties
    // asks for it below.
    hand->DetachChildren();
  }
  if (!weaponObject) return;
  Attach(weaponObject, hand);
  // The new weapon knows nothing yet of the present alpha and blend weight.
  ApplyProperties();
}

// --- Poses ---

void Mannequin::SetIdleIndex(int index, bool isForce) {
  // Choosing the same idle again would otherwise start its animation over.
  if (index == idleIndex && !isForce) return;
  idleIndex = index;
  // While switched off, only the index is remembered; the subscription made in Setup plays it when
  // the model is switched on.
  if (IsActiveAndEnabled()) SetIdle(index);
}

// The animator gets the index as it is, but an index outside the table plays the plain Idle: 9
// sets the parameter to 9 and plays State::Idle.
void Mannequin::SetIdle(int index) {
  cachedAnimator->SetInt(Parameter::Idle, index);
  PlayAnimation(index >= 0 && index < std::ssize(idles) ? idles[index] : State::Idle);
}

// The animator reports only a hashed id, so the names are hashed for the comparison.
bool Mannequin::IsCurrent(std::span<const MannequinStateName> names) const {
  return std::ranges::count(names, CurrentStateInfo().NameId, &MannequinStateNameHashes::FromStateName) > 0;
}
bool Mannequin::IsCurrentIdle() const { return IsCurrent(idles); }
bool Mannequin::IsCurrentAppeal() const { return IsCurrent(appeals); }

void Mannequin::ExecuteCommand(MannequinCommand command) {
  if (!Host()->ActiveInHierarchy()) return;
  // A trigger left over from EndLoop would otherwise end the next loop as soon as it began.
  cachedAnimator->ResetTrigger(Parameter::ToEnd);
  switch (command) {
    case MannequinCommand::CommonAppeal: return cachedAnimator->SetTrigger(Parameter::CommonAppeal);
    case MannequinCommand::CommonAppealWithCV:
      // Checked before both trigger and voice, so quick taps neither queue a second appeal nor
      // speak without a gesture. A transition counts as busy, as the current state may not be the
      // appeal yet.
      if (IsCurrentAppeal() || cachedAnimator->IsInTransition()) return;
      cachedAnimator->SetTrigger(Parameter::CommonAppeal);
      return ExecuteCV(CVType::CommonAppeal);
    // Body and face are separate states, so each must be started, here and in the loop below.
    case MannequinCommand::GachaAppeal: PlayAnimation(State::GachaAppealStart); return PlayAnimation(State::GachaAppealStartFace);
    case MannequinCommand::GachaAppealLoop: PlayAnimation(State::GachaAppealLoop); return PlayAnimation(State::GachaAppealLoopFace);
    case MannequinCommand::Run: return cachedAnimator->SetTrigger(Parameter::Run);
    case MannequinCommand::Spawn: return PlayAnimation(State::OutgameIn);
    case MannequinCommand::Back: return PlayAnimation(State::OutgameOut);
  }
}

void Mannequin::ExecuteEmotion(EmoitonType type) {
  // None has no entry, hence the subtraction: the value 2 picks entry 1, Walk. The value must not
  // exceed 8, the length of the table.
  if (type != EmoitonType::None) CrossFadeAnimation(emotions[static_cast<std::size_t>(type) - 1], emotionFadeSeconds);
}

// The body blends over from its present pose in half a second, while the face changes at once.
void Mannequin::Grow() {
  CrossFadeAnimation(State::Borne, growthFadeSeconds);
  PlayAnimation(State::BorneFace);
}

// Lets a looping pose run into its end; the next ExecuteCommand withdraws the trigger if it has
// not been used.
void Mannequin::EndLoop() { cachedAnimator->SetTrigger(Parameter::ToEnd); }
void Mannequin::PlayAnimation(MannequinStateName name) { cachedAnimator->Play(MannequinStateNameHashes::FromStateName(name)); }
void Mannequin::CrossFadeAnimation(MannequinStateName name, float transitionDuration) {
  cachedAnimator->CrossFadeInSeconds(MannequinStateNameHashes::FromStateName(name), transitionDuration, -1);
}

// --- Voice ---

void Mannequin::ExecuteCV(CVType type) { PlayCV(std::to_string(firstVoiceCue + static_cast<int>(type))); }

void Mannequin::PlayCV(std::string_view cueName) {
  // A voice that still plays is not interrupted; the new one is dropped and not queued.
  if (playback.Status() != Engine::PlaybackStatus::Removed) return;
  const auto voice = cueSheets.find(appealCVCueSheetTag);
  // A missing sheet or cue just means silence, so characters without a voice need no special care
  // from the caller.
  if (voice != cueSheets.end() && voice->second && voice->second->Find(cueName)) playback = Media::Play(voice->second->Name(), cueName);
}

// --- Turning ---

void Mannequin::ExecuteRotate(float delta) {
  // A turn back that is still running would pull against the finger.
  turnBack.Clear();
  Engine::Transform& body = *characterModel->Transform();
  // A drag to positive x lowers the yaw: at a rotateSpeed of 0.5, a delta of 10 takes off 5
  // degrees.
  body.SetEuler(body.Euler() - vec3(0, rotateSpeed * delta, 0));
}

void Mannequin::ResetRotate() {
  // Turns the model to zero within its parent, so it faces as the mannequin was placed. The tween
  // sits in turnBack, where the next ExecuteRotate can stop it.
  Engine::RotateLocalTo(characterModel->Transform(), vec3(0), Seconds(rotateResetDuration)).BoundTo(turnBack);
}

// --- What is seen ---

void Mannequin::SetEnable(bool isEnabled) {
  ChangeVisible(isEnabled);
  SetAddonObjectsEnable(isEnabled);
}

// Switches the renderers and not the objects, so the animator keeps running unseen. Add-ons are
// left alone; SetEnable covers them as well.
void Mannequin::ChangeVisible(bool isVisible) {
  characterRendererHolder->SetEnableAll(isVisible);
  SetWeaponEnable(isVisible);
}

void Mannequin::SetWeaponEnable(bool isEnabled) {
  for (const Ref<RendererHolder>& weapon : WeaponHolders()) weapon->SetEnableAll(isEnabled);
}

void Mannequin::SetShadowEnable(bool isEnabled) {
  const Ref<Engine::Transform> locator = cachedCharacterSkeleton->GetBoneTransform(Battle::Bones::Shadow);
  if (!locator) return;
  // Made at the first call and kept from then on; later calls only switch it on or off.
  if (!shadowObject) shadowObject = Attach(shadowTemplate, locator);
  shadowObject->SetActive(isEnabled);
}

void Mannequin::ChangeBlendWeightMode(bool isEnable, float duration) {
  Blend(blendWeightChange, Engine::ShaderProperty::BlendWeight, isEnable ? enabledBlendWeight : 0, duration, 0);
}

void Mannequin::ChangeAlpha(float alpha, float duration, float delay) {
  // Drops the switch still pending from an earlier fade, or the end of an old fade-out would hide
  // the model in the middle of a new fade-in.
  visibilitySwitch.Clear();
  const bool isAtOnce = duration + delay <= 0;
  // A gradual change needs the renderers on from the start, even when it leads to 0. Fading to 0
  // over 1 second after a delay of 0.5 keeps them on for 1.5 seconds, and then the timer below
  // turns them off.
  ChangeVisible(!isAtOnce || alpha > 0);
  Blend(alphaChange, Engine::ShaderProperty::Visibility, alpha, duration, delay);
  if (!isAtOnce) Engine::Timer(Seconds(delay + duration)).Subscribe([this, alpha] { ChangeVisible(alpha > 0); }).AddTo(visibilitySwitch);
}

// Each property has a slot of its own, so a new blend stops only the one that runs on the same
// property. Both write to the same block, and each step passes the whole block on.
void Mannequin::Blend(SubscriptionSlot& running, std::int32_t property, float end, float duration, float delay) {
  running.Clear();
  const auto set = [this, property](float value) {
    materialPropertyBlock.SetFloat(property, value);
    ApplyProperties();
  };
  if (duration + delay <= 0) return set(end);
  // Starts from the value in the block, so a blend that replaces a running one goes on from where
  // that stopped. It ends with the slot or with the mannequin.
  Engine::Animate([this, property] { return materialPropertyBlock.GetFloat(property); }, set, end, Seconds(duration))
      .Delay(Seconds(delay))
      .BoundTo(running)
      .BoundTo(this);
}

void Mannequin::ApplyProperties() const {
  std::vector<Ref<RendererHolder>> holders = WeaponHolders();
  holders.push_back(characterRendererHolder);
  for (const Ref<RendererHolder>& holder : holders)
    for (const Ref<Engine::Renderer>& renderer : holder->Renderers()) renderer->SetPropertyBlock(materialPropertyBlock);
}

// --- Add-ons ---

void Mannequin::CreateAddonObject(const std::string& key, const Ref<SceneObject>& original, vec3 initialPosition, vec3 initialRotation,
                                  std::optional<vec3> initialScale) {
  const Ref<SceneObject> addon = Engine::Instantiate(original, addonRoot);
  // Without a given scale the add-on gets 1, whatever scale the original has.
  DisplayPlace{addonRoot, initialPosition, initialRotation, initialScale.value_or(vec3(1))}.Put(addon->Transform());
  addonObjects[key] = addon;
}

// Switches the common root, so each add-on keeps its own setting for when the root is on again.
void Mannequin::SetAddonObjectsEnable(bool isEnabled) { addonRoot->Host()->SetActive(isEnabled); }

// An unknown key is ignored.
void Mannequin::SetAddonObjectEnable(const std::string& key, bool isEnabled) {
  if (const auto addon = addonObjects.find(key); addon != addonObjects.end()) addon->second->SetActive(isEnabled);
}

bool Mannequin::GetAddonObjectEnable(const std::string& key) const {
  const auto addon = addonObjects.find(key);
  // False also while the root is off, even if the add-on itself is switched on.
  return addon != addonObjects.end() && addon->second->ActiveInHierarchy();
}

// --- Making one ---

void DisplayPlace::Put(const Ref<Engine::Transform>& object) const {
  // Without a Parent the object stays where it hangs, and the values below count from there.
  if (Parent) object->SetParent(Parent, false);
  object->SetLocalPosition(Position);
  object->SetLocalEuler(Rotation);
  object->SetLocalScale(Scale);
}

Ref<Mannequin> MannequinSpawner::InstantiateMannequin(const MannequinSpawnArgument& argument) {
  const Ref<Mannequin> mannequin = Engine::Instantiate(Engine::BuiltIn::Load<Mannequin>("Mannequin"));
  const Ref<SceneObject> model = Engine::Instantiate(argument.CharacterModelTemplate, mannequin->Transform());
  const Ref<UniqueClipPackage>& ownClips = argument.UniqueClipPackage;
  // The character's own clips go into the controller before the animator receives it.
  if (ownClips && argument.AnimatorController) ownClips->SetPackageClips(*argument.AnimatorController);

  const auto animator = ExtensionMethods::RequireComponent<Engine::Animator>(model);
  // Events in the clips are not to be fired on display.
  animator->SetFireEvents(false);
  animator->SetController(argument.AnimatorController);
  animator->Rebind();

  // Unique is replaced by Normal when the package or its unique idle is missing, as there would be
  // no clip to play.
  const bool lacksItsIdle = argument.IdleIndex == MannequinIdle::Unique && !(ownClips && ownClips->UniqueIdle());
  mannequin->Setup(model, animator, lacksItsIdle ? MannequinIdle::Normal : argument.IdleIndex,
                   argument.VoiceCueSheetPackage ? argument.VoiceCueSheetPackage->AddCueSheets() : Mannequin::CueSheets());
  argument.Place.Put(mannequin->Transform());
  return mannequin;
}

// Taps make the model appeal, drags turn it. The model is looked up at each event, so it may be
// exchanged or absent while the area stays bound. The caller holds the returned subscription,
// which covers both.
Subscription BindTouchArea(const Ref<Engine::Component>& area, std::function<Ref<Mannequin>()> findModel) {
  const Ref<Engine::PointerTrigger> finger = Engine::PointerTrigger::Of(area);
  const auto taps = finger->OnPointerClick().Do([findModel] {
    if (const Ref<Mannequin> model = findModel()) model->ExecuteCommand(MannequinCommand::CommonAppealWithCV);
  });
  const auto drags = finger->OnDrag().Do([findModel](const Engine::PointerEventRef& drag) {
    if (const Ref<Mannequin> model = findModel()) model->ExecuteRotate(drag->Delta.x);
  });
  return Engine::Merge(taps, drags).Subscribe();
}

}  // namespace Radez::QV::Mannequin
