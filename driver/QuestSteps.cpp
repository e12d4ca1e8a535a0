// The short ways into a battle and out of it, past the world map, the preparation and the result.
#include "driver/Road.h"
#include "engine/maths/Random.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/setup/BattleSetupController.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/heroes/UserParties.h"
#include "game/net/ApiRequest.h"
#include "protocol/api/Quests.h"
#include "protocol/records/Equips.h"
#include "protocol/records/Heroes.h"
#include "protocol/records/Quests.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Quests.h"
#include "server/quests/Progress.h"

namespace Radez::QV::Roads {
namespace {

void OpenQuest(Server::Call& call, std::uint32_t questId) {
  if (!call.Masters.Find<Protocol::Quest>(questId)) throw Mishap("content/tables/Quests.yaml has no such quest");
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
  driver.WaitUntil("a screen that stands", Sight::IsSettled);  // during a change of scenes no other begins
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

// How far heroes and weapons have come when quests of a level are meant for them (content/tables/Quests.yaml).
struct Growth {
  int Stage, Level;
  int Weapon, WeaponLevel;  // the last two digits of its stage: 10 plain, 20 three stars, 30 four, 31 four and evolved, 41 five and evolved
};
Growth GrowthAt(int questLevel) {
  if (questLevel <= 20) return {0, questLevel, questLevel < 4 ? 10 : 20, questLevel};
  if (questLevel <= 30) return {1, 3 * (questLevel - 20), 30, questLevel - 10};
  const int beyond = std::min(questLevel, 40) - 30;
  return {2, 4 * beyond, beyond <= 5 ? 31 : 41, 3 * beyond};
}

// "party 24": the first heroes and their weapons, as far grown as those of a player who takes on quests of that level.
const Step party("party", [](Driver& driver, const Words& words) {
  driver.ChangePlayer([growth = GrowthAt(static_cast<int>(words.Number(0)))](Server::Call& call) {
    auto heroes = call.Load<Protocol::UserHero>();
    for (Protocol::UserHero& hero : heroes) {
      hero.HeroEvolutionId = hero.HeroId * 10 + growth.Stage;
      hero.Level = growth.Level;
    }
    call.Save(heroes);
    auto weapons = call.Load<Protocol::UserEquip>();
    for (Protocol::UserEquip& weapon : weapons) {
      weapon.EquipEvolutionId = weapon.EquipEvolutionId / 100 * 100 + growth.Weapon;
      weapon.Level = growth.WeaponLevel;
    }
    call.Save(weapons);
  });
});

const Step scene("scene", [](Driver& driver, const Words& words) {
  driver.TakeShortcut();
  driver.WaitUntil("a screen that stands", Sight::IsSettled);
  if (!SceneManagements::SceneRootManager::Instance().IsExistSceneInControlData(words[0]))
    throw Mishap("content/resources/SceneManagements/SceneControlData.yaml has no such scene");
  SceneManagements::SceneRootManager::Instance().LoadNextScene(words[0]);
});

const Step show("show", [](Driver& driver, const Words& words) {
  driver.TakeShortcut();
  driver.WaitUntil("a screen that stands", Sight::IsSettled);
  SceneManagements::SceneRootManager::Instance().NowSceneRoot()->ScreenChanger().ChangeScreen(words[0], true);
  driver.WaitFor(words[0]);
});

}  // namespace
}  // namespace Radez::QV::Roads
