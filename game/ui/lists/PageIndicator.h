#pragma once
// The dots below something that turns page by page, and the arrows beside it. Plain members of whoever shows the pages.
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ListView.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// One dot a page; that of the present page is bright. A single page has none.
class PageDots {
  FIELDS(PageDots, (Ref<Engine::GridLayout>, target))

public:
  void Generate(int cellNum);
  void Refresh(int focusIndex);

private:
  void Squeeze(std::size_t count);

  std::vector<Ref<Engine::Image>> dots;  // some may rest until there are more pages again
  std::optional<float> roomyGap;         // between them, as the template has it
};

// Follows a T: a list, or a row of things in the scene.
template <class T>
class PageIndicator : public PageDots {
public:
  virtual ~PageIndicator() = default;
  // In place of what it followed before. Without a place for dots there is nothing to do.
  void Initialize(const Ref<T>& pages) {
    binding.Clear();
    Bind(pages);
  }

protected:
  virtual void Bind(const Ref<T>& pages) = 0;

  Subscriptions binding;
};

// Until the list is disabled: it has to be bound again then.
class ScrollerPageIndicator : public PageIndicator<Engine::ListView> {
public:
  void SetIndex(int index) { Refresh(index); }

protected:
  void Bind(const Ref<Engine::ListView>& scroller) override;
};

// The arrows to the page before and behind. They are seen only where there is one.
class ScrollerPageChange {
  FIELDS(ScrollerPageChange, (Ref<Engine::Button>, leftButton), (Ref<Engine::Button>, rightButton), (bool, isLoop))

public:
  // Until the list is disabled, in place of the list that they turned before.
  void Initialize(const Ref<Engine::ListView>& list);
  void Change(bool isForward) const { scroller->SnapToAdjacent(isForward, isLoop); }
  void RefreshButtonView(int dataIndex) const;

private:
  Ref<Engine::ListView> scroller;
  Subscriptions binding;
};

}  // namespace Radez::QV::UI
