/*
 * Shows one hero with his texts, his model and a button for each story phase that has one.
 * Initialize fills the texts and buttons at once, while the model follows when the character has
 * spawned. A story with a record can be played: the talk scene gets a callback that leads back to
 * the hero scene. Closing disposes of the character and the displayed model.
 */
#include "game/talk/scenario/ScenarioSelectPopup.h"

#include "engine/data/Localization.h"
#include "engine/ui/RichText.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneNames.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/display/MannequinCharacter.h"
#include "game/battle/display/ModelViewController.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::UI::Popup {

REGISTER(ScenarioSelectPopup)

void ScenarioSelectPopup::Initialize(const ScenarioPopupInitializeData& data) {
  // Read without a check: this popup needs a hero, whereas the list can do without one.
  const HeroPtr& hero = data.UserHero;
  if (const auto text = hero->Hero()->HeroText()) {
    fullName->SetText(Engine::RichText::Escape(text->DisplayName()));
    flavorText->SetText(text->Description);
  }
  specView.SetHeroSpec(hero);
  OfferScenarios(hero);

  ModelViewController::Instance()->DestroyModel();
  heroModelView->SetEnabled(false);
  character =
      std::make_shared<Mannequin::MannequinCharacter>(hero, Mannequin::MannequinSettings{.IdleIndex = Mannequin::MannequinIdle::Unique});
  // Subscribed before Load starts, so that a character that spawns at once is not missed.
  character->OnSpawned().Subscribe([this] { ShowModel(); }).AddTo(Disposables());
  character->Load().Subscribe().AddTo(Disposables());
  // The model is passed as a function because the character has only begun to load here.
  Mannequin::BindTouchArea(heroClickArea, [this] { return ModelOf(character); }).AddTo(Disposables());
}

void ScenarioSelectPopup::OfferScenarios(const HeroPtr& hero) {
  // Hides all buttons first, so that those whose phase this hero has no story for stay hidden.
  for (const ScenarioTransitionButton& each : transitionButtons) each.Button->Host()->SetActive(false);
  for (int number = 0; const auto scenario : hero->Hero()->HeroScenarios()) {
    // Counts stories without a button too: if the second has none, the third is still titled with
    // 3.
    ++number;
    const auto button = std::ranges::find(transitionButtons, scenario->ScenarioPhase, &ScenarioTransitionButton::Phase);
    if (button == transitionButtons.end()) continue;
    // An empty record means that the story is locked: the button shows its condition and cannot be
    // pressed. Play relies on this, as it reads the record unchecked.
    const auto record = scenario->UserHeroScenarios().First();
    button->Button->Host()->SetActive(true);
    button->Button->SetInteractable(static_cast<bool>(record));
    button->ButtonText->SetText(record ? Engine::Localize("Words/ScenarioWithNumber", number) : CreateButtonText(*scenario));
    button->NewLabel->SetActive(record && !record->IsCleared());
    WhenClicked(button->Button, [hero, record] { Play(hero, record); });
  }
}

std::string ScenarioSelectPopup::CreateButtonText(const Models::HeroScenario& scenario) {
  // Finds the level at which an evolution stage ends. If stage 0 has a MaxLevel of 40, Evo0LvMax
  // names 40; without such a stage the text is empty.
  const auto lastLevelOf = [&](int evolutionLevel) -> std::string {
    for (const auto stage : scenario.Hero()->HeroEvolutions())
      if (stage->EvolutionLevel == evolutionLevel)
        return Engine::Localize("Words/OpenScenarioWithLevel", stage->HeroLevelupExp()->MaxLevel);
    return {};
  };
  switch (static_cast<Protocol::ScenarioPhase>(scenario.ScenarioPhase)) {
    using enum Protocol::ScenarioPhase;
    case Evo0LvMax: return lastLevelOf(0);
    case Evo1: return Engine::Localize("Words/OpenScenarioWithEvolve", 1);
    case Evo1LvMax: return lastLevelOf(1);
    case Evo2: return Engine::Localize("Words/OpenScenarioWithEvolve", 2);
    default: return {};
  }
}

// Afterwards the hero scene reports the story as read, and opens this popup again.
void ScenarioSelectPopup::Play(HeroPtr hero, Models::RowPtr<Models::UserHeroScenario> record) {
  using namespace SceneManagements;
  // Copies hero and record, since the callback runs after this function has returned.
  const auto comeBack = [=] {
    SceneRootManager::Instance().LoadNextScene(SceneNames::Hero, std::make_shared<HeroSceneArgument>(hero, record));
  };
  SceneRootManager::Instance().LoadNextScene(SceneNames::Talk,
                                             std::make_shared<PlayTalkArgument>(record->HeroScenario()->StoryCode, comeBack));
}

void ScenarioSelectPopup::ShowModel() const {
  const auto model = character->Mannequin();
  ModelViewController::Instance()->Show(*model, *heroModelView);
}

void ScenarioSelectPopup::OnClosed() {
  // Relies on Initialize having made the character.
  character->Dispose();  // one that is still loading would appear in the open scene
  heroModelView->SetTexture({});
  ModelViewController::Instance()->DestroyModel();
}

}  // namespace Radez::QV::UI::Popup
