#include "driver/Ear.h"

#include "driver/Sight.h"
#include "engine/audio/Levels.h"
#include "engine/data/Log.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/media/SoundNames.h"

namespace Radez::QV::Roads {
namespace {

constexpr Seconds toTellApart(0.08);  // more than two frames
constexpr Seconds longestSilence(2);
constexpr std::size_t headOfWave = 44;

// Where the mixer, which adds up softly, begins to cut off what is too high: at four full waves. Different sounds never crest all at one
// moment, so a little more does no harm.
constexpr float mostAtOnce = 5;

// A story says itself when it has music, and a battle holds its breath until the first step, which is never taken when the line breaks
// before. On a slow line a scene prepares itself longer.
bool IsSilenceMeant() {
  if (UI::WaitingUI::IsCovering()) return true;
  const std::string scene = SceneManagements::SceneRootManager::Instance().NowSceneName().Value();
  const std::string screen = Sight::StandingScreen();
  const auto battle = Battle::BattleManager::Instance();
  return scene.empty() || scene == SceneManagements::SceneNames::Talk || screen == "BattleStartEffect" || screen == "Loading" ||
         (battle && battle->IsDisconnectedFromRoomService().Value());
}

// Elsewhere a smith may still say goodbye, or a whole party shout.
bool IsForOneVoice() {
  return SceneManagements::SceneRootManager::Instance().NowSceneName().Value() == SceneManagements::SceneNames::Gacha;
}

Ear::Record record;

}  // namespace

Ear::Record Ear::TakeRecord() { return std::exchange(record, {}); }

float Ear::HeightOf(const Engine::Cue& cue) {
  if (!Engine::AsText(cue.File).starts_with("RIFF")) return Engine::MostLevel;
  int highest = 0;
  for (std::size_t at = headOfWave; at + 1 < cue.File.size(); at += 2) {
    std::int16_t sample;
    std::memcpy(&sample, &cue.File[at], sizeof sample);
    highest = std::max(highest, std::abs(int{sample}));
  }
  return static_cast<float>(highest) / 32768;
}

void Ear::Start(std::uint32_t id, const Engine::CueSheetPtr& sheet, const Engine::Cue& cue, bool loops, float volume) {
  const Seconds now(Engine::Clock::RealTime());
  const std::string name = sheet->Name() + '/' + cue.Name;
  if (!cue.IsMusic) ++record.Counts[name];
  for (const Sound& other : sounds)
    if (other.name == name && now - other.start < toTellApart)
      Engine::Log::Error("flaw for the ear: {0} twice within {1} s ({2})", name, (now - other.start).count(), Sight::Whereabouts());
  const bool isVoice = cue.Category == Media::SoundCategory::CV;
  if (const auto other = std::ranges::find(sounds, true, &Sound::isVoice); isVoice && other != sounds.end() && IsForOneVoice())
    Engine::Log::Error("flaw for the ear: {0} speaks while {1} does ({2})", name, other->name, Sight::Whereabouts());
  const auto [height, isNew] = heights.try_emplace(name);
  if (isNew) height->second = HeightOf(cue);
  sounds.push_back({.id = id,
                    .name = name,
                    .start = now,
                    .left = Seconds(loops ? std::numeric_limits<double>::infinity() : double{cue.Length}),
                    .height = height->second,
                    .volume = volume,
                    .isMusic = cue.IsMusic,
                    .isVoice = isVoice});
  CheckLevel();
}

// Every one as high as it gets as it begins, and less than half as high from the next frame on.
void Ear::CheckLevel() {
  const Seconds now(Engine::Clock::RealTime());
  float level = 0;
  std::string names;
  for (const Sound& sound : sounds) {
    if (sound.isPaused) continue;
    const bool isFresh = sound.isMusic || now == sound.start;
    level += sound.height * sound.volume * (isFresh ? 1 : now - sound.start < toTellApart ? 0.4f : 0.2f);
    if (isFresh) names += ' ' + sound.name;
  }
  if (level > mostAtOnce * speed)
    Engine::Log::Error("flaw for the ear: {0} full waves at once:{1} ({2})", std::lround(level), names, Sight::Whereabouts());
}

void Ear::SetVolume(std::uint32_t id, float volume) {
  for (Sound& sound : sounds)
    if (sound.id == id) sound.volume = volume;
}
void Ear::Pause(std::uint32_t id, bool isPaused) {
  for (Sound& sound : sounds)
    if (sound.id == id) sound.isPaused = isPaused;
}
void Ear::Stop(std::uint32_t id, Seconds /*fade*/) {
  std::erase_if(sounds, [id](const Sound& sound) { return sound.id == id; });
}

void Ear::Miss(std::string_view sheet, std::string_view cue) {
  Engine::Log::Error("flaw for the ear: there is no {0}/{1} ({2})", sheet, cue, Sight::Whereabouts());
}

void Ear::FreeUnused() {
  const Seconds time(Engine::Clock::RealFrameTime());
  record.Time += time;
  std::erase_if(sounds, [time](Sound& sound) { return !sound.isPaused && (sound.left -= time) <= Seconds(0); });
  const bool hasMusic = std::ranges::any_of(sounds, [](const Sound& sound) { return sound.isMusic && !sound.isPaused; });
  if (hasMusic || IsSilenceMeant()) {
    silence = Seconds(0);
  } else if (const bool wasShort = silence <= longestSilence; (silence += time) > longestSilence && wasShort) {
    Engine::Log::Error("flaw for the ear: no music for {0} s ({1})", longestSilence.count(), Sight::Whereabouts());
  }
}

}  // namespace Radez::QV::Roads
