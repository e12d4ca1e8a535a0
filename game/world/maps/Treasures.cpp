/*
 * Writes a lottery box out as readable text, looking up each entry's name and amount through the
 * present generator.
 */
#include "game/world/maps/Treasures.h"

#include "game/ui/icons/PresentInfo.h"

namespace Radez::QV::Maps {

REGISTER(GlobalTreasureConfig)

std::optional<Present::PresentInfo> Config::Info() const { return Present::PresentInfoGenerator::Generate(PresentType, PresentId, Amount); }

std::string LotteryBox::ToString() const {
  std::string text;
  for (const Lottery& lottery : Lotteries) {
    text += Engine::Format("{0} ", lottery.Weight);
    if (lottery.Configs.empty()) text += "外れ";
    // An entry without info is skipped, so a lottery of such entries shows its weight alone.
    for (const Config& config : lottery.Configs)
      if (const auto info = config.Info()) text += Engine::Format("[{0}]x{1}", info->Name, info->Amount);
    text += '\n';
  }
  return text;
}

}  // namespace Radez::QV::Maps
