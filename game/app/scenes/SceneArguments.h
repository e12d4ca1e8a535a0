#pragma once
// With what the scenes are entered that links and several rooms lead to.
#include <functional>

#include "game/app/scenes/ISceneArgument.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"

namespace Radez::QV::SceneManagements {

struct ArenaSceneArgument : SceneArgumentBase {
  enum class OpenType : std::int32_t { ArenaTop = 100, PvETop = 200, PvEPartySelect };
  enum class PvEResultType : std::int32_t { Default, Win, Lose };

  ArenaSceneArgument(OpenType type, std::optional<std::uint32_t> questId, std::string roomId)
      : Type(type), QuestId(questId), RoomId(std::move(roomId)) {}
  // After a battle.
  ArenaSceneArgument(OpenType type, PvEResultType result) : Type(type), ResultType(result) {}

  OpenType Type;
  std::optional<std::uint32_t> QuestId;
  std::string RoomId;
  PvEResultType ResultType = PvEResultType::Default;
};

struct HeroSceneArgument : SceneArgumentBase {
  enum class OpenType : std::uint8_t { None, HeroTop = 1, EquipTop = 11, WeaponGrowup, AccessoryGrowup, EquipSell };

  // The scene prepares itself first, and goes on to the screen.
  HeroSceneArgument(OpenType type, std::string screenName) : StartOpenType(type) { startScreenName = std::move(screenName); }
  // After a talk with a hero.
  HeroSceneArgument(Models::RowPtr<Models::UserHero> hero, Models::RowPtr<Models::UserHeroScenario> scenario)
      : PlayTalkedHero(std::move(hero)), UserHeroScenario(std::move(scenario)) {}

  OpenType StartOpenType = OpenType::None;
  Models::RowPtr<Models::UserHero> PlayTalkedHero;
  Models::RowPtr<Models::UserHeroScenario> UserHeroScenario;
};

// To the hero scene as well: the party for a quest is chosen there.
struct QuestPartyEditSceneArgument : SceneArgumentBase {
  QuestPartyEditSceneArgument(Models::RowPtr<Models::Quest> quest, std::uint64_t partyId)
      : SelectQuest(std::move(quest)), FocusPartyId(partyId) {
    startScreenName = "PartyEditParlorScreen";
    overrideStartScreen = true;
  }

  Models::RowPtr<Models::Quest> SelectQuest;
  std::uint64_t FocusPartyId;  // the party that is shown first
};

struct PlayTalkArgument : SceneArgumentBase {
  static constexpr std::uint32_t TutorialStory = 10000003;

  explicit PlayTalkArgument(std::uint32_t storyId, std::function<void()> onTalkFinished = {})
      : StoryId(storyId), OnTalkFinished(std::move(onTalkFinished)) {}

  std::uint32_t StoryId;
  std::function<void()> OnTalkFinished;
};

}  // namespace Radez::QV::SceneManagements
