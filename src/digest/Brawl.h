// Fights of the sample's characters in a real room, stepped by the real tick: people with swords and bows,
// whose keys a seed presses, their puppets, and wolves. Whoever falls comes back, so pooled objects live many
// lives.
#pragma once

#include <random>

#include "battle/actors/Monster.h"
#include "battle/actors/Puppet.h"
#include "battle/room/Room.h"
#include "digest/SampleContent.h"
#include "lockstep/loop/LockstepManager.h"

namespace digest {

class Brawl {
 public:
  Brawl();
  ~Brawl();

  void Begin(uint32_t seed, int32_t players, int32_t monsters);
  void Tick();
  // All that clients must agree on.
  std::string Dump() const;
  // Everybody goes. What pools still miss afterwards is told by its names.
  std::vector<std::string> End();

 private:
  using Pose = Lockstep::Math::LVector3;
  void MakeArena(engine::Transform& configs, int32_t players);
  void AddPlayer(int32_t id);
  void AddMonster();
  void AddPuppet(battle::Player& owner);
  void Press(battle::Player& player);
  void Meddle();
  template <class T>
  T* Spawn(const char* pool, const char* name, const Pose& at);
  Pose RandomPlace();
  // From 0 to one less than `count`.
  int32_t Draw(int32_t count) { return static_cast<int32_t>(whim_() % static_cast<uint32_t>(count)); }
  static engine::ScriptTable Table(const std::string& expression);

  engine::World world_;
  SampleContent content_;
  battle::LockstepManager& loop_;
  engine::Ref<battle::Room> room_;
  std::mt19937 whim_;
  int32_t monsters_ = 0;
  int32_t nextID_ = 0;
  int32_t tick_ = 0;
};

}  // namespace digest
