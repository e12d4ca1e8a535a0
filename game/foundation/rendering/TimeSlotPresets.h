#pragma once
// What the time of day changes in a scene: its fog, its measured light, the looks of a surface. Each preset belongs to one time, its
// observer has what holds at any other.
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "game/foundation/rendering/TimeSlots.h"

namespace Radez::QV::TimeSlots {

// --- Whole objects: a sky, a sea of clouds ---
// Has one of its objects active, the one at the place of the time's id. It may stay while scenes come and go, each with its own time.
class TimeSlotSwitch : public Engine::Component {
  FIELDS(TimeSlotSwitch, (std::vector<Ref<SceneObject>>, objects))

public:
  void OnFrame() override;
};

// --- Fog ---
struct FogData {
  FIELDS(FogData, (bool, isOverridden), (bool, fogEnabled), (Colour, fogColor, Colour::Grey), (float, fogStartDistance),
         (float, fogEndDistance, 300))

  void Apply() const;  // nothing unless overridden
};

class FogPreset : public Engine::Component {
  FIELDS(FogPreset, (std::int32_t, timeSlotID), (FogData, fogData), (bool, applyOnStart))

public:
  // Acts by itself as well: at its start, or when the last blow of a battle has fallen.
  void OnStarted() override;
  std::int32_t TimeSlotID() const { return timeSlotID; }
  void ApplyTimeSlot() { fogData.Apply(); }
};
class FogPresetObserver : public TimeSlotObserver<FogPreset> {
  FIELDS(FogPresetObserver, (FogData, defaultFogData))

protected:
  void ResetTimeSlot() override { defaultFogData.Apply(); }
};

// --- Measured light ---
struct ProbesData {
  // 27 numbers a probe: nine for red, then green, then blue.
  FIELDS(ProbesData, (std::vector<vec3>, positions), (std::vector<float>, coefficients))

  void ApplyProbes() const;  // nothing when it is empty, or when the scene has another number of probes
};

class LightProbePreset : public Engine::Component {
  FIELDS(LightProbePreset, (std::int32_t, timeSlotID), (ProbesData, probesData))

public:
  std::int32_t TimeSlotID() const { return timeSlotID; }
  void ApplyTimeSlot() { probesData.ApplyProbes(); }
};
class LightProbePresetObserver : public TimeSlotObserver<LightProbePreset> {
  FIELDS(LightProbePresetObserver, (ProbesData, defaultProbesData))

protected:
  void ResetTimeSlot() override { defaultProbesData.ApplyProbes(); }
};

// --- Surfaces: the first renderer on the object or below it ---
class MaterialPreset : public Engine::Component {
public:
  enum class PropertyType : std::int32_t { Color, Vector, Float, Range, Texture };
  struct Property {
    FIELDS(Property, (std::string, name), (PropertyType, type), (Colour, colorValue), (Engine::vec4, vectorValue), (float, floatValue),
           (Ref<Engine::Texture>, textureValue))

    void SetIntoBlock(Engine::PropertyBlock& block) const;
  };

private:
  FIELDS(MaterialPreset, (std::int32_t, timeSlotID), (std::vector<Property>, properties))

public:
  std::int32_t TimeSlotID() const { return timeSlotID; }
  void ApplyTimeSlot();
};
ENUM_NAMES(MaterialPreset::PropertyType, Color, Vector, Float, Range, Texture)
class MaterialPresetObserver : public TimeSlotObserver<MaterialPreset> {
  FIELDS(MaterialPresetObserver)

protected:
  void ResetTimeSlot() override;
};

}  // namespace Radez::QV::TimeSlots
