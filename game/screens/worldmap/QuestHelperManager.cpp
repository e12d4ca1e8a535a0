/*
 * Looks up helpers by quest or party id and hands one helper to all parties.
 */
#include "game/screens/worldmap/QuestHelperManager.h"

namespace Radez::QV::World {

QuestHelperManager::Helper QuestHelperManager::TryGetQuestHelper(std::uint32_t questId) const {
  const auto found = cachedQuestHelpers.find(questId);
  return found == cachedQuestHelpers.end() ? Helper() : found->second;
}

// Replaces whatever each party had before; an empty helper sends them all alone.
void QuestHelperManager::AssignAllPartyHelper(const Helper& helper) {
  for (const auto party : Models::UserParties::All()) AssignPartyHelper(*party, helper);
}

QuestHelperManager::Helper QuestHelperManager::TryGetPartyAssignedHelper(const Models::UserParty& party) const {
  const auto found = partyAssignedHelpers.find(party.Id);
  // A party never assigned and one assigned nobody give the same empty answer.
  return found == partyAssignedHelpers.end() ? Helper() : found->second;
}

}  // namespace Radez::QV::World
