#pragma once
// Shapes as the distance of a point to their edge, negative inside. So edges are smooth at every size, and lines, glows and shadows come
// from the same number. Most forms lie within -1 and 1, y up.
#include <functional>
#include <vector>

#include "engine/maths/Vectors.h"

namespace Radez::QV::Tools {

using Engine::vec2;
using Form = std::function<float(vec2 point)>;

Form Circle(vec2 centre, float radius);
Form Ellipse(vec2 centre, vec2 radii);
Form Box(vec2 centre, vec2 halfSize, float round = 0);
Form Line(vec2 from, vec2 to, float width);
Form Polygon(std::vector<vec2> corners, float round = 0);
Form Star(vec2 centre, float radius, int points, float inner = 0.5f, float round = 0);  // the first point is up
Form Arc(vec2 centre, float radius, float from, float to, float width);                 // degrees, from the top to the right

Form operator|(Form a, Form b);  // both
Form operator&(Form a, Form b);  // where they lie over each other
Form operator-(Form a, Form b);
Form Melt(Form a, Form b, float softness);  // both, with a soft joint

Form Moved(Form form, vec2 by);
Form Turned(Form form, float degrees);  // to the right
Form Scaled(Form form, float factor);
Form Mirrored(Form form);  // the right half twice
Form Grown(Form form, float by);
Form Hollow(Form form, float width);  // what is left of it is a line along its edge, inside

}  // namespace Radez::QV::Tools
