/*
 * Times how fast game tables are loaded and how fast owned heroes are sorted and looked up.
 * LoadEveryTable writes sealed files of made-up rows to the paths where the tables look for them,
 * then clears and loads them again in each round. The other benchmarks build a ManyHeroes first,
 * which hands linked records to the test tables, and then work through UserHeroes as the game
 * would. Both ways end in ResetSingles, so that no benchmark leaves its tables to the next.
 */
#include <benchmark/benchmark.h>

#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/sorting/SortFilterExtensions.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Models {
namespace {

// Cells like those of a real table, of whatever columns it has.
void AddCell(Engine::FlatArrayWriter& writer, const Engine::ValueType& type, std::uint32_t row) {
  // One-byte numbers get row % 100, which fits whether they are signed or not; row itself can pass
  // 2,000 in a narrow table.
  switch (type.Kind) {
    case Engine::FieldKind::Bool: return writer.Add(row % 2 == 0);
    case Engine::FieldKind::Real: return writer.Add(1.25f * static_cast<float>(row));
    case Engine::FieldKind::Text: return writer.Add("text number " + std::to_string(row));
    case Engine::FieldKind::Date: return writer.Add(Engine::DateTime::FromUnixSeconds(1.6e9 + 3600.0 * row));
    case Engine::FieldKind::Optional: return writer.Add(std::optional<int>());
    default: return writer.Add(type.Size == 1 ? row % 100 : row);
  }
}

// A game that has run for years: 300,000 cells, spread over all tables.
void LoadEveryTable(benchmark::State& state) {
  const Engine::TemporaryFolders folders;
  std::vector<Detail::TableCore*> tables;
  std::size_t cells = 0;
  for (const Protocol::TableInfo& info : Protocol::AllTables()) {
    Detail::TableCore* table = Reloader::Find(info.ShortName);
    // Tables without a loader get no file and are not counted either.
    if (!table) continue;
    const Engine::RecordType& columns = info.Columns();
    Engine::FlatArrayWriter writer(Engine::WireNames(columns));
    // Wide tables get fewer rows, so that each costs about the same: 7 columns give 2300 / 7 = 328
    // rows, or 2,296 cells.
    for (std::uint32_t row = 0; row < 2300 / columns.Fields.size(); ++row)
      for (const Engine::Field& field : columns.Fields) AddCell(writer, *field.Type, row), ++cells;
    Engine::WriteFile(table->BinaryPath(), Protocol::SealTable(writer.Finish(), info.Set));
    tables.push_back(table);
  }
  for (auto _ : state) {
    // All caches go before the first table is read, so no read is answered from the round before.
    // The clearing is part of the measured time.
    for (Detail::TableCore* table : tables) table->ClearCache();
    for (Detail::TableCore* table : tables) table->All();
  }
  state.counters["tables"] = static_cast<double>(tables.size());
  state.counters["cells"] = static_cast<double>(cells);
  Engine::ResetSingles();
}
BENCHMARK(LoadEveryTable)->Unit(benchmark::kMillisecond);

// Heroes 0 to 499 with three stages each, and 2,000 owned heroes. The ids must fit together, as
// sorting by attack goes from an owned hero to his stage and curve.
struct ManyHeroes {
  ManyHeroes() {
    std::vector<Protocol::Hero> heroes(500);
    std::vector<Protocol::HeroEvolution> stages(1500);
    std::vector<Protocol::UserHero> owned(2000);
    for (std::uint16_t i = 0; i < heroes.size(); ++i) {
      heroes[i].Id = i;
      heroes[i].Rarity = 3;
      heroes[i].JobType = heroes[i].ElementType = 1 + i % 5;
    }
    // Stage i is level i % 3 of hero i / 3, so stage 1,499 is level 2 of hero 499, the last one.
    for (std::uint32_t i = 0; i < stages.size(); ++i) {
      stages[i].Id = i;
      stages[i].HeroId = static_cast<std::uint16_t>(i / 3);
      stages[i].EvolutionLevel = i % 3;
      stages[i].MinAttack = 100 + i % 77;
      stages[i].MaxAttack = 2000 + i % 777;
      stages[i].EnhanceCurveCoefficient = 1.2f;
    }
    for (std::uint32_t i = 0; i < owned.size(); ++i) {
      owned[i].Id = i;
      // 7 shares no factor with 1,500, so the first 1,500 owned heroes all have different stages,
      // in scattered order. The hero follows from the stage: i = 1,000 gives stage 7,000 % 1,500 =
      // 1,000 and hero 333.
      owned[i].HeroEvolutionId = i * 7 % 1500;
      owned[i].HeroId = static_cast<std::uint16_t>(owned[i].HeroEvolutionId / 3);
      owned[i].Level = 1 + i % 80;
    }
    Protocol::HeroLevelupExp curve;
    // Covers the levels given above, which run from 1 to 80.
    curve.MaxLevel = 80;
    tables.Give(heroes);
    tables.Give(stages);
    tables.Give(owned);
    tables.Give(std::vector{curve});
  }
  // Runs while the member tables still stands, since members are destroyed after the body.
  ~ManyHeroes() { Engine::ResetSingles(); }
  GameTables tables;
};

// As the player does it again and again, with one filter and another.
void SortTwoThousandHeroes(benchmark::State& state) {
  const ManyHeroes heroes;
  UI::SortFilterSetting setting;
  setting.SortButtonId = static_cast<std::int32_t>(UI::SortFilterSetting::SortType::Attack);
  for (auto _ : state) benchmark::DoNotOptimize(UI::SortFilterExtensions::BySortFilter(UserHeroes::All(), setting));
}
BENCHMARK(SortTwoThousandHeroes)->Unit(benchmark::kMicrosecond);

// The first time after the server has sent these tables.
template <class... Sent>
void SortAfterArrival(benchmark::State& state) {
  const ManyHeroes heroes;
  UI::SortFilterSetting setting;
  setting.SortButtonId = static_cast<std::int32_t>(UI::SortFilterSetting::SortType::Attack);
  for (auto _ : state) {
    // Each table named in Sent is cleared and read again off the clock, so the timed sort is the
    // first to meet the new records.
    state.PauseTiming();
    ((Sent::ClearCache(), Sent::All()), ...);
    state.ResumeTiming();
    benchmark::DoNotOptimize(UI::SortFilterExtensions::BySortFilter(UserHeroes::All(), setting));
  }
}
BENCHMARK(SortAfterArrival<UserHeroes>)->Name("SortTwoThousandNewHeroes")->Unit(benchmark::kMicrosecond);
// Once in a run of the game, with 1,500 stages that nobody has asked for yet.
BENCHMARK(SortAfterArrival<UserHeroes, HeroEvolutions>)->Name("SortTwoThousandHeroesOfNewStages")->Unit(benchmark::kMicrosecond);

void FindAHero(benchmark::State& state) {
  const ManyHeroes heroes;
  std::uint32_t id = 0;
  // The ids run from 0 to 1,999 and round again, so every search finds a hero.
  for (auto _ : state) benchmark::DoNotOptimize(UserHeroes::First<&UserHero::Id>(id++ % 2000));
}
BENCHMARK(FindAHero);

}  // namespace
}  // namespace Radez::QV::Models
