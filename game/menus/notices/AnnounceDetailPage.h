#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollRect.h"
#include "game/menus/notices/Announces.h"
#include "game/ui/TabGroup.h"

namespace Radez::QV::UI {

// A part of an article. Where one is touched that leads somewhere, it tells the popup where to.
class AnnounceDetailBase : public Engine::Component {
  FIELDS(AnnounceDetailBase)

public:
  virtual void Refresh(const Protocol::AnnounceElement& element) = 0;

protected:
  static void JumpTo(const std::string& link);
};

class AnnounceDetailText : public AnnounceDetailBase {
  FIELDS(AnnounceDetailText, (Ref<Engine::Label>, article), (Ref<Engine::LayoutElement>, layoutElement))

public:
  void OnCreated() override;
  void Refresh(const Protocol::AnnounceElement& element) override;
};

class AnnounceDetailImage : public AnnounceDetailBase {
  FIELDS(AnnounceDetailImage, (Ref<Engine::RawImage>, rawImage), (Ref<Engine::LayoutElement>, layoutElement), (Ref<Engine::Button>, button))

public:
  void Refresh(const Protocol::AnnounceElement& element) override;
};

class AnnounceDetailButton : public AnnounceDetailBase {
  FIELDS(AnnounceDetailButton, (Ref<Engine::Button>, button), (Ref<Engine::Label>, buttonText))

public:
  void Refresh(const Protocol::AnnounceElement& element) override;
};

class AnnounceDetailSpace : public AnnounceDetailBase {
  FIELDS(AnnounceDetailSpace, (Ref<Engine::LayoutElement>, layoutElement))

public:
  void Refresh(const Protocol::AnnounceElement& element) override;
};

// A notice with its article.
class AnnounceDetailPage : public TabView {
  FIELDS(AnnounceDetailPage, (Ref<Engine::Transform>, scrollRoot), (Ref<Engine::ScrollRect>, scrollRect), (Ref<Engine::Label>, title),
         (Ref<AnnounceDetailBase>, textTemplate), (Ref<AnnounceDetailBase>, imageTemplate), (Ref<AnnounceDetailBase>, spaceTemplate),
         (Ref<AnnounceDetailBase>, buttonTemplate), (Ref<Engine::Button>, backButton))

public:
  void OnCreated() override;
  void Refresh(const Protocol::Announce& announce, bool isVisibleBackButton);
  float WantedHeight() const;  // with which the whole article is seen

private:
  void Generate(const Protocol::AnnounceElement& element);
  Ref<AnnounceDetailBase> TemplateFor(std::uint8_t elementType) const;

  std::vector<Ref<AnnounceDetailBase>> generatedElements;
};

}  // namespace Radez::QV::UI
