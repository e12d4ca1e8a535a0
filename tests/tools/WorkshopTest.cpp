// The pieces that models are built of, the descriptions of effects and tunes, and what an artist delivers in their place.
#include <gmock/gmock.h>

#include "engine/audio/CueSheet.h"
#include "engine/audio/Vorbis.h"
#include "engine/data/MessagePack.h"
#include "engine/data/content/Bundle.h"
#include "tests/support/TemporaryFolders.h"
#include "tools/Packer.h"
#include "tools/art/MeshBuilder.h"

namespace Radez::QV::Tools {
namespace {

using testing::HasSubstr;

// Each piece is held to its volume, summed from the signed volumes of the tetrahedra between its
// triangles and the origin. Triangles that face outwards add up to a positive whole, so a piece
// that the mirror turned inside out would come out negative.
TEST(MeshBuilder, EveryPieceIsClosedAndFacesOutwardsAlsoWhenMirrored) {
  struct Case {
    std::string_view what;
    MeshBuilder piece;
    float volume;
  };
  // The volumes are those of the smooth shapes. The ball of size 2 has a radius of 1, so 4/3 π =
  // 4.19; the capsule's height of 3 includes its round ends, which leaves a cylinder of height 1:
  // 4.19 + 3.14 = 7.33. The tube is 5 + 4.47 long with a radius of 0.1, and the plate is a square
  // of 4 less a notch of 1.
  const Case cases[] = {
      {"ball", MeshBuilder::Ball(vec3(2), 32), 4.19f},
      {"box", MeshBuilder::Box({1, 2, 3}), 6},
      {"rounded box", MeshBuilder::Box({1, 2, 3}, 0.05f), 6},
      {"cylinder", MeshBuilder::Cylinder(1, 2, 32), 6.28f},
      {"cone", MeshBuilder::Cone(1, 3, 32), 3.14f},
      {"capsule", MeshBuilder::Capsule(1, 3, 32), 7.33f},
      {"ring", MeshBuilder::Ring(2, 1, 48), 8.9f},
      {"tube", MeshBuilder::Tube({{{0, 0, 0}, 0.1f}, {{0, 0, 5}, 0.1f}, {{2, 0, 9}, 0.1f}}, 32), 0.297f},
      {"plate with a notch", MeshBuilder::Plate({{0, 0}, {2, 0}, {2, 2}, {1, 1}, {0, 2}}, 1), 3},
  };
  for (const auto& [what, piece, volume] : cases)
    for (const float mirror : {1.0f, -1.0f}) {
      // Away from the origin, a hole or a triangle that faces inwards spoils the sum.
      const Engine::MeshData mesh = MeshBuilder(piece).Scale({mirror, 1, 1}).Move(vec3(5)).Build();
      float sum = 0;
      for (std::size_t i = 0; i < mesh.triangles.size(); i += 3) {
        const auto &a = mesh.vertices[mesh.triangles[i]], &b = mesh.vertices[mesh.triangles[i + 1]],
                   &c = mesh.vertices[mesh.triangles[i + 2]];
        // As long as twice the triangle's area, so a sixth of its product with a corner is the
        // volume of the tetrahedron.
        const vec3 face = glm::cross(b.position - a.position, c.position - b.position);
        sum += glm::dot(face, a.position) / 6;
        // The normals that shade a triangle must lean to the side its winding faces. A triangle
        // without area gives 0 and fails as well.
        ASSERT_GT(glm::dot(face, a.normal + b.normal + c.normal), 0) << what;
      }
      // Flat facets fall short of a round surface: 32 sides fill 99.4 percent of a circle.
      EXPECT_NEAR(sum, volume, volume * 0.04f) << what;
    }
}

TEST(MeshBuilder, WhatNobodyCanSeeIsLeftOut) {
  const auto boxAt = [](vec3 place) { return MeshBuilder::Box(vec3(2)).Move(place); };
  // The boxes are 2 long and the first two stand 3 apart, which leaves a gap of 1 between them.
  MeshBuilder boxes = boxAt({0, 0, 0});
  boxes.Add(boxAt({0, 0, 3})).Add(boxAt({0, 0, 9}).UseMaterial(1));  // both behind the first, but one lets light through
  // Counting in sides keeps the expectations true however finely a box is divided.
  const int whole = boxAt({}).TriangleCount(), side = whole / 6;
  // The first box shows its near side and hides the second altogether. The third is hidden too,
  // but stays whole for its material's sake.
  EXPECT_EQ(MeshBuilder(boxes).KeepSeen({{{0, 0, -10}, 0}}).TriangleCount(), side + whole) << "from the front";
  // The higher eye adds the tops of both solid boxes and, over the edge of the first, the upper
  // part of the second's near side. A side that is partly hidden still counts in full.
  EXPECT_EQ(MeshBuilder(boxes).KeepSeen({{{0, 0, -10}, 0}, {{0, 6, -10}, 25}}).TriangleCount(), 4 * side + whole)
      << "and from above, also into the gap";

  const MeshBuilder small = MeshBuilder::Lathe({{1, 0}, {0.7f, 0.7f}, {0, 1}}, 8);
  MeshBuilder clouds = MeshBuilder(small).Scale(4);
  // The first small cloud reaches at most 1.41 + 1 = 2.41 from the middle, well inside the dome of
  // 4. The second covers 3 to 5 along x and so straddles the dome's edge.
  clouds.Add(MeshBuilder(small).Move({1, 0, 1})).Add(MeshBuilder(small).Move({4, 0, 0}));
  const int kept = clouds.CutOutDomes({{vec3(0), vec3(4)}}).TriangleCount();
  // The large cloud must survive a dome of its own size. With it whole, the bounds say that the
  // straddling cloud keeps more than half of its triangles, but not all.
  EXPECT_GT(kept, 2 * small.TriangleCount() - small.TriangleCount() / 2);
  EXPECT_LT(kept, 2 * small.TriangleCount()) << "one lies in the large cloud, and another reaches into it";
}

class Workshop : public testing::Test {
protected:
  void Write(const std::string& name, std::string_view text) const { Engine::WriteFile(content / name, text); }
  // What stops the packer, if anything.
  std::string Pack() const {
    // A mistake comes back as its text, so a test can compare it; an empty text means that all was
    // packed.
    try {
      Tools::Pack(content, packed, "1");
      return "";
    } catch (const std::exception& error) { return error.what(); }
  }
  template <class... Numbers>
  static std::string Raw(Numbers... numbers) {
    // The bytes as they lie in memory, one number after the other. The type of an argument sets
    // its width: 0.f, 2 and a uint32_t take four bytes each. glTF wants the low byte first, so
    // this counts on a little-endian machine.
    return (std::string(reinterpret_cast<const char*>(&numbers), sizeof numbers) + ...);
  }

  // Stands before the two paths, as members are made in this order and the paths ask for the data
  // folder at once.
  Engine::TemporaryFolders folders;
  const Path content = Engine::Folders::Data() / "content", packed = Engine::Folders::Data() / "packed";
};

TEST_F(Workshop, AnArtistsModelBecomesAMeshAndACutOneIsNamed) {
  std::string json =
      R"({"asset": {"version": "2.0"}, "scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0, "skin": 0}, {"name": "Hip"}, {"name": "Arm"}],
    "skins": [{"joints": [1, 2]}], "materials": [{"pbrMetallicRoughness": {"baseColorFactor": [1, 0, 0, 1]}}],
    "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "JOINTS_0": 1, "WEIGHTS_0": 2}, "material": 0}]}],
    "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
                  {"bufferView": 0, "byteOffset": 36, "componentType": 5121, "count": 3, "type": "VEC4"},
                  {"bufferView": 0, "byteOffset": 48, "componentType": 5121, "normalized": true, "count": 3, "type": "VEC4"}],
    "bufferViews": [{"buffer": 0, "byteLength": 60}], "buffers": [{"byteLength": 60}]})";
  // A chunk of a glb file has to end on a multiple of four bytes, and JSON is filled up with
  // spaces: 10 becomes 12.
  json.resize((json.size() + 3) / 4 * 4, ' ');
  // Low byte first, the joints read 0, 1, 0, 0 and the weights 51, 204, 0, 0 out of 255.
  const std::uint32_t joints = 0x0100, weights = 0xcc33;  // a fifth the hip, the rest the arm
  // Three positions take 36 bytes, then joints and weights 12 each, which gives the offsets 36 and
  // 48 and the length 60 in the JSON.
  const std::string numbers = Raw(0.f, 0.f, 0.f, 2.f, 0.f, 0.f, 0.f, 1.f, 0.f, joints, joints, joints, weights, weights, weights);
  const auto size = static_cast<std::uint32_t>(json.size());
  // The whole length is 12 bytes of file header, 8 ahead of each of the two chunks, the JSON and
  // 60 bytes of numbers: size + 88.
  const std::string glb = "glTF" + Raw(2, size + 88, size) + "JSON" + json + Raw(60, 0x004e4942) + numbers;
  Write("bundles/models/fin.glb", glb);
  ASSERT_EQ(Pack(), "");

  const auto mesh = Engine::ReadMesh(Engine::ReadBundle(Engine::ReadFile(packed / "bundles/models/fin.mesh")).assets.at(0).data);
  const auto corner = [&](int i) { return mesh.vertices.at(mesh.triangles.at(i)).position; };
  // The model's x is mirrored on the way in, which alone would turn this to (0, 0, -2). The
  // corners of the triangle must therefore change their order too.
  EXPECT_EQ(glm::cross(corner(1) - corner(0), corner(2) - corner(1)), vec3(0, 0, 2)) << "its front is still forwards";
  const Engine::MeshVertex& tip = mesh.vertices.at(1);
  EXPECT_EQ(tip.position, vec3(-2, 0, 0));
  EXPECT_EQ(tip.normal, vec3(0, 0, 1)) << "the file has none";
  EXPECT_EQ(tip.colour, Engine::Pack(Colour::Red));
  // The heavier bone comes first, whatever the order in the file: the arm with 204, then the hip
  // with its share of 51.
  EXPECT_EQ(mesh.bones.at(tip.bone).name + mesh.bones.at(tip.otherBone).name + std::to_string(tip.otherShare), "ArmHip51");

  Write("bundles/models/fin.glb", glb.substr(0, glb.size() - 20));
  EXPECT_THAT(Pack(), HasSubstr("models/fin.glb"));
}

TEST_F(Workshop, AnArtistsRecordingTakesThePlaceOfTheNotes) {
  // 20000 samples at 8000 a second make the 2.5 seconds expected below.
  const std::string ogg(Engine::AsText(Engine::PackVorbis(std::vector<float>(20000), 1, 8000)));
  // Bell has notes, but a recording in the folder named after the sheet goes before them. Horn
  // names its file itself, which is looked for beside the sheet.
  Write("sounds/town.yaml", "{type: SoundSheetDrawing, cues: [{name: Bell, voices: [notes: A5]}, {name: Horn, file: horn.ogg}]}");
  Write("sounds/town/Bell.ogg", ogg);
  Write("sounds/horn.ogg", ogg);
  ASSERT_EQ(Pack(), "");
  const auto bank = Engine::Unpack<Engine::CueBank>(Engine::ReadFile(packed / "resources/Sonneta/town.sheet.bytes"));
  for (const Engine::Cue& cue : {bank.Cues.at(0), bank.Cues.at(1)}) {
    EXPECT_EQ(Engine::AsText(cue.File), ogg);
    EXPECT_EQ(cue.Length, 2.5f);
  }
  Write("sounds/horn.ogg", ogg.substr(2));
  EXPECT_THAT(Pack(), HasSubstr("horn.ogg"));
  // horn.ogg is still cut here, so the stray name has to be told ahead of the broken recording.
  Write("sounds/town/Bel.ogg", ogg);
  EXPECT_THAT(Pack(), HasSubstr("Bel.ogg: expected the name of a cue"));
}

TEST_F(Workshop, ACutPictureStopsThePacker) {
  Bytes png = Engine::EncodePng({1, 1, {1, 2, 3, 4}});
  // The closing chunk of a PNG takes 12 bytes, so the cut also reaches into the one before it.
  png.resize(png.size() - 20);
  for (const char* file : {"bundles/icon.png", "resources/icon.png"}) {
    Write(file, Engine::AsText(png));
    EXPECT_THAT(Pack(), HasSubstr("icon.png: expected a whole PNG")) << file;
    // Left in place, the first picture would stop the second round too, and the message looked for
    // could not tell them apart.
    std::filesystem::remove(content / file);
  }
}

TEST_F(Workshop, AMistakeInASoundIsToldWithItsLine) {
  // Bars one and three hold four beats and the second only three, hence "bar 2".
  for (const auto& [cue, told] : std::map<std::string, std::string>{{"voices: [notes: C5/2 E5/2 | G5/3 | C5/4]", "bar 2"},
                                                                    {"voices: [notes: C5 H5]", "no note"},
                                                                    {"voices: [notes: C5/half]", "beats"},
                                                                    {"tempo: 0, voices: [notes: C5]", "tempo"},
                                                                    {"file: waltz.ogg", "no file"}}) {
    // Waltz stands on the fourth line, below a Bell that must not be blamed.
    Write("sounds/town.yaml", "type: SoundSheetDrawing\ncues:\n  - {name: Bell}\n  - {name: Waltz, " + cue + '}');
    EXPECT_THAT(Pack(), testing::AllOf(HasSubstr("sounds/town.yaml:4"), HasSubstr(told)));
  }
}

TEST_F(Workshop, AMistakeInAnEffectIsToldWithItsLine) {
  Write("effects/palettes.yaml", "gold: {main: '#ffd27a'}");
  // The first case has no mistake and must pack: it shows that the lines around the layer are in
  // order, so that the other cases fail for their layer alone.
  for (const auto& [layer, told] : std::map<std::string, std::string>{{"{mesh: dot, colour: main 50%}", ""},
                                                                      {"{mesh: teapot}", "mesh"},
                                                                      {"{colour: mane}", "colour"},
                                                                      {"{sign: teapot}", "symbol"},
                                                                      {"{material: Materials/China}", "material"},
                                                                      {"{template: battle/Teapot}", "templates"},
                                                                      {"{growth: hurry}", "course"},
                                                                      {"{sped: 3}", "sped"},
                                                                      {"{colour: []}", "a colour"},
                                                                      {"{facing: North}", "Camera"},
                                                                      {"{use: puff}", "uses itself"}}) {
    Write("effects/own.yaml", "puff:\n  bundle: ef_puff_*\n  length: 1\n  layers: [" + layer + "]");
    if (told.empty())
      EXPECT_EQ(Pack(), "");
    else
      EXPECT_THAT(Pack(), testing::AllOf(HasSubstr("effects/own.yaml:4"), HasSubstr(told)));
  }
}

}  // namespace
}  // namespace Radez::QV::Tools
