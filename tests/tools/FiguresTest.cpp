/*
 * Writes small yaml and glTF files into a content folder of its own, reads them back through
 * FigureBook and ReadMotionSets, and checks the meshes, tracks and clips that come out as well as
 * the wording of the errors. The fixture's helpers read the files anew at each call, so a test
 * writes first and calls afterwards, and may rewrite a file and call again. Binary glTF files are
 * put together by hand from a JSON text and raw numbers, so the offsets in the one must agree with
 * the order of the other. The tests named TheGamesFigures read the game's own content instead and
 * measure where the bones stand in a pose or over a run.
 */
#include <gmock/gmock.h>

#include "tests/support/TemporaryFolders.h"
#include "tools/art/figures/Sculptor.h"
#include "tools/art/figures/Snapshot.h"
#include "tools/art/motions/ClipWriter.h"

namespace Radez::QV::Tools::Figures {
namespace {

using testing::HasSubstr;

// Copies the bytes as they lie in memory. An array is taken by reference and keeps its size, so
// Raw(numbers) gives the whole array and not a pointer; Raw(2) gives the four bytes of an int.
std::string Raw(const auto& value) { return {reinterpret_cast<const char*>(&value), sizeof value}; }

// The JSON is filled up with spaces to a multiple of four bytes, so 5 bytes become 8, because glTF
// wants its chunks aligned. The buffer is not filled up, so callers must bring a multiple of four
// themselves. The 28 in the total size is the header of 12 bytes and the two chunk headers of 8
// bytes each.
std::string Glb(std::string json, const std::string& buffer) {
  json.resize((json.size() + 3) / 4 * 4, ' ');
  const auto sizeOf = [](std::size_t size) { return Raw(static_cast<std::uint32_t>(size)); };
  return "glTF" + Raw(2) + sizeOf(28 + json.size() + buffer.size()) + sizeOf(json.size()) + "JSON" + json + sizeOf(buffer.size()) +
         Raw(0x004e4942) + buffer;
}

class Atelier : public testing::Test {
protected:
  // Only the right arm is written down, yet tests below expect a LeftArm as well, which the rig
  // has to get by mirroring.
  Atelier() { Write("rigs/stick.yaml", "bones: {Root: {}, RightArm: {on: Root, at: [1, 1, 0]}}"); }

  void Write(const std::string& name, std::string_view text) const { Engine::WriteFile(content / "art" / name, text); }
  // The book and its rigs last only until the end of this statement, so the returned figure must
  // stand on its own.
  Figure Doll() const { return FigureBook(content, Rigs(content)).Find("person", 1, 0); }
  // The set goes by the name of its file, moves.yaml. The function passed in knows the single
  // effect slash, which is what makes slosh a mistake in the tests.
  MotionSet Moves() const {
    return ReadMotionSets(content, Rigs(content), [](std::string_view effect) { return effect == "slash"; }).at("moves");
  }
  // Gives the message of a FormatError, or an empty text if reading went well, which then fails
  // any HasSubstr that looks for words. Other exceptions are not caught here and fail the test by
  // themselves.
  static std::string MistakeOf(const std::function<void()>& read) {
    try {
      read();
      return "";
    } catch (const Engine::FormatError& error) { return error.what(); }
  }

  // Must stay above content: members are initialised in the order of their declaration, and
  // content asks for the data folder as it is made.
  Engine::TemporaryFolders folders;
  const Path content = Engine::Folders::Data() / "content";
};

TEST_F(Atelier, AMistakeIsToldWithItsFileAndLine) {
  // The doll uses the piece wig, which is defined in hair.yaml. So a mistake has to be told with
  // the file and line of the piece, not with those of the doll that asked for it.
  Write("figures/doll.yaml", "Doll: {person: 1, rig: stick, colours: {hair: '#804020'}, shapes: [wig]}");
  // Each broken shape is paired with words its message must contain. The plate, for example, goes
  // from (0, 0) to (1, 1) and from (1, 0) to (0, 1), and these two edges cross in the middle.
  for (const auto& [shape, told] :
       std::map<std::string, std::string>{{"{ball: 0, colour: hare}", "a colour"},
                                          {"{ball: 0, colour: hair-x}", "a colour"},
                                          {"{ball: 0, colour: hair, bone: Nose}", "a bone of the rig stick"},
                                          {"{ball: 0, color: hair}", "no color here"},
                                          {"{tube: [[0, 0, 0, 1], [0, 1, 0]], colour: hair}", "4 numbers"},
                                          {"{plate: [[0, 0], [1, 1], [1, 0], [0, 1]], colour: hair}", "crosses itself"},
                                          {"hat", "a piece"},
                                          {"wig", "uses itself"}}) {
    Write("figures/hair.yaml", "wig:\n  - " + shape);
    EXPECT_THAT(MistakeOf([&] { Doll(); }), testing::AllOf(HasSubstr("art/figures/hair.yaml:2"), HasSubstr(told)));
  }
  for (const auto& [clip, told] :
       std::map<std::string, std::string>{{"{rows: [[0], [1, bow]]}", "no pose bow"},
                                          {"{rows: [[0], [1, {Nose: 1}]]}", "has no Nose"},
                                          {"{rows: [[0], [1], [1]]}", "later than"},
                                          {"{rows: [[0], [1]], events: [{at: 2, do: Recovery}]}", "over after 1 s"},
                                          {"{rows: [[0], [1]], events: [do: Recover]}", "a behaviour"},
                                          {"{rows: [[0], [1]], events: [{effect: slash, with: {Duration: 1}}]}", "goes with fields"},
                                          {"{rows: [[0], [1]], events: [effect: slosh]}", "an effect"},
                                          {"{rows: [[0], [1]], events: [sound: weapon/SE_swung]}", "a sheet and its cue"},
                                          {"{rows: [[0], [1]], events: [sound: voice/003]}", "a sheet and its cue"},
                                          {"{rows: [[0], [1]], events: [call: ShowVictory]}", "the method"},
                                          {"{rows: [[0], [1000]]}", "at most 60 s"},
                                          {"{like: wave}", "made of itself"}}) {
    Write("motions/moves.yaml", "rig: stick\nclips:\n  wave: " + clip);
    EXPECT_THAT(MistakeOf([&] { Moves(); }), testing::AllOf(HasSubstr("art/motions/moves.yaml:3"), HasSubstr(told)));
  }
  Write("motions/moves.yaml", "rig: stick\ntempo: {wave: 0.0001}\nclips: {wave: {rows: [[0], [1]]}}");
  EXPECT_THAT(MistakeOf([&] { Moves(); }), HasSubstr("moves.yaml:2: expected a speed"));
}

TEST_F(Atelier, WhatNobodyAsksForIsCheckedToo) {
  // Nothing is looked up with Find here, so whatever is found wrong comes from CheckTheRest alone.
  const auto check = [&] {
    const Rigs rigs(content);
    FigureBook(content, rigs).CheckTheRest();
  };
  Write("figures/doll.yaml", "Doll:\n  rig: stick\n  variants:\n    7 8: {shapes: [hat]}");
  EXPECT_THAT(MistakeOf(check), HasSubstr("doll.yaml:4: expected the name of a piece"));
  // Mends the first mistake, so that the only thing left to complain of is the glb file whose name
  // fits no figure. That the file is empty must not be what is told.
  Write("figures/doll.yaml", "Doll: {rig: stick}");
  Write("figures/Dol.2.glb", "");
  EXPECT_THAT(MistakeOf(check), HasSubstr("Dol.2.glb: expected the name of a figure"));
}

TEST_F(Atelier, APairIsMirroredOntoTheOtherBoneAndPaintLiesOnTop) {
  // The ball at x = 2 is mirrored to x = -2 by `pair`. The oval names no bone and lies on that
  // mirrored ball, so its vertices must belong to LeftArm like the surface beneath.
  Write("figures/doll.yaml", R"(Doll: {person: 1, rig: stick, shapes: [{ball: [2, 1, 0], colour: '#ff0000', bone: RightArm, pair: true},
                                                                     {oval: [-2, 1], size: 0.2, colour: '#0000ff'}]})");
  const Engine::MeshData mesh = Sculpt(Doll());
  int painted = 0;
  for (const Engine::MeshVertex& vertex : mesh.vertices) {
    // Both balls have the radius 1, so this offset is about as long as a normal and their dot
    // product is near 1. Normals that were not mirrored along with the places would point inwards
    // somewhere and fail.
    const vec3 fromMiddle = vertex.position - vec3(vertex.position.x > 0 ? 2 : -2, 1, 0);
    EXPECT_EQ(mesh.bones.at(vertex.bone).name, vertex.position.x > 0 ? "RightArm" : "LeftArm");
    EXPECT_GT(glm::dot(vertex.normal, fromMiddle), 0.9f);
    if (vertex.colour != Engine::Pack(Colour::Blue)) continue;
    ++painted;
    // Paint stays on the surface of the ball and on its front: 0.2 away from the middle, z is
    // still about 0.98.
    EXPECT_NEAR(glm::length(fromMiddle), 1, 0.02f);
    EXPECT_GT(fromMiddle.z, 0.9f);
  }
  // Without this the test would pass if no vertex were blue, as the checks above would be skipped.
  EXPECT_GT(painted, 0);
}

TEST_F(Atelier, AnArtistsFileTakesThePlaceOfShapesAndPoses) {
  // The names join the files: Doll.glb stands in for the shapes of the figure Doll, and the
  // animation wave in moves.glb for the rows of the clip wave.
  Write("figures/doll.yaml", "Doll: {person: 1, rig: stick, shapes: [{ball: 0, colour: '#ff0000'}]}");
  Write("motions/moves.yaml", "{rig: stick, clips: {wave: {rows: [[0], [4]]}}}");
  // His arm rests rolled by a quarter turn, and is then turned a quarter about the upright axis. His x runs to the figure's left.
  std::string json = R"({"asset": {"version": "2.0"}, "scenes": [{"nodes": [0, 1]}],
    "nodes": [{"mesh": 0, "skin": 0}, {"name": "RightArm", "translation": [-3, 0, 0], "rotation": [0, 0, 0.70711, 0.70711]}],
    "skins": [{"joints": [1], "inverseBindMatrices": 2}], "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "JOINTS_0": 1, "WEIGHTS_0": 1}}]}],
    "animations": [{"name": "wave", "channels": [{"sampler": 0, "target": {"node": 1, "path": "rotation"}}], "samplers": [{"input": 3, "output": 4}]}],
    "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
                  {"bufferView": 0, "byteOffset": 36, "componentType": 5121, "count": 3, "type": "VEC4"},
                  {"bufferView": 0, "byteOffset": 48, "componentType": 5126, "count": 1, "type": "MAT4"},
                  {"bufferView": 0, "byteOffset": 112, "componentType": 5126, "count": 1, "type": "SCALAR"},
                  {"bufferView": 0, "byteOffset": 116, "componentType": 5126, "count": 1, "type": "VEC4"}],
    "bufferViews": [{"buffer": 0, "byteLength": 132}], "buffers": [{"byteLength": 132}]})";
  // In the order of the accessors: nine floats for three corners; twelve zero bytes read both as
  // joints and as weights; the matrix from byte 48; the key's time, 2, at byte 112; its rotation
  // from byte 116. The matrix undoes the arm's rest: it turns back by a quarter, which carries the
  // shift of 3 along x to -3 along y.
  const float numbers[] = {0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 0, 0, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, -3, 0, 1, 2, 0.5f, 0.5f, 0.5f, 0.5f};
  const std::string glb = Glb(json, Raw(numbers));
  Write("figures/Doll.glb", glb);
  Write("motions/moves.glb", glb);

  const Figure doll = Doll();
  const Engine::MeshData mesh = Sculpt(doll);
  EXPECT_EQ(mesh.triangles.size(), 3u);
  // Joint 0 means the first entry of the skin's joints, which is node 1, RightArm. The weights are
  // all zero, and the vertex must still find its bone.
  EXPECT_EQ(mesh.bones.at(mesh.vertices.at(0).bone).name, "RightArm");
  // The node stands at x = -3 in the file and at 3 in the rig, as the x axes run opposite ways.
  EXPECT_TRUE(Engine::Same(doll.rig.bones[doll.rig.Find("RightArm")].at, {3, 0, 0}));
  const MotionSet set = Moves();
  const Engine::BoneTrack track = set.clips.at("wave").Bake(set.rig).tracks.at(0);
  // The animation has its key at 2 s, but the rows of the yaml last 4 s, so the track is stretched
  // to 4.
  EXPECT_EQ(track.times, std::vector{4.0f}) << "as long as the clip that its events are timed by";
  // The key stores x, y, z, w while the constructor takes w first. The file's rotation holds the
  // roll at rest and the quarter turn together; only the turn may be left, and mirroring x makes
  // its 90 degrees -90.
  EXPECT_NEAR(Engine::Angle(Engine::quat(track.keys[0].w, vec3(track.keys[0])), Engine::FromEuler(0, -90, 0)), 0, 0.2f);

  // Cuts off the last 20 bytes, the key's time and rotation, while the header still promises the
  // full size.
  Write("figures/Doll.glb", glb.substr(0, glb.size() - 20));
  EXPECT_THAT(MistakeOf([&] { Doll(); }), HasSubstr("art/figures/Doll.glb"));
}

TEST_F(Atelier, AnArtistsTextureIsSeenAndWhatHangsOnAJointFollowsIt) {
  Write("figures/doll.yaml", "Doll: {person: 1, rig: stick}");
  // One triangle, whose upper half lies on a red pixel and its lower on a blue one.
  const float numbers[] = {-1, 0, 0, 1, 0, 0, 0, 2, 0, 0.5f, 0.9f, 0.5f, 0.9f, 0.5f, 0.1f};
  const auto deliver = [&](std::string png) {
    // Brings any picture to 400 bytes, so the sizes in the JSON hold for each delivery: 60 bytes
    // of numbers and 400 of picture make 460.
    png.resize(400);
    std::string json = R"({"asset": {"version": "2.0"}, "scenes": [{"nodes": [0]}], "skins": [{"joints": [0, 1]}],
      "nodes": [{"name": "Root", "children": [1]}, {"name": "LeftArm", "children": [2]}, {"mesh": 0}],
      "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "TEXCOORD_0": 1}, "material": 0}]}],
      "materials": [{"pbrMetallicRoughness": {"baseColorTexture": {"index": 0}}}], "textures": [{"source": 0}],
      "images": [{"bufferView": 1, "mimeType": "image/png"}],
      "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
                    {"bufferView": 0, "byteOffset": 36, "componentType": 5126, "count": 3, "type": "VEC2"}],
      "bufferViews": [{"buffer": 0, "byteLength": 60}, {"buffer": 0, "byteOffset": 60, "byteLength": 400}], "buffers": [{"byteLength": 460}]})";
    Write("figures/Doll.glb", Glb(json, Raw(numbers) + png));
  };
  // One pixel wide and two high. The red one has an alpha of 0, which must not make it vanish.
  deliver(std::string(Engine::AsText(Engine::EncodePng({1, 2, {255, 0, 0, 0, 0, 0, 255, 255}}))));

  const Figure doll = Doll();
  const Engine::MeshData mesh = Sculpt(doll);
  // The mesh has no joints or weights of its own. It hangs on the node LeftArm, and so its
  // vertices go to that bone.
  EXPECT_EQ(mesh.bones.at(mesh.vertices.at(0).bone).name, "LeftArm");
  const Engine::Pixels portrait = TakeSnapshot(mesh, {.pictures = doll.Pictures()}, 20);
  // Four bytes to a pixel and 20 pixels to a row, read in the middle column 10: row 7, channel 2
  // is byte 602. Rows count from the top.
  const auto channelAt = [&](int row, int channel) { return portrait.bytes.at(4 * (row * 20 + 10) + channel); };
  EXPECT_GT(channelAt(7, 0), channelAt(7, 2) + 100) << "an opaque material does not heed the alpha";
  EXPECT_GT(channelAt(16, 2), channelAt(16, 0) + 100);
  EXPECT_EQ(doll.delivered->PaintedOnVertices().vertices.at(2).colour, Engine::Pack(Colour::Red));

  // Only the picture is broken now, the glTF around it stays whole, so the message must name both
  // the file and the PNG.
  deliver("no picture");
  EXPECT_THAT(MistakeOf([&] { Doll(); }), testing::AllOf(HasSubstr("art/figures/Doll.glb"), HasSubstr("PNG")));
}

TEST_F(Atelier, HitsAndClipsMustGoTogether) {
  Write("motions/moves.yaml",
        "rig: stick\nclips:\n  nod: {rows: [[0], [1]]}\n  jab: {rows: [[0], [1]], events: [{at: 0.5, strike: Swing}]}\n"
        "  brace: {rows: [[0], [1]], events: [{do: SuperArmor, with: {Duration: 0.5}}]}");
  const MotionSet set = Moves();
  OutputFolder output(Engine::Folders::Data() / "packed", "1");
  BundleBuild bundles(output, content);
  bundles.AddContent(ActionEffect("slash", "gold"), "name: Slash");
  // Two blows for a clip with a single strike: both have to ride on that one strike, told apart by
  // their HitOrder.
  const Action twice{.blows = {{1, Protocol::HitTarget::Opponents}, {2, Protocol::HitTarget::Opponents}}};
  Action threat = twice;
  threat.threat = {.reach = 2, .width = 90, .bodyRadius = 1, .bodyHeight = 1, .leastWarning = 0.5f};

  const ClipWriter writer(bundles, set, "gold");
  EXPECT_THAT(writer.Write("jab", twice).at(0), testing::AllOf(HasSubstr("HitOrder: 1"), HasSubstr("HitOrder: 2")));
  EXPECT_THAT(writer.Write("brace", {}).at(0), HasSubstr("Behaviours::SuperArmor, Duration: \"0.5\""));
  EXPECT_THAT(writer.Problems(), testing::IsEmpty());
  // An action with blows needs a clip that strikes; nod has no events, so it is refused at its own
  // line.
  EXPECT_THAT(MistakeOf([&] { writer.Write("nod", twice); }), HasSubstr("moves.yaml:3: expected a strike"));
  EXPECT_THAT(MistakeOf([&] { writer.Write("jab", threat); }), HasSubstr("moves.yaml:4: the clip jab needs the effect warningcircle"));
  // The writer was made before this effect was added and still has to find it, so it must look
  // into the bundles as it writes.
  bundles.AddContent(ActionEffect("warningcircle", "red"), "name: Warning");
  writer.Write("jab", threat);
  // A warning that is too short, 0.32 s where the action asks for 0.5, does not stop the writing
  // but is gathered among the problems.
  EXPECT_THAT(writer.Problems(), testing::Contains(HasSubstr("jab warns for 0.32 s")));
}

const Path gameContent = Path(HOUSE_ROOT) / "content";

TEST(TheGamesFigures, KeepTheirFeetOnTheGroundAndBothHandsOnAnAxe) {
  const MotionSet set = ReadMotionSets(gameContent, Rigs(gameContent)).at("warrior");
  const auto placesIn = [&](const Pose& pose) { return Stance(set.rig, pose).InFigure(); };
  const auto upright = placesIn(set.poses.at("ready")), low = placesIn(Overlaid(set.poses.at("ready"), set.poses.at("crouch")));
  // The fourth column of a bone's matrix holds its place.
  const auto at = [&](const std::vector<Engine::mat4>& places, const char* bone) { return vec3(places[set.rig.Find(bone)][3]); };
  EXPECT_LT(at(low, "Hips").y, at(upright, "Hips").y - 0.08f);
  for (const char* foot : {"RightFoot", "LeftFoot"}) EXPECT_LT(glm::distance(at(low, foot), at(upright, foot)), 0.015f);
  EXPECT_GT(at(low, "LeftKnee").z, at(low, "LeftFoot").z) << "knees bend forwards";
  // The point on the weapon's own z axis at the distance that the pose's `grip` gives, carried
  // into the figure. The left hand must lie there although only the right one bears the weapon.
  const vec3 onShaft = upright[set.rig.Find("RightWeapon")] * Engine::vec4(0, 0, set.poses.at("ready").at("grip").y, 1);
  EXPECT_LT(glm::distance(at(upright, "LeftHand"), onShaft), 0.06f);
}

TEST(TheGamesFigures, RunWithoutSliding) {
  const MotionSet set = ReadMotionSets(gameContent, Rigs(gameContent)).at("saber");
  const int foot = set.rig.Find("RightFoot");
  // The foot's height in the rig without any pose counts as the ground.
  const float ground = Stance(set.rig, {}).InFigure()[foot][3].y;
  for (const auto& [name, heroSpeed] : {std::pair("run", 5.8f), {"jog", 2.7f}}) {
    const Clip& clip = set.clips.at(name);
    std::vector<float> trodden;  // where the foot is while it is down, each millisecond
    for (float time = 0; time < clip.Length(); time += 0.001f)
      if (const vec3 place = Stance(set.rig, clip.PoseAt(set.rig, time)).InFigure()[foot][3]; place.y < ground + 0.012f)
        trodden.push_back(place.z);
    ASSERT_GT(trodden.size(), 50u) << name;
    // The clip runs on the spot, so a foot on the ground must move back as fast as the hero goes
    // forward: 1.16 back in 200 samples of a millisecond is 5.8 a second. First and last sample
    // are compared, so this holds only if the foot is down in one stretch that does not cross the
    // loop's end.
    EXPECT_NEAR((trodden.front() - trodden.back()) * 1000 / static_cast<float>(trodden.size()), heroSpeed, heroSpeed * 0.2f) << name;
  }
}

// A run is seen from behind and above, where legs hardly show.
TEST(TheGamesFigures, RunWithBothArmsWhateverTheyCarry) {
  for (const auto& [name, set] : ReadMotionSets(gameContent, Rigs(gameContent))) {
    // Find gives a negative number for a bone that the rig lacks; figures without hands are passed
    // over.
    if (set.rig.Find("RightHand") < 0) continue;
    const Clip& run = set.clips.at("run");
    const auto placesAt = [&](float time) { return Stance(set.rig, run.PoseAt(set.rig, time)).InFigure(); };
    // Half a loop apart the arms are at opposite ends of their swing, so a hand that hardly moves
    // shows here.
    const auto start = placesAt(0), half = placesAt(run.Length() / 2);
    for (const char* hand : {"RightHand", "LeftHand"})
      EXPECT_GT(glm::distance(vec3(start[set.rig.Find(hand)][3]), vec3(half[set.rig.Find(hand)][3])), 0.08f) << name << ' ' << hand;
  }
}

}  // namespace
}  // namespace Radez::QV::Tools::Figures
