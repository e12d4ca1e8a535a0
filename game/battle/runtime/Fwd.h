/*
 * Declares the battle's runtime types ahead and names their shared pointers, so that headers can
 * pass them on without the full definitions. Entities and quest data are shared as const, so
 * holders can read but not change them.
 */
#pragma once
#include <memory>

namespace Radez::QV {
class Actor;
}

namespace Radez::QV::Models::Battle {
struct Quest;
}

namespace Radez::QV::Battle {

class BattleAdjusters;
class BattleDrops;
class BattleManager;
class BattleRecords;
class BattleSetupController;
class BattleSynchronizer;
class DataBridge;
class Environment;
class Party;
class PartyMember;
class PauseController;
struct BattleResult;
struct CharacterEntity;

using BattleSetupPtr = std::shared_ptr<BattleSetupController>;
using CharacterEntityPtr = std::shared_ptr<const CharacterEntity>;
using PartyMemberPtr = std::shared_ptr<PartyMember>;
using PartyPtr = std::shared_ptr<Party>;
using QuestDataPtr = std::shared_ptr<const Models::Battle::Quest>;

}  // namespace Radez::QV::Battle
