/*
 * Declares the calls that take a player through a quest: choosing a helper, starting, continuing,
 * retrying or retiring, and completing. Battles, friends and helpers come as packed records in
 * sealed parts, which the server closes with Seal and the game opens with Unseal before anyone
 * takes them. Sealing reads the time from Meta, so Meta must be filled in first. Only the tutorial
 * uses the application's key.
 */
#pragma once
// The road of a quest for one player.
#include "protocol/api/Battle.h"
#include "protocol/api/ShortText.h"

namespace Radez::QV::Protocol {

// A start brings a battle, a story or both, and StoryCode 0 means no story.
struct QuestsStartResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (Engine::Bytes, Quest), (std::uint32_t, StoryCode))
  };
  FIELDS(QuestsStartResponse, (PayloadData, Payload))
  SEALED(Payload.Quest, Battle::Quest)
  void Check() const {
    // Empty bytes with StoryCode 12 pass as a story alone; empty bytes with 0 would leave the
    // player nothing to go on with, so that is a FormatError.
    if (Payload.Quest.empty() && Payload.StoryCode == 0) throw Engine::FormatError("quest", "there is neither a battle nor a story");
  }
};
// Helper is bytes and so goes as Base64 in the form. Token is limited to 64 bytes, and
// CheckLengths throws at 65.
struct QuestsStartRequest {
  ENDPOINT(Post, "/quests/start", Player, QuestsStartResponse)
  FIELDS(QuestsStartRequest, (std::uint32_t, QuestId), (std::uint64_t, UserPartyId), (Engine::Bytes, Helper), (ShortText<64>, Token))
};

struct QuestCompleteMissionViewModelData {
  FIELDS(QuestCompleteMissionViewModelData, (std::uint16_t, QuestMissionId), (std::uint8_t, ClearStatus), (RewardViewModelData, Reward))
};
struct FirstQuestRewardViewModelData {
  FIELDS(FirstQuestRewardViewModelData, (std::uint8_t, RewardReason), (std::vector<RewardViewModelData>, Rewards))
};
struct RoundQuestRewardViewModelData {
  FIELDS(RoundQuestRewardViewModelData, (std::uint8_t, DisplayType), (RewardViewModelData, Reward))
};
struct QuestCompletePartyHeroViewModelData {
  FIELDS(QuestCompletePartyHeroViewModelData, (std::uint32_t, HeroEvolutionId), (std::uint16_t, BeforeLevel), (std::uint32_t, BeforeExp),
         (std::uint16_t, AfterLevel), (std::uint32_t, AfterExp))
};
struct QuestCompleteAddressViewModelData {
  FIELDS(QuestCompleteAddressViewModelData, (std::uint32_t, QuestId), (std::uint32_t, LocationId), (std::uint16_t, AreaLevelId),
         (std::uint16_t, AreaId))
};
// The enums name what the payload carries as plain bytes, so their numbers are part of the
// protocol and must not be shifted.
struct QuestsCompleteResponse : ResponseBase {
  enum class MissionClearType : std::uint8_t { NotCleared = 1, ClearJustNow, Cleared };
  // The first four lie closed until they are touched.
  enum class RoundRewardDisplayType : std::uint8_t { Bronze = 1, Silver, Gold, Rainbow, Appeared = 101, RoomMasterBonus, HeadcountBonus };
  // Takes the raw byte as the payload holds it. Appeared is 101 and the two bonuses count on to
  // 103, so 102 gives true and Rainbow, 4, gives false. A further kind that starts open needs this
  // range widened.
  static constexpr bool IsDefaultOpenReward(std::uint8_t displayType) { return displayType >= 101 && displayType <= 103; }

  // Ranks, levels and experience come as they were before and after, so growth can be shown from
  // this answer alone. NextQuest is optional and must be tested before it is read.
  struct PayloadData {
    FIELDS(PayloadData, (std::uint32_t, QuestId), (std::uint32_t, ClearTime), (std::uint16_t, KnockoutEnemyCount), (std::uint32_t, Gold),
           (std::uint32_t, Mana), (std::vector<QuestCompleteMissionViewModelData>, Missions),
           (std::vector<FirstQuestRewardViewModelData>, FirstQuestRewards), (std::vector<RoundQuestRewardViewModelData>, RoundQuestRewards),
           (std::uint16_t, BeforeUserRank), (std::uint32_t, BeforeUserExp), (std::uint16_t, AfterUserRank), (std::uint32_t, AfterUserExp),
           (std::vector<QuestCompletePartyHeroViewModelData>, UserHeroes), (QuestCompleteAddressViewModelData, CurrentQuest),
           (std::optional<QuestCompleteAddressViewModelData>, NextQuest), (std::vector<std::uint32_t>, OpenedShrineIds),
           (bool, IsLockedQuest), (std::vector<std::uint16_t>, ScenarioOpenedHeroIds))
  };
  FIELDS(QuestsCompleteResponse, (PayloadData, Payload))
};
// The game reports the whole battle in one form. ClearTime has 16 bits here, so it ends at 65535,
// though the answer gives it 32; KnockoutEnemyCount is the other way round. Mind the widths when
// carrying a value across.
struct QuestsCompleteRequest {
  ENDPOINT(Post, "/quests/complete", Player, QuestsCompleteResponse)
  FIELDS(QuestsCompleteRequest, (std::uint16_t, ClearTime), (std::uint32_t, Mana), (std::uint32_t, Gold), (std::uint32_t, MaxDamage),
         (std::uint32_t, MaxBlastDamage), (std::uint32_t, MaxSmashDamage), (std::uint32_t, MaxReceivedDamage),
         (std::uint32_t, ReceivedDamageCount), (std::uint32_t, KnockoutEnemyCount), (std::vector<std::uint16_t>, TreasureSourceIds),
         (std::uint64_t, AccountId), (std::uint32_t, KnockoutHeroCount), (std::uint32_t, ContinueCount), (std::uint32_t, ActiveSkillCount),
         (std::uint32_t, MemberChangeCount), (std::uint32_t, SmashKnockoutCount), (bool, GetAllTreasures),
         (std::vector<std::uint32_t>, PartyMaxHps), (std::vector<std::uint32_t>, PartyCurrentHps), (std::uint32_t, HelperMaxHp),
         (std::uint32_t, HelperCurrentHp), (std::uint16_t, HelperLeftTime))
};

struct QuestsInitResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::vector<MiniBannerViewModelData>, MiniBanners))
  };
  FIELDS(QuestsInitResponse, (PayloadData, Payload))
};
struct QuestsInitRequest {
  ENDPOINT(Post, "/quests/init", Player, QuestsInitResponse)
  FIELDS(QuestsInitRequest)
};

// The sealed part holds a whole vector of users, so TakeSealed yields the list in one go, and only
// once.
struct QuestsFriendsResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (Engine::Bytes, Friends))
  };
  FIELDS(QuestsFriendsResponse, (PayloadData, Payload))
  SEALED(Payload.Friends, std::vector<Battle::User>)
};
struct QuestsFriendsRequest {
  ENDPOINT(Get, "/quests/friends", Player, QuestsFriendsResponse)
  FIELDS(QuestsFriendsRequest)
};

// Sends no quest id, so the server has to know which quest the player is in.
struct QuestsRetireRequest {
  ENDPOINT(Post, "/quests/retire", Player, ResponseBase)
  FIELDS(QuestsRetireRequest)
};

struct QuestsRetryRequest {
  ENDPOINT(Post, "/quests/retry", Player, ResponseBase)
  FIELDS(QuestsRetryRequest)
};

// Has the same payload as QuestsStartResponse but a stricter Check.
struct QuestsTutorialResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (Engine::Bytes, Quest), (std::uint32_t, StoryCode))
  };
  FIELDS(QuestsTutorialResponse, (PayloadData, Payload))
  SEALED(Payload.Quest, Battle::Quest)
  void Check() const {
    // A StoryCode does not make up for a missing battle here: empty bytes with StoryCode 12 throw,
    // though they would pass in QuestsStartResponse.
    if (Payload.Quest.empty()) throw Engine::FormatError("quest", "there is no battle");
  }
};
struct QuestsTutorialRequest {
  ENDPOINT(Post, "/quests/tutorial", Application, QuestsTutorialResponse)
  FIELDS(QuestsTutorialRequest)
};

// Holds a single user rather than a list. There is no Check, and Unseal returns early on empty
// bytes, so an empty QuestHelper reaches the receiver.
struct QuestsHelperResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (Engine::Bytes, QuestHelper))
  };
  FIELDS(QuestsHelperResponse, (PayloadData, Payload))
  SEALED(Payload.QuestHelper, Battle::User)
};
struct QuestsHelperRequest {
  ENDPOINT(Get, "/quests/helper", Player, QuestsHelperResponse)
  FIELDS(QuestsHelperRequest, (std::uint32_t, QuestId))
};

struct QuestsContinueRequest {
  ENDPOINT(Post, "/quests/continue", Player, ResponseBase)
  FIELDS(QuestsContinueRequest, (ShortText<64>, Token))
};

}  // namespace Radez::QV::Protocol
