/*
 * Loads the resources, templates and scenes as the game would, and tells what is wrong with them
 * in one error. CheckScenes puts the content into a recipe and plans the check; if it has to run,
 * ReadAll works while a Device stands in for the game's data. ReadAll begins with the texts,
 * because labels are compared with them, then loads built-in objects and scenes one after another.
 * It ends with the references that loading has left unwired.
 */
#include <regex>

#include "engine/core/Scenes.h"
#include "engine/data/Localization.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/Content.h"
#include "engine/ui/Label.h"
#include "game/app/scenes/SceneRoot.h"
#include "tools/checks/Checks.h"
#include "tools/checks/Device.h"
#include "tools/checks/Findings.h"

namespace Radez::QV::Tools {
namespace {

// Notes what the action throws and returns, so that the next file still gets its turn. A DataError
// with a place is expected to begin with it and two more characters: for the place "a.yaml:3", the
// first 10 characters are cut, because Findings keeps the place apart.
template <class Action>
void Attempt(const std::string& file, Findings& findings, Action action) {
  try {
    action();
  } catch (const Engine::DataError& mistake) {
    const bool hasPlace = !mistake.Where().empty();
    findings.Add(hasPlace ? mistake.Where() : file, std::string(mistake.what()).substr(hasPlace ? mistake.Where().size() + 2 : 0));
  } catch (const std::exception& error) { findings.Add(file, error.what()); }
}

// Nothing could lead to a screen that its scene does not list.
void CheckScreens(const Engine::Scene& scene, const std::string& file, Findings& findings) {
  using Screen = Engine::Ref<SceneManagements::ScreenPresenterBase>;
  for (const Engine::Ref<Engine::SceneObject>& object : scene.RootObjects()) {
    const auto root = object->GetComponent<SceneManagements::SceneRoot>();
    if (!root) continue;
    // The list is found by its name and cast without a check, so the field `screens` of SceneRoot
    // has to keep this name and type.
    const auto& listed = *static_cast<const std::vector<Screen>*>(root->Class().Fields().Find("screens")->In(root.Get()));
    for (const Screen& screen : root->GetComponentsInChildren<SceneManagements::ScreenPresenterBase>(true))
      if (std::ranges::count(listed, screen) == 0)
        findings.Add(file, Engine::Format("{0} is not among the `screens` of {1}", screen->Name(), object->Name()));
  }
}

// A label whose text reads like a term, but is none.
void CheckLabels(const Engine::SceneObject& root, const std::string& file, Findings& findings) {
  // "Words/Start" reads like a term; "and/or" and "Yes / No" do not, so ordinary text with a slash
  // passes.
  static const std::regex term("[A-Z][A-Za-z]+/[A-Z]\\w*");
  for (const auto& label : root.GetComponentsInChildren<Engine::Label>(true))
    if (!label->Literal() && std::regex_match(label->Text(), term) && !Engine::Localization::Find(label->Text()))
      findings.Add(file, Engine::Format("{0} shows {1}, which no file of texts/ has", label->Name(), label->Text()));
}

template <class Action>
void ForEachMatch(const Path& file, const std::regex& pattern, Action action) {
  std::istringstream lines(Engine::ReadText(file));
  std::string line;
  for (int number = 1; std::getline(lines, line); ++number)
    for (std::sregex_iterator match(line.begin(), line.end(), pattern), end; match != end; ++match) action((*match)[1].str(), number);
}

// One letter is missing, too many or another. Short names are often alike.
bool IsSlip(std::string_view shorter, std::string_view longer) {
  // After the swap, only lengths that are equal or differ by one go on. Two letters that have
  // changed places are two differences, and so no slip.
  if (shorter.size() > longer.size()) std::swap(shorter, longer);
  if (shorter.size() < 7 || longer.size() > shorter.size() + 1) return false;
  const auto [here, there] = std::ranges::mismatch(shorter, longer);
  const std::string_view rest(there, longer.end());
  // Past the first difference the rest must be equal. "moveSped" and "moveSpeed" part at index 7:
  // "d" is left of the shorter, "ed" of the longer, and "ed" without its first letter is "d". With
  // equal lengths, one letter is skipped in both. The test for equal names has to come first,
  // since substr(1) of an empty rest would throw.
  return shorter != longer && std::string_view(here + (shorter.size() == longer.size()), shorter.end()) == rest.substr(1);
}

// A field that a file does not mention may well stay empty, unless something in that file is nearly called like it.
void CheckSlips(const Path& content, Findings& findings) {
  static const std::regex name("\\bname: (\\w+)");
  // References that say what they wanted are reported by ReadAll itself; here are those that say
  // nothing.
  for (const Engine::Content::Unwired& each : Engine::Content::UnwiredReferences())
    if (const Path file = content / each.File; each.Wanted.empty() && std::filesystem::exists(file)) {
      // "panel.closeButton" gives "closeButton". Without a dot, rfind gives npos, and npos + 1 is
      // 0, so the whole name is taken.
      const std::string_view field = std::string_view(each.Field).substr(each.Field.rfind('.') + 1);
      ForEachMatch(file, name, [&](const std::string& object, int line) {
        if (IsSlip(object, field))
          findings.Add(each.File + ':' + std::to_string(line),
                       Engine::Format("{0} of {1} in {2} finds nothing; is it this {3}?", each.Field, each.Component, each.Object, object));
      });
    }
}

void ReadAll(const Path& content) {
  Findings findings;
  if (std::filesystem::exists(content / "texts"))
    for (const std::string_view language : Engine::Localization::Languages)
      Attempt("texts", findings, [&] { Engine::Localization::Use(language); });
  findings.Raise();  // without its texts, every label would read like a mistake
  for (const char* folder : {"resources", "templates"})
    for (const Path& file : Engine::FilesBelow(content / folder, ".yaml")) {
      const std::string name = file.lexically_relative(content);
      Attempt(name, findings, [&] {
        // The loader gets the path below the folder and without its ending:
        // resources/Models/a.yaml is asked for as "Models/a", while findings keep the longer name.
        const auto made = Engine::BuiltIn::Load<Engine::Object>(file.lexically_relative(content / folder).replace_extension().native());
        if (!made) findings.Add(name, "this can be nothing that the game knows");
        if (const auto object = made.As<Engine::SceneObject>()) CheckLabels(*object, name, findings);
      });
    }
  for (const Path& file : Engine::FilesBelow(content / "scenes", ".yaml")) {
    const std::string name = file.stem();
    // Loading goes on from frame to frame, and nothing else steps the frame loop here. The result
    // is asked for inside Attempt, so an error that it raises is noted under this scene's file.
    const auto loading = Engine::Scenes::Load(name);
    while (!loading.IsDone()) Engine::FrameLoop::Step();
    const std::string place = "scenes/" + name + ".yaml";
    Attempt(place, findings, [&] {
      CheckScreens(loading.Result(), place, findings);
      for (const auto& root : loading.Result().RootObjects()) CheckLabels(*root, place, findings);
    });
    // Each scene is left before the next is loaded, so that none is checked among the objects of
    // another.
    const auto leaving = Engine::Scenes::Unload(name);
    while (!leaving.IsDone()) Engine::FrameLoop::Step();
  }
  // Comes after the loading above, which is what leaves references unwired.
  for (const Engine::Content::Unwired& each : Engine::Content::UnwiredReferences())
    if (!each.Wanted.empty())
      findings.Add(each.File + ':' + std::to_string(each.Line),
                   Engine::Format("{0} of {1} in {2} finds no {3}", each.Field, each.Component, each.Object, each.Wanted));
  CheckSlips(content, findings);
  findings.Raise();
}

}  // namespace

void CheckScenes(OutputFolder& output, const Path& content) {
  Recipe recipe = CheckRecipe("scenes");
  // The path goes in beside the text, so a file that is moved or renamed is checked again as well.
  for (const char* folder : {"scenes", "templates", "resources", "texts", "sprites", "sounds"})
    for (const Path& file : Engine::FilesBelow(content / folder, ".yaml"))
      recipe.Add(file.lexically_relative(content).native()).Add(Engine::ReadText(file));
  if (std::filesystem::exists(content / "theme.yaml")) recipe.Add(Engine::ReadText(content / "theme.yaml"));
  output.Plan("checks/scenes", std::move(recipe), [&] {
    const Device device(output);  // some look up the player
    ReadAll(content);
    // A check makes nothing; reaching this line is its whole result, since ReadAll throws when it
    // has found something.
    return Bytes();
  });
  output.Make(OutputFolder::Hands::One);
}

}  // namespace Radez::QV::Tools
