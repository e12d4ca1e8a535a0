/*
 * Runs the plate over an ally's hero. Initialize sets up what lasts as long as the plate is in
 * use, and ShowActiveMember ties it anew to the hero who is out whenever the party changes over.
 * In the late frame it is placed, shown or hidden, lifted clear of its neighbours, and then its
 * countdowns run on. The bar's subscription is kept apart from the others, so that a change of
 * heroes, a wipe or a continue can replace it alone.
 */
#include "game/battle/hud/plates/PlayerStatusUIController.h"

#include "engine/core/Clock.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/battle/BattleRecords.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::Battle::UI {

REGISTER(PlayerStatusUIController)

namespace {

const Adjusters::PlayerStatusUIAdjuster& PlayerPlateTuning() { return *BattleAdjusters::Instance()->PlayerStatusUiAdjuster; }

}  // namespace

void PlayerStatusUIController::Initialize(const Ref<Actor>& ally) {
  Follow(ally, PlayerPlateTuning().VisibleOnDamageDuration);
  // The times and the lift of the plate's last hero must not carry over to this one.
  afterMemberChange = afterContinue = {};
  lift = 0;
  ShowActiveMember();
  actor->Receive<Events::Battle::MemberChanged>()
      .Subscribe([this] {
        afterMemberChange.Start(PlayerPlateTuning().VisibleOnMemberChangedDuration);
        ShowActiveMember();
      })
      .AddTo(use);

  const bool isOwn = actor->IsPlayerCharacter();
  ownMark->SetActive(isOwn && BattleManager::QuestData()->Users.size() > 1);
  if (!isOwn) return;
  Transform()->SetSiblingIndex(0);  // the others make room for it
  Moments::PartyWiped().Subscribe([this] { modifiedStatusSubscription.Clear(); }).AddTo(use);
  Moments::Continued().Subscribe([this] { OnContinued(); }).AddTo(use);
}

void PlayerStatusUIController::OnDisableByObjectPool() {
  CharacterPlate::OnDisableByObjectPool();
  // This set is not part of `use`, so it has to be ended here, or the last hero's hit points would
  // still move the bar of a pooled plate.
  modifiedStatusSubscription.Clear();
}

void PlayerStatusUIController::ShowActiveMember() {
  FindHead(Environment::Instance().PartyOf(actor)->ActiveMember()->CharacterModel());
  ShowElement(*element, QV::UI::SpritePackageHash::MarkElementsSmall, *actor->Status());
  Write(*statusText, StatusText());
  ReceiveStatusUIEvent();
}

// A helper goes by the name of the player who lends him.
std::string PlayerStatusUIController::StatusText() const {
  const ActorStatus& status = *actor->Status();
  const Models::Battle::Quest& quest = *BattleManager::QuestData();
  // The user may be null, which gives an empty name below.
  const Models::Battle::User* user = status.IsHelper() && quest.Helper ? &*quest.Helper : quest.Get(actor->UserAccountId());
  const Adjusters::PlayerStatusUIAdjuster& tuning = PlayerPlateTuning();
  // Users are compared by address. A helper with an entry in quest.Helper is therefore written
  // like another player's hero, and one whose user is null or the player himself gets the helper's
  // text. Whoever is left is the player's own.
  const auto& regulation = user && user != &quest.My() ? tuning.MultiPlayeStatusTextRegulation
                           : status.IsHelper()         ? tuning.HelperStatusTextRegulation
                                                       : tuning.MySelfStatusTextRegulation;
  return regulation.FormatedText(status.Level(), user ? user->Name : "", status.Name());
}

void PlayerStatusUIController::ReceiveStatusUIEvent() {
  // Cleared first, or the hero who stepped back would go on writing to the same bar.
  modifiedStatusSubscription.Clear();
  const ActorStatusPtr status = actor->Status();
  Moments::HitPoints(*status).Subscribe([this, status] { hitPoint->Set(status->HPRate()); }).AddTo(modifiedStatusSubscription);
  helperParent->SetActive(status->IsHelper());
  if (status->IsHelper()) FollowHelperTime(helperAvailableTime).AddTo(modifiedStatusSubscription);
}

void PlayerStatusUIController::OnContinued() {
  afterContinue.Start(PlayerPlateTuning().VisibleOnContinuedDuration);
  // Hit points that arrive during the refill would pull the bar away from it. The subscription is
  // made anew when the refill is complete.
  modifiedStatusSubscription.Clear();
  Refill([this](float rate) {
    hitPoint->SetImmediate(rate);
  }).OnComplete([this] {
      // The refill is bound to the same set it fills again here, so a change of heroes or a return
      // to the pool in the meantime also ends the refill.
      ReceiveStatusUIEvent();
    }).BoundTo(modifiedStatusSubscription);
}

void PlayerStatusUIController::OnLateFrame() {
  if (!actor) return Remove();
  // In a room the others may stand before the player's own hero does.
  const Ref<Actor> player = Environment::Instance().Player().Value();
  // Sets the place afresh in each frame. StandClear then adds the whole lift to it, which would
  // pile up without this.
  FloatOver(TargetPosition());
  statusCanvasGroup->SetAlpha(player && IsVisible(player) ? 1 : 0);
  StandClear();
  for (Countdown* countdown : {&afterDamage, &afterMemberChange, &afterContinue}) countdown->Tick();
}

bool PlayerStatusUIController::IsVisible(const Ref<Actor>& player) const {
  const Adjusters::PlayerStatusUIAdjuster& tuning = PlayerPlateTuning();
  // The player's own hero skips the test of nearness: his distance to himself is 0, and his plate
  // would show all the time.
  if (actor != player) {
    const PartyPtr party = Environment::Instance().PartyOf(actor);
    if (!party || party->IsAllDead()) return false;
    if (SqrDistanceTo(player) <= tuning.VisibleDistance * tuning.VisibleDistance) return true;
  }
  return actor->HPRate() <= tuning.VisibleOnRemainHP || afterContinue.IsRunning() || afterDamage.IsRunning() ||
         afterMemberChange.IsRunning();
}

// Above the plates that come before this one, where it would cover them.
void PlayerStatusUIController::StandClear() {
  constexpr vec2 size(130, 46);
  constexpr float markHeight = 24;  // beyond a plate's
  constexpr float haste = 12;
  const vec2 place(Transform()->LocalPosition());
  std::vector<vec2> taken;
  for (const Engine::Transform* sibling : Transform()->Parent()->Children()) {
    // Only plates earlier in the order count, so two of them never push each other up, and the
    // first one stays where it is.
    if (sibling == Transform()) break;
    const auto other = sibling->Host()->GetComponent<PlayerStatusUIController>();
    const vec2 there = vec2(sibling->LocalPosition()) + vec2(0, other->ownMark->ActiveSelf() ? markHeight : 0);
    if (other->IsSeen() && std::abs(there.x - place.x) < size.x) taken.push_back(there);
  }
  // From the lowest up, so that a climb over one is tested against those above it. At 100 with
  // others at 90 and 150, the plate goes to 136, which now meets 150, and so to 196. Before the
  // first climb it was clear of 150.
  std::ranges::sort(taken, {}, &vec2::y);
  float free = place.y;
  for (const vec2& there : taken)
    if (std::abs(there.y - free) < size.y) free = there.y + size.y;
  // Covers a share of what is still to go: at 60 frames a second 12 / 60 = 0.2, so 19.2 of a way
  // of 96 in the first frame. The limit of 1 keeps a long frame from overshooting.
  lift += (free - place.y - lift) * std::min(1.0f, haste * Engine::Clock::RealFrameTime());
  Transform()->SetLocalPosition({place.x, place.y + lift, 0});
}

}  // namespace Radez::QV::Battle::UI
