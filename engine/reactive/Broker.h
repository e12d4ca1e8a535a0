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
    Publish(typeid(T), &message);
  }
  template <class T>
  Observable<T> Receive() {
    return Observable<T>(StreamOf(typeid(T)));
  }
  // Drops all streams without completing them: old subscriptions stay valid and silent, and so is everything later.
  void Dispose();

private:
  void Publish(std::type_index type, const void* message);
  Detail::SourceHandle StreamOf(std::type_index type);

  std::unordered_map<std::type_index, Handle<Detail::SubjectSource>> streams;
  bool isDisposed = false;
};

}  // namespace Engine
