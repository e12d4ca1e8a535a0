#pragma once
// The player's account: made, logged in, taken to another device.
#include "protocol/api/Endpoint.h"
#include "protocol/api/ShortText.h"

namespace Radez::QV::Protocol {

struct UsersLoginRequest {
  ENDPOINT(Post, "/users/login", Player, ResponseBase)
  FIELDS(UsersLoginRequest)
};

struct LoginBonusStampViewModelData {
  FIELDS(LoginBonusStampViewModelData, (std::int8_t, Day), (std::uint8_t, PresentType), (std::uint32_t, PresentId), (std::uint32_t, Amount))
};
struct LoginBonusSheetViewModelData {
  FIELDS(LoginBonusSheetViewModelData, (std::int8_t, LoginBonusType), (std::string, Digest), (std::int8_t, Day), (bool, HasNextSheet),
         (Engine::DateTime, StartedOn), (Engine::DateTime, EndedOn), (std::vector<LoginBonusStampViewModelData>, LoginBonusStamps))
};
// The first visit of a day.
struct UsersDawnResponse : ResponseBase {
  enum class LoginBonusType : std::int8_t { Normal = 1, OpenTerm };

  struct PayloadData {
    FIELDS(PayloadData, (std::vector<LoginBonusSheetViewModelData>, LoginBonusSheets))
  };
  FIELDS(UsersDawnResponse, (PayloadData, Payload))
};
struct UsersDawnRequest {
  ENDPOINT(Post, "/users/dawn", Player, UsersDawnResponse)
  FIELDS(UsersDawnRequest)
};

constexpr int TransferCodeLength = 8;  // digits and small letters
struct TransfersCreateRequest {
  ENDPOINT(Post, "/transfers/create", Player, ResponseBase)
  FIELDS(TransfersCreateRequest)
};

struct GamecenterInitResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (bool, Registered))
  };
  FIELDS(GamecenterInitResponse, (PayloadData, Payload))
};
struct GamecenterInitRequest {
  ENDPOINT(Get, "/gamecenter/init", Player, GamecenterInitResponse)
  FIELDS(GamecenterInitRequest)
};

using GooglePlayInitResponse = GamecenterInitResponse;
struct GooglePlayInitRequest {
  ENDPOINT(Get, "/google_play/init", Player, GooglePlayInitResponse)
  FIELDS(GooglePlayInitRequest)
};

// Brings the player's key as it is kept on the device.
struct UsersCreateResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (Engine::Bytes, Key))
  };
  FIELDS(UsersCreateResponse, (PayloadData, Payload))
};
struct UsersCreateRequest {
  ENDPOINT(Post, "/users/create", Application, UsersCreateResponse)
  FIELDS(UsersCreateRequest, (ShortText<128>, Name), (ShortText<64>, GachaToken))
};

struct ValidationsUserNameRequest {
  ENDPOINT(Post, "/validations/user_name", Application, ResponseBase)
  FIELDS(ValidationsUserNameRequest, (ShortText<128>, UserName))
};

struct DevicesUpdateRequest {
  ENDPOINT(Post, "/devices/update", Player, ResponseBase)
  FIELDS(DevicesUpdateRequest, (ShortText<512>, Aid), (ShortText<512>, Pid), (ShortText<128>, Name), (ShortText<512>, Version))
};

using TransfersUpdateResponse = UsersCreateResponse;
struct TransfersUpdateRequest {
  ENDPOINT(Post, "/transfers/update", Application, TransfersUpdateResponse)
  FIELDS(TransfersUpdateRequest, (std::uint64_t, AccountId), (ShortText<64>, Code))
};

struct GamecenterRegisterResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (bool, Exist), (std::uint64_t, Id), (std::string, Name))
  };
  FIELDS(GamecenterRegisterResponse, (PayloadData, Payload))
};
struct GamecenterRegisterRequest {
  ENDPOINT(Post, "/gamecenter/register", Player, GamecenterRegisterResponse)
  FIELDS(GamecenterRegisterRequest, (ShortText<256>, PlayerId), (ShortText<256>, BundleId), (ShortText<512>, PublicKeyUrl),
         (ShortText<512>, Signature), (ShortText<256>, Salt), (std::uint64_t, Timestamp))
};

using GamecenterTransferResponse = UsersCreateResponse;
struct GamecenterTransferRequest {
  ENDPOINT(Post, "/gamecenter/transfer", Application, GamecenterTransferResponse)
  FIELDS(GamecenterTransferRequest, (ShortText<256>, PlayerId), (ShortText<256>, BundleId), (ShortText<512>, PublicKeyUrl),
         (ShortText<512>, Signature), (ShortText<256>, Salt), (std::uint64_t, Timestamp))
};

struct GamecenterUnregisterRequest {
  ENDPOINT(Post, "/gamecenter/unregister", Player, ResponseBase)
  FIELDS(GamecenterUnregisterRequest, (ShortText<256>, PlayerId), (ShortText<256>, BundleId), (ShortText<512>, PublicKeyUrl),
         (ShortText<512>, Signature), (ShortText<256>, Salt), (std::uint64_t, Timestamp))
};

using GooglePlayRegisterResponse = GamecenterRegisterResponse;
struct GooglePlayRegisterRequest {
  ENDPOINT(Post, "/google_play/register", Player, GooglePlayRegisterResponse)
  FIELDS(GooglePlayRegisterRequest, (ShortText<2048>, Token))
};

using GooglePlayTransferResponse = UsersCreateResponse;
struct GooglePlayTransferRequest {
  ENDPOINT(Post, "/google_play/transfer", Application, GooglePlayTransferResponse)
  FIELDS(GooglePlayTransferRequest, (ShortText<2048>, Token))
};

struct GooglePlayUnregisterRequest {
  ENDPOINT(Post, "/google_play/unregister", Player, ResponseBase)
  FIELDS(GooglePlayUnregisterRequest, (ShortText<2048>, Token))
};

}  // namespace Radez::QV::Protocol
