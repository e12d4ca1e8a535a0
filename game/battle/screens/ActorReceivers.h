#pragma once
// What the scene does when actors come onto the field and leave it.
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// From now on the hero obeys the finger, aims, and draws pickups to himself: in a battle, and in the town.
void PutInPlayersHands(const Ref<Actor>& player);

// Gives the player's own hero the finger, his aim and his marks. The parts of the HUD hear of him by themselves.
class PlayableCharacterSpawnedReceiver : public Engine::Component {
  FIELDS(PlayableCharacterSpawnedReceiver)

public:
  void OnCreated() override;

private:
  static void Equip(const Ref<Actor>& player);
};

// Shows every change of heroes, also the other players'.
class CharacterSpawnedReceiver : public Engine::Component {
  FIELDS(CharacterSpawnedReceiver)

public:
  void OnCreated() override;

private:
  static void ReceiveMemberChanged(const Ref<Actor>& actor);
};

// The player's fallen hero makes room for the next; a beaten enemy bursts and leaves what he carried.
class ExitReceiver : public Engine::Component {
  FIELDS(ExitReceiver)

public:
  void OnCreated() override;

private:
  static void HandOver(const Ref<Actor>& player);
  void PlayExitEffect(const Ref<Actor>& enemy) const;

  bool isFinishMapWin = false;
};

}  // namespace Radez::QV::Battle
