/*
 * Writes the content of the small game that the scene, screen and link tests share, and starts it.
 * The constructor fills a folder with the scene table and the scene files, which must be there
 * before Start loads one. Start then loads the first scene past the manager and hands its root
 * over.
 */
#include "tests/game/app/TestScreens.h"

namespace Radez::QV::SceneManagements {

REGISTER(TestScreen)

TestGame::TestGame() {
  // LostScene is listed here but gets no file below, so that its load fails. ShyScene has
  // automatic start and cleanup switched off and therefore waits for permission, and the way from
  // the title to HomeScene has a fade of 0.2 seconds.
  content.Write("resources/SceneManagements/SceneControlData.yaml", R"(
type: SceneControlData
scenes:
  - {ID: title, SceneName: TitleScene}
  - ID: home
    SceneName: HomeScene
    SystemSettingData: {SleepTimeoutType: SystemSetting}
    transitions:
      - {fromSceneID: light, sceneType: Additive}
      - {fromSceneID: title, toSceneID: home, sceneType: Previous, fadeTime: 0.2}
  - {ID: shy, SceneName: ShyScene, SystemSettingData: {IsAutoStart: false, IsAutoCleanup: false}}
  - {ID: hero, SceneName: HeroScene}
  - {ID: arena, SceneName: ArenaScene}
  - {ID: talk, SceneName: TalkScene}
  - {ID: lost, SceneName: LostScene}
  - {ID: light, SceneName: LightScene, AdditiveSettingData: {IsEnable: true, IsDestroySceneChange: true}}
  - {ID: curtain, SceneName: CurtainScene, IsAddedScenesInBuild: true, PersistentSettingData: {IsEnable: true}}
)");
  // B is the slow one and has a window that opens for 0.1 seconds, so a change to it can be
  // watched halfway. C names A as the screen to go back to when none was registered.
  content.Write("scenes/TitleScene.yaml", R"(
- name: TitleScene
  components: [{SceneRoot: {screens: [A, B, C]}}]
  children:
    - {name: A, components: [TestScreen], children: [{name: screenUIRoot}]}
    - name: B
      components: [{TestScreen: {isSlow: true}}]
      children:
        - name: screenUIRoot
          components: [{TweenAnimation: {kind: Scale, from: 0, to: 1, duration: 0.1, playsByItself: false}}]
        - {name: tweenGroup, components: [{TweenGroup: {inwardTweens: [{tweenAnimation: screenUIRoot}]}}]}
    - {name: C, components: [{TestScreen: {defaultPreviousScreen: A}}], children: [{name: screenUIRoot}]}
)");
  content.Write("scenes/HomeScene.yaml", R"(
- name: HomeScene
  components: [{SceneRoot: {screens: [D, E]}}]
  children: [{name: D, components: [TestScreen]}, {name: E, components: [TestScreen]}]
)");
  // These have a root and no screens, so they add nothing to the trace.
  for (const std::string name : {"ShyScene", "HeroScene", "ArenaScene", "TalkScene"})
    content.Write("scenes/" + name + ".yaml", "- {name: " + name + ", components: [SceneRoot]}");
  content.Write("scenes/LightScene.yaml", "- name: lamp");
  // Both touch areas begin switched off; a test that finds one on knows that a change did it.
  content.Write("scenes/CurtainScene.yaml", R"(
- name: curtain
  components: [Canvas, Raycaster, FadeInitializer]
  children: [{name: fadeImage, components: [Image]}]
- name: filter
  components: [Canvas, Raycaster, ScreenInputFilter]
  children:
    - {name: raycastArea, components: [{RaycastArea: {isEnabled: false}}]}
    - {name: menuArea, components: [{RaycastArea: {isEnabled: false}}]}
)");
}

void TestGame::Start(const std::string& scene) {
  Engine::Scenes::Load(scene);
  // The scene needs a frame before its objects are looked up. The first root object must be the
  // one with the SceneRoot.
  Engine::FrameLoop::Step();
  const auto root = Engine::Scenes::Find(scene).RootObjects().front();
  Manager().Initialize(root->Transform()).Subscribe();
  // The trace is not emptied here, so the first reading in a test shows the steps of the first
  // screen.
  Engine::FrameLoop::Steps(10);
}

}  // namespace Radez::QV::SceneManagements
