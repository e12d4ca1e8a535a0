#pragma once
// The run of a quest and who takes part in it.
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Protocol::Battle {

struct Treasure {
  FIELDS(Treasure, (std::uint16_t, TreasureSourceId), (std::vector<std::uint8_t>, DisplayTypes))
};
struct Status {
  FIELDS(Status, (std::int32_t, Hp), (std::int32_t, Attack), (std::int32_t, Defense), (std::int32_t, Blast), (std::int32_t, Smash),
         (float, CriticalRate), (float, CriticalDamage), (std::int32_t, CooltimeReduction), (float, BlastDurability), (float, BlastResist),
         (float, SmashResist), (float, CooltimeOnAttack))
};
struct Equip {
  FIELDS(Equip, (std::uint32_t, EquipEvolutionId), (std::uint16_t, Level), (std::uint16_t, AwakeningLevel), (Status, EquipStatus),
         (std::uint32_t, SelectedEquipSkinId))
};
// The game's own records know more than they carry, and hold each other: so these take what they hold as a parameter.
template <class Equip>
struct HeroWith {
  FIELDS(HeroWith, (std::uint32_t, HeroEvolutionId), (std::uint16_t, Level), (std::uint16_t, AwakeningLevel), (Status, NormalStatus),
         (Status, AwakeningStatus), (Equip, Weapon), (std::vector<Equip>, Accessories), (Status, TownStatus),
         (std::uint16_t, SelectedHeroSkinId))
};
template <class Hero>
struct UserWith {
  FIELDS(UserWith, (std::uint64_t, AccountId), (std::string, Name), (std::uint8_t, TeamNo), (std::vector<Hero>, Heroes),
         (std::uint32_t, lastLoginedAt), (std::uint8_t, FollowType), (std::uint16_t, AvailableTime), (std::optional<std::string>, Comment),
         (std::uint32_t, followedAt), (std::uint16_t, Rank))
};
template <class User>
struct QuestWith {
  FIELDS(QuestWith, (std::uint64_t, Seed), (std::uint32_t, QuestId), (std::uint16_t, ThemeNo), (std::uint16_t, GeographyNo),
         (std::uint16_t, GraphicNo), (std::uint8_t, SituationNo), (std::uint8_t, TimezoneNo), (std::uint8_t, Difficulty),
         (std::uint8_t, MyIndex), (std::vector<User>, Users), (std::optional<User>, Helper),
         (std::optional<std::vector<Treasure>>, Treasures), (Engine::Bytes, Digest))
};
using Hero = HeroWith<Equip>;
using User = UserWith<Hero>;
using Quest = QuestWith<User>;

// What the player and somebody else are to each other.
enum class FollowType : std::uint8_t { NotFollow = 1, Follow, Followed, MutualFollow, CantFollow };

}  // namespace Radez::QV::Protocol::Battle
