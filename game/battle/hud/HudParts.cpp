/*
 * Turns the battle's messages and status values into streams for the HUD's parts, and gives rented
 * parts their place over the world. HudPools puts a part under its layer; after that PlaceOver or
 * FloatOver can move it, both by way of PointOver, until Remove sends it back. The free functions
 * fill labels, icons and images from a hero's data.
 */
#include "game/battle/hud/HudParts.h"

#include "engine/render/Camera.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Screen.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/setup/DataBridge.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/rendering/ResolutionController.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::Battle::UI {

// --- Moments ---

Observable<Ref<Actor>> Moments::PlayerSpawned() {
  return Postman::SceneBroker().Receive<Events::Battle::PlayableCharacterSpawned>().Select([](const auto& told) { return told.Actor(); });
}

Observable<Ref<Actor>> Moments::CharacterSpawned() {
  return Postman::SceneBroker().Receive<Events::Battle::CharacterSpawned>().Select([](const auto& told) { return told.Actor(); });
}

Observable<Unit> Moments::PartyWiped() {
  return Postman::SceneBroker()
      .Receive<Events::Battle::PartyDestroyed>()
      .Where([](const auto& wipe) { return wipe.IsPlayableParty(); })
      .AsUnit();
}

Observable<Unit> Moments::Continued() { return Postman::SceneBroker().Receive<Events::Battle::OnContinued>().AsUnit(); }

Observable<Unit> Moments::Finish() {
  // IsMapFinished counts only once it holds a value. First closes the merged stream, so a battle
  // that gives both signs is told of once.
  return Engine::Merge(Postman::SceneBroker().Receive<Events::Battle::StartBattleFinishPhaseA>().AsUnit(),
                       BattleManager::Instance()->IsMapFinished().NotNull().AsUnit())
      .First();
}

Observable<Unit> Moments::Defeat(const Ref<Actor>& actor) {
  // The actor is captured by value because the stream outlives this call. Without the filter,
  // anybody's knockout would count as his defeat.
  const auto isHis = [actor](const auto& told) { return told.Actor() == actor; };
  Broker& scene = Postman::SceneBroker();
  return Engine::Merge(scene.Receive<Events::Battle::Knockout>().Where(isHis).AsUnit(),
                       scene.Receive<Events::Battle::Exit>().Where(isHis).AsUnit())
      .First();
}

Observable<Unit> Moments::HitPoints(const ActorStatus& status) {
  // Neither number is passed on: whoever listens reads both from the status, so one handler serves
  // a change of either.
  return Engine::Merge<std::int32_t>(status.ReactiveHP(), status.ReactiveRemainHP()).AsUnit();
}

Observable<Unit> Moments::BlastDurability(const ActorStatus& status) {
  return Engine::Merge<std::int32_t>(status.ReactiveBlastDurability(), status.ReactiveRemainBlastDurability()).AsUnit();
}

// --- Pooled parts ---

void PoolableHudPart::Remove() {
  if (!IsPooledInstance()) ReturnToPool();
}

std::optional<vec2> PoolableHudPart::PointOver(vec3 worldPoint) const {
  const Ref<Engine::Camera> camera = Engine::Camera::Main();
  if (!camera) return std::nullopt;
  const vec3 onScreen = Rendering::ResolutionController::WorldToScreenPoint(camera, worldPoint);
  // A point behind the camera still projects to some x and y, and would put the part over
  // something that is not there.
  if (onScreen.z <= 0) return std::nullopt;
  // The result is in the parent's space, so the part must already hang under its layer when it is
  // placed.
  return Engine::Ui::ScreenPointToLocal(*Engine::RectTransform::Of(Transform()->Parent()), vec2(onScreen));
}

void PoolableHudPart::PlaceOver(vec3 worldPoint, vec2 offset) const {
  // The part stays active while hidden, so the next call with a visible point brings it back.
  constexpr vec2 outOfSight(0, -10'000);
  Transform()->SetLocalPosition(vec3(PointOver(worldPoint).value_or(outOfSight) + offset, 0));
}

void PoolableHudPart::FloatOver(vec3 worldPoint) const {
  PlaceOver(worldPoint);
  const Engine::RectTransform& layer = *Engine::RectTransform::Of(Transform()->Parent());
  const vec3 place = Transform()->LocalPosition();
  // For a layer stretched over its parent, SizeDelta is negative by the height it lacks, so
  // `panels` is the height of the strip above it. With an edge at 490 and panels of 100, a part at
  // 530 is held at 490, while one at 600 is left where it is. A hidden part lies far below the
  // edge and stays hidden.
  const float edge = layer.Rect().max.y, panels = -layer.SizeDelta().y;
  if (place.y > edge && place.y < edge + panels) Transform()->SetLocalPosition({place.x, edge, 0});
}

Ref<PoolableHudPart> HudPools::RentCopy(const Ref<SceneObject>& original, const Ref<Engine::Transform>& layer) {
  const Ref<PoolableHudPart> part = pools.Rent(original);
  part->Transform()->SetParent(layer, false);
  // SetParent alone does not promise the last place to a part that is already a child of this
  // layer, so its index is set as well.
  part->Transform()->SetSiblingIndex(layer->ChildCount());
  return part;
}

// The text is escaped before the bold tags go round it; the other way about, the tags would be
// printed too.
void Write(Engine::Label& label, std::string_view text) { label.SetText("<b>" + Engine::RichText::Escape(text) + "</b>"); }

// --- A hero, wherever he is shown ---

void ElementMatchEffect::Show(const ActorStatus& status, const Ref<Engine::Transform>& parent, float scale) {
  // Hiding first keeps a repeated Show from leaving the earlier effect behind, and clears it for a
  // hero who no longer qualifies.
  Hide();
  if (status.FormationNumber() < 2) return;
  effect = EffectSpawner::CreateElementMatchLoop(status.Element());
  if (!effect) return;
  effect->Transform()->SetParent(parent, false);
  effect->Transform()->SetLocalScale(vec3(scale));
}

void ShowFace(QV::UI::Icons::Icon& icon, const PartyMember& member) {
  const ActorStatus& status = *member.Status();
  icon.SetupBasicParts(QV::UI::Icons::IconInfo::IngameHeroIconInfo(member.Entity()->FacialIconPath,
                                                                   static_cast<std::uint8_t>(status.Element()),
                                                                   static_cast<std::uint8_t>(status.Job()), status.Rarity()));
}

void ShowElement(Engine::Image& image, std::int32_t packageHash, const ActorStatus& status) {
  // An element without a sprite in the package switches the image off; a later call that finds one
  // switches it on again.
  const Ref<Engine::Sprite> sprite = QV::UI::SpritePackageManager::Instance().FindSprite(packageHash, static_cast<int>(status.Element()));
  image.SetSprite(sprite);
  image.SetEnabled(static_cast<bool>(sprite));
}

Subscription FollowHelperTime(const Ref<Engine::Label>& label) {
  // The time that arrives is only a signal; the text is fetched ready-made from Environment. The
  // label is captured by value, as the subscription lasts beyond this call.
  return Environment::Instance().HelperAvailableTime().Subscribe(
      [label] { Write(*label, Environment::Instance().HelperAvailableTimeToString()); });
}

Engine::Tween Refill(std::function<void(float)> show) {
  return BattleAdjusters::Instance()->ContinueAdjuster->HitPointGauge.Tween(std::move(show));
}

}  // namespace Radez::QV::Battle::UI
