// Timed routines: work of a component that spreads over several frames, written as one coroutine.
//
//   Routine Blink(float seconds) {        // arguments by value: they live as long as the routine
//     Show();
//     co_await Seconds(seconds);
//     Hide();
//   }
//   component.StartRoutine(Blink(0.5f), "blink");
//
// Component.h says how they start, stop and end.
//
// A closure or plain struct that owns something (a text, a handle) must get a name before it appears in a
// co_await expression: g++ 12 destroys such temporaries twice.
#pragma once

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

class Component;
struct FrameTime;
struct RoutineRun;

// What a suspended routine waits for; stored in its coroutine frame.
class RoutineWait {
 public:
  // The point of the frame at which `IsOver` is called.
  enum class Moment : uint8_t { Frame, FixedStep, EndOfFrame };

  explicit RoutineWait(Moment moment = Moment::Frame) : moment_(moment) {}
  virtual ~RoutineWait() = default;

  // Called once when the wait begins; true when there is nothing to wait for.
  virtual bool Begin(const FrameTime& /*time*/) { return false; }
  // Called at each later `Moment` of the given kind, until it returns true.
  virtual bool IsOver(const FrameTime& /*time*/) { return true; }

  bool await_ready() const { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> routine) {
    return Suspend(*routine.promise().run);
  }
  void await_resume() const {
    if (error_) std::rethrow_exception(error_);
  }

 private:
  friend class Routines;
  bool Suspend(RoutineRun& run);
  Moment moment_;
  std::exception_ptr error_;  // thrown by `IsOver`; passed on to the routine
};

class NextFrame : public RoutineWait {};
class EndOfFrame : public RoutineWait {
 public:
  EndOfFrame() : RoutineWait(Moment::EndOfFrame) {}
};
class NextFixedStep : public RoutineWait {
 public:
  NextFixedStep() : RoutineWait(Moment::FixedStep) {}
};

// Waits for a time on the scaled clock, at least until the next frame.
class Seconds : public RoutineWait {
 public:
  explicit Seconds(double seconds) : seconds_(seconds) {}
  bool Begin(const FrameTime& time) override;
  bool IsOver(const FrameTime& time) override;

 private:
  double seconds_;
  double end_ = 0;
};

// Waits until a condition is true, which is tested at once and then every frame. The closure may capture the
// routine's variables by reference, as they outlive the wait.
template <std::predicate Condition>
class Until : public RoutineWait {
  static_assert(std::is_trivially_copyable_v<Condition>, "name the condition first and pass std::ref of it");

 public:
  explicit Until(Condition condition) : condition_(std::move(condition)) {}
  bool Begin(const FrameTime&) override { return condition_(); }
  bool IsOver(const FrameTime&) override { return condition_(); }

 private:
  Condition condition_;
};

// A handle to a started routine; may outlive the routine.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool IsRunning() const;
  // A routine that stops itself goes on to its next wait.
  void Stop();

 private:
  friend class Routines;
  explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : run_(std::move(run)) {}
  std::shared_ptr<RoutineRun> run_;
};

// A type with a function `Step` that returns false when there is nothing more to do.
template <class T>
concept Stepper = requires(T& stepper) {
  { stepper.Step() } -> std::same_as<bool>;
};

// Owns a coroutine that was not started yet. A running routine can await it: then it stops when the outer
// routine stops, and its errors are thrown in the outer routine.
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Frame = std::coroutine_handle<promise_type>;

  explicit Routine(Frame frame) : frame_(frame) {}
  Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(frame_, other.frame_);
    return *this;
  }
  ~Routine() {
    if (frame_) frame_.destroy();
  }

 private:
  friend class Routines;

  class Part {
   public:
    explicit Part(Frame frame) : frame_(frame) {}
    bool await_ready() const { return !frame_ || frame_.done(); }
    void await_suspend(Frame caller);
    void await_resume() const;

   private:
    Frame frame_;
  };
  struct Return {
    bool await_ready() const noexcept { return false; }
    void await_suspend(Frame ended) const noexcept;
    void await_resume() const noexcept {}
  };

  Frame frame_;
};

struct Routine::promise_type {
  RoutineRun* run = nullptr;
  Frame caller;
  std::exception_ptr error;

  Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
  std::suspend_always initial_suspend() const noexcept { return {}; }
  Return final_suspend() const noexcept { return {}; }
  void return_void() const {}
  void unhandled_exception() { error = std::current_exception(); }

  template <std::derived_from<RoutineWait> Wait>
  Wait&& await_transform(Wait&& wait) {
    return std::forward<Wait>(wait);
  }
  template <std::derived_from<RoutineWait> Wait>
  Wait& await_transform(Wait& wait) {
    return wait;
  }
  Part await_transform(const Routine& part) { return Part(part.frame_); }
  // Waits until another routine has ended, also by an error or a Stop.
  auto await_transform(const RoutineHandle& other) {
    return Until([&other] { return !other.IsRunning(); });
  }
  // Calls `Step` at once and then every frame until it returns false; `stepper` must last that long.
  template <Stepper T>
  auto await_transform(T&& stepper) {
    return Until([&stepper] { return !stepper.Step(); });
  }
};

// How long a routine lasts.
enum class RoutineLife : uint8_t {
  WhileActive,    // until its component's object is deactivated
  WhileItExists,  // until the component is destroyed; may also start on an inactive object
};

}  // namespace engine
