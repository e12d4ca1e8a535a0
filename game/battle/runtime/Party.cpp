/*
 * Builds the heroes that one actor carries and swaps which of them drives it. BuildParty collects
 * the loaded entities, CreatePartyData turns each into a member with status, skill and model, and
 * the result is filed with the environment. The members share the one actor, and just the active
 * one's model is switched on. ChangeMember later hands the actor's controllers over to another
 * member.
 */
#include "game/battle/runtime/Party.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/BattleExtensions.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/effects/RendererFlashController.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/setup/DataBridge.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/ui/media/SoundNames.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Battle {
namespace {

PartyMemberPtr CreateMember(const Ref<Actor>& actor, const CharacterEntityPtr& entity, bool isOut) {
  // The skill is made first because the status is built from it.
  const auto skill = std::make_shared<ActorSkill>(actor, *entity->CharacterSpec);
  const auto status = std::make_shared<ActorStatus>(actor, *skill, entity->CharacterSpec, entity->AdditionalEffect, entity->AccountId);
  ExtensionMethods::ApplyActiveSkillAnimation(*entity->RuntimeAnimatorController, *skill, entity->ActiveSkillAnimationPackages);

  const auto model = CharacterModel::Create(actor->Transform(), entity->ModelTemplate, entity->RuntimeAnimatorController, isOut);
  // A waiting hero's model is made at once but switched off, so a later change of member just has
  // to flip the switches.
  model->Animator()->SetEnabled(isOut);
  model->CreateWeapon(entity->WeaponModel);
  model->SetEnableAll(isOut);
  model->SetLayerAll(actor->Host()->Layer());
  model->ApplyFlashController(actor, BattleAdjusters::Instance()->RendererFlashAdjuster->Player);
  return std::make_shared<PartyMember>(status, skill, model, entity);
}

void GiveVoice(Actor& actor, const PartyMember& member) {
  const auto& sheets = member.Entity()->CueSheets;
  actor.CueSheets() = Actor::CueSheetsByTag(sheets.begin(), sheets.end());
}

}  // namespace

bool PartyMember::IsHelper() const { return status->IsHelper(); }

PartyPtr Party::BuildParty(const Ref<Actor>& actor, std::uint64_t accountId) {
  const DataBridge* bridge = DataBridge::Current();
  std::vector<CharacterEntityPtr> entities = bridge ? bridge->EntitiesOf(accountId) : std::vector<CharacterEntityPtr>();
  // Also covers a missing bridge, which leaves the list empty; past this line the bridge can be
  // dereferenced.
  if (entities.empty()) return nullptr;
  // The helper goes behind the account's own heroes: with three of those he gets index 3, and
  // index 0, who begins, is one of the account's own.
  if (bridge->IsExistHelper()) std::ranges::copy(bridge->EntitiesOf(bridge->HelperId()), std::back_inserter(entities));
  PartyPtr party = CreatePartyData(actor, 0, entities);
  Environment::Instance().AddParty(actor, party);
  return party;
}

PartyPtr Party::CreatePartyData(const Ref<Actor>& actor, int initialIndex, const std::vector<CharacterEntityPtr>& entities) {
  std::vector<PartyMemberPtr> members;
  // The size before the push is the index of the member being made. With an initial index of 0 the
  // sizes 0, 1, 2 give true, false, false.
  for (const CharacterEntityPtr& entity : entities) members.push_back(CreateMember(actor, entity, std::ssize(members) == initialIndex));
  auto party = std::make_shared<Party>(std::move(members), initialIndex);
  GiveVoice(*actor, *party->ActiveMember());
  return party;
}

std::vector<PartyMemberPtr> Party::DeactiveMembers() const {
  std::vector<PartyMemberPtr> waiting = members;
  if (HasIndex(activeMemberIndex)) waiting.erase(waiting.begin() + activeMemberIndex);
  return waiting;
}

int Party::GetIndex(const PartyMemberPtr& member) const {
  const auto found = std::ranges::find(members, member);
  return found == members.end() ? -1 : static_cast<int>(found - members.begin());
}

// A party with no members counts as all dead.
bool Party::IsAllDead() const {
  return std::ranges::none_of(members, [](const PartyMemberPtr& member) { return member->Status()->IsAvailable(); });
}

PartyMemberPtr Party::NextMemberOnDead() const {
  PartyMemberPtr next;
  // The active member is left out whatever his state. Of two able heroes on buttons 2 and 1, the
  // one on 1 is chosen; on equal buttons the earlier in the party stays.
  for (const PartyMemberPtr& member : DeactiveMembers())
    if (member->Status()->IsAvailable() && (!next || member->ButtonIndex() < next->ButtonIndex())) next = member;
  return next;
}

void Party::ChangeMember(const Ref<Actor>& actor, int index) {
  // An index out of range throws here, before anything has been changed.
  const PartyMemberPtr incoming = members.at(static_cast<std::size_t>(index));
  const PartyMemberPtr previous = ActiveMember();
  previous->CharacterModel()->Animator()->SetEnabled(false);
  incoming->CharacterModel()->Animator()->SetEnabled(true);
  actor->Publish<Events::Battle::WillMemberChange>(incoming);

  // The active index still names the previous hero while WillMemberChange is published and the
  // controllers change over. It moves on further down, so listeners to MemberChanged find the new
  // hero as the active one.
  actor->StatusController()->ChangeMember(incoming->Status());
  actor->SkillController()->ChangeMember(incoming->Skill());
  actor->CharacterAnimation()->ChangeMember(incoming->CharacterModel()->Animator());
  GiveVoice(*actor, *incoming);

  previous->CharacterModel()->SetEnableAll(false);
  activeMemberIndex = index;
  incoming->CharacterModel()->SetEnableAll(true);
  Media::Play(Media::SystemCueSheets::BattleSheetName, Media::CueNames::Battle::MemberChange);

  // The previous hero is sent along because the party no longer names him as active.
  // shared_from_this needs a party owned by a shared pointer, as CreatePartyData makes it.
  actor->Publish<Events::Battle::MemberChanged>(shared_from_this(), previous);
  Events::Battle::OnMemberChanged::Get(actor).PublishScene();
}

}  // namespace Radez::QV::Battle
