#pragma once
// What Observable<T> is made of, without types: each function makes a source over others. Typed code passes small functions.
#include "engine/core/Time.h"
#include "engine/reactive/Node.h"

namespace Engine {

struct Scheduler;

namespace Detail {

// One step an event: `step(value, Node& behind)` hands on what it wants. What it throws becomes the stream's error.
SourceHandle Map(SourceHandle source, Function step);
SourceHandle Take(SourceHandle source, std::size_t count);
SourceHandle Skip(SourceHandle source, std::size_t count);
SourceHandle SkipCurrent(SourceHandle source);
SourceHandle TakeWhile(SourceHandle source, Function test);  // test(value, bool* goesOn)
SourceHandle TakeUntil(SourceHandle source, SourceHandle other);
SourceHandle SkipUntil(SourceHandle source, SourceHandle other);
SourceHandle TakeUntilEnded(SourceHandle source, Object* object);

SourceHandle Constant(Box value);
SourceHandle StartWith(SourceHandle source, Box value);
SourceHandle Empty();
SourceHandle Never();
SourceHandle Throw(std::exception_ptr error);
SourceHandle Create(Function subscribe);  // subscribe(const NodeRef*, Subscription* toDispose)
SourceHandle Defer(Function factory);     // factory(nullptr, SourceHandle* made)

SourceHandle SelectMany(SourceHandle source, Function project);  // project(value, SourceHandle* made)
SourceHandle Merge(std::vector<SourceHandle> sources);
// Each factory is asked when the one before has completed.
SourceHandle Concat(std::vector<Function> factories);

enum class Gathering {
  WhenAll,        // when all have completed: their last values
  CombineLatest,  // from the moment all have one, on every change
  Zip,            // the n-th of each
};
// emit(const Box* values, Node& behind): one box for each source, empty where it ended without a value.
SourceHandle Gather(Gathering kind, std::vector<SourceHandle> sources, std::vector<Boxer> boxers, Function emit);
SourceHandle FirstOf(std::vector<SourceHandle> sources);

SourceHandle ThrottleFirst(SourceHandle source, Seconds span, Scheduler* scheduler);
SourceHandle Debounce(SourceHandle source, Seconds span, int frames, Boxer boxer);
SourceHandle Delay(SourceHandle source, Seconds span, int frames, Boxer boxer);
// emit(const std::vector<Box>*, Node& behind). Count, span or the end of the frame closes a window.
struct Window {
  std::size_t Count = 0;
  Seconds Span{0};
  bool IsFrame = false;
};
SourceHandle Buffer(SourceHandle source, Window window, Boxer boxer, Function emit);
SourceHandle Timeout(SourceHandle source, Seconds span);

// Again after each completion, or after each error; never nested. An object given ends it.
SourceHandle Repeat(SourceHandle source, Object* until);
SourceHandle Retry(SourceHandle source);
SourceHandle Catch(SourceHandle source, Function handler);  // handler(const std::exception_ptr*, SourceHandle* instead)
SourceHandle Finally(SourceHandle source, Function action);
SourceHandle OnCancel(SourceHandle source, Function action);
SourceHandle Share(SourceHandle source);
SourceHandle ShareLast(SourceHandle source, Boxer boxer);

}  // namespace Detail
}  // namespace Engine
