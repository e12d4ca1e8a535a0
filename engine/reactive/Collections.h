#pragma once
// Lists and maps that tell their changes. They have changed before they tell, so that handlers may read them.
#include "engine/core/OrderedMap.h"
#include "engine/reactive/Property.h"

namespace Engine {

template <class T>
class ReactiveList {
public:
  struct Change {
    std::size_t Index;
    T Value;
  };

  const std::vector<T>& Items() const { return items; }
  std::size_t Count() const { return items.size(); }
  bool IsEmpty() const { return items.empty(); }
  const T& operator[](std::size_t index) const { return items.at(index); }
  auto begin() const { return items.begin(); }
  auto end() const { return items.end(); }

  void Add(T value) { Insert(items.size(), std::move(value)); }
  void Insert(std::size_t index, T value) {
    items.insert(items.begin() + static_cast<std::ptrdiff_t>(index), value);
    added.OnNext({index, std::move(value)});
    countChanged.OnNext(items.size());
  }
  // False when the value is not in the list.
  bool Remove(const T& value) {
    const auto found = std::find(items.begin(), items.end(), value);
    if (found == items.end()) return false;
    RemoveAt(static_cast<std::size_t>(found - items.begin()));
    return true;
  }
  void RemoveAt(std::size_t index) {
    T value = std::move(items.at(index));
    items.erase(items.begin() + static_cast<std::ptrdiff_t>(index));
    removed.OnNext({index, std::move(value)});
    countChanged.OnNext(items.size());
  }
  void Replace(std::size_t index, T value) {
    items.at(index) = value;
    replaced.OnNext({index, std::move(value)});
  }
  void Clear() {
    if (items.empty()) return;
    items.clear();
    cleared.OnNext();
    countChanged.OnNext(0);
  }

  Observable<Change> WhenAdded() const { return added; }
  Observable<Change> WhenRemoved() const { return removed; }
  Observable<Change> WhenReplaced() const { return replaced; }
  Observable<Unit> WhenCleared() const { return cleared; }
  Observable<std::size_t> WhenCountChanged() const { return countChanged; }

private:
  std::vector<T> items;
  Subject<Change> added, removed, replaced;
  Subject<Unit> cleared;
  Subject<std::size_t> countChanged;
};

// Keeps the order of insertion. Present entries are not replayed to new subscribers; every write of a present key is a replacement.
template <class K, class V>
class ReactiveMap {
public:
  struct Change {
    K Key;
    V Value;
  };
  struct Replacement {
    K Key;
    V Old, New;
  };

  const OrderedMap<K, V>& Items() const { return items; }
  std::size_t Count() const { return items.Count(); }
  const V* Find(const K& key) const { return items.Find(key); }
  bool Has(const K& key) const { return items.Find(key) != nullptr; }
  auto begin() const { return items.begin(); }
  auto end() const { return items.end(); }

  void Set(const K& key, V value) {
    if (V* present = items.Find(key)) {
      V old = std::exchange(*present, value);
      replaced.OnNext({key, std::move(old), std::move(value)});
    } else {
      items.Set(key, value);
      added.OnNext({key, std::move(value)});
    }
  }
  bool Remove(const K& key) {
    std::optional<V> old = items.Take(key);
    if (!old) return false;
    removed.OnNext({key, std::move(*old)});
    return true;
  }
  void Clear() {
    while (!items.IsEmpty()) Remove(K(items.begin()->first));
  }

  Observable<Change> WhenAdded() const { return added; }
  Observable<Replacement> WhenReplaced() const { return replaced; }
  Observable<Change> WhenRemoved() const { return removed; }

private:
  OrderedMap<K, V> items;
  Subject<Change> added, removed;
  Subject<Replacement> replaced;
};

// Runs one request at a time behind a shared flag: false while the request runs, true again however it ends. Buttons bound to one flag
// lock together.
class Command {
public:
  explicit Command(ReactiveProperty<bool> canRun = ReactiveProperty<bool>(true)) : canRun(std::move(canRun)) {}

  // Subscribes the stream unless the flag is down.
  template <class T>
  Subscription Run(const Observable<T>& request) const {
    if (!canRun.Value()) return {};
    canRun.Set(false);
    return request.Finally([flag = canRun] { flag.Set(true); }).Subscribe();
  }

private:
  ReactiveProperty<bool> canRun;
};

}  // namespace Engine
