/*
 * Turns texts into the data of a message box and shows it. The builders stack: two buttons start
 * from one, and one from none, each adding its text and replacing the label. Every opening call
 * ends in Open, where the popup is made and filled; it appears only when the returned stream is
 * subscribed.
 */
#include "game/ui/popup/CommonPopupUtility.h"

#include "game/ui/popup/CommonPopup.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI::Popup {

using Data = CommonPopupInitializeData;

// --- The boxes' data ---

Data Data::NoButtonPopup(std::string title, std::string message, bool isPlayOpenSE) {
  Data data(NoButtonCommonPopupName);
  data.Title = std::move(title);
  data.Message = std::move(message);
  // The parameter says that the sound plays, the field that it is left out, hence the negation.
  data.IsIgnoreOpenSE = !isPlayOpenSE;
  return data;
}

Data Data::SingleButtonPopup(std::string title, std::string message, std::string buttonText, bool isPlayOpenSE) {
  Data data = NoButtonPopup(std::move(title), std::move(message), isPlayOpenSE);
  // The label is part of the template's name, so replacing it is what selects a layout with a
  // button.
  data.Label = SingleButtonCommonPopupName;
  data.Button1 = std::move(buttonText);
  return data;
}

Data Data::DoubleButtonPopup(std::string title, std::string message, std::string leftButtonText, std::string rightButtonText,
                             bool isPlayOpenSE) {
  Data data = SingleButtonPopup(std::move(title), std::move(message), std::move(leftButtonText), isPlayOpenSE);
  data.Label = DoubleButtonCommonPopupName;
  data.Button2 = std::move(rightButtonText);
  return data;
}

Data Data::WebViewPopup(std::string url) {
  Data data(WebViewPopupName);
  // The address travels in Message; title and button texts are not set here.
  data.Message = std::move(url);
  return data;
}

// --- Opening them ---

Observable<CommonPopupButtonPosition> CommonPopupUtility::Open(Data initializeData, OnClicked onClicked) {
  // An empty callback must not wipe out one that the data already carries.
  if (onClicked) initializeData.OnClicked = std::move(onClicked);
  return Show<CommonPopup>(initializeData);
}

Observable<Unit> CommonPopupUtility::OpenSingleButtonPopup(std::string title, std::string message, std::string buttonText,
                                                           ViewData valueData, bool isPlayOpenSE, OnClicked onClicked) {
  Data data = Data::SingleButtonPopup(std::move(title), std::move(message), std::move(buttonText), isPlayOpenSE);
  data.ValueViewData = std::move(valueData);
  // Which button it was is dropped; a box that goes without an answer still ends the stream
  // without a value.
  return Open(std::move(data), std::move(onClicked)).AsUnit();
}

Observable<CommonPopupButtonPosition> CommonPopupUtility::OpenDoubleButtonPopup(std::string title, std::string message,
                                                                                std::string leftButtonText, std::string rightButtonText,
                                                                                ViewData valueData, bool isPlayOpenSE,
                                                                                OnClicked onClicked) {
  Data data =
      Data::DoubleButtonPopup(std::move(title), std::move(message), std::move(leftButtonText), std::move(rightButtonText), isPlayOpenSE);
  data.ValueViewData = std::move(valueData);
  return Open(std::move(data), std::move(onClicked));
}

}  // namespace Radez::QV::UI::Popup
