/*
 * Keeps what the other members of a room read about the player in step with his account, party and
 * stamina. The methods gather values from the game's tables and hand them to Publish, which merges
 * them into one table and passes that to the room service. MemberInfo::Of and ReadLeader read them
 * back by exact type, so the type of a value written here is as much a part of the protocol as its
 * key.
 */
#include "game/coop/rooms/ArenaPlayer.h"

#include "game/data/account/StaminaManager.h"
#include "game/data/account/Users.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"

namespace Radez::QV::Coop {

// A key in changes replaces its earlier value; keys that are not in it keep theirs.
void ArenaPlayer::Publish(const Engine::PropertyTable& changes) {
  for (const auto& [key, value] : changes) playerProperties[key] = value;
  Engine::RoomService::Get().SetLocal(playerProperties);
}

void ArenaPlayer::ResetPlayer() {
  if (Engine::RoomService::Get().InRoom()) return;
  const auto account = Models::Users::My();
  Publish({{MemberKeys::AccountId, std::to_string(account->AccountId)},
           {MemberKeys::IsReady, false},
           {MemberKeys::Rank, std::int32_t{account->Rank}}});
  ChangeUserRoomProgress(UserRoomProgressType::Waiting);
  RefreshUserStamina();
  RefreshUserName();
  ChangeParty(*Models::UserParties::GetDefaultParty());
}

void ArenaPlayer::ChangeParty(const Models::UserParty& party) {
  using namespace MemberKeys;
  const Models::RowPtr<Models::UserHero> leader = party.LeaderHero();
  // Either the slot or the equipment in it may be none; both cases are published as 0.
  const Models::RowPtr<Models::UserPartyHeroEquip> weapon = party.LeaderPartyHero()->Weapon();
  // The braces and casts pick the type that ReadLeader asks for: a level written as a byte would
  // read as missing, and the whole leader with it.
  Publish({{PartyId, std::to_string(party.Id)},
           {LeaderLevel, std::int32_t{leader->Level}},
           {LeaderElement, std::uint8_t{leader->Hero()->ElementType}},
           {LeaderJob, std::uint8_t{leader->Hero()->JobType}},
           {LeaderRarity, static_cast<std::int32_t>(leader->Rarity())},
           {LeaderEvolutionId, std::int64_t{leader->HeroEvolutionId}},
           {WeaponEvolutionId, std::int64_t{weapon && weapon->UserEquip() ? weapon->UserEquip()->EquipEvolutionId : 0}}});
}

void ArenaPlayer::RefreshUserName() {
  // Without a profile the name published last stays.
  if (const auto profile = Models::UserProfiles::My()) Publish({{MemberKeys::Name, std::string(profile->Name)}});
}

void ArenaPlayer::RefreshUserStamina() {
  const Stamina::StaminaManager& stamina = Stamina::StaminaManager::Instance();
  Publish({{MemberKeys::NowStamina, std::int32_t{stamina.NowStamina().Value()}},
           {MemberKeys::MaxStamina, std::int32_t{stamina.MaxStamina().Value()}}});
}

// A resting member reads as not ready whatever he wrote, so the switch then sets true.
void ArenaPlayer::SwitchReadyStatus() { SetReady(!MemberInfo::Of(*Engine::RoomService::Get().LocalMember()).IsReady); }
void ArenaPlayer::SetReady(bool isReady) { Publish({{MemberKeys::IsReady, isReady}}); }

void ArenaPlayer::ChangeUserRoomProgress(UserRoomProgressType progressType) {
  Publish({{MemberKeys::Progress, static_cast<std::uint8_t>(progressType)}});
}

}  // namespace Radez::QV::Coop
