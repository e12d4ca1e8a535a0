#include "game/screens/quests/QuestMission.h"

#include "game/data/quests/Quests.h"
#include "game/data/quests/UserQuests.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

REGISTER(QuestMission)
REGISTER(QuestMissionResult)

namespace {

Ref<Engine::Sprite> MissionMark(bool isClear) {
  return SpritePackageManager::Instance().FindSprite(SpritePackageHash::MissionStatusIcons, isClear ? 1 : 0);
}

}  // namespace

void QuestMission::Initialize(const Models::RowPtr<Models::QuestMission>& mission, bool isClear) const {
  Host()->SetActive(static_cast<bool>(mission));
  if (!mission) return;
  description->SetText(mission->Name);
  status->SetSprite(MissionMark(isClear));
}

void QuestMissionList::Initialize(const Models::Quest& quest, const Models::RowPtr<Models::UserQuest>& record) const {
  mission1->Initialize(quest.Mission1(), record && record->Mission1());
  mission2->Initialize(quest.Mission2(), record && record->Mission2());
  mission3->Initialize(quest.Mission3(), record && record->Mission3());
}

void QuestMissionStatus::Refresh(const Models::RowPtr<Models::UserQuest>& record) const {
  const Models::RowPtr<Models::Quest> quest = record ? record->Quest() : nullptr;
  ChangeStatus(mission1, quest && quest->Mission1(), record && record->Mission1());
  ChangeStatus(mission2, quest && quest->Mission2(), record && record->Mission2());
  ChangeStatus(mission3, quest && quest->Mission3(), record && record->Mission3());
}

void QuestMissionStatus::ChangeStatus(const Ref<Engine::Image>& mark, bool isExist, bool isClear) {
  mark->Host()->SetActive(isExist);
  mark->SetSprite(MissionMark(isClear));
}

void QuestMissionResult::Initialize(const Models::QuestMission& mission, bool isClear, bool isPlayStamp) {
  description->SetText(mission.Name);
  isStamped.Set(!(isClear && isPlayStamp));
  if (isClear && !isPlayStamp) ForceCompleteStamp();
}

void QuestMissionResult::PlayStamp() {
  if (isStamped.Value()) return;
  clearEffect.Play();
  Media::PlayBuiltin("SE_0017");
  stampTweenGroup->PlayInwardTweens().Subscribe([this] { isStamped.Set(true); }).AddTo(this);
}

}  // namespace Radez::QV::UI
