#pragma once
// What the player reads of a story: the page, the answers that he may give, and all that has been said so far.
#include "engine/ui/Canvas.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/objects/ObjectPools.h"
#include "game/talk/dialogue/TypewriterEffect.h"
#include "game/ui/lists/ScrollerControllerBase.h"

namespace Radez::QV::Talk {

// Seen and touched, or neither.
void ShowGroup(Engine::CanvasGroup& group, bool isShown);

// Hidden at first, by the canvas group beside it.
class TalkWidget : public Engine::Component {
  FIELDS(TalkWidget)

public:
  void OnCreated() override { SetVisible(false); }
  const ReadOnlyProperty<bool>& Visibility() const { return visibility; }

protected:
  void SetVisible(bool isVisible);

private:
  ReactiveProperty<bool> visibility{false};
};

class TextBoxPresenter : public TalkWidget {
  FIELDS(TextBoxPresenter, (Ref<Engine::CanvasGroup>, nameplateGroup), (Ref<Engine::Label>, nameArea), (Ref<TypewriterEffect>, textArea),
         (Ref<Engine::CanvasGroup>, endOfPageIconGroup))

public:
  void Open() { SetVisible(true); }
  void Close() { SetVisible(false); }

  TypewriterEffect& TextArea() const { return *textArea; }
  void SetSpeakerName(const std::optional<std::string>& name);  // none: the narrator, who has no plate
  void SetEndOfPage(bool isReached) { endOfPageIconGroup->SetAlpha(isReached ? 1 : 0); }
};

struct ChoiceItem {
  int Index = 0;
  std::string Text;
};

class ChoiceItemPresenter : public ObjectPooling::Poolable<ChoiceItemPresenter> {
  FIELDS(ChoiceItemPresenter, (Ref<Engine::Button>, choose), (Ref<Engine::Label>, textArea))

public:
  void SetContent(ChoiceItem item);
  Observable<ChoiceItem> OnChooseAsObservable() const;

private:
  ChoiceItem content;
};

class ChoicePresenter : public TalkWidget {
  FIELDS(ChoicePresenter, (Ref<ChoiceItemPresenter>, itemTemplate))

public:
  void OnDestroyed() override { pools.Clear(); }

  // Offers the answers at once. The stream gives the first one that is tapped, when the panel has gone.
  Observable<ChoiceItem> Choose(const std::vector<std::string>& answers);

private:
  void Withdraw();

  ObjectPooling::ObjectPools<ChoiceItemPresenter> pools;
  std::vector<Ref<ChoiceItemPresenter>> activeItems;
};

struct TalkLogCellData {
  std::optional<std::string> Name;  // none for the narrator and for answers
  std::string Text;
  bool operator==(const TalkLogCellData&) const = default;
};

class TalkLogCellView : public UI::ScrollerCellViewBase {
  FIELDS(TalkLogCellView, (Ref<Engine::RectTransform>, header), (Ref<Engine::Label>, nameArea), (Ref<Engine::Label>, textArea),
         (Colour, talkColour), (Colour, namelessColour))

public:
  void SetData(const TalkLogCellData& data);
  float CalculateViewHeight(const TalkLogCellData& data) const;
  // By its line breaks alone: stories break their lines themselves.
  static float CalculateTextAreaHeight(const Engine::Label& textArea, std::string_view text);
};

struct TalkLogScrollerController : UI::ScrollerControllerBase<TalkLogCellView, TalkLogCellData> {
  void Register(std::vector<TalkLogCellData> entries) override;  // the newest in view
  float GetCellViewSize(Engine::ListView& list, int index) override;
};

class TalkLogPresenter : public TalkWidget {
  FIELDS(TalkLogPresenter, (TalkLogScrollerController, scrollerController), (Ref<Engine::Button>, open), (Ref<Engine::Button>, close))

public:
  void Initialize();
  void Add(TalkLogCellData entry) { entries.push_back(std::move(entry)); }
  const std::vector<TalkLogCellData>& Entries() const { return entries; }

private:
  std::vector<TalkLogCellData> entries;
};

}  // namespace Radez::QV::Talk
