#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include "engine/audio/SoundDevice.h"
#include "engine/data/Log.h"

namespace Engine {
namespace {

constexpr int rate = 44100, samplesAtOnce = 1024, voices = 64;

// Each cue may be as loud as a file can hold, and a fight plays several over its music: the mixer cuts off what their sum has too much.
constexpr float headroom = 0.5f;
int LevelOf(float volume) { return static_cast<int>(volume * headroom * MIX_MAX_VOLUME); }

class SoundCard final : public SoundDevice {
public:
  ~SoundCard() override {
    Mix_HaltChannel(-1);
    banks.clear();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void Start(std::uint32_t id, const CueSheetPtr& sheet, const Cue& cue, bool loops, float volume) override {
    Chunk& chunk = banks[sheet][&cue];
    if (!chunk) chunk.reset(Mix_LoadWAV_RW(SDL_RWFromConstMem(cue.File.data(), static_cast<int>(cue.File.size())), 1));
    if (!chunk) return Log::Warn("The sound {0} cannot be read: {1}", cue.Name, Mix_GetError());
    const int channel = Mix_GroupAvailable(-1);
    if (channel < 0) return;  // more than anybody can tell apart
    owners[static_cast<std::size_t>(channel)] = id;
    Mix_Volume(channel, LevelOf(volume));
    Mix_PlayChannel(channel, chunk.get(), loops ? -1 : 0);
  }
  void SetVolume(std::uint32_t id, float volume) override {
    if (const int channel = ChannelOf(id); channel >= 0) Mix_Volume(channel, LevelOf(volume));
  }
  void Pause(std::uint32_t id, bool isPaused) override {
    if (const int channel = ChannelOf(id); channel >= 0) (isPaused ? Mix_Pause : Mix_Resume)(channel);
  }
  void Stop(std::uint32_t id, Seconds fade) override {
    const int channel = ChannelOf(id);
    if (channel < 0) return;
    if (fade > Seconds(0))
      Mix_FadeOutChannel(channel, static_cast<int>(fade.count() * 1000));
    else
      Mix_HaltChannel(channel);
  }
  // Music is many megabytes once it is unpacked, and goes as soon as it has rung out. Short sounds stay as long as their bank is held.
  void FreeUnused() override {
    for (auto& [sheet, chunks] : banks)
      std::erase_if(chunks, [isHeld = sheet.use_count() > 1](const auto& entry) {
        return (entry.first->IsMusic || !isHeld) && !IsHeard(entry.second);
      });
    std::erase_if(banks, [](const auto& bank) { return bank.second.empty(); });
  }

private:
  struct FreeChunk {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
  };
  using Chunk = std::unique_ptr<Mix_Chunk, FreeChunk>;
  static bool IsHeard(const Chunk& chunk) {
    for (int channel = 0; channel < voices; ++channel)
      if (Mix_GetChunk(channel) == chunk.get() && Mix_Playing(channel)) return true;
    return false;
  }
  int ChannelOf(std::uint32_t id) const {
    for (int channel = 0; channel < voices; ++channel)
      if (owners[static_cast<std::size_t>(channel)] == id && Mix_Playing(channel)) return channel;
    return -1;
  }
  std::map<CueSheetPtr, std::unordered_map<const Cue*, Chunk>> banks;
  std::array<std::uint32_t, voices> owners{};
};

}  // namespace

std::unique_ptr<SoundDevice> OpenSoundCard() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || Mix_OpenAudio(rate, MIX_DEFAULT_FORMAT, 2, samplesAtOnce) != 0) {
    Log::Info("The game is silent: {0}", SDL_GetError());
    return nullptr;
  }
  Mix_AllocateChannels(voices);
  return std::make_unique<SoundCard>();
}

}  // namespace Engine
