#pragma once
// Rows that follow from the quests and their maps. They are added to what a table's file holds, if it has one:
//
//   Quests               the looks of their maps, which have the number of the ground
//   QuestEnemies         who is met on the quest's map at its difficulty
//   QuestWinConditions   the map's goal
//   TreasureLineups      a row for each treasure source of the map, in their order; the weight is its chance in percent
//   QuestRewards         jewels for the first win, gold for all missions, whetstones for every win
//   ItemSources          the quests that give an item for every win
#include "protocol/tables/Table.h"
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

// The text of all that the table's derived rows follow from; empty for a table that has none.
std::string SourcesOfDerivedRows(const Path& content, const Protocol::TableInfo& table);
void AddDerivedRows(const Path& content, const Protocol::TableInfo& table, void* rows);

}  // namespace Radez::QV::Tools
