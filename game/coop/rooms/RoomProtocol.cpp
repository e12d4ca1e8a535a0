/*
 * Turns the loose property tables of a room and its members into checked values, and the start of
 * a battle into properties. Reading goes through PropertyReader, whose misses become none or a
 * default in RoomInfo and MemberInfo. For a battle, CallToBattle gathers the companions who are
 * back, the response to that request brings the seed and the battle id, and OrderOf writes both,
 * with the called accounts, as room properties that RoomInfo::Calls can search.
 */
#include "game/coop/rooms/RoomProtocol.h"

#include "engine/data/Text.h"
#include "engine/net/RoomPlaces.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"

namespace Radez::QV::Coop {
namespace {

// Holds only a reference, so the table must outlive the reader.
class PropertyReader {
public:
  explicit PropertyReader(const Engine::PropertyTable& properties) : properties(properties) {}

  template <class T>
  std::optional<T> Get(std::string_view key) const {
    const auto found = properties.find(key);
    // get_if compares the exact type and converts nothing: a level of 5 stored as a 64-bit number
    // is none for Get<std::int32_t>.
    const T* value = found == properties.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? std::optional(*value) : std::nullopt;
  }
  template <class Enumeration>
  std::optional<Enumeration> UpTo(Enumeration last, std::string_view key) const {
    const auto number = Get<std::uint8_t>(key);
    // Fits enumerations that count up from 0 without gaps: with Result as the last, 2 passes and 3
    // gives none.
    return number && *number <= static_cast<std::uint8_t>(last) ? std::optional(static_cast<Enumeration>(*number)) : std::nullopt;
  }
  std::optional<std::uint32_t> ShortId(std::string_view key) const {
    const auto number = Get<std::int64_t>(key);
    return number ? std::optional(static_cast<std::uint32_t>(*number)) : std::nullopt;
  }
  std::optional<std::uint64_t> LongId(std::string_view key) const {
    const auto text = Get<std::string>(key);
    return text ? Engine::Parse<std::uint64_t>(*text) : std::nullopt;
  }

private:
  const Engine::PropertyTable& properties;
};

// One missing or contradictory value of the hero leaves no leader at all, which makes IsComplete
// false and drops the member from Companions. Only the weapon can fail alone.
std::optional<MemberInfo::LeaderInfo> ReadLeader(const PropertyReader& reader) {
  using namespace MemberKeys;
  const auto evolutionId = reader.ShortId(LeaderEvolutionId);
  const auto level = reader.Get<std::int32_t>(LeaderLevel), rarity = reader.Get<std::int32_t>(LeaderRarity);
  const auto element = reader.Get<std::uint8_t>(LeaderElement), job = reader.Get<std::uint8_t>(LeaderJob);
  if (!evolutionId || !level || !rarity || !element || !job) return std::nullopt;

  const auto evolution = Models::HeroEvolutions::First<&Models::HeroEvolution::Id>(*evolutionId);
  // The hero's row sets the upper bound: with a MaxRarity of 5, a rarity of 5 passes and 6 gives
  // no leader. The evolution is tested first because the bound is read through it.
  if (!evolution || *level < 1 || *rarity < 1 || *rarity > evolution->Hero()->MaxRarity()) return std::nullopt;
  if (*element != evolution->Hero()->ElementType || *job != evolution->Hero()->JobType) return std::nullopt;

  // What is no weapon of the hero's job has no place in his hands.
  auto weapon = Models::EquipEvolutions::First<&Models::EquipEvolution::Id>(reader.ShortId(WeaponEvolutionId).value_or(0));
  if (weapon && weapon->Equip()->EquipType != *job) weapon = nullptr;
  return {{.Evolution = evolution, .Weapon = weapon, .Level = *level, .Rarity = *rarity, .Element = *element, .Job = *job}};
}

}  // namespace

RoomInfo RoomInfo::Of(const Engine::PropertyTable& properties) {
  const PropertyReader reader(properties);
  return {.Mode = reader.UpTo(ArenaModeType::PvE, RoomKeys::Mode).value_or(ArenaModeType::None),
          .Disclosure = reader.UpTo(DisclosureRangeType::Private, RoomKeys::Disclosure),
          .QuestId = reader.ShortId(RoomKeys::QuestId),
          .Seed = reader.ShortId(RoomKeys::Seed),
          .BattleId = reader.Get<std::string>(RoomKeys::BattleId),
          .Called = reader.Get<std::string>(RoomKeys::Called),
          .MasterAccountId = reader.LongId(RoomKeys::MasterAccountId),
          .LowerLimitRank = reader.Get<std::int32_t>(RoomKeys::LowerLimitRank).value_or(ArenaSetting::DefaultLowerLimitRank)};
}

RoomInfo RoomInfo::Current() { return Of(Engine::RoomService::Get().RoomProperties()); }

bool RoomInfo::Calls(std::uint64_t account) const {
  // With "12,34," the search runs in ",12,34,": account 34 is found as ",34,", but 3 is not, since
  // ",3," appears nowhere. Without a Called property everybody is called, with an empty one
  // nobody.
  return !Called || (',' + *Called).find(',' + std::to_string(account) + ',') != std::string::npos;
}

bool RoomInfo::Admits(int rank) const {
  // A room whose disclosure is missing or unreadable admits nobody.
  return Disclosure == DisclosureRangeType::Private || (Disclosure == DisclosureRangeType::Public && rank >= LowerLimitRank);
}

MemberInfo MemberInfo::Of(const Engine::RoomMember& member) {
  const PropertyReader reader(member.Properties());
  // A missing property compares unequal as well, so AccountId is then none too.
  const bool isHimself = reader.Get<std::string>(MemberKeys::AccountId) == member.AccountId();
  return {.AccountId = isHimself ? reader.LongId(MemberKeys::AccountId) : std::nullopt,
          .PartyId = reader.LongId(MemberKeys::PartyId),
          .Name = reader.Get<std::string>(MemberKeys::Name).value_or(""),
          .Progress = reader.UpTo(UserRoomProgressType::Result, MemberKeys::Progress),
          .IsReady = !Engine::RoomPlaces::IsResting(member) && reader.Get<bool>(MemberKeys::IsReady).value_or(false),
          .Rank = reader.Get<std::int32_t>(MemberKeys::Rank).value_or(0),
          .NowStamina = reader.Get<std::int32_t>(MemberKeys::NowStamina).value_or(0),
          .MaxStamina = reader.Get<std::int32_t>(MemberKeys::MaxStamina).value_or(0),
          .Leader = ReadLeader(reader)};
}

std::vector<MemberInfo> MemberInfo::Companions() {
  std::vector<MemberInfo> companions;
  for (const Engine::RoomMemberPtr& member : Engine::RoomService::Get().Members())
    if (MemberInfo info = Of(*member); info.IsComplete()) companions.push_back(std::move(info));
  return companions;
}

Protocol::PveNewSeedRequest CallToBattle() {
  Protocol::PveNewSeedRequest request{.QuestId = RoomInfo::Current().QuestId.value_or(0)};
  for (const MemberInfo& companion : MemberInfo::Companions()) {
    if (!companion.IsBack()) continue;
    // Companions returns only complete members, so both optionals hold a value here. The two lists
    // run in parallel: the same index means the same member.
    request.AccountIds.push_back(*companion.AccountId);
    request.UserPartyIds.push_back(*companion.PartyId);
  }
  return request;
}

Engine::PropertyTable OrderOf(const Protocol::PveNewSeedRequest& call, const Protocol::PveNewSeedResponse::PayloadData& drawn) {
  std::string called;
  // The comma behind the last account is needed too, as Calls looks for one on either side of the
  // number.
  for (const std::uint64_t account : call.AccountIds) called += std::to_string(account) + ',';
  // The seed is widened to 64 bits because ShortId, which reads it back, accepts no other type.
  return {{RoomKeys::Called, called}, {RoomKeys::Seed, std::int64_t{drawn.Seed}}, {RoomKeys::BattleId, drawn.Bid}};
}

void SetLocalProgress(UserRoomProgressType progress) {
  Engine::RoomService::Get().SetLocal({{MemberKeys::Progress, static_cast<std::uint8_t>(progress)}});
}

}  // namespace Radez::QV::Coop
