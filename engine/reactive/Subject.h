#pragma once
#include "engine/reactive/Observable.h"

namespace Engine {

namespace Detail {

class SubjectSource final : public Source {
public:
  void Connect(Node& receiver) override;
  void Next(const void* value);
  void Complete();
  void Error(const std::exception_ptr& error);

  int senders = 0;
  Receivers receivers;

private:
  bool ended = false;
  std::exception_ptr error;
};

// The sending end: when the last one goes, nothing can come any more and the receivers are let go without a word.
class Sender {
public:
  explicit Sender(SubjectSource* source) : source(source) { ++source->senders; }
  Sender(const Sender& other) : Sender(other.source.Get()) {}
  Sender& operator=(Sender other) noexcept {
    std::swap(source, other.source);
    return *this;
  }
  ~Sender() {
    if (--source->senders == 0) source->receivers.Forget();
  }
  SubjectSource* operator->() const { return source.Get(); }
  const Handle<SubjectSource>& Get() const { return source; }

private:
  Handle<SubjectSource> source;
};

}  // namespace Detail

// A stream that values are put into by hand. Replays nothing; after its end a new subscriber gets that end. Copies are the same subject.
// Its owner keeps it private and hands out the listening end: `Observable<Unit> OnClick() const { return clicked; }`.
template <class T>
class Subject : public Observable<T> {
public:
  Subject() : Subject(new Detail::SubjectSource()) {}
  void OnNext(const T& value) const { sender->Next(&value); }
  void OnNext() const
    requires std::is_same_v<T, Unit>
  {
    OnNext(Unit{});
  }
  void OnCompleted() const { sender->Complete(); }
  void OnError(const std::exception_ptr& error) const { sender->Error(error); }
  bool HasObservers() const { return !sender->receivers.IsEmpty(); }

private:
  explicit Subject(Detail::SubjectSource* source) : Observable<T>(Detail::SourceHandle(source)), sender(source) {}
  Detail::Sender sender;
};

}  // namespace Engine
