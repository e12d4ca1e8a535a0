#include "game/app/bundles/AssetExceptions.h"

#include "engine/core/ErrorHook.h"
#include "engine/data/Text.h"

namespace Radez::QV {

using Engine::Format;

namespace AssetManagements {
namespace {

std::string_view NameOf(ErrorCodeID code) { return EnumNamesOf(code)[static_cast<std::size_t>(code)].Name; }

std::string Join(const std::vector<std::string>& names) {
  std::string all;
  for (const std::string& name : names) all += (all.empty() ? "" : ", ") + name;
  return all;
}

}  // namespace

AssetBundleLoadException::AssetBundleLoadException(const std::string& message, ErrorCodeID code, std::vector<std::string> assetBundleNames)
    : QVException(Format("ErrorCode : {0}\n{1}\nAssetBundle : {2}", NameOf(code), message, Join(assetBundleNames))),
      AssetBundleNames(std::move(assetBundleNames)),
      Code(code) {}

AssetBundleLoadException::AssetBundleLoadException(const std::string& message, ErrorCodeID code, const std::string& assetBundleName,
                                                   const std::string& dependencyAssetBundleName)
    : QVException(Format("ErrorCode : {0}\n{1}\n中断したAssetBundle : {2}\n失敗した依存AssetBundle : {3}", NameOf(code), message,
                         assetBundleName, dependencyAssetBundleName)),
      AssetBundleNames{assetBundleName},
      Code(code) {}

AssetBundleLoadException::AssetBundleLoadException(const std::exception_ptr& inner, ErrorCodeID code,
                                                   std::vector<std::string> assetBundleNames)
    : QVException(Format("ErrorCode : {0}\n{1}\nAssetBundleNames : {2}", NameOf(code), Engine::MessageOf(inner), Join(assetBundleNames)),
                  inner),
      AssetBundleNames(std::move(assetBundleNames)),
      Code(code) {}

}  // namespace AssetManagements

std::string Exceptions::AssetNotFoundException::CreateMessage(std::string_view path, std::string_view assetType) {
  return Format("Could not find asset \"{0}\" ({1}).", path, assetType);
}

}  // namespace Radez::QV
