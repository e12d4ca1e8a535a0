#pragma once
#include "game/talk/Fwd.h"
#include "game/talk/player/EventHandlers.h"

namespace Radez::QV::Talk {

// Fills the text box page by page, writes the log, and puts the story's questions to the player.
class DialogueHandlers : EventHandlers {
public:
  struct Widgets {
    TextBoxPresenter& TextBox;
    ChoicePresenter& Choice;
    TalkLogPresenter& Log;
  };
  DialogueHandlers(Broker& provider, TalkEngine& story, PlaybackModes& modes, Widgets widgets);

private:
  void BeginPage(bool allowFullSkip);
  void EndPage(bool allowEmptyPage, const IEvent& event);
  void SetSpeaker(std::optional<std::string> name);
  void Say(const Steps::Dialogue::Word& word, const IEvent& event);
  void Choose(const Steps::Dialogue::Choose& choice, const IEvent& event);
  void AskForName(const IEvent& event);

  PlaybackModes& modes;
  Widgets widgets;
  std::optional<std::string> lastSpeakerName;
  std::string lastPageContent;  // for the log
};

}  // namespace Radez::QV::Talk
