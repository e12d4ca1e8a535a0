#pragma once
// The skills of the hero who is out: a button for each, and the name of the one that he casts.
#include "engine/ui/controls/Button.h"
#include "game/battle/hud/HudParts.h"
#include "game/battle/skills/Fwd.h"
#include "game/foundation/tweening/TweenGroup.h"
#include "game/ui/GaugeUI.h"

namespace Radez::QV::UI {
struct PressedScaleTweenSetting;
}

namespace Radez::QV::Battle::UI {

// A shade lies over it while the skill charges, and it shines when that is ready.
class ActiveSkillButtonController : public PoolableHudPart {
public:
  struct Images {
    FIELDS(Images, (Ref<Engine::RawImage>, background), (Ref<Engine::RawImage>, frame), (Ref<Engine::RawImage>, icon))
    void Apply(const CharacterEntity& entity, const ActiveSkill& skill) const;
    void ChangeColorBackgroundAndIcon(const Colour& colour) const;
  };

private:
  FIELDS(ActiveSkillButtonController, (Ref<QV::UI::ImageToGaugeUI>, coolTimeGauge), (Images, buttonImages),
         (Ref<SceneObject>, interactableEffect))

public:
  void OnCreated() override;
  // The slots count from 1.
  void Initialize(const Ref<Actor>& actor, const PartyMember& member, std::int32_t index);
  void SetInteractable(bool value);  // off, it stays dark however charged the skill is
  const Ref<Engine::Button>& CachedButton() const { return button; }

private:
  void ApplyScaleTween(const QV::UI::PressedScaleTweenSetting& setting);
  void Refresh();
  const Colour& TintFor(bool isOn) const { return isOn ? button->Colors().normal : button->Colors().disabled; }

  Ref<Engine::Button> button;
  ActorSkillPtr skills;
  std::int32_t skillId = 0;
  bool isInteractable = true, couldCast = true;
  Engine::Tween press;
};

// The row of the buttons. It is built anew for each hero who comes out.
class ActiveSkillButtonSpawner : public Engine::Component {
  FIELDS(ActiveSkillButtonSpawner, (Ref<ActiveSkillButtonController>, controller))

public:
  void OnCreated() override;

private:
  void Setup(const Ref<Actor>& player);
  void Create(const Ref<Actor>& player, const PartyMember& member);

  HudPools pools;
};

class SkillNameController : public Engine::Component {
  FIELDS(SkillNameController, (Ref<Engine::Label>, text), (Ref<TweenGroup>, tweenGroup))

public:
  void OnCreated() override;

private:
  void Show(const ActiveSkillPtr& skill);

  SubscriptionSlot showing;
};

}  // namespace Radez::QV::Battle::UI
