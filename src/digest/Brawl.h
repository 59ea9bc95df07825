// Fights of characters from the content in sample/, in a real room with the real tick: players with swords
// and bows and random input, puppets they summon, which also heal, and wolves. Fallen ones return. A
// cub watches.
#pragma once

#include <random>

#include "battle/actors/Monster.h"
#include "battle/actors/Puppet.h"
#include "battle/room/Room.h"
#include "battle/stage/props/Props.h"
#include "digest/SampleContent.h"
#include "lockstep/loop/LockstepManager.h"

namespace digest {

class Brawl {
 public:
  Brawl();
  ~Brawl();

  // The templates of the fighters. Change them before a fight.
  SampleContent& GetContent() { return content_; }

  // `furnish` gets the fight's configuration before the room reads it.
  void Begin(uint32_t seed, int32_t players, int32_t monsters,
             const std::function<void(engine::Transform&)>& furnish = {});
  void Tick();
  // The state that must be equal on all clients.
  std::string Dump() const;
  // Ends the fight and names objects not returned to their pools.
  std::vector<std::string> End();

 private:
  using Position = Lockstep::Math::LVector3;
  void MakeArena(engine::Transform& configs, int32_t players);
  void AddPlayer(int32_t id);
  void AddMonster();
  void AddPuppet(battle::Player& owner);
  void Press(battle::Player& player);
  void Meddle();
  template <class T>
  T* Spawn(const char* pool, const char* name, const Position& at);
  Position RandomPlace();
  // A random number from 0 to count - 1.
  int32_t Pick(int32_t count) { return static_cast<int32_t>(random_() % static_cast<uint32_t>(count)); }
  static engine::ScriptTable Table(const std::string& expression);

  engine::World world_;
  SampleContent content_;
  battle::LockstepManager& loop_;
  engine::Ref<battle::Room> room_;
  engine::Ref<battle::NPC> cub_;
  std::mt19937 random_;
  int32_t monsters_ = 0;
  int32_t nextID_ = 0;
  int32_t tick_ = 0;
};

}  // namespace digest
