#pragma once
#include "engine/tween/Tween.h"
#include "game/battle/actors/Fwd.h"
#include "game/battle/effects/Fwd.h"
#include "game/foundation/rendering/OutlineController.h"
#include "game/foundation/rendering/RendererHolder.h"

namespace Radez::QV::Battle {

namespace Adjusters {

// From its colour to black.
struct FlashTweenRegulation {
  FIELDS(FlashTweenRegulation, (Colour, Color), (float, Duration), (Engine::Ease, Ease))
};
struct FlashRegulation {
  FIELDS(FlashRegulation, (FlashTweenRegulation, Damage), (FlashTweenRegulation, KnockOut), (FlashTweenRegulation, BlastMax))
};

class RendererFlashAdjuster : public Engine::Asset {
public:
  using Regulation = FlashRegulation;
  using TweenRegulation = FlashTweenRegulation;
  // Things that break flash like heroes, the town's creatures like enemies.
  FIELDS(RendererFlashAdjuster, (Regulation, Player), (Regulation, Enemy))
};

// The line around what the player's hero aims at.
class OutlineAdjuster : public Engine::Asset {
public:
  FIELDS(OutlineAdjuster, (Rendering::OutlineParameter, Targeted))
};

}  // namespace Adjusters

// Makes a body flash: once when it is hurt, and again and again while it is ready to be smashed.
class RendererFlashController {
public:
  using Ptr = std::shared_ptr<RendererFlashController>;
  using Block = std::shared_ptr<Engine::PropertyBlock>;  // shared with whoever else changes the looks of these renderers; or none
  using Holders = std::vector<Ref<Rendering::RendererHolder>>;

  RendererFlashController(const Adjusters::FlashRegulation& regulation, Block materialPropertyBlock);
  RendererFlashController(const RendererFlashController&) = delete;
  ~RendererFlashController();

  // It flashes at the owner's damage, and lives at least as long as the owner.
  static Ptr Attach(const Ref<Actor>& actor, const Adjusters::FlashRegulation& regulation, Block block, const Holders& holders);
  static Ptr Attach(const Ref<SceneObject>& owner, Broker& provider, const Adjusters::FlashRegulation& regulation, Block block,
                    const Holders& holders);
  void AddRenderer(const Ref<Rendering::RendererHolder>& holder);
  void AddRenderer(const Holders& holders);
  void AddRenderers(const std::vector<Ref<Engine::Renderer>>& more) { renderers.insert(renderers.end(), more.begin(), more.end()); }

  void CreateDamageTweener();
  void CreateSmashableTweenerAsKnockOut() { Repeat(regulation.KnockOut); }
  void CreateSmashableTweenerAsBlastMax() { Repeat(regulation.BlastMax); }
  void KillSmashableTweener();
  void SetColor(Colour colour);

private:
  Engine::Tween Flash(const Adjusters::FlashTweenRegulation& flash);
  void Repeat(const Adjusters::FlashTweenRegulation& flash);

  std::vector<Ref<Engine::Renderer>> renderers;
  Engine::Tween damageTweener, smashableTweener;
  Block materialPropertyBlock;
  Adjusters::FlashRegulation regulation;
};

}  // namespace Radez::QV::Battle
