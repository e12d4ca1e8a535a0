#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/Asset.h"
#include "engine/data/Bytes.h"

namespace Engine {

class NavMesh;
struct Blocker;
struct Ground;
struct Link;

// A file ".walkable", as Navigation::BakeFile made it.
class BakedGround : public Asset {
public:
  Bytes File;
};

// The meshes that agents plan on: one for each type of agent.
struct Navigation {
  struct AgentType {
    std::int32_t Id;
    float Radius;  // actors up to it fit wherever their mesh is
  };
  static const std::vector<AgentType>& AgentTypes();  // the smallest first

  // Makes the meshes from the solid colliders that are switched on now. Of those on a walkable layer, what looks up and is not too steep
  // is ground; those on a blocking one are only in the way. A ball or a capsule counts as the box around it.
  static void Bake(std::uint32_t walkableLayers, std::uint32_t blockingLayers);
  // The same ahead of time, on any thread; and what puts that in force. A damaged file raises an error and changes nothing.
  static Bytes BakeFile(const std::vector<Ground>& grounds);
  static void Load(std::span<const std::byte> file);
  static void Clear();

  // For agents and obstacles.
  static std::shared_ptr<NavMesh> MeshFor(std::int32_t agentType);  // none before the bake
  static void Block(std::int32_t id, const Blocker& blocker);
  static void Unblock(std::int32_t id);
  static void Join(std::int32_t id, const Link& link);
  static void Part(std::int32_t id);
};

}  // namespace Engine
