#include "engine/reactive/Subscription.h"

#include "engine/core/Object.h"

namespace Engine {

namespace {

class Action final : public Disposable {
public:
  explicit Action(std::function<void()> action) : action(std::move(action)) {}
  void Dispose() override {
    if (auto last = std::exchange(action, nullptr)) last();
  }
  bool HasEnded() const override { return !action; }

private:
  std::function<void()> action;
};

}  // namespace

Subscription Subscription::Of(std::function<void()> action) { return Subscription(new Action(std::move(action))); }

void Subscription::Dispose() const {
  if (!target) return;
  const Handle<Disposable> kept = target;  // the handle itself may lie in what is destroyed now
  kept->Dispose();
}

const Subscription& Subscription::AddTo(Object* owner) const {
  if (owner)
    owner->Tie(*this);
  else
    Dispose();
  return *this;
}

const Subscription& Subscription::AddTo(Subscriptions& bag) const {
  bag.Add(*this);
  return *this;
}

const Subscription& Subscription::AddTo(SubscriptionSlot& slot) const {
  slot.Set(*this);
  return *this;
}

void Subscriptions::Add(Subscription subscription) {
  if (isDisposed) return subscription.Dispose();
  if (subscription.HasEnded()) return;
  if (items.size() >= nextCleaning) {
    std::erase_if(items, [](const Subscription& item) { return item.HasEnded(); });
    nextCleaning = std::max<std::size_t>(16, items.size() * 2);
  }
  items.push_back(std::move(subscription));
}

void Subscriptions::Clear() {
  // Taken out first, since disposing re-enters.
  for (const Subscription& item : std::exchange(items, {})) item.Dispose();
}

void Subscriptions::Dispose() {
  isDisposed = true;
  Clear();
}

void SubscriptionSlot::Set(Subscription subscription) { std::exchange(current, std::move(subscription)).Dispose(); }

}  // namespace Engine
