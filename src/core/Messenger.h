// The process-wide event bus: events with up to four arguments, for parts that don't call each other. Scripts
// and C++ code share the events, so listeners are stored untyped. Main thread only. Components listen with
// Listen(MessengerEvents::ON_STAGE_START, &Door::OnStart).
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/TypeBuilder.h"

namespace core {

// Name of an event with the types of its arguments. core/MessengerEvents.h declares them. For a name that is
// only known at run time, such as one set by designers, write Message<>{eventName}.
template <class... A>
struct Message {
  static_assert(sizeof...(A) <= 4);
  std::string_view name;
};

// The message that a listener with these parameters can receive: exactly these types, by value or reference.
template <class... A>
using MessageFor = Message<std::remove_cvref_t<A>...>;

// A listener with up to four arguments. Two are equal for the same function and receiver.
template <class... A>
using Callback = engine::Delegate<void(A...)>;

class Messenger {
 public:
  class ListenerException : public std::runtime_error {
   public:
    using std::runtime_error::runtime_error;
  };
  class BroadcastException : public std::runtime_error {
   public:
    using std::runtime_error::runtime_error;
  };

  template <class... A>
  static void AddListener(const MessageFor<A...>& message, const Callback<A...>& handler) {
    Add(message.name, std::make_shared<TypedListener<A...>>(handler));
  }
  // Removes the last listener that is equal to `handler`.
  template <class... A>
  static void RemoveListener(const MessageFor<A...>& message, const Callback<A...>& handler) {
    Remove(message.name, TypedListener<A...>(handler));
  }
  template <class... A>
  static bool HasListener(const MessageFor<A...>& message, const Callback<A...>& handler) {
    return Has(message.name, TypedListener<A...>(handler));
  }

  // Calls the listeners in the order in which they were added. Listeners added or removed meanwhile count
  // from the next broadcast on. An exception ends the broadcast and is thrown to the caller, unless `onError`
  // is set.
  template <class... P>
  static void Broadcast(const Message<P...>& message, const std::type_identity_t<P>&... arguments) {
    const Event* event = LookUp(message.name);
    if (!event) return;
    const engine::Value values[] = {engine::Value::Of(arguments)..., engine::Value()};
    Call(message.name, *event, {values, sizeof...(P)}, false);
  }
  // For scripts, whose numbers are all doubles: converts them to the listeners' types.
  static void BroadcastFromScript(std::string_view eventType, std::span<const engine::Value> arguments);

  // Set while the battle runs: exceptions are passed here and the other listeners are still called, as a
  // listener may fail on one device only.
  static inline void (*onError)(std::string_view eventType, const std::exception& error) = nullptr;

  // Cleanup deletes all events except permanent ones.
  static void MarkAsPermanent(std::string_view eventType);
  static void Cleanup();
  static void PrintEventTable();

 private:
  struct Listener {
    virtual ~Listener() = default;
    // False if the receiver was destroyed.
    virtual bool Call(std::span<const engine::Value> arguments, bool fromScript) const = 0;
    virtual bool Same(const Listener& other) const = 0;
    virtual bool Alive() const = 0;
    size_t count = 0;
  };
  // Never changed after creation, as a broadcast may be using it.
  using Listeners = std::vector<std::shared_ptr<const Listener>>;
  struct Event {
    std::shared_ptr<const Listeners> chain;
  };

  // Passes an event's untyped arguments to a listener with typed parameters. A value must have exactly the
  // parameter's type; an object may have a derived one.
  template <class... A>
  struct TypedListener final : Listener {
    explicit TypedListener(Callback<A...> callback) : handler(std::move(callback)) { count = sizeof...(A); }
    bool Call(std::span<const engine::Value> arguments, bool fromScript) const override {
      if (!handler) return false;
      [&]<size_t... I>(std::index_sequence<I...>) {
        handler(Argument<std::remove_cvref_t<A>>(arguments[I], fromScript)...);
      }
      (std::index_sequence_for<A...>());
      return true;
    }
    bool Same(const Listener& other) const override {
      const auto* same = dynamic_cast<const TypedListener*>(&other);
      return same && same->handler == handler;
    }
    bool Alive() const override { return static_cast<bool>(handler); }
    Callback<A...> handler;
  };
  template <class T>
  static decltype(auto) Argument(const engine::Value& value, [[maybe_unused]] bool fromScript) {
    if constexpr (std::is_same_v<T, std::string>) {
      // A missing text becomes an empty one.
      return value.IsNone() ? std::string() : value.As<std::string>();
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
      return fromScript && value.IsNumber() ? value.To<T>() : value.As<T>();
    } else {
      return value.As<T>();
    }
  }

  static const Event* LookUp(std::string_view eventType);
  // Removes listeners whose receivers were destroyed, then returns the event; null without listeners.
  static const Event* Find(std::string_view eventType);
  static bool Has(std::string_view eventType, const Listener& listener);
  static void Add(std::string_view eventType, std::shared_ptr<const Listener> listener);
  static void Remove(std::string_view eventType, const Listener& listener);
  static void Call(std::string_view eventType, const Event& event, std::span<const engine::Value> arguments,
                   bool fromScript);
  struct Table;
  static Table& GetTable();
};

}  // namespace core

// Implements Component::Listen.
namespace engine {

template <class... A>
void Subscribe(const core::MessageFor<A...>& message, const Delegate<void(A...)>& listener) {
  if (!core::Messenger::HasListener(message, listener)) core::Messenger::AddListener(message, listener);
}
template <class... A>
void Unsubscribe(const core::MessageFor<A...>& message, const Delegate<void(A...)>& listener) {
  if (core::Messenger::HasListener(message, listener)) core::Messenger::RemoveListener(message, listener);
}

}  // namespace engine
