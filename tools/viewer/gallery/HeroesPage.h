#pragma once
#include "game/ui/TabGroup.h"
#include "game/ui/icons/DraggableIcon.h"
#include "game/ui/lists/GridScrollerControllerBase.h"

namespace Radez::QV::UI {

struct GalleryHero {
  int Number = 0;
  Icons::IconInfo IconInfo;
};

// What hangs under the finger, and knows who it is.
class GalleryDragObject : public DragIconObject {
  FIELDS(GalleryDragObject)

public:
  GalleryHero Hero;

protected:
  void OnPointerUp() override { OnChangeHeroColumnDragStatus::Get(false).PublishScene(); }
};

class GalleryDraggableIcon : public DraggableIcon {
  FIELDS(GalleryDraggableIcon, (Ref<GalleryDragObject>, dragObject))

public:
  GalleryHero Hero;

protected:
  void OnLongTapped(const Engine::PointerEventRef& touch) override;
};

class GalleryHeroView : public GridColumnViewBase<GalleryHero> {
  FIELDS(GalleryHeroView, (Ref<Icons::IconView>, icon), (GalleryDraggableIcon, draggable))

public:
  void OnInitialize(const GalleryHero& hero) override;
  void BindDrag(const Ref<SceneObject>& screenRoot) { draggable.Bind(screenRoot); }
};

class GalleryHeroRow : public GridCellViewBase<GalleryHeroView, GalleryHero> {
  FIELDS(GalleryHeroRow)
};

class GalleryHeroGrid : public GridScrollerControllerBase<GalleryHeroRow> {
  FIELDS(GalleryHeroGrid, (Ref<SceneObject>, screenRoot))

protected:
  void SetupBeforeInitializeCell(const GridCellData<GalleryHero>&, GalleryHeroRow& row) override {
    for (const auto& view : row.ColumnViews()) view->BindDrag(screenRoot);
  }
};

// A place in the party. It lights up while somebody is dragged.
class GallerySlot : public Engine::Component {
  FIELDS(GallerySlot, (Ref<Icons::IconView>, icon), (Ref<Engine::Image>, glow))

public:
  void OnCreated() override;
};

// A hundred heroes in pages; the player puts three of them into a party.
class HeroesPage : public TabView {
  FIELDS(HeroesPage, (GalleryHeroGrid, heroes), (Ref<Engine::Label>, count))

public:
  void OnOpen() override;
};

}  // namespace Radez::QV::UI
