/*
 * Sets the stage for a story and finds things on it during play. Load fetches the registered
 * bundles, prepares scenes, sounds and flow lines as they arrive, and makes the puppets only when
 * all have come. Mistakes in bindings are logged and left out, so the rest of the stage still
 * stands, while a missing bundle ends the loading with an exception. During play, looking up an
 * unknown name raises a StepMistake.
 */
#include "game/talk/stage/TalkStage.h"

#include "engine/data/Log.h"
#include "engine/data/content/BuiltIn.h"
#include "game/app/scenes/SceneNames.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/talk/script/TalkEngine.h"
#include "game/talk/stage/Faces.h"
#include "game/ui/media/CueSheetManager.h"
#include "game/world/targeting/Targetable.h"

namespace Radez::QV::Talk {

namespace {

using AssetManagements::AssetBundleManager;
using AssetManagements::AssetBundleReferenceDataPtr;
using ExtensionMethods::RequireComponent;

// For messages only: the number 12 and the text "12" read alike here, though they are different
// ids.
std::string NameOf(const Steps::Id& id) {
  if (const auto* text = std::get_if<std::string>(&id.Get())) return *text;
  const auto* number = std::get_if<double>(&id.Get());
  return number ? Engine::Format("{0}", *number) : "without a name";
}

template <class Map>
auto& Registered(Map& map, const std::string& name, std::string_view kind) {
  const auto found = map.find(name);
  if (found == map.end()) throw StepMistake(Engine::Format("there is no {0} {1}", kind, name));
  return found->second;
}

// Catches StepMistake alone; any other exception passes through and ends the loading.
template <class Action>
void LeavingOutMistakes(Action bind) {
  try {
    bind();
  } catch (const StepMistake& mistake) { Engine::Log::Error("A binding of the story is left out: {0}", mistake.what()); }
}

// The scene that is shown decides the light.
void ShowLocation(Engine::Scene scene, bool isActive) {
  // Hiding a location hands the light back to the Talk scene.
  Engine::Scenes::SetActive(isActive ? scene : Engine::Scenes::Find(SceneManagements::SceneNames::Talk));
  for (const Ref<SceneObject>& root : scene.RootObjects()) root->SetActive(isActive);
}

}  // namespace

Observable<AssetBundleReferenceDataPtr> LoadTalkBundles(const std::vector<std::string>& names) {
  AssetBundleManager& manager = AssetBundleManager::Instance();
  // StartWith makes the first check at once instead of a frame later. Until the bundle keys are
  // registered, the manifest is not asked for names.
  return Engine::EveryFrame()
      .StartWith({})
      .First([&manager] { return manager.IsRegisteredAssetBundleKey(); })
      .SelectMany([&manager, names] {
        // All names are checked before the first bundle is requested, so a misspelt one fails
        // without any loading.
        for (const std::string& name : names)
          if (!manager.ManifestCache().IsExist(name)) throw AssetManagements::AssetBundleLoadException("there is no bundle " + name);
        // One that fails may still come, when the player tries again: only the end tells what is missing.
        const auto missing = std::make_shared<std::set<std::string>>(names.begin(), names.end());
        // Failed bundles are dropped from the stream and stay in the set. If a and b are asked for
        // and only a comes, b is left and the exception names it. Defer puts that check off until
        // the loading has ended; made earlier, it would find every name still missing.
        return manager.LoadAssetBundles(names)
            .Where([](const AssetBundleReferenceDataPtr& bundle) { return !bundle->Exception(); })
            .Do([missing](const AssetBundleReferenceDataPtr& bundle) { missing->erase(bundle->Name()); })
            .Then(Engine::Defer([missing] {
              if (!missing->empty()) throw AssetManagements::AssetBundleLoadException("the bundle " + *missing->begin() + " did not come");
              return Engine::Empty<AssetBundleReferenceDataPtr>();
            }));
      });
}

// --- Setting it ---

Routine TalkStage::Load(const TalkEngine& story, Loader loadBundles) {
  // An asset may be registered under several types, but its bundle is requested once.
  std::vector<std::string> names;
  for (const Steps::RegisterAsset& asset : story.AssetRegistrations())
    if (std::ranges::count(names, asset.AssetName) == 0) names.push_back(asset.AssetName);

  // Bundles come in any order. Each is stored for the bindings and then handled once for every
  // type it is registered under. The story is held by reference, so it must outlive this routine.
  co_await loadBundles(names).Do([this, &story](const AssetBundleReferenceDataPtr& bundle) {
    bundles[bundle->Name()] = bundle;
    for (const Steps::RegisterAsset& asset : story.AssetRegistrations())
      if (asset.AssetName == bundle->Name()) OnAssetLoaded(*bundle, static_cast<AssetTypeId>(asset.AssetTypeId));
  });
  // Waits for the last bundle, because a binding may need a body from one bundle and a controller
  // from another.
  MakePuppets(story);
}

// Models, controllers and effects are not touched here: they are made per binding in MakePuppets,
// so one bundle can serve several puppets.
void TalkStage::OnAssetLoaded(const Bundle& bundle, AssetTypeId type) {
  const std::string& name = bundle.Name();
  if (type == AssetTypeId::Location && bundle.IsScene()) {
    // The light probes that are current now are kept with the scene, for SetLocationActive to put
    // back. The scene then stays hidden until the story shows it.
    locations[name] = {Engine::Scenes::Find(bundle.SceneName()), Engine::LightProbes::Current()};
    ShowLocation(locations[name].Scene, false);
  } else if (type == AssetTypeId::AudioLibrary) {
    // A sheet that could not be added is not stored, so CueSheet reports it as missing.
    if (auto sheet = Media::CueSheetManager::AddCueSheet(name, bundle.GetObject<Engine::DataFile>()->Bytes())) cueSheets[name] = sheet;
  } else if (type == AssetTypeId::FlowLine) {
    flowLineControllers[name] = Engine::Instantiate(bundle.GetObject<FlowLineController>());
  }
}

// Bodies come before what moves them.
void TalkStage::MakePuppets(const TalkEngine& story) {
  // A binding carries only a name and no type; the registrations tell what it is. A name
  // registered under two types is bound in both passes.
  const auto bindAll = [&](AssetTypeId type) {
    for (const Steps::Puppet::BindAsset& binding : story.AssetBindings())
      if (std::ranges::count(story.AssetRegistrations(), Steps::RegisterAsset{static_cast<std::int32_t>(type), binding.AssetName}) > 0)
        LeavingOutMistakes([&] { Bind(binding.PuppetId, *Registered(bundles, binding.AssetName, "bundle"), type); });
  };
  using enum AssetTypeId;
  // Controllers need a model that is already there, so the passes follow this order, not the
  // script's. It also settles an id that is bound more than once: an object of a location replaces
  // a model, and an effect replaces either.
  for (const AssetTypeId type : {Model, AnimatorController, FacialAnimatorController, LookAtAnimatorController}) bindAll(type);
  for (const auto& binding : story.LocationBindings()) LeavingOutMistakes([&] { Bind(binding); });
  bindAll(Effect);
}

void TalkStage::Bind(const Steps::Id& id, const Bundle& bundle, AssetTypeId type) {
  if (type == AssetTypeId::Model || type == AssetTypeId::Effect) {
    const Ref<SceneObject> body = Engine::Instantiate(bundle.GetObject<SceneObject>());
    MakePuppet(id, body);
    if (const auto target = body->GetComponent<Targeting::TargetAttacher>()) Engine::Destroy(target);
    // EffectPlayer silences the effect when it is created, so the object may stay active. The
    // return keeps effects away from the skeleton and the shadow below.
    if (type == AssetTypeId::Effect) {
      RequireComponent<EffectPlayer>(body);
      return;
    }
    // Stages have no ground that could be asked for: the shadow lies at his feet.
    if (const auto feet = RequireComponent<Battle::CharacterSkeleton>(body)->GetBoneTransform(Battle::Bones::Shadow))
      Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>("SimpleShadow"), feet);
    // A model waits hidden until the story activates it.
    body->SetActive(false);
    return;
  }

  const auto found = puppets.find(id);
  // MixIn works on the animator without a check of its own, so a puppet that lacks one is turned
  // away here, as is a controller whose model was left out.
  if (found == puppets.end() || !found->second.BodyAnimator()) throw StepMistake("no model that can be animated is bound to " + NameOf(id));
  PuppetController& puppet = found->second;
  const auto controller = bundle.GetObject<Engine::RuntimeAnimatorController>();
  // MakePuppets passes only the three controller types this far, so the last branch is the gaze.
  if (type == AssetTypeId::AnimatorController)
    puppet.MixIn(controller);
  else if (type == AssetTypeId::FacialAnimatorController)
    RequireComponent<Animations::FacialController>(puppet.Body())->SetAnimatorController(controller);
  else
    RequireComponent<Animations::LookAtController>(puppet.Body())->SetAnimatorController(controller);
}

void TalkStage::Bind(const Steps::Location::BindToPuppet& binding) {
  // An unknown location throws here, before a puppet is made. Only the scene's root objects are
  // compared, by their exact names.
  const auto roots = Registered(locations, binding.LocationName, "location").Scene.RootObjects();
  const auto object = std::ranges::find(roots, binding.ObjectName, [](const Ref<SceneObject>& root) { return root->Name(); });
  // The puppet is entered even when the object is missing, with an empty body, and the throw comes
  // after that. Steps that ask for it later get a StepMistake from Puppet.
  MakePuppet(binding.PuppetId, object == roots.end() ? nullptr : *object);
  if (object == roots.end()) throw StepMistake(binding.LocationName + " has no object " + binding.ObjectName);
}

void TalkStage::MakePuppet(const Steps::Id& id, const Ref<SceneObject>& body) {
  // The second value is false when the id was taken already and its puppet has been replaced.
  const bool isNew = puppets.insert_or_assign(id, PuppetController(body)).second;
  if (!isNew) Engine::Log::Error("The story binds the puppet {0} twice: the last body counts", NameOf(id));
}

// --- Playing on it ---

const PuppetController& TalkStage::Puppet(const Steps::Id& id) const {
  // Whoever gets a puppet from here can rely on a body, but not on an animator.
  const auto found = puppets.find(id);
  if (found == puppets.end() || !found->second.Body()) throw StepMistake("there is no puppet " + NameOf(id));
  return found->second;
}

FlowLineController& TalkStage::FlowLine(const std::string& name) const { return *Registered(flowLineControllers, name, "flow line"); }

const Engine::CueSheet& TalkStage::CueSheet(const std::string& name) const { return *Registered(cueSheets, name, "cue sheet"); }

void TalkStage::SetLocationActive(const std::string& name, bool isActive) const {
  const LocationSettings& location = Registered(locations, name, "location");
  // The probes kept at loading become current before the objects of the location are switched.
  Engine::LightProbes::Current() = location.LightProbes;
  ShowLocation(location.Scene, isActive);
}

void TalkStage::Pause(bool isPaused) const {
  // Goes over the map directly instead of through Puppet, which would throw at a puppet without a
  // body; Pause passes over those.
  for (const auto& [id, puppet] : puppets) puppet.Pause(isPaused);
}

}  // namespace Radez::QV::Talk
