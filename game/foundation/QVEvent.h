#pragma once
// Messages between parts of the game that hold no references to each other. Each is a class of its own, a line or two:
//
//   struct PopupClosedEvent : QVEvent<PopupClosedEvent, std::uint32_t> {
//     PARAMETERS(PopupID)
//   };
//
//   PopupClosedEvent::Get(id).PublishGlobal();
//   Postman::GlobalBroker().Receive<PopupClosedEvent>().Subscribe([this](const auto& closed) { Forget(closed.PopupID()); }).AddTo(this);
//
// A class has one shared message, which each Get fills anew: receivers read it during their call and keep nothing of it.
#include "engine/core/Single.h"
#include "engine/data/Text.h"
#include "game/foundation/Postman.h"

namespace Radez::QV {

struct IPublishable {
  virtual ~IPublishable() = default;
  virtual void PublishGlobal() const = 0;
  virtual void PublishScene() const = 0;
  virtual void PublishObject(const Ref<SceneObject>& object) const = 0;  // nobody hears it when the object has no broker
};

template <class... Types>
class QVEvent;

namespace Detail {

// The values of a message, by their places. Battles know a hundred messages, and a tuple of the library takes the compiler far longer.
template <std::size_t index, class T>
struct Parameter {
  T value{};
};
template <class Indices, class... Types>
struct ParametersAt;
template <std::size_t... index, class... Types>
struct ParametersAt<std::index_sequence<index...>, Types...> : Parameter<index, Types>... {
  template <class F>
  void ForEach(F action) const {
    (action(static_cast<const Parameter<index, Types>&>(*this).value), ...);
  }
  template <class... Values>
  void Set(const Values&... values) {
    ((static_cast<Parameter<index, Types>&>(*this).value = values), ...);
  }
};
template <std::size_t index, class T>
const T& ValueOf(const Parameter<index, T>& parameter) {
  return parameter.value;
}

}  // namespace Detail

// What all messages have in common.
template <>
class QVEvent<> : public IPublishable {
public:
  virtual void CleanUp() {}
  // Lets go of what the shared messages still hold from their last use.
  static void CleanUpAll();

protected:
  static void AddIntance(QVEvent& message);
};

template <class TEvent, class... Parameters>
class QVEvent<TEvent, Parameters...> : public QVEvent<> {
  // Texts are handed in as views and copied into the string that is there: publishing costs no memory. Small values are copied, since they
  // may come from this very message.
  template <class T>
  static constexpr bool isSmall = std::is_trivially_copyable_v<T> && sizeof(T) <= 16;
  template <class T>
  using Argument = std::conditional_t<std::is_same_v<T, std::string>, std::string_view, std::conditional_t<isSmall<T>, T, const T&>>;

public:
  static TEvent& Instance() {
    struct Shared {
      Shared() { AddIntance(message); }
      TEvent message;
    };
    return Engine::Single<Shared>().message;
  }
  static TEvent& Get(Argument<Parameters>... values) { return Instance().Set(values...); }
  TEvent& Set(Argument<Parameters>... values) {
    parameters.Set(values...);
    return static_cast<TEvent&>(*this);
  }
  void CleanUp() override { parameters = {}; }

  void PublishGlobal() const override { Postman::GlobalBroker().Publish(AsEvent()); }
  void PublishScene() const override { Postman::SceneBroker().Publish(AsEvent()); }
  void PublishObject(const Ref<SceneObject>& object) const override {
    if (const auto broker = Postman::FindObjectBroker(object)) broker->Publish(AsEvent());
  }

  // "[PopupClosedEvent: param1=5]"
  std::string ToString() const;

protected:
  template <std::size_t index>
  const auto& ValueAt() const {
    return Detail::ValueOf<index>(parameters);
  }

private:
  const TEvent& AsEvent() const { return static_cast<const TEvent&>(*this); }
  Detail::ParametersAt<std::index_sequence_for<Parameters...>, Parameters...> parameters;
};

// Names a message's values, in their order.
#define PARAMETERS(first, ...) HOUSE_PARAMETER(0, first) __VA_OPT__(HOUSE_PARAMETERS_1(__VA_ARGS__))
#define HOUSE_PARAMETERS_1(name, ...) HOUSE_PARAMETER(1, name) __VA_OPT__(HOUSE_PARAMETERS_2(__VA_ARGS__))
#define HOUSE_PARAMETERS_2(name, ...) HOUSE_PARAMETER(2, name) __VA_OPT__(HOUSE_PARAMETER(3, __VA_ARGS__))
#define HOUSE_PARAMETER(index, name) \
  const auto& name() const { return ValueAt<index>(); }

namespace Detail {

template <class T>
std::string TextOf(const T& value) {
  if constexpr (requires { EnumNamesOf(value); }) {
    for (const Engine::EnumName& name : EnumNamesOf(value))
      if (name.Value == static_cast<std::int64_t>(value)) return std::string(name.Name);
  }
  if constexpr (std::is_enum_v<T>)
    return std::to_string(static_cast<std::int64_t>(value));
  else if constexpr (std::is_arithmetic_v<T> || std::is_convertible_v<T, std::string_view>)
    return Engine::Format("{0}", value);
  else if constexpr (requires { Engine::ToText(value); })
    return Engine::ToText(value);
  else if constexpr (requires { value.AsObject(); })
    return value ? value.AsObject()->Name() : "";
  else if constexpr (requires { value == nullptr; })
    return value == nullptr ? "" : std::string(Engine::TypeName<T>());
  else
    return std::string(Engine::TypeName<T>());
}

}  // namespace Detail

template <class TEvent, class... Parameters>
std::string QVEvent<TEvent, Parameters...>::ToString() const {
  std::string text = "[" + std::string(Engine::Detail::WithoutNamespaces(Engine::TypeName<TEvent>()));
  auto add = [&text, number = 0](const auto& value) mutable {
    text += (number == 0 ? ": param" : ", param") + std::to_string(number + 1) + "=" + Detail::TextOf(value);
    ++number;
  };
  parameters.ForEach(add);
  return text + "]";
}

}  // namespace Radez::QV
