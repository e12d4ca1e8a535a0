#pragma once
#include "engine/net/Rooms.h"
#include "game/battle/actors/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// A part of an actor that speaks with its copies on the other clients, through the view beside it.
class RealtimeActorBehaviour : public Engine::Component {
public:
  void OnCreated() override { view = GetComponent<Engine::NetworkView>(); }

  const Ref<Engine::NetworkView>& View() const { return view; }
  std::int32_t ViewId() const { return view->Id(); }
  bool IsMine() const { return view->IsMine(); }  // this client decides what it does

private:
  Ref<Engine::NetworkView> view;
};

}  // namespace Radez::QV
