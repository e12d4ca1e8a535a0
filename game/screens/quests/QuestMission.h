#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/data/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// One mission of a quest, with a mark for whether it is achieved (templates/ui/QuestMission).
class QuestMission : public Engine::Component {
  FIELDS(QuestMission, (Ref<Engine::Label>, description), (Ref<Engine::Image>, status))

public:
  void Initialize(const Models::RowPtr<Models::QuestMission>& mission, bool isClear) const;  // without a mission it hides
};

}  // namespace Radez::QV::UI
