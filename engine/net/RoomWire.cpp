/*
 * Turns events, snapshots, cards and sheaves into MessagePack bytes and back. The writer's Put and
 * the reader's Take are pairs: a field written at one place of a list must be read at the same
 * place, so both sides change together. Nothing in the bytes names the kind of a message; the
 * length of its outer list tells it: 3 for several events, 5 for a snapshot, 8 for a card, 10 for
 * one event. The reader unpacks within fixed limits and throws a FormatError at the first thing
 * amiss; the Admit functions catch it, log it and give nothing.
 */
#include "engine/net/RoomWire.h"

#include <bit>

#include "engine/data/Errors.h"
#include "engine/data/Log.h"
#include "engine/net/RoomMoments.h"

#define MSGPACK_NO_BOOST
#include <msgpack/object.hpp>
#include <msgpack/pack.hpp>
#include <msgpack/unpack.hpp>

namespace Engine {
namespace {

constexpr std::size_t longestList = 4096, largestTable = 512, longestText = 1024, deepestNesting = 7;
constexpr int mostMembers = 16;

// A value keeps its type exactly. Those that MessagePack does not tell apart travel as a list that begins with one of these.
enum ValueTag { ByteTag, LongTag, NumbersTag, VectorTag };

class WireWriter {
public:
  Bytes Written;
  void write(const char* data, std::size_t size) {  // for the library
    const auto* first = reinterpret_cast<const std::byte*>(data);
    Written.insert(Written.end(), first, first + size);
  }

  template <class... Items>
  void List(const Items&... items) {
    packer.pack_array(sizeof...(Items));
    (Put(items), ...);
  }

  void Put(const RoomEvent& event) {
    // Options that do not belong to the kind go out as nil and are not left out, so that the list
    // is ten long for each event. The account is not in it.
    List(static_cast<int>(event.What), event.Token, event.Number, event.Member, event.View, event.Method, int{event.Target},
         event.Arguments, event.Properties, HasOptions(event.What) ? std::optional(event.Options) : std::nullopt);
  }
  // Most of what is said in a battle are calls, and there are many of them.
  void Put(const RoomEvents& events) {
    // Token and number are written once, for the first event, and the reader counts on from there:
    // a first number of 7 makes three events 7, 8 and 9. So the events must share one token and
    // follow each other without a gap.
    packer.pack_array(3);
    Put(events.empty() ? 0 : events.front().Token);
    Put(events.empty() ? 0 : events.front().Number);
    packer.pack_array(static_cast<std::uint32_t>(events.size()));
    for (const RoomEvent& event : events) event.What == RoomEvent::Kind::Call ? PutCall(event) : Put(event);
  }
  // Four items instead of ten, which is how the reader knows a call within a list. The method goes
  // as its number in RoomMoments, and whatever else the event holds is not sent.
  void PutCall(const RoomEvent& call) { List(call.View, RoomMoments::NumberOf(call.Method), int{call.Target}, call.Arguments); }
  void Put(const RoomSnapshot& snapshot) {
    packer.pack_array(5);
    for (const std::int32_t number : {snapshot.Token, snapshot.Number, snapshot.After}) Put(number);
    Put(snapshot.Views);
    packer.pack_array(static_cast<std::uint32_t>(snapshot.Calls.size()));
    for (const RoomEvent& call : snapshot.Calls) PutCall(call);
  }
  void Put(const RoomCard& card) {
    List(card.Name, card.Lobby, card.MemberCount, card.MaxMembers, card.IsOpen, card.IsVisible, card.Properties, card.Since);
  }
  void Put(const RoomSheaf& sheaf) {
    packer.pack_array(static_cast<std::uint32_t>(sheaf.size()));
    for (const auto& [account, said] : sheaf) List(account, said);
  }
  static bool HasOptions(RoomEvent::Kind kind) {
    return kind == RoomEvent::Kind::Created || kind == RoomEvent::Kind::Flags || kind == RoomEvent::Kind::Record;
  }

private:
  void Put(const RoomOptions& options) {
    List(options.MaxMembers, options.IsOpen, options.IsVisible, options.Properties, options.LobbyProperties);
  }
  void Put(std::monostate) { packer.pack_nil(); }
  void Put(bool value) { value ? packer.pack_true() : packer.pack_false(); }
  void Put(std::int32_t number) { packer.pack_int32(number); }
  void Put(std::int64_t number) { packer.pack_int64(number); }
  // The library would make an integer of a whole number.
  void Put(float number) {
    // On a little-endian machine 1.0 lies as 00 00 80 3F; turned round it goes out as CA 3F 80 00
    // 00, MessagePack's mark for a 32-bit float and then its highest byte first.
    auto bytes = std::bit_cast<std::array<char, sizeof number>>(number);
    std::reverse(bytes.begin(), bytes.end());
    write("\xCA", 1);
    write(bytes.data(), bytes.size());
  }
  void Put(const std::string& text) {
    packer.pack_str(static_cast<std::uint32_t>(text.size()));
    write(text.data(), text.size());
  }
  void Put(const Bytes& bytes) {
    packer.pack_bin(static_cast<std::uint32_t>(bytes.size()));
    Written.insert(Written.end(), bytes.begin(), bytes.end());
  }
  template <class T>
  void Put(const std::optional<T>& value) {
    value ? Put(*value) : Put(std::monostate());
  }
  template <class T>
  void Put(const std::vector<T>& list) {
    packer.pack_array(static_cast<std::uint32_t>(list.size()));
    for (const T& item : list) Put(item);
  }
  template <class Key, class Value, class Order>
  void Put(const std::map<Key, Value, Order>& table) {
    packer.pack_map(static_cast<std::uint32_t>(table.size()));
    for (const auto& [key, value] : table) {
      Put(key);
      Put(value);
    }
  }
  template <class... Types>
  void Put(const std::variant<Types...>& value) {
    std::visit([&](const auto& held) { PutTagged(held); }, value);
  }
  // For types that MessagePack tells apart by itself. The overloads below win for theirs: a byte 7
  // goes as [0, 7], an int32 7 as a bare 7.
  void PutTagged(const auto& value) { Put(value); }
  void PutTagged(std::uint8_t number) { List(int{ByteTag}, int{number}); }
  void PutTagged(std::int64_t number) { List(int{LongTag}, number); }
  void PutTagged(const std::vector<std::int32_t>& numbers) { List(int{NumbersTag}, numbers); }
  void PutTagged(const vec3& vector) { List(int{VectorTag}, vector.x, vector.y, vector.z); }

  msgpack::packer<WireWriter> packer{*this};
};

void Demand(bool isSo, const char* complaint) {
  if (!isSo) throw FormatError("a room message", complaint);
}

struct WireReader {
  using Item = const msgpack::object&;

  // The type is checked before via is read, since via is a union and holds a list only then. The
  // span points into the unpacked message and lives no longer.
  static std::span<const msgpack::object> Items(Item list) {
    Demand(list.type == msgpack::type::ARRAY, "a list is missing");
    return {list.via.array.ptr, list.via.array.size};
  }
  template <class... Fields>
  static void List(Item list, Fields&... fields) {
    // With the length known to fit, the pointer below cannot run past the end.
    Demand(Items(list).size() == sizeof...(Fields), "a list has the wrong length");
    const msgpack::object* next = list.via.array.ptr;
    (Take(*next++, fields), ...);
  }

  static void Take(Item item, RoomEvent& event) {
    using Kind = RoomEvent::Kind;
    std::uint8_t kind;
    std::optional<RoomOptions> options;
    List(item, kind, event.Token, event.Number, event.Member, event.View, event.Method, event.Target, event.Arguments, event.Properties,
         options);
    event.What = static_cast<Kind>(kind);
    // Seated and AllInOrder are the upper ends of their ranges here: what is added behind them is
    // refused until these lines follow.
    Demand(event.What <= Kind::Seated, "there is no such event");
    Demand(event.Target <= static_cast<int>(RpcTarget::AllInOrder), "there is no such target");
    Demand(options.has_value() == WireWriter::HasOptions(event.What), "options in the wrong event");
    if (options) event.Options = std::move(*options);
    if (event.What != Kind::Made) return;
    const auto& place = event.Arguments;
    Demand(place.size() == 3 && std::holds_alternative<vec3>(place[0]) && std::holds_alternative<float>(place[1]) &&
               std::holds_alternative<vec3>(place[2]),
           "an object without a place");
    // The letter is unsigned because isalnum is undefined for negative values. A dot is not plain,
    // so "Tanks/Red_2" passes and "../Red" does not.
    const auto isPlain = [](unsigned char letter) { return std::isalnum(letter) || letter == '/' || letter == '_' || letter == '-'; };
    Demand(!event.Method.empty() && std::ranges::all_of(event.Method, isPlain), "no name of a template");
  }
  // A call has no kind, token or number of its own on the wire: the kind is set here, the others
  // are up to the caller.
  static void TakeCall(Item item, RoomEvent& call) {
    std::int32_t method = 0;
    call.What = RoomEvent::Kind::Call;
    List(item, call.View, method, call.Target, call.Arguments);
    call.Method = RoomMoments::NameOf(method);
    Demand(call.Target <= static_cast<int>(RpcTarget::AllInOrder), "there is no such target");
  }
  static void Take(Item item, RoomEvents& events) {
    std::int32_t token = 0, number = 0;
    std::vector<const msgpack::object*> each;
    List(item, token, number, each);
    // The bound keeps number++ from overflowing: with three events the first may be at most
    // 2147483644, and the count ends at 2147483647.
    Demand(!each.empty() && number <= std::numeric_limits<std::int32_t>::max() - std::ssize(each), "no list of events");
    for (const msgpack::object* event : each) {
      RoomEvent& taken = events.emplace_back();
      // Whatever is not four long is tried as a full event, whose List insists on ten. The token
      // and number it brings are then overwritten by those of the whole.
      Items(*event).size() == 4 ? TakeCall(*event, taken) : Take(*event, taken);
      taken.Token = token;
      taken.Number = number++;
    }
  }
  static void Take(Item item, RoomSnapshot& snapshot) {
    std::vector<const msgpack::object*> calls;
    List(item, snapshot.Token, snapshot.Number, snapshot.After, snapshot.Views, calls);
    for (const msgpack::object* call : calls) TakeCall(*call, snapshot.Calls.emplace_back());
  }
  static void Take(Item item, RoomSheaf& sheaf) {
    // What each has said stays bytes here, to be admitted as a message of its own.
    for (Item each : Items(item)) {
      auto& [account, said] = sheaf.emplace_back();
      List(each, account, said);
    }
  }
  static void Take(Item item, RoomCard& card) {
    List(item, card.Name, card.Lobby, card.MemberCount, card.MaxMembers, card.IsOpen, card.IsVisible, card.Properties, card.Since);
    // A card stands for a room with somebody in it, so 0 members are refused, while a full room,
    // 16 of 16, passes.
    Demand(card.MemberCount >= 1 && card.MemberCount <= card.MaxMembers && card.MaxMembers <= mostMembers, "no size of a room");
  }
  static void Take(Item item, RoomOptions& options) {
    List(item, options.MaxMembers, options.IsOpen, options.IsVisible, options.Properties, options.LobbyProperties);
    Demand(options.MaxMembers >= 1 && options.MaxMembers <= mostMembers, "no size of a room");
  }

  // To be taken by its own rules.
  static void Take(Item item, std::vector<const msgpack::object*>& list) {
    for (Item each : Items(item)) list.push_back(&each);
  }
  static void Take(Item item, bool& value) {
    Demand(item.type == msgpack::type::BOOLEAN, "a flag is missing");
    value = item.via.boolean;
  }
  template <std::integral T>
  static void Take(Item item, T& number) {
    // The library keeps numbers from zero up in u64 and negative ones in i64, so each is compared
    // in its own field: for a byte, 300 and -1 are both out of range.
    const bool isPositive = item.type == msgpack::type::POSITIVE_INTEGER;
    Demand(isPositive || item.type == msgpack::type::NEGATIVE_INTEGER, "a whole number is missing");
    Demand(isPositive ? std::in_range<T>(item.via.u64) : std::in_range<T>(item.via.i64), "a number is out of range");
    number = isPositive ? static_cast<T>(item.via.u64) : static_cast<T>(item.via.i64);
  }
  static void Take(Item item, float& number) {
    // A double is refused as well. The library holds even a 32-bit float in f64, so the cast back
    // loses nothing.
    Demand(item.type == msgpack::type::FLOAT32 && std::isfinite(item.via.f64), "a finite number is missing");
    number = static_cast<float>(item.via.f64);
  }
  static void Take(Item item, std::string& text) {
    Demand(item.type == msgpack::type::STR, "a text is missing");
    text.assign(item.via.str.ptr, item.via.str.size);
  }
  static void Take(Item item, Bytes& bytes) {
    Demand(item.type == msgpack::type::BIN, "bytes are missing");
    const auto content = AsBytes({item.via.bin.ptr, item.via.bin.size});
    bytes.assign(content.begin(), content.end());
  }
  template <class T>
  static void Take(Item item, std::optional<T>& value) {
    if (!item.is_nil()) Take(item, value.emplace());
  }
  template <class T>
  static void Take(Item item, std::vector<T>& list) {
    for (Item each : Items(item)) Take(each, list.emplace_back());
  }
  template <class Key, class Value, class Order>
  static void Take(Item item, std::map<Key, Value, Order>& table) {
    Demand(item.type == msgpack::type::MAP, "a table is missing");
    for (const msgpack::object_kv& entry : std::span(item.via.map.ptr, item.via.map.size)) {
      Key key;
      Take(entry.key, key);
      Demand(!table.contains(key), "a key comes twice");
      Take(entry.val, table[key]);
    }
  }

  static void Take(Item item, CallValue& value) {
    switch (item.type) {
      case msgpack::type::NIL: return;
      case msgpack::type::BOOLEAN: return Take(item, value.emplace<bool>());
      case msgpack::type::FLOAT32: return Take(item, value.emplace<float>());
      case msgpack::type::STR: return Take(item, value.emplace<std::string>());
      case msgpack::type::BIN: return Take(item, value.emplace<Bytes>());
      case msgpack::type::ARRAY: break;
      // A double, a table or an extension also ends here, and Take refuses it as no whole number.
      default: return Take(item, value.emplace<std::int32_t>());
    }
    // No tag is -1, so an empty list falls through to the throw below. The tag is read once to
    // choose and again by List, which also checks the length.
    int tag = -1;
    if (!Items(item).empty()) Take(Items(item).front(), tag);
    switch (tag) {
      case ByteTag: return List(item, tag, value.emplace<std::uint8_t>());
      case LongTag: return List(item, tag, value.emplace<std::int64_t>());
      case NumbersTag: return List(item, tag, value.emplace<std::vector<std::int32_t>>());
      case VectorTag: {
        vec3& vector = value.emplace<vec3>();
        return List(item, tag, vector.x, vector.y, vector.z);
      }
      default: throw FormatError("a room message", "there is no such type of value");
    }
  }
  static void Take(Item item, PropertyValue& property) {
    CallValue value;
    Take(item, value);
    // A property need not allow each type that an argument may have. The test asks for the very
    // type among PropertyValue's own, so nothing is converted on the way in: an unlisted type
    // throws.
    std::visit(
        [&]<class T>(T& held) {
          if constexpr (requires { requires std::is_constructible_v<PropertyValue, std::in_place_type_t<T>>; })
            property.emplace<T>(std::move(held));
          else
            throw FormatError("a room message", "no property is of this type");
        },
        value);
  }

  // Each of them is a list of its own length.
  static RoomMessage Message(Item item) {
    // It starts out as the first alternative, a RoomEvent. Any length but 3, 5 and 8 is therefore
    // read as one event, and fails there unless it is 10.
    RoomMessage message;
    switch (Items(item).size()) {
      case 3: message = RoomEvents(); break;
      case 5: message = RoomSnapshot(); break;
      case 8: message = RoomCard(); break;
      default: break;
    }
    std::visit([&](auto& held) { Take(item, held); }, message);
    return message;
  }
};

msgpack::object_handle Unpacked(std::span<const std::byte> bytes) {
  Demand(!bytes.empty() && bytes.size() <= LongestRoomMessage, "it is empty or too long");
  const msgpack::unpack_limit limits(longestList, largestTable, longestText, LongestRoomMessage, 0, deepestNesting);
  // With this the library leaves texts and bytes where they are instead of copying them, so the
  // given bytes must outlive the handle.
  const auto staysInPlace = [](msgpack::type::object_type, std::size_t, void*) { return true; };
  try {
    std::size_t read = 0;
    msgpack::object_handle whole = msgpack::unpack(AsText(bytes).data(), bytes.size(), read, staysInPlace, nullptr, limits);
    Demand(read == bytes.size(), "there is more behind it");
    return whole;
  } catch (const msgpack::unpack_error& error) { throw FormatError("a room message", error.what()); }
}

}  // namespace

Bytes WriteRoomMessage(const RoomMessage& message) {
  WireWriter writer;
  std::visit([&](const auto& held) { writer.Put(held); }, message);
  return std::move(writer.Written);
}

// The handle is a temporary that lives to the end of this expression, and by then Message has
// copied all it needs.
RoomMessage ReadRoomMessage(std::span<const std::byte> bytes) { return WireReader::Message(Unpacked(bytes).get()); }

Bytes WriteRoomSheaf(const RoomSheaf& sheaf) {
  WireWriter writer;
  writer.Put(sheaf);
  return std::move(writer.Written);
}

RoomSheaf AdmitRoomSheaf(std::span<const std::byte> bytes) {
  try {
    RoomSheaf sheaf;
    WireReader::Take(Unpacked(bytes).get(), sheaf);
    return sheaf;
  } catch (const FormatError& error) {
    Log::Warn("What the members of a room have said was dropped: {}", error.what());
    return {};
  }
}

template <class Message>
std::optional<Message> AdmitRoomMessage(std::span<const std::byte> bytes, const std::string& sender) {
  try {
    RoomMessage any = ReadRoomMessage(bytes);
    Message* message = std::get_if<Message>(&any);
    Demand(message, "it is of another kind");
    // The account comes from the link, never from the bytes, for those types that have one.
    if constexpr (requires { message->Account; }) message->Account = sender;
    return std::move(*message);
  } catch (const FormatError& error) {
    Log::Warn("A message of the player {} was dropped: {}", sender, error.what());
    return std::nullopt;
  }
}
// The template is defined only here, so each type that a link admits needs its line.
template std::optional<RoomEvent> AdmitRoomMessage(std::span<const std::byte>, const std::string&);
template std::optional<RoomSnapshot> AdmitRoomMessage(std::span<const std::byte>, const std::string&);
template std::optional<RoomCard> AdmitRoomMessage(std::span<const std::byte>, const std::string&);

RoomEvents AdmitRoomEvents(std::span<const std::byte> bytes, const std::string& sender) {
  try {
    RoomMessage any = ReadRoomMessage(bytes);
    RoomEvents events;
    if (auto* several = std::get_if<RoomEvents>(&any))
      events = std::move(*several);
    else if (auto* event = std::get_if<RoomEvent>(&any))
      events.push_back(std::move(*event));
    // A log may bring one event alone or several together; both leave here as a list. A list
    // without events was already refused, so an empty one now means a snapshot or a card.
    Demand(!events.empty(), "it is of another kind");
    for (RoomEvent& event : events) event.Account = sender;
    return events;
  } catch (const FormatError& error) {
    Log::Warn("What the player {} has said was dropped: {}", sender, error.what());
    return {};
  }
}

}  // namespace Engine
