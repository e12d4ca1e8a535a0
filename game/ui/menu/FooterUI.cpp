#include "game/ui/menu/FooterUI.h"

#include "engine/data/Localization.h"
#include "engine/device/App.h"
#include "engine/ui/Label.h"
#include "game/app/Neighbours.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/foundation/time/Times.h"
#include "game/ui/menu/Rooms.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::UI {

REGISTER(FooterIcon)
REGISTER(FooterUI)

using Engine::Localize;
using SceneManagements::SceneRootManager;
using SceneManagements::SceneTransitionData;
using TimeManagements::Times;

void FooterIcon::ChangeFocus(bool isFocus) {
  this->isFocus = isFocus;
  filter->SetEnabled(isFocus);
  filter->Host()->SetActive(isFocus && Button()->Interactable());
  if (badgeRoot) badgeRoot->SetActive(!isFocus);
}

void FooterUI::Initialize() {
  for (const Ref<FooterIcon>& icon : Icons())
    icon->Button()->OnClick().Subscribe([this, icon] { ChangeScene(icon->SceneName()); }).AddTo(this);
  Broker& broker = Postman::GlobalBroker();
  broker.Receive<Events::RefreshHomeFooterBadgeEvent>().Subscribe([this] { RefreshHomeBadge(); }).AddTo(this);
  broker.Receive<Events::GlobalMenu::RefreshFooterArenaIconEvent>().Subscribe([this] { RefreshArenaIcon(); }).AddTo(this);
  SceneRootManager::Instance()
      .NowSceneName()
      .Subscribe([this](const std::string& name) {
        for (const Ref<FooterIcon>& icon : Icons()) icon->ChangeFocus(icon->SceneName() == name);
      })
      .AddTo(this);
  Engine::App::Paused()
      .Where([this](bool isPaused) { return !isPaused && IsEnable(); })
      .Subscribe([this] { RefreshArenaIcon(); })
      .AddTo(this);
}

void FooterUI::ChangeInteractable(bool isEnable) {
  for (const Ref<FooterIcon>& icon : Icons()) icon->Button()->SetInteractable(isEnable);
}

void FooterUI::OnFrame() {
  if (!IsEnable()) return;
  for (const Ref<FooterIcon>& icon : Icons()) icon->SyncFlash();
}

void FooterUI::ChangeScene(const std::string& sceneName) {
  const auto events = Neighbours::Get().CoopEvents();
  if (sceneName == SceneManagements::SceneNames::Arena && std::ranges::none_of(events, &Neighbours::CoopEvent::IsAccessible)) {
    Popup::CommonPopupUtility::OpenSingleButtonPopup("", Localize("Messages/EmptyEventQuest_Description"), Localize("Words/Close"))
        .Subscribe();
    return RefreshArenaIcon();
  }
  if (!Rooms::HasScene(sceneName)) return;
  SceneRootManager::Instance().LoadNextScene(sceneName, SceneTransitionData::CreateDefaultFadeInTransition(50ms),
                                             SceneTransitionData::CreateDefaultFadeOutTransition(50ms));
}

void FooterUI::RefreshHomeBadge() const { homeIcon->Badge().ChangeValue(Neighbours::Get().FinishedConstructionCount()); }

// --- The arena opens and closes by the clock ---

void FooterUI::RefreshArenaIcon() {
  if (!Models::Users::IsTutorialCompleted()) return;
  const std::vector<Neighbours::CoopEvent> events = Neighbours::Get().CoopEvents();
  const bool isOpen = std::ranges::any_of(events, &Neighbours::CoopEvent::IsAccessible);
  arenaIcon->Button()->SetInteractable(isOpen);
  inSessionView->SetActive(isOpen);
  nextOpenView->SetActive(false);
  waitingView->SetActive(false);
  if (isOpen) return;

  std::optional<Engine::DateTime> next;
  for (const Neighbours::CoopEvent& event : events) {
    // A window before the event itself begins does not count.
    const auto opening = std::max(event.StartedAt, event.NearestStartedAt);
    if (!event.IsFinished && opening && (!next || *opening < *next)) next = opening;
  }
  ShowNextOpening(next.value_or(Engine::DateTime()));
}

void FooterUI::ShowNextOpening(Engine::DateTime time) {
  const bool isToday = time.Midnight() == Times::Now().Midnight();
  nextOpenView->SetActive(isToday);
  waitingView->SetActive(!isToday);
  const Engine::TimeSpan rest = Times::Future(time);
  nextOpenTime->SetText(isToday && rest > Engine::TimeSpan(0) ? Localize("Words/Footer_ArenaStatus_02", Engine::FormatDate("HH:mm", time))
                                                              : Localize("Words/Footer_ArenaStatus_03"));
  arenaCheck.Clear();
  if (Times::IsPast(time)) return;
  Engine::Timer(rest).Where([this] { return IsEnable(); }).Subscribe([this] { RefreshArenaIcon(); }).AddTo(arenaCheck);
}

}  // namespace Radez::QV::UI
