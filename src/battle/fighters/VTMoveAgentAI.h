// The move agent of bots and monsters: it finds its way on the navigation mesh.
#pragma once

#include "battle/fighters/VTCharacterMoveAgent.h"
#include "navigation/PathFollower.h"

namespace battle {

class VTMoveAgentAI final : public VTCharacterMoveAgent {
 public:
  static void Describe(engine::TypeBuilder<VTMoveAgentAI>& type);

  // Holds the settings of path following, and whether the character may move.
  navigation::PathFollower& GetFollower() { return follower_; }
  const navigation::PathFollower& GetFollower() const { return follower_; }

  void DoUpdate(LFloat deltaTime) override;
  void MoveTo(const LVector3& target, LFloat moveSpeed, LFloat rotationSpeed,
              MoveToCompletedCallback callback) override;
  void ResetMoveSpeed(LFloat speed) override { follower_.ResetMoveSpeed(speed); }
  void Stop() override;

  void DumpBuffer(std::string& text) override;
  void Dump(engine::JsonObject& json) override { follower_.Dump(json); }

 private:
  struct Body final : navigation::WalkingBody {
    explicit Body(VTMoveAgentAI& owner) : agent(owner) {}
    LVector3 GetPosition() const override { return agent.Pose().position(); }
    void LookTo(const LVector3& direction) override {
      if (turns) agent.LookTo(direction);
    }
    void Move(const LVector3& way) override {
      if (agent.controller()) agent.controller()->Move(way);
    }
    VTMoveAgentAI& agent;
    // Whether the body turns at once to the direction in which it walks. False if the turning speed is 0:
    // then the character's state turns it.
    bool turns = true;
  };

  Body body_{*this};
  navigation::PathFollower follower_{body_};
};

}  // namespace battle
