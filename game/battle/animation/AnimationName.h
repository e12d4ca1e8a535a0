#pragma once
// What a battle character can be seen doing, and the questions that the rules ask about it many times a frame.
#include <cstdint>
#include <string_view>

#include "engine/core/Fields.h"

namespace Radez::QV {

// Travels as its byte.
// clang-format off
enum class AnimationName : std::uint8_t {
  Move, Dodge, AttackMove,
  Combination1, Combination2, Combination3, Combination4, Combination5,
  Combination6, Combination7, Combination8, Combination9, Combination10,
  ActiveSkillStart1, ActiveSkillLoop1, ActiveSkillEnd1,
  ActiveSkillStart2, ActiveSkillLoop2, ActiveSkillEnd2,
  ActiveSkillStart3, ActiveSkillLoop3, ActiveSkillEnd3,
  ActiveSkillStart4, ActiveSkillLoop4, ActiveSkillEnd4,
  ActiveSkillStart5, ActiveSkillLoop5, ActiveSkillEnd5,
  ActiveSkillStart6, ActiveSkillLoop6, ActiveSkillEnd6,
  ActiveSkillStart7, ActiveSkillLoop7, ActiveSkillEnd7,
  ActiveSkillStart8, ActiveSkillLoop8, ActiveSkillEnd8,
  ActiveSkillStart9, ActiveSkillLoop9, ActiveSkillEnd9,
  ActiveSkillStart10, ActiveSkillLoop10, ActiveSkillEnd10,
  DamageStart, DamageMiddle, DamageEnd,
  KnockUpStart, KnockUpLoop, KnockUpEnd,
  DownStart, DownLoop, DownEnd,
  MemberChangeIn, MemberChangeOut,
  JumpStart, JumpUp, JumpTop, JumpDown, JumpEnd,
  TutorialBattleStart,
  FlickAttack0, FlickAttack1, FlickAttack2, FlickAttack3, FlickAttack4, FlickAttack5, FlickAttack6, FlickAttack7,
};
// clang-format on

inline constexpr int AnimationNameCount = static_cast<int>(AnimationName::FlickAttack7) + 1;
inline constexpr int CombinationCount = 10, ActiveSkillSlotCount = 10, FlickAttackCount = 8;

// The name that stands so many places after another.
constexpr AnimationName operator+(AnimationName first, int places) { return static_cast<AnimationName>(static_cast<int>(first) + places); }
constexpr int operator-(AnimationName name, AnimationName first) { return static_cast<int>(name) - static_cast<int>(first); }

namespace ExtensionMethods {

constexpr bool IsCombination(AnimationName name) { return name >= AnimationName::Combination1 && name <= AnimationName::Combination10; }
constexpr bool IsAttackMove(AnimationName name) { return name == AnimationName::AttackMove; }
constexpr bool IsFlickAttack(AnimationName name) { return name >= AnimationName::FlickAttack0 && name <= AnimationName::FlickAttack7; }
constexpr bool IsActiveSkill(AnimationName name) {
  return name >= AnimationName::ActiveSkillStart1 && name <= AnimationName::ActiveSkillEnd10;
}
constexpr bool IsAttack(AnimationName name) {
  return IsCombination(name) || IsAttackMove(name) || IsFlickAttack(name) || IsActiveSkill(name);
}
// A flinch or a flight; lying on the ground is neither.
constexpr bool IsDamage(AnimationName name) { return name >= AnimationName::DamageStart && name <= AnimationName::KnockUpEnd; }
constexpr bool IsSmash(AnimationName name) { return name >= AnimationName::KnockUpStart && name <= AnimationName::KnockUpEnd; }
constexpr bool IsDown(AnimationName name) { return name >= AnimationName::DownStart && name <= AnimationName::DownEnd; }
// Whether a copy follows the place that its owner streams. Blows and reactions move it by themselves.
constexpr bool CanSync(AnimationName name) { return !IsAttack(name) && !IsDamage(name); }
constexpr bool CanAttack(AnimationName name) { return name == AnimationName::Move; }
constexpr bool CanMove(AnimationName name) { return name == AnimationName::Move; }

// The animator's state that plays it: "Attack3" for Combination3, else its own name. Empty, and 0, for MemberChangeOut and for a number
// that names nothing.
std::string_view ToStateName(AnimationName name);
std::int32_t ToStateNameHash(AnimationName name);

// The clips of the base controller that make room for a character's own skills, by slot.
inline constexpr std::string_view ActiveSkillStartClipFormat = "active_skill_start_{0}";
inline constexpr std::string_view ActiveSkillLoopClipFormat = "active_skill_loop_{0}";
inline constexpr std::string_view ActiveSkillEndClipFormat = "active_skill_end_{0}";

}  // namespace ExtensionMethods

// Found from anywhere by their argument: `IsAttack(animation)`.
using ExtensionMethods::CanSync, ExtensionMethods::IsActiveSkill, ExtensionMethods::IsAttack, ExtensionMethods::IsAttackMove,
    ExtensionMethods::IsCombination, ExtensionMethods::IsDamage, ExtensionMethods::IsDown, ExtensionMethods::IsFlickAttack,
    ExtensionMethods::IsSmash, ExtensionMethods::ToStateName, ExtensionMethods::ToStateNameHash;

}  // namespace Radez::QV
