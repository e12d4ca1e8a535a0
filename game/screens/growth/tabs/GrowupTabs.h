#pragma once
// The three ways to grow, as tabs of the hero's and of the equipment's growth screen. Each opening begins with nothing chosen.
#include "game/battle/display/Fwd.h"
#include "game/screens/growth/GrowupPopup.h"
#include "game/screens/growth/tabs/MaterialLists.h"
#include "game/screens/growth/tabs/PreviewWindows.h"
#include "game/ui/TabGroup.h"

namespace Radez::QV::UI {

class HelpOpenButton;

class GrowupTab : public TabView {
public:
  // The root is the model of the hero or the stand of the weapon, or none.
  void SetBaseData(Grower base, const Ref<Engine::Transform>& root);

protected:
  FIELDS(GrowupTab, (Ref<Engine::Button>, button), (Ref<Engine::Label>, nonItemHelpBoxText), (Ref<SceneObject>, noGoldHelpBoxText),
         (Ref<SceneObject>, maxHelpBoxText))

  // The button opens the confirmation that is made then.
  void AskOnTap(std::function<Popup::GrowupPopupInitializeData()> question);

  Grower baseData;
  Ref<Engine::Transform> baseRoot;
};

// One in which the player chooses the materials.
class GrowupMaterialTab : public GrowupTab {
  FIELDS(GrowupMaterialTab, (Ref<Engine::Button>, resetButton), (GrowupItemScrollerController, itemController),
         (Ref<SceneObject>, emptyText))

protected:
  void InitializeViews(const std::shared_ptr<GrowupModel>& model, const Ref<GrowupPreviewWindow>& previewWindow);
};

class EnhanceTab : public GrowupMaterialTab {
  FIELDS(EnhanceTab, (Ref<EnhancePreviewWindow>, previewWindow))

public:
  void OnOpen() override;
};

class AwakenTab : public GrowupMaterialTab {
  FIELDS(AwakenTab, (Ref<AwakenPreviewWindow>, previewWindow))

public:
  void OnOpen() override;
};

// Shows the next form beside the present one, on the right.
class EvolveTab : public GrowupTab {
public:
  void OnOpen() override;
  void OnClose() override;

protected:
  FIELDS(EvolveTab, (Ref<EvolveItemsView>, evolveItemsView), (Ref<Engine::Label>, nonLevelHelpBoxText),
         (Ref<EvolvePreviewWindow>, previewWindow), (Ref<SceneObject>, evolveArrow), (float, shiftX, 0.6f), (float, evolvedScale, 1.05f))

  virtual void CreateEvolved() = 0;  // also in the last stage
  virtual void DeleteEvolved() = 0;
};

class HeroEvolveTab : public EvolveTab {
  FIELDS(HeroEvolveTab, (Ref<Engine::Button>, heroClickArea2), (Ref<SceneObject>, evolveEffect))

private:
  void CreateEvolved() override;
  void DeleteEvolved() override;
  void DressEvolved() const;

  Mannequin::MannequinCharacterPtr evolvedHero;
  vec3 originPosition{0};
};

class EquipEvolveTab : public EvolveTab {
  FIELDS(EquipEvolveTab, (Ref<SceneObject>, iconRoot), (Ref<Icons::IconView>, nowEquipIcon), (Ref<Icons::IconView>, evolvedEquipIcon),
         (Ref<HelpOpenButton>, evolveHelp))

private:
  void CreateEvolved() override;
  void DeleteEvolved() override;
};

}  // namespace Radez::QV::UI
