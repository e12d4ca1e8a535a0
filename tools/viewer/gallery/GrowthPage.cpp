/*
 * Plays a hero's growth with fixed numbers and lets a bar lose life at each tap. OnOpen ties
 * labels and buttons to the values of `exp`, then runs Train once, which the button can repeat.
 */
#include "tools/viewer/gallery/GrowthPage.h"

#include "engine/data/Localization.h"

namespace Radez::QV::UI {

REGISTER(GrowthPage)

void GrowthPage::OnOpen() {
  train->OnClick().Subscribe([this] { Train(); }).AddTo(disposable);
  hit->OnClick().Subscribe([this] { Hit(); }).AddTo(disposable);
  exp.NowDisplayLevel()
      .Subscribe([this](std::uint16_t number) { level->SetText(Engine::Localize("Words/Level_Short", number)); })
      .AddTo(disposable);
  Engine::CombineLatest<std::uint32_t, std::uint32_t>(exp.NowDisplayExp(), exp.NowDisplayNeedExp())
      .Subscribe([this](std::uint32_t now, std::uint32_t all) { need->SetText(Engine::Format("{0} / {1}", now, all)); })
      .AddTo(disposable);
  // The button rests while the experience still counts up.
  exp.IsAdditived().Subscribe([this](bool hasEnded) { train->SetInteractable(hasEnded); }).AddTo(disposable);
  badgeIcon.ChangeValue(wounds);
  Train();
}

void GrowthPage::Train() {
  // From 40 of 100 at level 3 to 130 of 200 at level 5 is a gain of 60 + 150 + 130 = 340.
  exp.Initialize({.key = "gallery",
                  .beforeLevel = 3,
                  .beforeExp = 40,
                  .afterLevel = 5,
                  .afterExp = 130,
                  .maxLevel = 80,
                  .requiredExpToNextLevels = {{3, 100}, {4, 150}, {5, 200}}});
  exp.PlayAdditive();
  power.ExecuteTween(12'480, {.initialValue = 9'650});
}

void GrowthPage::Hit() {
  badgeIcon.ChangeValue(++wounds);
  // One hit leaves 0.8, four leave 0.2, and the fifth fills the bar again, while the badge counts
  // on.
  life->Set(1.0f - static_cast<float>(wounds % 5) * 0.2f);
}

}  // namespace Radez::QV::UI
