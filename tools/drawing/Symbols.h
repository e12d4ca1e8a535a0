#pragma once
#include <string>
#include <vector>

#include "tools/drawing/Forms.h"

namespace Radez::QV::Tools {

// The signs that the game's pictures are made of: "flame", "sword", "star". Each lies within a circle of radius 1. Raises a NotFoundError.
Form Symbol(const std::string& name);
bool IsSymbol(const std::string& name);

}  // namespace Radez::QV::Tools
