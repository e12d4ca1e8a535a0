#pragma once
#include "engine/core/Single.h"
#include "protocol/api/Town.h"

namespace Radez::QV::UserData {

// What the player has knocked out of the Zadezede, until the server has credited it. It lasts while the device keeps its account, and hands
// nothing out twice: what was sent stays in flight unless it is confirmed, or known never to have left.
class ResourceBuffer {
public:
  struct Resource {
    std::uint32_t Mana = 0, Gold = 0;
    std::uint16_t ZadezedeCount = 0;           // of all that were broken
    std::vector<std::uint32_t> ZadezedeIds{};  // of those that carried items

    void Addition(const Resource& other);
    void Subtract(const Resource& other);  // never below zero; ids that occur twice become one
    Protocol::ZadezedeGatherRequest ToRequestParameter() const { return {Mana, Gold, ZadezedeIds, ZadezedeCount}; }
  };

  static ResourceBuffer& Instance() { return Engine::Single<ResourceBuffer>(); }

  Resource& Local() { return local; }                        // all that is not confirmed yet
  const Resource& Requesting() const { return requesting; }  // the part of it that was sent
  Resource Requestable() const;                              // the rest

  void OnStartRequest(const Resource& sent) { requesting.Addition(sent); }
  void OnCompleteRequest(const Resource& sent);
  void OnUnsentRequest(const Resource& sent) { requesting.Subtract(sent); }
  void Clear() { local = requesting = {}; }

private:
  Resource local, requesting;
};

}  // namespace Radez::QV::UserData
