// Adds functions to a script type that change the simulation. Scripts have to call them inside a tick, as a
// change outside it happens on this device alone. The room sets `onScriptChange` to warn of that.
#pragma once

#include "engine/TypeBuilder.h"

namespace core {

// Called with the names of type and function before each call from a script. Calls from C++ don't count.
// Also called with the names of type and event when an event that scripts may send changes the simulation.
inline void (*onScriptChange)(std::string_view owner, std::string_view member) = nullptr;

namespace detail {

template <class T, auto kFunction>
struct ScriptChange;
template <class T, class R, class... Args, R (*kFunction)(Args...)>
struct ScriptChange<T, kFunction> {
  static inline std::string_view member;
  static R Call(Args... args) {
    if (onScriptChange) onScriptChange(engine::TypeOf<T>().GetName(), member);
    return kFunction(std::forward<Args>(args)...);
  }
};

}  // namespace detail

// `member` must stay valid, as a literal does.
template <auto kFunction, class T>
void AddScriptChange(engine::TypeBuilder<T>& type, std::string_view member) {
  using Change = detail::ScriptChange<T, kFunction>;
  Change::member = member;
  type.StaticMethod(member, &Change::Call);
}

}  // namespace core
