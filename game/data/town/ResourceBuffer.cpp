/*
 * Each total is plain arithmetic on Resource: starting a request adds to `requesting`, confirming
 * one takes the same amounts off both `local` and `requesting`, and Requestable is the difference.
 */
#include "game/data/town/ResourceBuffer.h"

namespace Radez::QV::UserData {

void ResourceBuffer::Resource::Addition(const Resource& other) {
  Mana += other.Mana;
  Gold += other.Gold;
  ZadezedeCount += other.ZadezedeCount;
  ZadezedeIds.insert(ZadezedeIds.end(), other.ZadezedeIds.begin(), other.ZadezedeIds.end());
}

void ResourceBuffer::Resource::Subtract(const Resource& other) {
  // Taking off at most what is there keeps the unsigned totals from wrapping: 50 less 80 gives 0.
  Mana -= std::min(Mana, other.Mana);
  Gold -= std::min(Gold, other.Gold);
  ZadezedeCount -= std::min(ZadezedeCount, other.ZadezedeCount);
  std::vector<std::uint32_t> left;
  for (const std::uint32_t id : ZadezedeIds)
    if (std::ranges::count(other.ZadezedeIds, id) == 0 && std::ranges::count(left, id) == 0) left.push_back(id);
  ZadezedeIds = std::move(left);
}

ResourceBuffer::Resource ResourceBuffer::Requestable() const {
  Resource rest = local;
  rest.Subtract(requesting);
  return rest;
}

void ResourceBuffer::OnCompleteRequest(const Resource& sent) {
  local.Subtract(sent);
  requesting.Subtract(sent);
}

}  // namespace Radez::QV::UserData
