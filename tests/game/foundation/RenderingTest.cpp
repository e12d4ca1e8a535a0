/*
 * Checks what the rendering helpers leave behind on renderers, fog and light probes. Outline and
 * light shaft are tested on objects made in code. The times of day load a template from written
 * content files, switch the slot and read the scene-wide fog and probes. Those are shared by
 * everything, so the fixture sets the probes anew before each test.
 */
#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/render/Camera.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/events/Scenes.h"
#include "game/foundation/objects/Tags.h"
#include "game/foundation/rendering/LightProbesHolder.h"
#include "game/foundation/rendering/OutlineController.h"
#include "game/foundation/rendering/TimeSlotPresets.h"
#include "tests/support/ContentFolder.h"

namespace Radez::QV {
namespace {

using Engine::LightProbes;
using Engine::PropertyBlock;
namespace ShaderProperty = Engine::ShaderProperty;

TEST(Outline, GoesBackToWhatItWasAndLeavesTheFlash) {
  const auto renderer = Engine::NewObject("body")->AddComponent<Engine::MeshRenderer>();
  const auto block = std::make_shared<PropertyBlock>();
  block->SetColor(ShaderProperty::Flash, Colour::Red);
  block->SetFloat(ShaderProperty::OutlineSlider, 0.25f);
  renderer->SetPropertyBlock(*block);
  Rendering::OutlineController outline;
  // The block handed over here holds the state that ToDefault returns to, a width of 0.25.
  outline.Setup({renderer}, block);
  const auto width = [&] {
    PropertyBlock now;
    renderer->GetPropertyBlock(now);
    // Reading the width also checks the flash, since applying an outline must not wipe the other
    // values of the block.
    EXPECT_EQ(now.GetColor(ShaderProperty::Flash), Colour::Red);
    return now.GetFloat(ShaderProperty::OutlineSlider);
  };
  outline.Apply({Colour::Blue, 2});
  EXPECT_EQ(width(), 2);
  outline.ToDefault();
  EXPECT_EQ(width(), 0.25f);
  Engine::Destroy(renderer->Host());
  Engine::FrameLoop::Step();
  // The renderer is gone, but the controller still refers to it. The call only has to come back
  // without touching it.
  outline.Apply({Colour::Blue, 2});
}

TEST(LightShaft, TurnsAboutItsOwnAxisTowardsTheCamera) {
  const auto camera = Engine::NewObject("camera"), shaft = Engine::NewObject("shaft");
  shaft->AddComponent<Rendering::LightShaftBoard>();
  shaft->Transform()->SetPosition({10, 5, 0});
  Engine::FrameLoop::Step();
  // Without a main camera the shaft keeps its direction.
  EXPECT_TRUE(Engine::Same(shaft->Transform()->Forward(), {0, 0, 1}));
  camera->AddComponent<Engine::Camera>();
  camera->SetTag(std::string(Tags::MainCamera));
  Engine::FrameLoop::Step();
  // The camera stands at the origin and the shaft at (10, 5, 0). The height of 5 is left out,
  // which leaves (1, 0, 0) from camera to shaft.
  EXPECT_TRUE(Engine::Same(shaft->Transform()->Forward(), {1, 0, 0}));
  camera->Transform()->SetPosition({10, 0, 0});  // straight below
  // From straight below, no level direction remains to turn to, so the last one is kept.
  Engine::FrameLoop::Step();
  EXPECT_TRUE(Engine::Same(shaft->Transform()->Forward(), {1, 0, 0}));
}

class TimesOfDay : public testing::Test {
protected:
  void SetUp() override {
    content.Write("resources/TimeSlotSettings.yaml", "type: TimeSlotSettings\nslots: [{name: Noon, id: 1}, {name: Night, id: 2}]");
    content.Write("resources/Probes.yaml", "type: LightProbes\npositions: [[0, 0, 0]]");
    LightProbes::Current() = Engine::BuiltIn::Load<LightProbes>("Probes");
    // With ones throughout, Probes() reads 1 until other probes take over.
    LightProbes::Current()->SetCoefficients(std::vector<float>(27, 1));
  }
  static float Probes() { return LightProbes::Current()->Coefficients().front(); }
  Engine::ContentFolder content;
};

TEST_F(TimesOfDay, ChangeFogLightAndSurfaces) {
  std::string numbers;
  // Makes "5, 0, 0" and so on, so the first coefficient tells the night's probes from the ones set
  // up before.
  for (int i = 0; i < 27; ++i) numbers += i == 0 ? "5" : ", 0";
  // The observers on the street name their child "night" as preset, and its timeSlotID of 2 ties
  // it to the slot Night. Only the fog observer has a default of its own.
  content.Write("templates/street.yaml", R"(
- name: street
  components:
    - FogPresetObserver: {presets: [night], defaultFogData: {isOverridden: true, fogEnabled: false}}
    - LightProbePresetObserver: {presets: [night]}
    - MaterialPresetObserver: {presets: [night]}
    - MeshRenderer: {}
  children:
    - name: night
      components:
        - FogPreset: {timeSlotID: 2, fogData: {isOverridden: true, fogEnabled: true, fogEndDistance: 40}}
        - LightProbePreset: {timeSlotID: 2, probesData: {positions: [[1, 1, 1]], coefficients: [)" +
                                             numbers + R"(]}}
        - MaterialPreset:
            timeSlotID: 2
            properties:
              - {name: _BlendWeight, type: Float, floatValue: 0.5}
              - {name: _MainTex, type: Texture, vectorValue: [2, 2, 0, 0]}
        - MeshRenderer: {}
)");
  const auto street = Engine::Instantiate(Engine::BuiltIn::Load<Engine::SceneObject>("street"));
  const auto window = street->Transform()->Child(0)->GetComponent<Engine::Renderer>();
  // A mode other than the expected one is set first, so that Linear can only come from the preset.
  Engine::SceneFog::Current().Mode = Engine::FogMode::Exponential;
  // The argument is a place in the list and not an id: index 1 is Night, whose id is 2.
  QV::TimeSlots::TimeSlotManager::ChangeToIndex(1);
  EXPECT_TRUE(Engine::SceneFog::Current().Enabled);
  EXPECT_EQ(Engine::SceneFog::Current().End, 40);
  EXPECT_EQ(Engine::SceneFog::Current().Mode, Engine::FogMode::Linear);
  EXPECT_EQ(Probes(), 5);
  PropertyBlock block;
  window->GetPropertyBlock(block);
  EXPECT_EQ(block.GetFloat(Engine::NameId("_BlendWeight")), 0.5f);
  // A texture's vectorValue ends up in the property with _ST added to its name, where the scale
  // comes first.
  EXPECT_EQ(block.GetVector(Engine::NameId("_MainTex_ST")).x, 2);

  // Noon has no preset. The fog falls back to its default and goes off, while the probes have no
  // default and stay at the night's 5.
  QV::TimeSlots::TimeSlotManager::ChangeToIndex(0);
  EXPECT_FALSE(Engine::SceneFog::Current().Enabled);
  EXPECT_EQ(Probes(), 5);
}

TEST_F(TimesOfDay, OfABattleComeBackWhenItStarts) {
  const Ref<SceneObject> object = Engine::NewObject("holder");
  object->AddComponent<Rendering::LightProbesHolder>();
  // The two scenes load under different probes, ones at the first and none at the second. The
  // start of the battle leaves the second state in place, and its finish brings back the first.
  Events::LoadedAdditiveSceneEvent::Get("first").PublishScene();
  LightProbes::Current() = {};
  Events::LoadedAdditiveSceneEvent::Get("second").PublishScene();
  Events::Battle::BattleStart::Get().PublishScene();
  EXPECT_FALSE(LightProbes::Current());
  Events::Battle::CompleteBattleFinishPhaseA::Get().PublishScene();
  EXPECT_EQ(Probes(), 1);
  Engine::Destroy(object);
  Engine::FrameLoop::Step();
  // Once the holder is destroyed, the probes it brought back are no longer current either.
  EXPECT_FALSE(LightProbes::Current());
}

}  // namespace
}  // namespace Radez::QV
