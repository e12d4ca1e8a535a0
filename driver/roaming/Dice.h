#pragma once
#include <random>
#include <vector>

namespace Radez::QV::Roads {

// A roamer's own chance, apart from the game's luck: the same seed gives the same throws.
class Dice {
public:
  explicit Dice(std::uint32_t seed) : chance(seed) {}

  int Between(int least, int most) { return std::uniform_int_distribution(least, most)(chance); }
  bool OneIn(int times) { return Between(1, times) == 1; }
  template <class List>
  const auto& OneOf(const List& list) {
    return list[Between(0, static_cast<int>(std::size(list)) - 1)];
  }
  // A place in the list; a greater share comes oftener.
  std::size_t Draw(const std::vector<double>& shares) {
    return std::discrete_distribution<std::size_t>(shares.begin(), shares.end())(chance);
  }

private:
  std::mt19937 chance;
};

}  // namespace Radez::QV::Roads
