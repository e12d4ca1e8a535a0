#pragma once
// What an illustration may show of the game's own world. One key says which; all are rigid meshes.
//
//   {person: 2, pose: waving+happy}      {race: 6, variant: 2, pose: reared}      {weapon: 1, variant: 14}      {thing: BUNDLE}
//   {area: ReedpipeHill}                 {sky: Daybreak}, and its `sea` and `lanterns`      {prop: skyLantern, theme: meadow}
//   {airship: true}
//
// A place that is only looked at from certain eyes may say so, and is left with what they see: `seenBy: [[x, y, z, degrees down], ...]` is
// the way of a camera that looks along z.
#include "tools/art/figures/Figure.h"
#include "tools/art/maps/Kit.h"
#include "tools/art/motions/MotionSet.h"

namespace Radez::QV::Tools {

struct Subject {
  Recipe recipe;
  std::function<Engine::MeshData()> make;  // may run after the reader has gone
};

// Somebody who plays one of his clips for ever: {person: 2, clip: explain_loop}. A template, and beside it his mesh and the motion.
struct Performer {
  Recipe recipe;
  std::vector<std::string> files;
  std::function<std::vector<Bytes>()> make;
};

class Subjects {
public:
  explicit Subjects(const Path& content);
  Subject Read(const Entry& entry) const;
  Performer ReadPerformer(const std::string& place, const Entry& entry) const;  // "resources/Models/drake"

private:
  std::optional<Figures::Figure> FindFigure(const Entry& entry) const;
  const Figures::MotionSet& MotionsOf(const Figures::Figure& figure) const;
  Subject Posed(const Figures::Figure& figure, const Entry& entry) const;
  // What a file of content/worldmap describes.
  template <class Thing>
  Subject ReadPlace(const std::string& file, MeshBuilder (Thing::*build)() const, const Entry& entry) const;

  Path content;
  std::shared_ptr<const MapKit::Kit> kit;
  Figures::Rigs rigs;
  Figures::FigureBook figures;
  std::map<std::string, Figures::MotionSet> motions;
};

}  // namespace Radez::QV::Tools
