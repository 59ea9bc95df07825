// A callable value that knows whether it calls the same function on the same receiver as another,
// and an event: an ordered list of them that may change while it is being raised.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

namespace engine {

template <class Signature>
class Delegate;

template <class R, class... A>
class Delegate<R(A...)> {
 public:
  // What a delegate calls. Other kinds (a script function, a handle to an engine object) derive from this.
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
  // A closure without captures is its function.
  template <class F>
  requires(std::is_class_v<F> && !std::is_same_v<F, Delegate> && std::is_convertible_v<F, R (*)(A...)>)
      Delegate(F closure)
      : Delegate(static_cast<R (*)(A...)>(closure)) {}
  // Any other closure is equal only to copies of this delegate.
  template <class F>
  requires(!std::is_same_v<std::remove_cvref_t<F>, Delegate> && !std::is_convertible_v<F, R (*)(A...)> &&
           std::is_invocable_r_v<R, const std::decay_t<F>&, A...>) Delegate(F&& closure)
      : target_(std::make_shared<const Closure<std::decay_t<F>>>(std::forward<F>(closure))) {}
  // A member function on a receiver that outlives the delegate.
  template <class Receiver, class Method>
  requires std::is_member_function_pointer_v<Method> Delegate(Receiver* receiver, Method method)
      : target_(std::make_shared<const Member<Receiver, Method>>(receiver, method)) {}

  explicit operator bool() const { return target_ && target_->Alive(); }
  // Calling an empty one throws.
  R operator()(A... args) const {
    if (!target_) throw std::bad_function_call();
    return target_->Call(std::forward<A>(args)...);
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
  template <class Receiver, class Method>
  struct Member final : Target {
    Member(Receiver* r, Method m) : receiver(r), method(m) {}
    R Call(A... args) const override { return (receiver->*method)(std::forward<A>(args)...); }
    bool Same(const Target& other) const override {
      const auto& same = static_cast<const Member&>(other);
      return receiver == same.receiver && method == same.method;
    }
    Receiver* receiver;
    Method method;
  };

  std::shared_ptr<const Target> target_;
};

// Listeners in the order they were added. A change during a call shows from the next call on.
template <class... A>
class Event {
 public:
  using Listener = Delegate<void(A...)>;

  void Add(Listener listener) {
    Own();
    listeners_->push_back(std::move(listener));
  }
  // Takes out the last one that equals `listener`.
  bool Remove(const Listener& listener) {
    for (size_t i = Size(); i-- > 0;) {
      if ((*listeners_)[i] == listener) {
        Own();
        listeners_->erase(listeners_->begin() + static_cast<std::ptrdiff_t>(i));
        return true;
      }
    }
    return false;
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
    } else if (listeners_.use_count() > 1) {
      listeners_ = std::make_shared<std::vector<Listener>>(*listeners_);
    }
  }
  std::shared_ptr<std::vector<Listener>> listeners_;
};

}  // namespace engine
