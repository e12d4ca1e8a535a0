#pragma once
// A gimmick's looks may stand in another scene than the gimmick. A connector on them finds it by its id.
#include "game/battle/effects/Fwd.h"
#include "game/battle/models/Fwd.h"
#include "game/world/gimmicks/GimmickBehavior.h"

namespace Engine {
class Animator;
}

namespace Radez::QV::Maps::Gimmicks {

class BaseConnector : public Engine::Component {
  FIELDS(BaseConnector, (std::int32_t, gimmickID),  // 0: the gimmick that it stands on or below
         (bool, collisionAsParent, true),           // it becomes the gimmick's child
         (bool, syncTransform))                     // it takes the gimmick's place, turn and size

public:
  std::int32_t GimmickID() const;
  virtual bool Connect();     // whether this call connected it
  void OnStarted() override;  // tries, and again with each scene that is loaded

protected:
  void Attach(const Ref<GimmickBehavior>& gimmick);

  Ref<GimmickBehavior> behavior;
};

class GimmickConnector : public BaseConnector {};

// The looks of a breakable, which vanish when it breaks.
class BreakableConnector : public BaseConnector {
  FIELDS(BreakableConnector, (OptionalObject, damagedEffect), (OptionalObject, brokenEffect), (Seconds, damagedEffectDuration, 2),
         (Seconds, brokenEffectDuration, 2))

public:
  bool Connect() override;

protected:
  virtual void OnDamaged();
  virtual void OnBroken();
  void SpawnBrokenEffect();
};

// Those that flash at each blow, and stay lying when it breaks.
class BreakableAnimatorConnector : public BreakableConnector {
  FIELDS(BreakableAnimatorConnector, (Ref<Engine::Animator>, animator),
         (Ref<Animations::SerializableAnimatorOverrideController>, controller), (std::string, defaultMotion, "Move"),
         (std::string, downMotion, "DownStart"), (bool, drawsCamera))  // all is lost with it, so all look at it then

public:
  void OnCreated() override;

protected:
  void OnDamaged() override;
  void OnBroken() override;

private:
  void Flash();

  std::shared_ptr<Battle::RendererFlashController> flashController;
};

// On the map's templates for chests and wooden boxes. One that no treasure has made removes itself.
class TreasureConnector : public BaseConnector {
  FIELDS(TreasureConnector, (std::optional<Ref<Engine::Animator>>, animator), (std::string, stateName),  // played when it opens
         (OptionalObject, openEffect), (Seconds, openEffectDuration, 2), (GimmickSound, sound))

public:
  void ConnectToGimmick(const Ref<GimmickBehavior>& gimmick);
  Ref<GimmickBehaviorTreasure> Treasure() const;
  bool Connect() override { return true; }
  void OnStarted() override;

private:
  void OnOpened();

  bool isCreatedByCollisionScene = false;
};

}  // namespace Radez::QV::Maps::Gimmicks
