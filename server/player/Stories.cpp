// The heroes' own stories. NoteHeroes opens them.
#include "protocol/api/Parties.h"
#include "protocol/records/Heroes.h"
#include "protocol/tables/Heroes.h"
#include "server/player/Rewards.h"

namespace Radez::QV::Server {
namespace {

constexpr std::uint32_t jewelsForAStory = 25;

// Only the first reading is rewarded.
Protocol::HeroScenariosCompleteResponse CompleteStory(Call& call, const Protocol::HeroScenariosCompleteRequest& request) {
  using Protocol::UserHeroScenario;
  constexpr auto cleared = NumberOf(Protocol::HeroScenarioStatus::Cleared);
  std::vector<UserHeroScenario> stories = call.Load<UserHeroScenario>();
  UserHeroScenario* story = FindRow(stories, &UserHeroScenario::HeroScenarioId, request.HeroScenarioId);
  if (!story) Refuse("NotOwned");

  Protocol::HeroScenariosCompleteResponse response;
  if (std::exchange(story->Status, cleared) == cleared) return response;
  call.Save(stories);
  const Reward reward = Reward::Jewels(jewelsForAStory);
  PutIntoBox(call, reward, PresentReason::HeroScenario, call.Masters.Get<Protocol::HeroScenario>(request.HeroScenarioId).HeroId);
  response.Payload.Rewards.push_back(reward.Shown());
  return response;
}
const Answers<Protocol::HeroScenariosCompleteRequest> completeStory(&CompleteStory);

}  // namespace
}  // namespace Radez::QV::Server
