/*
 * Declares the calls by which a player changes his profile, lists and finds others, and follows or
 * unfollows them. Lookups are gets and changes are posts, all under the player's key. The three
 * lookups of players share one answer, whose list is packed into bytes and must be unpacked by the
 * receiver.
 */
#pragma once
// What players show of themselves, and who follows whom.
#include "protocol/api/Endpoint.h"
#include "protocol/api/ShortText.h"

namespace Radez::QV::Protocol {

struct FriendsInitRequest {
  ENDPOINT(Get, "/friends/init", Player, ResponseBase)
  FIELDS(FriendsInitRequest)
};

struct FriendsConfirmNewRequest {
  ENDPOINT(Post, "/friends/confirm_new", Player, ResponseBase)
  FIELDS(FriendsConfirmNewRequest)
};

// The limit counts bytes, not characters: 128 bytes hold 42 characters of three bytes each.
struct ProfilesRenameRequest {
  ENDPOINT(Post, "/profiles/rename", Player, ResponseBase)
  FIELDS(ProfilesRenameRequest, (ShortText<128>, UserName))
};

struct ProfilesCommentRequest {
  ENDPOINT(Post, "/profiles/comment", Player, ResponseBase)
  FIELDS(ProfilesCommentRequest, (ShortText<512>, Comment))
};

struct ProfilesTwitterRequest {
  ENDPOINT(Post, "/profiles/twitter", Player, ResponseBase)
  FIELDS(ProfilesTwitterRequest, (std::int64_t, UserId), (ShortText<256>, ScreenName))
};

// With 10 to a page, 23 friends fill three pages, the last with 3.
constexpr int FriendsOnAPage = 10;
// This record has no SEALED line and so no SealedPart: Seal, Unseal and TakeSealed do not fit it,
// and Friends is unpacked directly.
struct FriendsFollowsResponse : ResponseBase {
  struct PayloadData {
    // Friends: a packed std::vector<Battle::User>.
    FIELDS(PayloadData, (Engine::Bytes, Friends), (bool, NextPage))
  };
  FIELDS(FriendsFollowsResponse, (PayloadData, Payload))
};
struct FriendsFollowsRequest {
  ENDPOINT(Get, "/friends/follows", Player, FriendsFollowsResponse)
  FIELDS(FriendsFollowsRequest, (std::uint16_t, Page))
};

using FriendsFollowersResponse = FriendsFollowsResponse;
struct FriendsFollowersRequest {
  ENDPOINT(Get, "/friends/followers", Player, FriendsFollowersResponse)
  FIELDS(FriendsFollowersRequest, (std::uint16_t, Page))
};

using FriendsFindByIdResponse = FriendsFollowsResponse;
// Searching by one id still answers with the packed list, so the result is unpacked as a vector
// here too.
struct FriendsFindByIdRequest {
  ENDPOINT(Get, "/friends/find_by_id", Player, FriendsFindByIdResponse)
  FIELDS(FriendsFindByIdRequest, (std::uint64_t, AccountId))
};

struct FriendsFollowRequest {
  ENDPOINT(Post, "/friends/follow", Player, ResponseBase)
  FIELDS(FriendsFollowRequest, (std::uint64_t, AccountId))
};

struct FriendsUnfollowRequest {
  ENDPOINT(Post, "/friends/unfollow", Player, ResponseBase)
  FIELDS(FriendsUnfollowRequest, (std::uint64_t, AccountId))
};

struct FriendsRemoveFollowerRequest {
  ENDPOINT(Post, "/friends/remove_follower", Player, ResponseBase)
  FIELDS(FriendsRemoveFollowerRequest, (std::uint64_t, AccountId))
};

}  // namespace Radez::QV::Protocol
