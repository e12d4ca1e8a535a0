/*
 * Keeps the top strip in step with the player's account, wallet, stamina and notices. Initialize
 * wires the buttons, draws every value once without a tween and then subscribes to the table
 * events, the announcement count and the stamina manager. From then on an event redraws the parts
 * that its table feeds. Gathered gold and mana are held in local sums on top of the wallet counts
 * until a credit event takes them off again.
 */
#include "game/ui/menu/HeaderUI.h"

#include "engine/data/Text.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/account/StaminaManager.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Home.h"
#include "game/net/AnnounceAsset.h"
#include "game/ui/popup/OpenPopup.h"

namespace Radez::QV::UI {

REGISTER(HeaderUI)

using Models::UserParams;
using Models::Users;
using Models::UserWallets;
using Serialization::PlayerPrefsSerializer;
using Stamina::StaminaManager;

void HeaderUI::Initialize() {
  menuButton->OnClick().Subscribe([] { Popup::Open({"Menu", "HeaderMenu"}); }).AddTo(this);
  staminaButton->OnClick().Subscribe([] { Popup::Open({"Stamina", "RecoveryItem"}); }).AddTo(this);
  gold.RegisterValueChangeSE("SE_0018");
  mana.RegisterValueChangeSE("SE_0018");
  RefreshUser();
  RefreshRank();
  RefreshExp();
  RefreshWallet(true);
  RefreshJewel(true);
  RefreshStamina(true);
  RefreshBadge();
  FollowAccount();
  FollowTables();
  FollowStamina();
}

void HeaderUI::FollowAccount() {
  const auto user = Users::My();
  // std::exchange stores the present account and returns the former one, so the sums are cleared
  // just when the two differ. With gatherer 7 and account 9, gatherer becomes 9 and both sums 0; a
  // second call with 9 leaves them alone. Without a user nothing changes, so the same account
  // finds its sums again after a logout.
  if (user && std::exchange(gatherer, user->AccountId) != user->AccountId) localGold = localMana = 0;
}

void HeaderUI::FollowTables() {
  using namespace Events;
  // The empty type_identity argument carries the event type, so that the lambda can deduce it and
  // the calls below need no explicit template syntax.
  const auto on = [this]<class Event>(std::type_identity<Event>, auto action) {
    Postman::GlobalBroker().Receive<Event>().Subscribe(action).AddTo(this);
  };
  on(std::type_identity<UsersReloaded>(), [this] {
    RefreshRank();
    FollowAccount();
  });
  on(std::type_identity<UserProfilesReloaded>(), [this] { RefreshUser(); });
  on(std::type_identity<UserWalletsReloaded>(), [this] { RefreshWallet(false); });
  on(std::type_identity<UserJewelsReloaded>(), [this] { RefreshJewel(false); });
  on(std::type_identity<UserParamsReloaded>(), [this] {
    RefreshBadge();
    RefreshStamina(false);
    RefreshExp();
  });
  // The credit comes off the sums first, then both numbers are redrawn with 0 added. With 50
  // gathered and 30 credited, 20 stay on top of the wallet count.
  on(std::type_identity<ZadezedeSystems::PostedZadezedeGather>(), [this](const ZadezedeSystems::PostedZadezedeGather& credited) {
    localGold -= credited.Gold();
    localMana -= credited.Mana();
    RefreshGoldLocal(0, false);
    RefreshManaLocal(0, false);
  });
  Networking::AnnounceAsset::NewBadgeCount()
      .Subscribe([this](int count) {
        newAnnounceCount = count;
        RefreshBadge();
      })
      .AddTo(this);
}

void HeaderUI::FollowStamina() {
  const StaminaManager& stamina = StaminaManager::Instance();
  stamina.NowStamina().Subscribe([this](std::uint16_t value) { nowStamina.ExecuteTween(value); }).AddTo(this);
  stamina.MaxStamina().Subscribe([this](std::uint16_t value) { maxStamina.ExecuteTween(value); }).AddTo(this);
  stamina.RestTimePerStamina().Subscribe([this](std::uint32_t seconds) { RefreshStaminaRecoveryRestTime(seconds); }).AddTo(this);
  stamina.IsMax().Subscribe([this](bool isMax) { recoveryRestTimePerStamina->SetEnabled(!isMax); }).AddTo(this);
}

// The login is read when Open is called, not when the stream is subscribed, so a stream must not
// be kept across a login or logout.
Observable<Unit> HeaderUI::Open(GlobalMenuUIFadeType type) { return SwitchEnable(Users::IsLogin(), type); }

void HeaderUI::ChangeInteractable(bool isEnable) {
  menuButton->SetInteractable(isEnable);
  staminaButton->SetInteractable(isEnable);
}

// --- What it shows ---

void HeaderUI::RefreshUser() {
  const auto profile = Models::UserProfiles::My();
  // The name in the local preferences stands in while nobody is logged in, and also when a login
  // has no profile yet.
  userName->SetText(Users::IsLogin() && profile ? profile->Name
                                                : PlayerPrefsSerializer::GetString(Serialization::PrefsKeys::TutorialUserName));
}

void HeaderUI::RefreshRank() {
  const auto user = Users::My();
  userRank->SetText(std::to_string(user ? user->Rank : 1));
}

void HeaderUI::RefreshExp() {
  const auto user = Users::My();
  const auto parameters = UserParams::My();
  const auto rank = parameters ? parameters->RankParam() : nullptr;
  // With no user, parameters or rank the gauge is emptied, so it does not keep the progress of an
  // earlier account.
  userRankExpGauge->SetFillAmount(user && rank ? rank->Progress(user->Exp) : 0);
}

void HeaderUI::RefreshBadge() {
  // Null while logged out, so presents and followers then count for nothing. Announcements are
  // added either way.
  const auto parameters = Users::IsLogin() ? UserParams::My() : nullptr;
  const int count = (parameters ? static_cast<int>(parameters->PresentCount) : 0) + newAnnounceCount;
  badgeIcon.ChangeValue(count);
  // A count hides no mark that stands, nor does a new one come beside it.
  const bool isNew = parameters && parameters->NewFollower;
  // With a count of 3 and a new follower the mark is left as it was; with a count of 0 it is
  // shown. Without a new follower it is hidden whatever the count.
  if (count <= 0 || !isNew) newMark->SetActive(isNew);
}

void HeaderUI::RefreshWallet(bool isSkipTween) {
  // The sound needs an open strip and a number that may move, so the first drawing and changes
  // behind a closed strip are silent.
  const bool isLogin = Users::IsLogin(), isPlaySE = IsEnable() && !isSkipTween;
  gold.ExecuteTween(isLogin ? UserWallets::GoldCount() : 0, {.isSkipTween = isSkipTween, .isPlaySE = isPlaySE});
  mana.ExecuteTween(isLogin ? UserWallets::ManaCount() : 0, {.isSkipTween = isSkipTween, .isPlaySE = isPlaySE});
}

// The amount is an addition, not a total, and 0 only redraws. With 1000 in the wallet and 20
// gathered before, an amount of 30 makes the sum 50 and shows 1050. While logged out nothing is
// added and 0 is shown.
void HeaderUI::RefreshGoldLocal(std::int64_t amount, bool isSkipTween) {
  const bool isLogin = Users::IsLogin();
  if (isLogin) localGold += amount;
  gold.ExecuteTween(isLogin ? UserWallets::GoldCount() + localGold : 0,
                    {.isSkipTween = isSkipTween, .isPlaySE = IsEnable() && !isSkipTween});
}

void HeaderUI::RefreshManaLocal(std::int64_t amount, bool isSkipTween) {
  const bool isLogin = Users::IsLogin();
  if (isLogin) localMana += amount;
  mana.ExecuteTween(isLogin ? UserWallets::ManaCount() + localMana : 0,
                    {.isSkipTween = isSkipTween, .isPlaySE = IsEnable() && !isSkipTween});
}

void HeaderUI::RefreshJewel(bool isSkipTween) {
  jewel.ExecuteTween(Users::IsLogin() ? Models::UserJewels::TotalJewels() : 0, {.isSkipTween = isSkipTween});
}

void HeaderUI::RefreshStamina(bool isSkipTween) {
  StaminaManager& stamina = StaminaManager::Instance();
  // The manager is refreshed before its values are read, as they could otherwise date from before
  // the reload that led here.
  stamina.Refresh();
  nowStamina.ExecuteTween(stamina.NowStamina().Value(), {.isSkipTween = isSkipTween});
  maxStamina.ExecuteTween(stamina.MaxStamina().Value(), {.isSkipTween = isSkipTween});
}

void HeaderUI::RefreshStaminaRecoveryRestTime(std::uint32_t restTime) {
  // Whole minutes, then the remaining seconds padded to two digits: 125 gives 2:05 and 59 gives
  // 0:59.
  recoveryRestTimePerStamina->SetText(Engine::Format("{0}:{1:D2}", restTime / 60, restTime % 60));
}

}  // namespace Radez::QV::UI
