// What reaches the game on its device: links, and the file of its preferences.
#include "engine/data/Preferences.h"
#include "game/app/links/SchemaController.h"
#include "game/app/links/ShareUri.h"
#include "game/data/SyncableVersion.h"
#include "game/data/account/UserOptionParameter.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "tests/fuzz/targets/Target.h"

namespace Radez::QV::Fuzz {
namespace {

using Social::ShareUri;

// --- Links: in the clear, or as players send them ---

Inputs SomeLinks() {
  Inputs links{"scene?name=ArenaScene&type=PvEPartySelect&room_id=123456&quest_id=501001",
               "popup?category=Friend&label=IDSearch&account_id=7", "youtube?name=a-b_c", "https://user@www.qv.example:8080/a/b?c=%20d#e",
               UriSchema::UriSchema::ApplicationSchema() + "://scene?name=HeroScene&type=HeroTop"};
  links.push_back(ShareUri::EncryptDeepLink(links.front()));
  // links.back() is still the encrypted link pushed just above, so this one carries it inside.
  links.push_back(UriSchema::UriSchema::ApplicationSchema() + "://link?deep_link_id=" + links.back());
  return links;
}

// The link comes through a function so that errors thrown while it is decrypted are caught here as
// well. A link that opens an address must have one that can be parsed, and parameters such as
// room_id are asked for as numbers.
bool Understand(const std::function<std::string()>& open) try {
  const UriSchema::UriSchema link(open());
  if (link.SchemaType() == UriSchema::SchemaType::OPEN_URL) Insist(Engine::ParseUrl(link.Destination()).has_value(), "it is no address");
  for (const auto& [name, value] : link.Parameters())
    if (name.ends_with("_id")) link.Number(name);
  return true;
} catch (const UriSchema::LinkException&) { return false; } catch (const Engine::DataError&) {
  return false;
}

bool ReadLink(std::string_view link) {
  UriSchema::FollowSharedLink(std::string(link));
  const bool isSharedLink = Understand([&] { return ShareUri::DecryptDeepLink(link); });
  // The input is read twice, as a link that is encrypted already and as one in the clear that is
  // encrypted first. isSharedLink is worked out beforehand and stands last, so || skips neither
  // reading.
  return Understand([&] { return ShareUri::DecryptDeepLink(ShareUri::EncryptDeepLink(link)); }) || isSharedLink;
}

const Target links({.Name = "links", .Seeds = SomeLinks, .Read = ReadLink});

// --- Preferences: the file ---

Engine::Path PreferencesFile() { return Engine::Folders::Data() / "preferences.json"; }

Inputs WrittenPreferences() {
  UI::UserOptionParameter::Instance().SeVolume.Set(0.25f);
  for (const std::string_view key : {Models::SyncableVersions::MasterKey, Models::SyncableVersions::UserKey})
    Serialization::PlayerPrefsSerializer::SetString(key, "h=1a,gl=ffffffff");
  Serialization::PlayerPrefsSerializer::SetString("Tutorial.UserName", "アリス\n");
  // The file is read right after this, so what was set has to be on disk by then.
  Engine::Preferences::Flush();
  return {Engine::ReadText(PreferencesFile())};
}

bool ReadPreferences(std::string_view file) {
  Engine::WriteFile(PreferencesFile(), file);
  const UI::UserOptionParameter& options = UI::UserOptionParameter::Instance();
  // What counts is the value that the game gets, not the one in the file: 2.0 may stand there, yet
  // what comes out must lie from 0 to 1. NaN does not pass either, as it fails both comparisons.
  for (const float volume : {options.BgmVolume.Value(), options.SeVolume.Value(), options.CvVolume.Value()})
    Insist(volume >= 0 && volume <= 1, "a volume is out of range");
  const GraphicQuality quality = options.GraphicQualityType.Value();
  Insist(quality >= GraphicQuality::Low && quality <= GraphicQuality::High, "there is no such quality");
  Models::SyncableVersions::Master().Write();
  Models::SyncableVersions::User().Write();
  Engine::Preferences::Flush();
  // The input counts as refused if preferences.json.broken lies beside the file, which is looked
  // for only once all the reading and writing is done.
  return !std::filesystem::exists(PreferencesFile().native() + ".broken");
}

const Target preferences({.Name = "preferences", .Seeds = WrittenPreferences, .Read = ReadPreferences});

}  // namespace
}  // namespace Radez::QV::Fuzz
