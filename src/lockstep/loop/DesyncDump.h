// Writes the state of every simulated object after each tick, and where each random number was drawn. Clients
// of one battle write identical files up to the first difference.
#pragma once

#include <fstream>

#include "lockstep/loop/Battle.h"

namespace battle {

class DesyncDump {
 public:
  // Appends all state of the battle that must be equal on all clients. Call once a tick: some objects count
  // events since the last call. LockstepManager::GetBattleText keeps the text.
  static void WriteBattle(std::string& text);

  // Creates the two dump files and replaces old ones. Logs an error and returns false on failure.
  bool Open();
  bool IsOpen() const { return objectsLogStream_.is_open(); }
  // Flushes both files.
  void Save();
  void Close();

  // `battle` is the text of WriteBattle.
  void DumpTick(int32_t frameID, const std::string& battle, bool dumpRndDetails);

 private:
  std::ofstream objectsLogStream_;
  std::ofstream objectsRndStream_;
  std::string sb_;
};

}  // namespace battle
