#include "game/talk/dialogue/TypewriterEffect.h"

#include "game/foundation/time/FrameRate.h"

namespace Radez::QV::Talk {

REGISTER(TypewriterEffect)

namespace {
constexpr int allLetters = std::numeric_limits<int>::max();
}

void TypewriterEffect::OnCreated() {
  Enter(State::Ready);
  ObserveText();
  EveryFrame()
      .Subscribe([this] {
        if (IsActiveAndEnabled() && currentState.Value() == State::Playing) Type(TimeManagements::DeltaTime::Unscaled());
        ObserveText();
      })
      .AddTo(this);
}

void TypewriterEffect::OnEnabled() {
  if (PlayOnAwake) Play(true);
}

void TypewriterEffect::OnDisabled() {
  if (!isDone.Value()) Enter(State::Aborted);
}

void TypewriterEffect::OnDestroyed() {
  currentState.Dispose();
  isDone.Dispose();
}

void TypewriterEffect::Play(bool restart) {
  if (restart || isDone.Value()) ResetState(true);
  Enter(State::Playing);
}

void TypewriterEffect::Stop() {
  if (!isDone.Value()) Enter(State::Stopping);
}

void TypewriterEffect::Flush(bool aborting) {
  ObserveText();  // a text of this very frame would else be typed anew in the next
  TextMesh().SetMaxVisibleCharacters(allLetters);
  Enter(aborting ? State::Aborted : State::Finished);
}

void TypewriterEffect::ResetState(bool aborting) {
  if (aborting && !isDone.Value()) Enter(State::Aborted);
  Enter(State::Ready);
}

void TypewriterEffect::Enter(State state) {
  if (state == State::Ready) {
    delayedTime = elapsedTime = 0;
    TextMesh().SetMaxVisibleCharacters(0);
  }
  currentState.Set(state);
  isDone.Set(currentState.Value() == State::Finished || currentState.Value() == State::Aborted);
}

void TypewriterEffect::Type(float seconds) {
  if (std::exchange(isDirty, false) || Speed <= 0) return;
  if (!(CharactersPerSecond > 0)) return Flush(false);
  if (delayedTime < StartDelay) {
    delayedTime += Speed * seconds;
    return;
  }
  Engine::Label& label = TextMesh();
  elapsedTime += Speed * seconds;
  const float interval = 1 / CharactersPerSecond, letters = std::floor(elapsedTime / interval);
  elapsedTime -= letters * interval;
  label.SetMaxVisibleCharacters(static_cast<int>(std::min<double>(allLetters, label.MaxVisibleCharacters() + double{letters})));
  if (label.MaxVisibleCharacters() >= label.CharacterCount()) Enter(State::Finished);
}

void TypewriterEffect::ObserveText() {
  const std::string& text = TextMesh().Text();
  if (text == currentText) return;
  isDirty = true;
  const std::optional<std::string> previous = std::exchange(currentText, text);
  if (!previous) return;
  if (!ContinueOnTextAppended || !text.starts_with(*previous)) ResetState(false);
  Enter(PlayOnTextChanged ? State::Playing : State::Stopping);
}

}  // namespace Radez::QV::Talk
