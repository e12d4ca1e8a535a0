/*
 * Edits one line of text from taps, keys and an input method's conversion. BeginEdit makes this
 * the one edited field and subscribes to the keyboard, OnKeyboard leads to Type, Erase or Select,
 * and EndEdit undoes the subscriptions and tells the result. Edits of the text end in Change,
 * which stores, shows and tells it. The caret and the selection's other end are counted in code
 * points, while the strings are cut in bytes, and text still being converted is only shown, not
 * stored.
 */
#include "engine/ui/controls/TextField.h"

#include "engine/core/Single.h"
#include "engine/data/Text.h"
#include "engine/device/PhoneServices.h"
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

// In "éa" place 1 is byte 2, since the first letter takes two bytes in UTF-8.
std::size_t BytesBefore(std::string_view text, int place) { return FirstCodePoints(text, static_cast<std::size_t>(place)).size(); }

Rect OnScreen(const Transform& place) {
  const RectTransform& rectangle = *RectTransform::Of(&place);
  const vec2 a = Ui::LocalToScreenPoint(rectangle, rectangle.Rect().min), b = Ui::LocalToScreenPoint(rectangle, rectangle.Rect().max);
  return {glm::min(a, b), glm::max(a, b)};
}

}  // namespace

void TextField::OnCreated() {
  if (label) label->SetLiteral(true);
  for (const Ref<Graphic>& mark : {caret, selection})
    if (mark) mark->SetEnabled(false);
  place = otherEnd = static_cast<int>(CountCodePoints(text));
  Show();
}

void TextField::OnDisabled() { EndEdit(); }

void TextField::OnAppPaused(bool isPaused) {
  if (isPaused) {
    isInterrupted = isEditing;
    EndEdit();
  } else if (std::exchange(isInterrupted, false)) {
    // Copied first, because BeginEdit selects everything.
    const int from = otherEnd, to = place;
    BeginEdit();
    Select(from, to);
  }
}

Engine::Font& TextField::Font() const { return Label::Letters(); }

// --- Its text ---

void TextField::SetText(const std::string& value) {
  composed.clear();
  place = otherEnd = static_cast<int>(CountCodePoints(value));
  Change(value);
}

void TextField::Change(std::string value) {
  // The caret may have moved although the text is the same, so the marks are placed but nothing is
  // told.
  if (text == value) return PlaceMarks();
  text = std::move(value);
  Show();
  changes.SetAndTell(text);
}

void TextField::Type(std::string_view typed) {
  // std::minmax gives references, so first and last change together with place and otherEnd. The
  // test of index against first must therefore come before place is written.
  const auto [first, last] = std::minmax(place, otherEnd);
  std::string next = text;
  int index = first;
  std::size_t at = BytesBefore(text, first);
  next.erase(at, BytesBefore(text, last) - at);
  // Counted without the selection, so what is typed may use its room: with a limit of 5, "hello"
  // with two letters selected takes two new ones.
  int count = static_cast<int>(CountCodePoints(next));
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
  if (index == first) return;  // nothing takes the place of what is selected
  // Set before Change, which shows the text and places the marks by it, and whose listeners may
  // ask for more.
  place = otherEnd = index;
  Change(std::move(next));
}

// Expects from <= to. An empty range, as from Backspace at the start, changes no text and tells
// nothing.
void TextField::Erase(int from, int to) {
  const std::size_t begin = BytesBefore(text, from), end = BytesBefore(text, to);
  place = otherEnd = from;
  Change(std::string(text).erase(begin, end - begin));
}

void TextField::Select(int from, int to) {
  otherEnd = from;
  place = to;
  PlaceMarks();
}

std::string TextField::Selected() const {
  const auto [first, last] = std::minmax(place, otherEnd);
  const std::size_t begin = BytesBefore(text, first);
  return text.substr(begin, BytesBefore(text, last) - begin);
}

const std::string& TextField::ShownText() const { return label ? label->Text() : shown; }

void TextField::SetShownText(const std::string& value) {
  shown = value;
  if (label) label->SetText(value);
  if (placeholder) placeholder->SetActive(value.empty());
}

void TextField::Show() {
  SetShownText(std::string(text).insert(BytesBefore(text, place), composed));
  PlaceMarks();
}

// --- Editing ---

void TextField::React(PointerKind kind, const PointerEventRef& event) {
  if (!Takes(kind) || !IsEffective()) return;
  if (kind != PointerKind::Click) {
    BeginEdit();
    tappedAt = event->Time;
    return Select(IndexAt(event->PressPosition), IndexAt(event->Position));
  }
  constexpr double pauseInDoubleTap = 0.4;
  // Read before BeginEdit, which sets isEditing. Also true for the first tap after code began the
  // editing, as tappedAt is still 0 then. Later taps at 10.0 and 10.3 s count as a double tap.
  const bool isFirst = !isEditing || tappedAt == 0;
  const bool isDouble = event->Time - std::exchange(tappedAt, event->Time) < pauseInDoubleTap;
  BeginEdit();
  if (event->HasMoved) return;  // it has selected something
  const int index = IndexAt(event->Position);
  isFirst || isDouble ? Select(0, static_cast<int>(CountCodePoints(text))) : Select(index, index);
}

void TextField::BeginEdit() {
  if (isEditing || !IsEffective()) return;
  // The other field ends before this one sets anything up: its EndEdit clears the typing area, and
  // would wipe out ours if it came later.
  if (const Ref<TextField> other = std::exchange(Single<EditedField>().field, Ref<TextField>(this))) other->EndEdit();
  isEditing = true;
  // The blinking counts from here, so the caret is seen at once.
  editedSince = Clock::RealTime();
  Input::SetTypingArea(OnScreen(*Transform()));
  Input::OnKeyboard().Subscribe([this](const WindowEvent& event) { OnKeyboard(event); }).AddTo(editing);
  Input::OnPress()
      .Subscribe([this](const PointerEventRef& event) {
        if (!event->Selected || !event->Selected->Transform()->IsBelow(*Transform())) EndEdit();
      })
      .AddTo(editing);
  Select(0, static_cast<int>(CountCodePoints(text)));
}

void TextField::EndEdit() {
  if (!isEditing) return;
  // Cleared first: a call that comes back here from a listener returns at once, and PlaceMarks,
  // reached through Type, leaves the hidden marks alone.
  isEditing = false;
  tappedAt = 0;
  editing.Clear();
  Input::SetTypingArea({});
  for (const Ref<Graphic>& mark : {caret, selection})
    if (mark) mark->SetEnabled(false);
  // What the player sees is what he wrote.
  const std::string unfinished = TakeComposed();
  // Goes through the checks and the limit like typed text, and before the end is told, so that
  // listeners get it too.
  if (!unfinished.empty()) Type(unfinished);
  editEnded.OnNext(text);
}

void TextField::OnKeyboard(const WindowEvent& event) {
  if (!IsEffective()) return EndEdit();
  if (event.kind == WindowEvent::Kind::Composing) {
    // A conversion replaces the selection as soon as its first letters appear, not only when it is
    // finished.
    if (!event.text.empty() && place != otherEnd) Erase(std::min(place, otherEnd), std::max(place, otherEnd));
    composed = event.text;
    Show();
  } else if (event.kind == WindowEvent::Kind::Typed) {
    // Emptied before Type, or the letters would be shown twice, once converted and once as
    // composed.
    TakeComposed();
    Type(event.text);
  } else if (composed.empty()) {  // else the key is for the conversion
    OnKey(event);
  }
}

std::string TextField::TakeComposed() {
  std::string taken = std::exchange(composed, {});
  if (!taken.empty()) Show();
  return taken;
}

void TextField::OnKey(const WindowEvent& event) {
  const int count = static_cast<int>(CountCodePoints(text));
  const auto [first, last] = std::minmax(place, otherEnd);
  const bool isSelected = first != last;
  // With Shift the other end stays: a selection from 1 to 3 becomes 1 to 2 on Left. Without it
  // both ends move, and Left or Right on a selection goes to its edge instead of one letter on.
  const auto go = [&](int to) { Select(event.isShifted ? otherEnd : to, to); };
  switch (event.key) {
    case Key::Enter: return Enter();
    // Leads on to a field only; a button is left to Enter.
    case Key::Tab:
      if (next.As<TextField>()) Enter();
      return;
    case Key::Backspace: return Erase(isSelected ? first : std::max(first - 1, 0), last);
    case Key::Delete: return Erase(first, isSelected ? last : std::min(last + 1, count));
    case Key::Left: return go(isSelected && !event.isShifted ? first : std::max(place - 1, 0));
    case Key::Right: return go(isSelected && !event.isShifted ? last : std::min(place + 1, count));
    case Key::Home: return go(0);
    case Key::End: return go(count);
    case Key::SelectAll: return Select(0, count);
    case Key::Copy:
    case Key::Cut:
      if (!isSelected) return;
      Clipboard::Copy(Selected());
      if (event.key == Key::Cut) Erase(first, last);
      return;
    case Key::Back:
    case Key::Other: return;
  }
}

void TextField::Enter() {
  const Ref<Button> button = next.As<Button>();
  if (button && !button->IsEffective()) return;  // something is missing yet
  // Ended before the click, so that whoever hears the button finds the finished text.
  EndEdit();
  if (button) Pointer::Send(std::make_shared<PointerEvent>(), PointerKind::Click, button->Host());
  if (const Ref<TextField> field = next.As<TextField>()) field->BeginEdit();
}

void TextField::OnFrame() {
  // Half a second seen, half a second not, whatever the game's time does.
  if (isEditing && caret) caret->SetEnabled(std::fmod(Clock::RealTime() - editedSince, 1.0) < 0.5);
}

float TextField::PlaceBehind(std::size_t bytes) const {
  const auto widthOf = [this](std::string_view part) {
    float width = 0;
    for (const char32_t letter : CodePoints(part)) width += Label::Letters().Find(letter).advance * label->FontSize();
    return width;
  };
  const std::string_view seen = label->Text();
  const vec4 margins = label->Margins();
  const Rect& room = RectTransform::Of(label->Transform())->Rect();
  // The space left over is shared out by the alignment. Without margins, a text of 60 units in a
  // room from -100 to 100 leaves 140; a share of 0.5 starts it at -30. Callers must have checked
  // the label.
  const float free = room.Size().x - margins.x - margins.z - widthOf(seen);
  return room.min.x + margins.x + free * Share(label->Alignment()).x + widthOf(seen.substr(0, bytes));
}

int TextField::IndexAt(vec2 screenPoint) const {
  const auto point = label ? Ui::ScreenPointToLocal(*RectTransform::Of(label->Transform()), screenPoint) : std::nullopt;
  if (!point) return 0;
  // Counts the letters whose middle lies left of the point, which gives the nearest gap: with
  // letters 10 wide from 0, a touch at 14 passes the middle at 5 but not the one at 15, so 1.
  int index = 0;
  const int count = static_cast<int>(CountCodePoints(text));
  const auto middleOf = [this](int letter) {
    return (PlaceBehind(BytesBefore(text, letter)) + PlaceBehind(BytesBefore(text, letter + 1))) / 2;
  };
  while (index < count && middleOf(index) < point->x) ++index;
  return index;
}

void TextField::PlaceMarks() {
  if (!isEditing || !label) return;
  const auto put = [this](const Graphic& mark, float x) {
    Engine::Transform& transform = *mark.Transform();
    const float there = label->Transform()->PointToWorld(vec3(x, 0, 0)).x;
    transform.SetPosition(vec3(there, transform.Position().y, transform.Position().z));
  };
  // The caret stands behind the letters being converted, which Show has inserted at place.
  const float end = PlaceBehind(BytesBefore(text, place) + composed.size());
  if (caret) put(*caret, end);
  if (!selection) return;
  selection->SetEnabled(place != otherEnd);
  if (place == otherEnd) return;
  const float start = PlaceBehind(BytesBefore(text, otherEnd));
  auto& area = *RectTransform::Of(selection->Transform());
  // The caret may stand on either side of the other end, hence the absolute width and the middle.
  area.SetSize(vec2(std::abs(end - start), area.Size().y));
  put(*selection, (start + end) / 2);
}

}  // namespace Engine
