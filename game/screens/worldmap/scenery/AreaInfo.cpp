/*
 * Joins the rows of an area with the settings of its island and shows the state of its places by
 * points, arrows, words and locks. An area holds its levels, a level its places, and one level is
 * selected at a time. The signs belong to the places of the island, not to a level:
 * RefreshStatusUI gives them the sprites of the selected level, while
 * ChangeVisibleLocationStatuses moves and fades them. Scene events select the level and switch the
 * visibility.
 */
#include "game/screens/worldmap/scenery/AreaInfo.h"

#include "game/data/quests/UserQuests.h"
#include "game/data/quests/UserWorlds.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::World {

using Engine::SpriteRenderer;
using Models::RowPtr;
using Protocol::LocationStatus;
using UI::SpritePackageHash;

namespace {

constexpr Seconds markerFade = 300ms;
// Arrow and lock are placed relative to the location point, the word relative to its arrow. A
// shown arrow sits 2 units lower than a hidden one, so it drops in.
constexpr vec3 shownArrowPosition{0, 1, 0}, hiddenArrowPosition{0, 3, 0}, wordPosition{0, 1.5f, 0}, lockPosition{0, 1, 0};
constexpr vec3 wordScale{4.5f, 4.5f, 1}, lockScale{4, 4, 1};

void Tint(const Ref<SpriteRenderer>& marker, Colour colour, bool isVisible, Seconds duration) {
  colour.a = isVisible ? 1 : 0;
  if (duration == 0s)
    marker->SetColor(colour);
  else
    Engine::Animate<&SpriteRenderer::Color, &SpriteRenderer::SetColor>(marker, colour, duration);
}

Ref<SpriteRenderer> GenerateStatusObject(std::string name, const Ref<Engine::Transform>& parent, vec3 position, vec3 scale) {
  const Ref<SceneObject> object = Engine::NewObject(std::move(name), parent);
  object->Transform()->SetLocalPosition(position);
  object->Transform()->SetLocalScale(scale);
  return object->AddComponent<SpriteRenderer>();
}

Ref<Engine::Sprite> SpriteOf(std::int32_t package, int no) { return UI::SpritePackageManager::Instance().FindSprite(package, no); }

}  // namespace

// --- A place ---

LocationInfo::LocationInfo(RowPtr<Models::Location> location, Setting setting)
    : location(location),
      userLocation(location->UserLocations().First()),
      setting(std::move(setting)),
      unlockedQuests(Models::UserQuests::GetLocationQuests(*location)) {}

// A place for which the player has no row shows a lock only if it is a shrine; one with a row
// shows it until it is unlocked.
bool LocationInfo::ShowsLock() const { return userLocation ? !IsUnlock() : location->IsMatchLocationType(Protocol::LocationType::Shrine); }

void LocationInfo::ChangeVisibleLocationPointUI(bool isVisible, Seconds duration) const {
  // Point and path share one colour: white for an opened route, otherwise half grey.
  const Colour colour = IsRouteOpened() ? Colour::White : Colour{0.5f, 0.5f, 0.5f};
  Tint(setting.LocationPointSprite, colour, isVisible, duration);
  for (const auto& dot : setting.PathPointSprites) Tint(dot, colour, isVisible, duration);
}

// --- A level ---

AreaLevelInfo::AreaLevelInfo(RowPtr<Models::AreaLevel> areaLevel, const AreaSettingData& settingData)
    : areaLevel(areaLevel), userAreaLevel(areaLevel->UserAreaLevels().First()) {
  for (const auto location : areaLevel->Locations()) {
    // A place without a setting is left out, and the level goes on without it.
    if (const auto* setting = settingData.GetLocation(location->PlaceNo))
      locationInfos.push_back(std::make_shared<LocationInfo>(location, *setting));
    else
      Engine::Log::Warn("The location {} has no place on its island", location->Id);
  }
}

int AreaLevelInfo::ProgressPercent() const {
  if (!userAreaLevel || areaLevel->ProgressAmount == 0) return 0;
  // 45 of 60 gives 75, 1 of 3 gives 33, and 70 of 60 is held at 100. A goal of 0 is answered
  // above, before the division.
  return std::min(100 * userAreaLevel->ProgressAmount / areaLevel->ProgressAmount, 100);
}

LocationInfoPtr AreaLevelInfo::GetLocationInfo(int placeNo) const {
  const auto found =
      std::ranges::find(locationInfos, placeNo, [](const LocationInfoPtr& info) { return info->LocationSettingData().PlaceNo; });
  return found == locationInfos.end() ? nullptr : *found;
}

// --- An area ---

AreaInfo::AreaInfo(RowPtr<Models::Area> area, Ref<AreaSettingData> settingData, Ref<Engine::Transform> eye)
    : area(area), settingData(settingData) {
  for (const auto level : area->AreaLevels()) areaLevelInfos.push_back(std::make_shared<AreaLevelInfo>(level, *settingData));
  // at() throws for an area without levels. The first level is only a start, which
  // ChangeSelectLevel keeps if there is no Normal level.
  nowSelectLevelInfo = areaLevelInfos.at(0);
  // The signs have to exist before ChangeSelectLevel, or its refresh would pass over them.
  GenerateStatusUI();
  ChangeSelectLevel(static_cast<std::uint8_t>(Protocol::LevelType::Normal));

  // Runs late in the frame, when the eye may already have moved in it. The subscriptions capture
  // this, so they are tied to disposables, a member of the same object.
  settingData->Host()->EveryLateFrame().Subscribe([this, eye] { RefreshStatusDirections(eye->Position()); }).AddTo(disposables);
  Broker& broker = Postman::SceneBroker();
  broker.Receive<Events::ChangeLocationPointEvent>()
      .Subscribe([this](const auto& change) { ChangeVisibleLocationStatuses(change.IsVisible(), change.IsSkipTween() ? 0s : markerFade); })
      .AddTo(disposables);
  // The event goes to the whole scene, so the Id picks the area that is meant.
  broker.Receive<Events::ChangeSelectAreaLevelEvent>()
      .Where([this](const auto& change) { return change.TargetArea()->Id == this->area->Id; })
      .Subscribe([this](const auto& change) { ChangeSelectLevel(change.NewAreaLevel()); })
      .AddTo(disposables);
}

AreaLevelInfoPtr AreaInfo::FindLevel(std::uint8_t levelType) const {
  const auto found =
      std::ranges::find(areaLevelInfos, levelType, [](const AreaLevelInfoPtr& level) { return level->AreaLevel()->LevelType; });
  return found == areaLevelInfos.end() ? nullptr : *found;
}

bool AreaInfo::IsUnlockLevel(std::uint8_t levelType) const {
  const AreaLevelInfoPtr level = FindLevel(levelType);
  return level && level->IsUnlock();
}

void AreaInfo::ChangeSelectLevel(std::uint8_t levelType) {
  if (const AreaLevelInfoPtr level = FindLevel(levelType)) nowSelectLevelInfo = level;
  RefreshStatusUI();
}

void AreaInfo::GenerateStatusUI() {
  for (const auto& place : settingData->LocationSettings()) {
    Status& status = locationStatuses[place.PlaceNo];
    status.ArrowIcon = GenerateStatusObject("Arrow", place.LocationPoint, hiddenArrowPosition, vec3(1));
    // As a child of the arrow the word moves with it, but its colour has to be tinted separately.
    status.Text = GenerateStatusObject("Status", status.ArrowIcon->Transform(), wordPosition, wordScale);
    status.LockIcon = GenerateStatusObject("LockIcon", place.LocationPoint, lockPosition, lockScale);
    status.LockIcon->SetSprite(SpriteOf(SpritePackageHash::LockIconPackage, 0));
  }
}

void AreaInfo::RefreshStatusUI() const {
  for (const auto& [placeNo, status] : locationStatuses) {
    const LocationInfoPtr info = nowSelectLevelInfo->GetLocationInfo(placeNo);
    // An unlocked place in plain Opened status gets neither word nor arrow; a place that the
    // selected level lacks gets no sign at all.
    const bool hasWord = info && info->IsUnlock() && !info->UserLocation()->IsMatchStatus(LocationStatus::Opened);
    status.Text->SetSprite(hasWord ? SpriteOf(SpritePackageHash::StatusLabels, info->UserLocation()->Status) : nullptr);
    status.ArrowIcon->SetEnabled(hasWord);
    if (hasWord) status.ArrowIcon->SetSprite(SpriteOf(SpritePackageHash::LocationStatusArrowIcons, info->UserLocation()->Status));
    status.LockIcon->SetEnabled(info && info->ShowsLock());
  }
}

void AreaInfo::ChangeVisibleLocationStatuses(bool isVisible, Seconds duration) const {
  for (const LocationInfoPtr& info : nowSelectLevelInfo->LocationInfos()) {
    info->ChangeVisibleLocationPointUI(isVisible, duration);
    // at() throws for a place for which GenerateStatusUI has made no signs; both start from the
    // same island settings.
    const Status& status = locationStatuses.at(info->LocationSettingData().PlaceNo);
    const bool showsWord = isVisible && info->IsUnlock();
    Engine::MoveLocalTo(status.ArrowIcon->Transform(), showsWord ? shownArrowPosition : hiddenArrowPosition, duration);
    Tint(status.ArrowIcon, Colour::White, showsWord, duration);
    Tint(status.Text, Colour::White, showsWord, duration);
    Tint(status.LockIcon, Colour::White, isVisible && info->ShowsLock(), duration);
  }
}

// They only lean back, so that their words stay level on the screen.
void AreaInfo::RefreshStatusDirections(vec3 eye) const {
  for (const auto& [placeNo, status] : locationStatuses)
    for (Engine::Transform* sign : {status.ArrowIcon->Transform(), status.LockIcon->Transform()}) {
      const vec3 toEye = eye - sign->Position();
      // An eye 10 above and 10 away along z gives 45 degrees. abs() makes the lean the same from
      // either side, and the sideways distance is not used.
      sign->SetEuler({glm::degrees(std::atan2(toEye.y, std::abs(toEye.z))), 180, 0});
    }
}

}  // namespace Radez::QV::World
