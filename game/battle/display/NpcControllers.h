#pragma once
// The smith and the keeper of the arena speak to the player. Their screens only say what has happened:
//
//   ReserveSmithEmotion::Get(SmithEmotion::TapCharacter).PublishScene();
//
// What they answer, and with which gesture, is drawn from their settings.
#include "game/battle/display/Mannequin.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Mannequin {

enum class ArenaEmotion : std::int32_t { ArenaTop, TapCharacter, QuestClear, QuestFailed, Bye };
ENUM_NAMES(ArenaEmotion, ArenaTop, TapCharacter, QuestClear, QuestFailed, Bye)
// clang-format off
enum class SmithEmotion : std::int32_t {
  EquipTop, Monologue, TapCharacter, EnhanceSelect, EnhanceResult, EnhanceLuckyResult, EvolveResult, AwakeResult, LimitBreakResult,
  Recomend, EquipAgain, Bye,
};
// clang-format on
ENUM_NAMES(SmithEmotion, EquipTop, Monologue, TapCharacter, EnhanceSelect, EnhanceResult, EnhanceLuckyResult, EvolveResult, AwakeResult,
           LimitBreakResult, Recomend, EquipAgain, Bye)

struct ReserveArenaEmotion : QVEvent<ReserveArenaEmotion, ArenaEmotion> {
  PARAMETERS(Emotion)
};
struct ReserveSmithEmotion : QVEvent<ReserveSmithEmotion, SmithEmotion> {
  PARAMETERS(Emotion)
};

// One possible answer: a line, after so many seconds. One that overrides cuts into the line before.
struct EmotionLot {
  FIELDS(EmotionLot, (int, cvID), (EmoitonType, emotionType), (float, fireDelay), (int, weight, 1), (bool, overrideEmotion))
};
// The answers to one event, and in how many cases of a hundred there is one.
struct EmotionRule {
  FIELDS(EmotionRule, (int, fireProbability, 100), (std::vector<EmotionLot>, emotionLots))
  const EmotionLot* Lot() const;  // none when no answer has a weight
};

class ArenaEmotionSetting : public Engine::Asset {
public:
  struct ArenaSetting : EmotionRule {
    FIELDS(ArenaSetting, (ArenaEmotion, emotion))
  };
  FIELDS(ArenaEmotionSetting, (std::vector<ArenaSetting>, settings))
  const EmotionRule* GetSetting(ArenaEmotion emotion) const;  // or none
};

class SmithEmotionSetting : public Engine::Asset {
public:
  struct SmithSetting : EmotionRule {
    FIELDS(SmithSetting, (SmithEmotion, emotion))
  };
  FIELDS(SmithEmotionSetting, (std::vector<SmithSetting>, settings))
  const EmotionRule* GetSetting(SmithEmotion emotion) const;  // or none
};

// Has a display character act and speak, one line at a time.
class MannequinCvControllerBase {
public:
  void Register(MannequinCharacterPtr character) { mannequinCharacter = std::move(character); }
  void PlayEmotion(std::uint32_t cvID, EmoitonType type, bool overrideEmotion);

protected:
  explicit MannequinCvControllerBase(const Engine::CueSheetPtr& lines);
  void Reserve(const EmotionRule* rule);

private:
  Observable<Unit> Play(std::uint32_t index);  // one value when the line is over

  MannequinCharacterPtr mannequinCharacter;
  std::string cueSheetName;
  Engine::Playback playback;
  SubscriptionSlot runningLine;
  Subscriptions reservations;
};

template <class Settings, class Reservation>
class NpcController : public MannequinCvControllerBase {
public:
  using MannequinCvControllerBase::Register;
  void Register(const Ref<Settings>& settings) { emotionSetting = settings; }
  void Bind() {
    disposable = Postman::SceneBroker().Receive<Reservation>().Subscribe(
        [this](const Reservation& reservation) { Reserve(emotionSetting->GetSetting(reservation.Emotion())); });
    disposable.AddTo(binding);
  }
  // Disposing it ends the listening only: what was reserved is still said, while the controller lives.
  const Subscription& Disposable() const { return disposable; }

protected:
  using MannequinCvControllerBase::MannequinCvControllerBase;

private:
  Ref<Settings> emotionSetting;
  Subscription disposable;
  SubscriptionSlot binding;
};

class ArenaNpcController : public NpcController<ArenaEmotionSetting, ReserveArenaEmotion> {
public:
  ArenaNpcController();
};
class SmithNpcController : public NpcController<SmithEmotionSetting, ReserveSmithEmotion> {
public:
  SmithNpcController();
};

}  // namespace Radez::QV::Mannequin
