/*
 * Helpers that act on the running world from clicks and keys: one swaps the effects on show, one
 * sets the world's time scale, and one moves a character controller. The effects on show are in a
 * static list shared by the buttons, so a click on one also ends what another has started.
 */
#include "interface/debug/TestScenes.h"

#include "engine/Input.h"
#include "engine/Instantiate.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace interface {

using engine::Input;
using engine::Key;
using engine::Service;
using engine::World;

namespace FXPlay {

void Button::Describe(engine::TypeBuilder<Button>& type) {
  type.Base<Component>().Base<engine::ClickListener>().Fields<&Button::effectPos, &Button::effectsToPlay>();
}

void Button::OnMouseClick() {
  // The references are checked, as an effect may be gone before the next click.
  for (const auto& old : std::exchange(instances, {})) {
    if (old) Service<World>().Destroy(*old);
  }
  for (const auto& effect : effectsToPlay) {
    if (!effect) continue;
    engine::SceneObject& copy = engine::Instantiate(*effect);
    copy.GetTransform().SetPosition(effectPos);
    copy.GetTransform().SetRotation({});
    instances.emplace_back(&copy);
  }
}

void ButtonTime::Describe(engine::TypeBuilder<ButtonTime>& type) {
  type.Base<Component>().Fields<&ButtonTime::timex>();
}

void ButtonTime::OnStarted() {
  // The time scale belongs to the world, not to this object, so a scale left from before is reset
  // here.
  Service<World>().GetTime().scale = 1;
}

void ButtonTime::OnFrame() {
  const auto& input = Service<Input>();
  if (input.WentDown(Key::Q)) {
    Service<World>().GetTime().scale = timex;
    engine::Log::Info("Time:{0}", timex);
  }
  if (input.WentDown(Key::E)) {
    Service<World>().GetTime().scale = 1;
    engine::Log::Info("Time:1.0");
  }
}

}  // namespace FXPlay

namespace DebugScript {

void FreeController::Describe(engine::TypeBuilder<FreeController>& type) {
  using Self = FreeController;
  type.Base<Component>();
  type.Fields<&Self::moveSpeed, &Self::disableGravity>();
}

void FreeController::OnFrame() {
  if (!cc_) return;
  const auto& input = Service<Input>();
  const auto along = [&](Key forward, Key back) {
    // 1 if only the first key is held, -1 for only the second, and 0 for both or neither.
    return static_cast<float>(input.IsHeld(forward)) - static_cast<float>(input.IsHeld(back));
  };
  const float delta = Service<World>().GetTime().delta;
  const engine::Vector3 way{along(Key::D, Key::A), along(Key::R, Key::F), along(Key::W, Key::S)};
  cc_->Move(way * (moveSpeed * delta));
  // A steady fall of 10 units per second; the speed doesn't build up over the frames.
  if (!disableGravity) cc_->Move(engine::Vector3::Up() * (-GRAVITY * delta));
}

}  // namespace DebugScript

}  // namespace interface
