/*
 * Holds the scene names as compile-time constants, so that callers share one spelling.
 * SceneRootManager compares the name of a requested scene with SceneControlData and with the
 * scene's root object, so text, data and object have to agree exactly.
 */
#pragma once
#include <string_view>

namespace Radez::QV::SceneManagements {

// The scenes that can be the current one.
namespace SceneNames {
// A change that fails behind the curtain leads here.
inline constexpr std::string_view Title = "TitleScene";
inline constexpr std::string_view TutorialOpeningA = "TutorialOpeningAScene";
inline constexpr std::string_view TutorialOpeningB = "TutorialOpeningBScene";
inline constexpr std::string_view Home = "HomeScene";
inline constexpr std::string_view Quest = "QuestScene";
inline constexpr std::string_view Hero = "HeroScene";
inline constexpr std::string_view Gacha = "GachaScene";
// This name and the next lack the usual ending; lookups need them exactly so.
inline constexpr std::string_view HeroGachaNormal = "HeroGachaNormal";
inline constexpr std::string_view EquipGachaNormal = "EquipGachaNormal";
inline constexpr std::string_view Arena = "ArenaScene";
inline constexpr std::string_view Talk = "TalkScene";
inline constexpr std::string_view Battle = "BattleScene";
}  // namespace SceneNames

// Those that load beside one of them.
namespace AdditiveSceneNames {
inline constexpr std::string_view FixedLight = "FixedLightScene";
inline constexpr std::string_view TimeChangeLight = "TimeChangeLightScene";
}  // namespace AdditiveSceneNames

}  // namespace Radez::QV::SceneManagements
