/*
 * Ends things and keeps track of the places that end them. A subscription passes Dispose on to its
 * shared target; bags and slots enter themselves in a map ordered by address once they hold
 * something live, so that clearing a component's memory is a walk over one address range. Handlers
 * may re-enter, so state is changed before a foreign action runs.
 */
#include "engine/reactive/Subscription.h"

#include <map>

#include "engine/core/Object.h"

namespace Engine {

namespace {

class Action final : public Disposable {
public:
  explicit Action(std::function<void()> action) : action(std::move(action)) {}
  void Dispose() override {
    // Emptied before the call: an action that disposes its own subscription finds nothing left to
    // run.
    if (auto last = std::exchange(action, nullptr)) last();
  }
  bool HasEnded() const override { return !action; }

private:
  std::function<void()> action;
};

// All that have ever held something, by where they lie.
std::map<std::uintptr_t, SubscriptionHolder*>& UsedHolders() {
  // Never deleted, so that holders destroyed at the end of the process can still erase themselves.
  static auto* holders = new std::map<std::uintptr_t, SubscriptionHolder*>();
  return *holders;
}
std::uintptr_t AddressOf(const void* memory) { return reinterpret_cast<std::uintptr_t>(memory); }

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

SubscriptionHolder::~SubscriptionHolder() {
  if (isUsed) UsedHolders().erase(AddressOf(this));
}

void SubscriptionHolder::MarkUsed() {
  if (!std::exchange(isUsed, true)) UsedHolders().emplace(AddressOf(this), this);
}

void SubscriptionHolder::ClearAllWithin(const void* memory, std::size_t size) {
  // Each is looked for anew, since disposing re-enters.
  for (std::uintptr_t from = AddressOf(memory);;) {
    const auto next = UsedHolders().lower_bound(from);
    if (next == UsedHolders().end() || next->first >= AddressOf(memory) + size) return;
    // Moved on before clearing, since the iterator may be stale afterwards. After a holder at
    // 0x100 the search goes on at 0x101.
    from = next->first + 1;
    next->second->Clear();
  }
}

void Subscriptions::Add(Subscription subscription) {
  if (isDisposed) return subscription.Dispose();
  if (subscription.HasEnded()) return;
  if (items.size() >= nextCleaning) {
    std::erase_if(items, [](const Subscription& item) { return item.HasEnded(); });
    // Sweeping waits until the bag has doubled: with 20 live items left the next one comes at 40,
    // with 3 left at 16. So adding stays cheap on average.
    nextCleaning = std::max<std::size_t>(16, items.size() * 2);
  }
  MarkUsed();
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

void SubscriptionSlot::Set(Subscription subscription) {
  if (!subscription.HasEnded()) MarkUsed();
  // The new one is in place before the old is disposed, so a handler that sets the slot again is
  // not overwritten.
  std::exchange(current, std::move(subscription)).Dispose();
}

}  // namespace Engine
