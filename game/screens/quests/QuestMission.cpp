#include "game/screens/quests/QuestMission.h"

#include "game/data/quests/Quests.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

REGISTER(QuestMission)

void QuestMission::Initialize(const Models::RowPtr<Models::QuestMission>& mission, bool isClear) const {
  Host()->SetActive(static_cast<bool>(mission));
  if (!mission) return;
  description->SetText(mission->Name);
  status->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::MissionStatusIcons, isClear ? 1 : 0));
}

}  // namespace Radez::QV::UI
