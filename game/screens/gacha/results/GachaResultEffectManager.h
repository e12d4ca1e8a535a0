#pragma once
// The stage behind the results: a model for each reward, which waits hidden for its turn, the camera that presents a hero, and the light
// around him. Once the models are made it is driven by messages alone.
#include "game/battle/display/MannequinCharacter.h"
#include "game/battle/display/ShowcaseWeapon.h"
#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/data/shops/Gachas.h"
#include "game/screens/gacha/GachaAnimationEvent.h"

namespace Radez::QV::UI {

class ResultEffectBase;

// The camera's ways about a hero who brings none of his own.
class AppealCameraAnimationPackage : public Engine::Component {
public:
  struct Pair {
    FIELDS(Pair, (Ref<Engine::AnimationClip>, start), (Ref<Engine::AnimationClip>, loop))
  };
  // 0 fits every job, or every skeleton.
  struct CameraAnimationPack {
    FIELDS(CameraAnimationPack, (int, rarity), (int, job), (int, bone), (Pair, pair))
  };
  FIELDS(AppealCameraAnimationPackage, (std::vector<CameraAnimationPack>, packages))

  Pair GetPair(int rarity, int job, int bone) const;  // of the first that fits; without one, two that are none
};

// A scene leaves out what only the other kind of reward needs.
class GachaResultEffectManager : public Engine::Component {
  using Root = Ref<SceneObject>;
  FIELDS(GachaResultEffectManager, (Ref<Engine::Animator>, appealCameraAnimator),
         (Ref<Animations::SerializableAnimatorOverrideController>, appealCameraAnimatorController),
         (Ref<AppealCameraAnimationPackage>, appealCameraPackage), (Ref<ResultEffectBase>, heroEffect),
         (Ref<ResultEffectBase>, equipEffect), (Root, heroSpawnRoot), (Root, equipSpawnRoot), (Root, addonEffectRoot),
         (Root, flashEffectRoot), (std::vector<Root>, flashEffects), (std::vector<Root>, ambientEffects), (Root, awakeEffect))

public:
  static const Ref<GachaResultEffectManager>& Instance();
  void OnCreated() override;
  void OnAppPaused(bool isPaused) override;

  // They spawn when somebody has loaded the descriptors.
  void SpawnModels(const std::vector<GachaRewardPtr>& rewards);
  void CreateAddonEffect(const Models::Gacha& gacha);
  const std::vector<std::string>& GetDescriptors() const { return descriptors; }

  Ref<ResultEffectBase> Get2D(const IGachaRewardModel& reward) const { return AsHero(reward) ? heroEffect : equipEffect; }  // or none

private:
  void Listen();
  void SpawnHero(const HeroRewardModel& hero);
  void SpawnEquip(const EquipRewardModel& equip);
  void DeleteAll();
  void SetModelActive(const IGachaRewardModel& reward, bool isActive) const;
  Mannequin::MannequinCharacterPtr GetMannequinCharacter(const HeroRewardModel& hero) const;  // or none

  void StartAppeal(const GachaAnimationEvent::OnStartAppeal& appeal);
  void ChooseCameraWay(const HeroRewardModel& hero, const Mannequin::MannequinCharacterPtr& character);
  void SkipAppeal();
  void PlayVoice();
  void SwitchByRarity(const std::vector<Root>& effects, bool isActive) const;
  Routine AwakeEffect();

  // By the id of their stage: two copies share one.
  std::map<std::uint32_t, Mannequin::MannequinCharacterPtr> mannequinCharacters;
  std::map<std::uint32_t, std::unique_ptr<Weapon::ShowcaseWeaponLoader>> showcaseWeaponLoaders;
  std::vector<std::string> descriptors;
  Ref<Engine::AnimatorOverrideController> cameraWays;
  std::shared_ptr<const HeroRewardModel> currentDisplayHeroModel;
  Ref<Mannequin::Mannequin> currentDisplayMannequin;
  bool isPlayedCV = false;
  Subscriptions spawning;
};

}  // namespace Radez::QV::UI
