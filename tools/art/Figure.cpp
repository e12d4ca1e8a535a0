/*
 * Builds figures out of plain shapes on a tree of named bones and turns them into the YAML text of
 * a template. A function such as WriteHero makes a root Figure, hangs bones on it with Bone and
 * shapes on each bone with Add or AddPair, and ends with Write, which walks the tree from the root
 * down. Places are measured from the bone that a piece hangs on, so moving a bone moves what hangs
 * below it. The order of the calls decides only the order of the lines in the text.
 */
#include "tools/art/Figure.h"

#include "engine/data/Text.h"

namespace Radez::QV::Tools {
namespace {

// Written with as many digits as anybody can see.
std::string ToText(float value) {
  // Rounds to thousandths: 1.15385 becomes 1.154. A small negative number rounds to -0, and
  // mirroring a 0 gives -0 too; it equals 0, so the next line writes a plain 0 for it.
  const float rounded = std::round(value * 1000) / 1000;
  return Engine::Format("{0}", rounded == 0 ? 0.0f : rounded);
}
std::string ToText(vec3 value) { return '[' + ToText(value.x) + ", " + ToText(value.y) + ", " + ToText(value.z) + ']'; }
// The quotes belong to the text: after a blank, YAML takes a bare # for the start of a comment,
// and the colour would be lost. Alpha is not written.
std::string ToText(const Colour& colour) {
  std::string text = "\"#";
  for (const float channel : {colour.r, colour.g, colour.b}) {
    // Clamped before the rounding, so that the value stays within 0 to 255 and both digits within
    // the sixteen letters. 0.5 gives 127.5, rounded to 128, written "80".
    const int value = static_cast<int>(std::lround(std::clamp(channel, 0.0f, 1.0f) * 255));
    text += "0123456789abcdef"[value / 16];
    text += "0123456789abcdef"[value % 16];
  }
  return text + '"';
}

// Shared by the figures below. FromHex is dereferenced without a test, so each text here must be
// one that it can read.
const Colour leather = *Colour::FromHex("#5a3c33"), steel = *Colour::FromHex("#d5dfee"), gold = *Colour::FromHex("#f2c460"),
             figureInk = *Colour::FromHex("#2a1a33"), wood = *Colour::FromHex("#8a5f3f"), stone = *Colour::FromHex("#a9a4b8"),
             leaves = *Colour::FromHex("#5fae6a");

}  // namespace

// Gives back the new bone, not this one, so a chain of calls climbs down the tree. The reference
// stays good while more bones are added, because the vector moves only the pointers: WriteHero
// still uses hips after the spine and head have been hung.
Figure& Figure::Bone(std::string bone, vec3 place) { return *bones.emplace_back(std::make_unique<Figure>(std::move(bone), place)); }

// Gives back the same bone, so that several pieces can be chained on it. The turn is in degrees
// about x, y and z.
Figure& Figure::Add(const std::string& shape, const Colour& colour, vec3 place, vec3 size, vec3 turn) {
  pieces.push_back({shape, colour, place, size, turn});
  return *this;
}

// Takes the piece at positive x and mirrors it across the plane x = 0. That turns round the
// place's x and the turns about y and z, but not the one about x: a turn of {10, 30, 30} becomes
// {10, -30, -30}. The size stays as it is, so the shape itself must be alike on both sides.
Figure& Figure::AddPair(const std::string& shape, const Colour& colour, vec3 right, vec3 size, vec3 turn) {
  Add(shape, colour, right, size, turn);
  return Add(shape, colour, right * vec3(-1, 1, 1), size, turn * vec3(1, -1, -1));
}

// All bones and pieces go below one child called Body, which carries the scale. Names are put in
// without quotes, so they must be plain YAML words.
std::string Figure::Write(const std::string& original, float scale) const {
  // The top object keeps its own scale for the game.
  std::string text = "template: " + original + "\nname: " + name + "\nchildren:\n  - name: Body\n";
  if (scale != 1) text += "    scale: " + ToText(vec3(scale)) + '\n';
  // Six blanks, since the item of Body begins after two and its keys after four.
  return text + "    children:\n" + WriteChildren("      ");
}

// Writes the pieces of this bone and then its bones, each with all that hangs below it. A piece
// takes one line in braces, a bone a block whose keys stand two blanks further in than its dash
// and whose children stand four further in.
std::string Figure::WriteChildren(const std::string& indent) const {
  std::string text;
  for (const Piece& piece : pieces) {
    text += indent + "- {name: piece, position: " + ToText(piece.at) + ", scale: " + ToText(piece.size);
    // An unturned piece gets no rotation. Its mirrored twin has -0 in the turn, which equals 0 and
    // is left out as well.
    if (piece.turn != vec3(0)) text += ", rotation: " + ToText(piece.turn);
    text += ", components: [MeshRenderer: {shape: " + piece.shape + ", colour: " + ToText(piece.colour) + "}]}\n";
  }
  for (const auto& bone : bones) {
    text += indent + "- name: " + bone->name + '\n' + indent + "  position: " + ToText(bone->at) + '\n';
    // The inside is written first to see whether there is any: a bare point such as Efl_Top has
    // neither pieces nor bones and must not get a children key with nothing below it.
    if (const std::string inside = bone->WriteChildren(indent + "    "); !inside.empty()) text += indent + "  children:\n" + inside;
  }
  return text;
}

// --- Heroes ---

namespace {

// Three layers of hair are the same for everybody, and the style adds its own behind or on top of
// them, mostly in a darker shade. Short is those three layers alone. The fringe has no part in it.
void AddHair(Figure& head, const Looks& looks) {
  const Colour hair = looks.hair, shade = Darker(looks.hair, 0.2f);
  head.Add("Sphere", hair, {0, 0.27f, -0.05f}, {0.56f, 0.52f, 0.52f});
  head.Add("Sphere", Lighter(hair, 0.1f), {0, 0.4f, 0.1f}, {0.44f, 0.2f, 0.3f}, {20, 0, 0});
  head.AddPair("Capsule", hair, {0.2f, 0.24f, 0.12f}, {0.1f, 0.12f, 0.12f}, {0, 0, 12});
  switch (looks.hairStyle) {
    case Looks::Hair::Short: break;
    case Looks::Hair::Bob: head.Add("Sphere", shade, {0, 0.12f, -0.1f}, {0.58f, 0.44f, 0.44f}); break;
    case Looks::Hair::Long: head.Add("Capsule", shade, {0, -0.08f, -0.16f}, {0.5f, 0.34f, 0.26f}); break;
    case Looks::Hair::TwinTails: head.AddPair("Capsule", shade, {0.34f, 0.06f, -0.06f}, {0.16f, 0.24f, 0.16f}, {0, 0, 18}); break;
    case Looks::Hair::PonyTail: head.Add("Capsule", shade, {0, 0.1f, -0.36f}, {0.17f, 0.26f, 0.17f}, {-24, 0, 0}); break;
    case Looks::Hair::Spiky:
      // Five spikes in a fan: the middle one stands highest at 0.52, the outer ones at x = 0.26
      // either way, 0.12 lower and turned by 44 degrees away from the middle.
      for (int spike = -2; spike <= 2; ++spike) {
        const float side = static_cast<float>(spike);
        head.Add("Cone", hair, {side * 0.13f, 0.52f - std::abs(side) * 0.06f, -0.08f}, {0.16f, 0.26f, 0.16f}, {-14, 0, -side * 22});
      }
      break;
    case Looks::Hair::Bun: head.Add("Sphere", shade, {0, 0.54f, -0.12f}, vec3(0.24f)); break;
    case Looks::Hair::Curls:
      // Seven curls on an arc about the back of the head, from -2.7 to 2.7 radians with 0 at the
      // top. The fourth sits at 0 and is the highest, at 0.46; the gap is left at the neck. The
      // colours alternate, with the shade at both ends.
      for (int curl = 0; curl < 7; ++curl) {
        const float angle = static_cast<float>(curl) * 0.9f - 2.7f;
        head.Add("Sphere", curl % 2 ? hair : shade, {std::sin(angle) * 0.27f, 0.3f + std::cos(angle) * 0.16f, -0.14f}, vec3(0.22f));
      }
      break;
  }
}

// Places are measured from the Head bone, as in AddHair, and fit the head that WriteHero builds. A
// band and a circlet are the same ring here.
void AddOrnament(Figure& head, const Looks& looks) {
  switch (looks.ornament) {
    case Looks::Ornament::CatEars: head.AddPair("Cone", looks.hair, {0.17f, 0.53f, 0}, {0.15f, 0.2f, 0.1f}, {0, 0, -14}); break;
    case Looks::Ornament::Horns:
      head.AddPair("Cone", *Colour::FromHex("#efe4cc"), {0.2f, 0.52f, 0.04f}, {0.1f, 0.24f, 0.1f}, {0, 0, -34});
      break;
    case Looks::Ornament::Hat:
      head.Add("Cylinder", looks.costume, {0, 0.44f, 0}, {0.74f, 0.04f, 0.74f})
          .Add("Cone", looks.costume, {0, 0.66f, -0.03f}, {0.42f, 0.46f, 0.42f}, {-8, 0, 0});
      break;
    // Turned by 90 degrees and, for the twin, by -90, so that the two cones lie on their sides and
    // face each other like a bow.
    case Looks::Ornament::Ribbon: head.AddPair("Cone", looks.trim, {0.09f, 0.52f, 0.02f}, {0.14f, 0.16f, 0.08f}, {0, 0, 90}); break;
    case Looks::Ornament::Flower: head.Add("Sphere", looks.trim, {-0.24f, 0.42f, 0.1f}, {0.12f, 0.12f, 0.08f}); break;
    // One pair of bars runs above and one below the eyes, which WriteHero sets at a height of
    // 0.18. Moving the eyes means moving these too.
    case Looks::Ornament::Glasses:
      head.AddPair("Box", figureInk, {0.1f, 0.255f, 0.235f}, {0.14f, 0.016f, 0.03f})
          .AddPair("Box", figureInk, {0.1f, 0.11f, 0.24f}, {0.1f, 0.014f, 0.03f});
      break;
    case Looks::Ornament::Band:
    case Looks::Ornament::Circlet: head.Add("Cylinder", looks.trim, {0, 0.36f, -0.02f}, {0.55f, 0.05f, 0.53f}, {-12, 0, 0}); break;
    case Looks::Ornament::None: break;
  }
}

}  // namespace

std::string WriteHero(const std::string& name, const Looks& looks, float height) {
  // The height that the measures below add up to. Whoever changes them must change this as well,
  // since the whole body is scaled by height / ownHeight: a hero of 1.8 gets 1.154.
  constexpr float ownHeight = 1.56f;
  const Colour cloth = looks.costume, trim = looks.trim, skin = looks.skin, dark = Darker(looks.costume, 0.45f);
  Figure hero(name);
  hero.Bone("Efl_Shadow", vec3(0));
  hero.Bone("Efl_Center", {0, 0.75f, 0});
  hero.Bone("Efl_Top", {0, ownHeight + 0.1f, 0});
  // Spine and legs hang on the hips, head and arms on the spine, so a turn of the hips carries the
  // whole body. The three points above hang beside the hips and stay where they are; Efl_Mouth
  // hangs on the head and goes with it.
  Figure& hips = hero.Bone("Hips", {0, 0.6f, 0});
  hips.Add("Sphere", dark, vec3(0), {0.34f, 0.24f, 0.28f});
  if (looks.isWoman) hips.Add("Cone", cloth, {0, -0.02f, 0}, {0.56f, 0.42f, 0.52f});

  Figure& spine = hips.Bone("Spine", {0, 0.08f, 0});
  spine.Add("Capsule", cloth, {0, 0.15f, 0}, {looks.isWoman ? 0.3f : 0.36f, 0.18f, 0.26f});
  spine.Add("Cylinder", trim, {0, 0, 0}, {0.33f, 0.05f, 0.28f});
  spine.Add("Sphere", gold, {0, 0, 0.14f}, {0.08f, 0.08f, 0.04f});
  spine.Add("Cone", trim, {0, 0.27f, 0.02f}, {0.3f, 0.1f, 0.26f});
  spine.Add("Capsule", dark, {0, 0.02f, -0.17f}, {0.36f, 0.3f, 0.06f}, {8, 0, 0});  // a cape

  Figure& head = spine.Bone("Head", {0, 0.36f, 0});
  head.Add("Sphere", skin, {0, 0.2f, 0.02f}, {0.5f, 0.48f, 0.46f});
  // An eye is built in layers, each smaller and a little further forwards, at 0.232, 0.246 and
  // 0.256. In one plane the dark ground would swallow the iris and its glint.
  head.AddPair("Sphere", figureInk, {0.1f, 0.18f, 0.232f}, {0.075f, 0.12f, 0.04f});
  head.AddPair("Sphere", Lighter(looks.eyes, 0.2f), {0.1f, 0.165f, 0.246f}, {0.05f, 0.075f, 0.03f});
  head.AddPair("Sphere", Colour::White, {0.085f, 0.205f, 0.256f}, vec3(0.022f));
  head.AddPair("Sphere", *Colour::FromHex("#f7a6a0"), {0.165f, 0.1f, 0.205f}, {0.07f, 0.035f, 0.02f});
  head.Add("Sphere", *Colour::FromHex("#b5505a"), {0, 0.07f, 0.236f}, {0.05f, 0.018f, 0.02f});
  AddHair(head, looks);
  AddOrnament(head, looks);
  head.Bone("Efl_Mouth", {0, 0.07f, 0.26f});

  // A loop rather than AddPair, since that mirrors pieces only and each side needs bones with
  // names of their own. The right side is at positive x, and every x and turn about z takes the
  // sign of the side.
  for (const float side : {1.0f, -1.0f}) {
    const std::string word = side > 0 ? "Right" : "Left";
    Figure& arm = spine.Bone(word + "Arm", {side * 0.21f, 0.25f, 0});
    arm.Add("Sphere", trim, vec3(0), vec3(0.15f));
    arm.Add("Capsule", cloth, {side * 0.03f, -0.11f, 0}, {0.11f, 0.11f, 0.11f}, {0, 0, side * 12});
    Figure& hand = arm.Bone(word + "Hand", {side * 0.055f, -0.25f, 0});
    hand.Add("Sphere", skin, vec3(0), vec3(0.12f));
    // What WriteWeapon makes has its handle at the origin, so this point is where the hand holds
    // it.
    hand.Bone(word + "Weapon", {0, 0, 0.02f});
    Figure& leg = hips.Bone(word + "Leg", {side * 0.1f, -0.06f, 0});
    leg.Add("Capsule", looks.isWoman ? Lighter(skin, 0.1f) : dark, {0, -0.2f, 0}, {0.13f, 0.17f, 0.13f});
    leg.Add("Capsule", leather, {0, -0.38f, 0}, {0.15f, 0.11f, 0.15f});
    // The foot's middle comes to 0.6 - 0.06 - 0.48 = 0.06 above the ground, about half of its own
    // height. Hips and legs must be changed together, or the hero floats or sinks.
    leg.Add("Sphere", leather, {0, -0.48f, 0.05f}, {0.16f, 0.13f, 0.25f});
  }
  return hero.Write("figures/Hero", height / ownHeight);
}

// --- Enemies ---

std::string WriteMonster(const std::string& name, const Monster& monster, float height) {
  // Every kind gets the same points, hips, spine and head; the kind decides on the pieces, and
  // whether there are legs and arms at all. Here, bone is a colour.
  const Colour body = monster.body, belly = monster.belly, dark = Darker(monster.body, 0.35f), bone = *Colour::FromHex("#efe4cc");
  Figure figure(name);
  figure.Bone("Efl_Shadow", vec3(0));
  figure.Bone("Efl_Center", {0, 0.5f, 0});
  figure.Bone("Efl_Top", {0, 1.1f, 0});
  Figure& hips = figure.Bone("Hips", {0, 0.45f, 0});
  Figure& spine = hips.Bone("Spine", vec3(0));
  Figure& head = spine.Bone("Head", {0, 0.16f, 0.1f});
  head.Bone("Efl_Mouth", {0, 0, 0.4f});
  // Takes the place of the right eye, seen from the head, and mirrors it. The coloured ball is
  // smaller than the dark one and sits a fifth of the eye's size further forwards, so that a dark
  // rim is left around it.
  const auto addEyes = [&](vec3 right, float eye) {
    head.AddPair("Sphere", figureInk, right, vec3(eye, eye * 1.1f, eye * 0.6f));
    head.AddPair("Sphere", monster.eyes, right + vec3(0, 0, eye * 0.2f), vec3(eye * 0.66f, eye * 0.8f, eye * 0.4f));
  };
  // The leg's middle lies half its length below the hip joint, and the foot at its end. With the
  // beast's 0.28 the foot is at 0.45 - 0.12 - 0.28 = 0.05 above the ground, so a longer leg needs
  // higher hips. Kinds that do not call this have no leg bones.
  const auto addLegs = [&](float apart, float length, const Colour& colour) {
    for (const float side : {1.0f, -1.0f}) {
      Figure& leg = hips.Bone(side > 0 ? "RightLeg" : "LeftLeg", {side * apart, -0.12f, 0});
      leg.Add("Capsule", colour, {0, -length / 2, 0}, {0.16f, length / 2, 0.16f})
          .Add("Sphere", dark, {0, -length, 0.05f}, {0.2f, 0.12f, 0.26f});
    }
  };
  // A kind without a case here would be written with its bones but without a body.
  switch (monster.kind) {
    case Monster::Kind::Slime:
      spine.Add("Sphere", body, {0, -0.06f, 0}, {0.9f, 0.74f, 0.9f}).Add("Sphere", body, {0, -0.34f, 0}, {1.06f, 0.26f, 1.06f});
      spine.Add("Sphere", Lighter(body, 0.4f), {0, 0.36f, 0}, {0.3f, 0.3f, 0.3f});
      addEyes({0.17f, -0.14f, 0.3f}, 0.16f);
      break;
    case Monster::Kind::Beast:
      // Turned by 90 degrees about x, the capsule's length runs from front to back.
      spine.Add("Capsule", body, {0, 0, -0.1f}, {0.46f, 0.4f, 0.46f}, {90, 0, 0})
          .Add("Capsule", dark, {0, 0.12f, -0.6f}, {0.1f, 0.2f, 0.1f}, {-50, 0, 0});
      head.Add("Sphere", body, {0, 0.16f, 0.26f}, vec3(0.46f)).Add("Sphere", belly, {0, 0.08f, 0.46f}, {0.24f, 0.2f, 0.24f});
      head.Add("Sphere", figureInk, {0, 0.12f, 0.58f}, vec3(0.07f))
          .AddPair("Cone", dark, {0.14f, 0.42f, 0.22f}, {0.14f, 0.22f, 0.1f}, {0, 0, -14});
      addEyes({0.12f, 0.22f, 0.44f}, 0.09f);
      addLegs(0.16f, 0.28f, dark);
      break;
    case Monster::Kind::Bird:
      spine.Add("Sphere", body, {0, 0.04f, 0}, {0.56f, 0.66f, 0.56f}).Add("Sphere", belly, {0, -0.04f, 0.1f}, {0.42f, 0.46f, 0.42f});
      spine.AddPair("Sphere", dark, {0.4f, 0.06f, -0.08f}, {0.46f, 0.3f, 0.08f}, {0, 24, 34});
      head.Add("Sphere", body, {0, 0.24f, 0}, vec3(0.42f))
          .Add("Cone", *Colour::FromHex("#ffb13d"), {0, 0.2f, 0.28f}, {0.14f, 0.22f, 0.14f}, {90, 0, 0});
      head.Add("Cone", belly, {0, 0.52f, -0.04f}, {0.1f, 0.24f, 0.1f}, {-24, 0, 0});
      addEyes({0.11f, 0.28f, 0.16f}, 0.1f);
      addLegs(0.1f, 0.24f, *Colour::FromHex("#ffb13d"));
      break;
    case Monster::Kind::Golem:
      spine.Add("Box", body, {0, 0.12f, 0}, {0.7f, 0.56f, 0.46f})
          .Add("Box", monster.eyes, {0, 0.14f, 0.235f}, {0.16f, 0.16f, 0.02f}, {0, 0, 45});
      // The arms are bones of their own, so that they can be swung. No other kind has them.
      for (const float side : {1.0f, -1.0f}) {
        Figure& arm = spine.Bone(side > 0 ? "RightArm" : "LeftArm", {side * 0.46f, 0.3f, 0});
        arm.Add("Box", dark, {0, -0.2f, 0}, {0.22f, 0.44f, 0.24f}).Add("Box", belly, {0, -0.48f, 0.04f}, {0.28f, 0.22f, 0.3f});
      }
      head.Add("Box", belly, {0, 0.38f, -0.06f}, {0.34f, 0.28f, 0.32f});
      addEyes({0.08f, 0.4f, 0.1f}, 0.07f);
      addLegs(0.18f, 0.3f, dark);
      break;
    case Monster::Kind::Ghost:
      spine.Add("Capsule", Lighter(body, 0.4f), {0, 0.12f, 0}, {0.6f, 0.4f, 0.56f})
          .Add("Cone", Lighter(body, 0.25f), {0, -0.14f, 0}, {0.72f, 0.5f, 0.66f});
      spine.AddPair("Sphere", Lighter(body, 0.5f), {0.36f, 0.06f, 0.14f}, {0.16f, 0.16f, 0.26f});
      head.Add("Sphere", figureInk, {0, 0.04f, 0.18f}, {0.1f, 0.15f, 0.06f});
      addEyes({0.12f, 0.2f, 0.16f}, 0.13f);
      break;
    case Monster::Kind::Plant:
      spine.Add("Capsule", leaves, {0, -0.18f, 0}, {0.14f, 0.26f, 0.14f})
          .AddPair("Sphere", leaves, {0.24f, -0.26f, 0}, {0.36f, 0.06f, 0.18f}, {0, 0, 24});
      for (int petal = 0; petal < 7; ++petal) {
        // A seventh of the whole circle in radians, so the petals stand evenly about the middle at
        // 0.2. Another number of petals needs another step.
        const float angle = static_cast<float>(petal) * 0.8976f;
        head.Add("Sphere", body, {std::sin(angle) * 0.3f, 0.2f + std::cos(angle) * 0.3f, 0.02f}, {0.26f, 0.26f, 0.08f});
      }
      head.Add("Sphere", belly, {0, 0.2f, 0.06f}, {0.42f, 0.42f, 0.26f}).Add("Sphere", figureInk, {0, 0.1f, 0.17f}, {0.2f, 0.05f, 0.05f});
      addEyes({0.09f, 0.25f, 0.17f}, 0.08f);
      break;
    case Monster::Kind::Drake:
      spine.Add("Capsule", body, {0, 0.04f, -0.06f}, {0.5f, 0.34f, 0.5f}, {60, 0, 0})
          .Add("Sphere", belly, {0, 0, 0.14f}, {0.36f, 0.46f, 0.3f});
      spine.Add("Cone", dark, {0, -0.14f, -0.52f}, {0.22f, 0.6f, 0.22f}, {-100, 0, 0})
          .AddPair("Sphere", dark, {0.42f, 0.3f, -0.2f}, {0.6f, 0.36f, 0.05f}, {10, 30, 30});
      head.Add("Sphere", body, {0, 0.32f, 0.14f}, {0.38f, 0.36f, 0.42f}).Add("Sphere", body, {0, 0.26f, 0.34f}, {0.24f, 0.2f, 0.3f});
      head.AddPair("Cone", bone, {0.13f, 0.54f, 0.02f}, {0.08f, 0.26f, 0.08f}, {-30, 0, -16});
      addEyes({0.12f, 0.38f, 0.28f}, 0.09f);
      addLegs(0.18f, 0.3f, dark);
      break;
    case Monster::Kind::Imp:
      spine.Add("Capsule", body, {0, 0, 0}, {0.34f, 0.24f, 0.3f})
          .AddPair("Sphere", dark, {0.34f, 0.16f, -0.14f}, {0.44f, 0.34f, 0.04f}, {0, 30, 20});
      head.Add("Sphere", body, {0, 0.24f, 0}, vec3(0.48f)).AddPair("Cone", bone, {0.14f, 0.52f, 0.04f}, {0.09f, 0.22f, 0.09f}, {0, 0, -20});
      head.AddPair("Cone", body, {0.3f, 0.26f, -0.02f}, {0.12f, 0.26f, 0.05f}, {0, 0, -80});
      addEyes({0.11f, 0.26f, 0.2f}, 0.12f);
      addLegs(0.1f, 0.26f, dark);
      break;
  }
  // The measures above are for a height of about 1, so the height is the scale. It is kept at 0.2
  // or more: a row that says 0 would otherwise shrink the enemy to nothing.
  return figure.Write("figures/Enemy", std::max(height, 0.2f));
}

// --- Things ---

std::string WriteWeapon(const std::string& name, std::uint32_t type, std::uint32_t skinCode) {
  const Colour colour = ColourOf(skinCode), bright = Lighter(colour, 0.5f);
  Figure weapon(name);
  // The hand is at the origin, the blade lies forwards.
  switch (type) {
    case 2:
      // Sizes are given before the turn. After 90 degrees about x the second number is the length
      // forwards, which is how the shafts and barrels below are laid.
      weapon.Add("Capsule", wood, {0, 0, 0.24f}, {0.06f, 0.56f, 0.06f}, {90, 0, 0}).Add("Sphere", colour, {0, 0, 0.88f}, vec3(0.2f));
      weapon.Add("Cylinder", gold, {0, 0, 0.88f}, {0.32f, 0.03f, 0.32f}, {0, 0, 90});
      break;
    case 3:
      weapon.Add("Capsule", steel, {0, 0.06f, 0.22f}, {0.09f, 0.24f, 0.09f}, {90, 0, 0})
          .Add("Box", colour, {0, 0.06f, 0.06f}, {0.09f, 0.13f, 0.24f})
          .Add("Box", wood, {0, -0.04f, -0.02f}, {0.07f, 0.16f, 0.09f}, {16, 0, 0});
      break;
    case 4:
      weapon.Add("Sphere", colour, {0, 0, 0.04f}, {0.22f, 0.2f, 0.26f})
          .Add("Cylinder", gold, {0, 0, -0.08f}, {0.19f, 0.05f, 0.19f}, {90, 0, 0});
      break;
    case 5:
      weapon.Add("Capsule", wood, {0, 0, 0.3f}, {0.07f, 0.52f, 0.07f}, {90, 0, 0});
      weapon.Add("Cylinder", steel, {0, 0.12f, 0.74f}, {0.42f, 0.04f, 0.42f}, {0, 0, 90})
          .Add("Cylinder", colour, {0, 0.08f, 0.74f}, {0.22f, 0.07f, 0.22f}, {0, 0, 90});
      break;
    case 6:
      // The two limbs stand upright and lean back towards the string, which runs behind the hand
      // at z = -0.1.
      weapon.Add("Capsule", colour, {0, 0.24f, 0.02f}, {0.06f, 0.26f, 0.06f}, {-18, 0, 0})
          .Add("Capsule", colour, {0, -0.24f, 0.02f}, {0.06f, 0.26f, 0.06f}, {18, 0, 0});
      weapon.Add("Cylinder", bright, {0, 0, -0.1f}, {0.012f, 0.94f, 0.012f}).Add("Sphere", gold, vec3(0), {0.09f, 0.13f, 0.09f});
      break;
    case 8:
      weapon.Add("Capsule", wood, {0, 0, 0.3f}, {0.055f, 0.8f, 0.055f}, {90, 0, 0})
          .Add("Cone", bright, {0, 0, 1.2f}, {0.13f, 0.34f, 0.05f}, {90, 0, 0});
      break;
    case 9:
      weapon.Add("Cylinder", colour, {0, 0.08f, 0.3f}, {0.24f, 0.74f, 0.24f}, {90, 0, 0})
          .Add("Cylinder", steel, {0, 0.08f, 0.66f}, {0.3f, 0.08f, 0.3f}, {90, 0, 0});
      break;
    default:
      // Types without a case, such as 1 and 7, get this blade. The box needs no turn, as its
      // length is given along z; the tip is turned by 90 degrees, so its 0.12 is the length and
      // its 0.11 matches the blade's height.
      weapon.Add("Box", bright, {0, 0, 0.5f}, {0.03f, 0.11f, 0.74f}).Add("Cone", bright, {0, 0, 0.92f}, {0.03f, 0.12f, 0.11f}, {90, 0, 0});
      weapon.Add("Box", gold, {0, 0, 0.1f}, {0.05f, 0.28f, 0.05f})
          .Add("Capsule", leather, vec3(0), {0.05f, 0.08f, 0.05f}, {90, 0, 0})
          .Add("Sphere", colour, {0, 0, -0.1f}, vec3(0.08f));
  }
  return weapon.Write("figures/Weapon");
}

std::string WriteThing(const std::string& name, std::uint32_t code) {
  const Colour colour = ColourOf(code);
  Figure thing(name);
  // Two cones with their broad ends together, the lower one turned over, and a golden ring to
  // cover the seam.
  thing.Add("Cone", colour, {0, 0.36f, 0}, {0.26f, 0.24f, 0.26f})
      .Add("Cone", Darker(colour, 0.25f), {0, 0.14f, 0}, {0.26f, 0.22f, 0.26f}, {180, 0, 0});
  thing.Add("Cylinder", gold, {0, 0.25f, 0}, {0.28f, 0.03f, 0.28f});
  return thing.Write("figures/Thing");
}

std::string WriteTownPiece(const std::string& name, std::uint32_t type, std::uint32_t number) {
  // Everything that varies follows from the number, so a piece looks the same each time it is
  // written. The walls ask for a colour three numbers further on than the roof. The height is 1,
  // 1.3 or 1.6: number 7 leaves 1 and gets 1.3.
  const Colour colour = ColourOf(number, 0.5f, 0.9f), wall = Lighter(ColourOf(number + 3, 0.16f, 1), 0.2f);
  const float high = 1 + 0.3f * static_cast<float>(number % 3);
  Figure piece(name);
  if (type == 2) {
    // Odd numbers are trees, even ones basins of stone.
    if (number % 2)
      piece.Add("Capsule", wood, {0, 0.4f, 0}, {0.16f, 0.4f, 0.16f})
          .Add("Sphere", leaves, {0, 1.1f, 0}, vec3(0.9f))
          .Add("Sphere", colour, {0.24f, 1.3f, 0.2f}, vec3(0.5f));
    else
      piece.Add("Cylinder", stone, {0, 0.12f, 0}, {1.2f, 0.24f, 1.2f})
          .Add("Cylinder", stone, {0, 0.5f, 0}, {0.18f, 0.6f, 0.18f})
          .Add("Sphere", colour, {0, 0.86f, 0}, {0.5f, 0.24f, 0.5f});
    return piece.Write("figures/TownPiece");
  }
  if (type == 3) {
    piece.Add("Cylinder", stone, {0, 0.4f, 0}, {0.9f, 0.8f, 0.9f}).Add("Cylinder", colour, {0, 0.86f, 0}, {1.05f, 0.12f, 1.05f});
    piece.Add("Capsule", steel, {0.2f, 1.1f, 0}, {0.2f, 0.4f, 0.2f}).Add("Sphere", gold, {-0.2f, 1.06f, 0.1f}, vec3(0.3f));
    return piece.Write("figures/TownPiece");
  }
  // Any type but 2 and 3 ends here as a building. Its walls stand on the ground, as their middle
  // is at half their height, and the roof, windows and chimney are measured from that height and
  // rise with it.
  piece.Add("Box", stone, {0, 0.06f, 0}, {2.1f, 0.12f, 1.9f}).Add("Box", wall, {0, high / 2, 0}, {1.7f, high, 1.5f});
  // Half a slab reaches 0.65 * cos 38 = 0.51 inwards, just over the 0.5 by which each is set
  // aside, so the two meet at the ridge. A change of width or slope needs a new distance. The cone
  // fills the gables below them.
  piece.AddPair("Box", colour, {0.5f, high + 0.36f, 0}, {1.3f, 0.12f, 1.8f}, {0, 0, -38})
      .Add("Cone", wall, {0, high + 0.3f, 0}, {1.6f, 0.6f, 1.4f});
  piece.Add("Box", wood, {0, 0.34f, 0.75f}, {0.36f, 0.6f, 0.06f}).Add("Sphere", gold, {0.1f, 0.34f, 0.79f}, vec3(0.05f));
  piece.AddPair("Box", *Colour::FromHex("#bfe6ff"), {0.52f, high * 0.6f, 0.755f}, {0.3f, 0.3f, 0.04f});
  piece.Add("Box", stone, {0.5f, high + 0.7f, -0.3f}, {0.22f, 0.6f, 0.22f});
  return piece.Write("figures/TownPiece");
}

}  // namespace Radez::QV::Tools
