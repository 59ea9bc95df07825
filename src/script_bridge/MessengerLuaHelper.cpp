/*
 * Connects script functions to the Messenger's events. A script function is wrapped in a
 * `Listener` whose event arguments are all of type `Value`, and the callback around it is kept in
 * a `Bridge`, whose alternative depends on the number of arguments. Ordinary listeners go through
 * `AddListenerContext`, which subscribes the callback and then records it in `listeners`, so that
 * it can be found again by event and function when it is removed. One-time listeners are
 * subscribed without a record and remove themselves when called. Broadcasts by scripts take the
 * other direction: their arguments are packed into a list for the Messenger.
 */
#include "script_bridge/MessengerLuaHelper.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"

namespace script_bridge {

using core::Callback;
using core::Messenger;
using engine::ScriptFunction;
using engine::ScriptTable;
using engine::Value;

namespace {

using Bridge = MessengerLuaHelper::Bridge;

// Calls a script function when an event is broadcast. If `once` isn't empty, removes itself before the first
// call.
template <class... A>
struct Listener final : Callback<A...>::Target, std::enable_shared_from_this<Listener<A...>> {
  Listener(ScriptFunction f, std::string o) : function(std::move(f)), once(std::move(o)) {}
  void Call(A... arguments) const override {
    if (!once.empty()) {
      // Ignore further calls. If the event is broadcast inside its own broadcast, the outer one still calls
      // this listener.
      if (std::exchange(called, true)) return;
      // A new `Callback` around this same object is enough to name the subscribed one, because
      // `Same` compares addresses.
      Messenger::RemoveListener(core::Message<A...>{once}, Callback<A...>(this->shared_from_this()));
    }
    // The empty `Value` at the end keeps the array from having no elements, which C++ doesn't
    // allow. The function doesn't get it, since the length passed on is `sizeof...(A)`: with two
    // arguments the array has three entries and the function sees two.
    const Value list[] = {arguments..., Value()};
    function({list, sizeof...(A)});
  }
  // Two listeners with the same script function are still different. To unsubscribe, one therefore
  // needs the original callback, not a new one made from the function.
  bool Same(const typename Callback<A...>::Target& other) const override { return this == &other; }
  // Returns false when the scripts have ended.
  bool Alive() const override { return static_cast<bool>(function); }
  ScriptFunction function;
  std::string once;  // for a listener that is called only once: name of the event; otherwise empty
  // Mutable because `Call` is const and `Make` creates the listener as a const object.
  mutable bool called = false;
};

template <class... A>
Bridge Make(const ScriptFunction& function, const std::string& once) {
  // The listener must be owned by a `shared_ptr`, because `Call` uses `shared_from_this`.
  return Callback<A...>(std::make_shared<const Listener<A...>>(function, once));
}

// Turns the number of arguments, known only at run time, into a callback type, which must be known
// at compile time. Numbers outside 0 to 3 all end in the four-argument case, so callers must check
// the range first.
Bridge MakeBridge(int32_t numArgs, const ScriptFunction& function, const std::string& once = {}) {
  switch (numArgs) {
    case 0:
      return Make<>(function, once);
    case 1:
      return Make<Value>(function, once);
    case 2:
      return Make<Value, Value>(function, once);
    case 3:
      return Make<Value, Value, Value>(function, once);
    default:
      return Make<Value, Value, Value, Value>(function, once);
  }
}

// Returns the event `type`, with as many arguments as the callback has. The arguments may have any type.
template <class... A>
core::Message<A...> MessageOf(const std::string& type, const Callback<A...>&) {
  return {type};
}

// The visit recovers the exact callback type, so that the message and the callback have the same
// argument types.
void Subscribe(const std::string& type, const Bridge& bridge) {
  std::visit([&](const auto& callback) { Messenger::AddListener(MessageOf(type, callback), callback); },
             bridge);
}

std::string CallStack() {
  engine::LuaState* const state = engine::LuaState::current;
  return state ? state->CallStack() : std::string();
}

template <class... A>
void Broadcast(std::string message, A... arguments) {
  const Value list[] = {arguments..., Value()};
  Messenger::BroadcastFromScript(message, {list, sizeof...(A)});
}

}  // namespace

void MessengerLuaHelper::Describe(engine::TypeBuilder<MessengerLuaHelper>& type) {
  type.StaticMethod("Broadcast", &Broadcast<>).StaticMethod("Broadcast", &Broadcast<Value>);
  type.StaticMethod("Broadcast", &Broadcast<Value, Value>);
  type.StaticMethod("Broadcast", &Broadcast<Value, Value, Value>);
  type.StaticMethod("Broadcast", &Broadcast<Value, Value, Value, Value>);
  using Function = const ScriptFunction&;
  // The casts choose one overload each, since the plain name `AddListener` stands for two
  // functions.
  type.StaticMethod("AddListener",
                    static_cast<void (*)(const std::string&, int32_t, Function)>(&AddListener));
  type.StaticMethod(
      "AddListener",
      static_cast<void (*)(const std::string&, int32_t, Function, const ScriptTable&)>(&AddListener));
  type.StaticMethods<&AddListenerOnce, &RemoveListener, &RemoveListenersByReceiver>();
}

void MessengerLuaHelper::AddListener(const std::string& type, int32_t numArgs, const ScriptFunction& f) {
  if (numArgs < 0 || numArgs > 4) return;
  // The context gets no script object, so `RemoveListenersByReceiver` skips this listener.
  AddListenerContext(type, {f, MakeBridge(numArgs, f), numArgs, {}});
}

void MessengerLuaHelper::AddListener(const std::string& type, int32_t numArgs, const ScriptFunction& f,
                                     const ScriptTable& self) {
  if (numArgs < 0 || numArgs > 3) return;
  // The callback calls `f` together with `self`, but the context keeps the bare `f`, which is what
  // scripts pass to `RemoveListener`. The search for duplicates compares only `f`, so a second
  // call for the same event with another `self` is refused too.
  AddListenerContext(type, {f, MakeBridge(numArgs, engine::MakeCallable(f, self)), numArgs, self});
}

void MessengerLuaHelper::AddListenerOnce(const std::string& type, int32_t numArgs, const ScriptFunction& f) {
  if (numArgs < 0 || numArgs > 3) return;
  // Passing `type` as `once` makes the listener remove itself. As nothing is added to `listeners`,
  // there is no check for duplicates here.
  Subscribe(type, MakeBridge(numArgs, f, type));
}

void MessengerLuaHelper::RemoveListener(const std::string& type, const ScriptFunction& f) {
  const ListenerContext* const context = GetListenerContext(type, f);
  if (!context) {
    engine::Log::Warning("Removing listener not registered! event={0}, lua stack:{1}", type, CallStack());
    return;
  }
  // Remove the listener from `listeners` before the Messenger: the Messenger may throw.
  const Bridge bridge = context->callback;
  // From here on only the copy in `bridge` may be used: `erase` invalidates `context`, which
  // points into this vector.
  std::vector<ListenerContext>& contexts = listeners[type];
  // The difference of the pointers is the index: for the third listener it is 2.
  contexts.erase(contexts.begin() + (context - contexts.data()));
  if (contexts.empty()) listeners.erase(type);
  std::visit([&](const auto& callback) { Messenger::RemoveListener(MessageOf(type, callback), callback); },
             bridge);
}

void MessengerLuaHelper::RemoveListenersByReceiver(const ScriptTable& o) {
  // Collects copies first, because `RemoveListener` erases from `listeners` and would invalidate
  // the iterators of these loops.
  std::vector<std::pair<std::string, ScriptFunction>> found;
  for (const auto& [type, contexts] : listeners) {
    for (const ListenerContext& context : contexts) {
      // Listeners added without a script object have an empty `obj` and must not match, even if
      // `o` is empty as well.
      if (context.obj.GetBody() && context.obj == o) found.emplace_back(type, context.function);
    }
  }
  for (const auto& [type, function] : found) RemoveListener(type, function);
}

bool MessengerLuaHelper::AddListenerContext(const std::string& type, ListenerContext context) {
  if (GetListenerContext(type, context.function)) {
    engine::Log::Error("Duplicated listener for event: {0}, callstack: {1}", type, CallStack());
    return false;
  }
  // Call `Subscribe` first: if it throws, the listener must not be in the list.
  Subscribe(type, context.callback);
  listeners[type].push_back(std::move(context));
  return true;
}

// The returned pointer leads into the event's vector, so it is valid only until that list changes.
// Returns null if the function doesn't listen to the event.
const MessengerLuaHelper::ListenerContext* MessengerLuaHelper::GetListenerContext(const std::string& type,
                                                                                  const ScriptFunction& f) {
  // Uses `find` because `operator[]` would add an empty list for an unknown event.
  const auto contexts = listeners.find(type);
  if (contexts == listeners.end()) return nullptr;
  const auto found = std::ranges::find(contexts->second, f, &ListenerContext::function);
  return found == contexts->second.end() ? nullptr : &*found;
}

}  // namespace script_bridge
