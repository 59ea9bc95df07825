// Interfaces through which a tick runs a battle and its objects. The room, its characters and its pickups
// implement them.
#pragma once

#include "core/ReadByTicks.h"
#include "engine/LifeRef.h"
#include "lockstep/loop/LockstepInput.h"

namespace battle {

// Values that the tick, the room and the scripts share. They outlive a single battle.
struct BattleValues {
  int32_t selfPlayerID = 0;
  int32_t globalObjID = 0;  // the next simulated object's id

  int32_t mframeCount = 0;                      // number of frames held back to smooth out network delays
  bool connectReplicationRoomForDebug = false;  // treats the battle as online even with one human player
  bool reConnectRoom = false;                   // the next stage start continues the running battle
  int32_t showReciveLog = 0;                    // what is logged: 1 sending and waiting, 2 ticks, 3 both
  bool LogsWaiting() const { return showReciveLog == 1 || showReciveLog == 3; }
  int32_t onBattleReady = 0;

  int32_t frameID = 0;
  int32_t stopFrameID = 0;   // the frame at which catching up ends
  int32_t state = 0;         // a LockstepManager::State as number
  int32_t delayNetwork = 0;  // frame queue at the last due tick: 0 enough, 1 at most `mframeCount`, 2 empty
  int32_t dropAll = 0;       // number of due ticks with too few frames in the queue: `delayNetwork` 1 or 2
  int32_t miss = 0;          // number of due ticks with an empty queue right after another such tick
};
inline BattleValues battleValues;

// An object that every tick of the battle updates once.
class BattleObject : public core::ReadByTicks {
 public:
  virtual ~BattleObject() = default;
  virtual void OnFixedUpdate() = 0;
  // Appends all state that clients must agree on, for the dumps that are compared after a desync.
  virtual void DumpBuffer(std::string& /*text*/) {}
};

// A component that is also a BattleObject.
struct BattleObjectRef {
  template <class T>
  explicit BattleObjectRef(T& both) : component(&both), object(&both) {}
  // False once the component was destroyed or its object returned to the pool.
  bool GoesOn() const { return static_cast<bool>(component); }
  engine::LifeRef<engine::Component> component;
  BattleObject* object;  // valid while the component lives
};

enum class BattleList {
  Fighters,
  Foods,
  Weapons,
  WeaponBoxes,
  CaptureCenter,
  Players,
  Monsters,
  Projectiles
};

class Battle {
 public:
  // Null outside a battle.
  static inline Battle* current = nullptr;

  virtual ~Battle() = default;
  // Present players that are neither monsters nor robots.
  virtual int32_t GetRealPlayerCount() const = 0;
  // False without such a player.
  virtual bool ApplyInputs(int32_t playerID, std::span<const LockstepInput> inputs) = 0;
  // Updates projectiles and the stage's parts: its script nodes, and points where monsters and food appear.
  virtual void OnFixedUpdate() = 0;
  // Appends the objects in the order in which every client steps them.
  virtual void GetObjects(BattleList list, std::vector<BattleObjectRef>& objects) const = 0;
  // Locks are counted: characters' AI runs again after as many unlocks as locks.
  virtual void LockAllCharactersAI() {}
  virtual void UnlockAllCharactersAI() {}
  // Whether the match has ended; no tick follows.
  virtual bool IsOver() const { return false; }
};

// Whether the current battle's match has ended. False outside a battle.
inline bool IsMatchOver() {
  return Battle::current && Battle::current->IsOver();
}

}  // namespace battle
