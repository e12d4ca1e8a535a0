#pragma once
// The player's town: an island with plots to build on, on which his leader walks as he would in a battle. It comes in one bundle, which
// the home's first screen puts into the scene; the screens and popups reach all of it from here.
#include "game/battle/actors/Fwd.h"
#include "game/data/town/Town.h"
#include "game/foundation/QVEvent.h"
#include "game/foundation/rendering/TimeZoneSettings.h"
#include "game/town/Fwd.h"
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Home {

// On the town's broker. Make one for each publication: receivers may publish another.
struct StartConstructionEvent : QVEvent<StartConstructionEvent, TownPlacementPtr> {
  PARAMETERS(TargetTownPlacement)
};
struct CompletedConstructionEvent : QVEvent<CompletedConstructionEvent, TownPlacementPtr> {
  PARAMETERS(TargetTownPlacement)
};

class TownController : public Engine::Component {
  FIELDS(TownController, (Ref<Home::TownCamera>, townCamra), (Ref<TownPlacementSettingsViewer>, buildingPlacementSetting),
         (Ref<TownPlacementSettingsViewer>, decorationPlacementSetting), (Ref<TownPlacementSettingsViewer>, infrastructurePlacementSetting),
         (Ref<TimeZoneSettings>, timeZoneSettings), (Ref<Engine::Transform>, initialPlayableCharacterAttitude))

public:
  using Banners = std::vector<Protocol::MiniBannerViewModelData>;
  static constexpr const char* AssetBundleName = "artassets/town/town.prefab";
  // In the device's preferences: when the player last left the town, or the game in it.
  static constexpr std::string_view FinishedTimeKey = "Home.FinishedTime";

  static Ref<TownController> Instance();  // none outside the home, and before the town has been loaded
  static Broker& EventBroker() { return Postman::SceneBroker(); }

  // --- Each acts once ---
  void Initialize(Banners banners);                   // lays out plots, hero and residents; they appear as their bundles arrive
  std::vector<std::string> AssetBundleNames() const;  // those bundles
  void PrepareTown();                                 // the time of day, and the reports of what is gathered

  const Ref<Home::TownCamera>& TownCamera() const { return townCamra; }
  const Banners& MiniBanners() const { return miniBanners; }  // what is on, as the server told when the player came home
  ReadOnlyProperty<Ref<Actor>> Player() const { return player; }
  void SetPlayer(const Ref<Actor>& actor) { player.Set(actor); }

  // --- The plots ---
  std::vector<TownPlacementPtr> PlacementInfos() const;  // at work, waiting to be completed, built, empty
  int ConstructionCount() const;
  int NowEstablishedCount() const;  // all that are not empty
  int MaxEstablishCount() const;
  bool IsEstablishable() const { return NowEstablishedCount() < MaxEstablishCount(); }

  void OnCreated() override;
  void OnAppPaused(bool isPaused) override;
  void OnDestroyed() override;

private:
  void JoinRoom();
  void PreparePlacements();
  Ref<TownPlacementSettingsViewer> ViewerOf(const Models::Placement& placement) const;
  void ShowPresentedPlacements() const;
  void OnCompletedConstruction(const TownPlacementPtr& placement) const;
  void RegistFinishedTime() const;

  std::vector<TownPlacementPtr> placementInfos;  // in the order of the player's table
  std::shared_ptr<TownPlayableCharacter> playableCharacter;
  ReactiveProperty<Ref<Actor>> player{Ref<Actor>()};
  Banners miniBanners;
  bool isInitialized = false, isPreparedTown = false;
};

}  // namespace Radez::QV::Home
