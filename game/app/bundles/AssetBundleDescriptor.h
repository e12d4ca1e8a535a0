#pragma once
#include <memory>
#include <string>
#include <vector>

#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::AssetManagements {

// What somebody asks the asset bundle manager for.
class IAssetBundleDescriptor {
public:
  virtual ~IAssetBundleDescriptor() = default;
  virtual const std::string& Path() const = 0;            // the bundle's name, as AssetNamingConventions forms it
  virtual bool IgnoreFileCache() const { return false; }  // its file does not stay on the device
};
using AssetBundleDescriptorPtr = std::shared_ptr<const IAssetBundleDescriptor>;

class AssetBundleDescriptor : public IAssetBundleDescriptor {
public:
  explicit AssetBundleDescriptor(std::string path, bool ignoreCache = false) : path(std::move(path)), ignoreCache(ignoreCache) {}
  const std::string& Path() const override { return path; }
  bool IgnoreFileCache() const override { return ignoreCache; }

private:
  std::string path;
  bool ignoreCache;
};

// What stands in the town: buildings (1), decorations (2), infrastructures (3). Any other type has no path.
class TownIconAssetBundleDescriptor : public AssetBundleDescriptor {
public:
  TownIconAssetBundleDescriptor(std::uint8_t type, std::uint32_t skinCode)
      : AssetBundleDescriptor(type == 1   ? AssetNamingConventions::BuildingIconTexture(skinCode)
                              : type == 2 ? AssetNamingConventions::DecorationIconTexture(skinCode)
                              : type == 3 ? AssetNamingConventions::InfrastructureIconTexture(skinCode)
                                          : std::string()) {}
};
class TownModelAssetBundleDescriptor : public AssetBundleDescriptor {
public:
  TownModelAssetBundleDescriptor(std::uint8_t type, std::uint32_t skinCode)
      : AssetBundleDescriptor(type == 1   ? AssetNamingConventions::BuildingModel(skinCode)
                              : type == 2 ? AssetNamingConventions::DecorationModel(skinCode)
                              : type == 3 ? AssetNamingConventions::InfrastructureModel(skinCode)
                                          : std::string()),
        SkinCode(skinCode) {}
  const std::uint32_t SkinCode;
};

}  // namespace Radez::QV::AssetManagements
