#pragma once
// Rows of tables name each other by their ids. A column says by its own name where it leads: "DefaultHeroSkinId" and "HeroSkinId" to a
// HeroSkin, "QuestMission2Id" to a QuestMission.
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

// A sentence for each id in content/tables that leads nowhere, and for each that two rows have.
std::vector<std::string> FindLooseEnds(const Path& content);
// Raises a FormatError with all of them.
void CheckTables(const Path& content);

}  // namespace Radez::QV::Tools
