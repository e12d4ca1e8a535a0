/*
 * Turns what the room service reports into battle events, toasts and the removal of players who
 * left. OnCreated registers the component as a listener, and the callbacks rely on that.
 * Environment maps a room member to his actor, and its multiplay flag keeps the disconnect event
 * and the removal of actors out of solo battles.
 */
#include "game/battle/runtime/EventReceiver.h"

#include "engine/data/Localization.h"
#include "engine/ui/RichText.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/Environment.h"
#include "game/coop/RoomLine.h"
#include "game/coop/WayBack.h"
#include "game/coop/rooms/RoomProtocol.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/Battle.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::Battle {

REGISTER(EventReceiver)

namespace {

void TellOf(const char* term, const Engine::RoomMember& member) {
  // The name is set by another player, so it is escaped to keep its characters from acting as rich
  // text markup. A missing name gives an empty one.
  const std::string name = Engine::RichText::Escape(member.Get<std::string>("un").value_or(""));
  Toast::Toaster::RegisterBattleToastMessage(Engine::Localize(term, name), Toast::MessageType::Warning);
}

}  // namespace

void EventReceiver::OnCreated() {
  Coop::WayBack::Take();  // of results that were never closed
  Engine::RoomService::Get().Listen(this);
  Coop::RoomLine::TellOfBreaks().AddTo(this);
  // One whom an error sends to the title must not stay behind as a member: the others would wait for him, or for his enemies.
  SceneManagements::SceneRootManager::ReceiveFinishedSceneEvent()
      .Where([](const auto& finished) { return finished.NextSceneName() != SceneManagements::SceneNames::Arena; })
      .Where([] { return Environment::Instance().IsMultiPlay(); })
      .Subscribe([] { Engine::RoomService::Get().Disconnect(); })
      .AddTo(this);
}

void EventReceiver::OnMemberLeft(const Engine::RoomMemberPtr& member) {
  const Environment& environment = Environment::Instance();
  // The ally leaves the lists and his party is marked invalid before the object is destroyed,
  // since both steps read the actor. A member with no registered actor just gets the toast.
  if (const Ref<Actor> actor = environment.ActorOfRoomMember(member->Id()); actor && environment.IsMultiPlay()) {
    Environment::RemoveAlly(actor);
    Environment::InvalidParty(actor);
    Engine::RoomService::Get().Destroy(actor->Host());
  }
  TellOf("Messages/Disconnected_RemotePlayer", *member);
}

void EventReceiver::OnMemberRests(const Engine::RoomMemberPtr& member) { TellOf("Messages/Battle_MemberRests", *member); }
void EventReceiver::OnMemberBack(const Engine::RoomMemberPtr& member) { TellOf("Messages/Battle_MemberBack", *member); }

// While he looks at his results, the others set out without him.
void EventReceiver::OnRoomPropertiesChanged(const Engine::PropertyTable& changed) {
  // Other property changes are ignored: the called entry itself must have changed, and this
  // account must not be among those called.
  if (changed.contains(Coop::RoomKeys::Called) && !Coop::RoomInfo::Current().Calls(Models::Users::My()->AccountId)) Coop::WayBack::Keep();
}

void EventReceiver::OnMasterChanged(const Engine::RoomMemberPtr& master) {
  // The new master may be someone else; the event is published just on the client that has taken
  // over.
  if (master->IsLocal()) Events::Battle::BecameRoomMaster::Get().PublishScene();
}

void EventReceiver::OnDisconnected() {
  if (Environment::Instance().IsMultiPlay()) Events::Battle::DisconnectedFromRoomService::Get().PublishScene();
}

}  // namespace Radez::QV::Battle
