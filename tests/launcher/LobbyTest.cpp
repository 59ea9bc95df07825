#include "launcher/lobby/Lobby.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneTypes.h"
#include "launcher/Types.h"
#include "launcher/lobby/AnimationEventListener.h"
#include "launcher/lobby/Login.h"

namespace {

using engine::SceneObject;

class LobbyTest : public testing::Test {
 protected:
  LobbyTest() {
    engine::RegisterSceneTypes();
    launcher::RegisterTypes();
  }
  SceneObject& Make(const char* name, SceneObject& parent) {
    return world_.CreateObject(name, &parent.GetTransform());
  }

  engine::World world_;
  SceneObject& root_ = world_.CreateObject("lobby");
  SceneObject& points_ = Make("points", root_);
};

TEST_F(LobbyTest, ShowsTheFigureAtItsPoint) {
  SceneObject& first = Make("Default", points_);
  SceneObject& place = Make("AvatarPos", first);
  SceneObject& bare = Make("Bare", points_);
  place.SetLayer(5);
  auto& lobby =
      static_cast<launcher::Lobby&>(root_.AddComponent(engine::TypeOf<launcher::Lobby>(), [&](auto& made) {
        static_cast<launcher::Lobby&>(made).pointRoot = &points_.GetTransform();
      }));
  EXPECT_TRUE(first.IsActiveSelf() && !bare.IsActiveSelf());
  SceneObject& avatar = world_.CreateObject("avatar");
  SceneObject& hand = Make("hand", avatar);

  engine::LogCapture log;
  lobby.ShowAvatar(&avatar, "Nowhere");
  EXPECT_TRUE(log.Contains("Cannot find lobby point with name: Nowhere"));
  EXPECT_EQ(avatar.GetTransform().GetParent(), &place.GetTransform());
  EXPECT_EQ(hand.GetLayer(), 5);

  lobby.ShowAvatar(&avatar, "Bare");
  EXPECT_TRUE(log.Contains("No 'AvatarPos' is found under point: Bare"));
  EXPECT_EQ(avatar.GetTransform().GetParent(), &root_.GetTransform());
}

TEST_F(LobbyTest, OpeningCallsBackAtEachEvent) {
  SceneObject& scene = world_.CreateObject("login");
  auto& animator = scene.AddComponent<engine::Animator>();
  auto& listener = scene.AddComponent<launcher::AnimationEventListener>();
  auto& login =
      static_cast<launcher::Login&>(scene.AddComponent(engine::TypeOf<launcher::Login>(), [&](auto& made) {
        static_cast<launcher::Login&>(made).animator = &animator;
      }));
  EXPECT_FALSE(animator.IsEnabled());
  int calls = 0;
  const engine::LogCapture log;
  listener.ListenOnce("begun", [] { throw std::runtime_error("broken"); });
  listener.ListenOnce("begun", [&calls] { calls += 10; });
  login.PlayAnimation([&calls] { ++calls; });
  EXPECT_TRUE(animator.IsEnabled());
  EXPECT_EQ(calls, 0);
  listener.OnEvent("begun");
  listener.OnEvent("done");
  EXPECT_EQ(calls, 12);
  EXPECT_TRUE(log.Contains("broken"));
  world_.DestroyNow(animator);
  login.PlayAnimation([&calls] { ++calls; });
  EXPECT_EQ(calls, 13);
}

}  // namespace
