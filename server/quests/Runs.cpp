/*
 * Carries a quest run from its entry to its pay. StartRun checks and charges, then EnterRun stores
 * the run and builds the battle; CompleteRun pays it once through Payday and keeps the packed
 * outcome, from which a repeated report is answered. The stored seed ties both ends together:
 * HoardsOf draws the same treasures from it for the battle and for the pay. Gold, mana and kills
 * in a report are capped by what the quest's enemies can yield, and continues cannot fall below
 * those charged. A new entry takes the place of the run before it.
 */
#include "server/quests/Runs.h"

#include "engine/data/Crypto.h"
#include "engine/data/Text.h"
#include "protocol/records/Account.h"
#include "protocol/records/Quests.h"
#include "protocol/tables/Enemies.h"
#include "protocol/tables/ServerOwn.h"
#include "server/player/Heroes.h"
#include "server/player/Missions.h"
#include "server/quests/Progress.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

using Outcome = QuestsCompleteResponse::PayloadData;
using Display = QuestsCompleteResponse::RoundRewardDisplayType;

constexpr std::uint32_t friendPointsForHelp = 10;

// Three states: QuestId 0 is no run, an empty Result is a run still to be paid, and a filled one
// is a paid run kept for repeated reports. EnterRun fills the fields by position, so their order
// here must match the list there.
struct StoredRun {
  static constexpr std::string_view ShortName = "run";
  FIELDS(StoredRun, (std::uint32_t, QuestId), (std::uint64_t, PartyId), (std::uint64_t, Seed), (bool, IsHelped), (std::uint32_t, Continues),
         (Engine::Bytes, Result),  // packed, once it is paid
         (std::int64_t, StartedAt), (std::uint32_t, HelperStageId))
};

// For callers that need an unpaid run. Both a missing run and a paid one are refused, so neither
// can be continued or paid again.
StoredRun RunningRun(const Call& call) {
  const StoredRun run = call.One<StoredRun>();
  if (run.QuestId == 0 || !run.Result.empty()) Refuse("NoRun", ErrorAction::Home);
  return run;
}

std::vector<Reward> RewardsFor(const Call& call, const Quest& quest, RewardReason reason) {
  std::vector<Reward> rewards;
  for (const QuestReward& row : call.Masters.Rows<QuestReward>())
    if (row.QuestId == quest.Id && row.RewardReason == NumberOf(reason)) rewards.push_back({row.PresentType, row.PresentId, row.Amount});
  // The exchange happens here, before anything is shown or given, so the result screen and the
  // payment agree. A hero for whom MemoriesInsteadOf has nothing stays as he is.
  for (Reward& each : rewards)
    if (each.Type == NumberOf(PresentType::Hero)) each = MemoriesInsteadOf(call, each.Id).value_or(each);
  return rewards;
}

// --- Treasures ---

struct Hoard {
  // The position among the quest's lineup rows, from 1. The game names the treasures it found by
  // this number.
  std::uint16_t SourceId;
  RoundQuestRewardViewModelData Content;
};

// Rarity is held between Bronze and Rainbow, so the cast cannot leave the range of chests. Money
// and items missing from the table show as Bronze.
Display DisplayOf(const Call& call, const Reward& reward) {
  const Item* item = reward.Type == NumberOf(PresentType::Item) ? call.Masters.Find<Item>(reward.Id) : nullptr;
  return item ? static_cast<Display>(std::clamp<int>(item->Rarity, NumberOf(Display::Bronze), NumberOf(Display::Rainbow)))
              : Display::Bronze;
}

// What lies in the map's chests and with its enemies: a purse, or one more of something that every win gives.
std::vector<Hoard> HoardsOf(const Call& call, const Quest& quest, std::uint64_t seed) {
  // The purse is 100 gold and 40 more for each quest level, so 500 at level 10. It also keeps the
  // choice from being empty, which the remainder below relies on.
  std::vector<Reward> choice{Reward::Money(WalletType::Gold, 100 + 40u * quest.QuestLevel)};
  for (const Reward& reward : RewardsFor(call, quest, RewardReason::QuestRoundClear))
    if (reward.Type == NumberOf(PresentType::Item)) choice.push_back(Reward::Item(reward.Id, 1));
  // BattleOf and PayDrops each call this with the run's seed and must get the same list. A change
  // in the number or order of draws, or in the tables read here, would change the treasures of
  // runs already begun.
  std::mt19937_64 luck(seed);
  std::vector<Hoard> hoards;
  std::uint16_t source = 0;
  for (const TreasureLineup& lineup : call.Masters.Rows<TreasureLineup>()) {
    if (lineup.TreasureId != quest.Id) continue;
    // Counted before a row can be dropped, so the numbers do not close up. If the second of three
    // rows holds nothing, the others are still 1 and 3.
    ++source;
    // Weight works as a percentage: at 30 the draws 0 to 29 keep the treasure, at 0 none does, at
    // 100 all do. A row without a drop takes no number from the generator, since the first test
    // already decides.
    if (lineup.DropType != NumberOf(DropType::HasDrop) || luck() % 100 >= lineup.Weight) continue;
    const Reward& reward = choice[luck() % choice.size()];
    hoards.push_back({source, {NumberOf(DisplayOf(call, reward)), reward.Shown()}});
  }
  return hoards;
}

// --- What a report may claim ---

struct Bounds {
  std::uint32_t Gold = 0, Mana = 0, Enemies = 0;
};

// Adds up the most that all enemies of the quest can yield together. Rows whose enemy is not in
// the table add nothing, not even to the number of enemies.
Bounds BoundsOf(const Call& call, const Quest& quest) {
  Bounds most;
  for (const QuestEnemy& row : call.Masters.Rows<QuestEnemy>()) {
    const Enemy* enemy = row.QuestId == quest.Id ? call.Masters.Find<Enemy>(row.EnemyId) : nullptr;
    if (!enemy) continue;
    // Rounded up for each enemy before multiplying. Base 10 with growth 1.5 gives 14.5 at level 4,
    // so 15, and three such enemies allow 45. Level 0 counts as level 1.
    const auto onLevel = [&](double base, double growth) {
      return static_cast<std::uint32_t>(std::ceil(base + growth * std::max(row.Level - 1, 0)));
    };
    most.Gold += row.Amount * onLevel(enemy->BaseMaxGold, enemy->GrowMaxGold);
    most.Mana += row.Amount * onLevel(enemy->BaseMaxMana, enemy->GrowMaxMana);
    most.Enemies += row.Amount;
  }
  return most;
}

// Who speaks to the server without playing at all could win hundreds of battles a minute. A run that begins in the future was started
// before the clock was set back.
bool IsTooSoon(const Call& call, const StoredRun& run) {
  const Quest* quest = call.Masters.Find<Quest>(run.QuestId);
  // Without a known quest there is no time to measure against. CompleteRun then goes on to
  // RunningRun, which refuses where there is no run.
  if (call.Address.empty() || !quest || quest->QuestType == NumberOf(QuestType::Story) || call.Now < run.StartedAt) return false;
  // If QuickestWin were 4, a quest with a ClearTime of 120 could not be reported before 30 had
  // passed.
  return call.Now - run.StartedAt < quest->ClearTime / Limits::QuickestWin;
}

// --- The quest's missions ---

// A helper is no member of the party, but the preparation counts him among its colours.
bool IsAchieved(const QuestMission& mission, const QuestsCompleteRequest& report, const std::vector<const Hero*>& party,
                const Hero* helper) {
  // The tables hold the bounds as text, and what cannot be read counts as 0. An "Over" mission is
  // then met by any count, an "Under" one only by 0.
  const std::size_t bound = Engine::Parse<std::uint32_t>(mission.Variables1).value_or(0);
  // The member pointer lets one count serve for elements and jobs alike; Variables2 says which
  // value is wanted. Two fitting members and a fitting helper make 3. A null helper adds nothing.
  const auto heads = [&](std::uint8_t Hero::*trait) {
    const std::uint32_t wanted = Engine::Parse<std::uint32_t>(mission.Variables2).value_or(0);
    const auto isWanted = [&](const Hero* hero) { return hero && hero->*trait == wanted; };
    return static_cast<std::size_t>(std::ranges::count_if(party, isWanted) + isWanted(helper));
  };
  // The bound itself is enough in both directions: with a bound of 3, exactly 3 meets "Over" as
  // well as "Under". A kind not listed here falls through to not achieved.
  switch (static_cast<MissionKind>(mission.QuestMissionType)) {
    // Before a continue everybody had fallen, whatever the game has counted since.
    case MissionKind::KnockoutHeroCountUnder: return report.ContinueCount == 0 && report.KnockoutHeroCount <= bound;
    case MissionKind::ContinueCountUnder: return report.ContinueCount <= bound;
    case MissionKind::ElementHeadcountOver: return heads(&Hero::ElementType) >= bound;
    case MissionKind::PartyHeadcountUnder: return party.size() <= bound;
    case MissionKind::JobHeadcountOver: return heads(&Hero::JobType) >= bound;
    case MissionKind::ActiveSkillCountOver: return report.ActiveSkillCount >= bound;
    case MissionKind::MemberChangeCountOver: return report.MemberChangeCount >= bound;
    case MissionKind::SmashKnockoutCountOver: return report.SmashKnockoutCount >= bound;
    case MissionKind::ClearTimeUnder: return report.ClearTime <= bound;
    case MissionKind::GetAllTreasures: return report.GetAllTreasures;
  }
  return false;
}

// Pays one won run, and writes down what the result screen shows of it.
class Payday {
public:
  // Holds the run by reference, so the run must outlive this object. The report is taken by value
  // because its continues are corrected below.
  Payday(Call& call, const StoredRun& run, QuestsCompleteRequest claimed)
      : call(call), run(run), quest(call.Masters.Get<Quest>(run.QuestId)), report(std::move(claimed)) {
    const Bounds most = BoundsOf(call, quest);
    // The greater count wins. A report of 0 after two charged continues becomes 2, and the
    // missions that look at continues judge by that.
    report.ContinueCount = std::max(report.ContinueCount, run.Continues);
    outcome.QuestId = quest.Id;
    outcome.ClearTime = report.ClearTime;
    // A claim of 5000 gold where the enemies can yield 1200 is paid as 1200. The report keeps its
    // own numbers; what is paid and counted later must come from the outcome.
    outcome.Gold = std::min(report.Gold, most.Gold);
    outcome.Mana = std::min(report.Mana, most.Mana);
    outcome.KnockoutEnemyCount = static_cast<std::uint16_t>(std::min(report.KnockoutEnemyCount, most.Enemies));
    outcome.CurrentQuest = AddressOf(call, quest);
  }

  // The order matters: PayHeroes fills the party by which PayClearing judges the missions. The
  // outcome is moved out at the end, so this may be called only once for each object. A story has
  // no fighters, so its party stays empty.
  Outcome Hold(const std::vector<RewardReason>& bonuses) {
    if (IsBattle()) PayHeroes();
    PayClearing();
    PayDrops();
    for (const RewardReason bonus : bonuses) PayBonus(bonus);
    PayPlayer();
    if (IsBattle()) CountMissions();
    return std::move(outcome);
  }

private:
  bool IsBattle() const { return quest.QuestType != NumberOf(QuestType::Story); }

  void PayHeroes() {
    std::vector<UserHero> heroes = call.Load<UserHero>();
    for (const UserPartyHero& member : MembersOf(call, run.PartyId)) {
      UserHero& hero = Owned(heroes, member.UserHeroId);
      // A copy, because AddHeroExp changes the hero in place and the screen shows both states.
      const UserHero before = hero;
      AddHeroExp(call, hero, quest.HeroExp);
      outcome.UserHeroes.push_back({hero.HeroEvolutionId, before.Level, before.Exp, hero.Level, hero.Exp});
      // Points into the master tables, not into the list of the player's heroes, so it stays good
      // after that list is gone.
      party.push_back(&call.Masters.Get<Hero>(hero.HeroId));
    }
    call.Save(heroes);
    // Gets only the call and not the list, so the new levels have to be saved before.
    outcome.ScenarioOpenedHeroIds = NoteHeroes(call);
  }

  void PayClearing() {
    // An id of 0 is an unused slot. The position in this array is also the mission's bit and its
    // distance from QuestMission1Clear.
    const std::uint16_t missions[] = {quest.QuestMission1Id, quest.QuestMission2Id, quest.QuestMission3Id};
    // The stage id is 0 without a helper; no stage is found then, and the missions see a null
    // helper.
    const auto* stage = call.Masters.Find<HeroEvolution>(run.HelperStageId);
    const Hero* helper = stage ? &call.Masters.Get<Hero>(stage->HeroId) : nullptr;
    // A bit for each mission, the first one lowest: the first and the third achieved make 1 + 4 =
    // 5.
    std::uint8_t achieved = 0;
    for (std::size_t index = 0; index < std::size(missions); ++index)
      if (missions[index] && IsAchieved(call.Masters.Get<QuestMission>(missions[index]), report, party, helper)) achieved |= 1 << index;
    call.Change<UserCurrentQuest>([&](UserCurrentQuest& current) {
      current.Mission1Cleared = achieved & 1;
      current.Mission2Cleared = achieved & 2;
      current.Mission3Cleared = achieved & 4;
    });

    // Called once for each win, since it records the win as well as reporting on it. The payments
    // below go by its answer, not by a second look at the player's progress.
    const Clearing clearing = Clear(call, quest, achieved);
    if (clearing.Next) outcome.NextQuest = AddressOf(call, *clearing.Next);
    outcome.OpenedShrineIds = clearing.OpenedShrines;
    using enum RewardReason;
    if (clearing.IsFirst) PayFirstWin();
    if (clearing.FinishesPlace) PayGroup(StageFirstClear);
    if (clearing.FinishesArea) PayGroup(AreaFirstClear);
    if (clearing.IsFirst) PayGroup(TutorialClear);
    // A gift calls its player home. A newcomer is left alone until he has found his way into a fight by himself.
    if (clearing.IsFirst && clearing.QuestsCleared == 2)
      for (const WelcomeGift& gift : call.Masters.Rows<WelcomeGift>())
        PutIntoBox(call, {gift.PresentType, gift.PresentId, gift.Amount}, PresentReason::StartCampaign);

    for (std::size_t index = 0; index < std::size(missions); ++index) {
      if (!missions[index]) continue;
      using enum QuestsCompleteResponse::MissionClearType;
      // The shift binds tighter than the bit test. With 1 from before and 3 achieved now, the
      // first mission is Cleared, the second ClearJustNow and the third NotCleared. Only
      // ClearJustNow is paid, so a mission does not pay again on a later win.
      const auto status = clearing.MissionsBefore >> index & 1 ? Cleared : achieved >> index & 1 ? ClearJustNow : NotCleared;
      // Relies on the reward reasons of the three missions following one another in the enum.
      const auto reason = static_cast<RewardReason>(NumberOf(QuestMission1Clear) + index);
      const std::vector<Reward> rewards = RewardsFor(call, quest, reason);
      // The screen gets the first reward only, also for a mission not yet cleared. PayGroup gives
      // all of them.
      outcome.Missions.push_back({missions[index], NumberOf(status), rewards.empty() ? RewardViewModelData() : rewards.front().Shown()});
      if (status == ClearJustNow) PayGroup(reason);
    }
    if (clearing.CompletesMissions) PayGroup(QuestAllMissionsClear);
  }

  void PayDrops() {
    // Goes through the drawn treasures and not through the reported numbers. With treasures 1 and
    // 3 drawn, a report of 3, 3 and 9 pays the third once and nothing else.
    for (const Hoard& hoard : HoardsOf(call, quest, run.Seed))
      if (std::ranges::count(report.TreasureSourceIds, hoard.SourceId) > 0) {
        const RewardViewModelData& found = hoard.Content.Reward;
        Give({found.PresentType, found.PresentId, found.Amount});
        outcome.RoundQuestRewards.push_back(hoard.Content);
      }
    PayOpenly(RewardsFor(call, quest, RewardReason::QuestRoundClear), Display::Appeared);
  }

  // The Mvp bonus is celebrated as a group of its own, while the others lie with the finds of the
  // battle. Any bonus but Mvp and RoomMasterBonus is shown as one for the headcount.
  void PayBonus(RewardReason bonus) {
    if (bonus == RewardReason::Mvp) return PayGroup(bonus);
    PayOpenly(RewardsFor(call, quest, bonus), bonus == RewardReason::RoomMasterBonus ? Display::RoomMasterBonus : Display::HeadcountBonus);
  }

  void PayPlayer() {
    Give(Reward::Money(WalletType::Gold, outcome.Gold));
    Give(Reward::Money(WalletType::Mana, outcome.Mana));
    if (run.IsHelped) Give(Reward::Money(WalletType::FriendPoint, friendPointsForHelp));
    // The user is read again after the experience is given, because the first copy does not follow
    // the change.
    const User before = call.One<User>();
    Give({NumberOf(PresentType::UserExp), 0, quest.UserExp});
    const User after = call.One<User>();
    outcome.BeforeUserRank = before.Rank;
    outcome.BeforeUserExp = static_cast<std::uint32_t>(before.Exp);
    outcome.AfterUserRank = after.Rank;
    outcome.AfterUserExp = static_cast<std::uint32_t>(after.Exp);
  }

  void CountMissions() {
    CountMission(call, MissionType::CountClearBattle);
    CountMission(call, MissionType::CountClearTargetBattle, 1, quest.Id);
    if (const std::uint32_t event = EventOf(call, quest)) CountMission(call, MissionType::CountClearTargetEvent, 1, event);
    if (quest.QuestType == NumberOf(QuestType::Pve)) CountMission(call, MissionType::CountClearPveQuest);
    // The capped number of the outcome, not the one reported.
    CountMission(call, MissionType::CountKnockoutEnemy, outcome.KnockoutEnemyCount);
    ReachMission(call, MissionType::RecordMaxDamage, report.MaxDamage);
  }

  // What is celebrated wants a tap each. So materials lie with the finds of the battle, unless they are all that there is.
  void PayFirstWin() {
    std::vector<Reward> rewards = RewardsFor(call, quest, RewardReason::QuestFirstClear);
    // Moves the items to the front and keeps the order within both parts: hero, item A, jewels,
    // item B becomes item A, item B, hero, jewels. What is returned is the rear part, so its
    // beginning is also the end of the items.
    const auto others =
        std::ranges::stable_partition(rewards, [](const Reward& reward) { return reward.Type == NumberOf(PresentType::Item); });
    // Reached with items only, and also with no rewards at all, for which PayGroup adds no group.
    if (others.empty()) return PayGroup(RewardReason::QuestFirstClear, rewards);
    PayOpenly({rewards.begin(), others.begin()}, Display::Appeared);
    PayGroup(RewardReason::QuestFirstClear, {others.begin(), others.end()});
  }

  void PayGroup(RewardReason reason) { PayGroup(reason, RewardsFor(call, quest, reason)); }
  void PayGroup(RewardReason reason, const std::vector<Reward>& rewards) {
    FirstQuestRewardViewModelData group{.RewardReason = NumberOf(reason)};
    for (const Reward& reward : rewards) {
      Give(reward);
      group.Rewards.push_back(reward.Shown());
    }
    if (!group.Rewards.empty()) outcome.FirstQuestRewards.push_back(std::move(group));
  }

  // Equal ones lie together.
  void PayOpenly(const std::vector<Reward>& rewards, Display display) {
    for (const Reward& reward : rewards) {
      Give(reward);
      // Only entries with the same display, type and id are joined: 2 and then 3 of an item appear
      // as one entry of 5, but the same item from a bonus keeps its own. This concerns the screen
      // alone, as each reward has already been given.
      const auto found = std::ranges::find_if(outcome.RoundQuestRewards, [&](const RoundQuestRewardViewModelData& each) {
        return each.DisplayType == NumberOf(display) && each.Reward.PresentType == reward.Type && each.Reward.PresentId == reward.Id;
      });
      if (found == outcome.RoundQuestRewards.end())
        outcome.RoundQuestRewards.push_back({NumberOf(display), reward.Shown()});
      else
        found->Reward.Amount += reward.Amount;
    }
  }
  void Give(const Reward& reward) {
    // Room is asked for first, and Pay is tried only where there is some. If either says no, the
    // reward goes into the box, so it is not lost. An amount of 0 does nothing.
    if (reward.Amount > 0 && !(HasRoomFor(call, reward) && Pay(call, reward))) PutIntoBox(call, reward, PresentReason::Quest, quest.Id);
  }

  Call& call;
  const StoredRun& run;
  const Quest& quest;
  QuestsCompleteRequest report;
  // Filled by PayHeroes, in the order of the party's members.
  std::vector<const Hero*> party;
  Outcome outcome;
};

}  // namespace

Battle::Quest BattleOf(const Call& call, const Quest& quest, std::uint64_t seed) {
  Battle::Quest battle{
      seed, quest.Id, quest.ThemeNo, quest.GeographyNo, quest.GraphicNo, quest.SituationNo, quest.TimezoneNo, quest.Difficulty};
  // Set even when nothing was drawn, so that the battle carries an empty list and not a missing
  // one.
  battle.Treasures.emplace();
  // Only the number and the look of a treasure go out with the battle. Its content is left out and
  // first shown in the outcome.
  for (const Hoard& hoard : HoardsOf(call, quest, seed)) battle.Treasures->push_back({hoard.SourceId, {hoard.Content.DisplayType}});
  for (const std::string_view table : BattleTables()) {
    const auto file = call.Masters.Files().find(table);
    // Each table adds 32 bytes in the order of BattleTables, so three tables make 96. A missing
    // one is hashed as empty and still takes its place, or those after it would move up.
    const Engine::Bytes digest = Engine::Sha256(file == call.Masters.Files().end() ? Engine::Bytes() : file->second.Body);
    battle.Digest.insert(battle.Digest.end(), digest.begin(), digest.end());
  }
  return battle;
}

Battle::Quest StartRun(Call& call, const Entry& entry) {
  const Quest* quest = call.Masters.Find<Quest>(entry.QuestId);
  // Checked before the stamina is touched, so a closed quest costs nothing.
  if (!quest || !IsOpen(call, *quest)) Refuse("QuestClosed", ErrorAction::Quest);
  ChangeStamina(call, -quest->StaminaCost);
  return EnterRun(call, entry);
}

// Neither asks whether the quest is open nor takes stamina. A caller that does not come through
// StartRun has to see to both.
Battle::Quest EnterRun(Call& call, const Entry& entry) {
  const Quest& quest = call.Masters.Get<Quest>(entry.QuestId);
  // Starts with no continues and an empty Result, which marks the run as unpaid. Any earlier run
  // is replaced, along with its stored outcome.
  call.Save(std::vector{StoredRun{quest.Id, entry.PartyId, entry.Seed, entry.IsHelped, 0, {}, call.Now, entry.HelperStageId}});
  call.Save(std::vector{UserCurrentQuest{.Id = 1,
                                         .QuestId = quest.Id,
                                         .UserPartyId = entry.PartyId,
                                         .Seed = static_cast<std::uint32_t>(entry.Seed),
                                         .Master = entry.IsMaster,
                                         .Bid = entry.Bid}});
  NoteStart(call, quest);
  if (quest.QuestType != NumberOf(QuestType::Story)) {
    // The members are not used here. It is the same lookup that PayHeroes makes later, so a party
    // it refuses stops the run at the start and not at the pay.
    MembersOf(call, entry.PartyId);
    call.Change<UserDefaultParty>([&](UserDefaultParty& last) { last.UserPartyId = entry.PartyId; });
  }
  return BattleOf(call, quest, entry.Seed);
}

// Also finds the quest of a run that is already paid; null where there is none.
const Quest* LastQuest(const Call& call) { return call.Masters.Find<Quest>(call.One<StoredRun>().QuestId); }
// False as well when there is no run, so it does not prove that one is going on.
bool IsPaid(const Call& call) { return !call.One<StoredRun>().Result.empty(); }

void ContinueRun(Call& call) {
  StoredRun run = RunningRun(call);
  // The price comes from the quest of the stored run, so the request has no say in it. It is
  // charged before the continue is counted.
  Charge(call, Reward::Jewels(call.Masters.Get<Quest>(run.QuestId).ContinueCost));
  ++run.Continues;
  call.Save(std::vector{run});
}

void RetireRun(Call& call) {
  // Both records go together, as EnterRun writes them together. Afterwards RunningRun refuses
  // until a new entry.
  call.Save(std::vector<StoredRun>());
  call.Save(std::vector<UserCurrentQuest>());
}

QuestsCompleteResponse CompleteRun(Call& call, const QuestsCompleteRequest& report, const std::vector<RewardReason>& bonuses) {
  StoredRun run = call.One<StoredRun>();
  // A report for a paid run skips all checks and payments, and its content is not looked at. So a
  // game that missed the answer can ask again without being paid twice.
  if (run.Result.empty()) {
    if (IsTooSoon(call, run)) Refuse("TooSoon", ErrorAction::Home);
    // The run handed to Payday is a temporary, which lives until the end of this statement. That
    // is long enough for Hold, but Payday must not be kept beyond it.
    run.Result = Engine::Pack(Payday(call, RunningRun(call), report).Hold(bonuses));
    call.Save(std::vector{run});
  }
  QuestsCompleteResponse response;
  // The first answer is read back from the stored bytes too, so a repeated one is the same.
  response.Payload = Engine::Unpack<Outcome>(run.Result);
  return response;
}

}  // namespace Radez::QV::Server
