#include "engine/ui/controls/TextField.h"

#include "engine/core/Single.h"
#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"

namespace Engine {

REGISTER(TextField)

namespace {

// There is one keyboard.
struct EditedField {
  Ref<TextField> field;
};

std::size_t BytesBefore(std::string_view text, int place) { return FirstCodePoints(text, static_cast<std::size_t>(place)).size(); }

Rect OnScreen(const Transform& place) {
  const RectTransform& rectangle = *RectTransform::Of(&place);
  const vec2 a = Ui::LocalToScreenPoint(rectangle, rectangle.Rect().min), b = Ui::LocalToScreenPoint(rectangle, rectangle.Rect().max);
  return {glm::min(a, b), glm::max(a, b)};
}

}  // namespace

void TextField::OnCreated() {
  if (label) label->SetLiteral(true);
  if (caret) caret->SetEnabled(false);
  place = static_cast<int>(CountCodePoints(text));
  Show();
}

void TextField::OnDisabled() { EndEdit(); }

void TextField::OnAppPaused(bool isPaused) {
  if (isPaused) EndEdit();
}

Engine::Font& TextField::Font() const { return Label::Letters(); }

// --- Its text ---

void TextField::SetText(const std::string& value) {
  composed.clear();
  place = static_cast<int>(CountCodePoints(value));
  Change(value);
}

void TextField::Change(std::string value) {
  if (text == value) return;
  text = std::move(value);
  Show();
  changes.SetAndTell(text);
}

void TextField::Type(std::string_view typed) {
  std::string next = text;
  int index = place;
  std::size_t at = BytesBefore(text, place);
  int count = static_cast<int>(CountCodePoints(text));
  for (const char32_t character : CodePoints(typed)) {
    if (character < U' ' || character == U'\x7F') continue;  // it is one line
    if (characterLimit > 0 && count >= characterLimit) break;
    char32_t taken = character;
    for (const CharacterCheck& check : checks) taken = check(next, index, character);
    if (taken == 0) continue;
    const std::string bytes = FromCodePoints({&taken, 1});
    next.insert(at, bytes);
    at += bytes.size();
    ++index;
    ++count;
  }
  place = index;
  Change(std::move(next));
}

void TextField::Erase(int index) {
  const std::size_t begin = BytesBefore(text, index), end = BytesBefore(text, index + 1);
  place = index;
  Change(std::string(text).erase(begin, end - begin));
}

const std::string& TextField::ShownText() const { return label ? label->Text() : shown; }

void TextField::SetShownText(const std::string& value) {
  shown = value;
  if (label) label->SetText(value);
  if (placeholder) placeholder->SetActive(value.empty());
}

void TextField::Show() {
  SetShownText(std::string(text).insert(BytesBefore(text, place), composed));
  PlaceCaret();
}

// --- Editing ---

void TextField::React(PointerKind kind, const PointerEventRef&) {
  if (kind == PointerKind::Click) BeginEdit();
}

void TextField::BeginEdit() {
  if (isEditing || !IsEffective()) return;
  if (const Ref<TextField> other = std::exchange(Single<EditedField>().field, Ref<TextField>(this))) other->EndEdit();
  isEditing = true;
  editedSince = Clock::RealTime();
  place = static_cast<int>(CountCodePoints(text));
  Input::SetTypingArea(OnScreen(*Transform()));
  Input::OnKeyboard().Subscribe([this](const WindowEvent& event) { OnKeyboard(event); }).AddTo(editing);
  Input::OnPress()
      .Subscribe([this](const PointerEventRef& event) {
        if (!event->Selected || !event->Selected->Transform()->IsBelow(*Transform())) EndEdit();
      })
      .AddTo(editing);
  PlaceCaret();
}

void TextField::EndEdit() {
  if (!isEditing) return;
  isEditing = false;
  editing.Clear();
  Input::SetTypingArea({});
  if (caret) caret->SetEnabled(false);
  // What the player sees is what he wrote.
  const std::string unfinished = TakeComposed();
  if (!unfinished.empty()) Type(unfinished);
  editEnded.OnNext(text);
}

void TextField::OnKeyboard(const WindowEvent& event) {
  if (!IsEffective()) return EndEdit();
  if (event.kind == WindowEvent::Kind::Composing) {
    composed = event.text;
    Show();
  } else if (event.kind == WindowEvent::Kind::Typed) {
    TakeComposed();
    Type(event.text);
  } else if (composed.empty()) {  // else the key is for the conversion
    OnKey(event.key);
  }
}

std::string TextField::TakeComposed() {
  std::string taken = std::exchange(composed, {});
  if (!taken.empty()) Show();
  return taken;
}

void TextField::OnKey(Key key) {
  const int count = static_cast<int>(CountCodePoints(text));
  switch (key) {
    case Key::Enter: return EndEdit();
    case Key::Backspace:
      if (place > 0) Erase(place - 1);
      break;
    case Key::Delete:
      if (place < count) Erase(place);
      break;
    case Key::Left: place = std::max(place - 1, 0); break;
    case Key::Right: place = std::min(place + 1, count); break;
    case Key::Home: place = 0; break;
    case Key::End: place = count; break;
    case Key::Back:
    case Key::Tab:
    case Key::Other: return;
  }
  PlaceCaret();
}

void TextField::OnFrame() {
  // Half a second seen, half a second not, whatever the game's time does.
  if (isEditing && caret) caret->SetEnabled(std::fmod(Clock::RealTime() - editedSince, 1.0) < 0.5);
}

void TextField::PlaceCaret() {
  if (!isEditing || !caret || !label) return;
  const auto widthOf = [this](std::string_view part) {
    float width = 0;
    for (const char32_t letter : CodePoints(part)) width += Label::Letters().Find(letter).advance * label->FontSize();
    return width;
  };
  const std::string& seen = label->Text();
  const vec4 margins = label->Margins();
  const Rect& room = RectTransform::Of(label->Transform())->Rect();
  const float free = room.Size().x - margins.x - margins.z - widthOf(seen);
  const float before = widthOf(std::string_view(seen).substr(0, BytesBefore(text, place) + composed.size()));
  const vec3 point(room.min.x + margins.x + free * Share(label->Alignment()).x + before, 0, 0);
  Engine::Transform& mark = *caret->Transform();
  mark.SetPosition(vec3(label->Transform()->PointToWorld(point).x, mark.Position().y, mark.Position().z));
}

}  // namespace Engine
