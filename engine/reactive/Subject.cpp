/*
 * Passes hand-fed values and ends on to the receivers. The end is latched before it is sent, so
 * ending the stream again from a handler does nothing. While sending, a source holds a handle on
 * itself, because a handler may drop the last other one.
 */
#include "engine/reactive/Subject.h"

#include "engine/reactive/Property.h"

namespace Engine::Detail {

void SubjectSource::Connect(Node& receiver) {
  if (!ended)
    receivers.Add(receiver);
  else if (error)
    receiver.Error(std::exception_ptr(error));
  else
    receiver.Complete();
}

void SubjectSource::Next(const void* value) {
  if (ended || receivers.IsEmpty()) return;
  const Handle<SubjectSource> kept(this);
  receivers.Next(value);
}

void SubjectSource::Complete() {
  if (std::exchange(ended, true)) return;
  const Handle<SubjectSource> kept(this);
  receivers.Complete();
}

void SubjectSource::Error(const std::exception_ptr& failure) {
  if (std::exchange(ended, true)) return;
  const Handle<SubjectSource> kept(this);
  // Stored before the receivers hear of it, so that one who subscribes from a handler gets the
  // failure and not a completion.
  error = failure;
  receivers.Error(failure);
}

void PropertyCore::Connect(Node& receiver) {
  const Handle<Source> kept(this);
  if (!hasEnded) receivers.Add(receiver);  // first: the handler may set another value
  Tell(receiver);
  if (hasEnded) receiver.Complete();
}

void PropertyCore::Complete() {
  if (std::exchange(hasEnded, true)) return;
  const Handle<Source> kept(this);
  receivers.Complete();
}

}  // namespace Engine::Detail
