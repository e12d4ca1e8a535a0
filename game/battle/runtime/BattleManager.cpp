/*
 * Takes a battle from its setup to the moment enemies begin to come. StartBattle stores quest and
 * setup in one shared record, picks the room, sets the difficulty and starts StartLoad. That
 * routine loads the data, then walks through the phases, telling each to the room and stopping at
 * three barriers until the other members have told theirs. Only behind the last barrier do the
 * clock, the enemy loop and the watchers for the end start. The quest stays in the record when the
 * component goes, while the setup is dropped.
 */
#include "game/battle/runtime/BattleManager.h"

#include "engine/core/Clock.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/net/RoomPlaces.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/CharacterSpawner.h"
#include "game/battle/actors/PoolManager.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/hud/plates/DamageUI.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/RuntimeTuning.h"
#include "game/battle/setup/DataBridge.h"
#include "game/battle/setup/DevelopmentSetup.h"
#include "game/battle/skills/SkillHolder.h"
#include "game/coop/RoomLine.h"
#include "game/data/account/Users.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/UserQuests.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/objects/SceneSingle.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "game/world/ai/ActorSpawnSettings.h"
#include "game/world/maps/Difficulty.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/pickups/ItemSpawner.h"

namespace Radez::QV::Battle {
namespace {

using Engine::RoomService;

constexpr const char* phaseKey = "p";
constexpr const char* offlineRoomName = "offlineroom";
constexpr Seconds afterPhaseChange{0.1};  // for the others to hear of it
constexpr Seconds clockBroadcastPeriod{10};
constexpr float shareOfScenes = 0.35f;  // of the loading gauge
// Seconds of real time since StartLoad began: one allowance for all three barriers together, not
// one for each.
constexpr double longestLoading = 180;  // that the others wait for

// Held outside the component, so that the static getters can answer while no BattleManager exists.
// Quest is null until the first StartBattle.
struct RunningBattle {
  QuestDataPtr Quest;
  BattleSetupPtr Setup;
  bool IsStandAlone = false;
};

RunningBattle& Running() { return Engine::Single<RunningBattle>(); }

// The phase travels as its plain number, and AreOtherPlayersReached reads it back under the same
// key and type.
void TellPhase(BattleManager::Phase phase) { RoomService::Get().SetLocal({{phaseKey, static_cast<std::int32_t>(phase)}}); }

// Gives the beat for the enemy queue. Counted in seconds, it runs on the quest's scheduler instead
// of real time; a mode that is neither Seconds nor Frames beats every frame.
Observable<Unit> SpawnTicks(const Adjusters::ActorSpawnSettings::EnemyCommonSettings& pace) {
  using Settings = Adjusters::ActorSpawnSettings;
  switch (pace.UpdateMode) {
    case Settings::PaceMode::Seconds:
      return Engine::Interval(Seconds(pace.UpdateSeconds), &TimeManagements::VirtualTimeScaleSchedulers::Quest()).AsUnit();
    case Settings::PaceMode::Frames:
      // A count of 0 or less becomes 1, which is every frame.
      return Engine::EveryFrames(std::max(pace.UpdateFrameCount, 1), static_cast<Engine::FrameKind>(pace.UpdateFrameType));
  }
  return Engine::EveryFrame();
}

}  // namespace

REGISTER(BattleManager)

// --- Which battle it is ---

Ref<BattleManager> BattleManager::Instance() { return SceneSingle<BattleManager>(); }
const QuestDataPtr& BattleManager::QuestData() { return Running().Quest; }
const BattleSetupPtr& BattleManager::BattleSetupController() { return Running().Setup; }
bool BattleManager::IsStandAlone() { return Running().IsStandAlone; }
// Told by the setup's type. A null setup casts to null, so the answer is false before StartBattle
// and after OnDestroyed.
bool BattleManager::IsTutorial() { return dynamic_cast<const BattleSetupControllerOnTutorial*>(Running().Setup.get()) != nullptr; }

BattleMode BattleManager::Mode() {
  if (!QuestData()) return BattleMode::Unknown;
  // The tutorial is solo whatever type its quest has, so it is asked first.
  if (IsTutorial() || QuestData()->TargetQuest()->IsMatchQuestType(Protocol::QuestType::Battle)) return BattleMode::Solo;
  return QuestData()->TargetQuest()->IsMatchQuestType(Protocol::QuestType::Pve) ? BattleMode::Coop : BattleMode::Unknown;
}

bool BattleManager::IsClearedOrCompletedQuest() {
  const auto record = QuestData() ? QuestData()->TargetQuest()->UserQuests().First() : nullptr;
  return record && (record->IsMatchStatus(Protocol::QuestStatus::Cleared) || record->IsMatchStatus(Protocol::QuestStatus::Completed));
}

float BattleManager::BattleTime() {
  const Ref<BattleSynchronizer> clock = BattleSynchronizer::Instance();
  return clock ? clock->CurrentTime() : 0;
}

// Counts the users with a smaller id, so all clients reach the same numbers without exchanging
// them: of the accounts 30, 10 and 20, number 20 gets 1 and number 10 gets 0. A solo player and an
// unknown account get 0 too.
std::int32_t BattleManager::GetMemberCode(std::uint64_t accountId) {
  // IsSoloOrUnknown comes first because it is also true without a quest, and QuestData() may then
  // not be dereferenced.
  if (IsSoloOrUnknown() || !QuestData()->Get(accountId)) return 0;
  const auto comesBefore = [accountId](const Models::Battle::User& user) { return user.AccountId < accountId; };
  return static_cast<std::int32_t>(std::ranges::count_if(QuestData()->Users, comesBefore));
}

Engine::Bytes BattleManager::MyAccountBytes() { return QuestData() ? QuestData()->My().AccoutIDBytes() : Engine::Bytes(); }

// --- Its life ---

void BattleManager::OnCreated() {
  SceneSingle<BattleManager>() = this;
  // It must hear of an actor before those who ask it about him.
  Environment::Instance();
}

void BattleManager::OnDestroyed() {
  Running().Setup = nullptr;
  // The scene may go in the middle of loading, before StartLoad has come to release them.
  Engine::RoomPlaces::HoldObjects(false);
  TellPhase(Phase::Loading);  // in the next battle nobody takes this one's for it
}

void BattleManager::StartBattle(BattleSetupPtr setup) {
  if (!setup) setup = std::make_shared<BattleSetupControllerOnDevelopment>(developmentAssets);
  // Must be filled before the lines below, since the difficulty and StartLoad read the quest from
  // here. A development setup that the caller passes himself counts as stand-alone too.
  Running() = {.Quest = setup->Quest(),
               .Setup = setup,
               .IsStandAlone = std::dynamic_pointer_cast<BattleSetupControllerOnDevelopment>(setup) != nullptr};
  ChooseRoom();
  Maps::DifficultyManager::ChangeTo(QuestData()->Difficulty);
  StartLoad();
}

// Who is alone needs no line, also when the others have only just left.
void BattleManager::ChooseRoom() {
  RoomService& rooms = RoomService::Get();
  const bool isAlone = rooms.OtherMembers().empty();
  if (isAlone) {
    // The real room is left before the switch to offline. The offline room then has no other
    // members, so the barriers in StartLoad find nobody to wait for.
    if (rooms.InRoom()) rooms.Disconnect();
    rooms.SetOffline(true);
    rooms.JoinRoom(offlineRoomName);
  }
  // Settled once, by who is there at the start; StartLoad reads it for holding objects, for its
  // patience and for the check on a broken line.
  Environment::Instance().SetMultiPlay(!isAlone);
}

// --- Loading ---

// Three times all wait for the slowest. One who leaves the room holds nobody back, nor does one whose line is down, who was not taken
// along, or who takes for ever. Who has been late finds the others ahead, and the battle as it is by then.
Routine BattleManager::StartLoad() {
  using enum Phase;
  loadingSince = Engine::Clock::RealTime();
  SubscriptionSlot patience, leave;
  // Held only when playing with others, and released below when the pools are filled and the drops
  // are worked out.
  Engine::RoomPlaces::HoldObjects(Environment::Instance().IsMultiPlay());
  if (Environment::Instance().IsMultiPlay()) patience.Set(Coop::RoomLine::HangUpWhenStuck());
  // Who leaves by himself need not see the rest of it.
  leave.Set(Postman::SceneBroker()
                .Receive<Events::Battle::DisconnectedFromRoomService>()
                .Where([](const auto&) { return Coop::RoomLine::IsGivenUp(); })
                .Subscribe([this] { isDisconnectedFromRoomService.Set(true); }));
  co_await SetPhase(Loading);
  Events::Battle::StartLoad::Get().PublishScene();
  LoadSkills();
  co_await LoadAssets();
  const DataBridge* loaded = DataBridge::Current();
  // This return and the next come before Loaded, so a client that cannot play never tells the room
  // that it is ready.
  if (!loaded) co_return;  // the player has been told, and is on his way to the title
  if (loaded->EntitiesOf(loaded->MyAccountId()).empty()) {
    Engine::Log::Error("None of the player's heroes could be loaded");
    co_await Engine::Ended(QV::UI::ApiPopupUtility::OpenBackToTitlePopup("", Engine::Localize("Messages/UnexpectedError_Message")));
    co_return;
  }
  co_await SetPhase(Loaded);
  // Where heroes stand already, the battle has begun without him.
  co_await Engine::Until{[] {
    // Each list names the awaited phase and all later ones, because the test is for membership and
    // not for order. With Loaded alone, somebody already at Deploying would count as not there
    // yet.
    return Engine::RoomPlaces::AreObjectsHeld() || AreOtherPlayersReached({Loaded, Deploying, Deployed, Spawning, Spawned});
  }};

  co_await SetPhase(Deploying);
  // The pools and the drop amounts must be ready before the objects are released and Deployed is
  // told, as the others go on to spawn once they read it.
  co_await PreloadPoolables();
  Environment::Instance().Drops().PrecalculateGoldAndMana();
  Engine::RoomPlaces::HoldObjects(false);
  co_await SetPhase(Deployed);
  co_await Engine::Until{[] { return AreOtherPlayersReached({Deployed, Spawning, Spawned}); }};

  co_await SetPhase(Spawning);
  // Each client spawns the heroes of its own account only.
  CharacterControllers::CharacterSpawner::SpawnAllyActor(loaded->MyAccountId());
  co_await SetPhase(Spawned);
  co_await Engine::Until{[] { return AreOtherPlayersReached({Spawned}); }};
  // A line that broke meanwhile has opened all barriers.
  if (Environment::Instance().IsMultiPlay() && !RoomService::Get().InRoom()) {
    // The routine ends without a clock, enemies or BattleStart; this flag is all that tells of it.
    isDisconnectedFromRoomService.Set(true);
    co_return;
  }

  // The clock is reset before the enemy loop and BattleStart, so that what they set off is timed
  // from the start of this battle.
  StartClock();
  InitializeSpawnEnemyLoop();
  Events::Battle::BattleStart::Get().PublishScene();
  if (!IsTutorial()) WatchForEnd();
  WatchForDisconnection();
}

// Returns only after the pause, so a caller that goes on to a barrier has given the others time to
// receive the phase.
Routine BattleManager::SetPhase(Phase phase) {
  TellPhase(phase);
  co_await Engine::Wait{afterPhaseChange};
}

// Asked again and again by the barriers in StartLoad. It needs a living BattleManager, because it
// reads that one's loadingSince. With no other members it is true at once.
bool BattleManager::AreOtherPlayersReached(std::initializer_list<Phase> phases) {
  // If loading began at 1000, the barrier still holds at 1180 and opens just after, whoever is
  // missing.
  if (Engine::Clock::RealTime() - Instance()->loadingSince > longestLoading) return true;
  return std::ranges::all_of(RoomService::Get().OtherMembers(), [phases](const Engine::RoomMemberPtr& other) {
    if (Engine::RoomPlaces::IsResting(*other)) return true;
    // An account id that is not a number is looked up as 0. A member whom the quest does not list
    // is not waited for.
    if (!QuestData()->Get(Engine::Parse<std::uint64_t>(other->AccountId()).value_or(0))) return true;
    // A member who has not told any phase yet counts as not there, so he is waited for.
    const std::optional<std::int32_t> phase = other->Get<std::int32_t>(phaseKey);
    return phase && std::ranges::find(phases, static_cast<Phase>(*phase)) != phases.end();
  });
}

// Registers the skills of all heroes and of the quest's enemies. It runs before the first spawn,
// so that actors find theirs; rows without an enemy are passed over.
void BattleManager::LoadSkills() {
  SkillHolder& skills = *SkillHolder::Instance();
  for (const Models::Battle::User* user : QuestData()->AllUsers())
    for (const Models::Battle::Hero& hero : user->Heroes) skills.Set(hero);
  for (const auto row : QuestData()->QuestEnemies())
    if (const auto enemy = row->Enemy()) skills.Set(*enemy);
}

Routine BattleManager::LoadAssets() {
  // A copy, not a reference: OnDestroyed empties the shared setup, and this one must last across
  // the waits below.
  const BattleSetupPtr setup = BattleSetupController();
  const std::uint64_t accountId = QuestData()->My().AccountId;
  AssetManagements::AssetBundleManager::Instance().MemoryCache().RemoveExceptCaches(setup->AllBundleNames());

  SubscriptionSlot progress;
  progress.Set(StartProgressUpdater(accountId, 0, shareOfScenes));
  co_await setup->LoadScenes();
  // Takes the place of the first updater, so the two stages never report side by side.
  progress.Set(StartProgressUpdater(accountId, shareOfScenes, 1));
  co_await setup->LoadAssets();
  // The last beat of the interval may come before the download is done, so the full value is sent
  // once more by hand.
  synchronizer->SyncLoadingProgress(accountId, 1);
}

// Maps the progress of one stage onto its part of the gauge. In the asset stage, from 0.35 to 1, a
// download half done shows 0.35 + 0.65 * 0.5 = 0.675.
Subscription BattleManager::StartProgressUpdater(std::uint64_t accountId, float from, float to) {
  return Engine::Interval(loadingProgressInterval).Subscribe([this, accountId, from, to] {
    const float done = AssetManagements::AssetBundleManager::Instance().DownloadProgress().Value();
    synchronizer->SyncLoadingProgress(accountId, Engine::Lerp(from, to, done));
  });
}

Routine BattleManager::PreloadPoolables() {
  const Ref<Adjusters::PerformanceTuner> tuner = BattleAdjusters::Instance()->PerformanceTuner;
  // Emptied before the four steps below fill them, since clearing later would throw the new
  // objects away.
  ObjectPooling::PoolManager::Clear();
  co_await EffectSpawner::PreloadHitEffects(tuner->PreloadHitEffectNum, tuner->IntervalCount);
  co_await UI::DamageUISpawner::PreloadDamageUI(tuner->PreloadDamageUINum, tuner->IntervalCount);
  co_await BattleSetupController()->PreloadSkillEffects(tuner->PreloadSkillEffectNum, tuner->IntervalCount);
  co_await Maps::ItemSpawner::Instance()->PreloadItems(tuner->PreloadItemNum, tuner->IntervalCount);
}

// --- Running ---

void BattleManager::StartClock() {
  synchronizer->ResetTime();
  EveryFrame().Subscribe([this] { synchronizer->UpdateTime(); }).AddTo(this);
  Engine::Interval(clockBroadcastPeriod).Subscribe([this] { synchronizer->SyncTime(); }).AddTo(this);
}

void BattleManager::InitializeSpawnEnemyLoop() {
  const auto& pace = BattleAdjusters::Instance()->ActorSpawnSettings->EnemyCommon();
  // A limit of 0 or less means as many as are queued. The length is taken once, here: with 12
  // waiting it stays 12 for all later beats, however the queue changes.
  const int count = pace.ConcurrentCount > 0 ? pace.ConcurrentCount : static_cast<int>(enemySpawnQueue.size());
  SpawnTicks(pace)
      .TakeUntil(WhenBattleIsOver())
      .Subscribe([count] { CharacterControllers::CharacterSpawner::UpdateEnemyQueue(count); })
      .AddTo(this);
}

}  // namespace Radez::QV::Battle
