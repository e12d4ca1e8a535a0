#pragma once
// The two lists of events: a carousel of large pictures for those that are featured, and a list of banners for all.
#include "engine/tween/TweenAnimation.h"
#include "game/data/quests/EventQuests.h"
#include "game/foundation/QVEvent.h"
#include "game/ui/lists/PagedScrollerControllerBase.h"
#include "game/ui/lists/TermCellViewBase.h"

namespace Radez::QV::Events {

// Of the scene: a cell of either list was tapped.
struct SelectEventQuestEvent : QVEvent<SelectEventQuestEvent, Models::RowPtr<Models::EventQuest>> {
  PARAMETERS(SelectedEventQuest)
};

}  // namespace Radez::QV::Events

namespace Radez::QV::UI {

struct EventQuestCellData : ICellData {
  explicit EventQuestCellData(Models::RowPtr<Models::EventQuest> event) : EventQuest(std::move(event)) {}
  static std::vector<EventQuestCellData> ListOf(const Models::RowList<Models::EventQuest>& events);

  Models::RowPtr<Models::EventQuest> EventQuest;
};

// It counts down the window in which its event is open; outside of one it cannot be tapped.
class EventQuestCellView : public TermCellViewBase {
  FIELDS(EventQuestCellView, (Ref<Engine::Transform>, flash))  // may be none

public:
  void SetData(std::shared_ptr<const ICellData> data) override;
  void SetFlashTween(Ref<Engine::Transform> shared) { sharedFlashTween = std::move(shared); }
  void OnFrame() override { SyncFlash(); }

protected:
  void Prepare() override;
  virtual std::string PathOfBanner(const Models::EventQuest& event) const { return event.ListBannerPath(); }

private:
  void SyncFlash() const;

  Models::RowPtr<Models::EventQuest> event;
  Ref<Engine::Transform> sharedFlashTween;
};

class EventQuestScrollerController : public ScrollerControllerBase<EventQuestCellView, EventQuestCellData> {
  FIELDS(EventQuestScrollerController, (Ref<Engine::TweenAnimation>, sharedFlashTween))  // all banners glint in step with it

public:
  void Register(std::vector<EventQuestCellData> events) override;

protected:
  void Fill(EventQuestCellView& view, const EventQuestCellData& data) override;
};

class EventQuestTopicCellView : public EventQuestCellView {
  FIELDS(EventQuestTopicCellView)

protected:
  std::string PathOfBanner(const Models::EventQuest& event) const override { return event.TopicBannerPath(); }
};

class EventQuestTopicScrollerController : public PagedScrollerControllerBase<EventQuestTopicCellView, EventQuestCellData> {
public:
  void Register(std::vector<EventQuestCellData> events) override;

protected:
  void Fill(EventQuestTopicCellView& view, const EventQuestCellData& data) override;
};

}  // namespace Radez::QV::UI
