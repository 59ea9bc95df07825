// Plays an effect over an object of the interface on one occasion, and stops it on another.
#pragma once

#include "engine/SceneObject.h"
#include "lockstep/states/Effects.h"

namespace interface {

class UIPlayFX final : public engine::Component {
 public:
  enum class Conditon : int32_t { None, OnShown, OnHidden, OnStart, OnRemoved, OnEvent };
  static void Describe(engine::TypeBuilder<UIPlayFX>& type);

  std::string fxName;
  float fxDepth = 10;                         // of the plane that the effect lies in
  engine::Ref<engine::SceneObject> uiObject;  // its own without one
  bool follow = false;
  Conditon startCondition = Conditon::OnShown;
  Conditon stopCondition = Conditon::OnHidden;
  std::string eventName;  // of OnEvent

  // Whatever the occasion.
  void Play();
  void Stop();
  void Check(Conditon occasion);

  void OnCreated() override;
  void OnEnabled() override { Check(Conditon::OnShown); }
  void OnStarted() override { Check(Conditon::OnStart); }
  void OnDisabled() override { Check(Conditon::OnHidden); }
  void OnDestroyed() override { Check(Conditon::OnRemoved); }

 private:
  // Shared with the plays that are on their way, which may arrive after the component's end.
  struct Playing {
    int32_t asked = 0;
    int32_t stopped = 0;  // all up to this one
    battle::PlayedFX latest;
  };
  std::shared_ptr<Playing> playing_ = std::make_shared<Playing>();
};

}  // namespace interface
