/*
 * Shows the player's profile and rank beside the leader of his default party, in figures and as a
 * model. The profile part is filled at the start and again whenever the profiles are reloaded,
 * which is how an edited name or comment gets here. The leader's part is filled once. Its model
 * loads in a routine, and OnClosed takes down what that has set up.
 */
#include "game/menus/account/UserStatusPopup.h"

#include "game/battle/display/MannequinCharacter.h"
#include "game/battle/display/ModelViewController.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/data/heroes/UserParties.h"
#include "game/foundation/events/App.h"
#include "game/menus/account/TextInputPopups.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI::Popup {

REGISTER(UserStatusPopup)

void UserStatusPopup::Initialize(const PopupInitializeBaseData& /*data*/) {
  // A default party with a leader has to exist, since both are used without asking.
  const auto leader = Models::UserParties::GetDefaultParty()->LeaderPartyHero();
  RefreshUserInfo();
  RefreshHeroStatus(*leader);
  // Ties the loading to the popup, because the routine uses members again after its wait.
  RefreshHeroModel(leader).AddTo(Disposables());
  using Edit = TextInputPopupInitializeData;
  WhenClicked(userNameInputButton, [this] { Show<TextInputPopup>(Edit::UserNameEditPopup(userName->Text())).Subscribe(); });
  WhenClicked(userCommentInputButton, [this] { Show<TextInputPopup>(Edit::UserCommentEditPopup(userComment->Text())).Subscribe(); });
  Postman::GlobalBroker().Receive<Events::UserProfilesReloaded>().Subscribe([this] { RefreshUserInfo(); }).AddTo(Disposables());
}

void UserStatusPopup::RefreshUserInfo() const {
  const auto user = Models::Users::My();
  const auto profile = Models::UserProfiles::My();
  const auto rank = Models::UserParams::My()->RankParam();
  userName->SetText(profile->Name);
  userComment->SetText(profile->Comment);
  userId->SetText(std::to_string(user->AccountId));
  userRank->SetText(std::to_string(rank->Rank));
  // The smaller value is subtracted, as unsigned numbers would wrap below zero: 500 needed and 420
  // reached leave 80, while 530 reached leave 0.
  nextRankExp->SetText(std::to_string(rank->NextRankExp - std::min<std::uint64_t>(user->Exp, rank->NextRankExp)));
  rankExpGauge->SetFillAmount(rank->Progress(user->Exp));
}

void UserStatusPopup::RefreshHeroStatus(const Models::UserPartyHero& leader) const {
  attack->SetText(std::to_string(leader.Attack()));
  defense->SetText(std::to_string(leader.Defense()));
  smash->SetText(std::to_string(leader.Smash()));
  blast->SetText(std::to_string(leader.Blast()));
  hp->SetText(std::to_string(leader.HP()));
}

// The leader comes by value, so the routine keeps its own pointer across the wait. The character
// is stored in the member before that wait, so that closing the popup during the loading finds it
// there to dispose of.
Routine UserStatusPopup::RefreshHeroModel(Models::RowPtr<Models::UserPartyHero> leader) {
  heroModelView->SetEnabled(false);
  mannequinCharacter = std::make_shared<Mannequin::MannequinCharacter>(
      leader, leader->Weapon(), Mannequin::MannequinSettings{.IdleIndex = Mannequin::MannequinIdle::Unique});
  co_await mannequinCharacter->Load();
  const auto model = mannequinCharacter->Mannequin();
  // Without a model the view stays switched off.
  if (!model) co_return;
  ModelViewController::Instance()->Show(*model, *heroModelView);
}

void UserStatusPopup::OnClosed() {
  // The view lets go of its picture first, before the character and the model behind it are taken
  // down.
  heroModelView->SetTexture(nullptr);
  mannequinCharacter->Dispose();
  ModelViewController::Instance()->DestroyModel();
}

}  // namespace Radez::QV::UI::Popup
