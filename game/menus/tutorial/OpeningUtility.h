#pragma once
#include "game/foundation/events/Media.h"

namespace Radez::QV::Tutorial {

// What the openings have in common.
struct OpeningUtility {
  [[nodiscard]] static Observable<bool> OpenSkipPopup();  // whether the player wants to skip; one value when the box has gone
  static Observable<Events::Media::MoviePlaybackFinished> OnceMoviePlaybackFinished();  // also when it was skipped
};

}  // namespace Radez::QV::Tutorial
