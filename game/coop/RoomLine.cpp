/*
 * Chooses the road to the other players and watches over the line while a room is open. Connect
 * hands the room service a link from LinkOf: one to the broker on a shared host, or else one to
 * the hub in this process, which a frame hook steps. Reconnecting and TellOfBreaks both poll the
 * same reconnecting state. The delay and the giving up are shared by the whole process: the delay
 * is read when a link is made, and Connect clears the giving up.
 */
#include "game/coop/RoomLine.h"

#include "engine/core/Clock.h"
#include "engine/core/FrameLoop.h"
#include "engine/data/Localization.h"
#include "engine/net/Http.h"
#include "engine/net/RoomHub.h"
#include "engine/net/RoomPlaces.h"
#include "engine/net/broker/BrokerLink.h"
#include "game/app/boot/AppInfo.h"
#include "game/data/account/Users.h"
#include "game/net/ApiRequest.h"
#include "game/net/Hosts.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "game/ui/popup/CommonPopup.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Rooms.h"

namespace Radez::QV::Coop {

using UI::Popup::CommonPopup, UI::Popup::CommonPopupButtonPosition, UI::Popup::CommonPopupInitializeData;
using UI::Popup::PopupBase, UI::Popup::PopupManager;

namespace {

constexpr Engine::Seconds patienceOfTheOthers{15};

const Engine::FrameLoop::Hook servePeers(Engine::Phase::OutsideWork,
                                         [] { RoomLine::Hub().Step(Engine::Seconds(Engine::Clock::RealFrameTime())); });

Engine::Seconds brokerDelay{};
bool isGivenUp = false;

// Without a popup of its own: who waits for the connection tells the player. A broken line is not mended behind a request that is stuck.
Observable<Engine::BrokerLogin> AskForBrokerLogin(const std::string& room) {
  return Networking::Send(Protocol::RoomsLoginRequest{room}, {.Timeout = 12, .IsBackgroundConnection = true, .DisableErrorAction = true})
      .Select([](Protocol::RoomsLoginResponse response) {
        const auto login = Protocol::TakeSealed<Protocol::RoomsLogin>(response);
        return Engine::BrokerLogin{login.Address, login.Token, Engine::Seconds(login.Seconds)};
      });
}

bool IsReconnecting() { return Engine::RoomPlaces::IsReconnecting(); }

// The box goes by itself when the line is back, and has no answer then.
Observable<CommonPopupButtonPosition> AskMeanwhile(CommonPopupInitializeData box) {
  box.IsUnasked = true;
  return PopupManager::Instance().OpenPopup<CommonPopup>(box).SelectMany([](const Ref<CommonPopup>& opened) {
    // Closing waits until the box is fully opened: if the line is back while it still opens, it
    // goes on the first frame that finds it open. The subscription hangs on the box's own bag, so
    // the raw pointer is not used after the box has gone.
    Engine::EveryFrame()
        .First([box = opened.Get()](Unit) { return !IsReconnecting() && box->NowStatus() == PopupBase::StatusType::Opened; })
        .SelectMany([box = opened.Get()](Unit) { return box->Close(); })
        .Subscribe()
        .AddTo(opened->Disposables());
    return opened->WhenAnswered();
  });
}

std::shared_ptr<Engine::RoomLink> LinkOf(const std::string& account) {
  if (!RoomLine::IsShared()) return RoomLine::Hub().Link(account);
  return Engine::MakeBrokerLink(
      {.Account = account, .AskForLogin = AskForBrokerLogin, .Authority = Engine::Http::Trusted(), .Delay = brokerDelay});
}

}  // namespace

bool RoomLine::IsShared() { return Networking::Hosts::Get().IsShared; }

void RoomLine::Connect() {
  // Cleared first, or a room given up earlier would silence the word of a later loss.
  isGivenUp = false;
  const std::string account = std::to_string(Models::Users::My()->AccountId);
  Engine::RoomService::Get().Connect(LinkOf(account), account, AppInfo::Version());
}

Engine::Subscription RoomLine::HangUpWhenStuck() {
  // The count must stand still for 15 seconds and be above zero. A popup at second 0 and another
  // at second 10 hang up at second 25; if all are closed in time, the zero is filtered out.
  return UI::ApiPopupUtility::OpenCount().Debounce(patienceOfTheOthers).Where([](int openPopups) { return openPopups > 0; }).Subscribe([] {
    Engine::RoomService::Get().Disconnect();
  });
}

Observable<bool> RoomLine::Reconnecting() {
  return Engine::EveryFrame().Select([](Unit) { return IsReconnecting(); }).DistinctUntilChanged();
}

Routine RoomLine::TellOfBreaks() {
  using Data = CommonPopupInitializeData;
  const auto word = [](const char* term) { return Engine::Localize(term); };
  // The step of the loop also runs on each continue, so a box that ends at once cannot make the
  // loop spin within a frame.
  for (;; co_await Engine::NextFrame{}) {
    co_await Engine::Until{IsReconnecting};
    const auto notice = Data::SingleButtonPopup("", word("Messages/Room_Reconnecting"), word("Words/Result_LeaveRoom"), false);
    if (!co_await Engine::Ended(AskMeanwhile(notice))) continue;
    const auto question =
        Data::DoubleButtonPopup("", word("Messages/Room_LeaveCheck"), word("Words/Room_Stay"), word("Words/Result_LeaveRoom"));
    // An empty answer, from a box that closed by itself, is unequal to Right and counts as
    // staying. If the line is still down, the notice then opens again.
    if (co_await Engine::Ended(AskMeanwhile(question)) != CommonPopupButtonPosition::Right) continue;
    // Set before the disconnection, so that whoever hears of that can already ask IsGivenUp.
    isGivenUp = true;
    Engine::RoomService::Get().Disconnect();
  }
}

bool RoomLine::IsGivenUp() { return isGivenUp; }

void RoomLine::SetDelay(Engine::Seconds delay) { brokerDelay = delay; }

std::shared_ptr<Engine::RoomService> RoomLine::AddPeer(const std::string& account) {
  return Hub().AddPeer(account, Engine::RoomHub::Copies::None, AppInfo::Version());
}

Engine::RoomHub& RoomLine::Hub() { return Engine::Single<Engine::RoomHub>(); }

}  // namespace Radez::QV::Coop
