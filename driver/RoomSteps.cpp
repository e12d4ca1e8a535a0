// The other members of a room: residents of the server who do what the road says, over the hub in this process.
#include "driver/Road.h"
#include "engine/device/PhoneServices.h"
#include "engine/net/RoomHub.h"
#include "engine/net/RoomPlaces.h"
#include "game/app/links/SchemaController.h"
#include "game/battle/actors/CharacterSpawner.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/coop/RoomLine.h"
#include "game/coop/rooms/ArenaController.h"
#include "game/data/account/Users.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "protocol/api/Coop.h"
#include "server/friends/Friends.h"

namespace Radez::QV::Roads {
namespace {

namespace MemberKeys = Coop::MemberKeys;
namespace RoomKeys = Coop::RoomKeys;

// He says of himself what a game would. In a battle he keeps up with the player's loading, and his hero stands where he starts.
class ScriptedMember {
public:
  // Needs a player who is logged in, since the resident is looked up through that player's
  // account. If there is no such resident the constructor throws, and MemberOf's map keeps no
  // entry.
  ScriptedMember(Driver& driver, std::uint64_t account) : account(account), line(Coop::RoomLine::AddPeer(std::to_string(account))) {
    driver.LocalServer().AsPlayer(Models::Users::My()->AccountId, [&](Server::Call& call) {
      const auto resident = Server::OtherPlayer(call, account);
      if (!resident) throw Mishap("there is no such resident");
      Introduce(*resident);
    });
    // The callback holds this, so a member must never move; MemberOf builds him in place in a
    // std::map, whose nodes stay where they are.
    Engine::EveryFrame().Subscribe([this] { KeepUp(); }).AddTo(subscriptions);
  }

  Engine::RoomService& Line() const { return *line; }
  std::string Account() const { return std::to_string(account); }
  // From here on KeepUp no longer hands the master's role to the player during a battle.
  void KeepRole() { keepsRole = true; }
  void SetProgress(Coop::UserRoomProgressType progress) const {
    line->SetLocal({{MemberKeys::Progress, static_cast<std::uint8_t>(progress)}});
  }

private:
  using Phase = Battle::BattleManager::Phase;
  // Under this key a game tells the others its battle phase. KeepUp reads the player's and repeats
  // it as his own.
  static constexpr const char* phaseKey = "p";

  void Introduce(const Protocol::Battle::User& resident) const {
    using namespace MemberKeys;
    // The first hero is the leader, so a resident must have at least one.
    const Protocol::Battle::Hero& leader = resident.Heroes.front();
    const auto evolution = Models::HeroEvolutions::First<&Models::HeroEvolution::Id>(leader.HeroEvolutionId);
    // The integer types are spelled out because a property value is a variant that keeps the type
    // it was given, and readers ask for one type. The stamina follows the rank: rank 10 shows 30
    // of 40.
    line->SetLocal({{AccountId, Account()},
                    {Name, resident.Name},
                    {Rank, std::int32_t{resident.Rank}},
                    {IsReady, false},
                    {NowStamina, 20 + resident.Rank},
                    {MaxStamina, 30 + resident.Rank},
                    {PartyId, std::string("1")},
                    {LeaderLevel, std::int32_t{leader.Level}},
                    {LeaderElement, evolution->Hero()->ElementType},
                    {LeaderJob, evolution->Hero()->JobType},
                    {LeaderRarity, evolution->Rarity()},
                    {LeaderEvolutionId, std::int64_t{leader.HeroEvolutionId}},
                    {WeaponEvolutionId, std::int64_t{leader.Weapon.EquipEvolutionId}}});
    SetProgress(Coop::UserRoomProgressType::Waiting);
  }

  // Runs at every frame. In a room he sees to it that the master's account is named; in a battle
  // he also gives the role away and goes through each new phase of the player once.
  void KeepUp() const {
    // The comparison keeps him from sending the same property again at every frame.
    if (line->InRoom() && line->LocalMember()->IsMaster() && line->GetRoom<std::string>(RoomKeys::MasterAccountId) != Account())
      line->SetRoom({{RoomKeys::MasterAccountId, Account()}});
    if (!line->InRoom() || !Battle::BattleManager::Instance()) return;
    if (!keepsRole && line->LocalMember()->IsMaster()) LeaveRoleToPlayer();
    // RoomService::Get() is the player's side, and line is his own; the two must not be mixed up
    // here.
    const auto phase = Engine::RoomService::Get().LocalMember()->Get<std::int32_t>(phaseKey);
    // Nothing to do while the player has told no phase, or the one he has repeated already.
    if (!phase || phase == line->LocalMember()->Get<std::int32_t>(phaseKey)) return;
    if (static_cast<Phase>(*phase) == Phase::Loading) {
      // When the room's order does not call him he leaves, and neither enters the battle nor
      // repeats the phase.
      if (!Coop::RoomInfo::Of(line->RoomProperties()).Calls(account)) return line->LeaveRoom();
      EnterBattle();
    }
    if (static_cast<Phase>(*phase) == Phase::Spawning) SpawnHero();
    // Comes last, so that the others see him in a phase only when he has done what belongs to it.
    // It also makes the check above stop him from spawning twice.
    line->SetLocal({{phaseKey, *phase}});
  }

  // The enemies are the master's, and only a real game can move them.
  void LeaveRoleToPlayer() const {
    // Looks for the player among the others on his own line. If the player is away or resting,
    // nothing happens, he stays master, and the next frame tries again.
    for (const Engine::RoomMemberPtr& other : line->OtherMembers())
      if (other->AccountId() == Engine::RoomService::Get().LocalMember()->AccountId() && !Engine::RoomPlaces::IsResting(*other, *line))
        line->SetMaster(other);
  }

  void EnterBattle() const {
    SetProgress(Coop::UserRoomProgressType::Playing);
    // The player's own BattleManager lends its view number as the address of the call, which works
    // because both sides live in this process.
    const int battle = Battle::BattleManager::Instance()->GetComponent<Engine::NetworkView>()->Id();
    // 1.0 is the full progress: he has nothing to load and reports himself done at once.
    line->Call(battle, "SyncLoadingProgressRPC", Engine::RpcTarget::Others, {Models::Battle::AccountBytes(account), 1.0f});
  }

  // The game makes its copy; his own would stand in the same world.
  void SpawnHero() const {
    // The actor is made only for its network view, through which the call goes out; it may
    // therefore be destroyed after the call and not before.
    const Ref<SceneObject> own = line->Create(CharacterControllers::CharacterSpawner::ActorPrefabName, vec3(0));
    own->GetComponent<Engine::NetworkView>()->Call("SetupAllyRPC", Engine::RpcTarget::Others, Models::Battle::AccountBytes(account));
    Engine::Destroy(own);
  }

  std::uint64_t account;
  bool keepsRole = false;
  // His own connection to the hub, apart from the player's.
  std::shared_ptr<Engine::RoomService> line;
  // Declared after the line, so it is destroyed before it, and KeepUp does not outlive the line
  // that it uses.
  Subscriptions subscriptions;
};

// Member 3 is the account 900000003. He is made when a road first names him, and later steps get
// the same one.
ScriptedMember& MemberOf(Driver& driver, double number) {
  constexpr std::uint64_t beforeFirstResident = 900'000'000;
  const std::uint64_t account = beforeFirstResident + static_cast<std::uint64_t>(number);
  return Engine::Single<std::map<std::uint64_t, ScriptedMember>>().try_emplace(account, driver, account).first->second;
}

void AwaitEntry(Driver& driver, const ScriptedMember& member) {
  driver.WaitUntil("his entry", [&] { return member.Line().InRoom(); });
}

// "opens 501001 123456", "opens 501001 123456 12": with a rank it is open to all from that rank on.
void OpenRoom(Driver& driver, ScriptedMember& member, const Words& words) {
  using namespace RoomKeys;
  using enum Coop::DisclosureRangeType;
  member.Line().SetLocal({{MemberKeys::IsReady, true}});
  // The words are quest, room name and, if given, the lowest rank. Without a rank the room is
  // private and the limit is 1.
  member.Line().CreateRoom(words[1],
                           {.Properties = {{Mode, static_cast<std::uint8_t>(Coop::ArenaModeType::PvE)},
                                           {MasterAccountId, member.Account()},
                                           {QuestId, static_cast<std::int64_t>(words.Number(0))},
                                           {Disclosure, static_cast<std::uint8_t>(words.Count() > 2 ? Public : Private)},
                                           {LowerLimitRank, static_cast<std::int32_t>(words.Number(2, 1))}},
                            .LobbyProperties = {Mode, Disclosure, QuestId, LowerLimitRank}},
                           "PvE");
  AwaitEntry(driver, member);
}

// A resident cannot ask the server for a seed: the player draws it for him.
void OrderStart(Driver& driver, ScriptedMember& member, const Words&) {
  const Protocol::PveNewSeedRequest call = Coop::CallToBattle();
  const auto drawn = driver.Ask(call).Payload;
  const std::int64_t seed = drawn.Seed;
  // Closed before the order is given, so that nobody enters between the order and the start.
  member.Line().SetOpen(false);
  // The order is put into the room before the call that starts the battle, so those who are called
  // can find it there.
  member.Line().SetRoom(Coop::OrderOf(call, drawn));
  // Needs a standing ArenaController: the player must be in the arena when this step is gone.
  const int view = Coop::ArenaController::Instance()->GetComponent<Engine::NetworkView>()->Id();
  member.Line().Call(view, "StartBattleRPC", Engine::RpcTarget::AllInOrder, {seed, drawn.Bid});
}

// Bools count as arithmetic and become "1" or "0", which is why "sees open 0" is written so. What
// is neither text nor number becomes an empty text.
std::string TextOf(const Engine::PropertyValue& value) {
  return std::visit(
      []<class T>(const T& held) -> std::string {
        if constexpr (std::is_same_v<T, std::string>)
          return held;
        else if constexpr (std::is_arithmetic_v<T>)
          return std::to_string(held);
        else
          return {};
      },
      value);
}

// "sees C3 12": in the room's properties, or the player's. "sees open 0": whether anybody may still come.
void ExpectSeen(Driver& driver, ScriptedMember& member, const Words& words) {
  driver.WaitUntil("that value", [&] {
    // A fresh copy at every try, so that changes are noticed while waiting. Whether the room is
    // open is an option and no property, hence it is added by hand. The insert below does not
    // overwrite, so the room's value wins when the player has the same key.
    Engine::PropertyTable seen = member.Line().RoomProperties();
    seen["open"] = member.Line().Options().IsOpen;
    for (const Engine::RoomMemberPtr& other : member.Line().OtherMembers())
      if (other->AccountId() == Engine::RoomService::Get().LocalMember()->AccountId())
        seen.insert(other->Properties().begin(), other->Properties().end());
    return seen.contains(words[0]) && TextOf(seen[words[0]]) == words.Text(1);
  });
}

using Deed = void (*)(Driver&, ScriptedMember&, const Words&);
const std::map<std::string, Deed> deeds{
    {"opens", OpenRoom},
    {"comes",
     [](Driver& driver, ScriptedMember& member, const Words& words) {
       // Takes back a readiness that he may still have from an earlier room, before anybody in the
       // new one sees him.
       member.Line().SetLocal({{MemberKeys::IsReady, false}});
       // Without a name he comes to the room in which the player is now.
       member.Line().JoinRoom(words.Count() > 0 ? words[0] : Engine::RoomService::Get().RoomName());
       AwaitEntry(driver, member);
     }},
    {"ready",
     [](Driver&, ScriptedMember& member, const Words&) {
       member.Line().SetLocal({{MemberKeys::IsReady, true}});
     }},
    {"starts", OrderStart},
    {"closes",
     [](Driver&, ScriptedMember& member, const Words&) {
       member.Line().SetOpen(false);
       member.Line().SetVisible(false);
     }},
    {"idles", [](Driver&, ScriptedMember& member, const Words&) { member.KeepRole(); }},
    {"returns", [](Driver&, ScriptedMember& member, const Words&) { member.SetProgress(Coop::UserRoomProgressType::Waiting); }},
    {"leaves", [](Driver&, ScriptedMember& member, const Words&) { member.Line().LeaveRoom(); }},
    {"vanishes", [](Driver&, ScriptedMember& member, const Words&) { Coop::RoomLine::Hub().Mute(member.Account()); }},
    {"says",
     [](Driver&, ScriptedMember& member, const Words& words) {
       // "says C3 12" sends an integer. In quotes, "12" is no number to the parser and goes out as
       // a text.
       const auto number = Engine::Parse<std::int64_t>(words[1]);
       member.Line().SetLocal({{words[0], number ? Engine::PropertyValue(*number) : words.Text(1)}});
     }},
    {"sees", ExpectSeen},
};

// In "member 1 comes 123456" the deed gets only what follows it. The deed is looked up before the
// member is made, so a misspelt one brings nobody into being.
const Step member("member", [](Driver& driver, const Words& words) {
  const auto deed = deeds.find(words[1]);
  if (deed == deeds.end()) throw Mishap("no member does that");
  deed->second(driver, MemberOf(driver, words.Number(0)), words.From(2));
  driver.Frames(4);  // until the game has heard of it
});

// As `./play --link` does with the link that was copied last.
const Step invitation("invitation", [](Driver& driver, const Words&) {
  if (!UriSchema::FollowSharedLink(Engine::Clipboard::LastCopied())) throw Mishap("no link has been copied");
  driver.Frames();
});

const Step line("line", [](Driver& driver, const Words& words) {
  const std::string& account = Engine::RoomService::Get().LocalMember()->AccountId();
  // Any word other than "breaks" mends the line.
  words.Says(0, "breaks") ? Coop::RoomLine::Hub().BreakLine(account) : Coop::RoomLine::Hub().MendLine(account);
  driver.Frames();
});

// Here the player's side disconnects by itself, whereas the step above works on the hub.
const Step hangUp("hang-up", [](Driver&, const Words&) { Engine::RoomService::Get().Disconnect(); });

}  // namespace
}  // namespace Radez::QV::Roads
