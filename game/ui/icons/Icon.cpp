/*
 * Draws an icon from an IconInfo: it keeps a copy and brings each part in line with it. Tables
 * turn the types of frame, background and mark into a sprite package and the number that picks the
 * sprite. The picture comes from the memory cache, at once or when its bundle arrives there, and
 * the subscription for that serves all later set-ups. Visibility and colour are laid over the
 * parts afterwards, until the next set-up.
 */
#include "game/ui/icons/Icon.h"

#include "engine/data/Localization.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/icons/SpriteSheetUtility.h"

namespace Radez::QV::UI::Icons {

REGISTER(IconView)

// Which sprite of which package a decoration is: always the first, or the one of a number of the thing. Without that number it is hidden.
struct Icon::Decoration {
  // Names the field of the IconInfo that supplies the sprite number. First needs no field, and
  // None hides the part.
  enum class Number : std::uint8_t { None, First, Element, Mark, Rarity };
  std::int32_t Package = 0;
  Number Which = Number::None;

  static const Decoration Frames[], Backgrounds[], MarkBackgrounds[], MarkIcons[];

  std::optional<int> NumberFor(const IconInfo& info) const {
    switch (Which) {
      case Number::None: return {};
      case Number::First: return 1;
      case Number::Element: return info.ElementType;
      case Number::Mark: return info.MarkType;
      case Number::Rarity: return info.Rarity;
    }
    // Reached only by a value outside the enumeration.
    return {};
  }
};

using Hash = SpritePackageHash;

// In the order of their enumerations.
constexpr Icon::Decoration Icon::Decoration::Frames[] = {
    {},
    {Hash::CommonIconFrames, Number::First},
    {Hash::IconElementSquareFrames, Number::Element},
    {Hash::IconElementCircleFrames, Number::Element},
    {Hash::EquipIconRarityFrames, Number::Rarity},
    {Hash::ItemIconRarityFrames, Number::Rarity},
    {Hash::ActiveSkillElementFrames, Number::Element},
    {Hash::ActiveSkillBuffFrames, Number::Mark},
};
// The enumerator's value is the index, so a new background type needs its row at the same
// position. The empty first row has Number::None and hides the part.
constexpr Icon::Decoration Icon::Decoration::Backgrounds[] = {
    {},
    {Hash::CommonIconBackgrounds, Number::First},
    {Hash::HeroRarityIconSquareBackgrounds, Number::Rarity},
    {Hash::HeroRarityIconCircleBackgrounds, Number::Rarity},
    {Hash::EquipRarityIconBackgrounds, Number::Rarity},
    {Hash::ItemRarityIconBackgrounds, Number::Rarity},
    {Hash::EnemyIconBackgrounds, Number::First},
    {Hash::ActiveSkillElementBackgrounds, Number::Element},
    {Hash::ActiveSkillBuffBackgrounds, Number::Mark},
};
// The same package serves every thing with this mark; an equipment of rarity 5 gets sprite 5 of
// its own package.
constexpr Icon::Decoration Icon::Decoration::MarkBackgrounds[] = {
    {},
    {Hash::IconElements, Number::Element},
    {Hash::EquipRarityMarkBackgrounds, Number::Rarity},
};
// A skill's job has two packages. The same job number picks from one or the other, depending on
// the variation in the IconInfo.
constexpr Icon::Decoration Icon::Decoration::MarkIcons[] = {
    {},
    {Hash::JobMarkIcons, Number::Mark},
    {Hash::EnemyMarkIcons, Number::Mark},
    {Hash::EquipMarkIcons, Number::Mark},
    {Hash::ActiveSkillJobIcons1, Number::Mark},
    {Hash::ActiveSkillJobIcons2, Number::Mark},
    {Hash::ActiveSkillBuffIcons, Number::Mark},
};

void Icon::SetupBasicParts(const IconInfo& iconInfo) {
  // Comes first, because all the steps below read it instead of the argument.
  shown = iconInfo;
  // A reused icon may have been hidden for what it showed before.
  isVisibleMode = true;
  using enum BasicPartsType;
  Refresh(Frame, Decoration::Frames[static_cast<int>(shown.FrameType)]);
  Refresh(Background, Decoration::Backgrounds[static_cast<int>(shown.BackgroundType)]);
  Refresh(MarkBackground, Decoration::MarkBackgrounds[static_cast<int>(shown.MarkBackgroundType)]);
  Refresh(MarkIcon, Decoration::MarkIcons[static_cast<int>(shown.MarkIconType)]);
  RefreshValue();
  RefreshRarity();
  ApplyIcon();
}

void Icon::Refresh(BasicPartsType type, const Decoration& decoration) const {
  // Empty when the part is missing or is no Image; such a part is passed over.
  const auto image = basicParts.Part(type).As<Engine::Image>();
  if (!image) return;
  const std::optional<int> number = decoration.NumberFor(shown);
  // Without a number the old sprite stays in place, but the next line hides it. Element 2 with a
  // square frame takes sprite 2 of IconElementSquareFrames.
  if (number) image->SetSprite(SpritePackageManager::Instance().FindSprite(decoration.Package, *number));
  image->SetEnabled(number.has_value());
}

void Icon::RefreshValue() const {
  const Ref<Engine::Label>& label = basicParts.value;
  if (!label) return;
  // Decided on each set-up, since the label may still hold the value of the thing shown before.
  label->SetEnabled(shown.ValueType != ValueType::None);
  switch (shown.ValueType) {
    case ValueType::None: break;
    case ValueType::Direct: label->SetText(shown.Value); break;
    case ValueType::Amount: label->SetText(Engine::Localize("Words/Multiply_WithValue", shown.Value)); break;
    case ValueType::Level: label->SetText(Engine::Localize("Words/Level_Short", shown.Value)); break;
  }
}

void Icon::RefreshRarity() const {
  if (!basicParts.rarity) return;
  // A rarity alone is not enough: for an item it only picks frame and background. A missing one
  // counts as 0 and shows no stars.
  const bool hasStars = shown.RarityType == RarityType::Sprite && shown.Rarity.value_or(0) >= 1;
  // Without a highest rarity the present one stands in for it: 4 with a maximum of 6 is passed as
  // 4 and 6, without one as 4 and 4.
  if (hasStars) basicParts.rarity->SetText(SpriteSheetUtility::RaritySpriteText(*shown.Rarity, shown.MaxRarity.value_or(*shown.Rarity)));
  basicParts.rarity->SetEnabled(hasStars);
}

// --- The picture ---

// Whoever fills the screen loads its pictures. An icon shows its own as soon as it is in memory; one that cannot be had leaves its place
// empty.
void Icon::ApplyIcon() {
  if (!basicParts.icon) return;
  const auto& manager = AssetManagements::AssetBundleManager::Instance();
  const auto hash = manager.ManifestCache().GetHash(shown.AssetBundleName);
  const auto bundle = manager.MemoryCache().TryGetMemoryCacheData(shown.AssetBundleName, hash);
  // An empty reference goes through too, so that the picture of the previous thing does not stay
  // while the new one is loading.
  ShowPicture(bundle ? bundle->GetObject<Engine::Texture>() : Ref<Engine::Texture>());
  // Once for all that it will show.
  if (!loading.IsEmpty()) return;
  // The filter compares with the name shown at that moment, not the one at subscribing. A bundle
  // that arrives late for an earlier thing is ignored.
  manager.MemoryCache()
      .OnValueChanged()
      .Where([this](const auto& loaded) { return loaded->Name() == shown.AssetBundleName; })
      .TakeUntilDestroyed(basicParts.icon)
      .Subscribe([this](const auto& loaded) { ShowPicture(loaded->template GetObject<Engine::Texture>()); })
      .AddTo(loading);
}

void Icon::ShowPicture(const Ref<Engine::Texture>& picture) const {
  basicParts.icon->SetTexture(picture);
  // While hidden, the icon still takes the texture but stays off.
  basicParts.icon->SetEnabled(isVisibleMode && !shown.AssetBundleName.empty());  // without a texture nothing is drawn
}

// --- All parts ---

void Icon::ChangeVisible(bool isVisible) {
  isVisibleMode = isVisible;
  // Counts on Icon being the first and Value the last enumerator, which makes it 0 to 6.
  for (int type = 0; type <= static_cast<int>(BasicPartsType::Value); ++type)
    basicParts.ChangeVisible(static_cast<BasicPartsType>(type), isVisible);
}

void Icon::ChangeColor(const Colour& colour) {
  using enum BasicPartsType;
  // Rarity is left out, because its stars are sprites within a text and get their colour through
  // that text.
  for (const BasicPartsType type : {Icon, Frame, Background, MarkBackground, MarkIcon, Value}) basicParts.ChangeColor(type, colour);
  if (shown.Rarity.value_or(0) >= 1 && basicParts.rarity)
    basicParts.rarity->SetText(SpriteSheetUtility::RaritySpriteText(*shown.Rarity, shown.MaxRarity.value_or(*shown.Rarity), colour));
}

// Brings the differently typed parts to their common base, so that callers can treat them alike. A
// part that was not placed comes back empty, and the callers test for that.
Ref<Engine::Graphic> Icon::BasicParts::Part(BasicPartsType type) const {
  switch (type) {
    case BasicPartsType::Icon: return icon;
    case BasicPartsType::Frame: return frame;
    case BasicPartsType::Background: return background;
    case BasicPartsType::MarkBackground: return markBackground;
    case BasicPartsType::MarkIcon: return markIcon;
    case BasicPartsType::Rarity: return rarity;
    case BasicPartsType::Value: return value;
  }
  return {};
}

void Icon::BasicParts::ChangeVisible(BasicPartsType type, bool isVisible) const {
  if (const auto part = Part(type)) part->SetEnabled(isVisible);
}
void Icon::BasicParts::ChangeColor(BasicPartsType type, const Colour& colour) const {
  if (const auto part = Part(type)) part->SetColor(colour);
}

}  // namespace Radez::QV::UI::Icons
