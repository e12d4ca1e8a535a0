#pragma once
#include "driver/Sight.h"
#include "driver/roaming/Dice.h"

namespace Radez::QV::Roads {

// What a roamer learns of the game: which touch leads from where to where. Chance alone would keep him in the entrance halls, so again and
// again he picks a place that he hardly knows, goes there, and tries what he has seldom tried.
class Wayfinder {
public:
  // One of the targets, of which there must be some.
  const Sight::Target& Choose(const std::string& place, const std::vector<Sight::Target>& targets, Dice& dice);

private:
  struct Place {
    int Choices = 0, TimesAGoal = 0;
    std::map<std::string, int> Touches;
    std::map<std::string, std::map<std::string, int>> Ways;  // to other places: how often each target led there
  };

  void PickGoal(Dice& dice);
  std::string NextTowardsGoal(const std::string& from) const;  // a target; none when he is there, or knows no way

  std::map<std::string, Place> places;
  std::string lastPlace, lastTarget, goal;
  int choicesLeft = 0;  // for this goal
  bool hasArrived = false;
};

}  // namespace Radez::QV::Roads
