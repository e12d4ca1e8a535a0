/*
 * Passes values and ends down a tree of operator nodes to the handlers, and passes leaving back up
 * from the receiver to its feeders and out of the hot sources' lists. Users counted on the root
 * keep the tree; the depth raised by Entry puts off freeing until the outermost call has returned.
 * Receivers works likewise: slots emptied during a delivery stay as gaps until it is over.
 */
#include "engine/reactive/Node.h"

#include "engine/core/ErrorHook.h"

namespace Engine::Detail {

Node::~Node() {
  while (feeders) delete std::exchange(feeders, feeders->sibling);
}

// An end only bars the source. The node may stay open after it, so an override of OnComplete can
// hold the end back and still be disposed meanwhile.
void Node::Complete() noexcept {
  if (closed || ended) return;
  ended = true;
  OnComplete();
}

void Node::Error(const std::exception_ptr& error) noexcept {
  if (closed || ended) return;
  ended = true;
  OnError(error);
}

void Node::End() noexcept {
  if (closed) return;
  // Closed before the end is told: a receiver below answers by calling Leave on its feeders, and
  // an open node would then run OnLeave as if disposed.
  closed = true;
  down->Complete();
  LeaveSource();
}

void Node::EndWith(const std::exception_ptr& error) noexcept {
  if (closed) return;
  closed = true;
  down->Error(error);
  LeaveSource();
}

void Node::Leave() noexcept {
  if (closed) return;
  closed = true;
  LeaveSource();
  OnLeave();
}

void Node::LeaveSource() noexcept {
  if (source) source->Remove(*this);
  for (Node* feeder = feeders; feeder; feeder = feeder->sibling) feeder->Leave();
}

void Node::Attach(Node& feeder) {
  feeder.root = root;
  feeder.down = this;
  feeder.sibling = std::exchange(feeders, &feeder);
}

void Node::Drop(Node& feeder) {
  feeder.Leave();
  if (closed) return;  // goes with the whole tree
  for (Node** link = &feeders; *link; link = &(*link)->sibling) {
    if (*link != &feeder) continue;
    *link = std::exchange(feeder.sibling, nullptr);
    root->dropped.push_back(&feeder);
    root->isUntidy = true;
    return;
  }
}

bool Node::IsReferredTo() const {
  if (references > 0) return true;
  for (const Node* feeder = feeders; feeder; feeder = feeder->sibling)
    if (feeder->IsReferredTo()) return true;
  return false;
}

Receiver::Receiver(Function next, Function error, Function complete)
    : next(std::move(next)), error(std::move(error)), complete(std::move(complete)) {
  root = this;
}

Receiver::~Receiver() {
  for (Node* node : dropped) delete node;
}

void Receiver::Dispose() {
  if (closed) return;
  const Entry entry(*this);
  isUntidy = true;
  Leave();
}

void Receiver::OnNext(const void* value) {
  if (!next) return;
  // A handler that throws is reported and stays subscribed.
  try {
    next(value);
  } catch (...) { ReportError(std::current_exception()); }
}

void Receiver::OnError(const std::exception_ptr& failure) {
  closed = true;
  isUntidy = true;
  if (error)
    Guarded([&] { error(&failure); });
  else
    ReportError(failure);
  LeaveSource();
}

void Receiver::OnComplete() {
  closed = true;
  isUntidy = true;
  if (complete) Guarded([&] { complete(nullptr); });
  LeaveSource();
}

// The last user may leave during a call: then the tree goes when that has returned.
void Receiver::Release() {
  if (depth > 0)
    isUntidy = true;
  else
    delete this;
}

void Receiver::Tidy() {
  // If the last user left during the call, letting this handle go brings the count to zero again,
  // and Release, now at depth 0, deletes the receiver.
  const Handle<Receiver> kept(this);  // perhaps the last
  // What is freed here may hold subscriptions of its own and come back: the flag falls first, and lists are taken out.
  isUntidy = false;
  if (!dropped.empty()) {
    std::vector<Node*> nodes = std::exchange(dropped, {});
    for (Node* node : nodes) {
      // A node still referred to goes back on the list without raising the flag; it waits for a
      // later Tidy or the receiver's destructor.
      if (node->IsReferredTo())
        dropped.push_back(node);
      else
        delete node;
    }
  }
  if (closed) {
    const Function old[] = {std::move(next), std::move(error), std::move(complete)};
    if (feeders && !IsReferredTo())
      while (feeders) delete std::exchange(feeders, feeders->sibling);
  }
}

void NodeRef::Add() {
  if (!node) return;
  ++node->references;
  node->Root().AddUser();
}

NodeRef::~NodeRef() {
  if (!node) return;
  --node->references;
  node->Root().RemoveUser();
}

Receivers::~Receivers() { Forget(); }

void Receivers::Add(Node& node) {
  if (node.closed) return;
  node.source = this;
  node.place = static_cast<std::uint32_t>(nodes.size());
  node.root->AddUser();
  nodes.push_back(&node);
  ++count;
}

void Receivers::Remove(Node& node) {
  // Emptied, not erased, so that the places of other nodes and the index of a running delivery
  // stay right.
  nodes[node.place] = nullptr;
  node.source = nullptr;
  hasGaps = true;
  --count;
  // Of 20 slots, 10 in use leave the gaps alone, 9 close them.
  if (delivering == 0 && nodes.size() > 16 && count < nodes.size() / 2) Tidy();
  if (count == 0) OnLastLeft();
  node.root->RemoveUser();  // the caller keeps the tree
}

void Receivers::Next(const void* value) { Deliver<false>(value); }
void Receivers::NextLatest(const void* value) { Deliver<true>(value); }

template <bool onlyLatest>
void Receivers::Deliver(const void* value) {
  // If this call took round 5 and a handler calls NextLatest again, the inner call takes 6 and
  // starts from the first receiver; this one then finds 6 and stops.
  const std::uint32_t mine = onlyLatest ? ++round : 0;
  const std::size_t present = nodes.size();
  ++delivering;
  for (std::size_t i = 0; i < present; ++i) {
    Node* node = nodes[i];
    if (!node) continue;
    Receiver& root = *node->root;
    const Receiver::Entry entry(root);
    // Most handlers listen without an operator between, and are spared the virtual call.
    if (node == &root && !root.closed) [[likely]]
      root.OnNext(value);
    else
      node->Next(value);
    if (onlyLatest && round != mine) break;
  }
  if (--delivering > 0) return;
  if (isForgetting)
    Forget();
  else if (hasGaps)
    Tidy();
}

template <class Action>
void Receivers::Finish(Action action) {
  const std::size_t present = nodes.size();
  ++delivering;
  for (std::size_t i = 0; i < present; ++i) {
    Node* node = std::exchange(nodes[i], nullptr);
    if (!node) continue;
    // Without a source the node will not call Remove, so the count is lowered here and OnLastLeft
    // does not run.
    node->source = nullptr;
    --count;
    Receiver& root = *node->root;
    const Receiver::Entry entry(root);
    root.RemoveUser();
    action(*node);
  }
  hasGaps = true;
  if (--delivering == 0) Tidy();
}

void Receivers::Complete() {
  Finish([](Node& node) { node.Complete(); });
}

void Receivers::Error(const std::exception_ptr& error) {
  Finish([&error](Node& node) { node.Error(error); });
}

void Receivers::Forget() {
  // During a delivery the remaining receivers still get their value.
  isForgetting = delivering > 0;
  if (isForgetting || nodes.empty()) return;
  const std::vector<Node*> old = std::exchange(nodes, {});
  // Every tie is cut before the first RemoveUser: freeing one tree may dispose another
  // subscription listed here, whose Remove would index the emptied vector.
  std::vector<Receiver*> roots;
  for (Node* node : old) {
    if (!node) continue;
    node->source = nullptr;
    roots.push_back(node->root);
  }
  count = 0;
  for (Receiver* root : roots) root->RemoveUser();
}

void Receivers::Tidy() {
  hasGaps = false;
  std::size_t kept = 0;
  // Packs in order: A, null, C become A, C, and C's place goes from 2 to 1.
  for (Node* node : nodes) {
    if (!node) continue;
    node->place = static_cast<std::uint32_t>(kept);
    nodes[kept++] = node;
  }
  nodes.resize(kept);
}

Handle<Receiver> Connect(Source* source, Function next, Function error, Function complete) {
  const Handle<Receiver> receiver(new Receiver(std::move(next), std::move(error), std::move(complete)));
  // A source may deliver and end inside Connect; the entry delays freeing until that has returned,
  // and goes before the handle does.
  const Receiver::Entry entry(*receiver);
  if (source)
    source->Connect(*receiver);
  else
    receiver->Complete();
  return receiver;
}

}  // namespace Engine::Detail
