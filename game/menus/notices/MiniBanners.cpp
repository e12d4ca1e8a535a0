/*
 * Shows the banners whose time is now in a paged scroller and opens a banner's link on touch. The
 * controller filters the list and hides its root if nothing is left; otherwise the scroller gets
 * the valid ones and hands each to a cell.
 */
#include "game/menus/notices/MiniBanners.h"

#include "game/app/links/SchemaController.h"
#include "game/data/account/Users.h"
#include "game/foundation/time/Times.h"
#include "game/net/WebAsset.h"

namespace Radez::QV::UI {

REGISTER(MiniBannerCellView)

void MiniBannerCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  button->OnClick()
      .Where([this](Unit) { return !url.empty(); })
      .Subscribe([this] { UriSchema::SchemaController::Instance().Execute(url); })
      .AddTo(this);
}

void MiniBannerCellView::SetData(const Protocol::MiniBannerViewModelData& miniBanner) {
  url = miniBanner.DestinationUrl;
  // The load for the cell's former banner is dropped before the new one begins, so a late picture
  // cannot replace the right one.
  disposable.Clear();
  Networking::WebAsset::Show(banner, miniBanner.ImageUrl).AddTo(disposable);
}

void MiniBannerScrollerController::Register(std::vector<Protocol::MiniBannerViewModelData> banners) {
  PagedScrollerControllerBase::Register(std::move(banners));
  // Comes after the base class has taken the banners, as it counts them: one banner cannot be
  // dragged, two can.
  scroller->Scroll()->SetHorizontal(CellCount() > 1);
}

void MiniBannerController::Initialize(const std::vector<MiniBanner>& banners) {
  std::vector<MiniBanner> valid;
  if (Models::Users::IsTutorialCompleted())
    std::ranges::copy_if(banners, std::back_inserter(valid),
                         [](const MiniBanner& each) { return TimeManagements::Times::IsBetween(each.StartedAt, each.EndedAt); });
  // Set in both directions, since a root hidden on an earlier visit must come back once a banner
  // is valid.
  root->SetActive(!valid.empty());
  if (valid.empty()) return;
  scrollerController.Initialize();
  scrollerController.Register(std::move(valid));
}

}  // namespace Radez::QV::UI
