/*
 * Reads YAML into typed fields, scenes, templates and rectangles, and checks both the results and
 * the messages for mistakes. The types at the top are registered so that data can choose them by
 * name; Everything covers the kinds of plain values, while Panel has the references that are wired
 * by name. The fixture writes a scene file, loads it and steps the frame loop before it looks at
 * the first root object. References that find nothing do not stop a load but are listed by
 * Content::UnwiredReferences, whereas malformed content throws FormatError.
 */
#include "engine/data/content/Content.h"

#include <gtest/gtest.h>

#include "engine/core/Asset.h"
#include "engine/core/InterfaceLayers.h"
#include "engine/core/Methods.h"
#include "engine/core/Scenes.h"
#include "engine/core/Transform.h"
#include "engine/data/DateTime.h"
#include "engine/data/Log.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/ContentReader.h"
#include "engine/data/content/Theme.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Ease.h"
#include "engine/ui/RectTransform.h"
#include "tests/support/ContentFolder.h"

namespace Engine {

// Settings that data chooses by name. Two of them share a short one.
struct Condition : Asset {
  FIELDS(Condition, (float, distance, 1))
};
// No test writes centre in the data: it has to be found by the name of the field, which shows that
// settings inside a component are wired too.
struct Near : Condition {
  FIELDS(Near, (Ref<Transform>, centre), (std::vector<Ref<Condition>>, others))
};
REGISTER(Near)
namespace Fight {
// Shares its short name with the Timer in Town, so content must write Fight.Timer; plain Timer is
// refused as ambiguous.
struct Timer : Condition {
  FIELDS(Timer, (int, rounds))
};
REGISTER(Timer)
}  // namespace Fight
namespace Town {
struct Timer : Condition {};
REGISTER(Timer)
struct Other : Asset {
  // Registered but no Condition, so naming it where a Condition is wanted must fail although the
  // type exists.
  FIELDS(Other, (int, value))
};
REGISTER(Other)
}  // namespace Town

namespace {

// The defaults differ from zero and from empty text, so a field that was left out can be told from
// one that was read.
struct Inner {
  FIELDS(Inner, (int, number, 3), (std::string, text, "x"))
};
struct Everything : Asset {
  FIELDS(Everything, (std::int8_t, small, 1), (std::uint64_t, big), (float, rate), (bool, isOn), (std::string, text, "default"),
         (Ease, ease), (vec3, place), (quat, turn), (Colour, colour), (Seconds, delay), (DateTime, start), (std::vector<Inner>, list),
         (Inner, inner), (std::optional<int>, maybe, 7), (Ref<Condition>, condition))
};
REGISTER(Everything)

struct Tab {
  FIELDS(Tab, (Ref<SceneObject>, icon), (std::string, text))
};
struct Panel : Component {
  // The field names matter as much as their types: a reference that the data leaves out is looked
  // for under the name of its field, such as closeButton or frame.
  FIELDS(Panel, (std::string, title, "none yet"), (Ref<Panel>, closeButton), (Ref<Engine::Transform>, frame), (Tab, tab),
         (std::vector<Tab>, rows), (Ref<Near>, near), (Ref<Everything>, settings), (Ref<SceneObject>, cell), (MethodCall, onOpened))
};
REGISTER(Panel)

class Contents : public testing::Test {
protected:
  // Writes the file first, then gives the load two frames. Result throws if the load failed, which
  // the tests for broken scenes count on, and at(0) throws if the scene has no root.
  static Ref<SceneObject> LoadScene(const std::string& name, const std::string& yaml) {
    ContentFolder::Write("scenes/" + name + ".yaml", yaml);
    const Operation<Scene> loading = Scenes::Load(name);
    FrameLoop::Steps(2);
    return loading.Result().RootObjects().at(0);
  }
  static Ref<Panel> PanelOf(const Ref<SceneObject>& root, std::string_view name) { return root->FindBelow(name)->GetComponent<Panel>(); }
  // "object.field" of what found nothing.
  static std::vector<std::string> Unwired() {
    std::vector<std::string> all;
    for (const Content::Unwired& each : Content::UnwiredReferences()) all.push_back(each.Object + '.' + each.Field);
    return all;
  }

  ContentFolder folder;
};

TEST_F(Contents, EveryKindOfValueIsRead) {
  // One entry may build on another: dim is gold at half opacity, so #ff8000 becomes red 255, green
  // 128, blue 0 and alpha 0.5.
  folder.Write("theme.yaml", "colours: {gold: \"#ff8000\", dim: gold 50%}\ntime: {quick: 0.25}\ntext: {title: 40}");
  folder.Write("resources/Set/All.yaml", R"(
type: Everything
small: 0012
big: 18446744073709551615
rate: .5
isOn: true
text: ~
ease: OutBack
place: [1, 2, -3]
turn: [0, 90, 0]
colour: dim
delay: time.quick
start: 2024-02-29 12:30
list: [{number: text.title}, {}]
inner: {text: 0012}
maybe:
condition: {type: Fight.Timer, rounds: 2, distance: 3}
)");
  const Ref<Everything> all = BuiltIn::Load<Everything>("Set/All");
  ASSERT_TRUE(all);
  EXPECT_EQ(all->Name(), "All");
  // The leading zeros do not make the number octal, and in a text field the same 0012 keeps all
  // four characters.
  EXPECT_EQ(all->small, 12);
  EXPECT_EQ(all->big, UINT64_MAX);
  EXPECT_EQ(all->rate, 0.5f);
  EXPECT_TRUE(all->isOn);
  // A written null replaces the default: text becomes empty instead of "default", and maybe
  // becomes nullopt instead of 7.
  EXPECT_EQ(all->text, "");
  EXPECT_EQ(all->ease, Ease::OutBack);
  EXPECT_EQ(all->place, vec3(1, 2, -3));
  // The three numbers are angles in degrees: 90 about the second axis turns forward to the right.
  EXPECT_TRUE(Same(all->turn * Axis::Forward, Axis::Right));
  EXPECT_EQ(all->colour, (Colour{1, 128 / 255.0f, 0, 0.5f}));
  EXPECT_EQ(all->delay, 250ms);
  EXPECT_EQ(all->start, DateTime::Of(2024, 2, 29, 12, 30));
  ASSERT_EQ(all->list.size(), 2u);
  // The first entry takes 40 from the theme; the second is an empty map and keeps the default 3.
  EXPECT_EQ(all->list[0].number, 40);
  EXPECT_EQ(all->list[1].number, 3);
  EXPECT_EQ(all->inner.text, "0012");
  EXPECT_EQ(all->maybe, std::nullopt);
  const auto timer = all->condition.As<Fight::Timer>();
  ASSERT_TRUE(timer);
  EXPECT_EQ(timer->rounds, 2);
  EXPECT_EQ(timer->distance, 3);
  EXPECT_EQ(Theme::ColourOf("gold 20%").a, 0.2f);
  EXPECT_THROW(Theme::NumberOf("time.long"), NotFoundError);
}

TEST_F(Contents, AMistakeIsToldWithItsLine) {
  const std::vector<std::pair<const char*, const char*>> mistakes = {
      {"small: 128", "3: 128 is beyond the range of its field"},
      {"small: 0x12", "3: expected a whole number, found \"0x12\""},
      {"big: -1", "3: -1 is beyond the range of its field"},
      {"rate: [1]", "3: expected a number, found a list"},
      {"isOn: yes", "3: expected true or false, found \"yes\""},
      {"ease: Wild", "3: expected one of Unset, Linear"},
      {"place: [1, 2]", "3: expected a list of 3 numbers, found a list"},
      {"colour: #ffffff", "3: expected a colour of the theme, or one like \"#e83750\" in quotes, found nothing"},
      {"start: 2023-02-29", "3: expected a day that the calendar has"},
      {"list: {number: 1}", "3: expected a list, found a map"},
      {"inner: {\n  nmber: 1}", "4: Inner has no field nmber, only number, text"},
      {"small: 1\nbig: 1\nsmall: 2", "5: the key small stands here twice"},
      {"condition: {type: Timer}", "3: Timer may mean Engine::"},
      {"condition: {type: Other}", "3: no settings that fit here are named Other"},
      {"condition: {distance: 2}", "3: settings lack their type"},
      {"text: &a b\ninner: {text: *a}", "4: anchors are not for content"},
      {"text: \"open", "3: illegal EOF in scalar"},
  };
  int number = 0;
  for (const auto& [yaml, message] : mistakes) {
    // Each snippet gets a file name of its own, so no load can be answered from an earlier one.
    const std::string name = std::to_string(++number);
    folder.Write("resources/" + name + ".yaml", std::string("type: Everything\n\n") + yaml);
    try {
      BuiltIn::Load<Everything>(name);
      // Reached only if the load did not throw, which is itself the failure.
      ADD_FAILURE() << yaml;
    } catch (const FormatError& error) {
      EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << yaml << "\n" << error.what();
      EXPECT_TRUE(error.Where().starts_with("resources/" + name + ".yaml:")) << error.Where();
    }
  }
}

TEST_F(Contents, LayersAreAddedAndTakenAwayByName) {
  constexpr static EnumName names[] = {{"UI", 5}, {"Ally", 13}, {"Enemy/Move", 30}};
  const Content::LayerNames forContent(names);
  EXPECT_EQ(ReadLayerMask("Ally + Enemy/Move"), 1u << 13 | 1u << 30);
  // The terms apply from left to right: World starts with all but the interface layers, then bit
  // 13 is cleared and bit 5 is set.
  EXPECT_EQ(ReadLayerMask("World - Ally + UI"), (~InterfaceLayers & ~(1u << 13)) | 1u << 5);
  // One bad term spoils the whole expression, even beside a known name. The signs need spaces
  // around them, so Ally+UI is read as a single unknown name.
  for (const char* unknown : {"", "Nobody", "Ally + Nobody", "World - ", "Nobody - Ally", "Ally+UI"})
    EXPECT_FALSE(ReadLayerMask(unknown)) << unknown;
}

TEST_F(Contents, AMistakeEndsTheLoadOfItsScene) {
  // Among these are a scene that is a map instead of a list, an object without a name, a misspelt
  // field, and layer 32, one past the last bit of a 32-bit mask.
  for (const char* yaml : {"- name: A\n  components: [Unknown]", "- name: A\n  colour: red", "- components: [Panel]", "name: A",
                           "- name: A\n  set: {Panel.title: x}", "- template: Missing", "- name: A\n  components: [{Panel: {titel: x}}]",
                           "- name: A\n  layer: 32", "- name: A\n  children: [{name: B, active: 1}]"}) {
    folder.Write("scenes/Broken.yaml", yaml);
    EXPECT_THROW(LoadScene("Broken", yaml), FormatError) << yaml;
    // Every round reuses the name Broken, so the content is opened anew before the next file is
    // written.
    Content::Open({Folders::Data() / "content"});
  }
  // A scene that does not exist is a different error from one that is malformed, and it appears
  // only when the result is asked for.
  const Operation<Scene> missing = Scenes::Load("Missing");
  FrameLoop::Steps(2);
  EXPECT_THROW(missing.Result(), NotFoundError);
}

TEST_F(Contents, ReferencesFindTheirObjectsByName) {
  const Ref<SceneObject> root = LoadScene("Wired", R"(
- name: Top
  tag: Player
  layer: 8
  position: [1, 0, 0]
  components:
    - Panel:
        title: Words/Home
        rows: [{icon: Far/icon}, {icon: Nowhere}, {}]
        near: {distance: 2}
  children:
    - name: Deep
      children:
        - {name: closeButton, components: [Panel]}
        - {name: centre, position: [0, 1, 0]}
    - {name: closeButton}
    - name: tab
      children: [{name: icon, active: false}]
- name: Other
  components: [{Panel: {closeButton: none, frame: Top, tab: {icon: none}, cell: none}}]
  children: [{name: closeButton, components: [Panel]}, {name: near}]
- name: Far
  children: [{name: icon}]
)");
  EXPECT_EQ(root->Tag(), "Player");
  EXPECT_EQ(root->Layer(), 8);
  const Ref<Panel> panel = root->GetComponent<Panel>();
  EXPECT_EQ(panel->title, "Words/Home");
  // The closeButton directly below Top lies closer but has no Panel, so the deeper one is taken.
  EXPECT_EQ(panel->closeButton->Transform()->Parent()->Name(), "Deep") << "the nearest that has such a component";
  EXPECT_FALSE(panel->frame);
  // The field icon inside tab is looked for below the object named tab, so it does not end up at
  // the icon of Far. That the object is inactive does not matter.
  EXPECT_EQ(panel->tab.icon->Transform()->Parent()->Name(), "tab");
  EXPECT_EQ(panel->rows[0].icon->Transform()->Parent()->Name(), "Far");
  EXPECT_FALSE(panel->rows[1].icon);
  // Found below Deep: Top stands at (1, 0, 0) and centre adds (0, 1, 0).
  EXPECT_EQ(panel->near->centre->Position(), vec3(1, 1, 0));

  const Ref<Panel> other = Scenes::Find("Wired").RootObjects()[1]->GetComponent<Panel>();
  // Writing none keeps the reference empty although a fitting child exists, and it is not reported
  // as unwired either.
  EXPECT_FALSE(other->closeButton);
  EXPECT_EQ(other->frame, root->Transform());
  const std::vector<std::string> unwired = Unwired();
  // A set holds a name once at most, so this only asks whether Top.frame is listed at all, while
  // the next check wants exactly one entry.
  EXPECT_EQ(std::set(unwired.begin(), unwired.end()).count("Top.frame"), 1u);
  EXPECT_EQ(std::ranges::count(unwired, "Top.rows.icon"), 1);
  EXPECT_EQ(std::ranges::count_if(unwired, [](const std::string& each) { return each.starts_with("Other."); }), 0);
}

TEST_F(Contents, TemplatesAreCopiedWithTheirChanges) {
  folder.Write("templates/ui/Button.yaml", R"(
name: Button
components: [{Panel: {title: old, near: {distance: 5}, settings: Shared}}]
children:
  - name: label
    components: [{Panel: {title: label, tab: {text: t}}}]
  - name: frame
)");
  // A template may be built from another: Row is a Button, with label and frame, that gets a
  // second Button as its third child.
  folder.Write("templates/Row.yaml", "- {template: ui/Button, name: Row, children: [{template: ui/Button}]}");
  folder.Write("resources/Shared.yaml", "type: Everything\nsmall: 3");
  const Ref<SceneObject> root = LoadScene("Templates", R"(
- name: Top
  components: [{Panel: {cell: {template: Row}}}]
  children:
    - template: ui/Button
      name: first
      active: false
      set: {Panel.title: new, Panel.rows: [{icon: label}], Panel.near: {distance: 1}, label/Panel.tab.text: u, frame.active: false, frame.position: [0, 2, 0]}
      components: [{Panel: {rows: [{icon: added}, {icon: Top}, {text: three}]}}]
      children:
        - {name: label, children: [{name: inside}]}
        - {name: added, children: [{name: centre}]}
    - {template: ui/Button, name: second}
)");
  const Ref<Panel> first = PanelOf(root, "first"), second = PanelOf(root, "second");
  EXPECT_EQ(first->title, "new");
  // The components written at the place of use change the Panel that the template brought instead
  // of adding a second one.
  EXPECT_EQ(first->GetComponents<Panel>().size(), 1u);
  ASSERT_EQ(first->rows.size(), 3u);
  // Panel.rows is given twice, in set with one row and under components with three. The latter
  // replaces the list and does not append to it.
  EXPECT_EQ(first->rows[0].icon->Name(), "added") << "what was written last holds";
  EXPECT_EQ(first->rows[1].icon, root);
  EXPECT_EQ(first->near->centre->Name(), "centre");
  EXPECT_EQ(first->frame->Parent(), first->Transform());
  EXPECT_EQ(first->frame->LocalPosition(), vec3(0, 2, 0));
  EXPECT_FALSE(first->frame->Host()->ActiveSelf());
  // The label written in the scene is merged into the template's label, so only added is new:
  // label, frame and added.
  EXPECT_EQ(first->Transform()->ChildCount(), 3);
  EXPECT_EQ(PanelOf(root, "label")->tab.text, "u");
  EXPECT_TRUE(first->Transform()->FindChild("label/inside"));

  // The second button shows that the changes went to the first copy and not into the template.
  EXPECT_EQ(second->title, "old");
  EXPECT_TRUE(second->frame->Host()->ActiveSelf());
  EXPECT_EQ(first->settings, second->settings) << "settings named by path are shared";
  EXPECT_EQ(first->settings->small, 3);
  EXPECT_NE(first->near.InstanceId(), second->near.InstanceId()) << "settings written inline are not";
  EXPECT_EQ(second->near->distance, 5);

  const Ref<SceneObject> cell = root->GetComponent<Panel>()->cell;
  EXPECT_TRUE(cell->IsTemplate());
  // A field that names a template holds the template itself and not a copy, so it equals what Load
  // returns.
  EXPECT_EQ(cell, BuiltIn::Load<SceneObject>("Row")) << "a template keeps its identity";
  EXPECT_EQ(Instantiate(cell)->Transform()->ChildCount(), 3);
  BuiltIn::Unload(cell);
  EXPECT_TRUE(cell) << "the scene still uses it";
}

TEST_F(Contents, RectanglesAreWrittenByTheirEdges) {
  folder.Write("templates/Icon.yaml", "name: Icon\ncomponents: [Image]");
  folder.Write("templates/Bar.yaml", "name: Bar\nrect: {left: 10, width: 100}\nchildren: [{template: Icon}]");
  const Ref<SceneObject> root = LoadScene("Rectangles", R"(
- name: Top
  rect: {size: [400, 200]}
  children:
    - {template: Bar, name: a}
    - {template: Bar, name: b, rect: {height: 50, top: 0}, set: {Icon.rect: {right: 20}}}
)");
  const auto corners = [&](std::string_view path) {
    const Rect area = RectTransform::Of(root->Transform()->FindChild(path)->Host())->WorldArea();
    return ToText(area.min) + ToText(area.max);
  };
  // Top reaches from (-200, -100) to (200, 100). Left 10 and width 100 give -190 to -90 for the
  // bar, and since it says nothing about its height, it spans that of Top. The icon fills the bar.
  EXPECT_EQ(corners("a/Icon"), "(-190.0, -100.0)(-90.0, 100.0)") << "what has no rectangle in the file is as large as its parent";
  // Height 50 at the top edge gives 50 to 100, and the icon's right edge lies 20 inside the bar:
  // -90 - 20 = -110.
  EXPECT_EQ(corners("b/Icon"), "(-190.0, 50.0)(-110.0, 100.0)");
}

struct Opening : Component {
  void OnMovieRequested() { ++requests; }
  int requests = 0;
};
REGISTER(Opening)
METHODS(Opening, OnMovieRequested)

TEST_F(Contents, AControlMayCallAMethod) {
  // The call names Door, yet the copy in the scene is called other. It must still reach the
  // Opening on that copy.
  folder.Write("templates/Door.yaml", "name: Door\ncomponents: [{Panel: {onOpened: Door.OnMovieRequested}}, Opening]");
  const Ref<SceneObject> root = LoadScene("Methods", R"(
- name: Top
  children:
    - {name: Opening, components: [Opening]}
    - {name: button, components: [{Panel: {onOpened: Opening.OnMovieRequested}}]}
    - {template: Door, name: other}
)");
  PanelOf(root, "button")->onOpened.Run();
  EXPECT_EQ(root->FindBelow("Opening")->GetComponent<Opening>()->requests, 1);
  PanelOf(root, "other")->onOpened.Run();
  EXPECT_EQ(root->FindBelow("other")->GetComponent<Opening>()->requests, 1);
  // Only the method's name is changed, so the target is still there and the error comes from the
  // unknown method, when it is run.
  PanelOf(root, "other")->onOpened.method = "Unknown";
  EXPECT_THROW(PanelOf(root, "other")->onOpened.Run(), std::logic_error);
  // A call that was never set does nothing and must not throw.
  MethodCall().Run();
}

TEST_F(Contents, SettingsInlineInASceneAreFreshAtEachLoad) {
  const std::string yaml = "- name: Top\n  components: [{Panel: {near: {distance: 2}}}]";
  // The changed 9 must not leak into the next load, which has to read 2 from the file again.
  LoadScene("Again", yaml)->GetComponent<Panel>()->near->distance = 9;
  Scenes::Unload("Again");
  FrameLoop::Steps(3);
  const Ref<SceneObject> root = LoadScene("Again", yaml);
  EXPECT_EQ(root->GetComponent<Panel>()->near->distance, 2);
  // Settings written inline belong to their scene, but an object that outlives the scene must keep
  // them alive as well.
  KeepAcrossScenes(root);
  Scenes::Unload("Again");
  FrameLoop::Steps(3);
  EXPECT_EQ(root->GetComponent<Panel>()->near->distance, 2);
}

}  // namespace
}  // namespace Engine
