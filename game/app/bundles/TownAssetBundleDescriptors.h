#pragma once
// The heroes that walk through the town.
#include "game/app/bundles/AssetBundleDescriptor.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV {

struct TownAnimatorAssetBundleDescriptor : AssetManagements::AssetBundleDescriptor {
  explicit TownAnimatorAssetBundleDescriptor(const Models::UserHero& userHero)
      : AssetBundleDescriptor(userHero.ActorAnimatorOverrideControllerAssetBundleName()) {}
};

struct TownCharacterModelAssetBundleDescriptor : AssetManagements::AssetBundleDescriptor {
  explicit TownCharacterModelAssetBundleDescriptor(const Models::UserHero& userHero)
      : AssetBundleDescriptor(userHero.ModelAssetBundleName()) {}
};

}  // namespace Radez::QV
