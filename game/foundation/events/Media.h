#pragma once
// What a movie asks for while it plays. Of the scene.
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Events::Media {

struct MoviePlaybackFinished : QVEvent<MoviePlaybackFinished> {};
struct PlaySound : QVEvent<PlaySound, std::string> {
  PARAMETERS(CueName)
};
struct Subtitle : QVEvent<Subtitle, std::string, float> {
  PARAMETERS(Text, Duration)  // in seconds
};

}  // namespace Radez::QV::Events::Media
