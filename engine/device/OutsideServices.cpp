/*
 * Plays the outside services within the program: no call here reaches the net. Calls that report
 * or ask something are written as lines of text into the one StandIn, which keeps the latest of
 * them until TakeCalls hands them over. Answers come from values held by the same StandIn, such as
 * LinkError, SocialProblem and Account. An operation is noted at once, but its answer is made
 * later, inside Soon. While a service is listed as off, its calls leave no line.
 */
#include "engine/device/OutsideServices.h"

#include "engine/core/Single.h"
#include "engine/device/StandIn.h"

namespace Engine {
namespace {

constexpr std::size_t mostCalls = 1000;

void Note(std::string_view call, std::initializer_list<std::string_view> arguments = {}) {
  StandIn::Get().Note(call, {arguments.begin(), arguments.end()});
}

std::string Joined(const std::vector<std::string>& list) {
  std::string text;
  // {"a", "b"} gives "a,b"; an empty list gives an empty text.
  for (const std::string& each : list) text += (text.empty() ? "" : ",") + each;
  return text;
}

// One that needs a key is off until it is started with one.
void Start(std::string_view service, std::string_view key, std::initializer_list<std::string_view> arguments = {}) {
  StandIn& standIn = StandIn::Get();
  if (key.empty()) {
    standIn.Off.emplace(service);
    return;
  }
  // Has to come before Note, which drops the line while the service is still listed as off. A
  // later start with an empty key switches it off again.
  standIn.Off.erase(std::string(service));
  Note(std::string(service) + ".Start", arguments);
}

}  // namespace

// --- The stand-in ---

StandIn& StandIn::Get() { return Single<StandIn>(); }

void StandIn::Note(std::string_view call, const std::vector<std::string>& arguments) {
  // The service is what stands before the first point: "Analytics.Log" belongs to "Analytics".
  // Without a point find gives npos, and the whole call is taken as the service.
  if (Off.contains(call.substr(0, call.find('.')))) return;
  std::string line(call);
  for (const std::string& argument : arguments) line += ' ' + argument;
  calls.push_back(std::move(line));
  // The oldest line goes first, so a long run holds 1000 lines at most.
  if (calls.size() > mostCalls) calls.pop_front();
}

std::vector<std::string> StandIn::TakeCalls() {
  // The exchange leaves an empty record behind, so each line is handed over only once.
  const std::deque<std::string> taken = std::exchange(calls, {});
  return {taken.begin(), taken.end()};
}

// --- Push and links ---

Observable<std::string> Push::Token() { return StandIn::Get().PushToken; }
Observable<StringMap> Push::Message() { return StandIn::Get().PushMessage; }

Observable<std::string> Links::Received() { return StandIn::Get().ReceivedLink; }

Operation<std::string> Links::Shorten(const LinkDescription& link) {
  Note("Links.Shorten", {link.Link, link.Domain, link.Title, link.Text, link.Picture, Joined(link.AppIds)});
  // Link and error are copied now, since the description may be gone when the answer is made. A
  // later change of LinkError therefore does not touch this answer.
  return Operation<std::string>::Soon([long_ = link.Link, error = StandIn::Get().LinkError] {
    if (!error.empty()) throw std::runtime_error(error);
    return long_;
  });
}

// --- Reports ---

void Analytics::SetUserProperty(std::string_view name, std::string_view value) { Note("Analytics.SetUserProperty", {name, value}); }
void Analytics::SetUser(std::string_view id) { Note("Analytics.SetUser", {id}); }
void Analytics::SetScreen(std::string_view name, std::string_view className) { Note("Analytics.SetScreen", {name, className}); }
void Analytics::LogLogin() { Note("Analytics.LogLogin"); }
void Analytics::LogTutorialComplete() { Note("Analytics.LogTutorialComplete"); }
void Analytics::LogJoinGroup(std::string_view id) { Note("Analytics.LogJoinGroup", {id}); }
void Analytics::Log(std::string_view event) { Note("Analytics.Log", {event}); }

// Engine:: leads to the free function above; a plain Start would find this member instead. The key
// is not passed on into the record.
void Attribution::Start(std::string_view key, std::string_view appId) { Engine::Start("Attribution", key, {appId}); }
void Attribution::SetUser(std::string_view id) { Note("Attribution.SetUser", {id}); }
void Attribution::Log(std::string_view event, const StringMap& values) {
  std::vector<std::string> arguments{std::string(event)};
  // The event "buy" with level 3 is noted as "Attribution.Log buy level=3". The map hands out its
  // values sorted by name, so the line does not depend on the order in which they were added.
  for (const auto& [name, value] : values) arguments.push_back(name + '=' + value);
  StandIn::Get().Note("Attribution.Log", arguments);
}
void Attribution::SetUninstallToken(std::string_view) { Note("Attribution.SetUninstallToken"); }

void CrashReports::Start(std::string_view key) { Engine::Start("CrashReports", key); }
void CrashReports::SetUser(std::string_view id) { Note("CrashReports.SetUser", {id}); }
void CrashReports::LeaveBreadcrumb(std::string_view text) { Note("CrashReports.LeaveBreadcrumb", {text}); }
// The value may be the id for advertising.
void CrashReports::SetExtra(std::string_view name, std::string_view) { Note("CrashReports.SetExtra", {name}); }
void CrashReports::TellPaused(bool isPaused) { Note("CrashReports.TellPaused", {isPaused ? "true" : "false"}); }
void CrashReports::Log(std::string_view text, std::string_view trace, std::string_view type) {
  Note("CrashReports.Log", {type, text, trace});
}

// --- Posts ---

std::optional<SocialAccount> SocialPosting::Account() { return StandIn::Get().Account; }

Operation<SocialAccount> SocialPosting::SignIn() {
  Note("SocialPosting.SignIn");
  return Operation<SocialAccount>::Soon([] {
    StandIn& standIn = StandIn::Get();
    // Taken out as it is raised, so one problem fails one attempt and the next goes through. It is
    // read when the answer is made, not when SignIn is called.
    if (const auto problem = std::exchange(standIn.SocialProblem, {})) throw *problem;
    return standIn.Account.emplace(SocialAccount{1, "player"});
  });
}

void SocialPosting::SignOut() {
  Note("SocialPosting.SignOut");
  StandIn::Get().Account.reset();
}

Operation<bool> SocialPosting::Compose(std::string_view text, std::string_view picture, const std::vector<std::string>& tags) {
  Note("SocialPosting.Compose", {text, picture, Joined(tags)});
  return Operation<bool>::Soon([] {
    StandIn& standIn = StandIn::Get();
    // The same problem that SignIn uses: whichever answer is made first takes it.
    if (const auto problem = std::exchange(standIn.SocialProblem, {})) throw *problem;
    return !standIn.IsPostCancelled;
  });
}

}  // namespace Engine
