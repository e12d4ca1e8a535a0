#pragma once
#include "engine/reactive/Property.h"
#include "engine/render/Display.h"
#include "engine/ui/controls/Button.h"

namespace Engine {

class Font;

// One line that the player writes. A tap begins the editing with all of it selected, so that what he types takes its place; the next one
// sets the caret. Enter, a touch elsewhere, disabling and a pause of the app end the editing; after the pause he writes on.
class TextField : public Control {
  // All parts may be missing: the label that shows the text, what is seen in place of no text, the mark where the next letter comes, what
  // lies behind the selected ones, and where Enter leads: to the field that is written next, or to a button, which it presses.
  FIELDS(TextField, (std::string, text), (int, characterLimit), (Ref<Label>, label), (Ref<SceneObject>, placeholder), (Ref<Graphic>, caret),
         (Ref<Graphic>, selection), (Ref<Control>, next))

public:
  void OnCreated() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnAppPaused(bool isPaused) override;

  const std::string& Text() const { return text; }
  void SetText(const std::string& value);  // passes no checks and no limit
  // What is seen: the text, with letters that are still being converted, until code writes over it; the next change shows the text again.
  const std::string& ShownText() const;
  void SetShownText(const std::string& value);

  int CharacterLimit() const { return characterLimit; }  // in code points; 0 is none
  void SetCharacterLimit(int value) { characterLimit = value; }
  // Asked for each character that is typed or pasted, with the text and the place in it. Gives what is taken in its stead, 0 for nothing.
  // Of several checks, the answer of the one added last holds.
  using CharacterCheck = std::function<char32_t(const std::string& text, int index, char32_t character)>;
  void AddCharacterCheck(CharacterCheck check) { checks.push_back(std::move(check)); }
  Engine::Font& Font() const;

  // Changes only, by the player or by code, one for each edit.
  Observable<std::string> OnValueChanged() const { return changes.SkipCurrent(); }
  Observable<std::string> OnEditEnded() const { return editEnded; }

  bool IsEditing() const { return isEditing; }
  void BeginEdit();
  void EndEdit();
  void Type(std::string_view typed);  // as the player does

protected:
  bool Takes(PointerKind kind) const override {
    return kind == PointerKind::Click || kind == PointerKind::BeginDrag || kind == PointerKind::Drag;
  }
  void React(PointerKind kind, const PointerEventRef& event) override;

private:
  void OnKeyboard(const WindowEvent& event);
  void OnKey(const WindowEvent& event);
  void Enter();
  std::string TakeComposed();
  void Select(int from, int to);  // the caret stands at the second
  std::string Selected() const;
  void Erase(int from, int to);
  void Change(std::string value);
  void Show();
  // Of the shown text, in the label's own space.
  float PlaceBehind(std::size_t bytes) const;
  int IndexAt(vec2 screenPoint) const;
  void PlaceMarks();

  std::vector<CharacterCheck> checks;
  std::string shown;
  std::string composed;  // what the player still converts
  int place = 0;         // of the caret, in code points
  int otherEnd = 0;      // of the selection, which reaches from here to the caret
  bool isEditing = false, isInterrupted = false;
  double editedSince = 0, tappedAt = 0;
  Subscriptions editing;
  ReactiveProperty<std::string> changes;
  Subject<std::string> editEnded;
};

}  // namespace Engine
