#pragma once
// Every endpoint of protocol/api, without its types. The build finds them, so a new one is fuzzed by being there.
#include "engine/reactive/Observable.h"
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Fuzz {

struct Endpoint {
  static const std::vector<Endpoint>& All();
  static const Endpoint* Find(std::string_view path);

  std::shared_ptr<Protocol::ResponseBase> Unpack(std::span<const std::byte> answer) const;

  std::string_view Path;
  Protocol::Verb Method;
  Protocol::KeyOwner Key;
  const Engine::RecordType& Request;
  const Engine::ValueType& Response;
  std::shared_ptr<Protocol::ResponseBase> (*MakeResponse)();
  // Null where the answer has no such part.
  Engine::Bytes* (*SealedPart)(Protocol::ResponseBase& response);
  Engine::Bytes* (*UserKey)(Protocol::ResponseBase& response);
  // As the game does, without popups.
  Engine::Observable<Engine::Unit> (*Send)();
};

// Calls the visitor for each field of a record, and goes on inside what the field holds then.
using FieldVisitor = std::function<void(const Engine::Field& field, void* value)>;
void VisitFields(const Engine::ValueType& type, void* value, const FieldVisitor& visit);

}  // namespace Radez::QV::Fuzz
