#pragma once
#include <map>

#include "game/data/battle/BattleRecords.h"
#include "game/data/heroes/UserParties.h"

namespace Radez::QV::World {

// The helpers that the server has named, so that it is asked once for each stay on the map, and who goes with which party.
class QuestHelperManager {
public:
  using User = Models::Battle::User;
  using Helper = std::optional<User>;  // none: the party goes alone

  static QuestHelperManager& Instance() { return Engine::Single<QuestHelperManager>(); }

  bool IsCachedFriendHelpers() const { return !cachedFriendHelpers.empty(); }
  const std::vector<User>& FriendHelpers() const { return cachedFriendHelpers; }
  void CacheFriendHelpers(std::vector<User> helpers) { cachedFriendHelpers = std::move(helpers); }

  // Whom a quest brings along. The first one stays.
  void CacheQuestHelper(std::uint32_t questId, User helper) { cachedQuestHelpers.emplace(questId, std::move(helper)); }
  bool IsCachedQuestHelper(std::uint32_t questId) const { return cachedQuestHelpers.contains(questId); }
  Helper TryGetQuestHelper(std::uint32_t questId) const;

  void AssignPartyHelper(const Models::UserParty& party, Helper helper) { partyAssignedHelpers[party.Id] = std::move(helper); }
  void AssignAllPartyHelper(const Helper& helper);
  Helper TryGetPartyAssignedHelper(const Models::UserParty& party) const;

  void ResetHelpers() { *this = {}; }

private:
  std::vector<User> cachedFriendHelpers;
  std::map<std::uint32_t, User> cachedQuestHelpers;
  std::map<std::uint64_t, Helper> partyAssignedHelpers;
};

}  // namespace Radez::QV::World
