/*
 * Checks the lists of fields that FIELDS declares and RecordTypeOf hands out. A Field gives a
 * member's name, its type and, through In, its address in an object known by a bare pointer, so
 * that generic code can read, resize and copy. The small types below bring the cases: inheritance,
 * templates, containers and members that are not listed.
 */
#include "engine/core/Fields.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

enum class Size : std::uint8_t { Small, Large = 5 };
ENUM_NAMES(Size, Small, Large)

struct Inner {
  FIELDS(Inner, (int, number, 3), (std::string, text, "x"))
};
struct Base {
  virtual ~Base() = default;
  FIELDS(Base, (int, own, 1), (Size, size, Size::Large))
};
// Lists nothing of its own and so answers with the fields of Base; notListed stays out.
struct Between : Base {
  int notListed = 0;
};
class Derived : public Between {
  FIELDS(Derived, (float, distance, 5.0f), (std::vector<Inner>, list), (std::optional<int>, maybe))
public:
  std::vector<Inner>& List() { return list; }
};
template <class T>
struct Tab {
  FIELDS(Tab, (T, value), (int, count, 7))
};

// A counter of a template must not count for all its copies.
struct Counter {
  FIELDS(Counter, (int, step, 1))
  std::shared_ptr<int> Running;
  // Cannot be copied, which forces CopyFields to go field by field instead of assigning a whole
  // Counter.
  std::unique_ptr<int> Own;
};
struct Owner {
  FIELDS(Owner, (Counter, one), (std::vector<Counter>, many), (std::optional<Counter>, maybe))
};

std::vector<std::string_view> Names(const RecordType& type) {
  std::vector<std::string_view> names;
  for (const Field& field : type.Fields) names.push_back(field.Name);
  return names;
}

TEST(Fields, FollowThoseOfTheNearestBaseThatHasAny) {
  EXPECT_EQ(Names(RecordTypeOf<Derived>()), (std::vector<std::string_view>{"own", "size", "distance", "list", "maybe"}));
  EXPECT_EQ(Names(RecordTypeOf<Between>()), (std::vector<std::string_view>{"own", "size"}));
  EXPECT_EQ(RecordTypeOf<Tab<int>>().Find("value")->Type->Kind, FieldKind::Integer);
  EXPECT_EQ(RecordTypeOf<Tab<float>>().Find("value")->Type->Kind, FieldKind::Real);
}

TEST(Fields, ReachTheMembersOfAnObjectThatIsKnownOnlyAtRunTime) {
  Derived object;
  const Field& list = *RecordTypeOf<Derived>().Find("list");
  list.Type->Resize(list.In(&object), 2);
  // Taken after Resize, which may move the elements; the new ones hold their defaults, here 3.
  void* second = list.Type->At(list.In(&object), 1);
  const Field& number = *list.Type->Element->Record().Find("number");
  EXPECT_EQ(*static_cast<int*>(number.In(second)), 3);
  *static_cast<int*>(number.In(second)) = 9;
  EXPECT_EQ(object.List()[1].number, 9);

  const Field& maybe = *RecordTypeOf<Derived>().Find("maybe");
  EXPECT_EQ(maybe.Type->Count(maybe.In(&object)), 0u);
  // Large stands second in the list but has the value 5, so index and value must not be mixed up.
  EXPECT_EQ(RecordTypeOf<Derived>().Find("size")->Type->Names()[1].Value, 5);
}

TEST(Fields, ACopyTakesNothingThatIsNoField) {
  Owner original, copy;
  original.one.step = 2;
  original.one.Running = std::make_shared<int>();
  original.many.resize(1);
  original.many[0].step = 3;
  original.many[0].Running = original.one.Running;
  original.maybe.emplace().step = 4;
  copy.many.resize(2);
  CopyFields(RecordTypeOf<Owner>(), &copy, &original);
  EXPECT_EQ(copy.one.step, 2);
  EXPECT_EQ(copy.many.at(0).step, 3);
  EXPECT_EQ(copy.many.size(), 1u);
  EXPECT_EQ(copy.maybe->step, 4);
  // These are the original's own two holders; a third would mean that Running was copied along.
  EXPECT_EQ(original.one.Running.use_count(), 2);
}

}  // namespace
}  // namespace Engine
