/*
 * Checks how a move agent falls, glides, turns, teleports and reports the end of a walk, against a
 * fake physics world with one flat floor. The fake registers itself as the current physics while a
 * test runs, and the agent's calls are then judged by the place, angle or callback they lead to.
 */
#include "battle/fighters/CharacterMoveAgent.h"

#include <gmock/gmock.h>

#include <cmath>

#include "battle/fighters/MoveAgentAI.h"
#include "engine/World.h"

namespace battle {
namespace {

using engine::Vector3;
using testing::ElementsAre;

// Physics with nothing but a floor at height 0, which extends from x = -5 to 5.
struct FloorPhysics final : engine::PhysicsWorld {
  FloorPhysics() { current = this; }
  ~FloorPhysics() override { current = nullptr; }
  // Treats each ray as pointing straight down, so the height of its origin is also the distance to
  // the hit. Origins below the floor, beyond its edges or higher than the length hit nothing.
  std::vector<engine::RaycastHit> Cast(const engine::Ray& ray, float length, engine::LayerMask) override {
    const float height = ray.origin.y;
    if (std::abs(ray.origin.x) > 5 || height < 0 || height > length) return {};
    return {{{}, ray.At(height), Vector3::Up(), height}};
  }
  int32_t Move(engine::CharacterController& controller, Vector3 displacement) override {
    Vector3 place = controller.GetTransform().GetPosition() + displacement;
    // Judged before the height is clamped, as afterwards a landing would look like standing at 0.
    const bool landed = place.y <= 0;
    place.y = std::max(place.y, 0.0f);
    controller.GetTransform().SetPosition(place);
    return landed ? engine::CharacterController::kBelow : engine::CharacterController::kNone;
  }
};

class CharacterMoveAgentTest : public testing::Test {
 protected:
  CharacterMoveAgentTest() {
    engine::Registry::Add<CharacterMoveAgent>();
    engine::Registry::Add<engine::CharacterController>();
    engine::SceneObject& object = world.CreateObject("Reward");
    controller = &object.AddComponent<engine::CharacterController>();
    agent = &object.AddComponent<CharacterMoveAgent>();
  }
  void ExpectAt(float x, float y, float z) const {
    const Vector3 place = agent->GetTransform().GetPosition();
    EXPECT_NEAR(place.x, x, 0.01);
    EXPECT_NEAR(place.y, y, 0.01);
    EXPECT_NEAR(place.z, z, 0.01);
  }

  engine::World world;
  FloorPhysics physics;
  engine::CharacterController* controller;
  CharacterMoveAgent* agent;
};

}  // namespace

TEST_F(CharacterMoveAgentTest, FallsUntilItLands) {
  agent->TeleportSimple({0, 1, 0});
  EXPECT_EQ(agent->MoveRelatively({0, -0.5f, 0}), 0);
  // One step of gravity takes 0.2, from 0.5 down to 0.3.
  agent->UpdateByGravity();
  ExpectAt(0, 0.3f, 0);
  EXPECT_EQ(agent->Move({0, -0.5f, 0}), 4);
  controller->SetEnabled(false);
  // Without the controller the floor no longer stops the agent: it goes from 0 to -0.5, and
  // gravity adds nothing.
  EXPECT_EQ(agent->Move({0, -0.5f, 0}), 0);
  agent->UpdateByGravity();
  ExpectAt(0, -0.5f, 0);
}

TEST_F(CharacterMoveAgentTest, SpreadsMovesOverFixedSteps) {
  agent->gravityEnabled = false;
  // A step of 0.02 seconds covers 0.4. The 0.05 seconds need three steps, 1.2 in all.
  agent->Move({1, 0, 0}, 0.05f);
  for (int32_t step = 0; step < 2; ++step) agent->OnFixedUpdate();
  ExpectAt(0.8f, 0, 0);
  for (int32_t step = 0; step < 9; ++step) agent->OnFixedUpdate();
  ExpectAt(1.2f, 0, 0);  // the last step is as long as the others
  // Shorter than one step, so the whole way is covered at once.
  agent->Move({1, 0, 0}, 0.001f);
  ExpectAt(2.2f, 0, 0);
}

TEST_F(CharacterMoveAgentTest, TurnsTheShorterWay) {
  agent->LookTo({-0.1f, 7, 1});
  // From -5.7 degrees, one step at this speed turns 20 and gives 14.3. The faster call would turn
  // 200 but stops at 90.
  agent->RotateTowards({1, 0, 0}, 1000);
  EXPECT_NEAR(agent->GetTransform().GetEulerAngles().y, 14.3, 0.1);
  agent->RotateTowards({1, 0, 0}, 10000);
  EXPECT_NEAR(agent->GetTransform().GetEulerAngles().y, 90, 0.1);
}

TEST_F(CharacterMoveAgentTest, TeleportsOntoTheGround) {
  EXPECT_TRUE(agent->Teleport({3, 2, 1}));
  ExpectAt(3, 0.1f, 1);
  EXPECT_FALSE(agent->Teleport({9, 2, 1}));
  // Leaves the agent below and beside the floor. The safe place found is 4.755 and 1.545 away
  // along the axes, a distance of 5.
  agent->TeleportAnyway({9, -50, 0});
  EXPECT_TRUE(agent->TeleportSafe());
  ExpectAt(4.245f, 0.1f, -1.545f);
}

TEST_F(CharacterMoveAgentTest, HandsItsGoalToTheSteering) {
  engine::Registry::Add<MoveAgentAI>();
  engine::SceneObject& parent = world.CreateObject("Parent");
  auto& steered = world.CreateObject("Orc", &parent.GetTransform()).AddComponent<MoveAgentAI>();
  std::vector<bool> ends;
  const auto callback = [&](bool reached) { ends.push_back(reached); };
  steered.MoveTo({1, 2, 3}, 1, 1, callback);
  EXPECT_EQ(steered.richAiTarget()->GetPosition(), (Vector3{1, 2, 3}));
  EXPECT_EQ(steered.richAiTarget()->GetSceneObject().GetName(), "Orc target");
  steered.OnTargetReached();
  // The goal was already reported as reached, so this must not call back again.
  steered.Stop();
  steered.MoveTo({1, 2, 3}, 1, 1, callback);
  steered.Stop();
  EXPECT_THAT(ends, ElementsAre(true, false));
}

}  // namespace battle
