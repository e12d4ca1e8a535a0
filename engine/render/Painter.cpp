/*
 * Draws a whole picture through the card, view by view. Paint first gathers the vertices of the
 * canvas and its own quads, because the card takes them all at Begin, and then each view draws
 * ranges of them. Within a view, solid things come first, then shadows, then the other runs, and
 * the canvas on top. The draw list is built anew for each view, so its runs and instances hold
 * only until the next.
 */
#include "engine/render/Painter.h"

namespace Engine {
namespace {

constexpr float UsualHeight = 1280;  // rims are given for a screen of so many pixels

// How high above the ground a shadow lies, so that the two do not flicker.
constexpr float ShadowLift = 0.02f;

vec4 Channels(const Colour& colour, float last) { return {colour.r, colour.g, colour.b, last}; }

// Packs what the shaders need into vectors, with spare fourth components carrying extra numbers.
// Both pixel sizes must be above zero, as they are divided by.
Card::Surroundings SurroundingsOf(const Picture& picture, const Picture::View& view, glm::ivec2 pixels) {
  Card::Surroundings around;
  around.toClip = view.projection * view.toCamera;
  // The last number is the height of a rim in clip space, which is 2 high: one pixel up to a
  // screen of 1280, more above. At 2560 pixels it is 2 * 2 / 2560, two pixels.
  around.eye = vec4(vec3(glm::inverse(view.toCamera)[3]), std::max(pixels.y / UsualHeight, 1.0f) * 2 / pixels.y);
  for (int i = 0; i < 3; ++i) around.mixer[i] = vec4(view.mixer[i], 0);
  around.fog = Channels(picture.fog.colour, picture.fog.on ? 1 : 0);
  // The least gap of 0.001 avoids a division by zero when the fog starts where it ends.
  around.fogDepth = vec4(picture.fog.start, 1 / std::max(picture.fog.end - picture.fog.start, 0.001f), float(pixels.y) / pixels.x, 0);
  around.sky = Channels(picture.skyLight, 0);
  around.ground = Channels(picture.groundLight, 0);

  const Picture::Light usual;
  // The default sun stands in only when the picture has no lights at all. With lamps alone there
  // is no sun, and its colour is black.
  const Picture::Light* sun = picture.lights.empty() ? &usual : nullptr;
  int lamps = 0;
  for (const Picture::Light& light : picture.lights) {
    // No reach means light from a direction. The first such light is the sun and later ones are
    // ignored; of the lamps the first four count, in the order of the list.
    if (light.reach <= 0) {
      if (!sun) sun = &light;
    } else if (lamps < 4) {
      around.lamps[2 * lamps] = vec4(light.position, light.reach);
      around.lamps[2 * lamps + 1] = Channels(light.colour, 0);
      ++lamps;
    }
  }
  // Turned round, to point from the surface towards the sun. The colour's fourth number below is
  // the count of lamps.
  if (sun) around.sunDirection = vec4(-Normalized(sun->direction), 0);
  around.sunColour = sun ? Channels(sun->colour, lamps) : vec4(0, 0, 0, lamps);
  return around;
}

}  // namespace

void Painter::Paint(const Picture& picture) {
  if (!picture.resources) return;
  // Both builders must finish before Begin, which receives their vertices.
  MakeQuads(picture);
  canvas.Build(picture.canvas);
  card.Begin(*picture.resources, picture.world.vertices, canvas.Vertices(), quads);
  if (picture.views.empty()) card.Wipe(true, Colour::Black);
  for (std::uint16_t i = 0; i < picture.views.size(); ++i) DrawView(picture, i);
  card.End();
}

void Painter::DrawView(const Picture& picture, std::uint16_t number) {
  const Picture::View& view = picture.views[number];
  if (!card.Aim(view.target, view.viewport)) return;
  const glm::ivec2 size = card.ViewportSize();
  // An empty viewport would bring a division by zero in SurroundingsOf.
  if (size.x <= 0 || size.y <= 0) return;
  if (view.wipe != Picture::Wipe::Nothing) card.Wipe(view.wipe == Picture::Wipe::Colour, view.background);
  // Quad 0 of the painter's own stream spans -1 to 1 both ways, all of clip space. The copy sets
  // blank surroundings, so those of the view must follow it.
  if (view.copy != 0) {
    card.Surround({});
    card.DrawQuads({.texture = view.copy, .blends = false}, Card::Stream::Painter, 0, 1);
  }

  card.Surround(SurroundingsOf(picture, view, size));
  list.Build(picture, view, size.y);
  DrawRuns(list.SolidRuns());
  // Shadows test depth, so solid things must have written theirs by now; what blends then goes
  // over them.
  DrawShadows(view.layers);
  DrawRuns(list.OtherRuns());
  DrawCanvas(picture, number);
}

void Painter::DrawRuns(std::span<const DrawList::Run> runs) {
  using Way = DrawList::Way;
  for (const DrawList::Run& run : runs) {
    // Here `first` and `count` mean quads in the world's stream; for meshes they mean instances of
    // the draw list.
    if (run.way == Way::Quads) {
      card.DrawQuads({.program = Card::Program::WorldQuads, .texture = run.texture, .depth = Card::Depth::Tested, .adds = run.adds},
                     Card::Stream::World, run.first, run.count);
      continue;
    }
    const bool isRim = run.way == Way::Rim;
    // Fading blends yet writes depth, Mixed blends and only tests it, and Veil writes depth
    // without colour. A mirrored mesh has its corners running the other way, so the side to draw
    // is swapped, for rims as well.
    const Card::State state{.program = isRim       ? Card::Program::Rim
                                       : run.isLit ? Card::Program::LitMesh
                                                   : Card::Program::FlatMesh,
                            .texture = isRim ? 0 : run.texture,
                            .depth = run.way == Way::Mixed ? Card::Depth::Tested : Card::Depth::Written,
                            .sides = isRim != run.isMirrored ? Card::Sides::Back : Card::Sides::Front,
                            .blends = run.way == Way::Fading || run.way == Way::Mixed,
                            .adds = run.adds,
                            .showsColour = run.way != Way::Veil};
    card.DrawMesh(state, run.mesh, run.level, list.Instances().subspan(run.first, run.count));
  }
}

void Painter::DrawCanvas(const Picture& picture, std::uint16_t number) {
  const mat4 toClip = picture.views[number].projection * picture.views[number].toCamera;
  const vec2 half = vec2(card.ViewportSize()) * 0.5f;
  // Of a point on the canvas, in pixels from the top left.
  const auto pixel = [&](vec2 point) {
    // Held to a million, since an infinite edge times a zero in the matrix would give NaN. There
    // is no division by w, so the projection must leave it at 1. In a viewport of 800 by 600, the
    // clip point (0.5, 0.5) becomes the pixel (600, 150).
    const vec4 place = toClip * vec4(glm::clamp(point, -1e6f, 1e6f), 0, 1);
    return vec2(1 + place.x, 1 - place.y) * half;
  };
  for (const Picture::Batch& batch : canvas.Runs()) {
    if (batch.view != number) continue;
    const Card::State state{.program = Card::Program::CanvasQuads, .texture = batch.texture, .adds = batch.blend == Picture::Blend::Add};
    if (batch.clip == Picture::Unclipped()) {
      card.DrawQuads(state, Card::Stream::Canvas, batch.first, batch.count);
      continue;
    }
    const vec2 a = pixel(batch.clip.min), b = pixel(batch.clip.max);
    // The change of direction in y swaps top and bottom, so the smaller and larger ends are sorted
    // out again here, then rounded and kept within the viewport. A clip with no pixels left draws
    // nothing.
    const glm::ivec2 min = glm::clamp(glm::round(glm::min(a, b)), vec2(0), half * 2.0f),
                     max = glm::clamp(glm::round(glm::max(a, b)), vec2(0), half * 2.0f);
    if (min.x < max.x && min.y < max.y) card.DrawQuads(state, Card::Stream::Canvas, batch.first, batch.count, glm::ivec4(min, max));
  }
}

// Quad 0 covers the screen and shadow i is quad i + 1, with its layer at place i of
// `shadowLayers`. DrawView and DrawShadows count on this order.
void Painter::MakeQuads(const Picture& picture) {
  quads.clear();
  shadowLayers.clear();
  constexpr std::array corners{vec2(0, 0), vec2(0, 1), vec2(1, 1), vec2(1, 0)};
  for (const vec2& corner : corners) quads.push_back({.position = vec3(corner * 2.0f - 1.0f, 0), .uv = corner});
  for (const Picture::Shadow& shadow : picture.shadows) {
    const PackedColour colour = Pack(Colour::Black.WithAlpha(shadow.strength));
    for (const vec2& corner : corners) {
      const vec2 aside = (corner * 2.0f - 1.0f) * shadow.radius;
      // The quad lies flat, with the second coordinate of `aside` going to z; its sides are twice
      // the radius long.
      quads.push_back({.position = shadow.position + vec3(aside.x, ShadowLift, aside.y), .uv = corner, .colour = colour});
    }
    shadowLayers.push_back(shadow.layer);
  }
}

// Draws neighbours that are seen in one call. If of four shadows only the third is hidden, quads 1
// and 2 go together, then quad 4. Layers must be below 32 for the shift.
void Painter::DrawShadows(std::uint32_t layers) {
  const auto isSeen = [&](std::uint8_t layer) { return layers >> layer & 1; };
  for (std::size_t i = 0; i < shadowLayers.size();) {
    std::size_t end = i;
    while (end < shadowLayers.size() && isSeen(shadowLayers[end])) ++end;
    card.DrawQuads({.program = Card::Program::WorldQuads, .texture = Card::Spot, .depth = Card::Depth::Tested}, Card::Stream::Painter,
                   1 + i, end - i);
    // Steps over the hidden shadow that ended the run, so the loop moves on even when the run was
    // empty.
    i = end + 1;
  }
}

}  // namespace Engine
