// The process-wide event bus: events with no to four arguments, for parts that do not call each other.
// Listeners with arguments are stored untyped, so scripts and game code share events. Main thread only.
// Components listen by Listen(MessengerEvents::ON_STAGE_START, &Door::OnStart).
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/TypeBuilder.h"

namespace core {

// An event's name with the types of its arguments. core/MessengerEvents.h declares them; where the name comes
// at run time, as from a designer, one is made on the spot: Message<>{eventName}.
template <class... A>
struct Message {
  static_assert(sizeof...(A) <= 4);
  std::string_view name;
};

// What a listener with these parameters can hear: exactly its types, by value or by reference.
template <class... A>
using MessageFor = Message<std::remove_cvref_t<A>...>;

// A listener of no to four arguments; equal for the same function on the same receiver.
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
  // Takes out the last listener equal to the handler.
  template <class... A>
  static void RemoveListener(const MessageFor<A...>& message, const Callback<A...>& handler) {
    Remove(message.name, TypedListener<A...>(handler));
  }
  template <class... A>
  static bool HasListener(const MessageFor<A...>& message, const Callback<A...>& handler) {
    return Has(message.name, TypedListener<A...>(handler));
  }

  // Calls the listeners in the order they were added; a change during a broadcast shows from the next one.
  // An error of a listener ends the broadcast and reaches the caller, unless `onError` is set.
  template <class... P>
  static void Broadcast(const Message<P...>& message, const std::type_identity_t<P>&... arguments) {
    const Event* event = LookUp(message.name);
    if (!event) return;
    const engine::Value values[] = {engine::Value::Of(arguments)..., engine::Value()};
    Call(message.name, *event, {values, sizeof...(P)}, false);
  }
  // For scripts: their numbers, which are all doubles, become the numbers that the listeners take.
  static void BroadcastFromScript(std::string_view eventType, std::span<const engine::Value> arguments);

  // While the battle steps, errors go here and all others still hear the event: a listener may fail on one
  // device alone.
  static inline void (*onError)(std::string_view eventType, const std::exception& error) = nullptr;

  // Cleanup deletes all events but the permanent ones.
  static void MarkAsPermanent(std::string_view eventType);
  static void Cleanup();
  static void PrintEventTable();

 private:
  struct Listener {
    virtual ~Listener() = default;
    // False when it is gone.
    virtual bool Call(std::span<const engine::Value> arguments, bool fromScript) const = 0;
    virtual bool Same(const Listener& other) const = 0;
    virtual bool Alive() const = 0;
    size_t count = 0;
  };
  // Immutable once it may be in use by a broadcast.
  using Chain = std::vector<std::shared_ptr<const Listener>>;
  struct Event {
    std::shared_ptr<const Chain> chain;
  };

  // Converts the untyped arguments back: a value must hold exactly its type, an object may be of a derived
  // one.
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
      // An absent text is an empty one.
      return value.IsNone() ? std::string() : value.As<std::string>();
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
      return fromScript && value.IsNumber() ? value.To<T>() : value.As<T>();
    } else {
      return value.As<T>();
    }
  }

  static const Event* LookUp(std::string_view eventType);
  // Drops the listeners that are gone before it answers.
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

// For Component::Listen.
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
