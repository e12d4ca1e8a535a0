#include "engine/maths/Ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Engine {

namespace {

// In the order of their numbers; each has an In, an Out and an InOut form.
enum class Family { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Elastic, Back, Bounce };
enum class Form { In, Out, InOut };

double OutBounce(double t) {
  constexpr double strength = 7.5625;
  if (t < 1 / 2.75) return strength * t * t;
  // Each hop is lower than the one before: its middle, and how near to the end it stays.
  const auto hop = [t](double middle, double lowest) { return strength * (t - middle / 2.75) * (t - middle / 2.75) + lowest; };
  if (t < 2 / 2.75) return hop(1.5, 0.75);
  if (t < 2.5 / 2.75) return hop(2.25, 0.9375);
  return hop(2.625, 0.984375);
}

double In(Family family, double t, double overshoot, double period) {
  switch (family) {
    case Family::Sine: return 1 - std::cos(t * std::numbers::pi / 2);
    case Family::Quad: return t * t;
    case Family::Cubic: return t * t * t;
    case Family::Quart: return t * t * t * t;
    case Family::Quint: return t * t * t * t * t;
    case Family::Expo: return std::exp2(10 * (t - 1));
    case Family::Circ: return 1 - std::sqrt(std::max(0.0, 1 - t * t));
    case Family::Elastic: return std::exp2(10 * (t - 1)) * std::cos((t - 1) * 2 * std::numbers::pi / period);
    case Family::Back: return t * t * ((overshoot + 1) * t - overshoot);
    case Family::Bounce: return 1 - OutBounce(1 - t);
  }
  return t;
}

double Shaped(Family family, Form form, double t, double overshoot, double period) {
  switch (form) {
    case Form::In: return In(family, t, overshoot, period);
    case Form::Out: return 1 - In(family, 1 - t, overshoot, period);
    case Form::InOut: break;
  }
  // Two halves with little room each: Back leans out further to be seen.
  overshoot *= 1.525;
  return t < 0.5 ? In(family, 2 * t, overshoot, period) / 2 : 1 - In(family, 2 - 2 * t, overshoot, period) / 2;
}

}  // namespace

float Evaluate(Ease ease, double elapsed, double duration, double overshoot, double period) {
  if (duration <= 0) return 1;
  const double t = elapsed / duration;
  if (t == 0 || t == 1 || ease == Ease::Linear || ease == Ease::Flash) return static_cast<float>(t);
  // The other flash forms run like Quad.
  if (ease >= Ease::InFlash && ease <= Ease::InOutFlash) {
    ease = static_cast<Ease>(static_cast<int>(ease) - static_cast<int>(Ease::InFlash) + static_cast<int>(Ease::InQuad));
  }
  if (ease < Ease::InSine || ease > Ease::InOutBounce) ease = DefaultEase;

  const int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
  const auto form = static_cast<Form>(index % 3);
  const double swing = period > 0 ? period / duration : form == Form::InOut ? 0.45 : 0.3;
  return static_cast<float>(Shaped(static_cast<Family>(index / 3), form, t, overshoot, swing));
}

}  // namespace Engine
