// The road of a quest for one player.
#include "engine/data/Text.h"
#include "protocol/AssetNamingConventions.h"
#include "protocol/tables/ServerOwn.h"
#include "server/friends/Friends.h"
#include "server/quests/Fighters.h"
#include "server/quests/Progress.h"
#include "server/quests/Runs.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

// Heroes come in table order, and that order matters: HelperOfQuest and questsStart take the front
// one as the helper's face. A quest without rows gives an empty list.
std::vector<Battle::Hero> HeroesOf(const Call& call, const Quest& quest) {
  std::vector<Battle::Hero> heroes;
  for (const QuestHero& hero : call.Masters.Rows<QuestHero>())
    if (hero.QuestId == quest.Id) heroes.push_back(LentHero(call, hero.HeroId, hero.Level));
  return heroes;
}

// Who comes along where the quest brings its own helper, or none.
std::optional<Battle::User> HelperOfQuest(const Call& call, const Quest& quest) {
  // No AccountId is set here. questsStart counts a run as helped only where that id is not 0, and
  // friend points hang on it.
  Battle::User helper{.Heroes = HeroesOf(call, quest),
                      .FollowType = NumberOf(Battle::FollowType::CantFollow),
                      .AvailableTime = 60,
                      .Rank = quest.QuestLevel};
  // Must come before the name is read, since front() of an empty list is undefined.
  if (helper.Heroes.empty()) return std::nullopt;
  helper.Name = call.Masters.Get<HeroEvolution>(helper.Heroes.front().HeroEvolutionId).Name;
  return helper;
}

// Of the record that the game sends back, only the account is believed.
std::optional<Battle::User> ChosenHelper(const Call& call, const Quest& quest, const Engine::Bytes& sealed) {
  // An empty record means that nobody was chosen, even where the quest has a helper of its own.
  if (sealed.empty() || quest.HelperType == NumberOf(HelperType::NoHelper)) return std::nullopt;
  if (quest.HelperType == NumberOf(HelperType::QuestHelper)) return HelperOfQuest(call, quest);
  // The bytes come from the request, so both decrypting and unpacking run inside AsBadCall. The
  // quest's id goes into the decryption, so the same id must have been used when the record was
  // sealed.
  const auto chosen =
      AsBadCall([&] { return Engine::Unpack<Battle::User>(Decrypt(sealed, *call.Pad, static_cast<std::int32_t>(quest.Id))); });
  std::optional<Battle::User> helper = OtherPlayer(call, chosen.AccountId);
  if (!helper) Refuse("NoSuchPlayer");
  return helper;
}

// Refuses an unknown id and a Pve quest alike. Whether the quest is open is not asked here;
// StartRun does that.
const Quest& SoloQuest(const Call& call, std::uint32_t id) {
  const Quest* quest = call.Masters.Find<Quest>(id);
  if (!quest || quest->QuestType == NumberOf(QuestType::Pve)) Refuse("QuestClosed", ErrorAction::Quest);
  return *quest;
}

// None for an event in an area to which the player has not come.
std::optional<std::string> LinkTo(const Call& call, const EventQuest& event) {
  // The category is tested before the type, so a Pve event gets the arena link whatever its type
  // says.
  if (event.EventCategory == NumberOf(EventCategory::CategoryPve)) return "scene?name=ArenaScene&type=PvETop";
  if (event.EventType == NumberOf(EventType::TypeAreaEvent)) {
    // Farthest means last in table order. With rows A, B and C of the event, of which A and B are
    // open, the link leads to B.
    const Quest* farthest = nullptr;
    for (const Quest& quest : call.Masters.Rows<Quest>())
      if (EventOf(call, quest) == event.Id && IsOpen(call, quest)) farthest = &quest;
    return farthest ? std::optional(Engine::Format("scene?name=QuestScene&type=Area&id={0}", farthest->Id)) : std::nullopt;
  }
  const bool isWeekly = event.EventCategory == NumberOf(EventCategory::CategoryDayOfWeek);
  return std::string("scene?name=QuestScene&type=EventTop&tab=") + (isWeekly ? "DayOfWeek" : "Event");
}

std::string BannerOf(const EventQuest& event) {
  using Names = AssetManagements::AssetNamingConventions;
  return Names::EventQuestAsset(event.Digest, event.Id, Names::EventQuestListBanner());
}

// The map shows a banner for each event that is on, until the player next comes there.
const Answers<QuestsInitRequest> questsInit([](Call& call, const QuestsInitRequest&) {
  // Comes first, because LinkTo asks IsOpen, and a quest opened just now should already count for
  // the banners below.
  OpenEvents(call);
  QuestsInitResponse response;
  // IsOn is asked before ClosesAt, which is meant for events that are on. StartedAt is set 24
  // hours back from now and is not the event's own start.
  for (const EventQuest& event : call.Masters.Rows<EventQuest>())
    if (const auto link = LinkTo(call, event); link && IsOn(call, event))
      response.Payload.MiniBanners.push_back(
          {.DestinationUrl = *link, .StartedAt = call.Time(-24 * 3600), .EndedAt = ClosesAt(call, event), .ImageUrl = BannerOf(event)});
  return response;
});

const Answers<QuestsFriendsRequest> questsFriends([](Call& call, const QuestsFriendsRequest&) {
  QuestsFriendsResponse response;
  response.Payload.Friends = Engine::Pack(OfferedHelpers(call));
  return response;
});

const Answers<QuestsHelperRequest> questsHelper([](Call& call, const QuestsHelperRequest& request) {
  QuestsHelperResponse response;
  // The field stays unset where the quest lends no heroes.
  if (const auto helper = HelperOfQuest(call, SoloQuest(call, request.QuestId))) response.Payload.QuestHelper = Engine::Pack(*helper);
  return response;
});

const Answers<QuestsStartRequest> questsStart([](Call& call, const QuestsStartRequest& request) {
  const Quest& quest = SoloQuest(call, request.QuestId);
  // Chosen before StartRun, so a refused helper costs no stamina and leaves the earlier run as it
  // was.
  std::optional<Battle::User> helper = ChosenHelper(call, quest, request.Helper);
  // The run keeps only the evolution id of the helper's first hero, or 0 without a helper. Payday
  // needs no more to count him in the missions.
  Battle::Quest battle = StartRun(call, {.QuestId = quest.Id,
                                         .PartyId = request.UserPartyId,
                                         .Seed = call.Luck(),
                                         .IsHelped = helper && helper->AccountId != 0,
                                         .HelperStageId = helper ? helper->Heroes.front().HeroEvolutionId : 0});
  QuestsStartResponse response;
  response.Payload.StoryCode = quest.StoryCode;
  // A story is stored as a run like the others, so it can be completed and paid, but it has no
  // battle to send.
  if (quest.QuestType == NumberOf(QuestType::Story)) return response;
  battle.Users = {FighterOf(call, call.Account, request.UserPartyId)};
  battle.Helper = std::move(helper);
  response.Payload.Quest = Engine::Pack(battle);
  return response;
});

// The battle of the first run, with a party that is lent: there is no account yet, and nothing is won.
const Answers<QuestsTutorialRequest> questsTutorial([](Call& call, const QuestsTutorialRequest&) {
  constexpr std::uint32_t festivalNight = 110110500;
  const Quest& quest = call.Masters.Get<Quest>(festivalNight);
  // BattleOf only builds the battle. No run is stored and no stamina is taken, so there is nothing
  // for CompleteRun to pay afterwards.
  Battle::Quest battle = BattleOf(call, quest, call.Luck());
  battle.Users = {{.Heroes = HeroesOf(call, quest), .FollowType = NumberOf(Battle::FollowType::CantFollow)}};
  QuestsTutorialResponse response;
  response.Payload.Quest = Engine::Pack(battle);
  return response;
});

const Answers<QuestsCompleteRequest> questsComplete([](Call& call, const QuestsCompleteRequest& report) {
  return CompleteRun(call, report);
});

const Answers<QuestsContinueRequest> questsContinue([](Call& call, const QuestsContinueRequest&) {
  // Charges the price and counts the continue in the stored run, so a report that counts fewer
  // does not lower it.
  ContinueRun(call);
  return ResponseBase();
});

const Answers<QuestsRetireRequest> questsRetire([](Call& call, const QuestsRetireRequest&) {
  // Drops the run without giving its stamina back.
  RetireRun(call);
  return ResponseBase();
});

}  // namespace
}  // namespace Radez::QV::Server
