#pragma once
// The effects that every battle, and the town, has: sparks of hits, smashes, the finish, the marks of target and fever. All are rented
// from the shared pools.
#include "game/battle/actors/Fwd.h"
#include "game/battle/effects/Fwd.h"
#include "game/battle/hits/Fwd.h"
#include "game/foundation/objects/PoolableEffect.h"
#include "game/world/targeting/Fwd.h"

namespace Radez::QV::Protocol {
enum class ElementType : std::uint8_t;
}

namespace Radez::QV::Battle {

using EffectRef = Ref<ObjectPooling::PoolableEffect>;

// clang-format off
enum class EffectType : std::int32_t {
  HitL, HitM, HitS, HitSS,
  SmsahHitL, SmashL, SmashTrailL, SmashHitM, SmashM, SmashTrailM, SmashHitS, SmashS, SmashTrailS,
  FlickSmash, SpawnItem, MemberChanged, WallHit, HitDeathArea, MageWeaponDisabler, LargeSmashExit,
  BattleFinishBackground, BattleFinishMessage, BattleFinishSmashEffect, TargetingCircle, FeverStartUI, FeverLoopUI,
};
// clang-format on
ENUM_NAMES(EffectType, HitL, HitM, HitS, HitSS, SmsahHitL, SmashL, SmashTrailL, SmashHitM, SmashM, SmashTrailM, SmashHitS, SmashS,
           SmashTrailS, FlickSmash, SpawnItem, MemberChanged, WallHit, HitDeathArea, MageWeaponDisabler, LargeSmashExit,
           BattleFinishBackground, BattleFinishMessage, BattleFinishSmashEffect, TargetingCircle, FeverStartUI, FeverLoopUI)

// Around the icon of a hero who shares his element with others of the party.
struct ElementMatchUIEffect {
  FIELDS(ElementMatchUIEffect, (Ref<SceneObject>, loop), (Ref<SceneObject>, back))
};

// At the feet of the player's hero.
struct FeverGaugeEffect {
  FIELDS(FeverGaugeEffect, (Ref<SceneObject>, gauge), (Ref<SceneObject>, additive), (Ref<SceneObject>, feverMode),
         (Ref<SceneObject>, feverModeFewLeft))
};

// What is asked of it before it is loaded gives none and shows nothing.
class EffectSpawner : public Engine::Component {
  struct Row {
    FIELDS(Row, (EffectType, type), (Ref<SceneObject>, effect))
  };
  // The last two by element, from red to purple.
  FIELDS(EffectSpawner, (std::vector<Row>, effects), (std::vector<ElementMatchUIEffect>, elementMatchUIEffects),
         (std::vector<FeverGaugeEffect>, feverGaugeEffects))

public:
  static constexpr Seconds HitEffectPlayTime{1}, SmashEffectPlayTime{3};

  static Ref<EffectSpawner> Instance();
  // Puts the spawner into the scene when somebody has loaded its bundle, whether or not the caller waits for that.
  static Observable<Unit> Setup();
  // So that the first hits find their effects made. `intervalCount` + 1 are made in a frame.
  static Routine PreloadHitEffects(int preloadNum, int intervalCount);
  void OnCreated() override;

  // --- The caller returns these ---
  static EffectRef InstantiateEffect(EffectType effectType);
  static EffectRef InstantiateEffect(const Ref<SceneObject>& particleTemplate);
  static EffectRef InstantiateEffect(const Ref<SceneObject>& particleTemplate, vec3 position, quat rotation, float scale,
                                     std::shared_ptr<const TimeManagements::TimeScale> timeScale);
  static EffectRef CreateElementMatchLoop(Protocol::ElementType element);
  static EffectRef CreateElementMatchBack(Protocol::ElementType element);
  static const FeverGaugeEffect* GetFeverGaugeEffect(Protocol::ElementType element);  // null without an element
  // Unless there is none, or it rests already. The reference is empty afterwards.
  static void Return(EffectRef& effect);

  // --- These return by themselves ---
  static EffectRef InstantiateEffect(const Ref<SceneObject>& particleTemplate, vec3 position, quat rotation, float scale,
                                     std::shared_ptr<const TimeManagements::TimeScale> timeScale, Engine::Scheduler& timeScheduler);
  static void PlayHitEffect(HitEffectType hitEffectType, std::uint8_t hitEffectPosition, const Ref<Actor>& hitActor, bool isWin);
  static void PlaySmashEffect(HitEffectType hitEffectType, const Ref<Actor>& smashActor);
  static void PlayKnockbackEffect(HitEffectType hitEffectType, const Ref<Engine::Transform>& hitTransform, Engine::Scheduler& scheduler);
  static void PlayFlickSmashEffect(vec3 position, int combinationState);
  static void PlayMemberChangedEffect(vec3 position);

  // The number of the target point that is nearest to what hit.
  static std::uint8_t GetHitEffectPosition(const std::vector<Ref<Targeting::ITargetable>>& targets,
                                           const Ref<Engine::Transform>& bulletTransform);
};

}  // namespace Radez::QV::Battle
