/*
 * Draws a person's looks from his numbers alone, so that the same numbers give the same looks each
 * time. LooksOf asks Mixed a numbered question for a trait, and the remainder picks from a list or
 * an enum.
 */
#include "tools/art/Looks.h"

#include <array>

#include "tools/drawing/Drawing.h"

namespace Radez::QV::Tools {
namespace {

// Numbers that follow each other give picks that have nothing in common.
std::uint32_t Mixed(std::uint32_t number, std::uint32_t question) {
  std::uint32_t mixed = number * 0x9E3779B9u + question * 0x85EBCA6Bu;
  mixed = (mixed ^ (mixed >> 15)) * 0x2C1B3C6Du;
  mixed = (mixed ^ (mixed >> 12)) * 0x297A2D39u;
  return mixed ^ (mixed >> 15);
}

template <std::size_t count>
Colour Pick(const std::array<const char*, count>& colours, std::uint32_t number) {
  return *Colour::FromHex(colours[number % count]);
}

constexpr std::array skins{"#ffe3cf", "#fbd3b6", "#f2c19c", "#e0a67c", "#b97d56", "#8a5a3c"};
constexpr std::array hairs{"#3a2a3f", "#6b3f2a", "#b8672f", "#e8b64c", "#f3e3b5", "#d8dbe8", "#e86a7c",
                           "#b14a5e", "#7a5cc9", "#4b7fd6", "#56b7c4", "#5fae6a", "#f09a5b", "#f2a7cf"};
constexpr std::array eyeColours{"#3f7fd0", "#3fa36b", "#a8602f", "#8a55c9", "#c9463f", "#d08a2a", "#2fa3a8"};

}  // namespace

Looks LooksOf(std::uint32_t person, bool isWoman, std::uint32_t skinCode) {
  const auto pick = [person](std::uint32_t question, std::uint32_t count) { return Mixed(person, question) % count; };
  // The counts must fit the lists and enums: 7 eye colours, 4 fringes, 9 ornaments. Taking 9 down
  // to 6 makes the first three skins twice as likely as the others. Neighbours' hairs lie 4 to 6
  // places apart among 14, so they differ.
  Looks looks{.skin = Pick(skins, pick(1, 9) % 6),
              .hair = Pick(hairs, person * 5 + pick(2, 2)),  // neighbours in a list never have the same
              .eyes = Pick(eyeColours, pick(3, 7)),
              .costume = ColourOf(person + skinCode * 9, 0.55f, 0.8f),
              .trim = ColourOf(person + skinCode * 9 + 5, 0.25f, 1),
              .hairStyle = Looks::Hair::Short,
              .fringe = static_cast<Looks::Fringe>(pick(5, 4)),
              .ornament = static_cast<Looks::Ornament>(pick(6, 9)),
              .isWoman = isWoman};
  using enum Looks::Hair;
  constexpr std::array womens{Bob, Long, TwinTails, PonyTail, Bun, Curls, Long}, mens{Short, Spiky, Short, PonyTail, Spiky, Curls, Short};
  // Both lists need the same length, or the choice between them has no common type.
  looks.hairStyle = (looks.isWoman ? womens : mens)[(person + pick(4, 2)) % 7];
  return looks;
}

}  // namespace Radez::QV::Tools
