/*
 * Runs the row of icons that leads from scene to scene, and keeps its focus, badges and signs up
 * to date. Initialize ties the icons and messages to the methods; a tap goes to ChangeScene, which
 * notes the target in comingScene and starts the load. Touches during the change reach
 * NoteLateTouch, which stores a lateWish that OnFrame follows once the new scene stands.
 * RefreshArenaIcon looks for the next opening and sets a timer that calls it again.
 */
#include "game/ui/menu/FooterUI.h"

#include "engine/data/Localization.h"
#include "engine/device/App.h"
#include "engine/ui/Label.h"
#include "engine/ui/Screen.h"
#include "game/app/scenes/Afterimage.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Missions.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/data/quests/EventQuests.h"
#include "game/data/quests/UserWorlds.h"
#include "game/data/town/Town.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Popups.h"
#include "game/foundation/time/Times.h"
#include "game/net/Hosts.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(FooterIcon)
REGISTER(FooterUI)

using Engine::Localize;
using SceneManagements::SceneRootManager;
using SceneManagements::SceneTransitionData;
using TimeManagements::Times;

namespace {

// None where the player sees himself what to do: at home and on the map it stands beside the missions.
std::string_view NextScene(std::string_view nowScene) {
  using namespace SceneManagements;
  if (!Models::Users::IsTutorialCompleted()) return "";
  // A mission outranks presents and new places: those are asked about only when none is picked
  // out.
  const auto mission = Models::Missions::PickedOut();
  if (mission && (nowScene == SceneNames::Home || nowScene == SceneNames::Quest)) return "";
  if (mission && mission->IsAboutHarderLevel()) return SceneNames::Quest;
  if (mission) return mission->IsAboutGrowingHeroes() ? SceneNames::Hero : SceneNames::Home;
  const auto parameters = Models::UserParams::My();
  if (parameters && parameters->CallsToPresents()) return SceneNames::Home;
  return Models::UserLocations::HasNewPlace() ? SceneNames::Quest : "";
}

// One accessible quest is enough; with none, First gives an empty result.
bool IsArenaOpen() { return static_cast<bool>(Models::EventQuests::PvEQuests().First(std::mem_fn(&Models::EventQuest::IsAccessible))); }

}  // namespace

void FooterIcon::ChangeFocus(bool isFocus) {
  this->isFocus = isFocus;
  filter->SetEnabled(isFocus);
  // A focused icon that cannot be tapped shows no filter.
  filter->Host()->SetActive(isFocus && Button()->Interactable());
  // Not every icon has a badge. Where there is one, it hides while the icon's own scene is shown.
  if (badgeRoot) badgeRoot->SetActive(!isFocus);
}

// Call it once: a second call would subscribe everything again, and a tap would be handled twice.
void FooterUI::Initialize() {
  for (const Ref<FooterIcon>& icon : Icons())
    icon->Button()->OnClick().Subscribe([this, icon] { ChangeScene(icon->SceneName()); }).AddTo(this);
  Broker& broker = Postman::GlobalBroker();
  broker.Receive<Events::RefreshHomeFooterBadgeEvent>().Subscribe([this] { RefreshHomeBadge(); }).AddTo(this);
  broker.Receive<Events::GlobalMenu::RefreshFooterArenaIconEvent>()
      .Subscribe([this] {
        RefreshArenaIcon();
        RefreshNextSign();
      })
      .AddTo(this);
  broker.Receive<Events::UserParamsReloaded>().Subscribe([this] { RefreshNextSign(); }).AddTo(this);
  broker.Receive<Events::PopupClosedEvent>().Subscribe([this] { RefreshNextSign(); }).AddTo(this);  // the presents' box calls but once
  SceneRootManager& scenes = SceneRootManager::Instance();
  scenes.NowSceneName()
      .Subscribe([this](const std::string& name) {
        ChangeFocus(name);
        RefreshNextSign();
      })
      .AddTo(this);
  SceneManagements::Afterimage::Touches().Subscribe([this](vec2 point) { NoteLateTouch(point); }).AddTo(this);
  // A change may have been refused.
  scenes.IsLoading().Where(std::logical_not()).Subscribe([this, &scenes] { ChangeFocus(scenes.NowSceneName().Value()); }).AddTo(this);
  // The arena's timer may have come due while the game was away, so the state is worked out anew
  // on return.
  Engine::App::Paused()
      .Where([this](bool isPaused) { return !isPaused && IsEnable(); })
      .Subscribe([this] { RefreshArenaIcon(); })
      .AddTo(this);
}

// This turns on the arena's button too, even while the arena is closed; ChangeScene therefore
// checks the opening itself.
void FooterUI::ChangeInteractable(bool isEnable) {
  for (const Ref<FooterIcon>& icon : Icons()) icon->Button()->SetInteractable(isEnable);
}

void FooterUI::ChangeFocus(const std::string& sceneName) const {
  for (const Ref<FooterIcon>& icon : Icons()) icon->ChangeFocus(icon->SceneName() == sceneName);
}

// Who changes his mind while a scene still comes is led on as soon as it is there.
void FooterUI::NoteLateTouch(vec2 point) {
  // comingScene is set from the accepted tap until FollowLateWish has dealt with the arrival.
  // Outside that span touches mean nothing here.
  if (comingScene.empty()) return;
  for (const Ref<FooterIcon>& icon : Icons()) {
    if (!icon->Button()->Interactable()) continue;
    const Engine::RectTransform& place = *Engine::RectTransform::Of(icon->Transform());
    const auto touched = Engine::Ui::ScreenPointToLocal(place, point);
    // The strip itself may have slid away below.
    const bool isAtItsHeight = point.y < Engine::Screen::SafeArea().min.y + place.Size().y * Engine::Screen::PixelsPerUnit();
    // Sideways the icon's own place counts, upwards the height above the safe area. An icon 100
    // wide takes less than 50 to either side of its centre. A later touch on another icon replaces
    // the wish.
    if (touched && isAtItsHeight && std::abs(touched->x - place.Rect().Centre().x) < place.Size().x / 2) lateWish = icon->SceneName();
  }
}

void FooterUI::FollowLateWish() {
  const SceneRootManager& scenes = SceneRootManager::Instance();
  // Waits until loading, fading, covering and the scene's own screen change are all over, and
  // tries again in the next frame.
  if (comingScene.empty() || scenes.IsLoading().Value() || SceneManagements::Afterimage::Opacity() > 0 || WaitingUI::IsCovering() ||
      scenes.NowSceneRoot()->ScreenChanger().IsChanging())
    return;
  // An error may have led elsewhere: from the title, say, no button leads on.
  const std::string& nowScene = scenes.NowSceneName().Value();
  // Both notes are emptied whatever comes of them, so an old wish cannot act after a later change.
  // This must precede ChangeScene, which sets comingScene anew.
  const bool isThere = std::exchange(comingScene, {}) == nowScene;
  const std::string wish = std::exchange(lateWish, {});
  if (isThere && !wish.empty() && wish != nowScene && !Popup::PopupManager::Instance().IsOpened()) ChangeScene(wish);
}

void FooterUI::OnFrame() {
  // Comes before the check below, so a wish is followed even while the footer is disabled.
  FollowLateWish();
  if (!IsEnable()) return;
  for (const Ref<FooterIcon>& icon : Icons()) icon->SyncFlash();
}

void FooterUI::ChangeScene(const std::string& sceneName) {
  // A tap during a load changes nothing here; NoteLateTouch is what remembers it.
  if (SceneRootManager::Instance().IsLoading().Value()) return;
  if (sceneName == SceneManagements::SceneNames::Arena && !IsArenaOpen()) {
    Popup::CommonPopupUtility::OpenSingleButtonPopup("", Localize("Messages/EmptyEventQuest_Description"), Localize("Words/Close"))
        .Subscribe();
    // The icon may still look open when the event has just ended, so it is brought up to date.
    return RefreshArenaIcon();
  }
  comingScene = sceneName;
  // A wish left from before must not override this newer choice.
  lateWish.clear();
  ChangeFocus(sceneName);  // the touch is answered before anything is loaded
  SceneRootManager::Instance().LoadNextScene(sceneName, SceneTransitionData::CreateDefaultFadeInTransition(50ms),
                                             SceneTransitionData::CreateDefaultFadeOutTransition(50ms));
}

void FooterUI::RefreshHomeBadge() const { homeIcon->Badge().ChangeValue(Models::UserPlacements::FinishedConstructionCount()); }

void FooterUI::RefreshNextSign() const {
  const std::string_view next = NextScene(SceneRootManager::Instance().NowSceneName().Value());
  // Every icon is told, so the old mark goes as the new one appears.
  for (const Ref<FooterIcon>& icon : Icons()) icon->ChangeNext(icon->SceneName() == next);
}

// --- The arena opens and closes by the clock ---

void FooterUI::RefreshArenaIcon() {
  if (!Models::Users::IsTutorialCompleted()) return;
  const bool isOpen = IsArenaOpen();
  arenaIcon->Button()->SetInteractable(isOpen);
  inSessionView->SetActive(isOpen);
  openSign->SetActive(Networking::Hosts::Get().IsShared);
  // Both views are hidden first, since an open arena returns before ShowNextOpening could choose
  // between them.
  nextOpenView->SetActive(false);
  waitingView->SetActive(false);
  if (isOpen) return;

  std::optional<Engine::DateTime> next;
  for (const auto event : Models::EventQuests::All().Where(std::mem_fn(&Models::EventQuest::IsMultiplayEvent))) {
    // A window before the event itself begins does not count.
    const auto term = event->NearestOpenTerm();
    // An empty optional is less than any value, so a missing time yields to the other. If the
    // event starts at 18:00 and its window at 12:00, 18:00 counts. With neither, the event is
    // skipped.
    const auto opening = std::max(event->HasPeriod() ? std::optional(event->StartedAt) : std::nullopt,
                                  term ? std::optional(term->NearestStartedAt()) : std::nullopt);
    // Keeps the earliest opening among the events that are not finished.
    if (!event->IsFinished() && opening && (!next || *opening < *next)) next = opening;
  }
  ShowNextOpening(next.value_or(Engine::DateTime()));
}

void FooterUI::ShowNextOpening(Engine::DateTime time) {
  // Compares calendar days, not hours: at 23:00 an opening at 01:00 is not today, though only two
  // hours off.
  const bool isToday = time.Midnight() == Times::Now().Midnight();
  nextOpenView->SetActive(isToday);
  waitingView->SetActive(!isToday);
  const Engine::TimeSpan rest = Times::Future(time);
  // The hour is named only for an opening that is today and still ahead.
  nextOpenTime->SetText(isToday && rest > Engine::TimeSpan(0) ? Localize("Words/Footer_ArenaStatus_02", Engine::FormatDate("HH:mm", time))
                                                              : Localize("Words/Footer_ArenaStatus_03"));
  // Done before the return below, so that no timer for an earlier answer lives on.
  arenaCheck.Clear();
  // A timer for a past time could fire at once, refresh, and come back here without end.
  if (Times::IsPast(time)) return;
  // When it fires, the refresh either opens the arena or finds the next time and sets a new timer.
  // While the footer is disabled it passes without effect.
  Engine::Timer(rest).Where([this] { return IsEnable(); }).Subscribe([this] { RefreshArenaIcon(); }).AddTo(arenaCheck);
}

}  // namespace Radez::QV::UI
