#pragma once
#include "game/data/town/ResourceBuffer.h"
#include "game/net/ApiRequest.h"

namespace Radez::QV::Home {

// Tells the server what was gathered: quietly while the town runs, and before anything that may need it. The home is left only when that
// is done, so this stands in the scene from the start, with or without a town.
class TownRequestZadezedeGather : public Engine::Component {
  FIELDS(TownRequestZadezedeGather)

public:
  static constexpr Seconds IntervalRequestDuration{5};

  static Ref<TownRequestZadezedeGather> Instance();
  void OnCreated() override;
  void Setup();  // begins the quiet reports

  // A creature was broken of which the server has not been told. Blows alone wait for the next one.
  static bool CanRequest();
  bool IsConnecting() const { return isConnecting; }
  void RequestQuietly();
  // Waits for a report that is under way, and sends the rest. One value, or none after the player has seen an error.
  Observable<Unit> ReportAll();

  // While a plot acts, no quiet report begins.
  bool IsLocked() const { return isLocked; }
  void Lock() { isLocked = true; }
  void Unlock() { isLocked = false; }

private:
  Observable<Unit> Request(Networking::ApiRequestOption option);
  Routine OnChangeSceneStart();

  bool isConnecting = false, isLocked = false;
};

}  // namespace Radez::QV::Home
