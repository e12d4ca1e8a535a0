#pragma once
#include "game/app/scenes/IScreenArgument.h"
#include "game/data/quests/EventQuests.h"
#include "game/screens/worldmap/UnlockQuestInfo.h"

namespace Radez::QV::UI {

enum class EventTabType : std::int32_t { Event, DayOfWeek };

// The screens of the quest scene.
namespace QuestScreens {
inline constexpr std::string_view Region = "RegionScreen";
inline constexpr std::string_view Area = "AreaScreen";
inline constexpr std::string_view Unlock = "QuestUnlockScreen";
inline constexpr std::string_view QuestSelect = "QuestSelectScreen";
inline constexpr std::string_view Prepare = "QuestPrepareScreen";
inline constexpr std::string_view EventTop = "EventTopScreen";
inline constexpr std::string_view EventQuestSelect = "EventQuestSelectScreen";
}  // namespace QuestScreens

}  // namespace Radez::QV::UI

namespace Radez::QV::World {

// Where the world map opens, and with which screen.
class WorldInitializeData {
public:
  enum class OpenType : std::uint8_t { Region = 1, Area, QuestSelect, Prepare };
  static constexpr std::string_view LastFocusLocationKey = "LastFocusLocationID";

  WorldInitializeData();  // where the player stands
  explicit WorldInitializeData(UI::UnlockQuestInfo unlocked);
  // Without a quest: where he stands. A preparation shows that party first.
  WorldInitializeData(Models::RowPtr<Models::Quest> quest, OpenType openType, std::uint64_t partyId = 0);
  explicit WorldInitializeData(UI::EventTabType tabType);

  std::string_view ScreenName() const { return screenName; }
  // None only for a player who has reached no place at all: there is no map to show him.
  const Models::RowPtr<Models::Area>& StartArea() const { return startArea; }
  const Models::RowPtr<Models::Location>& StartLocation() const { return startLocation; }  // none: the whole region is seen
  Models::RowPtr<Models::Region> StartRegion() const { return startArea->Region(); }
  Models::RowPtr<Models::World> StartWorld() const { return StartRegion()->World(); }

  Models::RowList<Models::Location> OpenedShrineLocations() const;
  std::vector<std::string> Hints() const { return unlockQuestInfo ? unlockQuestInfo->Hints : std::vector<std::string>(); }
  std::shared_ptr<Screens::IScreenArgument> GetScreenArgument() const;

private:
  static Models::RowPtr<Models::Location> GetStandingLocation();
  void StartAt(const Models::RowPtr<Models::Location>& location, std::string_view screen);
  void SetupWorld();
  void CheckFocusQuest(const Models::Quest& quest);
  void InitializeUnlockQuestMode();
  void InitializeFocusQuestMode(OpenType openType);

  std::string_view screenName;
  Models::RowPtr<Models::Area> startArea;
  Models::RowPtr<Models::Location> startLocation;
  std::optional<UI::UnlockQuestInfo> unlockQuestInfo;
  Models::RowPtr<Models::Quest> focusQuest;
  std::uint64_t focusPartyId = 0;
  Models::RowPtr<Models::EventQuest> eventQuest;
  UI::EventTabType eventTopSelectTab = UI::EventTabType::Event;
};

}  // namespace Radez::QV::World
