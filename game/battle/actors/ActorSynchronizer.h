#pragma once
#include "engine/navigation/Fwd.h"
#include "game/battle/actors/RealtimeActorBehaviour.h"

namespace Radez::QV::ActorControllers {

// Keeps an actor's copies near to it. The owner streams its place, its heading and its target; a copy walks there, and jumps when it has
// fallen too far behind. Where the heading decides a blow it is sent at once.
class ActorSynchronizer : public RealtimeActorBehaviour, public Engine::RoomStreamer {
  FIELDS(ActorSynchronizer)

public:
  enum class TargetType : std::uint8_t { None, Actor, Gimmick };

  void Setup(const Ref<QV::Actor>& value);
  void OnFrame() override;
  void OnRoomSerializeView(Engine::RoomStream& stream) override;

  // What the owner last said that it aims at: an actor's view id or a gimmick's id, and which of its points.
  std::int32_t ConcurrentTargetID() const { return concurrentTargetID; }
  TargetType ConcurrentTargetType() const { return concurrentTargetType; }
  std::uint8_t ConcurrentTargetIndex() const { return concurrentTargetIndex; }

  // None for fliers and for the player's own hero.
  const Ref<Engine::NavAgent>& Agent() const { return agent; }
  void SetAgent(const Ref<Engine::NavAgent>& value) { agent = value; }

  void SyncRotationForce();

  // --- Called through the room ---
  void SyncTransformForceRPC(float yaw);
  void SyncRotationForceRPC(float yaw);

private:
  void ApplyConcurrentData();
  void Approach();
  void TurnHalfway();
  void SyncTransformForce();
  void SetYaw(float yaw);
  bool IsOnMesh() const;

  Ref<QV::Actor> actor;
  Ref<Engine::NavAgent> agent;
  std::optional<vec3> concurrentPosition;  // none until the owner has said anything
  float concurrentRotationY = 0;
  std::int32_t concurrentTargetID = 0;
  TargetType concurrentTargetType = TargetType::None;
  std::uint8_t concurrentTargetIndex = 0;
  vec3 lastMotion{0};
};

}  // namespace Radez::QV::ActorControllers
