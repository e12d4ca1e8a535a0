#pragma once
#include <typeinfo>
#include <vector>

#include "engine/core/Fields.h"
#include "game/foundation/Exceptions.h"

namespace Radez::QV {

namespace AssetManagements {

// The later, the worse: the worst one of a request decides what the player is told.
enum class ErrorCodeID : std::uint8_t {
  Cancel,
  Timeout,
  DiskFull,
  AssetBundleFileLoad,  // the file does not open, or one that it needs
  AssetFileLoad,        // what is in it
  Invalid,              // the list of bundles knows it no more
  Unknown,
  Fatal,  // the list of bundles does not have it
};
ENUM_NAMES(ErrorCodeID, Cancel, Timeout, DiskFull, AssetBundleFileLoad, AssetFileLoad, Invalid, Unknown, Fatal)

class AssetBundleLoadException : public Exceptions::QVException {
public:
  explicit AssetBundleLoadException(const std::string& message, std::exception_ptr inner = {}) : QVException(message, std::move(inner)) {}
  AssetBundleLoadException(const std::string& message, ErrorCodeID code, std::vector<std::string> assetBundleNames);
  AssetBundleLoadException(const std::string& message, ErrorCodeID code, const std::string& assetBundleName,
                           const std::string& dependencyAssetBundleName);
  AssetBundleLoadException(const std::exception_ptr& inner, ErrorCodeID code, std::vector<std::string> assetBundleNames);

  std::vector<std::string> AssetBundleNames;
  ErrorCodeID Code = ErrorCodeID::Cancel;
};

}  // namespace AssetManagements

namespace Exceptions {

// A built-in resource is missing, or is of another type.
class AssetNotFoundException : public QVException {
public:
  AssetNotFoundException(const std::string& path, std::string_view assetType, std::exception_ptr inner = {})
      : QVException(CreateMessage(path, assetType), std::move(inner)), Path(path), AssetType(assetType) {}
  static std::string CreateMessage(std::string_view path, std::string_view assetType);

  std::string Path;
  std::string AssetType;
};

}  // namespace Exceptions

}  // namespace Radez::QV
