/*
 * Reads the chip family and model out of the graphics device's name, once, and picks the first
 * quality from them. A name that fits neither pattern leaves an empty chip, which counts as strong
 * enough for Middle.
 */
#include "game/foundation/rendering/GraphicsQuality.h"

#include <regex>

#include "engine/core/Single.h"
#include "engine/data/Text.h"
#include "engine/device/Device.h"

namespace Radez::QV {
namespace {

GraphicsQuality::Chip Recognize(std::string name) {
  for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  std::smatch parts;
  // The whole name must fit: "Adreno (TM) 530" gives 530, one with more text after the number
  // gives nothing.
  if (std::regex_match(name, parts, std::regex(R"(adreno\s(?:.+\s)?(\d+))")))
    return {.IsAdreno = true, .AdrenoModelNumber = Engine::Parse<int>(parts[1].str()).value_or(0)};
  if (std::regex_match(name, parts, std::regex(R"(mali-([tg])(\d+))")))
    return {.IsMali = true, .MaliModelPrefix = parts[1].str(), .MaliModelNumber = Engine::Parse<int>(parts[2].str()).value_or(0)};
  return {};
}

struct KnownDevice {
  GraphicsQuality::Chip chip = Recognize(Engine::Device::Facts().Graphics);
};

}  // namespace

const GraphicsQuality::Chip& GraphicsQuality::Device() { return Engine::Single<KnownDevice>().chip; }

GraphicQuality GraphicsQuality::GetDefaultQuality() {
  const Chip& chip = Device();
  // Adreno 529 is still weak and 530 is not. A Mali with the prefix "g" is never weak, whatever
  // its number.
  const bool isWeak =
      (chip.IsAdreno && chip.AdrenoModelNumber <= 529) || (chip.IsMali && chip.MaliModelPrefix != "g" && chip.MaliModelNumber <= 879);
  return isWeak ? GraphicQuality::Low : GraphicQuality::Middle;
}

}  // namespace Radez::QV
