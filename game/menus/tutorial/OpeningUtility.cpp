#include "game/menus/tutorial/OpeningUtility.h"

#include "engine/data/Localization.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::Tutorial {

using Engine::Localize;

Observable<bool> OpeningUtility::OpenSkipPopup(bool isWished) {
  using namespace UI::Popup;
  auto question =
      CommonPopupInitializeData::DoubleButtonPopup("", Localize("Messages/ConfirmSkip"), Localize("Words/No"), Localize("Words/Yes"));
  if (!isWished) question.Label = "RatherNot";
  return CommonPopupUtility::Open(std::move(question)).Select([](CommonPopupButtonPosition pressed) {
    return pressed == CommonPopupButtonPosition::Right;
  });
}

Observable<Events::Media::MoviePlaybackFinished> OpeningUtility::OnceMoviePlaybackFinished() {
  return Postman::SceneBroker().Receive<Events::Media::MoviePlaybackFinished>().First();
}

}  // namespace Radez::QV::Tutorial
