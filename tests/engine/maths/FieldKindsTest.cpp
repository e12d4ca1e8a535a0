#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "engine/maths/Bounds.h"
#include "engine/maths/Colour.h"

namespace Engine {
namespace {

struct Values {
  FIELDS(Values, (vec2, corner), (vec3, place), (quat, turn), (Colour, colour), (Seconds, delay, 300ms), (std::chrono::milliseconds, lag),
         (Bounds, bounds))
};

TEST(Fields, KnowWhatEngineValuesAre) {
  const std::vector<std::pair<std::string_view, FieldKind>> kinds = {
      {"corner", FieldKind::Vector}, {"place", FieldKind::Vector}, {"turn", FieldKind::Rotation}, {"colour", FieldKind::Colour},
      {"delay", FieldKind::Real},    {"lag", FieldKind::Integer},  {"bounds", FieldKind::Record},
  };
  for (const auto& [name, kind] : kinds) EXPECT_EQ(RecordTypeOf<Values>().Find(name)->Type->Kind, kind) << name;
  EXPECT_TRUE(RecordTypeOf<Values>().Find("lag")->Type->IsSigned);
}

}  // namespace
}  // namespace Engine
