#include "tools/art/Portrait.h"

namespace Radez::QV::Tools {
namespace {

const Colour portraitInk = *Colour::FromHex("#2a1a33");
constexpr vec2 crown(0, 0.14f);  // the middle of the skull
constexpr float skull = 0.55f;

Paint Shaded(const Colour& colour) { return Paint(Lighter(colour, 0.12f), Darker(colour, 0.12f)).Lined(Darker(colour, 0.62f), 0.026f); }
Form Tilted(Form form, vec2 about, float degrees) { return Moved(Turned(Moved(std::move(form), -about), degrees), about); }

// --- Hair ---

Form BackHair(Looks::Hair style) {
  const Form cap = Circle(crown, skull + 0.08f);
  switch (style) {
    case Looks::Hair::Short: return cap;
    case Looks::Hair::Bob: return Melt(cap, Box({0, -0.16f}, {0.63f, 0.4f}, 0.22f), 0.1f);
    case Looks::Hair::Long: return Melt(cap, Box({0, -0.62f}, {0.66f, 0.72f}, 0.2f), 0.16f);
    case Looks::Hair::TwinTails: return cap | Mirrored(Tilted(Ellipse({0.76f, -0.14f}, {0.2f, 0.56f}), {0.76f, -0.14f}, -12));
    case Looks::Hair::PonyTail: return cap | Tilted(Ellipse({0.72f, 0.12f}, {0.2f, 0.6f}), {0.72f, 0.12f}, -24);
    case Looks::Hair::Spiky: return Star(crown, 0.86f, 11, 0.74f, 0.03f);
    case Looks::Hair::Bun: return cap | Circle({0, 0.84f}, 0.22f) | Mirrored(Circle({0.52f, -0.2f}, 0.1f));
    case Looks::Hair::Curls: {
      Form curls = cap;
      for (int i = -4; i <= 4; ++i) {
        const float angle = glm::radians(i * 32.0f);
        curls = curls | Circle(crown + vec2(std::sin(angle), std::cos(angle)) * 0.56f, 0.2f);
      }
      return curls;
    }
  }
  return cap;
}

// Follows the skull above, and the given points below, from the right ear to the left.
Form Front(const std::vector<vec2>& ends) {
  std::vector<vec2> corners;
  for (int degrees = -104; degrees <= 104; degrees += 8)
    corners.push_back(crown + vec2(std::sin(glm::radians(degrees * 1.0f)), std::cos(glm::radians(degrees * 1.0f))) * (skull + 0.03f));
  corners.insert(corners.end(), ends.begin(), ends.end());
  return Polygon(std::move(corners), 0.015f);
}

Form FrontHair(Looks::Fringe fringe) {
  switch (fringe) {
    case Looks::Fringe::Straight:
      return Front({{0.5f, -0.2f},
                    {0.44f, 0.2f},
                    {0.3f, 0.16f},
                    {0.24f, 0.24f},
                    {0.1f, 0.18f},
                    {0.02f, 0.26f},
                    {-0.12f, 0.17f},
                    {-0.2f, 0.24f},
                    {-0.34f, 0.17f},
                    {-0.44f, 0.22f},
                    {-0.5f, -0.2f}});
    case Looks::Fringe::Swept:
      return Front({{0.52f, -0.26f},
                    {0.45f, 0.12f},
                    {0.28f, 0.3f},
                    {-0.12f, 0.44f},
                    {-0.3f, 0.16f},
                    {-0.36f, 0.32f},
                    {-0.46f, 0.02f},
                    {-0.54f, -0.3f}});
    case Looks::Fringe::Parted:
      return Front({{0.53f, -0.32f}, {0.44f, 0.04f}, {0.28f, 0.26f}, {0.02f, 0.56f}, {-0.3f, 0.24f}, {-0.44f, 0.04f}, {-0.53f, -0.32f}});
    case Looks::Fringe::Wild:
      return Front({{0.56f, -0.14f},
                    {0.42f, 0.28f},
                    {0.32f, 0.08f},
                    {0.18f, 0.34f},
                    {0.04f, 0.1f},
                    {-0.08f, 0.36f},
                    {-0.24f, 0.12f},
                    {-0.34f, 0.34f},
                    {-0.56f, -0.14f}});
  }
  return Front({});
}

// --- The face ---

void DrawEyes(Drawing& drawing, const Looks& looks, Face face) {
  const float wide = face == Face::Surprised ? 1.18f : face == Face::Angry ? 0.86f : 1;
  for (const float side : {-1.0f, 1.0f}) {
    const vec2 eye(side * 0.21f, -0.06f);
    if (face == Face::Happy) {
      drawing.Add(Arc(eye - vec2(0, 0.05f), 0.1f, -75, 75, 0.036f), portraitInk);
    } else {
      const Form white = Ellipse(eye, {0.105f, 0.14f * wide});
      drawing.Add(white, Colour::White);
      drawing.Within(white);
      drawing.Add(Ellipse(eye + vec2(0, -0.005f), {0.082f, 0.125f * wide}), Paint(Darker(looks.eyes, 0.5f), Lighter(looks.eyes, 0.3f)));
      drawing.Add(Ellipse(eye + vec2(0, 0.01f), {0.036f, 0.06f}), Darker(looks.eyes, 0.75f));
      drawing.Within();
      drawing.Add(Circle(eye + vec2(-0.03f, 0.055f), 0.03f), Colour::White);
      drawing.Add(Circle(eye + vec2(0.032f, -0.06f), 0.016f), Colour::White.WithAlpha(0.85f));
      drawing.Add(Arc(eye - vec2(0, 0.02f), 0.145f * wide, side > 0 ? -50 : -62, side > 0 ? 62 : 50, 0.034f), portraitInk);
    }
    const float tilt = face == Face::Angry ? 20 : face == Face::Sad ? -18 : face == Face::Surprised ? -4 : 3;
    const vec2 brow = eye + vec2(0, face == Face::Surprised ? 0.25f : face == Face::Angry ? 0.17f : 0.21f);
    drawing.Add(Tilted(Line(brow - vec2(0.08f, 0), brow + vec2(0.08f, 0), 0.028f), brow, -side * tilt), Darker(looks.hair, 0.45f));
  }
}

void DrawMouth(Drawing& drawing, Face face) {
  const Colour lips = *Colour::FromHex("#a33d4c");
  switch (face) {
    case Face::Happy: {
      const Form open = Ellipse({0, -0.25f}, {0.1f, 0.1f}) & Box({0, -0.33f}, {0.2f, 0.08f});
      drawing.Add(open, Paint(*Colour::FromHex("#7a2536"), *Colour::FromHex("#f08a94")).Lined(portraitInk, 0.018f));
      break;
    }
    case Face::Angry: drawing.Add(Arc({0, -0.4f}, 0.11f, -46, 46, 0.026f), portraitInk); break;
    case Face::Sad: drawing.Add(Arc({0, -0.37f}, 0.07f, -50, 50, 0.024f), portraitInk); break;
    case Face::Surprised: drawing.Add(Ellipse({0, -0.31f}, {0.045f, 0.06f}), Paint(lips).Lined(portraitInk, 0.018f)); break;
    case Face::Calm: drawing.Add(Arc({0, -0.2f}, 0.11f, 140, 220, 0.024f), portraitInk); break;
  }
}

// --- What he wears ---

void DrawCostume(Drawing& drawing, const Looks& looks) {
  const float broad = looks.isWoman ? 0.56f : 0.68f;
  const Form body = Melt(Ellipse({0, -1.06f}, {broad, 0.42f}), Box({0, -0.72f}, {0.2f, 0.16f}, 0.06f), 0.2f);
  drawing.Add(body, Shaded(looks.costume));
  drawing.Within(body);
  drawing.Add(Mirrored(Line({0.16f, -0.54f}, {0.02f, -1.02f}, 0.14f)), Shaded(looks.trim));
  drawing.Add(Polygon({{-0.14f, -0.5f}, {0.14f, -0.5f}, {0, -0.94f}}), Darker(looks.skin, 0.1f));
  drawing.Within();
  drawing.Add(Star({0, -0.94f}, 0.09f, 4, 0.5f, 0.01f), Paint(Lighter(looks.trim, 0.5f)).Lined(Darker(looks.trim, 0.6f), 0.02f));
}

void DrawOrnament(Drawing& drawing, const Looks& looks) {
  const Paint bright = Shaded(looks.trim), dark = Shaded(looks.costume);
  switch (looks.ornament) {
    case Looks::Ornament::None: break;
    case Looks::Ornament::Ribbon:
      drawing.Add(Moved(Mirrored(Polygon({{0.04f, 0}, {0.24f, 0.15f}, {0.24f, -0.15f}}, 0.02f)), {0.36f, 0.6f}), dark);
      drawing.Add(Circle({0.36f, 0.6f}, 0.065f), bright);
      break;
    case Looks::Ornament::Band: drawing.Add(Arc(crown - vec2(0, 0.12f), 0.58f, -64, 64, 0.09f), bright); break;
    case Looks::Ornament::CatEars:
      drawing.Add(Mirrored(Polygon({{0.2f, 0.6f}, {0.5f, 0.96f}, {0.56f, 0.42f}}, 0.03f)), Shaded(looks.hair));
      drawing.Add(Mirrored(Polygon({{0.33f, 0.6f}, {0.47f, 0.8f}, {0.5f, 0.52f}}, 0.01f)), *Colour::FromHex("#ffb3b8"));
      break;
    case Looks::Ornament::Horns:
      drawing.Add(Mirrored(Polygon({{0.24f, 0.6f}, {0.36f, 0.78f}, {0.62f, 0.92f}, {0.54f, 0.66f}, {0.42f, 0.5f}}, 0.02f)),
                  Shaded(*Colour::FromHex("#e9dcc0")));
      break;
    case Looks::Ornament::Flower:
      for (int petal = 0; petal < 5; ++petal)
        drawing.Add(Moved(Turned(Ellipse({0, 0.1f}, {0.07f, 0.1f}), petal * 72.0f), {-0.42f, 0.46f}), bright);
      drawing.Add(Circle({-0.42f, 0.46f}, 0.05f), Shaded(*Colour::FromHex("#ffd45c")));
      break;
    case Looks::Ornament::Glasses:
      drawing.Add(Mirrored(Hollow(Box({0.21f, -0.06f}, {0.16f, 0.14f}, 0.08f), 0.026f)) | Line({-0.06f, -0.04f}, {0.06f, -0.04f}, 0.024f),
                  portraitInk);
      break;
    case Looks::Ornament::Circlet:
      drawing.Add(Arc(crown - vec2(0, 0.06f), 0.56f, -50, 50, 0.035f), Shaded(*Colour::FromHex("#ffd98a")));
      drawing.Add(Polygon({{0, 0.6f}, {0.07f, 0.5f}, {0, 0.36f}, {-0.07f, 0.5f}}, 0.01f), Shaded(looks.eyes));
      break;
    case Looks::Ornament::Hat:
      drawing.Add(Polygon({{-0.44f, 0.5f}, {-0.1f, 0.8f}, {0.3f, 0.98f}, {0.44f, 0.5f}}, 0.05f), dark);
      drawing.Add(Ellipse({0, 0.5f}, {0.78f, 0.13f}), dark);
      drawing.Add(Arc({0, -0.5f}, 1.1f, -22, 22, 0.07f), bright);
      break;
  }
}

}  // namespace

void DrawPortrait(Drawing& drawing, const Looks& looks, Face face) {
  drawing.Frame(1.12f, {0, 0.06f});  // hats are high
  drawing.Add(BackHair(looks.hairStyle),
              Paint(Darker(looks.hair, 0.1f), Darker(looks.hair, 0.35f)).Lined(Darker(looks.hair, 0.65f), 0.03f));
  drawing.Add(Box({0, -0.52f}, {0.13f, 0.2f}, 0.05f), Darker(looks.skin, 0.18f));
  DrawCostume(drawing, looks);
  drawing.Add(Mirrored(Ellipse({0.5f, -0.06f}, {0.08f, 0.12f})), Shaded(looks.skin));

  const Form head = Melt(Circle({0, 0.06f}, 0.5f), Ellipse({0, -0.26f}, {0.27f, 0.22f}), 0.24f);
  drawing.Add(head, Paint(Lighter(looks.skin, 0.2f), looks.skin).Lined(Darker(looks.skin, 0.55f), 0.024f));
  drawing.Within(head);
  drawing.Add(Grown(Moved(FrontHair(looks.fringe), {0, -0.05f}), 0.01f), Darker(looks.skin, 0.25f).WithAlpha(0.5f));  // the hair's shadow
  drawing.Within();
  for (const float side : {-1.0f, 1.0f})
    drawing.Add(Ellipse({side * 0.31f, -0.2f}, {0.09f, 0.05f}), Colour{1, 0.45f, 0.45f, face == Face::Happy ? 0.45f : 0.25f});
  drawing.Add(Line({-0.012f, -0.16f}, {0.012f, -0.17f}, 0.02f), Darker(looks.skin, 0.35f));
  DrawMouth(drawing, face);
  DrawEyes(drawing, looks, face);

  const Form front = FrontHair(looks.fringe);
  drawing.Add(front, Paint(Lighter(looks.hair, 0.18f), Darker(looks.hair, 0.08f)).Lined(Darker(looks.hair, 0.6f), 0.028f));
  drawing.Within(Grown(front, -0.02f));
  drawing.Add(Arc(crown - vec2(0, 0.1f), 0.52f, -48, 38, 0.05f), Lighter(looks.hair, 0.6f).WithAlpha(0.55f));
  drawing.Within();
  DrawOrnament(drawing, looks);
}

}  // namespace Radez::QV::Tools
