/*
 * Runs script functions as routines of the engine. Start makes a function resumable and starts Run
 * on the current host. Run resumes it step by step and turns what each step returns into a wait of
 * the engine.
 */
#include "engine/lua/ScriptRoutines.h"

#include "engine/SceneObject.h"
#include "engine/lua/LuaState.h"

namespace engine {
namespace {

Ref<Component> currentHost;

Routine Run(ScriptFunction resume) {
  // `resume` becomes empty when the script runtime closes.
  while (resume) {
    // The results say whether the routine goes on, and what it waits for.
    const std::vector<Value> step = resume({});
    // A step of `true, 0.5` waits half a second, `true` alone waits for the next frame, and
    // `false` ends the routine.
    if (!step.at(0).ToBool()) co_return;
    const Value wait = step.size() > 1 ? step[1] : Value();
    if (wait.IsNone()) {
      co_await NextFrame();
    } else if (wait.IsNumber()) {
      co_await Seconds(wait.ToDouble());
    } else if (const auto* condition = wait.Find<ScriptFunction>()) {
      // `condition` points into `wait`, which lives in the coroutine's frame until the wait is
      // over. An emptied function ends the wait instead of being called.
      co_await Until([condition] { return !*condition || condition->CallOne({}).IsTrue(); });
    } else if (const auto* other = wait.Find<RoutineHandle>()) {
      co_await *other;
    } else if (const Method* const step = wait.GetType()->FindMethod("MoveNext")) {
      // Here `step` is the method and hides the results above. A value that has become none ends
      // the wait before the method is called.
      co_await Until(
          [&wait, step] { return wait.IsNone() || !step->Call(wait.Find(*step->owner), {}).ToBool(); });
    } else {
      const Value complaint =
          Value::Of(Format("a routine can't wait for a value of type {0}", wait.GetType()->GetName()));
      resume({&complaint, 1});
    }
  }
}

RoutineHandle Start(const ScriptFunction& function) {
  LuaState* const state = LuaState::current;
  if (!currentHost || !state) throw std::logic_error("there is nothing that could run a routine");
  return currentHost->StartRoutine(Run(state->MakeResumable(function)));
}

}  // namespace

void DescribeType(TypeBuilder<RoutineHandle>& type) {
  type.Name("Engine.Routine").StaticMethods<&Start>();
  type.Methods<&RoutineHandle::Stop>().Property("running", &RoutineHandle::IsRunning);
}

void HostScriptRoutines(Component& host) {
  Registry::Add<RoutineHandle>();
  // Routines started from now on run on this host; earlier ones stay with the host that started
  // them.
  currentHost = &host;
}

}  // namespace engine
