#pragma once
#include <map>
#include <string>

#include "game/foundation/Exceptions.h"

namespace Radez::QV::UriSchema {

enum class SchemaType : std::uint8_t { OPEN_URL, POPUP, SCENE, YOUTUBE };

// A link cannot be followed: something is missing in it or makes no sense.
class LinkException : public Exceptions::QVException {
public:
  explicit LinkException(const std::string& reason) : QVException(reason) {}
};

// A link in clear text: "scene?name=ArenaScene&type=PvETop", with the game's own scheme before it or without. Everything else is an address
// of the web.
class UriSchema {
public:
  // Raises a LinkException for what is neither.
  explicit UriSchema(std::string_view link);

  static std::string ApplicationSchema();

  QV::UriSchema::SchemaType SchemaType() const { return type; }
  const std::string& Destination() const { return destination; }  // a scene, a video, or the address
  const std::map<std::string, std::string, std::less<>>& Parameters() const { return parameters; }

  bool Has(std::string_view name) const { return parameters.contains(name); }
  // Both raise a LinkException when it is not there, the second also when it is no number.
  const std::string& Text(std::string_view name) const;
  std::uint32_t Number(std::string_view name) const;

private:
  QV::UriSchema::SchemaType type = QV::UriSchema::SchemaType::SCENE;
  std::string destination;
  std::map<std::string, std::string, std::less<>> parameters;
};

}  // namespace Radez::QV::UriSchema
