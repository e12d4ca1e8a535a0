#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/controls/Button.h"
#include "game/ui/lists/PagedScrollerControllerBase.h"
#include "protocol/api/Endpoint.h"

namespace Radez::QV::UI {

class MiniBannerCellView : public ScrollerCellViewBase {
  FIELDS(MiniBannerCellView, (Ref<Engine::RawImage>, banner), (Ref<Engine::Button>, button))

public:
  void OnCreated() override;
  void SetData(const Protocol::MiniBannerViewModelData& miniBanner);

private:
  std::string url;              // where a touch leads; empty: nowhere
  SubscriptionSlot disposable;  // the picture that is being loaded
};

class MiniBannerScrollerController : public PagedScrollerControllerBase<MiniBannerCellView, Protocol::MiniBannerViewModelData> {
public:
  void Register(std::vector<Protocol::MiniBannerViewModelData> banners) override;
};

// Small pictures of what is on right now; a touch leads there. A plain member of the screens that show them.
class MiniBannerController {
  FIELDS(MiniBannerController, (Ref<SceneObject>, root), (MiniBannerScrollerController, scrollerController))

public:
  using MiniBanner = Protocol::MiniBannerViewModelData;
  // Each time when the screen appears. Without a banner for this moment, and before the end of the tutorial, nothing is shown.
  void Initialize(const std::vector<MiniBanner>& banners);
};

}  // namespace Radez::QV::UI
