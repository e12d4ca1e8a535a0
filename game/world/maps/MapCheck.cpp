/*
 * Walks the gimmicks of the loaded map, then its archive, and gathers the mistakes as sentences.
 * The checker hands itself to each gimmick, which reports back through it. LookAt sets the place
 * that Report puts before each sentence, so it has to be called before another object is checked.
 */
#include "game/world/maps/MapCheck.h"

#include "engine/core/Scenes.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/world/gimmicks/GimmickArchive.h"
#include "game/world/gimmicks/Starts.h"

namespace Radez::QV::Maps {

using Gimmicks::GimmickBehavior;
using Gimmicks::GimmickBuilder;

std::vector<std::string> MapCheck::Run(const Models::RowPtr<Models::Quest>& quest) {
  const Ref<GimmickBuilder> builder = GimmickBuilder::Current();
  if (!builder || !MapStatus::Current()) return {"the map lacks its MapStatus or its GimmickBuilder"};
  // Stands until Run returns, then puts the former difficulty back. It must come before the
  // checks, as difficulty properties read the one in force.
  const DifficultyScope difficulty(quest ? quest->Difficulty : DifficultyManager::Current());
  MapCheck check;
  check.quest = quest;
  check.CheckGimmicks(*builder);
  check.CheckArchive(builder);
  // A member is not moved out by a plain return; this spares a copy of the list.
  return std::move(check.mistakes);
}

void MapCheck::CheckGimmicks(const GimmickBuilder& builder) {
  std::set<std::int32_t> ids;
  for (const Ref<GimmickBehavior>& gimmick : builder.GetComponentsInChildren<GimmickBehavior>(Engine::IncludeInactive)) {
    LookAt(*gimmick);
    // Gimmicks with id 0 are left out of the comparison. Of two with id 7 the second is reported,
    // as insert finds the first already there.
    if (gimmick->ID() != 0 && !ids.insert(gimmick->ID()).second) Report(Engine::Format("the id {0} is taken", gimmick->ID()));
    gimmick->Check(*this);
  }
  // Without this, a wrong number of starts would be blamed on the last gimmick.
  LookAt(builder);
  if (builder.GetComponentsInChildren<Gimmicks::GimmickBehaviorPlayer>(Engine::IncludeInactive).size() != 1)
    Report("a map has one player's start");
}

void MapCheck::CheckArchive(const Ref<GimmickBuilder>& builder) {
  LookAt(*MapStatus::Current());
  const Ref<Gimmicks::GimmickArchive> archive = MapStatus::Archive();
  if (!archive) return Report("there is no archive");
  if (archive->Adjusters()) archive->Adjusters()->TriggerSettingList().Check(*this, builder);
  // Called for its report alone; the container found is not needed.
  for (const TreasureSource& source : archive->TreasureSources()) Expect<ITreasureContainer>(source.GimmickId);
}

void MapCheck::LookAt(const Engine::Component& part) {
  place = part.Host()->Scene().Name() + ": " + ExtensionMethods::GetPath(part.Transform());
}

void MapCheck::Report(const std::string& mistake) { mistakes.push_back(place + ": " + mistake); }

Ref<Engine::Component> MapCheck::Find(std::int32_t id) { return GimmickBuilder::FindBehavior(id); }

void MapCheck::ReportMissing(std::int32_t id, std::string_view kind) {
  Report(Engine::Format("{0} is no {1}", id, Engine::Detail::WithoutNamespaces(kind)));
}

}  // namespace Radez::QV::Maps
