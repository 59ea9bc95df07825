/*
 * Gives scripts functions to walk, search, convert and change JSON objects and arrays. Most
 * callbacks run through CallWith, which hands over the arguments as one array; ArrayEach passes
 * them separately. A callback's "none" has a meaning of its own: the map functions leave the
 * result out, and the reduce functions stop. Enumerators start before the first entry, so MoveNext
 * has to be called before Current is read.
 */
#include "script_bridge/JsonTableHelper.h"

#include <algorithm>

namespace script_bridge {

using engine::Json;
using engine::JsonArray;
using engine::JsonObject;
using engine::ScriptFunction;
using engine::Value;

namespace {

// Packs the arguments into one array value, so the script function gets a single parameter with,
// for example, key, value and index in it.
template <class... A>
Value CallWith(const ScriptFunction& f, const A&... listed) {
  const Value array = Value::Of(std::vector<Value>{Value::Of(listed)...});
  return f.CallOne({&array, 1});
}

// Sorts by merging. Scripts may compare inconsistently: std::sort could then access memory outside of
// `items`.
template <class T, class Before>
void MergeSort(std::span<T> items, Before&& before) {
  if (items.size() < 2) return;
  const size_t middle = items.size() / 2;
  MergeSort(items.first(middle), before);
  MergeSort(items.subspan(middle), before);
  std::vector<T> merged;
  merged.reserve(items.size());
  size_t left = 0, right = middle;
  // The right element goes first only if it is strictly before the left one, so equal elements
  // keep their order. The bounds don't depend on the answers: a contradictory `before` can spoil
  // the order, but no element is lost or doubled.
  while (left < middle && right < items.size())
    merged.push_back(before(items[right], items[left]) ? items[right++] : items[left++]);
  // One of the two halves is used up here, so only one of these lines adds anything.
  merged.insert(merged.end(), items.begin() + left, items.begin() + middle);
  merged.insert(merged.end(), items.begin() + right, items.end());
  std::ranges::copy(merged, items.begin());
}

// Returns whether `f` gives this answer for at least one element. Stops at the first one.
bool HasAnswer(JsonArray& a, const ScriptFunction& f, bool answer) {
  for (const Json& element : a) {
    if (CallWith(f, element).IsTrue() == answer) return true;
  }
  return false;
}

// Drops "none", so the result of a map can be shorter than its input, and positions in the two
// needn't match.
void AddResult(Json& results, const Value& result) {
  if (!result.IsNone()) results.Elements().Add(result.To<Json>());
}

}  // namespace

void JsonTableHelper::Pair::Describe(engine::TypeBuilder<Pair>& type) {
  type.Properties<&Pair::Key, &Pair::Value>();
}

void JsonTableHelper::Enumerator::Describe(engine::TypeBuilder<Enumerator>& type) {
  type.Property("Current", [](Enumerator& self) {
    // Gives a null pair before the first MoveNext and after the last entry.
    if (!self.at || *self.at == self.object->end()) return std::shared_ptr<Pair>();
    const JsonObject::Entry& entry = **self.at;
    return std::make_shared<Pair>(Pair{entry.key, entry.value});
  });
}

void JsonTableHelper::Describe(engine::TypeBuilder<JsonTableHelper>& type) {
  engine::AddTypes<Pair, Enumerator>();
  type.StaticMethods<&NewJsonObject, &NewJsonArray, &ContainsKey, &GetEnumerator, &MoveNext, &ObjectPairs,
                     &ObjectValues, &ObjectEach, &ObjectMap, &ObjectReduce, &ArrayFindIf, &ArrayRemove,
                     &ArrayInsert, &ArrayRemoveIf, &ArrayEach, &ArrayAllOf, &ArrayAnyOf, &ArrayIndexOf,
                     &ArrayMap, &ArrayReduce, &ArraySortBy>();
}

// ---- Objects

bool JsonTableHelper::ContainsKey(const JsonObject& jsObj, const std::string& key) {
  return jsObj.Contains(key);
}

// The enumerator shares ownership of the object, so the object lives at least as long. Its
// position stays empty until MoveNext is called.
std::shared_ptr<JsonTableHelper::Enumerator> JsonTableHelper::GetEnumerator(
    const std::shared_ptr<JsonObject>& jsObj) {
  if (!jsObj) throw std::invalid_argument("there is no object to walk");
  return std::make_shared<Enumerator>(Enumerator{jsObj, {}});
}

// The first call goes to the first entry, later ones go one further. At the end the position stays
// put and the answer remains false, so further calls do no harm. An empty object gives false at
// once.
bool JsonTableHelper::MoveNext(Enumerator& enumerator) {
  const auto end = enumerator.object->end();
  if (!enumerator.at) {
    enumerator.at = enumerator.object->begin();
  } else if (*enumerator.at != end) {
    ++*enumerator.at;
  }
  return *enumerator.at != end;
}

// Returns a list of [key, value] arrays, such as [["a", 1], ["b", 2]].
Json JsonTableHelper::ObjectPairs(JsonObject& o) {
  Json pairs = Json::Array();
  for (const auto& [key, value] : o) pairs.Elements().Add(Json::Array({key, value}));
  return pairs;
}

Json JsonTableHelper::ObjectValues(JsonObject& o) {
  Json values = Json::Array();
  for (const auto& [key, value] : o) values.Elements().Add(value);
  return values;
}

void JsonTableHelper::ObjectEach(JsonObject& o, const ScriptFunction& f) {
  int32_t index = 0;
  for (const auto& [key, value] : o) CallWith(f, key, value, index++);
}

Json JsonTableHelper::ObjectMap(JsonObject& o, const ScriptFunction& f) {
  Json results = Json::Array();
  int32_t index = 0;
  for (const auto& [key, value] : o) AddResult(results, CallWith(f, key, value, index++));
  return results;
}

// Passes the result of each call on to the next as `memo`. "None" from the function ends the loop
// and is returned; a `memo` that is "none" from the start doesn't prevent the first call.
Value JsonTableHelper::ObjectReduce(JsonObject& o, Value memo, const ScriptFunction& f) {
  for (const auto& [key, value] : o) {
    memo = CallWith(f, memo, key, value);
    if (memo.IsNone()) break;
  }
  return memo;
}

// ---- Arrays

Json JsonTableHelper::ArrayFindIf(JsonArray& a, const ScriptFunction& f) {
  for (const Json& element : a) {
    const Json found = element;
    // The first accepted element ends the search, even if it isn't an object; the result is null
    // then.
    if (CallWith(f, found).IsTrue()) return found.IsObject() ? found : Json();
  }
  return {};
}

// Removes only the first equal element, and nothing if there is none.
void JsonTableHelper::ArrayRemove(JsonArray& a, const Json& o) {
  const int32_t index = ArrayIndexOf(a, o);
  if (index >= 0) a.RemoveAt(static_cast<size_t>(index));
}

// Adds at the end; there is no position to choose.
void JsonTableHelper::ArrayInsert(JsonArray& a, const Json& o) {
  a.Add(o);
}

// Removes at most one element. As ArrayFindIf returns only objects, an accepted number or string
// stays in the array. The object is looked up again by comparison, so the first equal one goes.
void JsonTableHelper::ArrayRemoveIf(JsonArray& a, const ScriptFunction& f) {
  const Json found = ArrayFindIf(a, f);
  if (!found.IsNull()) ArrayRemove(a, found);
}

void JsonTableHelper::ArrayEach(JsonArray& a, const ScriptFunction& f) {
  // The size is read again in each round, so the function may change the array: added elements are
  // visited too, and after removing the current one the next is skipped.
  for (size_t i = 0; i < a.Size(); ++i) {
    const Value arguments[] = {Value::Of(a.At(i)), Value::Of(static_cast<int32_t>(i))};
    f(arguments);
  }
}

// Looks for a refusal, so an empty array gives true. ArrayAnyOf gives false for it.
bool JsonTableHelper::ArrayAllOf(JsonArray& a, const ScriptFunction& f) {
  return !HasAnswer(a, f, false);
}

bool JsonTableHelper::ArrayAnyOf(JsonArray& a, const ScriptFunction& f) {
  return HasAnswer(a, f, true);
}

int32_t JsonTableHelper::ArrayIndexOf(const JsonArray& a, const Json& o) {
  const auto found = std::ranges::find(a.Items(), o);
  return found == a.Items().end() ? -1 : static_cast<int32_t>(found - a.Items().begin());
}

Json JsonTableHelper::ArrayMap(JsonArray& a, const ScriptFunction& f) {
  Json results = Json::Array();
  int32_t index = 0;
  for (const Json& element : a) AddResult(results, CallWith(f, element, index++));
  return results;
}

// Works like ObjectReduce, but the function gets only `memo` and the element.
Value JsonTableHelper::ArrayReduce(JsonArray& a, Value memo, const ScriptFunction& f) {
  for (const Json& element : a) {
    memo = CallWith(f, memo, element);
    if (memo.IsNone()) break;
  }
  return memo;
}

// `f` returns a negative number if its first element belongs before the second. The sorting is
// done on a separate list, so the array keeps its old order while `f` runs, and also if `f`
// throws.
void JsonTableHelper::ArraySortBy(JsonArray& a, const ScriptFunction& f) {
  std::vector<Json> sorted = a.Items();
  MergeSort(std::span(sorted), [&](const Json& l, const Json& r) {
    // The fraction is cut off first, so -0.5 becomes 0 and counts as equal.
    return engine::TruncateTo<int32_t>(CallWith(f, l, r).ToDouble()) < 0;
  });
  a.Replace(std::move(sorted));
}

}  // namespace script_bridge
