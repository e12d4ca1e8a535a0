/*
 * Declares the popups together with the data that each is opened with. The caller packs a popup
 * and its content into the data object, and the popup reads it in `Initialize`. Level types travel
 * as plain numbers from the element through the popup to the caller, so none of these classes
 * changes the selected level itself.
 */
#pragma once
// The two popups of an area. Both stand in its screen.
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/data/quests/Worlds.h"
#include "game/screens/worldmap/Fwd.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

// One row of the level list. It keeps only the level's type, by which it recognises whether it is
// the one in focus.
class LevelSelectElement : public Engine::Component {
  FIELDS(LevelSelectElement, (Ref<Engine::Button>, button), (Ref<Engine::Image>, frame), (Ref<Engine::Label>, levelName),
         (Ref<SceneObject>, selectIcon), (Ref<SceneObject>, lockIcon))

public:
  void Initialize(const World::AreaLevelInfo& info);
  // Each element gets the same type and compares it with its own, so the mark leaves the old row
  // as it appears on the new one.
  void ChangeFocus(std::uint8_t focusedType) const { selectIcon->SetActive(focusedType == levelType); }
  Observable<std::uint8_t> OnSelectAsObservable() const;

private:
  std::uint8_t levelType = 0;
};

namespace Popup {

struct LevelSelectPopupInitializeData : PopupInitializeBaseData {
  LevelSelectPopupInitializeData(Ref<PopupBase> popup, std::vector<World::AreaLevelInfoPtr> levels, std::uint8_t nowLevelType)
      : PopupInitializeBaseData(std::move(popup)), AreaLevelInfos(std::move(levels)), NowSelectLevelType(nowLevelType) {}
  // Closed levels belong in this list too; the element shows them with a lock.
  std::vector<World::AreaLevelInfoPtr> AreaLevelInfos;
  std::uint8_t NowSelectLevelType;
};

// Answers with the type of the level that the player has tapped.
class LevelSelectPopup : public PopupOf<LevelSelectPopupInitializeData, std::uint8_t> {
  FIELDS(LevelSelectPopup, (Ref<Engine::Button>, closeButton), (Ref<LevelSelectElement>, levelTemplate),
         (Ref<Engine::Transform>, levelsRoot))

protected:
  void Initialize(const LevelSelectPopupInitializeData& data) override;

private:
  void ChangeSelectLevel(std::uint8_t levelType);

  // Kept so that the focus can be passed to all rows, and so that they can be destroyed when the
  // popup is filled again.
  std::vector<Ref<LevelSelectElement>> generatedLevelElements;
};

struct LockShrineConditionsPopupInitializeData : PopupInitializeBaseData {
  LockShrineConditionsPopupInitializeData(Ref<PopupBase> popup, Models::RowPtr<Models::Location> shrine,
                                          Models::RowPtr<Models::ShrineCondition> condition)
      : PopupInitializeBaseData(std::move(popup)), ShrineLocation(std::move(shrine)), Condition(std::move(condition)) {}
  Models::RowPtr<Models::Location> ShrineLocation;
  // Must be set, as the popup reads its percentage without a check.
  Models::RowPtr<Models::ShrineCondition> Condition;
};

// What opens a shrine.
class LockShrineConditionsPopup : public PopupOf<LockShrineConditionsPopupInitializeData> {
  FIELDS(LockShrineConditionsPopup, (Ref<Engine::Label>, conditions), (Ref<Engine::Button>, closeButton))

protected:
  void Initialize(const LockShrineConditionsPopupInitializeData& data) override;
};

}  // namespace Popup
}  // namespace Radez::QV::UI
