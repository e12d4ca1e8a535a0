#pragma once
// What a row, a wire record, a settings asset or a component takes from data is declared and listed once:
//
//   struct Wander : GambitTask {
//     FIELDS(Wander, (float, distance, 5.0f), (Ref<Transform>, centre))      // type, name, default if any
//   };
//
// Content files, templates, packing, copying and tests walk that list. A class's own fields follow those of its base, which is
// found without being named. A type with a comma in it needs an alias first.
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace Engine {

class Asset;
class Object;
template <class T>
class Ref;
struct RecordType;

enum class FieldKind : std::uint8_t {
  Bool,
  Integer,  // also whole-number spans of time
  Real,     // float or double, also spans of seconds
  Text,
  Enumeration,  // by name or number
  Vector,       // two to four floats
  Rotation,     // a quaternion, written as three angles
  Colour,
  Date,
  List,
  Optional,  // "nothing" stays apart from "empty"
  Record,
  Reference,  // to an object, a component or an asset
};

struct EnumName {
  std::string_view Name;
  std::int64_t Value;
};

// How to handle a value whose type is known only at run time. Which members are set depends on the kind.
struct ValueType {
  FieldKind Kind;
  std::uint32_t Size = 0;
  bool IsSigned = false;
  std::span<const EnumName> (*Names)() = nullptr;
  const ValueType* Element = nullptr;  // lists and optionals
  const RecordType& (*Record)() = nullptr;
  std::size_t (*Count)(const void*) = nullptr;  // lists; an optional counts 0 or 1
  void (*Resize)(void*, std::size_t) = nullptr;
  void* (*At)(void*, std::size_t) = nullptr;
  Object* (*Get)(const void*) = nullptr;        // references: the object, also when it is destroyed
  bool (*Set)(void*, Object*) = nullptr;        // false when the object is of another type
  const std::type_info& (*Target)() = nullptr;  // references: the class that they are declared with, and whether it is an asset
  bool (*IsToAsset)() = nullptr;
  void (*Copy)(void* to, const void* from) = nullptr;  // of a record its fields, and nothing else that it holds
};

struct Field {
  std::string_view Name;
  const ValueType* Type;
  std::size_t Offset;

  void* In(void* owner) const { return static_cast<std::byte*>(owner) + Offset; }
  const void* In(const void* owner) const { return static_cast<const std::byte*>(owner) + Offset; }
};

struct RecordType {
  std::string_view Name;      // with its namespaces
  std::vector<Field> Fields;  // those of the base first

  const Field* Find(std::string_view name) const;
};

template <class T>
const RecordType& RecordTypeOf();

void CopyFields(const RecordType& record, void* to, const void* from);

template <class T>
struct TypeTag {
  using type = T;
};

// "Radez::QV::UI::CommonPopup"
template <class T>
constexpr std::string_view TypeName() {
  std::string_view text = __PRETTY_FUNCTION__;
  const auto start = text.find("T = ") + 4;
  return text.substr(start, text.size() - start - 1);
}

// For an enumeration that data names: ENUM_NAMES(Ease, Linear, InSine) behind it, in its namespace.
#define ENUM_NAMES(Type, ...)                                                                           \
  [[maybe_unused]] inline std::span<const ::Engine::EnumName> EnumNamesOf(Type) {                       \
    static constexpr ::Engine::EnumName names[] = {HOUSE_FOR_EACH(HOUSE_ENUM_NAME, Type, __VA_ARGS__)}; \
    return names;                                                                                       \
  }
#define HOUSE_ENUM_NAME(Type, name) {#name, static_cast<std::int64_t>(Type::name)},

namespace Detail {

TypeTag<void> NearestFields(const void*, const void*);
template <class T, class Asker>
using FieldOwner = typename decltype(NearestFields(static_cast<const T*>(nullptr), static_cast<Asker*>(nullptr)))::type;

template <class T>
concept HasEnumNames = requires { EnumNamesOf(T{}); };

template <class T>
struct RefTarget {};
template <class T>
struct RefTarget<Ref<T>> {
  using type = T;
};

template <class T>
inline constexpr bool isVector = false;
template <class T>
inline constexpr bool isOptional = false;
template <class T, class A>
inline constexpr bool isVector<std::vector<T, A>> = true;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;

// Which kind a class of the engine is: specialised beside the class (vectors, colours, dates, spans of time).
template <class T>
struct KindOf {
  static constexpr FieldKind value = FieldKind::Record;
};

template <class T>
constexpr ValueType Describe();

}  // namespace Detail

template <class T>
inline constexpr ValueType valueTypeOf = Detail::Describe<T>();

// Gathers the fields of one record.
class FieldList {
public:
  explicit FieldList(RecordType& record) : record(record) {}
  template <class T>
  void Add(std::string_view name, std::size_t offset) {
    Add(name, valueTypeOf<T>, offset);
  }
  void SetBaseOffset(std::size_t offset) { baseOffset = offset; }

private:
  void Add(std::string_view name, const ValueType& type, std::size_t offset);

  RecordType& record;
  std::size_t baseOffset = 0;
};

namespace Detail {

template <class T>
constexpr ValueType Describe() {
  ValueType type{.Kind = FieldKind::Record, .Size = sizeof(T)};
  if constexpr (std::is_same_v<T, bool>) {
    type.Kind = FieldKind::Bool;
  } else if constexpr (std::is_enum_v<T>) {
    type.Kind = FieldKind::Enumeration;
    type.IsSigned = std::is_signed_v<std::underlying_type_t<T>>;
    if constexpr (HasEnumNames<T>) type.Names = [] { return EnumNamesOf(T{}); };
  } else if constexpr (std::is_integral_v<T>) {
    type.Kind = FieldKind::Integer;
    type.IsSigned = std::is_signed_v<T>;
  } else if constexpr (std::is_floating_point_v<T>) {
    type.Kind = FieldKind::Real;
  } else if constexpr (std::is_same_v<T, std::string>) {
    type.Kind = FieldKind::Text;
  } else if constexpr (isVector<T>) {
    static_assert(!std::is_same_v<typename T::value_type, bool>, "a list of bool has no elements to point at: use std::uint8_t");
    type.Kind = FieldKind::List;
    type.Element = &valueTypeOf<typename T::value_type>;
    type.Count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    type.Resize = [](void* list, std::size_t size) { static_cast<T*>(list)->resize(size); };
    type.At = [](void* list, std::size_t index) -> void* { return &(*static_cast<T*>(list))[index]; };
  } else if constexpr (isOptional<T>) {
    type.Kind = FieldKind::Optional;
    type.Element = &valueTypeOf<typename T::value_type>;
    type.Count = [](const void* value) -> std::size_t { return static_cast<const T*>(value)->has_value(); };
    type.Resize = [](void* value, std::size_t size) {
      if (size)
        static_cast<T*>(value)->emplace();
      else
        static_cast<T*>(value)->reset();
    };
    type.At = [](void* value, std::size_t) -> void* { return &**static_cast<T*>(value); };
  } else if constexpr (requires { typename RefTarget<T>::type; }) {
    type.Kind = FieldKind::Reference;
    type.Get = [](const void* ref) { return static_cast<const T*>(ref)->AsObject(); };
    type.Set = [](void* ref, Object* object) { return static_cast<T*>(ref)->SetObject(object); };
    type.Target = []() -> const std::type_info& { return typeid(typename RefTarget<T>::type); };
    type.IsToAsset = [] { return std::is_base_of_v<Asset, typename RefTarget<T>::type>; };
  } else {
    type.Kind = KindOf<T>::value;
    type.IsSigned = type.Kind == FieldKind::Integer;  // a span of time
    if constexpr (KindOf<T>::value == FieldKind::Record) {
      type.Record = []() -> const RecordType& { return RecordTypeOf<T>(); };
      type.Copy = [](void* to, const void* from) { CopyFields(RecordTypeOf<T>(), to, from); };
    }
  }
  if constexpr (isVector<T> || isOptional<T>) {
    type.Copy = [](void* to, const void* from) {
      const T& source = *static_cast<const T*>(from);
      T& copy = *static_cast<T*>(to);
      constexpr const ValueType& element = valueTypeOf<typename T::value_type>;
      if constexpr (element.Kind < FieldKind::List || element.Kind == FieldKind::Reference) {
        copy = source;
      } else if constexpr (isVector<T>) {
        copy.clear();
        copy.resize(source.size());
        for (std::size_t i = 0; i < source.size(); ++i) element.Copy(&copy[i], &source[i]);
      } else {
        copy.reset();
        if (source) element.Copy(&copy.emplace(), &*source);
      }
    };
  } else if constexpr (std::is_copy_assignable_v<T>) {
    if (!type.Copy) type.Copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  }
  return type;
}

// Where a base lies inside T.
template <class T, class Base>
__attribute__((no_sanitize("undefined"))) std::size_t BaseOffset() {
  alignas(T) static std::byte place[sizeof(T)];
  T* object = reinterpret_cast<T*>(place);
  return reinterpret_cast<std::byte*>(static_cast<Base*>(object)) - place;
}

template <class T, class Owner>
void AddFields(FieldList& list) {
  if constexpr (!std::is_void_v<Owner>) {
    AddFields<T, FieldOwner<Owner, Owner>>(list);
    list.SetBaseOffset(BaseOffset<T, Owner>());
    ListOwnFields(static_cast<const Owner*>(nullptr), list);
  }
}

RecordType MakeRecordType(std::string_view name, void (*addFields)(FieldList&));

}  // namespace Detail

template <class T>
const RecordType& RecordTypeOf() {
  static const RecordType type = Detail::MakeRecordType(TypeName<T>(), &Detail::AddFields<T, Detail::FieldOwner<T, void>>);
  return type;
}

// Walking the arguments of a macro: macro(owner, argument) for each.
#define HOUSE_PARENS ()
#define HOUSE_EXPAND(...) HOUSE_EXPAND4(HOUSE_EXPAND4(HOUSE_EXPAND4(HOUSE_EXPAND4(__VA_ARGS__))))
#define HOUSE_EXPAND4(...) HOUSE_EXPAND3(HOUSE_EXPAND3(HOUSE_EXPAND3(HOUSE_EXPAND3(__VA_ARGS__))))
#define HOUSE_EXPAND3(...) HOUSE_EXPAND2(HOUSE_EXPAND2(HOUSE_EXPAND2(HOUSE_EXPAND2(__VA_ARGS__))))
#define HOUSE_EXPAND2(...) HOUSE_EXPAND1(HOUSE_EXPAND1(HOUSE_EXPAND1(HOUSE_EXPAND1(__VA_ARGS__))))
#define HOUSE_EXPAND1(...) __VA_ARGS__
#define HOUSE_FOR_EACH(macro, owner, ...) __VA_OPT__(HOUSE_EXPAND(HOUSE_FOR_EACH_STEP(macro, owner, __VA_ARGS__)))
#define HOUSE_FOR_EACH_STEP(macro, owner, argument, ...) \
  macro(owner, argument) __VA_OPT__(HOUSE_FOR_EACH_AGAIN HOUSE_PARENS(macro, owner, __VA_ARGS__))
#define HOUSE_FOR_EACH_AGAIN() HOUSE_FOR_EACH_STEP

#define FIELDS(Type, ...)                                               \
  HOUSE_FOR_EACH(HOUSE_DECLARE_FIELD, Type, __VA_ARGS__)                \
  template <class Asker>                                                \
    requires(!std::is_same_v<Asker, Type>)                              \
  friend ::Engine::TypeTag<Type> NearestFields(const Type*, Asker*) {   \
    return {};                                                          \
  }                                                                     \
  template <class List>                                                 \
  friend void ListOwnFields(const Type*, [[maybe_unused]] List& list) { \
    HOUSE_FOR_EACH(HOUSE_LIST_FIELD, Type, __VA_ARGS__)                 \
  }
#define HOUSE_DECLARE_FIELD(Type, field) HOUSE_DECLARE field
#define HOUSE_DECLARE(FieldType, name, ...) FieldType name{__VA_ARGS__};
#define HOUSE_LIST_FIELD(Type, field) \
  list.template Add<decltype(Type::HOUSE_NAME_OF field)>(HOUSE_TEXT_OF field, offsetof(Type, HOUSE_NAME_OF field));
#define HOUSE_NAME_OF(FieldType, name, ...) name
#define HOUSE_TEXT_OF(FieldType, name, ...) #name

}  // namespace Engine
