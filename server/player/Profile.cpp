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

}  // namespace

bool IsPlainText(const std::string& text, std::size_t longest) {
  const std::u32string letters = Engine::CodePoints(text);
  const auto isPlain = [](char32_t letter) {
    const bool isControl = letter < 0x20 || (letter >= 0x7f && letter < 0xa0) || letter == 0x2028 || letter == 0x2029;
    return !isControl && letter != '<' && letter != '>';
  };
  return letters.size() <= longest && Engine::FromCodePoints(letters) == text && std::ranges::all_of(letters, isPlain);
}

void CheckName(const std::string& name) {
  const bool isBlank = Engine::CodePoints(name).find_first_not_of(U" \u00a0\u3000") == std::u32string::npos;
  if (isBlank || !IsPlainText(name, 10)) Refuse("Name");
}

}  // namespace Radez::QV::Server
