#pragma once
#include "game/data/quests/Quests.h"
#include "game/foundation/EngineNames.h"
#include "game/world/gimmicks/Fwd.h"

namespace Radez::QV::Maps {

// Finds what a designer got wrong in the loaded map: ids that are 0 or doubled, triggers that name nothing, spawners of unknown
// enemies, starts in the air. Each gimmick and task says what it needs.
class MapCheck {
public:
  // A sentence for each mistake, which begins with the scene and the object. The collision scene must stand too. With a quest, the map
  // is looked at in its difficulty, and the quest must list the enemies.
  static std::vector<std::string> Run(const Models::RowPtr<Models::Quest>& quest = nullptr);

  // --- For those who are checked ---
  const Models::RowPtr<Models::Quest>& Quest() const { return quest; }
  void Report(const std::string& mistake);
  template <class Kind>
  Ref<Kind> Expect(std::int32_t id) {
    const Ref<Kind> found = Find(id).template As<Kind>();
    if (!found) ReportMissing(id, Engine::TypeName<Kind>());
    return found;
  }
  template <class Kind>
  void Expect(const std::vector<std::int32_t>& ids) {
    for (const std::int32_t id : ids) Expect<Kind>(id);
  }

private:
  void LookAt(const Engine::Component& part);
  void CheckGimmicks(const Gimmicks::GimmickBuilder& builder);
  void CheckArchive(const Ref<Gimmicks::GimmickBuilder>& builder);
  static Ref<Engine::Component> Find(std::int32_t id);
  void ReportMissing(std::int32_t id, std::string_view kind);

  Models::RowPtr<Models::Quest> quest;
  std::string place;
  std::vector<std::string> mistakes;
};

}  // namespace Radez::QV::Maps
