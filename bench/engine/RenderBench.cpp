// What a drawn frame costs. GALLIUM_NOOP=1 leaves out the software rasteriser, and so shows our own part.
#include <benchmark/benchmark.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Display.h"
#include "engine/render/Font.h"
#include "engine/render/Shapes.h"

namespace Engine {
namespace {

struct Crowd {
  Crowd() { picture.resources = &resources; }

  // A figure of twelve pieces, as tall as a fifteenth of the screen.
  void AddFigure(vec3 place) {
    struct Piece {
      MeshId mesh;
      vec3 place, size;
    };
    for (const Piece& piece : {Piece{ball, {0, 1.4f, 0}, {0.6f, 0.6f, 0.6f}},
                               {ball, {0, 1.55f, 0}, {0.7f, 0.5f, 0.7f}},
                               {ball, {-0.1f, 1.4f, -0.3f}, {0.1f, 0.1f, 0.1f}},
                               {ball, {0.1f, 1.4f, -0.3f}, {0.1f, 0.1f, 0.1f}},
                               {cylinder, {0, 0.85f, 0}, {0.5f, 0.6f, 0.4f}},
                               {cone, {0, 0.6f, 0}, {0.6f, 0.5f, 0.6f}},
                               {capsule, {-0.3f, 0.85f, 0}, {0.2f, 0.3f, 0.2f}},
                               {capsule, {0.3f, 0.85f, 0}, {0.2f, 0.3f, 0.2f}},
                               {capsule, {-0.1f, 0.25f, 0}, {0.2f, 0.3f, 0.2f}},
                               {capsule, {0.1f, 0.25f, 0}, {0.2f, 0.3f, 0.2f}},
                               {box, {0.4f, 1, -0.2f}, {0.1f, 1, 0.1f}},
                               {box, {0.4f, 0.6f, -0.2f}, {0.3f, 0.1f, 0.1f}}}) {
      Picture::Item& item = picture.items.emplace_back();
      item.world = glm::scale(glm::translate(mat4(1), place + piece.place), piece.size);
      item.mesh = piece.mesh;
      item.colour = {0.9f, 0.6f, 0.4f};
    }
    picture.shadows.push_back({.position = place});
  }
  void Fill(int figures, int quads) {
    picture.Clear();
    Picture::View& world = picture.views.emplace_back();
    world.toCamera = glm::lookAtLH(vec3(0, 20, -16), vec3(0, 0, 2), Axis::Up);
    world.projection = glm::perspectiveLH_NO(glm::radians(60.0f), 720 / 1280.0f, 0.3f, 200.0f);
    world.layers = 1;
    Picture::View& canvas = picture.views.emplace_back();
    canvas.projection = glm::orthoLH_NO(-360.0f, 360.0f, -640.0f, 640.0f, -1.0f, 1.0f);
    canvas.wipe = Picture::Wipe::Depth;
    canvas.layers = 0;

    Picture::Item& ground = picture.items.emplace_back();
    ground.world = glm::scale(mat4(1), vec3(100));
    ground.mesh = plane;
    ground.colour = {0.5f, 0.7f, 0.45f};
    for (int i = 0; i < figures; ++i) AddFigure({(i % 14 - 6.5f) * 1.2f, 0, (i / 14 - 6.5f) * 1.5f});
    // Small pictures with ten letters each, and so two kinds of quads by turns.
    for (int i = 0; i < quads; ++i) {
      const vec2 place(i % 55 * 13 - 360, i / 55 * 20 - 600);
      if (i % 11 != 0) {
        Font::Place(picture.canvas.Add({.texture = font.Sheet(), .view = 1}, 1), font.Find(U'一' + i % 10), place, 16, 0xffffffff);
        continue;
      }
      const std::span<Picture::Vertex> quad = picture.canvas.Add({.view = 1}, 1);
      for (int corner = 0; corner < 4; ++corner)
        quad[corner] = {.position = vec3(place + vec2(corner / 2, corner == 1 || corner == 2) * 12.0f, 0), .colour = 0xff3080c0};
    }
  }

  DrawResources resources;
  MeshId ball = resources.AddMesh(Shapes::Sphere()), cylinder = resources.AddMesh(Shapes::Cylinder()),
         cone = resources.AddMesh(Shapes::Cone()), capsule = resources.AddMesh(Shapes::Capsule()), box = resources.AddMesh(Shapes::Box()),
         plane = resources.AddMesh(Shapes::Plane());
  Font font{resources};
  Picture picture;
};

void Frame(benchmark::State& state) {
  const std::unique_ptr<Display> window = MakeWindow();
  window->Open({.samples = static_cast<int>(state.range(2)), .hidden = true});
  Crowd crowd;
  crowd.Fill(state.range(0), state.range(1));
  window->Draw(crowd.picture);
  for (auto _ : state) {
    crowd.picture.items.front().world[3].x += 1e-4f;  // the window would not draw the same picture again
    window->Draw(crowd.picture);
  }
}
BENCHMARK(Frame)
    ->ArgNames({"figures", "quads", "samples"})
    ->Args({200, 3000, 0})
    ->Args({200, 3000, 4})
    ->Args({0, 3000, 0})
    ->Args({20, 300, 4})
    ->Args({0, 0, 0})
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

void StartToFirstFrame(benchmark::State& state) {
  for (auto _ : state) {
    const std::unique_ptr<Display> window = MakeWindow();
    window->Open({.hidden = true});
    Crowd crowd;
    crowd.Fill(20, 300);
    window->Draw(crowd.picture);
    state.PauseTiming();
    window->Close();
    state.ResumeTiming();
  }
}
BENCHMARK(StartToFirstFrame)->Unit(benchmark::kMillisecond)->UseRealTime();

void PaintAHundredLetters(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    DrawResources resources;
    Font font(resources);
    font.Find(U'あ');
    resources.Texture(font.Sheet())->read(true);
    state.ResumeTiming();
    for (int i = 0; i < 100; ++i) font.Find(U'一' + i);
    benchmark::DoNotOptimize(resources.Texture(font.Sheet())->read(false));
  }
}
BENCHMARK(PaintAHundredLetters)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Engine
