#pragma once
#include "game/talk/script/Bindings.h"
#include "game/talk/script/Invocations.h"
#include "game/talk/timeline/Timeline.h"

namespace Radez::QV::Talk {

// Runs a story's script, once, and keeps what it describes: the timeline, and what must stand on the stage before that plays.
class TalkEngine {
public:
  // The script's steps, and later the timeline's events, are published on the broker.
  explicit TalkEngine(Broker& provider);

  static const Steps::Id& TextTrackId();

  // Lets the script ask for the player's name.
  void InitializeTutorial();
  // The story goes on where the package ends. Raises a ScriptError.
  void Run(std::uint32_t storyCode, const std::string& package, std::string_view story);
  // "story 1001, line 12: what is wrong", for an error of Run or of a branch's condition.
  std::string Describe(const Engine::ScriptError& error) const;
  std::string Describe(int line, std::string_view mistake) const;
  // The line of the story that does what is being described just now, or has failed: the package works for it.
  int Line() const;

  TimelineController& Timeline() { return timeline; }
  // For the branches that follow. Answers count from 1.
  void SetChoice(const Steps::Id& key, int answer) { variableTable[key] = Engine::Script::Value(static_cast<double>(answer)); }

  const std::vector<Steps::RegisterAsset>& AssetRegistrations() const { return assetRegistrations; }
  const std::vector<Steps::Puppet::BindAsset>& AssetBindings() const { return assetBingings; }
  const std::vector<Steps::Location::BindToPuppet>& LocationBindings() const { return locationBindings; }

private:
  std::string WithStorysLines(std::string why) const;
  void ReceiveStructure();
  void RegisterTimelineEvents();
  template <class... Records>
  void RegisterTimelineEvent(IEvent::Notices notices);
  template <class Record, class Action>
  void On(Action action);
  Block::Condition CreateCondition() const;  // of a block that begins now

  Broker& provider;
  Engine::Interpreter script;
  TalkScriptBindings bindings{script, provider};
  std::string storyName;
  int packageLines = 0;

  TimelineController timeline;
  Steps::Id currentTrackId;
  std::vector<Steps::ConditionalBranch::Begin> conditions;  // of the branches that are open
  std::unordered_map<Steps::Id, Engine::Script::Value> variableTable;

  std::vector<Steps::RegisterAsset> assetRegistrations;
  std::vector<Steps::Puppet::BindAsset> assetBingings;
  std::vector<Steps::Location::BindToPuppet> locationBindings;
  Subscriptions subscriptions;
};

}  // namespace Radez::QV::Talk
