#pragma once
// The machinery below Observable<T>, without types: ordinary code that every stream of the game runs through.
//
// A running subscription is a small tree of nodes. Its root is the receiver; every operator adds a node that feeds it. The tree is
// owned as a whole: it lives while somebody outside refers to any of its nodes (a source that will deliver, a timer, an observer,
// the handle that Subscribe gave) and is freed when nobody does. So a chain needs no care at all, and a handler that disposes its
// own subscription, or destroys its source, never runs on freed memory.
#include <cstddef>
#include <cstdint>
#include <exception>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/reactive/Subscription.h"

namespace Engine::Detail {

// A function object behind plain functions, kept in place when it is small.
class Function {
public:
  using Caller = void (*)(void* function, const void* value, void* context);

  Function() = default;
  template <class F>
  Function(F made, Caller call) : call(call) {
    static constexpr bool fits = sizeof(F) <= sizeof(place) && alignof(F) <= alignof(void*) && std::is_nothrow_move_constructible_v<F>;
    if constexpr (fits) {
      static constexpr Table inPlace{[](void* to, void* from) noexcept {
                                       new (to) F(std::move(*static_cast<F*>(from)));
                                       static_cast<F*>(from)->~F();
                                     },
                                     [](void* at) noexcept { static_cast<F*>(at)->~F(); }};
      function = new (place) F(std::move(made));
      table = &inPlace;
    } else {
      static constexpr Table onHeap{nullptr, [](void* at) noexcept { delete static_cast<F*>(at); }};
      function = new F(std::move(made));
      table = &onHeap;
    }
  }
  Function(Function&& other) noexcept { Take(other); }
  Function& operator=(Function&& other) noexcept {
    if (this != &other) {
      Clear();
      Take(other);
    }
    return *this;
  }
  ~Function() { Clear(); }

  explicit operator bool() const { return function != nullptr; }
  void operator()(const void* value, void* context = nullptr) { call(function, value, context); }

private:
  struct Table {
    void (*move)(void* to, void* from) noexcept;  // none for those on the heap
    void (*destroy)(void*) noexcept;
  };
  void Clear() {
    if (void* old = std::exchange(function, nullptr)) table->destroy(old);
  }
  void Take(Function& other) {
    function = std::exchange(other.function, nullptr);
    table = other.table;
    call = other.call;
    if (!function || !table->move) return;
    table->move(place, function);
    function = place;
  }

  void* function = nullptr;  // in `place` when it fits there
  Caller call = nullptr;
  const Table* table = nullptr;
  alignas(void*) std::byte place[32];
};

// A copy of a value whose type is known only to its maker.
class Box {
public:
  Box() = default;
  template <class T>
  static Box Of(T value) {
    return Box(new T(std::move(value)), [](void* at) { delete static_cast<T*>(at); });
  }
  Box(Box&& other) noexcept : value(std::exchange(other.value, nullptr)), destroy(other.destroy) {}
  Box& operator=(Box other) noexcept {
    std::swap(value, other.value);
    std::swap(destroy, other.destroy);
    return *this;
  }
  ~Box() {
    if (value) destroy(value);
  }
  explicit operator bool() const { return value != nullptr; }
  const void* Get() const { return value; }
  template <class T>
  T& As() const {
    return *static_cast<T*>(value);
  }

private:
  Box(void* value, void (*destroy)(void*)) : value(value), destroy(destroy) {}
  void* value = nullptr;
  void (*destroy)(void*) = nullptr;
};
using Boxer = Box (*)(const void* value);
template <class T>
Box BoxOf(const void* value) {
  return Box::Of(*static_cast<const T*>(value));
}

class Node;
class Receiver;
class Receivers;

// What can be subscribed to. Sources are shared and hold no state of a run; hot ones hold their receivers.
class Source : public Counted {
public:
  virtual void Connect(Node& receiver) = 0;
};
using SourceHandle = Handle<Source>;

class Node {
public:
  virtual ~Node();
  Node(const Node&) = delete;
  Node& operator=(const Node&) = delete;

  // From the source. They never throw; after an end, and once disposed, they do nothing.
  void Next(const void* value) noexcept {
    if (!closed && !ended) OnNext(value);
  }
  void Error(const std::exception_ptr& error) noexcept;
  void Complete() noexcept;
  // From the receiver's side: leaves the source.
  void Leave() noexcept;

  bool IsClosed() const { return closed; }
  Receiver& Root() const { return *root; }

  // Adds an operator's node in front of this one.
  template <class N, class... Arguments>
  N& Feed(Arguments&&... arguments) {
    N* node = new N(std::forward<Arguments>(arguments)...);
    Attach(*node);
    return *node;
  }
  // Frees a node that fed this one, as soon as none of its functions runs any more.
  void Drop(Node& feeder);

protected:
  Node() = default;
  virtual void OnNext(const void* value) = 0;
  virtual void OnError(const std::exception_ptr& error) { EndWith(error); }
  virtual void OnComplete() { End(); }
  virtual void OnLeave() {}  // only when disposed before the end

  // Closes this node to further values, tells the end to the one behind it, then leaves the source.
  void End() noexcept;
  void EndWith(const std::exception_ptr& error) noexcept;
  // Ends this node's tie to its source alone.
  void LeaveSource() noexcept;
  void Shut() { ended = true; }  // no further values, though the end is still to be told

  Node* down = nullptr;

private:
  friend class Receiver;
  friend class Receivers;
  friend class NodeRef;
  void Attach(Node& feeder);
  bool IsReferredTo() const;

  Receiver* root = nullptr;
  Node* feeders = nullptr;  // owned, linked by `sibling`
  Node* sibling = nullptr;
  Receivers* source = nullptr;  // the hot source that this node is listed in
  std::uint32_t place = 0;      // there
  std::uint32_t references = 0;
  bool closed = false;
  bool ended = false;
};

// The end of a chain: the handlers given to Subscribe.
class Receiver final : public Disposable, public Node {
public:
  Receiver(Function next, Function error, Function complete);
  ~Receiver() override;

  void Dispose() override;
  bool HasEnded() const override { return IsClosed(); }

  // Around every call that comes from outside: keeps the tree, and frees what was dropped once the outermost call has returned.
  class Entry {
  public:
    explicit Entry(Receiver& root) : root(root) { ++root.depth; }
    Entry(const Entry&) = delete;
    ~Entry() {
      if (--root.depth == 0 && root.isUntidy) [[unlikely]]
        root.Tidy();
    }

  private:
    Receiver& root;
  };

protected:
  void OnNext(const void* value) override;
  void OnError(const std::exception_ptr& error) override;
  void OnComplete() override;
  void Release() override;

private:
  friend class Node;
  friend class Receivers;
  void Tidy();

  Function next, error, complete;
  std::vector<Node*> dropped;
  int depth = 0;
  bool isUntidy = false;
};

// Refers to a node from outside its tree: timers, observers, gathered work.
class NodeRef {
public:
  NodeRef() = default;
  explicit NodeRef(Node& node) : node(&node) { Add(); }
  NodeRef(const NodeRef& other) : node(other.node) { Add(); }
  NodeRef(NodeRef&& other) noexcept : node(std::exchange(other.node, nullptr)) {}
  NodeRef& operator=(NodeRef other) noexcept {
    std::swap(node, other.node);
    return *this;
  }
  ~NodeRef();

  explicit operator bool() const { return node && !node->IsClosed(); }
  Node* Get() const { return node; }
  // Runs the action on the node if it still wants anything.
  template <class Action>
  void With(Action action) const {
    if (!node || node->IsClosed()) return;
    Node& target = *node;
    const Receiver::Entry entry(target.Root());
    action(target);
  }
  void Next(const void* value) const {
    With([value](Node& target) { target.Next(value); });
  }
  void Error(const std::exception_ptr& error) const {
    With([&error](Node& target) { target.Error(error); });
  }
  void Complete() const {
    With([](Node& target) { target.Complete(); });
  }

private:
  void Add();
  Node* node = nullptr;
};

// The receivers of a hot source, in order of subscription. One added during a delivery does not get that delivery; one that leaves
// during it gets nothing more. Whoever delivers keeps the object that the list belongs to.
class Receivers {
public:
  Receivers() = default;
  Receivers(const Receivers&) = delete;
  virtual ~Receivers();

  void Add(Node& node);
  void Next(const void* value);
  // As Next, but a later call from inside ends this one: nobody is left with an old value.
  void NextLatest(const void* value);
  void Complete();
  void Error(const std::exception_ptr& error);
  void Forget();  // lets all go without a word
  bool IsEmpty() const { return count == 0; }
  std::size_t Count() const { return count; }

protected:
  virtual void OnLastLeft() {}

private:
  friend class Node;
  void Remove(Node& node);
  template <bool onlyLatest>
  void Deliver(const void* value);
  template <class Action>
  void Finish(Action action);
  void Tidy();

  std::vector<Node*> nodes;
  std::size_t count = 0;
  std::uint32_t round = 0;
  int delivering = 0;
  bool hasGaps = false;
  bool isForgetting = false;
};

Handle<Receiver> Connect(Source* source, Function next, Function error, Function complete);
inline Subscription Subscribe(Source* source, Function next, Function error, Function complete) {
  return Subscription(Connect(source, std::move(next), std::move(error), std::move(complete)));
}

}  // namespace Engine::Detail
