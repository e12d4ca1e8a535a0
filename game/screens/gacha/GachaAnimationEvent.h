#pragma once
// What holds the presentation of a draw together: clips, screens, views and effects tell each other by the scene's broker.
#include "game/foundation/QVEvent.h"
#include "game/screens/gacha/GachaRewardModels.h"

namespace Radez::QV::UI {

namespace GachaAnimationEvent {

// --- The animation ---
struct TapEnable : QVEvent<TapEnable> {};
struct OnTap : QVEvent<OnTap> {};
struct SmashStart : QVEvent<SmashStart, int> {
  PARAMETERS(SmashCount)
};
struct HeroStart : QVEvent<HeroStart> {};
struct PlaySE : QVEvent<PlaySE, std::string> {
  PARAMETERS(CueName)
};
struct ToResult : QVEvent<ToResult> {};
struct OnStartWhiteOut : QVEvent<OnStartWhiteOut> {};

// --- The results ---
struct OnStartWhiteIn : QVEvent<OnStartWhiteIn> {};
struct OnSkip : QVEvent<OnSkip, bool> {
  PARAMETERS(ForceSkip)  // also what has only just begun
};
struct OnEndGachaAnimation : QVEvent<OnEndGachaAnimation> {};
struct OnDeleteAllModel : QVEvent<OnDeleteAllModel> {};

// --- One reward in the limelight ---
struct OnActiveModel : QVEvent<OnActiveModel, GachaRewardPtr, bool> {
  PARAMETERS(Model, IsActive)
};
struct OnStartAppeal : QVEvent<OnStartAppeal, std::shared_ptr<const HeroRewardModel>, bool, bool> {
  PARAMETERS(Model, UseCharacterAppealStart, UseCamraAppealStart)
};
struct OnSkipAppeal : QVEvent<OnSkipAppeal, std::shared_ptr<const HeroRewardModel>> {
  PARAMETERS(Model)
};
struct OnStartSpawn : QVEvent<OnStartSpawn, std::shared_ptr<const EquipRewardModel>> {
  PARAMETERS(Model)
};
struct PlayVoice : QVEvent<PlayVoice> {};
struct TextEffect : QVEvent<TextEffect, bool> {
  PARAMETERS(IsActive)
};
struct FlashRootEnable : QVEvent<FlashRootEnable, bool> {
  PARAMETERS(IsEnabled)
};
struct AmbientFlashEffect : QVEvent<AmbientFlashEffect, bool> {
  PARAMETERS(IsActive)
};
struct AwakeEffect : QVEvent<AwakeEffect> {};
struct OnNeutralCamera : QVEvent<OnNeutralCamera> {};

}  // namespace GachaAnimationEvent

template <class Message>
auto OnScene() {
  return Postman::SceneBroker().Receive<Message>();
}

// Stands beside an animator, whose clips call it by these names.
class GachaAnimationTrigger : public Engine::Component {
  FIELDS(GachaAnimationTrigger)

public:
  void BlackOutStart(int index);
  void BlackOutEnd(int index);
  void TapEnable() { GachaAnimationEvent::TapEnable::Get().PublishScene(); }
  void ToResult() { GachaAnimationEvent::ToResult::Get().PublishScene(); }
  void PlaySE(const std::string& cueName) { GachaAnimationEvent::PlaySE::Get(cueName).PublishScene(); }
  void TextEffect() { GachaAnimationEvent::TextEffect::Get(true).PublishScene(); }
  void SmashStart(int smashCount) { GachaAnimationEvent::SmashStart::Get(smashCount).PublishScene(); }
  void HeroStart() { GachaAnimationEvent::HeroStart::Get().PublishScene(); }
};

// Shows the one of its children that a number of the animator above it names: so one clip serves all colours.
class PatternSwitch : public Engine::Component {
  FIELDS(PatternSwitch, (std::string, parameter), (int, first))  // the number of the first child

public:
  void OnLateFrame() override;
};

}  // namespace Radez::QV::UI
