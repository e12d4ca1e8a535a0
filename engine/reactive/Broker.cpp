#include "engine/reactive/Broker.h"

namespace Engine {

Broker::Broker() = default;
Broker::~Broker() { Dispose(); }

void Broker::Publish(std::type_index type, const void* message) {
  const auto found = streams.find(type);
  if (found == streams.end()) return;
  const Handle<Detail::SubjectSource> stream = found->second;  // a receiver may dispose the broker
  stream->Next(message);
}

Detail::SourceHandle Broker::StreamOf(std::type_index type) {
  if (isDisposed) return Detail::Never();
  Handle<Detail::SubjectSource>& stream = streams[type];
  if (!stream) stream = new Detail::SubjectSource();
  return stream;
}

void Broker::Dispose() {
  isDisposed = true;
  for (const auto& [type, stream] : std::exchange(streams, {})) stream->receivers.Forget();
}

}  // namespace Engine
