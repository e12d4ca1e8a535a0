// The short ways into a battle and out of it, past the world map, the preparation and the result.
#include "driver/Road.h"
#include "engine/maths/Random.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/setup/BattleSetupController.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/heroes/UserParties.h"
#include "game/net/ApiRequest.h"
#include "protocol/api/Quests.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Quests.h"
#include "server/quests/Progress.h"

namespace Radez::QV::Roads {
namespace {

void OpenQuest(Server::Call& call, std::uint32_t questId) {
  auto records = call.Load<Protocol::UserQuest>();
  if (Server::FindRow(records, &Protocol::UserQuest::QuestId, questId)) return;
  Protocol::UserQuest& record = records.emplace_back();
  record.QuestId = questId;
  record.Status = static_cast<std::uint8_t>(Protocol::QuestStatus::Newed);
  call.Save(records);
}

// "quest 110110101", "quest 110110101 helped": with the default party, and the first helper who is offered. The battle is loading then.
const Step quest("quest", [](Driver& driver, const Words& words) {
  const auto questId = static_cast<std::uint32_t>(words.Number(0));
  driver.ChangePlayer([questId](Server::Call& call) { OpenQuest(call, questId); });
  Protocol::QuestsStartRequest start{
      .QuestId = questId, .UserPartyId = Models::UserDefaultParties::All().First()->UserPartyId, .Token = Engine::Random::Guid()};
  if (words.Says(1, "helped")) {
    const Engine::Bytes offered = driver.Ask(Protocol::QuestsFriendsRequest{}).Payload.Friends;
    start.Helper = Engine::Unpack<std::vector<Models::Battle::User>>(offered).at(0).ToMsgPack(questId);
  }
  Battle::EnterBattle(driver.Ask(start).Payload.Quest);
});

// "cleared 120210301": that quest and all that lead to it are won.
const Step cleared("cleared", [](Driver& driver, const Words& words) {
  driver.ChangePlayer([&](Server::Call& call) {
    std::vector<const Protocol::Quest*> way{&call.Masters.Get<Protocol::Quest>(static_cast<std::uint32_t>(words.Number(0)))};
    while (const auto* before = call.Masters.Find<Protocol::Quest>(way.front()->FromQuestId)) way.insert(way.begin(), before);
    for (const Protocol::Quest* quest : way) Server::Clear(call, *quest, 0);
  });
});

// "party 24": the first heroes and their weapons, as far grown as those of a player who takes on quests of that level.
const Step party("party", [](Driver& driver, const Words& words) {
  const auto level = static_cast<std::uint16_t>(words.Number(0));
  driver.ChangePlayer([level](Server::Call& call) {
    auto heroes = call.Load<Protocol::UserHero>();
    for (Protocol::UserHero& hero : heroes) {
      hero.HeroEvolutionId = hero.HeroId * 10 + (level > 30 ? 2 : level > 20 ? 1 : 0);
      hero.Level = std::min<std::uint16_t>(level, 40);
    }
    call.Save(heroes);
    // The last two digits of a weapon's stage: plain, three stars, four, and four evolved.
    auto weapons = call.Load<Protocol::UserEquip>();
    for (Protocol::UserEquip& weapon : weapons)
      weapon.EquipEvolutionId = weapon.EquipEvolutionId / 100 * 100 + (level > 30 ? 31 : level > 20 ? 30 : level > 8 ? 20 : 10);
    call.Save(weapons);
  });
});

const Step scene("scene", [](Driver& driver, const Words& words) {
  driver.WaitUntil("a screen that stands", Sight::IsSettled);
  SceneManagements::SceneRootManager::Instance().LoadNextScene(words[0]);
});

}  // namespace
}  // namespace Radez::QV::Roads
