#pragma once
// What the members of a room tell each other: the keys of the room's and the members' properties, and their checked readers.
//
// Ids of 64 bits travel as decimal text, those of 32 bits and seeds as 64-bit numbers, enumerations as bytes, counts and ranks as 32-bit
// numbers. All of it comes from other programs: a reader gives none for what is missing, of another type or out of range.
#include "engine/net/Rooms.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/api/Coop.h"
#include "protocol/api/Rooms.h"

namespace Radez::QV::Coop {

enum class ArenaModeType : std::uint8_t { None, PvP, PvE };
enum class DisclosureRangeType : std::uint8_t {
  Public,
  Private = Protocol::RoomProperties::Private
};  // matchmaking finds only the first; a number or an invitation both
enum class UserRoomProgressType : std::uint8_t { Waiting, Playing, Result };

struct ArenaSetting {
  static constexpr std::uint8_t MaxPlayersPerPvERoom = Protocol::MostPlayersOfARoom;
  static constexpr std::uint8_t MaxPlayersPerPvPRoom = 6;
  static constexpr int DefaultLowerLimitRank = 1;
};

namespace RoomKeys {
inline constexpr const char* Seed = "rs";
inline constexpr const char* BattleId = "rbi";
inline constexpr const char* MasterAccountId = "mai";
inline constexpr const char* Called = "rca";  // the accounts of those who are called to the battle, each with a comma behind it
inline constexpr const char* MasterRank = "C0";
// The lobby shows these.
inline constexpr const char* Mode = "m";
inline constexpr const char* Disclosure = Protocol::RoomProperties::Disclosure;
inline constexpr const char* QuestId = "C2";
inline constexpr const char* LowerLimitRank = "C3";
}  // namespace RoomKeys

namespace MemberKeys {
inline constexpr const char* AccountId = "ai";
inline constexpr const char* Name = Protocol::RoomProperties::MemberName;
inline constexpr const char* Rank = "ur";
inline constexpr const char* Progress = "up";
inline constexpr const char* IsReady = "urs";
inline constexpr const char* NowStamina = "ns";
inline constexpr const char* MaxStamina = "ms";
inline constexpr const char* PartyId = "upi";
inline constexpr const char* LeaderLevel = "lhl";
inline constexpr const char* LeaderElement = "lhe";
inline constexpr const char* LeaderJob = "lhj";
inline constexpr const char* LeaderRarity = "lhr";
inline constexpr const char* LeaderEvolutionId = "hsi";
inline constexpr const char* WeaponEvolutionId = "wsi";  // 0 without a weapon
}  // namespace MemberKeys

// A room as its members see it, or as much of it as the lobby shows.
struct RoomInfo {
  static RoomInfo Of(const Engine::PropertyTable& properties);
  static RoomInfo Current();  // of the room that the player is in; empty outside

  // Whether the player is one of those who go into the battle: who is not back in time stays behind.
  bool Calls(std::uint64_t account) const;

  // The number of a private room is its invitation: only a public one asks for a rank.
  bool Admits(int rank) const;

  ArenaModeType Mode = ArenaModeType::None;
  std::optional<DisclosureRangeType> Disclosure;
  std::optional<std::uint32_t> QuestId, Seed;
  std::optional<std::string> BattleId, Called;
  std::optional<std::uint64_t> MasterAccountId;
  int LowerLimitRank = ArenaSetting::DefaultLowerLimitRank;
};

struct MemberInfo {
  struct LeaderInfo {
    Models::RowPtr<Models::HeroEvolution> Evolution;
    Models::RowPtr<Models::EquipEvolution> Weapon;  // none: that of the hero's job
    int Level = 0, Rarity = 0;
    std::uint8_t Element = 0, Job = 0;
  };

  static MemberInfo Of(const Engine::RoomMember& member);
  // All of the room who have a place. One who cannot be shown does not count, is not waited for, and stays behind.
  static std::vector<MemberInfo> Companions();

  // Whether there is somebody to show.
  bool IsComplete() const { return AccountId && PartyId && Leader; }
  bool IsBack() const { return Progress == UserRoomProgressType::Waiting; }  // from the last battle

  std::optional<std::uint64_t> AccountId;  // none also when it is not the one that the service vouches for
  std::optional<std::uint64_t> PartyId;
  std::string Name;  // as the player wrote it: escape it before it is shown
  std::optional<UserRoomProgressType> Progress;
  bool IsReady = false;
  int Rank = 0, NowStamina = 0, MaxStamina = 0;
  std::optional<LeaderInfo> Leader;
};

// The room's next battle, with all who have a place and are back from the last one.
Protocol::PveNewSeedRequest CallToBattle();
// What the room says of it before the order goes out.
Engine::PropertyTable OrderOf(const Protocol::PveNewSeedRequest& call, const Protocol::PveNewSeedResponse::PayloadData& drawn);

// Writes the player's own progress, wherever he is.
void SetLocalProgress(UserRoomProgressType progress);

}  // namespace Radez::QV::Coop
