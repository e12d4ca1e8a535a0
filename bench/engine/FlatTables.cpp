#include <benchmark/benchmark.h>

#define MSGPACK_NO_BOOST
#include <msgpack.hpp>

#include "engine/data/DateTime.h"
#include "engine/data/MessagePack.h"

namespace Engine {
namespace {

// Ten columns in the mixture of the game's tables.
struct Row {
  FIELDS(Row, (std::uint32_t, Id), (std::uint32_t, HeroId), (std::uint8_t, Rank), (std::uint8_t, Type), (std::uint16_t, Price),
         (float, Rate), (float, MoveSpeed), (std::uint64_t, Experience), (std::string, Name), (bool, IsShown))
};
struct DatedRow : Row {
  FIELDS(DatedRow, (DateTime, OpenedAt))
};

template <class T>
const Bytes& Table() {
  static const Bytes bytes = [] {
    std::vector<T> rows(100'000);
    for (std::uint32_t index = 0; index < rows.size(); ++index) {
      static_cast<Row&>(rows[index]) = {.Id = index,
                                        .HeroId = index * 37,
                                        .Rank = static_cast<std::uint8_t>(index % 6),
                                        .Type = 3,
                                        .Price = static_cast<std::uint16_t>(index),
                                        .Rate = 1.25f * static_cast<float>(index),
                                        .MoveSpeed = 0.1f,
                                        .Experience = std::uint64_t{index} << 20,
                                        .Name = "hero_" + std::to_string(index * 1000),
                                        .IsShown = index % 2 == 0};
      if constexpr (requires { rows[index].OpenedAt; }) rows[index].OpenedAt = DateTime::FromUnixSeconds(1.6e9 + index * 3600.0);
    }
    return PackRows(rows);
  }();
  return bytes;
}

// The yardstick: the library looks at every cell and keeps nothing.
void LibraryVisitsAMillionCells(benchmark::State& state) {
  for (auto _ : state) {
    msgpack::null_visitor visitor;
    benchmark::DoNotOptimize(msgpack::parse(reinterpret_cast<const char*>(Table<Row>().data()), Table<Row>().size(), visitor));
  }
}
BENCHMARK(LibraryVisitsAMillionCells)->Unit(benchmark::kMillisecond);

template <class T>
void RowsFromAMillionCells(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(UnpackRows<T>(Table<T>()));
}
BENCHMARK(RowsFromAMillionCells<Row>)->Unit(benchmark::kMillisecond);
BENCHMARK(RowsFromAMillionCells<DatedRow>)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Engine
