/*
 * Answers questions about the configured scenes and their transitions by searching the lists in
 * their given order. Found entries are returned as pointers into those lists, so they hold only as
 * long as the lists are not changed. Scene lookups are remembered, transition lookups search anew
 * each time.
 */
#include "game/app/scenes/SceneControlData.h"

namespace Radez::QV::SceneManagements {

REGISTER(SceneControlData)

SceneTransitionData SceneTransitionData::CreateDefaultTransition(Seconds fadeTime, TransitionType type) {
  SceneTransitionData transition("", "", type);
  transition.ChangeFadeTime(fadeTime);
  return transition;
}

std::vector<SceneTransitionData> SceneData::GetTransitionDataList(TransitionType type) const {
  std::vector<SceneTransitionData> list;
  std::ranges::copy_if(transitions, std::back_inserter(list), [type](const SceneTransitionData& transition) {
    return type == TransitionType::None || transition.SceneType() == type;
  });
  return list;
}

const SceneTransitionData* SceneData::TryGetTransitionData(std::string_view fromID, std::string_view toID, TransitionType type) const {
  if (type == TransitionType::None) return nullptr;
  const auto found = std::ranges::find_if(transitions, [&](const SceneTransitionData& each) { return each.IsMatch(fromID, toID, type); });
  return found == transitions.end() ? nullptr : &*found;
}

const SceneData* SceneControlData::FindSceneData(FindType type, std::string_view key) const {
  const auto cached = cachedFindScenes.find(key);
  if (cached != cachedFindScenes.end()) return cached->second;
  // The type only chooses which field is compared with the key.
  const auto found = std::ranges::find(scenes, key, type == FindType::SceneID ? &SceneData::ID : &SceneData::SceneName);
  // A miss is kept as null too, so asking again for an unknown key costs one map lookup and no
  // search.
  return cachedFindScenes.emplace(key, found == scenes.end() ? nullptr : &*found).first->second;
}

std::vector<const SceneData*> SceneControlData::GetPersistentSceneDataList() const {
  std::vector<const SceneData*> list;
  for (const SceneData& scene : scenes)
    if (scene.PersistentSettingData.IsEnable) list.push_back(&scene);
  return list;
}

}  // namespace Radez::QV::SceneManagements
