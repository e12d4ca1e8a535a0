/*
 * Turns a link into the argument with which the quest scene is entered. The quests are first
 * requested from the server, and only its answer leads to ArgumentOf, which reads type, id and tab
 * from the link.
 */
#include "game/screens/worldmap/QuestSceneArguments.h"

#include "game/app/links/SchemaController.h"
#include "game/app/scenes/SceneNames.h"
#include "game/net/ApiRequest.h"

namespace Radez::QV::SceneManagements {
namespace {

using UriSchema::SceneLink;

SceneLink::Argument ArgumentOf(const UriSchema::UriSchema& link) {
  using enum QuestSceneArgument::OpenType;
  const std::string& type = link.Text("type");
  if (type == "Area" || type == "QuestSelect") {
    // An id that is not in the tables still makes an argument, with an empty quest.
    const auto quest = Models::Quests::First<&Models::Quest::Id>(link.Number("id"));
    return std::make_shared<QuestSceneArgument>(quest, type == "Area" ? Area : QuestSelect);
  }
  // An unknown type, like an unknown tab below, gives no argument.
  if (type != "EventTop") return nullptr;
  if (link.Text("tab") == "Event") return std::make_shared<QuestSceneArgument>(UI::EventTabType::Event);
  if (link.Text("tab") == "DayOfWeek") return std::make_shared<QuestSceneArgument>(UI::EventTabType::DayOfWeek);
  return nullptr;
}

// The answer brings the tables up to date, in which the link's quest is looked for.
const SceneLink quests(SceneNames::Quest, [](const UriSchema::UriSchema& link) {
  return Networking::Ask(Protocol::QuestsInitRequest{}).Select([link](const Protocol::QuestsInitResponse&) { return ArgumentOf(link); });
});

}  // namespace
}  // namespace Radez::QV::SceneManagements
