/*
 * Plans the models, icons and sounds of heroes, enemies, weapons and other things, as bundles and
 * files for the build to make. PlanFigures reads rigs, figures and motion sets, joins them to the
 * tables as a cast, and hands each member to one ModelPlan. Its methods put together a short
 * description and lead to PlanModel for the object and PlanIcon for the picture. The plan
 * remembers meshes by recipe, so one instance has to serve the whole run for figures to share
 * them. Clips are planned last, from the same cast and sets.
 */
#include "tools/art/figures/Models.h"

#include "engine/data/Text.h"
#include "protocol/AssetNamingConventions.h"
#include "tools/art/Voices.h"
#include "tools/art/figures/Sculptor.h"
#include "tools/art/figures/Snapshot.h"
#include "tools/art/motions/ClipWriter.h"
#include "tools/art/motions/Controllers.h"

namespace Radez::QV::Tools::Figures {
namespace {

using Engine::Format;
using Names = AssetManagements::AssetNamingConventions;

// The poses of a hero's icons, as the game counts them from 1.
constexpr const char* portraitPoses[] = {"portraitCalm", "portraitHappy", "portraitAngry", "portraitSad", "portraitSurprised"};
// What the game looks for by name: to arm him, and to turn his gaze.
constexpr const char* bonesOfHeroes[] = {"RightWeapon", "LeftWeapon", "Efl_Mouth", "Efl_Center"};
constexpr int iconPixels = 192, smallIconPixels = 160;

class ModelPlan {
public:
  ModelPlan(OutputFolder& output, BundleBuild& bundles, const Path& content) : output(output), bundles(bundles), content(content) {}

  // Gives a hero a model and a voice, and, if he has a job, sounds, icons and battle faces as
  // well. The bones that the game needs are checked first, so that a rig without one fails here
  // with the name of its file.
  void PlanHero(const Cast::Hero& hero, const MotionSet& poses) {
    const Figure& figure = *hero.figure;
    for (const char* bone : bonesOfHeroes)
      if (figure.rig.Find(bone) < 0)
        throw Engine::FormatError("art/rigs/" + figure.rig.name + ".yaml",
                                  Format("expected the bone {0}, since {1} is a hero", bone, figure.name));
    // Heads are so large that the tables' full differences of height would make giants and dolls.
    const float height = std::sqrt(hero.height * figure.rig.height);
    // The height is the geometric mean of the table's and the rig's, and PlanModel divides it by
    // the rig's again. With 1.44 in the table and a rig of 1, the hero is made 1.2 high and scaled
    // by 1.2.
    PlanModel(Names::CharacterModel(hero.person, hero.boneType, hero.skinCode), hero.figure, "figures/Hero",
              {.height = height, .shadow = height * 0.36f});
    PlanVoice(bundles, Names::VoiceCueSheetPackage(hero.person, hero.boneType, hero.skinCode), hero.person, hero.isWoman);
    // Without a job there are no action sounds and no pictures, and so no need for the portrait
    // poses either.
    if (hero.job == 0) return;
    PlanElementSounds(bundles, Names::CharacterActionCueSheetPackage(hero.motionCode, hero.boneType), hero.element);
    // The pose is looked for before at() is called, so that a missing one is reported against the
    // file of the motion set.
    const auto portrait = [&](const char* pose, int pixels) {
      if (!poses.poses.contains(pose)) throw Engine::FormatError(poses.file, Format("portraits need the pose {0}", pose));
      return Picture{hero.figure, {figure.focus, figure.reach, Engine::FromEuler(4, 16, 0)}, poses.poses.at(pose), pixels};
    };
    // The number goes up with the pose: 1 is portraitCalm and 5 is portraitSurprised. A change of
    // order in portraitPoses would put other faces behind the same numbers.
    for (std::uint32_t face = 1; const char* pose : portraitPoses)
      PlanIcon(Names::HeroIconTexture(hero.person, hero.boneType, hero.skinCode, face++), portrait(pose, iconPixels));
    // What the battle shows of him.
    const auto planFace = [&](const std::string& file, const char* pose) {
      const std::string name = "resources/Textures/Face/" + file + ".png";
      const Picture picture = portrait(pose, smallIconPixels);
      // These go straight to the output folder and not into a bundle. A name that is planned
      // already keeps its first picture.
      if (!output.IsPlanned(name)) output.Plan(name, picture.MakeRecipe(), picture);
    };
    // Both names show the calm face: for id 7 they are player_icon_7.png and character_icon_7.png.
    for (const char* kind : {"player", "character"}) planFace(Format("{0}_icon_{1}", kind, hero.id), portraitPoses[0]);
    // Milia talks on every map, whoever is in the party.
    constexpr std::uint32_t companion = 2;
    if (hero.id != companion) return;
    for (int face = 1; const char* pose : portraitPoses) planFace(Format("companion_{0}", face++), pose);
  }

  // Takes the sizes from the enemy's row, not from the figure. With a size of (2, 3, 4) the width
  // is the mean of x and z, 3; the attacher's radius is 1.5, the shadow 2.4 and the model 3 high.
  void PlanEnemy(const Cast::Enemy& enemy) {
    const Protocol::Enemy& row = enemy.row;
    const vec3 size(row.EnemySizeX, row.EnemySizeY, row.EnemySizeZ);
    const float across = (size.x + size.z) / 2;
    std::string components = "SizeHolder: {hitboxSize: " + Written(size) + ", navMeshSize: " + Written(across) +
                             "}, TargetAttacher: {parameter: {Properties: [{Radius: " + Written(across / 2) + "}]}}";
    // The effect is named only if its bundle is there at this moment, so effects have to be
    // planned before figures. Otherwise a boss goes without it.
    if (const std::string rage = ActionEffect("rage", "red"); enemy.IsBoss() && bundles.Has(rage))
      components += ", SkeletonEffectHolder: {settings: [{bone: Efl_Rage, effect: {template: " + rage + "}}]}";
    PlanModel(Names::EnemyModel(row.RaceNo, row.EnemyNo, row.SkinCode), enemy.figure, "figures/Enemy",
              {.height = size.y, .shadow = across * 0.8f, .components = components});
    PlanEnemySounds(bundles, Names::EnemyBattleCueSheetFile(row.RaceNo, row.EnemyNo, row.SkinCode), row.RaceNo);
    PlanIcon(Names::EnemyIconTexture(row.RaceNo, row.EnemyNo, row.SkinCode),
             {enemy.figure, {enemy.figure->focus, enemy.figure->reach, Engine::FromEuler(8, 22, 0)}, {}, iconPixels});
  }

  // It is described with its grip at the origin, pointing forwards; its icon shows it from the side, pointing up to the right.
  void PlanWeapon(const Cast::Weapon& weapon) {
    const Protocol::EquipSkin& skin = weapon.skin;
    // Each hand has a bundle of its own, but both come from the same recipe and so point to one
    // mesh.
    for (const int hand : {1, 2})
      PlanModel(Names::WeaponModel(skin.EquipType, skin.SkinCode, hand), weapon.figure, "figures/Weapon",
                {.height = weapon.figure->height});
    PlanWeaponSounds(bundles, Names::WeaponCueSheetPackage(skin.EquipType, skin.SkinCode), skin.EquipType);
    // The right factor turns first: the weapon is swung about the vertical axis to show its side,
    // and only then tilted by 45 degrees in the picture's plane.
    const Engine::quat slanted = Engine::FromEuler(0, 0, -45) * Engine::FromEuler(0, -72, 0);
    PlanIcon(Names::EquipIconTexture(skin.EquipType, skin.SkinCode),
             {weapon.figure, {weapon.figure->focus, weapon.figure->reach, slanted}, {}, smallIconPixels});
  }

  // One that has motions plays their `idle` for ever.
  void PlanThing(const std::string& bundle, const Cast::FigurePtr& thing, const std::map<std::string, MotionSet>& sets) {
    if (thing->motions.text.empty()) return PlanModel(bundle, thing, "figures/Weapon", {.height = thing->height});
    // The clip has to be written first, since the controller refers to it by the name that Write
    // returns. The single state makes Idle the one that the animator starts in.
    const MotionSet& set = SetOf(sets, *thing);
    const std::string idle = ClipWriter(bundles, set, Cast::ColourOfElement(0)).Write("idle");
    PlanModel(bundle, thing, "figures/Hero",
              {.height = thing->height,
               .components = "Animator: {controller: {type: AnimatorController, layers: [{states: [{name: Idle, clip: " + idle + "}]}]}}"});
  }

private:
  struct Build {
    float height = 0;  // 0: as it is described
    float shadow = 0;  // the radius of its blob
    std::string components;
  };
  // Writes the object as a template with a child named Figure, which holds the renderer and the
  // bones. The scale sits on that child and not in the mesh, so figures of different heights can
  // still share one.
  void PlanModel(const std::string& bundle, const Cast::FigurePtr& figure, const std::string& original, const Build& build) {
    const Rig& rig = figure->rig;
    const float scale = build.height > 0 ? build.height / rig.height : 1;
    // A shared mesh bears the stem of the first bundle that asked for it; later ones with the same
    // digest are given that path and add no file.
    const std::string name = Path(bundle).stem();
    // Those that look alike share their mesh.
    const auto [mesh, isNew] = meshes.try_emplace(figure->recipe.Digest().ToText(), "artassets/meshes/figures/" + name + ".mesh");
    // The function holds the figure by shared pointer, so the figure lives as long as the function
    // may be called.
    if (isNew)
      bundles.AddFile(mesh->second, figure->recipe, [figure] {
        const Engine::MeshData sculpted = Sculpt(*figure);
        constexpr std::size_t mostTriangles = 3000;  // of 34 who fight in one frame
        // Exactly 3000 triangles still pass. An artist's model is exempt from the limit.
        if (const std::size_t count = sculpted.triangles.size() / 3; count > mostTriangles && !figure->delivered)
          throw Engine::FormatError("", Engine::Format("{0} has {1} triangles, and may have {2}", figure->name, count, mostTriangles));
        return Engine::WriteMesh(sculpted);
      });

    // A rig of a single bone has nothing to bend, so its mesh gets the plain renderer and no bone
    // objects.
    const bool hasBones = rig.bones.size() > 1;
    // The list of children stays open here, as the next step may add to it; the last line closes
    // it.
    std::string text = "template: " + original + "\nname: " + name + "\ncomponents: [" + build.components +
                       "]\nchildren: [{name: Figure, scale: " + Written(scale) + ", components: [" +
                       (hasBones ? "SkinnedMeshRenderer" : "MeshRenderer") + ": {mesh: " + mesh->second +
                       PlanTextures(figure, mesh->second) + "}], children: " + (hasBones ? WriteBones(rig) : "[]") + "}";
    // These two stand beside Figure and not below it, so its scale does not touch them: the top
    // lies at the final height, and the shadow has its final radius.
    if (build.shadow > 0)
      text += ",\n  {name: Efl_Top, position: " + Written(vec3(0, build.height, 0)) +
              "}, {name: Efl_Shadow, scale: " + Written(build.shadow) + "}";
    bundles.AddContent(bundle, text + "]");
  }

  // Gives what the renderer has to say of its materials: each of an artist's textures is shown by a twin of the usual one.
  std::string PlanTextures(const Cast::FigurePtr& figure, const std::string& mesh) {
    if (figure->Pictures().empty()) return "";
    // This has to be written as a map in braces, as its first character is cut off below to put
    // the texture in front: {a: b} becomes {texture: x, a: b}.
    const std::string usual = Written(Description::Of(content, "resources/Materials/Figure.yaml").node);
    std::string materials = "Materials/Figure";
    for (std::size_t index = 0; index < figure->Pictures().size(); ++index) {
      // The usual material comes first in the list, so picture 0 belongs to material 1, and its
      // file ends in _1.tile.png.
      const std::string texture = Format("{0}_{1}.tile.png", Path(mesh).replace_extension().string(), index + 1);
      bundles.AddFile(texture, figure->recipe, [figure, index] { return Engine::EncodePng(figure->Pictures()[index]); });
      materials += ", {texture: " + texture + ", " + usual.substr(1);
    }
    return ", sharedMaterials: [" + materials + "]";
  }

  struct Picture {
    Recipe MakeRecipe() const {
      Recipe recipe = figure->recipe;
      recipe.Add(Written(view.focus) + Written(view.reach)).Add(pixels);
      for (const auto& [control, value] : pose) recipe.Add(control + Written(value));
      return recipe;
    }
    Bytes operator()() const {
      const std::vector<Engine::mat4> bones = Stance(figure->rig, pose).InFigure();
      // Both icon sizes reach 160 and are sculpted with 2. A picture of fewer pixels would be
      // sculpted with 1.
      const Engine::MeshData mesh = Sculpt(*figure, pixels >= smallIconPixels ? 2 : 1);
      SnapshotView posed = view;
      posed.pictures = figure->Pictures();
      // A mesh without bones is shown as it was sculpted, whatever the pose.
      if (!mesh.bones.empty()) posed.bones = bones;
      return Engine::EncodePng(TakeSnapshot(mesh, posed, pixels));
    }

    Cast::FigurePtr figure;
    SnapshotView view;
    Pose pose;
    int pixels;
  };
  void PlanIcon(const std::string& bundle, const Picture& picture) { bundles.AddFile(bundle, picture.MakeRecipe(), picture); }

  // The plan keeps references to all three, so they have to outlive it.
  OutputFolder& output;
  BundleBuild& bundles;
  const Path& content;
  std::map<std::string, std::string> meshes;  // by their recipes
};

}  // namespace

// Writes the bones that stand on the given parent, and calls itself for the children of each; -1
// gives the roots. This ends because a rig's bones can only stand on bones read before them. A
// bone without children gets an empty list.
std::string WriteBones(const Rig& rig, int parent) {
  std::string text;
  for (int index = 0; index < static_cast<int>(rig.bones.size()); ++index) {
    const Rig::Bone& bone = rig.bones[index];
    if (bone.parent != parent) continue;
    text += "\n  {name: " + bone.name + ", position: " + Written(rig.LocalPlace(index));
    if (bone.turn != vec3(0)) text += ", rotation: " + Written(bone.turn);
    if (bone.isHidden) text += ", scale: " + Written(bone.RestScale());
    text += ", children: " + WriteBones(rig, index) + "},";
  }
  return '[' + text + ']';
}

std::vector<std::string> PlanFigures(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  const Rigs rigs(content);
  const FigureBook book(content, rigs);
  // Without figures nothing is planned, not even motions, and no complaints are returned.
  if (book.IsEmpty()) return {};
  // Every effect is made in red, warnings in nothing else.
  const std::map<std::string, MotionSet> sets =
      ReadMotionSets(content, rigs, [&](std::string_view effect) { return bundles.Has(ActionEffect(effect, "red")); });
  const Cast cast = Cast::Of(output, book);

  ModelPlan plan(output, bundles, content);
  for (const Cast::Hero& hero : cast.heroes) plan.PlanHero(hero, SetOfJob(sets, Cast::TownMotionCode));
  for (const Cast::Enemy& enemy : cast.enemies) plan.PlanEnemy(enemy);
  for (const Cast::Weapon& weapon : cast.weapons) plan.PlanWeapon(weapon);
  // Things() returns a map of its own, so its figures can be moved out instead of copied.
  for (auto& [bundle, thing] : book.Things()) plan.PlanThing(bundle, std::make_shared<Figure>(std::move(thing)), sets);
  // Comes after the cast and the things have asked for theirs, as it is meant for what is left
  // over.
  book.CheckTheRest();
  return PlanMotions(bundles, content, output, cast, sets);
}

}  // namespace Radez::QV::Tools::Figures
