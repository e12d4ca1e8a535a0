#pragma once
// The player's account.
#include "game/data/Table.h"
#include "protocol/records/Account.h"

namespace Radez::QV::Protocol {
struct UsersCreateResponse;
}

namespace Radez::QV::Models {

struct User : Protocol::User {
  static void AfterClear();
};
struct Users : Table<User> {
  using User = Models::User;
  static RowPtr<User> My() { return All().First(); }
  static bool IsLogin() { return static_cast<bool>(My()); }
  static bool HasAccount();  // also when its tables are lost: a login brings them back
  static bool IsTutorialCompleted();

  // With the answer that brought a new account, and with that which brings an old one from another device. The tables are in place by then.
  static void Create(const Protocol::UsersCreateResponse& response);
  static void Transfer(const Protocol::UsersCreateResponse& response);
  // At the start: lets go of what a kill or a damaged disk has left unusable.
  static void RepairLocalData();
  // Lets the server send all tables again.
  static void ClearLocalCacheFiles();
  // Takes everything from the device: the account can only come back by its transfer code.
  static void Truncate();
};

struct UserProfile : Protocol::UserProfile {
  static void AfterClear();
};
struct UserProfiles : Table<UserProfile> {
  using UserProfile = Models::UserProfile;
  static RowPtr<UserProfile> My() { return All().First(); }
};

// With its code another device takes the account over.
struct UserTransfer : Protocol::UserTransfer {};
struct UserTransfers : Table<UserTransfer> {
  using UserTransfer = Models::UserTransfer;
  static RowPtr<UserTransfer> My() { return All().First(); }
};

}  // namespace Radez::QV::Models
