#pragma once
#include <unordered_set>

#include "engine/audio/Audio.h"
#include "engine/ui/Fwd.h"
#include "game/talk/Fwd.h"
#include "game/talk/player/EventHandlers.h"
#include "game/talk/stage/Faces.h"

namespace Radez::QV::Talk {

// Makes happen what a story shows and sounds. What is skipped comes to the same end as if it had been waited for.
class StageHandlers : EventHandlers {
public:
  StageHandlers(Broker& provider, TalkEngine& story, const TalkStage& stage, const Ref<Engine::Image>& curtainImage);

private:
  struct AudioPlayback {
    std::int32_t Channel;
    std::string CueSheetName, CueName;
    Engine::Playback Playback;
  };
  using Face = Animations::FacialController;
  using FacePart = const Face::Part& (Face::*)() const;

  void ReceiveWaits();
  void ReceivePlaces();
  void ReceiveFaces();
  void ReceiveEffects(const Ref<Engine::Image>& curtainImage);

  void PlayAudio(const Steps::AudioPlayer::Play& sound, const IEvent& event);
  void StopAudio(const Steps::AudioPlayer::Stop& sound, const IEvent& event);
  void PlayAnimation(const Steps::Puppet::PlayAnimation& animation, const IEvent& event);
  void StartFlowLine(const Steps::FlowLine::Start& flow, const IEvent& event);
  void LookAt(const Steps::Id& puppet, vec2 target, float duration, const IEvent& event);
  void BlendFace(const Steps::Id& puppet, FacePart part, const Steps::BlendParameters& looks, float duration, const IEvent& event);
  void PlayFace(const Steps::Id& puppet, FacePart part, std::int32_t state, float transition, const IEvent& event);

  // Shows shares from 0 to 1 over the time; the last one is exactly 1.
  void Blend(const IEvent& event, float duration, std::function<void(float)> show);
  Observable<Unit> After(float seconds) const;
  Engine::Transform& PlaceOf(const Steps::Id& puppet) const;
  template <class T>
  Ref<T> PartOf(const Steps::Id& puppet) const;

  const TalkStage& stage;
  std::unordered_set<Steps::Id> signals;
  std::vector<AudioPlayback> playbacks;
};

}  // namespace Radez::QV::Talk
