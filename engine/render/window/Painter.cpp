/*
 * Turns a picture into calls on the card, view by view. Paint first gathers the quads it makes
 * itself, which are one for the whole viewport, the shadows and the skies, and hands them over
 * with the vertices of world and canvas before any view is drawn. Each view is then wiped and
 * painted in a fixed order: solid things, sky, shadows, see-through things, canvas. Quads are
 * found by their place in `quads`, so the order in which MakeQuads fills it and the numbers used
 * in DrawView and DrawShadows must change together.
 */
#include "engine/render/window/Painter.h"

namespace Engine {
namespace {

constexpr float UsualHeight = 1280;  // rims are given for a screen of so many pixels

// How high above the ground a shadow lies, so that the two do not flicker, and a path that is laid on the ground does not hide it.
constexpr float ShadowLift = 0.045f;

vec4 Channels(const Colour& colour, float last) { return {colour.r, colour.g, colour.b, last}; }

// Each row of the mixer gives one channel. The shaders grade what they light but take the fog's
// colour as it comes, so it is graded here, like skies and backgrounds.
Colour Graded(const Colour& colour, const Picture::View& view) {
  const vec3 channels(colour.r, colour.g, colour.b);
  return {glm::dot(view.mixer[0], channels), glm::dot(view.mixer[1], channels), glm::dot(view.mixer[2], channels), colour.a};
}

// The sky is so many quads across the view, coloured at their corners.
constexpr int SkyColumns = 4, SkyRows = 24;

bool ShowsSky(const Picture::View& view) { return view.air.sky && view.wipe == Picture::Wipe::Colour && view.copy == 0; }

// The horizon's share falls as a square: at a height of 0.3 `left` is 0.5, so a quarter of the
// colour is the horizon's. At height 0 all of it is, so top and bottom meet without a seam.
Colour SkyAt(const Picture::Sky& sky, vec3 direction) {
  const float height = Normalized(direction).y;
  constexpr float fullAt = 0.6f;  // the sine of the angle from which on the horizon's colour is gone
  const float left = 1 - std::min(std::abs(height) / fullAt, 1.0f);
  return Lerp(height > 0 ? sky.top : sky.bottom, sky.horizon, left * left);
}

Card::Surroundings SurroundingsOf(const Picture& picture, const Picture::View& view, glm::ivec2 pixels) {
  Card::Surroundings around;
  around.toClip = view.projection * view.toCamera;
  // The last value is how far a rim of width 1 reaches in clip space, where the view is 2 high:
  // one pixel up to a height of 1280, then growing with the screen, so two pixels at 2560.
  around.eye = vec4(vec3(glm::inverse(view.toCamera)[3]), std::max(pixels.y / UsualHeight, 1.0f) * 2 / pixels.y);
  for (int i = 0; i < 3; ++i) around.mixer[i] = vec4(view.mixer[i], 0);
  const Picture::Air& air = view.air;
  around.fog = Channels(Graded(air.fog.colour, view), air.fog.on ? 1 : 0);
  // The lower bound keeps the inverse finite when the fog starts and ends at the same depth.
  around.fogDepth = vec4(air.fog.start, 1 / std::max(air.fog.end - air.fog.start, 0.001f), float(pixels.y) / pixels.x, 0);
  around.sky = Channels(air.skyLight, 0);
  around.ground = Channels(air.groundLight, 0);

  // The view's own sun goes first, then the first light without reach on one of its layers. The
  // shader has room for four lamps, two vectors each after the first four of its twelve; further
  // ones are passed over.
  std::optional<Picture::Light> sun = air.sun;
  int lamps = 0;
  for (const Picture::Light& light : picture.lights) {
    if (!(light.layers & view.layers)) continue;
    if (light.reach <= 0) {
      if (!sun) sun = light;
    } else if (lamps < 4) {
      around.lamps[2 * lamps] = vec4(light.position, light.reach);
      around.lamps[2 * lamps + 1] = Channels(light.colour, 0);
      ++lamps;
    }
  }
  if (!sun && lamps == 0) sun = Picture::Light{};
  if (sun) around.sunDirection = vec4(-Normalized(sun->direction), 0);
  around.sunColour = sun ? Channels(sun->colour, lamps) : vec4(0, 0, 0, lamps);
  return around;
}

}  // namespace

void Painter::Paint(const Picture& picture) {
  if (!picture.resources) return;
  MakeQuads(picture);
  canvas.Build(picture.canvas);
  card.Begin(*picture.resources, picture.world.vertices, canvas.Vertices(), quads, picture.bones);
  // Compares with the viewport that the card has after Begin, so it must come before DrawView aims
  // elsewhere.
  detour = FindDetour(picture);
  if (picture.views.empty()) card.Wipe(true, Colour::Black);
  for (std::uint16_t i = 0; i < picture.views.size(); ++i) DrawView(picture, i);
  card.End();
}

// A texture that is only drawn to be copied onto the whole screen, pixel for pixel: what goes into it may as well go there. None: 0.
TextureId Painter::FindDetour(const Picture& picture) const {
  constexpr Rect whole{vec2(0), vec2(1)};
  const auto onScreen = std::ranges::find(picture.views, TextureId{0}, &Picture::View::target);
  if (onScreen == picture.views.end() || onScreen->copy == 0 || onScreen->viewport != whole) return 0;
  const TextureId texture = onScreen->copy;
  const TextureSource* source = picture.resources->Texture(texture);
  const auto first = std::ranges::find(picture.views, texture, &Picture::View::target);
  // The first view that paints the texture must wipe all of it. Otherwise the texture would show
  // something kept from before, which the screen does not have.
  if (!source || glm::ivec2(source->width, source->height) != card.ViewportSize() || first == picture.views.end() ||
      first->wipe != Picture::Wipe::Colour || first->viewport != whole)
    return 0;
  const auto isShownBy = [&](const auto& list) {
    return std::ranges::any_of(list, [&](const auto& each) { return each.texture == texture; });
  };
  // Whoever else reads the texture would miss what went straight to the screen. One copy is the
  // screen's own view, so only a second one counts.
  const bool isSeenElsewhere = std::ranges::count(picture.views, texture, &Picture::View::copy) > 1 || isShownBy(picture.items) ||
                               isShownBy(picture.world.batches) || isShownBy(picture.canvas.batches);
  return isSeenElsewhere ? 0 : texture;
}

void Painter::DrawView(const Picture& picture, std::uint16_t number) {
  const Picture::View& view = picture.views[number];
  if (!card.Aim(view.target == detour ? 0 : view.target, view.viewport)) return;
  const glm::ivec2 size = card.ViewportSize();
  if (size.x <= 0 || size.y <= 0) return;
  const bool isCopied = view.copy != 0 && view.copy == detour;
  const Sky& sky = skies[number];
  // The colour is left alone when the detour has brought it already, or when sky quads will cover
  // the whole view. A sky of one colour takes the place of the background.
  if (view.wipe != Picture::Wipe::Nothing)
    card.Wipe(view.wipe == Picture::Wipe::Colour && !isCopied && sky.count == 0, sky.onlyColour.value_or(Graded(view.background, view)));
  if (view.copy != 0 && !isCopied) {
    // Quad 0 reaches from -1 to 1 both ways whatever the camera, so the camera's surroundings are
    // set only after it.
    card.Surround({});
    card.DrawQuads({.texture = view.copy, .blends = false}, Card::Stream::Painter, 0, 1);
  }

  const Card::Surroundings around = SurroundingsOf(picture, view, size);
  card.Surround(around);
  list.Build(picture, view, size.y);
  DrawRuns(list.SolidRuns());
  if (sky.count > 0) {
    // After all that hides it.
    card.Surround({});
    card.DrawQuads({.depth = Card::Depth::Tested, .blends = false}, Card::Stream::Painter, sky.first, sky.count);
    card.Surround(around);
  }
  DrawShadows(view.layers);
  DrawRuns(list.OtherRuns());
  DrawCanvas(picture, number);
}

void Painter::DrawRuns(std::span<const DrawList::Run> runs) {
  using Way = DrawList::Way;
  for (const DrawList::Run& run : runs) {
    if (run.way == Way::Quads) {
      card.DrawQuads({.program = Card::Program::WorldQuads, .texture = run.texture, .depth = Card::Depth::Tested, .adds = run.adds},
                     Card::Stream::World, run.first, run.count);
      continue;
    }
    const bool isRim = run.way == Way::Rim || run.way == Way::FadingRim;
    // A rim is the grown model with only its far sides drawn, so that the model in front covers
    // all but the edge. Mirroring swaps front and back, hence the comparison: a mirrored model
    // shows its back sides, and its rim the front ones. Veils write depth without colour, and
    // mixed things test depth but leave it as it is.
    const Card::State state{.program = isRim       ? Card::Program::Rim
                                       : run.isLit ? Card::Program::LitMesh
                                                   : Card::Program::FlatMesh,
                            .texture = isRim ? 0 : run.texture,
                            .depth = run.way == Way::Mark    ? Card::Depth::Ignored
                                     : run.way == Way::Mixed ? Card::Depth::Tested
                                                             : Card::Depth::Written,
                            .sides = run.isTwoSided && !isRim  ? Card::Sides::Both
                                     : isRim != run.isMirrored ? Card::Sides::Back
                                                               : Card::Sides::Front,
                            .blends = run.way == Way::Fading || run.way == Way::FadingRim || run.way == Way::Mixed || run.way == Way::Mark,
                            .adds = run.adds,
                            .showsColour = run.way != Way::Veil,
                            .shading = run.shading,
                            .isSkinned = run.isSkinned};
    card.DrawMesh(state, run.mesh, run.level, list.Instances().subspan(run.first, run.count));
  }
}

void Painter::DrawCanvas(const Picture& picture, std::uint16_t number) {
  const mat4 toClip = picture.views[number].projection * picture.views[number].toCamera;
  const vec2 half = vec2(card.ViewportSize()) * 0.5f;
  // Of a point on the canvas, in pixels from the top left.
  const auto pixel = [&](vec2 point) {
    // The clamp keeps endless sides of a clip finite, since infinity times a zero of the matrix is
    // no number. Nothing is divided by w, so the result holds for cameras without perspective.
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
    // Turning y over swaps top and bottom, so the corners are sorted again before they are rounded
    // to whole pixels.
    const glm::ivec2 min = glm::clamp(glm::round(glm::min(a, b)), vec2(0), half * 2.0f),
                     max = glm::clamp(glm::round(glm::max(a, b)), vec2(0), half * 2.0f);
    if (min.x < max.x && min.y < max.y) card.DrawQuads(state, Card::Stream::Canvas, batch.first, batch.count, glm::ivec4(min, max));
  }
}

void Painter::MakeQuads(const Picture& picture) {
  quads.clear();
  shadowLayers.clear();
  for (const vec2& corner : QuadCorners) quads.push_back({.position = vec3(corner * 2.0f - 1.0f, 0), .uv = corner});
  for (const Picture::Shadow& shadow : picture.shadows) {
    const PackedColour colour = Pack(Colour::Black.WithAlpha(shadow.strength));
    for (const vec2& corner : QuadCorners) {
      const vec2 aside = (corner * 2.0f - 1.0f) * shadow.radius;
      quads.push_back({.position = shadow.position + vec3(aside.x, ShadowLift, aside.y), .uv = corner, .colour = colour});
    }
    shadowLayers.push_back(shadow.layer);
  }
  skies.clear();
  // Views without a sky get an empty entry, so that a view's number finds its own.
  for (const Picture::View& view : picture.views) skies.push_back(ShowsSky(view) ? MakeSky(view) : Sky{});
}

Painter::Sky Painter::MakeSky(const Picture::View& view) {
  const std::size_t first = quads.size();
  Colour colour;
  const glm::mat3 toWorld = glm::transpose(glm::mat3(view.toCamera));
  // A camera without perspective sees it as a usual one would.
  const bool isFlat = view.projection[2][3] == 0;
  // The spread is the tangent of half the angle of view: a projection scale of 2 gives 0.5.
  const vec2 spread = isFlat ? vec2(0.25f, 0.4f) : 1.0f / vec2(view.projection[0][0], view.projection[1][1]);
  // Just short of the far plane, so that the quads are not cut away and whatever stands nearer
  // hides them.
  constexpr float farthest = 0.999999f;
  for (int row = 0; row < SkyRows; ++row)
    for (int column = 0; column < SkyColumns; ++column)
      for (const vec2& corner : QuadCorners) {
        const vec2 place = (vec2(column, row) + corner) / vec2(SkyColumns, SkyRows) * 2.0f - 1.0f;
        colour = Graded(SkyAt(*view.air.sky, toWorld * vec3(place * spread, 1)), view);
        quads.push_back({.position = vec3(place, farthest), .colour = Pack(colour)});
      }
  // Packed colours are compared, so differences too small to be shown do not count. If all corners
  // agree, the quads are taken back and one wipe does their work.
  const auto isOther = [last = Pack(colour)](const Picture::Vertex& corner) { return corner.colour != last; };
  if (std::ranges::any_of(std::span(quads).subspan(first), isOther))
    return {static_cast<std::uint32_t>(first / 4), SkyColumns * SkyRows, {}};
  quads.resize(first);
  return {.onlyColour = colour};
}

void Painter::DrawShadows(std::uint32_t layers) {
  const auto isSeen = [&](std::uint8_t layer) { return layers >> layer & 1; };
  // Neighbouring shadows that the view sees share one call. If only the third of four is hidden,
  // the first call draws quads 1 and 2, `i` jumps over the hidden one to 3, and the second call
  // draws quad 4. Quad 0 is the viewport's, hence the 1. A hidden shadow at `i` gives a call with
  // a count of 0.
  for (std::size_t i = 0; i < shadowLayers.size();) {
    std::size_t end = i;
    while (end < shadowLayers.size() && isSeen(shadowLayers[end])) ++end;
    card.DrawQuads({.program = Card::Program::WorldQuads, .texture = Card::Spot, .depth = Card::Depth::Tested}, Card::Stream::Painter,
                   1 + i, end - i);
    i = end + 1;
  }
}

}  // namespace Engine
