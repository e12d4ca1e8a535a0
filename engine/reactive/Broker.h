#pragma once
#include "engine/reactive/Subject.h"

namespace Engine {

// Messages for rooms that should not know each other. By the exact type: receivers of a base class get nothing. Receivers get the
// publisher's own object and read it during their call. Nothing is kept for later.
class Broker {
public:
  Broker();
  Broker(const Broker&) = delete;
  Broker& operator=(const Broker&) = delete;
  ~Broker();

  template <class T>
  void Publish(const T& message) {
    Publish(NumberOf<T>(), &message);
  }
  template <class T>
  Observable<T> Receive() {
    return Observable<T>(StreamOf(NumberOf<T>()));
  }
  // Drops all streams without completing them: old subscriptions stay valid and silent, and so is everything later.
  void Dispose();

private:
  // Types of messages are counted as they are first used.
  template <class T>
  static std::size_t NumberOf() {
    static const std::size_t number = NextNumber();
    return number;
  }
  static std::size_t NextNumber();
  void Publish(std::size_t type, const void* message);
  Detail::SourceHandle StreamOf(std::size_t type);

  std::vector<Handle<Detail::SubjectSource>> streams;  // by the type's number; none where nobody has listened
  bool isDisposed = false;
};

}  // namespace Engine
