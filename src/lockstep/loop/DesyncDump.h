// The text of every simulated object after each tick, and where each random draw was made. Clients of one
// battle write the same files up to the first difference between them.
#pragma once

#include <fstream>

#include "lockstep/loop/Battle.h"

namespace battle {

class DesyncDump {
 public:
  // Appends everything of the battle that must be the same on all clients. Some objects count what they did
  // since the last call, so a tick's text is made once: see LockstepManager::GetBattleText.
  static void WriteBattle(std::string& text);

  // Starts both files anew; false, and logged, when that fails.
  bool Open();
  bool IsOpen() const { return objectsLogStream_.is_open(); }
  // Writes out what waits in memory.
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
