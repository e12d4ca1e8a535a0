/*
 * Builds the row of skill buttons for the hero who is out, and shows the name of a skill when he
 * casts it. The spawner clears and refills the row when the player spawns and at each member
 * change. A button redraws itself in Refresh whenever its cool time reports, and a click publishes
 * the skill as a scene event instead of casting it here. The name display listens to the player's
 * own cast message, apart from the buttons.
 */
#include "game/battle/hud/party/ActiveSkillButtons.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleRecords.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/setup/DataBridge.h"
#include "game/battle/skills/ActiveSkill.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/foundation/events/Battle.h"
#include "game/ui/ButtonEffect.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Battle::UI {

REGISTER(ActiveSkillButtonController)
REGISTER(ActiveSkillButtonSpawner)
REGISTER(SkillNameController)

// --- One button ---

void ActiveSkillButtonController::Images::Apply(const CharacterEntity& entity, const ActiveSkill& skill) const {
  using Names = AssetManagements::AssetNamingConventions;
  const auto show = [](Engine::RawImage& image, const CharacterEntity::Textures& loaded, const std::string& name) {
    // A texture that was not loaded clears the image, so that a pooled button does not keep the
    // picture of another skill.
    const auto found = loaded.find(name);
    image.SetTexture(found == loaded.end() ? nullptr : found->second);
  };
  show(*background, entity.ActiveSkillButtonBackgrounds, Names::ActiveSkillButtonBackGround(skill.IconBg));
  show(*frame, entity.ActiveSkillButtonFrames, Names::ActiveSkillButtonFrame(skill.IconFrame));
  show(*icon, entity.ActiveSkillButtonIcons, Names::ActiveSkillButtonIcon(skill.Icon));
}

void ActiveSkillButtonController::Images::ChangeColorBackgroundAndIcon(const Colour& colour) const {
  background->SetColor(colour);
  icon->SetColor(colour);
}

void ActiveSkillButtonController::OnCreated() {
  button = GetComponent<Engine::Button>();
  if (const auto& scaleTween = BattleAdjusters::Instance()->ActiveSkillButtonEffectSetting->PressedSetting().scaleTween)
    ApplyScaleTween(*scaleTween);
}

void ActiveSkillButtonController::ApplyScaleTween(const QV::UI::PressedScaleTweenSetting& setting) {
  // The setting is captured by value, because the pointer handlers outlive the reference that was
  // passed in.
  const auto scaleTo = [this, setting](float scale) {
    // A quick release would otherwise leave two tweens pulling at the same scale.
    press.Kill();
    return press = Engine::ScaleTo(Transform(), scale, setting.duration);
  };
  button->OnPointerDown().Where([this] { return button->Interactable(); }).Subscribe([=] { scaleTo(setting.to); }).AddTo(this);
  // Unlike the press, the release is not filtered: a button that is switched off while held down
  // must still return to its full size.
  button->OnPointerUp().Subscribe([=] { scaleTo(1).Ease(setting.ease); }).AddTo(this);
}

void ActiveSkillButtonController::Initialize(const Ref<Actor>& actor, const PartyMember& member, std::int32_t index) {
  skills = member.Skill();
  skillId = skills->GetSkillId(index);
  // Starting from true keeps a skill that is ready from the outset silent. One that is still
  // charging sets this to false at its first refresh, and sounds when it is done.
  couldCast = true;
  buttonImages.Apply(*member.Entity(), *skills->GetActiveSkill(skillId));

  skills->GetActiveSkillCoolTime(skillId)
      .TakeUntil(Postman::SceneBroker().Receive<Events::Battle::StartBattleFinishPhaseA>())
      .Subscribe([this] { Refresh(); })
      .AddTo(use);
  // The handler keeps its own copy of the id and slot, taken for this use of the button.
  button->OnClick()
      .Subscribe([actor, skillId = skillId, index] {
        Events::Battle::ActiveSkill::Get(skillId, index).PublishScene();
        Environment::Instance().Records().LogActiveSkill(actor, skillId, index);
      })
      .AddTo(use);
  // Cool-time reports stop when the finish phase begins, so the shine is put out here. Refresh
  // tests for a finished map as well, so a later call does not light it again.
  Moments::Finish().Subscribe([this] { interactableEffect->SetActive(false); }).AddTo(use);
}

void ActiveSkillButtonController::Refresh() {
  const bool canCast = skills->CanCastActiveSkill(skillId), isReady = canCast && isInteractable;
  // The sound belongs to the step from not castable to castable. The exchange stores the new state
  // in every case, so refreshes in between stay quiet.
  if (!std::exchange(couldCast, canCast) && canCast) Media::Play(Media::SystemCueSheets::BattleSheetName, "Ready");
  // The gauge shows what is left: a rate of 0.25 leaves a shade of 0.75.
  coolTimeGauge->SetImmediate(1 - skills->GetCoolTimeRate(skillId));
  coolTimeGauge->Target()->SetEnabled(!canCast && isInteractable);
  button->SetInteractable(isReady);
  buttonImages.ChangeColorBackgroundAndIcon(TintFor(isReady));
  interactableEffect->SetActive(isReady && !BattleManager::Instance()->IsMapFinished().Value());
}

void ActiveSkillButtonController::SetInteractable(bool value) {
  isInteractable = value;
  // The frame is tinted here and not in Refresh, so a charging skill darkens the background and
  // icon but leaves the frame bright. Refresh reads the skills, so Initialize must have run
  // before.
  buttonImages.frame->SetColor(TintFor(value));
  Refresh();
}

// --- The row ---

void ActiveSkillButtonSpawner::OnCreated() {
  Moments::PlayerSpawned().Subscribe([this](const Ref<Actor>& player) { Setup(player); }).AddTo(this);
}

void ActiveSkillButtonSpawner::Setup(const Ref<Actor>& player) {
  // The hero who is already out sends no change message, so his row is built directly.
  Create(player, *Environment::Instance().PartyOf(player)->ActiveMember());
  player->Receive<Events::Battle::MemberChanged>()
      .Subscribe([this, player](const auto& change) { Create(player, *change.Party()->ActiveMember()); })
      .AddTo(this);
}

void ActiveSkillButtonSpawner::Create(const Ref<Actor>& player, const PartyMember& member) {
  for (const auto& button : GetComponentsInChildren<ActiveSkillButtonController>()) button->Remove();
  std::int32_t index = 0;
  for (const ActiveSkillPtr& skill : member.Skill()->ActiveSkills()) {
    // Empty slots count too, though they get no button: with the second of three slots empty, the
    // buttons carry 1 and 3.
    ++index;
    if (skill) pools.Rent(controller, Transform())->Initialize(player, member, index);
  }
}

// --- The name ---

void SkillNameController::OnCreated() {
  Moments::PlayerSpawned()
      .SelectMany([](const Ref<Actor>& player) {
        // The skill is looked up at the moment of the cast, and an id that yields none is dropped
        // by NotNull below.
        return player->Receive<Events::Battle::StartActiveSkill>().Select(
            [player](const auto& cast) { return player->Skill()->GetActiveSkill(cast.SkillId()); });
      })
      .NotNull()
      .Subscribe([this](const ActiveSkillPtr& skill) { Show(skill); })
      .AddTo(this);
}

void SkillNameController::Show(const ActiveSkillPtr& skill) {
  // Ends the wait of the name before, whose last step would otherwise hide this one in the middle
  // of its showing.
  showing.Clear();
  tweenGroup->Host()->SetActive(true);
  tweenGroup->ForceCompleteOutwardTweens(true);
  Write(*text, skill->SkillName);
  tweenGroup->PlayInwardTweens()
      .SelectMany([this] { return tweenGroup->PlayOutwardTweens(); })
      .Subscribe([this] { tweenGroup->Host()->SetActive(false); })
      .AddTo(showing);
}

}  // namespace Radez::QV::Battle::UI
