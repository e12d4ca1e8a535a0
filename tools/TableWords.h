#pragma once
// Cells of tables hold numbers. Where they are those of an enumeration, a file may say its word: `JobType: Archer`.
#include "engine/data/content/ContentNode.h"

namespace Radez::QV::Tools {

// The number as text, or the node as it is, if it is a number already. Refuses a word that the column does not know.
Engine::ContentNode Numbered(const Engine::ContentNode& cell, std::string_view column);

}  // namespace Radez::QV::Tools
