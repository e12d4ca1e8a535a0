/*
 * Turns the motion sets, the game's tables and the cast into bundles that override the clips of
 * shared animator controllers. MotionPlan first learns which clip names each controller plays. It
 * then goes through heroes, skills and enemies, looks up a motion set for each, and has a
 * ClipWriter write the clips with the hits of the tables. The names that come back go into small
 * texts that are added to the BundleBuild under the names that AssetNamingConventions gives. What
 * does not fit together but can still be built is gathered as problems; what cannot be built is
 * raised as an error.
 */
#include "tools/art/motions/Controllers.h"

#include "engine/data/MessagePack.h"
#include "engine/data/Text.h"
#include "protocol/AssetNamingConventions.h"
#include "protocol/tables/Skills.h"
#include "tools/Tables.h"
#include "tools/art/motions/ClipWriter.h"

namespace Radez::QV::Tools::Figures {
namespace {

using Engine::Format;
using Names = AssetManagements::AssetNamingConventions;

// Flicks 0 to 7 are written for a job whether or not the tables have rows for them.
constexpr int flickCount = 8;
constexpr float exitShare = 0.9f;    // of an attack's clip: there the controller leaves it
constexpr std::uint8_t oneShot = 1;  // a skill's AnimationType

// Effects and sounds go with the number of a motion. Its thousands only tell apart those who move alike and differ in their element.
std::uint32_t WithoutThousands(std::uint32_t motion) { return motion % 1000; }

std::string ControllerPath(std::string_view name) { return Format("parts/animation/{0}.controller", name); }

// Goes down through the nested items, so a clip is found however deep it lies. The set keeps a
// name once, even if several nodes play it.
void GatherClipNames(const ContentNode& node, std::set<std::string>& names) {
  if (const ContentNode* clip = node.Find("clip"); clip && clip->Find("name")) names.insert(clip->Find("name")->text);
  for (const ContentNode& item : node.items) GatherClipNames(item, names);
}

// The target comes apart from the row because the tables call its column HitTarget in some and
// Target in others. The shape stays empty here, and PlanEnemy fills it in.
Blow BlowOf(const Protocol::HitColumns& row, std::uint8_t target) {
  return {row.HitIndex, static_cast<Protocol::HitTarget>(target), row.HitType == static_cast<std::uint8_t>(Protocol::HitType::Heal)};
}

// Only the first letter is raised, so "fan" would look for "Fan"; the rest must match the
// enumerator exactly. No match gives nullopt, and the blow then goes to the writer without a
// shape.
std::optional<StrikeShape> ShapeNamed(std::string name) {
  if (!name.empty()) name[0] = static_cast<char>(std::toupper(name[0]));
  for (const Engine::EnumName& each : EnumNamesOf(StrikeShape{}))
    if (each.Name == name) return static_cast<StrikeShape>(each.Value);
  return std::nullopt;
}

// Holds the state that the plans share: the clip names by controller, the first element seen for a
// battle controller, and the problems. It keeps references to the bundles, the tables and the
// sets, so these must outlive it.
class MotionPlan {
public:
  MotionPlan(BundleBuild& bundles, const Path& content, const OutputFolder& tables, const std::map<std::string, MotionSet>& sets)
      : bundles(bundles), tables(tables), sets(sets) {
    // This has to be done before the first Override, which looks up here what a controller plays.
    // The key is the bare stem, so "display" and "battle" must match the names of the
    // descriptions.
    for (const Description& controller : ReadDescriptions(content, "bundles/parts/animation"))
      GatherClipNames(controller.node, clipsOf[Path(controller.name).stem()]);
    for (const auto& [name, set] : sets) PlanLibrary(set);
  }

  // Heroes with the same motion and bones share controllers, while the talk, face, gaze and unique
  // clips go by person and skin as well.
  void PlanHero(const Cast::Hero& hero) {
    const MotionSet& set = SetOfHero(hero);
    const ClipWriter writer(bundles, set, Cast::ColourOfElement(hero.element));
    const std::uint16_t motion = hero.motionCode;
    const std::uint32_t bones = hero.boneType;
    Override(Names::CharacterAnimatorOverrideController(Names::AnimatorType::Mannequin, motion, bones), "display", set, writer);
    PlanUniqueClips(hero, writer);
    Use(Names::TalkCharacterAnimatorController(hero.person, bones, hero.skinCode), "talk");
    Use(Names::FacialAnimatorController(hero.person, bones, hero.skinCode), "face");
    Use(Names::LookAtAnimatorController(hero.person, bones, hero.skinCode), "gaze");
    // Without a job there are no attacks to look up, so such a hero gets what stands above and
    // nothing for battle or victory.
    if (hero.job == 0) return;

    const std::string battle = Names::CharacterAnimatorOverrideController(Names::AnimatorType::Actor, motion, bones);
    // try_emplace leaves an element that is there already, so the first hero of a controller
    // decides. If he has 1 and the next with the same controller has 2, the map still gives 1, and
    // the second hero is reported.
    if (elements.try_emplace(battle, hero.element).first->second != hero.element) TellOfTwoElements("Heroes", hero.id, motion);
    // Override would ask the same, but only after AttacksOf had gone through the tables and
    // written its clips as an argument.
    if (!bundles.Has(battle)) Override(battle, "battle", set, writer, AttacksOf(hero.job, set, writer));
    Use(Names::CharacterAnimationController(motion, bones), "display");
    Override(Names::BattleFinishPhaseBCharacterAnimatorController(motion, bones), "victory", set, writer);
    Override(Names::BattleFinishPhaseBCameraAnimatorController(motion, bones), "victorycamera", set, writer);
    bundles.AddContent(Names::BattleFinishPhaseBFacialPackage(hero.person, bones, hero.skinCode),
                       "type: BattleFinishPhaseBFacialPackage\nStart: " + writer.Write(OwnClip(hero, "victory_start_face")) +
                           "\nLoop: " + writer.Write(OwnClip(hero, "victory_loop_face")));
    Collect(writer);
  }

  // A motion's tens are the job that it is made for. Weapons bring skills too, so each is made for every skeleton.
  void PlanSkills(const std::set<std::uint32_t>& boneTypes) {
    // Several skills may play one motion. Their hits are gathered here first, so that its clip is
    // written once with all of them.
    struct Motion {
      Action action;
      bool loops = false;
      std::uint32_t element = 0;  // of its skills, as the backgrounds of their buttons say
    };
    std::map<std::uint32_t, Motion> motions;
    const auto hits = PackedRows<Protocol::SkillCollider>(tables);
    for (const auto& skill : PackedRows<Protocol::ActiveSkill>(tables)) {
      // Only the first skill of a motion sets the element; a later one that differs is reported
      // and takes the first one's colour.
      Motion& motion = motions.try_emplace(skill.SkillMotionId, Motion{.element = skill.IconBg}).first->second;
      if (motion.element != skill.IconBg) TellOfTwoElements("ActiveSkills", skill.Id, skill.SkillMotionId);
      motion.action.skillMotion = skill.SkillMotionId;
      motion.loops = skill.AnimationType != oneShot;
      // Blows are a set, so hits that are equal in all their fields merge when skills share a
      // motion.
      for (const auto& hit : hits)
        if (hit.ActiveSkillId == skill.Id) motion.action.blows.insert(BlowOf(hit, hit.HitTarget));
    }
    for (const auto& [id, motion] : motions) {
      // The motion 2113 becomes 113 without its thousands: 11 is the job, and the last digit 3
      // takes skills[2] of its set. A last digit of 0, or one beyond the list, falls back to
      // "cast".
      const MotionSet& set = SetOfJob(sets, WithoutThousands(id) / 10);
      const ClipWriter writer(bundles, set, Cast::ColourOfElement(motion.element));
      const std::size_t number = id % 10;
      std::string text = Format("type: ActiveSkillAnimationPackage\nMotionId: {0}", id);
      const char* phases[] = {"Start", "Loop", "End"};
      const std::string clip = number >= 1 && number <= set.skills.size() ? set.skills[number - 1] : "cast";
      // WriteSkill gives one name or three, which keeps the index within the phases.
      for (int phase = 0; const std::string& written : WriteSkill(set, writer, clip, motion.action, motion.loops))
        text += Format("\n{0}: {1}", phases[phase++], written);
      for (const std::uint32_t bones : boneTypes) bundles.AddContent(Names::ActiveSkillAnimationPackage(id, bones), text);
      // Must follow the writing above, since the writer knows the sounds only of what it has
      // written. It is made anew for each motion, so no other motion's sounds get in.
      PlanSkillSounds(bundles, Names::ActiveSkillCueSheetPackage(id), id, motion.element, writer.SkillSounds());
      Collect(writer);
    }
  }

  // Finds the enemy's skills by his skill set, writes them with their threats, and lays them over
  // the battle controller.
  void PlanEnemy(const Cast::Enemy& enemy) {
    const Protocol::Enemy& row = enemy.row;
    const Figure& figure = *enemy.figure;
    const MotionSet& set = SetOf(sets, figure);
    const ClipWriter writer(bundles, set, enemy.colour);
    Replacements skills;
    for (const auto& skill : enemySkills) {
      if (skill.EnemySkillSetId != row.EnemySkillSetId) continue;
      // The body counts as a circle of a little more than half its longer side: sizes of 2 and 3
      // give a radius of 3 * 0.55 = 1.65. A boss has to warn for 0.8 seconds, others for 0.5.
      Action action{.threat = {{skill.MaxSkillRange, skill.MaxSkillAngle, std::max(row.EnemySizeX, row.EnemySizeZ) * 0.55f, row.EnemySizeY,
                                enemy.IsBoss() ? 0.8f : 0.5f}}};
      for (const auto& hit : enemyHits) {
        if (hit.EnemySkillId != skill.Id) continue;
        Blow blow = BlowOf(hit, hit.Target);
        // The shape of an enemy's strike is told by the name of its hit; a row without a name is
        // looked up as an empty one.
        blow.shape = ShapeNamed(hit.Name.value_or(""));
        action.blows.insert(blow);
      }
      // Indices count from 1, so Index 2 takes the figure's second skill. An Index of 0, or one
      // past the list, plays "bump".
      const std::string clip =
          skill.Index >= 1 && skill.Index <= figure.skills.size() ? set.NameOf(figure.skills[skill.Index - 1]) : "bump";
      const char* phases[] = {"start", "loop", "end"};
      // The second skill fills "active_skill_start_2", and its loop and end as well if it is no
      // one-shot. The names may be moved out, as the vector is this loop's own.
      for (int phase = 0; std::string & written : WriteSkill(set, writer, clip, action, skill.AnimationType != oneShot))
        skills[Format("active_skill_{0}_{1}", phases[phase++], skill.Index)] = std::move(written);
    }
    Override(Names::EnemyAnimationController(row.RaceNo, row.EnemyNo, row.SkinCode), "battle", set, writer, skills);
    // The skills were passed by value above, so they are still whole here. Rows that differ only
    // in their skin ask for the same bundle, and the first of them stays.
    Override(Names::EnemyAnimationController(row.RaceNo, row.EnemyNo), "battle", set, writer, skills);
    Collect(writer);
  }

  std::vector<std::string> Problems() const { return {problems.begin(), problems.end()}; }

private:
  using Replacements = std::map<std::string, std::string>;

  // A hero's motion without its thousands is the job itself, unlike a skill's, which has one more
  // digit: both 11 and 1011 lead to job 11.
  const MotionSet& SetOfHero(const Cast::Hero& hero) const { return SetOfJob(sets, WithoutThousands(hero.motionCode)); }

  // A warning only, for the clips still work. Adding 1000 helps because WithoutThousands finds the
  // same set, while the number and so the bundle become the element's own.
  void TellOfTwoElements(std::string_view table, std::uint32_t row, std::uint32_t motion) {
    problems.insert(Format("tables/{0}.yaml: {1} has the motion {2} of another element, and looks like that; add 1000 for its own", table,
                           row, motion));
  }

  void PlanLibrary(const MotionSet& set) {
    // The set is copied into the function, so baking does not depend on the caller's map, whenever
    // it runs. The clips are a map, so the motions are packed in the order of their names.
    bundles.AddFile(set.LibraryPath(), set.recipe, [set] {
      std::vector<Engine::BoneMotion> motions;
      for (const auto& [name, clip] : set.clips) motions.push_back(clip.Bake(set.rig));
      return Engine::Pack(motions);
    });
  }

  // The controller with the set's clips in place of all that have their names.
  void Override(const std::string& bundle, const std::string& controller, const MotionSet& set, const ClipWriter& writer,
                Replacements replacements = {}) {
    // The first to ask for a bundle decides what is in it; later ones with the same name change
    // nothing.
    if (bundles.Has(bundle)) return;
    // Clips that the caller gives go first: "attack1" from AttacksOf keeps its hits and is not
    // written again as a clip without any. A name that the set lacks is left out, so the
    // controller keeps its own clip.
    for (const std::string& clip : clipsOf[controller])
      if (set.clips.contains(clip) && !replacements.contains(clip)) replacements[clip] = writer.Write(clip);
    std::string text = "type: SerializableAnimatorOverrideController\noriginalAnimator: " + ControllerPath(controller) + "\nclipPairs:\n";
    for (const auto& [original, clip] : replacements) text += "  - {OriginalClip: " + original + ", OverrideClip: " + clip + "}\n";
    bundles.AddContent(bundle, std::move(text));
  }
  void Use(const std::string& bundle, std::string_view controller) {
    bundles.AddContent(bundle, "type: AnimatorOverrideController\nbase: " + ControllerPath(controller));
  }

  // One clip serves a step with and without fever, so it deals the hits of both.
  template <class Row, class FeverRow>
  std::map<int, Action> StepsOf(std::uint8_t job) const {
    // Both tables go into the same steps, keyed by CombinationIndex, and a hit that is equal in
    // both is kept once.
    std::map<int, Action> steps;
    const auto add = [&](const auto& rows) {
      for (const Protocol::AttackStep& row : rows)
        if (row.JobType == job) steps[row.CombinationIndex].blows.insert(BlowOf(row, row.HitTarget));
    };
    add(PackedRows<Row>(tables));
    add(PackedRows<FeverRow>(tables));
    // Only now is the last step known, as a fever row may add a later one. With the steps 1, 2 and
    // 3, the turns are the same numbers and 3 ends the chain.
    for (auto& [index, step] : steps) step.turn = index, step.endsChain = index == steps.rbegin()->first;
    return steps;
  }

  // Joins the job's moves to their colliders by AttackMoveId, with and without fever. A job
  // without such rows gets an action with no blows.
  Action AttackMoveOf(std::uint8_t job) const {
    Action action;
    for (const auto& move : PackedRows<Protocol::AttackMove>(tables)) {
      const auto add = [&](const auto& rows) {
        for (const auto& row : rows)
          if (move.JobType == job && row.AttackMoveId == move.Id) action.blows.insert(BlowOf(row, row.HitTarget));
      };
      add(PackedRows<Protocol::AttackMoveCollider>(tables));
      add(PackedRows<Protocol::FeverAttackMoveCollider>(tables));
    }
    return action;
  }

  // Gives the battle controller's attacks by the names of the clips that they replace, so that
  // Override leaves them as they are.
  Replacements AttacksOf(std::uint8_t job, const MotionSet& set, const ClipWriter& writer) {
    // The chain's size divides below and the flicks' size has 1 taken from it, so neither may be
    // empty.
    if (set.chain.empty() || set.flicks.empty()) throw Engine::FormatError(set.file, "a job has a chain and flicks");
    Replacements attacks{{"attack_move", writer.Write("attack_move", AttackMoveOf(job)).front()}};
    for (const auto& [step, action] : StepsOf<Protocol::Attack, Protocol::FeverAttack>(job)) {
      // A chain shorter than the table's steps starts over: with three clips, step 4 gives (4 - 1)
      // % 3 = 0, the first again. Step 0 is treated as step 1.
      const std::string& name = set.chain[static_cast<std::size_t>(std::max(step, 1) - 1) % set.chain.size()];
      const Clip& clip = set.clips.at(name);
      // For a clip of 1 second, a Recovery at 0.85 will do and one at 0.9 will not, since the
      // controller has left the clip by then.
      if (std::ranges::none_of(clip.cues, [&](const Cue& cue) { return cue.name == "Recovery" && cue.at < clip.Length() * exitShare; }))
        clip.name.Refuse("expected a Recovery before the last tenth of " + name + ", or no chain goes on after it");
      attacks[Format("attack{0}", step)] = writer.Write(name, action).front();
    }
    // The longer the chain before it, the greater the flick.
    std::map<int, Action> flicks = StepsOf<Protocol::FlickAttack, Protocol::FeverFlickAttack>(job);
    // The index operator makes an empty action for a step without rows, which gives a flick that
    // deals no hits.
    for (int step = 0; step < flickCount; ++step) {
      flicks[step].aims = false;
      // Spreads the flicks over the chain's length and one more. With a chain of 3 and 2 flicks,
      // steps 0 and 1 take the first, 2 and 3 the second, and from 4 on the cap holds it at the
      // last.
      const std::size_t place =
          std::min(static_cast<std::size_t>(step) * set.flicks.size() / (set.chain.size() + 1), set.flicks.size() - 1);
      attacks[Format("flick_attack{0}", step)] = writer.Write(set.flicks[place], flicks[step]).front();
    }
    return attacks;
  }

  // Holds the table and the clip to each other: a looping skill needs exactly three phases, a
  // one-shot exactly one. Both callers number their phases by this.
  static std::vector<std::string> WriteSkill(const MotionSet& set, const ClipWriter& writer, const std::string& clip, const Action& action,
                                             bool loops) {
    std::vector<std::string> phases = writer.Write(clip, action);
    if (phases.size() != (loops ? 3 : 1))
      set.clips.at(clip).name.Refuse("the skill of the clip " + clip +
                                     (loops ? " needs a loop and an end" : " never plays a loop or an end"));
    return phases;
  }

  // A figure may name a clip of its own in place of the usual one. NameOf checks that the set has
  // it; the usual name is passed on unchecked.
  std::string OwnClip(const Cast::Hero& hero, const std::string& usual) const {
    const auto own = hero.figure->clips.find(usual);
    return own == hero.figure->clips.end() ? usual : SetOfHero(hero).NameOf(own->second);
  }

  // What the package leaves out is the job's.
  void PlanUniqueClips(const Cast::Hero& hero, const ClipWriter& writer) {
    // On the left the package's fields, on the right the usual names of clips that a figure may
    // replace.
    constexpr std::pair<const char*, const char*> fields[] = {{"uniqueIdle", "unique_idle"},
                                                              {"commonAppealStart", "common_appeal_start"},
                                                              {"gachaAppealStart", "gacha_appeal_start"},
                                                              {"gachaAppealLoop", "gacha_appeal_loop"}};
    std::string text = "type: UniqueClipPackage";
    for (const auto& [field, usual] : fields) text += Format("\n{0}: {1}", field, writer.Write(OwnClip(hero, usual)));
    bundles.AddContent(Names::UniqueAnimation(hero.person, hero.boneType, hero.skinCode), std::move(text));
  }

  // A writer finds problems while it writes, so this comes after its last clip. Equal ones from
  // several writers merge.
  void Collect(const ClipWriter& writer) { problems.insert(writer.Problems().begin(), writer.Problems().end()); }

  BundleBuild& bundles;
  const OutputFolder& tables;
  const std::map<std::string, MotionSet>& sets;
  // Read once, not for each enemy. Members are initialised in the order of their declaration, so
  // these two must stay below the tables.
  const std::vector<Protocol::EnemySkill> enemySkills = PackedRows<Protocol::EnemySkill>(tables);
  const std::vector<Protocol::EnemySkillCollider> enemyHits = PackedRows<Protocol::EnemySkillCollider>(tables);
  std::map<std::string, std::set<std::string>> clipsOf;  // by the controller's name
  std::map<std::string, std::uint8_t> elements;          // of heroes, by their controller in battle
  std::set<std::string> problems;
};

}  // namespace

// If several sets say the same job, the first by name is taken. The reference points into the map
// and lasts as long as its entry.
const MotionSet& SetOfJob(const std::map<std::string, MotionSet>& sets, std::uint32_t job) {
  for (const auto& [name, set] : sets)
    if (set.job == job) return set;
  throw Engine::FormatError("art/motions", Format("no file says job: {0}", job));
}

const MotionSet& SetOf(const std::map<std::string, MotionSet>& sets, const Figure& figure) {
  if (figure.motions.text.empty()) throw Engine::FormatError("art/figures", figure.name + " names no motions");
  const auto found = sets.find(figure.motions.text);
  if (found == sets.end()) figure.motions.Expected("a file of art/motions");
  return found->second;
}

std::vector<std::string> PlanMotions(BundleBuild& bundles, const Path& content, const OutputFolder& tables, const Cast& cast,
                                     const std::map<std::string, MotionSet>& sets) {
  MotionPlan plan(bundles, content, tables, sets);
  // Filled by the loop over the heroes and used by PlanSkills, so the heroes must come first. As a
  // set, it plans a skeleton once however many heroes have it.
  std::set<std::uint32_t> boneTypes;
  for (const Cast::Hero& hero : cast.heroes) {
    plan.PlanHero(hero);
    boneTypes.insert(hero.boneType);
  }
  plan.PlanSkills(boneTypes);
  for (const Cast::Enemy& enemy : cast.enemies) plan.PlanEnemy(enemy);
  return plan.Problems();
}

}  // namespace Radez::QV::Tools::Figures
