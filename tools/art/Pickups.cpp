#include "tools/art/Pickups.h"

#include "engine/data/Text.h"
#include "tools/art/MeshBuilder.h"

namespace Radez::QV::Tools {
namespace {

// Each lies about its middle, shows its face along z, and is about half a metre across.
struct PickupLook {
  std::string_view name;
  MeshBuilder (*shape)(const Colour& deep, const Colour& light);
  Colour deep, light;
};

constexpr Colour PickupColour(std::uint32_t rgb) {
  const auto part = [rgb](int shift) { return static_cast<float>(rgb >> shift & 255) / 255; };
  return {part(16), part(8), part(0), 1};
}

MeshBuilder CoinShape(const Colour& deep, const Colour& light) {
  MeshBuilder coin = MeshBuilder::Cylinder(0.24f, 0.07f, 14).Move({0, -0.035f, 0}).Turn({90, 0, 0}).Paint(deep, light);
  std::vector<vec2> star;
  for (int corner = 0; corner < 10; ++corner) {
    const float angle = glm::radians(36.0f * static_cast<float>(corner));
    star.push_back(vec2(std::sin(angle), std::cos(angle)) * (corner % 2 ? 0.075f : 0.16f));
  }
  return coin.Add(MeshBuilder::Plate(star, 0.11f).Paint(PickupColour(0xfffbe8)).Glow());
}

MeshBuilder CrystalShape(const Colour& deep, const Colour& light) {
  return MeshBuilder::Lathe({{0, -0.3f}, {0.17f, -0.08f}, {0.17f, 0.1f}, {0, 0.3f}}, 5).Flat().Paint(deep, light);
}

MeshBuilder JewelShape(const Colour& deep, const Colour& light) {
  return MeshBuilder::Lathe({{0, -0.25f}, {0.28f, 0.08f}, {0.17f, 0.22f}, {0, 0.22f}}, 6).Flat().Paint(deep, light);
}

MeshBuilder OrbShape(const Colour& deep, const Colour& light) {
  return MeshBuilder::Ball(vec3(0.42f), 10)
      .Paint(deep, light)
      .Add(MeshBuilder::Ring(0.3f, 0.03f, 14).Turn({25, 0, 20}).Paint(PickupColour(0xfffbe8)).Glow());
}

MeshBuilder CasketShape(const Colour& deep, const Colour& light) {
  const Colour band = PickupColour(0xfff0c0);
  MeshBuilder casket = MeshBuilder::Box({0.64f, 0.3f, 0.44f}, 0.04f).Move({0, -0.12f, 0}).Paint(deep);
  casket.Add(MeshBuilder::Box({0.68f, 0.24f, 0.48f}, 0.09f).Move({0, 0.14f, 0}).Paint(light));
  for (const float side : {-0.2f, 0.2f}) casket.Add(MeshBuilder::Box({0.07f, 0.56f, 0.5f}, 0.03f).Move({side, 0, 0}).Paint(band));
  return casket.Add(MeshBuilder::Box({0.12f, 0.14f, 0.54f}, 0.02f).Paint(band).Glow());
}

const PickupLook pickupLooks[] = {
    {"Coin", CoinShape, PickupColour(0xf09a24), PickupColour(0xffd95e)},
    {"Mana", CrystalShape, PickupColour(0x2f7fe8), PickupColour(0xb5ecff)},
    {"Jewel", JewelShape, PickupColour(0xe0409f), PickupColour(0xffc2ea)},
    {"GreenOrb", OrbShape, PickupColour(0x2fa560), PickupColour(0xb8f7c4)},
    {"RedOrb", OrbShape, PickupColour(0xd9452f), PickupColour(0xffbf9c)},
    {"VioletOrb", OrbShape, PickupColour(0x7a4fd6), PickupColour(0xdfc8ff)},
    {"BronzeCasket", CasketShape, PickupColour(0x8a5426), PickupColour(0xc98a55)},
    {"SilverCasket", CasketShape, PickupColour(0x7488a6), PickupColour(0xc8d8ea)},
    {"GoldCasket", CasketShape, PickupColour(0xd98a1c), PickupColour(0xffcc4a)},
    {"RainbowCasket", CasketShape, PickupColour(0xc45cf0), PickupColour(0x6ff0ea)},
};

constexpr std::string_view pickupInWorld = R"(
name: {0}
components: [PoolableEffect]
children:
  - {name: Look, layer: WorldEffect, position: [0, 0.3, 0], components: [{MeshRenderer: {mesh: {1}, sharedMaterials: [Materials/Figure]}}]}
)";
constexpr std::string_view pickupOnScreen = R"(
name: {0}OnScreen
components: [PoolableEffect]
children:
  - {template: parts/pickups/ScreenSparks}
  - {name: Look, scale: 76, components: [{MeshRenderer: {mesh: {1}, sharedMaterials: [Materials/Unlit]}}]}
)";

}  // namespace

void PlanPickups(BundleBuild& bundles) {
  for (const PickupLook& look : pickupLooks) {
    const std::string path = "parts/pickups/" + std::string(look.name), mesh = path + ".mesh";
    bundles.AddFile(mesh, Recipe(mesh), [&look] { return Engine::WriteMesh(look.shape(look.deep, look.light).Build()); });
    bundles.AddContent(path, Engine::Format(pickupInWorld, look.name, mesh));
    bundles.AddContent(path + "OnScreen", Engine::Format(pickupOnScreen, look.name, mesh));
  }
}

}  // namespace Radez::QV::Tools
