// How registered types appear in scripts, and how their members are called.
#include "engine/Results.h"
#include "engine/lua/Runtime.h"

namespace engine::script {
namespace {

bool IsOperator(std::string_view name) {
  return name.starts_with("__");
}

Parameter SelfOf(const Type& type) {
  return {ParameterKind::Instance, &type};
}

void AddCandidate(Runtime& runtime, Members& members, const std::string& name, const std::string& fullName,
                  Candidate candidate) {
  // CallChosen reads each parameter into a slot of the frame, so a longer list is refused at
  // binding rather than at a call.
  if (candidate.parameters.size() > Frame::kMostArguments)
    throw std::logic_error(Format("{0} has too many parameters for scripts", fullName));
  // An existing entry is kept: overloads, also those of bases, join its candidates, and its full
  // name stays that of the first.
  Member& member = members.try_emplace(name, Member{&runtime, fullName, {}}).first->second;
  member.candidates.push_back(std::move(candidate));
}

// Adds the members of `type`, then those of its bases. A property hides properties of the same name in
// farther bases; methods of the same name become overloads.
void CollectMembers(Runtime& runtime, Class& into, const Type& type) {
  const auto full = [&](const std::string& name) { return Format("{0}.{1}", type.GetName(), name); };
  const auto parameters = [&](const Method& method) {
    std::vector<Parameter> all(method.parameters.begin(), method.parameters.end());
    // The object counts as first parameter, so Choose scores it like the rest. For an object of a
    // derived type, its own method gets 6 for it and the same method of a base 5, so the derived
    // one wins.
    if (!method.isStatic) all.insert(all.begin(), SelfOf(type));
    return all;
  };
  for (const Method& method : type.GetMethods()) {
    Members& members = IsOperator(method.name) ? into.operators
                       : method.isStatic       ? into.statics
                                               : into.methods;
    AddCandidate(runtime, members, method.name, full(method.name), {&method, 0, parameters(method)});
    // Scripts may call static methods on an instance: skip that argument.
    if (&members == &into.statics)
      AddCandidate(runtime, into.methods, method.name, full(method.name),
                   {&method, 1, {method.parameters.begin(), method.parameters.end()}});
  }
  for (const Property& property : type.GetProperties()) {
    Members& getters = property.isStatic ? into.staticGetters : into.getters;
    Members& setters = property.isStatic ? into.staticSetters : into.setters;
    // The type itself comes before its bases, so the nearest property is already there. Skipping
    // the rest also drops the base's setter: a read-only property hides a writable one.
    if (getters.contains(property.name)) continue;
    // Static properties are called with the class as first argument.
    const int skip = property.isStatic ? 1 : 0;
    AddCandidate(runtime, getters, property.name, full(property.name),
                 {&property.get, skip,
                  property.isStatic ? std::vector<Parameter>{} : std::vector{SelfOf(type)}, true});
    if (!property.set.invoke) continue;
    // The check above leaves each setter with one candidate, which Choose returns without scoring,
    // so the value's parameter needs no type here.
    std::vector<Parameter> taken{Parameter{}};
    if (!property.isStatic) taken.insert(taken.begin(), SelfOf(type));
    AddCandidate(runtime, setters, property.name, full(property.name),
                 {&property.set, skip, std::move(taken)});
  }
  for (const Type* base : type.GetBases()) CollectMembers(runtime, into, *base);
}

// How well an argument suits a parameter; 0 means not at all.
int Suit(lua_State* l, int index, const Parameter& parameter) {
  constexpr int kExact = 6, kNear = 5, kFar = 2, kConvertible = 1;
  const int kind = lua_type(l, index);
  const Box* box = Box::At(l, index);
  const bool isScalar = kind == LUA_TNUMBER || kind == LUA_TSTRING || kind == LUA_TBOOLEAN;
  // Nil and missing arguments rule out no overload; they leave the choice to the other arguments.
  if (kind == LUA_TNONE || kind == LUA_TNIL) return kFar;
  switch (parameter.kind) {
    case ParameterKind::Any:
      return kFar;
    case ParameterKind::Boolean:
      return kind == LUA_TBOOLEAN ? kExact : isScalar ? kConvertible : 0;
    case ParameterKind::Number: {
      const auto& native = parameter.type->GetNative();
      const bool whole = native.scalar != Type::Scalar::Single && native.scalar != Type::Scalar::Double;
      if (kind == LUA_TNUMBER) {
        // A fraction must not be lost to an overload for integers.
        const double number = lua_tonumber(l, index);
        // For 3.0 an integer parameter gets 6 and a floating one 5; for 3.5 they get 2 and 6.
        if (number == RoundHalfEven(number)) return whole ? kExact : kNear;
        return whole ? kFar : kExact;
      }
      if (isScalar) return kConvertible;
      if (kind != kForeignData) return 0;
      // A script's 64-bit integers arrive as foreign data, so 8-byte integers suit them best.
      return whole && native.size == 8 ? kExact : kNear;
    }
    case ParameterKind::Text:
      return kind == LUA_TSTRING ? kExact : isScalar ? kConvertible : 0;
    case ParameterKind::Table:
      if (kind == LUA_TTABLE) return kExact;
      // No refusal yet: an object of the program may still hold the wanted type, which the check
      // after the switch finds.
      break;
    case ParameterKind::Function:
      if (kind == LUA_TFUNCTION) return kExact;
      break;
    case ParameterKind::Instance:
      break;
  }
  if (!box || !parameter.type) return 0;
  const Type* type = box->value.GetType();
  return type == parameter.type ? kExact : type->Is(*parameter.type) ? kNear : 0;
}

// The overload that suits the arguments best. Each argument must suit its parameter. Among these overloads
// the closest number of parameters wins, then the best-suited types.
const Candidate& Choose(lua_State* l, const Member& member, int given) {
  // A lone candidate is taken unchecked, so that a wrong argument is reported by its conversion
  // and not as a missing overload.
  if (member.candidates.size() == 1) return member.candidates.front();
  const Candidate* best = nullptr;
  int bestScore = 0;
  for (const Candidate& candidate : member.candidates) {
    const int taken = static_cast<int>(candidate.parameters.size());
    // Each argument too many or too few costs 1000, while a type adds at most 6. With two
    // arguments, f(a) reaches at most 999006 and f(a, b) at least 1000002, unless an argument
    // doesn't suit at all.
    int score = 1'000'000 - 1'000 * std::abs(given - candidate.skip - taken);
    for (int i = 0; i < taken && score > 0; ++i) {
      const int suit = Suit(l, candidate.skip + i + 1, candidate.parameters[static_cast<size_t>(i)]);
      score = suit == 0 ? 0 : score + suit;
    }
    if (score > bestScore) {
      best = &candidate;
      bestScore = score;
    }
  }
  if (!best) {
    std::string kinds;
    for (int i = 1; i <= given; ++i) {
      const Box* const box = Box::At(l, i);
      const Type* const type = box ? box->value.GetType() : nullptr;
      kinds += Format("{0}{1}", i > 1 ? ", " : "", type ? type->GetName() : luaL_typename(l, i));
    }
    throw std::invalid_argument(Format("no overload takes ({0})", kinds));
  }
  return *best;
}

// Runs `call`. If that throws an error about an argument, adds the argument's number.
template <class Call>
auto NameArgument(std::span<const Value> arguments, Call&& call) {
  try {
    return call();
  } catch (const MismatchError& error) {
    for (size_t i = 0; i < arguments.size(); ++i) {
      // Found by address, so only an error about an element of this very span gets a number. As
      // CallChosen cuts the object off for methods, argument 1 is the first one after it.
      if (&arguments[i] == error.value)
        throw ConversionError(Format("argument {0}: {1}", i + 1, error.what()));
    }
    throw;
  }
}

// Only std::exception may reach the script runtime, so other errors are converted.
Value Invoke(const Method& method, void* self, std::span<const Value> arguments) {
  try {
    return method.Call(self, arguments);
  } catch (const std::exception&) {
    throw;
  } catch (...) {
    throw std::runtime_error("unknown error");
  }
}

int PushAll(Runtime& runtime, lua_State* l, std::span<const Value> results) {
  // LUA_MINSTACK on top leaves Push its usual room while it converts the last value.
  if (!lua_checkstack(l, static_cast<int>(results.size()) + LUA_MINSTACK))
    throw std::length_error("too many results");
  for (const Value& result : results) runtime.Push(l, result);
  return static_cast<int>(results.size());
}

// Calls the overload that Choose picks and leaves its results on the stack. Arguments and result
// live in the frame instead of in locals, so that Run can clear them when a Lua error jumps out of
// here past the PopFrame calls of Guard.
int CallChosen(Runtime& runtime, lua_State* l, Frame& frame, const Member* member) {
  const Candidate& chosen = Choose(l, *member, lua_gettop(l));
  const Method& method = *chosen.method;
  const size_t count = chosen.parameters.size();
  // Set before reading, so that PopFrame also clears the arguments when a later one fails to
  // convert.
  frame.used = count;
  for (size_t i = 0; i < count; ++i)
    runtime.Read(l, chosen.skip + static_cast<int>(i) + 1, frame.arguments[i], true);

  std::span<const Value> arguments(frame.arguments.data(), count);
  void* self = nullptr;
  if (!method.isStatic) {
    const Value& object = arguments[0];
    const Type& owner = *chosen.parameters[0].type;
    self = object.Find(owner);
    if (!self) {
      // Find fails for a destroyed object as for one of the wrong type; the script gets a
      // different error for each.
      if (object.IsGone()) throw GoneReference("the object was destroyed");
      ThrowMismatch(object, owner);
    }
    // A getter gets the object as its argument as well; methods and setters get it only as self.
    if (!chosen.isGetter) arguments = arguments.subspan(1);
  }
  frame.result = NameArgument(arguments, [&] { return Invoke(method, self, arguments); });
  if (const auto* const results = frame.result.Find<Results>()) return PushAll(runtime, l, results->items);
  runtime.Push(l, frame.result);
  return 1;
}

// A function of the program that a script holds.
int CallHeldFunction(Runtime& runtime, lua_State* l, Frame& frame) {
  // `__call` passes the called object first, so the arguments start at stack index 2.
  const int count = lua_gettop(l) - 1;
  const Box* box = Box::At(l, 1);
  const auto* function = box ? box->value.Find<ScriptFunction>() : nullptr;
  if (!function) throw std::invalid_argument("no function of the program");
  if (count > static_cast<int>(Frame::kMostArguments)) throw std::invalid_argument("too many arguments");
  frame.used = static_cast<size_t>(count);
  for (size_t i = 0; i < frame.used; ++i) runtime.Read(l, static_cast<int>(i) + 2, frame.arguments[i], true);
  const std::span<const Value> arguments(frame.arguments.data(), frame.used);
  frame.results = NameArgument(arguments, [&] { return (*function)(arguments); });
  return PushAll(runtime, l, frame.results);
}

}  // namespace

int Runtime::CallMember(lua_State* l) {
  const auto* member = static_cast<const Member*>(lua_touserdata(l, lua_upvalueindex(1)));
  const int results = member->runtime->Guard(l, member, CallChosen);
  // The error is raised only here, after Guard has returned: lua_error doesn't come back, so
  // nothing with a destructor may be alive.
  return results < 0 ? lua_error(l) : results;
}

void Runtime::PushMembers(lua_State* l, const Members& members) const {
  lua_createtable(l, 0, static_cast<int>(members.size()));
  for (const auto& [name, member] : members) {
    // The closure keeps this address, so an entry must stay in place as long as scripts can call
    // it.
    lua_pushlightuserdata(l, const_cast<Member*>(&member));
    lua_pushcclosure(l, CallMember, 1);
    lua_setfield(l, -2, name.c_str());
  }
}

void Runtime::BindTypes(lua_State* l) {
  const auto types = Registry::All();
  if (classes_.size() == types.size()) return;
  while (classes_.size() < types.size()) {
    const Type& type = *types[classes_.size()];
    // Each class has its own allocation, since the closures point to its members and classes_
    // moves its elements when it grows. Its index is the type's ID, which GetClass relies on, so
    // types are added in registry order.
    Class& built = *classes_.emplace_back(std::make_unique<Class>());
    CollectMembers(*this, built, type);
    for (const Method& constructor : type.GetConstructors()) {
      // The skipped argument is the class itself, which Lua passes first when a script calls it.
      AddCandidate(*this, built.constructors, "new", type.GetName(),
                   {&constructor, 1, {constructor.parameters.begin(), constructor.parameters.end()}});
    }
    BuildMetatables(l, built, type.GetName().c_str(), &type == &TypeOf<ScriptFunction>());
    PublishClass(l, built, type);
  }
  // The new classes may belong to the opened namespace, so they too become globals now.
  OpenNamespace(l);
}

void Runtime::OpenNamespace(lua_State* l) const {
  PushHelper(l, "open");
  lua_pushstring(l, openNamespace.c_str());
  lua_call(l, 1, 0);
}

void Runtime::BuildMetatables(lua_State* l, Class& built, const char* name, bool callable) {
  const int top = lua_gettop(l);
  PushMembers(l, built.methods);
  PushMembers(l, built.getters);
  PushMembers(l, built.setters);
  PushMembers(l, built.operators);
  if (callable) {
    // Give Lua functions these operators too: f + g is a function that calls both.
    lua_pushcfunction(l, CallMember);
    // A metatable set on one function holds for all functions of the state, so any function serves
    // here.
    lua_pushvalue(l, -2);
    lua_setmetatable(l, -2);
    lua_pop(l, 1);
    PushFunction<CallHeldFunction>(l);
    lua_setfield(l, -2, "__call");
  }
  for (const bool finalized : {false, true}) {
    PushHelper(l, "metatable");
    lua_pushstring(l, name);
    for (int i = 1; i <= 4; ++i) lua_pushvalue(l, top + i);
    lua_pushboolean(l, finalized);
    lua_call(l, 6, 1);
    (finalized ? built.metatable : built.plainMetatable) = Keep(l);
  }
  lua_settop(l, top);
}

void Runtime::PublishClass(lua_State* l, const Class& built, const Type& type) {
  PushHelper(l, "publish");
  lua_pushstring(l, type.GetName().c_str());
  PushMembers(l, built.statics);
  for (const EnumName& entry : type.GetEnumNames()) {
    lua_pushnumber(l, static_cast<double>(entry.value));
    lua_setfield(l, -2, entry.name.c_str());
  }
  PushMembers(l, built.staticGetters);
  PushMembers(l, built.staticSetters);
  PushMembers(l, built.constructors);
  // Nil for a type without constructors, whose class then can't be called. Removing the table
  // leaves the five arguments of publish.
  lua_getfield(l, -1, "new");
  lua_remove(l, -2);
  lua_call(l, 5, 0);
}

const Class& Runtime::GetClass(lua_State* l, const Type& type) {
  if (type.IsRegistered()) {
    if (type.GetID() >= classes_.size()) BindTypes(l);
    return *classes_[type.GetID()];
  }
  // Unregistered types share one class without members, built at first need.
  if (unregistered_.metatable == 0) BuildMetatables(l, unregistered_, type.GetName().c_str(), false);
  return unregistered_;
}

}  // namespace engine::script
