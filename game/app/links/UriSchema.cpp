/*
 * Parses a link into a type, a destination and named parameters. The constructor does all the work
 * and raises for what it cannot read; afterwards Text and Number only look things up.
 */
#include "game/app/links/UriSchema.h"

#include "engine/data/Text.h"
#include "engine/device/Device.h"

namespace Radez::QV::UriSchema {
namespace {

// Gives at least one piece, even for an empty text: an empty query becomes one empty piece, which
// the constructor skips.
std::vector<std::string_view> Split(std::string_view text, char at) {
  std::vector<std::string_view> parts;
  for (std::size_t end; (end = text.find(at)) != std::string_view::npos; text.remove_prefix(end + 1)) parts.push_back(text.substr(0, end));
  parts.push_back(text);
  return parts;
}

}  // namespace

std::string UriSchema::ApplicationSchema() { return Engine::Device::Facts().AppId; }

UriSchema::UriSchema(std::string_view link) {
  auto parts = Engine::ParseUrl(link);
  // "scene?name=HeroScene" has no scheme, so it is read again with the app's own before it, which
  // makes "scene" the host.
  if (!parts) parts = Engine::ParseUrl(ApplicationSchema() + "://" + std::string(link));
  if (!parts) throw LinkException("A link that is no address");
  if (parts->Scheme != ApplicationSchema()) {
    type = SchemaType::OPEN_URL;
    destination = link;
    return;
  }
  if (parts->Host == "popup") {
    type = SchemaType::POPUP;
  } else if (parts->Host == "youtube") {
    type = SchemaType::YOUTUBE;
  } else if (parts->Host != "scene") {
    // Any other host keeps the type SCENE and gets no parameters.
    destination = "Title";
    return;
  }
  for (const std::string_view piece : Split(parts->Query, '&')) {
    const auto pair = Split(piece, '=');
    // Skips "a" as well as "a=b=c".
    if (pair.size() != 2) continue;
    if (pair[0] == "name")
      destination = pair[1];
    else if (!parameters.emplace(pair[0], pair[1]).second)
      throw LinkException("A link that names " + std::string(pair[0]) + " twice");
  }
}

const std::string& UriSchema::Text(std::string_view name) const {
  const auto found = parameters.find(name);
  if (found == parameters.end()) throw LinkException("A link without " + std::string(name));
  return found->second;
}

std::uint32_t UriSchema::Number(std::string_view name) const {
  const auto number = Engine::Parse<std::uint32_t>(Text(name));
  if (!number) throw LinkException("A link whose " + std::string(name) + " is no number");
  return *number;
}

}  // namespace Radez::QV::UriSchema
