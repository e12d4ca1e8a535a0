#pragma once
// What is left to do on a battle's map, and the way there, as the automatic player sees it.
#include <unordered_map>

#include "game/foundation/EngineNames.h"

namespace Radez::QV::Roads {

struct Errand {
  enum class Kind { Enemy, Thing, Switch, Place };  // a thing is beaten until it breaks, a switch for a moment; a place is entered

  Kind Is;
  Ref<SceneObject> Object;

  vec3 Position() const { return Object->Transform()->Position(); }
  float GapFrom(vec3 position) const;  // to its body, on the level
  bool IsOpen() const;
};

class Errands {
public:
  struct Way {
    vec3 NextCorner;
    float Length;
    bool TakesSpring = false;
  };
  // Over the walkable ground and by springs; none while a wall or a gap is between.
  static std::optional<Way> FindWay(vec3 from, const Errand& errand);

  // Enemies that are near come first, then chests and switches, then far enemies, then places; and all of this island before any other.
  std::optional<Errand> Choose(vec3 from, bool mindsEnemies) const;
  void NoteWhereHeIs(vec3 position);  // places are done by passing through
  void PutOff(const Errand& errand, Seconds span);
  void TakeUpAll() { putOffUntil.clear(); }

private:
  std::vector<Errand> All() const;

  std::unordered_map<Ref<SceneObject>, double> putOffUntil;
};

}  // namespace Radez::QV::Roads
