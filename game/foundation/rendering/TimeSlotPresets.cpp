/*
 * Applies the looks that belong to a time of day: objects, fog, light probes and material values.
 * The switch looks up the current slot every frame. Fog is set at the start or once at the end
 * phase of a battle, while probe and material presets act when they are called.
 */
#include "game/foundation/rendering/TimeSlotPresets.h"

#include "game/foundation/events/Battle.h"

namespace Radez::QV::TimeSlots {

REGISTER(TimeSlotSwitch)
REGISTER(FogPreset)
REGISTER(FogPresetObserver)
REGISTER(LightProbePreset)
REGISTER(LightProbePresetObserver)
REGISTER(MaterialPreset)
REGISTER(MaterialPresetObserver)

void TimeSlotSwitch::OnFrame() {
  const auto& slot = TimeSlotManager::CurrentSlot();
  // With slot 2 only the third object is active. Without a slot it is the first.
  for (int id = 0; id < std::ssize(objects); ++id) objects[id]->SetActive(id == (slot ? slot->id : 0));
}

namespace {

void SetBlock(const Engine::Component& owner, const Engine::PropertyBlock& block) {
  if (const auto renderer = owner.GetComponentInChildren<Engine::Renderer>(Engine::IncludeInactive)) renderer->SetPropertyBlock(block);
}

}  // namespace

void FogData::Apply() const {
  // Fog that does not override leaves the scene's own as it is.
  if (!isOverridden) return;
  Engine::SceneFog::Current() = {
      .Enabled = fogEnabled, .Colour = fogColor, .Start = fogStartDistance, .End = fogEndDistance, .Mode = Engine::FogMode::Linear};
}

void FogPreset::OnStarted() {
  if (applyOnStart) return fogData.Apply();
  Postman::SceneBroker().Receive<Events::Battle::CompleteBattleFinishPhaseA>().First().Subscribe([this] { fogData.Apply(); }).AddTo(this);
}

void ProbesData::ApplyProbes() const {
  const auto& current = Engine::LightProbes::Current();
  // The coefficients must fit the current probes exactly: for 10 probes, 10 times the number that
  // one probe has. Otherwise nothing changes.
  if (positions.empty() || !current || current->Positions().size() * Engine::LightProbes::CoefficientsPerProbe != coefficients.size())
    return;
  current->SetCoefficients(coefficients);
}

void MaterialPreset::Property::SetIntoBlock(Engine::PropertyBlock& block) const {
  const std::int32_t id = Engine::NameId(name);
  switch (type) {
    case PropertyType::Color: return block.SetColor(id, colorValue);
    case PropertyType::Vector: return block.SetVector(id, vectorValue);
    case PropertyType::Float:
    case PropertyType::Range: return block.SetFloat(id, floatValue);
    case PropertyType::Texture:
      block.SetTexture(id, textureValue);
      // For a texture the vector goes under a second name: "_MainTex" gets its own in
      // "_MainTex_ST".
      block.SetVector(Engine::NameId(name + "_ST"), vectorValue);  // its scale and offset
  }
}

void MaterialPreset::ApplyTimeSlot() {
  // Starts empty, so the renderer receives the values of this preset alone.
  Engine::PropertyBlock block;
  for (const Property& property : properties) property.SetIntoBlock(block);
  SetBlock(*this, block);
}

// An empty block takes the place of the preset's values.
void MaterialPresetObserver::ResetTimeSlot() { SetBlock(*this, {}); }

}  // namespace Radez::QV::TimeSlots
