#pragma once
#include "engine/audio/CueSheet.h"
#include "engine/core/Scenes.h"
#include "engine/render/Light.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/talk/Fwd.h"
#include "game/talk/script/Invocations.h"
#include "game/talk/stage/Puppets.h"

namespace Radez::QV::Talk {

// A story names something that is not there. The step is left out, and the story goes on.
struct StepMistake : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Loads bundles of the manifest, and no others: their names come from scripts. The stream ends with an error when one cannot be had.
Observable<AssetManagements::AssetBundleReferenceDataPtr> LoadTalkBundles(const std::vector<std::string>& names);

// All that a story has registered, made ready and found by the script's names.
class TalkStage {
public:
  using Loader = std::function<Observable<AssetManagements::AssetBundleReferenceDataPtr>(const std::vector<std::string>& names)>;

  // Figures and locations stay hidden until the story shows them. Raises an error when a bundle is missing.
  Routine Load(const TalkEngine& story, Loader loadBundles = LoadTalkBundles);

  // They raise a StepMistake.
  const PuppetController& Puppet(const Steps::Id& id) const;
  FlowLineController& FlowLine(const std::string& name) const;
  const Engine::CueSheet& CueSheet(const std::string& name) const;
  void SetLocationActive(const std::string& name, bool isActive) const;

  void Pause(bool isPaused) const;

private:
  struct LocationSettings {
    Engine::Scene Scene;
    Ref<Engine::LightProbes> LightProbes;  // as they were when it had been loaded
  };
  using Bundle = AssetManagements::AssetBundleReferenceData;

  void OnAssetLoaded(const Bundle& bundle, AssetTypeId type);
  void MakePuppets(const TalkEngine& story);
  void Bind(const Steps::Id& id, const Bundle& bundle, AssetTypeId type);
  void Bind(const Steps::Location::BindToPuppet& binding);
  void MakePuppet(const Steps::Id& id, const Ref<SceneObject>& body);

  std::map<std::string, AssetManagements::AssetBundleReferenceDataPtr> bundles;
  std::unordered_map<Steps::Id, PuppetController> puppets;
  std::map<std::string, LocationSettings> locations;
  std::map<std::string, Ref<FlowLineController>> flowLineControllers;
  std::map<std::string, Engine::CueSheetPtr> cueSheets;
};

}  // namespace Radez::QV::Talk
