/*
 * Checks how the engine describes C++ types at run time and uses that description. The structs
 * below register their bases, fields and methods; Value then finds and converts what it holds,
 * Type calls methods, and ReadFields and WriteFields move fields from and to JSON. Registry::Add
 * comes before a type is used this way.
 */
#include "engine/Value.h"

#include <gtest/gtest.h>

#include "engine/GeometryTypes.h"

namespace engine {
namespace {

struct Left {
  static void Describe(TypeBuilder<Left>& type) { type.Name("Test.Left"); }
  virtual ~Left() = default;
  int left = 1;
};
struct Right {
  static void Describe(TypeBuilder<Right>& type) { type.Name("Test.Right").Fields<&Right::right>(); }
  virtual ~Right() = default;
  int right = 2;
};
enum class Colour { Red, Green = 7 };
void DescribeType(TypeBuilder<Colour>& type) {
  type.Name("Test.Colour");
}
// With two bases that hold data, Right cannot share the address of Both, so finding it has to
// shift the pointer.
struct Both : Left, Right {
  static void Describe(TypeBuilder<Both>& type) {
    type.Name("Test.Both").Base<Left>().template Base<Right>();
    type.Fields<&Both::numbers, &Both::colour>();
    type.Methods<&Both::Add>();
    // A second method of the same name; methods keep the order in which they were described, so
    // this one has index 1.
    type.Method("Add", [](Both& self, std::string text) { return text + std::to_string(self.right); });
  }
  int Add(int a, float b) const { return static_cast<int>(static_cast<float>(right + a) + b); }
  std::vector<int> numbers;
  Colour colour = Colour::Red;
  std::array<char, 100> bulk{};
};

// The fields under test hold no references, so neither method has anything to do.
struct NoReferences : LoadContext, SaveContext {
  void Link(RefBase&, const Json&, const Type&) override {}
  Json Name(const RefBase&, const Type&) override { return {}; }
};

TEST(Value, FindsBasesAtTheirOwnAddress) {
  Registry::Add<Both>();
  const auto shared = std::make_shared<Both>();
  const Value value = Value::Of(shared);
  EXPECT_EQ(value.Find<Right>(), static_cast<Right*>(shared.get()));
  EXPECT_EQ(value.As<Right*>()->right, 2);
  EXPECT_EQ(value.Find<int>(), nullptr);
  EXPECT_THROW(value.As<int>(), ConversionError);
  // Values share a record of their own, unless its type is copied.
  const Value first = Value::Of(*shared);
  const Value second = first;
  // Writes through the copy and shows in the first value, but not in the original, which Value::Of
  // copied.
  second.Find<Both>()->right = 9;
  EXPECT_EQ(first.Find<Both>()->right, 9);
  EXPECT_EQ(shared->right, 2);
}

TEST(Value, ConvertsAsScriptsExpect) {
  EXPECT_EQ(Value::Of(2.5).To<int32_t>(), 2);
  EXPECT_EQ(Value::Of("12").To<int64_t>(), 12);
  EXPECT_EQ(Value::Of(true).To<std::string>(), "True");
  EXPECT_EQ(Value().To<std::string>(), "");
  EXPECT_EQ(Value::Of(int8_t{-3}).ToInt64(), -3);
  EXPECT_EQ(Value::Of(~uint64_t{0}).ToText(), "18446744073709551615");
  // 3e9 is above 2147483647, the largest int32_t; a number out of range throws instead of
  // wrapping.
  EXPECT_THROW(Value::Of(3e9).To<int32_t>(), ConversionError);
  EXPECT_THROW(Value::Of(300).To<uint8_t>(), ConversionError);
  EXPECT_TRUE(Value::Of(1) == Value::Of(1.0));
  EXPECT_FALSE(Value::Of("1") == Value::Of(1));
}

TEST(Type, CallsMethodsByName) {
  Registry::Add<Both>();
  Both both;
  const Type& type = TypeOf<Both>();
  const Value arguments[] = {Value::Of(3), Value::Of(1.5f)};
  // 2 + 3 + 1.5 is 6.5, cut to 6.
  EXPECT_EQ(type.GetMethods()[0].Call(&both, arguments).ToInt32(), 6);
  const Value text = Value::Of("n");
  EXPECT_EQ(type.GetMethods()[1].Call(&both, {&text, 1}).ToText(), "n2");
}

TEST(Type, StoresFieldsOfAllBases) {
  Registry::Add<Both>();
  Registry::Add<Colour>();
  NoReferences context;
  Both both;
  // Enum names are read in either case, and the unknown key "new" is skipped.
  ReadFields(&both, TypeOf<Both>(), Json::Parse(R"({"right":5,"numbers":[1,2],"colour":"green","new":1})"),
             context);
  EXPECT_EQ(both.right, 5);
  EXPECT_EQ(both.colour, Colour::Green);
  // Fields of the bases come first. Left describes none, so "left" is missing.
  EXPECT_EQ(WriteFields(&both, TypeOf<Both>(), context).Write(),
            R"({"right":5,"numbers":[1,2],"colour":"Green"})");
  EXPECT_THROW(ReadFields(&both, TypeOf<Both>(), Json::Parse(R"({"numbers":3})"), context), JsonError);
}

}  // namespace
}  // namespace engine
