#pragma once
// Hears in place of a player, without a sound card: what the game plays, told as it would reach one. What nobody should hear, or miss, is
// an error in the log.
#include "engine/audio/SoundDevice.h"

namespace Radez::QV::Roads {

class Ear final : public Engine::SoundDevice {
public:
  // Beside others whose time runs faster than the wall's, what they do in so many frames is heard in one.
  explicit Ear(double speed) : speed(static_cast<float>(speed)) {}

  void Start(std::uint32_t id, const Engine::CueSheetPtr& sheet, const Engine::Cue& cue, bool loops, float volume) override;
  void SetVolume(std::uint32_t id, float volume) override;
  void Pause(std::uint32_t id, bool isPaused) override;
  void Stop(std::uint32_t id, Seconds fade) override;
  void FreeUnused() override;
  void Miss(std::string_view sheet, std::string_view cue) override;

  // What has sounded since the last call, music apart.
  struct Record {
    Seconds Time{0};
    std::map<std::string, int> Counts;
  };
  static Record TakeRecord();

private:
  struct Sound {
    std::uint32_t id;
    std::string name;
    Seconds start;
    Seconds left;
    float height;  // of its highest wave; a full one is 1
    float volume;
    bool isMusic, isVoice, isPaused = false;
  };
  float HeightOf(const Engine::Cue& cue);
  void CheckLevel();

  const float speed;
  std::vector<Sound> sounds;
  std::map<std::string, float> heights;  // of every cue that was heard
  Seconds silence{0};                    // how long there has been no music
};

}  // namespace Radez::QV::Roads
