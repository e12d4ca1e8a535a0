/*
 * Fills one place of the room with a member's card and the character of his leader. Refresh writes
 * the card each time but builds a character only when the place has none, so later calls leave the
 * standing one alone. LeaveLeaderHero and DestroyLeaderHero both clear the card through Reset and
 * differ in how the character goes. The card, the buttons and the character all read roomPlayer,
 * which is null while the place is free.
 */
#include "game/screens/coop/room/RoomPlayerSlot.h"

#include "engine/data/Localization.h"
#include "engine/net/RoomPlaces.h"
#include "game/battle/display/MannequinCharacter.h"
#include "game/coop/rooms/ArenaController.h"
#include "game/data/battle/Skills.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/ui/MaterialPresetAccessor.h"
#include "game/ui/loading/LoadingIndicator.h"

namespace Radez::QV::UI {

REGISTER(RoomStand)
REGISTER(RoomPlayerSlot)

void RoomPlayerSlot::OnCreated() {
  // This subscription stays while members come and go, so roomPlayer is read at the click and not
  // captured. The filter drops a click on a free place.
  masterMigrationButton->OnClick()
      .Where([this] { return static_cast<bool>(roomPlayer); })
      .Subscribe([this] { Coop::ArenaController::Instance()->ChangeMasterClient(roomPlayer); })
      .AddTo(this);
  appealButton->OnClick().Subscribe([this] { PlayAppeal(); }).AddTo(this);
}

// roomPlayer has to be set first, because RefreshUser and MakeCharacter dereference it. The leader
// in info is dereferenced as well, so a member whose information is incomplete must not get here.
void RoomPlayerSlot::Refresh(const Engine::RoomMemberPtr& member, const Coop::MemberInfo& info) {
  roomPlayer = member;
  accountId = member->AccountId();
  RefreshUser(info);
  RefreshHero(info);
}

// --- The card ---

void RoomPlayerSlot::RefreshUser(const Coop::MemberInfo& info) {
  userName->SetText(info.Name);
  // Resting wins over progress: a member whose line is down shows that even if he was ready. One
  // who waits without being ready gets an empty term, which clears the text. Without any progress
  // no branch runs and the former status stays.
  if (Engine::RoomPlaces::IsResting(*roomPlayer))
    ShowStatus("Words/Room_LineIsDown", false);
  else if (info.Progress == Coop::UserRoomProgressType::Waiting)
    ShowStatus(info.IsReady ? "Words/Ready" : "", info.IsReady);
  else if (info.Progress)
    ShowStatus("Words/Playing", false);
  masterMark->SetActive(roomPlayer->IsMaster());
  myselfMark->SetActive(roomPlayer->IsLocal());
  nowStamina->SetText(std::to_string(info.NowStamina));
  maxStamina->SetText(std::to_string(info.MaxStamina));
  staminaRoot->SetActive(true);
  masterMigrationButton->Host()->SetActive(Engine::RoomService::Get().LocalMember()->IsMaster() && !roomPlayer->IsLocal());
  takenCard->SetActive(true);
  stand->ShowTaken(true);
}

void RoomPlayerSlot::ShowStatus(std::string_view term, bool isReady) const {
  using namespace MaterialPresetNames;
  readyStatus->SetText(term.empty() ? "" : Engine::Localize(term));
  readyStatus->SetStyle(
      MaterialPresetAccessor::Instance()->FindPreset(isReady ? MainFontSDFRoomReadyStatus1 : MainFontSDFRoomReadyStatus2));
  readyFrame->SetActive(isReady);
  stand->ShowReady(isReady);
}

void RoomPlayerSlot::RefreshHero(const Coop::MemberInfo& info) {
  // A change of readiness or stamina also comes through here. Without this test each of them would
  // spawn the leader again.
  if (!mannequinCharacter) {
    mannequinCharacter = MakeCharacter(info);
    GenerateLeaderHero().AddTo(disposable);
  }
  // The picture follows the character that stands here, while element, job, rarity and level come
  // from the newest information.
  const Models::HeroEvolution& shown = *mannequinCharacter->HeroEvolution();
  const Coop::MemberInfo::LeaderInfo& leader = *info.Leader;
  auto icon = Icons::IconInfo::OutgameHeroIconInfo(shown.IconAssetBundleName(), leader.Element, leader.Job, leader.Rarity,
                                                   shown.Hero()->MaxRarity());
  icon.ValueType = Icons::Icon::ValueType::Level;
  icon.Value = std::to_string(leader.Level);
  iconView->Icon().ChangeVisible(true);
  iconView->Icon().SetupBasicParts(icon);
}

// --- The character ---

// Only the player's own leader is known with the skins that he wears.
Mannequin::MannequinCharacterPtr RoomPlayerSlot::MakeCharacter(const Coop::MemberInfo& info) const {
  using Mannequin::MannequinCharacter;
  const Mannequin::MannequinSettings settings{.Parent = stand->Point()};
  // The party id is read only for the local member. If his party is not found, he is built from
  // info like everybody else.
  if (const auto party = roomPlayer->IsLocal() ? Models::UserParties::First<&Models::UserParty::Id>(*info.PartyId) : nullptr)
    return std::make_shared<MannequinCharacter>(party->LeaderPartyHero(), party->LeaderPartyHero()->Weapon(), settings);
  return std::make_shared<MannequinCharacter>(info.Leader->Evolution, info.Leader->Weapon, settings);
}

Routine RoomPlayerSlot::GenerateLeaderHero() {
  // This copy keeps the character alive over the wait below, even if the field is emptied
  // meanwhile.
  const Mannequin::MannequinCharacterPtr character = mannequinCharacter;
  std::vector<std::string> bundles = character->Descriptors();
  bundles.push_back(character->HeroEvolution()->IconAssetBundleName());
  for (const auto skill : character->HeroEvolution()->GetActiveSkills())
    for (const auto phase : skill->PreviewActiveSkills()) bundles.push_back(phase->ActiveSkillThumbnailPath());
  // Nothing waits for these bundles; they load while the character spawns.
  AssetManagements::AssetBundleManager::Instance().LoadAll(bundles).Subscribe().AddTo(this);

  ShowLoading(true);
  co_await character->OnSpawned();
  character->Mannequin()->SetShadowEnable(true);
  character->Mannequin()->ExecuteCommand(Mannequin::MannequinCommand::Spawn);
  ShowLoading(false);
}

void RoomPlayerSlot::PlayAppeal() const {
  if (const auto model = Mannequin::ModelOf(mannequinCharacter)) model->ExecuteCommand(Mannequin::MannequinCommand::CommonAppealWithCV);
}

void RoomPlayerSlot::ShowLoading(bool isLoading) const { LoadingIndicator::LoadingStateChanged::Get(slotId, isLoading).PublishScene(); }

// --- Leaving ---

void RoomPlayerSlot::LeaveLeaderHero() {
  // Reset comes first because it ends the wait for the spawn. Emptying the field then lets the
  // next Refresh build a new character while this one is still on his way out.
  Reset();
  if (mannequinCharacter) SendAway(std::exchange(mannequinCharacter, nullptr));
}

// He goes on leaving when somebody else takes the place. One who has not appeared yet never will.
Routine RoomPlayerSlot::SendAway(Mannequin::MannequinCharacterPtr character) {
  character->Dispose();
  if (const auto model = character->Mannequin()) model->ExecuteCommand(Mannequin::MannequinCommand::Back);
  // Gives the Back command half a second to be seen before the model is destroyed.
  co_await Engine::Wait{0.5s};
  character->DestroyMannequin();
}

void RoomPlayerSlot::DestroyLeaderHero() {
  Reset();
  if (mannequinCharacter) std::exchange(mannequinCharacter, nullptr)->Remove();
}

void RoomPlayerSlot::Reset() {
  roomPlayer = nullptr;
  accountId.clear();
  userName->SetText("");
  ShowStatus("Words/WaitingForJoin", false);
  iconView->Icon().ChangeVisible(false);
  for (const Ref<SceneObject>& part : {masterMark, myselfMark, staminaRoot, takenCard}) part->SetActive(false);
  stand->ShowTaken(false);
  masterMigrationButton->Host()->SetActive(false);
  // Ending the wait here means that GenerateLeaderHero may not reach its own ShowLoading(false),
  // so the indicator is switched off separately.
  disposable.Clear();
  ShowLoading(false);
}

}  // namespace Radez::QV::UI
