#pragma once
// The programs on the graphics card. Colours leave them multiplied by their alpha, so that mixing and adding are one way of blending.
// Rows of pictures are stored from the top down, hence the turned texture coordinates. `view`, `scene` and `lights` are the members of
// Card::Surroundings, in their order; each program declares as many as it reads, as OGRE insists on.

namespace Engine::Shaders {

// The colour of a point of the world under its lights, and what fog and colour grading make of it. Meshes of few pixels reckon it at their
// corners: on machines without a graphics card every value that is passed on from there costs.
inline constexpr const char* Light = R"(
uniform vec4 scene[6];
uniform vec4 look;
#ifdef LIT
uniform vec4 lights[12];

vec3 Light(vec3 place, vec3 normal) {
  vec3 light = mix(lights[1].rgb, lights[0].rgb, normal.y * 0.5 + 0.5);
  // Half soft, half in two tones, like painted figures.
  float sun = dot(normal, lights[2].xyz) * 0.5 + 0.5;
  light += lights[3].rgb * mix(sun * sun, smoothstep(0.42, 0.62, sun), 0.5) * 0.65;
  for (int i = 0; i < int(lights[3].w); ++i) {
    vec3 away = lights[4 + 2 * i].xyz - place;
    float near = max(1.0 - length(away) / lights[4 + 2 * i].w, 0.0);
    light += lights[5 + 2 * i].rgb * (near * near * (dot(normal, normalize(away)) * 0.5 + 0.5));
  }
  // A bright edge against the background.
  float edge = 1.0 - max(dot(normal, normalize(scene[0].xyz - place)), 0.0);
  return light + lights[0].rgb * (edge * edge * edge * 0.3);
}
#endif

vec4 Finish(vec3 colour, float alpha, vec3 place) {
  colour = vec3(dot(scene[1].rgb, colour), dot(scene[2].rgb, colour), dot(scene[3].rgb, colour));
  float fog = scene[4].w * clamp((distance(scene[0].xyz, place) - scene[5].x) * scene[5].y, 0.0, 1.0);
  return vec4(mix(colour, scene[4].rgb * alpha * look.x, fog), alpha * look.x);
}
)";

// Meshes, many at a time: uv1 to uv6 are the members of DrawList::Instance.
inline constexpr const char* MeshVertex = R"(
in vec4 vertex;
in vec3 normal;
in vec2 uv0;
in vec4 colour;
in vec4 uv1;
in vec4 uv2;
in vec4 uv3;
in vec4 uv4;
in vec4 uv5;
in vec4 uv6;
uniform vec4 view[5];
#ifdef CORNERS
out vec4 shade;
#else
out vec3 place;
out vec3 facing;
out vec2 uv;
out vec4 tint;
flat out vec3 flash;
#endif

void main() {
#ifdef CORNERS
  vec3 place, facing;
#endif
  place = vec3(dot(uv1, vertex), dot(uv2, vertex), dot(uv3, vertex));
  vec2 away = place.xz - view[4].xz;
  place.y -= uv5.w * dot(away, away);
  // Stretched shapes keep their light: normals turn by the cofactors of the matrix.
  facing = normal.x * cross(vec3(uv1.y, uv2.y, uv3.y), vec3(uv1.z, uv2.z, uv3.z)) +
           normal.y * cross(vec3(uv1.z, uv2.z, uv3.z), vec3(uv1.x, uv2.x, uv3.x)) +
           normal.z * cross(vec3(uv1.x, uv2.x, uv3.x), vec3(uv1.y, uv2.y, uv3.y));
  gl_Position = view[0] * place.x + view[1] * place.y + view[2] * place.z + view[3];
#ifdef RIM
  // Grown by whole pixels, and pushed back behind its own model, so that only the outer line stays.
  vec2 aside = (view[0] * facing.x + view[1] * facing.y + view[2] * facing.z).xy;
  aside.x /= scene[5].z;
  aside *= inversesqrt(max(dot(aside, aside), 1e-12)) * uv5.x * view[4].w;
  gl_Position.xy += vec2(aside.x * scene[5].z, aside.y) * gl_Position.w;
  gl_Position.z += 0.002 * gl_Position.w;
#endif
  vec4 colours = uv4 * colour;
#ifdef CORNERS
#ifdef LIT
  colours.rgb *= Light(place, normalize(facing));
#endif
#ifndef RIM
  colours.rgb += uv5.xyz;
#endif
  shade = Finish(colours.rgb * colours.a, colours.a, place);
#else
  uv = uv0 * uv6.xy + uv6.zw;
  uv.y = 1.0 - uv.y;
  tint = colours;
  flash = uv5.xyz;
#endif
}
)";

inline constexpr const char* MeshFragment = R"(
#ifdef CORNERS
in vec4 shade;
out vec4 result;

void main() { result = shade; }
#else
in vec3 place;
in vec3 facing;
in vec2 uv;
in vec4 tint;
flat in vec3 flash;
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
  colour *= Light(place, normalize(facing));
#endif
  result = Finish(colour + flash * alpha, alpha, place);
}
#endif
)";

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
  // Distances are in parts of the spread. `look` tells how many spreads a texture coordinate of 1 is.
#ifdef CIRCLES
  vec2 middle = vec2(uv.x < 0.5 ? 0.25 : 0.75, 0.75);
  float inside = 1.0 - length(uv - middle) * look.y;
  if (uv.x > 0.5) inside = -abs(inside);
#else
  float inside = (texture(picture, uv).r * 255.0 - 128.0) / 127.0;
#endif
  float pixel = length(fwidth(uv)) * look.y * 0.55;  // a little sharper than one pixel
  result = tint * clamp((inside + edge.x) / max(pixel, edge.y) + 0.5, 0.0, 1.0);
#else
  vec4 colour = tint;
#ifndef PLAIN
  colour *= texture(picture, uv);
#endif
#ifdef WORLD
  result = Finish(colour.rgb, colour.a, place);
#else
  result = vec4(colour.rgb, colour.a * look.x);
#endif
#endif
}
)";

}  // namespace Engine::Shaders
