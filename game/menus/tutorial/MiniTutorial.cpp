#include "game/menus/tutorial/MiniTutorial.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/net/WebAsset.h"
#include "game/ui/lists/PagedScrollerControllerBase.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Tutorial {
namespace {

constexpr std::string_view seenBooksKey = "MiniTutorial.Progress";

struct Book {
  std::string_view Folder;
  std::int32_t Pages;
};
// In the order of their types.
constexpr Book books[] = {{"overview", 2}, {"party", 3}, {"character", 2}, {"equip", 3}, {"town", 4}, {"pve", 3}};

bool IsScreenFree() {
  return !SceneManagements::SceneRootManager::Instance().IsLoading().Value() && !UI::Popup::PopupManager::Instance().IsOpened();
}

}  // namespace

// --- The popup ---

struct MiniTutorialCellData {
  std::string Path;
};

class MiniTutorialCellView : public UI::ScrollerCellViewBase {
  FIELDS(MiniTutorialCellView, (Ref<Engine::RawImage>, banner))

public:
  void SetData(const MiniTutorialCellData& data) { bannerDisposable.Set(Networking::WebAsset::Show(banner, data.Path)); }
  void OnDestroyed() override { bannerDisposable.Set({}); }

private:
  SubscriptionSlot bannerDisposable;
};
REGISTER(MiniTutorialCellView)

using MiniTutorialScrollerController = UI::PagedScrollerControllerBase<MiniTutorialCellView, MiniTutorialCellData>;

// Its one button turns the pages, and closes it on the last.
class MiniTutorialPopup : public UI::Popup::PopupOf<MiniTutorialPopupInitializeData> {
  FIELDS(MiniTutorialPopup, (MiniTutorialScrollerController, scrollerController), (Ref<Engine::Button>, closeButton),
         (Ref<Engine::Label>, buttonText))

protected:
  void Initialize(const MiniTutorialPopupInitializeData& data) override {
    std::vector<MiniTutorialCellData> pages;
    for (const std::string& path : data.TexturePaths) pages.push_back({path});
    scrollerController.Initialize();
    scrollerController.Register(std::move(pages));
    scrollerController.ChosenPage()
        .Subscribe([this](int page) {
          isLastCell = page + 1 == scrollerController.CellCount();
          buttonText->SetText(Engine::Localize(isLastCell ? "Words/Confirmed_MiniTutorial" : "Words/GoToNext"));
        })
        .AddTo(Disposables());
    WhenClicked(closeButton, [this] { isLastCell ? OnClickedBackButton() : scrollerController.MoveNext(true); });
  }

private:
  bool isLastCell = false;
};
REGISTER(MiniTutorialPopup)

MiniTutorialPopupInitializeData::MiniTutorialPopupInitializeData(MiniTutorial::TutorialType type)
    : PopupInitializeBaseData("Tutorial", "MiniTutorial"), Type(type) {
  const auto index = static_cast<std::size_t>(type) - 1;
  if (index >= std::size(books)) return;
  for (std::int32_t page = 1; page <= books[index].Pages; ++page)
    TexturePaths.push_back(AssetManagements::AssetNamingConventions::MiniTutorialTexture(books[index].Folder, page));
}

// --- What has been seen ---

MiniTutorial& MiniTutorial::Instance() { return Engine::Single<MiniTutorial>(); }

bool MiniTutorial::IsViewable(TutorialType type) const {
  return Models::Users::IsTutorialCompleted() && GetFlags().at(TypeToIndex(type)) == 0;
}

void MiniTutorial::Lock(TutorialType type) {
  std::vector<std::int32_t> flags = GetFlags();
  flags.at(TypeToIndex(type)) = 1;
  SaveProgress(flags);
}

Routine MiniTutorial::OpenIfNeeded(TutorialType type) {
  co_await Engine::Until{IsScreenFree};
  co_await ShowIfNeeded(type);
}

Observable<Unit> MiniTutorial::ShowIfNeeded(TutorialType type) {
  if (!IsViewable(type)) return Engine::Return(Unit{});
  Lock(type);
  return UI::Popup::Show<MiniTutorialPopup>(MiniTutorialPopupInitializeData(type));
}

std::vector<std::int32_t> MiniTutorial::GetFlags() {
  std::vector<std::int32_t> flags;
  std::istringstream stored(Serialization::PlayerPrefsSerializer::GetString(seenBooksKey));
  for (std::string flag; std::getline(stored, flag, ',');) flags.push_back(Engine::Parse<std::int32_t>(flag).value_or(0));
  flags.resize(std::max(flags.size(), std::size(books)));
  return flags;
}

void MiniTutorial::SaveProgress(const std::vector<std::int32_t>& flags) {
  std::string text;
  for (const std::int32_t flag : flags) text += (text.empty() ? "" : ",") + std::to_string(flag);
  Serialization::PlayerPrefsSerializer::SetString(seenBooksKey, text);
}

}  // namespace Radez::QV::Tutorial
