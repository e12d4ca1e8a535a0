#pragma once
// A character's model outside the battle: its poses, its voice, what it holds and how it fades.
#include <map>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/tween/Tween.h"
#include "game/battle/display/Fwd.h"
#include "game/battle/models/Fwd.h"
#include "game/foundation/rendering/RendererHolder.h"

namespace Radez::QV::Media {
class CueSheetPackage;
}

namespace Radez::QV::Mannequin {

// The poses that a model stands in. Any other number is the normal one.
struct MannequinIdle {
  enum Index : int { Normal, Position1, Position2, Position3, BareHand, Unique };
};
enum class MannequinCommand : std::uint8_t { CommonAppeal, CommonAppealWithCV, GachaAppeal, GachaAppealLoop, Run, Spawn, Back };
enum class CVType : std::int32_t { CommonAppeal, GachaAppeal, SuccessEnhance, SuccessEvolve, SuccessAwaken };
enum class EmoitonType : std::uint8_t { None, BareHandsIdle, Walk, Talk, Think1, Think2, WaveHand, Proud, Surprise };
ENUM_NAMES(EmoitonType, None, BareHandsIdle, Walk, Talk, Think1, Think2, WaveHand, Proud, Surprise)

// clang-format off
enum class MannequinStateName : std::uint8_t {
  Idle, FacialIdle, Position1Idle, Position2Idle, Position3Idle, BareHandsIdle, UniqueIdle, Run, Walk,
  CommonAppealStart, GachaAppealStart, GachaAppealLoop, GachaAppealStartFace, GachaAppealLoopFace, OutgameIn, OutgameOut,
  TalkStart, TalkLoop, TalkEnd, Think1Start, Think1Loop, Think1End, Think2Start, Think2Loop, Think2End,
  WaveHandsStart, WaveHandsLoop, WaveHandsEnd, ProudStart, ProudLoop, ProudEnd, SurpriseStart, SurpriseLoop, SurpriseEnd,
  Borne, BorneFace, LevelUp,
};
// clang-format on
struct MannequinStateNameHashes {
  // 0 for the loop of an emotion: it is reached through its start only.
  static std::int32_t FromStateName(MannequinStateName name);
};

class Mannequin : public Engine::Component {
  FIELDS(Mannequin, (float, rotateSpeed, 1), (float, rotateResetDuration, 0.2f), (std::string, appealCVCueSheetTag, "cv"),
         (Ref<SceneObject>, shadowTemplate), (Ref<Engine::Transform>, addonRoot))

public:
  using CueSheets = std::map<std::string, Engine::CueSheetPtr>;  // by their tags
  void Setup(const Ref<SceneObject>& model, const Ref<Engine::Animator>& animator, int idle, CueSheets voices);
  void OnDisabled() override { playback.Stop(); }  // who is gone says no more
  void OnDestroyed() override;

  // --- Its parts ---
  const Ref<SceneObject>& CharacterModel() const { return characterModel; }
  const Ref<Battle::CharacterSkeleton>& CachedCharacterSkeleton() const { return cachedCharacterSkeleton; }
  const Ref<Rendering::RendererHolder>& CharacterRendererHolder() const { return characterRendererHolder; }
  // None for a model without that hand.
  Ref<Engine::Transform> RightLocation() const;
  Ref<Engine::Transform> LeftLocation() const;
  // None for an empty hand.
  Ref<Rendering::RendererHolder> RightLocationRendererHodler() const;
  Ref<Rendering::RendererHolder> LeftLocationRendererHodler() const;

  // --- Poses ---
  int IdleIndex() const { return idleIndex; }
  void SetIdleIndex(int index, bool isForce = false);  // a hidden model takes the pose when it is shown again
  void SetIdle(int index);
  Engine::AnimatorStateInfo CurrentStateInfo() const { return cachedAnimator->State(); }
  bool IsCurrentIdle() const;
  bool IsCurrentAppeal() const;
  void ExecuteCommand(MannequinCommand command);  // dropped while the model is not active
  void ExecuteEmotion(EmoitonType type);
  void EndLoop();  // of an emotion, a run or an appeal
  void Grow();     // eyes shut, lifted by the light that he grows in, until he appeals
  void PlayAnimation(MannequinStateName name);
  void CrossFadeAnimation(MannequinStateName name, float transitionDuration);

  // --- Voice: one line at a time, and what comes meanwhile is dropped ---
  void ExecuteCV(CVType type);
  void PlayCV(std::string_view cueName);

  // --- Turning ---
  void ExecuteRotate(float delta);  // of a drag to the right
  void ResetRotate();

  // --- What is seen ---
  void SetEnable(bool isEnabled);      // body, weapons and add-ons
  void ChangeVisible(bool isVisible);  // body and weapons
  void SetWeaponEnable(bool isEnabled);
  void SetShadowEnable(bool isEnabled);
  // Whether it takes on the hue of the place's light. Times are seconds; a new change ends the one before.
  void ChangeBlendWeightMode(bool isEnable, float duration = 0);
  void ChangeAlpha(float alpha, float duration = 0, float delay = 0);

  // In place of what the hand holds. Without a template it is left empty.
  void CreateWeapon(const Ref<SceneObject>& weaponObject, bool isRight);

  // --- Add-ons: marks and effects that go about with it ---
  void CreateAddonObject(const std::string& key, const Ref<SceneObject>& original, vec3 initialPosition = vec3(0),
                         vec3 initialRotation = vec3(0), std::optional<vec3> initialScale = {});
  void SetAddonObjectsEnable(bool isEnabled);
  void SetAddonObjectEnable(const std::string& key, bool isEnabled);
  bool GetAddonObjectEnable(const std::string& key) const;

private:
  bool IsCurrent(std::span<const MannequinStateName> names) const;
  std::vector<Ref<Rendering::RendererHolder>> WeaponHolders() const;
  Ref<SceneObject> Attach(const Ref<SceneObject>& original, const Ref<Engine::Transform>& bone) const;
  void Blend(SubscriptionSlot& running, std::int32_t property, float end, float duration, float delay);
  void ApplyProperties() const;

  Ref<SceneObject> characterModel;
  Ref<Engine::Animator> cachedAnimator;
  Ref<Battle::CharacterSkeleton> cachedCharacterSkeleton;
  Ref<Rendering::RendererHolder> characterRendererHolder;
  Engine::PropertyBlock materialPropertyBlock;
  Ref<SceneObject> shadowObject;
  std::map<std::string, Ref<SceneObject>> addonObjects;
  int idleIndex = MannequinIdle::Normal;
  CueSheets cueSheets;
  Engine::Playback playback;
  SubscriptionSlot blendWeightChange, alphaChange, visibilitySwitch, turnBack;
};

// Where something that is put on display stands, seen from its parent.
struct DisplayPlace {
  Ref<Engine::Transform> Parent;
  vec3 Position{0};
  vec3 Rotation{0};  // degrees; without any, a character looks along +z
  vec3 Scale{1};

  void Put(const Ref<Engine::Transform>& object) const;
};

struct MannequinSpawner {
  struct MannequinSpawnArgument {
    int IdleIndex = MannequinIdle::Normal;
    Ref<SceneObject> CharacterModelTemplate;
    Ref<Engine::AnimatorOverrideController> AnimatorController;  // becomes the model's own, and goes with it
    Ref<QV::Mannequin::UniqueClipPackage> UniqueClipPackage;     // or none
    Ref<Media::CueSheetPackage> VoiceCueSheetPackage;            // or none
    DisplayPlace Place;
  };
  static Ref<Mannequin> InstantiateMannequin(const MannequinSpawnArgument& argument);
};

// Makes an area of the screen the handle of whichever model stands behind it at the time: a tap has it pose and speak, a drag turns it.
//
//   BindTouchArea(heroClickArea, [this] { return ModelOf(character); }).AddTo(this);
Subscription BindTouchArea(const Ref<Engine::Component>& area, std::function<Ref<Mannequin>()> findModel);

}  // namespace Radez::QV::Mannequin
