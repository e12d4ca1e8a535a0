#pragma once
#include "game/menus/notices/AnnounceDetailPage.h"
#include "game/menus/notices/AnnounceIndexPage.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

struct AnnouncePopupInitializeData : PopupInitializeBaseData {
  enum class OpenType : std::uint8_t {
    Index,   // the whole list
    Direct,  // only the first notice, with its article
  };
  AnnouncePopupInitializeData(OpenType openType, std::vector<Protocol::Announce> announces);

  OpenType Type;
  std::vector<Protocol::Announce> Announces;  // the newest first
};

// Notices: their list, and the article of the chosen one.
class AnnouncePopup : public PopupOf<AnnouncePopupInitializeData> {
  FIELDS(AnnouncePopup, (Ref<AnnounceIndexPage>, indexPage), (Ref<AnnounceDetailPage>, detailPage), (Ref<Engine::LayoutElement>, pages))

protected:
  void Initialize(const AnnouncePopupInitializeData& data) override;
  void OnClickedBackButton() override;
  void OnClosed() override;

private:
  void VisibleIndexPage();
  void VisibleDetailPage(const Protocol::Announce& announce, bool isVisibleBackButton);
  void ShrinkToArticle() const;

  bool isCloseButtonClicked = false;
};

}  // namespace Radez::QV::UI::Popup
