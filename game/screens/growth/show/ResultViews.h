#pragma once
// The pages with which the show begins: the materials fly, light breaks out, and a title says what has happened. They are told when by
// messages: StartEffect, StartGrowupAnimationView, FinishedGrowupAnimationView.
#include "engine/ui/Graphic.h"
#include "game/screens/growth/show/GrowupAnimation.h"
#include "game/screens/growth/show/GrowupAnimationView.h"

namespace Radez::QV::UI {

class GrowupAnimationEffectController;
class GrowupAnimationItemManager;
enum class ResultEffectID : std::uint8_t { EnhanceNormal, EnhanceLucky, Awake, Evolve };

// What both have in common. Without materials and effects, only the title is left.
class GrowupAnimationOpeningView : public GrowupAnimationView {
public:
  void StartView() override;

protected:
  FIELDS(GrowupAnimationOpeningView, (Seconds, effectDelayTime, 0.5))

  void Setup(std::int32_t id, ResultEffectID effect, bool isHero, GrowupAnimationItemManager* items,
             GrowupAnimationEffectController* effects);
  // Jumps to where the animator rests.
  void SkipTo(std::int32_t loopState);
  void CleanUp() override;
  void Finish();

  virtual void OnTitle() = 0;
  virtual void OnAnimatorFinished() { Finish(); }

  bool isSEPlay = false;  // the sound of the materials has not been followed by anything yet

private:
  void SetEffectActive(bool isActive, bool is2D) const;

  GrowupAnimationItemManager* itemManager = nullptr;  // both of its screen
  GrowupAnimationEffectController* effectController = nullptr;
  ResultEffectID effectId{};
  bool isHeroGrown = false;
};

// growth/pages/Result: of an enhancement or an awakening.
class GrowupAnimationResultView : public GrowupAnimationOpeningView {
  FIELDS(GrowupAnimationResultView, (Ref<SceneObject>, growupResultNormal), (Ref<SceneObject>, growupResultLucky),
         (Ref<SceneObject>, growupResultAwake))

public:
  void Setup(GrowupAnimation::GrowupResultStateID id, bool isHero, GrowupAnimationItemManager* items = nullptr,
             GrowupAnimationEffectController* effects = nullptr);

private:
  void OnTitle() override;
  void Complete() override;

  Ref<SceneObject> resultTitle;  // one of the three
};

// One star of the row that an evolution makes longer. It turns round, and comes back as a star of the next rarity.
class GrowupRarity : public Engine::Component {
  FIELDS(GrowupRarity, (Ref<Engine::Image>, image))

public:
  void SetRarity(std::int32_t before);
  void StartAnimation();
  void EndAnimation();

private:
  void RarityUp();

  std::int32_t beforeRarity = 0;
  SubscriptionSlot turning;
};

// growth/pages/Rarity: of an evolution.
class GrowupAnimationRarityUpView : public GrowupAnimationOpeningView {
  FIELDS(GrowupAnimationRarityUpView, (Ref<Engine::Label>, evolvedName), (Ref<SceneObject>, content), (Ref<Engine::Image>, addRarity),
         (Ref<GrowupRarity>, rarityPrefab), (Ref<Engine::Transform>, rarityRoot), (Ref<SceneObject>, addRarityEffectUnder4),
         (Ref<SceneObject>, addRarityEffectOver5), (Seconds, beforeRarityAnimationTotalTime, 0.5))

public:
  void Setup(std::string newName, std::int32_t beforeRarity, GrowupAnimation::RarityUpStateID id, GrowupAnimationItemManager* items,
             GrowupAnimationEffectController* effects);
  void StartView() override;

private:
  void OnTitle() override;
  void OnAnimatorFinished() override;
  void Complete() override;
  void CleanUp() override;
  Routine RaiseStars();

  std::vector<Ref<GrowupRarity>> rarity;
  bool isSkinChanged = false;
  bool isOber5 = false;
};

}  // namespace Radez::QV::UI
