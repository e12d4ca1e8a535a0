/*
 * Tints a set of renderers by writing one flash colour into a property block and handing that
 * block to each of them. Two tweens drive the colour towards black: one runs once per damage
 * message, the other repeats until it is killed or replaced. Both write the same shader property,
 * so while they overlap the later write is the one that shows.
 */
#include "game/battle/effects/RendererFlashController.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"

namespace Radez::QV::Battle {

REGISTER(Adjusters::RendererFlashAdjuster)
REGISTER(Adjusters::OutlineAdjuster)

RendererFlashController::RendererFlashController(const Adjusters::FlashRegulation& regulation, Block block)
    : materialPropertyBlock(block ? std::move(block) : std::make_shared<Engine::PropertyBlock>()), regulation(regulation) {}

// Its models may be in their pool by now, and must not come out of it half lit.
RendererFlashController::~RendererFlashController() {
  // Asked before the kills, since afterwards no tween would be active and the tint would remain.
  if (damageTweener.IsActive() || smashableTweener.IsActive()) SetColor(Colour::Black);
  // Both tweens call back into this object, so neither may outlive it.
  damageTweener.Kill();
  smashableTweener.Kill();
}

RendererFlashController::Ptr RendererFlashController::Attach(const Ref<Actor>& actor, const Adjusters::FlashRegulation& regulation,
                                                             Block block, const Holders& holders) {
  return Attach(actor->Host(), actor->Provider(), regulation, std::move(block), holders);
}

RendererFlashController::Ptr RendererFlashController::Attach(const Ref<SceneObject>& owner, Broker& provider,
                                                             const Adjusters::FlashRegulation& regulation, Block block,
                                                             const Holders& holders) {
  const auto controller = std::make_shared<RendererFlashController>(regulation, std::move(block));
  controller->AddRenderer(holders);
  provider.Receive<Events::Battle::DamageNotifier>()
      .Subscribe([controller] {
        // A body whose renderers are all gone or disabled starts no flash; a single enabled one is
        // enough.
        const auto isShown = [](const Ref<Engine::Renderer>& renderer) { return renderer && renderer->Enabled(); };
        if (std::ranges::any_of(controller->renderers, isShown)) controller->CreateDamageTweener();
      })
      .AddTo(owner);
  return controller;
}

void RendererFlashController::AddRenderer(const Ref<Rendering::RendererHolder>& holder) {
  if (holder) renderers.insert(renderers.end(), holder->Renderers().begin(), holder->Renderers().end());
}

void RendererFlashController::AddRenderer(const Holders& holders) {
  for (const Ref<Rendering::RendererHolder>& holder : holders) AddRenderer(holder);
}

void RendererFlashController::CreateDamageTweener() {
  // A new hit restarts the flash from its full colour. Without the kill, the old tween would go on
  // writing its darker colour in between.
  damageTweener.Kill();
  damageTweener = Flash(regulation.Damage);
}

void RendererFlashController::Repeat(const Adjusters::FlashTweenRegulation& flash) {
  smashableTweener.Kill();
  smashableTweener = Flash(flash).Loops(Engine::Endless);
}

void RendererFlashController::KillSmashableTweener() {
  // Without this return, a call with no repeating flash would blacken a damage flash that is still
  // running.
  if (!smashableTweener.IsActive()) return;
  smashableTweener.Kill();
  SetColor(Colour::Black);  // or an enemy whose gauge has recovered would stay tinted until the next hit
}

Engine::Tween RendererFlashController::Flash(const Adjusters::FlashTweenRegulation& flash) {
  return Engine::Animate([from = flash.Color] { return from; }, [this](Colour colour) { SetColor(colour); }, Colour::Black,
                         Seconds(flash.Duration))
      .Ease(flash.Ease);
}

void RendererFlashController::SetColor(Colour colour) {
  // Only the flash property is written, so what others have put into the shared block reaches the
  // renderers along with it.
  materialPropertyBlock->SetColor(Engine::ShaderProperty::Flash, colour);
  for (const Ref<Engine::Renderer>& renderer : renderers)
    if (renderer) renderer->SetPropertyBlock(*materialPropertyBlock);
}

}  // namespace Radez::QV::Battle
