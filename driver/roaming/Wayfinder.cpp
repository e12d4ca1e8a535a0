/*
 * Chooses which target to touch next, by weighted chance, and learns from the outcome how places
 * connect. Each call to Choose first credits the previous touch with any change of place, then
 * weighs the targets and remembers its own choice for the next call. Every 40 choices PickGoal
 * sets a new goal, and NextTowardsGoal searches the learnt ways for the first touch on the path
 * there. The calls must therefore follow the order of the journey.
 */
#include "driver/roaming/Wayfinder.h"

#include <deque>

namespace Radez::QV::Roads {
namespace {

bool LeadsBack(std::string_view target) { return target.ends_with("backButton") || target.ends_with("closeButton"); }
bool LeadsAway(std::string_view target) {
  return LeadsBack(target) || target.find("headerUI") != std::string_view::npos || target.find("footerUI") != std::string_view::npos;
}

}  // namespace

const Sight::Target& Wayfinder::Choose(const std::string& place, const std::vector<Sight::Target>& targets, Dice& dice) {
  constexpr double appealOfAnExit = 0.15, appealOfTheWay = 6;
  // The touch before this call is taken as the cause of the change. The first call has no last
  // place and learns nothing.
  if (!lastPlace.empty() && place != lastPlace) ++places[lastPlace].Ways[place][lastTarget];
  Place& here = places[place];
  ++here.Choices;
  // The count starts at 0, so the first call picks a goal. It must come after the entry for this
  // place is made, or there would be nothing to pick from.
  if (--choicesLeft <= 0) PickGoal(dice);
  hasArrived = hasArrived || place == goal;

  // The cells of a list share their name, and so their appeal.
  std::map<std::string_view, int> namesakes;
  for (const Sight::Target& target : targets) ++namesakes[target.Name];
  std::vector<double> appeals;
  for (const Sight::Target& target : targets) {
    // Four untouched cells of one name get 1/sqrt(4) = 0.5 each, 2 together, so a long list
    // doesn't drown a single button with 1. A lone target touched three times also falls to 0.5.
    const double familiarity = std::sqrt((1.0 + here.Touches[target.Name]) * namesakes[target.Name]);
    appeals.push_back((LeadsAway(target.Name) ? appealOfAnExit : 1) / familiarity);
  }
  const double together = std::accumulate(appeals.begin(), appeals.end(), 0.0);
  // Where he knows no way on, he goes back. Once he has arrived, he is glad to be led deeper.
  const std::string way = NextTowardsGoal(place);
  const bool isLost = way.empty() && !hasArrived;
  for (std::size_t i = 0; i < targets.size(); ++i) {
    const std::string& name = targets[i].Name;
    // The sum was taken before any weight is raised, so the way gets six times the appeal of the
    // whole screen, shared among its namesakes.
    if (isLost ? LeadsBack(name) : name == way) appeals[i] = together * (hasArrived ? 0.5 : appealOfTheWay) / namesakes[name];
  }

  const Sight::Target& chosen = targets[dice.Draw(appeals)];
  // NextTowardsGoal looks up this count for every target in Ways, so it must be raised before the
  // way is learnt.
  ++here.Touches[chosen.Name];
  lastPlace = place;
  lastTarget = chosen.Name;
  return chosen;
}

void Wayfinder::PickGoal(Dice& dice) {
  constexpr int choicesForAGoal = 40;
  std::vector<double> appeals;
  for (const auto& [name, place] : places) {
    // Where little can be touched he is soon through.
    const auto ownTargets = std::ranges::count_if(place.Touches, [](const auto& each) { return !LeadsAway(each.first); });
    // The count covers names seen, touched or not, because Choose enters each with zero. The 0.1
    // keeps a place with nothing but exits possible. With 8 targets and 5 choices the base is
    // 8.1/10; after one turn as goal it is 8.1/20, and the cube makes that an eighth as likely.
    appeals.push_back(std::pow((0.1 + std::min<double>(ownTargets, 8)) / (5 + place.Choices + 10 * place.TimesAGoal), 3));
  }
  goal = std::next(places.begin(), static_cast<long>(dice.Draw(appeals)))->first;
  ++places.at(goal).TimesAGoal;
  choicesLeft = choicesForAGoal;
  hasArrived = false;
}

std::string Wayfinder::NextTowardsGoal(const std::string& from) const {
  // A breadth-first search: the map marks the places reached and holds the touch at the start that
  // leads to each. When the start is the goal, the loop doesn't run and the answer is empty.
  std::map<std::string, std::string> firstSteps{{from, ""}};
  for (std::deque<std::string> open{from}; !open.empty() && !firstSteps.contains(goal); open.pop_front()) {
    const std::string& at = open.front();
    const Place& place = places.at(at);
    for (const auto& [next, targets] : place.Ways) {
      const auto& [target, times] = *std::ranges::max_element(targets, {}, [](const auto& each) { return each.second; });
      // What led there once in many times was another gesture's doing.
      const bool isReliable = times * 5 >= place.Touches.at(target);
      // With 10 touches, 2 arrivals are enough and 1 is not. The first path to reach a place has
      // the fewest steps, and emplace keeps it. Appending to a deque leaves the reference to its
      // front valid.
      if (isReliable && firstSteps.emplace(next, at == from ? target : firstSteps.at(at)).second) open.push_back(next);
    }
  }
  return firstSteps.contains(goal) ? firstSteps.at(goal) : "";
}

}  // namespace Radez::QV::Roads
