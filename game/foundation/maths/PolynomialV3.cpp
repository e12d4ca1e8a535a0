/*
 * Stores one vector for each exponent and evaluates, prints and converts the sum of those terms.
 * Changes to coefficients pass through Set, Remove and Clear, and each returns the polynomial so
 * that calls can be chained. A missing exponent reads as zero, so Add needs no special case for a
 * new term. Evaluation and text both go term by term through Term.
 */
#include "game/foundation/maths/PolynomialV3.h"

#include <cmath>
#include <stdexcept>

namespace Radez::QV {

using Engine::vec3;

float PolynomialV3::Pow(float baseNumber, std::int32_t exponent) {
  // Small exponents are multiplied out below. A negative one divides by the base, so it must not
  // be evaluated at 0.
  if (exponent < 0 || exponent > 4) return static_cast<float>(std::pow(static_cast<double>(baseNumber), exponent));
  // Exponent 0 leaves this 1 even for base 0, so the constant term counts at the start of a
  // flight.
  float power = 1;
  for (; exponent > 0; --exponent) power *= baseNumber;
  return power;
}

std::string PolynomialV3::Term::ToString(bool withSign) const {
  if (Engine::Same(Coefficient, vec3(0))) return {};
  const std::string variable = Exponent == 0 ? "" : Exponent == 1 ? "x" : "x^" + std::to_string(Exponent);
  return (withSign ? " + " : "") + Engine::ToText(Coefficient) + variable;
}

// A sum that cancels out stays as a term with a zero coefficient; it disappears from the text but
// not from ToSerializable.
PolynomialV3& PolynomialV3::Add(std::int32_t exponent, vec3 coefficient) { return Set(exponent, GetCoefficient(exponent) + coefficient); }

PolynomialV3& PolynomialV3::Add(const PolynomialV3& other) {
  for (const auto& [exponent, coefficient] : other.coefficients) Add(exponent, coefficient);
  return *this;
}

PolynomialV3& PolynomialV3::Set(std::int32_t exponent, vec3 coefficient) {
  coefficients.Set(exponent, coefficient);
  return *this;
}

PolynomialV3& PolynomialV3::Remove(std::int32_t exponent) {
  coefficients.Remove(exponent);
  return *this;
}

PolynomialV3& PolynomialV3::Clear() {
  coefficients.Clear();
  return *this;
}

vec3 PolynomialV3::GetCoefficient(std::int32_t exponent) const {
  const vec3* coefficient = coefficients.Find(exponent);
  return coefficient ? *coefficient : vec3(0);
}

vec3 PolynomialV3::Evaluate(float t) const {
  vec3 sum(0);
  for (const auto& [exponent, coefficient] : coefficients) sum += Term{exponent, coefficient}.Evaluate(t);
  return sum;
}

std::string PolynomialV3::ToString() const {
  std::vector<Term> terms = ToSerializable();
  std::ranges::sort(terms, std::greater(), &Term::Exponent);
  std::string text;
  // The plus depends on the text so far, not on the position: if the highest term is zero and
  // writes nothing, the next one still begins without a plus.
  for (const Term& term : terms) text += term.ToString(!text.empty());
  return text;
}

std::vector<PolynomialV3::Term> PolynomialV3::ToSerializable() const {
  std::vector<Term> terms;
  for (const auto& [exponent, coefficient] : coefficients) terms.push_back({exponent, coefficient});
  return terms;
}

PolynomialV3 PolynomialV3::FromSerializable(const std::vector<Term>& terms) {
  PolynomialV3 polynomial;
  for (const Term& term : terms) {
    // Checked before Set, which would silently replace the earlier coefficient.
    if (polynomial.coefficients.Has(term.Exponent))
      throw std::invalid_argument("a polynomial has two terms of exponent " + std::to_string(term.Exponent));
    polynomial.Set(term.Exponent, term.Coefficient);
  }
  return polynomial;
}

}  // namespace Radez::QV
