// The battle's effects, in a real battle with the real templates and tuning.
#include <gtest/gtest.h>

#include "driver/Dojo.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/PoolManager.h"
#include "game/battle/effects/BattleCameraEffects.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/effects/RendererFlashController.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/foundation/Postman.h"
#include "game/foundation/events/Battle.h"

namespace Radez::QV::Battle {
namespace {

using Roads::Dojo;

class Effects : public testing::Test {
protected:
  // Those that are out of their pools, by the name that content/effects gives them.
  static std::vector<EffectRef> Shown(std::string_view name) {
    std::vector<EffectRef> shown;
    // The name is compared up to its first bracket, so hitL(Clone) would count as hitL. Without a
    // bracket find gives npos and the whole name is compared.
    for (const EffectRef& effect : Engine::FindObjects<ObjectPooling::PoolableEffect>())
      if (effect->Host()->ActiveInHierarchy() && effect->Name().substr(0, effect->Name().find('(')) == name) shown.push_back(effect);
    return shown;
  }

  // The order of these members matters: the dojo is built on the driver, and the hero can be
  // looked up only once the dojo stands. They are destroyed the other way round, so the dojo goes
  // before its driver.
  Roads::Driver driver{HOUSE_ROOT};
  Dojo dojo{driver, {10}};
  const Ref<Actor> hero = Dojo::Hero();
};

TEST_F(Effects, EveryKindIsThereAndAHitShowsAtItsPointForASecond) {
  for (const Engine::EnumName& type : EnumNamesOf(EffectType{})) {
    EffectRef effect = EffectSpawner::InstantiateEffect(static_cast<EffectType>(type.Value));
    EXPECT_TRUE(effect) << type.Name;
    // Given back at once, so that none of them is still out when the hits below are looked for by
    // name.
    EffectSpawner::Return(effect);
  }
  EXPECT_FALSE(EffectSpawner::InstantiateEffect(static_cast<EffectType>(26)));
  EXPECT_TRUE(EffectSpawner::GetFeverGaugeEffect(Protocol::ElementType::ElementPurple));
  EXPECT_FALSE(EffectSpawner::CreateElementMatchLoop(Protocol::ElementType::ElementNone));

  const Ref<Actor> dummy = dojo.Dummy(3);
  // Both places are noted before the hits: the first effect belongs at the target point with index
  // 0, the second falls back to the actor's own position, as he has no point 200.
  const vec3 point = dummy->Targets().at(0)->Transform()->Position(), feet = dummy->Transform()->Position();
  EffectSpawner::PlayHitEffect(HitEffectType::HitL, 0, dummy, false);
  EffectSpawner::PlayHitEffect(HitEffectType::HitS, 200, dummy, false);  // a point that it lacks
  driver.Pass(800ms);
  EXPECT_TRUE(Engine::Same(Shown("hitL").at(0)->Transform()->Position(), point));
  EXPECT_TRUE(Engine::Same(Shown("hitS").at(0)->Transform()->Position(), feet));
  // Still there after 800 ms and gone after 1200 ms, which pins the lifetime to about a second
  // without asking for an exact frame.
  driver.Pass(400ms);
  EXPECT_TRUE(Shown("hitL").empty());
}

TEST_F(Effects, ASmashEndsWithTheLandingAndItsTimerSparesTheNextSmash) {
  EffectSpawner::PlaySmashEffect(HitEffectType::SmashM, hero);
  const EffectRef trail = Shown("smashTrailM").at(0);
  EXPECT_EQ(trail->Transform()->Parent(), hero->Transform());
  // Lifted by one unit, he has to fall again, and that landing is what sends the trail back to its
  // pool.
  hero->Transform()->SetPosition(hero->Transform()->Position() + vec3(0, 1, 0));
  driver.WaitUntil(
      "the landing", [&] { return trail->IsPooledInstance(); }, 1500ms);
  // In the pool the trail no longer hangs on the hero, so it neither moves nor dies with him.
  EXPECT_FALSE(trail->Transform()->Parent());
  driver.Pass(1s);

  // As many as it takes for the first one's effects to be among them.
  std::size_t smashes = 0;
  // The pool may hand out other instances first, so smashes are played until this very trail is
  // out again. Only then could a timer left over from the first smash hit it.
  for (; trail->IsPooledInstance(); ++smashes) EffectSpawner::PlaySmashEffect(HitEffectType::SmashM, hero);
  // The first smash began over a second before these, so a timer of its own would run out during
  // this wait and leave one trail too few. The new ones last longer than 2.7 s and are gone by 2.7
  // + 0.6 = 3.3 s.
  driver.Pass(2700ms);
  EXPECT_EQ(Shown("smashTrailM").size(), smashes);
  driver.Pass(600ms);
  EXPECT_EQ(Shown("smashTrailM").size() + Shown("smashHitM").size() + Shown("smashM").size(), 0u);
}

TEST_F(Effects, PreloadingSpreadsOverFramesAndLeavesAllInThePools) {
  // The pools are emptied first, or effects left from the start of the battle could spare the
  // preload its work.
  ObjectPooling::PoolManager::Effects().Clear();
  bool isDone = false;
  Engine::FromRoutine([] { return EffectSpawner::PreloadHitEffects(2, 3); }).Subscribe([&] { isDone = true; });
  // The work takes exactly seven frames: it is unfinished after six and done after one more.
  driver.Frames(6);
  EXPECT_FALSE(isDone);
  driver.Frames(1);
  ASSERT_TRUE(isDone);
  EXPECT_TRUE(Shown("wallHit").empty());
  // One is taken out and one still rests, so the preload made two of this kind, as its first
  // argument asks.
  EXPECT_EQ(EffectSpawner::InstantiateEffect(EffectType::WallHit)->Pool()->RestingCount(), 1);
}

TEST_F(Effects, TheBlackOutHoldsOverTheFeverAndTheFightersKeepTheirColours) {
  const Ref<BattleCameraEffects> effects = Engine::FindObjects<BattleCameraEffects>().at(0);
  const Ref<Engine::Camera> main = Engine::Camera::Main(), overlay = effects->SubCamera();
  const auto& tuning = *BattleAdjusters::Instance()->BattleCameraEffectsAdjuster;
  const vec3 plain(1, 0, 0), dark = tuning.SkillEffect.blackOutChannel.Red, golden = tuning.Fever.inToChannel.Red;
  const std::uint32_t allLayers = main->CullingMask();
  using Step = void (BattleCameraEffects::*)();
  const Step skill = &BattleCameraEffects::InvokeStartBlackOut, skillEnds = &BattleCameraEffects::InvokeEndBlackOut,
             fever = &BattleCameraEffects::InvokeStartFeverMode, feverEnds = &BattleCameraEffects::InvokeEndFeverMode;
  // Each step is paired with the red that must show after it. The black-out wins over the fever,
  // whichever came first, and a fever begun beneath it shows when it ends. Starts are not counted:
  // in the second row skill is started twice, and a single skillEnds brings back plain. An end
  // without a start changes nothing.
  const std::pair<Step, vec3> steps[] = {{skillEnds, plain}, {skill, dark},       {fever, dark},     {skillEnds, golden},
                                         {skill, dark},      {feverEnds, dark},   {skill, dark},     {skillEnds, plain},
                                         {fever, golden},    {skillEnds, golden}, {feverEnds, plain}};
  for (int number = 0; const auto& [step, red] : steps) {
    SCOPED_TRACE(number++);
    (*effects.*step)();
    // Long enough for the blend to arrive, so the colours can be compared with their final values.
    driver.Pass(600ms);
    EXPECT_TRUE(Engine::Same(main->View().mixer[0], red));
    // Only the main camera is tinted. While it is, it gives up some layers and the overlay camera
    // is switched on with an untouched mixer, which is how the fighters keep their colours.
    EXPECT_EQ(overlay->View().mixer[0], plain);
    EXPECT_EQ(overlay->Enabled(), red != plain);
    EXPECT_EQ(main->CullingMask() == allLayers, red == plain);
  }
  effects->InvokeStartFeverMode();
  // The last blow comes while the fever is on, so the end of the fever must not switch the overlay
  // off as it did in the steps above.
  effects->InvokeBattleFinishPhaseAEffect();
  effects->InvokeEndFeverMode();
  driver.Pass(600ms);
  EXPECT_TRUE(overlay->Enabled()) << "it carries the last blow's backdrop";
}

TEST_F(Effects, AHitFlashesOnceAndABrokenEnemyUntilHeRecovers) {
  const Ref<Actor> dummy = dojo.Dummy(3);
  const Ref<CharacterModel> model = dummy->CharacterModels().at(0);
  // Goes on frame by frame and keeps the highest red of the flash colour, because a flash may rise
  // and fade between two checks. Each call moves the battle on, so the calls below follow one
  // another in time.
  const auto brightestIn = [&](int frames) {
    float brightest = 0;
    for (Engine::PropertyBlock block; frames-- > 0;) {
      driver.Frames();
      model->GetComponentInChildren<Engine::SkinnedMeshRenderer>()->GetPropertyBlock(block);
      brightest = std::max(brightest, block.GetColor(Engine::ShaderProperty::Flash).r);
    }
    return brightest;
  };
  Dojo::Deal(Dojo::Blow(1), hero, dummy);
  EXPECT_GT(brightestIn(10), 0.3f);
  EXPECT_EQ(brightestIn(5), 0);
  model->FlashController()->CreateSmashableTweenerAsBlastMax();
  // After two seconds a single flash would long be over, so brightness found now shows that this
  // one repeats until it is killed.
  driver.Pass(2s);
  EXPECT_GT(brightestIn(20), 0.3f);
  model->FlashController()->KillSmashableTweener();
  EXPECT_EQ(brightestIn(5), 0);
}

TEST_F(Effects, TheFootGaugeGrowsBurnsRunsLowAndEndsWithTheVictory) {
  // Gives the number of effects shown as one digit for each name, in the order of the list: 1100
  // is the gauge and the additive effect, with no fever running.
  const auto looks = [] {
    std::string names;
    for (const char* name : {"feverGauge", "feverAdditive", "feverMode", "feverModeFewLeft"}) names += std::to_string(Shown(name).size());
    return names;
  };
  const auto& fever = *BattleAdjusters::Instance()->FeverSettings;
  const float emptySize = Shown("feverGauge").at(0)->Transform()->LocalScale().x;
  // Half the gauge does not start the fever. The additive effect shows at once and is gone after
  // 3.2 s, while the gauge stays and has grown.
  hero->StatusController()->ChargeFever(fever.GaugeAmount / 2);
  EXPECT_EQ(looks(), "1100");
  EXPECT_GT(Shown("feverGauge").at(0)->Transform()->LocalScale().x, emptySize);
  driver.Pass(3200ms);
  EXPECT_EQ(looks(), "1000");

  // Half was there already, so a full amount on top fills the gauge and the fever begins.
  hero->StatusController()->ChargeFever(fever.GaugeAmount);
  driver.Pass(3200ms);
  EXPECT_EQ(looks(), "1011");
  // The feverMode effect goes first and feverModeFewLeft lasts until the fever is over, so the
  // looks pass from 1011 over 1001 to 1000.
  driver.WaitUntil("little fever is left", [&] { return looks() == "1001"; });
  driver.WaitUntil("the fever is over", [&] { return looks() == "1000"; });

  // A small charge brings the additive effect back, so the victory has more than the gauge to
  // clear. No frame passes before the check: the event must clear them within Publish.
  hero->StatusController()->ChargeFever(1);
  Postman::SceneBroker().Publish(Events::Battle::StartBattleFinishPhaseB());
  EXPECT_EQ(looks(), "0000");
}

}  // namespace
}  // namespace Radez::QV::Battle
