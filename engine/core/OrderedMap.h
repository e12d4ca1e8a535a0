#pragma once
#include <list>
#include <optional>
#include <unordered_map>

namespace Engine {

// A map that is walked in the order in which its keys came. What the game can see the order of is kept in one of these, never in a
// plain hash map.
template <class K, class V>
class OrderedMap {
public:
  using Entry = std::pair<const K, V>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> list) {
    for (const auto& [key, value] : list) Set(key, value);
  }
  OrderedMap(const OrderedMap& other) {
    for (const auto& [key, value] : other.entries) Set(key, value);
  }
  OrderedMap(OrderedMap&&) noexcept = default;  // a moved list keeps its places
  OrderedMap& operator=(OrderedMap other) noexcept {
    entries.swap(other.entries);
    places.swap(other.places);
    return *this;
  }

  V* Find(const K& key) {
    const auto found = places.find(key);
    return found == places.end() ? nullptr : &found->second->second;
  }
  const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Has(const K& key) const { return places.contains(key); }

  // A present key keeps its place.
  V& Set(const K& key, V value) {
    if (V* present = Find(key)) return *present = std::move(value);
    entries.emplace_back(key, std::move(value));
    places.emplace(key, std::prev(entries.end()));
    return entries.back().second;
  }
  V& operator[](const K& key) {
    if (V* present = Find(key)) return *present;
    return Set(key, V());
  }
  std::optional<V> Take(const K& key) {
    const auto found = places.find(key);
    if (found == places.end()) return {};
    std::optional<V> value(std::move(found->second->second));
    entries.erase(found->second);
    places.erase(found);
    return value;
  }
  bool Remove(const K& key) { return Take(key).has_value(); }
  void Clear() {
    places.clear();
    entries.clear();
  }

  std::size_t Count() const { return entries.size(); }
  bool IsEmpty() const { return entries.empty(); }
  auto begin() { return entries.begin(); }
  auto end() { return entries.end(); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

private:
  std::list<Entry> entries;
  std::unordered_map<K, typename std::list<Entry>::iterator> places;
};

}  // namespace Engine
