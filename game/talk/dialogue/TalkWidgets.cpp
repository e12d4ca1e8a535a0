/*
 * Shows a story's page, its choices and its log, each a widget that is shown or hidden through its
 * canvas group and tells of it by Visibility. Choice items are rented from a pool for one question
 * and go back at the first tap. The log collects entries while hidden and hands them to its
 * scroller when opened; Initialize must run first, as it connects the buttons.
 */
#include "game/talk/dialogue/TalkWidgets.h"

#include "engine/ui/RectTransform.h"

namespace Radez::QV::Talk {

REGISTER(TextBoxPresenter)
REGISTER(ChoiceItemPresenter)
REGISTER(ChoicePresenter)
REGISTER(TalkLogCellView)
REGISTER(TalkLogPresenter)

void ShowGroup(Engine::CanvasGroup& group, bool isShown) {
  group.SetAlpha(isShown ? 1 : 0);
  group.SetBlocksTouches(isShown);
  group.SetInteractable(isShown);
}

void TalkWidget::SetVisible(bool isVisible) {
  ShowGroup(*GetComponent<Engine::CanvasGroup>(), isVisible);
  // Comes last, so that whoever follows Visibility finds the group already changed.
  visibility.Set(isVisible);
}

void TextBoxPresenter::SetSpeakerName(const std::optional<std::string>& name) {
  nameplateGroup->SetAlpha(name ? 1 : 0);
  if (name) nameArea->SetText(*name);
}

// --- Choices ---

void ChoiceItemPresenter::SetContent(ChoiceItem item) {
  content = std::move(item);
  textArea->SetText(content.Text);
}

Observable<ChoiceItem> ChoiceItemPresenter::OnChooseAsObservable() const {
  // The content is read at the tap, not when the stream is made.
  return choose->OnClick().Select([this] { return content; });
}

// Each answer carries its position in the list, counted from 0: of "Yes" and "No", a tap on the
// second gives index 1.
Observable<ChoiceItem> ChoicePresenter::Choose(const std::vector<std::string>& answers) {
  std::vector<Observable<ChoiceItem>> taps;
  for (int index = 0; const std::string& answer : answers) {
    const auto& item = activeItems.emplace_back(pools.Rent(Ref<SceneObject>(itemTemplate->Host())));
    item->Transform()->SetParent(Ref<Engine::Transform>(Transform()), false);
    item->Transform()->SetSiblingIndex(Transform()->ChildCount());  // one that was used before has its old place
    item->SetContent({index++, answer});
    taps.push_back(item->OnChooseAsObservable());
  }
  SetVisible(true);
  // The story goes on inside the delivery, perhaps with the next choice.
  return Engine::Merge(taps).First().Do([this] { Withdraw(); });
}

void ChoicePresenter::Withdraw() {
  SetVisible(false);
  // The list is emptied before the items go back, so the next Choose starts with none of the old
  // ones.
  for (const Ref<ChoiceItemPresenter>& item : std::exchange(activeItems, {})) item->ReturnToPool();
}

// --- The log ---

void TalkLogCellView::SetData(const TalkLogCellData& data) {
  header->Host()->SetActive(data.Name.has_value());
  if (data.Name) nameArea->SetText(*data.Name);
  textArea->SetText(data.Text);
  textArea->SetColor(data.Name ? talkColour : namelessColour);
}

float TalkLogCellView::CalculateViewHeight(const TalkLogCellData& data) const {
  return (data.Name ? header->Size().y : 0) + CalculateTextAreaHeight(*textArea, data.Text);
}

float TalkLogCellView::CalculateTextAreaHeight(const Engine::Label& textArea, std::string_view text) {
  const auto breaks = static_cast<float>(std::ranges::count(text, '\n'));
  // Two breaks make three lines: at a font size of 30 they take 3 * 30 * 1.1 = 99, before spacing
  // and margins.
  float height = (breaks + 1) * textArea.FontSize() * 1.1f;
  if (textArea.LineSpacing() > 0) height += breaks + textArea.LineSpacing();
  return height + std::max(textArea.Margins().y, 0.0f) + std::max(textArea.Margins().w, 0.0f);
}

void TalkLogScrollerController::Register(std::vector<TalkLogCellData> entries) {
  cells = std::move(entries);
  Reload(true, 1);
}

float TalkLogScrollerController::GetCellViewSize(Engine::ListView&, int index) {
  return cellViewPrefab->CalculateViewHeight(cells[static_cast<std::size_t>(index)]);
}

void TalkLogPresenter::Initialize() {
  scrollerController.Initialize();
  open->OnClick()
      .Subscribe([this] {
        // The scroller gets a copy, so entries added while the log is open appear at the next
        // opening.
        scrollerController.Register(entries);
        SetVisible(true);
      })
      .AddTo(this);
  close->OnClick().Subscribe([this] { SetVisible(false); }).AddTo(this);
}

}  // namespace Radez::QV::Talk
