#pragma once
// What a subscription, a routine or a planned action leaves behind: something that can be ended, and the places that end it.
#include <concepts>
#include <functional>
#include <utility>
#include <vector>

namespace Engine {

class Object;
template <class T>
class Ref;

// A shared owner of objects that count their users themselves. Main thread only, so counting is cheap.
template <class T>
class Handle {
public:
  Handle() = default;
  Handle(T* target) : target(target) {
    if (target) target->AddUser();
  }
  Handle(const Handle& other) : Handle(other.target) {}
  Handle(Handle&& other) noexcept : target(std::exchange(other.target, nullptr)) {}
  template <class U>
    requires std::convertible_to<U*, T*>
  Handle(const Handle<U>& other) : Handle(other.Get()) {}
  Handle& operator=(Handle other) noexcept {
    std::swap(target, other.target);
    return *this;
  }
  ~Handle() {
    if (target) target->RemoveUser();
  }

  T* Get() const { return target; }
  T* operator->() const { return target; }
  T& operator*() const { return *target; }
  explicit operator bool() const { return target != nullptr; }
  friend bool operator==(const Handle& a, const Handle& b) { return a.target == b.target; }

private:
  T* target = nullptr;
};

class Counted {
public:
  Counted() = default;
  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;
  void AddUser() { ++users; }
  void RemoveUser() {
    if (--users == 0) Release();
  }

protected:
  virtual ~Counted() = default;
  virtual void Release() { delete this; }
  int users = 0;
};

class Disposable : public Counted {
public:
  virtual void Dispose() = 0;
  virtual bool HasEnded() const = 0;
};

class Subscriptions;
class SubscriptionSlot;

// Dropping this handle changes nothing. Dispose ends the subscription, any number of times, also from inside its own handler.
class Subscription {
public:
  Subscription() = default;
  explicit Subscription(Handle<Disposable> target) : target(std::move(target)) {}
  // Runs the action once, at the first Dispose.
  static Subscription Of(std::function<void()> action);

  void Dispose() const;
  bool HasEnded() const { return !target || target->HasEnded(); }

  // The subscription ends with the object, at once when that is destroyed already.
  const Subscription& AddTo(Object* owner) const;
  template <class T>
  const Subscription& AddTo(const Ref<T>& owner) const {
    return AddTo(owner.AsObject());
  }
  const Subscription& AddTo(Subscriptions& bag) const;
  const Subscription& AddTo(SubscriptionSlot& slot) const;

private:
  Handle<Disposable> target;
};

// What bags and slots share: one that is a member of a component is cleared at the end of the component's life, and not only when its
// memory is freed, frames later. So no timer goes off in a component whose references read as none.
class SubscriptionHolder {
public:
  SubscriptionHolder(const SubscriptionHolder&) = delete;
  SubscriptionHolder& operator=(const SubscriptionHolder&) = delete;

  virtual void Clear() = 0;
  static void ClearAllWithin(const void* memory, std::size_t size);

protected:
  SubscriptionHolder() = default;
  ~SubscriptionHolder();
  void MarkUsed();

private:
  bool isUsed = false;
};

// A bag of subscriptions: ends them when it is cleared or destroyed. The last member of a plain object that subscribes.
class Subscriptions final : public SubscriptionHolder {
public:
  Subscriptions() = default;
  ~Subscriptions() { Dispose(); }

  void Add(Subscription subscription);
  void Clear() override;  // ends all; the bag stays usable
  void Dispose();         // ends all, and whatever is added later

private:
  std::vector<Subscription> items;
  std::size_t nextCleaning = 16;
  bool isDisposed = false;
};

// Holds one subscription: a new one ends the old. Clear first when both share something.
class SubscriptionSlot final : public SubscriptionHolder {
public:
  SubscriptionSlot() = default;
  ~SubscriptionSlot() { Clear(); }

  void Set(Subscription subscription);
  void Clear() override { Set({}); }
  bool IsEmpty() const { return current.HasEnded(); }

private:
  Subscription current;
};

// Raised by disposal; a running routine looks at it and cleans up.
class CancelFlag {
public:
  CancelFlag() : state(new State) {}
  bool IsRaised() const { return state->raised; }
  void Raise() const { state->raised = true; }
  explicit operator bool() const { return IsRaised(); }

private:
  struct State : Counted {
    bool raised = false;
  };
  Handle<State> state;
};

}  // namespace Engine
