#pragma once
// Tasks that the player sees or hears. Each of their texts is a term of the game's texts, or else stands as it is.
#include "game/ui/toast/ToastMessages.h"
#include "game/world/triggers/Trigger.h"

namespace Engine {
class DataFile;
}

namespace Radez::QV::Maps::Gimmicks::Triggers {

class PlaySound : public Task {
  FIELDS(PlaySound, (Ref<Engine::DataFile>, acbData),  // for a sheet that is not loaded anyway
         (std::string, cueSheetName), (std::string, cueName))
  void Initialize(const Owner& owner) override;
  void Execute(const Condition&) override;
};

// --- The camera ---

class SetCameraman : public Task {
  FIELDS(SetCameraman, (float, pitch), (float, yaw), (float, addRigPitch), (float, addRigYaw), (float, distance),
         (bool, isYawTrackingEnabled, true), (bool, isDollyTrackingEnabled, true), (float, minDollyDistance, 25),
         (float, maxDollyDistance, 35), (float, yawLimit))
  void Execute(const Condition&) override;
};

// Back to the view of the player's start.
class SetDefaultCameraman : public Task {
  FIELDS(SetDefaultCameraman, (std::int32_t, playerID))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

// --- The tutorial ---

// A message of the scene as it is, for what lies over the tutorial's battle.
enum class TutorialEventType : std::int32_t { ShowSkipButton, EnableActiveSkillButton, ShowTapGuide, HideTapGuide };
ENUM_NAMES(TutorialEventType, ShowSkipButton, EnableActiveSkillButton, ShowTapGuide, HideTapGuide)

class PublishTutorialEvent : public Task {
  FIELDS(PublishTutorialEvent, (TutorialEventType, eventType))
  void Execute(const Condition&) override;
};

// --- Words ---

// What a player who knows the quest may be spared.
class HintTask : public Task {
protected:
  FIELDS(HintTask, (Seconds, duration, 4), (bool, showEvenThoughClearedQuest),
         (std::vector<std::uint8_t>, showInDifficulties, 1))  // empty: in all
  virtual void Show() const = 0;

private:
  void Initialize(const Owner& owner) final;
  void Execute(const Condition&) final;
  bool wasCleared = false;
};

// Unless content says otherwise: for two seconds, always.
class ShowBattleToast : public HintTask {
public:
  ShowBattleToast();

private:
  FIELDS(ShowBattleToast, (std::string, message), (Toast::MessageType, messageType, Toast::MessageType::Info))
  void Show() const override;
};

class ShowInstantTalk : public HintTask {
  FIELDS(ShowInstantTalk, (Ref<Engine::Texture>, icon), (std::string, talkerName), (std::string, message))
  void Show() const override;
};

class ShowBuiltinInstantTalk : public HintTask {
  FIELDS(ShowBuiltinInstantTalk, (Toast::TalkerType, talkerType, Toast::TalkerType::Heroine01),
         (Toast::IconType, iconType, Toast::IconType::Default), (std::string, nameKey), (std::string, messageKey))
  void Show() const override;
};

struct TextReplacement {
  FIELDS(TextReplacement, (std::string, From), (std::string, To))
};

// A large banner. {0} and {1} are what the condition has to say; the replacements come after that.
class ShowEffectToast : public Task {
  FIELDS(ShowEffectToast, (std::string, messageFormat), (std::vector<TextReplacement>, replacements), (Toast::EffectType, messageType))

public:
  std::string TextFor(const Condition& condition) const;
  void Execute(const Condition& condition) override;
};

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
