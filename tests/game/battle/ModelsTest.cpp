/*
 * Builds character models from small resources written to a temporary content folder and checks
 * what they do with renderers, weapons, shadows and clips. The fixture writes the shared doll,
 * sword, shadow and animator before each test, and a test adds its own resources before loading
 * them. Models hang under one parent transform, so moving the parent moves the model. The shadow
 * is checked only after frames have been stepped, while size, weapons and clips are read directly
 * after the calls.
 */
#include <gtest/gtest.h>

#include "engine/data/content/BuiltIn.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/battle/models/UniqueClipPackage.h"
#include "game/battle/models/WeaponModels.h"
#include "game/foundation/objects/Layers.h"
#include "tests/engine/physics/Bodies.h"
#include "tests/support/ContentFolder.h"

namespace Radez::QV::Battle {
namespace {

namespace BuiltIn = Engine::BuiltIn;

// The doll has a root scaled by 2, a skin with a left weapon bone but no right one, and a shadow
// node scaled by 0.4. The tests rely on these numbers and on the missing bone.
class CharacterModels : public testing::Test {
protected:
  CharacterModels() {
    content.Write("resources/SimpleShadow.yaml", "{name: Blob, components: [MeshRenderer]}");
    content.Write("resources/Sword.yaml", "{name: Sword, components: [MeshRenderer, RendererHolder: {renderers: [Sword]}]}");
    content.Write("resources/Doll.yaml",
                  R"({name: Doll, scale: 2, components: [CharacterSkeleton, RendererHolder: {renderers: [Skin]}], children: [
        {name: Skin, components: [MeshRenderer], children: [{name: LeftWeapon}]}, {name: Efl_Shadow, scale: 0.4}]})");
    content.Write("resources/Base.yaml", R"({type: AnimatorController, layers: [{states: [
        {name: A, clip: {name: walk}}, {name: B, clip: {name: think1_start}}, {name: C, clip: {name: gacha_appeal_start_camera}}]}]})");
  }

  Ref<CharacterModel> Create(bool isShown) { return CharacterModel::Create(parent, BuiltIn::Load<SceneObject>("Doll"), {}, isShown); }
  // Every name is followed by a space, the last one too, so the expected strings must also end
  // with one.
  static std::string ClipsOf(const Engine::RuntimeAnimatorController& controller) {
    std::string names;
    for (const auto& clip : controller.Clips()) names += clip->Name() + ' ';
    return names;
  }

  Engine::ContentFolder content;
  Ref<Engine::Transform> parent = Engine::NewObject("Actor")->Transform();
};

// The scales of root and skin multiply to 6. Depth is the wider horizontal side: 2 * 0.5 * 6 = 6,
// against 2 * 0.25 * 6 = 3 for x. The height of 9 must not count. The prefab and the model made
// from it have to agree.
TEST_F(CharacterModels, AGiantIsAsWideAsHeIsSeen) {
  content.Write("resources/Giant.yaml", R"({name: Giant, scale: 2, children: [
      {name: Skin, scale: 3, components: [SkinnedMeshRenderer: {ownBounds: {extents: [0.25, 9, 0.5]}}]}]})");
  const auto giant = BuiltIn::Load<SceneObject>("Giant");
  EXPECT_EQ(CharacterModel::WidthOf(*giant), 6);
  EXPECT_EQ(CharacterModel::WidthOf(*CharacterModel::Create(parent, giant, {}, true)->Host()), 6);
}

TEST_F(CharacterModels, AWeaponLiesInItsHandAndFollowsTheBody) {
  const Ref<CharacterModel> model = Create(false);
  EXPECT_EQ(model->Transform()->LocalScale(), vec3(2));
  EXPECT_FALSE(model->RendererHolders().at(0)->IsEnable());

  using AssetManagements::AssetBundleReferenceData;
  const auto loaded = [](AssetManagements::AssetBundleDescriptorPtr descriptor) {
    return std::make_shared<AssetBundleReferenceData>(AssetBundleReferenceData::Source{.Descriptor = std::move(descriptor)},
                                                      AssetBundleReferenceData::Objects{BuiltIn::Load<SceneObject>("Sword")});
  };
  // A plain bundle descriptor does not say which hand holds the weapon, so it is refused with an
  // exception.
  EXPECT_THROW(WeaponModels::Create({loaded(std::make_shared<AssetManagements::AssetBundleDescriptor>("hat"))}), std::invalid_argument);
  model->CreateWeapon(
      WeaponModels::Create({loaded(std::make_shared<WeaponModels::Descriptor>("bow", CharacterControllers::HandType::Left))}));

  // An assertion that stops the test, since the next line reads index 1. The body's holder comes
  // first and the weapon's is appended to it.
  ASSERT_EQ(model->RendererHolders().size(), 2u);
  const Ref<Rendering::RendererHolder> weapon = model->RendererHolders()[1];
  EXPECT_EQ(weapon->Transform()->Parent(), model->CharacterSkeleton()->GetBoneTransform(Bones::LeftWeapon).Get());
  EXPECT_FALSE(model->CharacterSkeleton()->GetBoneTransform(Bones::RightWeapon));
  // Called after the weapon was attached, so these two calls must reach its holder as well as the
  // body's.
  model->SetEnableAll(false);
  model->SetLayerAll(Layers::Ally);
  EXPECT_FALSE(weapon->IsEnable());
  EXPECT_EQ(weapon->Host()->Layer(), Layers::Ally);
}

TEST_F(CharacterModels, TheShadowLiesOnTheSlopeAndNotAboveAHoleOrBelowNobody) {
  // The mesh is the plane y = z for x and z from -2 to 2, a slope of 45 degrees. Under the actor
  // at z = 1 the ground is therefore at 1, and its normal points along (0, 1, -1).
  Engine::StandMesh("Slope", {{-2, -2, -2}, {2, -2, -2}, {2, 2, 2}, {-2, 2, 2}}, {0, 2, 1, 0, 3, 2}, Layers::MapGround);
  parent->SetPosition({0, 3, 1});
  const Ref<CharacterModel> model = Create(true);
  Engine::FrameLoop::Steps(2);
  const auto renderers = Engine::FindObjects<Engine::MeshRenderer>();
  const Ref<Engine::MeshRenderer> blob =
      *std::ranges::find_if(renderers, [](const auto& each) { return each->Name().starts_with("Blob"); });
  EXPECT_TRUE(blob->Enabled());
  // The blob floats about 0.1 above the ground at 1, although the actor himself is at 3.
  EXPECT_NEAR(blob->Transform()->Position().y, 1.101f, 0.01f);
  EXPECT_NEAR(Engine::Angle(blob->Transform()->Up(), vec3(0, 1, -1)), 0, 0.1f);
  EXPECT_EQ(blob->Transform()->LocalScale(), vec3(0.4f));

  // Each case fails one condition alone: first the model is hidden above the slope, then it is
  // shown at x = 5, past the slope's edge at 2, with no ground below.
  for (const auto& [isShown, x] : {std::pair(false, 0.0f), std::pair(true, 5.0f)}) {
    model->SetEnableAll(isShown);
    parent->SetPosition({x, 3, 1});
    Engine::FrameLoop::Step();
    EXPECT_FALSE(blob->Enabled());
  }
  // The shadow must go with its model, so the reference to it turns null once the destruction has
  // been carried out.
  Engine::Destroy(Ref<SceneObject>(model->Host()));
  Engine::FrameLoop::Steps(2);
  EXPECT_FALSE(blob);
}

TEST_F(CharacterModels, EachControllerIsItsUsersOwnAndTakesAPackagesClips) {
  // The same clip is overridden twice here, and the later pair wins: walk becomes strut, not limp.
  content.Write("resources/Stored.yaml", R"({type: SerializableAnimatorOverrideController, originalAnimator: Base, clipPairs: [
      {OriginalClip: walk, OverrideClip: {name: limp}}, {OriginalClip: walk, OverrideClip: {name: strut}}]})");
  content.Write("resources/Own.yaml", "{type: UniqueClipPackage, think1Start: {name: brood}, gachaAppealStartCamera: {name: zoom}}");
  const auto stored = BuiltIn::Load<Animations::SerializableAnimatorOverrideController>("Stored");
  const auto first = stored->ToRuntimeAnimatorController(), second = stored->ToRuntimeAnimatorController();
  // Only the second controller gets the package, so the first shows whether the two share
  // anything. The package replaces the stored overrides rather than adding to them, which brings
  // walk back. Its start clip is taken, but its camera clip is not.
  BuiltIn::Load<Mannequin::UniqueClipPackage>("Own")->SetPackageClips(*second);
  EXPECT_EQ(ClipsOf(*first), "strut think1_start gacha_appeal_start_camera ");
  EXPECT_EQ(ClipsOf(*second), "walk brood gacha_appeal_start_camera ");
}

}  // namespace
}  // namespace Radez::QV::Battle
