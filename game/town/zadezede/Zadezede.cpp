/*
 * Runs one creature from birth to breaking. Each frame feeds it mana, which may lift it to the
 * next stage with a new model and fresh hit points. A hit by an ally becomes a blow after the hit
 * stop, each blow pays something out, and the last leads to CompleteDead, at once or after a fade.
 * Payouts are kept in two books: the ResourceBuffer gets them immediately, for the server, while
 * the header counts pickups as they arrive. Initialize has to come first, as nearly everything
 * reads birth.
 */
#include "game/town/zadezede/Zadezede.h"

#include "engine/maths/Random.h"
#include "engine/tween/TransformTweens.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/hits/HitReturn.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/data/town/ResourceBuffer.h"
#include "game/data/town/Town.h"
#include "game/data/town/Zadezedes.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/time/FrameRate.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/menu/HeaderUI.h"
#include "game/world/pickups/ItemSpawner.h"

namespace Radez::QV::ZadezedeSystems {

REGISTER(Zadezede)

using Models::UserTownBuffs;
using TimeManagements::VirtualTimeScaleSchedulers;
using UserData::ResourceBuffer;

namespace {

using Counter = void (UI::HeaderUI::*)(std::int64_t amount, bool isSkipTween);

const Ref<UI::HeaderUI>& Header() { return UI::GlobalMenuUI::Instance()->Header(); }

// What still flies when the town is left is counted too: the server's total is going to hold it.
void CountOnArrival(const Maps::ItemSpawner::Pickups& pickups, Counter count) {
  // Arrival or the change of scene, whichever is first, counts the pickup, and First() keeps it
  // from being counted twice. The subscription hangs on the spawner because the creature may be
  // destroyed while its pickups still fly.
  for (const Maps::PickupPtr& pickup : pickups)
    Engine::Merge(pickup->CompleteInhal(), SceneManagements::SceneRootManager::ReceiveFinishedSceneEvent().AsUnit())
        .First()
        .Subscribe([pickup, count] { (*Header().*count)(pickup->ResourceAmount(), false); })
        .AddTo(Maps::ItemSpawner::Instance());
}

std::uint32_t BonusOn(std::uint32_t amount, Protocol::TownBuffParameter what) {
  return Engine::Floor<std::uint32_t>(static_cast<float>(amount) *
                                      (UserTownBuffs::GetAmount(what, Protocol::TownBuffTarget::Resource) / 100));
}

std::int32_t GetItemZadezedeAmount(Protocol::ZadezedeKind kind) {
  switch (kind) {
    case Protocol::ZadezedeKind::HeroEnhanceItem: return UserTownBuffs::HeroEnhanceItemAmount();
    case Protocol::ZadezedeKind::WeaponEnhanceItem: return UserTownBuffs::WeaponEnhanceItemAmount();
    case Protocol::ZadezedeKind::UserExpItem: return UserTownBuffs::UserExpItemAmount();
    case Protocol::ZadezedeKind::Jewel:
    case Protocol::ZadezedeKind::Item: return 1;
  }
  // Any other kind gives 0, and SpawnItems then drops nothing.
  return 0;
}

}  // namespace

// --- Growing ---

void Zadezede::Initialize(const Birth& given) {
  birth = given;
  mana = std::max(birth.Mana, 0.0f);
  Transform()->SetLocalEuler({0, Engine::Random::Range(0.0f, 360.0f), 0});
  // Has to exist before Growup, which hands it to the flash controller.
  materialPropertyBlock = std::make_shared<Engine::PropertyBlock>();
  Targeting::Target::MarkWhole(this, Host());
  Growup();
  Postman::GetObjectBroker(Host())->Receive<ActorControllers::Hit>().Subscribe([this](const auto& hit) { OnHit(hit); }).AddTo(this);
}

void Zadezede::OnFrame() {
  // hitPoint is already 0 during the fade, so a vanishing creature gains no mana. Otherwise a new
  // stage could heal it halfway through.
  if (IsAlive()) UpdateMana(TimeManagements::DeltaTime::Unscaled() * birth.AdditiveMana);
}

void Zadezede::UpdateMana(float value) {
  // Capped first, so CanEvolution judges a value within the limit. Mana enough for two stages at
  // birth is used up over successive frames, one stage in each.
  mana = std::min(mana + value, birth.GrowthSettings->ManaLimit());
  if (!IsAlive() || !birth.GrowthSettings->CanEvolution(level, mana)) return;
  ++level;
  Growup();
}

// A new stage heals it.
void Zadezede::Growup() {
  if (model) Engine::Destroy(model);
  model = Engine::Instantiate(birth.GrowthSettings->growths[level].Model, Transform());
  model->Transform()->SetLocalScale(vec3(0.4f));
  ScaleTo(model->Transform(), 1.0f, 400ms).Ease(Engine::Ease::OutBack);
  modelRenderers = model->GetComponentsInChildren<Engine::Renderer>();
  // Made anew for each stage because the renderers belong to the new model. The property block
  // stays the same one, shared with SetLook.
  flashController = std::make_shared<Battle::RendererFlashController>(Battle::BattleAdjusters::Instance()->RendererFlashAdjuster->Enemy,
                                                                      materialPropertyBlock);
  flashController->AddRenderers(modelRenderers);

  // Regulation() goes by the type of the current level, so level has to be raised before Growup is
  // called.
  hitPoint = Regulation().hitPoint.Get(birth.PlayerJobType);
  Host()->SetTag(std::string(ExtensionMethods::ToTag(Type())));
  Target()->UpdateTag();
  // at(0) throws if there is no renderer, so each growth model needs at least one.
  Target()->SetInScreenRenderer(modelRenderers.at(0));
}

void Zadezede::SetLook(std::int32_t property, float value) const {
  materialPropertyBlock->SetFloat(property, value);
  for (const Ref<Engine::Renderer>& renderer : modelRenderers) renderer->SetPropertyBlock(*materialPropertyBlock);
}

// --- Being struck ---

void Zadezede::OnHit(const ActorControllers::Hit& hit) {
  const Ref<Actor> attacker = hit.Attacker();
  if (!attacker || isDead) return;
  const ActorControllers::HitResult result = hit.ResultOnGimmick();
  // The event carries a pointer to a local, so receivers have to be done with it when the call
  // returns.
  attacker->Publish<Events::ActorControllers::ValidHit>(&result);
  // Only allies do damage and shake the camera. A hit from anybody else shows the effect at the
  // end and costs no hit point.
  if (attacker->IsAlly()) {
    const auto weight = Battle::BattleAdjusters::Instance()->HitReturn->GetRegulationOnGimmick(attacker, Host(), result.SmashScale);
    Events::Battle::ShakeCamera::Get(weight.ShakeCameraDuration, weight.ShakeCameraMagnitude).PublishScene();
    if (weight.HitStopDuration > 0) attacker->Publish<Events::Battle::HitStop>(weight.HitStopDuration, weight.DuringHitStopTimeScale);
    // A hit during the fade makes it fully visible again. The blow that follows then finds no
    // points left, pays nothing, and either starts the fade over or, as a smash, breaks it at
    // once.
    KillVanishTweener();
    // The blow lands when the hit stop is over, on the gimmicks' own time. isSmash is read now,
    // since hit is a reference that need not last that long. Several blows may be waiting at once,
    // which is why TakeBlow checks isDead again.
    Engine::Timer(Seconds(weight.HitStopDuration), &VirtualTimeScaleSchedulers::Gimmick())
        .Subscribe([this, isSmash = hit.HitData()->IsSmashAttack()] { TakeBlow(isSmash); })
        .AddTo(this);
    flashController->CreateDamageTweener();
  }
  Battle::EffectSpawner::PlayKnockbackEffect(Battle::HitEffectType::HitL, hitEffectTransform, VirtualTimeScaleSchedulers::Root());
}

void Zadezede::TakeBlow(bool isSmash) {
  if (isDead) return;
  // Paid before the point is taken: DropOf counts the present blow among the points left, and
  // gives the remainder with the last one.
  Release(CalculateAqcuireResource(static_cast<float>(Regulation().DropOf(birth.PlayerJobType, hitPoint, isSmash))));
  --hitPoint;
  if (!isSmash && IsAlive()) return;
  // A smash breaks it whatever points are left. A plain last blow does so only if the regulation
  // allows; otherwise it fades, and the end of the fade breaks it.
  isSmash || Regulation().blastAttackBreakable ? CompleteDead() : StartVanish();
}

void Zadezede::StartVanish() {
  using namespace Engine::ShaderProperty;
  KillVanishTweener();
  SetLook(OutlineSwitch, 0);
  vanishTweener =
      Engine::Animate([] { return 1.0f; }, [this](float alpha) { SetLook(Visibility, alpha); }, 0.0f, birth.StatusSettings->vanishDuration)
          .OnComplete([this] { CompleteDead(); })
          .BoundTo(this);
}

void Zadezede::KillVanishTweener() {
  if (!vanishTweener.IsActive()) return;
  vanishTweener.Kill();
  SetLook(Engine::ShaderProperty::Visibility, 1);
}

void Zadezede::CompleteDead() {
  // A waiting blow and the end of the fade can both lead here. The exchange lets the payout below
  // happen just once.
  if (std::exchange(isDead, true)) return;
  // A smash may leave points over, and IsAlive() goes by hitPoint alone.
  hitPoint = 0;
  // The rest of the method still reads Transform() and birth, so it counts on the host lasting
  // until this call is over.
  Engine::Destroy(Ref<SceneObject>(Host()));

  const Yield own = CalculateAqcuireResource(mana);
  Release(own);
  // What the town's buildings add has no pickups of its own.
  const Yield bonus{BonusOn(own.Mana, Protocol::TownBuffParameter::Mana), BonusOn(own.Gold, Protocol::TownBuffParameter::Gold)};
  Header()->RefreshManaLocal(bonus.Mana, false);
  Header()->RefreshGoldLocal(bonus.Gold, false);
  // Release has already entered its own yield, so only the bonus is added here; adding both would
  // count the yield twice. The count of one is what TownRequestZadezedeGather looks for before it
  // sends.
  ResourceBuffer::Resource gathered{.Mana = bonus.Mana, .Gold = bonus.Gold, .ZadezedeCount = 1};
  if (!IsResourceZadezede()) gathered.ZadezedeIds.push_back(birth.ZadezedeId);
  ResourceBuffer::Instance().Local().Addition(gathered);
  SpawnItems();

  if (const Battle::EffectRef burst = Battle::EffectSpawner::InstantiateEffect(Battle::EffectType::SpawnItem)) {
    burst->Transform()->SetPosition(Transform()->Position());
    burst->ReturnByTimer(1s).Subscribe();
  }
  if (!Regulation().breakCueName.empty()) Media::Play(Media::SystemCueSheets::BattleSheetName, Regulation().breakCueName);
}

// --- What it leaves ---

Zadezede::Yield Zadezede::CalculateAqcuireResource(float amount) const {
  const auto total = Engine::Floor<std::uint32_t>(amount);
  // The minimum keeps total - turned from wrapping below zero if convertToGold exceeds 1. With an
  // amount of 101.5, convertToGold 0.25 and toGoldRate 2, total is 101 and 25 are turned, which
  // leaves 76 mana and 50 gold.
  const auto turned = std::min(Engine::Floor<std::uint32_t>(birth.GrowthSettings->convertToGold * amount), total);
  return {total - turned, Engine::Floor<std::uint32_t>(birth.StatusSettings->toGoldRate * static_cast<float>(turned))};
}

void Zadezede::Release(Yield yield) const {
  // Booked before the pickups exist, so what is reported does not depend on their flight.
  ResourceBuffer::Instance().Local().Addition({.Mana = yield.Mana, .Gold = yield.Gold});
  const Ref<Maps::ItemSpawner> spawner = Maps::ItemSpawner::Instance();
  const vec3 here = Transform()->Position();
  CountOnArrival(spawner->SpawnMana(Header()->ManaIconTransform(), here, static_cast<std::int32_t>(yield.Mana)),
                 &UI::HeaderUI::RefreshManaLocal);
  CountOnArrival(spawner->SpawnGold(Header()->GoldIconTransform(), here, static_cast<std::int32_t>(yield.Gold)),
                 &UI::HeaderUI::RefreshGoldLocal);
}

// They are only to be seen: the server says what they are.
void Zadezede::SpawnItems() const {
  const auto record = Models::UserZadezedes::First<&Models::UserZadezede::Id>(birth.ZadezedeId);
  if (IsResourceZadezede() || !record || !record->Zadezede()) return;
  const Protocol::ZadezedeKind kind = record->Zadezede()->ToZadezedeType();
  // The cast keeps the kind's number as it is, so both enums have to agree in their values.
  for (std::int32_t left = GetItemZadezedeAmount(kind); left > 0; --left)
    Maps::ItemSpawner::Instance()->SpawnFromZadezedeType(static_cast<Maps::ZadezedeDropType>(kind), Transform()->Position());
}

}  // namespace Radez::QV::ZadezedeSystems
