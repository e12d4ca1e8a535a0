/*
 * Compares the party named in a quest's start request with the one the player has in front of him.
 * The bright page dot gives an index, which is looked up among the user's parties. Only differing
 * ids produce a text.
 */
#include "driver/Witness.h"

#include "driver/Sight.h"
#include "engine/net/Form.h"
#include "game/data/heroes/UserParties.h"
#include "game/ui/icons/SpritePackages.h"
#include "protocol/api/Quests.h"

namespace Radez::QV::Roads::Witness {
namespace {

// By the bright one of its dots.
std::optional<std::size_t> PageInFront(std::string_view pages) {
  const auto bright = UI::SpritePackageManager::Instance().FindSprite(UI::SpritePackageHash::PageIndicator, 1);
  const std::vector<Ref<SceneObject>> dots = Sight::Find(std::string(pages) + "/Dot");
  const auto found =
      std::ranges::find_if(dots, [&](const auto& dot) { return dot->template GetComponent<Engine::Image>()->Sprite() == bright; });
  // Find counts from the top left, so a bright third dot gives index 2.
  return found == dots.end() ? std::nullopt : std::optional(static_cast<std::size_t>(found - dots.begin()));
}

}  // namespace

std::string ObjectionTo(const Engine::HttpRequest& request) {
  if (!request.Url.ends_with(Protocol::QuestsStartRequest::Path)) return "";
  const auto sent = Protocol::ReadForm<Protocol::QuestsStartRequest>(Engine::FormDecode(Engine::AsText(request.Body)));
  const std::optional<std::size_t> page = PageInFront("questPartyScrollerController");
  const auto parties = Models::UserParties::All();
  // The index is checked against the list before it is used; without a page or a matching party
  // there is no objection.
  if (!page || *page >= parties.size() || parties[*page]->Id == sent.UserPartyId) return "";
  return Engine::Format("party {0} sets out, though {1} is in front", sent.UserPartyId, parties[*page]->Name);
}

}  // namespace Radez::QV::Roads::Witness
