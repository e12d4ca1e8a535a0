#pragma once
#include "engine/net/RoomLink.h"

namespace Engine {

// A room as its log tells of it, for who has not come in: who is a member, and what its card shows. It folds by the members' own rules.
class RoomWatch {
public:
  explicit RoomWatch(const std::string& address);  // the game's version, a slash, and the name that its members know
  ~RoomWatch();
  RoomWatch(const RoomWatch&) = delete;

  void Hear(RoomEvent event);
  bool HasMember(const std::string& account) const;
  std::optional<RoomCard> Card() const;  // none while nobody is in
  RoomEvents Record() const;

private:
  struct Stay;
  const std::string name;
  std::unique_ptr<Stay> stay;
};

}  // namespace Engine
