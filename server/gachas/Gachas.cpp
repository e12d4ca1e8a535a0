// Draws: the price, the luck and the reward are one transaction.
#include "server/gachas/Gachas.h"

#include "engine/data/Crypto.h"
#include "protocol/api/Gachas.h"
#include "server/gachas/Lottery.h"
#include "server/player/Heroes.h"
#include "server/player/Missions.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

// A draw by somebody without an account. These lie with the account 0.
struct FirstDraw {
  static constexpr std::string_view ShortName = "first draws";
  // DrawFirst makes room before it adds its own draw, so the list stays at this number once it is
  // full.
  static constexpr std::size_t MostKept = 1000;
  FIELDS(FirstDraw, (std::string, Token), (std::uint32_t, GachaRewardId), (std::string, Address))
};

// Whoever draws without end pushes out his own draws, and not those of a newcomer.
void MakeRoom(std::vector<FirstDraw>& draws) {
  if (draws.size() < FirstDraw::MostKept) return;
  std::map<std::string, int> counts;
  for (const FirstDraw& draw : draws) ++counts[draw.Address];
  // There is at least one draw here, so most is valid. Between equal counts the address that sorts
  // first is taken.
  const auto most = std::ranges::max_element(counts, {}, [](const auto& count) { return count.second; });
  // New draws are added at the end, so the first match is the oldest of that address.
  draws.erase(std::ranges::find(draws, most->first, &FirstDraw::Address));
}

// For a hero who comes again and cannot awaken any further.
std::uint32_t AwakePointsFor(const Hero& hero) { return hero.Rarity >= 5 ? 100 : hero.Rarity == 4 ? 30 : 10; }

// A cost type without a case gets to Refuse, which does not return; hence no value is needed after
// it.
Reward PriceOf(const GachaPlan& plan) {
  switch (static_cast<GachaCostType>(plan.CostType)) {
    case GachaCostType::Item: return Reward::Item(plan.CostId, plan.CostAmount);
    case GachaCostType::Jewel: return Reward::Jewels(plan.CostAmount);
    case GachaCostType::Wallet: return Reward::Money(static_cast<WalletType>(plan.CostId), plan.CostAmount);
  }
  Refuse("GachaClosed", ErrorAction::Gacha);
}

// --- Counting ---

// What may be drawn once a day can be drawn again.
void BeginDrawingDay(Call& call) {
  std::vector<UserGachaCount> counts = call.Load<UserGachaCount>();
  const auto today = static_cast<double>(call.Clock().BeganAt);
  bool hasChanged = false;
  for (UserGachaCount& count : counts) {
    const GachaPlan* plan = call.Masters.Find<GachaPlan>(count.GachaPlanId);
    // Plans with another kind of limit keep their count for good.
    if (count.Count == 0 || !plan || plan->LotLimitType != NumberOf(LotLimitType::Day)) continue;
    const double drawnAt = count.UpdatedAt.ToUnixSeconds();
    // A draw of today still counts. One dated after now does not: it can only come from a clock
    // that was set back, and would otherwise block the plan until that time.
    if (drawnAt >= today && drawnAt <= static_cast<double>(call.Now)) continue;
    count.Count = 0;
    hasChanged = true;
  }
  if (hasChanged) call.Save(counts);
}

// Refuses the draw beyond the plan's limit.
void CountDraw(Call& call, const GachaPlan& plan) {
  std::vector<UserGachaCount> counts = call.Load<UserGachaCount>();
  UserGachaCount* count = FindRow(counts, &UserGachaCount::GachaPlanId, plan.Id);
  if (!count) count = &counts.emplace_back(UserGachaCount{.Id = NextId(counts), .GachaPlanId = plan.Id});
  // With a LotLimit of 1 the first draw finds 0 and passes, the second finds 1 and is refused. Lot
  // has charged the price by then, so the refusal relies on the transaction to undo that.
  if (plan.LotLimitType != NumberOf(LotLimitType::Free) && count->Count >= plan.LotLimit) Refuse("GachaLimit", ErrorAction::Gacha);
  ++count->Count;
  count->UpdatedAt = call.Time();
  call.Save(counts);
}

// Rewards, not draws, summed over the plans of one gacha: 3 draws of 10 and 5 draws of 1 make 35.
// Widened before multiplying, so that the product does not overflow.
std::int64_t RewardsDrawn(const Call& call, std::uint32_t gachaId) {
  std::int64_t drawn = 0;
  for (const UserGachaCount& count : call.Load<UserGachaCount>())
    if (const GachaPlan* plan = call.Masters.Find<GachaPlan>(count.GachaPlanId); plan && plan->GachaId == gachaId)
      drawn += std::int64_t{count.Count} * plan->LotAmount;
  return drawn;
}

std::vector<GachaReward> DrawForPlayer(Call& call, const GachaPlan& plan) {
  Lottery lottery(call.Masters, plan.GachaId, call.Luck);
  Lottery::Standing standing{.Drawn = RewardsDrawn(call, plan.GachaId)};
  // Without a weight bonus there is no rate to remember between draws, and the standing is
  // dropped.
  if (!lottery.Bonus()) return lottery.Draw(plan, standing);

  std::vector<UserGachaAddRate> rates = call.Load<UserGachaAddRate>();
  UserGachaAddRate* rate = FindRow(rates, &UserGachaAddRate::GachaWeightBonusId, lottery.Bonus()->Id);
  // The first draw under this bonus starts at rate 1.
  if (!rate) rate = &rates.emplace_back(UserGachaAddRate{.Id = NextId(rates), .GachaWeightBonusId = lottery.Bonus()->Id, .AddRate = 1});
  // The stored rate goes into the draw and comes back changed in the same standing. The pointer
  // leads into rates, so nothing may be added to that list until it is written back.
  standing.Rate = *rate;
  std::vector<GachaReward> rewards = lottery.Draw(plan, standing);
  *rate = standing.Rate;
  call.Save(rates);
  return rewards;
}

// --- Giving ---

// A second copy awakens the first as far as his memories would, or becomes points when that is done.
void GiveDrawnHero(Call& call, GachaRewardViewModelData& shown) {
  // The reward names an evolution stage, but ownership goes by the hero, so a copy in a different
  // stage is a second copy too.
  const std::uint16_t heroId = call.Masters.Get<HeroEvolution>(shown.RewardId).HeroId;
  // Loaded anew for each reward: when one draw brings the same hero twice, the second finds the
  // first.
  std::vector<UserHero> heroes = call.Load<UserHero>();
  UserHero* owned = FindRow(heroes, &UserHero::HeroId, heroId);
  if (!owned) {
    shown.FirstGained = true;
    AddHero(call, shown.RewardId);
    return;
  }
  // The limit is that of the stage which the owned hero has reached, not of the drawn one.
  const std::uint16_t before = owned->AwakeningLevel, most = call.Masters.Get<HeroEvolution>(owned->HeroEvolutionId).MaxAwakeningLevel;
  if (before >= most) {
    shown.HeroAutoSell = {AwakePointsFor(call.Masters.Get<Hero>(heroId))};
    Pay(call, Reward::Money(WalletType::AwakeSellPoint, shown.HeroAutoSell->AwakeSellPoint));
    return;
  }
  const HeroToAwakeningItem* memories = FindRow(call.Masters.Rows<HeroToAwakeningItem>(), &HeroToAwakeningItem::HeroId, heroId);
  // From level 3 with 5 memories and a limit of 6 he gets to 6, and the other two steps are lost.
  // A hero without a row for memories rises by one.
  owned->AwakeningLevel = static_cast<std::uint16_t>(std::min<int>(before + (memories ? memories->Amount : 1), most));
  shown.HeroAutoAwake = {before, owned->AwakeningLevel};
  call.Save(heroes);
  NoteHeroes(call);
  CountMission(call, MissionType::CountAwakeHero);
}

// In any stage, or waiting in the present box.
bool HasEquipLike(const Call& call, std::uint32_t stageId) {
  // Two stages are alike when they belong to the same equip. A stage that the masters no longer
  // have is like none.
  const auto isAlike = [&, equipId = call.Masters.Get<EquipEvolution>(stageId).EquipId](std::uint32_t otherId) {
    const EquipEvolution* other = call.Masters.Find<EquipEvolution>(otherId);
    return other && other->EquipId == equipId;
  };
  return std::ranges::any_of(call.Load<UserEquip>(), isAlike, &UserEquip::EquipEvolutionId) ||
         std::ranges::any_of(OpenBox(call), [&](const StoredPresent& present) {
           return present.Type == NumberOf(PresentType::Equip) && isAlike(present.ThingId);
         });
}

void GiveDrawn(Call& call, const GachaReward& reward, std::uint32_t gachaId, GachasLotResponse::PayloadData& answer) {
  // The reference leads into the answer's list, so no other reward may be added while it is in
  // use.
  GachaRewardViewModelData& shown =
      answer.GachaRewards.emplace_back(GachaRewardViewModelData{reward.PresentType, reward.PresentId, reward.Amount});
  if (reward.PresentType == NumberOf(PresentType::Hero)) return GiveDrawnHero(call, shown);
  // Asked before Pay and PutIntoBox, since afterwards the equip would find itself.
  shown.FirstGained = reward.PresentType == NumberOf(PresentType::Equip) && !HasEquipLike(call, reward.PresentId);
  const Reward thing{reward.PresentType, reward.PresentId, reward.Amount};
  // Pay is tried just when there is room. If either says no, the thing goes into the box, and the
  // answer tells the player so.
  if (HasRoomFor(call, thing) && Pay(call, thing)) return;
  PutIntoBox(call, thing, PresentReason::Gacha, gachaId);
  answer.SentPresentBox = true;
}

// --- Endpoints ---

bool IsOpenAs(const Call& call, const GachaPlan& plan, GachaPlanType type) {
  const Gacha* gacha = call.Masters.Find<Gacha>(plan.GachaId);
  return gacha && gacha->GachaPlanType == NumberOf(type) && call.IsWithin(gacha->PublishedAt, gacha->ExpiredAt);
}

template <class Request>
ResponseBase VisitLobby(Call& call, const Request&) {
  // The counts are renewed on a visit as well as before a draw, so the lobby shows what is left
  // today.
  BeginDrawingDay(call);
  return {};
}
const Answers<GachasInitRequest> gachasInit(&VisitLobby<GachasInitRequest>);
const Answers<GachasListRequest> gachasList(&VisitLobby<GachasListRequest>);

GachasLotResponse Lot(Call& call, const GachasLotRequest& request) {
  // One call is one draw of the plan; how many rewards that brings is the plan's LotAmount.
  if (request.Amount != 1) Refuse("BadCall");
  const GachaPlan* plan = call.Masters.Find<GachaPlan>(request.GachaPlanId);
  if (!plan || !IsOpenAs(call, *plan, GachaPlanType::Normal)) Refuse("GachaClosed", ErrorAction::Gacha);
  // Must come before CountDraw, which would otherwise hold yesterday's draws against today's
  // limit.
  BeginDrawingDay(call);
  Charge(call, PriceOf(*plan));
  const std::vector<GachaReward> rewards = DrawForPlayer(call, *plan);
  // Counted after the draw, because RewardsDrawn must tell the lottery how much was drawn before
  // this one.
  CountDraw(call, *plan);
  // The mission counts rewards: a plan with a LotAmount of 10 adds 10.
  CountMission(call, MissionType::CountLotGacha, plan->LotAmount, plan->GachaId);

  GachasLotResponse response;
  for (const GachaReward& reward : rewards) GiveDrawn(call, reward, plan->GachaId, response.Payload);
  return response;
}
const Answers<GachasLotRequest> gachasLot(&Lot);

GachasTutorialResponse DrawFirst(Call& call, const GachasTutorialRequest&) {
  const auto& plans = call.Masters.Rows<GachaPlan>();
  // The first open tutorial plan in the order of the table is taken; the caller has no choice.
  const auto plan = std::ranges::find_if(plans, [&](const GachaPlan& each) { return IsOpenAs(call, each, GachaPlanType::Tutorial); });
  if (plan == plans.end()) Refuse("GachaClosed");
  // Nobody has an account yet, so the lottery starts from an empty standing, and nothing of it is
  // saved.
  Lottery::Standing newcomer;
  // One reward is kept however many the plan gives; at throws if the lottery gives none.
  const GachaReward reward = Lottery(call.Masters, plan->GachaId, call.Luck).Draw(*plan, newcomer).at(0);

  std::vector<FirstDraw> draws = call.Load<FirstDraw>();
  MakeRoom(draws);
  // 16 random bytes become a token of 32 hex digits. It is what later links the new account to
  // this draw, of which just the reward's id is stored.
  draws.push_back({Engine::Hex(Engine::RandomBytes(16)), reward.Id, call.Address});
  call.Save(draws);

  GachasTutorialResponse response;
  response.Payload.GachaRewards.push_back({reward.PresentType, reward.PresentId, reward.Amount, true});
  response.Payload.ExtraTutorial = {draws.back().Token};
  return response;
}
const Answers<GachasTutorialRequest> gachasTutorial(&DrawFirst);

}  // namespace

// The token is not used up: when the answer with the account is lost, the player's second try must bring him his hero too.
void BringFirstDraw(Call& call, const std::string& token) {
  // A second Call without an account reads the rows of account 0, where the first draws lie; the
  // given one already belongs to the new player.
  const std::vector<FirstDraw> draws = Call(call.database, call.Masters, call.Now, call.Luck).Load<FirstDraw>();
  const auto draw = std::ranges::find(draws, token, &FirstDraw::Token);
  // An unknown token, or a reward that has left the masters, brings nothing and is no error.
  if (const GachaReward* reward = draw == draws.end() ? nullptr : call.Masters.Find<GachaReward>(draw->GachaRewardId))
    Pay(call, {reward->PresentType, reward->PresentId, reward->Amount});
}

}  // namespace Radez::QV::Server
