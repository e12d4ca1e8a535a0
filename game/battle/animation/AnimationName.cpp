/*
 * Turns an AnimationName into the name of its animator state, or the hash of that name, by using
 * its number as an index into two parallel tables. The strings must therefore stand in the exact
 * order of the enum. An entry missing at the end still compiles and leaves an empty name.
 */
#include "game/battle/animation/AnimationName.h"

#include "engine/core/NameId.h"

namespace Radez::QV::ExtensionMethods {
namespace {

// clang-format off
constexpr std::array<std::string_view, AnimationNameCount> stateNames{
    "Move", "Dodge", "AttackMove",
    "Attack1", "Attack2", "Attack3", "Attack4", "Attack5", "Attack6", "Attack7", "Attack8", "Attack9", "Attack10",
    "ActiveSkillStart1", "ActiveSkillLoop1", "ActiveSkillEnd1",
    "ActiveSkillStart2", "ActiveSkillLoop2", "ActiveSkillEnd2",
    "ActiveSkillStart3", "ActiveSkillLoop3", "ActiveSkillEnd3",
    "ActiveSkillStart4", "ActiveSkillLoop4", "ActiveSkillEnd4",
    "ActiveSkillStart5", "ActiveSkillLoop5", "ActiveSkillEnd5",
    "ActiveSkillStart6", "ActiveSkillLoop6", "ActiveSkillEnd6",
    "ActiveSkillStart7", "ActiveSkillLoop7", "ActiveSkillEnd7",
    "ActiveSkillStart8", "ActiveSkillLoop8", "ActiveSkillEnd8",
    "ActiveSkillStart9", "ActiveSkillLoop9", "ActiveSkillEnd9",
    "ActiveSkillStart10", "ActiveSkillLoop10", "ActiveSkillEnd10",
    "DamageStart", "DamageMiddle", "DamageEnd",
    "KnockUpStart", "KnockUpLoop", "KnockUpEnd",
    "DownStart", "DownLoop", "DownEnd",
    "MemberChangeIn", "",
    "JumpStart", "JumpUp", "JumpTop", "JumpDown", "JumpEnd",
    "TutorialBattleStart",
    "FlickAttack0", "FlickAttack1", "FlickAttack2", "FlickAttack3", "FlickAttack4", "FlickAttack5", "FlickAttack6", "FlickAttack7",
};
// clang-format on

constexpr auto stateNameHashes = [] {
  // Filled at compile time from the names above, so the two tables cannot drift apart.
  std::array<std::int32_t, AnimationNameCount> hashes{};
  std::ranges::transform(stateNames, hashes.begin(), Engine::NameId);
  return hashes;
}();

}  // namespace

std::string_view ToStateName(AnimationName name) {
  const auto index = static_cast<std::size_t>(name);
  // Combination3 has the number 5, and the string at index 5 is "Attack3".
  return index < stateNames.size() ? stateNames[index] : "";
}

std::int32_t ToStateNameHash(AnimationName name) {
  const auto index = static_cast<std::size_t>(name);
  // A number beyond the table, which a byte can hold, gives 0 instead of reading past the end.
  return index < stateNameHashes.size() ? stateNameHashes[index] : 0;
}

}  // namespace Radez::QV::ExtensionMethods
