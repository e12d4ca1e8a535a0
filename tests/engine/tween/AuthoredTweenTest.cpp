/*
 * Checks tween components whose settings are fields, filled in by name as a template would do it.
 * Author switches the object off before it adds the component, the test then sets the remaining
 * fields, and SetActive(true) brings the tween to life with all of them in place. From there
 * frames of a tenth of a second are stepped and the object's position, scale, rotation, colour or
 * alpha is compared. The component's Tween() gives the running tween, which can be put into a
 * sequence or restarted.
 */
#include <gtest/gtest.h>

#include "engine/core/Transform.h"
#include "engine/tween/Sequence.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/tween/TweenPath.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiTweens.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// Fills a component's fields as a template does.
template <class T>
void SetField(T& component, std::string_view name, const auto& value) {
  // The assertion leaves only this helper when the name is unknown; the test itself goes on with
  // the field unset.
  const Field* field = RecordTypeOf<T>().Find(name);
  ASSERT_TRUE(field) << name;
  // Copy is given nothing but addresses, so the value must have exactly the field's type. That is
  // why callers spell out Seconds(0.2) or std::optional(vec3(0)) instead of passing a bare number
  // or vector.
  field->Type->Copy(field->In(static_cast<void*>(&component)), &value);
}

Ref<SceneObject> NewImage() {
  const Ref<SceneObject> object = NewObject("image");
  object->AddComponent<Image>();
  return object;
}

// On an inactive object: it is created when that is switched on.
template <class T>
Ref<T> Author(const Ref<SceneObject>& object, Ease ease = Ease::Linear) {
  // Must come before AddComponent, or the tween could come to life with fields that are not filled
  // in yet.
  object->SetActive(false);
  const Ref<T> tween = object->AddComponent<T>();
  // Two frames of 0.1s, so that a single step lands exactly halfway unless a test sets another
  // duration.
  SetField(*tween, "duration", Seconds(0.2));
  SetField(*tween, "ease", ease);
  return tween;
}

TEST(TweenAnimations, AppearFromWhereTheTemplateSays) {
  const Ref<SceneObject> card = NewImage();
  const Ref<RectTransform> place = RectTransform::Of(card);
  place->SetAnchoredPosition({10, 20});
  const Ref<CanvasGroup> group = card->AddComponent<CanvasGroup>();
  const Ref<TweenAnimation> slide = Author<TweenAnimation>(card), fade = Author<TweenAnimation>(card);
  // Only "from" is given, so the tween ends where the card already stands. Being relative, it
  // begins at 20 - 40 = -20 and passes 0 halfway.
  SetField(*slide, "from", std::optional(vec3(0, -40, 0)));
  SetField(*slide, "isRelative", true);
  SetField(*fade, "kind", TweenKind::Fade);
  SetField(*fade, "from", std::optional(vec3(0)));
  // It does not run by itself, yet its start value is expected at once: the alpha is 0 after
  // SetActive and stays there until the sequence below plays it.
  SetField(*fade, "playsByItself", false);
  card->SetActive(true);
  EXPECT_EQ(place->AnchoredPosition(), vec2(10, -20));  // nothing flashes up
  EXPECT_EQ(group->Alpha(), 0);
  FrameLoop::Step(0.1s);
  EXPECT_EQ(place->AnchoredPosition(), vec2(10, 0));
  FrameLoop::Steps(3, 0.1s);
  EXPECT_EQ(place->AnchoredPosition(), vec2(10, 20));
  EXPECT_EQ(group->Alpha(), 0);

  // The same two tweens now run one after the other, 0.2s each. GoTo(0s) puts the card back to -20
  // at once; after three frames the slide is over and the fade is halfway, and the fourth brings
  // it to 1.
  const Sequence opening = NewSequence();
  opening.Append(slide->Tween()).Append(fade->Tween()).GoTo(0s).Play();
  EXPECT_EQ(place->AnchoredPosition(), vec2(10, -20));
  FrameLoop::Steps(3, 0.1s);
  EXPECT_EQ(group->Alpha(), 0.5f);
  FrameLoop::Step(0.1s);
  EXPECT_EQ(group->Alpha(), 1);
}

TEST(TweenAnimations, EachKindMovesItsOwnValue) {
  struct Case {
    TweenKind kind;
    vec3 to;
    std::function<float(SceneObject&)> value;
    float half;
  };
  // The last number is the value after 0.1s of 0.2s. Rotate takes the shorter way to 300 degrees,
  // that is 60 degrees backwards, and stands at -30 or 330 halfway; Turn goes the whole 300 and
  // stands at 150.
  const Case cases[] = {
      {TweenKind::Move, vec3(8, 0, 0), [](SceneObject& o) { return RectTransform::Of(&o)->AnchoredPosition().x; }, 4},
      {TweenKind::Scale, vec3(3), [](SceneObject& o) { return o.Transform()->LocalScale().y; }, 2},
      {TweenKind::Rotate, vec3(0, 0, 300), [](SceneObject& o) { return o.Transform()->LocalEuler().z; }, 330},
      {TweenKind::Turn, vec3(0, 0, 300), [](SceneObject& o) { return o.Transform()->LocalEuler().z; }, 150},
      {TweenKind::Fade, vec3(0), [](SceneObject& o) { return o.GetComponent<Image>()->Color().a; }, 0.5f},
      {TweenKind::Fill, vec3(0), [](SceneObject& o) { return o.GetComponent<Image>()->FillAmount(); }, 0.5f},
      {TweenKind::Colour, vec3(0), [](SceneObject& o) { return o.GetComponent<Image>()->Color().g; }, 0.5f},
  };
  for (const Case& each : cases) {
    const Ref<SceneObject> object = NewImage();
    const Ref<TweenAnimation> animation = Author<TweenAnimation>(object);
    SetField(*animation, "kind", each.kind);
    // Both targets are set whatever the kind, which keeps the loop free of special cases.
    SetField(*animation, "to", std::optional(each.to));
    SetField(*animation, "toColor", std::optional(Colour::Black));
    object->SetActive(true);
    FrameLoop::Step(0.1s);
    EXPECT_NEAR(each.value(*object), each.half, 0.001) << static_cast<int>(each.kind);
  }
}

TEST(TweenPaths, LeadThroughTheirPointsAtASteadyPace) {
  for (const bool isCurved : {false, true}) {
    const Ref<SceneObject> walker = NewObject("walker");
    // No ease is chosen here, and the pace is still expected to be even.
    const Ref<TweenPath> path = Author<TweenPath>(walker, Ease::Unset);
    // The walker starts at the origin, so the straight way is 1 + 3 + 4 = 8 long. At 10 a second
    // it covers 1 in each frame and reaches the last point within the ten frames below.
    SetField(*path, "points", std::vector{vec3(0, 0, 1), vec3(0, 0, 4), vec3(4, 0, 4)});
    SetField(*path, "isCurved", isCurved);
    SetField(*path, "looksAhead", true);
    SetField(*path, "isSpeedBased", true);
    SetField(*path, "duration", Seconds(10));  // a second
    walker->SetActive(true);
    const Ref<Transform> place = walker->Transform();
    float longest = 0;
    vec3 last = place->LocalPosition();
    path->Tween().OnStep([&] {
      // The straight distance between two frames is never longer than the way along the path, and
      // shorter where a corner is cut. So only an upper limit, 1 and a little for rounding, is
      // checked.
      longest = std::max(longest, glm::distance(last, place->LocalPosition()));
      last = place->LocalPosition();
    });
    FrameLoop::Steps(2, 0.1s);
    EXPECT_NEAR(last.z, 2, 0.05);
    EXPECT_GT(place->Forward().z, 0.95f);
    FrameLoop::Steps(8, 0.1s);
    EXPECT_EQ(last, vec3(4, 0, 4));
    EXPECT_GT(place->Forward().x, 0.95f);
    EXPECT_LE(longest, 1.001f);
    // The tween has already ended, so this also needs an authored tween to stay usable after its
    // end.
    path->Tween().Restart();
    EXPECT_EQ(place->LocalPosition(), vec3());
    FrameLoop::Step(0.1s);
    EXPECT_NEAR(place->LocalPosition().z, 1, 0.01);
  }
}

}  // namespace
}  // namespace Engine
