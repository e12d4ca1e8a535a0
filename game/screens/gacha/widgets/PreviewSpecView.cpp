/*
 * Fills the card shared by heroes and equipment: frame, mark, name and stars, with the sprite
 * packages chosen by the kind of reward. The overloads for evolution stages wrap their row in a
 * reward model and end here too, so one path serves both.
 */
#include "game/screens/gacha/widgets/PreviewSpecView.h"

#include "game/data/heroes/Heroes.h"
#include "game/screens/heroes/details/SkillDetailPopup.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/icons/SpriteSheetUtility.h"

namespace Radez::QV::UI {

REGISTER(PreviewSpecView)

void PreviewSpecView::SetSpec(const GachaRewardPtr& model) {
  using Package = SpritePackageHash;
  SpritePackageManager& sprites = SpritePackageManager::Instance();
  // A hero's card has the colour of his element, that of equipment the colour of its rarity.
  const HeroRewardModel* hero = AsHero(*model);
  const int colour = hero ? hero->Evolution()->Hero()->ElementType : model->Rarity();
  frameImage->SetSprite(sprites.FindSprite(hero ? Package::HeroGachaSpecViewFrames : Package::EquipGachaSpecViewFrames, colour));
  markBackgroundImage->SetSprite(sprites.FindSprite(hero ? Package::IconElements : Package::EquipGachaRarityMarkBackgrounds, colour));
  markIconImage->SetSprite(sprites.FindSprite(hero ? Package::JobMarkIcons : Package::EquipMarkIcons, model->JobType()));
  nameText->SetText(model->Name());
  rarity->SetText(SpriteSheetUtility::RaritySpriteText(model->Rarity()));
  // The handler holds its own pointer to the reward, which keeps it alive until the tap, even if
  // the caller has let go of it.
  if (skillPopupButton) skillPopupButton->OnClick().Subscribe([model] { model->SkillPopupData().Open(); }).AddTo(skillClick);
  // Started last, when the card already has its new contents.
  if (specTweenGroup) specTweenGroup->PlayInwardTweens().Subscribe();
}

}  // namespace Radez::QV::UI
