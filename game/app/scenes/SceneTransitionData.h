#pragma once
#include "engine/maths/Colour.h"
#include "engine/maths/Ease.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::SceneManagements {

enum class TransitionType : std::int32_t {
  None,
  Previous,  // how the scene that is entered fades in
  Next,      // how the scene that is left fades out
  Additive,  // no fade: the scene `fromSceneID` is loaded beside its owner
};
ENUM_NAMES(TransitionType, None, Previous, Next, Additive)

enum class FadeModeType : std::int32_t {
  Unused,
  Time,  // waits that long, and the scene stays in sight
  Alpha,
};
ENUM_NAMES(FadeModeType, Unused, Time, Alpha)

// One fade between two scenes.
class SceneTransitionData {
  FIELDS(SceneTransitionData, (std::string, fromSceneID), (std::string, toSceneID), (TransitionType, sceneType),
         (FadeModeType, fadeModeType, FadeModeType::Alpha), (Seconds, fadeTime, 0.5), (Colour, fadeColor, Colour::Black),
         (Engine::Ease, fadeEase, Engine::Ease::Linear))

public:
  SceneTransitionData() = default;
  SceneTransitionData(std::string from, std::string to, TransitionType type)
      : fromSceneID(std::move(from)), toSceneID(std::move(to)), sceneType(type) {}

  // Between any two scenes.
  static SceneTransitionData CreateDefaultTransition(Seconds fadeTime, TransitionType type);
  static SceneTransitionData CreateDefaultFadeOutTransition(Seconds fadeTime) {
    return CreateDefaultTransition(fadeTime, TransitionType::Next);
  }
  static SceneTransitionData CreateDefaultFadeInTransition(Seconds fadeTime) {
    return CreateDefaultTransition(fadeTime, TransitionType::Previous);
  }

  const std::string& FromSceneID() const { return fromSceneID; }
  const std::string& ToSceneID() const { return toSceneID; }
  TransitionType SceneType() const { return sceneType; }
  SceneManagements::FadeModeType FadeModeType() const { return fadeModeType; }
  Seconds FadeTime() const { return fadeTime; }
  const Colour& FadeColor() const { return fadeColor; }
  Engine::Ease FadeEase() const { return fadeEase; }

  void ChangeFadeTime(Seconds value) { fadeTime = value; }
  void ChangeFadeMode(SceneManagements::FadeModeType value) { fadeModeType = value; }
  void ChangeFadeColor(const Colour& value) { fadeColor = value; }
  void ChangeFadeEase(Engine::Ease value) { fadeEase = value; }

  bool IsMatch(std::string_view from, std::string_view to) const { return fromSceneID == from && toSceneID == to; }
  bool IsMatch(std::string_view from, std::string_view to, TransitionType type) const { return sceneType == type && IsMatch(from, to); }
};

}  // namespace Radez::QV::SceneManagements
