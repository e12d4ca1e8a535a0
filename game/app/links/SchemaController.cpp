/*
 * Turns a link into something that happens in the game. A link from outside comes to Forward,
 * which decrypts it and hands the clear text to Execute; there it becomes a UriSchema, whose type
 * decides between web page, popup, scene and video. Scenes and popups are looked up in one table,
 * which SceneLink and PopupLink objects fill as they are constructed, so a route must exist before
 * its link is followed. A scene or popup link met at the title, or a link that starts the program,
 * waits in OnArrival until the player has come in.
 */
#include "game/app/links/SchemaController.h"

#include "engine/core/Single.h"
#include "engine/data/Localization.h"
#include "engine/data/Text.h"
#include "engine/device/App.h"
#include "engine/device/OutsideServices.h"
#include "engine/device/PhoneServices.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/links/ShareUri.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/net/ApiRequest.h"
#include "game/net/WebLinks.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/popup/CommonPopup.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/popup/WebViewPopup.h"
#include "game/ui/toast/Toaster.h"
#include "protocol/api/Syncs.h"

namespace Radez::QV::UriSchema {
namespace {

using Models::Users;
using SceneManagements::ArenaSceneArgument;
using SceneManagements::HeroSceneArgument;
using SceneManagements::SceneRootManager;
namespace SceneNames = SceneManagements::SceneNames;

// --- Where links lead ---

struct Routes {
  // The keys are views, so the names given to SceneLink and PopupLink must live as long as the
  // table; literals do.
  std::map<std::string_view, SceneLink::Prepare> scenes;
  std::map<std::pair<std::string_view, std::string_view>, PopupLink::Open> popups;
};
// Built at the first call, since global objects in several source files register here and their
// order of construction is not fixed. It is not destroyed, so none of them can find it gone.
Routes& All() {
  static auto* all = new Routes();
  return *all;
}

Observable<SceneLink::Argument> Enter(SceneLink::Argument argument = {}) { return Engine::Return(std::move(argument)); }

const SceneLink heroes(SceneNames::Hero, [](const UriSchema& link) {
  using enum HeroSceneArgument::OpenType;
  // HeroTop and EquipTop lead to the same screen and differ in the open type alone.
  static const std::map<std::string_view, std::pair<HeroSceneArgument::OpenType, const char*>> screens{
      {"HeroTop", {HeroTop, "EquipTopScreen"}},
      {"HeroSelect", {HeroTop, "HeroSelectScreen"}},
      {"EquipTop", {EquipTop, "EquipTopScreen"}},
      {"WeaponGrowup", {WeaponGrowup, "EquipSelectScreen"}},
      {"AccessoryGrowup", {AccessoryGrowup, "EquipSelectScreen"}},
      {"EquipSell", {EquipSell, "EquipSellScreen"}},
  };
  // An unknown type still enters the scene, without an argument; a link with no type at all raises
  // in Text.
  const auto found = screens.find(link.Text("type"));
  return found == screens.end() ? Enter() : Enter(std::make_shared<HeroSceneArgument>(found->second.first, found->second.second));
});

const SceneLink arena(SceneNames::Arena, [](const UriSchema& link) {
  using enum ArenaSceneArgument::OpenType;
  if (link.Text("type") == "PvETop") return Enter(std::make_shared<ArenaSceneArgument>(PvETop, std::nullopt, ""));
  if (link.Text("type") != "PvEPartySelect") return Enter();
  // With quest_id=12 and room_id=abc the argument holds 12 and "abc". If either is missing, or
  // quest_id is no number, a LinkException is raised.
  return Enter(std::make_shared<ArenaSceneArgument>(PvEPartySelect, link.Number("quest_id"), link.Text("room_id")));
});

// --- Following them ---

void OpenAddress(const std::string& address) {
  // Execute hands over the whole link, so its scheme is read again here. "mailto:" and the schemes
  // of other apps raise and do not reach OpenUrl.
  const auto parts = Engine::ParseUrl(address);
  if (parts->Scheme != "http" && parts->Scheme != "https") throw LinkException("A link to something that is no page of the web");
  Engine::OpenUrl(address);
}

// A link without category or label raises in Text, while a pair that nobody has registered does
// nothing.
void OpenPopup(const UriSchema& link) {
  const auto found = All().popups.find({link.Text("category"), link.Text("label")});
  if (found != All().popups.end()) found->second(link);
}

void OpenVideo(const std::string& id) {
  // The cast matters: std::isalnum is undefined for the negative values that bytes above 127 have
  // where char is signed.
  const auto isHarmless = [](char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '-' || letter == '_'; };
  // all_of holds for an empty text, hence the separate test. The id becomes part of an address,
  // where '/', '&' or '?' would change the meaning.
  if (id.empty() || !std::ranges::all_of(id, isHarmless)) throw LinkException("A link to a video that cannot be");
  UI::Popup::WebViewPopup::Open(Networking::WebLinks::GenerateYouTubeURL(id));
}

// First the assets that the scene will need are known by their present key.
void OpenScene(const UriSchema& link) {
  // A refusal ends the chain: no key is asked for and no scene is loaded. The lambdas hold copies
  // of what they need from the link, as answers may come after the caller's schema has gone.
  const auto mayLeave = SceneRootManager::Instance().NowSceneRoot()->MayBeLeft();
  mayLeave.Where([](bool isAgreed) { return isAgreed; })
      .SelectMany([](bool) { return Networking::Ask(Protocol::SyncsAssetBundleKeyRequest{}); })
      .SelectMany([link](const Protocol::ResponseBase&) {
        link.Text("type");  // stands in every link to a scene
        const auto found = All().scenes.find(link.Destination());
        // A scene without a route is not loaded at all, unlike one whose route gives an empty
        // argument.
        return found == All().scenes.end() ? Engine::Empty<SceneLink::Argument>() : found->second(link);
      })
      .Subscribe([scene = link.Destination()](const SceneLink::Argument& argument) {
        SceneRootManager::Instance().LoadNextScene(scene, argument);
      });
}

// The encrypted part of "app://link?deep_link_id=...". Empty for any other text.
std::string PayloadOf(const std::string& sharedLink) {
  constexpr std::string_view mark = "deep_link_id=";
  const std::size_t at = sharedLink.find(mark);
  // Something must stand before the mark, so a text that begins with it counts as no link.
  if (at == std::string::npos || at == 0) return "";
  const std::string link = sharedLink.substr(at + mark.size());
  return link.find(mark) == std::string::npos ? link : "";
}

// The app was brought to the front by a link.
void FollowIntent() {
  const Engine::LaunchIntent intent = Engine::LaunchIntent::Current();
  const std::string link = PayloadOf(intent.Data);
  if (intent.Action == "android.intent.action.VIEW" && !link.empty()) SchemaController::Instance().Forward(link);
}

// The title has been left, and the player stands where he stays: what waits for him on his way into the home comes first.
bool HasArrived() {
  const SceneRootManager& scenes = SceneRootManager::Instance();
  // The root is tested first because the lines below use it. CheckExecutable is asked here as
  // well, so that a link that has waited is not turned away with a toast when it reaches Execute.
  if (!scenes.NowSceneRoot() || scenes.NowSceneName().Value() == SceneNames::Title || !SchemaController::Instance().CheckExecutable())
    return false;
  const auto& screens = scenes.NowSceneRoot()->ScreenChanger();
  constexpr std::string_view onTheWay[] = {"HomePrepareScreen", "HomeIntroductionScreen", "LoginBonusScreen", "RecommendAnnounceScreen"};
  return !screens.IsChanging() && screens.NowScreen() && std::ranges::count(onTheWay, screens.NowScreen()->Host()->Name()) == 0;
}

// Asks once a frame and runs the action a single time, in the first frame that qualifies. There is
// no time limit, and several waiting links wait independently.
void OnArrival(std::function<void()> action) {
  Engine::EveryFrame().First([] { return HasArrived(); }).Subscribe([action = std::move(action)] { action(); });
}

}  // namespace

// With emplace the first route for a name stays, and a later one for the same name is silently
// ignored.
SceneLink::SceneLink(std::string_view scene, Prepare prepare) { All().scenes.emplace(scene, prepare); }
PopupLink::PopupLink(std::string_view category, std::string_view label, Open open) {
  All().popups.emplace(std::pair(category, label), open);
}

// The title is not among the undisturbed scenes, so Execute gets past this check there and can
// start the game.
bool SchemaController::CheckExecutable() const {
  const SceneRootManager& scenes = SceneRootManager::Instance();
  const std::string_view undisturbed[] = {SceneNames::Battle, SceneNames::Talk, SceneNames::HeroGachaNormal, SceneNames::EquipGachaNormal};
  return isValid && Users::IsTutorialCompleted() && !Networking::IsConnecting() && !scenes.IsLoading().Value() &&
         !AssetManagements::AssetBundleManager::Instance().IsLoadingAssetBundles().Value() &&
         !std::ranges::count(undisturbed, scenes.NowSceneName().Value()) &&
         !UI::IndicatorUI::IsEnabledUI(UI::IndicatorUI::UseType::CacheClear);
}

void SchemaController::Execute(const std::string& link) {
  // Comes before the parsing, so at a bad moment even a malformed link ends in the toast and not
  // in an exception.
  if (!CheckExecutable()) return Toast::Toaster::RegisterForceToastMessage(Engine::Localize("Messages/CouldNotExecuteSchema"));
  const UriSchema schema(link);
  const bool leadsIntoTheGame = schema.SchemaType() == SchemaType::POPUP || schema.SchemaType() == SchemaType::SCENE;
  if (leadsIntoTheGame && SceneRootManager::Instance().NowSceneName().Value() == SceneNames::Title) {
    StartGameEvent::Get().PublishGlobal();
    // HasArrived refuses the title, so the second Execute does not come into this branch again.
    // Web pages and videos need no game and are opened from the title directly.
    return OnArrival([link] { SchemaController::Instance().Execute(link); });
  }
  switch (schema.SchemaType()) {
    case SchemaType::OPEN_URL: return OpenAddress(schema.Destination());
    case SchemaType::POPUP: return OpenPopup(schema);
    case SchemaType::SCENE: return OpenScene(schema);
    case SchemaType::YOUTUBE: return OpenVideo(schema.Destination());
  }
}

void SchemaController::Forward(std::string_view encryptedLink) {
  const std::string link = Social::ShareUri::DecryptDeepLink(encryptedLink);
  // Execute would refuse during the tutorial too, but with a toast; here the link is dropped
  // silently. Decryption comes first, so an unreadable link raises in either case.
  if (Users::IsTutorialCompleted()) Execute(link);
}

bool FollowSharedLink(const std::string& sharedLink) {
  // True says only that the mark was found with something behind it. The decryption, and any
  // exception from it, comes on arrival.
  const std::string link = PayloadOf(sharedLink);
  if (!link.empty()) OnArrival([link] { SchemaController::Instance().Forward(link); });
  return !link.empty();
}

void ReceiveLinks() {
  const auto forward = [](const std::string& link) { SchemaController::Instance().Forward(link); };
  // The login is looked at once, at the time of the call: without one, links in push messages are
  // not followed later either. Each further call would add its subscriptions again and follow a
  // link several times.
  if (Users::IsLogin())
    Engine::Push::Message().Subscribe([forward](const Engine::StringMap& message) {
      if (const auto link = message.find("link"); link != message.end()) forward(link->second);
    });
  Engine::Links::Received().Subscribe(forward);
  Engine::App::Paused().Where([](bool isPaused) { return !isPaused; }).Subscribe([](bool) { FollowIntent(); });
}

}  // namespace Radez::QV::UriSchema
