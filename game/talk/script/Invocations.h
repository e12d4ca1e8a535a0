#pragma once
// The steps of a story. A script plays nothing itself: each function that it calls publishes one of these records, and most of them become
// events of the timeline. Times are seconds; states and bones go by the ids of their names.
#include <map>

#include "engine/script/Interpreter.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Vidivuvi::Invocations {

// Puppets, tracks, signals and choices are named by any value of the script: "12" is not 12.
using Id = Engine::Script::Value;
// How much of each look a part of the face shows, by the look's name without "Mouth_", "Eye_" or "Brow_".
using BlendParameters = std::map<std::string, float>;

struct RegisterAsset {
  std::int32_t AssetTypeId;
  std::string AssetName;
  bool operator==(const RegisterAsset&) const = default;
};

struct AudioPlayer {
  struct Play {
    std::string CueSheetName, CueName;
    std::int32_t AudioTypeId, Channel;
  };
  struct Stop {
    std::string CueSheetName, CueName;
    std::int32_t AudioTypeId, Channel;
  };
};

struct ConditionalBranch {
  struct Begin {
    Id Key;
    Engine::Script::Value Condition;
    // Asks the condition about what was chosen under the key. Unlike in the script, 0 is a no.
    bool IsSatisfied(const std::unordered_map<Id, Engine::Script::Value>& variables) const {
      const auto chosen = variables.find(Key);
      return Condition({chosen == variables.end() ? Engine::Script::Value() : chosen->second}).AsCondition();
    }
  };
  struct End {};
};

struct Dialogue {
  struct Page {
    struct Begin {
      bool AllowFullSkip;  // a tap hurries all tracks, not only the text
    };
    struct End {
      bool AllowEmptyPage;
    };
    struct Visibility {
      bool Value;
    };
  };
  struct Speech {
    std::string SpeakerName;
  };
  struct Narration {};
  struct Word {
    std::string Content;
    bool Secret;  // shown, but left out of the log
  };
  struct SpeechRate {
    float Speed;  // letters a second
  };
  struct Choose {
    Id Key;
    std::vector<std::string> Items;
  };
};

struct Effect {
  struct Curtain {
    struct SetColor {
      Colour Color;
      float Duration;
    };
  };
  struct Play {
    Id PuppetId;
  };
  struct Stop {
    Id PuppetId;
  };
};

struct FlowLine {
  struct Start {
    std::string Name, LayerName;
    std::int32_t StateNameHash;
  };
  struct Bind {
    std::string Name;
    Id PuppetId;
    std::string MovingPointName;
  };
};

struct Location {
  struct SetLocationActive {
    std::string LocationName;
    bool IsActive;
  };
  struct BindToPuppet {
    std::string LocationName, ObjectName;
    Id PuppetId;
  };
};

struct Puppet {
  struct BindAsset {
    std::string AssetName;
    Id PuppetId;
  };
  struct SetActive {
    Id PuppetId;
    bool IsActive;
  };
  struct Translate {
    Id PuppetId;
    vec3 Position;
  };
  struct Rotate {
    Id PuppetId;
    quat Rotation;
  };
  struct Scaling {
    Id PuppetId;
    vec3 Scale;
  };
  struct Attach {
    Id PuppetId;
    std::int32_t BoneId;
    Id AttachmentPuppetId;
  };
  struct PlayAnimation {
    Id PuppetId;
    std::string layerName;
    std::int32_t StateNameHash;
    float TransitionDuration;
    bool HasLayerName() const { return !layerName.empty(); }
    bool IsCrossFade() const { return TransitionDuration > 0; }
  };
  struct LookAt {
    Id PuppetId;
    float Horizontal, Vertical, Duration;
  };
  struct LookAtTarget {
    Id PuppetId, TargetPuppetId;
    float Duration;
  };
  struct Mouth {
    Id PuppetId;
    BlendParameters Parameters;
    float Duration;
  };
  struct PlayMouthAnimation {
    Id PuppetId;
    std::int32_t StateNameHash;
    float TransitionDuration;
  };
  struct Eye {
    Id PuppetId;
    BlendParameters Parameters;
  };
  struct PlayEyeAnimation {
    Id PuppetId;
    std::int32_t StateNameHash;
  };
  struct SwitchAutoBlink {
    Id PuppetId;
    bool IsEnabled;
  };
  struct SetAutoBlinkParameter {
    Id PuppetId;
    float MinInterval, MaxInterval;
  };
  struct Brow {
    Id PuppetId;
    BlendParameters Parameters;
    float Duration;
  };
};

struct Signal {
  struct Send {
    Id Channel;
  };
  struct Receive {
    Id Channel;
  };
  struct Reset {
    Id Channel;
    bool IsAll() const { return Channel.IsNil(); }
  };
};

// Nobody listens to the ends: a block or a track lasts until the next one begins.
struct Timeline {
  struct Block {
    struct Begin {};
    struct End {};
  };
  struct Track {
    struct Begin {
      Id TrackId;
    };
    struct End {};
  };
};

struct Tutorial {
  struct ShowUserContract {};
};

struct WaitFor {
  struct Time {
    float DueTime;
  };
};

}  // namespace Radez::QV::Vidivuvi::Invocations

namespace Radez::QV::Talk {

namespace Steps = Vidivuvi::Invocations;

// What the stage makes of an asset that a script registers.
enum class AssetTypeId : std::int32_t {
  Model,
  Location,
  AnimatorController,
  FacialAnimatorController,
  LookAtAnimatorController,
  AudioLibrary,
  FlowLine,
  Effect,
};
ENUM_NAMES(AssetTypeId, Model, Location, AnimatorController, FacialAnimatorController, LookAtAnimatorController, AudioLibrary, FlowLine,
           Effect)

enum class AudioTypeId : std::int32_t { BGM, SE, CV };
ENUM_NAMES(AudioTypeId, BGM, SE, CV)

// The stage is set: the tip that was shown while loading may go.
struct ReadyToStart {};

struct Settings {
  struct SetAutoModeWaitTime {
    float Value;
  };
};

}  // namespace Radez::QV::Talk
