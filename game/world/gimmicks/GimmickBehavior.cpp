/*
 * Keeps one register of the loaded map's gimmicks by id, and passes the map's start, pauses and
 * end on to them. Each gimmick enters itself when it is created; the builder listens to the
 * scene's events, sets the map's status first and then tells the gimmicks. The register is shared
 * by all and lasts until the clean-up event or the end of the current builder. The rest serves
 * single gimmicks: their own time, pooled effects, delayed sounds and areas with holes.
 */
#include "game/world/gimmicks/GimmickBehavior.h"

#include "engine/core/OrderedMap.h"
#include "engine/render/Renderer.h"
#include "game/app/scenes/SceneIDHolder.h"
#include "game/battle/actors/PoolManager.h"
#include "game/foundation/events/Scenes.h"
#include "game/foundation/maths/MathUtility.h"
#include "game/ui/media/CueSheetManager.h"
#include "game/ui/media/UiSounds.h"
#include "game/world/gimmicks/GimmickArchive.h"
#include "game/world/maps/MapCheck.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickBuilder)

namespace {

struct LoadedGimmicks {
  Ref<GimmickBuilder> Builder;
  Engine::OrderedMap<std::int32_t, Ref<GimmickBehavior>> ById;
  Ref<Engine::Transform> TemplateRoot;
};
LoadedGimmicks& Loaded() { return Engine::Single<LoadedGimmicks>(); }

// One that fails does not keep the others from hearing it.
void TellGimmicks(void (GimmickBehavior::*news)()) {
  // The round runs over a copy, because a gimmick that hears the news may create another, and
  // Register would then change the map under the loop. One that is added meanwhile does not hear
  // this round.
  std::vector<Ref<GimmickBehavior>> gimmicks;
  for (const auto& [id, gimmick] : Loaded().ById) gimmicks.push_back(gimmick);
  for (const Ref<GimmickBehavior>& gimmick : gimmicks)
    if (gimmick) Engine::Guarded([&] { (*gimmick.*news)(); });
}

}  // namespace

// --- Gimmicks ---

std::int32_t GimmickBehavior::ID() const {
  const Ref<SceneIDHolder> holder = GetComponent<SceneIDHolder>();
  return holder ? holder->id : SceneIDHolder::EmptyID;
}

Ref<Engine::MeshRenderer> GimmickBehavior::CachedRenderer() {
  if (!cachedRenderer) cachedRenderer = GetComponentInChildren<Engine::MeshRenderer>(Engine::IncludeInactive);
  return cachedRenderer;
}

const std::shared_ptr<TimeManagements::TimeScale>& GimmickBehavior::TimeScale() {
  // Made at the first call and then kept. TimeScheduler() asks here too, so both run on the same
  // scale whichever is wanted first.
  if (!timeScale) timeScale = std::make_shared<TimeManagements::TimeScale>(TimeManagements::TimeScales::Gimmicks());
  return timeScale;
}

TimeManagements::VirtualTimeScaleScheduler& GimmickBehavior::TimeScheduler() {
  if (!timeScheduler) timeScheduler = std::make_unique<TimeManagements::VirtualTimeScaleScheduler>(TimeScale());
  return *timeScheduler;
}

void GimmickBehavior::SpawnEffect(const Ref<SceneObject>& effectTemplate, vec3 position, Seconds duration) {
  const auto effect = ObjectPooling::PoolManager::Effects().Rent(effectTemplate);
  if (!effect) return;
  effect->ObserveTimeScale(TimeScale());
  effect->Transform()->SetPosition(position);
  // The duration is counted on the gimmick's scheduler, so an effect that is slowed with its
  // gimmick also stays longer.
  effect->ReturnByTimer(duration, TimeScheduler());
}

void GimmickBehavior::OnCreated() {
  // Events are registered first, so whoever finds the gimmick by its id finds it listening
  // already.
  RegisterEvents();
  GimmickBuilder::Register(*this);
}

void GimmickBehavior::Check(MapCheck& check) {
  if (ID() == SceneIDHolder::EmptyID) check.Report("it has no id");
  // Only some kinds hold triggers, so the cast asks the object itself whether it does.
  if (auto* holder = dynamic_cast<Triggers::ITriggerHolder*>(this)) holder->TriggerSettingList().Check(check, this);
}

Ref<Engine::Transform> GimmickBehavior::TemplateRootTrans() {
  Ref<Engine::Transform>& root = Loaded().TemplateRoot;
  // One root serves all gimmicks. It is made beside the first that asks, under the same parent,
  // and made anew if it has gone.
  if (!root) root = Engine::NewObject("TemplateRoot", Transform()->Parent())->Transform();
  return root;
}

void RestartingGimmick::OnEnabled() {
  // Before the start this does nothing, and OnMapStart does the work instead. A gimmick that is
  // switched off at the start is passed over there and begins here once it is switched on.
  if (MapStatus::IsStarted()) Initialize();
}

void RestartingGimmick::OnMapStart() {
  GimmickBehavior::OnMapStart();
  if (IsActiveAndEnabled()) Initialize();
}

// --- Their builder ---

Ref<GimmickBuilder> GimmickBuilder::Current() { return Loaded().Builder; }

void GimmickBuilder::Register(GimmickBehavior& gimmick) {
  if (gimmick.ID() == SceneIDHolder::EmptyID) return Engine::Log::Warn("The gimmick {} has no id, and takes no part", gimmick.Name());
  // The index makes an empty place for a new id, so a filled one means that two gimmicks share the
  // id. The earlier one is then no longer found or told anything.
  Ref<GimmickBehavior>& place = Loaded().ById[gimmick.ID()];
  if (place) Engine::Log::Warn("The gimmick {} loses its id {} to {}, and takes no part", place->Name(), gimmick.ID(), gimmick.Name());
  place = &gimmick;
}

Ref<GimmickBehavior> GimmickBuilder::FindBehavior(std::int32_t id) {
  const Ref<GimmickBehavior>* found = Loaded().ById.Find(id);
  return found ? *found : nullptr;
}

void GimmickBuilder::LogMissing(std::int32_t id, std::string_view kind) {
  Engine::Log::Warn("The map names the gimmick {}, which is no {}", id, Engine::Detail::WithoutNamespaces(kind));
}

// Forgets the builder, the gimmicks and the template root together, so that none of them reaches
// into the next map.
void GimmickBuilder::CleanUp() { Loaded() = {}; }

void GimmickBuilder::OnCreated() {
  Loaded().Builder = this;
  Broker& scene = Postman::SceneBroker();
  // A finish after which the battle can continue is passed over and the wait goes on; the first
  // real one ends it, so OnMapFinish runs at most once for a builder.
  scene.Receive<Events::Maps::MapFinish>()
      .First([](const Events::Maps::MapFinish& finish) { return !finish.CanBattleContinue(); })
      .Subscribe([this] { OnMapFinish(); })
      .AddTo(this);
  scene.Receive<Events::Maps::MapStart>().First().Subscribe([this] { OnMapStart(); }).AddTo(this);
  scene.Receive<Events::Maps::MapPause>().Subscribe([this] { OnMapPause(true); }).AddTo(this);
  scene.Receive<Events::Maps::MapResume>().Subscribe([this] { OnMapPause(false); }).AddTo(this);
  Postman::GlobalBroker().Receive<Events::CleanupEvent>().First().Subscribe([] { CleanUp(); }).AddTo(this);
}

void GimmickBuilder::OnDestroyed() {
  // A newer builder may have taken the place already. The old one must then leave the register
  // alone, or it would wipe out the new map's gimmicks.
  if (Current() == this) CleanUp();
}

void GimmickBuilder::OnMapStart() {
  // The status changes before the gimmicks hear of it, as RestartingGimmick asks MapStatus whether
  // the map has started.
  if (const Ref<MapStatus> status = MapStatus::Current()) status->SetStarted(true);
  TellGimmicks(&GimmickBehavior::OnMapStart);
  const Ref<GimmickArchive> archive = MapStatus::Archive();
  // The map's own triggers belong to no gimmick, hence the empty id and the builder as their
  // owner. They come after the gimmicks have started.
  if (archive && archive->Adjusters()) archive->Adjusters()->TriggerSettingList().Initialize(SceneIDHolder::EmptyID, this);
}

void GimmickBuilder::OnMapFinish() {
  if (const Ref<MapStatus> status = MapStatus::Current()) status->SetStarted(false);
  TellGimmicks(&GimmickBehavior::OnMapFinish);
}

void GimmickBuilder::OnMapPause(bool isPaused) {
  if (const Ref<MapStatus> status = MapStatus::Current()) status->SetPaused(isPaused);
  TellGimmicks(isPaused ? &GimmickBehavior::OnMapPause : &GimmickBehavior::OnMapResume);
}

// --- Areas and sounds ---

bool GimmickPolygon::IsPointInPolygon(vec3 point) const {
  // Height is dropped, so a point far above the area counts as inside. With a contour from 0 to 10
  // and a hole from 4 to 6 on both axes, (2, 2) is inside and (5, 5) is not.
  const auto holds = [point](const GimmickContour& contour) {
    return MathUtility::IsPointInPolygon(MathUtility::FromXZ(point), contour.Vertices);
  };
  return holds(Contour) && std::ranges::none_of(Holes, holds);
}

// The file stays: other gimmicks, and the next battle, may name the same.
void AddCueSheet(const std::string& name, const Ref<Engine::DataFile>& file) {
  if (file && !name.empty()) Media::CueSheetManager::AddCueSheet(name, file->Bytes());
}

void PlayCue(const std::string& cueSheetName, const std::string& cueName) {
  if (!cueSheetName.empty() && !cueName.empty()) Media::Play(cueSheetName, cueName);
}

void GimmickSound::Initialize() { AddCueSheet(CueSheetName, CueSheetFile); }

void GimmickSound::Play(GimmickBehavior& gimmick) const {
  // The names are copied, so a delayed cue does not need this GimmickSound to be there still. The
  // wait itself is tied to the gimmick.
  const auto play = [sheet = CueSheetName, cue = CueName] { PlayCue(sheet, cue); };
  if (Delay <= 0s)
    play();
  else
    gimmick.TimeScheduler().Schedule(Delay, play).AddTo(&gimmick);
}

}  // namespace Radez::QV::Maps::Gimmicks
