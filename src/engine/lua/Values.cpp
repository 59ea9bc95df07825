// Conversion of values between program and scripts.
#include "engine/lua/Runtime.h"

#include <cstring>

namespace engine::script {
namespace {

// Only its address counts: PushBox writes it into every Box, and Box::At looks for it there.
constexpr char kMark = 0;

// Base of references to script tables and script functions.
struct Reference {
  Reference(std::shared_ptr<Runtime> r, int s, const void* i) : runtime(std::move(r)), slot(s), identity(i) {}
  Reference(const Reference&) = delete;
  ~Reference() { runtime->Release(slot); }
  // Comparing addresses is enough: while this reference exists, no other table or function can get its
  // address.
  bool operator==(const Reference& other) const {
    return runtime == other.runtime && identity == other.identity;
  }
  void Push(lua_State* l) const { lua_rawgeti(l, LUA_REGISTRYINDEX, slot); }

  // Keeps the Runtime object alive even after Close, so that Release and IsOpen can still be
  // called on it.
  std::shared_ptr<Runtime> runtime;
  int slot;
  const void* identity;
};

// Works on a script's table. Reading and writing run inside of Protect on an empty stack, so the
// table, pushed first, is at index 1.
struct TableBody final : ScriptTable::Body {
  TableBody(std::shared_ptr<Runtime> runtime, int slot, const void* identity)
      : reference(std::move(runtime), slot, identity) {}

  template <class PushKey>
  Value Find(PushKey&& pushKey) const {
    // Declared outside of Protect, because a script's error jumps over destructors inside of it.
    Value found;
    Runtime& runtime = *reference.runtime;
    runtime.Protect([&](lua_State* l) {
      reference.Push(l);
      pushKey(l);
      // Replaces the key at index 2 by the value found. Unlike a raw read it follows `__index`, on
      // which the tables of ScriptBehaviour depend.
      lua_gettable(l, 1);
      runtime.Read(l, 2, found);
    });
    return found;
  }
  template <class PushKey>
  void Store(PushKey&& pushKey, const Value& value) {
    Runtime& runtime = *reference.runtime;
    runtime.Protect([&](lua_State* l) {
      reference.Push(l);
      pushKey(l);
      runtime.Push(l, value);
      lua_settable(l, 1);
    });
  }
  static auto Key(std::string_view key) {
    return [key](lua_State* l) { lua_pushlstring(l, key.data(), key.size()); };
  }
  static auto Key(int64_t index) {
    return [index](lua_State* l) { lua_pushnumber(l, static_cast<double>(index)); };
  }

  Value Get(std::string_view key) const override { return Find(Key(key)); }
  Value Get(int64_t index) const override { return Find(Key(index)); }
  void Set(std::string_view key, const Value& value) override { Store(Key(key), value); }
  void Set(int64_t index, const Value& value) override { Store(Key(index), value); }

  int64_t Length() const override {
    size_t length = 0;
    reference.runtime->Protect([&](lua_State* l) {
      reference.Push(l);
      // The raw length, without `__len`. In a table with holes it may be any index that a nil
      // follows.
      length = lua_objlen(l, 1);
    });
    return static_cast<int64_t>(length);
  }

  // Copies all pairs first and visits them after Protect has returned. So `visit` may throw, and
  // may add keys to the table, which would upset lua_next during the walk.
  void ForEach(const std::function<bool(const Value&, const Value&)>& visit) const override {
    std::vector<std::pair<Value, Value>> pairs;
    Runtime& runtime = *reference.runtime;
    runtime.Protect([&](lua_State* l) {
      reference.Push(l);
      lua_pushnil(l);
      while (lua_next(l, 1)) {
        pairs.emplace_back();
        // Read doesn't turn a numeric key into text in place, which would confuse the next
        // lua_next.
        runtime.Read(l, 2, pairs.back().first);
        runtime.Read(l, 3, pairs.back().second);
        // Drops the value but leaves the key, from which lua_next goes on.
        lua_settop(l, 2);
      }
    });
    for (const auto& [key, value] : pairs) {
      if (!visit(key, value)) return;
    }
  }

  bool Same(const Body& other) const override {
    const auto* same = dynamic_cast<const TableBody*>(&other);
    return same && reference == same->reference;
  }
  bool Alive() const override { return reference.runtime->IsOpen(); }

  Reference reference;
};

struct FunctionBody final : ScriptFunction::Body {
  FunctionBody(std::shared_ptr<Runtime> runtime, int slot, const void* identity)
      : reference(std::move(runtime), slot, identity) {}

  // Calls the referenced function and leaves `wanted` results, or all, on the stack.
  void Call(lua_State* l, std::span<const Value> arguments, int wanted) const {
    const int count = static_cast<int>(arguments.size());
    luaL_checkstack(l, count + LUA_MINSTACK, "too many arguments");
    reference.runtime->entered = reference.slot;
    reference.Push(l);
    for (const Value& argument : arguments) reference.runtime->Push(l, argument);
    lua_call(l, count, wanted);
  }

  std::vector<Value> Call(std::span<const Value> arguments) const override {
    std::vector<Value> results;
    Runtime& runtime = *reference.runtime;
    runtime.Protect([&](lua_State* l) {
      Call(l, arguments, LUA_MULTRET);
      // The call has taken the function and its arguments off the stack, so only the results are
      // left.
      runtime.ReadAll(l, results);
    });
    return results;
  }
  Value CallOne(std::span<const Value> arguments) const override {
    Value result;
    Runtime& runtime = *reference.runtime;
    runtime.Protect([&](lua_State* l) {
      // Lua pads or cuts to one result: a function that returns nothing yields nil, and so an
      // empty value.
      Call(l, arguments, 1);
      runtime.Read(l, 1, result);
    });
    return result;
  }

  std::string Place() const override {
    Value place;
    Runtime& runtime = *reference.runtime;
    runtime.Protect([&](lua_State* l) {
      reference.Push(l);
      runtime.ReplaceByPlace(l);
      runtime.Read(l, 1, place);
    });
    return place.ToText();
  }

  bool Same(const Body& other) const override {
    const auto* same = dynamic_cast<const FunctionBody*>(&other);
    return same && reference == same->reference;
  }
  bool Alive() const override { return reference.runtime->IsOpen(); }

  Reference reference;
};

// Makes a new reference to the table or function at `index` and leaves the stack as it was. Each
// call takes a registry slot of its own, even for the same table; such references still compare
// equal, because `identity` is compared and not `slot`.
template <class Held, class Body>
Value Refer(Runtime& runtime, lua_State* l, int index) {
  const void* identity = lua_topointer(l, index);
  lua_pushvalue(l, index);
  const int slot = Runtime::Keep(l);
  return Value::Keep(Held(std::make_shared<Body>(runtime.shared_from_this(), slot, identity)));
}

// The reference to a script's table or function that a value holds; null for other values. It may belong to
// another runtime.
template <class Held, class Body>
const Reference* FindReference(const Value& value) {
  const Held* held = value.Find<Held>();
  const auto* body = held ? dynamic_cast<const Body*>(held->GetBody().get()) : nullptr;
  return body ? &body->reference : nullptr;
}

}  // namespace

const Box* Box::At(lua_State* l, int index) {
  // Type and size are checked before the mark, as a smaller userdata of another library must not
  // be read as a Box.
  if (lua_type(l, index) != LUA_TUSERDATA || lua_objlen(l, index) != sizeof(Box)) return nullptr;
  const auto* box = static_cast<const Box*>(lua_touserdata(l, index));
  return box->mark == &kMark ? box : nullptr;
}

// Numbers, booleans and text are copied into Lua, tables and functions of this runtime's scripts
// are pushed as the originals, and other values go into a Box.
void Runtime::Push(lua_State* l, const Value& value) {
  const bool isSigned = value.GetScalar() == Type::Scalar::Signed;
  switch (value.GetScalar()) {
    case Type::Scalar::Boolean:
      return lua_pushboolean(l, value.ToBool());
    case Type::Scalar::Signed:
    case Type::Scalar::Unsigned:
      // `bits` is negative for an unsigned number from 2^63 on.
      if (const int64_t bits = value.ToInt64(); IsExactInDouble(bits) && (bits >= 0 || isSigned))
        return lua_pushnumber(l, static_cast<double>(bits));
      // Integers that a double can't hold exactly, such as 2^53 + 1, become cdata. So does the
      // unsigned 2^64 - 1: its bits read as -1, which a double holds exactly but which would reach
      // the script as a negative number.
      return PushWide(l, isSigned ? makeInt64Ref_ : makeUint64Ref_, value.ToInt64());
    case Type::Scalar::Single:
    case Type::Scalar::Double:
      return lua_pushnumber(l, value.ToDouble());
    case Type::Scalar::Text: {
      const auto* text = value.Find<std::string>();
      return lua_pushlstring(l, text->data(), text->size());
    }
    case Type::Scalar::None:
      break;
  }
  if (value.IsNone()) return lua_pushnil(l);
  const Reference* reference = nullptr;
  if (value.GetType() == &TypeOf<ScriptTable>()) {
    reference = FindReference<ScriptTable, TableBody>(value);
    if (!reference) throw std::invalid_argument("The table doesn't belong to the script runtime");
  } else if (value.GetType() == &TypeOf<ScriptFunction>()) {
    // A function that isn't a script's leaves `reference` null and is boxed below, whereas such a
    // table is refused above.
    reference = FindReference<ScriptFunction, FunctionBody>(value);
  }
  if (!reference) return PushBox(l, value);
  // A table or function of a closed runtime is nil.
  if (reference->runtime.get() != this) return lua_pushnil(l);
  reference->Push(l);
}

// Calls `maker` for a cdata and overwrites its eight bytes. The cdata must be new each time, or
// numbers that scripts already hold would change.
void Runtime::PushWide(lua_State* l, int maker, int64_t bits) const {
  lua_rawgeti(l, LUA_REGISTRYINDEX, maker);
  lua_call(l, 0, 1);
  std::memcpy(const_cast<void*>(lua_topointer(l, -1)), &bits, sizeof bits);
}

// Scripts' garbage collector sees only the small boxes, not the memory that their values hold. By itself it
// would let many megabytes of such values pile up.
void Runtime::CollectHeavy(lua_State* l) {
  constexpr int32_t kUnseen = 256;
  constexpr int kStepKilobytes = 8;
  // The first 256 heavy values cost nothing. From the 257th on, each one pays for a step of the
  // collector, until lua_gc reports the end of a cycle and the count starts again.
  if (++heavy_ > kUnseen && lua_gc(l, LUA_GCSTEP, kStepKilobytes) != 0) heavy_ = 0;
}

// Gives the same Box for the same object while it is known, so that scripts can compare objects
// and use them as table keys. The table at `boxesRef_` leads from identity to Box; values without
// an identity get a new Box each time.
void Runtime::PushBox(lua_State* l, const Value& value) {
  const void* const identity = value.GetIdentity();
  if (identity) {
    lua_rawgeti(l, LUA_REGISTRYINDEX, boxesRef_);
    lua_pushlightuserdata(l, const_cast<void*>(identity));
    lua_rawget(l, -2);
    const Box* known = Box::At(l, -1);
    if (known && known->value.SameReference(value)) return lua_remove(l, -2);
    lua_pop(l, 1);
  }
  const bool plain = value.IsPlain();
  if (!plain && !value.IsObject()) CollectHeavy(l);
  const Class& seen = GetClass(l, *value.GetType());
  // The order matters if copying the value throws: without the mark, Box::At doesn't accept the
  // userdata, and without the metatable no finalizer runs on it.
  auto* box = new (lua_newuserdata(l, sizeof(Box))) Box{nullptr, {}};
  box->value = value;
  box->mark = &kMark;
  lua_rawgeti(l, LUA_REGISTRYINDEX, plain ? seen.plainMetatable : seen.metatable);
  lua_setmetatable(l, -2);
  if (!identity) return;
  lua_pushlightuserdata(l, const_cast<void*>(identity));
  lua_pushvalue(l, -2);
  // The stack now ends with the table of boxes, the Box, the identity and the Box again, so the
  // table is at -4.
  lua_rawset(l, -4);
  lua_remove(l, -2);
}

// Leaves the stack as it was. A value that can't be taken, such as a coroutine, makes `value`
// empty before the throw, so that nothing older stays in it.
void Runtime::Read(lua_State* l, int index, Value& value, bool borrow) {
  switch (lua_type(l, index)) {
    case LUA_TNONE:
    case LUA_TNIL:
    case LUA_TLIGHTUSERDATA:  // the null of the JSON library
      value = Value();
      return;
    case LUA_TBOOLEAN:
      value = Value::Keep(lua_toboolean(l, index) != 0);
      return;
    case LUA_TNUMBER:
      value = Value::Keep(lua_tonumber(l, index));
      return;
    case LUA_TSTRING: {
      size_t size = 0;
      const char* text = lua_tolstring(l, index, &size);
      value = Value::Keep(std::string(text, size));
      return;
    }
    case LUA_TTABLE:
      value = Refer<ScriptTable, TableBody>(*this, l, index);
      return;
    case LUA_TFUNCTION:
      value = Refer<ScriptFunction, FunctionBody>(*this, l, index);
      return;
    case LUA_TUSERDATA:
      if (const Box* box = Box::At(l, index)) {
        if (borrow) {
          value = Value::Borrow(box->value);
        } else {
          value = box->value;
        }
        return;
      }
      break;
    case kForeignData:
      if (ReadWide(l, index, value)) return;
      break;
    default:
      break;
  }
  value = Value();
  throw std::invalid_argument("The program can't take a value of this kind");
}

void Runtime::ReadAll(lua_State* l, std::vector<Value>& values) {
  // The results may have filled the stack, and Read pushes temporary values on top of them.
  luaL_checkstack(l, LUA_MINSTACK, "too many results");
  // A nil keeps its position: `return 1, nil, 2` gives three values, the second one empty.
  values.resize(static_cast<size_t>(lua_gettop(l)));
  for (size_t i = 0; i < values.size(); ++i) Read(l, static_cast<int>(i) + 1, values[i]);
}

// Lets the helper at `kindOfRef_` classify the cdata: 1 is read as int64_t and 2 as uint64_t,
// while 0 is neither and makes Read refuse the value.
bool Runtime::ReadWide(lua_State* l, int index, Value& value) const {
  lua_pushvalue(l, index);
  lua_rawgeti(l, LUA_REGISTRYINDEX, kindOfRef_);
  lua_pushvalue(l, -2);
  lua_call(l, 1, 1);
  const auto kind = lua_tointeger(l, -1);
  uint64_t bits = 0;
  // Other cdata may be shorter than eight bytes, so its memory isn't read.
  if (kind != 0) std::memcpy(&bits, lua_topointer(l, -2), sizeof bits);
  lua_pop(l, 2);
  if (kind == 1) value = Value::Keep(static_cast<int64_t>(bits));
  if (kind == 2) value = Value::Keep(bits);
  return kind != 0;
}

}  // namespace engine::script
