/*
 * Passes loading progress, clock, end and treasures between the clients, and counts statistics
 * from the scene's events. The Sync methods decide whether this client may speak and call through
 * the view; most of their RPC counterparts check the sender again before they change state or
 * publish an event. The clock and the win belong to the room's master, while a loss is sent by the
 * player it concerns. A win needs both isWonHere and mastership, so TellResult is tried whenever
 * either is gained. OnCreated must have set the view before anything is sent.
 */
#include "game/battle/runtime/BattleSynchronizer.h"

#include "engine/data/Log.h"
#include "engine/maths/Rounding.h"
#include "engine/net/RoomMoments.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/EventReceiver.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/coop/RoomLine.h"
#include "game/data/battle/BattleRecords.h"
#include "game/foundation/objects/SceneSingle.h"
#include "game/foundation/time/FrameRate.h"
#include "game/world/gimmicks/Targets.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Battle {
namespace {

using Engine::RpcTarget;
using Maps::MapResult;

bool IsRoomMaster() { return Engine::RoomService::Get().LocalMember()->IsMaster(); }

// Negative values become 0 before the cast; otherwise -1 would turn into 4294967295 and stay the
// record for good.
void KeepLarger(std::uint32_t& record, std::int32_t value) { record = std::max(record, static_cast<std::uint32_t>(std::max(value, 0))); }

// The number, or the nearest that the type has.
template <std::integral To>
To Clamped(std::int64_t number) {
  // For a 16-bit unsigned type 70000 gives 65535 and -5 gives 0. The 64-bit parameter takes signed
  // and unsigned 32-bit numbers alike without loss.
  return static_cast<To>(std::clamp<std::int64_t>(number, std::numeric_limits<To>::min(), std::numeric_limits<To>::max()));
}

void SyncDamageDealtAmountRPC(Actor& attacker, std::int32_t damage) {
  if (const auto synchronizer = BattleSynchronizer::Instance()) synchronizer->SyncDamageDealtAmount(attacker.UserAccountId(), damage);
}

}  // namespace

// Asked by who has been away, for each actor: he does not know what they play.
void TellMotionRPC(Actor& actor) {
  // The question goes to all other clients, but only the actor's owner answers, so one reply comes
  // back for each actor.
  if (actor.IsSetUp() && actor.IsMine())
    actor.View()->Call("PlayRPC", RpcTarget::Others, static_cast<std::uint8_t>(actor.CurrentAnimation()));
}

void AskForMotions() {
  for (const Ref<Engine::NetworkView>& view : Engine::NetworkView::All())
    if (view && !view->IsMine() && ActorCalls::ActorOf(view->Host())) view->Call("TellMotionRPC", RpcTarget::Others);
}

ACTOR_ANSWERS(Owner, SyncDamageDealtAmountRPC)
ACTOR_ANSWERS(Anybody, TellMotionRPC)
OF_THE_MOMENT("TellMotionRPC")
REGISTER(BattleSynchronizer)
REMOTE_CALLS(BattleSynchronizer, SyncLoadingProgressRPC, SyncTimeRPC, SyncFinishMapRPC, SyncBattleResultRPC, SyncOpenTreasureRPC)

Ref<BattleSynchronizer> BattleSynchronizer::Instance() { return SceneSingle<BattleSynchronizer>(); }

void BattleSynchronizer::OnCreated() {
  SceneSingle<BattleSynchronizer>() = this;
  view = GetComponent<Engine::NetworkView>();
}

void BattleSynchronizer::OnStarted() {
  CountStatistics();
  // The first value is passed over, so the question goes out only when the line is later reported
  // up again and the room is still there.
  Coop::RoomLine::Reconnecting()
      .Skip(1)
      .Where([](bool isDown) { return !isDown && Engine::RoomService::Get().InRoom(); })
      .Subscribe([] { AskForMotions(); })
      .AddTo(this);
  // The last master may have gone between the last blow and his word.
  Postman::SceneBroker().Receive<Events::Battle::BecameRoomMaster>().Subscribe([this] { TellResult(); }).AddTo(this);
}

// --- Loading ---

void BattleSynchronizer::SyncLoadingProgress(std::uint64_t accountId, float progress) {
  // An unknown account counts as 0. Only a larger value is sent, so after 0.35 a 0.2 from the
  // start of the next stage is dropped and the gauge does not fall back.
  const float* known = loadingProgress.Find(accountId);
  if (progress > (known ? *known : 0))
    view->Call("SyncLoadingProgressRPC", RpcTarget::All, Models::Battle::AccountBytes(accountId), progress);
}

void BattleSynchronizer::SyncLoadingProgressRPC(const Engine::Bytes& accountId, float progress, const Engine::RoomMember& sender) {
  const auto account = Models::Battle::AccountOf(accountId);
  // A remote sender may report only for the account he is in the room with.
  const bool isHis = account && (sender.IsLocal() || sender.AccountId() == std::to_string(*account));
  // A value that is not a number fails both comparisons and is dropped as well.
  if (isHis && progress >= 0 && progress <= 1) loadingProgress.Set(*account, progress);
}

// --- The clock ---

void BattleSynchronizer::ResetTime() {
  // The others keep their time until the master's zero reaches them through SyncTime.
  if (!IsRoomMaster()) return;
  currentTime = 0;
  SyncTime();
}

void BattleSynchronizer::UpdateTime() {
  // Real frame time multiplied by the quest's scale: at scale 0.5 a frame of 0.02 seconds adds
  // 0.01, and at 0 the clock stands.
  currentTime += TimeManagements::DeltaTime::Unscaled() * TimeManagements::TimeScales::Quest()->Value();
}

void BattleSynchronizer::SyncTime() {
  if (IsRoomMaster()) view->Call("SyncTimeRPC", RpcTarget::Others, currentTime);
}

void BattleSynchronizer::SyncTimeRPC(float time, const Engine::RoomMember& sender) {
  // The value is taken as it comes, so a client that ran ahead jumps back: the battle's time need
  // not always grow.
  if (sender.IsMaster() && std::isfinite(time) && time >= 0) currentTime = time;
}

// --- Statistics ---

void BattleSynchronizer::CountStatistics() {
  namespace Told = Events::Battle;
  using Is = ActorExtentions;
  // The message type is deduced from the std::function, which is why each lambda below is wrapped
  // in one. The subscriptions end with this component.
  const auto on = [this]<class Message>(std::function<void(const Message&)> count) {
    Postman::SceneBroker().Receive<Message>().Subscribe(std::move(count)).AddTo(this);
  };
  on(std::function([this](const Told::EnemyDamaged& damaged) {
    const ActorControllers::HitResult& result = damaged.HitResult();
    const Ref<Actor> attacker = result.Hit.Attacker();
    if (!Is::IsPlayerCharacter(attacker)) return;
    KeepLarger(statistics.MaxDamage, result.TotalDamage());
    KeepLarger(statistics.MaxBlast, result.Blast);
    KeepLarger(statistics.MaxSmash, result.Smash);
    // Sent to all, this client included, so that everybody's totals by account grow, while the
    // records above stay with this client.
    attacker->View()->Call("SyncDamageDealtAmountRPC", RpcTarget::All, result.TotalDamage());
    if (damaged.WasAlive() && result.SmashScale == SmashScale::Smash3) ++statistics.KnockoutEnemyCountBySmash;
  }));
  on(std::function([this](const Told::AllyDamaged& damaged) {
    if (!Is::IsEnemy(damaged.HitResult().Hit.Attacker())) return;
    ++statistics.DamageTakenCount;
    KeepLarger(statistics.MaxDamageTaken, damaged.HitResult().TotalDamage());
  }));
  // The check gives a bool, which adds 1 or 0.
  on(std::function(
      [this](const Told::OnStartActiveSkill& cast) { statistics.UseActiveSkillCount += Is::IsPlayerCharacter(cast.Actor()); }));
  on(std::function(
      [this](const Told::OnMemberChanged& change) { statistics.MemberChangeCount += Is::IsPlayerCharacter(change.ChangedActor()); }));
  on(std::function([this](const Told::Knockout& knockout) {
    statistics.KnockoutCharacterNum += Is::IsAlly(knockout.Actor());
    if (!Is::IsEnemy(knockout.Actor())) return;
    ++statistics.KnockoutEnemyCount;
    statistics.KnockoutEnemyCountBySmash += QV::IsSmash(knockout.Actor()->CurrentAnimation());
  }));
  on(std::function([this](const Told::OnContinued&) {
    statistics.KnockoutCharacterNum = 0;
    ++statistics.ContinueCount;
  }));
}

void BattleSynchronizer::SyncDamageDealtAmount(std::uint64_t accountId, std::int32_t damage) {
  std::uint32_t& total = statistics.AccountTotalDamages[accountId];
  // Summed in 64 bits and then cut to the type's range: 4294967000 plus 500 stays at 4294967295
  // instead of wrapping round to a small number. Negative damage adds nothing.
  total = Clamped<std::uint32_t>(std::int64_t{total} + std::max(damage, 0));
}

// --- The end ---

void BattleSynchronizer::SyncFinishMap(MapResult result, bool canContinue, const std::string& text) {
  if (result != MapResult::Win) {
    view->Call("SyncFinishMapRPC", RpcTarget::All, static_cast<std::int32_t>(result), canContinue, BattleManager::MyAccountBytes(), text);
  } else {
    isWonHere = true;
    TellResult();
  }
}

void BattleSynchronizer::TellResult() {
  // hasResult is set by the RPC, which also comes back to the sender, so a master who takes over
  // later does not tell a result that has already arrived.
  if (!isWonHere || hasResult || !IsRoomMaster()) return;
  const BattleResult& yield = Environment::Instance().Drops().Result();
  const std::vector<std::int32_t> treasures(yield.TreasureSourceIDs.begin(), yield.TreasureSourceIDs.end());
  // Whole seconds, rounded down: 95.7 is told as 95.
  const std::int32_t clearTime = Engine::Floor<std::uint16_t>(currentTime);
  view->Call("SyncBattleResultRPC", RpcTarget::All, Clamped<std::int32_t>(yield.Gold), Clamped<std::int32_t>(yield.Mana), treasures,
             clearTime);
}

// Nobody gives up for somebody else, and nobody wins this way.
void BattleSynchronizer::SyncFinishMapRPC(std::int32_t result, bool canContinue, const Engine::Bytes& accountId, const std::string& text,
                                          const Engine::RoomMember& sender) {
  const auto kind = static_cast<MapResult>(result);
  // Also stops numbers that are no MapResult at all, since the cast above lets any number through.
  if (kind != MapResult::None && kind != MapResult::Lose && kind != MapResult::Retire) return;
  const auto& finish = Events::Maps::MapFinish::Get(kind, canContinue, accountId, text);
  // What others send is published unless it names this player; his own end comes only from his own
  // client.
  if (sender.IsLocal() || !finish.IsMine()) finish.PublishScene();
}

void BattleSynchronizer::SyncBattleResultRPC(std::int32_t gold, std::int32_t mana, const std::vector<std::int32_t>& treasureSourceIds,
                                             std::int32_t clearTime, const Engine::RoomMember& sender) {
  // The sender is checked first, so a call from somebody else does not use up the one result that
  // is accepted.
  if (!sender.IsMaster() || std::exchange(hasResult, true)) return;
  // The numbers travel signed and are fitted to the unsigned fields: gold of -5 becomes 0, a clear
  // time of 70000 becomes 65535. Treasure ids that do not fit are left out.
  BattleResult yield{
      .Gold = Clamped<std::uint32_t>(gold), .Mana = Clamped<std::uint32_t>(mana), .ClearTime = Clamped<std::uint16_t>(clearTime)};
  for (const std::int32_t id : treasureSourceIds)
    if (std::in_range<std::uint16_t>(id)) yield.TreasureSourceIDs.push_back(static_cast<std::uint16_t>(id));
  // Any number that had to be changed or dropped shows up here. It is only logged, and the win
  // still counts.
  if (gold < 0 || mana < 0 || yield.ClearTime != clearTime || yield.TreasureSourceIDs.size() != treasureSourceIds.size())
    Engine::Log::Warn("The master's result of the battle holds numbers that cannot be");
  // The yield is stored before MapFinish is published, so that whoever hears of the win can
  // already read it.
  Environment::Instance().Drops().SyncDropResult(std::move(yield));
  Events::Maps::MapFinish::Get(MapResult::Win, false, {}, "").PublishScene();
}

// --- Treasures ---

void BattleSynchronizer::SyncOpenTreasure(const Ref<Actor>& opener, std::int32_t gimmickId) {
  // Only the opener's own client sends, so one opening makes one call. The treasure is not opened
  // here but in the RPC.
  if (opener && opener->IsMine()) view->Call("SyncOpenTreasureRPC", RpcTarget::AllInOrder, gimmickId);
}

void BattleSynchronizer::SyncOpenTreasureRPC(std::int32_t gimmickId) {
  using namespace Maps::Gimmicks;
  // An id that belongs to no treasure on this client does nothing.
  if (const auto treasure = GimmickBuilder::Find<GimmickBehaviorTreasure>(gimmickId)) treasure->OpenTreasure();
}

}  // namespace Radez::QV::Battle
