/*
 * Keeps a bounded list of recent events, each stamped with the battle's clock as it is logged, and
 * searches it from the newest backwards.
 */
#include "game/battle/runtime/BattleRecords.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/BattleManager.h"

namespace Radez::QV::Battle {
namespace {

std::int32_t ViewIdOf(const Ref<Actor>& actor) { return actor ? actor->ViewId() : 0; }

}  // namespace

void BattleRecords::Log(Record record) {
  record.Time = BattleManager::BattleTime();
  // Minds ask about the last seconds only.
  constexpr std::ptrdiff_t kept = 1024;
  records.reserve(2 * kept);
  // At 2048 records the older 1024 go in one stroke, so the rest is moved once in 1024 calls and
  // not at each. The reserve above keeps the list from ever growing further.
  if (std::ssize(records) == 2 * kept) records.erase(records.begin(), records.begin() + kept);
  records.push_back(record);
}

void BattleRecords::LogValidHit(const Ref<Actor>& attacker, const Ref<Actor>& target, std::int32_t damage) {
  Log({.Type = RecordType::ValidHit, .SubjectID = ViewIdOf(attacker), .ObjectID = ViewIdOf(target), .NumberParam = damage});
}

void BattleRecords::LogActiveSkill(const Ref<Actor>& actor, std::int32_t skillId, std::int32_t skillIndex) {
  Log({.Type = RecordType::ActiveSkill, .SubjectID = ViewIdOf(actor), .NumberParam = skillId, .NumberParam2 = skillIndex});
}

std::optional<BattleRecords::Record> BattleRecords::FindLastWithinSeconds(float seconds,
                                                                          const std::function<bool(const Record&)>& matches) const {
  const float now = BattleManager::BattleTime();
  // Stops at the first record that is too old, relying on the older ones lying before it. With 3
  // seconds at time 20, a record of 17 still counts.
  for (auto record = records.rbegin(); record != records.rend() && now - record->Time <= seconds; ++record)
    if (matches(*record)) return *record;
  return std::nullopt;
}

}  // namespace Radez::QV::Battle
