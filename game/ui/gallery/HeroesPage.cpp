/*
 * Fills a list with a hundred made-up heroes and lets them be dragged onto slots. A long tap tells
 * the scene that a drag begins, which lights the slots, and lifts a copy that carries the hero.
 * The slot finds this copy through the drop event and draws its icon from it.
 */
#include "game/ui/gallery/HeroesPage.h"

#include "engine/data/Localization.h"

namespace Radez::QV::UI {

REGISTER(GalleryDragObject)
REGISTER(GalleryHeroView)
REGISTER(GalleryHeroRow)
REGISTER(GallerySlot)
REGISTER(HeroesPage)

Icons::IconInfo GalleryHero::IconInfo() const {
  Icons::IconInfo info = Icons::IconInfo::OutgameHeroIconInfo("", Element, Job, Rarity, MaxRarity);
  info.ValueType = Icons::Icon::ValueType::Level;
  info.Value = std::to_string(Level);
  return info;
}

void GalleryHeroView::OnInitialize(const GalleryHero& hero) {
  // The draggable keeps the hero as well, because the long tap comes later and gets only the
  // touch.
  draggable.Hero = hero;
  icon->Icon().SetupBasicParts(hero.IconInfo());
}

void GalleryDraggableIcon::OnLongTapped(const Engine::PointerEventRef& touch) {
  OnChangeHeroColumnDragStatus::Get(true).PublishScene();
  Lift(dragObject, touch, Hero.IconInfo())->Hero = Hero;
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
        // Follow has made the copy's button the drag target, so the search goes up from there.
        // Anything else that is dropped yields an empty reference and changes nothing.
        const auto dropped = drop->DragTarget ? drop->DragTarget->GetComponentInParents<GalleryDragObject>() : Ref<GalleryDragObject>();
        if (dropped) icon->Icon().SetupBasicParts(dropped->Hero.IconInfo());
      })
      .AddTo(this);
}

void HeroesPage::OnOpen() {
  std::vector<GalleryHero> all;
  for (int i = 0; i < 100; ++i) {
    // Gives 3 to 7. For i = 7 it is 3 + 49 % 5 = 7, while 5 + 7 % 3 is only 6; the max below keeps
    // the highest rarity from falling under the present one.
    const int rarity = 3 + i * 7 % 5;
    all.push_back({.Number = i + 1,
                   .Element = static_cast<std::uint8_t>(1 + i % 5),
                   .Job = static_cast<std::uint8_t>(1 + i * 5 % 6),
                   .Rarity = rarity,
                   .MaxRarity = std::max(rarity, 5 + i % 3),
                   .Level = 1 + i * 37 % 80});
  }
  heroes.Initialize();
  heroes.OnSelectColumnAsObservable()
      .Subscribe(
          [this](const GalleryHero& hero, const Ref<GalleryHeroView>&) { count->SetText(Engine::Localize("Gallery/Hero", hero.Number)); })
      .AddTo(disposable);
  heroes.Register(heroes.CreateCells(all));
  count->SetText(Engine::Localize("Gallery/HeroCount", all.size()));
}

}  // namespace Radez::QV::UI
