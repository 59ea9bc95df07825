/*
 * Runs small Lua chunks against C++ types made for this purpose and checks what arrives on either
 * side: values, references, overloads, delegates, JSON and errors. The fixture registers the
 * types, then opens a runtime; its helpers run a chunk and return its first result, its text or
 * its error. Tests and scripts share objects through static members such as Door::last and
 * Calls::shared, which a test sets before its chunk reads them. Later tests cover the limits of a
 * runtime's life: endless recursion, closing it from outside or from its own script, and
 * references that outlive it.
 */
#include "engine/lua/LuaState.h"

#include <gmock/gmock.h>
#include <malloc.h>

#include <thread>

#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/ScriptLoader.h"

namespace engine {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

// Green is not equal to its position, so a script that gets 7 has the value and not an index.
enum class Colour { Red, Green = 7 };
void DescribeType(TypeBuilder<Colour>& type) {
  type.Name("Test.Colour");
}

// A number with operators. Scripts get copies of it, not references.
struct Money {
  int64_t cents = 0;
  bool operator==(const Money&) const = default;
};
// Either side of a sum may be a plain number, hence three forms of __add. A number counts as
// hundreds of cents: 150 cents + 1 makes 250 cents. Double takes a reference and so changes the
// value that the script holds.
void DescribeType(TypeBuilder<Money>& type) {
  type.Name("Test.Money").Copied().Properties<&Money::cents>();
  type.Constructor([](int64_t cents) { return Money{cents}; });
  type.StaticMethod("__add", [](Money a, Money b) { return Money{a.cents + b.cents}; });
  type.StaticMethod("__add", [](Money a, int32_t b) { return Money{a.cents + b * 100}; });
  type.StaticMethod("__add", [](int32_t a, Money b) { return Money{a * 100 + b.cents}; });
  type.Method("__unm", [](Money& a) { return Money{-a.cents}; });
  type.Method("__lt", [](Money& a, Money b) { return a.cents < b.cents; });
  type.Method("__tostring", [](Money& a) { return Format("{0} cents", a.cents); });
  type.Method("Double", [](Money& a) { a.cents *= 2; });
}

// Not marked as Copied, unlike Money, so scripts get references into the object that holds the
// lock. The list of teeth starts with the single entry 4, not with four entries.
struct Lock {
  int32_t key = 1;
  std::vector<int32_t> teeth{4};
};
void DescribeType(TypeBuilder<Lock>& type) {
  type.Name("Test.Lock").Constructor<>().Properties<&Lock::key, &Lock::teeth>();
}

// Nests a record, a copied value and lists, one of them a list of records, to test writing through
// several levels. The spare locks start with the keys 2 and 3.
struct Safe {
  Lock lock;
  Money content;
  std::vector<std::string> notes{"first"};
  std::vector<Lock> spare{{2}, {3}};
};
void DescribeType(TypeBuilder<Safe>& type) {
  type.Name("Test.Safe").Constructor<>();
  type.Properties<&Safe::lock, &Safe::content, &Safe::notes, &Safe::spare>();
}

// The component that scripts work on. Its static members are the way by which tests hand objects
// to scripts and get functions back, and they keep their values from one test to the next unless a
// test sets them.
class Door : public Component {
 public:
  static void Describe(TypeBuilder<Door>& type) {
    type.Name("Test.Door").Base<Component>().Properties<&Door::width, &Door::safe, &Door::hinges>();
    type.StaticProperty("prices", &prices);
    type.StaticMethod("Sum", [](int32_t a, int32_t b) { return a + b; });
    type.StaticProperty("opened", &opened).StaticProperty("slot", &slot).StaticProperty("last", &last);
    type.Methods<&Door::Paint>();
    // Each overload answers with the name of its kind, so the result tells which one was picked.
    type.Method("Take", [](Door&, int32_t) { return "integer"; });
    type.Method("Take", [](Door&, float) { return "float"; });
    type.Method("Take", [](Door&, std::string) { return "text"; });
    type.Method("Take", [](Door&, ScriptTable) { return "table"; });
    type.Method("Take", [](Door&, ScriptFunction) { return "function"; });
    type.Method("Take", [](Door&, Component*) { return "component"; });
    type.Method("Take", [](Door&, Money) { return "money"; });
    type.Method("Take", [](Door&, int32_t, int32_t) { return "two"; });
  }
  Colour Paint(Colour colour) { return colour; }
  int32_t width = 3;
  Safe safe;
  std::vector<int32_t> hinges{1, 2};
  static inline std::vector<Money> prices;
  static inline int32_t opened = 0;
  static inline Delegate<double(int32_t, std::string)> slot;
  // Becomes empty when the component is destroyed, and scripts then read nil.
  static inline Ref<Door> last;
};

// Adds one overload for text to those of its base. It must win over the one of Door for the same
// argument, while the others stay within reach.
class Gate : public Door {
 public:
  static void Describe(TypeBuilder<Gate>& type) {
    type.Name("Test.Gate").Base<Door>();
    type.Method("Take", [](Gate&, std::string) { return "gate's text"; });
  }
};

// Counts its ends. An error that left a C++ function without running its destructors would leave
// the count too low.
struct Guard {
  ~Guard() { ++ended; }
  static inline int ended = 0;
};

// Static methods only, called by scripts as Test.Calls. Most hand an argument straight back, so a
// test sees the conversion in both directions at once.
struct Calls {
  static void Describe(TypeBuilder<Calls>& type) {
    type.Name("Test.Calls");
    type.StaticMethod("Echo", [](Value value) { return value; });
    type.StaticMethod("Int32", [](int32_t value) { return value; });
    type.StaticMethod("Int64", [](int64_t value) { return value; });
    type.StaticMethod("Uint64", [](uint64_t value) { return value; });
    type.StaticMethod("Bool", [](bool value) { return value; });
    type.StaticMethod("Text", [](std::string value) { return value; });
    // Works on a copy and returns a new list: {1, 2} comes back as 1, 2, 9. Returned lists count
    // from 0, so the 9 is at [2].
    type.StaticMethod("List", [](std::vector<int32_t> list) {
      list.push_back(9);
      return list;
    });
    // The guard lives while the script function runs, so it also has to end when that function
    // fails.
    type.StaticMethod("Run", [](ScriptFunction function) {
      const Guard guard;
      return function.CallOne({});
    });
    type.StaticMethod("Fail", []() {
      const Guard guard;
      throw std::runtime_error("broken");
    });
    type.StaticMethod("Callable", [](ScriptFunction f, ScriptTable self) { return MakeCallable(f, self); });
    type.StaticMethod("Adder",
                      [](double a) { return Delegate<double(double)>([a](double b) { return a + b; }); });
    type.StaticMethod("Shared", &GetShared).StaticMethod("Fresh", &GetFresh);
    type.StaticMethod("Keep", &Keep);
    type.StaticProperty("json", &json);
    // Ends the runtime from inside a call that the runtime itself made.
    type.StaticMethod("Close", [] { LuaState::current->Close(); });
  }
  static std::shared_ptr<Money> GetShared() { return shared; }
  // Counted as long as anybody has it.
  static inline int32_t fresh = 0;
  // The count falls in the deleter, so it shows how many values are still held by anybody,
  // including those that wait for the collector.
  static std::shared_ptr<Money> GetFresh() {
    ++fresh;
    return {new Money, [](Money* money) {
              delete money;
              --fresh;
            }};
  }
  // Stores what the program received, so that a test can compare it after the script went on.
  static void Keep(const Value& value) { kept = value; }
  static inline std::shared_ptr<Money> shared;
  static inline Value kept;
  static inline Json json;
};

// Gives each test a fresh world and runtime with the types above.
class LuaStateTest : public testing::Test {
 protected:
  LuaStateTest() {
    // Door is not added by itself: it comes along as the base of Gate, and scripts find it as
    // Test.Door.
    Registry::Add<Gate>();
    Registry::Add<Colour>();
    Registry::Add<Money>();
    Registry::Add<Lock>();
    Registry::Add<Safe>();
    Registry::Add<Calls>();
    state.emplace();
  }
  // These two are static and may hold functions or values of the runtime, so they are emptied
  // here, before the members and with them the runtime are destroyed.
  ~LuaStateTest() override {
    Door::slot = nullptr;
    Calls::kept = Value();
  }
  // Returns the first result, or none if the chunk returns nothing. The "=" makes Lua use the name
  // as it is, so places in errors read "test:1:".
  Value Run(std::string_view chunk) {
    std::vector<Value> results = state->DoString(chunk, "=test");
    return results.empty() ? Value() : results[0];
  }
  // Lets Lua make the text, so numbers appear as a script would see them, for example with LL
  // behind a 64-bit integer.
  std::string Text(std::string_view expression) {
    return Run(Format("return tostring({0})", expression)).ToText();
  }
  // Returns the message of a script error. Without one the text "no error" makes a missing error
  // show up in the comparison.
  std::string Error(std::string_view chunk) {
    try {
      Run(chunk);
    } catch (const ScriptError& error) {
      return error.what();
    }
    return "no error";
  }
  World world;
  // Declared after the world and so destroyed before it. Being optional, it can also be replaced
  // by a new runtime within a test.
  std::optional<LuaState> state;
};

TEST_F(LuaStateTest, ConvertsArgumentsAndResults) {
  // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. A 64-bit integer comes back
  // as a plain number while a double holds it exactly; 2^53 + 1 is the first that doesn't and
  // stays an LL value. A missing argument counts like nil.
  const std::pair<const char*, const char*> cases[] = {
      {"Test.Calls.Int32(2.5)", "2"},
      {"Test.Calls.Int32(3.5)", "4"},
      {"Test.Calls.Int32(true)", "1"},
      {"Test.Calls.Int32('12')", "12"},
      {"Test.Calls.Int32(nil)", "0"},
      {"Test.Calls.Int32()", "0"},
      {"Test.Calls.Int32(7LL)", "7"},
      {"Test.Calls.Int64(9007199254740993LL)", "9007199254740993LL"},
      {"Test.Calls.Int64(-5)", "-5"},
      {"Test.Calls.Int64(2^53)", "9.007199254741e+15"},
      {"Test.Calls.Uint64(7ULL)", "7"},
      {"Test.Calls.Uint64(0xffffffffffffffffULL)", "18446744073709551615ULL"},
      {"Test.Calls.Echo(-9223372036854775807LL - 1)", "-9223372036854775808LL"},
      {"Test.Calls.Bool(2)", "true"},
      {"Test.Calls.Bool(nil)", "false"},
      {"Test.Calls.Text('a\\0b') == 'a\\0b'", "true"},
      {"Test.Calls.Text(1.5)", "1.5"},
      {"Test.Calls.Text(nil) == ''", "true"},
      {"Test.Calls.Echo(nil)", "nil"},
      {"Test.Calls.Echo(require('cjson').null)", "nil"},
      {"Test.Calls.Echo(print) == print", "true"},
      {"Test.Calls.Echo(_G) == _G", "true"},
      {"Test.Calls.List({1, 2})[2]", "9"},
      {"Test.Calls.List(Test.Calls.List({})).Length", "2"},
      {"#Test.Calls.List({1, 2})", "3"},
      {"Test.Calls.List({1})[5]", "nil"},
  };
  for (const auto& [expression, expected] : cases) EXPECT_EQ(Text(expression), expected) << expression;
  // 3e9 is beyond the largest 32-bit integer, 2147483647, and must be refused instead of wrapping
  // around.
  EXPECT_THAT(Error("Test.Calls.Int32(3e9)"), HasSubstr("test:1: Test.Calls.Int32: "));
  // Arguments and items are counted from 1 in messages, as Lua does, although lists of the program
  // are indexed from 0.
  const std::pair<const char*, const char*> mismatches[] = {
      {"Int32({})", "Test.Calls.Int32: argument 1: A value of type Engine.Table is not integer"},
      {"Text(print)", "argument 1: A value of type Engine.Function is not text"},
      {"Callable(print, 'x')", "argument 2: A value of type text is not Engine.Table"},
      {"List({1, {}})", "argument 1: item 2: A value of type Engine.Table is not integer"},
      {"Adder(1)({})", "argument 1: A value of type Engine.Table is not number"},
  };
  for (const auto& [call, expected] : mismatches)
    EXPECT_THAT(Error(Format("Test.Calls.{0}", call)), HasSubstr(expected)) << call;
  // Files of the io library and coroutines have no counterpart in a Value, not even for a method
  // that takes anything.
  EXPECT_THAT(Error("Test.Calls.Echo(io.stdout)"), HasSubstr("can't take a value of this kind"));
  EXPECT_THAT(Error("Test.Calls.Echo(coroutine.create(print))"),
              HasSubstr("can't take a value of this kind"));
}

// A thousand rounds are well past the point at which LuaJIT compiles a loop. The compiled power
// must be equal to the interpreted one to the last bit, as the comparison allows no tolerance.
TEST_F(LuaStateTest, CodeThatRunsOftenCalculatesAsAtFirst) {
  EXPECT_EQ(Error(R"(
    local number = 95.97
    local first = number ^ 2
    for round = 1, 1000 do
      assert(number ^ 2 == first, round)
    end)"),
            "no error");
}

TEST_F(LuaStateTest, ShowsClasses) {
  Gate& gate = world.CreateObject("gate").AddComponent<Gate>();
  Door::last = &gate;
  EXPECT_EQ(Text("Test.Door.last.width"), "3");
  Run("Test.Door.last.width = 8 Test.Door.opened = 5 Test.Door.last.gameObject.name = 'new'");
  EXPECT_EQ(gate.width, 8);
  EXPECT_EQ(Door::opened, 5);
  EXPECT_EQ(gate.GetSceneObject().GetName(), "new");
  // A static property of the base is reached through the derived class and is the same variable.
  EXPECT_EQ(Text("Test.Gate.opened"), "5");
  EXPECT_EQ(Text("Test.Door.last:Paint(Test.Colour.Green)"), "7");
  // Reading an unknown member gives nil, as for a Lua table, but writing one is an error, so that
  // a misspelt name doesn't get lost. The message names the real class, Gate, although the
  // reference is one to a Door.
  EXPECT_EQ(Text("Test.Door.last.unknown"), "nil");
  EXPECT_THAT(Error("Test.Door.last.wdith = 1"), HasSubstr("test:1: Test.Gate has no member 'wdith'"));
  EXPECT_THAT(Error("Test.Door.opend = 1"), HasSubstr("test:1: Test.Door has no member 'opend'"));
  // With a dot instead of a colon the table takes the place of the object.
  EXPECT_THAT(Error("Test.Door.last.Paint({}, 1)"), HasSubstr("is not Test.Door"));
}

// The colon passes the object as an additional first argument. A static method has no use for it,
// so it must be dropped before 1 and 2 are added.
TEST_F(LuaStateTest, StaticMethodsAreCalledThroughInstancesToo) {
  Door::last = &world.CreateObject("gate").AddComponent<Gate>();
  EXPECT_EQ(Text("Test.Gate.Sum(1, 2)"), "3");
  EXPECT_EQ(Text("Test.Door.last:Sum(1, 2)"), "3");
}

// A record or list inside an object is reached by reference, so writes arrive in the object; Money
// is copied, so a write to door.safe.content is lost. A list has a fixed length for scripts: index
// 2 of two hinges can't be written.
TEST_F(LuaStateTest, ScriptsWriteIntoRecordsAndListsInsideOthers) {
  Gate& gate = world.CreateObject("gate").AddComponent<Gate>();
  Door::last = &gate;
  Door::prices = {Money{5}};
  Run(R"(
    door = Test.Door.last
    lock, hinges = door.safe.lock, door.hinges
    lock.key = 7
    hinges[1] = 9
    door.safe.notes[0] = "changed"
    spare = door.safe.spare[1]
    spare.key = 8
    door.safe.content.cents = 3  -- of a copy
    Test.Door.prices[0] = Test.Money(6)
    assert(door.safe.lock == lock and lock.key == 7)
    assert(not pcall(function() hinges[2] = 1 end)))");
  EXPECT_EQ(gate.safe.lock.key, 7);
  EXPECT_THAT(gate.hinges, ElementsAre(1, 9));
  EXPECT_THAT(gate.safe.notes, ElementsAre("changed"));
  EXPECT_EQ(gate.safe.content.cents, 0);
  EXPECT_THAT(Door::prices, ElementsAre(Money{6}));
  EXPECT_EQ(gate.safe.spare[1].key, 8);
  // Takes away the lock that the script still refers to. The reference must notice that its place
  // is gone.
  gate.safe.spare.pop_back();
  EXPECT_EQ(Text("Engine.IsAlive(spare)"), "false");
  // Growing may move the elements of a vector, so the script's reference has to look at the list
  // anew and not at a remembered address.
  gate.hinges.push_back(4);
  EXPECT_EQ(Text("#hinges"), "3");
  // Whole ones can be assigned; what scripts made themselves works in the same way.
  Run(R"(
    local safe = Test.Safe()
    local inner = safe.lock
    safe.notes = {"a", "b"}
    inner.key = 5
    safe.notes[1] = "c"
    door.safe, safe = safe, nil
    collectgarbage()
    assert(inner.key == 5))");
  // In the chunk, inner had to stay usable after the last variable for the record around it was
  // gone and the collector had run.
  EXPECT_EQ(gate.safe.lock.key, 5);
  EXPECT_THAT(gate.safe.notes, ElementsAre("a", "c"));
  // They end with their object.
  world.DestroyNow(gate.GetSceneObject());
  // References into the parts of the door fail like the door itself, for reading as well as
  // writing.
  world.Frame(0.1);
  EXPECT_EQ(Text("Engine.IsAlive(lock)"), "false");
  for (const char* use : {"lock.key = 1", "return lock.key", "hinges[0] = 1", "return #hinges"})
    EXPECT_THAT(Error(use), HasSubstr("the object was destroyed")) << use;
}

// The script holds a list inside a record inside a list. Resizing to 100 moves the records in
// memory, and the write must still reach the teeth of spare[1]. Once the records are gone, the
// same reference is an error.
TEST_F(LuaStateTest, ListsInTheRecordsOfAListMoveWithThem) {
  Gate& gate = world.CreateObject("gate").AddComponent<Gate>();
  Door::last = &gate;
  Run("teeth = Test.Door.last.safe.spare[1].teeth");
  gate.safe.spare.resize(100);
  Run("teeth[0] = 9");
  EXPECT_THAT(gate.safe.spare[1].teeth, ElementsAre(9));
  gate.safe.spare.clear();
  EXPECT_THAT(Error("return #teeth"), HasSubstr("the object was destroyed"));
}

TEST_F(LuaStateTest, TypesOfTheOpenNamespaceAreGlobalsWhereTheirNameIsFree) {
  // Set before the namespace is opened: the script's own global must win over the type.
  Run("Money = 'of the script'");
  state->OpenNamespace("Test");
  EXPECT_EQ(Text("Colour.Green"), "7");
  EXPECT_EQ(Text("Money"), "of the script");
  struct Calls {
    static void Describe(TypeBuilder<Calls>& type) {
      type.Name("Calls").StaticMethod("Own", [] { return "global"; });
    }
  };
  EXPECT_EQ(Text("Calls == Test.Calls"), "true");
  // A type that is really called "Calls" replaces the shortcut to Test.Calls, even though scripts
  // used the shortcut before. Test.Calls itself stays as it was.
  Registry::Add<Calls>();
  EXPECT_EQ(Text("Calls.Own()"), "global");
  EXPECT_EQ(Text("Test.Calls.Own"), "nil");
}

// The number of arguments counts as well as their kind: "1, 2" picks the form with two integers,
// 1.5 the float one. A delegate of the program passes as a function.
TEST_F(LuaStateTest, PicksOverloadsByNumberAndKind) {
  Door::last = &world.CreateObject("gate").AddComponent<Gate>();
  const std::pair<const char*, const char*> cases[] = {
      {"1", "integer"}, {"1.5", "float"},           {"'1'", "gate's text"},
      {"{}", "table"},  {"print", "function"},      {"d", "component"},
      {"1, 2", "two"},  {"Test.Money(1)", "money"}, {"Test.Calls.Adder(1)", "function"},
  };
  for (const auto& [arguments, expected] : cases) {
    EXPECT_EQ(Run(Format("local d = Test.Door.last return d:Take({0})", arguments)).ToText(), expected)
        << arguments;
  }
  // A list of the program doesn't pass as a script table. The message lists the kinds of the
  // arguments, with the object itself first.
  EXPECT_THAT(Error("Test.Door.last:Take(Test.Calls.List({}))"),
              HasSubstr("no overload takes (Test.Gate, Engine.Array)"));
}

TEST_F(LuaStateTest, OperatorsWorkOnValues) {
  const std::pair<const char*, const char*> cases[] = {
      {"Test.Money(150) + Test.Money(1)", "151 cents"},
      {"Test.Money(150) + 1", "250 cents"},
      {"1 + Test.Money(150)", "250 cents"},
      {"-Test.Money(1)", "-1 cents"},
      {"Test.Money(1) < Test.Money(2)", "true"},
      {"Test.Money(1) == Test.Money(1)", "true"},
      {"Test.Money(1) == Test.Money(2)", "false"},
      {"(2 * Engine.Vector3(1, 2, 3) - Engine.Vector3(0, 0, 1)).z", "5"},
  };
  for (const auto& [expression, expected] : cases) EXPECT_EQ(Text(expression), expected) << expression;
  // A record that the program got is a copy; methods change the script's own.
  Run("local m = Test.Money(2) Test.Calls.Keep(m) m:Double() m.cents = m.cents + 1 assert(m.cents == 5)");
  EXPECT_EQ(Calls::kept.As<Money>().cents, 2);
}

// A Lua table finds a key only if it is the very same object, so the runtime has to hand out one
// reference per object as long as the script holds it, also across a run of the collector.
TEST_F(LuaStateTest, OneObjectIsOneReference) {
  Door::last = &world.CreateObject("gate").AddComponent<Gate>();
  Calls::shared = std::make_shared<Money>();
  Run(R"(
    local seen = {[Test.Door.last] = 1, [Test.Calls.Shared()] = 2}
    collectgarbage()
    assert(seen[Test.Door.last] == 1 and seen[Test.Calls.Shared()] == 2)
    assert(rawequal(Test.Door.last, Test.Door.last) and Test.Door.last ~= Test.Door.last.transform)
    Test.Calls.Shared().cents = 4)");
  EXPECT_EQ(Calls::shared->cents, 4);
  state->CollectGarbage();
  // Only the static pointer is left: the runtime gave up its share once no script needed it.
  EXPECT_EQ(Calls::shared.use_count(), 1);
  Run("Test.Calls.Keep(Test.Calls.Shared())");
  EXPECT_EQ(Calls::kept.As<std::shared_ptr<Money>>(), Calls::shared);
  Calls::shared = nullptr;
}

TEST_F(LuaStateTest, ValuesWithMemoryOfTheirOwnDontPileUp) {
  // With much else in memory the collector sees no reason to run.
  Run("ballast = string.rep('x', 5e7) collectgarbage() for _ = 1, 20000 do Test.Calls.Fresh() end");
  // Of the 20000 values made, the collector must have freed three quarters by now without being
  // told to.
  EXPECT_LT(Calls::fresh, 5000);
}

TEST_F(LuaStateTest, LargePlainValuesAreFreed) {
  Door::last = &world.CreateObject("gate").AddComponent<Gate>();
  // Counts bytes taken from malloc, which Lua's own memory count doesn't show.
  const size_t before = mallinfo2().uordblks;
  Run("for _ = 1, 1e5 do local m = Test.Door.last.transform.localToWorldMatrix end collectgarbage()");
  // The margin of 1 MB is 10 bytes for each of the 100000 matrices, far less than one needs, so
  // keeping them would fail.
  EXPECT_LT(mallinfo2().uordblks, before + 1'000'000);
}

// The script's variable doesn't turn into nil by itself. It stays a reference that can be printed
// and asked with IsAlive; any other use of it is an error, and the program receives nil in its
// place.
TEST_F(LuaStateTest, ADestroyedObjectIsAnErrorToUse) {
  Door::last = &world.CreateObject("gate").AddComponent<Gate>();
  Run("door, object = Test.Door.last, Test.Door.last.gameObject assert(Engine.IsAlive(door))");
  world.DestroyNow(Door::last->GetSceneObject());
  world.Frame(0.1);
  EXPECT_EQ(Text("Engine.IsAlive(door)"), "false");
  EXPECT_EQ(Text("Engine.IsAlive(nil)"), "false");
  EXPECT_EQ(Text("Test.Door.last"), "nil");
  EXPECT_EQ(Text("Test.Calls.Echo(door)"), "nil");
  EXPECT_EQ(Text("door"), "Test.Gate (destroyed)");
  for (const char* use : {"door:Paint(1)", "door.width = 1", "return door.width", "object:SetActive(false)"})
    EXPECT_THAT(Error(use), HasSubstr("the object was destroyed")) << use;
}

// Errors travel from C++ to Lua and back, through several levels. The place is put in front only
// once, however many levels the error passes.
TEST_F(LuaStateTest, ErrorsPassThroughBothSides) {
  Guard::ended = 0;
  EXPECT_EQ(Run("local ok, message = pcall(Test.Calls.Fail) return message").ToText(),
            "test:1: Test.Calls.Fail: broken");
  EXPECT_EQ(Run("local function f() Test.Calls.Fail() end\n"
                "local ok, message = pcall(f) return message")
                .ToText(),
            "test:1: Test.Calls.Fail: broken");
  // One guard for each of the two failed calls.
  EXPECT_EQ(Guard::ended, 2);

  const std::string chain = Error(R"(
    local function inner() error("innermost") end
    local function middle() Test.Calls.Run(inner) end
    function outer() Test.Calls.Run(middle) end
    outer())");
  EXPECT_EQ(Guard::ended, 4);
  EXPECT_THAT(chain, testing::StartsWith("test:2: innermost"));
  EXPECT_THAT(chain, AllOf(HasSubstr("test:2: in function"), HasSubstr("test:3: in function"),
                           HasSubstr("test:4: in function 'outer'")));
  EXPECT_THAT(Error("error({})"), HasSubstr("(an error that is a table)"));
  EXPECT_THAT(Error("return ="), HasSubstr("test:1: unexpected symbol"));
  // Nothing piles up over many caught errors.
  Run("for i = 1, 1e3 do pcall(Test.Calls.Run, error) pcall(Test.Calls.Fail) end");
}

TEST_F(LuaStateTest, ErrorsTellTheirPlaceAfterATailCallToo) {
  const std::pair<const char*, const char*> cases[] = {
      {"\n return Test.Calls.Fail()", "test:2: "},
      {"local f = function()\n return Test.Calls.Fail() end\n f()", "test:3: "},
      {"local f\n = function()\n return Test.Calls.Fail() end\n Test.Calls.Run(f)", "test:2: "},
      {"local f = coroutine.wrap(function()\n return Test.Calls.Fail() end)\n f()", "test:3: "},
  };
  for (const auto& [chunk, place] : cases)
    EXPECT_THAT(Error(chunk), AllOf(testing::StartsWith(place), HasSubstr("Test.Calls.Fail: broken")))
        << chunk;
}

// Pure Lua recursion meets Lua's own limit. Recursion through Run also uses the native stack and
// is stopped by a count of its own, which has to go on through coroutines, since each of them
// brings a fresh Lua stack.
TEST_F(LuaStateTest, EndlessRecursionIsAnError) {
  EXPECT_THAT(Error("local function f() return 1 + f() end f()"), HasSubstr("stack overflow"));
  EXPECT_THAT(Error("local function f() return Test.Calls.Run(f) end f()"), HasSubstr("too deeply"));
  EXPECT_THAT(Error("local function f() return coroutine.wrap(function() Test.Calls.Run(f) end)() end f()"),
              HasSubstr("too deeply"));
  // The script's stack may also end inside of a call to the program.
  Guard::ended = 0;
  EXPECT_THAT(Error("n = 0 local function g() end "
                    "local function f() n = n + 1 Test.Calls.Run(g) return 1 + f() end f()"),
              HasSubstr("stack overflow"));
  // n counts the rounds that were begun, each with one call of Run. The last round may have failed
  // before its guard was made, hence one less.
  EXPECT_GE(Guard::ended, Run("return n").ToInt32() - 1);
  // The runtime must still work after the overflow.
  EXPECT_EQ(Text("Test.Calls.Int32(1)"), "1");
}

// A function called through Run inside a coroutine sees the values of that coroutine: 1, 5 and 7
// come back doubled. Yielding through a C++ call is not possible, and has to end in an error.
TEST_F(LuaStateTest, CallsFromRoutinesUseTheirStack) {
  Run(R"(
    local routine = coroutine.wrap(function(a)
      for i = 1, 3 do
        a = coroutine.yield(Test.Calls.Run(function() return a * 2 end))
      end
    end)
    assert(routine(1) == 2 and routine(5) == 10 and routine(7) == 14))");
  EXPECT_THAT(Error("coroutine.wrap(function() Test.Calls.Run(coroutine.yield) end)()"), HasSubstr("yield"));
}

TEST_F(LuaStateTest, SlotsHoldFunctions) {
  Run("function f(a, b) return a + #b end Test.Door.slot = f assert(Test.Door.slot == f)");
  ASSERT_TRUE(Door::slot);
  EXPECT_EQ(Door::slot(2, "abc"), 5);
  const auto same = Door::slot;
  Run("Test.Door.slot = f");
  // Two delegates made from the same script function are equal, though they were made at different
  // times.
  EXPECT_TRUE(same == Door::slot);
  Run("Test.Door.slot = function() end");
  EXPECT_FALSE(same == Door::slot);
  // With a table that comes first, and several in one: the last result counts.
  Run(R"(
    local self = {base = 10}
    local function method(s, a) s.base = s.base + a return s.base end
    local callable = Test.Calls.Callable(method, self)
    assert(callable == Test.Calls.Callable(method, self) and callable(0) == 10)
    Test.Door.slot = callable + function(a) return a + self.base end)");
  // The first function raises base from 10 to 11, the second returns 1 + 11. The order therefore
  // shows in the result.
  EXPECT_EQ(Door::slot(1, ""), 12);
  // One module after the other adds itself, whoever comes first.
  Run(R"(
    calls = ""
    Test.Door.slot = nil
    for _, name in ipairs{"a", "b", "c"} do
      Test.Door.slot = Test.Door.slot + function() calls = calls .. name return #calls end
    end)");
  // The slot started as nil, and nil plus a function is that function. The last of the three sees
  // the text "abc" and returns its length.
  EXPECT_EQ(Door::slot(1, ""), 3);
  EXPECT_EQ(Text("calls"), "abc");
  // The last of equal ones leaves; what isn't there changes nothing.
  Run(R"(
    local function f() log = log .. "f" return 0 end
    local function g() log = log .. "g" return 0 end
    local slot = f + g + f
    log = "" (slot - f)(1, "")
    assert(log == "fg" and slot - print == slot and f - f == nil and nil - f == nil))");
  EXPECT_THAT(Error("return print + 1"), HasSubstr("A value of type number is not Engine.Function"));
  Run("Test.Door.slot = function()\n return {} end");
  try {
    Door::slot(1, "");
    ADD_FAILURE();
  } catch (const ScriptError& error) {
    EXPECT_STREQ(error.what(),
                 "test:1: the answer can't be used: A value of type Engine.Table is not number");
  }
  Run("Test.Door.slot = nil");
  EXPECT_FALSE(Door::slot);
  EXPECT_EQ(Text("Test.Calls.Adder(2)(3)"), "5");
}

TEST_F(LuaStateTest, ReadsAndWritesTables) {
  const ScriptTable table = state->NewTable();
  table->Set("name", Value::Of("x"));
  table->Set(1, Value::Of(2));
  table->Set(2, Value::Of(table));
  // Counts the list part only, without the entry "name".
  EXPECT_EQ(table->Length(), 2);
  EXPECT_EQ(table->Get(2).As<ScriptTable>(), table);
  EXPECT_TRUE(table->Get("missing").IsNone());
  std::vector<std::string> keys;
  // Returning false ends the walk: after the second key, 2 < 2 is false and "name" is not reached.
  table->ForEach([&](const Value& key, const Value&) {
    keys.push_back(key.ToText());
    table->Set(key.ToText(), Value());
    return keys.size() < 2;
  });
  EXPECT_THAT(keys, ElementsAre("1", "2"));
  const ScriptTable derived =
      Run("return setmetatable({}, {__index = function(t, k) return k .. '!' end})").As<ScriptTable>();
  // Get respects metatables, so an __index function answers for missing keys, and an error inside
  // it reaches the program as a ScriptError.
  EXPECT_EQ(derived->Get("a").ToText(), "a!");
  EXPECT_THROW(Run("return setmetatable({}, {__index = error})").As<ScriptTable>()->Get("a"), ScriptError);
}

// Scripts work on the document itself and not on a copy of it: writes into nested parts show in
// the written text. Its arrays count from 0, null reads as nil, and assigning nil removes an
// entry. An array can't be extended by writing behind its end.
TEST_F(LuaStateTest, EditsJsonInPlace) {
  Calls::json = Json::Parse(R"({"code":200,"big":9007199254740993,"list":[1,{"a":null}]})");
  Run(R"(
    local json = Test.Calls.json
    assert(json.code == 200 and json.big == 9007199254740993LL and json.list[1].a == nil and #json.list == 2)
    json.list[0] = 2.5
    json.list[1].b = "text"
    json.code = nil
    json.id = 7)");
  EXPECT_EQ(Calls::json.Write(), R"({"big":9007199254740993,"list":[2.5,{"a":null,"b":"text"}],"id":7})");
  EXPECT_THAT(Error("Test.Calls.json.list[2] = 1"), HasSubstr("[2] is outside an array of 2"));
  EXPECT_THAT(Error("Test.Calls.json.x = print"), HasSubstr("Engine.JsonObject.__newindex: "));
  Run("Test.Calls.json = {list = {1, {}}, name = 'x'}");
  EXPECT_EQ(Calls::json.Write(), R"({"list":[1,{}],"name":"x"})");
}

// Only a table whose keys are exactly 1 to n becomes an array. With a gap, a 0 or a fraction it
// becomes an object with the keys as text, so no entry is lost. A table that occurs twice is
// written twice; only one that contains itself is refused, as it would have no end.
TEST_F(LuaStateTest, TablesKeepAllEntriesInJson) {
  const std::pair<std::string, std::string> cases[] = {
      {"{[1] = 5, [1001] = 2}", R"({"1":5,"1001":2})"}, {"{[0] = 7, [1] = 8}", R"({"0":7,"1":8})"},
      {"{[1] = 1, [2.5] = 2}", R"({"1":1,"2.5":2})"},   {"{['1'] = 5}", R"({"1":5})"},
      {"{4, {}, {5}, 'x'}", R"([4,{},[5],"x"])"},       {"{shared, shared}", "[[1],[1]]"},
  };
  Run("shared = {1}");
  for (const auto& [table, json] : cases) {
    Run("Test.Calls.json = " + table);
    EXPECT_EQ(Calls::json.Write(), json) << table;
  }
  // Time and memory must not double with each list around another.
  Run("local list = {} for i = 1, 40 do list = {list} end Test.Calls.json = list");
  EXPECT_THAT(Error("local t = {} t[1], t[2] = t, t Test.Calls.json = t"), HasSubstr("contains itself"));
}

TEST_F(LuaStateTest, LooksUpGlobalsByDottedName) {
  Run("Main = {Start = function(...) return select('#', ...), ... end}");
  const Value arguments[] = {Value::Of(true), Value()};
  // The count, true and nil make three results: a nil at the end of the arguments must arrive too.
  EXPECT_EQ(state->FindFunction("Main.Start")(arguments).size(), 3u);
  // A table, a missing entry and a path through a missing table all give an empty function instead
  // of an error.
  EXPECT_FALSE(state->FindFunction("Main"));
  EXPECT_FALSE(state->FindFunction("Main.Stop"));
  EXPECT_FALSE(state->FindFunction("Missing.Start.Now"));
  EXPECT_EQ(state->Get("Test.Colour.Green").ToInt32(), 7);
}

TEST_F(LuaStateTest, HasItsLibraries) {
  Run(R"(
    assert(bit.band(6, 3) == 2 and lpeg.match(lpeg.P("a"), "a") == 2 and require("lpeg") == lpeg)
    assert(package.loaded["cjson"].encode({1}) == "[1]" and require("cjson.safe").decode("{") == nil)
    assert(require("socket.core").gettime() > 0 and require("mime.core").b64("abc") == "YWJj"))");
  const LogCapture log;
  Run("print('a', nil, 1)");
  EXPECT_TRUE(log.Contains("a\tnil\t1"));
}

TEST_F(LuaStateTest, LoadsFilesThroughTheLoader) {
  // Nobody passes the loader to the runtime: making one puts it in use. It notes the names it is
  // asked for and returns nothing for an unknown file.
  struct Loader : ScriptLoader {
    std::optional<std::string> ReadFile(std::string_view name) override {
      asked.emplace_back(name);
      if (name == "ui/View.lua") return "return {name = ...}";
      if (name == "Bad.lua") return "\n\nbroken(";
      if (name == "Main.lua") return "return require('ui.View').name, dofile('ui/View.lua')";
      return {};
    }
    std::vector<std::string> asked;
  } loader;
  EXPECT_EQ(state->DoFile("Main.lua")[0].ToText(), "ui.View");
  // The module name "ui.View" becomes the path "ui/View.lua", while the module itself gets the
  // dotted name as its argument. dofile reads the file again although require has loaded it.
  EXPECT_THAT(loader.asked, ElementsAre("Main.lua", "ui/View.lua", "ui/View.lua"));
  EXPECT_THROW(state->DoFile("None.lua"), ScriptError);
  EXPECT_THAT(Error("require('Bad')"), HasSubstr("Bad.lua:3:"));
  EXPECT_THAT(Error("require('a.None')"), HasSubstr("there is no script file 'a/None.lua'"));
}

// Functions and tables held by the program don't keep the runtime alive. After Close they test as
// empty and throw when used, instead of touching freed memory.
TEST_F(LuaStateTest, ReferencesOutliveTheRuntime) {
  Run("function f() end t = {} Test.Door.slot = f");
  const ScriptFunction function = state->FindFunction("f");
  const ScriptTable table = state->Get("t").As<ScriptTable>();
  auto released = std::make_unique<ScriptTable>(table);
  // The last holder of a reference may be on another thread than the runtime.
  std::thread([&] { released.reset(); }).join();
  EXPECT_TRUE(function && table);
  state->Close();
  EXPECT_FALSE(function || table || Door::slot);
  EXPECT_THROW(function({}), ScriptError);
  EXPECT_THROW(table->Length(), ScriptError);
  EXPECT_THROW(Run("return 1"), ScriptError);
  // To the next runtime they are nothing.
  state.emplace();
  // A table of the closed runtime is passed to the new one, where it must arrive as nil.
  const Value old = Value::Keep(table);
  EXPECT_TRUE(state->DoString("return function(a) return a == nil end", "x")[0]
                  .As<ScriptFunction>()
                  .CallOne({&old, 1})
                  .ToBool());
}

// Close comes while the script and a call of Run are still active. The running script may finish
// and read its objects, but new calls of the program's functions fail, and afterwards the runtime
// is closed.
TEST_F(LuaStateTest, AScriptMayCloseItsOwnRuntime) {
  Door::last = &world.CreateObject("gate").AddComponent<Gate>();
  Run(R"(
    local door = Test.Door.last
    Test.Calls.Run(function() Test.Calls.Close() end)
    assert(door.width == 3 and not pcall(Test.Calls.Run, print)))");
  EXPECT_FALSE(state->IsOpen());
}

TEST_F(LuaStateTest, TellsWhereAScriptIs) {
  struct Asker {
    static void Describe(TypeBuilder<Asker>& type) {
      type.Name("Test.Asker").StaticMethod("Ask", [] { return LuaState::current->CallStack(); });
    }
  };
  // Types may still join while the runtime lives.
  Registry::Add<Asker>();
  EXPECT_THAT(
      Run("local function f() local s = Test.Asker.Ask() return s end\nlocal s = f() return s").ToText(),
      AllOf(HasSubstr("test:1: in function 'f'"), HasSubstr("test:2: in main chunk")));
}

}  // namespace
}  // namespace engine
