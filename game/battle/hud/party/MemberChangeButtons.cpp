/*
 * Keeps a button for each hero who waits. A click only publishes the wish to change; the button
 * swaps its hero when the MemberChanged message names that hero as the active one, and takes the
 * one who left in his place. What depends on the hero shown hangs on memberEvents, which is
 * cleared and filled again at each swap, while the other subscriptions last as long as the button.
 */
#include "game/battle/hud/party/MemberChangeButtons.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::Battle::UI {

REGISTER(MemberChangeButtonController)
REGISTER(MemberChangeButtonSpawner)

void MemberChangeButtonController::Initialize(const Ref<Actor>& actor, int number, const PartyMemberPtr& waiting,
                                              const Ref<MemberChangeButtonSpawner>& spawner) {
  button = GetComponent<Engine::Button>();
  parent = spawner;
  index = number;
  SetPartyMember(waiting);

  // The member is read at the click, not captured, since the button's hero changes over time.
  button->OnClick().Subscribe([this] { Events::Battle::MemberChange::Get(member).PublishScene(); }).AddTo(this);
  actor->Receive<Events::Battle::MemberChanged>()
      .Where([this](const auto& change) { return change.Party()->ActiveMember() == member; })
      .Subscribe([this](const auto& change) {
        // He who comes out gives up his number first, because SetPartyMember replaces the member.
        member->SetButtonIndex(0);
        SetPartyMember(change.LastMember());
      })
      .AddTo(this);
  Environment::Instance()
      .MemberChangeCoolTime()
      .Subscribe([this] { SetInteractable(Environment::Instance().CanMemberChange()); })
      .AddTo(this);
  Moments::PartyWiped().Subscribe([this] { memberEvents.Clear(); }).AddTo(this);
  Moments::Continued().Subscribe([this] { OnContinued(); }).AddTo(this);
  Moments::Finish().Subscribe([this] { elementMatchLoopEffect.Hide(); }).AddTo(this);
}

void MemberChangeButtonController::SetPartyMember(PartyMemberPtr waiting) {
  member = std::move(waiting);
  member->SetButtonIndex(index);
  ShowFace(icon->Icon(), *member);
  ShowElement(*elementIcon, QV::UI::SpritePackageHash::MarkElements, *member->Status());
  availableTimeParent->SetActive(member->IsHelper());
  ReceiveMemberEvent();
  CreateElementMatchEffect();
  if (!member->IsHelper()) return;
  // A helper moves to the front of the row. That shifts the others, so the whole row must be
  // numbered again.
  Transform()->SetSiblingIndex(0);
  parent->RefreshButtonIndex();
}

void MemberChangeButtonController::ReceiveMemberEvent() {
  // Without this the hero who left would go on moving the gauge.
  memberEvents.Clear();
  Moments::HitPoints(*member->Status())
      .Subscribe([this] {
        hitPoint->Set(member->Status()->HPRate());
        SetInteractable(Environment::Instance().CanMemberChange());
      })
      .AddTo(memberEvents);
  if (member->IsHelper()) FollowHelperTime(availableTime).AddTo(memberEvents);
}

void MemberChangeButtonController::SetInteractable(bool interactable) {
  // Both conditions count: the party must be able to change, and this hero must be available.
  button->SetInteractable(interactable && member->Status()->IsAvailable());
}

void MemberChangeButtonController::SetButtonIndex(int number) {
  index = number;
  member->SetButtonIndex(number);
}

void MemberChangeButtonController::CreateElementMatchEffect() {
  if (member->Status()->IsAvailable())
    elementMatchLoopEffect.Show(*member->Status(), elementMatchEffectParent);
  else
    elementMatchLoopEffect.Hide();
}

void MemberChangeButtonController::OnContinued() {
  // Hit point reports are cut off during the refill, so that they do not fight it over the gauge.
  // They are taken up again once it is complete. Being bound to memberEvents, the refill also ends
  // with the next clearing.
  memberEvents.Clear();
  Refill([this](float rate) { hitPoint->SetImmediate(rate); })
      .OnComplete([this] {
        ReceiveMemberEvent();
        CreateElementMatchEffect();
      })
      .BoundTo(memberEvents);
}

void MemberChangeButtonSpawner::OnCreated() {
  Moments::PlayerSpawned().Subscribe([this](const Ref<Actor>& player) { Create(player); }).AddTo(this);
}

void MemberChangeButtonSpawner::Create(const Ref<Actor>& player) {
  int index = 0;
  for (const PartyMemberPtr& member : Environment::Instance().PartyOf(player)->DeactiveMembers()) {
    const Ref<MemberChangeButtonController> button = Engine::Instantiate(controller, Transform());
    // Putting each new button in front reverses the list: the members A, B and C stand as C, B, A.
    button->Transform()->SetSiblingIndex(0);
    button->Initialize(player, index++, member, this);
  }
}

void MemberChangeButtonSpawner::RefreshButtonIndex() const {
  // Counts down to 1 at the last child, so three buttons get 3, 2 and 1. Each child must carry a
  // button controller that already has its member.
  int index = Transform()->ChildCount();
  for (const Engine::Transform* child : Transform()->Children())
    child->GetComponent<MemberChangeButtonController>()->SetButtonIndex(index--);
}

}  // namespace Radez::QV::Battle::UI
