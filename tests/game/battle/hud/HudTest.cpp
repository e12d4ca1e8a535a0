// The HUD and its popups in a real battle.
#include <gtest/gtest.h>

#include "driver/Dojo.h"
#include "driver/Road.h"
#include "engine/ui/Screen.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hud/BattlePlayingUIHolder.h"
#include "game/battle/hud/guides/Minimap.h"
#include "game/battle/hud/guides/ScreenOutArrows.h"
#include "game/battle/hud/party/ActiveSkillButtons.h"
#include "game/battle/hud/party/MemberChangeButtons.h"
#include "game/battle/hud/plates/DamageUI.h"
#include "game/battle/hud/plates/EnemyPlates.h"
#include "game/battle/hud/plates/PlayerStatusUIController.h"
#include "game/battle/hud/plates/StatusUISpawner.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/runtime/PauseController.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/account/Currencies.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/events/Battle.h"
#include "game/screens/battle/QuestContinuePopup.h"
#include "game/ui/popup/PopupManager.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV::Battle::UI {
namespace {

using Roads::Dojo;
namespace Sight = Roads::Sight;

TEST(EnemyPlates, TheNearestIsPickedUnlessTheTargetLeadsOnTheWay) {
  struct Case {
    std::vector<EnemyStatusUIUpdater::Candidate> Candidates;
    std::size_t Pick;
  };
  // Candidates are a distance, with true for the target, and the results fit a scan from left to
  // right. Of two equals the later wins, hence 1 for 4 and 4. A target that is nearest when its
  // turn comes is kept, even if a nearer one follows: with 9, target 4 and 1 the pick is 1. With
  // 4, target 9 and 1 the target is already beaten when reached, so the nearest, at 2, wins.
  const Case cases[] = {
      {{{4}, {9}, {1}}, 2}, {{{4}, {4}}, 1}, {{{9, true}, {4}, {1}}, 0}, {{{9}, {4, true}, {1}}, 1}, {{{4}, {9, true}, {1}}, 2},
  };
  for (const Case& each : cases) EXPECT_EQ(EnemyStatusUIUpdater::Pick(each.Candidates), each.Pick) << &each - cases;
}

class Hud : public testing::Test {
protected:
  // For tests that start straight in the dojo. Those that need a real quest go there by road and
  // do not call this.
  void Open(const std::vector<std::uint32_t>& heroStages) {
    dojo.emplace(driver, heroStages);
    hero = Dojo::Hero();
    driver.WaitFor("Playing");
    driver.Pass(1s);
  }

  // Looks by name below the HUD's own host, so parts of popups or of the scene outside it are not
  // meant to be found here.
  static Ref<SceneObject> Part(std::string_view name) { return BattlePlayingUIHolder::Instance()->Host()->FindBelow(name); }
  static float Bar(std::string_view name) { return Part(name)->GetComponent<Engine::Slider>()->Value(); }
  template <class T>
  static std::size_t Count() {
    return Engine::FindObjects<T>().size();
  }
  static Party& MyParty() { return *Environment::Instance().MyParty(); }
  // The rate is a share of full life, not of what remains, and the cast cuts off the fraction: 0.5
  // of 101 gives 50.
  void SetLife(float rate) { hero->Status()->SetRemainHP(static_cast<std::int32_t>(static_cast<float>(hero->Status()->HP()) * rate)); }

  // The reserve members are emptied first, so that nobody is left to step in when the hero falls
  // and the continue popup has to come.
  void Wipe() {
    for (const PartyMemberPtr& member : MyParty().DeactiveMembers()) member->Status()->SetRemainHP(0);
    hero->KnockoutInstantly();
    driver.WaitFor("Battle/Continue");
  }

  Roads::Driver driver{HOUSE_ROOT};
  // Empty until a test is ready for it, as some have to reach their quest first. It stands after
  // the driver it is built on, and so is destroyed before it.
  std::optional<Dojo> dojo;
  Ref<Actor> hero;
};

TEST_F(Hud, ASkillsButtonCastsItsSlotAndIsDarkUntilTheSkillHasCharged) {
  Open({10, 20});
  const auto buttons = BattlePlayingUIHolder::Instance()->ActiveSkillButtons();
  ASSERT_EQ(buttons.size(), 2u);
  const Ref<Engine::Button> second = buttons[1]->CachedButton();

  // Button names and skill slots count from one, the lists from zero: #2 is buttons[1], slot 2 and
  // ActiveSkills()[1].
  driver.Tap("ActiveSkillButton#2");
  dojo->Await(hero, Dojo::State::ActiveSkill);
  driver.Frames(3);
  EXPECT_EQ(hero->Skill()->CurrentSkillId(), hero->Skill()->GetSkillId(2));
  EXPECT_TRUE(Sight::Shows('"' + hero->Skill()->ActiveSkills()[1]->SkillName + '"'));
  EXPECT_TRUE(buttons[0]->CachedButton()->Interactable());
  EXPECT_FALSE(second->Interactable());

  // A button needs both a charged skill and the HUD's leave. Revive charges the skill, yet the
  // button stays dark until the general lock is lifted.
  BattlePlayingUIHolder::Instance()->SetInteractableAll(false);
  hero->Skill()->Revive();
  EXPECT_FALSE(second->Interactable());
  BattlePlayingUIHolder::Instance()->SetInteractableAll(true);
  EXPECT_TRUE(second->Interactable());

  // The next hero's row is made of the same buttons, and they have forgotten the last one's skills.
  dojo->Await(hero, Dojo::State::Move);
  driver.Tap("MemberChangeButton");
  dojo->Await(hero, Dojo::State::MemberChange);
  // Every wish is gathered, not just the last. Had a button kept its tie to the former hero, his
  // skill would be in the list too and the comparison with a single id would fail.
  std::vector<std::int32_t> asked;
  Subscriptions listening;
  Postman::SceneBroker()
      .Receive<Events::Battle::ActiveSkill>()
      .Subscribe([&](const auto& wish) { asked.push_back(wish.SkillId()); })
      .AddTo(listening);
  driver.Tap("ActiveSkillButton#1");
  EXPECT_EQ(asked, std::vector{MyParty().Members()[1]->Skill()->GetSkillId(1)});
}

TEST_F(Hud, MemberButtonsSwapTheirHeroesAndDecideWhoIsNextWithTheHelperLast) {
  Roads::Follow(driver, "common/home");
  Roads::Go(driver, "quest 110110101 helped");
  driver.WaitFor("Playing");
  dojo.emplace(driver);
  hero = Dojo::Hero();
  const std::vector<PartyMemberPtr> members = MyParty().Members();
  ASSERT_EQ(members.size(), 5u);
  // Lists each member's button index in the order of the party, where place 4 is the helper. The
  // active one has 0.
  const auto turns = [&] {
    std::vector<int> numbers;
    for (const PartyMemberPtr& member : members) numbers.push_back(member->ButtonIndex());
    return numbers;
  };
  // Walks the buttons in their own order, which runs from the highest button index down to 1, and
  // gives the party places of those that can be tapped.
  const auto whoCanCome = [] {
    std::vector<int> places;
    for (const auto& button : BattlePlayingUIHolder::Instance()->MemberChangeButtonControllers())
      if (button->CachedButton()->Interactable()) places.push_back(MyParty().GetIndex(button->Member()));
    return places;
  };
  // Two frames after the change all buttons must be dark. The call returns only when the cool time
  // is over, so whoCanCome can be asked right after it.
  const auto callIn = [&](const char* button, int place) {
    driver.Tap(button);
    driver.WaitUntil("the change", [&] { return MyParty().ActiveMemberIndex() == place; });
    driver.Frames(2);
    EXPECT_EQ(whoCanCome(), std::vector<int>());
    driver.WaitUntil("the cool time's end", [] { return Environment::Instance().CanMemberChange(); });
  };
  EXPECT_EQ(turns(), (std::vector{0, 1, 2, 3, 4}));

  // Member 3 has no life left, so he keeps his turn but is missing from both lists of those who
  // can come.
  members[3]->Status()->SetRemainHP(0);
  callIn("MemberChangeButton#1", 4);
  // The first button held index 4, the helper. He and member 0 trade places, so the buttons now
  // run through members 0, 3, 2 and 1, and without the fallen 3 that reads 0, 2, 1.
  EXPECT_EQ(turns(), (std::vector{4, 1, 2, 3, 0}));
  EXPECT_EQ(whoCanCome(), (std::vector{0, 2, 1}));

  callIn("MemberChangeButton#4", 1);
  // The fourth button held index 1, member 1. The helper who leaves goes to the end with 4, and
  // members 0, 3 and 2 each move one down, from 4, 3, 2 to 3, 2, 1. The buttons therefore read 4,
  // 0, 3, 2, less the fallen 3.
  EXPECT_EQ(turns(), (std::vector{3, 0, 1, 2, 4}));
  EXPECT_EQ(whoCanCome(), (std::vector{4, 0, 2}));
}

TEST_F(Hud, ThePanelShowsALossInRedWarnsOfDangerAndFillsAfterAContinue) {
  Open({10, 20});
  SetLife(0.5f);
  driver.Pass(0.3s);
  EXPECT_NEAR(Bar("green"), 0.5f, 0.01f);
  // The green bar is already down while the red one has not begun to follow, and the gap between
  // them is the loss that shows.
  EXPECT_EQ(Bar("red"), 1);
  EXPECT_FALSE(Part("warning")->ActiveSelf());
  SetLife(0.2f);
  driver.Pass(1s);
  EXPECT_NEAR(Bar("red"), 0.2f, 0.01f);
  EXPECT_TRUE(Part("warning")->ActiveSelf());

  Wipe();
  // The warning is for low life, not for none: it has to go out when the hero falls.
  EXPECT_FALSE(Part("warning")->ActiveSelf());
  driver.Tap("respawnButton");
  driver.WaitUntil("the continue", [&] { return hero->IsAlive(); });
  driver.Pass(0.3s);
  // Looked at in mid-filling: after 0.3 s the bar must have left empty and not yet be near full,
  // so a jump to the end would fail.
  EXPECT_GT(Bar("green"), 0.1f);
  EXPECT_LT(Bar("green"), 0.9f);

  // Afterwards all follow the heroes again.
  driver.Pass(1s);
  EXPECT_TRUE(BattlePlayingUIHolder::Instance()->MemberChangeButtonControllers()[0]->CachedButton()->Interactable());
  // A fresh loss shows that the bar has gone back to following the hero's life once the filling is
  // over.
  SetLife(0.6f);
  driver.Pass(0.3s);
  EXPECT_NEAR(Bar("green"), 0.6f, 0.01f);
  EXPECT_TRUE(Sight::Shows('"' + std::to_string(hero->Status()->RemainHP()) + '"'));
}

// Where the digits of all damage numbers are seen.
std::vector<Engine::Rect> WrittenNumbers() {
  std::vector<Engine::Rect> written;
  for (const Ref<DamageUI>& number : Engine::FindObjects<DamageUI>()) {
    const Ref<Engine::Label> label = number->GetComponentInChildren<Engine::Label>();
    // The width is the label's own, the height is taken as three quarters of the font size, and
    // both are scaled as the label is at this moment.
    const vec2 size = vec2(label->PreferredSize().x, label->FontSize() * 0.75f) * label->Transform()->LocalScale().x;
    // The label's screen point is its middle, so half the size is taken off to get the lower
    // corner.
    written.push_back(Engine::Rect::Sized(Sight::ScreenPointOf(*label->Host()) - size / 2.0f, size));
  }
  return written;
}

TEST_F(Hud, NumbersThatComeTogetherDoNotCoverEachOther) {
  Open({10});
  const Ref<Actor> dummy = dojo->Dummy(2);
  // No frame passes between the blows, so all six numbers have to find their places at the same
  // time.
  for (int hit = 0; hit < 6; ++hit) Dojo::Deal(Dojo::Blow(1), hero, dummy);
  driver.Pass(0.3s);

  const std::vector<Engine::Rect> written = WrittenNumbers();
  ASSERT_EQ(written.size(), 6u);
  for (std::size_t one = 0; one < written.size(); ++one)
    for (std::size_t other = 0; other < one; ++other) {
      // The overlap along each axis, negative where there is a gap. Two numbers cover each other
      // only if both are above zero: 2 across and 0 up still passes, as they merely touch.
      const vec2 shared = glm::min(written[one].max, written[other].max) - glm::max(written[one].min, written[other].min);
      EXPECT_LE(std::min(shared.x, shared.y), 0) << one << " and " << other;
    }
}

TEST_F(Hud, NoNumberIsCutOffAtTheSideOfThePicture) {
  Open({10});
  const Ref<Actor> dummy = dojo->Dummy(2);
  const vec3 middle = dummy->Transform()->Position();
  // Fifteen places from -7 to 7, so that some numbers fall near the sides of the picture.
  for (float aside = -7; aside <= 7; ++aside) {
    dummy->Transform()->SetPosition(middle + Engine::Axis::Right * aside);
    Dojo::Deal(Dojo::Blow(1000), hero, dummy);
  }
  driver.Pass(0.3s);
  int seen = 0;
  const auto width = static_cast<float>(Engine::Screen::Width());
  for (const Engine::Rect& number : WrittenNumbers()) {
    // A number wholly outside belongs to a blow out of sight and is left out; one that reaches
    // into the picture must be in it entirely.
    if (number.max.x < 0 || number.min.x > width) continue;
    ++seen;
    EXPECT_GE(number.min.x, 0);
    EXPECT_LE(number.max.x, width);
  }
  // Without this the test would also pass if every number had been skipped.
  EXPECT_GT(seen, 4);
}

TEST_F(Hud, WhatFollowsAnEnemyComesAndGoesWithHim) {
  Open({10});
  const auto counts = [] {
    return std::vector{Count<EnemyStatusUIController>(), Count<Minimap::EnemyIconController>(), Count<ScreenOutArrowUIController>()};
  };
  // Others may be there already, so the counts are compared with those from before he came.
  const auto before = counts();
  const Ref<Actor> dummy = dojo->Dummy(2);
  EXPECT_EQ(counts(), (std::vector{before[0] + 1, before[1] + 1, before[2] + 1}));
  // The newcomer's parts are taken to be the last in each list.
  const Ref<SceneObject> plate = Engine::FindObjects<EnemyStatusUIController>().back()->Host();
  const Ref<SceneObject> icon = Engine::FindObjects<Minimap::EnemyIconController>().back()->Host();
  const Ref<Engine::Graphic> arrow = Engine::FindObjects<ScreenOutArrowUIController>().back()->GetComponentInChildren<Engine::Graphic>();
  EXPECT_EQ(plate->FindBelow("canvasGroup")->GetComponent<Engine::CanvasGroup>()->Alpha(), 1);
  EXPECT_GT(Sight::ScreenPointOf(*plate).y, Sight::ScreenPointOf(*dummy->Host()).y);
  EXPECT_GT(Sight::ScreenPointOf(*icon).y, Sight::ScreenPointOf(*Part("viewport")).y);
  // The hero's icon sits in the middle of the minimap, within one pixel.
  EXPECT_NEAR(glm::distance(Sight::ScreenPointOf(*Engine::FindObject<Minimap::PlayerIconController>()->Host()),
                            Sight::ScreenPointOf(*Part("viewport"))),
              0, 1);

  // A number shows again when it is used for the second time.
  for (int hit = 0; hit < 20; ++hit) {
    Dojo::Deal(Dojo::Blow(1), hero, dummy);
    driver.Frames(8);
    // Eight frames after each blow the number's scale must lie between 0.3 and 1.7. One that came
    // back from use still shrunk would fail here.
    ASSERT_NEAR(Engine::FindObjects<DamageUI>().back()->GetComponentInChildren<Engine::Label>()->Transform()->WorldScale().x, 1, 0.7f);
  }
  driver.Pass(1s);
  EXPECT_EQ(Count<DamageUI>(), 0u);

  // Out of sight, he has an arrow as soon as the hero could aim at him.
  hero->Targeter()->Targeting();
  driver.Frames();
  EXPECT_FALSE(arrow->Enabled());
  // The target is dropped and the range widened to 15 before he is moved 12 away, so the next
  // targeting can reach him although he is out of the picture.
  hero->Targeter()->ResetCurrent();
  hero->Targeter()->Property()->Filter.AttackRange = 15;
  dummy->Transform()->SetPosition(hero->Transform()->Position() + vec3(12, 0, 0));
  hero->Targeter()->Targeting();
  driver.Frames();
  EXPECT_TRUE(arrow->Enabled());
  // The arrow stands about 36 pixels in from the right side, since he was moved along positive x.
  EXPECT_NEAR(Sight::ScreenPointOf(*arrow->Host()).x, Engine::Screen::Width() - 36.0f, 12);

  dummy->KnockoutInstantly();
  // The reference turns empty when his object is destroyed, and only then must his plate, icon and
  // arrow be gone.
  driver.WaitUntil("his exit", [&] { return !dummy; });
  EXPECT_EQ(counts(), before);
}

TEST_F(Hud, APlateOrIconThatServesAnotherGimmickIsDeafToItsLastOne) {
  Open({10});
  const auto counts = [] { return std::pair(Count<OtherStatusUIController>(), Count<Minimap::OtherIconController>()); };
  const auto [plates, icons] = counts();
  const ReactiveProperty<float> durability(1);
  // Asks for a plate and an icon that share one signal for the end, so a single OnNext has to take
  // both away.
  const auto ask = [&](const Subject<Unit>& broken) {
    const Ref<SceneObject> gimmick = Engine::NewObject("Gimmick");
    Events::Battle::CreateRequestOtherStatusUI::Get(durability, "Gate", gimmick->Transform(), broken).PublishScene();
    Events::Battle::CreateRequestMinimapIcon::Get(gimmick->Transform(), nullptr, broken).PublishScene();
    return gimmick;
  };

  Subject<Unit> firstBroken, secondBroken;
  // The gimmick goes without its signal having fired, so whatever listened to firstBroken has to
  // be let go when plate and icon are given back.
  Engine::Destroy(ask(firstBroken));
  driver.Frames(2);
  EXPECT_EQ(counts(), std::pair(plates, icons));
  ask(secondBroken);
  // If the parts now serving the second gimmick still heard the first signal, they would vanish
  // here.
  firstBroken.OnNext();
  EXPECT_EQ(counts(), std::pair(plates + 1, icons + 1));
  secondBroken.OnNext();
  EXPECT_EQ(counts(), std::pair(plates, icons));
}

TEST_F(Hud, NoPlateHidesBehindThePanelsAlongTheTop) {
  Open({10});
  const Ref<SceneObject> gate = Engine::NewObject("Gate");
  const ReactiveProperty<float> whole(1);
  const Subject<Unit> broken;
  Events::Battle::CreateRequestOtherStatusUI::Get(whole, "Gate", gate->Transform(), broken).PublishScene();
  const auto areaOf = [](const Ref<SceneObject>& part) { return Engine::RectTransform::Of(part)->WorldArea(); };
  const Ref<SceneObject> plate = Engine::FindObjects<OtherStatusUIController>().front()->Host();
  // The lower side of the loot panel and the upper side of the whole HUD: between these two no
  // plate may have its top.
  const float panel = areaOf(Part("loot")).min.y, edge = areaOf(BattlePlayingUIHolder::Instance()->Host()).max.y;
  float highest = -edge;
  // The gate moves away in 80 steps of half a unit, so the plate is checked all along its way up
  // the picture.
  for (float distance = 0; distance < 40; distance += 0.5f) {
    gate->Transform()->SetPosition(hero->Transform()->Position() + vec3(0, 0, distance));
    driver.Frames();
    const float top = areaOf(plate).max.y;
    // Above the upper edge is allowed, as the plate is then out of the picture rather than behind
    // a panel.
    EXPECT_TRUE(top < panel || top > edge) << distance;
    if (top < panel) highest = std::max(highest, top);
  }
  // The plate must come within 100 units of the panel, or staying far down all the time would
  // satisfy the check above.
  EXPECT_GT(highest, panel - 100);
}

TEST_F(Hud, APlateComesDownWhenTheOneBelowItHasGone) {
  Open({10});
  SetLife(0.1f);
  Events::Battle::CharacterSpawned::Get(hero, {}).PublishScene();  // as if another stood right where he does
  driver.Pass(1s);
  const auto plates = Engine::FindObjects<PlayerStatusUIController>();
  ASSERT_EQ(plates.size(), 2u);
  const auto height = [&](std::size_t plate) { return plates[plate]->Transform()->LocalPosition().y; };
  // Noted before the lower plate is removed, as it is the height that the other has to come down
  // to.
  const float lowest = height(0);
  // Two plates at one spot are stacked, the second more than 40 above the first.
  EXPECT_GT(height(1), lowest + 40);
  plates[0]->Remove();
  driver.Pass(1s);
  EXPECT_NEAR(height(1), lowest, 10);
}

TEST_F(Hud, TheTimerFadesWhenItHasRunOutUnlessAnotherBegins) {
  Open({10});
  const Ref<Engine::CanvasGroup> timer = Part("mapTimer")->GetComponent<Engine::CanvasGroup>();
  const ReactiveProperty<float> first(10), second(5);
  EXPECT_EQ(timer->Alpha(), 0);
  Events::Battle::ShowRequestTimerUI::Get(first).PublishScene();
  // A value below zero is written as 0.0 and also starts the fading.
  first.Set(-1);
  EXPECT_EQ(Part("timer")->GetComponent<Engine::Label>()->Text(), "<b>0.0</b>");
  driver.Pass(1.2s);
  EXPECT_LT(timer->Alpha(), 1);

  // The second timer comes while the first still fades. That fade has to be stopped, or it would
  // go on and hide the new timer before the two seconds are over.
  Events::Battle::ShowRequestTimerUI::Get(second).PublishScene();
  driver.Pass(2s);
  EXPECT_EQ(timer->Alpha(), 1);
}

TEST_F(Hud, TheBackKeyDoesNotPauseBeforeThereIsAPopupToEndThePause) {
  Roads::Follow(driver, "common/home");
  Roads::Go(driver, "quest 110110101");
  driver.WaitFor("BattleStartEffect");
  // Pressed while the start effect still runs; the status has to stay Playing, since a pause begun
  // now would have no popup to end it.
  driver.PressBack();
  EXPECT_EQ(PauseController::Instance()->CurrentStatus(), PauseStatus::Playing);
}

TEST_F(Hud, AContinueIsPaidOnceHoweverOftenItIsPressedAndNotWithoutJewels) {
  Open({10});
  // Jewels and cost are read before the fall, so that the difference afterwards is exactly one
  // payment.
  const auto jewels = Models::UserJewels::TotalJewels();
  const auto cost = BattleManager::QuestData()->TargetQuest()->ContinueCost;
  Wipe();
  // Past the filter that keeps fingers off while a request runs.
  for (int press = 0; press < 3; ++press)
    Engine::Pointer::Send(std::make_shared<Engine::PointerEvent>(), Engine::PointerKind::Click, Sight::Find("respawnButton").at(0));
  driver.WaitUntil("the continue", [&] { return hero->IsAlive(); });
  driver.Pass(2s);
  // Three clicks were sent straight to the button, yet one request may go out and the cost may be
  // taken once.
  EXPECT_EQ(driver.CountRequests("/quests/continue"), 1);
  EXPECT_EQ(Models::UserJewels::TotalJewels(), jewels - cost);

  driver.ChangePlayer([](Server::Call& call) {
    auto purses = call.Load<Protocol::UserJewel>();
    // Jewels may be spread over several purses, so each is emptied to bring the total to nothing.
    for (Protocol::UserJewel& purse : purses) purse.Amount = 0;
    call.Save(purses);
  });
  Wipe();
  EXPECT_TRUE(Sight::Shows("shortageJewel"));
  driver.Tap("respawnButton");
  driver.Pass(1s);
  // The count covers the whole test, so still 1 means that this press sent nothing.
  EXPECT_EQ(driver.CountRequests("/quests/continue"), 1);
}

TEST_F(Hud, InARoomWhereNobodyStandsTheQuestEndsAfterTenSeconds) {
  Open({10});
  Wipe();
  // Longer than the ten seconds of the countdown, to show that none runs when he plays alone.
  driver.Pass(11s);
  ASSERT_FALSE(BattleManager::Instance()->IsMapFinished().Value());  // alone he may take his time

  auto& popups = QV::UI::Popup::PopupManager::Instance();
  // The popup of the lone player is closed first, so that the countdown seen below can only belong
  // to the one opened next.
  popups.CloseAll();
  popups.OpenPopup<QV::UI::Popup::QuestContinuePopup>({Models::Quests::First<&Models::Quest::Id>(501001u), ""}).Subscribe();
  // Half a second before the end the countdown must still show and the map be unfinished. Failure
  // has to follow within two more seconds, so between 9.5 and about 11.5 s after the popup opened.
  driver.Pass(9.5s);
  EXPECT_TRUE(Sight::Shows("autoRetireCountDownTimer"));
  EXPECT_FALSE(BattleManager::Instance()->IsMapFinished().Value());
  driver.WaitFor("Battle/Failed", 2s);
}

}  // namespace
}  // namespace Radez::QV::Battle::UI
