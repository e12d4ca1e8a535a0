#pragma once
#include "engine/net/RoomPlaces.h"
#include "engine/ui/Canvas.h"
#include "game/battle/display/NpcControllers.h"
#include "game/coop/rooms/ArenaPlayer.h"
#include "game/coop/rooms/RoomMessages.h"

namespace Radez::QV::Coop {

// The view through which a scene's own code calls the other members. It stands on the object whose methods are called.
class SceneSynchronizer : public Engine::NetworkView {
  FIELDS(SceneSynchronizer)
};

// Whether the room service is between two states: connecting, joining, leaving.
class RoomServiceAccessChecker {
public:
  static RoomServiceAccessChecker& Instance() { return Engine::Single<RoomServiceAccessChecker>(); }
  RoomServiceAccessChecker();

  ReadOnlyProperty<bool> IsAccessing() const { return isAccessing; }
  // The busy sign keeps touches away during each access, until this is disposed.
  [[nodiscard]] Subscription ShowIndicator() const;

private:
  ReactiveProperty<bool> isAccessing{false};
  Subscriptions subscriptions;
};

// Where the arena talks to the room service. Screens and popups call it, and hear of what happens by the scene's messages.
//
// It lives as long as the scene. The room may live longer: the battle takes it over, and the next controller finds the player still in it.
class ArenaController : public Engine::Component, public Engine::RoomListener, public Engine::RoomPlaceListener {
  FIELDS(ArenaController, (Ref<SceneSynchronizer>, synchronizer), (Ref<Engine::CanvasGroup>, filter),
         (Ref<Mannequin::ArenaEmotionSetting>, emotionSetting))

public:
  struct Failure {
    bool IsFatal = false;
    std::string Cause;
    bool operator==(const Failure&) const = default;
  };

  static const Ref<ArenaController>& Instance();  // none outside the arena
  void OnCreated() override;

  // --- The scene ---
  void Initialize();  // once, when the server has been greeted
  void ChangeVisibleFilter(bool isEnable);
  void SetNpcCharacter(Mannequin::MannequinCharacterPtr character);
  void ChangeMode(ArenaModeType modeType) { nowSelectMode = modeType; }
  std::uint8_t MaxPlayersPerRoom() const;
  std::string Lobby() const;  // empty without a mode

  // --- A broken line: nothing mends it but loading the scene anew ---
  ReadOnlyProperty<Failure> FatalError() const { return fatalError; }
  bool IsOpenedFatalErrorPopup() const { return isOpenedFatalErrorPopup; }
  void OpenFatalErrorPopup();                          // once in a scene
  [[nodiscard]] Subscription OpenPopupOnFatalError();  // for the bag of each screen

  // --- Finding a room. How it went is told by a message ---
  // One value; or an ArenaException, with the fatal error set. A private room is in the lobby only for who names it.
  Observable<Unit> ConnectAndJoinLobby(const std::string& soughtRoom = "");
  void JoinLobby();
  void LeaveLobby();
  void Disconnect();
  static std::string SqlLobbyFilter(std::uint16_t userRank, std::uint32_t questId);
  void MatchmakingJoinRoom(std::uint16_t userRank, const Models::Quest& quest);
  // The room of that number in the lobby, if it has a place for this player.
  static std::optional<Engine::RoomCard> FindJoinableRoom(std::string_view roomName);
  static const char* WhyNotJoinable(const std::string& roomName);  // the term that says it
  void DirectJoinRoom(const std::string& roomName);
  void CreateRoom(const std::string& roomId, std::uint32_t roomSeed, const std::string& roomBid, const Models::Quest& quest);
  void LeaveRoom();

  ArenaPlayer& Player() { return player; }

  // --- The master's rights: for anybody else they do nothing ---
  void SwitchRoomDisclosureRange();
  void ChangeRoomJoinSetting(int lowerLimitRank);
  void ChangeMasterClient(const Engine::RoomMemberPtr& otherPlayer);
  void StartBattle();

  ReadOnlyProperty<bool> IsOrderedBattleStart() const { return isOrderedBattleStart; }
  ReadOnlyProperty<std::uint32_t> PvEStartPossibleMinimumUserNum() const { return pveStartPossibleMinimumPlayerNum; }
  void ChangePvEStartPossibleMinimumPlayerNum(std::uint32_t num);

  // --- Obeyed from the master only ---
  void StartBattleRPC(std::int64_t newSeed, const std::string& newBid, const Engine::RoomMember& sender);
  void NotifyRoomDisclosureRangeChangedRPC(std::uint8_t type, const Engine::RoomMember& sender);

private:
  void OnConnectFailed(Engine::RoomFailure cause) override;
  void OnConnectionFailed(Engine::RoomFailure cause) override;
  void OnDisconnected() override;
  void OnCreateRoomFailed(Engine::RoomFailure) override;
  void OnJoinRoomFailed(Engine::RoomFailure) override;
  void OnRandomJoinFailed(Engine::RoomFailure) override;
  void OnJoinedRoom() override;
  void OnLeftRoom() override;
  void OnMemberJoined(const Engine::RoomMemberPtr& member) override;
  void OnMemberLeft(const Engine::RoomMemberPtr& member) override;
  void OnRoomPropertiesChanged(const Engine::PropertyTable&) override;
  void OnMemberPropertiesChanged(const Engine::RoomMemberPtr&, const Engine::PropertyTable&) override;
  void OnMemberRests(const Engine::RoomMemberPtr&) override;
  void OnMemberBack(const Engine::RoomMemberPtr&) override;
  void OnMasterChanged(const Engine::RoomMemberPtr& master) override;

  Routine ReachLobby(std::string soughtRoom, Engine::Observer<Unit> observer, Engine::CancelFlag isCancelled);
  bool IsBroken() const;
  Routine OrderStart();

  ArenaModeType nowSelectMode = ArenaModeType::None;
  ArenaPlayer player;
  ReactiveProperty<Failure> fatalError{Failure{}};
  bool isOpenedFatalErrorPopup = false;
  bool isOrderingStart = false;
  ReactiveProperty<bool> isOrderedBattleStart{false};
  ReactiveProperty<std::uint32_t> pveStartPossibleMinimumPlayerNum{2};
  std::unique_ptr<Mannequin::ArenaNpcController> npcController;
  Engine::Tween filterFade;
};

}  // namespace Radez::QV::Coop
