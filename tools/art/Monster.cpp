/*
 * Turns three numbers into a monster's kind and colours, and draws that monster from simple shapes
 * laid over one another. MonsterOf fills a Monster, and DrawMonster needs nothing else to pick a
 * branch and its paints. What is added later covers what came before, so horns, ears and wings
 * come first and faces last. Places are measured from the middle with y upwards, and the sizes of
 * boxes and ellipses reach from their centre to the edge.
 */
#include "tools/art/Monster.h"

namespace Radez::QV::Tools {
namespace {

// The outline is a much darker shade of the colour itself, so it suits whatever hue a monster
// gets.
Paint Soft(const Colour& colour) {
  return Paint(Lighter(colour, 0.25f), Darker(colour, 0.2f)).Lined(Darker(colour, 0.7f), 0.035f).Shining(0.3f);
}

// Glowing, and never friendly.
void DrawEyes(Drawing& drawing, vec2 right, float size, const Colour& colour) {
  for (const float side : {1.0f, -1.0f}) {
    const vec2 eye(right.x * side, right.y);
    // The box begins 0.3 of the size above the eye's middle and cuts the ellipse there, which
    // leaves a straight lid. The turn comes before the move, so the eye tilts about its own
    // middle, and the sign of side makes both tilts mirror each other.
    const Form shape = Moved(Turned(Ellipse({0, 0}, {size, size * 0.72f}) - Box({0, size}, {size * 2, size * 0.7f}), side * -16), eye);
    drawing.Add(shape,
                Paint(Lighter(colour, 0.7f), colour).Lined(*Colour::FromHex("#1d0f1f"), 0.03f).Glowing(colour.WithAlpha(0.5f), size));
    // Side pulls both pupils towards the nose. Their top is at 0.28 of the size, just under the
    // lid's cut at 0.3.
    drawing.Add(Ellipse(eye - vec2(side * size * 0.15f, size * 0.12f), {size * 0.2f, size * 0.4f}), *Colour::FromHex("#1d0f1f"));
  }
}

void DrawTeeth(Drawing& drawing, vec2 centre, float width, int count) {
  const Form mouth = Box(centre, {width, 0.09f}, 0.08f);
  drawing.Add(mouth, Paint(*Colour::FromHex("#3b1226")).Lined(*Colour::FromHex("#1d0f1f"), 0.025f));
  // The teeth start at 0.1 above the centre but the mouth ends at 0.09, so their upper edge is
  // clipped by it.
  drawing.Within(mouth);
  for (int tooth = 0; tooth < count; ++tooth) {
    // Each tooth gets an equal share of the mouth and touches its neighbours: width 0.2 and four
    // teeth give a half of 0.05 and centres at -0.15, -0.05, 0.05 and 0.15.
    const float x = centre.x - width + (2 * width) * (static_cast<float>(tooth) + 0.5f) / static_cast<float>(count),
                half = width / static_cast<float>(count);
    drawing.Add(Polygon({{x - half, centre.y + 0.1f}, {x + half, centre.y + 0.1f}, {x, centre.y - 0.03f}}), Colour::White);
  }
  // Lifts the clipping again; otherwise eyes drawn after the teeth would be confined to the mouth.
  drawing.Within();
}

}  // namespace

Monster MonsterOf(std::uint32_t race, std::uint32_t enemy, std::uint32_t skinCode) {
  // Race 3 with enemy 0 and race 0 with enemy 7 both give 21 for skin 0: the same colours, but
  // kinds 3 and 0.
  const std::uint32_t number = race * 7 + enemy * 3 + skinCode * 11;
  // The remainder must stay equal to the number of kinds, since DrawMonster has no default branch
  // and would draw no shape for another value.
  return {static_cast<Monster::Kind>(race % 8), ColourOf(number, 0.58f, 0.86f), ColourOf(number + 2, 0.28f, 1),
          ColourOf(number + 4, 0.8f, 1)};
}

void DrawMonster(Drawing& drawing, const Monster& monster) {
  drawing.Frame(1.06f, {0, 0});
  const Paint body = Soft(monster.body), belly = Soft(monster.belly), horn = Soft(*Colour::FromHex("#eadfca"));
  switch (monster.kind) {
    case Monster::Kind::Slime:
      drawing.Add(Melt(Circle({0, -0.16f}, 0.6f), Ellipse({0, -0.56f}, {0.88f, 0.3f}), 0.3f) |
                      Melt(Circle({0, 0.3f}, 0.2f), Circle({0.06f, 0.62f}, 0.08f), 0.3f),
                  body);
      drawing.Add(Ellipse({-0.26f, 0.16f}, {0.12f, 0.08f}), Colour::White.WithAlpha(0.6f));
      DrawEyes(drawing, {0.24f, -0.16f}, 0.15f, monster.eyes);
      drawing.Add(Arc({0, -0.34f}, 0.16f, 120, 240, 0.05f), *Colour::FromHex("#1d0f1f"));
      break;
    case Monster::Kind::Beast:
      drawing.Add(Mirrored(Polygon({{0.18f, 0.4f}, {0.62f, 0.94f}, {0.68f, 0.2f}}, 0.04f)), body);
      drawing.Add(Melt(Circle({0, 0}, 0.64f), Mirrored(Circle({0.5f, -0.24f}, 0.28f)), 0.2f), body);
      drawing.Add(Ellipse({0, -0.34f}, {0.34f, 0.28f}), belly);
      drawing.Add(Polygon({{-0.1f, -0.18f}, {0.1f, -0.18f}, {0, -0.3f}}, 0.03f), *Colour::FromHex("#1d0f1f"));
      DrawTeeth(drawing, {0, -0.46f}, 0.2f, 4);
      DrawEyes(drawing, {0.28f, 0.1f}, 0.15f, monster.eyes);
      break;
    case Monster::Kind::Bird:
      drawing.Add(Mirrored(Moved(Turned(Ellipse({0, 0}, {0.22f, 0.52f}), 50), {0.62f, -0.14f})), body);
      drawing.Add(Star({0.02f, 0.62f}, 0.34f, 5, 0.4f, 0.02f), belly);
      drawing.Add(Ellipse({0, -0.06f}, {0.56f, 0.64f}), body);
      drawing.Add(Ellipse({0, -0.34f}, {0.36f, 0.34f}), belly);
      DrawEyes(drawing, {0.22f, 0.16f}, 0.16f, monster.eyes);
      drawing.Add(Polygon({{-0.16f, -0.02f}, {0.16f, -0.02f}, {0, -0.36f}}, 0.03f), Soft(*Colour::FromHex("#ffb13d")));
      break;
    case Monster::Kind::Golem:
      drawing.Add(Mirrored(Box({0.74f, -0.3f}, {0.2f, 0.4f}, 0.1f)), body);
      drawing.Add(Box({0, -0.3f}, {0.6f, 0.54f}, 0.12f), body);
      drawing.Add(Box({0, 0.42f}, {0.42f, 0.32f}, 0.08f), belly);
      // The first two lines share a point and make one bent crack.
      drawing.Add(Line({-0.3f, -0.1f}, {-0.06f, -0.34f}, 0.04f) | Line({-0.06f, -0.34f}, {-0.16f, -0.62f}, 0.04f) |
                      Line({0.34f, -0.5f}, {0.2f, -0.2f}, 0.04f),
                  Paint(monster.eyes).Glowing(monster.eyes.WithAlpha(0.6f), 0.1f));
      DrawEyes(drawing, {0.18f, 0.42f}, 0.12f, monster.eyes);
      break;
    case Monster::Kind::Ghost:
      // The brackets matter: minus binds tighter than the bar, so without them only the first
      // circle would be cut out and the others added. The circles reach up to -0.64 and the box
      // down to -0.74, which notches the hem.
      drawing.Add(Melt(Circle({0, 0.22f}, 0.6f), Box({0, -0.3f}, {0.58f, 0.44f}, 0.1f), 0.1f) -
                      (Circle({-0.4f, -0.8f}, 0.16f) | Circle({0, -0.82f}, 0.18f) | Circle({0.4f, -0.8f}, 0.16f)),
                  Paint(Lighter(monster.body, 0.5f), monster.body.WithAlpha(0.75f))
                      .Lined(Darker(monster.body, 0.5f), 0.035f)
                      .Glowing(monster.body.WithAlpha(0.6f), 0.25f));
      DrawEyes(drawing, {0.24f, 0.2f}, 0.17f, monster.eyes);
      drawing.Add(Ellipse({0, -0.16f}, {0.1f, 0.15f}), *Colour::FromHex("#1d0f1f"));
      break;
    case Monster::Kind::Plant:
      // Eight petals at 45 degrees close the circle, so both numbers change together. Each is
      // turned while still 0.56 off the origin, which swings it round, and only then moved to the
      // head's centre.
      for (int petal = 0; petal < 8; ++petal)
        drawing.Add(Moved(Turned(Ellipse({0, 0.56f}, {0.22f, 0.34f}), petal * 45.0f), {0, 0.04f}), body);
      drawing.Add(Circle({0, 0.04f}, 0.5f), belly);
      DrawEyes(drawing, {0.2f, 0.14f}, 0.14f, monster.eyes);
      DrawTeeth(drawing, {0, -0.18f}, 0.24f, 5);
      break;
    case Monster::Kind::Drake:
      drawing.Add(Mirrored(Polygon({{0.3f, 0.34f}, {0.5f, 0.62f}, {0.9f, 0.86f}, {0.72f, 0.4f}, {0.5f, 0.12f}}, 0.03f)), horn);
      drawing.Add(Melt(Circle({0, 0.14f}, 0.56f), Box({0, -0.36f}, {0.36f, 0.34f}, 0.2f), 0.24f), body);
      // From the top down, so that each spike's tip lies over the foot of the one above: the
      // lowest reaches 0.34, the middle one starts at 0.32.
      for (const float y : {0.62f, 0.4f, 0.2f})
        drawing.Add(Polygon({{-0.09f, y - 0.08f}, {0.09f, y - 0.08f}, {0, y + 0.14f}}, 0.01f), belly);
      drawing.Add(Mirrored(Ellipse({0.13f, -0.34f}, {0.04f, 0.06f})), *Colour::FromHex("#1d0f1f"));
      DrawTeeth(drawing, {0, -0.54f}, 0.28f, 6);
      DrawEyes(drawing, {0.3f, 0.08f}, 0.15f, monster.eyes);
      break;
    case Monster::Kind::Imp:
      drawing.Add(Mirrored(Polygon({{0.3f, 0.4f}, {0.36f, 0.78f}, {0.2f, 0.98f}, {0.56f, 0.78f}, {0.54f, 0.3f}}, 0.02f)), horn);
      drawing.Add(Mirrored(Polygon({{0.46f, 0.12f}, {0.98f, 0.34f}, {0.5f, -0.22f}}, 0.03f)), body);
      drawing.Add(Melt(Circle({0, 0.06f}, 0.58f), Ellipse({0, -0.4f}, {0.3f, 0.3f}), 0.2f), body);
      DrawEyes(drawing, {0.24f, 0.1f}, 0.17f, monster.eyes);
      // Only two teeth share this mouth, so each is 0.26 wide and looks like a fang.
      DrawTeeth(drawing, {0, -0.34f}, 0.26f, 2);
      break;
  }
}

}  // namespace Radez::QV::Tools
