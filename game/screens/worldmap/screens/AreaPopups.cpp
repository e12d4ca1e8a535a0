/*
 * Fills the two popups of the area screen. The level popup makes one element for each level,
 * listens to their taps and answers with the level type, while the caller does the actual change
 * of level. The shrine popup only shows its text and can be closed.
 */
#include "game/screens/worldmap/screens/AreaPopups.h"

#include "game/screens/worldmap/scenery/AreaInfo.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

REGISTER(LevelSelectElement)

void LevelSelectElement::Initialize(const World::AreaLevelInfo& info) {
  levelType = info.AreaLevel()->LevelType;
  levelName->SetText(info.AreaLevel()->LevelName());
  frame->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::AreaLevelTabFrames, levelType));
  // A closed level stays in the list with its lock, but cannot be tapped.
  button->SetInteractable(info.IsUnlock());
  lockIcon->SetActive(!info.IsUnlock());
}

Observable<std::uint8_t> LevelSelectElement::OnSelectAsObservable() const {
  // The type is copied when this is called, so `Initialize` has to come first; before it the type
  // is 0.
  return button->OnClick().Select([type = levelType] { return type; });
}

namespace Popup {

REGISTER(LevelSelectPopup)
REGISTER(LockShrineConditionsPopup)

void LevelSelectPopup::Initialize(const LevelSelectPopupInitializeData& data) {
  // Elements from an earlier opening go first, or the levels would be listed twice.
  for (const auto& element : std::exchange(generatedLevelElements, {})) Engine::Destroy(Ref<SceneObject>(element->Host()));
  for (const World::AreaLevelInfoPtr& level : data.AreaLevelInfos) {
    const auto element = generatedLevelElements.emplace_back(Engine::Instantiate(levelTemplate, levelsRoot));
    element->Host()->SetName("LevelElement");
    element->Host()->SetActive(true);
    element->Initialize(*level);
    element->ChangeFocus(data.NowSelectLevelType);
    element->OnSelectAsObservable().Subscribe([this](std::uint8_t levelType) { ChangeSelectLevel(levelType); }).AddTo(Disposables());
  }
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
}

void LevelSelectPopup::ChangeSelectLevel(std::uint8_t levelType) {
  // The mark moves to the tapped level before the answer is given.
  for (const auto& element : generatedLevelElements) element->ChangeFocus(levelType);
  AnswerWith(levelType);
}

void LockShrineConditionsPopup::Initialize(const LockShrineConditionsPopupInitializeData& data) {
  const auto level = data.ShrineLocation->AreaLevel();
  // The text takes its values in this order: area, level, percentage.
  conditions->SetText(Engine::Format(Engine::Localize("Messages/ShrineCondition"), level->Area()->Name, level->LevelName(),
                                     data.Condition->ProgressPercent));
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
}

}  // namespace Popup
}  // namespace Radez::QV::UI
