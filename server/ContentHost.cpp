/*
 * Answers a request for content with a translated page, a hosted file or 404, tried in that order.
 * Paths are unescaped before anything is compared, so the folder check and the file lookup see the
 * same name. The list of notices is the exception among the files: Answer filters it by the
 * present time on each request, and FileOf therefore gives nothing for it.
 */
#include "server/ContentHost.h"

#include "engine/data/MessagePack.h"
#include "engine/data/Translations.h"
#include "engine/data/WallClock.h"
#include "protocol/api/Announces.h"
#include "server/Seasons.h"

namespace Radez::QV::Server {
namespace {

constexpr std::string_view hostedFolders[] = {"assetbundles/", "webassets/", "announces/", "dynamic_links/"};
constexpr std::string_view noticeList = "announces/pro/list_android.msgpack";

// "%2F" and its like; what is no valid escape stays as it is.
std::string Unescape(std::string_view path) {
  std::string text;
  for (std::size_t i = 0; i < path.size(); ++i) {
    const auto digit = [&](std::size_t at) {
      return at < path.size() ? std::string_view("0123456789abcdef").find(static_cast<char>(std::tolower(path[at])))
                              : std::string_view::npos;
    };
    // There is no digit for a wrong character or past the end, so a trailing "%4" is copied
    // unchanged. For "%2F" high is 2 and low is 15, which makes 47, the slash.
    const std::size_t high = path[i] == '%' ? digit(i + 1) : std::string_view::npos,
                      low = path[i] == '%' ? digit(i + 2) : std::string_view::npos;
    if (high == std::string_view::npos || low == std::string_view::npos)
      text += path[i];
    else {
      text += static_cast<char>(high * 16 + low);
      i += 2;
    }
  }
  return text;
}

// Of a file, in the path of an address.
std::string NameIn(std::string_view path) { return Unescape(path.substr(path.starts_with('/'))); }

// The game shows whatever is listed, and an important notice after every start: the list holds only those whose time it is.
Engine::Bytes CurrentNotices(const Engine::Bytes& list) {
  const double now = Engine::WallClock::Now().ToUnixSeconds();
  // An empty date has not passed: without WithdrawnAt a notice stays, while an empty PublishedAt
  // needs its own test below to count as published.
  const auto hasPassed = [now](Engine::DateTime moment) { return moment.Ticks != 0 && moment.ToUnixSeconds() <= now; };
  std::vector<Protocol::Announce> current;
  for (auto& notice : Engine::Unpack<std::vector<Protocol::ScheduledAnnounce>>(list)) {
    TurnSeason(notice.PublishedAt, notice.WithdrawnAt, static_cast<std::int64_t>(now));
    // The new list is of Announce, so what ScheduledAnnounce holds beyond that is not sent.
    if ((notice.PublishedAt.Ticks == 0 || hasPassed(notice.PublishedAt)) && !hasPassed(notice.WithdrawnAt)) current.push_back(notice);
  }
  return Engine::Pack(current);
}

}  // namespace

std::optional<Engine::Path> ContentHost::Find(const std::string& name, std::string_view language) const {
  if (std::ranges::none_of(hostedFolders, [&](std::string_view each) { return name.starts_with(each); })) return {};
  try {
    // The twin goes first: for "banner.png" in "ja" that is "banner.png.ja", then the plain name.
    for (const std::string& each : {name + "." + std::string(language), name})
      if (std::error_code error; std::filesystem::is_regular_file(Engine::Below(folder, each), error)) return Engine::Below(folder, each);
  } catch (const Engine::DataError&) {}  // no name of a file
  return {};
}

std::optional<Engine::Path> ContentHost::FileOf(std::string_view path, std::string_view language) const {
  const std::string name = NameIn(path);
  // The stored list may hold notices whose time is not now, so it has to go through Answer.
  return name == noticeList ? std::nullopt : Find(name, language);
}

Engine::HttpResponse ContentHost::Answer(std::string_view path, std::string_view language) const {
  const std::string name = NameIn(path);
  if (const std::string* page = Engine::Localization::FindIn(language, "Pages/" + name)) {
    const auto text = Engine::AsBytes(*page);
    return {.Status = 200, .Headers = {{"Content-Type", "text/plain; charset=utf-8"}}, .Body = {text.begin(), text.end()}};
  }
  const std::optional<Engine::Path> file = Find(name, language);
  if (!file) return {.Status = 404, .Headers = {}, .Body = {}, .Error = ""};
  Engine::Bytes content = Engine::ReadFile(*file);
  return {.Status = 200, .Body = name == noticeList ? CurrentNotices(content) : std::move(content)};
}

std::string ContentHost::AssetBundleKey() const {
  try {
    // White space at the end, such as a final newline, does not belong to the key.
    std::string key = Engine::ReadText(folder / "assetbundles" / "key");
    while (!key.empty() && std::isspace(static_cast<unsigned char>(key.back()))) key.pop_back();
    return key;
  } catch (const Engine::FileNotFound&) { return ""; }
}

}  // namespace Radez::QV::Server
