// Lets scripts create, read, change and sort JSON values, such as those in messages from the server. Several
// functions call a script function `f` for each element. In f([a, b]) the brackets mean that `f` gets one
// argument, an array with these values.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_bridge {

class JsonTableHelper {
 public:
  struct Pair {
    static void Describe(engine::TypeBuilder<Pair>& type);
    std::string Key;
    engine::Json Value;
  };
  // Walks through the members of an object, for scripts. `MoveNext` must be called before the first member,
  // too.
  struct Enumerator {
    static void Describe(engine::TypeBuilder<Enumerator>& type);
    std::shared_ptr<engine::JsonObject> object;
    std::optional<engine::JsonObject::Iterator> at;
  };
  static void Describe(engine::TypeBuilder<JsonTableHelper>& type);

  static engine::Json NewJsonObject() { return engine::Json::Object(); }
  static engine::Json NewJsonArray() { return engine::Json::Array(); }

  static bool ContainsKey(const engine::JsonObject& jsObj, const std::string& key);
  static std::shared_ptr<Enumerator> GetEnumerator(const std::shared_ptr<engine::JsonObject>& jsObj);
  static bool MoveNext(Enumerator& enumerator);
  static engine::Json ObjectPairs(engine::JsonObject& o);
  static engine::Json ObjectValues(engine::JsonObject& o);
  // Calls f([key, value, index]) for each member of the object.
  static void ObjectEach(engine::JsonObject& o, const engine::ScriptFunction& f);
  // Calls f([key, value, index]) for each member, and returns an array of the results. Leaves out empty
  // results.
  static engine::Json ObjectMap(engine::JsonObject& o, const engine::ScriptFunction& f);
  // Calls f([memo, key, value]) for each member. `memo` is the result of the call before, at first the
  // argument `memo`. Returns the last result. Stops at an empty result.
  static engine::Value ObjectReduce(engine::JsonObject& o, engine::Value memo,
                                    const engine::ScriptFunction& f);

  // Calls `f` with one-element arrays until it returns true. Returns that element, or null for a non-object.
  static engine::Json ArrayFindIf(engine::JsonArray& a, const engine::ScriptFunction& f);
  static void ArrayRemove(engine::JsonArray& a, const engine::Json& o);
  static void ArrayInsert(engine::JsonArray& a, const engine::Json& o);
  static void ArrayRemoveIf(engine::JsonArray& a, const engine::ScriptFunction& f);
  // Calls f(element, index) for each element. `f` may add elements to the array meanwhile.
  static void ArrayEach(engine::JsonArray& a, const engine::ScriptFunction& f);
  static bool ArrayAllOf(engine::JsonArray& a, const engine::ScriptFunction& f);
  static bool ArrayAnyOf(engine::JsonArray& a, const engine::ScriptFunction& f);
  static int32_t ArrayIndexOf(const engine::JsonArray& a, const engine::Json& o);
  // Calls f([element, index]) for each element, and returns an array of the results. Leaves out empty
  // results.
  static engine::Json ArrayMap(engine::JsonArray& a, const engine::ScriptFunction& f);
  // Calls f([memo, element]) for each element. `memo` is the result of the call before, as in `ObjectReduce`.
  static engine::Value ArrayReduce(engine::JsonArray& a, engine::Value memo, const engine::ScriptFunction& f);
  // Sorts the array. f([l, r]) returns a number, of which only the integer part counts: it is negative if `l`
  // comes before `r`.
  static void ArraySortBy(engine::JsonArray& a, const engine::ScriptFunction& f);
};

}  // namespace script_bridge
