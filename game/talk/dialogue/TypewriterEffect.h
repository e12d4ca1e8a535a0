#pragma once
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Talk {

// Reveals the label beside it letter by letter. It follows the text by itself: what is appended is typed on, another text begins anew.
class TypewriterEffect : public Engine::Component {
  FIELDS(TypewriterEffect, (float, CharactersPerSecond, 20), (float, Speed, 1), (float, StartDelay), (bool, PlayOnAwake, true),
         (bool, PlayOnTextChanged, true), (bool, ContinueOnTextAppended, true))

public:
  enum class State : std::int32_t { Ready, Playing, Stopping, Finished, Aborted };

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  Engine::Label& TextMesh() const { return *GetComponent<Engine::Label>(); }
  const ReadOnlyProperty<State>& CurrentState() const { return currentState; }
  const ReadOnlyProperty<bool>& IsDone() const { return isDone; }  // finished or aborted

  void SetCharactersPerSecond(float value) { CharactersPerSecond = value; }  // 0: all at once
  void SetSpeed(float value) { Speed = value; }                              // 0: it stands

  void Play(bool restart);
  void Stop();
  // Shows all, also what is appended later.
  void Flush(bool aborting);
  void ResetState(bool aborting);

private:
  void Enter(State state);
  void Type(float seconds);
  void ObserveText();

  std::optional<std::string> currentText;
  float delayedTime = 0, elapsedTime = 0;
  bool isDirty = false;
  ReactiveProperty<State> currentState{State::Ready};
  ReactiveProperty<bool> isDone{false};
};

}  // namespace Radez::QV::Talk
