/*
 * Keeps who follows whom, and shows other players to the one who asks. A tie lies twice, as a
 * Follow with the one who follows and as a Follower with the other; SetFollowing writes both
 * through SetTie, which also guards the limits and updates the counts in UserParam. Residents come
 * from the masters and have no lists, so of a tie with them just the player's half is stored.
 * Listings and helpers go through OtherPlayer, which builds the view of one account and adds its
 * relation to the player.
 */
#include "server/friends/Friends.h"

#include "protocol/api/Friends.h"
#include "protocol/records/Account.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/ServerOwn.h"
#include "server/player/Missions.h"
#include "server/quests/Fighters.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

// --- Residents ---

std::uint64_t AccountOf(const Resident& resident) { return 900'000'000 + resident.Id; }
// Resident 7 has the account 900,000,007. Null means that the account is no resident's.
const Resident* FindResident(const Call& call, std::uint64_t account) {
  const std::vector<Resident>& residents = call.Masters.Rows<Resident>();
  const auto found = std::ranges::find(residents, account, AccountOf);
  return found == residents.end() ? nullptr : &*found;
}

Battle::User PlayerOf(const Call& call, const Resident& resident) {
  const std::string number = std::to_string(resident.Id);
  // The last login is reckoned back from now at each call: a resident with 5 MinutesAway was here
  // 300 seconds ago, whenever one looks.
  return {.AccountId = AccountOf(resident),
          .Name = call.Text("Residents/Name_" + number),
          .Heroes = {LentHero(call, resident.HeroId, 2 * resident.Rank)},
          .lastLoginedAt = static_cast<std::uint32_t>(call.Now - resident.MinutesAway * 60),
          .Comment = call.Text("Residents/Comment_" + number),
          .Rank = resident.Rank};
}

// --- Who follows whom: each side has its own list ---

struct Follow {
  // Follow and Follower have the same fields but are two types, so that the templates below can
  // tell by the type which list, limit and counter they work on. Id is the account at the other
  // end.
  static constexpr std::string_view ShortName = "follows";
  FIELDS(Follow, (std::uint64_t, Id), (std::uint32_t, Since))
};
struct Follower {
  static constexpr std::string_view ShortName = "followers";
  FIELDS(Follower, (std::uint64_t, Id), (std::uint32_t, Since))
};

template <class Tie>
std::optional<std::uint32_t> TiedSince(const Call& call, std::uint64_t account) {
  const std::vector<Tie> ties = call.Load<Tie>();
  const Tie* tie = FindRow(ties, &Tie::Id, account);
  return tie ? std::optional(tie->Since) : std::nullopt;
}

template <class Tie>
bool MayHave(const Call& call, std::size_t ties) {
  const LimitKey key = std::is_same_v<Tie, Follower> ? LimitKey::MaxFollowersCount : LimitKey::MaxFollowsCount;
  const GlobalLimit* limit = FindRow(call.Masters.Rows<GlobalLimit>(), &GlobalLimit::KeyId, NumberOf(key));
  // The count must include the tie that is to be added: a limit of 50 allows 50 and stops 51.
  // Without a row in the masters there is no limit.
  return !limit || std::cmp_less_equal(ties, limit->Value);
}

template <class Tie>
void SetTie(const Call& asker, std::uint64_t owner, std::uint64_t other, bool isTied) {
  if (FindResident(asker, owner)) return;
  constexpr bool isFollower = std::is_same_v<Tie, Follower>;
  // The rows are the owner's, who may be somebody other than the asker.
  Call call = asker.As(owner);
  std::vector<Tie> ties = call.Load<Tie>();
  // A repeated follow ends here, so it keeps its first date and does not raise NewFollower again.
  if (isTied == (FindRow(ties, &Tie::Id, other) != nullptr)) return;
  std::erase_if(ties, [other](const Tie& tie) { return tie.Id == other; });
  // The newest stand first, and pages and helpers keep this order.
  if (isTied) ties.insert(ties.begin(), {other, static_cast<std::uint32_t>(call.Now)});
  // Refuse does not return, so a list that has grown too long never reaches Save.
  if (isTied && !MayHave<Tie>(call, ties.size())) Refuse(isFollower ? "TooManyFollowers" : "TooManyFollows");
  call.Save(ties);
  call.Change<UserParam>([&](UserParam& params) {
    (isFollower ? params.FollowersCount : params.FollowsCount) = static_cast<std::uint16_t>(ties.size());
    // A new follower sets the flag, and one who leaves does not clear it; friendsConfirm does.
    params.NewFollower |= isFollower && isTied;
  });
}

void SetFollowing(const Call& call, std::uint64_t who, std::uint64_t whom, bool isFollowing) {
  SetTie<Follow>(call, who, whom, isFollowing);
  SetTie<Follower>(call, whom, who, isFollowing);
}

FriendsFollowsResponse Listing(const std::vector<Battle::User>& players, bool hasNextPage = false) {
  FriendsFollowsResponse response;
  response.Payload = {Engine::Pack(players), hasNextPage};
  return response;
}

template <class Tie, class Request>
FriendsFollowsResponse Page(Call& call, const Request& request) {
  constexpr std::size_t pageSize = FriendsOnAPage;
  const std::vector<Tie> ties = call.Load<Tie>();
  // If a page held 20, page 2 would read the indices 20 to 39, and a 41st tie would mean a next
  // page. Page 0 is read as 1.
  const std::size_t end = std::max<std::size_t>(request.Page, 1) * pageSize;
  std::vector<Battle::User> players;
  for (std::size_t index = end - pageSize; index < std::min(end, ties.size()); ++index)
    if (std::optional<Battle::User> player = OtherPlayer(call, ties[index].Id)) players.push_back(std::move(*player));
  // Accounts that OtherPlayer does not find are skipped and may leave a page short, so the next
  // page is told from the ties and not from the players.
  return Listing(players, end < ties.size());
}

const Answers<FriendsInitRequest> friendsInit([](Call&, const FriendsInitRequest&) { return ResponseBase(); });
const Answers<FriendsFollowsRequest> friendsFollows(&Page<Follow, FriendsFollowsRequest>);
const Answers<FriendsFollowersRequest> friendsFollowers(&Page<Follower, FriendsFollowersRequest>);

const Answers<FriendsFindByIdRequest> friendsFind([](Call& call, const FriendsFindByIdRequest& request) {
  const std::optional<Battle::User> player = OtherPlayer(call, request.AccountId);
  return Listing(player ? std::vector{*player} : std::vector<Battle::User>());
});

const Answers<FriendsConfirmNewRequest> friendsConfirm([](Call& call, const FriendsConfirmNewRequest&) {
  call.Change<UserParam>([&](UserParam& params) {
    params.NewFollower = false;
    params.FollowerConfirmedAt = call.Time();
  });
  return ResponseBase();
});

const Answers<FriendsFollowRequest> friendsFollow([](Call& call, const FriendsFollowRequest& request) {
  // This refuses the player's own account too, for which OtherPlayer gives none.
  if (!OtherPlayer(call, request.AccountId)) Refuse("NoSuchPlayer");
  SetFollowing(call, call.Account, request.AccountId, true);
  const Resident* resident = FindResident(call, request.AccountId);
  // Asked beforehand, because SetTie would refuse the whole request when the player's list of
  // followers is full. This way he follows the resident and is just not followed back.
  if (resident && resident->FollowsBack && MayHave<Follower>(call, call.Load<Follower>().size() + 1))
    SetFollowing(call, request.AccountId, call.Account, true);
  // Read after the tie is written, so that the count includes the new follow.
  ReachMission(call, MissionType::MaxFollowsCount, call.One<UserParam>().FollowsCount);
  return ResponseBase();
});

const Answers<FriendsUnfollowRequest> friendsUnfollow([](Call& call, const FriendsUnfollowRequest& request) {
  SetFollowing(call, call.Account, request.AccountId, false);
  return ResponseBase();
});

const Answers<FriendsRemoveFollowerRequest> friendsRemove([](Call& call, const FriendsRemoveFollowerRequest& request) {
  // The same tie from its other end: the account in the request is the one who follows.
  SetFollowing(call, request.AccountId, call.Account, false);
  return ResponseBase();
});

}  // namespace

Battle::FollowType RelationTo(const Call& call, std::uint64_t account) {
  using Type = Battle::FollowType;
  // The player's own two lists are enough to tell; the other's need not be loaded.
  const bool isFollower = TiedSince<Follower>(call, account).has_value();
  if (TiedSince<Follow>(call, account)) return isFollower ? Type::MutualFollow : Type::Follow;
  return isFollower ? Type::Followed : Type::NotFollow;
}

std::optional<Battle::User> OtherPlayer(const Call& call, std::uint64_t account) {
  const Resident* resident = FindResident(call, account);
  if (account == call.Account || !(resident || call.database.FindAccount(account))) return std::nullopt;
  Battle::User player = resident ? PlayerOf(call, *resident) : FighterOf(call, account);
  player.Heroes.resize(1);
  // Set before the time in battle, which depends on it: 60 when both follow, 45 when just the
  // player does, and 30 otherwise, even for somebody who follows the player.
  player.FollowType = NumberOf(RelationTo(call, account));
  // Since when he follows the player, else since when the player follows him, else 0.
  player.followedAt = TiedSince<Follower>(call, account).value_or(TiedSince<Follow>(call, account).value_or(0));
  // Seconds in a battle: friends stay longer.
  player.AvailableTime = player.FollowType == NumberOf(Battle::FollowType::MutualFollow) ? 60 : TiedSince<Follow>(call, account) ? 45 : 30;
  return player;
}

std::vector<std::uint64_t> Strangers(const Call& call) {
  std::vector<Resident> strangers = call.Masters.Rows<Resident>();
  std::erase_if(strangers, [&](const Resident& resident) { return TiedSince<Follow>(call, AccountOf(resident)).has_value(); });
  const int rank = call.One<User>().Rank;
  // By distance in rank: for a player of rank 10, residents of 12, 9 and 10 come as 10, 9, 12.
  // Equal distances keep the order of the table.
  std::ranges::stable_sort(strangers, {}, [rank](const Resident& resident) { return std::abs(resident.Rank - rank); });
  std::vector<std::uint64_t> accounts;
  std::ranges::transform(strangers, std::back_inserter(accounts), AccountOf);
  return accounts;
}

std::vector<Battle::User> OfferedHelpers(const Call& call) {
  constexpr std::size_t strangerCount = 5;
  std::vector<std::uint64_t> accounts, strangers = Strangers(call);
  for (const Follow& follow : call.Load<Follow>()) accounts.push_back(follow.Id);
  // Without the min, a shorter list would be filled up with zeros as accounts.
  strangers.resize(std::min(strangers.size(), strangerCount));
  // No account comes twice, since Strangers leaves out those whom the player follows.
  accounts.insert(accounts.end(), strangers.begin(), strangers.end());

  std::vector<Battle::User> helpers;
  for (const std::uint64_t account : accounts)
    if (std::optional<Battle::User> helper = OtherPlayer(call, account)) helpers.push_back(std::move(*helper));
  return helpers;
}

// The call must already have the newcomer's account. Just his Follower list and UserParam are
// written, and a resident who follows him already is not added again.
void WelcomeNewcomer(Call& call) {
  for (const Resident& resident : call.Masters.Rows<Resident>())
    if (resident.WelcomesNewcomers) SetFollowing(call, AccountOf(resident), call.Account, true);
}

}  // namespace Radez::QV::Server
