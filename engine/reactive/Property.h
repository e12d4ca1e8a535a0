#pragma once
// Values that tell their changes.
#include "engine/reactive/Subject.h"

namespace Engine {

enum class Notify { Changes, EverySet };

namespace Detail {

// The untyped half of a property: who listens, and its end.
class PropertyCore : public Source {
public:
  void Connect(Node& receiver) override;
  void Publish(const void* value) { receivers.NextLatest(value); }
  void Complete();
  bool HasEnded() const { return hasEnded; }

  int senders = 0;
  Receivers receivers;

protected:
  virtual void Tell(Node& receiver) = 0;

private:
  bool hasEnded = false;
};

template <class T>
class PropertySource final : public PropertyCore {
public:
  ~PropertySource() override { following.Dispose(); }
  std::optional<T> value;
  Subscription following;  // of the stream that it shows, if any

protected:
  void Tell(Node& receiver) override {
    if (!value) return;
    const T present = *value;  // a handler may set another
    receiver.Next(&present);
  }
};

}  // namespace Detail

// Gives its value inside Subscribe, then changes. It may hold none yet.
template <class T>
class ReadOnlyProperty : public Observable<T> {
public:
  ReadOnlyProperty() : ReadOnlyProperty(new Detail::PropertySource<T>()) {}
  const T& Value() const {
    if (!core->value) throw std::logic_error("a property was read that holds no value yet");
    return *core->value;
  }
  bool HasValue() const { return core->value.has_value(); }

protected:
  explicit ReadOnlyProperty(Detail::PropertySource<T>* source) : Observable<T>(Detail::SourceHandle(source)), core(source) {}
  friend class Observable<T>;
  Handle<Detail::PropertySource<T>> core;
};

// Copies are the same property. Setting an equal value is silent, unless every set is to be told. Sets that follow one another are
// never merged. One made from inside a delivery reaches everybody, and the interrupted delivery is not taken up again.
template <class T>
class ReactiveProperty : public ReadOnlyProperty<T> {
public:
  ReactiveProperty() { ++this->core->senders; }
  explicit ReactiveProperty(T value, Notify notify = Notify::Changes) : notify(notify) {
    ++this->core->senders;
    this->core->value.emplace(std::move(value));
  }
  explicit ReactiveProperty(Notify notify) : notify(notify) { ++this->core->senders; }
  ReactiveProperty(const ReactiveProperty& other) : ReadOnlyProperty<T>(other), notify(other.notify) { ++this->core->senders; }
  ReactiveProperty& operator=(const ReactiveProperty& other) {
    if (this->core == other.core) return *this;
    Leave();
    ReadOnlyProperty<T>::operator=(other);
    notify = other.notify;
    ++this->core->senders;
    return *this;
  }
  ~ReactiveProperty() { Leave(); }

  void Set(T value) const {
    const auto core = this->core;
    if (core->HasEnded()) return;
    if constexpr (Detail::Comparable<T>)
      if (notify == Notify::Changes && core->value && *core->value == value) return;
    core->value.emplace(value);
    core->Publish(&value);
  }
  void SetAndTell(T value) const {
    const auto core = this->core;
    if (core->HasEnded()) return;
    core->value.emplace(value);
    core->Publish(&value);
  }
  // Completes its receivers; the value can still be read.
  void Dispose() const { this->core->Complete(); }

private:
  void Leave() {
    if (--this->core->senders == 0) this->core->receivers.Forget();
  }
  Notify notify = Notify::Changes;
};

template <class T>
ReadOnlyProperty<T> Observable<T>::ToProperty(std::optional<T> first) const {
  ReadOnlyProperty<T> property;
  auto* core = property.core.Get();
  core->value = std::move(first);
  core->following = Subscribe(
      [core](const T& value) {
        if constexpr (Detail::Comparable<T>)
          if (core->value && *core->value == value) return;
        core->value.emplace(value);
        core->Publish(&value);
      },
      [](const std::exception_ptr& error) { std::rethrow_exception(error); }, [core] { core->Complete(); });
  return property;
}

}  // namespace Engine
