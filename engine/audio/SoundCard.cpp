#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include "engine/audio/Levels.h"
#include "engine/audio/SoundDevice.h"
#include "engine/audio/Vorbis.h"
#include "engine/data/Errors.h"
#include "engine/data/Log.h"
#include "engine/data/content/Content.h"

namespace Engine {
namespace {

constexpr int rate = 44100, samplesAtOnce = 1024, voices = 64;

// Unpacked, a sound takes several times its file. This holds what a fight plays again and again.
constexpr std::size_t mostUnpackedBytes = 12 << 20;

// Each cue may be as loud as a file can hold, and a fight plays several over its music. So they are added up softly, where the mixer has
// nothing to cut off, and only then made as loud as they should be.
constexpr float headroom = 0.25f, loudness = 0.85f;
int LevelOf(float volume) { return static_cast<int>(std::lround(volume * headroom * MIX_MAX_VOLUME)); }

void Master(int /*channel*/, void* mixed, int size, void* /*card*/) {
  constexpr float most = 32768;
  for (std::int16_t& sample : std::span(static_cast<std::int16_t*>(mixed), static_cast<std::size_t>(size) / 2))
    sample = static_cast<std::int16_t>(most * Bend(static_cast<float>(sample) / most * (loudness / headroom)));
}

// The whole file of a cue, wherever it lies.
Bytes FileOf(const Cue& cue) {
  if (!AsText(cue.File).starts_with(MusicFolder)) return cue.File;
  const std::optional<Path> file = Content::FindFile(AsText(cue.File));
  return file ? ReadFile(*file) : Bytes();
}

SDL_RWops* Reader(const Bytes& file) { return SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())); }

// Music that is played round and round, and unpacked bit by bit on the mixer's thread. All at once, it would hold up a frame and take
// thirty times its size.
class Loop {
public:
  explicit Loop(Bytes file) : reader(std::move(file)), part(samplesAtOnce * static_cast<std::size_t>(reader.Channels())) {
    SDL_AudioSpec card;
    int channels = 0;
    Mix_QuerySpec(&card.freq, &card.format, &channels);
    converter = SDL_NewAudioStream(AUDIO_S16SYS, static_cast<Uint8>(reader.Channels()), reader.Rate(), card.format,
                                   static_cast<Uint8>(channels), card.freq);
  }
  ~Loop() { SDL_FreeAudioStream(converter); }
  Loop(const Loop&) = delete;

  // It takes the place of what the channel plays, until that ends; volume and fades stay the channel's.
  void SoundOn(int channel) {
    const auto fill = [](int, void* to, int length, void* loop) { static_cast<Loop*>(loop)->Fill(to, length); };
    Mix_RegisterEffect(channel, fill, nullptr, this);
  }

private:
  void Fill(void* to, int length) {
    bool isAtEnd = false;
    while (SDL_AudioStreamAvailable(converter) < length) {
      const std::size_t count = reader.Read(part);
      if (count == 0 && std::exchange(isAtEnd, true)) return;  // there is nothing in it
      if (count > 0) isAtEnd = false;
      if (SDL_AudioStreamPut(converter, part.data(), static_cast<int>(count * sizeof part[0])) != 0) return;
    }
    SDL_AudioStreamGet(converter, to, length);
  }

  VorbisReader reader;
  std::vector<std::int16_t> part;
  SDL_AudioStream* converter = nullptr;
};

std::unique_ptr<Loop> LoopOf(const Cue& music) {
  try {
    return std::make_unique<Loop>(FileOf(music));
  } catch (const DataError& error) {
    Log::Warn("The music {0} cannot be read: {1}", music.Name, error.what());
    return nullptr;
  }
}

class SoundCard final : public SoundDevice {
public:
  ~SoundCard() override {
    Mix_HaltChannel(-1);
    banks.clear();
    silence.reset();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void Start(std::uint32_t id, const CueSheetPtr& sheet, const Cue& cue, bool loops, float volume) override {
    std::unique_ptr<Loop> music = cue.IsMusic && loops ? LoopOf(cue) : nullptr;
    if (cue.IsMusic && loops && !music) return;
    Mix_Chunk* chunk = music ? silence.get() : Unpack(sheet, cue);
    if (!chunk) return Log::Warn("The sound {0} cannot be read: {1}", cue.Name, Mix_GetError());
    const int channel = Mix_GroupAvailable(-1);
    if (channel < 0) return;  // more than anybody can tell apart
    owners[static_cast<std::size_t>(channel)] = id;
    Mix_Volume(channel, LevelOf(volume));
    Mix_PlayChannel(channel, chunk, loops ? -1 : 0);
    if (!music) return;
    music->SoundOn(channel);
    loopOf[channel] = std::move(music);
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
  // Music is many megabytes once it is unpacked, and goes as soon as it has rung out. Short sounds go with their bank at the latest.
  void FreeUnused() override {
    std::erase_if(loopOf, [this](const auto& entry) { return !Mix_Playing(entry.first) || Mix_GetChunk(entry.first) != silence.get(); });
    for (auto& [sheet, chunks] : banks)
      std::erase_if(chunks, [isHeld = sheet.use_count() > 1](const auto& entry) {
        return (entry.first->IsMusic || !isHeld) && !IsHeard(entry.second.chunk);
      });
    std::erase_if(banks, [](const auto& bank) { return bank.second.empty(); });
  }

private:
  struct FreeChunk {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
  };
  using Chunk = std::unique_ptr<Mix_Chunk, FreeChunk>;
  struct Unpacked {
    Chunk chunk;  // none when it cannot be read, or had to make room
    std::uint64_t lastStart = 0;
  };

  Mix_Chunk* Unpack(const CueSheetPtr& sheet, const Cue& cue) {
    Unpacked& sound = banks[sheet][&cue];
    sound.lastStart = ++starts;
    if (!sound.chunk) {
      MakeRoom();
      sound.chunk.reset(Mix_LoadWAV_RW(Reader(FileOf(cue)), 1));
    }
    return sound.chunk.get();
  }
  // What was played longest ago goes first.
  void MakeRoom() {
    std::map<std::uint64_t, Chunk*, std::greater<>> byLastStart;
    for (auto& [sheet, sounds] : banks)
      for (auto& [cue, sound] : sounds)
        if (sound.chunk) byLastStart[sound.lastStart] = &sound.chunk;
    std::size_t bytes = 0;
    for (const auto& [start, chunk] : byLastStart)
      if ((bytes += (*chunk)->alen) > mostUnpackedBytes && !IsHeard(*chunk)) chunk->reset();
  }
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
  std::map<CueSheetPtr, std::unordered_map<const Cue*, Unpacked>> banks;
  std::uint64_t starts = 0;
  std::array<std::uint32_t, voices> owners{};
  std::map<int, std::unique_ptr<Loop>> loopOf;  // each channel that has one
  std::array<Uint8, 24 * samplesAtOnce> nothing{};
  Chunk silence{Mix_QuickLoad_RAW(nothing.data(), static_cast<Uint32>(nothing.size()))};  // what those channels play themselves
};

}  // namespace

std::unique_ptr<SoundDevice> OpenSoundCard() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || Mix_OpenAudio(rate, MIX_DEFAULT_FORMAT, 2, samplesAtOnce) != 0) {
    Log::Info("The game is silent: {0}", SDL_GetError());
    return nullptr;
  }
  Mix_AllocateChannels(voices);
  Mix_RegisterEffect(MIX_CHANNEL_POST, Master, nullptr, nullptr);
  return std::make_unique<SoundCard>();
}

}  // namespace Engine
