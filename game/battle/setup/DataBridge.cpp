/*
 * Joins the loaded objects of each hero with his numbers and his party's effects, and keeps the
 * result by account for the running battle. Both constructors go through AddEntity, which leaves
 * out heroes that lack a part, and then drop the cached sound bundles. Enemies are kept only as
 * table rows, and GetEnemySpec makes a spec of them on each request.
 */
#include "game/battle/setup/DataBridge.h"

#include "engine/data/Log.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/setup/BattleSetupController.h"
#include "game/battle/setup/DevelopmentParameters.h"
#include "game/battle/skills/AdditionalEffect.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/Quests.h"
#include "game/ui/media/CueSheetPackage.h"

namespace Radez::QV::Battle {

const DataBridge* DataBridge::Current() {
  const BattleSetupPtr& setup = BattleManager::BattleSetupController();
  return setup ? setup->DataBridge() : nullptr;
}

DataBridge::DataBridge(const Models::Battle::Quest& quest, const LoadedAssets& loaded) : myAccountId(quest.My().AccountId) {
  if (quest.Helper) {
    helperId = quest.Helper->AccountId;
    Environment::Instance().SetupHelperAvailableTime(quest.Helper->AvailableTime);
  }
  for (const Models::Battle::User* user : quest.AllUsers()) {
    // The helper gains nothing from the party that he joins, and gives it nothing.
    std::vector<BaseHeroSpec> party;
    for (const Models::Battle::Hero& hero : user->Heroes) party.push_back(BaseHeroSpec::Of(hero));
    // Worked out for one user's party at a time, and matched by place: effects[0] belongs to the
    // user's first hero. The party must therefore keep the order of user->Heroes.
    const std::vector<AdditionalEffectPtr> effects = AdditionalEffects::Get(party);
    for (std::size_t place = 0; place < party.size(); ++place) {
      const Models::Battle::Hero& hero = user->Heroes[place];
      AddEntity(loaded, user->AccountId, hero.HeroEvolutionId, std::make_shared<CharacterSpec>(hero), effects[place]);
    }
  }
  // Enemies without a row are skipped, and an id listed twice keeps its first row.
  for (const auto row : quest.QuestEnemies())
    if (const auto enemy = row->Enemy()) enemies.emplace(row->EnemyId, enemy);
  OptimizeAssetBundleMemoryCaches(loaded);
}

// `myAccountId` keeps its 0 here, so the heroes are looked up in `loaded` and filed under account
// 0.
DataBridge::DataBridge(const std::vector<std::int32_t>& characterIds, const LoadedAssets& loaded) {
  const auto& specs = *BattleAdjusters::Instance()->CharacterParameter;
  for (const std::int32_t id : characterIds)
    AddEntity(loaded, myAccountId, static_cast<std::uint32_t>(id), specs.GetSpec(true, id, 1, Protocol::JobType::Npc), nullptr);
  OptimizeAssetBundleMemoryCaches(loaded);
}

void DataBridge::AddEntity(const LoadedAssets& loaded, std::uint64_t accountId, std::uint32_t heroEvolutionId, CharacterSpecPtr spec,
                           AdditionalEffectPtr effect) {
  const LoadedAssets::CharacterAssets* assets = loaded.Find(accountId, heroEvolutionId);
  // A missing hero leaves no gap: if the second of three fails, the third moves to index 1, so an
  // index here need not be the place in the quest's party.
  if (!spec || !assets || !assets->ModelTemplate || !assets->RuntimeAnimatorController) {
    Engine::Log::Warn("Hero {} was not loaded, and stays out of the battle", heroEvolutionId);
    return;
  }
  CharacterEntity entity{*assets, accountId, std::move(spec), std::move(effect)};
  for (const Ref<Media::CueSheetPackage>& package : assets->CueSheetPackages)
    if (package)
      for (auto& [tag, sheet] : package->AddCueSheets()) entity.CueSheets[tag] = std::move(sheet);
  allyCharacterEntities[accountId].push_back(std::make_shared<const CharacterEntity>(std::move(entity)));
}

// The sheets have their own copy of each sound by now.
void DataBridge::OptimizeAssetBundleMemoryCaches(const LoadedAssets& loaded) {
  // Must run after the last AddEntity, which still takes sheets from these packages.
  for (const LoadedAssets::CharacterAssets& assets : loaded.CharacterAssetsList)
    for (const std::string& name : assets.Bundles.CueSheetPackages)
      AssetManagements::AssetBundleManager::Instance().MemoryCache().RemoveCache(name);
}

std::vector<CharacterEntityPtr> DataBridge::EntitiesOf(std::uint64_t accountId) const {
  // Uses find because operator[] would add an empty party for an unknown account, and can't be
  // called on a const map.
  const auto found = allyCharacterEntities.find(accountId);
  return found == allyCharacterEntities.end() ? std::vector<CharacterEntityPtr>() : found->second;
}

CharacterSpecPtr DataBridge::GetEnemySpec(std::int32_t enemyId, std::int32_t level, const Ref<SizeHolder>& size) const {
  // The quest's own enemies come first. Any other id goes to the adjusters, which try the whole
  // enemy table and then the handwritten specs.
  if (const auto known = enemies.find(enemyId); known != enemies.end()) return std::make_shared<CharacterSpec>(*known->second, level, size);
  return BattleAdjusters::Instance()->CharacterParameter->GetSpec(false, enemyId, level, Protocol::JobType::Npc, size);
}

}  // namespace Radez::QV::Battle
