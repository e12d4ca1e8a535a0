#pragma once
// A server with the game's own tables and two players: one has come far and is rich, the other is new. They speak in sessions, a line for
// each call, which begins with the player's letter:
//
//   a /pve/new_seed
//   +3600                                  seconds go by
//   b /pve/start seed=$seed&bid=$bid       $name is what the field of that name held in the latest answer that had one
#include "server/GameServer.h"
#include "tests/fuzz/targets/Endpoints.h"
#include "tests/fuzz/targets/Target.h"

namespace Radez::QV::Fuzz {

class Players {
public:
  static Players& Get();
  ~Players();

  // Behind the signature, and up to the first refusal; afterwards all is as it was. Gives the answers, with their sealed parts in the
  // clear.
  struct Answer {
    const Endpoint* To;
    Engine::Bytes Body;
  };
  std::vector<Answer> Play(std::string_view session, bool& isRefused);

  // For each endpoint one that leads up to a call of it: one that is accepted, where that is easily found.
  Inputs Sessions();
  // With ids of the tables, small numbers and those at the edges.
  std::string GuessValue(const Engine::Field& field, Luck& luck) const;
  std::string GuessCall(const Endpoint& endpoint, Luck& luck) const;

  // Lends a server of its own, with a copy of their records.
  void WithServer(const std::function<void(Server::GameServer&)>& use);
  std::uint64_t Account(char letter) const { return accounts[letter == 'a' ? 0 : 1]; }

private:
  Players();
  void Prepare(Server::Call& call);
  void NoteIds();

  const Engine::Path folder = std::filesystem::temp_directory_path() / Engine::RandomName();
  Server::MasterData masters;
  std::optional<Server::Database> database;
  std::array<std::uint64_t, 2> accounts{};
  std::map<std::string, std::vector<std::uint64_t>> idsByField;  // "QuestId"
};

}  // namespace Radez::QV::Fuzz
