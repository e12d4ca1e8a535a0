#pragma once
// People who stand about, or stroll, and wave when the hero comes near. They are models on display, not actors.
#include "engine/maths/Random.h"
#include "engine/tween/TweenPath.h"
#include "game/battle/display/MannequinCharacter.h"

namespace Radez::QV::Home {

// Who takes which place is left to chance.
template <class T>
std::vector<T> Shuffled(std::vector<T> list) {
  for (int left = static_cast<int>(list.size()); left > 1; --left)
    std::iter_swap(list.begin() + left - 1, list.begin() + Engine::Random::Range(0, left));
  return list;
}

// A place, and what is done there.
struct TownResidentParameter {
  struct Behaviour {
    using Emotions = std::vector<Mannequin::EmoitonType>;
    using enum Mannequin::EmoitonType;
    // With a path, which moves the place itself, he walks that first.
    FIELDS(Behaviour, (Emotions, useWaitMotionTypes, BareHandsIdle, Think1, Think2, Proud),
           (std::optional<Ref<Engine::TweenPath>>, movePath), (float, minWaitMotionChangeIntervalTime, 5),
           (float, maxWaitMotionChangeIntervalTime, 10))
  };
  struct Reaction {
    FIELDS(Reaction, (bool, isEnable, true), (float, detectionRange, 8), (Seconds, appealTime, 2))
  };
  FIELDS(TownResidentParameter, (Ref<Engine::Transform>, placeObject), (Behaviour, behaviour), (Reaction, approachReaction),
         (Seconds, reactionIntervalTime, 10))

  bool IsInsideApproachReactionDetectionRange(vec3 targetPosition) const;
};

class TownResidentStandingPositionSettings : public Engine::Component {
  FIELDS(TownResidentStandingPositionSettings, (std::vector<TownResidentParameter>, parameters))

public:
  const std::vector<TownResidentParameter>& Parameters() const { return parameters; }
};

// He appears when somebody has loaded his bundles. Dropping him leaves his model standing.
class TownResident {
public:
  TownResident(const Models::RowPtr<Models::HeroEvolution>& hero, TownResidentParameter place);
  TownResident(const Mannequin::NpcRegulations::Data& npc, TownResidentParameter place);
  TownResident(const TownResident&) = delete;

  std::vector<std::string> Descriptors() const { return character.Descriptors(); }
  void RegisterReactionTarget(const Ref<Engine::Transform>& target) { reactionTarget = target; }
  bool StandsBefore(vec3 place) const;  // for a camera in the middle of the town
  void Show(bool isShown) const;

private:
  enum class ActionState { Wait, Move, Reaction };

  void StartWhenSpawned();
  void Initialize();
  void ChangeWaitMotion();
  void ChangeMoveStatus();
  void PauseMove(bool isPause) const;
  Routine StartReaction();
  void LookAtTarget() const;
  Ref<Mannequin::Mannequin> Model() const { return character.Mannequin(); }

  TownResidentParameter parameter;
  Mannequin::MannequinCharacter character;
  Mannequin::EmoitonType nowPlayingWaitMotion = Mannequin::EmoitonType::None;
  ActionState nowActionState = ActionState::Wait;
  Ref<Engine::Transform> reactionTarget;
  bool isEnableLookAtTarget = false;
  SubscriptionSlot motionChange, reaction;
  Subscriptions disposable;
};

}  // namespace Radez::QV::Home
