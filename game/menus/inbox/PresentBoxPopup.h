#pragma once
#include "game/menus/inbox/PresentBoxCell.h"
#include "game/ui/TabGroup.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// The box where presents wait, page by page. The player takes them one by one, or the whole page.
class PresentBoxPopup : public PopupOf<PopupInitializeBaseData> {
public:
  using PresentFilter = Protocol::PresentsAcceptableResponse::PresentFilter;
  struct Filter {
    FIELDS(Filter, (Ref<Engine::Button>, button), (PresentFilter, presentFilter))
  };

private:
  FIELDS(PresentBoxPopup, (Ref<Engine::Button>, allReceiveButton), (Ref<Engine::Button>, closeButton), (Ref<Engine::Button>, prevButton),
         (Ref<Engine::Button>, nextButton), (std::vector<Filter>, filters), (Ref<TabGroup>, filterTabGroup),
         (PresentBoxScrollerController, scrollerController), (Ref<SceneObject>, emptyCaution), (Ref<SceneObject>, pages),
         (Ref<Engine::Label>, pageNumber), (Ref<Engine::Label>, maxPageNumber))

protected:
  void Initialize(const PopupInitializeBaseData& data) override;

private:
  struct Page {
    std::uint64_t Number = 1;
    PresentFilter Filter = PresentFilter::Whole;
    bool operator==(const Page&) const = default;
  };
  // The present page stays until the answer is there.
  void Load(Page page);
  void RefreshList();
  void OnChangePageNumber();

  void AllReceive();
  void Accept(const Protocol::PresentsAcceptRequest& request);
  void OnAccepted(const Protocol::PresentsAcceptRequest& request, const Protocol::PresentsAcceptResponse::PayloadData& answer);
  void OnReceived();
  void OnClickedCloseButton();

  Page currentPage;
  std::uint64_t maxPage = 1;
  std::vector<Protocol::PresentsViewModelData> presents;  // on this page
  std::uint16_t beforeReceiveUserRank = 0;
  bool isPresentReceive = false;  // since it was opened
};

// Something that the player has earned or bought went into the box: says so, and leads there.
Subscription TellSentToPresentBox();

}  // namespace Radez::QV::UI::Popup
