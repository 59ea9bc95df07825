// What the tick needs of a battle. The room, its characters and its pickups fill it in.
#pragma once

#include "engine/LifeRef.h"
#include "lockstep/loop/LockstepInput.h"

namespace battle {

// What the tick, the room and the scripts tell each other. It lasts from one battle to the next.
struct BattleValues {
  int32_t selfPlayerID = 0;
  int32_t globalObjID = 0;  // the next simulated object's id

  int32_t mframeCount = 0;  // so many received frames are held back against an uneven network
  bool connectReplicationRoomForDebug = false;  // online even without a second human player
  bool reConnectRoom = false;                   // the next stage start goes on with a running battle
  int32_t showReciveLog = 0;                    // 1 and 3: sending and waiting; 2 and 3: ticks
  int32_t onBattleReady = 0;

  int32_t frameID = 0;
  int32_t stopFrameID = 0;   // the frame that catching up leads to
  int32_t state = 0;         // LockstepManager::State
  int32_t delayNetwork = 0;  // 0 frames flow, 1 the last held-back ones are used up, 2 none is left
  int32_t dropAll = 0;       // ticks that were due without a frame to spare
  int32_t miss = 0;          // those that found none twice in a row
};
inline BattleValues battleValues;

// Anything that has its own step in a tick.
class BattleObject {
 public:
  virtual ~BattleObject() = default;
  virtual void OnFixedUpdate() = 0;
  // All that clients must agree on, for the dump that is compared when they don't.
  virtual void DumpBuffer(std::string& /*text*/) {}
};

// A component that is a BattleObject too.
struct BattleObjectRef {
  template <class T>
  explicit BattleObjectRef(T& both) : component(&both), object(&both) {}
  // Whether it is still the one that was meant: a pool may have given its object to somebody else.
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
  // False when there is no such player.
  virtual bool ApplyInputs(int32_t playerID, std::span<const LockstepInput> inputs) = 0;
  // Projectiles, stage behaviours and commands.
  virtual void OnFixedUpdate() = 0;
  // Appends the objects in the order in which every client steps them.
  virtual void GetObjects(BattleList list, std::vector<BattleObjectRef>& objects) const = 0;
  // Counted: as many unlocks as locks set the characters' AI free.
  virtual void LockAllCharactersAI() {}
  virtual void UnlockAllCharactersAI() {}
};

}  // namespace battle
