#pragma once
// The notices that players read in the game, as content/announces has them: one file for each, and the newest stands first in the game.
//
//   id: 3
//   category: Event                          # Campaign, Update, Information or Warning
//   published: 2024-02-01 12:00              # it is listed from then on
//   withdrawn: 2024-03-01 00:00              # until then, or for ever
//   showInHome: true                         # shown to who comes home, once a day; with `important: true` at every start
//   title: The Sky Festival
//   description: Lanterns over all islands   # for a banner
//   banner: {colour: "#5a7cff", symbol: star}
//   article:
//     - {picture: banner, link: "scene?name=ArenaScene&type=PvETop"}
//     - {text: "Come and see!"}              # links inside: <link="https://...">here</link>
//     - {space: 20}
//     - {button: To the presents, link: "popup?category=Menu&label=PresentBox"}
//
// A file of that form in content/events is read from the list of an event's quests instead. Its id is the event's, and it has no banner.
#include "protocol/tables/Quests.h"
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

// The list, each notice with its article, and the banners, as the content server hands them out; with them the banner of the login bonus.
void PlanAnnounces(OutputFolder& output, const Path& content);

void AddEventNotices(const Path& content, std::string_view language, std::vector<Protocol::EventQuest>& events);
// The text of them all.
std::string SourcesOfEventNotices(const Path& content);

}  // namespace Radez::QV::Tools
