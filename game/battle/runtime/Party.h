#pragma once
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

class ActorSkill;
class ActorStatus;
class CharacterModel;

// A hero of a party. While he waits he keeps his own hit points, gauges and cool times.
class PartyMember {
public:
  PartyMember(std::shared_ptr<ActorStatus> status, std::shared_ptr<ActorSkill> skill, Ref<Battle::CharacterModel> model,
              CharacterEntityPtr entity)
      : status(std::move(status)), skill(std::move(skill)), model(model), entity(std::move(entity)) {}

  const std::shared_ptr<ActorStatus>& Status() const { return status; }
  const std::shared_ptr<ActorSkill>& Skill() const { return skill; }
  const Ref<Battle::CharacterModel>& CharacterModel() const { return model; }
  const CharacterEntityPtr& Entity() const { return entity; }
  bool IsHelper() const;

  // Which of the HUD's buttons calls this hero in.
  int ButtonIndex() const { return buttonIndex; }
  void SetButtonIndex(int value) { buttonIndex = value; }

private:
  std::shared_ptr<ActorStatus> status;
  std::shared_ptr<ActorSkill> skill;
  Ref<Battle::CharacterModel> model;
  CharacterEntityPtr entity;
  int buttonIndex = 0;
};

// The heroes that one ally actor carries: the player's own, then the helper. One of them is on the field.
class Party : public std::enable_shared_from_this<Party> {
public:
  // Of that account's loaded heroes, and known to the environment. None when no hero of the account is loaded.
  static PartyPtr BuildParty(const Ref<Actor>& actor, std::uint64_t accountId);
  // Makes the heroes' models below the actor, and gives him the sounds of the one who begins.
  static PartyPtr CreatePartyData(const Ref<Actor>& actor, int initialIndex, const std::vector<CharacterEntityPtr>& entities);

  Party(std::vector<PartyMemberPtr> members, int activeMemberIndex) : members(std::move(members)), activeMemberIndex(activeMemberIndex) {}

  const std::vector<PartyMemberPtr>& Members() const { return members; }
  int ActiveMemberIndex() const { return activeMemberIndex; }
  const PartyMemberPtr& ActiveMember() const { return members.at(static_cast<std::size_t>(activeMemberIndex)); }
  std::vector<PartyMemberPtr> DeactiveMembers() const;
  int GetIndex(const PartyMemberPtr& member) const;  // -1 for a stranger
  bool HasIndex(int index) const { return index >= 0 && index < std::ssize(members); }

  bool IsAllDead() const;
  // Who takes over when the active one falls: the first by the buttons who can still fight, or none.
  PartyMemberPtr NextMemberOnDead() const;

  // On every client, in the same order.
  void ChangeMember(const Ref<Actor>& actor, int index);

  // Not any more once its player has left the room.
  bool IsValid() const { return isValid; }
  void Invalid() { isValid = false; }

private:
  std::vector<PartyMemberPtr> members;
  int activeMemberIndex;
  bool isValid = true;
};

}  // namespace Radez::QV::Battle
