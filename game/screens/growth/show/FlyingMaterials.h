#pragma once
// What was spent on a growth rises from below, circles around him who grows, and falls into him.
#include "engine/audio/Audio.h"
#include "game/screens/growth/GrowupArgument.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

class GrowupAnimationEffectController;

// One icon. It flies about the middle of its parent.
class GrowupAnimationItem : public Engine::Component {
  FIELDS(GrowupAnimationItem, (vec2, source, 0, -720), (vec2, orbit, 270, 110), (float, turnsASecond, 0.9f), (Seconds, riseTime, 0.4),
         (Seconds, fallTime, 0.3))

public:
  // The phase is its place on the circle, from 0 to 1.
  void SetIcon(const std::string& iconAssetBundleName, float phase);
  void StartAnimation();
  // Publishes EndItemAnimation when it has arrived.
  void StartEndStateAnimation();
  void StopAnimation();
  void OnFrame() override;

private:
  float turns = 0, height = 0;
  float risen = 0, fallen = 0;  // 0 to 1
  Subscriptions flight;
};

// A plain member of the screen.
class GrowupAnimationItemManager {
  FIELDS(GrowupAnimationItemManager, (Seconds, itemAnimationTotalTime, 1), (Seconds, nextAnimationTime, 0.5),
         (Seconds, effectDelayTime, 0.5), (Ref<GrowupAnimationItem>, growupAnimationItem), (Ref<Engine::Transform>, itemIconRoot),
         (std::size_t, maxItem, 50))

public:
  void Setup(const std::vector<Screens::SpentMaterial>& materials, Screens::GrowupType type, GrowupAnimationEffectController& effects);
  // Publishes StartGrowupAnimation with that id when all have landed.
  void StartView(std::int32_t animationId);
  void StopItemAnimation();
  void StopSE() { se.Stop(); }
  void DestroyItems();

private:
  Routine StartItemAnimation();
  void OnLanded(std::int32_t animationId) const;

  std::vector<Ref<GrowupAnimationItem>> itemIcons;
  Screens::GrowupType growupType{};
  GrowupAnimationEffectController* effectController = nullptr;  // of its screen
  Engine::Playback se;
  Subscriptions disposable;
};

}  // namespace Radez::QV::UI
