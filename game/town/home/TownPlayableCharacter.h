#pragma once
// The leader of the player's party walks through the town as an actor of the battle, so that the finger works alike in both.
#include "game/battle/actors/Fwd.h"
#include "game/battle/display/MannequinLook.h"
#include "game/data/heroes/UserParties.h"

namespace Radez::QV::ZadezedeSystems {
class ZadezedeSpawner;
}

namespace Radez::QV::Home {

// He loads nothing himself. He appears when the battle's tuning is there, unless one of his bundles could not be had by then.
class TownPlayableCharacter {
public:
  TownPlayableCharacter(const Engine::Transform& initialAttitude, const Models::RowPtr<Models::UserPartyHero>& member);

  std::vector<std::string> AssetBundleNames() const;

private:
  void Spawn(vec3 position, quat rotation) const;

  Models::RowPtr<Models::UserHero> hero;
  Weapon::WeaponLook weapons;
  std::vector<std::string> cueSheetPackages;  // his actions, his weapon, his voice
  SubscriptionSlot waiting;
};

// Hands him to all who follow him.
class TownCharacterSpawnedReceiver : public Engine::Component {
  FIELDS(TownCharacterSpawnedReceiver, (Ref<ZadezedeSystems::ZadezedeSpawner>, zadezedeSpawner))

public:
  void OnCreated() override;

private:
  Routine HandOver(Ref<Actor> actor);
};

}  // namespace Radez::QV::Home
