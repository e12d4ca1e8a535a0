#pragma once
#include "engine/data/DateTime.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/controls/Button.h"
#include "game/ui/icons/BadgeIcon.h"
#include "game/ui/menu/GlobalUIBase.h"

namespace Radez::QV::UI {

// A button that leads to a scene. While that scene is shown it glows and takes no taps.
class FooterIcon : public Engine::Component {
  FIELDS(FooterIcon, (std::string, sceneName), (Ref<Engine::RaycastArea>, filter), (Ref<SceneObject>, flash), (Icons::BadgeIcon, badgeIcon),
         (Ref<SceneObject>, badgeRoot),  // not there while in focus; may be none
         (Ref<SceneObject>, nextSign))   // likewise

public:
  const std::string& SceneName() const { return sceneName; }
  const Ref<Engine::Button>& Button() {
    if (!button) button = GetComponent<Engine::Button>();
    return button;
  }
  const Icons::BadgeIcon& Badge() const { return badgeIcon; }

  void ChangeFocus(bool isFocus);
  void ChangeNext(bool isNext) {
    if (nextSign) nextSign->SetActive(isNext);
  }
  void SyncFlash() { flash->SetActive(isFocus && Button()->Interactable()); }

private:
  Ref<Engine::Button> button;
  bool isFocus = false;
};

// The strip at the bottom, with a button for each of the five scenes between which the player goes about.
class FooterUI : public GlobalUIBase {
  // Of the arena: when it opens next, that nothing opens today, that it is open now.
  FIELDS(FooterUI, (Ref<FooterIcon>, homeIcon), (Ref<FooterIcon>, heroIcon), (Ref<FooterIcon>, arenaIcon), (Ref<FooterIcon>, questIcon),
         (Ref<FooterIcon>, gachaIcon), (Ref<SceneObject>, nextOpenView), (Ref<Engine::Label>, nextOpenTime),
         (Ref<SceneObject>, waitingView), (Ref<SceneObject>, inSessionView),
         (Ref<SceneObject>, openSign))  // calls into the open arena, where others can be met

public:
  void Initialize() override;
  void ChangeInteractable(bool isEnable) override;
  void OnFrame() override;

  void RefreshHomeBadge() const;
  void RefreshArenaIcon();

private:
  std::array<Ref<FooterIcon>, 5> Icons() const { return {homeIcon, heroIcon, questIcon, arenaIcon, gachaIcon}; }
  void ChangeScene(const std::string& sceneName);
  void ChangeFocus(const std::string& sceneName) const;
  void RefreshNextSign() const;  // over the scene where the player does what comes next
  void ShowNextOpening(Engine::DateTime time);

  void NoteLateTouch(vec2 point);
  void FollowLateWish();

  SubscriptionSlot arenaCheck;
  std::string comingScene;  // that a button leads to, until it is there
  std::string lateWish;     // for yet another one
};

}  // namespace Radez::QV::UI
