#include "game/ui/toast/Toaster.h"

#include "engine/core/Clock.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiTweens.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/net/WebView.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/menu/HeaderUI.h"

namespace Radez::QV::Toast {

REGISTER(Toaster)

namespace SceneNames = SceneManagements::SceneNames;

namespace {

constexpr double freshSeconds = 0.5;     // a hint that was given at most so long before a boss came is about him
constexpr double understoodSeconds = 2;  // who is interrupted later need not say it again
constexpr double nameSeconds = 1;        // to read who is coming

}  // namespace

// What waits outlives scenes.
struct Toaster::Waiting {
  struct Talk {
    InstantTalk words;
    double since = Engine::Clock::RealTime(), heardSince = 0;
  };
  static Waiting& Get() { return Engine::Single<Waiting>(); }

  Queue system, news, battle, effect, force;
  std::deque<Talk> talks;
  std::optional<Talk> heard;         // the last one, until it is interrupted
  std::optional<ToastMessage> read;  // likewise, of the battle's own
  double readSince = 0;
  double bannerSince = 0;
  double silentUntil = 0;
  bool hasStage = false;
  bool isTopFree = false;
  std::set<ToastType> dammedUp;
  std::vector<FacialIcon> facialIcons;
  enum class Room { Any, Battle, Draw, Quiet } room = Room::Any;  // the present scene's
  bool isAmongOthers = false;
};

// --- Registering ---

void Toaster::RegisterSystemToastMessage(std::string message, MessageType messageType, Seconds duration) {
  Waiting::Get().system.push_back({.MessageType = messageType, .Message = std::move(message), .Duration = duration});
}
void Toaster::RegisterNews(std::string message) {
  Waiting::Get().news.push_back({.MessageType = MessageType::Info, .Message = std::move(message), .Duration = ToastDefaultDuration});
}
void Toaster::RegisterBattleToastMessage(std::string message, MessageType messageType, Seconds duration) {
  Waiting::Get().battle.push_back({.MessageType = messageType, .Message = std::move(message), .Duration = duration});
}
void Toaster::RegisterForceToastMessage(std::string message, MessageType messageType, Seconds duration) {
  Waiting::Get().force.push_back({.MessageType = messageType, .Message = std::move(message), .Duration = duration});
}
void Toaster::RegisterEffectToastMessage(std::string message, EffectType effectType) {
  // Such news makes old of what was said before.
  if (effectType == EffectType::NegativeB) {
    Waiting& waiting = Waiting::Get();
    const auto isOld = [now = Engine::Clock::RealTime()](const Waiting::Talk& talk) { return now - talk.since > freshSeconds; };
    waiting.effect.clear();
    std::erase_if(waiting.battle, [](const ToastMessage& toast) { return toast.MessageType == MessageType::Info; });
    std::erase_if(waiting.talks, isOld);
    if (waiting.heard && isOld(*waiting.heard)) waiting.heard.reset();
  }
  Waiting::Get().effect.push_back({.EffectType = effectType, .Message = std::move(message)});
}

void Toaster::RegisterInstantTalk(TalkerType talkerType, IconType facialType, std::string talkerName, std::string message,
                                  Seconds duration) {
  RegisterInstantTalk({}, std::move(talkerName), std::move(message), duration);
  const std::vector<FacialIcon>& icons = Waiting::Get().facialIcons;
  const auto talker = std::ranges::find(icons, talkerType, &FacialIcon::talkerType);
  if (talker == icons.end() || !talker->package) return;
  if (const Ref<Engine::Sprite> face = talker->package->Find(static_cast<int>(facialType))) {
    InstantTalk& talk = Waiting::Get().talks.back().words;
    talk.Icon = face->Texture();
    talk.IconArea = face->UvArea();
  }
}

void Toaster::RegisterInstantTalk(const Ref<Engine::Texture>& icon, std::string talkerName, std::string message, Seconds duration) {
  Waiting::Get().talks.push_back({{.TalkerName = std::move(talkerName),
                                   .Message = std::move(message),
                                   .Icon = icon,
                                   .Duration = duration < 0s ? InstantTalkDefaultDuration : duration}});
}

void Toaster::DamUp(ToastType toastType) { Waiting::Get().dammedUp.insert(toastType); }
void Toaster::BurstOut(ToastType toastType) { Waiting::Get().dammedUp.erase(toastType); }

void Toaster::ClearMessages(ToastType type) {
  switch (type) {
    case ToastType::System:
      Waiting::Get().news.clear();
      Waiting::Get().system.clear();
      return;
    case ToastType::Battle: return Waiting::Get().battle.clear();
    case ToastType::Effect: return Waiting::Get().effect.clear();
    case ToastType::Force: return;
  }
}

void Toaster::ForgetFight() {
  Waiting& waiting = Waiting::Get();
  waiting.battle.clear();
  waiting.effect.clear();
  waiting.talks.clear();
  waiting.heard.reset();
  waiting.read.reset();
  KeepSilent(300ms);  // what is being said goes too
}

void Toaster::KeepSilent(Seconds duration) { Waiting::Get().silentUntil = Engine::Clock::RealTime() + duration.count(); }

void Toaster::GiveStage(bool isGiven) { Waiting::Get().hasStage = isGiven; }

void Toaster::FreeTop(bool isFree) { Waiting::Get().isTopFree = isFree; }

// --- Showing ---

void Toaster::OnCreated() {
  Waiting::Get().facialIcons = facialIcons;
  SceneManagements::SceneRootManager::Instance()
      .NowSceneName()
      .Subscribe([this](const std::string& name) { FollowScene(name); })
      .AddTo(this);
  isPlaying = Engine::CombineLatest<bool>({systemToast->IsPlaying(), battleToast->IsPlaying(), instantTalk->IsPlaying()})
                  .Select([](const std::vector<bool>& views) { return std::ranges::find(views, true) != views.end(); })
                  .ToProperty();
  CombineLatest(isPlaying, effectToast->IsPlaying())
      .Subscribe([this](bool hasWords, bool hasBanner) { GetComponent<Engine::Canvas>()->SetEnabled(hasWords || hasBanner); })
      .AddTo(this);
}

void Toaster::FollowScene(const std::string& name) {
  using Room = Waiting::Room;
  const bool isDraw = name == SceneNames::HeroGachaNormal || name == SceneNames::EquipGachaNormal;
  const bool isQuiet = name == SceneNames::Talk || name == SceneNames::Gacha;
  const Room next = name == SceneNames::Battle ? Room::Battle : isDraw ? Room::Draw : isQuiet ? Room::Quiet : Room::Any;
  // A battle talks on while a popup is open, and must not cover it. Elsewhere the balloon explains the popup.
  instantTalk->GetComponent<Engine::Canvas>()->SetOverrideSorting(next == Room::Battle);
  const Room left = std::exchange(Waiting::Get().room, next);
  if (left != next && next == Room::Battle) Waiting::Get().talks.clear();  // they are not about the fight
  Waiting::Get().isAmongOthers = name == SceneNames::Arena;
  GiveStage(false);
  FreeTop(false);
  // Who is cut short goes from where he stands.
  if (left == next || (left != Room::Battle && left != Room::Draw)) return instantTalk->Transform()->SetParent(TalkPlace(), false);
  ForgetFight();
  instantTalk->Dismiss();
}

void Toaster::OnFrame() {
  Waiting& waiting = Waiting::Get();
  ShowNext(waiting.force, ToastType::Force, systemToast);
  ShowNext(waiting.system, ToastType::System, systemToast);
  if (!waiting.isAmongOthers) ShowNext(waiting.news, ToastType::System, systemToast);
  if (waiting.room == Waiting::Room::Battle) return SpeakInBattle();
  ShowNextBanner();
  if (!systemToast->IsPlaying().Value()) ShowNextTalk();  // which would stand before it
}

// A banner does not wait for the end of a talk: it tells who is coming.
void Toaster::SpeakInBattle() {
  Waiting& waiting = Waiting::Get();
  const bool isSilent = Engine::Clock::RealTime() < waiting.silentUntil;
  waiting.isTopFree ? TakeTop() : ClearTop();
  if (waiting.hasStage && !isSilent) {
    ShowNextBanner();
    return ShowNextTalk();
  }
  ClearStage();
  if (isSilent && effectToast->IsPlaying().Value()) effectToast->Dismiss();
  const bool isDangerNear = !waiting.effect.empty() && waiting.effect.front().EffectType == EffectType::NegativeB;
  if ((isSilent || isDangerNear) && battleToast->IsPlaying().Value()) InterruptToast();
  if (instantTalk->IsPlaying().Value() && (isSilent || !waiting.effect.empty())) InterruptTalk();
  const auto isSpeaking = [this] {
    return battleToast->IsPlaying().Value() || effectToast->IsPlaying().Value() || instantTalk->IsPlaying().Value();
  };
  if (isSilent || isSpeaking()) return;
  ShowNextBanner();
  if (!isSpeaking()) ShowNext(waiting.battle, ToastType::Battle, battleToast);
  if (!isSpeaking()) ShowNextTalk();
}

// A battle has its gauges at the top; everywhere else what matters is below: what a draw has brought, the buttons of a popup.
const Ref<Engine::Transform>& Toaster::TalkPlace() const {
  const Waiting& waiting = Waiting::Get();
  return waiting.room != Waiting::Room::Battle ? highTalkPlace : waiting.hasStage ? stageTalkPlace : lowTalkPlace;
}

// Who still speaks when the fight goes on rises to the usual place: below lies the ground that one must leave in time.
void Toaster::ClearStage() {
  const Ref<Engine::RectTransform> talk(Engine::RectTransform::Of(instantTalk->Host()));
  if (talk->Parent() != stageTalkPlace.Get()) return;
  talk->SetParent(lowTalkPlace);
  AnchorTo(talk, vec2(0), 300ms).Ease(Engine::Ease::InOutCubic);
}

// The gauges have gone. What was being said when a boss came makes room for his name.
void Toaster::TakeTop() {
  if (effectToast->Transform()->Parent() == stageBannerPlace.Get()) return;
  if (!Waiting::Get().effect.empty()) effectToast->Dismiss();
  effectToast->Transform()->SetParent(stageBannerPlace, false);
}

// The gauges come back. In a room the name may have come late, and is read to its end below them.
void Toaster::ClearTop() {
  if (effectToast->Transform()->Parent() != stageBannerPlace.Get()) return;
  if (Engine::Clock::RealTime() - Waiting::Get().bannerSince > nameSeconds) effectToast->Dismiss();
  effectToast->Transform()->SetParent(Transform(), false);
}

void Toaster::InterruptTalk() {
  Waiting& waiting = Waiting::Get();
  instantTalk->Dismiss();
  const std::optional<Waiting::Talk> talk = std::exchange(waiting.heard, std::nullopt);
  if (talk && Engine::Clock::RealTime() - talk->heardSince < understoodSeconds) waiting.talks.push_front(*talk);
}

// What is only news is old by then. Who warns says it again.
void Toaster::InterruptToast() {
  Waiting& waiting = Waiting::Get();
  battleToast->Dismiss();
  const std::optional<ToastMessage> toast = std::exchange(waiting.read, std::nullopt);
  const bool isUnderstood = Engine::Clock::RealTime() - waiting.readSince >= understoodSeconds;
  if (toast && toast->MessageType == MessageType::Warning && !isUnderstood) waiting.battle.push_front(*toast);
}

void Toaster::ShowNextBanner() {
  Queue& banners = Waiting::Get().effect;
  if (banners.empty() || effectToast->IsPlaying().Value()) return;
  effectToast->Play(banners.front());
  Waiting::Get().bannerSince = Engine::Clock::RealTime();
  banners.pop_front();
}

void Toaster::ShowNextTalk() {
  Waiting& waiting = Waiting::Get();
  if (waiting.talks.empty() || instantTalk->IsPlaying().Value()) return;
  waiting.heard = waiting.talks.front();
  waiting.heard->heardSince = Engine::Clock::RealTime();
  waiting.talks.pop_front();
  instantTalk->Transform()->SetParent(TalkPlace(), false);
  instantTalk->Play(waiting.heard->words);
}

void Toaster::ShowNext(Queue& queue, ToastType type, const Ref<TextToastView>& view) {
  if (queue.empty() || view->IsPlaying().Value() || !MayShow(type)) return;
  if (view == systemToast) {
    // Behind a balloon nobody would read it. That of a battle stands lower.
    if (instantTalk->IsPlaying().Value() && Waiting::Get().room != Waiting::Room::Battle) return;
    PlaceSystemToast();
  } else {
    Waiting::Get().read = queue.front();
    Waiting::Get().readSince = Engine::Clock::RealTime();
  }
  view->Play(queue.front());
  queue.pop_front();
}

// It may cover the header, but neither a title nor the way back, which stand there where no header is.
void Toaster::PlaceSystemToast() const {
  const auto& menu = UI::GlobalMenuUI::Instance();
  systemToast->Transform()->SetParent(menu && menu->Header()->IsEnable() ? headerPlace : titlePlace, false);
}

bool Toaster::MayShow(ToastType type) const {
  const Waiting& waiting = Waiting::Get();
  if (SceneManagements::SceneRootManager::Instance().IsLoading().Value() || Networking::WebView::IsOpened()) return false;
  if (type == ToastType::Force) return true;
  return !waiting.dammedUp.contains(type) && waiting.room == (type == ToastType::Battle ? Waiting::Room::Battle : Waiting::Room::Any);
}

}  // namespace Radez::QV::Toast
