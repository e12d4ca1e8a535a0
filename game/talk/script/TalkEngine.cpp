/*
 * Turns a story's script into a timeline. The constructor gives the script its functions and
 * subscribes to the records that these publish; Run then executes package and story as one text.
 * Records of structure open blocks, tracks and branches or note bindings, while the others become
 * events on the current track of the last block. As the story sits behind the package, its line
 * numbers are shifted back before an event or a message gets them.
 */
#include "game/talk/script/TalkEngine.h"

#include "engine/data/Localization.h"
#include "engine/data/Text.h"
#include "game/data/account/Users.h"

namespace Radez::QV::Talk {

const Steps::Id& TalkEngine::TextTrackId() {
  static const Steps::Id id(std::string("__text__"));
  return id;
}

// The list of subscriptions is the last member and so is destroyed first, while the timeline and
// the tables that the actions touch still stand.
template <class Record, class Action>
void TalkEngine::On(Action action) {
  provider.Receive<Record>().Subscribe(std::move(action)).AddTo(subscriptions);
}

template <class... Records>
void TalkEngine::RegisterTimelineEvent(IEvent::Notices notices) {
  (On<Records>([this, notices](const Records& record) {
     // Block, track and line are read when the record arrives, not when its type is registered, so
     // the event lands where the script stands at that moment.
     timeline.LastBlock().GetTrack(currentTrackId).Add(std::make_unique<InteractiveEvent<Records>>(record, provider, notices, Line()));
   }),
   ...);
}

TalkEngine::TalkEngine(Broker& provider) : provider(provider) {
  // In the tutorial's talk there is no profile yet.
  script.Function("Talk_GetUserName", [] {
    const auto profile = Models::UserProfiles::My();
    return profile ? profile->Name : std::string();
  });
  script.Set("Talk_TextTrackId", TextTrackId());
  script.Set("TALK_LANGUAGE", Engine::Localization::Language().c_str());
  bindings.BindAll();
  ReceiveStructure();
  RegisterTimelineEvents();
}

// Call it once and before Run: a second call would subscribe again and put the contract on the
// timeline twice.
void TalkEngine::InitializeTutorial() {
  bindings.BindTutorial();
  RegisterTimelineEvent<Steps::Tutorial::ShowUserContract>({.IsPausable = true});
}

void TalkEngine::RegisterTimelineEvents() {
  using namespace Steps;
  // What takes time.
  RegisterTimelineEvent<Dialogue::Narration, Dialogue::Speech, Dialogue::Word, Effect::Curtain::SetColor, Effect::Play, Effect::Stop,
                        FlowLine::Start, Puppet::Brow, Puppet::LookAt, Puppet::LookAtTarget, Puppet::Mouth, Puppet::PlayAnimation,
                        Puppet::PlayEyeAnimation, Puppet::PlayMouthAnimation, Signal::Receive, Signal::Send, WaitFor::Time>(
      {.IsPausable = true, .IsSkippable = true});
  RegisterTimelineEvent<AudioPlayer::Play, AudioPlayer::Stop, Dialogue::Page::Visibility, Dialogue::SpeechRate, FlowLine::Bind,
                        Location::SetLocationActive, Puppet::Attach, Puppet::Eye, Puppet::Rotate, Puppet::Scaling, Puppet::SetActive,
                        Puppet::SetAutoBlinkParameter, Puppet::SwitchAutoBlink, Puppet::Translate, Signal::Reset,
                        Settings::SetAutoModeWaitTime>({.IsSkippable = true});
  // A skip stops at these: it never turns a page or answers for the player.
  RegisterTimelineEvent<Dialogue::Choose>({.IsPausable = true});
  RegisterTimelineEvent<Dialogue::Page::Begin, Dialogue::Page::End, ReadyToStart>({});
}

void TalkEngine::ReceiveStructure() {
  On<Steps::RegisterAsset>([this](const auto& asset) {
    // Only an equal pair of type and name is a duplicate; one name under two types stays twice,
    // and its bundle is then used as both.
    if (std::ranges::count(assetRegistrations, asset) == 0) assetRegistrations.push_back(asset);
  });
  On<Steps::Puppet::BindAsset>([this](const auto& binding) { assetBingings.push_back(binding); });
  On<Steps::Location::BindToPuppet>([this](const auto& binding) { locationBindings.push_back(binding); });
  // The block takes the branches that are open now. One that opens later touches only the blocks
  // after it, and the current track carries over until another begins.
  On<Steps::Timeline::Block::Begin>([this] { timeline.AddBlock(CreateCondition()); });
  On<Steps::Timeline::Track::Begin>([this](const Steps::Timeline::Track::Begin& track) { currentTrackId = track.TrackId; });
  On<Steps::ConditionalBranch::Begin>([this](const auto& branch) { conditions.push_back(branch); });
  On<Steps::ConditionalBranch::End>([this] {
    if (!conditions.empty()) conditions.pop_back();
  });
}

// The open branches are copied, since the list changes as the script runs on, but the variables
// are read through the engine when the condition is asked, so answers given during play count.
// Nested branches must all agree. With none open the function is empty.
Block::Condition TalkEngine::CreateCondition() const {
  if (conditions.empty()) return {};
  return
      [this, open = conditions] { return std::ranges::all_of(open, [this](const auto& each) { return each.IsSatisfied(variableTable); }); };
}

void TalkEngine::Run(std::uint32_t storyCode, const std::string& package, std::string_view story) {
  storyName = Engine::Format("story {0}", storyCode);
  packageLines = static_cast<int>(std::ranges::count(package, '\n'));
  script.Set("TALK_STORY_CODE", storyCode);
  script.Run(package + std::string(story), storyName);
}

// The interpreter counts the lines of both as one text.
int TalkEngine::Line() const {
  // Lines up to packageLines belong to helpers of the package and are passed over; 0 means that no
  // line of the story is involved.
  for (const int line : script.Lines())
    if (line > packageLines) return line - packageLines;
  return 0;
}

// "'}' expected (to close '{' at line 652)"
std::string TalkEngine::WithStorysLines(std::string why) const {
  constexpr std::string_view mark = "at line ";
  // When the mark is missing, npos plus its 8 letters wraps around to 7, which is less than 8:
  // that is how the next line knows.
  const std::size_t start = why.find(mark) + mark.size();
  const std::size_t end = start < mark.size() ? 0 : why.find_first_not_of("0123456789", start);
  const auto line = end > start ? Engine::Parse<int>(why.substr(start, end - start)) : std::nullopt;
  return line > packageLines ? why.replace(start, end - start, std::to_string(*line - packageLines)) : why;
}

std::string TalkEngine::Describe(int line, std::string_view mistake) const {
  return line > 0 ? Engine::Format("{0}, line {1}: {2}", storyName, line, mistake) : Engine::Format("{0}: {1}", storyName, mistake);
}

std::string TalkEngine::Describe(const Engine::ScriptError& error) const {
  const std::string& where = error.Where();
  const int place = where.starts_with(storyName + ':') ? Engine::Parse<int>(where.substr(storyName.size() + 1)).value_or(0) : 0;
  if (place > packageLines) return Describe(place - packageLines, WithStorysLines(error.Why()));
  // The mistake surfaced inside the package: the message leads with the story's line that called
  // it and adds the package's own in brackets.
  const std::string why = place > 0 ? Engine::Format("{0} (line {1} of the common package)", error.Why(), place) : error.Why();
  return Describe(Line(), why);
}

}  // namespace Radez::QV::Talk
