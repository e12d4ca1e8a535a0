/*
 * Tests how an icon is put together from frame, background, picture, mark, stars and text, and
 * also the glow around a hero and the helper that writes rows of signs. An IconInfo describes the
 * icon, SetupBasicParts applies it to one view that is used again and again, and Seen turns the
 * enabled parts back into a line of package names and numbers. Pictures don't come from disk:
 * LoadPicture puts them into the bundle manager's memory cache, where a waiting icon finds them by
 * name. The sprite packages and texts are written by the fixture itself.
 */
#include "game/ui/icons/Icon.h"

#include <gtest/gtest.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/content/BuiltIn.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/ui/icons/IconElementEffect.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/icons/SpriteSheetUtility.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Stage.h"

namespace Radez::QV::UI::Icons {

// The effect is a plain field and not a component, so it needs a component like this one to carry
// it into a scene.
struct GlowingHero : Engine::Component {
  FIELDS(GlowingHero, (IconElementEffect, effect))
};
REGISTER(GlowingHero)

namespace {

using Hash = SpritePackageHash;

class IconTest : public testing::Test {
protected:
  IconTest() {
    for (const Engine::EnumName& package : Hash::Names()) {
      // Each package gets the numbers 0 to 5, so a higher number is one that it lacks.
      std::string text = "type: SpritePackage\nsettings:\n";
      for (int no = 0; no <= 5; ++no) text += "  - {no: " + std::to_string(no) + ", sprite: {}}\n";
      // This one package is left unwritten, to see what an icon does when a package is missing.
      if (package.Value != Hash::EnemyIconBackgrounds)
        folder.Write("resources/SpritePackages/" + std::string(package.Name) + ".yaml", text);
    }
    // These patterns give "x-250" for an amount and "Lv.30" for a level. They are written before
    // the language is chosen.
    folder.Write("texts/en.yaml", "Words/Multiply_WithValue: x{0}\nWords/Level_Short: Lv.{0}");
    Engine::Localization::Use("en");
  }

  // What is seen: the sprites' packages and numbers, then the texts.
  std::string Seen() const {
    std::string text;
    // This order fixes the order of the words in the result: frame, background, background of the
    // mark, mark. A part that is switched off adds nothing.
    for (const auto& part : {Parts().frame, Parts().background, Parts().markBackground, Parts().markIcon}) {
      if (!part->Enabled()) continue;
      // The sprites carry no names, so each is recognised by comparing it with every sprite of
      // every package. An enabled part with an unknown or empty sprite therefore leaves no word.
      for (const Engine::EnumName& package : Hash::Names())
        for (int no = 0; no <= 5; ++no)
          if (const auto found = SpritePackageManager::Instance().FindPackage(package.Value); found && part->Sprite() == found->Find(no))
            text += std::string(package.Name) + std::to_string(no) + ' ';
    }
    // Counts the characters that the label makes of its text, where each sprite sign is one, and
    // not the letters of the markup.
    if (Parts().rarity->Enabled()) text += std::to_string(Parts().rarity->CharacterCount()) + " stars ";
    if (Parts().value->Enabled()) text += Parts().value->Text();
    return text;
  }
  const Icon::BasicParts& Parts() const { return view->Icon().Parts(); }
  Icon& Shown() { return view->Icon(); }
  // Into memory, as if the screen had loaded it.
  Ref<Engine::Texture> LoadPicture(const std::string& name) {
    using namespace AssetManagements;
    // The texture belongs to the fixture's asset set; the cache entry below refers to it under the
    // given name.
    const Ref<Engine::Texture> picture = assets->Add(std::make_unique<Engine::Texture>());
    const AssetBundleReferenceData::Source source{.Descriptor = std::make_shared<AssetBundleDescriptor>(name)};
    // Adding the entry is enough to notify an icon that waits for this name; the tests see the
    // picture at once, with no frame between.
    AssetBundleManager::Instance().MemoryCache().AddMemoryCacheData(
        name, std::make_shared<AssetBundleReferenceData>(source, AssetReferenceData::Objects{picture}));
    return picture;
  }

  Engine::ContentFolder folder;
  Engine::Log::Recording log;
  Engine::Stage stage;
  std::shared_ptr<Engine::AssetSet> assets = std::make_shared<Engine::AssetSet>();
  // Member initializers run before the constructor's body, so the view is spawned while the
  // packages and texts are still unwritten. It has to look them up at set-up and not when it is
  // created.
  Ref<IconView> view = stage.Spawn<IconView>();
};

TEST_F(IconTest, ShowsEachKindOfThingWithItsDecorations) {
  // Asks for a frame, a background and stars but gives no numbers for them, and so must show none
  // of them.
  IconInfo withoutNumbers{.FrameType = Icon::FrameType::SquareElement, .RarityType = Icon::RarityType::Sprite};
  withoutNumbers.BackgroundType = Icon::BackgroundType::ItemRarity;
  // In the first case, 1 picks the element's frame and icon, 2 the job's mark, 3 the background,
  // and 5 is the count of stars. For the active skills "Icons12" is number 2 of the package ending
  // in 1, and "Icons22" is number 2 of the package ending in 2: the third argument picks the
  // package.
  const struct {
    IconInfo info;
    std::string seen;
  } cases[] = {
      {IconInfo::OutgameHeroIconInfo("", 1, 2, 3, 5),
       "IconElementSquareFrames1 HeroRarityIconSquareBackgrounds3 IconElements1 JobMarkIcons2 5 stars "},
      {IconInfo::OutgameHeroIconInfo("", 1, 2, 0),
       "IconElementSquareFrames1 HeroRarityIconSquareBackgrounds0 IconElements1 JobMarkIcons2 "},
      {IconInfo::IngameHeroIconInfo("", 4, 1, 2), "IconElementCircleFrames4 HeroRarityIconCircleBackgrounds2 IconElements4 JobMarkIcons1 "},
      {IconInfo::EquipIconInfo("", 2, 4, 4, Icon::ValueType::Level, "30"),
       "EquipIconRarityFrames4 EquipRarityIconBackgrounds4 EquipRarityMarkBackgrounds4 EquipMarkIcons2 4 stars Lv.30"},
      {IconInfo::EquipMiniIconInfo("", 2, 4), "EquipIconRarityFrames4 EquipRarityIconBackgrounds4 "},
      {IconInfo::ItemIconInfo("", Icon::ValueType::Direct, "12", 1), "ItemIconRarityFrames1 ItemRarityIconBackgrounds1 12"},
      {IconInfo::JewelIconInfo("", -250), "CommonIconFrames1 CommonIconBackgrounds1 x-250"},
      {IconInfo::ActiveSkillActionIconInfo(3, 2, 1), "ActiveSkillElementFrames3 ActiveSkillElementBackgrounds3 ActiveSkillJobIcons12 "},
      {IconInfo::ActiveSkillActionIconInfo(3, 2, 0), "ActiveSkillElementFrames3 ActiveSkillElementBackgrounds3 ActiveSkillJobIcons22 "},
      {IconInfo::ActiveSkillBuffIconInfo(5), "ActiveSkillBuffFrames5 ActiveSkillBuffBackgrounds5 ActiveSkillBuffIcons5 "},
      {withoutNumbers, ""},
      {IconInfo::SimpleIconInfo(""), ""},
  };
  // All cases go through the same icon, so a part left over from the case before, such as its five
  // stars, would show up in the next line.
  for (const auto& [info, seen] : cases) {
    Shown().SetupBasicParts(info);
    EXPECT_EQ(Seen(), seen);
  }
  // 9 lies beyond the numbers 0 to 5. Both gaps leave an empty sprite, and the set-up goes on.
  Shown().SetupBasicParts(IconInfo::EnemyIconInfo("", 2, 9));
  EXPECT_FALSE(Parts().markIcon->Sprite()) << "a number that the package lacks";
  EXPECT_FALSE(Parts().background->Sprite()) << "a package that is missing";
}

TEST_F(IconTest, ShowsItsPictureAsSoonAsThatIsInMemory) {
  // A switched-off part gives an empty reference, so a texture that is set but not seen doesn't
  // count as shown.
  const auto picture = [&] { return Parts().icon->Enabled() ? Parts().icon->Texture() : Ref<Engine::Texture>(); };
  Shown().SetupBasicParts(IconInfo::SimpleIconInfo("a"));
  Shown().SetupBasicParts(IconInfo::SimpleIconInfo("b"));
  // "b" is loaded first and "a" after it. If the first set-up were still waiting, the late "a"
  // would replace "b".
  const Ref<Engine::Texture> b = LoadPicture("b"), a = LoadPicture("a");
  EXPECT_EQ(picture(), b) << "that of the last set-up, whatever comes later";
  // The picture is already in memory, so it is there when the set-up returns.
  Shown().SetupBasicParts(IconInfo::SimpleIconInfo("a"));
  EXPECT_EQ(picture(), a);
  Shown().SetupBasicParts(IconInfo::SimpleIconInfo(""));
  EXPECT_FALSE(picture());

  // One that comes while the icon is hidden waits.
  Shown().SetupBasicParts(IconInfo::SimpleIconInfo("c"));
  EXPECT_FALSE(picture());
  // Hiding doesn't drop the request: the picture arrives unseen, and turning the icon visible
  // again shows it without a new set-up.
  Shown().ChangeVisible(false);
  const Ref<Engine::Texture> c = LoadPicture("c");
  EXPECT_FALSE(picture());
  Shown().ChangeVisible(true);
  EXPECT_EQ(picture(), c);
}

#if __has_feature(address_sanitizer)
// Sixteen icons are what comes into sight when a grid turns its page.
TEST_F(IconTest, IsUsedAgainWithoutAskingForMemory) {
  // The sheet lists a full and a blank sign for each rarity from 1 to 7. The sprites are written
  // first and the sheet that names them last.
  std::string sheet = "type: TextSheet\nsprites: [";
  for (const std::string& kind : {"rarity_icon_", "rarity_icon_blank_"})
    for (int rarity = 1; rarity <= 7; ++rarity) {
      folder.Write("resources/" + kind + std::to_string(rarity) + ".yaml", "type: Sprite");
      sheet += kind + std::to_string(rarity) + ", ";
    }
  folder.Write("resources/TextSheet.yaml", sheet + "]");
  std::vector<IconInfo> heroes;
  for (int i = 0; i < 100; ++i) {
    const std::string name = "characters/icons/hero_" + std::to_string(i);
    LoadPicture(name);
    // The remainders keep the numbers within the packages: for i = 99 they are 5, 4 and 5. With
    // all pictures in memory beforehand, no loading falls into the measured pass.
    heroes.push_back(IconInfo::OutgameHeroIconInfo(name, 1 + i % 5, 1 + i % 4, 1 + i % 5, 5));
    heroes.back().ValueType = Icon::ValueType::Level;
    heroes.back().Value = std::to_string(i);
  }
  static int allocations = 0;
  static const int hooks =
      __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++allocations; }, [](const volatile void*) {});
  ASSERT_GT(hooks, 0);
  const auto showAll = [&] {
    for (const IconInfo& hero : heroes) {
      Shown().SetupBasicParts(hero);
      // The result is not needed; asking for it makes the label work out its text, so that this
      // work is measured too.
      Parts().rarity->CharacterCount();
    }
  };
  // The first pass fills caches and lets buffers grow to the longest texts. Only the second, with
  // the same heroes, has to do without allocations.
  showAll();
  allocations = 0;
  showAll();
  EXPECT_EQ(allocations, 0);
}
#endif

TEST_F(IconTest, GlowsInTheLightOfItsElement) {
  // The light plays once, for 0.1 seconds, so ten frames are enough for it to end.
  folder.Write("templates/Light.yaml", "{name: light, components: [{ParticleSystem: {loop: false, duration: 0.1, rate: 0}}]}");
  const auto light = Engine::BuiltIn::Load<SceneObject>("Light");
  // One light serves in all three places. Element 6 has none, which stands for an element without
  // effects.
  IconElementEffect::SetFinder([light](std::uint8_t element) -> std::optional<IconElementEffect::Effects> {
    if (element == 6) return std::nullopt;
    return IconElementEffect::Effects{.StartObject = light, .LoopObject = light, .BackObject = light};
  });
  const auto hero = stage.Spawn<GlowingHero>();
  // One sign for each child of the root: "*" when active and "." when switched off but still
  // there.
  const auto lights = [&](const char* root) {
    std::string text;
    for (const Engine::Transform* child : stage.Find(root)->Transform()->Children()) text += child->Host()->ActiveSelf() ? '*' : '.';
    return text;
  };
  hero->effect.Refresh(1);
  // One light behind, and two in front: the opening flash first, then the lasting one.
  EXPECT_EQ(lights("backEffectRoot") + " " + lights("frontEffectRoot"), "* **");
  stage.Frames(10);
  EXPECT_EQ(lights("frontEffectRoot"), ".*") << "the first flash is over";
  // The same element again changes nothing, so a repeated refresh doesn't flash anew.
  hero->effect.Refresh(1);
  EXPECT_EQ(lights("frontEffectRoot"), ".*");
  // Switching the effects off makes the icon forget that it was lit, so the next refresh starts
  // both front lights again.
  hero->effect.SetEffectsActive(false);
  hero->effect.Refresh(1);
  EXPECT_EQ(lights("frontEffectRoot"), "**") << "it begins anew";
  hero->effect.Refresh(6);
  // The lights of the former element are gone from both roots once a frame has passed.
  stage.Frames();
  EXPECT_EQ(lights("backEffectRoot") + lights("frontEffectRoot"), "");
}

TEST(SpriteSheetUtility, WritesRowsOfSigns) {
  const auto times = [](int count, std::string_view sign) {
    std::string text;
    while (count-- > 0) text += sign;
    return text;
  };
  const std::string star = R"(<sprite name="rarity_icon_3", color=#FFFFFFFF>)";
  // 3 full signs and 5 - 3 = 2 blank ones.
  EXPECT_EQ(SpriteSheetUtility::RaritySpriteText(3, 5),
            times(3, star) + times(2, R"(<sprite name="rarity_icon_blank_3", color=#FFFFFFFF>)"));
  // A maximum below the rarity cuts nothing off: three signs remain and no blanks are added.
  EXPECT_EQ(SpriteSheetUtility::RaritySpriteText(3, 2), times(3, star));
  EXPECT_EQ(SpriteSheetUtility::RaritySpriteText(1, Colour::Red), R"(<sprite name="rarity_icon_1", color=#FF0000FF>)");
  Engine::Log::Recording log;
  // Rarities outside 1 to 7 give no signs at all.
  EXPECT_EQ(SpriteSheetUtility::RaritySpriteText(8) + SpriteSheetUtility::RaritySpriteText(0, 3), "");
  EXPECT_EQ(SpriteSheetUtility::EvolveRaritySpriteText(1, 2), R"(<sprite name="rarity_icon_1"><sprite name="rarity_icon_2">)");
  const auto on = SpriteSheetUtility::ScenarioProgressOn, off = SpriteSheetUtility::ScenarioProgressOff;
  EXPECT_EQ(SpriteSheetUtility::ScenarioProgressText(2, 3), times(2, on) + times(1, off));
  // Progress beyond the total is written in full, and with neither progress nor total a dash
  // stands in.
  EXPECT_EQ(SpriteSheetUtility::ScenarioProgressText(5, 2), times(5, on));
  EXPECT_EQ(SpriteSheetUtility::ScenarioProgressText(0, 0), "-");
}

TEST(SpritePackageHash, IsWhatTheDataKnowsThemBy) {
  // Packages are looked up by these values, and one of them is negative, so the type must stay
  // signed.
  EXPECT_EQ(SpritePackageHash::CommonIconFrames, 1243921725);
  EXPECT_EQ(SpritePackageHash::ToastFrames, -1158899020);
}

}  // namespace
}  // namespace Radez::QV::UI::Icons
