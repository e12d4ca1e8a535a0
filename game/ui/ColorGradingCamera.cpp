/*
 * Moves the colour mixer of the background camera over time: a start message leads to a numbered
 * look, an end message back to the mix found at creation. Both go through ChangeTo, which runs one
 * tween at a time, and each step of it writes all three channels into the profile. OnCreated has
 * to come first, as it sets up that profile and the mix to return to.
 */
#include "game/ui/ColorGradingCamera.h"

#include "game/ui/BGRotater.h"

namespace Radez::QV::UI {

REGISTER(ColorGradingCamera)

void ColorGradingCamera::OnCreated() {
  Present<ColorGradingCamera>() = this;
  const auto effects = backGroundCamera->GetComponent<Engine::PostProcessing>();
  // Later writes go into this duplicate, so the profile it was made from keeps its grading.
  mainCameraPostProcessingProfile = Engine::Duplicate(effects->Profile(), *effects);
  effects->SetProfile(mainCameraPostProcessingProfile);
  initialChannels = mainCameraPostProcessingProfile->Mixer();
  Postman::SceneBroker()
      .Receive<BackgroundColorChange>()
      .Subscribe([this](const BackgroundColorChange& wanted) {
        if (wanted.IsStart())
          InvokeStartBlackOut(wanted.Index());
        else
          InvokeEndBlackOut(wanted.Index());
      })
      .AddTo(this);
}

const ColorGradingCamera::ColorGradingSetting* ColorGradingCamera::Find(int index) const {
  const bool isKnown = index >= 0 && index < static_cast<int>(colorGradingSettings.size());
  return isKnown ? &colorGradingSettings[static_cast<std::size_t>(index)] : nullptr;
}

void ColorGradingCamera::InvokeStartBlackOut(int blackOutSettingIndex) {
  if (const ColorGradingSetting* look = Find(blackOutSettingIndex))
    ChangeTo({look->channelRed, look->channelGreen, look->channelBlue}, *look);
}

void ColorGradingCamera::InvokeEndBlackOut(int blackOutSettingIndex) {
  // The look lends only its duration and ease here; its colours play no part.
  if (const ColorGradingSetting* look = Find(blackOutSettingIndex)) ChangeTo(initialChannels, *look);
}

void ColorGradingCamera::ChangeTo(const Channels& end, const ColorGradingSetting& how) {
  change.Kill();
  // The start is read once, after the old tween is killed, so an interrupted change goes on from
  // the mix it had reached. From 1 to 0.2, a share of 0.5 gives 0.6.
  const auto move = [this, start = mainCameraPostProcessingProfile->Mixer(), end](float share) {
    SetPostProcessingColorChannel(
        {Engine::Lerp(start[0], end[0], share), Engine::Lerp(start[1], end[1], share), Engine::Lerp(start[2], end[2], share)});
  };
  change = Engine::Animate([] { return 0.0f; }, move, 1, how.duration).Ease(how.ease).BoundTo(this);
}

void ColorGradingCamera::SetPostProcessingColorChannel(const Channels& channels) {
  Engine::PostProfile::ColorGrading grading = mainCameraPostProcessingProfile->Grading();
  grading.Enabled = true;
  grading.Mixer.Red = channels[0];
  grading.Mixer.Green = channels[1];
  grading.Mixer.Blue = channels[2];
  mainCameraPostProcessingProfile->SetGrading(grading);
}

}  // namespace Radez::QV::UI
