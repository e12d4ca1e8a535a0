#pragma once
#include "engine/ui/controls/Button.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/PresentInfo.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "protocol/api/Presents.h"

namespace Radez::QV::UI {

// What waits in the present box, and why the player got it.
struct PresentBoxCellData {
  explicit PresentBoxCellData(const Protocol::PresentsViewModelData& present);

  std::uint64_t UserPresentId;
  std::string Name;  // empty for a thing that this version does not know: it can be received all the same
  std::string Description;
  Icons::IconInfo IconInfo;
  std::uint32_t Amount;
  Engine::DateTime ExpiredAt;
  bool HasExpiredAt;
  bool IsEquip;
};

class PresentBoxCellView : public ScrollerCellViewBase {
  FIELDS(PresentBoxCellView, (Ref<Icons::IconView>, iconView), (Ref<Engine::Label>, nameText), (Ref<Engine::Label>, description),
         (Ref<Engine::Label>, receiveLimitTime), (Ref<Engine::Button>, receiveButton))

public:
  void OnCreated() override;
  void SetData(const PresentBoxCellData& data);

private:
  void RefreshRemainingTime();
  void OnClickedReceive();
  void Receive() const;

  std::optional<PresentBoxCellData> cellData;
};
using PresentBoxScrollerController = ScrollerControllerBase<PresentBoxCellView, PresentBoxCellData>;

// There is no room for more weapons and accessories.
void TellEquipBoxIsFull();

}  // namespace Radez::QV::UI
