/*
 * Fills the rows of the notice list and turns a touch on one into a global event. The scroller
 * picks a template for each row, and the view made from it gets its notice through SetData, which
 * ends in the virtual Refresh where banner rows add their own part. The touched article is
 * downloaded by id and published; AnnouncePopup receives it and changes the page.
 */
#include "game/menus/notices/AnnounceIndexPage.h"

#include "game/foundation/events/Inbox.h"
#include "game/net/WebAsset.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

REGISTER(AnnounceCellView)
REGISTER(BannerAnnounceCellView)
REGISTER(AnnounceIndexPage)

using Protocol::Announce;

void AnnounceCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  // Subscribed here and not in SetData, which runs for every row a view is given; the handler
  // reads announceId at the touch.
  button->OnClick().Subscribe([this] { OnSelect(); }).AddTo(this);
}

void AnnounceCellView::SetData(const Announce& announce) {
  announceId = announce.AnnounceId;
  categoryName->SetText(announce.CategoryName);
  updatedAt->SetText(Engine::FormatDate("yyyy-MM-dd HH:mm", announce.PublishedAt.ToLocal()));
  categoryFrame->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::AnnounceIndexFrames, announce.Category));
  title->SetText(TitleOf(announce));
  Refresh(announce);
}

void AnnounceCellView::OnSelect() {
  DownloadAnnounce(announceId)
      .Subscribe([](const Announce& announce) { Events::Announce::SelectedAnnounceEvent::Get(announce).PublishGlobal(); })
      .AddTo(this);
}

void BannerAnnounceCellView::Refresh(const Announce& announce) {
  description->SetText(TitleOf(announce, AnnounceTitle::Description));
  // The view may have shown another notice, so its picture is hidden and its load dropped before a
  // new one starts.
  banner->SetEnabled(false);
  disposable.Clear();
  const std::string path = TitleOf(announce, AnnounceTitle::Banner);
  if (!path.empty()) Networking::WebAsset::Show(banner, path).AddTo(disposable);
}

const Ref<AnnounceCellView>& AnnounceScrollerController::TemplateFor(int dataIndex) const {
  // Banner is 2: a ViewType of 2 takes the banner template, while 0, 1 or 7 take the plain one.
  const bool isBanner = cells[static_cast<std::size_t>(dataIndex)].ViewType == static_cast<std::int32_t>(AnnounceView::Banner);
  return isBanner ? bannerAnnounceCellView : cellViewPrefab;
}
float AnnounceScrollerController::GetCellViewSize(Engine::ListView&, int dataIndex) { return SizeOf(*TemplateFor(dataIndex)); }
Ref<Engine::ListCellView> AnnounceScrollerController::GetCellView(Engine::ListView& list, int dataIndex, int) {
  const auto view = list.GetCellView(TemplateFor(dataIndex)).As<AnnounceCellView>();
  view->SetData(cells[static_cast<std::size_t>(dataIndex)]);
  return view;
}

void AnnounceIndexPage::Refresh(const std::vector<Announce>& announces) {
  emptyCaution->SetActive(announces.empty());
  scrollerController.Register(announces);
}

}  // namespace Radez::QV::UI
