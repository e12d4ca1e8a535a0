#pragma once
// The two animations of a draw, built from their packages: the smash that lights a fallen lantern, and the forging.
#include "engine/animation/Animator.h"
#include "engine/audio/CueSheet.h"
#include "engine/tween/Tween.h"
#include "game/foundation/tweening/TweenGroup.h"
#include "game/screens/gacha/draw/AnimationPackages.h"

namespace Radez::QV::UI {

// Both stay behind the results: they play the music, and at the end make room for the buttons.
class GachaAnimationController : public Engine::Component {
  FIELDS(GachaAnimationController, (Ref<Engine::Transform>, moveRoot), (vec3, onEndPosition), (Seconds, onEndMoveDuration),
         (Engine::Ease, onEndEase, Engine::Ease::Linear))

public:
  // The package is in memory already. False when there is nothing to play.
  bool Initialize(int rarity, const std::string& packagePath);

protected:
  virtual bool Build(int rarity, const Ref<Engine::Object>& package) = 0;
  void KeepCueSheet(const Ref<Engine::DataFile>& sheet);
  void Play(std::string_view cueName) const;
  // None for a piece that the package lacks.
  static Ref<SceneObject> Add(const Ref<SceneObject>& piece, const Ref<SceneObject>& root);
  static Ref<SceneObject> Add(const std::vector<Ref<SceneObject>>& pieces, int number, const Ref<SceneObject>& root);

private:
  std::string cueSheetName;
};

class HeroGachaNormalAnimationController : public GachaAnimationController {
  using Root = Ref<SceneObject>;
  FIELDS(HeroGachaNormalAnimationController, (Root, animationRoot), (Root, cutinRoot), (Root, cut4EffectRoot), (Root, cut5EffectRoot),
         (Root, cut6EffectRoot), (Root, cut8EffectRoot), (Root, cut9LazerEffectRoot), (Root, cut9SphereEffectRoot),
         (Root, cut9HitEffectRoot), (Ref<Engine::Animator>, cameraAnimator), (Ref<Engine::Animator>, uiEffectAnimator),
         (Ref<Engine::Animator>, effectAnimator))

public:
  void OnDestroyed() override { SetTimeScale(true); }

  void StartGacha();
  void StartSmash();  // the player has tapped
  void StartSmash(int smashCount) const { SetTrigger("Smash" + std::to_string(smashCount)); }
  void StartHero() const { SetTrigger("HeroStart"); }
  void SetActiveCutin(bool isActive) const;
  void SetTimeScale(bool isRunning);  // it comes to rest gently, and goes on at once

private:
  using Package = HeroGachaAnimationPackage;
  bool Build(int rarity, const Ref<Engine::Object>& package) override;
  Ref<Engine::Animator> AddFigure(const Ref<SceneObject>& figure);
  void AddBackground(const Package& package, int number);
  void AddEnemies(const Package& package, int number);
  void AddEffects(const Package& package, const Package::RaritySetting& setting);
  void SetTrigger(std::string_view name) const;

  std::vector<Ref<Engine::Animator>> figures;
  Ref<SceneObject> cutin;
  Engine::Tween slowing;
};

class EquipGachaAnimationController : public GachaAnimationController {
  FIELDS(EquipGachaAnimationController, (Ref<Engine::Animator>, gachaAnimator), (Ref<SceneObject>, animationRoot),
         (Ref<TweenGroup>, shakeWeaponAnimation))

public:
  void StartCutAnimation();
  void StartRarityAnimation(int weaponRarity);  // for each one that is presented

private:
  bool Build(int drawnRarity, const Ref<Engine::Object>& package) override;

  EquipGachaNormalAnimationPackage::RaritySetting cachedSetting;
  int rarity = 0;
};

}  // namespace Radez::QV::UI
