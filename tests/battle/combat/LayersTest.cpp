// Each device puts its own player on another layer than the other players. The results of the simulation
// must not depend on that.
#include "battle/combat/CollisionAttackController.h"
#include "battle/combat/states/HitBaseState.h"
#include "battle/fighters/CloakGrass.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

class Layers : public Arena {
 protected:
  CloakGrass& MakeGrass(const LVector3& position) {
    VTColliderProxy& area =
        Lockstep::Collision::MakeCollider("Grass", position, Lockstep::Collision::SphereInfo(LFloat::two));
    // Made a trigger before it joins the physics, so that it notices players without blocking
    // them.
    area.IsTrigger = true;
    collision::VTPhysicsManager::instance->AddCollider(area);
    return area.GetSceneObject().AddComponent<CloakGrass>();
  }
  // As an arrow's triggers see it.
  std::string WhatAnArrowTouches(Player& player) {
    // Cleared first, since an arrow that touches nothing leaves the mask as it is and the answer
    // of the last call would remain.
    arrow.collisionMask = {};
    arrow.OnAttackBoxTriggered(box, *player.GetComponent<VTColliderProxy>());
    using Mask = CollisionAttackController::CollisionMask;
    return arrow.collisionMask == Mask::Player    ? "a player "
           : arrow.collisionMask == Mask::Monster ? "a monster "
                                                  : "nothing ";
  }
  // Whoever floats passes through others.
  std::string HowFarItGets(Player& player) {
    const LFloat before = At(player).x;
    player.moveAgent()->Move(V(0.3, 0, 0));
    // Only the full step counts as passing. The obstacle stands 1.1 away, near enough to cut a
    // step of 0.3 short.
    const bool passed = At(player).x - before == F(0.3);
    // Back to where it began, so that the next state is tried from the same distance to the
    // obstacle.
    player.moveAgent()->TeleportSimple({before, At(player).y, At(player).z});
    return passed ? "passes " : "stops ";
  }
  std::string Live(int32_t layer, bool isOwnDevice) {
    // Each player gets a place of its own, 10 further on. The grass has a radius of 2, so earlier
    // runs do not reach into this one.
    const LVector3 place = V(0, 0, 10 * static_cast<double>(players.size()));
    MakeGrass(place);
    AddFighter("Obstacle", place + V(1.1, 0, 0), 1);
    Player& player = AddPlayer("Player", place, 2);
    AddState<ArenaIdle>(player, "Idle", 20, "Loop");
    AddState<HitBaseState>(player, "Hit", 40);
    player.GetSceneObject().SetLayer(layer);
    // With 0 the player counts as the one of this device, with 99 as somebody else's. This has to
    // be settled before Initialize, which chooses the layer.
    battleValues.selfPlayerID = isOwnDevice ? 0 : 99;
    player.Initialize({}, {});
    player.faction(2);
    Tick(2);
    std::string found = engine::Format("grass {0} ", player.GetInGrassCount());
    // The hit comes between two idle states to show that the player becomes solid again, not only
    // that it stops being so.
    for (const char* const state : {"Idle", "Hit", "Idle"}) {
      Enter(player, state);
      found += WhatAnArrowTouches(player) + HowFarItGets(player);
    }
    return found;
  }

  // Stands 50 away, out of reach of the places where the players are tried.
  CollisionAttackController& arrow =
      AddFighter("Archer", V(50, 0, 0), 1).GetSceneObject().AddComponent<CollisionAttackController>();
  CharacterAttackBox& box = world.CreateObject("Box").AddComponent<CharacterAttackBox>();
};

TEST_F(Layers, TheSimulationFindsAPlayerAlikeOnAllDevices) {
  // The layer set beforehand may decide between player and monster, but whose device it is must
  // not change a word. While the player is hit, the arrow touches nothing and the obstacle does
  // not hold it.
  const std::pair<int32_t, std::string> cases[] = {
      {GameLayer::ID::Default(), "grass 1 a player stops nothing passes a player stops "},
      {GameLayer::ID::Player(), "grass 1 a player stops nothing passes a player stops "},
      {GameLayer::ID::Monster(), "grass 1 a monster stops nothing passes a monster stops "}};
  for (const auto& [layer, expected] : cases) {
    EXPECT_EQ(Live(layer, true), expected) << layer;
    EXPECT_EQ(Live(layer, false), expected) << layer;
  }
}

// The small map shows its marks by their layer, and a sight volume must stop no finger.
TEST_F(Layers, WhatHasALayerOfItsOwnKeepsIt) {
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  engine::Transform& own = player.GetTransform();
  engine::SceneObject& head = world.CreateObject("Head", &own);
  engine::SceneObject& mark = world.CreateObject("Mark", &own);
  mark.SetLayer(GameLayer::ID::Ground());
  // The new layer is handed down from parent to child but stops at the mark, which has its own.
  // The shape below it therefore keeps the default layer, although it has none of its own.
  engine::SceneObject& shape = world.CreateObject("Shape", &mark.GetTransform());
  player.Initialize({}, {});
  world.Settle();
  EXPECT_EQ(player.GetSceneObject().GetLayer(), GameLayer::ID::SelfPlayer());
  EXPECT_EQ(head.GetLayer(), GameLayer::ID::SelfPlayer());
  EXPECT_EQ(mark.GetLayer(), GameLayer::ID::Ground());
  EXPECT_EQ(shape.GetLayer(), GameLayer::ID::Default());
}

TEST_F(Layers, WhoeverAppearsInGrassIsHiddenAtOnce) {
  Player& player = AddPlayer("Player", V(9, 0, 0), 1);
  AddState<ArenaIdle>(player, "Idle", 20, "Loop");
  player.GetSceneObject().SetLayer(GameLayer::ID::Player());
  const CloakGrass& grass = MakeGrass(V(0, 0, 0));
  Tick(2);
  // The order matters: the first way brings the player from 9 into the grass at 0, and the other
  // two let it vanish and appear again on the same spot.
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"teleported", [&] { player.moveAgent()->Teleport(V(0, 0, 0)); }},
      {"switched off and on",
       [&] {
         player.GetSceneObject().SetActive(false);
         Tick(2);
         player.GetSceneObject().SetActive(true);
       }},
      {"revived", [&] {
         player.isDead = true;
         player.OnDeadStateBegin();
         player.EnableCollider(false);
         Tick(2);
         // Without this the last check could pass on a count left over from before the death. A
         // failed ASSERT leaves only the lambda, so the loop goes on.
         ASSERT_EQ(player.GetInGrassCount(), 0);
         player.RelivePlayer(true);
       }}};
  for (const auto& [way, appear] : ways) {
    appear();
    Tick();
    // Exactly one, so a way that enters the grass again without having left it would show up as 2.
    EXPECT_EQ(player.GetInGrassCount(), 1) << way;
    EXPECT_TRUE(grass.IsPlayerInThere(player.playerID())) << way;
  }
}

TEST_F(Layers, APlayerThrownIntoGrassIsHiddenAfterLanding) {
  Player& player = AddPlayer("Player", V(9, 0, 0), 1);
  AddState<ArenaIdle>(player, "Idle", 20, "Loop");
  AddState<HitBaseState>(player, "Hit", 40);
  player.GetSceneObject().SetLayer(GameLayer::ID::Player());
  MakeGrass(V(0, 0, 0));
  Tick(2);
  // In this state the player floats, so it crosses the edge of the grass while nothing can touch
  // it.
  Enter(player, "Hit");
  player.moveAgent()->Move(V(-9, 0, 0));
  Tick();
  // Landing makes the player solid inside the grass, without a further step over its edge, and one
  // tick has to be enough to notice it.
  Enter(player, "Idle");
  Tick();
  EXPECT_EQ(player.GetInGrassCount(), 1);
}

}  // namespace
}  // namespace battle
