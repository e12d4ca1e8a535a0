/*
 * Turns one content node into a value in memory, for fields that have no parts of their own.
 * ReadPlainValue chooses a reader by the kind of the field; vectors come back to it for each
 * number, and rotations and listed colours go by way of ReadVector. Integers, reals and colours
 * may also be names of the theme, which are looked up while reading. Nothing is kept between
 * calls, and a node that does not fit raises a mistake.
 */
#include "engine/data/content/ContentValues.h"

#include "engine/data/DateTime.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentReader.h"
#include "engine/data/content/Theme.h"
#include "engine/maths/Vectors.h"

namespace Engine {
namespace {

// "12", "0012", but not "0x12" or "1_000": our own reader, since YAML has ideas of its own about numbers.
void ReadInteger(const ValueType& type, void* to, const ContentNode& node) {
  const std::string& text = node.text;
  bool isRead = false;
  // Signed comes first, so the unsigned try is left with what lies beyond that range:
  // 18446744073709551615 fails the first and passes the second. The sign goes along as a flag,
  // since -1 has the same 64 bits. A number of the theme counts only if it is whole, and names of
  // layers are tried last.
  if (const auto number = Parse<std::int64_t>(text))
    isRead = SetInteger(type, to, static_cast<std::uint64_t>(*number), *number < 0);
  else if (const auto large = Parse<std::uint64_t>(text))
    isRead = SetInteger(type, to, *large, false);
  else if (const auto named = Theme::FindNumber(text); named && *named == std::floor(*named))
    isRead = SetInteger(type, to, static_cast<std::uint64_t>(static_cast<std::int64_t>(*named)), *named < 0);
  else if (const auto mask = ReadLayerMask(text))
    isRead = SetInteger(type, to, *mask, false);
  else
    node.Expected("a whole number");
  if (!isRead) node.Refuse(text + " is beyond the range of its field");
}

void ReadReal(const ValueType& type, void* to, const ContentNode& node) {
  const std::string& text = node.text;
  if (text == ".inf" || text == "-.inf")
    return SetReal(type, to, text[0] == '-' ? -std::numeric_limits<double>::infinity() : std::numeric_limits<double>::infinity());
  // A float is read as one: by way of a double it could be rounded twice.
  if (type.Size == sizeof(float)) {
    if (const auto number = Parse<float>(text)) return SetReal(type, to, *number);
  } else if (const auto number = Parse<double>(text)) {
    return SetReal(type, to, *number);
  }
  const auto named = Theme::FindNumber(text);
  if (!named) node.Expected("a number");
  SetReal(type, to, *named);
}

void ReadEnumeration(const ValueType& type, void* to, const ContentNode& node) {
  // A number is taken as it is, without a look among the names. A type that lists no names can be
  // read in no other way.
  if (!type.Names || Parse<std::int64_t>(node.text)) return ReadInteger(type, to, node);
  std::string known;
  for (const EnumName& each : type.Names()) {
    if (each.Name == node.text) {
      SetInteger(type, to, static_cast<std::uint64_t>(each.Value), each.Value < 0);
      return;
    }
    known += (known.empty() ? "" : ", ") + std::string(each.Name);
  }
  node.Expected("one of " + known);
}

// [1, 2, 3], or one number for all.
void ReadVector(float* to, std::size_t size, const ContentNode& node) {
  if (node.IsText()) return static_cast<void>(std::fill_n(to, size, ReadPlainValue<float>(node)));
  if (!node.IsList() || node.items.size() != size) node.Expected("a list of " + std::to_string(size) + " numbers");
  for (std::size_t index = 0; index < size; ++index) to[index] = ReadPlainValue<float>(node.items[index]);
}

Colour ReadColour(const ContentNode& node) {
  if (node.IsList()) {
    // Alpha starts at 1, so a list of three fills red, green and blue and stays opaque. Any other
    // size is held to four.
    vec4 channels(0, 0, 0, 1);
    ReadVector(&channels.x, node.items.size() == 3 ? 3 : 4, node);
    return {channels.r, channels.g, channels.b, channels.a};
  }
  // The theme goes first, so its name wins over a hex colour that is spelled the same.
  if (const auto named = Theme::FindColour(node.text)) return *named;
  if (const auto colour = Colour::FromHex(node.text)) return *colour;
  node.Expected("a colour of the theme, or one like \"#e83750\" in quotes");
}

// "2024-01-31 12:30", or the day alone.
DateTime ReadDate(const ContentNode& node) {
  const std::string& text = node.text;
  constexpr std::string_view pattern = "dddd-dd-dd dd:dd";
  // Only the two whole lengths pass, 10 and 16, which also keeps the index below inside the
  // pattern.
  bool fits = text.size() == 10 || text.size() == pattern.size();
  for (std::size_t index = 0; fits && index < text.size(); ++index)
    fits = pattern[index] == 'd' ? text[index] >= '0' && text[index] <= '9' : text[index] == pattern[index];
  if (!fits) node.Expected("a date like 2024-01-31 12:30");
  const auto part = [&](std::size_t start, std::size_t size) {
    // A day alone ends before the hour at 11 and the minute at 14, so both become 0. The other
    // parts are known to be digits by now, so the parsed number can be taken without a check.
    return start < text.size() ? *Parse<int>(std::string_view(text).substr(start, size)) : 0;
  };
  try {
    // The pattern lets 2024-02-31 through; such a day is found out here, by the exception.
    return DateTime::Of(part(0, 4), part(5, 2), part(8, 2), part(11, 2), part(14, 2));
  } catch (const std::out_of_range&) { node.Expected("a day that the calendar has"); }
}

}  // namespace

void ReadPlainValue(const ValueType& type, void* to, const ContentNode& node) {
  // The pointer must lead to an object of just the type that the kind stands for, since each case
  // casts it unchecked.
  switch (type.Kind) {
    case FieldKind::Bool:
      if (!node.Says("true") && !node.Says("false")) node.Expected("true or false");
      *static_cast<bool*>(to) = node.text == "true";
      return;
    case FieldKind::Integer: return ReadInteger(type, to, node);
    case FieldKind::Real: return ReadReal(type, to, node);
    case FieldKind::Text:
      if (!node.IsText() && !node.IsNothing()) node.Expected("a text");
      *static_cast<std::string*>(to) = node.text;
      return;
    case FieldKind::Enumeration: return ReadEnumeration(type, to, node);
    // The count of numbers follows from the size in bytes: 12 bytes are three floats, which must
    // lie side by side.
    case FieldKind::Vector: return ReadVector(static_cast<float*>(to), type.Size / sizeof(float), node);
    case FieldKind::Rotation: {
      vec3 degrees;
      ReadVector(&degrees.x, 3, node);
      *static_cast<quat*>(to) = FromEuler(degrees);
      return;
    }
    case FieldKind::Colour: *static_cast<Colour*>(to) = ReadColour(node); return;
    case FieldKind::Date: *static_cast<DateTime*>(to) = ReadDate(node); return;
    // This is a mistake of the calling code and not of the content, hence another kind of
    // exception.
    default: throw std::logic_error("a value with parts was read as a plain one");
  }
}

}  // namespace Engine
