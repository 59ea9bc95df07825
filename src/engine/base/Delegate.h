// A callable value that knows whether it calls the same function on the same receiver as another,
// and an event: an ordered list of them that may change while it is being raised.
#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

namespace engine {

// How a delegate keeps its receiver. Engine objects are kept by a checked handle; see Ref.h.
template <class T>
struct Receiver {
  T* object;
  T* Get() const { return object; }
  bool operator==(const Receiver&) const = default;
};

template <class Signature>
class Delegate;

template <class R, class... A>
class Delegate<R(A...)> {
 public:
  // The function and receiver that a delegate calls. Other kinds (a script function, a handle to an engine
  // object) derive from this class.
  class Target {
   public:
    virtual ~Target() = default;
    virtual R Call(A... args) const = 0;
    // Whether `other`, of the same class, means the same function and receiver.
    virtual bool Same(const Target& other) const = 0;
    // False once the receiver is gone; such a delegate is skipped and counts as empty.
    virtual bool Alive() const { return true; }
  };

  Delegate() = default;
  Delegate(std::nullptr_t) {}
  explicit Delegate(std::shared_ptr<const Target> target) : target_(std::move(target)) {}
  Delegate(R (*function)(A...)) {
    if (function) target_ = std::make_shared<const Function>(function);
  }
  // A closure without captures is kept as a function, so that two delegates made from it are equal.
  template <class F>
  requires(std::is_class_v<F> && !std::is_same_v<F, Delegate> && std::is_convertible_v<F, R (*)(A...)>)
      Delegate(F closure)
      : Delegate(static_cast<R (*)(A...)>(closure)) {}
  // Any other closure is equal only to copies of this delegate.
  template <class F>
  requires(!std::is_same_v<std::remove_cvref_t<F>, Delegate> && !std::is_convertible_v<F, R (*)(A...)> &&
           std::is_invocable_r_v<R, const std::decay_t<F>&, A...>) Delegate(F&& closure)
      : target_(std::make_shared<const Closure<std::decay_t<F>>>(std::forward<F>(closure))) {}
  // Calls a member function. The receiver must outlive the delegate, unless it is an engine object.
  template <class T, class Method>
  requires std::is_member_function_pointer_v<Method> Delegate(T* receiver, Method method)
      : target_(std::make_shared<const Member<T, Method>>(receiver, method)) {}
  // Calls a closure until `owner` is gone.
  template <class T, class F>
  requires(!std::is_member_function_pointer_v<F> && std::is_invocable_r_v<R, const F&, A...>)
      Delegate(T* owner, F closure)
      : target_(std::make_shared<const Owned<T, F>>(owner, std::move(closure))) {}

  explicit operator bool() const { return target_ && target_->Alive(); }
  // Throws when empty. When the receiver is gone it does nothing, or throws if there is a result to return.
  R operator()(A... args) const {
    // Keep the target alive, as the call may assign another one to this delegate.
    const auto target = target_;
    if (!target) throw std::bad_function_call();
    return target->Call(std::forward<A>(args)...);
  }
  bool operator==(const Delegate& other) const {
    if (target_ == other.target_) return true;
    return target_ && other.target_ && typeid(*target_) == typeid(*other.target_) &&
           target_->Same(*other.target_);
  }
  const std::shared_ptr<const Target>& GetTarget() const { return target_; }

 private:
  struct Function final : Target {
    explicit Function(R (*f)(A...)) : function(f) {}
    R Call(A... args) const override { return function(std::forward<A>(args)...); }
    bool Same(const Target& other) const override {
      return function == static_cast<const Function&>(other).function;
    }
    R (*function)(A...);
  };
  template <class F>
  struct Closure final : Target {
    explicit Closure(F f) : closure(std::move(f)) {}
    R Call(A... args) const override { return closure(std::forward<A>(args)...); }
    bool Same(const Target& other) const override { return this == &other; }
    F closure;
  };
  template <class T, class Method>
  struct Member final : Target {
    Member(T* r, Method m) : receiver{r}, method(m) {}
    R Call(A... args) const override {
      T* const object = receiver.Get();
      if (object) return (object->*method)(std::forward<A>(args)...);
      if constexpr (!std::is_void_v<R>) throw std::bad_function_call();
    }
    bool Same(const Target& other) const override {
      const auto& same = static_cast<const Member&>(other);
      return receiver == same.receiver && method == same.method;
    }
    bool Alive() const override { return receiver.Get() != nullptr; }
    Receiver<T> receiver;
    Method method;
  };
  template <class T, class F>
  struct Owned final : Target {
    Owned(T* o, F f) : owner{o}, closure(std::move(f)) {}
    R Call(A... args) const override {
      if (Alive()) return closure(std::forward<A>(args)...);
      if constexpr (!std::is_void_v<R>) throw std::bad_function_call();
    }
    bool Same(const Target& other) const override { return this == &other; }
    bool Alive() const override { return owner.Get() != nullptr; }
    Receiver<T> owner;
    F closure;
  };

  std::shared_ptr<const Target> target_;
};

// An ordered list of listeners. Changes during a call take effect from the next call on. Listeners whose
// receiver is gone are skipped, and removed with the next change.
template <class... A>
class Event {
 public:
  using Listener = Delegate<void(A...)>;

  void Add(Listener listener) {
    Own();
    listeners_->push_back(std::move(listener));
  }
  // Removes the last listener that equals `listener`.
  bool Remove(const Listener& listener) {
    if (!Has(listener)) return false;
    Own();
    const auto last = std::find(listeners_->rbegin(), listeners_->rend(), listener);
    if (last != listeners_->rend()) listeners_->erase(last.base() - 1);
    return true;
  }
  bool Has(const Listener& listener) const {
    return listeners_ && std::find(listeners_->begin(), listeners_->end(), listener) != listeners_->end();
  }
  void Clear() { listeners_.reset(); }
  size_t Size() const { return listeners_ ? listeners_->size() : 0; }
  bool Empty() const { return Size() == 0; }

  void operator()(A... args) const {
    const auto snapshot = listeners_;
    if (!snapshot) return;
    for (const Listener& listener : *snapshot) {
      if (listener) listener(args...);
    }
  }

 private:
  // A running call holds its own snapshot, so a shared list is copied before it changes.
  void Own() {
    if (!listeners_) {
      listeners_ = std::make_shared<std::vector<Listener>>();
      return;
    }
    if (listeners_.use_count() > 1) listeners_ = std::make_shared<std::vector<Listener>>(*listeners_);
    std::erase_if(*listeners_, [](const Listener& listener) { return !listener; });
  }
  std::shared_ptr<std::vector<Listener>> listeners_;
};

// Called by Component::Listen. To make it accept another type of event, overload these two functions.
template <class... A>
void Subscribe(Event<A...>& event, const Delegate<void(A...)>& listener) {
  if (!event.Has(listener)) event.Add(listener);
}
template <class... A>
void Unsubscribe(Event<A...>& event, const Delegate<void(A...)>& listener) {
  event.Remove(listener);
}

}  // namespace engine
