/*
 * Hands each message to the stream kept under its type's number. A stream is made when someone
 * first asks to receive that type; publishing without one does nothing.
 */
#include "engine/reactive/Broker.h"

#include <atomic>

namespace Engine {

Broker::Broker() = default;
Broker::~Broker() { Dispose(); }

std::size_t Broker::NextNumber() {
  static std::atomic<std::size_t> count = 0;
  return count++;
}

void Broker::Publish(std::size_t type, const void* message) {
  // A receiver may dispose the broker: the stream keeps itself while it delivers.
  if (type < streams.size() && streams[type]) streams[type]->Next(message);
}

Detail::SourceHandle Broker::StreamOf(std::size_t type) {
  if (isDisposed) return Detail::Never();
  if (type >= streams.size()) streams.resize(type + 1);
  Handle<Detail::SubjectSource>& stream = streams[type];
  if (!stream) stream = new Detail::SubjectSource();
  return stream;
}

void Broker::Dispose() {
  isDisposed = true;
  // The list is emptied first, so a message published while the receivers are being forgotten
  // finds no stream.
  for (const auto& stream : std::exchange(streams, {}))
    if (stream) stream->receivers.Forget();
}

}  // namespace Engine
