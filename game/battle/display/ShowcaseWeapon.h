#pragma once
// A weapon by itself, on a turntable. Its loader is used like a display character:
//
//   weapon = std::make_shared<ShowcaseWeaponLoader>(equip, DisplayPlace{.Parent = showcaseRoot});
//   co_await weapon->Load();
//   if (const auto showcase = weapon->ShowcaseWeapon()) showcase->SetRotateEnable(true);
#include "game/battle/display/Mannequin.h"
#include "game/battle/display/MannequinLook.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Weapon {

using Mannequin::DisplayPlace;

class ShowcaseWeapon : public Engine::Component {
  // The speed is the seconds of one turn.
  FIELDS(ShowcaseWeapon, (Ref<Engine::Transform>, RotateTransform), (float, speed, 3),
         (std::vector<Ref<Engine::Transform>>, WeaponTransforms))

public:
  void SpawnWeapons(const std::vector<Ref<SceneObject>>& templates);  // one into each slot
  const std::vector<Ref<Rendering::RendererHolder>>& RendererHolders() const { return rendererHolders; }
  void ChangeBlendWeightMode(bool isEnable, float duration = 0);  // whether it takes on the hue of the place's light

  void SetRotateEnable(bool isEnable);
  void StopResetRotate(vec3 rotation);  // comes to rest there within one turn's time
  void ResetRotate();                   // at once

private:
  Engine::Tween RotateTween() const;

  std::vector<Ref<Rendering::RendererHolder>> rendererHolders;
  Engine::PropertyBlock materialPropertyBlock;
  SubscriptionSlot executedTween, blendWeightChange;
};

// Says which turntable each kind of weapon lies on. A scene that shows weapons has one: the template display/ShowcaseWeaponPackage.
class ShowcaseWeaponPackage : public Engine::Component {
public:
  struct ShowcaseSetting {
    FIELDS(ShowcaseSetting, (int, No), (Ref<ShowcaseWeapon>, ShowcaseTemplate))
  };
  FIELDS(ShowcaseWeaponPackage, (std::vector<ShowcaseSetting>, showcaseTemplateSettings))

  static Ref<ShowcaseWeaponPackage> Instance();
  void OnCreated() override;
  Ref<ShowcaseWeapon> Find(int no) const;  // by the type of equipment; none for one without a setting
};

struct ShowcaseWeaponSpawner {
  struct ShowcaseWeaponArgument {
    std::uint8_t EquipType = 0;
    std::vector<Ref<SceneObject>> Weapons;
    DisplayPlace Place;
  };
  static Ref<ShowcaseWeapon> InstantiateShowcaseWeapon(const ShowcaseWeaponArgument& argument);  // none for what is no weapon
};

class ShowcaseWeaponLoader {
  template <class Row>
  using RowPtr = Models::RowPtr<Row>;

public:
  explicit ShowcaseWeaponLoader(const RowPtr<Models::Equip>& equip, const DisplayPlace& place = {});
  explicit ShowcaseWeaponLoader(const RowPtr<Models::EquipEvolution>& stage, const DisplayPlace& place = {});
  explicit ShowcaseWeaponLoader(const RowPtr<Models::UserEquip>& owned, const DisplayPlace& place = {});
  explicit ShowcaseWeaponLoader(const RowPtr<Models::UserPartyHeroEquip>& carried, const DisplayPlace& place = {});

  std::vector<std::string> WeaponModelAssetBundleDescriptors() const { return look.Bundles(); }
  Observable<Unit> Load() const;  // one value when that is over, however it went
  ReadOnlyProperty<bool> IsSpawned() const { return isSpawned; }
  const Ref<Weapon::ShowcaseWeapon>& ShowcaseWeapon() const { return showcaseWeapon; }  // or none
  void Dispose() { loadAssetBundle.Clear(); }                                           // ends its wait; a showcase that stands stays
  void Destroy();

  const RowPtr<Models::Equip>& Equip() const { return equip; }
  // Each may be none.
  const RowPtr<Models::EquipEvolution>& EquipEvolution() const { return equipEvolution; }
  const RowPtr<Models::UserEquip>& UserEquip() const { return userEquip; }
  const RowPtr<Models::UserPartyHeroEquip>& UserPartyHeroEquip() const { return userPartyHeroEquip; }

private:
  void Initialize(const Models::EquipSkin& skin, const DisplayPlace& place);

  RowPtr<Models::UserPartyHeroEquip> userPartyHeroEquip;
  RowPtr<Models::UserEquip> userEquip;
  RowPtr<Models::EquipEvolution> equipEvolution;
  RowPtr<Models::Equip> equip;
  WeaponLook look;
  Ref<Weapon::ShowcaseWeapon> showcaseWeapon;
  ReactiveProperty<bool> isSpawned{false};
  SubscriptionSlot loadAssetBundle;
};

struct WeaponSpawned : QVEvent<WeaponSpawned, Ref<ShowcaseWeapon>> {
  PARAMETERS(Showcase)
};

}  // namespace Radez::QV::Weapon
