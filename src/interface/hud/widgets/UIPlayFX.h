// Plays an effect over a widget at one event, and stops it at another.
#pragma once

#include "engine/SceneObject.h"
#include "lockstep/states/Effects.h"

namespace interface {

class UIPlayFX final : public engine::Component {
 public:
  enum class Conditon : int32_t { None, OnShown, OnHidden, OnStart, OnRemoved, OnEvent };
  static void Describe(engine::TypeBuilder<UIPlayFX>& type);

  std::string fxName;
  float fxDepth = 10;                         // depth of the effect's plane
  engine::Ref<engine::SceneObject> uiObject;  // if unset, its own object
  bool follow = false;
  Conditon startCondition = Conditon::OnShown;
  Conditon stopCondition = Conditon::OnHidden;
  std::string eventName;  // for `Conditon::OnEvent`

  // Play and stop regardless of the conditions.
  void Play();
  void Stop();
  void Check(Conditon occasion);

  void OnCreated() override;
  void OnEnabled() override { Check(Conditon::OnShown); }
  void OnStarted() override { Check(Conditon::OnStart); }
  void OnDisabled() override { Check(Conditon::OnHidden); }
  void OnDestroyed() override { Check(Conditon::OnRemoved); }

 private:
  // Shared with effects that are still loading, which may outlive the component.
  struct Playing {
    int32_t asked = 0;
    int32_t stopped = 0;  // plays up to this number were stopped
    battle::PlayedFX latest;
  };
  std::shared_ptr<Playing> playing_ = std::make_shared<Playing>();
};

}  // namespace interface
