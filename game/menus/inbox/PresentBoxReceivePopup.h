#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/Button.h"
#include "game/ui/icons/PresentInfo.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/popup/PopupBase.h"
#include "protocol/api/Presents.h"

namespace Radez::QV::UI {

// All that came of one kind, and where it is of use.
struct PresentBoxReceiveCellData {
  PresentBoxReceiveCellData(const Protocol::PresentAcceptViewModelData& received, bool isFirstView);
  void SetThings(const Present::PresentInfos& infos);

  std::string Name;
  std::uint32_t Amount;
  std::string Scheme;     // leads there
  std::string SceneName;  // what that place is called
  bool IsGachaPromotion;  // the jewels are enough for ten draws
  bool IsShowGachaArrow;
  std::vector<Icons::IconInfo> Things;
  std::string ThingName;  // of the only one, unless the kind says it already
};

class PresentBoxReceiveCellView : public ScrollerCellViewBase {
  FIELDS(PresentBoxReceiveCellView, (std::vector<Ref<Icons::IconView>>, things), (Ref<Engine::GridLayout>, thingsLayout),
         (Ref<Engine::Label>, nameText), (Ref<Engine::Label>, amountText), (Ref<Engine::Label>, thingText),
         (Ref<Engine::Label>, gotoButtonText), (Ref<Engine::Button>, gotoButton), (Ref<SceneObject>, gachaPromotion))

public:
  void OnCreated() override;
  void OnFrame() override;
  void SetData(const PresentBoxReceiveCellData& data);
  float HeightFor(const PresentBoxReceiveCellData& data) const;  // its own, and more for each further line of things

private:
  std::string scheme;
  bool isArrowTarget = false;
};
struct PresentBoxReceiveScrollerController : ScrollerControllerBase<PresentBoxReceiveCellView, PresentBoxReceiveCellData> {
  float GetCellViewSize(Engine::ListView&, int dataIndex) override;
  float WantedHeight();  // of the frame around the list, for it to show all of its cells
};

namespace Popup {

struct PresentBoxReceiveInitializeData : PopupInitializeBaseData {
  PresentBoxReceiveInitializeData(std::uint8_t acceptedCount, std::vector<Protocol::PresentAcceptViewModelData> presents,
                                  std::vector<Protocol::PresentsViewModelData> requestPresents)
      : PopupInitializeBaseData("Menu", "PresentBoxReceive"),
        AcceptedCount(acceptedCount),
        Presents(std::move(presents)),
        RequestPresents(std::move(requestPresents)) {}

  std::uint8_t AcceptedCount;
  std::vector<Protocol::PresentAcceptViewModelData> Presents;
  std::vector<Protocol::PresentsViewModelData> RequestPresents;
};

// What has come out of the present box: a row for each kind, with the things themselves. The first jewels of a new player come with a word
// about what to do with them.
class PresentBoxReceivePopup : public PopupOf<PresentBoxReceiveInitializeData> {
  FIELDS(PresentBoxReceivePopup, (Ref<Engine::Label>, receiveMessage), (PresentBoxReceiveScrollerController, scrollerController),
         (Ref<Engine::LayoutElement>, list), (Ref<Engine::Transform>, arrowRoot), (Ref<SceneObject>, arrow),
         (std::uint32_t, minInstantTalkJewels, 250), (std::int32_t, arrowViewDelayMilliseconds, 800))

protected:
  void Initialize(const PresentBoxReceiveInitializeData& data) override;
  void OnOpened() override;

private:
  bool IsShowInstantTalk(const std::vector<Protocol::PresentsViewModelData>& requested) const;
  static void ShowInstantTalkTutorial();

  bool isShowInstantTalk = false;
};

}  // namespace Popup
}  // namespace Radez::QV::UI
