/*
 * Shader texts that place, light, fog and grade meshes and quads, with defines choosing what each
 * program does. `Light` holds the functions the others share, so it must stand before both mesh
 * texts and before the quad fragment text if WORLD is defined; without WORLD that text declares
 * `look` itself. With CORNERS the vertex text does the lighting and passes on finished colours,
 * otherwise the fragment text lights each pixel. Both halves of a program need the same defines,
 * or what one passes on is not what the other takes.
 */
#pragma once
// The programs on the graphics card. Colours leave them multiplied by their alpha, so that mixing and adding are one way of blending.
// Rows of pictures are stored from the top down, hence the turned texture coordinates. `view`, `scene` and `lights` are the members of
// Card::Surroundings, in their order.

namespace Engine::Shaders {

// The colour of a point of the world under its lights, and what fog and colour grading make of it. Meshes of few pixels reckon it at their
// corners: on machines without a graphics card every value that is passed on from there costs.
inline constexpr const char* Light = R"(
uniform vec4 scene[6];
uniform vec4 look;
#ifdef LIT
uniform vec4 lights[12];

// What reaches a surface that is turned from the sun.
vec3 Shade(vec3 place, vec3 normal) {
  vec3 light = mix(lights[1].rgb, lights[0].rgb, normal.y * 0.5 + 0.5);
  for (int i = 0; i < int(lights[3].w); ++i) {
    vec3 away = lights[4 + 2 * i].xyz - place;
    float near = max(1.0 - length(away) / lights[4 + 2 * i].w, 0.0);
    light += lights[5 + 2 * i].rgb * (near * near * (dot(normal, normalize(away)) * 0.5 + 0.5));
  }
#ifdef TOON
  // Figures stay readable at night.
  light = mix(light, vec3(0.72, 0.66, 0.82), 0.55);
#endif
  return light;
}

// 1 where the eye grazes it.
float Edge(vec3 place, vec3 normal) { return 1.0 - max(dot(normal, normalize(scene[0].xyz - place)), 0.0); }

#ifdef TOON
vec3 SunTone() { return lights[3].rgb * 0.3 + 0.1; }
vec3 RimTone() { return lights[0].rgb * 0.5 + lights[3].rgb * 0.3 + 0.25; }
#endif

vec3 Light(vec3 place, vec3 normal, float rim) {
  float sun = dot(normal, lights[2].xyz), edge = Edge(place, normal);
#ifdef TOON
  return Shade(place, normal) + SunTone() * smoothstep(0.02, 0.1, sun) + RimTone() * (rim * smoothstep(0.62, 0.7, edge));
#else
  // Half soft, half in two tones, as if painted.
  sun = sun * 0.5 + 0.5;
  return Shade(place, normal) + lights[3].rgb * mix(sun * sun, smoothstep(0.42, 0.62, sun), 0.5) * 0.65 +
         lights[0].rgb * (edge * edge * edge * rim);
#endif
}
#endif

vec3 Grade(vec3 colour) { return vec3(dot(scene[1].rgb, colour), dot(scene[2].rgb, colour), dot(scene[3].rgb, colour)); }
float Fog(vec3 place) { return scene[4].w * clamp((distance(scene[0].xyz, place) - scene[5].x) * scene[5].y, 0.0, 1.0); }
vec4 Finish(vec3 colour, float alpha, float fog) { return vec4(mix(Grade(colour), scene[4].rgb * alpha * look.x, fog), alpha * look.x); }
)";

// Meshes, many at a time: uv1 to uv7 are the members of DrawList::Instance, `blendWeights` the last four of MeshVertex.
inline constexpr const char* MeshVertex = R"(
in vec4 vertex;
in vec3 normal;
in vec2 uv0;
in vec4 colour;
in vec4 blendWeights;
in vec4 uv1;
in vec4 uv2;
in vec4 uv3;
in vec4 uv4;
in vec4 uv5;
in vec4 uv6;
in vec4 uv7;
uniform vec4 view[5];
#ifdef SKINNED
uniform sampler2D bones;

vec4 BoneRow(int row) {
  ivec2 two = ivec2(blendWeights.xy * 255.0 + uv7.z + 0.5);
  return mix(texelFetch(bones, ivec2(row, two.x), 0), texelFetch(bones, ivec2(row, two.y), 0), blendWeights.z);
}
#endif
#ifdef CORNERS
out vec4 shade;
#ifdef TOON
out vec4 sunlit;  // what the sun adds, and how far the surface is turned to it
out vec4 rimlit;  // the same for the rim
#endif
#else
out vec3 place;
out vec4 facing;  // and its glow
out vec2 uv;
out vec4 tint;
flat out vec3 flash;
flat out vec2 finish;
#endif

vec4 Project(vec3 point) { return view[0] * point.x + view[1] * point.y + view[2] * point.z + view[3]; }

void main() {
#ifdef CORNERS
  vec3 place;
#endif
  vec4 point = vertex;
  vec3 turned = normal;
#ifdef SKINNED
  vec4 x = BoneRow(0), y = BoneRow(1), z = BoneRow(2);
  point = vec4(dot(x, vertex), dot(y, vertex), dot(z, vertex), 1.0);
  turned = vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal));
#endif
  place = vec3(dot(uv1, point), dot(uv2, point), dot(uv3, point));
  vec2 away = place.xz - view[4].xz;
  place.y -= uv5.w * dot(away, away);
  // Stretched shapes keep their light: normals turn by the cofactors of the matrix.
  vec3 across = cross(uv2.xyz, uv3.xyz);
  turned = vec3(dot(across, turned), dot(cross(uv3.xyz, uv1.xyz), turned), dot(cross(uv1.xyz, uv2.xyz), turned));
  turned *= sign(dot(across, uv1.xyz)) * inversesqrt(max(dot(turned, turned), 1e-30));
  gl_Position = Project(place);
#ifdef RIM
  // Grown by whole pixels, and pushed back a little, so that small bumps of the model get no line of their own.
  vec4 grown = view[0] * turned.x + view[1] * turned.y + view[2] * turned.z;
  vec2 aside = grown.xy - gl_Position.xy * (grown.w / gl_Position.w);
  aside.x /= scene[5].z;
  aside *= inversesqrt(max(dot(aside, aside), 1e-12)) * uv5.x * view[4].w;
  gl_Position.xy += vec2(aside.x * scene[5].z, aside.y) * gl_Position.w;
  vec4 behind = Project(place + (place - view[4].xyz) * 0.004);
  gl_Position.z = behind.z / behind.w * gl_Position.w;
#endif
  vec4 colours = uv4 * colour;
#ifdef CORNERS
  float fog = Fog(place) * uv7.x;
#ifdef TOON
  float lit = (1.0 - blendWeights.w) * (1.0 - fog) * colours.a;
  sunlit = vec4(Grade(colours.rgb * SunTone()) * lit, dot(turned, lights[2].xyz));
  rimlit = vec4(Grade((colours.rgb * 0.6 + 0.4) * RimTone()) * lit * uv7.y, Edge(place, turned) + 0.12 * turned.y);
  colours.rgb *= mix(Shade(place, turned), vec3(1.0), blendWeights.w);
#elif defined(LIT)
  colours.rgb *= mix(Light(place, turned, uv7.y), vec3(1.0), blendWeights.w);
#endif
#ifndef RIM
  colours.rgb += uv5.xyz;
#endif
  shade = Finish(colours.rgb * colours.a, colours.a, fog);
#else
  facing = vec4(turned, blendWeights.w);
  uv = uv0 * uv6.xy + uv6.zw;
  uv.y = 1.0 - uv.y;
  tint = colours;
  flash = uv5.xyz;
  finish = uv7.xy;
#endif
}
)";

// With CORNERS the colour comes lit, fogged and graded, and only the hard edges of sun and rim are
// cut here, since between far corners they would blur: the sun's tone sets in at about 0.036 and
// is full at about 0.107. Without it, HOLES drops texels under half alpha, so that they leave no
// depth either. The texel's colour is multiplied by the tint's alpha but not by its own, so
// textures must hold colours already multiplied. Normals are made unit length again because
// blending between corners shortens them. A glow of 1 in `facing.w` switches the light off.
inline constexpr const char* MeshFragment = R"(
#ifdef CORNERS
in vec4 shade;
#ifdef TOON
in vec4 sunlit;
in vec4 rimlit;
#endif
out vec4 result;

void main() {
  result = shade;
#ifdef TOON
  result.rgb += sunlit.rgb * clamp(sunlit.w * 14.0 - 0.5, 0.0, 1.0) + rimlit.rgb * clamp(rimlit.w * 12.0 - 8.0, 0.0, 1.0);
#endif
}
#else
in vec3 place;
in vec4 facing;
in vec2 uv;
in vec4 tint;
flat in vec3 flash;
flat in vec2 finish;
#ifndef PLAIN
uniform sampler2D picture;
#endif
out vec4 result;

void main() {
#ifdef PLAIN
  vec4 texel = vec4(1.0);
#else
  vec4 texel = texture(picture, uv);
#endif
#ifdef HOLES
  if (texel.a < 0.5) discard;
#endif
  float alpha = texel.a * tint.a;
  vec3 colour = texel.rgb * tint.rgb * tint.a;
#ifdef LIT
  colour *= mix(Light(place, normalize(facing.xyz), finish.y), vec3(1.0), facing.w);
#endif
  result = Finish(colour + flash * alpha, alpha, Fog(place) * finish.x);
}
#endif
)";

// Corners come already placed, so `place` is passed on unchanged for the fog to measure its
// distance from the eye. The tint is multiplied by its alpha here, before it is blended between
// corners: red 1 with alpha 0.5 leaves as 0.5, and a corner that cannot be seen adds no colour to
// its neighbours. `edge` matters to DISTANCES alone: its first part moves the outline, its second
// is the least width over which the outline fades.
inline constexpr const char* QuadVertex = R"(
in vec4 vertex;
in vec2 uv0;
in vec2 uv1;
in vec4 colour;
uniform vec4 view[4];
out vec3 place;
out vec2 uv;
out vec2 edge;
out vec4 tint;

void main() {
  place = vertex.xyz;
  uv = vec2(uv0.x, 1.0 - uv0.y);
  edge = uv1;
  tint = vec4(colour.rgb * colour.a, colour.a);
  gl_Position = view[0] * vertex.x + view[1] * vertex.y + view[2] * vertex.z + view[3];
}
)";

// With DISTANCES the shape comes from how far a pixel lies inside an outline: byte 128 is the
// outline itself, 255 is 1 inside. The sum is divided by the width of the fade and moved by 0.5,
// so the outline is half covered; with a width of 0.2, 0.1 inside is full and 0.1 outside is
// empty. CIRCLES reckons the distance instead: a disc in the left half of the coordinates, and in
// the right half a ring, whose line is as thick as `edge.x` makes it. In plain quads `look.x`
// scales alpha alone: at 0 the colour is added and what lies behind stays.
inline constexpr const char* QuadFragment = R"(
in vec3 place;
in vec2 uv;
in vec2 edge;
in vec4 tint;
#if !defined(PLAIN) && !defined(CIRCLES)
uniform sampler2D picture;
#endif
#ifndef WORLD
uniform vec4 look;
#endif
out vec4 result;

void main() {
#ifdef DISTANCES
  // Distances are in parts of the spread. `look` tells how many spreads a texture coordinate of 1 is, and how many times as high
  // the sheet is as the part of it that the card holds.
#ifdef CIRCLES
  vec2 middle = vec2(uv.x < 0.5 ? 0.25 : 0.75, 0.75);
  float inside = 1.0 - length(uv - middle) * look.y;
  if (uv.x > 0.5) inside = -abs(inside);
#else
  float inside = (texture(picture, vec2(uv.x, uv.y * look.z)).r * 255.0 - 128.0) / 127.0;
#endif
  float pixel = length(fwidth(uv)) * look.y * 0.55;  // a little sharper than one pixel
  result = tint * clamp((inside + edge.x) / max(pixel, edge.y) + 0.5, 0.0, 1.0);
#else
  vec4 colour = tint;
#ifndef PLAIN
  colour *= texture(picture, uv);
#endif
#ifdef WORLD
  result = Finish(colour.rgb, colour.a, Fog(place));
#else
  result = vec4(colour.rgb, colour.a * look.x);
#endif
#endif
}
)";

}  // namespace Engine::Shaders
