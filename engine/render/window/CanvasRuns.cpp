#include "engine/render/window/CanvasRuns.h"

namespace Engine {

void CanvasRuns::Build(const Picture::Quads& canvas) {
  runs.clear();
  runOf.clear();
  for (const Picture::Batch& batch : canvas.batches) {
    cover.Clear();
    for (std::size_t quad = batch.first; quad < batch.first + batch.count; ++quad) {
      const Picture::Vertex* corners = &canvas.vertices[quad * 4];
      const vec2 a(corners[0].position), b(corners[1].position), c(corners[2].position), d(corners[3].position);
      cover.Add({glm::min(glm::min(a, b), glm::min(c, d)), glm::max(glm::max(a, b), glm::max(c, d))});
    }
    const std::size_t run = FindRun(batch);
    if (run == runs.size()) {
      runs.push_back(batch);
      runs.back().count = 0;
      covers[run % Latest].Clear();
    }
    runs[run].count += batch.count;
    covers[run % Latest].Add(cover);
    runOf.push_back(run);
  }

  // Within a run the batches keep their order.
  std::uint32_t first = 0;
  for (Picture::Batch& run : runs) {
    run.first = first;
    first += std::exchange(run.count, 0);
  }
  vertices.resize(canvas.vertices.size());
  for (std::size_t i = 0; i < canvas.batches.size(); ++i) {
    const Picture::Batch& batch = canvas.batches[i];
    Picture::Batch& run = runs[runOf[i]];
    std::copy_n(canvas.vertices.begin() + batch.first * 4, batch.count * 4, vertices.begin() + (run.first + run.count) * 4);
    run.count += batch.count;
  }
}

// The earliest run that the batch may join without changing places with something that it touches, or a new one. There it is least in
// the way of those that follow.
std::size_t CanvasRuns::FindRun(const Picture::Batch& batch) const {
  std::size_t found = runs.size();
  for (std::size_t run = runs.size(); run > 0 && runs.size() - run < Latest; --run) {
    if (runs[run - 1].LooksLike(batch)) found = run - 1;
    if (covers[(run - 1) % Latest].Touches(cover)) break;
  }
  return found;
}

void CanvasRuns::Cover::Clear() {
  for (; first < end; ++first) cells[first].fill(0);
  first = Rows;
  end = 0;
}

void CanvasRuns::Cover::Add(const Rect& area) {
  const auto cell = [](float place, int count) {
    return std::clamp(static_cast<int>(std::floor(std::clamp(place, -1e6f, 1e6f) / CellSize)) + count / 2, 0, count - 1);
  };
  const int left = cell(area.min.x, Columns), right = cell(area.max.x, Columns);
  const int bottom = cell(area.min.y, Rows), top = cell(area.max.y, Rows);
  std::array<std::uint64_t, Words> row{};
  for (int word = left / 64; word <= right / 64; ++word) {
    const int from = std::max(left - word * 64, 0), to = std::min(right - word * 64, 63);
    row[word] = ~std::uint64_t{0} >> (63 - (to - from)) << from;
  }
  for (int y = bottom; y <= top; ++y)
    for (int word = 0; word < Words; ++word) cells[y][word] |= row[word];
  first = std::min(first, bottom);
  end = std::max(end, top + 1);
}

void CanvasRuns::Cover::Add(const Cover& other) {
  for (int y = other.first; y < other.end; ++y)
    for (int word = 0; word < Words; ++word) cells[y][word] |= other.cells[y][word];
  first = std::min(first, other.first);
  end = std::max(end, other.end);
}

bool CanvasRuns::Cover::Touches(const Cover& other) const {
  for (int y = std::max(first, other.first); y < std::min(end, other.end); ++y)
    for (int word = 0; word < Words; ++word)
      if (cells[y][word] & other.cells[y][word]) return true;
  return false;
}

}  // namespace Engine
