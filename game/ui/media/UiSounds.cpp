#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Media {

void PlayBuiltin(std::string_view /*cueName*/) {}

}  // namespace Radez::QV::Media
