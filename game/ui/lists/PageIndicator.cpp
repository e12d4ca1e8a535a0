#include "game/ui/lists/PageIndicator.h"

#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {
namespace {

enum Dot { Normal, Current };

Ref<Engine::Sprite> SpriteOf(Dot dot) { return SpritePackageManager::Instance().FindSprite(SpritePackageHash::PageIndicator, dot); }

Ref<Engine::Image> NewDot(const Ref<Engine::GridLayout>& target) {
  const Ref<SceneObject> object = Engine::NewObject("Dot", target->Transform());
  object->SetLayer(Layers::UI);
  const Ref<Engine::Image> dot = object->AddComponent<Engine::Image>();
  dot->SetTakesTouches(false);
  dot->SetSprite(SpriteOf(Normal));
  return dot;
}

}  // namespace

void PageDots::Generate(int cellNum) {
  if (!target) return;
  const auto count = static_cast<std::size_t>(std::max(cellNum, 0));
  if (dots.size() < count) dots.resize(count);
  Squeeze(count);
  for (std::size_t i = 0; i < dots.size(); ++i) {
    if (i < count && !dots[i]) dots[i] = NewDot(target);
    if (dots[i]) dots[i]->Host()->SetActive(i < count);
  }
  target->Host()->SetActive(count > 1);
}

// Of very many pages the dots move closer, until they are a line with a bright spot.
void PageDots::Squeeze(std::size_t count) {
  if (!roomyGap) roomyGap = target->Spacing().x;
  const float room = Engine::RectTransform::Of(target->Transform())->Rect().Size().x - target->CellSize().x;
  const float tightGap = count > 1 && room > 0 ? room / static_cast<float>(count - 1) - target->CellSize().x : *roomyGap;
  target->SetSpacing({std::min(*roomyGap, tightGap), 0});
}

void PageDots::Refresh(int focusIndex) {
  for (std::size_t i = 0; i < dots.size(); ++i)
    if (dots[i]) dots[i]->SetSprite(SpriteOf(static_cast<int>(i) == focusIndex ? Current : Normal));
}

void ScrollerPageIndicator::Bind(const Ref<Engine::ListView>& scroller) {
  Generate(scroller->CellCount());
  Refresh(0);
  scroller->OnAimed()
      .TakeUntilDisabled(scroller)
      .Subscribe([this](const Engine::ListSnap& snap) { Refresh(snap.dataIndex); })
      .AddTo(binding);
  Engine::Watch(scroller, [scroller] { return scroller->CellCount(); })
      .TakeUntilDisabled(scroller)
      .Subscribe([this](int count) { Generate(count); })
      .AddTo(binding);
}

void ScrollerPageChange::Initialize(const Ref<Engine::ListView>& list) {
  binding.Clear();
  scroller = list;
  RefreshButtonView(scroller->CellIndexAt(scroller->Position()));
  scroller->OnAimed()
      .TakeUntilDisabled(scroller)
      .Subscribe([this](const Engine::ListSnap& snap) { RefreshButtonView(snap.dataIndex); })
      .AddTo(binding);
  const auto follow = [&](const Ref<Engine::Button>& button, bool isForward) {
    if (button) button->OnClick().TakeUntilDisabled(scroller).Subscribe([this, isForward] { Change(isForward); }).AddTo(binding);
  };
  follow(leftButton, false);
  follow(rightButton, true);
}

void ScrollerPageChange::RefreshButtonView(int dataIndex) const {
  const bool isEndless = scroller->Loop() && scroller->CellCount() > 1;
  if (leftButton) leftButton->Host()->SetActive(isEndless || dataIndex > 0);
  if (rightButton) rightButton->Host()->SetActive(isEndless || dataIndex < scroller->CellCount() - 1);
}

}  // namespace Radez::QV::UI
