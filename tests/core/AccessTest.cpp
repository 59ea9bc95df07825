/*
 * Exercises the helpers that read script tables, JSON, lists and texts, together with the masked
 * number types and the attaching of scene objects. Most tests call a helper on a small literal
 * input and pin the result at an edge: a missing key, a wrong type, an index out of range or an
 * empty text. The script tests go through Table, an in-memory body that MakeTable fills and wraps,
 * so they need no script runtime. Where a helper reports instead of throwing, a LogCapture created
 * beforehand collects the lines.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "core/Directions.h"
#include "core/JsonAccess.h"
#include "core/JsonUtil.h"
#include "core/ListOperations.h"
#include "core/ScriptTableAccess.h"
#include "core/TextOperations.h"
#include "core/UtilExTools.h"
#include "core/unused/HashCodeExtension.h"
#include "core/unused/StrExt.h"

namespace core {
namespace {

using engine::Value;
using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;
using testing::ElementsAre;

// A script table that works without a script runtime.
struct Table final : engine::ScriptTable::Body {
  Value Get(std::string_view key) const override {
    const auto found = named.find(std::string(key));
    return found == named.end() ? Value() : found->second;
  }
  Value Get(int64_t index) const override {
    // Indices start at 1 as in scripts, so index 1 reads list[0]; anything outside 1 to Length()
    // gives an empty Value.
    return index >= 1 && index <= Length() ? list[static_cast<size_t>(index - 1)] : Value();
  }
  void Set(std::string_view key, const Value& value) override { named[std::string(key)] = value; }
  // The index is ignored and the value appended, so any write by index makes the list longer.
  // WalksTheArrayPart relies on this.
  void Set(int64_t, const Value& value) override { list.push_back(value); }
  int64_t Length() const override { return static_cast<int64_t>(list.size()); }
  void ForEach(const std::function<bool(const Value&, const Value&)>&) const override {}
  bool Same(const Body& other) const override { return this == &other; }
  std::map<std::string, Value> named;
  std::vector<Value> list;
};

// The returned ScriptTable shares ownership of the body, which therefore outlives this function.
engine::ScriptTable MakeTable(std::map<std::string, Value> named, std::vector<Value> list = {}) {
  auto table = std::make_shared<Table>();
  table->named = std::move(named);
  table->list = std::move(list);
  return engine::ScriptTable(table);
}

TEST(ScriptTableAccess, ConvertsAndNeverFailsOnAMissingKey) {
  const auto t = MakeTable({{"half", Value::Of(2.5)},
                            {"next", Value::Of(3.5)},
                            {"yes", Value::Of(true)},
                            {"text", Value::Of("x")},
                            {"pos", Value::Of(LVector3::up)}});
  // The number is taken as the raw fixed-point integer, and halves go to the even neighbour: 2.5
  // becomes raw 2, while 3.5 below becomes 4.
  EXPECT_EQ(CommonExtern::GetLFloat(t, "half"), LFloat::FromRaw(2));
  EXPECT_EQ(CommonExtern::GetInt(t, "next"), 4);
  EXPECT_EQ(CommonExtern::GetString(t, "yes"), "True");
  EXPECT_EQ(CommonExtern::GetString(t, "none"), "");
  EXPECT_EQ(CommonExtern::GetLVector3(t, "pos"), LVector3::up);
  EXPECT_THROW(CommonExtern::GetLVector3(t, "half"), engine::ConversionError);
  EXPECT_THROW(CommonExtern::GetInt(t, "text"), engine::ConversionError);
  engine::ScriptTable inner;
  // The result tells whether the key exists, not whether the value fits: "half" is a number, so
  // the call returns true but leaves inner empty.
  EXPECT_TRUE(CommonExtern::TryGetValue(t, "half", inner));
  EXPECT_FALSE(inner);
  EncryptedInt masked = 7;
  EXPECT_FALSE(CommonExtern::TryGetValue(t, "none", masked));
  // A missing key also resets the output, so the earlier 7 does not survive.
  EXPECT_EQ(masked, 0);
  // Table::Set would add the key, so it is the helper that must refuse to write to one that does
  // not exist.
  CommonExtern::SetFloat(t, "none", 1);
  EXPECT_FALSE(CommonExtern::ContainsKey(t, "none"));
}

TEST(ScriptTableAccess, WalksTheArrayPart) {
  const auto t = MakeTable({}, {Value::Of(10.0), Value::Of(20.0)});
  std::vector<double> seen;
  for (const double number : CommonExtern::GetArrayEnumerator<double>(t)) {
    seen.push_back(number);
    // Grows the table in each round. The walk has to keep to the length it started with, or it
    // would meet the new elements and not end.
    t->Set(99, Value::Of(0.0));
  }
  EXPECT_THAT(seen, ElementsAre(10, 20));
  EXPECT_EQ(CommonExtern::ArrayFindIf<double>(t, [](double n) { return n > 10; }), 20);
}

TEST(JsonAccess, WarnsOnceForAMissingKeyAndNeverAddsOne) {
  const engine::LogCapture log;
  const engine::Json jo = engine::Json::Object({{"n", 1.5}});
  EXPECT_EQ(CommonExtern::GetString(jo, "n"), "1.5");
  // The loose getter gives 0 without a log line; SetInt below is the call that warns.
  EXPECT_EQ(CommonExtern::GetIntLoosely(jo, "x"), 0);
  EXPECT_TRUE(log.Lines().empty());
  CommonExtern::SetInt(jo, "x", 1);
  EXPECT_FALSE(jo.Members().Contains("x"));
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_EQ(log.Lines()[0].text, "Cannot find the key [x] in the json object [{\"n\":1.5}]");
}

TEST(JsonAccess, BubbleSortComparesInAFixedOrder) {
  std::vector<int> list = {5, 1, 4, 2, 3};
  int comparisons = 0;
  const auto compare = [&](int a, int b) { return ++comparisons, a - b; };
  CommonExtern::BubbleSort(list, compare, 2);
  EXPECT_THAT(std::vector<int>(list.begin(), list.begin() + 2), ElementsAre(1, 2));
  // Each pass settles one element at the front, so two passes over five elements cost 4 + 3 = 7
  // comparisons.
  EXPECT_EQ(comparisons, 7);
  // A count above the list's size sorts the whole list.
  CommonExtern::BubbleSort(list, compare, 9);
  EXPECT_THAT(list, ElementsAre(1, 2, 3, 4, 5));
}

TEST(JsonAccess, SearchesAndRefillsLists) {
  const std::vector<int> array = {1, 2};
  EXPECT_TRUE(CommonExtern::Contains(std::span(array), 2));
  EXPECT_FALSE(CommonExtern::ContainsElement(std::span(array), 3));
  std::vector<std::string> texts = {"old"};
  const Value values[] = {Value::Of("a"), Value()};
  CommonExtern::GetElements<std::string>(values, texts);
  // GetElements appends behind what the list already holds, and an empty Value becomes an empty
  // text.
  EXPECT_THAT(texts, ElementsAre("old", "a", ""));
  EXPECT_THROW(CommonExtern::GetElements<std::string>(std::array{Value::Of(1)}, texts),
               engine::ConversionError);
  CommonExtern::Refill(texts, std::vector<std::string>{});
  EXPECT_TRUE(texts.empty());
  const uint8_t bytes[] = {'a', 'b', 'c'};
  EXPECT_EQ(CommonExtern::GetSubString(bytes, 1, 2), "bc");
  // Start 2 with length 2 would need four bytes, but there are three.
  EXPECT_THROW(CommonExtern::GetSubString(bytes, 2, 2), std::out_of_range);
}

TEST(JsonAccess, FlattensDirections) {
  // Nothing is left once y is cleared, and a zero vector has no direction, so forward stands in
  // for it.
  EXPECT_EQ(CommonExtern::ClearYAndNormalize(LVector3(0, 5, 0)), LVector3::forward);
  // (3, 0, 4) has length 5, which gives 0.6 and 0.8, or 6000 and 8000 in raw ten-thousandths.
  EXPECT_EQ(CommonExtern::ClearYAndNormalize(LVector3(3, 7, 4)), LVector3::FromRaw(6000, 0, 8000));
}

TEST(EncryptedNumber, GivesBackExactlyWhatWasStored) {
  // Exact equality is meant here: masking must not lose a single bit, even for tiny or negative
  // values.
  for (const double value : {0.0, 0.1, -1e-300, 1.5}) EXPECT_EQ(EncryptedDouble(value), value);
  EXPECT_EQ(EncryptedInt(std::numeric_limits<int32_t>::min()), std::numeric_limits<int32_t>::min());
  EXPECT_EQ(EncryptedFloat(), 0.0f);
  const EncryptedFloat masked = 1.5f;
  EXPECT_NE(masked.Masked(), std::bit_cast<uint32_t>(1.5f));
}

TEST(EncryptedNumber, CountsLikeAPlainNumber) {
  EncryptedInt number = 7;
  number += EncryptedInt(3);
  number *= 1.55f;
  --number;
  // Fractions are dropped on the way back to an integer: 7 + 3 = 10, times 1.55 gives 15, less one
  // is 14. Below, 14 / 4 gives 3 and then 2.
  EXPECT_EQ(number, 14);
  number /= 4;
  EXPECT_EQ(number -= 1, 2);
}

struct Record {
  // Makes the two fields known by name; the JSON keys in the test below match these names.
  static void Describe(engine::TypeBuilder<Record>& type) {
    type.Name("Test.Record").Fields<&Record::speed, &Record::points>();
  }
  LFloat speed;
  std::vector<LVector3> points;
};

TEST(JsonUtil, CarriesFixedPointAsRawIntegers) {
  engine::Registry::Add<Record>();
  using namespace Lockstep::Util;
  const auto record = JsonUtil::ToObject<Record>(R"({"speed":25000,"points":[[1,2,3]]})");
  // 25000 is read as the raw value, which stands for 2.5, and is written back as the same integer.
  EXPECT_EQ(record.speed, LFloat::FromRaw(25000));
  EXPECT_THAT(JsonUtil::ToJson(record), testing::HasSubstr("{\n  \"speed\": 25000,\n"));
  EXPECT_EQ(JsonUtil::ConvertJsonString(""), "");
}

TEST(UtilEx, ListsInTexts) {
  std::vector<int32_t> list = {9};
  const struct {
    // `plain` is the result without a default, where empty pieces are skipped; `filled` is the
    // result with default 0, which takes their place. An empty text has no pieces, but ";" has two
    // empty ones.
    std::string_view text;
    std::vector<int32_t> plain, filled;
  } kCases[] = {{"1;;3", {1, 3}, {1, 0, 3}}, {"5;", {5}, {5, 0}}, {"", {}, {}}, {";", {}, {0, 0}}};
  for (const auto& [text, plain, filled] : kCases) {
    UtilEx::GetList(text, list, UtilEx::ToInt);
    // The list still holds the values of the call before, so this also shows that GetList replaces
    // them.
    EXPECT_EQ(list, plain) << text;
    UtilEx::GetList(text, list, UtilEx::ToInt, 0);
    EXPECT_EQ(list, filled) << text;
  }
  // An index past the end is held to the last element, so 6 comes back and not the 0 passed along.
  EXPECT_EQ(UtilEx::GetValueByIndex(std::vector<int>{4, 5, 6}, 7, 0), 6);
}

TEST(UtilEx, Texts) {
  EXPECT_EQ(UtilEx::ConvertIntToStringNoGC_0P_To_100P(150), "100%");
  EXPECT_EQ(UtilEx::ConvertIntToStringNoGC_x0_To_x100(-2), "x0");
  // With two numbers z becomes 1, not 0. In the next case the fourth piece is not even parsed.
  EXPECT_EQ(UtilEx::ParseVector3("2,3", ','), (engine::Vector3{2, 3, 1}));
  EXPECT_EQ(UtilEx::ParseVector3("1,2,3,x", ','), (engine::Vector3{1, 2, 3}));
  EXPECT_EQ(UtilEx::RemoveClonePostfix("Orc(Clone)(Clone)"), "Orc");
  // The text is gone through once: a postfix that forms only after the removal stays.
  EXPECT_EQ(UtilEx::RemoveClonePostfix("(Cl(Clone)one)"), "(Clone)");
  const uint8_t bytes[] = {0x0A, 0xFF};
  // Two bytes give four digits, padded on the left to 32.
  EXPECT_EQ(UtilEx::toHexString(bytes), std::string(28, '0') + "0aff");
  EXPECT_TRUE(UtilEx::ContainChinese("a一"));
  EXPECT_FALSE(UtilEx::ContainChinese("aé。"));
  EXPECT_EQ(UtilEx::MakeDebugString(std::map<std::string, int>{{"a", 1}, {"b", 2}}), "{a=1,b=2}");
  EXPECT_EQ(StrExt::Format("{0}/{1}", 120, 300), "120/300");
  const engine::LogCapture log;
  // Brackets and quotes add 4 characters, so the JSON text is 25000 long; its last logged part
  // carries 5000 of them.
  UtilEx::PrintJsonObject("h", engine::Json::Array({std::string(24996, 'x')}));
  ASSERT_EQ(log.Lines().size(), 4u);
  EXPECT_EQ(log.Lines()[3].text.size(), std::string("----[PART03]:").size() + 5000);
}

TEST(HashCodeExtension, IsTheSameEverywhere) {
  using Lockstep::Util::HashCodeExtension::GetHash;
  // Small differences are lost in the hash: 0.1229 and 0 share one, so equal hashes do not prove
  // equal values.
  EXPECT_EQ(GetHash(LFloat::FromRaw(1229)), GetHash(LFloat::zero));
  EXPECT_EQ(GetHash(LVector3::zero), 138);
  EXPECT_EQ(GetHash(int64_t{-1}), -1);
}

TEST(SceneOperations, AttachKeepsTheChosenSize) {
  engine::World world;
  // The parent's scale is 2 and the child's 3. Identify ends at 1 * 2, KeepSelfSize needs a local
  // scale of 1.5 to stay at 3, and KeepSelfScale gives 3 * 2.
  for (const auto& [mode, size] : {std::pair{AttachScaleMode::Identify, 2.0f},
                                   {AttachScaleMode::KeepSelfSize, 3.0f},
                                   {AttachScaleMode::KeepSelfScale, 6.0f}}) {
    engine::Transform& parent = world.CreateObject("parent").GetTransform();
    parent.SetLocalScale({2, 2, 2});
    engine::Transform& child = world.CreateObject("child").GetTransform();
    child.SetLocalScale({3, 3, 3});
    CommonExtern::AttachToParent(child, parent, mode);
    EXPECT_EQ(child.GetLossyScale().x, size);
  }
  engine::Transform& page = world.CreateObject("page").GetTransform();
  page.SetLocalScale({0, 0, 0});
  engine::Transform& late = world.CreateObject("late").GetTransform();
  late.SetLocalScale({3, 3, 3});
  CommonExtern::AttachToParent(late, page, AttachScaleMode::KeepSelfSize);
  // A parent of scale 0 cannot be divided by, so the child keeps its local scale.
  EXPECT_EQ(late.GetLocalScale().x, 3);
}

}  // namespace
}  // namespace core
