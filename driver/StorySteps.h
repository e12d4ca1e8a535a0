#pragma once
#include "driver/Driver.h"

namespace Radez::QV::Roads {

// From wherever the game stands; until the story's screen does.
void OpenStory(Driver& driver, std::uint32_t code, std::function<void()> onFinished);
// Taps through it as fast as it goes. Choices get that answer, counted from 1, or their last one.
void ReadOn(Driver& driver, const std::function<bool()>& isThere, int answer = 1);

}  // namespace Radez::QV::Roads
