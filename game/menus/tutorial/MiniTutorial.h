#pragma once
// Each main screen explains itself once, with a picture book of a few pages.
#include "game/ui/popup/PopupInitializeData.h"

namespace Radez::QV::Tutorial {

class MiniTutorial {
public:
  enum class TutorialType : std::int32_t { Overview = 1, PartyEdit, HeroTop, EquipTop, Town, PvE };

  static MiniTutorial& Instance();

  bool IsViewable(TutorialType type) const;  // never during the first run
  void Lock(TutorialType type);
  // For the end of a screen's way in: the book lies on it before a finger gets at its buttons, unless another popup goes first. Ends with
  // the screen: the next visit tries again.
  Routine OpenIfNeeded(TutorialType type);
  // At once, for who waits for it: one value when the book is closed or was not due.
  [[nodiscard]] Observable<Unit> ShowIfNeeded(TutorialType type);

private:
  static std::size_t TypeToIndex(TutorialType type) { return static_cast<std::size_t>(type) - 1; }
  static std::vector<std::int32_t> GetFlags();
  static void SaveProgress(const std::vector<std::int32_t>& flags);
};

struct MiniTutorialPopupInitializeData : UI::Popup::PopupInitializeBaseData {
  explicit MiniTutorialPopupInitializeData(MiniTutorial::TutorialType type);

  MiniTutorial::TutorialType Type;
  std::vector<std::string> TexturePaths;
};

}  // namespace Radez::QV::Tutorial
