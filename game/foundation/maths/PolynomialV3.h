#pragma once
#include <string>

#include "engine/core/OrderedMap.h"
#include "engine/maths/Vectors.h"

namespace Radez::QV {

// A place as a function of one number, mostly time: the flight from a jump pad. One coefficient for each exponent, which may be negative.
class PolynomialV3 {
public:
  struct Term {
    FIELDS(Term, (std::int32_t, Exponent), (Engine::vec3, Coefficient))

    Engine::vec3 Evaluate(float t) const { return Coefficient * Pow(t, Exponent); }
    std::string ToString(bool withSign = false) const;  // "(1.0, 4.9, 0.0)x^2"; nothing for a zero coefficient
  };

  PolynomialV3& Add(std::int32_t exponent, Engine::vec3 coefficient);
  PolynomialV3& Add(const PolynomialV3& other);
  PolynomialV3& Set(std::int32_t exponent, Engine::vec3 coefficient);
  PolynomialV3& Remove(std::int32_t exponent);
  PolynomialV3& Clear();

  Engine::vec3 GetCoefficient(std::int32_t exponent) const;
  Engine::vec3 Evaluate(float t) const;
  std::string ToString() const;  // the highest exponent first

  std::vector<Term> ToSerializable() const;
  static PolynomialV3 FromSerializable(const std::vector<Term>& terms);  // raises std::invalid_argument when an exponent comes twice

  static float Pow(float baseNumber, std::int32_t exponent);

private:
  Engine::OrderedMap<std::int32_t, Engine::vec3> coefficients;
};

}  // namespace Radez::QV
