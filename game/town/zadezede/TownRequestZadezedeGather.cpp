/*
 * Carries what the ResourceBuffer has gathered to the server, one report at a time. A timer starts
 * quiet reports, and a change of scene waits for a last one; both go through Request. There a
 * snapshot is taken out for sending, and it ends in one of three ways: confirmed, handed back as
 * unsent, or written off when its fate is unknown. isConnecting spans the whole of it and keeps
 * the two ways from overlapping.
 */
#include "game/town/zadezede/TownRequestZadezedeGather.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/foundation/events/Home.h"
#include "game/foundation/objects/SceneSingle.h"
#include "game/net/QVResponseException.h"
#include "game/ui/icons/PresentInfo.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/menu/HeaderUI.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::Home {

REGISTER(TownRequestZadezedeGather)

using SceneManagements::SceneRootManager;
using UserData::ResourceBuffer;

namespace {

void Confirm(const ResourceBuffer::Resource& sent, const Protocol::ZadezedeGatherResponse& answer) {
  ResourceBuffer::Instance().OnCompleteRequest(sent);
  // The event tells the amounts that were sent, while the toasts go by the rewards in the answer.
  // A reward for which no info can be generated is passed over.
  Events::ZadezedeSystems::PostedZadezedeGather::Get(sent.Gold, sent.Mana, sent.ZadezedeCount).PublishGlobal();
  for (const Protocol::RewardViewModelData& reward : answer.Payload.Rewards)
    if (const auto info = Present::PresentInfoGenerator::Generate(reward.PresentType, reward.PresentId, reward.Amount))
      Toast::Toaster::RegisterSystemToastMessage(Engine::Localize("Messages/Toast_ZadezedeItemDrop", info->Name, info->Amount));
}

// By now the server may have forgotten that it has booked it, so it is not sent again. The header no longer adds it: the server's next word
// says whether it was.
void WriteOff(const ResourceBuffer::Resource& sent) {
  const auto& menu = UI::GlobalMenuUI::Instance();
  if (!menu || !menu->Header()) return;
  const Ref<UI::HeaderUI>& header = menu->Header();
  // Widened before the sign is turned: an unsigned 32-bit 5 negated as it stands would wrap to
  // 4294967291.
  header->RefreshGoldLocal(-std::int64_t{sent.Gold}, false);
  header->RefreshManaLocal(-std::int64_t{sent.Mana}, false);
}

}  // namespace

Ref<TownRequestZadezedeGather> TownRequestZadezedeGather::Instance() { return SceneSingle<TownRequestZadezedeGather>(); }

void TownRequestZadezedeGather::OnCreated() {
  SceneSingle<TownRequestZadezedeGather>() = this;
  // Subscribed at creation and not in Setup, so that leaving waits for a report even if the quiet
  // ones were not begun. Forced changes are let through without one.
  SceneRootManager::ReceiveStartTransitionSceneEvent()
      .Where([](const Events::StartTransitionSceneEvent& change) { return !change.IsForceSequence(); })
      .Subscribe([this] { OnChangeSceneStart(); })
      .AddTo(this);
}

void TownRequestZadezedeGather::Setup() {
  Engine::Interval(IntervalRequestDuration)
      .Where([this] {
        // Tested afresh at each tick. A tick that fails is just dropped, and the next one, five
        // seconds later, tries again.
        return !SceneRootManager::Instance().IsLoading().Value() && !isConnecting && !Networking::IsConnecting() && !isLocked &&
               CanRequest();
      })
      .Subscribe([this] { RequestQuietly(); })
      .AddTo(this);
}

bool TownRequestZadezedeGather::CanRequest() { return ResourceBuffer::Instance().Requestable().ZadezedeCount > 0; }

// Several times, since only while nothing else has been sent does the server know by the call's key whether it has booked it.
void TownRequestZadezedeGather::RequestQuietly() {
  Request({.IsBackgroundConnection = true, .DisableErrorAction = true, .QuietTries = 3}).Subscribe().AddTo(this);
}

Observable<Unit> TownRequestZadezedeGather::ReportAll() {
  return Engine::Watch(this, [this] { return isConnecting; }).First([](bool isBusy) { return !isBusy; }).SelectMany([this] {
    // Asked only when the running report has ended, so it goes by what is left then and not by
    // what was there at the call. With nothing to send there is still one value, which
    // OnChangeSceneStart takes for success.
    return CanRequest() ? Request({}) : Engine::ReturnUnit();
  });
}

Observable<Unit> TownRequestZadezedeGather::Request(Networking::ApiRequestOption option) {
  return Engine::Defer([this, option] {
    // Inside Defer the snapshot is taken on subscription, not when Request is called. The handlers
    // below hold their own copy, so they settle exactly this amount, whatever is gathered while
    // the call is under way.
    const ResourceBuffer::Resource sent = ResourceBuffer::Instance().Requestable();
    ResourceBuffer::Instance().OnStartRequest(sent);
    isConnecting = true;
    return Networking::Send(sent.ToRequestParameter(), option)
        .Do([sent](const Protocol::ZadezedeGatherResponse& answer) { Confirm(sent, answer); })
        .AsUnit()
        .Catch<Exceptions::QVResponseException>([sent](const Exceptions::QVResponseException& error) {
          // Only an error that rules out arrival gives the amounts back to the buffer; otherwise
          // they might be booked twice. Either way the stream ends without a value, which tells
          // ReportAll's caller of the failure.
          error.MayHaveArrived ? WriteOff(sent) : ResourceBuffer::Instance().OnUnsentRequest(sent);
          return Engine::Empty<Unit>();
        })
        .Catch([sent] {
          // Other errors say nothing about arrival, so they are treated as if the report might
          // have got through.
          WriteOff(sent);
          return Engine::Empty<Unit>();
        })
        .OnCancel([sent] { WriteOff(sent); })
        .Finally([self = Ref<TownRequestZadezedeGather>(this)] {
          // Runs after success, error and cancelling alike, or ReportAll would wait forever. The
          // subscription may be cancelled because the component goes, hence the test of self.
          if (self) self->isConnecting = false;
        });
  });
}

Routine TownRequestZadezedeGather::OnChangeSceneStart() {
  if (co_await ReportAll())
    SceneRootManager::Instance().TransitionAllow();
  else
    SceneRootManager::Instance().EndTransitionDisallow();
}

}  // namespace Radez::QV::Home
