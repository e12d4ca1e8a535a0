/*
 * Keeps the list of running sounds and passes them on to a sound device, if there is one. The one
 * Player holds it all: Start enters a sound with its length, Step counts that down at the end of
 * each frame, and a Playback is just a number looked up in the list. So status and waiting depend
 * on the list and not on the device. SoundSource remembers the numbers it began, in order to stop
 * them.
 */
#include "engine/audio/Audio.h"

#include "engine/audio/Hush.h"
#include "engine/audio/SoundDevice.h"
#include "engine/core/Single.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"
#include "engine/device/App.h"

namespace Engine {

REGISTER(SoundSource)

namespace {

constexpr double buzz = 0.08;  // two frames, and a little

struct Sound {
  std::uint32_t id;
  CueSheetPtr sheet;
  const Cue* cue;
  bool loops;
  // Counts down only while the sound is not paused; loops ignore it.
  double left;  // seconds to its end
};

struct Category {
  float volume = 1;
  bool isPaused = false;
};

struct Player {
  std::map<std::string, CueSheetPtr, std::less<>> sheets;
  std::map<std::string, Category, std::less<>> categories;
  std::vector<Sound> sounds;
  std::vector<Audio::Entry> log;
  std::vector<std::pair<const Cue*, double>> resting;  // until when
  std::unique_ptr<SoundDevice> device;
  std::uint32_t lastId = 0;
  std::uint64_t hushedUntil = 0;  // a frame
  SubscriptionSlot pauses;

  // Looking up a category that is not there yet enters it, with volume 1 and not paused.
  bool IsPaused(const Cue& cue) {
    return App::IsPaused() || categories[cue.Category].isPaused || (cue.IsPausable && categories["Pausable"].isPaused);
  }
  float VolumeOf(const Cue& cue) { return App::IsHidden() ? 0 : categories[cue.Category].volume * cue.Volume; }

  std::uint32_t Start(const CueSheetPtr& sheet, const Cue& cue, bool loops) {
    // One piece of music at a time: the old one fades by its own Release while the new one begins.
    if (cue.IsMusic) Release([](const Sound& sound) { return sound.cue->IsMusic; });
    // One blow that meets five enemies is heard once: five copies in step would be five times as loud, and a frame apart they buzz. So does
    // a number that counts at every frame, and its cue may rest for longer.
    const double now = Clock::RealTime();
    std::erase_if(resting, [now](const auto& sound) { return now > sound.second; });
    const bool isLong = loops || cue.Loops || cue.IsMusic;
    // Loops are exempt, since leaving one out would silence it for as long as it lasts.
    const bool isDouble = !loops && !cue.Loops && std::ranges::any_of(resting, [&](const auto& sound) { return sound.first == &cue; });
    const bool isHeard = !isDouble && (isLong || Clock::FrameCount() >= hushedUntil);
    // Only a start that is heard begins a rest, so repeated calls do not prolong it. With Rests =
    // 0.5, plays at 10.0, 10.3 and 10.6 are heard, silent and heard.
    if (isHeard) resting.emplace_back(&cue, now + std::max<double>(buzz, cue.Rests));
    const std::uint32_t id = ++lastId;
    // A sound that is not heard is entered too, so whoever waits for it waits just as long.
    sounds.push_back({id, sheet, &cue, loops || cue.Loops, cue.Length});
    // Drops the older half at 1000 entries, which bounds the log without moving it at every start.
    if (log.size() >= 1000) log.erase(log.begin(), log.begin() + 500);
    log.push_back({Clock::RealTime(), sheet->Name(), cue.Name});
    if (device && isHeard) {
      device->Start(id, sheet, cue, loops || cue.Loops, VolumeOf(cue));
      // The device begins every sound running, so one that starts during a pause must be held at
      // once.
      if (IsPaused(cue)) device->Pause(id, true);
    }
    return id;
  }
  template <class Test>
  void Release(Test test, bool rings = true) {
    // The sound leaves the list at once and reads as Removed, while the device may still be fading
    // it out.
    std::erase_if(sounds, [&](const Sound& sound) {
      if (!test(sound)) return false;
      if (device) device->Stop(sound.id, Seconds(rings ? sound.cue->Release : 0));
      return true;
    });
  }
  void Refresh() {
    if (!device) return;
    for (const Sound& sound : sounds) {
      device->SetVolume(sound.id, VolumeOf(*sound.cue));
      device->Pause(sound.id, IsPaused(*sound.cue));
    }
  }
  void Step() {
    const float time = Clock::RealFrameTime();
    std::erase_if(sounds, [&](Sound& sound) {
      if (sound.loops || IsPaused(*sound.cue)) return false;
      sound.left -= time;
      // The small margin takes up rounding from many subtractions, which could otherwise cost one
      // more frame.
      return sound.left <= 0.0001;
    });
    if (device) device->FreeUnused();
  }
};

const FrameLoop::Hook stepHook(Phase::FrameEnd, [] { Single<Player>().Step(); });

}  // namespace

const Cue* CueSheet::FindCue(std::string_view cue) const {
  const auto found = std::find_if(bank.Cues.begin(), bank.Cues.end(), [cue](const Cue& each) { return each.Name == cue; });
  return found == bank.Cues.end() ? nullptr : &*found;
}

std::optional<CueSheet::Info> CueSheet::Find(std::string_view cue) const {
  const Cue* found = FindCue(cue);
  if (!found) return {};
  // A loop reports 0 whatever length its bank gives.
  return Info{Seconds(found->Loops ? 0 : found->Length)};
}

CueSheetPtr Audio::AddCueSheet(const std::string& name, std::span<const std::byte> bank) {
  if (CueSheetPtr held = FindCueSheet(name)) return held;
  auto sheet = std::make_shared<CueSheet>(name, Unpack<CueBank>(bank));
  return Single<Player>().sheets[name] = std::move(sheet);
}

CueSheetPtr Audio::AddCueSheet(const std::string& name, const std::string& bankFile, const std::string&) {
  // Asked here as well as in the other overload, so that a sheet already held costs no file
  // access.
  if (CueSheetPtr held = FindCueSheet(name)) return held;
  return AddCueSheet(name, ReadFile(bankFile));
}

CueSheetPtr Audio::FindCueSheet(std::string_view name) {
  const auto& sheets = Single<Player>().sheets;
  const auto found = sheets.find(name);
  return found == sheets.end() ? nullptr : found->second;
}

void Audio::RemoveCueSheet(std::string_view name) {
  auto& sheets = Single<Player>().sheets;
  // Each running sound shares ownership of its sheet, so its cue pointer stays valid after this.
  if (const auto found = sheets.find(name); found != sheets.end()) sheets.erase(found);
}

void Audio::SetVolume(std::string_view category, float volume) {
  Single<Player>().categories[std::string(category)].volume = std::clamp(volume, 0.0f, 1.0f);
  Single<Player>().Refresh();
}
float Audio::Volume(std::string_view category) { return Single<Player>().categories[std::string(category)].volume; }
void Audio::Pause(std::string_view category, bool isPaused) {
  Single<Player>().categories[std::string(category)].isPaused = isPaused;
  Single<Player>().Refresh();
}

// Called in frame 100 this gives 102: frames 100 and 101 are hushed, and 102 is heard again.
void Audio::Hush() { Single<Player>().hushedUntil = Clock::FrameCount() + 2; }

void Audio::RegisterConfiguration(std::span<const std::byte> bytes) {
  // A category that exists already keeps its volume and pause.
  for (const std::string& name : Unpack<std::vector<std::string>>(bytes)) Single<Player>().categories.try_emplace(name);
}
void Audio::UnregisterConfiguration() { Single<Player>().categories.clear(); }
void Audio::AttachBusSetting(std::string_view) {}  // there is one bus

void Audio::OpenDevice() { PlayOn(OpenSoundCard()); }
void Audio::PlayOn(std::unique_ptr<SoundDevice> device) {
  Player& player = Single<Player>();
  // Sounds that already run are not begun on the new device; it hears of those that start from
  // here on.
  player.device = std::move(device);
  // Pausing or hiding the app changes what IsPaused and VolumeOf answer, so the device must be
  // told again.
  Merge(App::Paused(), App::Hidden()).Subscribe([&player](bool) { player.Refresh(); }).AddTo(player.pauses);
}
const std::vector<Audio::Entry>& Audio::Log() { return Single<Player>().log; }

PlaybackStatus Playback::Status() const {
  const auto& sounds = Single<Player>().sounds;
  // Numbers are given from 1 upwards, so the 0 of a default Playback matches nothing.
  const bool isThere = std::any_of(sounds.begin(), sounds.end(), [this](const Sound& sound) { return sound.id == id; });
  return isThere ? PlaybackStatus::Playing : PlaybackStatus::Removed;
}
void Playback::Stop() const {
  Single<Player>().Release([this](const Sound& sound) { return sound.id == id; });
}
void Playback::StopNow() const {
  Single<Player>().Release([this](const Sound& sound) { return sound.id == id; }, false);
}

void SoundSource::OnStarted() {
  if (playsOnStart) Play();
}
void SoundSource::OnDestroyed() { Stop(); }

Playback SoundSource::Play(std::string_view sheetName, std::string_view cueName) {
  Player& player = Single<Player>();
  const CueSheetPtr sheet = Audio::FindCueSheet(sheetName);
  const Cue* cue = sheet ? sheet->FindCue(cueName) : nullptr;
  // This comes before the orders below, so even "transition" and "stop_all" must be cues of the
  // sheet to have an effect.
  if (!cue) {
    if (player.device) player.device->Miss(sheetName, cueName);
    return {};
  }
  // Two cues are orders: they act on the source that they are played on. The tap that leads to another scene rings on over there.
  if (const bool isTransition = cueName == "transition"; isTransition || cueName == "stop_all") {
    // On a transition, a sound of this source rings on if it is a plain "SE": neither a loop nor
    // pausable. "stop_all" spares none of them, and cuts them off without a fade.
    const auto ends = [&](const Sound& sound) {
      const bool ringsOn = isTransition && !sound.loops && !sound.cue->IsPausable && sound.cue->Category == "SE";
      return !ringsOn && std::find(playing.begin(), playing.end(), sound.id) != playing.end();
    };
    player.Release(ends, isTransition);
    return {};
  }
  // Drops the numbers of ended sounds, or the list would grow with every play.
  std::erase_if(playing, [](std::uint32_t id) { return Playback(id).Status() == PlaybackStatus::Removed; });
  playing.push_back(player.Start(sheet, *cue, loop));
  return Playback(playing.back());
}

void SoundSource::Stop() {
  // The list is emptied first, so a second Stop finds nothing to do.
  for (const std::uint32_t id : std::exchange(playing, {})) Playback(id).Stop();
}

}  // namespace Engine
