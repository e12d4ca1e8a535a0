#pragma once
// The programs that the card draws with: one for each form that a thing may take, compiled when it is first needed.
#include <Ogre.h>

#include "engine/render/window/Card.h"

namespace Engine::OnCard {

// A bit for each of the words that make a program so.
using Form = unsigned;
namespace Forms {
constexpr Form Mesh = 1, World = 2, Lit = 4, Plain = 8, Holes = 16, Corners = 32, Toon = 64, Rim = 128, Skinned = 256, Distances = 512,
               Circles = 1024;
constexpr std::array<std::string_view, 11> Words{"MESH", "WORLD", "LIT",     "PLAIN",     "HOLES",  "CORNERS",
                                                 "TOON", "RIM",   "SKINNED", "DISTANCES", "CIRCLES"};
// What every game needs sooner or later: scenery, figures with their lines, pictures and letters.
constexpr Form Model = Mesh | World, Figure = Model | Lit | Corners | Toon, Line = Model | Corners | Rim;
constexpr std::array<Form, 12> Usual{Model | Corners, Model | Lit | Corners, 0,    Distances,      Plain, Distances | Circles,
                                     Figure,          Figure | Skinned,      Line, Line | Skinned, World, Model | Lit};
}  // namespace Forms

class Programs {
public:
  Programs(Ogre::RenderSystem& system, void (*releaseCompiler)()) : system(system), releaseCompiler(releaseCompiler) {}

  // What they are told of the view, from here on.
  void Surround(const Card::Surroundings& view);
  // Draws in that form from here on: with light on top of what is there, and on a sheet of letters as wide and high as it says.
  void Use(Form form, bool adds, vec2 sheet, std::uint64_t frame);
  // Between frames: makes what is sure to come, then lets the compiler rest.
  void RestCompiler(std::uint64_t frame);
  // Whatever was used last has to be used anew.
  void Leave() { used = nullptr; }

private:
  struct Program {
    Ogre::HighLevelGpuProgramPtr vertex, fragment;
    Ogre::GpuProgramParametersSharedPtr vertexValues, fragmentValues;
    bool isLinked = false;  // when it is first used, which takes the compiler once more
  };
  static Program Load(Form form);

  Ogre::RenderSystem& system;
  void (*releaseCompiler)();
  std::map<Form, Program> programs;
  Program* used = nullptr;
  Card::Surroundings view;
  vec4 look{-1};                      // that the used one was told
  std::uint64_t lastCompilation = 0;  // for something that was drawn
  bool isCompilerAwake = false;
};

}  // namespace Engine::OnCard
