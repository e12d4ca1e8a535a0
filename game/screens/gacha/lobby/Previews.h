#pragma once
// Those who pose in the lobby. Each gacha has a place in a row, where its heroes or weapons follow one another: first as they are
// drawn, then as they can become.
#include "game/battle/display/MannequinCharacter.h"
#include "game/battle/display/ShowcaseWeapon.h"
#include "game/screens/gacha/GachaRewardModels.h"
#include "game/screens/gacha/GachaSceneModel.h"
#include "game/ui/lists/ListAlignController.h"

namespace Radez::QV::UI {

// Of the scene.
struct ChangePreviewVisible : QVEvent<ChangePreviewVisible, bool> {
  PARAMETERS(Enabled)
};

// --- Whose turn it is ---

template <class Stage>
class BaseGachaListAlignData {
public:
  using StagePtr = Models::RowPtr<Stage>;

  const GachaPtr& Gacha() const { return gacha; }
  const std::vector<StagePtr>& PreviewEvolutions() const { return previewEvolutions; }
  int SelectedIndex() const { return selectedIndex; }
  StagePtr Focused() const { return previewEvolutions.empty() ? nullptr : previewEvolutions[static_cast<std::size_t>(selectedIndex)]; }
  bool IsCurrentOriginal() const { return std::ranges::count(previewModels, Focused(), &PreviewModel::Original) > 0; }

  void NextModel() { FocusToIndex(previewEvolutions.empty() || Focused() == previewEvolutions.back() ? 0 : selectedIndex + 1); }
  // Nothing happens where there is none.
  void FocusToIndex(int focusIndex) {
    if (focusIndex < 0 || focusIndex >= static_cast<int>(previewEvolutions.size())) return;
    selectedIndex = focusIndex;
    onChangeEvolution.OnNext(Focused());
  }
  Observable<StagePtr> OnChangeEvolution() const { return onChangeEvolution.DistinctUntilChanged(); }

protected:
  struct PreviewModel {
    StagePtr Original, Enhanced;  // the second may be none
  };
  explicit BaseGachaListAlignData(GachaPtr gacha) : gacha(std::move(gacha)) {}
  void AddPreview(const StagePtr& original, const StagePtr& enhanced) {
    previewModels.push_back({original, enhanced});
    previewEvolutions.push_back(original);
    if (enhanced) previewEvolutions.push_back(enhanced);
  }

  std::vector<PreviewModel> previewModels;

private:
  GachaPtr gacha;
  std::vector<StagePtr> previewEvolutions;
  int selectedIndex = 0;
  Subject<StagePtr> onChangeEvolution;
};

class GachaHeroListAlignData : public BaseGachaListAlignData<Models::HeroEvolution> {
public:
  explicit GachaHeroListAlignData(const GachaPtr& gacha);
  Models::RowPtr<Models::EquipEvolution> FocusedHerosEquipEvolution() const;  // or none
  std::vector<std::string> Bundles() const;

private:
  std::vector<Models::Gacha::HeroWithEquip> previewHeroEquipEvolutionSets;
};

class GachaEquipListAlignData : public BaseGachaListAlignData<Models::EquipEvolution> {
public:
  explicit GachaEquipListAlignData(const GachaPtr& gacha);
  std::vector<std::string> Bundles() const;
};

// --- Where they stand ---

// Finery and great weapons take more room: they are shown smaller.
class RarityScaleSetting : public Engine::Asset {
public:
  struct ScaleData {
    FIELDS(ScaleData, (int, rarity), (float, scale, 1))
  };
  FIELDS(RarityScaleSetting, (std::vector<ScaleData>, scaleDatas))

  float GetRarityScale(int rarity) const;  // raises for one that is not listed
};

class GachaListAlignCell : public ListAlignCell {
public:
  void SetEnable(bool isEnabled) const { spawnTransform->Host()->SetActive(isEnabled); }

protected:
  FIELDS(GachaListAlignCell, (Ref<Engine::Transform>, spawnTransform), (Ref<RarityScaleSetting>, setting))
};

class GachaHeroListAlignCell : public GachaListAlignCell {
  FIELDS(GachaHeroListAlignCell)

public:
  void ShowFocused(const GachaHeroListAlignData& data);  // in place of the last
  const Mannequin::MannequinCharacterPtr& CurrentPreviewMnnequin() const { return preview; }

private:
  Mannequin::MannequinCharacterPtr preview;
  SubscriptionSlot spawning;
};

class GachaEquipListAlignCell : public GachaListAlignCell {
  FIELDS(GachaEquipListAlignCell)

public:
  void ShowFocused(const GachaEquipListAlignData& data);

private:
  std::unique_ptr<Weapon::ShowcaseWeaponLoader> showcase;
  SubscriptionSlot spawning;
};

// --- The rows ---

template <class TAlignData, class TAlignCell>
class BaseGachaListAlignController : public ListAlignControllerOf<TAlignData, TAlignCell> {
public:
  void SetGachas(const Models::RowList<Models::Gacha>& gachas) {
    std::vector<TAlignData> datas;
    for (const auto gacha : gachas) datas.emplace_back(gacha);
    this->InitializeController(std::move(datas));
  }
  // Null for one that has no place.
  auto* FindByGacha(const Models::Gacha& gacha) {
    const auto found = std::ranges::find(this->Elements(), gacha.Id, [](const auto& element) { return element.Data.Gacha()->Id; });
    return found == this->Elements().end() ? nullptr : &*found;
  }

protected:
  Subscriptions cellDisposables;  // what the focused place listens to
};

class GachaHeroListAlignController : public BaseGachaListAlignController<GachaHeroListAlignData, GachaHeroListAlignCell> {
  FIELDS(GachaHeroListAlignController, (Ref<SceneObject>, characterChangeEffect), (vec3, characterChangeEffectScale, 1, 1, 1),
         (Seconds, characterChangeEffectDuration, 1))

public:
  void SpawnHeroes();
  void BindToHeroes();
  void DoSpawnCurrentHero();  // he drops in, in a burst of light

private:
  void ShowNextHero(const GachaHeroListAlignData& data, GachaHeroListAlignCell& cell);
  void DoSpawn(const Ref<Mannequin::Mannequin>& model);
};

class GachaEquipListAlignController : public BaseGachaListAlignController<GachaEquipListAlignData, GachaEquipListAlignCell> {
  FIELDS(GachaEquipListAlignController)

public:
  void SpawnEquips();
  void BindToEquips();
};

}  // namespace Radez::QV::UI
