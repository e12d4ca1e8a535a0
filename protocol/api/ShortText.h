#pragma once
#include "engine/core/Fields.h"
#include "engine/data/Errors.h"

namespace Radez::QV::Protocol {

// A text in a request, and the most bytes of it that the server takes.
template <std::size_t Most>
struct ShortText : std::string {
  static constexpr std::size_t Longest = Most;
  using std::string::string;
  ShortText(std::string text) : std::string(std::move(text)) {}
};

// Whoever has read a request has this look at its texts. What is too long is a FormatError.
template <class Request>
struct TextLengths {
  const Request& Texts;
  template <class Field>
  void Add(std::string_view name, std::size_t offset) const {
    static_assert(!std::is_same_v<Field, std::string>, "a request says how long its texts may be: ShortText<64>");
    if constexpr (requires { Field::Longest; })
      if (reinterpret_cast<const Field*>(reinterpret_cast<const std::byte*>(&Texts) + offset)->size() > Field::Longest)
        throw Engine::FormatError(std::string(name), "the text is too long");
  }
};
template <class Request>
void CheckLengths(const Request& request) {
  const TextLengths<Request> lengths{request};
  ListOwnFields(&request, lengths);
}

}  // namespace Radez::QV::Protocol

template <std::size_t Most>
struct Engine::Detail::KindOf<Radez::QV::Protocol::ShortText<Most>> {
  static constexpr FieldKind value = FieldKind::Text;
};
