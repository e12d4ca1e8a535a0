#pragma once
// Story scripts. Each story has an interpreter of its own with fresh globals, and nothing but calculation and what the game hands in:
// stories are downloaded.
//
//   Interpreter lua;
//   lua.Set("TALK_STORY_CODE", 10000003u);
//   lua.Function("Vidivuvi_WaitFor_Time", [&](float dueTime) { broker.Publish(WaitFor::Time{dueTime}); });
//   lua.Run(text, "story 10000003");
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/data/Errors.h"

namespace Engine {

// The script's own error: where it stands, and why.
class ScriptError : public FormatError {
public:
  using FormatError::FormatError;
  std::string Why() const { return what() + (Where().empty() ? 0 : Where().size() + 2); }
};

namespace Script {

class State;  // the interpreter's inside; values keep it alive

// A table or a function of the script. Equal only when it is the same.
class Handle {
public:
  Handle() = default;
  Handle(std::shared_ptr<State> state, int slot, const void* identity);
  const void* Identity() const { return slot ? slot->identity : nullptr; }
  void Push() const;
  State& Owner() const { return *slot->state; }
  explicit operator bool() const { return slot != nullptr; }

private:
  struct Slot {
    Slot(std::shared_ptr<State> state, int number, const void* identity) : state(std::move(state)), number(number), identity(identity) {}
    Slot(const Slot&) = delete;
    std::shared_ptr<State> state;
    int number;
    const void* identity;
    ~Slot();
  };
  std::shared_ptr<const Slot> slot;
};

class Table : public Handle {
public:
  using Handle::Handle;
};
class Function : public Handle {
public:
  using Handle::Handle;
};

// Anything that a script can hold. Nil is a valid key of the game's maps; "12" is not 12.
class Value {
public:
  using Content = std::variant<std::monostate, bool, double, std::string, Table, Function>;
  Value() = default;
  Value(Content content) : content(std::move(content)) {}
  const Content& Get() const { return content; }
  bool IsNil() const { return content.index() == 0; }
  bool IsTruthy() const;     // all but nil and false
  bool AsCondition() const;  // true, or a number other than 0
  // Calls a function of the script; also after Run, while a story plays.
  Value operator()(std::initializer_list<Value> arguments = {}) const;
  friend bool operator==(const Value& a, const Value& b);

private:
  Content content;
};

// How a script's value is read as a parameter. `complain` raises an error that names the function and the argument.
struct Argument {
  const Value& value;
  const std::function<void(const char* wanted)>& complain;
};
void Read(const Argument& argument, std::optional<std::string>& to);
void Read(const Argument& argument, std::string& to);
void Read(const Argument& argument, bool& to);
void Read(const Argument& argument, double& to);  // numbers and numeric texts; else 0
void Read(const Argument& argument, Value& to);
void Read(const Argument& argument, std::vector<std::string>& to);      // entries 1..n up to the first nil
void Read(const Argument& argument, std::map<std::string, float>& to);  // the numbers under texts; other entries are left out
void Read(const Argument& argument, Table& to);
void Read(const Argument& argument, Function& to);
// Cut toward zero and wrapped to the width; what is no number, or beyond 64 bits, is 0.
std::int64_t ToInteger(double number);
float ToFloat(double number);  // beyond its range: the nearest that there is
template <class Number>
  requires(std::is_arithmetic_v<Number> && !std::is_same_v<Number, bool> && !std::is_same_v<Number, double>)
void Read(const Argument& argument, Number& to) {
  double number = 0;
  Read(argument, number);
  if constexpr (std::is_integral_v<Number>)
    to = static_cast<Number>(ToInteger(number));
  else
    to = ToFloat(number);
}

}  // namespace Script

class Interpreter {
public:
  Interpreter();

  void Set(const std::string& name, Script::Value value);
  template <class T>
    requires std::is_arithmetic_v<T>
  void Set(const std::string& name, T value) {
    if constexpr (std::is_same_v<T, bool>)
      Set(name, Script::Value(Script::Value::Content(value)));
    else
      Set(name, Script::Value(Script::Value::Content(static_cast<double>(value))));
  }
  void Set(const std::string& name, const char* text) { Set(name, Script::Value(Script::Value::Content(std::string(text)))); }
  void SetTable(const std::string& name, const std::vector<std::pair<std::string, double>>& entries);

  // A function of the game that scripts may call. It may return a text, or raise a ScriptError, which then names the line of
  // the call. A name that is there is replaced.
  template <class F>
  void Function(const std::string& name, F function) {
    Bind(name, std::function(std::move(function)));
  }

  // Runs one text as a whole, once. An error of the script is a ScriptError, one of the game comes out as it was thrown. A script that
  // does not end, or takes more memory than any story needs, is stopped.
  void Run(const std::string& text, const std::string& name);

  // The lines that have led to the function of the game which is being called, or to the last error: the innermost first.
  std::vector<int> Lines() const;

private:
  using Caller =
      std::function<std::optional<std::string>(const std::vector<Script::Value>&, const std::function<void(std::size_t, const char*)>&)>;
  void Bind(const std::string& name, Caller function, int);
  template <class Result, class... Parameters>
  void Bind(const std::string& name, std::function<Result(Parameters...)> function) {
    Bind(
        name,
        [function](const std::vector<Script::Value>& values, const auto& complain) -> std::optional<std::string> {
          std::tuple<std::decay_t<Parameters>...> arguments;
          std::apply(
              [&](auto&... each) {
                std::size_t index = 0;
                const auto read = [&](auto& to) {
                  static const Script::Value nil;
                  const std::size_t place = index++;
                  const std::function<void(const char*)> complainHere = [&complain, place](const char* wanted) { complain(place, wanted); };
                  Script::Read({place < values.size() ? values[place] : nil, complainHere}, to);
                };
                (read(each), ...);
              },
              arguments);
          if constexpr (std::is_void_v<Result>) {
            std::apply(function, arguments);
            return {};
          } else {
            return std::apply(function, arguments);
          }
        },
        0);
  }
  std::shared_ptr<Script::State> state;
};

}  // namespace Engine

template <>
struct std::hash<Engine::Script::Value> {
  std::size_t operator()(const Engine::Script::Value& value) const noexcept;
};
