#include "game/town/home/TownPlayableCharacter.h"

#include "engine/data/Log.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/CharacterSpawner.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/battle/models/WeaponModels.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/screens/ActorReceivers.h"
#include "game/battle/skills/CharacterSpec.h"
#include "game/battle/skills/SkillHolder.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/data/equipment/Equips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/town/TownController.h"
#include "game/town/home/TownCamera.h"
#include "game/town/zadezede/ZadezedeSpawner.h"
#include "game/ui/media/CueSheetPackage.h"

namespace Radez::QV::Home {

REGISTER(TownCharacterSpawnedReceiver)

TownPlayableCharacter::TownPlayableCharacter(const Engine::Transform& initialAttitude, const Models::RowPtr<Models::UserPartyHero>& member)
    : hero(member->UserHero()) {
  using Names = AssetManagements::AssetNamingConventions;
  const auto worn = member->Weapon() ? member->Weapon()->EquipSkin() : nullptr;
  const auto skin = hero->HeroEvolution()->HeroSkin();
  weapons = worn ? Weapon::WeaponLook::Of(*worn) : Weapon::WeaponLook::DefaultOf(*hero->Hero());
  cueSheetPackages = {
      Names::CharacterActionCueSheetPackage(skin->MotionCode, skin->BoneType),
      worn ? Names::WeaponCueSheetPackage(worn->EquipType, worn->SkinCode) : hero->Hero()->DefaultWeaponCueSheetPackageAssetBundleName(),
      hero->Hero()->VoiceCueSheetAssetBundleName()};
  std::erase(cueSheetPackages, "");
  Battle::BattleAdjusters::WhenLoaded()
      .Subscribe([this, position = initialAttitude.Position(), rotation = initialAttitude.Rotation()] { Spawn(position, rotation); })
      .AddTo(waiting);
}

std::vector<std::string> TownPlayableCharacter::AssetBundleNames() const {
  std::vector<std::string> names{hero->ModelAssetBundleName(), hero->ActorAnimatorOverrideControllerAssetBundleName()};
  std::ranges::copy(weapons.Bundles(), std::back_inserter(names));
  std::ranges::copy(cueSheetPackages, std::back_inserter(names));
  return names;
}

void TownPlayableCharacter::Spawn(vec3 position, quat rotation) const {
  const auto& bundles = AssetManagements::AssetBundleManager::Instance();
  const auto model = bundles.Loaded<SceneObject>(hero->ModelAssetBundleName());
  const auto motions =
      bundles.Loaded<Animations::SerializableAnimatorOverrideController>(hero->ActorAnimatorOverrideControllerAssetBundleName());
  if (!model || !motions) return Engine::Log::Warn("The town has no hero: his model or his motions could not be loaded");
  const auto weapon = [&](const std::string& name) { return name.empty() ? nullptr : bundles.Loaded<SceneObject>(name); };
  Battle::WeaponModels held;
  held.Right = weapon(weapons.Right);
  held.Left = weapon(weapons.Left);

  Battle::SkillHolder::Instance()->Set(*hero);
  const Ref<Engine::AnimatorOverrideController> controller = motions->ToRuntimeAnimatorController();
  const Ref<Actor> actor = CharacterControllers::CharacterSpawner::InstantiateActor(
      {.Position = position,
       .Rotation = rotation,
       .ModelTemplate = model,
       .AnimatorController = controller,
       .TimeScale = std::make_shared<TimeManagements::TimeScale>(TimeManagements::TimeScales::Ally()),
       .Spec = std::make_shared<Battle::CharacterSpec>(*hero),
       .Weapons = held.IsValid() ? &held : nullptr});
  // His bundle may stay in memory for the next visit.
  Subscription::Of([controller] { Engine::Destroy(controller); }).AddTo(actor);
  for (const std::string& name : cueSheetPackages)
    if (const auto package = bundles.Loaded<Media::CueSheetPackage>(name))
      for (const auto& [tag, sheet] : package->AddCueSheets()) actor->CueSheets()[tag] = sheet;
  actor->StatusController()->SetIgnoreFever(true);
  Events::Battle::PlayableCharacterSpawned().Set(actor).PublishScene();
}

void TownCharacterSpawnedReceiver::OnCreated() {
  Postman::SceneBroker()
      .Receive<Events::Battle::PlayableCharacterSpawned>()
      .Subscribe([this](const auto& spawned) { HandOver(spawned.Actor()); })
      .AddTo(this);
}

Routine TownCharacterSpawnedReceiver::HandOver(Ref<Actor> actor) {
  const Ref<TownController> town = TownController::Instance();
  town->SetPlayer(actor);
  town->TownCamera()->RegisterTarget(actor->Transform());
  zadezedeSpawner->SetPlayer(actor->Transform(), actor->Status()->Job());
  co_await Engine::Until{[] { return static_cast<bool>(Battle::EffectSpawner::Instance()); }};
  Battle::PutInPlayersHands(actor);
}

}  // namespace Radez::QV::Home
