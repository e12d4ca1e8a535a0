#pragma once
// Pictures that tell something, put together from the game's own figures and islands: content/illustrations, a file for each series.
//
//   size: [540, 640]                    # the shorter side runs from -1 to 1, y up
//   under: [LAYER...]                   # below and above the layers of every picture
//   over: [LAYER...]
//   window: {box: [0.9, 1.1], round: 0.1}      # cuts off all but what is under
//   lettering: {heading: {at: [0, -0.4], size: 0.15, colour: gold}}      # perhaps `shadowed`, and with its greatest `width`
//   pictures:
//     webassets/first.png: {layers: [LAYER...], heading: {en: Welcome, ja: ようこそ}}      # with words: one for each language
//     artassets/textures/second.png: {layers: [LAYER...]}                                  # goes into a bundle; without words
//   models:
//     resources/Models/drake.mesh: {race: 6, pose: reared}                                 # for a scene that needs it before any download
//     resources/Models/flier: {race: 6, clip: idle}                                        # a template that moves
//
// A layer has `at` and `size`, and is a subject (Subjects.h; `turn`, and `shade` to darken it), or one of these in its `colour`, which
// fades to `below`:
//
//   {box: [half width, half height], round: 0.1}      {symbol: star, turn: 10}      {glow: true}      {clouds: SEED}
//   {stars: COUNT, over: [half width, half height]}   {lights: COUNT, over: [...]}      {words: Gold, bold: 0.04}
//
// Boxes, clouds and words may `shine` along their upper edges.
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

void PlanIllustrations(OutputFolder& output, BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools
