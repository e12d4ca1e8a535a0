/*
 * Spawns enemies, tracks which are alive, and lets groups of spawners act as one. Switching a
 * spawner on leads through OnActiveChanged to Begin, which spawns once and then, given a valid
 * interval, goes on by ticks within the limits. Requests pass through the shared count, and only
 * the room's master turns what is due into actors; OnEnemyComing and OnEnemySpawned bring the
 * results back. Knockout and exit messages take enemies off the alive list and feed the kill
 * stream, which a group merges to tell when it is cleared.
 */
#include "game/world/gimmicks/Enemies.h"

#include "engine/maths/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/net/Rooms.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/CharacterSpawner.h"
#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/EventReceiver.h"
#include "game/data/battle/Enemies.h"
#include "game/foundation/rendering/SizeHolder.h"
#include "game/world/ai/AIController.h"
#include "game/world/ai/Gambit.h"
#include "game/world/maps/MapCheck.h"
#include "game/world/maps/MapMessages.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickBehaviorEnemySpawner)
REGISTER(GimmickBehaviorEnemyGroup)

namespace {

bool IsSpawningHere() { return Engine::RoomService::Get().LocalMember()->IsMaster(); }

// A null enemy, or one without an AIController, is passed over.
void SwitchGambits(const Ref<Actor>& enemy, std::int32_t index) {
  if (const auto mind = enemy ? enemy->GetComponent<AI::AIController>() : nullptr) mind->SwitchGambits(index);
}

}  // namespace

// --- A spawner's life ---

void GimmickBehaviorEnemySpawner::OnCreated() {
  GimmickBehavior::OnCreated();
  // One enemy may cause both messages. The second finds it gone from the list and does nothing.
  const auto onGone = [this](const auto& message) { OnEnemyGone(message.Actor()); };
  Postman::SceneBroker().Receive<Events::Battle::Knockout>().Subscribe(onGone).AddTo(this);
  Postman::SceneBroker().Receive<Events::Battle::Exit>().Subscribe(onGone).AddTo(this);
  // A new master takes up whatever its own count still holds as due, so that requests do not end
  // with the old master.
  Postman::SceneBroker().Receive<Events::Battle::BecameRoomMaster>().Subscribe([this] { AskForDueEnemies(); }).AddTo(this);
  GimmickActiveObservable().Subscribe([this](bool isActive) { OnActiveChanged(isActive); }).AddTo(this);
}

void GimmickBehaviorEnemySpawner::OnStarted() {
  AddCueSheet(AssetManagements::AssetNamingConventions::EnemyBattleCueSheetFile(RaceNo(), EnemyNo(), SkinCode()), CueSheetFile());
}

void GimmickBehaviorEnemySpawner::OnMapStart() {
  if (spawnData->InactiveOnDifficulty) return;
  if (!IsEnemyKnown())
    return Engine::Log::Warn("The spawner {} is skipped: the battle has no row for the enemy {}", ID(), specData->SpecID);
  if (!Model()) return Engine::Log::Warn("The spawner {} is skipped: the map has no model for the enemy {}", ID(), specData->SpecID);
  if (!spawnData->InactiveOnAwake) SetGimmickActive(true);
}

void GimmickBehaviorEnemySpawner::OnActiveChanged(bool isActive) {
  // Drops a Begin that has not run yet as well as the running interval. A spawner switched on and
  // off again before the timer fires therefore spawns nothing.
  spawning.Clear();
  if (isActive && !IsInactiveOnDifficulty()) Engine::Timer(0s).Subscribe([this] { Begin(); }).AddTo(spawning);
}

void GimmickBehaviorEnemySpawner::Begin() {
  // OnEnemyComing initializes the triggers itself at the moment the master gets ahead, so they
  // must not be initialized again here.
  if (!count.IsMasterAhead()) triggerSettings.Initialize(ID(), this);
  // This first enemy does not pass CanSpawn; the limits are asked only for the ticks below. The
  // active state is read again afterwards, since the triggers or the spawn may have switched the
  // spawner off.
  SpawnEnemy();
  if (!IsValidInterval() || !IsGimmickActive()) return;
  // Spawners of one wave have the same interval, and should not all strike together.
  const Seconds offset(Engine::Random::Range(0.0f, spawnData->Interval));
  // A tick that fails the test is dropped, but the interval runs on, so spawning resumes once an
  // enemy dies and makes room.
  Engine::Interval(Seconds(spawnData->Interval), &TimeManagements::VirtualTimeScaleSchedulers::Gimmick())
      .Delay(offset)
      .Where([this] { return MapStatus::IsPlaying() && CanSpawn(); })
      .Subscribe([this] { SpawnEnemy(); })
      .AddTo(spawning);
}

void GimmickBehaviorEnemySpawner::SpawnEnemy() {
  if (IsInactiveOnDifficulty()) return;
  // With an interval, the count is told whether this side is the master; without one, a single
  // enemy becomes due on whichever side runs this.
  IsValidInterval() ? count.AddTick(IsSpawningHere()) : count.AddDue();
  AskForDueEnemies();
}

void GimmickBehaviorEnemySpawner::AskForDueEnemies() {
  // Mastership is asked for at each pass. The loop relies on AskForNext using up what is due, or
  // it would not end.
  while (IsSpawningHere() && count.IsAnyDue())
    CharacterControllers::CharacterSpawner::SpawnEnemyActor(ID(), count.AskForNext(), Position(), SpawnRotation());
}

// The triggers of a map that is behind its master's must not miss the first enemy.
void GimmickBehaviorEnemySpawner::OnEnemyComing(std::int32_t internalId) {
  // Comparing before and after catches only the change itself, so further enemies do not
  // initialize the triggers again.
  const bool wasAhead = count.IsMasterAhead();
  count.OnComing(internalId);
  if (!wasAhead && count.IsMasterAhead()) triggerSettings.Initialize(ID(), this);
}

// Towards one of the room's heroes, by chance.
quat GimmickBehaviorEnemySpawner::SpawnRotation() const {
  const quat own = Transform()->Rotation();
  if (!spawnData->LookAtPlayer) return own;
  const Battle::Environment& battle = Battle::Environment::Instance();
  // The upper bound is exclusive. With 3 allies the draw is 0 to 3: 0 takes the player, 1 the ally
  // at index 0, and 3 the ally at index 2.
  const int drawn = Engine::Random::Range(0, static_cast<int>(battle.Allies().Count()) + 1);
  const Ref<Actor> hero = drawn == 0 ? battle.Player().Value() : battle.Allies()[static_cast<std::size_t>(drawn - 1)];
  if (!hero) return own;
  // Flattened, so that a hero on higher or lower ground does not tilt the enemy. One almost
  // straight above or below, within about 0.03 units sideways, gives no usable direction, and the
  // spawner's own rotation stays.
  const vec3 direction = Engine::ProjectOnPlane(hero->Transform()->Position() - Position(), Engine::Axis::Up);
  return glm::dot(direction, direction) > 0.001f ? Engine::LookRotation(direction) : own;
}

void GimmickBehaviorEnemySpawner::OnEnemySpawned(const Ref<Actor>& enemy) {
  // The list and the count are brought up to date before the stream fires, so that subscribers
  // already see this enemy in them.
  spawnedEnemies.push_back(enemy);
  count.OnSpawned();
  enemySpawned.OnNext(enemy);
  // Comes after the stream, so an index that a subscriber sets there already applies to this
  // enemy. Without a group or a waiting start, the enemy's gambits are left as they are.
  if (spawnData->InactiveOnAwake || isEnemyGroupStarted) SwitchGambits(enemy, spawnGambitIndex);
  if (aliveAfterBattleWin) return;
  Broker& scene = Postman::SceneBroker();
  // Either finishing phase knocks the enemy out. The subscription ends when the enemy is disabled,
  // so one that is already gone is not knocked out again.
  Engine::Merge(scene.Receive<Events::Battle::StartBattleFinishPhaseA>().AsUnit(),
                scene.Receive<Events::Battle::StartBattleFinishPhaseB>().AsUnit())
      .TakeUntilDisabled(enemy)
      .Subscribe([enemy] { enemy->KnockoutInstantly(); });
}

void GimmickBehaviorEnemySpawner::OnEnemyGone(const Ref<Actor>& actor) {
  const Ref<Actor> enemy = actor;  // the message may be filled anew by what this sets off
  // The messages tell of actors from the whole scene; only a spawner that had this one in its list
  // reports a kill. It is erased first, so that IsAllKilled is already right when subscribers ask.
  if (std::erase(spawnedEnemies, enemy) > 0) enemyKilled.OnNext(enemy);
}

void GimmickBehaviorEnemySpawner::SetSpawnGambitIndex(std::int32_t index) {
  spawnGambitIndex = index;
  isEnemyGroupStarted = true;
}

// --- Its limits ---

bool GimmickBehaviorEnemySpawner::IsConcurrentLimitReached() const {
  // Enemies on their way count too: with a limit of 3, two alive and one about to spawn leave no
  // room.
  return spawnData->ConcurrentCount >= 1 && AliveAndAboutToSpawnCount() >= spawnData->ConcurrentCount;
}

// With those on their way, or a slow queue would bring more than the quest has drops for.
bool GimmickBehaviorEnemySpawner::CanSpawn() const {
  const bool areAllAskedFor = spawnData->TotalCount >= 1 && count.AskedFor() >= spawnData->TotalCount;
  return IsActiveAndEnabled() && !IsConcurrentLimitReached() && !areAllAskedFor;
}

// Counts those that have arrived, where CanSpawn counts those asked for. With a total of 5, five
// asked for and four arrived, CanSpawn is already false but this is too, so a group is not taken
// for cleared before the last one comes.
bool GimmickBehaviorEnemySpawner::IsTotalLimitReached() const {
  return spawnData->TotalCount >= 1 && TotalSpawnedCount() >= spawnData->TotalCount;
}

bool GimmickBehaviorEnemySpawner::IsSleeping() const {
  if (spawnData->InactiveOnDifficulty) return true;
  if (TotalSpawnedCount() == 0) return !IsEnemyKnown();  // one that is skipped must not hold its group up
  // Without an interval, one arrival is enough to count as done. Before any arrival the line above
  // answers, which keeps a spawner that has yet to start from passing as all killed.
  return !IsValidInterval() || IsTotalLimitReached();
}

bool GimmickBehaviorEnemySpawner::IsInactiveOnDifficulty() const { return spawnData->InactiveOnDifficulty || !Model() || !IsEnemyKnown(); }

bool GimmickBehaviorEnemySpawner::IsEnemyKnown() const {
  if (!CachedSpec()) return false;
  const auto quest = GimmickArchive::RunningQuest();
  // Outside a quest, a row in the enemy table is enough; within one, the quest must list the enemy
  // as well.
  return !quest || quest->QuestEnemies().First([this](const Models::QuestEnemy& row) { return row.EnemyId == SpecID(); });
}

// --- Its enemy ---

Models::RowPtr<Models::Enemy> GimmickBehaviorEnemySpawner::CachedSpec() const {
  // SpecID() narrows to 16 bits. An id of 70000 would become 4464 and find some other enemy's row,
  // so an id changed by the cast gives null instead.
  return specData->SpecID == SpecID() ? Models::Enemies::First<&Models::Enemy::Id>(SpecID()) : nullptr;
}

std::int32_t GimmickBehaviorEnemySpawner::RaceNo() const { return CachedSpec() ? CachedSpec()->RaceNumber() : 0; }
std::int32_t GimmickBehaviorEnemySpawner::EnemyNo() const { return CachedSpec() ? CachedSpec()->EnemyNumber() : 0; }
std::int32_t GimmickBehaviorEnemySpawner::SkinCode() const { return CachedSpec() ? CachedSpec()->SkinNumber() : 0; }
std::string GimmickBehaviorEnemySpawner::EnemyName() const { return CachedSpec() ? CachedSpec()->Name : "Unknown"; }

EnemyRank GimmickBehaviorEnemySpawner::EnemyRank() const {
  // With neither an override nor a row, this returns Unspecified.
  if (OverriddenRank() != EnemyRank::Unspecified || !CachedSpec()) return OverriddenRank();
  return static_cast<Gimmicks::EnemyRank>(CachedSpec()->EnemyRank);
}

std::int32_t GimmickBehaviorEnemySpawner::EnemyLevel() const { return LevelIn(GimmickArchive::RunningQuest()); }

// Takes the quest as a parameter so that Check can ask about one that is not running. The base is
// raised to 1 before the offset is added, and the sum is clamped again: an archive level of 0 with
// an offset of -3 gives 1 - 3 = -2, and so level 1.
std::int32_t GimmickBehaviorEnemySpawner::LevelIn(const Models::RowPtr<Models::Quest>& quest) const {
  const Ref<GimmickArchive> archive = MapStatus::Archive();
  const std::int32_t base = archive ? std::max(archive->GetEnemyLevel(quest, EnemyRank()), 1) : 1;
  return std::clamp(base + specData->EnemyLevelOffset, 1, MapStatus::MaxLevel);
}

// The archive's asset for this race, number and skin comes first; the spawner's own serves when
// there is no archive or it has none.
template <class T>
Ref<T> GimmickBehaviorEnemySpawner::FromArchive(ArchiveLookUp<T> lookUp, const Ref<T>& own) const {
  const Ref<GimmickArchive> archive = MapStatus::Archive();
  const Ref<T> shared = archive ? (*archive.*lookUp)(RaceNo(), EnemyNo(), SkinCode()) : nullptr;
  return shared ? shared : own;
}

Ref<SceneObject> GimmickBehaviorEnemySpawner::Model() const {
  return FromArchive(&GimmickArchive::GetEnemyModel, specData->Model.value_or(nullptr));
}
Ref<Animations::SerializableAnimatorOverrideController> GimmickBehaviorEnemySpawner::Controller() const {
  return FromArchive(&GimmickArchive::GetEnemyModelController, specData->Controller);
}
Ref<Engine::DataFile> GimmickBehaviorEnemySpawner::CueSheetFile() const {
  return FromArchive(&GimmickArchive::GetEnemySound, specData->CueSheetFile);
}

Ref<SizeHolder> GimmickBehaviorEnemySpawner::CachedSizeHolder() const {
  const Ref<SceneObject> model = Model();
  return model ? model->GetComponent<SizeHolder>() : nullptr;
}

// Flying enemies, and those without a row, get index 0. For the others, half the width is compared
// with the agent radii, which must be in ascending order for the first match to be the narrowest.
std::int32_t GimmickBehaviorEnemySpawner::GetAgentTypeIndex() const {
  const auto row = CachedSpec();
  if (!row || Models::IsMember(row->MoveType, Battle::MoveType::Flying)) return 0;
  const Ref<SizeHolder> holder = CachedSizeHolder();
  const float radius = (holder ? holder->NavMeshSize() : std::max(row->EnemySizeX, row->EnemySizeZ)) * 0.5f;
  const auto& types = Engine::Navigation::AgentTypes();
  // The search stops short of the last type, which thereby becomes the fallback for anything too
  // wide. With radii 0.5, 1 and 2, a width of 1.6 needs 0.8 and gets index 1; a width of 6 needs 3
  // and gets index 2. The list must not be empty.
  const auto fitting = std::find_if(types.begin(), types.end() - 1, [radius](const auto& type) { return type.Radius >= radius; });
  return static_cast<std::int32_t>(fitting - types.begin());
}

std::int32_t GimmickBehaviorEnemySpawner::GetAgentTypeID() const {
  return Engine::Navigation::AgentTypes()[static_cast<std::size_t>(GetAgentTypeIndex())].Id;
}

// --- Its drops ---

bool GimmickBehaviorEnemySpawner::CanSetupDrop() const { return DropSpawnCount() > 0; }

bool GimmickBehaviorEnemySpawner::HasDrop() const {
  return hasDrop || std::ranges::any_of(Lineups(), [](const IndexLineupPair& pair) { return pair.LineupId > 0; });
}

std::uint16_t GimmickBehaviorEnemySpawner::DropSpawnCount() const {
  if (spawnData->InactiveOnDifficulty) return 0;
  // An unlimited total (0 or below) gives 0, since its drops cannot be prepared beforehand. The
  // clamp comes before the cast, or -1 would turn into 65535. Without an interval the answer is 1,
  // whatever the total says.
  return IsValidInterval() ? static_cast<std::uint16_t>(std::clamp(spawnData->TotalCount, 0, 65535)) : 1;
}

// Numbers run from 1 to DropSpawnCount(). The counter is wider than that 16-bit count, so the loop
// also ends at 65535.
std::vector<TreasureSource> GimmickBehaviorEnemySpawner::Sources() const {
  std::vector<TreasureSource> sources;
  if (HasDrop())
    for (std::int32_t number = 1; number <= DropSpawnCount(); ++number) sources.push_back({ID(), number, EnemyName()});
  return sources;
}

void GimmickBehaviorEnemySpawner::Check(MapCheck& check) {
  GimmickBehavior::Check(check);
  if (spawnData->InactiveOnDifficulty) return;
  // Stops here, as the rank and level checks below need the row. A missing model is reported too,
  // but does not end the check.
  if (!CachedSpec()) return check.Report(Engine::Format("there is no enemy {0}", specData->SpecID));
  if (!Model()) check.Report(Engine::Format("the map has no model for the enemy {0}", SpecID()));
  if (!check.Quest()) return;
  const std::int32_t level = LevelIn(check.Quest());
  // Enemy, rank and level must all match in one and the same row of the quest.
  const auto isListed = [&](const Models::QuestEnemy& row) {
    return row.EnemyId == SpecID() && Models::IsMember(row.EnemyRank, EnemyRank()) && row.Level == level;
  };
  if (!check.Quest()->QuestEnemies().First(isListed))
    check.Report(Engine::Format("the quest {0} does not list the enemy {1} in this rank at level {2}", check.Quest()->Id, SpecID(), level));
}

// --- Groups ---

void GimmickBehaviorEnemyGroup::OnMapStart() {
  // The merged streams must stand before the triggers are initialized, or conditions that listen
  // to this group would subscribe to empty ones.
  spawners = GimmickBuilder::Resolve<GimmickBehaviorEnemySpawner>(spawnerIDs);
  std::vector<Observable<Ref<Actor>>> spawned, killed;
  for (const auto& spawner : spawners) {
    spawned.push_back(spawner->EnemySpawnedAsObservable());
    killed.push_back(spawner->EnemyKilledAsObservable());
  }
  enemySpawned = Engine::Merge(spawned);
  enemyKilled = Engine::Merge(killed);
  triggerSettings.Initialize(ID(), this);
}

void GimmickBehaviorEnemyGroup::SetSpawnersActive(bool active, bool skipToast) {
  for (std::size_t i = 0; i < spawners.size(); ++i) {
    const Ref<GimmickBehaviorEnemySpawner> spawner = spawners[i];
    // Spawners beyond the end of the list do not wait, and switching off is immediate. With waits
    // of 0s and 2s for three spawners, the first and third start at once and the second after 2
    // seconds.
    const Seconds wait = active && i < SpawnersActiveIntervals.size() ? SpawnersActiveIntervals[i] : 0s;
    if (wait > 0s)
      TimeScheduler().Schedule(wait, [spawner] { spawner->SetGimmickActive(true); }).AddTo(spawner);
    else
      spawner->SetGimmickActive(active);
  }
  if (active && !skipToast) Announce();
}

void GimmickBehaviorEnemyGroup::Announce() {
  auto coming = spawners;
  // Spawners that will bring nothing must not lend their name or turn one monster into several.
  std::erase_if(coming, [](const auto& spawner) { return spawner->IsInactiveOnDifficulty(); });
  const auto firstOf = [&](EnemyRank rank) {
    const auto found = std::ranges::find_if(coming, [rank](const auto& spawner) { return spawner->EnemyRank() == rank; });
    return found == coming.end() ? nullptr : *found;
  };
  // A boss goes before a key enemy, and the spawners' order decides between equals. Only a boss
  // gets the boss event; a key enemy merely lends its name to the group's.
  const auto boss = firstOf(EnemyRank::Boss), leader = boss ? boss : firstOf(EnemyRank::Key);
  const bool areSeveral = coming.size() > 1;
  const std::string name = leader ? leader->EnemyName() : "";
  // A leader among several gives its name with "<AndMinions>", and a leader alone just its name.
  // Without a leader the name is empty and the tag says whether one or several come.
  const std::string others = leader ? (areSeveral ? "<AndMinions>" : "") : (areSeveral ? "<Monsters>" : "<Monster>");
  if (boss)
    Events::Maps::AnyBossSpawnedEvent::Get(name, others).PublishScene();
  else
    Events::Maps::AnyEnemyGroupTriggeredEvent::Get(name, others).PublishScene();

  // A frame later: when the last kill has won the map, there is nothing to say.
  const auto mapEnd = Postman::SceneBroker().Receive<Events::Maps::MapFinish>().Where(
      [](const Events::Maps::MapFinish& finish) { return !finish.CanBattleContinue(); });
  // Looks only when a kill comes in, and reports once: First ends the subscription at the first
  // kill that leaves all spawners finished.
  enemyKilled.DelayFrames(1)
      .TakeUntil(mapEnd)
      .First([this] { return IsAllKilled(); })
      .Subscribe([name, others] { Events::Maps::AnyEnemyGroupClearedEvent::Get(name, others).PublishScene(); })
      .AddTo(this);
}

void GimmickBehaviorEnemyGroup::SetSpawnersGambitIndex(std::int32_t index) {
  // Also marks the spawners as started by a group, so that later enemies take this index even if
  // they did not wait for a task.
  for (const auto& spawner : spawners) spawner->SetSpawnGambitIndex(index);
}

void GimmickBehaviorEnemyGroup::SwitchGambitsOfAlive(std::int32_t index) const {
  for (const Ref<Actor>& enemy : AliveEnemies()) SwitchGambits(enemy, index);
}

bool GimmickBehaviorEnemyGroup::IsAllKilled() const {
  return std::ranges::all_of(spawners, [](const auto& spawner) { return spawner->IsAllKilled(); });
}

std::int32_t GimmickBehaviorEnemyGroup::AliveEnemyCount() const {
  std::int32_t count = 0;
  for (const auto& spawner : spawners) count += spawner->AliveEnemyCount();
  return count;
}

std::vector<Ref<Actor>> GimmickBehaviorEnemyGroup::AliveEnemies() const {
  // Gathers copies of the references, so the caller's loop stays valid when a spawner removes an
  // enemy meanwhile.
  std::vector<Ref<Actor>> enemies;
  for (const auto& spawner : spawners) std::ranges::copy(spawner->AliveEnemies(), std::back_inserter(enemies));
  return enemies;
}

void GimmickBehaviorEnemyGroup::Check(MapCheck& check) {
  GimmickBehavior::Check(check);
  check.Expect<GimmickBehaviorEnemySpawner>(spawnerIDs);
}

}  // namespace Radez::QV::Maps::Gimmicks
