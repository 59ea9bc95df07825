/*
 * Guards the use of script references and builds callables, which are lists of functions that act
 * as one. Using a reference that is not set, or no longer alive, throws ScriptError before the
 * body is touched. Joining and removing work on lists of parts: Append unpacks a callable into its
 * parts, the lists are changed, and Join wraps the outcome in a new callable, so existing
 * callables never change.
 */
#include "engine/Script.h"

#include <algorithm>

#include "engine/Value.h"
#include "engine/base/Format.h"

namespace engine {

ScriptTable::Body* ScriptTable::operator->() const {
  if (!*this) throw ScriptError("A script table was used that is not set");
  return body_.get();
}

Value ScriptFunction::Body::CallOne(std::span<const Value> arguments) const {
  std::vector<Value> results = Call(arguments);
  return results.empty() ? Value() : std::move(results.front());
}

std::string ScriptFunction::Body::Place() const {
  return {};
}

// `function` must have a body, as its place in the source opens the message.
void ThrowWrongAnswer(const ScriptFunction& function, const std::exception& error) {
  throw ScriptError(Format("{0} the answer can't be used: {1}", function.GetBody()->Place(), error.what()));
}

std::vector<Value> ScriptFunction::operator()(std::span<const Value> arguments) const {
  if (!*this) throw ScriptError("A script function was called that is not set");
  return body_->Call(arguments);
}

Value ScriptFunction::CallOne(std::span<const Value> arguments) const {
  if (!*this) throw ScriptError("A script function was called that is not set");
  return body_->CallOne(arguments);
}

namespace {

struct BoundFunction {
  ScriptFunction function;
  ScriptTable self;
  // Both members must match, so one function bound to two different tables makes two different
  // parts.
  bool operator==(const BoundFunction&) const = default;
};

class Callable final : public ScriptFunction::Body {
 public:
  explicit Callable(std::vector<BoundFunction> parts) : parts_(std::move(parts)) {}

  std::vector<Value> Call(std::span<const Value> arguments) const override {
    // Each call replaces the results, so a last part that returns nothing leaves them empty even
    // if earlier ones returned values. An error thrown by a part keeps the later ones from
    // running.
    std::vector<Value> results;
    for (const BoundFunction& part : parts_) {
      if (!part.function) continue;
      if (!part.self.GetBody()) {
        results = part.function(arguments);
        continue;
      }
      // With self `t`, the arguments (1, 2) arrive as (t, 1, 2).
      std::vector<Value> withSelf{Value::Keep(part.self)};
      withSelf.insert(withSelf.end(), arguments.begin(), arguments.end());
      results = part.function(withSelf);
    }
    return results;
  }
  bool Alive() const override {
    // One living function is enough, as Call skips the others.
    return std::ranges::any_of(parts_,
                               [](const BoundFunction& part) { return static_cast<bool>(part.function); });
  }
  bool Same(const ScriptFunction::Body& other) const override {
    const auto* same = dynamic_cast<const Callable*>(&other);
    return same && parts_ == same->parts_;
  }
  // Needs at least one part, and a body in each; MakeCallable, Append and Join see to that.
  std::string Place() const override { return parts_.back().function.GetBody()->Place(); }
  const std::vector<BoundFunction>& GetParts() const { return parts_; }

 private:
  std::vector<BoundFunction> parts_;
};

// Adds nothing for a function without a body, so joining it with another leaves just the other's
// parts.
void Append(std::vector<BoundFunction>& parts, const ScriptFunction& function) {
  if (const auto* callable = dynamic_cast<const Callable*>(function.GetBody().get())) {
    parts.insert(parts.end(), callable->GetParts().begin(), callable->GetParts().end());
  } else if (function.GetBody()) {
    parts.push_back({function, {}});
  }
}

ScriptFunction Join(std::vector<BoundFunction> parts) {
  if (parts.empty()) return {};
  return ScriptFunction(std::make_shared<Callable>(std::move(parts)));
}

}  // namespace

ScriptFunction MakeCallable(const ScriptFunction& function, const ScriptTable& self) {
  if (!function.GetBody()) return {};
  return ScriptFunction(std::make_shared<Callable>(std::vector<BoundFunction>{{function, self}}));
}

ScriptFunction JoinCallables(const ScriptFunction& first, const ScriptFunction& second) {
  std::vector<BoundFunction> parts;
  Append(parts, first);
  Append(parts, second);
  return Join(std::move(parts));
}

ScriptFunction RemoveCallable(const ScriptFunction& from, const ScriptFunction& removed) {
  std::vector<BoundFunction> parts, ended;
  Append(parts, from);
  Append(ended, removed);
  // Finds the last place where all removed parts stand next to each other in the same order. From
  // a, b, a, removing a leaves a, b; from a, b, c, removing a + c changes nothing.
  const auto found = std::ranges::find_end(parts, ended);
  if (ended.empty() || found.empty()) return from;
  parts.erase(found.begin(), found.end());
  // Removing the last part gives a function that is not set, not an empty callable.
  return Join(std::move(parts));
}

}  // namespace engine
