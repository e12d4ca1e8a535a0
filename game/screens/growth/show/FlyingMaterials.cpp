/*
 * Turns the spent materials into a limited number of icons and times their flight. Setup must come
 * before StartView, since it makes the icons and stores the effect controller. The icons start one
 * after the other and later fall together; each landing goes out as EndItemAnimation, and the last
 * one makes the manager publish StartGrowupAnimation, which sets the animator going. Timers,
 * routine and landing count share one disposable, so StopItemAnimation ends them together.
 */
#include "game/screens/growth/show/FlyingMaterials.h"

#include <numbers>

#include "engine/core/Clock.h"
#include "engine/maths/Random.h"
#include "engine/tween/Tween.h"
#include "game/foundation/events/Growup.h"
#include "game/screens/growth/show/GrowupAnimation.h"
#include "game/screens/growth/show/GrowupEffects.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

REGISTER(GrowupAnimationItem)

namespace {

// So many of all the units at most, drawn blindly.
std::vector<std::string> DrawIcons(std::vector<Screens::SpentMaterial> materials, std::size_t most) {
  // The sum is 64 bits wide, so large stacks do not overflow it.
  std::int64_t left = 0;
  for (const Screens::SpentMaterial& material : materials) left += material.Amount;
  std::vector<std::string> icons;
  for (; left > 0 && icons.size() < most; --left) {
    // Picks one unit out of those left, so a material's chance grows with its amount. Range takes
    // ints, hence the cap.
    std::int64_t unit = Engine::Random::Range(0, static_cast<int>(std::min<std::int64_t>(left, INT32_MAX)));
    auto material = materials.begin();
    // Walks to the stack that holds the unit. With amounts 2 and 3, unit 3 passes the first stack,
    // becomes 1 and lands in the second. The unit has to be below left, or the walk would run past
    // the end; empty stacks are passed over.
    for (; unit >= material->Amount; ++material) unit -= material->Amount;
    --material->Amount;
    icons.push_back(material->IconAssetBundleName);
  }
  return icons;
}

}  // namespace

void GrowupAnimationItem::SetIcon(const std::string& iconAssetBundleName, float phase) {
  GetComponent<Icons::IconView>()->Icon().SetupBasicParts(Icons::IconInfo::SimpleIconInfo(iconAssetBundleName));
  turns = phase;
  height = Engine::Random::Range(-orbit.y, orbit.y);
}

void GrowupAnimationItem::StartAnimation() {
  Host()->SetActive(true);
  // Neither risen nor fallen is set back here: an icon serves for one flight, and Setup makes new
  // ones.
  Engine::Animate([this] { return risen; }, [this](float value) { risen = value; }, 1, riseTime)
      .Ease(Engine::Ease::OutCubic)
      .BoundTo(flight);
  // Places the icon at once, so that it is not seen where it was before its first frame.
  OnFrame();
}

void GrowupAnimationItem::StartEndStateAnimation() {
  // InBack first dips below 0, so 1 - fallen exceeds 1 and the icon swings outward before it falls
  // in.
  Engine::Animate([this] { return fallen; }, [this](float value) { fallen = value; }, 1, fallTime)
      .Ease(Engine::Ease::InBack)
      .OnComplete([this] {
        Host()->SetActive(false);
        Events::EndItemAnimation::Get().PublishScene();
      })
      .BoundTo(flight);
}

void GrowupAnimationItem::StopAnimation() {
  flight.Clear();
  Host()->SetActive(false);
}

void GrowupAnimationItem::OnFrame() {
  turns += turnsASecond * Engine::Clock::RealFrameTime();
  const float angle = 2 * std::numbers::pi_v<float> * turns;
  const vec2 onCircle(orbit.x * std::cos(angle), orbit.y * std::sin(angle) + height);
  // Scale 0.75 at the top of the circle, where the sine is 1, and 1.25 at the bottom, where it is
  // -1.
  const float nearness = 1 - 0.25f * std::sin(angle);  // the lower half of the circle is before him
  // risen leads from the source to the circle, and fallen then shrinks the offset to 0, the middle
  // of the parent.
  Transform()->SetLocalPosition(vec3(glm::mix(source, onCircle, risen) * (1 - fallen), 0));
  Transform()->SetLocalScale(vec3(nearness * (1 - 0.7f * fallen)));
}

void GrowupAnimationItemManager::Setup(const std::vector<Screens::SpentMaterial>& materials, Screens::GrowupType type,
                                       GrowupAnimationEffectController& effects) {
  // Icons and timers of an earlier growth must go before the members are set anew.
  DestroyItems();
  growupType = type;
  effectController = &effects;
  const std::vector<std::string> icons = DrawIcons(materials, maxItem);
  for (const std::string& icon : icons) {
    const float phase = static_cast<float>(itemIcons.size()) / static_cast<float>(icons.size());
    itemIcons.push_back(Engine::Instantiate(growupAnimationItem, itemIconRoot));
    // Negative, since an icon that starts later trails the others. By default the starts spread
    // over 0.5 s at 0.9 turns a second, up to 0.45 turns, which this half turn fills up to nearly
    // a full circle.
    itemIcons.back()->SetIcon(icon, -phase * 0.5f);  // the other half comes of their starting one after the other
  }
}

void GrowupAnimationItemManager::StartView(std::int32_t animationId) {
  // Indexed by GrowupType: the order must follow that enum, and a new type needs a cue here.
  constexpr std::string_view cues[] = {"SE_0021", "SE_0022", "SE_0023"};
  se = Media::PlayBuiltin(cues[static_cast<std::size_t>(growupType)]);
  // Without icons nothing would ever land, and size() - 1 below would wrap around to a huge count.
  if (itemIcons.empty()) return OnLanded(animationId);

  Engine::Timer(effectDelayTime).Subscribe([this] { effectController->SetItemStartEffectActive(true); }).AddTo(disposable);
  // Of three icons two landings are skipped and the third one counts. Listening begins before the
  // routine that makes them fall.
  Postman::SceneBroker()
      .Receive<Events::EndItemAnimation>()
      .Skip(itemIcons.size() - 1)
      .First()
      .Subscribe([this, animationId] { OnLanded(animationId); })
      .AddTo(disposable);
  StartItemAnimation().AddTo(disposable);
}

// By timers, since many icons begin in one frame.
Routine GrowupAnimationItemManager::StartItemAnimation() {
  // Not below 0, in case nextAnimationTime is set longer than the total. By default 1 - 0.5 leaves
  // 0.5 s, and five icons start at 0, 0.1, 0.2, 0.3 and 0.4 s.
  const Seconds spread = std::max(itemAnimationTotalTime - nextAnimationTime, Seconds(0));
  for (std::size_t index = 0; index < itemIcons.size(); ++index)
    Engine::Timer(spread * index / itemIcons.size()).Subscribe([icon = itemIcons[index]] { icon->StartAnimation(); }).AddTo(disposable);
  // Gives even the last icon at least nextAnimationTime in the air, which by default covers its
  // rise of 0.4 s.
  co_await Engine::Wait{spread + nextAnimationTime};
  effectController->SetItemEndEffectActive(true);
  co_await Engine::NextFrame{};
  for (const Ref<GrowupAnimationItem>& icon : itemIcons) icon->StartEndStateAnimation();
  effectController->SetItemStartEffectActive(false);
}

void GrowupAnimationItemManager::OnLanded(std::int32_t animationId) const {
  using States = GrowupAnimation::StateNameHashes;
  // Evolution enters another animator state than the two other types. The id counts within that
  // state, so the two must fit together.
  effectController->SetItemEndEffectActive(false);
  const bool isEvolution = growupType == Screens::GrowupType::Evolution;
  Events::StartGrowupAnimation::Get(isEvolution ? States::RarityUpStart : States::GrowupResultStart, animationId).PublishScene();
}

void GrowupAnimationItemManager::StopItemAnimation() {
  disposable.Clear();
  for (const Ref<GrowupAnimationItem>& icon : itemIcons) icon->StopAnimation();
}

void GrowupAnimationItemManager::DestroyItems() {
  StopItemAnimation();
  // The member is emptied first, so that no destroyed icon stays in the list.
  for (const Ref<GrowupAnimationItem>& icon : std::exchange(itemIcons, {})) Engine::Destroy(Ref<SceneObject>(icon->Host()));
}

}  // namespace Radez::QV::UI
