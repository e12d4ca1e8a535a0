#include "game/ui/toast/Toaster.h"

#include "game/app/scenes/SceneRootManager.h"
#include "game/net/WebView.h"

namespace Radez::QV::Toast {

REGISTER(Toaster)

namespace SceneNames = SceneManagements::SceneNames;

// What waits outlives scenes.
struct Toaster::Waiting {
  static Waiting& Get() { return Engine::Single<Waiting>(); }

  Queue system, battle, effect, force;
  std::deque<InstantTalk> talks;
  std::set<ToastType> dammedUp;
  std::vector<FacialIcon> facialIcons;
  enum class Room { Any, Battle, Draw, Quiet } room = Room::Any;  // the present scene's
};

// --- Registering ---

void Toaster::RegisterSystemToastMessage(std::string message, MessageType messageType, Seconds duration) {
  Waiting::Get().system.push_back({.MessageType = messageType, .Message = std::move(message), .Duration = duration});
}
void Toaster::RegisterBattleToastMessage(std::string message, MessageType messageType, Seconds duration) {
  Waiting::Get().battle.push_back({.MessageType = messageType, .Message = std::move(message), .Duration = duration});
}
void Toaster::RegisterForceToastMessage(std::string message, MessageType messageType, Seconds duration) {
  Waiting::Get().force.push_back({.MessageType = messageType, .Message = std::move(message), .Duration = duration});
}
void Toaster::RegisterEffectToastMessage(std::string message, EffectType effectType) {
  Waiting::Get().effect.push_back({.EffectType = effectType, .Message = std::move(message)});
}

void Toaster::RegisterInstantTalk(TalkerType talkerType, IconType facialType, std::string talkerName, std::string message,
                                  Seconds duration) {
  RegisterInstantTalk({}, std::move(talkerName), std::move(message), duration);
  const std::vector<FacialIcon>& icons = Waiting::Get().facialIcons;
  const auto talker = std::ranges::find(icons, talkerType, &FacialIcon::talkerType);
  if (talker == icons.end() || !talker->package) return;
  if (const Ref<Engine::Sprite> face = talker->package->Find(static_cast<int>(facialType))) {
    InstantTalk& talk = Waiting::Get().talks.back();
    talk.Icon = face->Texture();
    talk.IconArea = face->UvArea();
  }
}

void Toaster::RegisterInstantTalk(const Ref<Engine::Texture>& icon, std::string talkerName, std::string message, Seconds duration) {
  Waiting::Get().talks.push_back({.TalkerName = std::move(talkerName),
                                  .Message = std::move(message),
                                  .Icon = icon,
                                  .Duration = duration < 0s ? InstantTalkDefaultDuration : duration});
}

void Toaster::DamUp(ToastType toastType) { Waiting::Get().dammedUp.insert(toastType); }
void Toaster::BurstOut(ToastType toastType) { Waiting::Get().dammedUp.erase(toastType); }

void Toaster::ClearMessages(ToastType type) {
  switch (type) {
    case ToastType::System: return Waiting::Get().system.clear();
    case ToastType::Battle: return Waiting::Get().battle.clear();
    case ToastType::Effect: return Waiting::Get().effect.clear();
    case ToastType::Force: return;
  }
}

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
  // A battle has its gauges at the top; everywhere else what matters is below: what a draw has brought, the buttons of a popup.
  instantTalk->Transform()->SetParent(next == Room::Battle ? lowTalkPlace : highTalkPlace, false);
  const Room left = std::exchange(Waiting::Get().room, next);
  if (left == next || (left != Room::Battle && left != Room::Draw)) return;
  // What a battle or a draw still had to say does not matter any more.
  ClearMessages(ToastType::Battle);
  ClearMessages(ToastType::Effect);
  Waiting::Get().talks.clear();
  instantTalk->Dismiss();
}

void Toaster::OnFrame() {
  Waiting& waiting = Waiting::Get();
  ShowNext(waiting.force, ToastType::Force, systemToast);
  ShowNext(waiting.system, ToastType::System, systemToast);
  ShowNext(waiting.battle, ToastType::Battle, battleToast);
  const auto take = [](auto& queue, const auto& view) {
    if (queue.empty() || view->IsPlaying().Value()) return;
    view->Play(queue.front());
    queue.pop_front();
  };
  take(waiting.effect, effectToast);
  take(waiting.talks, instantTalk);
}

void Toaster::ShowNext(Queue& queue, ToastType type, const Ref<TextToastView>& view) {
  if (queue.empty() || view->IsPlaying().Value() || !MayShow(type)) return;
  view->Play(queue.front());
  queue.pop_front();
}

bool Toaster::MayShow(ToastType type) const {
  const Waiting& waiting = Waiting::Get();
  if (SceneManagements::SceneRootManager::Instance().IsLoading().Value() || Networking::WebView::IsOpened()) return false;
  if (type == ToastType::Force) return true;
  return !waiting.dammedUp.contains(type) && waiting.room == (type == ToastType::Battle ? Waiting::Room::Battle : Waiting::Room::Any);
}

}  // namespace Radez::QV::Toast
