#pragma once
#include "driver/Driver.h"

namespace Radez::QV::Roads {

// From wherever the game stands; until the story's screen does.
void OpenStory(Driver& driver, std::uint32_t code, std::function<void()> onFinished);
// Taps through it as fast as it goes; who wants to look at each page lets it be played first. Choices get that answer, counted from 1, or
// their last one.
void ReadOn(Driver& driver, const std::function<bool()>& isThere, int answer = 1, const std::function<void()>& look = {});

}  // namespace Radez::QV::Roads
