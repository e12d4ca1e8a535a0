/*
 * Builds the operators of a push stream whose values travel as untyped pointers. Each factory at
 * the end returns a source that merely keeps its arguments; work starts with Connect, which for
 * most operators feeds a new node to the receiver and lets its Start connect that node upstream.
 * Values then come in through OnNext and go out through down, while End and EndWith close the
 * stream. Nodes that listen to several sources use numbered Input nodes which report back to them.
 * Counters, queues and timers belong to one run, except in ShareSource, where one run serves many
 * receivers.
 */
#include "engine/reactive/Operators.h"

#include <deque>

#include "engine/core/Clock.h"
#include "engine/core/ErrorHook.h"
#include "engine/core/FrameLoop.h"
#include "engine/reactive/Observable.h"
#include "engine/reactive/Scheduler.h"

namespace Engine::Detail {
namespace {

// An empty handle counts as a source that completes at once. The check for a closed receiver lets
// a Start method first do something that may end its node, such as sending a first value, and then
// call this without a test of its own.
void ConnectTo(const SourceHandle& source, Node& receiver) {
  if (receiver.IsClosed()) return;
  if (source)
    source->Connect(receiver);
  else
    receiver.Complete();
}

// The function of an operator, shared by the source and the nodes of its runs.
struct SharedFunction : Counted {
  // Nodes copy the handle, not the function, so whatever state the function carries is common to
  // all runs of the operator.
  explicit SharedFunction(Function function) : function(std::move(function)) {}
  // The meaning of context depends on the caller: Map passes the node to send to, TakeWhile a bool
  // to fill in, SelectMany, Concat and Catch a SourceHandle to fill in.
  void operator()(const void* value, void* context = nullptr) { function(value, context); }
  Function function;
};
using FunctionHandle = Handle<SharedFunction>;
FunctionHandle ToShared(Function function) { return FunctionHandle(new SharedFunction(std::move(function))); }

// A node that hands everything on; operators change what they are about.
class Operator : public Node {
public:
  // OperatorSource calls Start on the concrete node type, so a derived class replaces this one
  // just by declaring its own.
  void Start(const SourceHandle& source) { ConnectTo(source, *this); }

protected:
  void OnNext(const void* value) override { down->Next(value); }
};

// The source of an operator: makes a node for each run from the same arguments.
template <class N, class... Arguments>
class OperatorSource final : public Source {
public:
  OperatorSource(SourceHandle source, Arguments... arguments) : source(std::move(source)), arguments(std::move(arguments)...) {}
  void Connect(Node& receiver) override {
    // The arguments go in as const references and the node constructors take copies. Every run
    // therefore begins afresh: a second receiver of Take(3) gets its own counter at 3, whatever
    // the first has used up.
    N& node = std::apply([&](const Arguments&... each) -> N& { return receiver.Feed<N>(each...); }, arguments);
    // Start can run foreign code that drops the last handle to this object. The local copy keeps
    // the upstream source alive until Start returns, and no member is touched after that call.
    const SourceHandle kept = source;
    node.Start(kept);
  }

private:
  SourceHandle source;
  std::tuple<Arguments...> arguments;
};
template <class N, class... Arguments>
SourceHandle Make(SourceHandle source, Arguments... arguments) {
  return new OperatorSource<N, Arguments...>(std::move(source), std::move(arguments)...);
}

// --- One by one ---

class MapNode final : public Operator {
public:
  explicit MapNode(FunctionHandle step) : step(std::move(step)) {}

protected:
  // The step gets down as its context and sends its result there itself, so nothing is handed on
  // here. A throw from the step becomes the error of the stream.
  void OnNext(const void* value) override {
    try {
      (*step)(value, down);
    } catch (...) { EndWith(std::current_exception()); }
  }

private:
  FunctionHandle step;
};

class TakeNode final : public Operator {
public:
  explicit TakeNode(std::size_t count) : left(count) {}

protected:
  // With a count of 2 the first value takes left to 1 and passes; the second takes it to 0, so it
  // is handed down between Shut and End and the receiver sees it before the completion. The count
  // must start above zero, because decrementing 0 would wrap around to the largest number; Take
  // answers a count of 0 with Empty instead.
  void OnNext(const void* value) override {
    const bool isLast = --left == 0;
    if (isLast) Shut();
    down->Next(value);
    if (isLast) End();
  }

private:
  std::size_t left;
};

class SkipNode final : public Operator {
public:
  explicit SkipNode(std::size_t count) : left(count) {}

protected:
  void OnNext(const void* value) override {
    // With a count of 2 the first two values bring left to 0 and are swallowed; the third is the
    // first to pass. The test before the decrement keeps left from wrapping.
    if (left > 0)
      --left;
    else
      down->Next(value);
  }

private:
  std::size_t left;
};

class SkipCurrentNode final : public Operator {
public:
  // The flag turns true only after ConnectTo has returned, so whatever the source sends while it
  // is being connected is dropped. Setting it earlier would let those current values through.
  void Start(const SourceHandle& source) {
    ConnectTo(source, *this);
    isLive = true;
  }

protected:
  void OnNext(const void* value) override {
    if (isLive) down->Next(value);
  }

private:
  bool isLive = false;
};

class TakeWhileNode final : public Operator {
public:
  explicit TakeWhileNode(FunctionHandle test) : test(std::move(test)) {}

protected:
  // The first value that fails the test is not handed on; it completes the stream. Since goesOn
  // starts as false, a test that writes no answer ends the stream too.
  void OnNext(const void* value) override {
    bool goesOn = false;
    try {
      (*test)(value, &goesOn);
    } catch (...) { return EndWith(std::current_exception()); }
    if (goesOn)
      down->Next(value);
    else
      End();
  }

private:
  FunctionHandle test;
};

class StartWithNode final : public Operator {
public:
  // The box is held by a shared pointer, so the nodes of all runs read the same box and only the
  // pointer is copied.
  explicit StartWithNode(std::shared_ptr<Box> first) : first(std::move(first)) {}
  // The first value goes out before the source is connected, so it precedes anything the source
  // sends at once. If the receiver closes the stream on that value, ConnectTo leaves the source
  // alone.
  void Start(const SourceHandle& source) {
    down->Next(first->Get());
    ConnectTo(source, *this);
  }

private:
  std::shared_ptr<Box> first;
};

// --- Several sources ---

// A node with further sources beside, or instead of, its main one.
class Gatherer : public Operator {
public:
  virtual void OnInput(std::size_t, const void* value) { down->Next(value); }
  virtual void OnInputError(std::size_t, const std::exception_ptr& error) { EndWith(error); }
  // There is no default, because each gatherer must decide what the end of a single input means
  // for the whole. An error needs no such choice: unless overridden, it ends everything.
  virtual void OnInputComplete(std::size_t) = 0;

protected:
  // Listens to one further source and reports to the gatherer under its index, which lets one set
  // of handlers tell the sources apart.
  class Input final : public Node {
  public:
    explicit Input(std::size_t index) : index(index) {}
    const std::size_t index;

  protected:
    void OnNext(const void* value) override { Owner().OnInput(index, value); }
    void OnError(const std::exception_ptr& error) override {
      // The input is taken off before its end is reported. The handler may thus end the whole or
      // listen to a next source without this input still hanging on the owner.
      Owner().Drop(*this);
      Owner().OnInputError(index, error);
    }
    void OnComplete() override {
      Owner().Drop(*this);
      Owner().OnInputComplete(index);
    }

  private:
    // The cast holds because Listen is what makes inputs, and it feeds them to the gatherer
    // itself. Feeding an Input to another kind of node would break it.
    Gatherer& Owner() { return static_cast<Gatherer&>(*down); }
  };

  // Starts listening to one more source. The node frees itself at its end: keep it only while it is open.
  Input& Listen(std::size_t index, const SourceHandle& source) {
    Input& input = Feed<Input>(index);
    ConnectTo(source, input);
    return input;
  }
};

class TakeUntilNode final : public Gatherer {
public:
  explicit TakeUntilNode(SourceHandle other) : other(std::move(other)) {}
  // The other source comes first. If it sends a value at once, the node is already closed when
  // ConnectTo is reached, and the main source is not started at all.
  void Start(const SourceHandle& source) {
    Listen(0, other);
    ConnectTo(source, *this);
  }
  void OnInput(std::size_t, const void*) override { End(); }
  // The other source may complete without having sent a value; that is no signal, and the main
  // stream simply goes on.
  void OnInputComplete(std::size_t) override {}

private:
  SourceHandle other;
};

class SkipUntilNode final : public Gatherer {
public:
  explicit SkipUntilNode(SourceHandle other) : other(std::move(other)) {}
  // The pointer is stored only after Listen has returned and only if the input is still open. A
  // value that arrives during Listen therefore finds signal empty and just sets isOpen. The main
  // source is connected last, so a signal given at once already lets its first value pass.
  void Start(const SourceHandle& source) {
    Input& input = Listen(0, other);
    if (isOpen)
      Drop(input);
    else if (!input.IsClosed())
      signal = &input;
    ConnectTo(source, *this);
  }
  void OnInput(std::size_t, const void*) override {
    isOpen = true;
    // The pointer is emptied before the drop, so a further call cannot use the same input again.
    if (Input* input = std::exchange(signal, nullptr)) Drop(*input);
  }
  // The input has already been dropped by the time this is called, so the pointer must not be used
  // any more. If no value came before, the gate stays shut.
  void OnInputComplete(std::size_t) override { signal = nullptr; }

protected:
  void OnNext(const void* value) override {
    if (isOpen) down->Next(value);
  }

private:
  SourceHandle other;
  Input* signal = nullptr;
  bool isOpen = false;
};

// Hangs on an object's life. The object clears out ended ties only now and then, so the stream takes itself off as it ends.
class EndWithObject final : public Disposable {
public:
  explicit EndWithObject(NodeRef node) : node(std::move(node)) {}
  // Completing the node can lead to LetGo through the node's own OnComplete. The second LetGo then
  // merely finds an empty reference.
  void Dispose() override {
    node.Complete();
    LetGo();
  }
  bool HasEnded() const override { return !node; }
  // The reference is moved into a local first, so the member is already empty when the release
  // happens and HasEnded answers true from then on.
  void LetGo() { const NodeRef last = std::move(node); }

private:
  NodeRef node;
};

class TakeUntilEndedNode final : public Operator {
public:
  explicit TakeUntilEndedNode(Ref<Object> object) : object(object) {}
  // A missing or already ended object completes the stream without connecting. Otherwise the tie
  // is made before ConnectTo, because the source may end at once and both end handlers use the tie
  // unchecked.
  void Start(const SourceHandle& source) {
    Object* owner = object.AsObject();
    if (!owner || owner->HasEnded()) return End();
    tie = new EndWithObject(NodeRef(*this));
    owner->Tie(Subscription(tie));
    ConnectTo(source, *this);
  }

protected:
  void OnError(const std::exception_ptr& error) override {
    tie->LetGo();
    EndWith(error);
  }
  void OnComplete() override {
    tie->LetGo();
    End();
  }
  void OnLeave() override {
    // Start returns before making a tie when the object is gone, hence the test.
    if (tie) tie->LetGo();
  }

private:
  Ref<Object> object;
  Handle<EndWithObject> tie;
};

// Values of each source's stream, side by side.
class SelectManyNode final : public Gatherer {
public:
  explicit SelectManyNode(FunctionHandle project) : project(std::move(project)) {}
  // The whole ends when the main source is done and no inner stream is left. If two inner streams
  // run and the source completes, nothing ends yet; the first to finish takes running to 1, the
  // second to 0, and that one ends the stream.
  void OnInputComplete(std::size_t) override {
    if (--running == 0 && isSourceDone) End();
  }

protected:
  void OnNext(const void* value) override {
    SourceHandle made;
    try {
      (*project)(value, &made);
    } catch (...) { return EndWith(std::current_exception()); }
    // Counted before listening, because the new stream may complete inside Listen. Counting
    // afterwards would let the decrement in OnInputComplete run first and wrap the number below
    // zero.
    ++running;
    Listen(0, made);
  }
  void OnComplete() override {
    isSourceDone = true;
    if (running == 0) End();
  }

private:
  FunctionHandle project;
  std::size_t running = 0;
  bool isSourceDone = false;
};

class MergeNode final : public Gatherer {
public:
  // The count starts at the full number of sources, not at those connected so far. With three
  // sources of which the first completes at once, it falls to 2 and the other two still get their
  // turn. The size is read from the member because the parameter has been moved from.
  explicit MergeNode(std::vector<SourceHandle> sources) : sources(std::move(sources)), running(this->sources.size()) {}
  void Start(const SourceHandle&) {
    if (sources.empty()) return End();
    // What an early one gives at once may end it all: nobody would ever leave the later ones.
    for (const SourceHandle& source : sources)
      if (!IsClosed()) Listen(0, source);
  }
  void OnInputComplete(std::size_t) override {
    if (--running == 0) End();
  }

private:
  std::vector<SourceHandle> sources;
  std::size_t running;
};

// Goes on in a loop, so that a long list of finished streams does not grow the stack.
class ConcatNode final : public Gatherer {
public:
  explicit ConcatNode(std::vector<FunctionHandle> factories) : factories(std::move(factories)) {}
  void Start(const SourceHandle&) { GoOn(); }
  // A stream that finishes inside Listen only clears isRunning, and the loop in GoOn picks the
  // next one. One that finishes later finds no loop active and starts it again.
  void OnInputComplete(std::size_t) override {
    isRunning = false;
    if (!isLooping) GoOn();
  }

private:
  // Each factory is called only when its turn comes. Suppose the first stream ends at once and the
  // second stays open: the loop goes round once, starts the second and stops with isRunning set.
  // When the second ends, GoOn is called again, finds next equal to 2 and ends the whole.
  void GoOn() {
    isLooping = true;
    while (!isRunning && !IsClosed()) {
      if (next == factories.size()) {
        End();
        break;
      }
      SourceHandle made;
      try {
        (*factories[next++])(nullptr, &made);
      } catch (...) {
        EndWith(std::current_exception());
        break;
      }
      // Set before Listen, since a stream that ends at once clears it from within. Set afterwards,
      // it would mark a finished stream as running and the loop would stop for good.
      isRunning = true;
      Listen(0, made);
    }
    isLooping = false;
  }
  std::vector<FunctionHandle> factories;
  std::size_t next = 0;
  bool isRunning = false;
  bool isLooping = false;
};

// The arguments of a gathering, held once for all its runs; a node takes only a handle and must
// leave them unchanged. The boxer at an index belongs to the source at the same index, so both
// lists need the same length.
struct GatherPlan : Counted {
  Gathering kind;
  std::vector<SourceHandle> sources;
  std::vector<Boxer> boxers;
  Function emit;
};

class GatherNode final : public Gatherer {
public:
  explicit GatherNode(Handle<GatherPlan> plan) : plan(std::move(plan)), inputs(this->plan->sources.size()) {}
  void Start(const SourceHandle&) {
    if (inputs.empty()) {
      // Without sources, WhenAll still gives one row, an empty one, before it completes. The other
      // kinds only complete.
      if (plan->kind == Gathering::WhenAll) Emit({});
      return End();
    }
    for (std::size_t i = 0; i < inputs.size() && !IsClosed(); ++i) Listen(i, plan->sources[i]);
  }

  // Zip queues values, the other kinds keep just the latest one per input. If the first input has
  // sent 1, 2 and 3 and the second now sends its first value, Zip emits 1 with that value and
  // keeps 2 and 3 waiting. WhenAll emits nothing here, as its row is due when all inputs have
  // ended.
  void OnInput(std::size_t index, const void* value) override {
    std::deque<Box>& values = inputs[index].values;
    if (plan->kind != Gathering::Zip) values.clear();
    values.push_back(plan->boxers[index](value));
    if (plan->kind == Gathering::WhenAll || !HaveAll()) return;
    std::vector<Box> row;
    if (plan->kind == Gathering::Zip) {
      for (PerSource& input : inputs) {
        row.push_back(std::move(input.values.front()));
        input.values.pop_front();
      }
    } else {
      // The kept values are boxed anew for the row instead of moved out, because they must stay
      // for the next row, in which perhaps only one input has changed.
      for (std::size_t i = 0; i < inputs.size(); ++i) row.push_back(plan->boxers[i](inputs[i].values.front().Get()));
    }
    Emit(std::move(row));
    // The row just taken may have emptied the queue of an input that ended earlier, and then no
    // further row is possible.
    if (plan->kind == Gathering::Zip) EndWhenDry();
  }

  void OnInputComplete(std::size_t index) override {
    inputs[index].hasEnded = true;
    ++ended;
    switch (plan->kind) {
      case Gathering::WhenAll:
        if (ended < inputs.size()) return;
        {
          std::vector<Box> row(inputs.size());
          // An input that ended without a value leaves an empty box at its place, so positions in
          // the row still match the sources.
          for (std::size_t i = 0; i < inputs.size(); ++i)
            if (!inputs[i].values.empty()) row[i] = std::move(inputs[i].values.front());
          Emit(std::move(row));
        }
        return End();
      case Gathering::CombineLatest:
        // An input that ends without ever sending a value makes a full row impossible, so the
        // whole ends at once. Otherwise its last value stays in use until all inputs have ended.
        if (ended == inputs.size() || inputs[index].values.empty()) End();
        return;
      case Gathering::Zip: return EndWhenDry();
    }
  }

private:
  struct PerSource {
    std::deque<Box> values;
    bool hasEnded = false;
  };
  bool HaveAll() const {
    return std::all_of(inputs.begin(), inputs.end(), [](const PerSource& input) { return !input.values.empty(); });
  }
  // One that has nothing left and will give nothing more ends the whole.
  void EndWhenDry() {
    // If an ended input still has one value queued, the stream goes on; the next row uses that
    // value up, and the check after it ends the whole.
    if (std::any_of(inputs.begin(), inputs.end(), [](const PerSource& input) { return input.hasEnded && input.values.empty(); })) End();
  }
  void Emit(std::vector<Box> row) {
    try {
      // The function gets only the start of the row and no length, so it must know how many boxes
      // to expect. The boxes live only as long as this call.
      plan->emit(row.data(), down);
    } catch (...) { EndWith(std::current_exception()); }
  }

  Handle<GatherPlan> plan;
  std::vector<PerSource> inputs;
  std::size_t ended = 0;
};

class FirstOfNode final : public Gatherer {
public:
  explicit FirstOfNode(std::vector<SourceHandle> sources) : sources(std::move(sources)) {}
  // While this loop runs, listening is still empty, so a source that wins at once cannot drop the
  // earlier ones through Wins. They are gathered in a local list and dropped here instead. Once
  // there is a winner, later sources are not connected at all.
  void Start(const SourceHandle&) {
    std::vector<Input*> inputs;
    for (std::size_t i = 0; i < sources.size() && !HasWinner() && !IsClosed(); ++i) {
      Input& input = Listen(i, sources[i]);
      if (!input.IsClosed()) inputs.push_back(&input);
    }
    if (!HasWinner()) {
      listening = std::move(inputs);
      return;
    }
    for (Input* input : inputs)
      if (input->index != winner) Drop(*input);
  }
  void OnInput(std::size_t index, const void* value) override {
    if (Wins(index)) down->Next(value);
  }
  void OnInputError(std::size_t index, const std::exception_ptr& error) override {
    if (Wins(index)) EndWith(error);
  }
  void OnInputComplete(std::size_t index) override {
    if (Wins(index)) End();
  }

private:
  bool HasWinner() const { return winner != none; }
  // The first signal of any kind decides, be it a value, an error or a completion, so a source
  // that ends without values can win as well. Later calls only compare the index. The list is
  // emptied before the losers are dropped, so their pointers are not kept.
  bool Wins(std::size_t index) {
    if (HasWinner()) return winner == index;
    winner = index;
    for (Input* input : std::exchange(listening, {}))
      if (input->index != index) Drop(*input);
    return true;
  }
  // Converted to an unsigned type, this is the largest possible number, which no index in the list
  // reaches.
  static constexpr std::size_t none = -1;
  std::vector<SourceHandle> sources;
  std::vector<Input*> listening;
  std::size_t winner = none;
};

// --- Time ---

// Runs the action on the node after the span, or after so many frames. What is still planned when the node closes does nothing.
template <class N, class Action>
Subscription After(N& node, Seconds span, int frames, Scheduler* scheduler, Action action) {
  auto run = [ref = NodeRef(node), action] { ref.With([&action](Node& target) { action(static_cast<N&>(target)); }); };
  if (frames > 0) return EveryFrames(frames).First().Subscribe(run);
  return (scheduler ? *scheduler : Schedulers::Default()).Schedule(span, std::move(run));
}

class ThrottleFirstNode final : public Operator {
public:
  ThrottleFirstNode(Seconds span, std::shared_ptr<Scheduler> scheduler) : span(span), scheduler(std::move(scheduler)) {}

protected:
  // The gate is shut and its reopening planned before the value goes down, so a value the receiver
  // causes meanwhile is dropped. With a span of 1 second and values at 0, 0.4 and 1.2 seconds, the
  // first and third pass, and the third starts a new span.
  void OnNext(const void* value) override {
    if (!isOpen) return;
    isOpen = false;
    After(*this, span, 0, scheduler.get(), [](ThrottleFirstNode& node) { node.isOpen = true; });
    down->Next(value);
  }

private:
  Seconds span;
  std::shared_ptr<Scheduler> scheduler;
  bool isOpen = true;
};

class DebounceNode final : public Operator {
public:
  DebounceNode(Seconds span, int frames, Boxer boxer) : span(span), frames(frames), boxer(boxer) {}

protected:
  // Every value replaces the waiting one and starts the wait again. With a span of 0.5 seconds and
  // values at 0 and 0.2 seconds, only the second goes out, at about 0.7.
  void OnNext(const void* value) override {
    last = boxer(value);
    timer.Set(After(*this, span, frames, nullptr, [](DebounceNode& node) { node.Pass(); }));
  }
  // A value still waiting is not lost when the source completes: it goes out at once, ahead of the
  // completion.
  void OnComplete() override {
    timer.Clear();
    Pass();
    End();
  }
  void OnLeave() override { timer.Clear(); }  // it holds this node

private:
  void Pass() {
    // Taking the value out first leaves last empty, so the same value cannot go out twice and a
    // call with nothing waiting does nothing.
    if (const Box value = std::exchange(last, {})) down->Next(value.Get());
  }
  Seconds span;
  int frames;
  Boxer boxer;
  Box last;
  SubscriptionSlot timer;
};

class DelayNode final : public Operator {
public:
  DelayNode(Seconds span, int frames, Boxer boxer) : span(span), frames(frames), boxer(boxer) {}

protected:
  void OnNext(const void* value) override {
    waiting.push_back(boxer(value));
    // The plan does not carry its value but takes the front of the queue. That fits because every
    // value gets one plan with the same delay, so the plans must come due in the order they were
    // made. The value leaves the queue before it is sent.
    After(*this, span, frames, nullptr, [](DelayNode& node) {
      const Box first = std::move(node.waiting.front());
      node.waiting.pop_front();
      node.down->Next(first.Get());
    });
  }
  void OnComplete() override {
    // The end is planned with the same delay as the values, so it comes after those still waiting.
    After(*this, span, frames, nullptr, [](DelayNode& node) { node.End(); });
  }

private:
  Seconds span;
  int frames;
  Boxer boxer;
  std::deque<Box> waiting;
};

class BufferNode final : public Operator {
public:
  BufferNode(Window window, Boxer boxer, FunctionHandle emit) : window(window), boxer(boxer), emit(std::move(emit)) {}
  // A span above zero closes the buffer at a steady beat that a full count does not restart. Such
  // a beat also emits an empty list when nothing came in. The timer is made before connecting, so
  // that a source completing at once finds it and can dispose of it.
  void Start(const SourceHandle& source) {
    if (window.Span > Seconds(0))
      timer = Schedulers::Default().SchedulePeriodic(
          window.Span, [ref = NodeRef(*this)] { ref.With([](Node& node) { static_cast<BufferNode&>(node).Close(); }); });
    ConnectTo(source, *this);
  }

protected:
  void OnNext(const void* value) override {
    values.push_back(boxer(value));
    // A count of 0 means no limit. With a count of 3 the third value closes the buffer, which is
    // empty again for the check below.
    if (window.Count > 0 && values.size() == window.Count) Close();
    // Only the first value in a buffer plans the closing at the end of the frame; the later ones
    // of that frame join it without a plan of their own.
    if (window.IsFrame && values.size() == 1)
      FrameLoop::AtFrameEnd([ref = NodeRef(*this)] { ref.With([](Node& node) { static_cast<BufferNode&>(node).Close(); }); });
  }
  void OnComplete() override {
    timer.Dispose();
    // The rest goes out before the completion, but unlike a beat of the timer this adds no empty
    // list.
    if (!values.empty()) Close();
    End();
  }
  void OnLeave() override { timer.Dispose(); }

private:
  void Close() {
    // The buffer is emptied before the function runs, so values that arrive during the call start
    // a new one and the list being handed out does not change.
    const std::vector<Box> full = std::exchange(values, {});
    try {
      (*emit)(&full, down);
    } catch (...) { EndWith(std::current_exception()); }
  }
  Window window;
  Boxer boxer;
  FunctionHandle emit;
  std::vector<Box> values;
  Subscription timer;
};

class TimeoutNode final : public Operator {
public:
  explicit TimeoutNode(Seconds span) : span(span) {}
  // The wait begins before the source is connected, so the first value too must come within the
  // span.
  void Start(const SourceHandle& source) {
    Wait();
    ConnectTo(source, *this);
  }

protected:
  void OnNext(const void* value) override {
    // The wait restarts before the value is handed down, so the time the receiver spends on it
    // counts towards the next span.
    Wait();
    down->Next(value);
  }
  void OnError(const std::exception_ptr& error) override {
    timer.Clear();
    EndWith(error);
  }
  void OnComplete() override {
    timer.Clear();
    End();
  }
  void OnLeave() override { timer.Clear(); }

private:
  void Wait() {
    timer.Set(After(*this, span, 0, nullptr, [](TimeoutNode& node) { node.EndWith(std::make_exception_ptr(TimeoutError())); }));
  }
  Seconds span;
  SubscriptionSlot timer;
};

// --- Ends ---

// Subscribes again after an end. A run that ended inside its own Subscribe is followed by the next one in the next frame.
class AgainNode final : public Gatherer {
public:
  // Serves both Repeat, where afterErrors is false, and Retry, where it is true. hasOwner is noted
  // at the start because a missing object alone would not tell whether none was given or the given
  // one is gone.
  AgainNode(bool afterErrors, Ref<Object> until) : afterErrors(afterErrors), until(until), hasOwner(until.InstanceId() != 0) {}
  void Start(const SourceHandle& from) {
    source = from;
    Run();
  }
  void OnInputComplete(std::size_t) override {
    if (afterErrors)
      End();
    else
      Again();
  }
  void OnInputError(std::size_t, const std::exception_ptr& error) override {
    if (afterErrors)
      Again();
    else
      EndWith(error);
  }

private:
  // If the run ends inside Listen, Again only notes it, and the next run is planned rather than
  // called from here. A source that always ends at once thus neither grows the stack nor keeps
  // this call from returning. The note is reset for each run.
  void Run() {
    isStarting = true;
    endedAtOnce = false;
    Listen(0, source);
    isStarting = false;
    if (endedAtOnce && !IsClosed()) After(*this, Seconds(0), 0, nullptr, [](AgainNode& node) { node.Run(); });
  }
  void Again() {
    const Object* owner = until.AsObject();
    // An owner that has gone or ended turns the next run into a completion, also where an error
    // would have led to a retry.
    if (hasOwner && (!owner || owner->HasEnded())) return End();
    if (isStarting)
      endedAtOnce = true;
    else
      Run();
  }
  bool afterErrors;
  Ref<Object> until;
  bool hasOwner;
  SourceHandle source;
  bool isStarting = false;
  bool endedAtOnce = false;
};

class CatchNode final : public Gatherer {
public:
  explicit CatchNode(FunctionHandle handler) : handler(std::move(handler)) {}
  void OnInputComplete(std::size_t) override { End(); }

protected:
  // The handler reads the error and fills in the source to go on with; left empty, it makes the
  // stream complete. The failed source is left before the new one is listened to. An error of the
  // replacement arrives as an input error and ends the stream, so the handler is not asked twice.
  void OnError(const std::exception_ptr& error) override {
    SourceHandle instead;
    try {
      (*handler)(&error, &instead);
    } catch (...) { return EndWith(std::current_exception()); }
    LeaveSource();
    Listen(0, instead);
  }

private:
  FunctionHandle handler;
};

class FinallyNode final : public Operator {
public:
  // With onlyCancel the action is skipped after an error or a completion and runs only when the
  // receiver leaves. Otherwise it runs in all three cases, after the end has been passed down.
  FinallyNode(bool onlyCancel, FunctionHandle action) : onlyCancel(onlyCancel), action(std::move(action)) {}

protected:
  void OnError(const std::exception_ptr& error) override {
    EndWith(error);
    if (!onlyCancel) Run();
  }
  void OnComplete() override {
    End();
    if (!onlyCancel) Run();
  }
  void OnLeave() override { Run(); }

private:
  void Run() {
    Guarded([this] { (*action)(nullptr); });
  }
  bool onlyCancel;
  FunctionHandle action;
};

class CreateNode final : public Operator {
public:
  explicit CreateNode(FunctionHandle subscribe) : subscribe(std::move(subscribe)) {}
  // The function gets a reference to this node to send through and a place for the subscription of
  // its work. If it ends the stream before returning, that place may have been empty when the end
  // handler cleaned up. The last check therefore disposes of what was filled in afterwards.
  void Start(const SourceHandle&) {
    const NodeRef self(*this);
    try {
      (*subscribe)(&self, &running);
    } catch (...) { EndWith(std::current_exception()); }
    if (IsClosed()) OnLeave();
  }

protected:
  void OnError(const std::exception_ptr& error) override {
    EndWith(error);
    OnLeave();
  }
  void OnComplete() override {
    End();
    OnLeave();
  }
  // The member is emptied before disposal, so repeated calls, as after an end during Start, do not
  // dispose of the same work again.
  void OnLeave() override { std::exchange(running, {}).Dispose(); }

private:
  FunctionHandle subscribe;
  Subscription running;
};

// --- Sources ---

class ConstantSource final : public Source {
public:
  explicit ConstantSource(Box value) : value(std::move(value)) {}
  void Connect(Node& receiver) override {
    // The receiver may let go of the last handle to this source while it handles the value; this
    // one keeps the object until the call is over.
    const Handle<Source> kept(this);
    // An empty box means no value at all, which is how Empty uses this class.
    if (value) receiver.Next(value.Get());
    receiver.Complete();
  }

private:
  Box value;
};

class NeverSource final : public Source {
public:
  void Connect(Node&) override {}
};

class ThrowSource final : public Source {
public:
  explicit ThrowSource(std::exception_ptr error) : error(std::move(error)) {}
  // The receiver gets a copy of the error that lives until the call ends, so it does not depend on
  // this source staying alive.
  void Connect(Node& receiver) override { receiver.Error(std::exception_ptr(error)); }

private:
  std::exception_ptr error;
};

class DeferSource final : public Source {
public:
  explicit DeferSource(Function factory) : factory(std::move(factory)) {}
  // The factory runs anew for each receiver, and a throw from it reaches that receiver as an
  // error. If it leaves the handle empty, the receiver completes.
  void Connect(Node& receiver) override {
    const Handle<Source> kept(this);
    SourceHandle made;
    try {
      factory(nullptr, &made);
    } catch (...) { return receiver.Error(std::current_exception()); }
    ConnectTo(made, receiver);
  }

private:
  Function factory;
};

// One run for all receivers. The run keeps it, and is kept by its sources alone: when these go without a word, all of it goes.
class ShareSource final : public Source, private Receivers {
public:
  ShareSource(SourceHandle source, Boxer boxer) : source(std::move(source)), boxer(boxer) {}

  // A late receiver first gets the kept value, boxed anew because last may change while it is
  // being handled, and then the stored end if there is one. Only a receiver that is still open and
  // finds no run under way starts one.
  void Connect(Node& receiver) override {
    const Handle<Source> kept(this);
    if (last) receiver.Next(Box(boxer(last.Get())).Get());
    if (hasEnded) return error ? receiver.Error(error) : receiver.Complete();
    Receivers::Add(receiver);
    if (!isRunning && !receiver.IsClosed()) Run();
  }

private:
  // Held by the handlers of the run.
  struct Tie final : Counted {
    explicit Tie(ShareSource* share) : share(share) {}
    ~Tie() override {
      // Clears the pointer only if it still belongs to this run; after a restart it may already
      // point to a newer one.
      if (share->run == run) share->run = nullptr;
    }
    Handle<ShareSource> share;
    Receiver* run = nullptr;
  };

  void Run() {
    // Set before connecting, because the source may send at once and Pass drops everything while
    // this is false.
    isRunning = true;
    const Handle<Tie> tie(new Tie(this));
    const auto function = [&tie](Function::Caller call) { return Function(tie, call); };
    const Handle<Receiver> started = Detail::Connect(
        source.Get(), function([](void* f, const void* value, void*) { (*static_cast<Handle<Tie>*>(f))->share->Pass(value); }),
        function([](void* f, const void* error, void*) {
          (*static_cast<Handle<Tie>*>(f))->share->Finish(*static_cast<const std::exception_ptr*>(error));
        }),
        function([](void* f, const void*, void*) { (*static_cast<Handle<Tie>*>(f))->share->Finish({}); }));
    // The source may have finished, or the last receiver left, while connecting. Then the run is
    // disposed of instead of noted. The noted pointer is a plain one and does not keep the run
    // alive.
    if (isRunning)
      run = tie->run = started.Get();
    else
      started->Dispose();
  }
  void Pass(const void* value) {
    if (!isRunning) return;
    if (boxer) last = boxer(value);
    Receivers::Next(value);
  }
  // The state is settled before the receivers are told, so one that connects again from its end
  // handler gets the stored end, not a new run. The handle keeps this object alive while they
  // react.
  void Finish(const std::exception_ptr& failure) {
    if (!isRunning) return;
    const Handle<Source> kept(this);
    isRunning = false;
    hasEnded = true;
    error = failure;
    run = nullptr;
    if (error)
      Receivers::Error(error);
    else
      Receivers::Complete();
  }
  // Leaving is not an end: hasEnded stays false, so the next receiver starts a fresh run, and the
  // kept value is cleared so that it sees nothing of the old one. isRunning is reset before the
  // disposal, so anything the source still sends meanwhile is ignored.
  void OnLastLeft() override {
    if (!isRunning) return;
    isRunning = false;
    last = {};
    if (Receiver* left = std::exchange(run, nullptr)) left->Dispose();
  }

  SourceHandle source;
  Boxer boxer;  // none: nothing is kept for late comers
  Box last;
  Receiver* run = nullptr;
  std::exception_ptr error;
  bool isRunning = false;
  bool hasEnded = false;
};

}  // namespace

SourceHandle Map(SourceHandle source, Function step) { return Make<MapNode>(std::move(source), ToShared(std::move(step))); }
SourceHandle Take(SourceHandle source, std::size_t count) { return count == 0 ? Empty() : Make<TakeNode>(std::move(source), count); }
SourceHandle Skip(SourceHandle source, std::size_t count) { return Make<SkipNode>(std::move(source), count); }
SourceHandle SkipCurrent(SourceHandle source) { return Make<SkipCurrentNode>(std::move(source)); }
SourceHandle TakeWhile(SourceHandle source, Function test) { return Make<TakeWhileNode>(std::move(source), ToShared(std::move(test))); }
SourceHandle TakeUntil(SourceHandle source, SourceHandle other) { return Make<TakeUntilNode>(std::move(source), std::move(other)); }
SourceHandle SkipUntil(SourceHandle source, SourceHandle other) { return Make<SkipUntilNode>(std::move(source), std::move(other)); }
SourceHandle TakeUntilEnded(SourceHandle source, Object* object) {
  return Make<TakeUntilEndedNode>(std::move(source), Ref<Object>(object));
}
SourceHandle Constant(Box value) { return new ConstantSource(std::move(value)); }
SourceHandle StartWith(SourceHandle source, Box value) {
  return Make<StartWithNode>(std::move(source), std::make_shared<Box>(std::move(value)));
}
SourceHandle Empty() { return new ConstantSource({}); }
SourceHandle Never() { return new NeverSource(); }
SourceHandle Throw(std::exception_ptr error) { return new ThrowSource(std::move(error)); }
// The main source is left empty because the Start of this node ignores it; Merge, Concat, Gather
// and FirstOf do the same.
SourceHandle Create(Function subscribe) { return Make<CreateNode>({}, ToShared(std::move(subscribe))); }
SourceHandle Defer(Function factory) { return new DeferSource(std::move(factory)); }
SourceHandle SelectMany(SourceHandle source, Function project) {
  return Make<SelectManyNode>(std::move(source), ToShared(std::move(project)));
}
SourceHandle Merge(std::vector<SourceHandle> sources) { return Make<MergeNode>({}, std::move(sources)); }
SourceHandle Concat(std::vector<Function> factories) {
  std::vector<FunctionHandle> list;
  for (Function& factory : factories) list.push_back(ToShared(std::move(factory)));
  return Make<ConcatNode>({}, std::move(list));
}
// Needs one boxer per source in the same order, and an emit function that knows the length of the
// row.
SourceHandle Gather(Gathering kind, std::vector<SourceHandle> sources, std::vector<Boxer> boxers, Function emit) {
  Handle<GatherPlan> plan(new GatherPlan());
  plan->kind = kind;
  plan->sources = std::move(sources);
  plan->boxers = std::move(boxers);
  plan->emit = std::move(emit);
  return Make<GatherNode>({}, std::move(plan));
}
SourceHandle FirstOf(std::vector<SourceHandle> sources) { return Make<FirstOfNode>({}, std::move(sources)); }
SourceHandle ThrottleFirst(SourceHandle source, Seconds span, Scheduler* scheduler) {
  // The node takes a share in the scheduler because its runs may go on after the caller's pointer
  // is gone. Without one, the default is looked up each time a wait is planned.
  return Make<ThrottleFirstNode>(std::move(source), span, scheduler ? scheduler->Shared() : nullptr);
}
SourceHandle Debounce(SourceHandle source, Seconds span, int frames, Boxer boxer) {
  return Make<DebounceNode>(std::move(source), span, frames, boxer);
}
SourceHandle Delay(SourceHandle source, Seconds span, int frames, Boxer boxer) {
  return Make<DelayNode>(std::move(source), span, frames, boxer);
}
SourceHandle Buffer(SourceHandle source, Window window, Boxer boxer, Function emit) {
  return Make<BufferNode>(std::move(source), window, boxer, ToShared(std::move(emit)));
}
SourceHandle Timeout(SourceHandle source, Seconds span) { return Make<TimeoutNode>(std::move(source), span); }
SourceHandle Repeat(SourceHandle source, Object* until) { return Make<AgainNode>(std::move(source), false, Ref<Object>(until)); }
SourceHandle Retry(SourceHandle source) { return Make<AgainNode>(std::move(source), true, Ref<Object>()); }
SourceHandle Catch(SourceHandle source, Function handler) { return Make<CatchNode>(std::move(source), ToShared(std::move(handler))); }
SourceHandle Finally(SourceHandle source, Function action) {
  return Make<FinallyNode>(std::move(source), false, ToShared(std::move(action)));
}
SourceHandle OnCancel(SourceHandle source, Function action) {
  return Make<FinallyNode>(std::move(source), true, ToShared(std::move(action)));
}
// Without a boxer nothing is remembered: late receivers get only what comes after they join, or
// the end if it has already come.
SourceHandle Share(SourceHandle source) { return new ShareSource(std::move(source), nullptr); }
SourceHandle ShareLast(SourceHandle source, Boxer boxer) { return new ShareSource(std::move(source), boxer); }

Seconds RealTime() { return Seconds(Clock::RealTime()); }

}  // namespace Engine::Detail
