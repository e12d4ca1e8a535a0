#pragma once
#include "engine/core/Transform.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "game/ui/TabGroup.h"

namespace Radez::QV::UI {

// A lit corner of the world behind the interface: shapes that dance, a fire to light and to put out, and somebody to greet.
class WorldPage : public TabView {
  FIELDS(WorldPage, (Ref<Engine::SceneObject>, corner), (Ref<Engine::Graphic>, backdrop), (Ref<Engine::Transform>, carousel),
         (std::vector<Ref<Engine::Transform>>, dancers), (Ref<Engine::ParticleSystem>, fire), (Ref<Engine::Light>, sun),
         (Ref<Engine::Slider>, brightness), (Ref<Engine::Toggle>, fireToggle), (Ref<Engine::TextField>, nameField),
         (Ref<Engine::Label>, greeting))

public:
  void OnOpen() override;
  void OnClose() override;
};

}  // namespace Radez::QV::UI
