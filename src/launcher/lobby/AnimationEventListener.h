// Receives the events of animation clips that play on its object, and passes each event's text to callbacks.
#pragma once

#include "engine/Component.h"
#include "engine/Guard.h"

namespace launcher {

class AnimationEventListener final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimationEventListener>& type) {
    using Self = AnimationEventListener;
    type.Base<Component>().Properties<&Self::onEvent>();
    // Animation clips call these methods by name.
    type.Methods<&Self::OnEvent>();
    type.Method("OnAnimationEvent", &Self::OnEvent);
  }
  void OnEvent(std::string event) {
    // Moves the callbacks for this event out of `once_` before calling them, as a callback may register
    // again.
    std::vector<Once> told;
    for (Once& once : std::exchange(once_, {}))
      (once.event == event ? told : once_).push_back(std::move(once));
    engine::Guard(*this, [&] {
      if (onEvent) onEvent(std::move(event));
    });
    for (const Once& once : told) {
      engine::Guard(*this, [&] {
        if (once.callback) once.callback();
      });
    }
  }
  engine::Delegate<void(std::string)> onEvent;
  // Calls `callback` once, at the next event with that text, in addition to `onEvent`.
  void ListenOnce(std::string event, engine::Delegate<void()> callback) {
    once_.push_back({std::move(event), std::move(callback)});
  }

 private:
  struct Once {
    std::string event;
    engine::Delegate<void()> callback;
  };
  std::vector<Once> once_;
};

}  // namespace launcher
