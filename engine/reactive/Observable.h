#pragma once
// Streams: any number of values, then at most one end, completion or error. Cold unless said otherwise: each Subscribe is a run of its
// own. Delivery is synchronous and re-entrant, receivers run in order of subscription.
//
//   startButton->OnClick().ThrottleFirst(500ms).Subscribe([this](Unit) { StartQuest(); }).AddTo(this);
//
// A handler takes the value, or nothing; those of several values (pairs, combinations) may take them one by one.
#include <optional>
#include <tuple>

#include "engine/core/Object.h"
#include "engine/reactive/Operators.h"

namespace Engine {

template <class T>
class ReadOnlyProperty;

// The value without content.
struct Unit {
  friend bool operator==(Unit, Unit) { return true; }
};

struct IgnoreErrorsTag {};
// Stands for an error handler where an error only means "no more".
inline constexpr IgnoreErrorsTag IgnoreErrors;

class TimeoutError : public std::runtime_error {
public:
  TimeoutError() : std::runtime_error("no value came in time") {}
};

namespace Detail {

template <class F, class T>
decltype(auto) Call(F& function, const T& value) {
  if constexpr (std::is_invocable_v<F&, const T&>)
    return function(value);
  else if constexpr (std::is_invocable_v<F&>)
    return function();
  else
    return std::apply(function, value);
}
template <class F, class T>
using ResultOf = std::decay_t<decltype(Call(std::declval<F&>(), std::declval<const T&>()))>;

template <class T, class F>
Function Handler(F function) {
  return Function(std::move(function), [](void* f, const void* value, void*) { Call(*static_cast<F*>(f), *static_cast<const T*>(value)); });
}
template <class F>
Function Action(F function) {
  return Function(std::move(function), [](void* f, const void*, void*) { (*static_cast<F*>(f))(); });
}
Seconds RealTime();
inline Node& Behind(void* context) { return *static_cast<Node*>(context); }

template <class T>
concept Comparable = requires(const T& a, const T& b) { static_cast<bool>(a == b); };

}  // namespace Detail

// Where a stream's maker puts its values. It may be kept, and called when nobody listens any more.
template <class T>
class Observer {
public:
  Observer() = default;
  explicit Observer(Detail::NodeRef node) : node(std::move(node)) {}
  void OnNext(const T& value) const { node.Next(&value); }
  void OnError(const std::exception_ptr& error) const { node.Error(error); }
  void OnCompleted() const { node.Complete(); }
  bool IsWanted() const { return static_cast<bool>(node); }

private:
  Detail::NodeRef node;
};

template <class T>
class Observable {
public:
  using Value = T;

  Observable() = default;  // ends at once
  explicit Observable(Detail::SourceHandle source) : source(std::move(source)) {}
  const Detail::SourceHandle& Source() const { return source; }

  // Without an error handler an error goes to the error hook, and only this subscription ends.
  Subscription Subscribe() const { return Detail::Subscribe(source.Get(), {}, {}, {}); }
  template <class Next>
  Subscription Subscribe(Next next) const {
    return Detail::Subscribe(source.Get(), Detail::Handler<T>(std::move(next)), {}, {});
  }
  template <class Next, class Error>
  Subscription Subscribe(Next next, Error error) const {
    return Detail::Subscribe(source.Get(), Detail::Handler<T>(std::move(next)), ErrorHandler(std::move(error)), {});
  }
  template <class Next, class Error, class Complete>
  Subscription Subscribe(Next next, Error error, Complete complete) const {
    return Detail::Subscribe(source.Get(), Detail::Handler<T>(std::move(next)), ErrorHandler(std::move(error)),
                             Detail::Action(std::move(complete)));
  }
  Subscription Subscribe(const Observer<T>& observer) const {
    return Subscribe([observer](const T& value) { observer.OnNext(value); },
                     [observer](const std::exception_ptr& error) { observer.OnError(error); }, [observer] { observer.OnCompleted(); });
  }

  // --- One by one ---
  template <class F>
  auto Select(F function) const {
    using Result = Detail::ResultOf<F, T>;
    return Observable<Result>(Detail::Map(source, Detail::Function(std::move(function), [](void* f, const void* value, void* behind) {
                                            const Result result = Detail::Call(*static_cast<F*>(f), *static_cast<const T*>(value));
                                            Detail::Behind(behind).Next(&result);
                                          })));
  }
  template <class F>
  Observable Where(F test) const {
    return Observable(Detail::Map(source, Detail::Function(std::move(test), [](void* f, const void* value, void* behind) {
                                    if (Detail::Call(*static_cast<F*>(f), *static_cast<const T*>(value)))
                                      Detail::Behind(behind).Next(value);
                                  })));
  }
  template <class F>
  Observable Do(F action) const {
    return Observable(Detail::Map(source, Detail::Function(std::move(action), [](void* f, const void* value, void* behind) {
                                    Detail::Call(*static_cast<F*>(f), *static_cast<const T*>(value));
                                    Detail::Behind(behind).Next(value);
                                  })));
  }
  Observable<Unit> AsUnit() const {
    return Select([](const T&) { return Unit{}; });
  }
  // Leaves out what tests false: null pointers, references to nothing, empty optionals.
  Observable NotNull() const {
    return Where([](const T& value) { return static_cast<bool>(value); });
  }
  // For streams of Ref or shared_ptr: only those that are a U, or an error for one that is not.
  template <class U>
  auto OfType() const {
    return Select([](const T& value) { return As<U>(value); }).NotNull();
  }
  template <class U>
  auto Cast() const {
    return Select([](const T& value) {
      auto result = As<U>(value);
      if (value && !result) throw std::bad_cast();
      return result;
    });
  }

  // --- How many ---
  Observable First() const { return Take(1); }
  template <class F>
  Observable First(F test) const {
    return Where(std::move(test)).Take(1);
  }
  Observable Take(std::size_t count) const { return Observable(Detail::Take(source, count)); }
  Observable Skip(std::size_t count) const { return Observable(Detail::Skip(source, count)); }
  // Drops only what comes inside Subscribe: the present value of a property.
  Observable SkipCurrent() const { return Observable(Detail::SkipCurrent(source)); }
  template <class F>
  Observable TakeWhile(F test) const {
    return Observable(Detail::TakeWhile(source, Detail::Function(std::move(test), [](void* f, const void* value, void* goesOn) {
                                          *static_cast<bool*>(goesOn) = Detail::Call(*static_cast<F*>(f), *static_cast<const T*>(value));
                                        })));
  }
  template <class U>
  Observable TakeUntil(const Observable<U>& other) const {
    return Observable(Detail::TakeUntil(source, other.Source()));
  }
  template <class U>
  Observable SkipUntil(const Observable<U>& other) const {
    return Observable(Detail::SkipUntil(source, other.Source()));
  }
  template <class Owner>
  Observable TakeUntilDestroyed(const Owner& owner) const {
    return Observable(Detail::TakeUntilEnded(source, Ref<Object>(owner).AsObject()));
  }
  // Completes at the next disabling of a component, also by a parent, or at its destruction.
  template <class Owner>
  Observable TakeUntilDisabled(const Owner& owner) const {
    return TakeUntil(owner->WhenDisabled()).TakeUntilDestroyed(owner);
  }

  // --- With memory ---
  Observable DistinctUntilChanged() const {
    return DistinctUntilChanged([](const T& value) -> const T& { return value; });
  }
  template <class F>
  Observable DistinctUntilChanged(F key) const;
  Observable StartWith(T value) const { return Observable(Detail::StartWith(source, Detail::Box::Of(std::move(value)))); }
  Observable<std::pair<T, T>> Pairwise() const;
  template <class State, class F>
  Observable<State> Scan(State seed, F step) const;
  Observable<std::pair<Seconds, T>> Timestamped() const;  // with real time

  // --- Streams of streams ---
  // Subscribes the function's stream for each value; ends when all have ended.
  template <class F>
  auto SelectMany(F project) const {
    using Made = Detail::ResultOf<F, T>;
    return Made(Detail::SelectMany(source, Detail::Function(std::move(project), [](void* f, const void* value, void* made) {
                                     *static_cast<Detail::SourceHandle*>(made) =
                                         Detail::Call(*static_cast<F*>(f), *static_cast<const T*>(value)).Source();
                                   })));
  }
  // The next is started inside the completion of this one; a function makes it then.
  template <class Next>
  Observable Then(Next next) const;

  // --- Time: real, unless a scheduler is given ---
  Observable ThrottleFirst(Seconds span, Scheduler* scheduler = nullptr) const {
    return Observable(Detail::ThrottleFirst(source, span, scheduler));
  }
  Observable Debounce(Seconds span) const { return Observable(Detail::Debounce(source, span, 0, &Detail::BoxOf<T>)); }
  Observable DebounceFrames(int frames) const { return Observable(Detail::Debounce(source, Seconds(0), frames, &Detail::BoxOf<T>)); }
  Observable Delay(Seconds span) const { return Observable(Detail::Delay(source, span, 0, &Detail::BoxOf<T>)); }
  Observable DelayFrames(int frames) const { return Observable(Detail::Delay(source, Seconds(0), frames, &Detail::BoxOf<T>)); }
  Observable<std::vector<T>> Buffer(std::size_t count) const { return Buffered({.Count = count}); }
  Observable<std::vector<T>> Buffer(Seconds span) const { return Buffered({.Span = span}); }
  Observable<std::vector<T>> BufferFrame() const { return Buffered({.IsFrame = true}); }
  Observable Timeout(Seconds span) const { return Observable(Detail::Timeout(source, span)); }

  // --- Ends ---
  Observable Repeat() const { return Observable(Detail::Repeat(source, nullptr)); }
  template <class Owner>
  Observable RepeatUntilDestroyed(const Owner& owner) const {
    return Observable(Detail::Repeat(source, Ref<Object>(owner).AsObject())).TakeUntilDestroyed(owner);
  }
  Observable Retry() const { return Observable(Detail::Retry(source)); }
  // Goes on with the stream that the function makes for errors of class E.
  template <class E = std::exception, class F>
  Observable Catch(F handler) const {
    return Observable(Detail::Catch(source, Detail::Function(std::move(handler), [](void* f, const void* error, void* instead) {
                                      try {
                                        std::rethrow_exception(*static_cast<const std::exception_ptr*>(error));
                                      } catch (const E& caught) {
                                        *static_cast<Detail::SourceHandle*>(instead) =
                                            Observable(Detail::Call(*static_cast<F*>(f), caught)).Source();
                                      }
                                    })));
  }
  // Exactly once: on completion or error after the receiver has seen it, or on disposal.
  template <class F>
  Observable Finally(F action) const {
    return Observable(Detail::Finally(source, Detail::Action(std::move(action))));
  }
  // Only when disposed before the end.
  template <class F>
  Observable OnCancel(F action) const {
    return Observable(Detail::OnCancel(source, Detail::Action(std::move(action))));
  }
  // One run for all: the first subscriber starts it, the last to leave ends it. After the source's own end there is only that end.
  Observable Share() const { return Observable(Detail::Share(source)); }
  // As Share, but late comers get the last value and the end.
  Observable ShareLast() const { return Observable(Detail::ShareLast(source, &Detail::BoxOf<T>)); }
  // Follows this stream from now on; no value before the first event unless one is given. Needs Property.h.
  ReadOnlyProperty<T> ToProperty(std::optional<T> first = {}) const;

protected:
  template <class E>
  static Detail::Function ErrorHandler(E error) {
    if constexpr (std::is_same_v<E, IgnoreErrorsTag>)
      return Detail::Action([] {});
    else
      return Detail::Handler<std::exception_ptr>(std::move(error));
  }
  template <class U, class V>
  static auto As(const V& value) {
    if constexpr (requires { value.template As<U>(); })
      return value.template As<U>();
    else
      return std::dynamic_pointer_cast<U>(value);
  }
  Observable<std::vector<T>> Buffered(Detail::Window window) const;

  Detail::SourceHandle source;
};

// --- Sources ---
template <class T>
Observable<T> Return(T value) {
  return Observable<T>(Detail::Constant(Detail::Box::Of(std::move(value))));
}
inline Observable<Unit> ReturnUnit() { return Return(Unit{}); }
template <class T>
Observable<T> Empty() {
  return Observable<T>(Detail::Empty());
}
template <class T>
Observable<T> Never() {
  return Observable<T>(Detail::Never());
}
template <class T, class E>
Observable<T> Throw(E error) {
  if constexpr (std::is_same_v<E, std::exception_ptr>)
    return Observable<T>(Detail::Throw(std::move(error)));
  else
    return Observable<T>(Detail::Throw(std::make_exception_ptr(std::move(error))));
}
// subscribe(Observer<T>) runs for each subscriber and returns what is to be disposed, or nothing.
template <class T, class F>
Observable<T> Create(F subscribe) {
  return Observable<T>(Detail::Create(Detail::Function(std::move(subscribe), [](void* f, const void* node, void* toDispose) {
    const Observer<T> observer(*static_cast<const Detail::NodeRef*>(node));
    if constexpr (std::is_void_v<std::invoke_result_t<F&, Observer<T>>>)
      (*static_cast<F*>(f))(observer);
    else
      *static_cast<Subscription*>(toDispose) = (*static_cast<F*>(f))(observer);
  })));
}
// Built anew at each Subscribe.
template <class F>
auto Defer(F factory) -> std::invoke_result_t<F&> {
  return std::invoke_result_t<F&>(Detail::Defer(Detail::Function(std::move(factory), [](void* f, const void*, void* made) {
    *static_cast<Detail::SourceHandle*>(made) = (*static_cast<F*>(f))().Source();
  })));
}

// --- Several streams ---
namespace Detail {

template <class F>
Function Emitter(F emit) {
  return Function(std::move(emit), [](void* f, const void* value, void* behind) { (*static_cast<F*>(f))(value, Behind(behind)); });
}

template <class T>
std::vector<SourceHandle> SourcesOf(const std::vector<Observable<T>>& streams) {
  std::vector<SourceHandle> sources;
  for (const auto& stream : streams) sources.push_back(stream.Source());
  return sources;
}

template <class T>
Observable<std::vector<T>> GatherList(Gathering kind, const std::vector<Observable<T>>& streams) {
  return Observable<std::vector<T>>(Gather(kind, SourcesOf(streams), std::vector<Boxer>(streams.size(), &BoxOf<T>),
                                           Emitter([count = streams.size()](const void* values, Node& behind) {
                                             std::vector<T> list(count);
                                             for (std::size_t i = 0; i < count; ++i)
                                               if (const Box& box = static_cast<const Box*>(values)[i]) list[i] = box.As<T>();
                                             behind.Next(&list);
                                           })));
}

template <class... T>
Observable<std::tuple<T...>> GatherTuple(Gathering kind, const Observable<T>&... streams) {
  return Observable<std::tuple<T...>>(Gather(kind, {streams.Source()...}, {&BoxOf<T>...}, Emitter([](const void* values, Node& behind) {
                                               const Box* box = static_cast<const Box*>(values);
                                               const std::tuple<T...> all{(box++)->template As<T>()...};
                                               behind.Next(&all);
                                             })));
}

template <class T>
Function Factory(const Observable<T>& stream) {
  return Function([source = stream.Source()] { return source; },
                  [](void* f, const void*, void* made) { *static_cast<SourceHandle*>(made) = *static_cast<SourceHandle*>(f); });
}

}  // namespace Detail

// Started side by side; when all have completed, one list of their last values in order. One that ended empty leaves a default value.
template <class T>
Observable<std::vector<T>> WhenAll(const std::vector<Observable<T>>& streams) {
  return Detail::GatherList(Detail::Gathering::WhenAll, streams);
}
template <class... T>
Observable<Unit> WhenAll(const Observable<T>&... streams) {
  return WhenAll(std::vector<Observable<Unit>>{streams.AsUnit()...}).AsUnit();
}
// From the moment all have a value, on every change.
template <class T>
Observable<std::vector<T>> CombineLatest(const std::vector<Observable<T>>& streams) {
  return Detail::GatherList(Detail::Gathering::CombineLatest, streams);
}
template <class... T>
Observable<std::tuple<T...>> CombineLatest(const Observable<T>&... streams) {
  return Detail::GatherTuple(Detail::Gathering::CombineLatest, streams...);
}
// The first of each, then the second of each.
template <class... T>
Observable<std::tuple<T...>> Zip(const Observable<T>&... streams) {
  return Detail::GatherTuple(Detail::Gathering::Zip, streams...);
}
template <class T>
Observable<T> Merge(const std::vector<Observable<T>>& streams) {
  return Observable<T>(Detail::Merge(Detail::SourcesOf(streams)));
}
template <class T, class... More>
Observable<T> Merge(const Observable<T>& first, const More&... more) {
  return Merge(std::vector<Observable<T>>{first, more...});
}
// The first to give anything wins, the others are left.
template <class T, class... More>
Observable<T> FirstOf(const Observable<T>& first, const More&... more) {
  return Observable<T>(Detail::FirstOf({first.Source(), Observable<T>(more).Source()...}));
}
// One after the other; the next is made and started inside the completion of the one before.
template <class T>
Observable<T> Concat(std::vector<std::function<Observable<T>()>> factories) {
  std::vector<Detail::Function> list;
  for (auto& factory : factories)
    list.push_back(Detail::Function(std::move(factory), [](void* f, const void*, void* made) {
      *static_cast<Detail::SourceHandle*>(made) = (*static_cast<std::function<Observable<T>()>*>(f))().Source();
    }));
  return Observable<T>(Detail::Concat(std::move(list)));
}
template <class T, class... More>
Observable<T> Concat(const Observable<T>& first, const More&... more) {
  std::vector<Detail::Function> list;
  list.push_back(Detail::Factory(first));
  (list.push_back(Detail::Factory(Observable<T>(more))), ...);
  return Observable<T>(Detail::Concat(std::move(list)));
}

// --- Members that need the above ---
template <class T>
template <class F>
Observable<T> Observable<T>::DistinctUntilChanged(F key) const {
  using Key = Detail::ResultOf<F, T>;
  return Defer([stream = *this, key] {
    return stream.Where([key, last = std::optional<Key>()](const T& value) mutable {
      Key next = Detail::Call(key, value);
      if (last && *last == next) return false;
      last = std::move(next);
      return true;
    });
  });
}

template <class T>
Observable<std::pair<T, T>> Observable<T>::Pairwise() const {
  return Defer([stream = *this] {
    auto last = std::make_shared<std::optional<T>>();
    return stream.Where([last](const T& value) { return last->has_value() || (last->emplace(value), false); })
        .Select([last](const T& value) { return std::pair<T, T>(*std::exchange(*last, value), value); });
  });
}

template <class T>
template <class State, class F>
Observable<State> Observable<T>::Scan(State seed, F step) const {
  return Defer([stream = *this, seed, step] {
    return stream.Select([state = seed, step](const T& value) mutable {
      state = step(std::as_const(state), value);
      return state;
    });
  });
}

template <class T>
template <class Next>
Observable<T> Observable<T>::Then(Next next) const {
  std::vector<Detail::Function> list;
  list.push_back(Detail::Factory(*this));
  if constexpr (std::is_invocable_v<Next&>)
    list.push_back(Detail::Function(std::move(next), [](void* f, const void*, void* made) {
      *static_cast<Detail::SourceHandle*>(made) = Observable<T>((*static_cast<Next*>(f))()).Source();
    }));
  else
    list.push_back(Detail::Factory(Observable<T>(next)));
  return Observable<T>(Detail::Concat(std::move(list)));
}

template <class T>
Observable<std::vector<T>> Observable<T>::Buffered(Detail::Window window) const {
  return Observable<std::vector<T>>(
      Detail::Buffer(source, window, &Detail::BoxOf<T>, Detail::Emitter([](const void* boxes, Detail::Node& behind) {
                       std::vector<T> list;
                       for (const Detail::Box& box : *static_cast<const std::vector<Detail::Box>*>(boxes)) list.push_back(box.As<T>());
                       behind.Next(&list);
                     })));
}

template <class T>
Observable<std::pair<Seconds, T>> Observable<T>::Timestamped() const {
  return Select([](const T& value) { return std::pair<Seconds, T>(Detail::RealTime(), value); });
}

}  // namespace Engine
