// A board in the arena. Its text shows above it, usually while this device's player is near.
#pragma once

#include "engine/scene/physics/Physics.h"

namespace battle {

class GuideBoardLoader final : public engine::Component, public engine::TriggerListener {
 public:
  enum class Condition : int32_t { OnEnable, OnDisable, OnPlayerEnter, OnPlayerLeave };

  static void Describe(engine::TypeBuilder<GuideBoardLoader>& type);

  // Set by designers.
  std::string guideBoardID;
  float tipHeightOffset = 0.1f;
  Condition openCondition = Condition::OnPlayerEnter;
  Condition closeCondition = Condition::OnPlayerLeave;

  void Check(Condition con);
  // For a display that has missed the announcement.
  void ShowAgain() {
    if (isShown_) Show(true);
  }

  void OnEnabled() override { Check(Condition::OnEnable); }
  void OnDisabled() override { Check(Condition::OnDisable); }
  void OnFrame() override;
  void OnDestroyed() override;
  void OnTriggerEnter(engine::EngineCollider& other) override;
  void OnTriggerExit(engine::EngineCollider& other) override;

 private:
  void Show(bool shown);
  bool isFlatingTipAdded_ = false;
  bool isShown_ = false;
};

}  // namespace battle
