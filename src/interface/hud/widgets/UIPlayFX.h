// Plays an effect over a widget when one event happens, and stops it when another one happens.
#pragma once

#include "engine/SceneObject.h"
#include "lockstep/states/Effects.h"

namespace interface {

class UIPlayFX final : public engine::Component {
 public:
  enum class Conditon : int32_t { None, OnShown, OnHidden, OnStart, OnRemoved, OnEvent };
  static void Describe(engine::TypeBuilder<UIPlayFX>& type);

  std::string fxName;
  float fxDepth = 10;  // the effect is drawn at this depth
  // The effect plays over this widget; if unset, over the component's own object.
  engine::Ref<engine::SceneObject> uiObject;
  bool follow = false;
  Conditon startCondition = Conditon::OnShown;
  Conditon stopCondition = Conditon::OnHidden;
  std::string eventName;  // name of the event that `Conditon::OnEvent` waits for

  // Play and stop the effect at once, whatever the conditions are.
  void Play();
  void Stop();
  void Check(Conditon occasion);

  void OnCreated() override;
  void OnEnabled() override { Check(Conditon::OnShown); }
  void OnStarted() override { Check(Conditon::OnStart); }
  void OnDisabled() override { Check(Conditon::OnHidden); }
  void OnDestroyed() override { Check(Conditon::OnRemoved); }

 private:
  // Shared with the callbacks of effects that are still loading, which may outlive the component.
  struct Playing {
    int32_t asked = 0;
    // Value of `asked` when `Stop` was last called: effects up to this number must not play.
    int32_t stopped = 0;
    battle::PlayedFX latest;
  };
  std::shared_ptr<Playing> playing_ = std::make_shared<Playing>();
};

}  // namespace interface
