#pragma once
#include "game/foundation/events/Media.h"

namespace Radez::QV::Tutorial {

// What the openings have in common.
struct OpeningUtility {
  // Whether the player wants to skip; one value when the box has gone. Who has not asked for it, but only comes back to the game, finds
  // "No" in gold.
  [[nodiscard]] static Observable<bool> OpenSkipPopup(bool isWished);
  static Observable<Events::Media::MoviePlaybackFinished> OnceMoviePlaybackFinished();  // also when it was skipped
};

}  // namespace Radez::QV::Tutorial
