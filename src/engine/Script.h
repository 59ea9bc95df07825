// References to tables and functions of scripts. The script runtime implements their `Body` classes, so code
// that only reads tables builds without the runtime. Use them on the main thread; copies may be destroyed on
// any thread.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Value;

// An error raised by a script, with message and traceback.
class ScriptError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// A reference to a script table: copies mean the same table. It reads as not set once the runtime has closed.
class ScriptTable {
 public:
  class Body {
   public:
    virtual ~Body() = default;
    virtual Value Get(std::string_view key) const = 0;
    virtual Value Get(int64_t index) const = 0;
    virtual void Set(std::string_view key, const Value& value) = 0;
    virtual void Set(int64_t index, const Value& value) = 0;
    // Length of the array part, without metamethods.
    virtual int64_t Length() const = 0;
    // Calls `visit` for the pairs present at the call, in the runtime's order, until it returns false.
    virtual void ForEach(const std::function<bool(const Value& key, const Value& value)>& visit) const = 0;
    virtual bool Same(const Body& other) const = 0;
    virtual bool Alive() const { return true; }
  };

  ScriptTable() = default;
  explicit ScriptTable(std::shared_ptr<Body> body) : body_(std::move(body)) {}
  explicit operator bool() const { return body_ && body_->Alive(); }
  Body* operator->() const;
  bool operator==(const ScriptTable& other) const {
    return body_ == other.body_ || (body_ && other.body_ && body_->Same(*other.body_));
  }
  const std::shared_ptr<Body>& GetBody() const { return body_; }

 private:
  std::shared_ptr<Body> body_;
};

// A reference to a script function, or to a function of the program that scripts may call.
class ScriptFunction {
 public:
  class Body {
   public:
    virtual ~Body() = default;
    virtual std::vector<Value> Call(std::span<const Value> arguments) const = 0;
    virtual Value CallOne(std::span<const Value> arguments) const;
    // False once the runtime has closed or the reference was released.
    virtual bool Alive() const = 0;
    virtual bool Same(const Body& other) const = 0;
    // Position in the source, as "ui/View.lua:12:"; empty for functions of the program.
    virtual std::string Place() const;
  };

  ScriptFunction() = default;
  explicit ScriptFunction(std::shared_ptr<Body> body) : body_(std::move(body)) {}
  explicit operator bool() const { return body_ && body_->Alive(); }
  // Throws ScriptError for an error of the script, and when no function is set.
  std::vector<Value> operator()(std::span<const Value> arguments) const;
  // Calls the function and returns its first result, or none.
  Value CallOne(std::span<const Value> arguments) const;
  bool operator==(const ScriptFunction& other) const {
    return body_ == other.body_ || (body_ && other.body_ && body_->Same(*other.body_));
  }
  const std::shared_ptr<Body>& GetBody() const { return body_; }

 private:
  std::shared_ptr<Body> body_;
};

// Throws ScriptError: `function` returned something that the program can't use.
[[noreturn]] void ThrowWrongAnswer(const ScriptFunction& function, const std::exception& error);

// A callable calls its functions in order and returns the results of the last. `self`, when set, is passed as
// first argument. Scripts join callables with +. Functions whose receiver is gone are skipped.
ScriptFunction MakeCallable(const ScriptFunction& function, const ScriptTable& self = {});
ScriptFunction JoinCallables(const ScriptFunction& first, const ScriptFunction& second);
// `from` without the last of its functions that equals `removed`. Scripts write `from - removed`.
ScriptFunction RemoveCallable(const ScriptFunction& from, const ScriptFunction& removed);

}  // namespace engine
