#pragma once
#include "game/battle/actors/Fwd.h"
#include "game/battle/effects/RendererFlashController.h"
#include "game/town/zadezede/ZadezedeSettings.h"
#include "game/world/targeting/Targetable.h"

namespace Radez::QV::ActorControllers {
struct Hit;
}

namespace Radez::QV::ZadezedeSystems {

// A creature of the town. It grows fat on mana; every blow knocks a little out of it, and the last one all that it holds. One with an id
// is a row of the player's table, and leaves items.
class Zadezede : public Targeting::Targetable<Engine::Component> {
  FIELDS(Zadezede, (Ref<Engine::Transform>, hitEffectTransform))

public:
  static constexpr std::uint32_t InvalidZadezedeId = 0;
  struct Birth {
    std::uint32_t ZadezedeId = InvalidZadezedeId;
    float Mana = 0, AdditiveMana = 0;
    Engine::DateTime CreatedTime;
    Ref<ZadezedeGrowthSettings> GrowthSettings;
    Ref<ZadezedeStatusSettings> StatusSettings;
    Protocol::JobType PlayerJobType{};
  };
  void Initialize(const Birth& given);

  bool IsResourceZadezede() const { return birth.ZadezedeId == InvalidZadezedeId; }
  bool IsBroken() const { return isDead; }
  Engine::DateTime CreatedTime() const { return birth.CreatedTime; }
  float RemainAdditiveMana() const { return birth.GrowthSettings->ManaLimit() - mana; }
  void UpdateMana(float value);  // it passes one stage at most

  // --- As a target ---
  bool IsEnemy() const override { return false; }
  bool IsAlive() const override { return hitPoint > 0; }
  bool IsGimmick() const override { return true; }
  vec3 ColliderSize() const override { return vec3(1); }
  float HPRate() const override { return 1; }
  std::int32_t TargetID() const override { return -1; }

  void OnFrame() override;

private:
  struct Yield {
    std::uint32_t Mana, Gold;
  };

  ZadezedeType Type() const { return birth.GrowthSettings->growths[level].Type; }
  const ZadezedeStatusSettings::ZadezedeRegulation& Regulation() const { return birth.StatusSettings->GetZadezedeRegulation(Type()); }
  void Growup();
  void SetLook(std::int32_t property, float value) const;

  void OnHit(const ActorControllers::Hit& hit);
  void TakeBlow(bool isSmash);
  void StartVanish();
  void KillVanishTweener();
  void CompleteDead();
  Yield CalculateAqcuireResource(float amount) const;
  void Release(Yield yield) const;
  void SpawnItems() const;

  Birth birth;
  float mana = 0;
  std::size_t level = 0;
  int hitPoint = 0;
  bool isDead = false;
  Ref<SceneObject> model;
  std::vector<Ref<Engine::Renderer>> modelRenderers;
  Battle::RendererFlashController::Block materialPropertyBlock;
  Battle::RendererFlashController::Ptr flashController;
  Engine::Tween vanishTweener;
};

}  // namespace Radez::QV::ZadezedeSystems
