/*
 * Shows a login bonus sheet: banner, today's reward and a row of days, with today's stamp pressed
 * on. The initialize data pairs each stamp of the sheet with its present once, and the popup and
 * its stamps draw from those pairs. Banner and icons load on their own and stay hidden until they
 * arrive, so the sheet never waits for them. The back button works only after the opening tweens
 * have finished, and closing publishes an event.
 */
#include "game/menus/inbox/LoginBonusPopup.h"

#include "engine/data/Localization.h"
#include "engine/tween/Sequence.h"
#include "engine/tween/TransformTweens.h"
#include "engine/ui/UiTweens.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/foundation/events/App.h"
#include "game/net/WebAsset.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/media/UiSounds.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::UI::Popup {

REGISTER(LoginBonusStamp)
REGISTER(LoginBonusPopup)

using Engine::Localize;
using LoginBonusType = Protocol::UsersDawnResponse::LoginBonusType;

LoginBonusPopupInitializeData::LoginBonusPopupInitializeData(const Protocol::LoginBonusSheetViewModelData& sheet)
    : PopupInitializeBaseData("Reward", "LoginBonus"),
      Sheet(sheet),
      BannerPath(AssetManagements::AssetNamingConventions::LoginBonusBanner(sheet.Digest)) {
  // A present that cannot be resolved still gets an entry, with an empty PresentInfo. Leaving it
  // out would shift the days after it, and Today finds its stamp by position.
  for (const auto& stamp : sheet.LoginBonusStamps)
    Stamps.push_back(
        {stamp,
         Present::PresentInfoGenerator::Generate(stamp.PresentType, stamp.PresentId, stamp.Amount).value_or(Present::PresentInfo())});
}

std::vector<Icons::IconInfo> LoginBonusPopupInitializeData::Icons() const {
  std::vector<Icons::IconInfo> icons;
  for (const Stamp& stamp : Stamps) icons.push_back(stamp.PresentInfo.IconInfo);
  return icons;
}

const LoginBonusPopupInitializeData::Stamp* LoginBonusPopupInitializeData::Today() const {
  // Days count from 1 and the vector from 0: day 3 of 7 is Stamps[2], while day 0 or day 8 gives
  // null. The test against 1 comes before the cast, where a negative day would turn into a huge
  // index. The stamps have to be in day order, as ShowSheet goes by their Day and this by their
  // place.
  return Sheet.Day >= 1 && static_cast<std::size_t>(Sheet.Day) <= Stamps.size() ? &Stamps[static_cast<std::size_t>(Sheet.Day) - 1]
                                                                                : nullptr;
}

// --- A day ---

void LoginBonusStamp::Refresh(const LoginBonusPopupInitializeData::Stamp& stamp, Look look) {
  auto& sprites = SpritePackageManager::Instance();
  iconBackground->SetSprite(sprites.FindSprite(SpritePackageHash::LoginBonusRewardFrames, look.IsLastDay));
  dayFrame->SetSprite(sprites.FindSprite(SpritePackageHash::LoginBonusDayFrames, look.IsLastDay));
  stampMark->Host()->SetActive(look.IsAcquired);
  // Icon and background of an acquired day are darkened to half, while the stamp mark keeps its
  // colour.
  const Colour tint = look.IsAcquired ? Colour(0.5f, 0.5f, 0.5f, 1) : Colour::White;
  icon->SetColor(tint);
  iconBackground->SetColor(tint);
  ShowIcon(stamp.PresentInfo.IconInfo.AssetBundleName);
  day->SetText(Localize("Words/Day_Value", static_cast<int>(stamp.ModelData.Day)));
  // A single item shows no number here, though the reward above the sheet does print it.
  amount->SetText(stamp.PresentInfo.Amount < 2 ? "" : Localize("Words/Multiply_WithValue", stamp.PresentInfo.Amount));
  // Comes last, after the mark was activated above. Today's stamp also counts as acquired, so the
  // mark is on when its tween starts.
  if (look.IsPlayStamp) PlayStamp();
}

void LoginBonusStamp::ShowIcon(const std::string& assetBundleName) {
  // Switched off until the new texture is set, so the cell shows no blank or earlier picture. If
  // the load fails, the icon stays off and the rest of the day is still readable.
  icon->SetEnabled(false);
  AssetManagements::AssetBundleManager::Instance()
      .ReserveAssetBundle(assetBundleName)
      .First()
      .Subscribe(
          [this](const auto& loaded) {
            icon->SetTexture(loaded->template GetObject<Engine::Texture>());
            icon->SetEnabled(true);
          },
          Engine::IgnoreErrors)
      .AddTo(this);
}

void LoginBonusStamp::PlayStamp() {
  const Ref<Engine::Transform> place(stampMark->Transform());
  // Starting size and alpha are set before the sequence is built, so the finished mark does not
  // flash up first. It then shrinks from double to normal size in 0.5 s and is fully visible after
  // 0.2 s.
  place->SetLocalScale(vec3(2, 2, 1));
  stampMark->SetAlpha(0);
  const auto press = Engine::NewSequence();
  press.Append(Engine::ScaleTo(place, vec3(1), 0.5s)).Join(Engine::FadeTo(stampMark, 1, 0.2s));
  press.Delay(0.4s).OnComplete([] { Media::PlayBuiltin("SE_0017"); }).BoundTo(this);
}

// --- The sheet ---

void LoginBonusPopup::Initialize(const LoginBonusPopupInitializeData& data) {
  ShowBanner(data.BannerPath);
  ShowReward(data.Today());
  ShowSheet(data);
}

void LoginBonusPopup::ShowBanner(const std::string& path) {
  banner->SetEnabled(false);
  Networking::WebAsset::LoadTextureFromCacheOrDownload(path)
      .Subscribe(
          [this](const Ref<Engine::Texture>& texture) {
            banner->SetTexture(texture);
            // Follows SetTexture, because the native size is that of the texture just set.
            banner->SetNativeSize();
            banner->SetEnabled(true);
          },
          Engine::IgnoreErrors)
      .AddTo(Disposables());
}

void LoginBonusPopup::ShowReward(const LoginBonusPopupInitializeData::Stamp* today) {
  getRewardIconView->Host()->SetActive(today != nullptr);
  getRewardName->SetText(today ? today->PresentInfo.Name : "");
  getRewardAmount->SetText(today ? Localize("Words/Multiply_WithValue", today->PresentInfo.Amount) : "");
  // Without a day for today the icon's host is hidden and both texts are empty, so there is
  // nothing left to set up.
  if (!today) return;
  Icons::IconInfo icon = today->PresentInfo.IconInfo;
  // Works on a copy: the amount has its own label here, so the number on the icon is turned off
  // without touching the popup's data.
  icon.ValueType = Icons::Icon::ValueType::None;
  getRewardIconView->Icon().SetupBasicParts(icon);
}

void LoginBonusPopup::ShowSheet(const LoginBonusPopupInitializeData& data) {
  termHeaderRoot->SetActive(data.Sheet.LoginBonusType == static_cast<std::int8_t>(LoginBonusType::OpenTerm));
  startedOn->SetText(Engine::FormatDate("yyyy/MM/dd", data.Sheet.StartedOn.ToLocal()));
  endedOn->SetText(Engine::FormatDate("yyyy/MM/dd", data.Sheet.EndedOn.ToLocal()));
  // Goes over the cells of the layout, not the days. Cells without a day are hidden, and days
  // beyond the last cell are not shown.
  for (std::size_t i = 0; i < stamps.size(); ++i) {
    stamps[i]->Host()->SetActive(i < data.Stamps.size());
    if (i >= data.Stamps.size()) continue;
    const auto& stamp = data.Stamps[i];
    // On day 3 of 7, days 1 to 3 are acquired, only day 3 plays its stamp, and the seventh has the
    // last-day frames.
    stamps[i]->Refresh(stamp, {.IsLastDay = i + 1 == data.Stamps.size(),
                               .IsAcquired = stamp.ModelData.Day <= data.Sheet.Day,
                               .IsPlayStamp = stamp.ModelData.Day == data.Sheet.Day});
  }
}

void LoginBonusPopup::OnOpened() {
  Media::PlayBuiltin("SE_0033");
  acquisitionEffect.Play();
  acquisitionTweenGroup->PlayInwardTweens().Subscribe([this] { isFinishedTween = true; }).AddTo(Disposables());
}

void LoginBonusPopup::OnClickedBackButton() {
  // Back presses during the opening tweens are dropped, not kept for later, so the player has to
  // press again.
  if (isFinishedTween) PopupBase::OnClickedBackButton();
}

void LoginBonusPopup::OnClosed() { Events::ClosedLoginBonusPopup::Get().PublishScene(); }

}  // namespace Radez::QV::UI::Popup
