#pragma once
#include <string>

#include "engine/reactive/Observable.h"

// Writes down what a stream gives: "1 2 |" ends well, "1 !oops" with an error.
class Trace {
public:
  template <class T>
  Engine::Subscription Follow(const Engine::Observable<T>& stream) {
    return stream
        .Subscribe([this](const T& value) { Add(ToText(value)); }, [this](const std::exception_ptr& error) { Add("!" + Message(error)); },
                   [this] { Add("|"); })
        .AddTo(subscriptions);
  }
  template <class T>
  static std::string Of(const Engine::Observable<T>& stream) {
    Trace trace;
    trace.Follow(stream).Dispose();
    return trace.text;
  }
  void Add(const std::string& entry) { text += (text.empty() ? "" : " ") + entry; }
  std::string Take() { return std::exchange(text, {}); }

private:
  static std::string ToText(const std::string& value) { return value; }
  static std::string ToText(const char* value) { return value; }
  static std::string ToText(Engine::Unit) { return "."; }
  template <class T>
    requires std::is_arithmetic_v<T>
  static std::string ToText(T value) {
    return std::to_string(value);
  }
  template <class T>
  static std::string ToText(const std::vector<T>& list) {
    std::string text;
    for (const T& each : list) text += (text.empty() ? "" : ",") + ToText(each);
    return "[" + text + "]";
  }
  template <class... T>
  static std::string ToText(const std::tuple<T...>& values) {
    return std::apply([](const T&... each) { return ToText(std::vector<std::string>{ToText(each)...}); }, values);
  }
  template <class A, class B>
  static std::string ToText(const std::pair<A, B>& pair) {
    return ToText(std::tuple<A, B>(pair.first, pair.second));
  }
  static std::string Message(const std::exception_ptr& error) {
    try {
      std::rethrow_exception(error);
    } catch (const std::exception& exception) { return exception.what(); }
  }
  std::string text;
  Engine::Subscriptions subscriptions;
};
