#include "game/talk/player/DialogueHandlers.h"

#include "game/foundation/events/App.h"
#include "game/net/Trackings.h"
#include "game/talk/dialogue/TalkWidgets.h"
#include "game/talk/player/PlaybackModes.h"
#include "game/talk/script/TalkEngine.h"
#include "game/talk/stage/TalkStage.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/popup/OpenPopup.h"
#include "game/ui/popup/PopupInitializeData.h"

namespace Radez::QV::Talk {

DialogueHandlers::DialogueHandlers(Broker& provider, TalkEngine& story, PlaybackModes& modes, Widgets widgets)
    : EventHandlers(provider, story), modes(modes), widgets(widgets) {
  using Steps::Dialogue;
  TextBoxPresenter& textBox = widgets.TextBox;
  On<ReadyToStart>([&modes](const auto&) {
    modes.IsReadyToStart.Set(true);
    UI::WaitingUI::Disable();
  });
  On<Settings::SetAutoModeWaitTime>([&modes](const auto& wait) { modes.SetAutoModeWaitTime(wait.Value); });
  On<Dialogue::Page::Begin>([this](const auto& page) { BeginPage(page.AllowFullSkip); });
  On<Dialogue::Page::End>([this](const auto& page, const IEvent& event) { EndPage(page.AllowEmptyPage, event); });
  On<Dialogue::Page::Visibility>([&textBox](const auto& visibility) { visibility.Value ? textBox.Open() : textBox.Close(); });
  On<Dialogue::Speech>([this](const auto& speech) { SetSpeaker(speech.SpeakerName); });
  On<Dialogue::Narration>([this](const auto&) { SetSpeaker(std::nullopt); });
  On<Dialogue::Word>([this](const auto& word, const IEvent& event) { Say(word, event); });
  On<Dialogue::SpeechRate>([&textBox](const auto& rate) { textBox.TextArea().SetCharactersPerSecond(rate.Speed); });
  On<Dialogue::Choose>([this](const auto& choice, const IEvent& event) { Choose(choice, event); });
  On<Steps::Tutorial::ShowUserContract>([this](const auto&, const IEvent& event) { AskForName(event); });
}

void DialogueHandlers::BeginPage(bool allowFullSkip) {
  modes.BeginPage(allowFullSkip);
  widgets.TextBox.Open();
  TypewriterEffect& typewriter = widgets.TextBox.TextArea();
  typewriter.TextMesh().SetText("");
  typewriter.Play(true);
}

void DialogueHandlers::EndPage(bool allowEmptyPage, const IEvent& event) {
  if (lastPageContent.empty() && !allowEmptyPage) return;
  if (!lastPageContent.empty()) widgets.Log.Add({lastSpeakerName, std::exchange(lastPageContent, {})});
  Hold(event, modes.EndPage());
}

void DialogueHandlers::SetSpeaker(std::optional<std::string> name) {
  lastSpeakerName = std::move(name);
  widgets.TextBox.SetSpeakerName(lastSpeakerName);
}

// A tap ends the wait by way of the typewriter, which it flushes. An empty word would never make that begin.
void DialogueHandlers::Say(const Steps::Dialogue::Word& word, const IEvent& event) {
  if (!word.Secret) lastPageContent += word.Content;
  TypewriterEffect& typewriter = widgets.TextBox.TextArea();
  typewriter.TextMesh().SetText(typewriter.TextMesh().Text() + word.Content);
  if (!event.IsSkipped().Value() && !word.Content.empty()) Hold(event, WhenSet(typewriter.IsDone().SkipCurrent()));
}

void DialogueHandlers::Choose(const Steps::Dialogue::Choose& choice, const IEvent& event) {
  if (choice.Items.empty()) throw StepMistake("there is nothing to choose from");
  Hold(event, widgets.Choice.Choose(choice.Items).Select([this, &choice](const ChoiceItem& answer) {
    widgets.Log.Add({std::nullopt, answer.Text});
    story.SetChoice(choice.Key, answer.Index + 1);
    return Unit{};
  }));
}

void DialogueHandlers::AskForName(const IEvent& event) {
  UI::Popup::Open({"Tutorial", "UserContract"});
  modes.IsUserContractShown.Set(true);
  Hold(event, Postman::GlobalBroker().Receive<Events::RegisteredUserNameEvent>().AsUnit().First().Do([this] {
    modes.IsUserContractShown.Set(false);
    Networking::Trackings::LogTutorialEvent("tutorial_after_talk");
  }));
}

}  // namespace Radez::QV::Talk
