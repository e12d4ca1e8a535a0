#pragma once
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// What has happened in this battle, for enemies that ask "was I hit just now?". Actors are named by their view ids, 0 for none.
class BattleRecords {
public:
  enum class RecordType : std::int32_t { Common, Spawn, ValidHit, ActiveSkill };
  struct Record {
    float Time = 0;  // of the battle's clock
    RecordType Type = RecordType::Common;
    std::int32_t SubjectID = 0;     // who did it
    std::int32_t ObjectID = 0;      // who was hit
    std::int32_t NumberParam = 0;   // the damage, or the skill's id
    std::int32_t NumberParam2 = 0;  // the skill's slot
  };

  void Log(Record record);  // with the present time
  void LogValidHit(const Ref<Actor>& attacker, const Ref<Actor>& target, std::int32_t damage);
  void LogActiveSkill(const Ref<Actor>& actor, std::int32_t skillId, std::int32_t skillIndex);

  // The newest that matches and is at most so old.
  std::optional<Record> FindLastWithinSeconds(float seconds, const std::function<bool(const Record&)>& matches) const;

private:
  std::vector<Record> records;
};

}  // namespace Radez::QV::Battle
