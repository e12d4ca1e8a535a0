/*
 * Fills a grid with a hundred sample heroes and lets them be dragged into slots. A GalleryHero
 * goes from MakeHero through the grid's cells into the draggable icon; a long tap copies it onto
 * the lifted object, where a slot reads it on drop. Slots learn of a drag only through the status
 * published to the scene: true at the long tap, false when the pointer goes up.
 */
#include "tools/viewer/gallery/HeroesPage.h"

#include "engine/data/Localization.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/ui/icons/Pictures.h"

namespace Radez::QV::UI {

REGISTER(GalleryDragObject)
REGISTER(GalleryHeroView)
REGISTER(GalleryHeroRow)
REGISTER(GallerySlot)
REGISTER(HeroesPage)

namespace {

// The game's heroes over and over, as soon as the tables are there; until then somebody of every kind.
GalleryHero MakeHero(int number) {
  using Icons::IconInfo;
  GalleryHero made{.Number = number};
  if (const auto stages = Models::HeroEvolutions::All(); !stages.empty()) {
    // The remainder wraps round a short table. Numbers start at 1, so with 30 stages hero 1 gets
    // stages[1] and hero 30 gets stages[0].
    const auto& stage = stages[static_cast<std::size_t>(number) % stages.size()];
    const auto hero = stage->Hero();
    made.IconInfo =
        IconInfo::OutgameHeroIconInfo(stage->IconAssetBundleName(), hero->ElementType, hero->JobType, stage->Rarity(), hero->MaxRarity());
  } else {
    const int rarity = 3 + number * 7 % 5;
    // std::max keeps the highest rarity from falling below the hero's own. Hero 7 has rarity 3 +
    // 49 % 5 = 7, but 5 + 7 % 3 is only 6, so 7 is passed.
    made.IconInfo = IconInfo::OutgameHeroIconInfo("", static_cast<std::uint8_t>(1 + number % 5),
                                                  static_cast<std::uint8_t>(1 + number * 5 % 6), rarity, std::max(rarity, 5 + number % 3));
  }
  made.IconInfo.ValueType = Icons::Icon::ValueType::Level;
  // Levels stay within 1 to 80: hero 1 shows 38, hero 3 shows 1 + 111 % 80 = 32.
  made.IconInfo.Value = std::to_string(1 + number * 37 % 80);
  return made;
}

}  // namespace

void GalleryHeroView::OnInitialize(const GalleryHero& hero) {
  // The drag needs its own copy, as OnLongTapped has nothing but the touch to go by.
  draggable.Hero = hero;
  icon->Icon().SetupBasicParts(hero.IconInfo);
}

void GalleryDraggableIcon::OnLongTapped(const Engine::PointerEventRef& touch) {
  OnChangeHeroColumnDragStatus::Get(true).PublishScene();
  Lift(dragObject, touch, Hero.IconInfo)->Hero = Hero;
}

void GallerySlot::OnCreated() {
  glow->SetEnabled(false);
  Postman::SceneBroker()
      .Receive<OnChangeHeroColumnDragStatus>()
      .Subscribe([this](const auto& status) { glow->SetEnabled(status.IsDragging()); })
      .AddTo(this);
  Engine::PointerTrigger::Of(Ref<SceneObject>(Host()))
      ->OnDrop()
      .Subscribe([this](const Engine::PointerEventRef& drop) {
        // A drop without a target, or with one that has no GalleryDragObject on it or above it,
        // gives an empty Ref, and the slot keeps its icon.
        const auto dropped = drop->DragTarget ? drop->DragTarget->GetComponentInParents<GalleryDragObject>() : Ref<GalleryDragObject>();
        if (dropped) icon->Icon().SetupBasicParts(dropped->Hero.IconInfo);
      })
      .AddTo(this);
}

void HeroesPage::OnOpen() {
  std::vector<GalleryHero> all;
  std::vector<Icons::IconInfo> icons;
  for (int number = 1; number <= 100; ++number) {
    all.push_back(MakeHero(number));
    icons.push_back(all.back().IconInfo);
  }
  LoadPictures(icons).Subscribe().AddTo(disposable);
  heroes.Initialize();
  heroes.OnSelectColumnAsObservable()
      .Subscribe(
          [this](const GalleryHero& hero, const Ref<GalleryHeroView>&) { count->SetText(Engine::Localize("Gallery/Hero", hero.Number)); })
      .AddTo(disposable);
  heroes.Register(heroes.CreateCells(all));
  // Stands until a hero is selected; the handler above then writes that hero's number into the
  // same label.
  count->SetText(Engine::Localize("Gallery/HeroCount", all.size()));
}

}  // namespace Radez::QV::UI
