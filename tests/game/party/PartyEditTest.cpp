// With the game's own tables. The new player's party: 1 (red, sword 1), 2 (blue, staff 2), 3 (yellow, guns 3), 4 (green, axe 5). Hero 5 is
// red, and has a skill for the red ones of his party; equipment 10 is an accessory.
#include "driver/Road.h"
#include "engine/net/Http.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/quests/Quests.h"
#include "game/screens/heroes/HeroRequest.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/screens/party/popups/PartySkillEffectPopup.h"
#include "game/screens/party/stage/PartyListAlignController.h"
#include "game/ui/loading/LoadingIndicator.h"
#include "game/ui/popup/PopupManager.h"
#include "tests/support/Trace.h"

namespace Radez::QV::UI {
namespace {

using Engine::Format;

// Edits the player's party through PartyEditModel, first on a model of its own and later on the
// one behind the party screen. NewModel fills a model with the default party, SlotsOf writes its
// slots as text and Follow writes its events as words, so that a line of text can state the
// outcome of an edit. The screen tests walk there by road steps, find model and stage in the
// scene, and then edit the model directly. Loading takes time, so they check at once what must
// hold during a load, and let the driver pass time before they check its result.
UserHeroPtr Hero(int id) { return Models::UserHeroes::First<&Models::UserHero::Id>(id); }
UserEquipPtr Equip(int id) { return Models::UserEquips::First<&Models::UserEquip::Id>(id); }
// An empty slot has no row and is written as 0. The other way round, looking up id 0 finds no row,
// which is how the edits below empty a slot.
template <class Row>
std::uint64_t IdOf(const Models::RowPtr<Row>& row) {
  return row ? row->Id : 0;
}

class PartyEdit : public testing::Test {
protected:
  // The steps name heroes by the id of the game's tables, the tests by the player's own ids, which
  // count on from his first four: 71 becomes hero 5, and later 50 becomes hero 6 and 140 hero 7.
  PartyEdit() { Go("follow common/home\n give hero 71\n give equip 990040"); }
  void Go(const std::string& steps) { Roads::Go(driver, steps); }

  static Ref<PartyEditModel> NewModel() {
    const auto model = Engine::NewObject("model")->AddComponent<PartyEditModel>();
    // Initialize comes before Reset, which fills the slots from the party.
    model->Initialize();
    model->Reset(Models::UserParties::GetDefaultParty());
    return model;
  }
  // Hero, weapon and accessory of each slot; * for a bonus, ^ for a score that rose.
  static std::string SlotsOf(const PartyEditModel& model) {
    Trace slots;
    for (const HeroEquipEditBundle& slot : model.EditBundles()) {
      const auto [hero, weapon, accessory] = slot.Contents();
      slots.Add(Format("{0}/{1}/{2}{3}{4}", IdOf(hero), IdOf(weapon), IdOf(accessory), slot.IsElementBonusActive() ? "*" : "",
                       slot.AdditionalEffect().Value().IsScoreUp ? "^" : ""));
    }
    return slots.Take();
  }
  // The words come out in the order in which the events were sent, so the tests also fix that
  // order. The change of the party comes over the scene's broker and not from the model; its
  // number is the count of filled slots.
  static void Follow(const PartyEditModel& model, Trace& events) {
    events.Follow(
        model.OnInsertAsObservable().Select([](auto edit) { return Format("insert{0}{1}", edit.Index, edit.IsBonusActive ? "*" : ""); }));
    events.Follow(model.OnDeleteAsObservable().Select([](auto edit) { return Format("delete{0}", edit.Index); }));
    events.Follow(model.OnExchangeAsObservable().Select([](auto edit) { return Format("exchange{0}{1}", edit.Index1, edit.Index2); }));
    events.Follow(model.OnMoveAsObservable().Select([](auto edit) { return Format("move{0}{1}", edit.PreviousIndex, edit.NextIndex); }));
    events.Follow(
        model.OnWeaponChangeAsObservable().Select([](auto edit) { return Format("weapon{0}={1}", edit.Index, IdOf(edit.Weapon)); }));
    events.Follow(
        model.OnElementBonusObservable().Select([](auto edit) { return Format("bonus{0}{1}", edit.Index, edit.IsActive ? "+" : "-"); }));
    events.Follow(Postman::SceneBroker().Receive<PartyChangeEvent>().Select(
        [](const auto& party) { return Format("party{0}", party.Bundles().size()); }));
  }

  Roads::Driver driver{HOUSE_ROOT};
};

TEST_F(PartyEdit, EachEditTellsWhatItDid) {
  const auto model = NewModel();
  Trace events;
  Follow(*model, events);
  // Puts sets the hero of a slot, Arms his weapon and Adorns his accessory. Id 0 takes away what
  // is there.
  enum What { Puts, Arms, Adorns };
  struct Edit {
    What Does;
    int Slot, Id;
    const char *Events, *Slots;
  };
  // The rows run on one model, each from the slots that the row above has left. Accessory 10 goes
  // to slot 1 and then to slot 3, which takes it from slot 1, both times without an event. Hero 5
  // replaces hero 3 and is the second red one beside hero 1, so slots 0 and 2 get the bonus, and
  // it is told before the insert. Weapon 5 belongs to hero 4 in slot 3, so it is taken from him
  // before hero 5 gets it: "weapon3=0 weapon2=5".
  const Edit edits[] = {
      {Arms, 0, 1, "", "1/1/0 2/2/0 3/3/0 4/5/0"},
      {Adorns, 1, 10, "", "1/1/0 2/2/10 3/3/0 4/5/0"},
      {Adorns, 3, 10, "", "1/1/0 2/2/0 3/3/0 4/5/10"},
      {Puts, 2, 5, "bonus0+ bonus2+ insert2* party4", "1/1/0*^ 2/2/0 5/0/0*^ 4/5/10"},
      {Arms, 2, 5, "weapon3=0 weapon2=5", "1/1/0*^ 2/2/0 5/5/0*^ 4/0/10"},
      {Puts, 0, 4, "exchange03 party4", "4/0/10 2/2/0 5/5/0* 1/1/0*"},
      {Puts, 1, 0, "delete1 party3", "4/0/10 0/0/0 5/5/0* 1/1/0*"},
      {Puts, 1, 1, "move31 party3", "4/0/10 1/1/0* 5/5/0* 0/0/0"},
      {Arms, 1, 0, "weapon1=0", "4/0/10 1/0/0* 5/5/0* 0/0/0"},
      {Puts, 2, 0, "bonus1- delete2 party2", "4/0/10 1/0/0 0/0/0 0/0/0"},
  };
  // Putting a hero who is already in the party moves him with his equipment: hero 4 into slot 0
  // trades places with hero 1, and hero 1 into the empty slot 1 is a move from 3 to 1. The mark
  // for a risen score outlasts a weapon change but not the next change of heroes. When hero 5
  // leaves, hero 1 is the one red hero left and loses his bonus, which is again told before the
  // delete.
  for (const Edit& edit : edits) {
    // Names the row by its index when a check fails.
    SCOPED_TRACE(&edit - edits);
    if (edit.Does == Puts)
      model->ReplaceHero(edit.Slot, Hero(edit.Id));
    else
      model->InsertEquip(edit.Slot, Equip(edit.Id), edit.Does == Arms);
    EXPECT_EQ(events.Take(), edit.Events);
    EXPECT_EQ(SlotsOf(*model), edit.Slots);
    // False for the first row alone: it gives hero 1 the weapon he already holds, which is no
    // change.
    EXPECT_EQ(model->Changed(), &edit != edits);
  }
  // Hero 4 now leads in slot 0 and hero 1 stands in slot 1. The leader may not leave for an empty
  // slot, but he may trade places with hero 1, and hero 1 may take an empty slot.
  EXPECT_FALSE(model->CanReplace({}, Hero(4)));
  EXPECT_TRUE(model->CanReplace(Hero(1), Hero(4)));
  EXPECT_TRUE(model->CanReplace({}, Hero(1)));
}

TEST_F(PartyEdit, TheTownSetsTheLimitAndAReloadOfTheTablesChangesNobody) {
  Go("set UserTownBuffs[Parameter=1001].Amount 16.9");
  const auto model = NewModel();
  // The default party costs 16, and a party that just reaches the limit is not over it. Hero 5 in
  // the place of hero 4 costs more and goes beyond it.
  EXPECT_FALSE(model->IsOverCost()) << "16 of 16";
  model->ReplaceHero(3, Hero(5));
  EXPECT_TRUE(model->IsOverCost());

  // The model was filled before this step changes the tables. The rows looked up below are fetched
  // afterwards and must still match the heroes and weapons that it holds.
  Go("give equip 10030\n set UserTownBuffs[Parameter=1001].Parameter 1002");
  EXPECT_EQ(model->GetIndex(Equip(2), true), 1);
  // True because hero 2 holds weapon 2 and he is not the target; with hero 2 as the target nobody
  // else has it. The last argument says that a weapon is meant, not an accessory.
  EXPECT_TRUE(model->ContainsHeroExceptTarget(Hero(1), Equip(2), true));
  EXPECT_FALSE(model->ContainsHeroExceptTarget(Hero(2), Equip(2), true));
  model->Reset(Models::UserParties::GetDefaultParty());
  // The same edit as above, but the row for parameter 1001 is gone and with it the limit.
  model->ReplaceHero(3, Hero(5));
  EXPECT_FALSE(model->IsOverCost()) << "no building, no limit";
}

TEST_F(PartyEdit, ASavedPartyClosesItsRanks) {
  const auto model = NewModel();
  model->ReplaceHero(2, {});
  model->InsertEquip(3, Equip(10), false);
  std::string sent;
  // Notes the body of the save and still passes each request on to the local server, so the save
  // runs to its end.
  Engine::Http::SetTransport([&](const Engine::HttpRequest& request) {
    if (request.Url.ends_with("/parties/update")) sent.assign(reinterpret_cast<const char*>(request.Body.data()), request.Body.size());
    return Engine::Return(driver.LocalServer().Answer(request));
  });
  HeroRequest::ExecutePartyRequest(model).Subscribe();
  driver.Pass(1s);
  // %2C is a comma. Slot 2 was emptied, so hero 4 moves up from the fourth place to the third in
  // all three lists, with weapon 5 and accessory 10, and the zeros go to the end.
  EXPECT_EQ(sent, "user_party_id=1&user_hero_ids=1%2C2%2C4%2C0&user_weapon_ids=1%2C2%2C5%2C0&user_accessory_ids=0%2C0%2C10%2C0");
  // A fresh model reads the party from the tables, which shows that the closed ranks were stored
  // and not just sent.
  EXPECT_EQ(SlotsOf(*NewModel()), "1/1/0 2/2/0 4/5/10 0/0/0");
}

TEST_F(PartyEdit, APartySkillIsCreditedToItsGiverInTheOrderOfTheLineUp) {
  const Popup::PartySkillEffectInitializeData data({Hero(5), Hero(2), Hero(1)}, {});
  // The effects follow the line-up 5, 2, 1, and so do the parameters within each: index 2 is hero
  // 1, and his parameter 0 is what hero 5 gives him. Hero 2 and hero 1 himself add nothing, so the
  // total equals that one score.
  const auto& red = data.PartyHeroEffects[2];
  EXPECT_GT(red.PartySkillParameters[0].Score, 0);
  EXPECT_EQ(red.PartySkillParameters[1].Score + red.PartySkillParameters[2].Score, 0);
  EXPECT_EQ(red.TotalParameterScore, red.PartySkillParameters[0].Score);
  EXPECT_EQ(data.PartyHeroEffects[1].TotalParameterScore, 0) << "she is blue";
}

TEST_F(PartyEdit, TheStageKeepsThoseWhoStayAndForgetsThoseWhoNeverCame) {
  Go("tap heroIcon\n wait HeroTopScreen\n tap partyButton\n wait PartyEditScreen\n seconds 1");
  const auto stage = Engine::FindObject<PartyListAlignController>();
  const auto model = Engine::FindObject<PartyEditModel>();
  // Counts the models in the cell itself, so one that was left behind would show even if no slot
  // knows it.
  const auto onStage = [&] { return stage->FocusElement().Cell->GetComponentsInChildren<Mannequin::Mannequin>().size(); };
  // Kept so that the end of the test can tell whether this is still the same character and not a
  // new one for the same hero.
  const auto leader = stage->CurrentMannequinByIndex(0);
  // The places are noted before the edits, to compare with where the models stand after them.
  const vec3 secondPlace = stage->GetPosition(1), lastPlace = stage->GetPosition(3);

  // Taken out again before he has loaded.
  model->ReplaceHero(2, Hero(5));
  // The case needs a hero who is still loading, so no frame may pass between the edit and this
  // check.
  ASSERT_FALSE(stage->CurrentMannequinByIndex(2)->Mannequin());
  model->ReplaceHero(2, {});
  // Moved and armed before he has loaded.
  model->ReplaceHero(2, Hero(5));
  // Hero 5 trades slots with hero 4 and then gets weapon 5. After the leader has traded with hero
  // 2, the line-up is 2, 1, 4, 5.
  model->ReplaceHero(3, Hero(5));
  model->InsertEquip(3, Equip(5), true);
  model->ReplaceHero(1, Hero(1));
  driver.Pass(2s);
  // Four models for four slots: neither hero 3, who was replaced, nor the hero 5 who was taken out
  // while loading has left one behind.
  EXPECT_EQ(onStage(), 4u);
  const auto newcomer = Mannequin::ModelOf(stage->CurrentMannequinByIndex(3));
  ASSERT_TRUE(newcomer);
  EXPECT_EQ(newcomer->Transform()->Position(), lastPlace);
  EXPECT_TRUE(newcomer->GetAddonObjectEnable("Bonus"));
  EXPECT_EQ(leader->Mannequin()->Transform()->Position(), secondPlace);
  EXPECT_TRUE(leader->Mannequin()->IsCurrentIdle());

  // The answer No drops the edits: no update may reach the server, and the stage goes back to the
  // saved party.
  Go("back\n tap @Words/No\n wait HeroTopScreen\n seconds 2\n expect /parties/update == 0");
  EXPECT_EQ(onStage(), 4u);
  // The leader has moved to the second place and back as the same character, not loaded anew.
  EXPECT_EQ(stage->CurrentMannequinByIndex(0), leader);
  EXPECT_FALSE(leader->Mannequin()->GetAddonObjectEnable("Bonus"));
  for (int slot = 0; slot < 4; ++slot) {
    const auto member = stage->CurrentMannequinByIndex(slot);
    EXPECT_EQ(member->UserHero()->Id, slot + 1u);
    // Whoever was armed in the edit must be back to the look of the weapon he has in the saved
    // party.
    EXPECT_EQ(member->EquipSkin(), member->UserPartyHero()->Weapon()->EquipSkin());
    EXPECT_EQ(member->Mannequin()->Transform()->Position(), stage->GetPosition(slot));
  }
}

TEST_F(PartyEdit, ALoadGoesWithItsHeroAndItsSignEndsWithIt) {
  Go("set UserTownBuffs[Parameter=1001].Amount 99\n give hero 50\n tap heroIcon\n tap partyButton\n wait PartyEditScreen");
  const auto stage = Engine::FindObject<PartyListAlignController>();
  const auto model = Engine::FindObject<PartyEditModel>();
  // One sign for each slot, o while it loads. The text is shared with the handler because the
  // subscription is tied to the stage and not to this function.
  const auto signs = std::make_shared<std::string>("----");
  Postman::SceneBroker()
      .Receive<LoadingIndicator::LoadingStateChanged>()
      .Subscribe([signs](const auto& sign) { signs->at(sign.Id()) = sign.IsLoading() ? 'o' : '-'; })
      .AddTo(stage);

  // Another takes the slot that he has left while he loads.
  model->ReplaceHero(2, Hero(5));
  driver.Frames(2);
  // Hero 5 takes his running load along to slot 3 and sends hero 4 to slot 2, where hero 6 then
  // replaces him. So slots 2 and 3 both load, and the sign of slot 2 must not go out when hero 5
  // leaves it.
  model->ReplaceHero(3, Hero(5));
  model->ReplaceHero(2, Hero(6));
  EXPECT_EQ(*signs, "--oo");
  driver.Pass(2s);
  EXPECT_EQ(*signs, "----");
  EXPECT_TRUE(stage->CurrentMannequinByIndex(2)->Mannequin());
  EXPECT_TRUE(stage->CurrentMannequinByIndex(3)->Mannequin());

  // This one is not on the device, and cannot be had.
  Go("give hero 140");
  // Set after the gift, for from here on every request is answered with 404.
  Engine::Http::SetTransport([](const Engine::HttpRequest&) { return Engine::Return(Engine::HttpResponse{.Status = 404}); });
  model->ReplaceHero(1, Hero(7));
  driver.WaitUntil("the question", [] { return !Roads::Sight::FrontPopup().empty(); });
  // The question is closed without a choice. The load must then end: its sign goes out, the slot
  // stays without a model, and the screen still takes the next tap.
  Popup::PopupManager::Instance().CloseAll();
  driver.Pass(1s);
  EXPECT_EQ(*signs, "----");
  EXPECT_FALSE(stage->CurrentMannequinByIndex(1)->Mannequin());
  Go("tap weaponsButton\n wait weaponTab/equip");
}

TEST_F(PartyEdit, TheGaugesShowWhatADropWouldDoAndWhatAHeroHasLearned) {
  Go("tap heroIcon\n tap partyButton\n wait PartyEditScreen");
  const auto fill = [](std::string_view gauge) { return Roads::Sight::Find(gauge).at(0)->GetComponent<Engine::Image>()->FillAmount(); };
  const vec2 card = driver.Reach("view2/button"), beside = driver.Reach("heroTab/hero#1");
  const auto moveTo = [&](vec2 point) {
    driver.Move(point);
    driver.Frames(3);
  };
  driver.Press(beside);
  // The finger rests on the hero for a second before it moves, and is lifted only at the end, so
  // the gauges are read while he is held over the card.
  driver.Pass(1s);
  moveTo(card + vec2(0, 20));
  moveTo(card);
  EXPECT_GT(fill("view0/diffSkillGauge"), 0);
  // The gain is a preview: the leader's real gauge stays empty, and so does the preview of the
  // card under the finger. The sum is 0 when both are.
  EXPECT_EQ(fill("view0/skillGauge") + fill("view1/diffSkillGauge"), 0);
  // Away from the card the preview goes out again, and releasing him here changes no slot.
  moveTo(beside);
  EXPECT_EQ(fill("view0/diffSkillGauge"), 0);
  driver.Release();

  // The leader's second stage has a skill for the red ones.
  Go("tap view0/button\n tap growupButton\n wait HeroGrowupScreen\n set UserHeroes[Id=1].HeroEvolutionId 11");
  // The hero has changed while another screen was in front. On the way back the real gauge must
  // fill, which was empty above.
  Go("back\n wait HeroDetailScreen\n back\n wait PartyEditScreen\n seconds 1");
  EXPECT_GT(fill("view0/skillGauge"), 0);
}

TEST_F(PartyEdit, WithoutHisPartiesThePlayerReturnsToTheQuest) {
  // The failure spends itself on the first tap. The message is closed, the player is still at the
  // preparation, and the same button then leads to the party screen.
  Go("tap questIcon\n wait AreaScreen\n tap \"Village Path\"\n tap battleQuest\n wait QuestPrepareScreen\n seconds 1\n fail 500\n tap "
     "partyEditButton");
  driver.WaitFor("Common/SingleButton");
  Popup::PopupManager::Instance().CloseAll();
  Go("wait QuestPrepareScreen\n tap partyEditButton\n wait PartyEditScreen");
}

TEST_F(PartyEdit, APartyThatIsGoneIsReplacedByTheDefaultOne) {
  const auto quest = Models::Quests::First<&Models::Quest::Id>(110110101);
  // The player has no party 99, so the screen must open with his default one, which it shows by
  // name.
  SceneManagements::SceneRootManager::Instance().LoadNextScene("HeroScene",
                                                               std::make_shared<SceneManagements::QuestPartyEditSceneArgument>(quest, 99));
  Go("wait PartyEditScreen\n wait \"Skyfarers\"\n expect /parties/init == 2");
}

}  // namespace
}  // namespace Radez::QV::UI
