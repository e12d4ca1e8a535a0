/*
 * Makes and reads the links that players send each other. A clear text in the form that UriSchema
 * parses is encrypted, wrapped into an address and shortened; DecryptDeepLink takes the address
 * apart and gives the text back. Both directions must agree on the pad, the order of the path and
 * the encoding.
 */
#include "game/app/links/ShareUri.h"

#include "engine/data/Crypto.h"
#include "engine/data/Text.h"
#include "engine/device/OutsideServices.h"
#include "engine/maths/Random.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/links/UriSchema.h"
#include "game/data/account/Users.h"
#include "game/net/Hosts.h"
#include "protocol/Ciphers.h"

namespace Radez::QV::Social {

using Engine::Format;
using Networking::Hosts;

Observable<std::string> ShareUri::GeneratePvEUri(const std::string& roomId, const std::string& questId) {
  // The names must match those that the arena route reads from the link.
  return GetShortLinkAsync(Format("scene?name=ArenaScene&type=PvEPartySelect&room_id={0}&quest_id={1}", roomId, questId), "pve.jpg");
}

Observable<std::string> ShareUri::GenerateInviteFriendUri() {
  return GetShortLinkAsync(Format("popup?category=Friend&label=IDSearch&account_id={0}", Models::Users::My()->AccountId), "friend.jpg");
}

// Only a published game has a service that leads a short link to it; elsewhere the link names the app itself.
Observable<std::string> ShareUri::GetShortLinkAsync(const std::string& schemaParameter, const std::string& imageFile) {
  // Encrypted once for each call, outside the Defer, so subscribing again shortens the same link.
  const Engine::LinkDescription link{.Link = EncryptDeepLink(schemaParameter),
                                     .Domain = Hosts::Get().ShortLinks,
                                     .Title = "Gravelhornで一緒にぶっとばそう！",
                                     .Text = "木っ端微塵に気持ちいいい。ぶっとばしアクションRPG「Gravelhorn」",
                                     .Picture = Hosts::Get().Content + "/dynamic_links/" + imageFile,
                                     .AppIds = {UriSchema::UriSchema::ApplicationSchema()}};
  return Engine::Defer([link] { return Engine::Links::Shorten(link).AsObservable(); }).Select([link](const std::string& shortLink) {
    // The second form is the one that PayloadOf in SchemaController.cpp takes apart.
    return AppInfo::IsProduction() ? shortLink : Format("{0}://link?deep_link_id={1}", link.AppIds.front(), link.Link);
  });
}

std::string ShareUri::EncryptDeepLink(std::string_view schemaParameter) {
  // Drawn anew for each link and written into it in clear, since the receiver needs the number to
  // decrypt.
  const std::int32_t epoch = Engine::Random::Range(0, std::numeric_limits<std::int32_t>::max());
  const Engine::Bytes payload = Protocol::Encrypt(Engine::AsBytes(schemaParameter), Protocol::ApplicationPad(), epoch);
  return Format("{0}/{1}/{2}", Hosts::Get().Share, epoch, Engine::Base64Url(payload));
}

std::string ShareUri::DecryptDeepLink(std::string_view deepLink) {
  using UriSchema::LinkException;
  const auto parts = Engine::ParseUrl(deepLink);
  const std::string path = parts ? parts->Path : "";
  // The search starts behind the leading slash. In "/7/abc" it finds index 2, so the number is "7"
  // and the payload "abc"; "/7" and "/7/a/b" raise. The share host must therefore have no path of
  // its own. Base64Url has no '/' in its alphabet, so a payload cannot add one.
  const std::size_t second = path.find('/', 1);
  if (second == std::string::npos || path.find('/', second + 1) != std::string::npos) throw LinkException("A link without a payload");
  const auto key = Engine::Parse<std::int32_t>(std::string_view(path).substr(1, second - 1));
  const auto payload = Engine::FromBase64Url(std::string_view(path).substr(second + 1));
  if (!key || !payload) throw LinkException("A link whose payload cannot be read");
  return Protocol::DecryptText(*payload, Protocol::ApplicationPad(), *key);
}

}  // namespace Radez::QV::Social
