#pragma once
// Links lead to a scene, a popup, a video or a page of the web. They come with messages, from other apps and from the game's own notices.
//
// Whoever owns a scene or a popup says in his own source file how a link opens it:
//
//   const SceneLink quests("QuestScene", [](const UriSchema& link) { return Send(QuestsInitRequest{}).Select(...); });
//   const PopupLink search("Friend", "IDSearch", [](const UriSchema& link) { ... });
#include "engine/core/Single.h"
#include "game/app/links/UriSchema.h"
#include "game/app/scenes/ISceneArgument.h"
#include "game/foundation/EngineNames.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::UriSchema {

struct SceneLink {
  using Argument = std::shared_ptr<SceneManagements::ISceneArgument>;  // none: the scene begins as always
  using Prepare = Observable<Argument> (*)(const UriSchema& link);     // the scene is loaded when it gives one

  SceneLink(std::string_view scene, Prepare prepare);
};

struct PopupLink {
  using Open = void (*)(const UriSchema& link);

  PopupLink(std::string_view category, std::string_view label, Open open);
};

struct StartGameEvent : QVEvent<StartGameEvent> {};  // global, at the title: as by a tap on it

class SchemaController {
public:
  static SchemaController& Instance() { return Engine::Single<SchemaController>(); }

  // Follows a link in clear text at once, or tells the player that this is not the moment. One at the title starts the game, and is
  // followed when he has come in.
  void Execute(const std::string& link);
  // A link from outside, which is always encrypted. Before the end of the tutorial it is dropped.
  void Forward(std::string_view encryptedLink);

  // For screens that must not be interrupted.
  void ChangeExecutableStatus(bool value) { isValid = value; }
  bool CheckExecutable() const;

private:
  bool isValid = true;
};

// From now on links from outside are followed.
void ReceiveLinks();
// A link that another player has sent, with which the program is started: it waits until the player has come into his game. False for a
// text that is no such link.
bool FollowSharedLink(const std::string& sharedLink);

}  // namespace Radez::QV::UriSchema
