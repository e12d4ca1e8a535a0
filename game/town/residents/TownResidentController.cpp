/*
 * Chooses the residents once and then speaks to them as a group. Initialize shuffles the places
 * and hands them out in turn, to the player's heroes first and to the NPCs after them. The other
 * calls just loop over the residents, so before Initialize they find nobody and do nothing.
 */
#include "game/town/residents/TownResidentController.h"

#include <set>

#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/foundation/objects/SceneSingle.h"

namespace Radez::QV::Home {

REGISTER(TownResidentController)

Ref<TownResidentController> TownResidentController::Instance() { return SceneSingle<TownResidentController>(); }
void TownResidentController::OnCreated() { SceneSingle<TownResidentController>() = this; }

void TownResidentController::Initialize() {
  if (std::exchange(isInitialized, true)) return;
  const std::vector<TownResidentParameter> places = Shuffled(standingPositionSetting->Parameters());
  const auto leader = Models::UserParties::GetDefaultParty()->LeaderHero();
  std::set<std::uint32_t> persons;
  // The next place is the one whose index equals the number of residents so far. A free place is
  // checked before the person is entered, and once the places are used up further calls change
  // nothing: with three places and five heroes who are different persons, two heroes and both NPCs
  // stay away.
  const auto elect = [&](std::uint32_t person, const auto& who) {
    if (residents.size() < places.size() && persons.insert(person).second)
      residents.push_back(std::make_shared<TownResident>(who, places[residents.size()]));
  };

  std::vector<Models::RowPtr<Models::HeroEvolution>> candidates;
  for (const auto hero : Models::UserHeroes::All())
    if (hero->HeroEvolutionId != leader->HeroEvolutionId) candidates.push_back(hero->HeroEvolution());
  candidates = Shuffled(std::move(candidates));
  // The minimum keeps resize from filling a short list up with empty rows. Double persons are
  // dropped only after this cut, so fewer than five heroes may appear.
  candidates.resize(std::min(candidates.size(), MaxPossessionHeroDeplyableCount));
  for (const auto& candidate : candidates) elect(candidate->Hero()->HeroPersonalId, candidate);

  // Entered after the heroes have been elected, so it keeps out only an NPC who is the same person
  // as the leader.
  persons.insert(leader->Hero()->HeroPersonalId);
  for (const auto type : {Mannequin::NPCType::Heroine, Mannequin::NPCType::Smith}) {
    const auto npc = Mannequin::NpcRegulations::GetNpcData(type);
    elect(npc.PersonalId, npc);
  }
}

std::vector<std::string> TownResidentController::AssetBundleNames() const {
  std::vector<std::string> names;
  for (const auto& resident : residents) std::ranges::copy(resident->Descriptors(), std::back_inserter(names));
  return names;
}

// Everybody is judged anew at each call, so whoever was hidden for an earlier place comes back if
// he does not stand before this one.
void TownResidentController::ClearTheView(std::optional<vec3> place) const {
  for (const auto& resident : residents) resident->Show(!place || !resident->StandsBefore(*place));
}

void TownResidentController::RegisterReactionTarget(const Ref<Engine::Transform>& target) const {
  for (const auto& resident : residents) resident->RegisterReactionTarget(target);
}

}  // namespace Radez::QV::Home
