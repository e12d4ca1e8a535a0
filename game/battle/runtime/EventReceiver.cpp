#include "game/battle/runtime/EventReceiver.h"

#include "engine/data/Localization.h"
#include "engine/ui/RichText.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/Environment.h"
#include "game/foundation/events/Battle.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::Battle {

REGISTER(EventReceiver)

void EventReceiver::OnCreated() {
  Engine::RoomService::Get().Listen(this);
  // One whom an error sends to the title must not stay behind as a member: the others would wait for him, or for his enemies.
  SceneManagements::SceneRootManager::ReceiveFinishedSceneEvent()
      .Where([](const auto& finished) { return finished.NextSceneName() != SceneManagements::SceneNames::Arena; })
      .Where([] { return Environment::Instance().IsMultiPlay(); })
      .Subscribe([] { Engine::RoomService::Get().Disconnect(); })
      .AddTo(this);
}

void EventReceiver::OnAppPaused(bool isPaused) {
  if (isPaused && Environment::Instance().IsMultiPlay()) Engine::RoomService::Get().Disconnect();
}

void EventReceiver::OnMemberLeft(const Engine::RoomMemberPtr& member) {
  const Environment& environment = Environment::Instance();
  if (const Ref<Actor> actor = environment.ActorOfRoomMember(member->Id()); actor && environment.IsMultiPlay()) {
    Environment::RemoveAlly(actor);
    Environment::InvalidParty(actor);
    Engine::RoomService::Get().Destroy(actor->Host());
  }
  const std::string name = Engine::RichText::Escape(member->Get<std::string>("un").value_or(""));
  Toast::Toaster::RegisterBattleToastMessage(Engine::Localize("Messages/Disconnected_RemotePlayer", name), Toast::MessageType::Warning);
}

void EventReceiver::OnMasterChanged(const Engine::RoomMemberPtr& master) {
  if (master->IsLocal()) Events::Battle::BecameRoomMaster::Get().PublishScene();
}

void EventReceiver::OnDisconnected() {
  if (Environment::Instance().IsMultiPlay()) Events::Battle::DisconnectedFromRoomService::Get().PublishScene();
}

}  // namespace Radez::QV::Battle
