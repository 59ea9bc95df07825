// Creates a spawner each time the server has chosen what to spawn, and removes finished spawners.
#pragma once

#include <map>
#include <set>

#include "battle/stage/RoomCommandHandler.h"

namespace battle {

class FoodSpawner;

class RoomCommandImplementerManager final : public CommandImplementers {
 public:
  using Implementer = RoomCommandHandler::Implementer;
  static constexpr const char* ROOT_NAME = "RoomCommandImplementerRoot";

  static void Describe(engine::TypeBuilder<RoomCommandImplementerManager>& type);
  static inline engine::Ref<RoomCommandImplementerManager> Instance;

  // Ids of the players who carry the stage's random effects. These stay, so further answers must not add them
  // again.
  std::set<int32_t> playersWithEffects;

  // Starts a spawner for a server answer. Returns an empty reference if its type spawns nothing on clients,
  // or if it spawns too much: answers arrive through other clients, and a manipulated one could forge them.
  Implementer AssignImplementer(const RoomCommandData& cmdData, RoomCommandHandler& handler);
  // Whether the arena can take an answer that nobody had requested. Forged ones have no end, so all of them
  // together may bring only as much as one answer to a request: of each sender in a tick, and of what is in
  // the arena.
  bool AcceptUnasked(const RoomCommandData& cmdData, int32_t sender);
  void DoUpdate() override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  struct Running {
    Implementer implementer;
    engine::Ref<RoomCommandHandler> handler;
    engine::Ref<FoodSpawner> pooled;
  };
  Running CreateImplementer(int32_t commandType, const std::string& handlerID);
  template <class T>
  Implementer CreateNew(const std::string& handlerID);
  FoodSpawner& MakeFoodSpawner(int32_t number);

  engine::Ref<engine::Transform> implementerRoot_;
  // By command type, in the order of first use.
  std::vector<std::pair<int32_t, std::vector<Running>>> implementers_;
  std::vector<engine::Ref<FoodSpawner>> foodSpawners_;  // free for reuse
  int32_t foodSpawnerCount_ = 0;
  // Load of the answers without a request that were accepted in this tick, by sender. It counts even if
  // nothing could be placed.
  std::map<int32_t, size_t> unaskedInTick_;
};

}  // namespace battle
