/*
 * Tells what a player could see and touch at this moment, and finds objects by the names that
 * roads use. Find goes down a path name by name; SeenBelow gathers the visible objects under the
 * last finds and puts them in reading order. On top of that, FindTouch and Targets ask whether a
 * finger would reach an object, and yield a point or the hindrance. Screens and popups are asked
 * of their managers, where an empty name means that something is still changing. Nothing is kept
 * between calls, so each answer holds only for the current frame.
 */
#include "driver/Sight.h"

#include "engine/render/Camera.h"
#include "engine/ui/Hits.h"
#include "engine/ui/Screen.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::Roads::Sight {
namespace {

using Engine::Transform;
using SceneManagements::SceneRootManager;
using UI::Popup::PopupBase;
using UI::Popup::PopupManager;
using Objects = std::vector<Ref<SceneObject>>;
using Test = std::function<bool(const SceneObject&)>;

// One disabled canvas or faded group anywhere above hides the object. Each group's alpha is judged
// alone: two of 0.1 above each other still count as seen.
bool IsSeen(const SceneObject& object) {
  for (const Transform* part = object.Transform(); part; part = part->Parent()) {
    const auto canvas = part->GetComponent<Engine::Canvas>();
    const auto group = part->GetComponent<Engine::CanvasGroup>();
    if ((canvas && !canvas->Enabled()) || (group && group->Alpha() <= 0.01f)) return false;
  }
  return true;
}

// Most objects fail the test, which is quick to ask.
void CollectSeen(SceneObject& object, const Test& test, Objects& found) {
  // An inactive or leaving object ends the search for its whole branch; one that merely fails the
  // test does not, and its children are still asked.
  if (!object.ActiveInHierarchy() || object.IsLeaving()) return;
  // The count keeps an object from being listed twice when one top lies below another.
  if (test(object) && IsSeen(object) && std::ranges::count(found, Ref<SceneObject>(&object)) == 0) found.emplace_back(&object);
  for (Transform* child : object.Transform()->Children()) CollectSeen(*child->Host(), test, found);
}

Objects Roots() {
  Objects roots;
  for (SceneObject* root : Engine::Detail::ActiveRoots()) roots.emplace_back(root);
  return roots;
}

Objects SeenBelow(const Objects& tops, const Test& test) {
  Objects found;
  for (const Ref<SceneObject>& top : tops) CollectSeen(*top, test, found);
  constexpr float lineHeight = 20;
  // Sorts like a reader: screen points count upwards, so the minus puts higher objects first, and
  // rounding to 20 units makes lines. Heights 405 and 398 both give 20 and are ordered by x; 385
  // gives 19 and comes later.
  const auto place = [](const Ref<SceneObject>& object) {
    const vec2 point = ScreenPointOf(*object);
    return std::pair(-std::round(point.y / lineHeight), point.x);
  };
  std::stable_sort(found.begin(), found.end(), [&](const auto& a, const auto& b) { return place(a) < place(b); });
  return found;
}

std::string TextOf(const SceneObject& object) {
  const auto label = object.GetComponent<Engine::Label>();
  return label && label->Enabled() ? label->Text() : std::string();
}

// '@' asks for exactly the localised text of a key, quotes for a part of a text, and anything else
// for the object's exact name. The last two tests keep a view, so they must not outlive the path.
Test TestFor(std::string_view name) {
  if (name.starts_with('@')) return [text = Engine::Localize(name.substr(1))](const SceneObject& object) { return TextOf(object) == text; };
  if (name.starts_with('"'))
    return [words = name.substr(1, name.size() - 2)](const SceneObject& object) { return TextOf(object).find(words) != std::string::npos; };
  return [name](const SceneObject& object) { return object.Name() == name; };
}

// A term has slashes of its own, and a text may have them.
std::size_t EndOfFirstName(std::string_view path) {
  // A term takes the whole rest of the path, so nothing can follow it. For a quoted text the
  // search for the slash starts at its closing quote, so "1/2" in quotes stays whole.
  if (path.starts_with('@')) return path.size();
  return std::min(path.find('/', path.starts_with('"') ? path.find('"', 1) : 0), path.size());
}

std::optional<vec2> AsPoint(std::string_view name) {
  const std::size_t comma = name.find(',');
  if (comma == std::string_view::npos) return std::nullopt;
  const auto x = Engine::Parse<float>(name.substr(0, comma)), y = Engine::Parse<float>(name.substr(comma + 1));
  // Roads count y from the top, the engine from the bottom: on a screen 1000 high, "10,200"
  // becomes (10, 800). A name with a comma that is not two numbers is no point and is sought as a
  // name.
  return x && y ? std::optional(vec2(*x, static_cast<float>(Engine::Screen::Height()) - *y)) : std::nullopt;
}

// Empty when a finger on the middle of the object gets at it, or at the control that it is a part of.
std::string HindranceOf(const SceneObject& object) {
  const vec2 point = ScreenPointOf(object);
  if (point.x < 0 || point.y < 0 || point.x > Engine::Screen::Width() || point.y > Engine::Screen::Height())
    return "it lies off the screen";
  const std::vector<Engine::TouchHit> hits = Engine::HitsAt(point);
  // In the world, whoever takes the touch finds out himself what is under it.
  if (!Engine::RectTransform::Of(object.Transform())) return IsSettled() ? "" : "nothing stands yet";
  if (hits.empty()) return "nothing takes a touch there";
  const SceneObject& taker = *hits.front().Object;
  const auto control = taker.GetComponentInParents<Engine::PointerTrigger>();
  // The hit may be a part of the object or a parent of it, or both may belong to one control, as a
  // label and the picture behind it do on a button.
  const bool isOwn = taker.Transform()->IsBelow(*object.Transform()) || object.Transform()->IsBelow(*taker.Transform()) ||
                     (control && object.Transform()->IsBelow(*control->Transform()));
  if (!isOwn) return "the touch is taken by " + PathOf(taker);
  // A trigger that is no Control cannot be switched off here and counts as reachable.
  const auto button = control.As<Engine::Control>();
  return button && !button->IsEffective() ? SwitchedOff : "";
}

}  // namespace

std::string StandingScreen() {
  const SceneRootManager& scenes = SceneRootManager::Instance();
  // Callers read the empty name as "not standing yet", so it is given for loading, for changing
  // and for no screen alike.
  if (scenes.IsLoading().Value() || !scenes.NowSceneRoot()) return "";
  const SceneManagements::ScreenChanger& changer = scenes.NowSceneRoot()->ScreenChanger();
  return changer.IsChanging() || !changer.NowScreen() ? "" : changer.NowScreen()->Host()->Name();
}

std::string PathOf(const SceneObject& object) {
  std::string path = object.Name();
  for (const Transform* above = object.Transform()->Parent(); above; above = above->Parent()) path = above->Name() + "/" + path;
  return path;
}

// For a rectangle it is the middle, wherever its pivot lies; for an object in the world, its
// position through the main camera, or (0, 0) without one.
vec2 ScreenPointOf(const SceneObject& object) {
  if (const Engine::RectTransform* rectangle = Engine::RectTransform::Of(object.Transform()))
    return Engine::Ui::LocalToScreenPoint(*rectangle, rectangle->Rect().Centre());
  const Ref<Engine::Camera> camera = Engine::Camera::Main();
  return camera ? vec2(camera->WorldToScreenPoint(object.Transform()->Position())) : vec2(0);
}

Objects Find(std::string_view path) {
  Objects found = Roots();
  while (!path.empty()) {
    std::string_view name = path.substr(0, EndOfFirstName(path));
    // The extra 1 is the slash; min stops at the end after the last name.
    path.remove_prefix(std::min(name.size() + 1, path.size()));
    const std::size_t mark = name.rfind('#');
    // "Item#2" is the second Item in reading order. When no number follows the '#', it belongs to
    // the name.
    const auto number = mark == std::string_view::npos ? std::nullopt : Engine::Parse<std::uint32_t>(name.substr(mark + 1));
    found = SeenBelow(found, TestFor(number ? name.substr(0, mark) : name));
    // Counted from 1; 0 or a number beyond the finds leaves nothing, and the names after it then
    // find nothing either.
    if (number) found = *number >= 1 && *number <= found.size() ? Objects{found[*number - 1]} : Objects{};
  }
  return found;
}

std::string FrontPopup() {
  const PopupManager& popups = PopupManager::Instance();
  // While any popup closes, none counts as the front one, and the last opened counts only when it
  // is fully open.
  if (!popups.IsOpened() || popups.IsExistClosingPopup()) return "";
  const PopupBase& popup = *popups.Opened().back();
  if (popup.NowStatus() != PopupBase::StatusType::Opened) return "";
  return popup.Label().empty() ? popup.Host()->Name() : popup.Category() + "/" + popup.Label();
}

bool IsSettled() {
  const PopupManager& popups = PopupManager::Instance();
  // With a popup open, only the popup must stand; the screen behind it is not asked.
  return !popups.IsExistClosingPopup() && (popups.IsOpened() ? !FrontPopup().empty() : !StandingScreen().empty());
}

bool Shows(std::string_view name) {
  const SceneRootManager& scenes = SceneRootManager::Instance();
  // The name of a scene is settled here and is not sought among the objects.
  if (scenes.IsExistSceneInControlData(name)) return scenes.NowSceneName().Value() == name && !scenes.IsLoading().Value();
  if (name == FrontPopup() || name == StandingScreen()) return true;
  // The objects of screens and popups are there long before they stand.
  return std::ranges::any_of(Find(name), [](const Ref<SceneObject>& object) {
    return !object->GetComponent<SceneManagements::ScreenPresenterBase>() && !object->GetComponent<PopupBase>();
  });
}

Touch FindTouch(std::string_view name) {
  // A point is taken as it is, without asking what lies there.
  if (const std::optional<vec2> point = AsPoint(name)) return {point};
  Touch touch{.Hindrance = "it is not seen"};
  for (const Ref<SceneObject>& object : Find(name)) {
    // The first object that can be touched wins; if none can, the hindrance of the last one is
    // reported.
    touch = TouchOn(*object);
    if (touch.Point) break;
  }
  return touch;
}

Touch TouchOn(const SceneObject& object) {
  std::string hindrance = HindranceOf(object);
  return hindrance.empty() ? Touch{ScreenPointOf(object)} : Touch{.Hindrance = std::move(hindrance)};
}

std::vector<std::string> Texts() {
  std::vector<std::string> texts;
  for (const Ref<SceneObject>& label : SeenBelow(Roots(), [](const SceneObject& object) { return !TextOf(object).empty(); }))
    texts.push_back(TextOf(*label));
  return texts;
}

// The reverse of AsPoint, rounded to whole units: (10, 800) on a screen 1000 high is "10,200".
std::string NameOf(vec2 screenPoint) {
  return Engine::Format("{0},{1}", std::lround(screenPoint.x), Engine::Screen::Height() - std::lround(screenPoint.y));
}

std::vector<Target> Targets() {
  const auto isTarget = [](const SceneObject& object) {
    // The trigger is asked first, so that the touch is only tried on objects that could take one.
    return object.GetComponent<Engine::PointerTrigger>() && HindranceOf(object).empty();
  };
  std::vector<Target> targets;
  for (const Ref<SceneObject>& object : SeenBelow(Roots(), isTarget)) targets.push_back({PathOf(*object), ScreenPointOf(*object)});
  return targets;
}

std::string WhoTakesTouches() {
  const std::vector<Engine::TouchHit> hits = Engine::HitsAt(vec2(Engine::Screen::Width(), Engine::Screen::Height()) / 2.0f);
  return "touches go to " + (hits.empty() ? "nobody" : PathOf(*hits.front().Object));
}

std::string Whereabouts() {
  const std::string screen = StandingScreen(), popup = FrontPopup();
  return "scene " + SceneRootManager::Instance().NowSceneName().Value() + ", screen " + (screen.empty() ? "(changing)" : screen) +
         (popup.empty() ? "" : ", popup " + popup);
}

// Go adds this to a Mishap while the game runs, so it must also work in the middle of a change of
// screens. Only buttons that a finger would reach are listed.
std::string Describe() {
  std::string text = "  " + Whereabouts() + "\n  buttons:";
  const auto isButton = [](const SceneObject& object) { return object.GetComponent<Engine::Control>() && HindranceOf(object).empty(); };
  for (const Ref<SceneObject>& button : SeenBelow(Roots(), isButton)) text += " " + button->Name();
  text += "\n  texts:";
  for (const std::string& each : Texts()) text += " \"" + each + "\"";
  return text;
}

}  // namespace Radez::QV::Roads::Sight
