/*
 * Blends the lobby camera from one state to the next and fills the banners with their gachas. The
 * scroller makes one cell for each gacha in the order given, so a page number serves as an index
 * into the cells, and both directions of the lookup rest on that.
 */
#include "game/screens/gacha/lobby/TopWidgets.h"

#include "engine/core/NameId.h"
#include "game/menus/notices/AnnouncePopup.h"
#include "game/net/WebAsset.h"
#include "game/ui/Present.h"
#include "game/ui/lists/GridScrollerControllerBase.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(GachaTopCamera)
REGISTER(GachaFlickArea)
REGISTER(GachaTopCellView)

// A skeleton without a state of its own leaves the camera as it is.
void GachaTopCamera::SetHeroCameraAnimation(int boneType) const { ChangeState("Hero_" + std::to_string(boneType)); }

// The new state goes on where the old one was, so that the camera's sway does not jump.
void GachaTopCamera::ChangeState(std::string_view name) const {
  const Engine::AnimatorStateInfo now = cameraAnimator->State();
  // A state that already plays is left alone, or each refresh would start it again. Otherwise the
  // blend takes a quarter of a second: at time 0.5 of a state 4 seconds long, the new one is
  // entered 2 seconds in.
  if (!now.Is(Engine::NameId(name))) cameraAnimator->CrossFadeInSeconds(Engine::NameId(name), 0.25f, 0, now.Time * now.Length);
}

Ref<SceneObject> GachaFlickArea::ObjectRoot() { return Present<GachaFlickArea>() ? Present<GachaFlickArea>()->Host() : nullptr; }
void GachaFlickArea::OnCreated() { Present<GachaFlickArea>() = this; }

void GachaTopCellView::SetData(std::shared_ptr<const ICellData> data) {
  // Taken before the data is moved away on the next line. Data of another type raises here, as the
  // cast is to a reference.
  const GachaPtr gacha = dynamic_cast<const GachaTopCellData&>(*data).Gacha;
  TermCellViewBase::SetData(std::move(data));
  // A cell can be given new data, and a picture still loading for the last gacha must not land on
  // this banner.
  bannerDisposable.Clear();
  Networking::WebAsset::Show(Banner(), gacha->TopicBannerPath()).AddTo(bannerDisposable);
  labelNew->SetActive(gacha->IsNew());

  const std::optional<Protocol::Announce> notice = gacha->Announce();
  detailButton->Host()->SetActive(notice.has_value());
  if (notice) {
    // The click comes after this method has returned, so the handler keeps its own copy of the
    // page.
    const Popup::AnnouncePopupInitializeData page(Popup::AnnouncePopupInitializeData::OpenType::Direct, {*notice});
    detailButton->OnClick().Subscribe([page] { Popup::Show<Popup::AnnouncePopup>(page).Subscribe(); }).AddTo(disposable);
  }
  if (const Ref<SceneObject> flickArea = GachaFlickArea::ObjectRoot()) HandOnTouches(Button(), flickArea).AddTo(disposable);
  ViewRemainingTimer(gacha->PublishedAt, gacha->ExpiredAt);
}

void GachaTopScrollerController::SetGachas(const Models::RowList<Models::Gacha>& gachas) {
  std::vector<CellData> banners;
  for (const auto gacha : gachas) banners.push_back(std::make_shared<GachaTopCellData>(gacha));
  Register(std::move(banners));
}

Observable<GachaPtr> GachaTopScrollerController::ChosenGacha() const {
  // The page must lie within the cells that SetGachas registered last.
  return ChosenPage().Select([this](int page) { return cells[static_cast<std::size_t>(page)]->Gacha; });
}

int GachaTopScrollerController::DataIndexByGacha(const Models::Gacha& gacha) const {
  // Compared by Id, so another object for the same gacha finds the banner too.
  const auto found = std::ranges::find(cells, gacha.Id, [](const CellData& cell) { return cell->Gacha->Id; });
  return found == cells.end() ? -1 : static_cast<int>(found - cells.begin());
}

}  // namespace Radez::QV::UI
