#pragma once
// What the screens of the hero scene tell its line-up and its camera, on the scene's broker. Indexes are slots of the party in focus.
#include "game/battle/display/Fwd.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/foundation/QVEvent.h"
#include "game/screens/party/stage/HeroCamera.h"

namespace Radez::QV::UI {

// How a party stands: gathered behind its leader, or side by side to be edited.
enum class PartyListAlignForm : std::int32_t { Diamond, Linear };

// --- The party in focus ---
struct InsertMannequin : QVEvent<InsertMannequin, int, Models::RowPtr<Models::UserHero>, bool> {
  PARAMETERS(Index, UserHero, IsBonusActive)
};
struct DeleteMannequin : QVEvent<DeleteMannequin, int> {
  PARAMETERS(Index)
};
struct ExchangeMannequin : QVEvent<ExchangeMannequin, int, int> {
  PARAMETERS(Index1, Index2)
};
struct MoveMannequin : QVEvent<MoveMannequin, int, int> {
  PARAMETERS(Previous, Next)
};
struct ElementBonusChange : QVEvent<ElementBonusChange, int, bool> {
  PARAMETERS(Index, IsActive)
};
struct WeaponChange : QVEvent<WeaponChange, int, Models::RowPtr<Models::UserEquip>> {
  PARAMETERS(Index, UserEquip)  // none: the weapon of his job
};
struct OnAppeal : QVEvent<OnAppeal, int> {
  PARAMETERS(Index)
};

// --- All parties ---
// A hero has a new look. The party in focus takes over the character, if he stands in it.
struct EvolveMannequin : QVEvent<EvolveMannequin, Mannequin::MannequinCharacterPtr> {
  PARAMETERS(MannequinCharacter)
};
struct WeaponEvolutionChange : QVEvent<WeaponEvolutionChange, Models::RowPtr<Models::UserEquip>> {
  PARAMETERS(UserEquip)
};
struct ChangeAlign : QVEvent<ChangeAlign, PartyListAlignForm, bool> {
  PARAMETERS(Form, UseMoveTween)
};

// --- The camera ---
struct CameraScreenModeChanged : QVEvent<CameraScreenModeChanged, HeroCamera::ScreenType> {
  PARAMETERS(Type)
};
// Closes in on a place in the world, and hides the line-up but for that character.
struct FocusHero : QVEvent<FocusHero, HeroCamera::HeroFocusType, Mannequin::MannequinCharacterPtr, vec3> {
  PARAMETERS(FocusType, MannequinCharacter, FocusTransform)
};
struct FocusTarget : QVEvent<FocusTarget, HeroCamera::TargetFocusType, vec3> {
  PARAMETERS(FocusType, FocusPosition)
};
struct FocusReset : QVEvent<FocusReset> {};

}  // namespace Radez::QV::UI
