#pragma once
// Figures as content/art/figures describes them: see the README in content/art.
#include "engine/maths/Colour.h"
#include "tools/art/DeliveredModels.h"
#include "tools/art/figures/Rig.h"

namespace Radez::QV::Tools::Figures {

using Engine::Colour;

struct Shape {
  enum class Kind : std::uint8_t {
    Ball,
    Lathe,   // points are (radius, height)
    Tube,    // along its points
    Lock,    // a flat tube that lies on a ball about its origin: hair, feathers
    Plate,   // points are an outline in x and y
    Oval,    // these three are painted on what stands already, from the front
    Patch,   // an outline
    Stroke,  // a line with widths
  };
  struct Point {
    vec3 at{0};
    float radius = 0;
    Colour colour;  // from here to the next
    int bone = -1;  // none: what is painted goes with what it lies on
  };
  bool IsPainted() const { return kind >= Kind::Oval; }

  Kind kind = Kind::Ball;
  std::vector<Point> points;  // a ball and an oval have one
  Engine::mat4 place{1};
  std::optional<Colour> below;   // it fades to this towards its lowest point
  std::optional<Colour> lining;  // of the inside of an open lathe
  int sides = 0;                 // 0: as many as its size needs
  int steps = 1;                 // from one point to the next, on a curve
  bool isSharp = false;          // straight from point to point, however finely it is made
  bool fades = false;            // from each point's colour to the next
  bool hasRoundEnds = true;
  float flat = 1;        // a tube's thickness as a share of its width
  vec3 across{0, 0, 1};  // where it is thin
  float square = 0;      // 0 is round, 1 nearly a box
  float thickness = 0;   // of a plate
  vec2 arc{0, 360};      // of a lathe, in degrees from the front to the right
  vec2 hem{0};           // how many tips its last ring has, and how far they hang
  int layer = 0;         // of paint over paint
  float glow = 0;
  bool isLined = true;
};

struct Figure {
  // What the materials of its mesh show, from the second on.
  std::span<const Engine::Pixels> Pictures() const { return delivered ? delivered->pictures : std::span<const Engine::Pixels>(); }

  std::string name;
  Rig rig;
  std::vector<Shape> shapes;
  std::optional<DeliveredModel> delivered;  // by an artist, in place of the shapes
  Recipe recipe{"figure"};                  // all that its mesh hangs on

  Mention motions;                       // the set that an enemy or a thing moves by
  std::vector<Mention> skills;           // an enemy's clips, by the number of its skill
  std::map<std::string, Mention> clips;  // a hero's own, in place of the usual ones
  vec3 focus{0};                         // what its picture shows, and how much around that
  float reach = 0;                       // 0: all of it
  float height = 0;                      // that a thing or a weapon is made, in place of the one that it is described in; or 0
};

class FigureBook {
public:
  FigureBook(const Path& content, const Rigs& rigs);
  bool IsEmpty() const { return figures.empty(); }

  // The one that says `person: 3` (or `race`, `weapon`), else the one that says 0, in a variant if it has that.
  Figure Find(std::string_view role, std::uint32_t number, std::uint32_t variant) const;
  bool Has(std::string_view role, std::uint32_t number) const;
  // Those that no table names: by the bundle that they say they are.
  std::map<std::string, Figure> Things() const;
  // Reads the figures and variants that nobody has asked for, so that their mistakes do not wait for the row that needs them.
  void CheckTheRest() const;

private:
  class Reader;

  Path content;
  const Rigs& rigs;
  std::map<std::string, Description> figures, pieces;
  mutable std::set<const ContentNode*> read;  // figures and variants
};

}  // namespace Radez::QV::Tools::Figures
