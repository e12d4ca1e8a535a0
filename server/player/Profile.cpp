#include "engine/data/Text.h"
#include "protocol/api/Friends.h"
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
  if (Engine::CountCodePoints(request.Comment) > 60) Refuse("Comment");
  ChangeProfile(call, [&](UserProfile& profile) { profile.Comment = request.Comment; });
  CountMission(call, MissionType::CountEditComment);
  return {};
}
const Answers<ProfilesCommentRequest> comment(&Comment);

ResponseBase Twitter(Call& call, const ProfilesTwitterRequest& request) {
  ChangeProfile(call, [&](UserProfile& profile) { profile.TwitterName = request.ScreenName; });
  return {};
}
const Answers<ProfilesTwitterRequest> twitter(&Twitter);

}  // namespace

void CheckName(const std::string& name) {
  constexpr std::size_t longest = 10;
  const std::size_t length = Engine::CountCodePoints(name);
  if (length == 0 || length > longest) Refuse("Name");
}

}  // namespace Radez::QV::Server
