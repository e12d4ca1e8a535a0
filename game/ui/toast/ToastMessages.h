#pragma once
#include "engine/maths/Rect.h"
#include "engine/ui/Texture.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Toast {

enum class ToastType : std::int32_t {
  System = 1,  // out of battle
  Battle,
  Effect,  // the battle's large banners
  Force,   // everywhere, and before the others
};
enum class MessageType : std::int32_t { None, Info, Warning };
ENUM_NAMES(MessageType, None, Info, Warning)
enum class EffectType : std::int32_t { None = 0, PositiveA = 1, NegativeA = 11, NegativeB = 12 };
ENUM_NAMES(EffectType, None, PositiveA, NegativeA, NegativeB)

// Who talks, and what face he makes.
enum class TalkerType : std::int32_t { Heroine01 = 1, Heroine02 };
ENUM_NAMES(TalkerType, Heroine01, Heroine02)
enum class IconType : std::int32_t { Default = 1, Joy, Anger, Sad, Surprised };
ENUM_NAMES(IconType, Default, Joy, Anger, Sad, Surprised)

struct ToastMessage {
  QV::Toast::MessageType MessageType = QV::Toast::MessageType::None;
  QV::Toast::EffectType EffectType = QV::Toast::EffectType::None;
  std::string Message;
  Seconds Duration{0};
};

struct InstantTalk {
  std::string TalkerName;
  std::string Message;
  Ref<Engine::Texture> Icon;
  Engine::Rect IconArea{vec2(0), vec2(1)};  // in parts of the texture
  Seconds Duration{0};
};

}  // namespace Radez::QV::Toast
