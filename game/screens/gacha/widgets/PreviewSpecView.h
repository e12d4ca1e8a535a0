#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/tweening/TweenGroup.h"
#include "game/screens/gacha/GachaRewardModels.h"

namespace Radez::QV::UI {

// The card of a hero or a piece of equipment: name, stars, job, and the way to the skills. Button and tweens may be missing.
class PreviewSpecView : public Engine::Component {
  FIELDS(PreviewSpecView, (Ref<Engine::Image>, frameImage), (Ref<Engine::Image>, markBackgroundImage), (Ref<Engine::Image>, markIconImage),
         (Ref<Engine::Label>, nameText), (Ref<Engine::Label>, rarity), (Ref<Engine::Button>, skillPopupButton),
         (Ref<TweenGroup>, specTweenGroup))

public:
  void SetSpec(const GachaRewardPtr& model);
  void SetSpec(const Models::RowPtr<Models::HeroEvolution>& stage) { SetSpec(std::make_shared<HeroRewardModel>(stage)); }
  void SetSpec(const Models::RowPtr<Models::EquipEvolution>& stage) { SetSpec(std::make_shared<EquipRewardModel>(stage)); }

private:
  SubscriptionSlot skillClick;
};

}  // namespace Radez::QV::UI
