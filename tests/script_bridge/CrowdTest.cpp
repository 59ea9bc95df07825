// Scripts send several fighters to the same place.
#include "battle/actors/states/MoveToState.h"
#include "core/ScriptTypes.h"
#include "navigation/NavMeshManager.h"
#include "script_bridge/characters/CharacterHelper.h"
#include "tests/battle/RoomArena.h"
#include "tests/navigation/Meshes.h"

namespace script_bridge {
namespace {

using battle::V;

// Four walkers and three goals, with scripts that order pairs of walkers to a goal and count who
// has arrived. The tests rely on the order in which the walkers are added: Gog is players[2] and
// Magog players[3].
class Crowd : public battle::RoomArena {
 protected:
  Crowd() {
    engine::Registry::Add<CharacterHelper>();
    core::RegisterScriptTypes();
    navigation::NavMeshManager::DoInit(navigation::MakeFloor({20, 20}).ToText());
    const std::pair<const char*, battle::LVector3> places[] = {
        {"Square", V(20, 0, 20)}, {"Balcony", V(20, 6, 20)}, {"Boat", V(46, 0, 20)}};
    for (const auto& [name, place] : places) AddPlace<battle::VTTransform>(name, place);
    for (const char* const name : {"Ann", "Ben", "Gog", "Magog"}) {
      const auto count = static_cast<int32_t>(players.size());
      // The number of players so far spreads the starts along z: 2, 10, 18 and 26.
      Player& walker = AddPlayer<battle::VTMoveAgentAI>(name, V(2, 0, 2 + 8 * count), 1);
      AddState<battle::ArenaIdle>(walker, "Idle", 20, "Loop");
      AddState<battle::PlayerMoveToState>(walker, "MoveTo", 20, "Loop");
    }
    Open();
    Tick();
  }
  // The mesh is static, so an empty one replaces it for whoever comes next.
  ~Crowd() override { navigation::NavMeshManager::DoInit("{}"); }

  void Prepare(engine::SceneObject& fighter) override {
    // Only Gog and Magog end with "og"; the others keep the collider they have.
    if (!fighter.GetName().ends_with("og")) return;
    fighter.GetComponent<battle::VTColliderProxy>()->allColliderInfos = {
        Lockstep::Collision::CapsuleInfo(battle::LFloat::two, battle::LFloat(6))};
  }

  // Formatting turns doubled braces into single ones, so {{{0}}} becomes {'Ann', 'Ben'}. The
  // callbacks write to the table of their own order, not to the global, so a late arrival from an
  // earlier order doesn't count for the newest one.
  void Send(const char* names, const char* place) {
    constexpr const char* kSend = R"(
        local here = {{}}
        arrived = here
        for _, name in ipairs({{{0}}}) do
          CharacterHelper.MoveToNPC(name, '{1}', function() here[#here + 1] = name end)
        end)";
    lua.DoString(engine::Format(kSend, names, place), "test");
  }
  // Counts for the latest Send, which must have run before: without it there is no table to
  // measure.
  int32_t CountArrived() { return lua.DoString("return #arrived", "test").at(0).ToInt32(); }
};

}  // namespace

// The first one may stand in the only place near the goal. Two of the fighters are giants.
TEST_F(Crowd, EverybodyArrives) {
  for (const char* const place : {"Square", "Balcony", "Boat"}) {
    for (const char* const pair : {"'Ann', 'Ben'", "'Gog', 'Magog'"}) {
      Send(pair, place);
      Tick(600);
      EXPECT_EQ(CountArrived(), 2) << pair << " to " << place;
      // Back to the start, so that the next goal needs a whole walk again.
      for (const auto& player : players) player->moveAgent()->Teleport(player->InitialPosition());
    }
  }
}

TEST_F(Crowd, GiantsDoNotArriveBeforeAClosedDoor) {
  for (const int32_t z : {14, 16, 18, 20}) {
    players[2]->moveAgent()->Teleport(V(4, 0, z));
    players[3]->moveAgent()->Teleport(V(8, 0, 26));
    const battle::VTColliderProxy& door = AddWall(V(18, 0, 20), V(1, 9, 60));
    Send("'Gog', 'Magog'", "Square");
    Tick(400);
    EXPECT_EQ(CountArrived(), 0);
    // No new order follows. The walk that was held up must go on by itself once the door is gone.
    world.DestroyNow(door.GetSceneObject());
    Tick(600);
    EXPECT_EQ(CountArrived(), 2);
  }
}

}  // namespace script_bridge
