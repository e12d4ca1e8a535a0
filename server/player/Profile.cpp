#include "engine/data/Text.h"
#include "protocol/api/Friends.h"
#include "protocol/records/Account.h"
#include "protocol/tables/Account.h"
#include "server/player/Missions.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

void ChangeProfile(Call& call, const std::function<void(UserProfile&)>& change) {
  call.Change<UserProfile>([&](UserProfile& profile) {
    change(profile);
    profile.UpdatedAt = call.Time();
  });
}

ResponseBase Rename(Call& call, const ProfilesRenameRequest& request) {
  CheckName(request.UserName);
  ChangeProfile(call, [&](UserProfile& profile) { profile.Name = request.UserName; });
  return {};
}
const Answers<ProfilesRenameRequest> rename(&Rename);

ResponseBase Comment(Call& call, const ProfilesCommentRequest& request) {
  if (!IsPlainText(request.Comment, 60)) Refuse("Comment");
  ChangeProfile(call, [&](UserProfile& profile) { profile.Comment = request.Comment; });
  CountMission(call, MissionType::CountEditComment);
  return {};
}
const Answers<ProfilesCommentRequest> comment(&Comment);

ResponseBase Twitter(Call& call, const ProfilesTwitterRequest& request) {
  if (!IsPlainText(request.ScreenName, 32)) Refuse("BadCall");
  ChangeProfile(call, [&](UserProfile& profile) { profile.TwitterName = request.ScreenName; });
  return {};
}
const Answers<ProfilesTwitterRequest> twitter(&Twitter);

// What turns the writing round, breaks the line, or shows nothing: with it one player could pass for another.
bool IsUnseen(char32_t letter) {
  static constexpr std::pair<char32_t, char32_t> ranges[] = {
      {0x0000, 0x001f}, {0x007f, 0x009f},   {0x00ad, 0x00ad},   {0x034f, 0x034f},   {0x061c, 0x061c}, {0x115f, 0x1160},
      {0x17b4, 0x17b5}, {0x180b, 0x180f},   {0x200b, 0x200f},   {0x2028, 0x202e},   {0x2060, 0x206f}, {0x2800, 0x2800},
      {0x3164, 0x3164}, {0xe000, 0xf8ff},   {0xfe00, 0xfe0f},   {0xfeff, 0xfeff},   {0xffa0, 0xffa0}, {0xfff0, 0xfffb},
      {0xfffe, 0xffff}, {0x1bca0, 0x1bca3}, {0x1d173, 0x1d17a}, {0xe0000, 0x10ffff}};
  return std::ranges::any_of(ranges, [letter](const auto& range) { return range.first <= letter && letter <= range.second; });
}

}  // namespace

bool IsPlainText(const std::string& text, std::size_t longest) {
  const std::u32string letters = Engine::CodePoints(text);
  const auto isPlain = [](char32_t letter) { return !IsUnseen(letter) && letter != '<' && letter != '>'; };
  return letters.size() <= longest && Engine::FromCodePoints(letters) == text && std::ranges::all_of(letters, isPlain);
}

void CheckName(const std::string& name) {
  static constexpr char32_t blanks[] = U" \u00a0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200a\u202f\u205f\u3000";
  const bool isBlank = Engine::CodePoints(name).find_first_not_of(blanks) == std::u32string::npos;
  if (isBlank || !IsPlainText(name, 10)) Refuse("Name");
}

}  // namespace Radez::QV::Server
