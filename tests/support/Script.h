// Makes a script function from a C++ closure, for functions of the program that expect one.
#pragma once

#include "engine/TypeBuilder.h"

namespace game_server {

template <class F, class... A>
engine::ScriptFunction MakeScript(F closure, void (F::*)(A...) const) {
  return engine::Value::Of(engine::Delegate<void(std::remove_cvref_t<A>...)>(std::move(closure)))
      .template To<engine::ScriptFunction>();
}
template <class F>
engine::ScriptFunction Script(F closure) {
  return MakeScript(std::move(closure), &F::operator());
}

}  // namespace game_server
