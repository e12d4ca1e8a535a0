#include "game/menus/notices/AnnounceDetailPage.h"

#include "game/foundation/events/Inbox.h"
#include "game/net/WebAsset.h"

namespace Radez::QV::UI {

REGISTER(AnnounceDetailText)
REGISTER(AnnounceDetailImage)
REGISTER(AnnounceDetailButton)
REGISTER(AnnounceDetailSpace)
REGISTER(AnnounceDetailPage)

using Protocol::AnnounceElement;

void AnnounceDetailBase::JumpTo(const std::string& link) { Events::Announce::JumpToAnnounceLinkOrderEvent::Get(link).PublishGlobal(); }

void AnnounceDetailText::OnCreated() {
  Engine::PointerTrigger::Of(Ref<SceneObject>(Host()))
      ->OnPointerDown()
      .Subscribe([this](const Engine::PointerEventRef& touch) {
        if (const auto link = article->LinkAt(touch->Position)) JumpTo(*link);
      })
      .AddTo(this);
}
void AnnounceDetailText::Refresh(const AnnounceElement& element) {
  article->SetText(element.Body);
  layoutElement->SetPreferredSize({static_cast<float>(element.Width), -1});
}

void AnnounceDetailImage::Refresh(const AnnounceElement& element) {
  const float scale = static_cast<float>(element.Scale) / 100;
  layoutElement->SetPreferredSize(vec2(element.Width, element.Height) * scale);
  button->SetInteractable(!element.Link.empty());
  button->OnClick().Subscribe([link = element.Link] { JumpTo(link); }).AddTo(this);
  Networking::WebAsset::Show(rawImage, element.Body).AddTo(this);
}

void AnnounceDetailButton::Refresh(const AnnounceElement& element) {
  buttonText->SetText(element.Body);
  button->OnClick().Subscribe([link = element.Link] { JumpTo(link); }).AddTo(this);
}

void AnnounceDetailSpace::Refresh(const AnnounceElement& element) {
  layoutElement->SetPreferredSize({-1, static_cast<float>(element.Height)});
}

// --- The page ---

void AnnounceDetailPage::OnCreated() {
  backButton->OnClick().Subscribe([] { Events::Announce::BackToAnnounceIndexPageEvent::Get().PublishGlobal(); }).AddTo(this);
}

void AnnounceDetailPage::Refresh(const Protocol::Announce& announce, bool isVisibleBackButton) {
  title->SetText(TitleOf(announce));
  for (const auto& element : std::exchange(generatedElements, {})) Engine::Destroy(element->Host());
  for (const AnnounceElement& element : announce.ArticleElements) Generate(element);
  scrollRect->SetPosition(vec2(0, 1));
  backButton->Host()->SetActive(isVisibleBackButton);
}

float AnnounceDetailPage::WantedHeight() const {
  const auto& article = *scrollRoot->Host()->GetComponent<Engine::VerticalLayout>();
  const float aroundArticle =
      Engine::RectTransform::Of(Transform())->Size().y - Engine::RectTransform::Of(scrollRect->Transform())->Size().y;
  return aroundArticle + article.WantedHeight(Engine::RectTransform::Of(scrollRoot.Get())->Size().x).Preferred;
}

void AnnounceDetailPage::Generate(const AnnounceElement& element) {
  const Ref<AnnounceDetailBase> original = TemplateFor(element.Type);
  if (!original) return;
  const Ref<AnnounceDetailBase> part = Engine::Instantiate(original, scrollRoot);
  part->Host()->SetActive(true);
  part->Refresh(element);
  generatedElements.push_back(part);
}

Ref<AnnounceDetailBase> AnnounceDetailPage::TemplateFor(std::uint8_t elementType) const {
  switch (static_cast<AnnounceElementType>(elementType)) {
    case AnnounceElementType::Image: return imageTemplate;
    case AnnounceElementType::String: return textTemplate;
    case AnnounceElementType::Button: return buttonTemplate;
    case AnnounceElementType::Space: return spaceTemplate;
  }
  return {};
}

}  // namespace Radez::QV::UI
