#pragma once
#include "engine/core/Asset.h"
#include "engine/tween/Tween.h"
#include "game/data/town/Town.h"
#include "game/foundation/EngineNames.h"
#include "game/town/Fwd.h"

namespace Radez::QV::Home {

// Where the placements of one type stand.
class TownPlacementSettings : public Engine::Asset {
public:
  struct Point {
    using Template = std::optional<Ref<SceneObject>>;
    FIELDS(Point, (int, placeNo), (vec3, position), (vec3, rotation), (float, nameplateHeight, 3), (float, detectionRange, 4),
           (Template, constructionEffectTemplate), (float, constructionEffectScale, 1), (Template, completeConstructionEffectTemplate),
           (float, completeConstructionEffectScale, 1))

    vec3 NameplatePosition() const { return position + vec3(0, nameplateHeight, 0); }
    bool IsInsideDetectionRange(vec3 target) const;
    // None without a template.
    Ref<SceneObject> GenerateConstructionEffect() const { return Generate(constructionEffectTemplate, constructionEffectScale); }
    Ref<SceneObject> GenerateCompleteConstructionEffect() const {
      return Generate(completeConstructionEffectTemplate, completeConstructionEffectScale);
    }

  private:
    Ref<SceneObject> Generate(const Template& effect, float scale) const;
  };
  FIELDS(TownPlacementSettings, (std::vector<Point>, points))
};

// Their models stand below it.
class TownPlacementSettingsViewer : public Engine::Component {
  FIELDS(TownPlacementSettingsViewer, (Ref<TownPlacementSettings>, settings))

public:
  const TownPlacementSettings::Point* FindPoint(int placeNo) const;  // or null
};

// A plot of the town, with what stands on it or is being built there.
class TownPlacement : public std::enable_shared_from_this<TownPlacement> {
  template <class Row>
  using RowPtr = Models::RowPtr<Row>;

public:
  TownPlacement(const RowPtr<Models::UserPlacement>& record, const Ref<Engine::Transform>& root, TownPlacementSettings::Point point);
  void Dispose();

  // --- Its rows ---
  const RowPtr<Models::UserPlacement>& UserPlacement() const { return userPlacement; }
  RowPtr<Models::PlacementLevel> PlacementLevel() const { return userPlacement->PlacementLevel(); }
  RowPtr<Models::PlacementLevel> NextPlacementLevel() const { return PlacementLevel()->NextPlacementLevel(); }  // none at the top
  RowPtr<Models::PlacementLevel> WorkLevel() const;  // that work on it leads to: the next one once it stands, so none at the top
  RowPtr<Models::Placement> Placement() const { return PlacementLevel()->Placement(); }
  RowPtr<Models::PlacementLevelBuff> MaxPlacementsBuff() const;  // or none
  void RefreshUserPlacement(RowPtr<Models::UserPlacement> record);
  void ReloadUserPlacement();  // from the table, after an answer; without a row of its own there it stays as it is

  bool IsUnused() const { return userPlacement->IsMatchStatus(Protocol::PlacementStatus::Unused); }
  bool IsConstruction() const { return userPlacement->IsConstruction(); }
  bool IsEstablished() const;  // it stands, also while it is being enhanced
  bool IsMatchCategory(Protocol::PlacementType type) const { return Placement()->IsMatchPlacementType(type); }

  // --- Work on it ---
  Engine::TimeSpan RemainingTime() const;  // in whole seconds of the server's clock, and never below 0
  ReadOnlyProperty<float> Progress() const { return progress; }
  std::uint32_t ShorteningCost() const { return Placement()->ShorteningCost(Seconds(RemainingTime()).count()); }
  // What a tap on it does. The server first hears of what was gathered, since that may be what pays.
  void ExecutePlacementAction();

  // --- Its looks ---
  const TownPlacementSettings::Point& Point() const { return point; }
  ReadOnlyProperty<bool> IsInsideDetectionRange() const { return isInsideDetectionRange; }  // the hero is near
  std::string ModelBundle() const;
  std::string IconBundle() const;
  std::string IconBundleOf(const RowPtr<Models::PlacementLevel>& level) const;  // another level shows its default skin
  void ReplaceModel(bool isSkipTween);  // if its skin has changed, as soon as somebody has loaded the bundle
  void PlayCompleteConstructionEffect();

private:
  void FollowWork();
  void FollowPlayer();
  void GenerateModel(const Ref<SceneObject>& original, Seconds duration);
  Routine Act();
  void Decide();

  RowPtr<Models::UserPlacement> userPlacement;
  Ref<Engine::Transform> root;
  TownPlacementSettings::Point point;
  Ref<SceneObject> generatedModel, generatedConstructionEffect;
  std::string generatedBundle;
  ReactiveProperty<float> progress{0};
  ReactiveProperty<bool> isInsideDetectionRange{false};
  Subscriptions disposable;  // of the present record
  SubscriptionSlot loadDisposable, action;
};

}  // namespace Radez::QV::Home
