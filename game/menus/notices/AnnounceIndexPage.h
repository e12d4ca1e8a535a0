#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/menus/notices/Announces.h"
#include "game/ui/TabGroup.h"
#include "game/ui/lists/ScrollerControllerBase.h"

namespace Radez::QV::UI {

// A notice in the list. A touch downloads its article and tells who shows that.
class AnnounceCellView : public ScrollerCellViewBase {
  FIELDS(AnnounceCellView, (Ref<Engine::Button>, button), (Ref<Engine::Image>, categoryFrame), (Ref<Engine::Label>, categoryName),
         (Ref<Engine::Label>, updatedAt), (Ref<Engine::Label>, title))

public:
  void OnCreated() override;
  void SetData(const Protocol::Announce& announce);

protected:
  virtual void Refresh(const Protocol::Announce& /*announce*/) {}

private:
  void OnSelect();

  std::uint32_t announceId = 0;
};

class BannerAnnounceCellView : public AnnounceCellView {
  FIELDS(BannerAnnounceCellView, (Ref<Engine::Label>, description), (Ref<Engine::RawImage>, banner))

protected:
  void Refresh(const Protocol::Announce& announce) override;

private:
  SubscriptionSlot disposable;  // the picture that is being loaded
};

// Its cells are of two kinds; a notice that asks for neither is shown as a plain one.
class AnnounceScrollerController : public ScrollerControllerBase<AnnounceCellView, Protocol::Announce> {
  FIELDS(AnnounceScrollerController, (Ref<AnnounceCellView>, bannerAnnounceCellView))

public:
  float GetCellViewSize(Engine::ListView& list, int dataIndex) override;
  Ref<Engine::ListCellView> GetCellView(Engine::ListView& list, int dataIndex, int cellIndex) override;
  void KeepPositionReload() { Reload(true, scroller->Position()); }

private:
  const Ref<AnnounceCellView>& TemplateFor(int dataIndex) const;
};

class AnnounceIndexPage : public TabView {
  FIELDS(AnnounceIndexPage, (AnnounceScrollerController, scrollerController), (Ref<SceneObject>, emptyCaution))

public:
  void Initialize() { scrollerController.Initialize(); }
  void Refresh(const std::vector<Protocol::Announce>& announces);
  void Reload() { scrollerController.KeepPositionReload(); }
};

}  // namespace Radez::QV::UI
