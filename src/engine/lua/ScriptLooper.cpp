/*
 * Passes the engine's frame callbacks on to script functions. Each callback of ScriptLooper calls
 * one ScriptEvent with the seconds of its step, which for the fixed step is `fixedDelta`. A
 * ScriptEvent wraps an added function in a Listener and finds it again for removal by comparing
 * functions, so Remove needs the same function and table as Add.
 */
#include "engine/lua/ScriptLooper.h"

#include "engine/World.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

struct Listener final : Event<double>::Listener::Target {
  explicit Listener(ScriptFunction f) : function(std::move(f)) {}
  void Call(double seconds) const override {
    const Value argument = Value::Of(seconds);
    try {
      function({&argument, 1});
    } catch (const std::exception& error) {
      Log::Error("{0}", error.what());
    }
  }
  bool Same(const Target& other) const override {
    // The cast holds because `listeners_` gets its targets only from Listen.
    return function == static_cast<const Listener&>(other).function;
  }
  bool Alive() const override { return static_cast<bool>(function); }
  ScriptFunction function;
};

Event<double>::Listener Listen(const ScriptFunction& function, const ScriptTable& self) {
  // Add and Remove both come through here: MakeCallable has to yield equal functions for equal
  // arguments, or Remove would find nothing.
  return Event<double>::Listener(std::make_shared<const Listener>(MakeCallable(function, self)));
}

}  // namespace

void ScriptEvent::Describe(TypeBuilder<ScriptEvent>& type) {
  type.In("Engine").Methods<&ScriptEvent::Add, &ScriptEvent::Remove>();
}

void ScriptEvent::Add(const ScriptFunction& function, const ScriptTable& self) {
  if (!function) throw std::invalid_argument("there is no function to call");
  listeners_.Add(Listen(function, self));
}

void ScriptEvent::Remove(const ScriptFunction& function, const ScriptTable& self) {
  listeners_.Remove(Listen(function, self));
}

void ScriptLooper::Describe(TypeBuilder<ScriptLooper>& type) {
  Registry::Add<ScriptEvent>();
  type.In("Engine").Base<Component>();
  // Returns a copy of the shared pointer, which keeps the event alive for its holder.
  type.Property("FixedUpdate", [](ScriptLooper& self) { return self.fixed_; });
  type.Property("Update", [](ScriptLooper& self) { return self.frame_; });
  type.Property("LateUpdate", [](ScriptLooper& self) { return self.late_; });
}

void ScriptLooper::OnFixedStep() {
  fixed_->Call(Service<World>().GetTime().fixedDelta);
}

void ScriptLooper::OnFrame() {
  frame_->Call(Service<World>().GetTime().delta);
}

void ScriptLooper::OnLateFrame() {
  late_->Call(Service<World>().GetTime().delta);
}

}  // namespace engine
