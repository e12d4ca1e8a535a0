/*
 * Shows the fever gauge of one hero through rented effects that are moved to his place each late
 * frame. Attach subscribes to the messages and calls Setup, which runs again whenever the member
 * changes. From then on each pair of old and new rates goes to UpdateGauge, which rescales the
 * effects, starts or ends the look of fever, and marks growth with a short additive effect. End
 * gives everything back, at the finish of the battle or when the component is destroyed.
 */
#include "game/battle/effects/FeverFootGaugeController.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/Postman.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/objects/ObjectExtensions.h"

namespace Radez::QV::Battle {

REGISTER(Adjusters::FeverFootGaugeAdjuster)
REGISTER(FeverFootGaugeController)

namespace {

constexpr Seconds additiveLife = 3s;

// The filled share of the gauge: 30 of 120 gives 0.25. An amount of zero or less gives 0 rather
// than a division by zero.
float FeverRateOf(float value) {
  const float amount = BattleAdjusters::Instance()->FeverSettings->GaugeAmount;
  return amount > 0 ? value / amount : 0;
}

bool IsFewLeft(float rate) { return rate < BattleAdjusters::Instance()->FeverFootGaugeAdjuster->FewLeftRate; }

void ScaleByFeverRate(const EffectRef& effect, float rate) {
  const auto& tuning = *BattleAdjusters::Instance()->FeverFootGaugeAdjuster;
  if (effect) effect->Transform()->SetLocalScale(Engine::Lerp(tuning.FromScale, tuning.ToScale, rate));
}

}  // namespace

Ref<FeverFootGaugeController> FeverFootGaugeController::Attach(const Ref<Actor>& actor) {
  const auto controller = actor->AddComponent<FeverFootGaugeController>();
  controller->actor = actor;
  actor->Receive<Events::Battle::MemberChanged>().Subscribe([controller] { controller->Setup(); }).AddTo(controller->watches);
  Postman::SceneBroker()
      .Receive<Events::Battle::StartBattleFinishPhaseB>()
      .Subscribe([controller] { controller->End(); })
      .AddTo(controller->watches);
  controller->Setup();
  return controller;
}

// The effects are moved instead of being made children of the hero, so they take his position but
// not his rotation.
void FeverFootGaugeController::OnLateFrame() {
  const auto follow = [place = Transform()->Position()](const EffectRef& effect) {
    if (effect) effect->Transform()->SetPosition(place);
  };
  for (const EffectRef& effect : {gauge, feverMode, feverModeFewLeft}) follow(effect);
  for (const EffectRef& effect : additives) follow(effect);
}

void FeverFootGaugeController::Setup() {
  const ActorStatus& status = *actor->Status();
  // Pairwise reports only once it has two rates, so the state at the start is set by hand below.
  status.FeverGauge()
      .Select(FeverRateOf)
      .Pairwise()
      .Subscribe([this](const std::pair<float, float>& rates) { UpdateGauge(rates.first, rates.second); })
      .AddTo(gaugeWatch);
  const float rate = FeverRateOf(status.FeverGauge().Value());
  EffectSpawner::Return(gauge);
  gauge = Create(&FeverGaugeEffect::gauge, rate);
  ReturnToPoolFeverModeEffects();
  UpdateGaugeImmediate(rate);
  // UpdateGaugeImmediate starts the look of fever only at a full gauge, so a member who enters
  // halfway through a fever needs it made here.
  if (status.OnFever()) CreateFeverModeEffect(rate);
}

void FeverFootGaugeController::UpdateGauge(float oldRate, float newRate) {
  UpdateGaugeImmediate(newRate);
  // The falling gauge of a running fever adds nothing, and neither does a gain during it.
  if (newRate > oldRate && !actor->Status()->OnFever()) CreateAdditiveEffect(newRate);
}

void FeverFootGaugeController::UpdateGaugeImmediate(float rate) {
  if (gauge) gauge->Simulator().Play();
  // Returned before the scaling, which then skips the emptied reference. The few-left effect
  // beneath stays visible.
  if (IsFewLeft(rate)) EffectSpawner::Return(feverMode);
  for (const EffectRef& effect : {gauge, feverMode, feverModeFewLeft}) ScaleByFeverRate(effect, rate);
  if (rate >= 1) CreateFeverModeEffect(rate);
  if (rate <= 0) ReturnToPoolFeverModeEffects();
}

// The look of little left is there all along, beneath the other.
void FeverFootGaugeController::CreateFeverModeEffect(float rate) {
  ReturnToPoolFeverModeEffects();
  if (!IsFewLeft(rate)) feverMode = Create(&FeverGaugeEffect::feverMode, rate);
  feverModeFewLeft = Create(&FeverGaugeEffect::feverModeFewLeft, rate);
}

void FeverFootGaugeController::CreateAdditiveEffect(float rate) {
  // Pushed even when Create gives none, so that each timer has one entry to remove. All timers run
  // equally long, so the one that ends belongs to the front.
  additives.push_back(Create(&FeverGaugeEffect::additive, rate));
  Engine::Timer(additiveLife, &TimeManagements::VirtualTimeScaleSchedulers::Root())
      .AsUnit()
      .Subscribe([this] {
        EffectSpawner::Return(additives.front());
        additives.pop_front();
      })
      .AddTo(watches);
}

EffectRef FeverFootGaugeController::Create(Ref<SceneObject> FeverGaugeEffect::*kind, float rate) const {
  // Without an element there are no templates, and the result is an empty reference, which the
  // callers and the scaling accept.
  const FeverGaugeEffect* templates = EffectSpawner::GetFeverGaugeEffect(actor->Status()->Element());
  const EffectRef effect = templates ? EffectSpawner::InstantiateEffect(templates->*kind) : EffectRef();
  if (effect) {
    effect->Transform()->SetPosition(Transform()->Position());
    ExtensionMethods::SetLayerRecursively(effect->Host(), Host()->Layer());  // a camera that leaves him out leaves out his circle
  }
  ScaleByFeverRate(effect, rate);
  return effect;
}

void FeverFootGaugeController::ReturnToPoolFeverModeEffects() {
  EffectSpawner::Return(feverMode);
  EffectSpawner::Return(feverModeFewLeft);
}

void FeverFootGaugeController::End() {
  // The subscriptions go first: a timer that fired later would pop from an empty deque. A second
  // End finds only empty references.
  watches.Clear();
  gaugeWatch.Clear();
  EffectSpawner::Return(gauge);
  ReturnToPoolFeverModeEffects();
  for (EffectRef& effect : std::exchange(additives, {})) EffectSpawner::Return(effect);
}

}  // namespace Radez::QV::Battle
