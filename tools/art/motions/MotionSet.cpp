/*
 * Reads the descriptions of motions into sets of poses and clips that are bound to a rig. A
 * MotionReader first gathers the nodes of a file and of those it is like, the nearer file
 * replacing the farther by name, and only then reads them, so references find the final
 * definitions. Poses are laid over each other to make a clip's keys, and cues are checked against
 * its length, the rig and the known effects. Delivered animations are then attached to the clips
 * of the same names. A recipe gathers digests of what went in.
 */
#include "tools/art/motions/MotionSet.h"

#include "tools/Bundles.h"
#include "tools/art/DeliveredModels.h"
#include "tools/art/Voices.h"

namespace Radez::QV::Tools::Figures {
namespace {

constexpr int deepestLikeness = 12;  // deeper than this, something is like itself
constexpr float longestClip = 60;    // seconds
constexpr float mostHaste = 10;
// What the components on a figure listen to, beside the behaviours.
constexpr std::string_view methodOfFigures = "ShowVictoryMessage";

// The word that is found decides the kind and how its value is read: a strike's is a shape, the
// others' a name. Fields that the kind has no use for still get their defaults.
Cue ReadCue(const ContentNode& node, const std::string& file) {
  const Entry entry(node, {"at", "strike", "effect", "move", "sound", "do", "with", "call", "lasts", "on", "offset", "size", "reach",
                           "width", "turn", "pierces", "shows"});
  // A move's value doubles as its reach: "move: 3.5" gives 3.5, unless the event says reach
  // itself. Effects last 0.6 seconds if nothing is said, everything else 0.1.
  Cue cue{.at = entry.Get("at", 0.0f),
          .lasts = entry.Get("lasts", node.Find("effect") ? 0.6f : 0.1f),
          .name = entry.Get<std::string>("shows"),
          .on = entry.Get<std::string>("on"),
          .offset = entry.Get("offset", vec3(0)),
          .size = entry.Get("size", vec3(1)),
          .reach = entry.Get("reach", entry.Get("move", 2.0f)),
          .width = entry.Get("width", 120.0f),
          .turn = entry.Get("turn", 0.0f),
          .pierces = entry.Get("pierces", false)};
  constexpr std::pair<std::string_view, Cue::Kind> words[] = {{"strike", Cue::Kind::Strike}, {"effect", Cue::Kind::Effect},
                                                              {"move", Cue::Kind::Move},     {"sound", Cue::Kind::Sound},
                                                              {"do", Cue::Kind::Behaviour},  {"call", Cue::Kind::Call}};
  const auto word = std::ranges::find_if(words, [&](const auto& each) { return node.Find(each.first); });
  if (word == std::end(words)) node.Refuse("an event is a strike, effect, move, sound, do or call");
  const ContentNode& value = *node.Find(word->first);
  cue.kind = word->second;
  if (cue.kind == Cue::Kind::Strike)
    cue.shape = ReadPlainValue<StrikeShape>(value);
  else
    cue.name = ReadPlainValue<std::string>(value);
  if (cue.kind == Cue::Kind::Sound && !SoundsOfFigures().contains(cue.name))
    value.Expected("a sheet and its cue of tools/art/Voices.cpp, like weapon/SE_swing");
  if (cue.kind == Cue::Kind::Call && cue.name != methodOfFigures) value.Expected("the method " + std::string(methodOfFigures));
  if (cue.kind == Cue::Kind::Behaviour) CheckClassName(value, "a behaviour, like Recovery", "Behaviours::");
  if (const ContentNode* fields = node.Find("with")) {
    if (cue.kind != Cue::Kind::Behaviour || !fields->IsMap()) fields->Refuse("only `do` goes with fields, as {Duration: 0.5}");
    cue.fields = FieldsOf(fields, file);
  }
  return cue;
}

float ReadSpeed(const ContentNode& node) {
  const auto speed = ReadPlainValue<float>(node);
  // Put as a negation so that NaN is refused too, as it fails every comparison.
  if (!(speed >= 1 / mostHaste && speed <= mostHaste))
    node.Expected("a speed from " + Written(1 / mostHaste) + " to " + Written(mostHaste));
  return speed;
}

// Reads one file and is then used up, as Read moves the set out. The passages point into the
// descriptions, so those must stay in place while it reads.
class MotionReader {
public:
  MotionReader(const std::vector<Description>& files, const Rigs& rigs, const EffectTest& hasEffect)
      : files(files), rigs(rigs), hasEffect(hasEffect) {}

  // Gathering comes before reading so that a file can change what it inherits. If it redefines
  // only the pose "crouch", the inherited clips that name "crouch" are read with the new one.
  MotionSet Read(const Description& file) {
    set.name = file.name;
    set.file = file.file;
    Gather(file, 0);
    file.Read([&] {
      if (set.rig.bones.empty()) file.node.Refuse("motions are made for a rig");
      // Taken from the file itself, not in Gather: a file that is like a job's motions does not
      // become a second set for that job.
      if (file.node.Find("job")) set.job = Entry(file.node).Need<std::uint32_t>("job");
    });
    // The rig is final only after Gather, since a nearer file may name another than the one it is
    // like.
    AddToRecipe(set.recipe, set.rig);
    for (const auto& [name, passage] : poses) set.poses[name] = Within(passage, [&, &node = *passage.node] { return ReadPose(node); });
    for (const auto& [name, passage] : clips) {
      set.clips[name] = Within(passage, [&, &node = *passage.node] { return ReadClip(node); });
      // Keeps the file and line of the definition that won, so that a later refusal of the clip
      // can point there.
      set.clips[name].name = {name, passage.file->file, passage.node->line};
    }
    // Comes after all clips are read, so a clip that is like another does not take over the
    // other's tempo.
    for (const auto& [name, speed] : tempos) set.clips[name].Hasten(speed);
    for (const auto& [list, passage] : lists)
      passage.file->Read([&, list = list, &node = *passage.node] {
        for (const ContentNode& clip : node.items) list->push_back(NameOfClip(clip));
      });
    return std::move(set);
  }

private:
  // Where a definition stands: the node to read, and the file that errors and nested reading need.
  struct Passage {
    const Description* file;
    const ContentNode* node;
  };

  // The file that this one is like goes first, so that its entries are overwritten by the nearer
  // ones. Files that are like each other in a ring would never end; the count of likenesses stops
  // them.
  void Gather(const Description& file, int likeness) {
    file.Read([&, &node = file.node] {
      const Entry entry(node, {"like", "rig", "job", "poses", "clips", "tempo", "chain", "flicks", "skills"});
      if (const ContentNode* like = node.Find("like")) {
        const auto other = std::ranges::find(files, like->text, &Description::name);
        if (other == files.end() || likeness > deepestLikeness) like->Expected("another file of motions");
        Gather(*other, likeness + 1);
      }
      // Added for every file on the way, so a change in one that is merely inherited changes the
      // recipe too.
      set.recipe.Add(DigestOf(node));
      if (const ContentNode* rig = node.Find("rig")) set.rig = rigs.Require(*rig);
      entry.ForEachIn("poses", [&](const std::string& name, const ContentNode& pose) { poses[name] = {&file, &pose}; });
      entry.ForEachIn("clips", [&](const std::string& name, const ContentNode& clip) { clips[name] = {&file, &clip}; });
      entry.ForEachIn("tempo", [&](const std::string& name, const ContentNode& speed) {
        // The clips have been gathered just above, so inherited ones count as well. A tempo
        // replaces the inherited one and does not multiply it: 2 there and 1.5 here make 1.5.
        if (!clips.contains(name)) speed.Refuse("there is no clip " + name);
        tempos[name] = ReadSpeed(speed);
      });
      // Keyed by the address of the list to fill, so a nearer file's chain replaces the inherited
      // one as a whole instead of adding to it.
      for (const auto& [key, list] : {std::pair("chain", &set.chain), {"flicks", &set.flicks}, {"skills", &set.skills}})
        if (node.Find(key)) lists[list] = {&file, node.Find(key)};
    });
  }

  // Every jump to a named pose or clip goes through here. It keeps the file that is being read,
  // and counts how deep the jumps are nested, so that a pose made of itself is refused and does
  // not recurse without end.
  template <class Action>
  std::invoke_result_t<Action> Within(const Passage& passage, Action&& read) {
    return passage.file->Read([&] {
      if (++depth > deepestLikeness) passage.node->Refuse("this is made of itself");
      // Put back after reading, since a clip goes on with its own events after one from another
      // file has been read for it.
      const Description* outer = std::exchange(reading, passage.file);
      auto result = read();
      reading = outer;
      --depth;
      return result;
    });
  }

  // Controls with their numbers, or the names of poses: "crouch+fierce" lays the second over the first, and "~step" is mirrored.
  Pose ReadPose(const ContentNode& node) {
    Pose pose;
    if (node.IsText()) {
      std::istringstream names(node.text);
      for (std::string name; std::getline(names, name, '+');) {
        const bool isMirrored = name.starts_with('~');
        // The bool counts as 0 or 1 here, which cuts off exactly the "~".
        const auto found = poses.find(name.substr(isMirrored));
        if (found == poses.end()) node.Refuse("there is no pose " + name);
        const Pose named = Within(found->second, [&] { return ReadPose(*found->second.node); });
        pose = Overlaid(std::move(pose), isMirrored ? Mirrored(named) : named);
      }
      return pose;
    }
    Entry(node).ForEach([&](const std::string& key, const ContentNode& value) {
      // One key may stand for several controls of the rig, which then all get the same value.
      const std::vector<std::string> controls = ControlsNamed(set.rig, key);
      // The pose it is like goes beneath what has been read so far, so the node's own controls win
      // wherever "like" stands among them.
      if (key == "like")
        pose = Overlaid(ReadPose(value), pose);
      else if (controls.empty())
        value.Refuse("the rig " + set.rig.name + " has no " + key);
      for (const std::string& control : controls) pose[control] = ReadPlainValue<vec3>(value);
    });
    return pose;
  }

  std::string NameOfClip(const ContentNode& name) const {
    if (!clips.contains(name.text)) name.Expected("the name of a clip");
    return name.text;
  }

  // Starts from a full copy of the clip that it is like, or from an empty one, and changes only
  // what the node mentions. A plain text is the other clip as it is.
  Clip ReadClip(const ContentNode& node) {
    if (node.IsText()) return Within(clips.at(NameOfClip(node)), [&] { return ReadClip(*clips.at(node.text).node); });
    const Entry entry(node, {"like", "on", "rows", "loops", "flows", "mirrored", "speed", "with", "events", "also", "loop", "end"});
    Clip clip = node.Find("like") ? ReadClip(*node.Find("like")) : Clip();
    if (node.Find("rows")) clip.keys = ReadRows(entry);
    if (clip.keys.size() < 2) node.Refuse("a clip has at least two rows, or is like another");
    clip.loops = entry.Get("loops", clip.loops);
    clip.flows = entry.Get("flows", clip.flows);
    // Stands after the rows and before the events, so the events' times are those of the hastened
    // clip and are checked against its new length.
    if (const ContentNode* speed = node.Find("speed")) clip.Hasten(ReadSpeed(*speed));
    if (clip.Length() > longestClip) node.Refuse("a clip takes at most " + Written(longestClip) + " s");
    // Turns the keys alone, inherited ones included; overlays and the places of cues stay as they
    // are written.
    if (entry.Get("mirrored", false))
      for (Clip::Key& key : clip.keys) key.pose = Mirrored(key.pose);
    for (const ContentNode& overlay : entry.List("with")) clip.overlays.push_back(ReadClip(overlay));
    // "events" replaces the inherited cues and "also" adds to them. From a clip with two cues, one
    // under "events" leaves one, and one under "also" makes three.
    if (node.Find("events")) clip.cues.clear();
    for (const char* list : {"events", "also"})
      for (const ContentNode& event : entry.List(list)) {
        const Cue& cue = clip.cues.emplace_back(ReadCue(event, reading->file));
        if (cue.at < 0 || cue.at > clip.Length()) event.Refuse("the clip is over after " + Written(clip.Length()) + " s");
        // "Target" is the one place that is no part of the rig; any other name has to be found
        // there.
        if (!cue.on.empty() && cue.on != "Target") set.rig.Require(*event.Find("on"));
        // Without a test for effects, their names are taken as they are.
        for (const ContentNode* effect : {event.Find("effect"), event.Find("shows")})
          if (effect && hasEffect && !hasEffect(effect->text)) effect->Expected("an effect of effects/actions.yaml");
      }
    // The loop and the end are only named, not read here, so clips that name each other do not
    // recurse.
    if (node.Find("loop")) clip.loop = NameOfClip(*node.Find("loop"));
    if (node.Find("end")) clip.end = NameOfClip(*node.Find("end"));
    return clip;
  }

  // Every row is laid over the pose of "on", and a row with nothing but a time is that pose
  // itself.
  std::vector<Clip::Key> ReadRows(const Entry& clip) {
    const Pose ground = clip.Find("on") ? ReadPose(*clip.Find("on")) : Pose();
    std::vector<Clip::Key> keys;
    Pose rest;
    for (const ContentNode& row : clip.List("rows")) {
      if (!row.IsList() || row.items.empty() || row.items.size() > 3) row.Expected("a time, a pose and an ease");
      const auto time = ReadPlainValue<float>(row.items[0]);
      // Equal times are refused as well, so there is always some time between two keys: 0, 0.3,
      // 0.3 fails at the third row.
      if (keys.empty() ? time != 0 : time <= keys.back().time) row.Refuse("rows begin at 0, and each is later than the one before");
      keys.push_back({time, row.items.size() > 1 ? Overlaid(ground, ReadPose(row.items[1])) : ground,
                      row.items.size() > 2 ? ReadPlainValue<Engine::Ease>(row.items[2]) : Engine::Ease::InOutSine});
      // Gathers every control that some row uses, at its rest.
      for (const auto& [control, value] : keys.back().pose) rest[control] = RestOf(set.rig, control);
    }
    // Gives all keys the same controls. If the first row moves only an arm and the second only a
    // leg, both end up with both, and what a row left out is at rest there.
    for (Clip::Key& key : keys) key.pose = Overlaid(rest, key.pose);
    return keys;
  }

  const std::vector<Description>& files;
  const Rigs& rigs;
  const EffectTest& hasEffect;
  std::map<std::string, Passage> poses, clips;
  std::map<std::vector<std::string>*, Passage> lists;
  std::map<std::string, float> tempos;
  // Set by Within and null outside of it, so ReadClip must run inside, as it asks for the file's
  // name for its events.
  const Description* reading = nullptr;
  int depth = 0;
  MotionSet set;
};

// The animations of "saber.glb" beside "saber.yaml" take the place of its clips of the same names.
void TakeDelivery(MotionSet& set, const Path& content) {
  const std::string file = Path(set.file).replace_extension(".glb");
  if (!std::filesystem::exists(content / file)) return;
  const Bytes bytes = Engine::ReadFile(content / file);
  // The digest of the delivery goes in too, so a new .glb changes the recipe even if the
  // description stays the same.
  set.recipe.Add(Engine::Hash128::Of(bytes));
  for (Engine::BoneMotion& motion : ReadDeliveredMotions(bytes, file)) {
    const auto clip = set.clips.find(motion.name);
    if (clip == set.clips.end()) throw Engine::FormatError(file, set.file + " has no clip " + motion.name);
    // Only the movement is delivered; the cues, the loop and the end are still those of the
    // description, which is why the clip has to be there.
    clip->second.delivered = std::move(motion);
  }
}

}  // namespace

// The asker is only for the error, to say who misses the clip.
const Clip& MotionSet::ClipNamed(const std::string& clip, const std::string& asker) const {
  const auto found = clips.find(clip);
  if (found == clips.end()) throw Engine::FormatError(file, asker + " needs the clip " + clip);
  return found->second;
}

// Gives the mention's own text by reference, so it lasts as long as the mention does.
const std::string& MotionSet::NameOf(const Mention& clip) const {
  if (!clips.contains(clip.text)) clip.Expected("a clip of " + file);
  return clip.text;
}

std::map<std::string, MotionSet> ReadMotionSets(const Path& content, const Rigs& rigs, const EffectTest& hasEffect) {
  const std::vector<Description> files = ReadDescriptions(content, "art/motions");
  std::map<std::string, MotionSet> sets;
  // Each file gets a reader of its own, and a delivery goes only to the set of the same name. A
  // set that is like it reads the described clips, not the delivered ones.
  for (const Description& file : files) TakeDelivery(sets[file.name] = MotionReader(files, rigs, hasEffect).Read(file), content);
  // Needs the finished map, as it asks for each stem whether a set has that name.
  CheckDeliveries(content, "art/motions", ".glb", "a file of motions", [&](const std::string& stem) { return sets.contains(stem); });
  return sets;
}

}  // namespace Radez::QV::Tools::Figures
