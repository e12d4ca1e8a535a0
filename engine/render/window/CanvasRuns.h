#pragma once
#include "engine/render/Picture.h"

namespace Engine {

// Puts quads of a canvas together that look alike although others come between them, where those do not touch them: so a list of many
// cells takes a handful of calls.
class CanvasRuns {
public:
  void Build(const Picture::Quads& canvas);

  std::span<const Picture::Batch> Runs() const { return runs; }
  std::span<const Picture::Vertex> Vertices() const { return vertices; }  // in the order of the runs

private:
  // Which parts of the screen something covers, in cells of a few units. What lies outside counts to the outermost ones.
  class Cover {
  public:
    void Clear();
    void Add(const Rect& area);
    void Add(const Cover& other);
    bool Touches(const Cover& other) const;

  private:
    static constexpr int CellSize = 4, Words = 3, Columns = 64 * Words, Rows = 384;
    int first = Rows, end = 0;
    std::array<std::array<std::uint64_t, Words>, Rows> cells{};
  };
  static constexpr std::size_t Latest = 16;  // so many runs are looked at for room

  std::size_t FindRun(const Picture::Batch& batch) const;

  std::vector<Picture::Batch> runs;
  std::array<Cover, Latest> covers;  // of the latest runs
  Cover cover;
  std::vector<std::size_t> runOf;  // each batch
  std::vector<Picture::Vertex> vertices;
};

}  // namespace Engine
