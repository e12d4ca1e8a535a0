/*
 * Leads from a preset's name to its text style. An asset holds the list of pairs, a component
 * searches it and keeps the answers in a map, and the constants spell the names for callers. The
 * component has to be created before Instance() can give it, and needs its referenceData before it
 * is asked for a name that is not in the map yet.
 */
#pragma once
// Styles of letters by name, for a label that changes its looks with what it says:
//
//   status->SetStyle(MaterialPresetAccessor::Instance()->FindPreset(MaterialPresetNames::MainFontSDFRoomReadyStatus1));
#include <map>

#include "engine/ui/Label.h"
#include "game/ui/Present.h"

namespace Radez::QV::UI {

namespace MaterialPresetNames {
// The search compares whole strings, so these have to match the names in the asset to the letter,
// spaces included. One that differs gives an empty style, not an error.
inline constexpr std::string_view MainFontSDFButtonText = "MainFont SDF ButtonText";
inline constexpr std::string_view MainFontSDFIconValue = "MainFont SDF IconValue";
inline constexpr std::string_view MainFontSDFOutline = "MainFont SDF Outline";
inline constexpr std::string_view MainFontSDFPopupTitle = "MainFont SDF PopupTitle";
inline constexpr std::string_view MainFontSDFQuestStatusClear = "MainFont SDF QuestStatusClear";
inline constexpr std::string_view MainFontSDFQuestStatusComplete = "MainFont SDF QuestStatusComplete";
inline constexpr std::string_view MainFontSDFQuestStatusNew = "MainFont SDF QuestStatusNew";
inline constexpr std::string_view MainFontSDFQuestTitle = "MainFont SDF QuestTitle";
// The name has a space before its number, which the constant's own name does not show.
inline constexpr std::string_view MainFontSDFRoomReadyStatus1 = "MainFont SDF RoomReadyStatus 1";
inline constexpr std::string_view MainFontSDFRoomReadyStatus2 = "MainFont SDF RoomReadyStatus 2";
inline constexpr std::string_view MainFontSDFWhiteOutline = "MainFont SDF WhiteOutline";
inline constexpr std::string_view NumberFontSDF001Outline = "NumberFont SDF 001 Outline";
inline constexpr std::string_view NumberFontSDF001WhiteOutline = "NumberFont SDF 001 WhiteOutline";
inline constexpr std::string_view NumberFontSDF001 = "NumberFont SDF 001";
}  // namespace MaterialPresetNames

class MaterialPresetReferenceData : public Engine::Asset {
public:
  struct Preset {
    FIELDS(Preset, (std::string, name), (Ref<Engine::TextStyle>, style))
  };
  FIELDS(MaterialPresetReferenceData, (std::vector<Preset>, materialPresets))

  const std::vector<Preset>& Presets() const { return materialPresets; }
};

class MaterialPresetAccessor : public Engine::Component {
  FIELDS(MaterialPresetAccessor, (Ref<MaterialPresetReferenceData>, referenceData))

public:
  static const Ref<MaterialPresetAccessor>& Instance() { return Present<MaterialPresetAccessor>(); }  // the newest, or none
  void OnCreated() override { Present<MaterialPresetAccessor>() = this; }

  // The first of that name, or none.
  Ref<Engine::TextStyle> FindPreset(std::string_view name);

private:
  // With std::less<> a string_view can be looked up without making a string of it; one is made
  // only when a new name is stored.
  std::map<std::string, Ref<Engine::TextStyle>, std::less<>> cachedPresets;
};

}  // namespace Radez::QV::UI
