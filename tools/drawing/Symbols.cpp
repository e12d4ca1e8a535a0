#include "tools/drawing/Symbols.h"

#include <map>

#include "engine/data/Errors.h"

namespace Radez::QV::Tools {
namespace {

// --- Elements ---

Form Drop() {
  return Melt(Circle({0, -0.32f}, 0.62f), Polygon({{0, 0.96f}, {0.5f, 0.02f}, {-0.5f, 0.02f}}, 0.02f), 0.12f) -
         Arc({0, -0.32f}, 0.38f, 190, 250, 0.12f);
}
Form Flame() {
  return Polygon({{0.08f, 0.95f},
                  {0.1f, 0.55f},
                  {0.3f, 0.3f},
                  {0.42f, 0.42f},
                  {0.46f, 0.62f},
                  {0.66f, 0.2f},
                  {0.72f, -0.2f},
                  {0.6f, -0.6f},
                  {0.3f, -0.86f},
                  {0, -0.92f},
                  {-0.34f, -0.84f},
                  {-0.62f, -0.56f},
                  {-0.7f, -0.16f},
                  {-0.56f, 0.14f},
                  {-0.44f, 0.04f},
                  {-0.3f, 0.4f},
                  {-0.12f, 0.62f}},
                 0.04f) -
         Polygon({{0.02f, 0.06f}, {0.26f, -0.24f}, {0.28f, -0.52f}, {0.02f, -0.7f}, {-0.24f, -0.52f}, {-0.22f, -0.22f}}, 0.02f);
}
Form Leaf() {
  const Form blade = Circle({-0.5f, 0.1f}, 1.02f) & Circle({0.5f, -0.1f}, 1.02f);
  return (Turned(blade, 38) - Line({-0.44f, -0.5f}, {0.36f, 0.5f}, 0.07f)) | Line({-0.8f, -0.86f}, {-0.46f, -0.5f}, 0.13f);
}
Form Bolt() { return Polygon({{0.28f, 0.95f}, {-0.56f, -0.08f}, {-0.06f, -0.08f}, {-0.28f, -0.95f}, {0.58f, 0.2f}, {0.08f, 0.2f}}, 0.03f); }
Form Moon() { return Circle({0, 0}, 0.88f) - Circle({0.42f, 0.24f}, 0.72f); }
Form Orb() { return Hollow(Circle({0, 0}, 0.82f), 0.2f) | Circle({0, 0}, 0.32f); }
Form Sun() {
  Form all = Circle({0, 0}, 0.46f);
  for (int ray = 0; ray < 8; ++ray) all = all | Turned(Line({0, 0.66f}, {0, 0.88f}, 0.16f), ray * 45.0f);
  return all;
}

// --- Arms ---

Form Sword() {
  return Turned(Polygon({{0, 0.98f}, {0.2f, 0.7f}, {0.2f, -0.34f}, {-0.2f, -0.34f}, {-0.2f, 0.7f}}, 0.02f) |
                    Box({0, -0.42f}, {0.5f, 0.11f}, 0.08f) | Box({0, -0.7f}, {0.11f, 0.24f}, 0.05f) | Circle({0, -0.92f}, 0.15f),
                40) -
         Turned(Line({0, 0.5f}, {0, -0.24f}, 0.05f), 40);
}
Form Swords() {
  const Form sword = Scaled(Sword(), 0.96f);
  const Form other = [sword](vec2 point) { return sword({-point.x, point.y}); };
  return (sword - Grown(other, 0.06f)) | other;
}
Form Staff() {
  return Turned(Box({0, -0.3f}, {0.1f, 0.68f}, 0.06f) | Circle({0, 0.56f}, 0.2f) | Arc({0, 0.56f}, 0.4f, -140, 140, 0.15f), 35);
}
Form Gun() {
  return Moved(Turned(Box({0.12f, 0.2f}, {0.78f, 0.17f}, 0.06f) | Box({0.86f, 0.3f}, {0.05f, 0.12f}, 0.02f) |
                          Polygon({{-0.62f, 0.2f}, {-0.2f, 0.2f}, {-0.34f, -0.7f}, {-0.78f, -0.7f}}, 0.05f) |
                          Hollow(Circle({0, -0.08f}, 0.2f), 0.07f),
                      -12),
               {0, 0.12f});
}
Form Fist() {
  Form fist = Box({0, -0.02f}, {0.62f, 0.5f}, 0.2f) | Box({0, -0.74f}, {0.4f, 0.18f}, 0.08f);
  for (const float x : {-0.31f, 0.0f, 0.31f}) fist = fist - Line({x, 0.1f}, {x, 0.46f}, 0.06f);
  return fist - Line({-0.6f, 0.02f}, {0.3f, 0.02f}, 0.06f);
}
Form Axe() {
  const Form blade = (Circle({0.3f, 0.36f}, 0.66f) - Circle({0.16f, 1.16f}, 0.5f)) - Circle({0.16f, -0.44f}, 0.5f);
  return Turned(Box({-0.1f, -0.06f}, {0.11f, 0.92f}, 0.06f) | (blade & Box({0.6f, 0.36f}, {0.64f, 0.7f})), 16);
}
Form Bow() {
  return Turned(Arc({-0.36f, 0}, 0.9f, 18, 162, 0.2f) | Line({-0.08f, 0.84f}, {-0.08f, -0.84f}, 0.07f) |
                    Line({-0.72f, 0}, {0.7f, 0}, 0.11f) | Polygon({{0.98f, 0}, {0.62f, 0.22f}, {0.62f, -0.22f}}, 0.02f),
                -35);
}
Form Spear() {
  return Turned(Box({0, -0.24f}, {0.09f, 0.74f}, 0.04f) | Polygon({{0, 1}, {0.27f, 0.54f}, {0, 0.3f}, {-0.27f, 0.54f}}, 0.02f) |
                    Line({-0.26f, 0.2f}, {0.26f, 0.2f}, 0.13f),
                38);
}
Form Cannon() {
  return Turned(Box({0.1f, 0.12f}, {0.8f, 0.26f}, 0.08f) | Box({0.84f, 0.12f}, {0.08f, 0.36f}, 0.05f), -24) |
         Circle({-0.2f, -0.44f}, 0.34f);
}
Form Shield() {
  return Polygon({{0, 0.92f},
                  {0.36f, 0.78f},
                  {0.74f, 0.7f},
                  {0.72f, 0.02f},
                  {0.5f, -0.48f},
                  {0, -0.92f},
                  {-0.5f, -0.48f},
                  {-0.72f, 0.02f},
                  {-0.74f, 0.7f},
                  {-0.36f, 0.78f}},
                 0.03f);
}
Form Ring() {
  return Hollow(Circle({0, -0.24f}, 0.64f), 0.18f) |
         Polygon({{-0.3f, 0.72f}, {0.3f, 0.72f}, {0.44f, 0.5f}, {0, 0.14f}, {-0.44f, 0.5f}}, 0.03f);
}

// --- Ranks and marks ---

Form Crown() {
  return Polygon({{-0.84f, 0.52f}, {-0.4f, 0.12f}, {0, 0.76f}, {0.4f, 0.12f}, {0.84f, 0.52f}, {0.66f, -0.5f}, {-0.66f, -0.5f}}, 0.05f) |
         Box({0, -0.68f}, {0.68f, 0.07f}, 0.04f) | Circle({0, 0.82f}, 0.1f) | Mirrored(Circle({0.86f, 0.58f}, 0.1f));
}
Form Skull() {
  return (Melt(Circle({0, 0.16f}, 0.72f), Box({0, -0.5f}, {0.36f, 0.34f}, 0.1f), 0.2f) - Mirrored(Circle({0.3f, 0.06f}, 0.2f))) -
         Polygon({{0, -0.1f}, {0.1f, -0.3f}, {-0.1f, -0.3f}}, 0.01f) - Mirrored(Line({0.12f, -0.6f}, {0.12f, -0.9f}, 0.06f));
}
Form Horns() {
  return Melt(Circle({0, -0.2f}, 0.54f), Mirrored(Polygon({{0.3f, 0.16f}, {0.56f, 0.84f}, {0.72f, 0.2f}, {0.54f, -0.2f}}, 0.04f)), 0.08f) -
         Mirrored(Turned(Ellipse({0.26f, -0.14f}, {0.16f, 0.08f}), 14));
}
Form Key() {
  return Turned(Hollow(Circle({0, 0.5f}, 0.4f), 0.16f) | Box({0, -0.34f}, {0.08f, 0.52f}, 0.03f) |
                    Box({0.18f, -0.74f}, {0.18f, 0.08f}, 0.02f) | Box({0.14f, -0.48f}, {0.14f, 0.07f}, 0.02f),
                30);
}
Form Lock() {
  return (Box({0, -0.3f}, {0.6f, 0.46f}, 0.12f) | (Hollow(Box({0, 0.26f}, {0.42f, 0.54f}, 0.4f), 0.16f) & Box({0, 0.6f}, {1, 0.6f}))) -
         (Circle({0, -0.2f}, 0.12f) | Box({0, -0.4f}, {0.05f, 0.16f}, 0.02f));
}
Form Heart() {
  return Melt(Mirrored(Circle({0.38f, 0.3f}, 0.42f)), Polygon({{-0.72f, 0.08f}, {0, 0.4f}, {0.72f, 0.08f}, {0, -0.82f}}, 0.04f), 0.1f);
}
Form Check() { return Line({-0.62f, 0}, {-0.18f, -0.46f}, 0.24f) | Line({-0.18f, -0.46f}, {0.66f, 0.5f}, 0.24f); }
Form Cross() { return Line({-0.56f, -0.56f}, {0.56f, 0.56f}, 0.24f) | Line({-0.56f, 0.56f}, {0.56f, -0.56f}, 0.24f); }
Form Arrow() {
  return Polygon({{0, 0.8f}, {0.74f, -0.02f}, {0.3f, -0.02f}, {0.3f, -0.76f}, {-0.3f, -0.76f}, {-0.3f, -0.02f}, {-0.74f, -0.02f}}, 0.06f);
}
Form Exclamation() { return Polygon({{-0.18f, 0.9f}, {0.18f, 0.9f}, {0.1f, -0.3f}, {-0.1f, -0.3f}}, 0.04f) | Circle({0, -0.7f}, 0.17f); }
Form Speech() {
  return (Box({0, 0.14f}, {0.86f, 0.56f}, 0.26f) | Polygon({{-0.34f, -0.3f}, {0.1f, -0.3f}, {-0.4f, -0.84f}}, 0.02f)) -
         (Circle({0, 0.14f}, 0.09f) | Mirrored(Circle({0.34f, 0.14f}, 0.09f)));
}
Form Person() { return Circle({0, 0.42f}, 0.36f) | (Ellipse({0, -0.86f}, {0.72f, 0.76f}) & Box({0, -0.3f}, {1, 0.54f}, 0.1f)); }
Form People() { return Mirrored(Moved(Scaled(Person(), 0.78f), {0.44f, 0})); }

// --- Goods ---

Form Coin() { return Circle({0, 0}, 0.9f) - Hollow(Circle({0, 0}, 0.7f), 0.07f) - Star({0, 0}, 0.46f, 4, 0.4f); }
Form Crystal() {
  return Polygon({{0, 0.96f}, {0.5f, 0.4f}, {0.5f, -0.4f}, {0, -0.96f}, {-0.5f, -0.4f}, {-0.5f, 0.4f}}, 0.02f) -
         (Line({-0.44f, 0.32f}, {0, 0.1f}, 0.05f) | Line({0.44f, 0.32f}, {0, 0.1f}, 0.05f) | Line({0, 0.1f}, {0, -0.8f}, 0.05f));
}
Form Jewel() {
  return Polygon({{-0.5f, 0.62f}, {0.5f, 0.62f}, {0.9f, 0.16f}, {0, -0.8f}, {-0.9f, 0.16f}}, 0.03f) -
         (Line({-0.8f, 0.16f}, {0.8f, 0.16f}, 0.05f) | Mirrored(Line({0.34f, 0.16f}, {0, -0.66f}, 0.05f)) |
          Mirrored(Line({0.34f, 0.16f}, {0.2f, 0.56f}, 0.05f)));
}
Form Ticket() {
  return Turned((Box({0, 0}, {0.9f, 0.5f}, 0.08f) - Mirrored(Circle({0.9f, 0}, 0.18f))) - Hollow(Box({0, 0}, {0.6f, 0.34f}, 0.04f), 0.05f),
                -18);
}
Form Potion() {
  return (Circle({0, -0.26f}, 0.62f) | Box({0, 0.5f}, {0.2f, 0.34f}, 0.04f) | Box({0, 0.84f}, {0.32f, 0.08f}, 0.04f)) -
         (Circle({-0.24f, -0.1f}, 0.1f) | Circle({0.16f, -0.36f}, 0.07f));
}
Form Book() { return (Box({0, 0}, {0.68f, 0.84f}, 0.08f) - Line({-0.42f, -0.8f}, {-0.42f, 0.8f}, 0.06f)) - Star({0.14f, 0.14f}, 0.34f, 5); }
Form Scroll() {
  return (Box({0, 0}, {0.5f, 0.7f}, 0.04f) | Box({0, 0.72f}, {0.72f, 0.14f}, 0.13f) | Box({0, -0.72f}, {0.72f, 0.14f}, 0.13f)) -
         (Line({-0.28f, 0.26f}, {0.28f, 0.26f}, 0.07f) | Line({-0.28f, 0}, {0.28f, 0}, 0.07f) |
          Line({-0.28f, -0.26f}, {0.1f, -0.26f}, 0.07f));
}
Form Bag() {
  return Melt(Circle({0, -0.3f}, 0.62f), Polygon({{-0.36f, 0.7f}, {0.36f, 0.7f}, {0.2f, 0.2f}, {-0.2f, 0.2f}}, 0.06f), 0.16f) -
         Line({-0.34f, 0.3f}, {0.34f, 0.3f}, 0.08f);
}
Form Chest() {
  return ((Box({0, -0.22f}, {0.84f, 0.5f}, 0.08f) | (Ellipse({0, 0.2f}, {0.84f, 0.56f}) & Box({0, 0.5f}, {1, 0.3f}))) -
          Line({-0.84f, 0.2f}, {0.84f, 0.2f}, 0.07f)) -
         Hollow(Box({0, 0.08f}, {0.18f, 0.2f}, 0.05f), 0.07f);
}
Form Ore() {
  return Polygon({{-0.2f, 0.74f}, {0.42f, 0.62f}, {0.84f, 0.06f}, {0.6f, -0.62f}, {-0.3f, -0.72f}, {-0.86f, -0.24f}, {-0.66f, 0.42f}},
                 0.04f) -
         (Line({-0.2f, 0.7f}, {0.04f, 0.02f}, 0.05f) | Line({0.04f, 0.02f}, {0.8f, 0.06f}, 0.05f) |
          Line({0.04f, 0.02f}, {-0.3f, -0.7f}, 0.05f));
}
Form Feather() {
  return (Turned(Circle({-0.62f, 0.1f}, 1) & Circle({0.62f, 0.1f}, 1), 34) - Line({-0.5f, -0.7f}, {0.4f, 0.6f}, 0.05f)) |
         Line({-0.78f, -0.9f}, {-0.36f, -0.5f}, 0.09f);
}
Form Meat() {
  return Turned(Ellipse({0, 0.26f}, {0.56f, 0.62f}) | Box({0, -0.56f}, {0.1f, 0.34f}, 0.03f) | Mirrored(Circle({0.12f, -0.86f}, 0.13f)),
                38);
}
Form Berries() {
  const Form front = Circle({0, -0.46f}, 0.44f) - Circle({-0.16f, -0.32f}, 0.08f);
  const Form behind = Mirrored(Circle({0.44f, 0.08f}, 0.41f)) - Circle({0, -0.46f}, 0.51f);
  return front | behind | Line({0, 0.3f}, {-0.08f, 0.86f}, 0.11f) | Moved(Turned(Ellipse({0, 0}, {0.3f, 0.13f}), -20), {0.3f, 0.76f});
}
Form Pie() {
  Form crust = Ellipse({0, -0.1f}, {0.86f, 0.56f}) & Box({0, 0.4f}, {1, 0.5f});
  for (const float x : {-0.74f, -0.37f, 0.0f, 0.37f, 0.74f}) crust = crust | Circle({x, -0.1f}, 0.2f);
  const Form slits = Line({0, 0.3f}, {0, 0.12f}, 0.08f) | Mirrored(Line({0.3f, 0.26f}, {0.38f, 0.1f}, 0.08f));
  const Form dish = Polygon({{-0.8f, -0.2f}, {0.8f, -0.2f}, {0.6f, -0.7f}, {-0.6f, -0.7f}}, 0.04f);
  return (crust - slits) | (dish - Grown(crust, 0.06f)) | Mirrored(Line({0.2f, 0.64f}, {0.26f, 0.88f}, 0.1f));
}

// --- Places ---

Form House() {
  return (Polygon({{0, 0.84f}, {0.92f, 0.1f}, {-0.92f, 0.1f}}, 0.05f) | Box({0, -0.36f}, {0.62f, 0.5f}, 0.04f)) -
         Box({0, -0.54f}, {0.16f, 0.32f}, 0.04f);
}
Form Tree() {
  return Melt(Circle({0, 0.42f}, 0.44f), Mirrored(Circle({0.4f, 0.06f}, 0.4f)), 0.1f) |
         Polygon({{-0.1f, 0}, {0.1f, 0}, {0.2f, -0.9f}, {-0.2f, -0.9f}}, 0.02f);
}
Form Fountain() {
  return Box({0, -0.72f}, {0.8f, 0.16f}, 0.08f) | Box({0, -0.3f}, {0.1f, 0.36f}, 0.02f) | Box({0, -0.02f}, {0.44f, 0.08f}, 0.06f) |
         Mirrored(Arc({0.32f, 0.16f}, 0.32f, -90, 60, 0.1f)) | Line({0, 0.1f}, {0, 0.66f}, 0.1f);
}
Form Gear() {
  Form all = Circle({0, 0}, 0.62f);
  for (int tooth = 0; tooth < 8; ++tooth) all = all | Turned(Box({0, 0.7f}, {0.14f, 0.18f}, 0.04f), tooth * 45.0f);
  return all - Circle({0, 0}, 0.28f);
}

using Maker = Form (*)();
const std::map<std::string, Maker, std::less<>> symbols{
    {"circle",
     [] {
       return Circle({0, 0}, 0.9f);
     }},
    {"box",
     [] {
       return Box({0, 0}, {0.86f, 0.86f}, 0.16f);
     }},
    {"diamond",
     [] {
       return Polygon({{0, 0.95f}, {0.7f, 0}, {0, -0.95f}, {-0.7f, 0}}, 0.03f);
     }},
    {"triangle",
     [] {
       return Polygon({{0, 0.8f}, {0.84f, -0.66f}, {-0.84f, -0.66f}}, 0.06f);
     }},
    {"star",
     [] {
       return Star({0, -0.04f}, 0.94f, 5, 0.48f, 0.03f);
     }},
    {"spark",
     [] {
       return Star({0, 0}, 1, 4, 0.3f);
     }},
    {"ringlet",
     [] {
       return Hollow(Circle({0, 0}, 0.86f), 0.22f);
     }},
    {"flame", Flame},
    {"drop", Drop},
    {"leaf", Leaf},
    {"bolt", Bolt},
    {"moon", Moon},
    {"orb", Orb},
    {"sun", Sun},
    {"sword", Sword},
    {"swords", Swords},
    {"staff", Staff},
    {"gun", Gun},
    {"fist", Fist},
    {"axe", Axe},
    {"bow", Bow},
    {"spear", Spear},
    {"cannon", Cannon},
    {"shield", Shield},
    {"ring", Ring},
    {"crown", Crown},
    {"skull", Skull},
    {"horns", Horns},
    {"key", Key},
    {"lock", Lock},
    {"heart", Heart},
    {"check", Check},
    {"cross", Cross},
    {"arrow", Arrow},
    {"exclamation", Exclamation},
    {"speech", Speech},
    {"person", Person},
    {"people", People},
    {"coin", Coin},
    {"crystal", Crystal},
    {"jewel", Jewel},
    {"ticket", Ticket},
    {"potion", Potion},
    {"book", Book},
    {"scroll", Scroll},
    {"bag", Bag},
    {"chest", Chest},
    {"ore", Ore},
    {"feather", Feather},
    {"meat", Meat},
    {"berries", Berries},
    {"pie", Pie},
    {"house", House},
    {"tree", Tree},
    {"fountain", Fountain},
    {"gear", Gear},
};

}  // namespace

bool IsSymbol(const std::string& name) { return symbols.contains(name); }

Form Symbol(const std::string& name) {
  const auto found = symbols.find(name);
  if (found == symbols.end()) throw Engine::NotFoundError(name, "there is no such symbol");
  return found->second();
}

}  // namespace Radez::QV::Tools
