/*
 * Plays cues through SDL_mixer. Each sound holds a channel that loops a silent chunk, and a
 * Stream, as an effect on that channel, overwrites the silence with samples it reads and converts
 * on the mixer's thread. The game's side starts, pauses and fades channels, and FreeUnused clears
 * up those that are done. The same call reopens the mixer after the device is lost, so it has to
 * run regularly.
 */
#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include <atomic>
#include <variant>

#include "engine/audio/Levels.h"
#include "engine/audio/SoundDevice.h"
#include "engine/audio/Vorbis.h"
#include "engine/data/Errors.h"
#include "engine/data/Log.h"
#include "engine/data/content/Content.h"

namespace Engine {
namespace {

constexpr int rate = 44100, samplesAtOnce = 1024, voices = 64;

// Each cue may be as loud as a file can hold, and a fight plays several over its music. So they are added up softly, where the mixer has
// nothing to cut off, and only then made as loud as they should be.
constexpr float headroom = 0.25f, loudness = 0.85f;
// Full volume gives 0.25 * 128 = 32, so four sounds at their very loudest still fit into 16 bits
// when added up.
int LevelOf(float volume) { return static_cast<int>(std::lround(volume * headroom * MIX_MAX_VOLUME)); }

// Runs on the finished mix. A single sample at full level arrives as 0.25, is raised by 0.85 /
// 0.25 = 3.4 to 0.85, and is bent to about 0.73.
void Master(int /*channel*/, void* mixed, int size, void* /*card*/) {
  constexpr float most = 32768;
  for (std::int16_t& sample : std::span(static_cast<std::int16_t*>(mixed), static_cast<std::size_t>(size) / 2))
    sample = static_cast<std::int16_t>(most * Bend(static_cast<float>(sample) / most * (loudness / headroom)));
}

// Plain samples.
class WaveReader {
public:
  explicit WaveReader(const Bytes& file) {
    SDL_AudioSpec form;
    Uint8* read = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1, &form, &read, &size))
      throw FormatError("a sound", SDL_GetError());
    // Owned before the format is checked, so the buffer is freed when the next line throws.
    samples.reset(read);
    if (form.format != AUDIO_S16SYS) throw FormatError("a sound", "expected samples of 16 bits");
    left = all = std::span(reinterpret_cast<const std::int16_t*>(read), size / sizeof(std::int16_t));
    channels = form.channels;
    rate = form.freq;
  }

  int Channels() const { return channels; }
  int Rate() const { return rate; }
  // As a VorbisReader does.
  std::size_t Read(std::span<std::int16_t> to) {
    const std::size_t count = std::min(to.size(), left.size());
    std::ranges::copy(left.first(count), to.begin());
    // An empty read means the end, and also winds back. A file of 3000 samples read by 2048 gives
    // 2048, 952, 0, and then 2048 again.
    left = count == 0 ? all : left.subspan(count);
    return count;
  }

private:
  struct Free {
    void operator()(Uint8* buffer) const { SDL_FreeWAV(buffer); }
  };
  std::unique_ptr<Uint8, Free> samples;
  // These view the buffer on the heap, so they stay valid when the reader is moved into a Stream.
  std::span<const std::int16_t> all, left;
  int channels = 0, rate = 0;
};

using Reader = std::variant<WaveReader, VorbisReader>;

// File holds either the sound itself or the name of a file, told apart by how it begins. What is
// neither "RIFF" nor a name in the music folder is taken for Vorbis data.
Reader Open(const Cue& cue) {
  const std::string_view text = AsText(cue.File);
  if (text.starts_with("RIFF")) return WaveReader(cue.File);
  if (!text.starts_with(MusicFolder)) return VorbisReader(cue.File);
  const std::optional<Path> file = Content::FindFile(text);
  if (!file) throw FormatError(std::string(text), "there is no such file");
  return VorbisReader(*file);
}

// One sound, unpacked bit by bit on the mixer's thread. All at once, it would hold up a frame, and take up to thirty times its size.
class Stream {
public:
  Stream(Reader from, bool loops) : reader(std::move(from)), loops(loops) {
    std::visit(
        [this](const auto& each) {
          SDL_AudioSpec card;
          int channels = 0;
          // The card may run at another rate or with other channels than were asked for, so the
          // converter aims at what was really opened.
          Mix_QuerySpec(&card.freq, &card.format, &channels);
          part.resize(samplesAtOnce * static_cast<std::size_t>(each.Channels()));
          converter = SDL_NewAudioStream(AUDIO_S16SYS, static_cast<Uint8>(each.Channels()), each.Rate(), card.format,
                                         static_cast<Uint8>(channels), card.freq);
        },
        reader);
  }
  ~Stream() { SDL_FreeAudioStream(converter); }
  Stream(const Stream&) = delete;

  // It takes the place of what the channel plays, until that ends; volume and fades stay the channel's.
  void SoundOn(int channel) {
    // The mixer keeps the bare pointer, so a Stream must not move or go away while its channel
    // plays; hence no copies, and a unique_ptr in the card's map.
    const auto fill = [](int, void* to, int length, void* stream) { static_cast<Stream*>(stream)->Fill(to, length); };
    Mix_RegisterEffect(channel, fill, nullptr, this);
  }
  bool IsOver() const { return isOver; }

private:
  void Fill(void* to, int length) {
    // Reads only until this request can be met, which keeps the work in one callback small.
    while (!isRead && SDL_AudioStreamAvailable(converter) < length) {
      const std::size_t count = std::visit([this](auto& each) { return each.Read(part); }, reader);
      // For a plain sound the first empty read is the end. A loop reads on from the start, and
      // ends only if it gets nothing there either.
      isRead = count == 0 && (!loops || isAtStart);  // a loop without anything in it ends, too
      isAtStart = count == 0;
      // The converter holds back some samples while it waits for more; flushing lets the tail out.
      if (isRead) SDL_AudioStreamFlush(converter);
      if (SDL_AudioStreamPut(converter, part.data(), static_cast<int>(count * sizeof part[0])) != 0) return;
    }
    const int count = std::max(SDL_AudioStreamGet(converter, to, length), 0);
    std::memset(static_cast<std::byte*>(to) + count, 0, static_cast<std::size_t>(length - count));
    // Over only when a whole request got nothing, so the last samples are passed on before the
    // channel is halted.
    isOver = isRead && count == 0;
  }

  Reader reader;
  const bool loops;
  std::vector<std::int16_t> part;
  SDL_AudioStream* converter = nullptr;
  bool isAtStart = true, isRead = false;
  // Written on the mixer's thread and read by FreeUnused on the game's.
  std::atomic<bool> isOver = false;
};

bool OpenMixer() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || Mix_OpenAudio(rate, MIX_DEFAULT_FORMAT, 2, samplesAtOnce) != 0) return false;
  Mix_AllocateChannels(voices);
  // Closing the mixer drops its effects, so this belongs to every opening.
  Mix_RegisterEffect(MIX_CHANNEL_POST, Master, nullptr, nullptr);
  return true;
}

bool OpenMixerOn(const std::string& driver) {
  // Override priority lets this driver win over one set in the environment.
  SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, driver.c_str(), SDL_HINT_OVERRIDE);
  return OpenMixer();
}

void CloseMixer() {
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// The mixer is open as long as it lives.
class SoundCard final : public SoundDevice {
public:
  SoundCard() { SDL_AddEventWatch(NoteLoss, this); }
  ~SoundCard() override {
    SDL_DelEventWatch(NoteLoss, this);
    // The order matters: halting takes the effects off the channels, so that no callback reaches a
    // Stream once it is freed, and the chunk goes before the mixer closes.
    Mix_HaltChannel(-1);
    playing.clear();
    silence.reset();
    CloseMixer();
  }

  void Start(std::uint32_t id, const CueSheetPtr& /*sheet*/, const Cue& cue, bool loops, float volume) override try {
    const int channel = Mix_GroupAvailable(-1);
    if (channel < 0) return;  // more than anybody can tell apart
    // Opened before the channel is touched, so a file that cannot be read leaves the channel free.
    auto stream = std::make_unique<Stream>(Open(cue), loops);
    Mix_Volume(channel, LevelOf(volume));
    // Repeats the silence without end; how long the channel plays is decided by the stream.
    Mix_PlayChannel(channel, silence.get(), -1);
    stream->SoundOn(channel);
    // A finished sound may still have its entry under this channel, and is replaced here.
    playing[channel] = {id, std::move(stream)};
  } catch (const DataError& error) { Log::Warn("The sound {0} cannot be read: {1}", cue.Name, error.what()); }
  void SetVolume(std::uint32_t id, float volume) override {
    if (const int channel = ChannelOf(id); channel >= 0) Mix_Volume(channel, LevelOf(volume));
  }
  void Pause(std::uint32_t id, bool isPaused) override {
    if (const int channel = ChannelOf(id); channel >= 0) (isPaused ? Mix_Pause : Mix_Resume)(channel);
  }
  void Stop(std::uint32_t id, Seconds fade) override {
    const int channel = ChannelOf(id);
    if (channel < 0) return;
    const bool isHeard = Mix_Volume(channel, -1) > 0 && !Mix_Paused(channel);  // the mixer never ends a fade of anything else
    if (isHeard && fade > Seconds(0))
      Mix_FadeOutChannel(channel, static_cast<int>(fade.count() * 1000));
    else
      Mix_HaltChannel(channel);
  }
  void FreeUnused() override {
    std::erase_if(playing, [](const auto& entry) {
      const auto& [channel, sound] = entry;
      // Halted before Mix_Playing is asked, so that a finished stream goes in this same pass.
      // Channels that have faded out are dropped by the same test.
      if (sound.stream->IsOver()) Mix_HaltChannel(channel);
      return !Mix_Playing(channel);
    });
    if (isLost && sinceAttempt.Elapsed() > attemptPause) OpenAgain();
  }

private:
  struct Sound {
    std::uint32_t id = 0;
    std::unique_ptr<Stream> stream;
  };
  struct FreeChunk {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
  };

  // Gives -1 for a sound that no longer plays. Callers must test for it, because the mixer takes
  // -1 to mean all channels.
  int ChannelOf(std::uint32_t id) const {
    const auto found = std::ranges::find_if(playing, [id](const auto& entry) { return entry.second.id == id; });
    return found != playing.end() && Mix_Playing(found->first) ? found->first : -1;
  }

  // May be called from a thread other than the game's, so it only sets a flag; FreeUnused does the
  // reopening.
  static int NoteLoss(void* card, SDL_Event* event) {
    const bool isOpened = event->adevice.which != 0;
    if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture && isOpened) static_cast<SoundCard*>(card)->isLost = true;
    return 0;
  }

  // The system's sound server has ended, and may be back. What plays goes on from where it is; until it is heard, on a card without a
  // sound.
  void OpenAgain() {
    struct State {
      int channel, volume;
      bool isPaused;
    };
    std::vector<State> states;
    // Read before closing, since the mixer forgets volumes and pauses with its channels.
    for (const auto& [channel, sound] : playing) states.push_back({channel, Mix_Volume(channel, -1), Mix_Paused(channel) != 0});
    CloseMixer();
    // Cleared before the opening, so that a loss noted while a real card opens is not wiped out.
    isLost = false;
    if (OpenMixerOn(driver)) {
      attemptPause = firstPause;
    } else {
      // The failed attempt may have left the audio subsystem running, and the other driver is
      // chosen only when it starts afresh.
      CloseMixer();
      // The dummy driver makes no sound but keeps asking for samples, so streams move on and end
      // in time.
      OpenMixerOn("dummy");
      isLost = true;
      // Failed attempts in a row wait 1, 2, 4, 8, 16 and then 30 seconds.
      attemptPause = std::min(2 * attemptPause, longestPause);
    }
    sinceAttempt.Restart();
    for (const State& state : states) {
      Mix_Volume(state.channel, state.volume);
      Mix_PlayChannel(state.channel, silence.get(), -1);
      // Closing took the effects away. The stream itself was kept, so it reads on from where it
      // stood.
      playing.at(state.channel).stream->SoundOn(state.channel);
      if (state.isPaused) Mix_Pause(state.channel);
    }
  }

  static constexpr Seconds firstPause = 500ms, longestPause = 30s;  // an attempt may hold up a frame
  // Noted while the first card is open; later the current driver may be "dummy".
  const std::string driver = SDL_GetCurrentAudioDriver();
  std::atomic<bool> isLost = false;
  Stopwatch sinceAttempt;
  Seconds attemptPause = firstPause;

  std::map<int, Sound> playing;  // by channel
  std::array<Uint8, 24 * samplesAtOnce> nothing{};
  // Points at the array above, which must be declared first, and needs an open mixer when the card
  // is made.
  std::unique_ptr<Mix_Chunk, FreeChunk> silence{Mix_QuickLoad_RAW(nothing.data(), static_cast<Uint32>(nothing.size()))};
};

}  // namespace

std::unique_ptr<SoundDevice> OpenSoundCard() {
  // Set before the opening, because the name is handed to the system when the device opens.
  if (const char* app = SDL_GetHint(SDL_HINT_APP_NAME)) SDL_SetHint(SDL_HINT_AUDIO_DEVICE_STREAM_NAME, app);
  if (OpenMixer()) return std::make_unique<SoundCard>();
  Log::Info("The game is silent: {0}", SDL_GetError());
  // Null is a proper answer: the Player then keeps time without a device.
  return nullptr;
}

}  // namespace Engine
