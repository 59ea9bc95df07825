// Lets scripts create, test, iterate, change and sort JSON values of messages in place. Most functions call a
// script function with one argument: an array object of the listed values.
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
  // Initially before the first member; call MoveNext to reach it. `Current` is the current member.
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
  // Calls f([key, value, index]) for each member.
  static void ObjectEach(engine::JsonObject& o, const engine::ScriptFunction& f);
  // Collects the results of f([key, value, index]); like ArrayMap it skips empty ones.
  static engine::Json ObjectMap(engine::JsonObject& o, const engine::ScriptFunction& f);
  // Calls f([memo, key, value]) for each member; its result is the next memo. An empty result ends the loop,
  // here and in ArrayReduce.
  static engine::Value ObjectReduce(engine::JsonObject& o, engine::Value memo,
                                    const engine::ScriptFunction& f);

  // The first element for which f([element]) is true; null if that isn't an object.
  static engine::Json ArrayFindIf(engine::JsonArray& a, const engine::ScriptFunction& f);
  static void ArrayRemove(engine::JsonArray& a, const engine::Json& o);
  static void ArrayInsert(engine::JsonArray& a, const engine::Json& o);
  static void ArrayRemoveIf(engine::JsonArray& a, const engine::ScriptFunction& f);
  // Calls f(element, index) for each element; `f` may append elements.
  static void ArrayEach(engine::JsonArray& a, const engine::ScriptFunction& f);
  static bool ArrayAllOf(engine::JsonArray& a, const engine::ScriptFunction& f);
  static bool ArrayAnyOf(engine::JsonArray& a, const engine::ScriptFunction& f);
  static int32_t ArrayIndexOf(const engine::JsonArray& a, const engine::Json& o);
  // Collects the results of f([element, index]).
  static engine::Json ArrayMap(engine::JsonArray& a, const engine::ScriptFunction& f);
  // Calls f([memo, element]) for each element; its result is the next memo.
  static engine::Value ArrayReduce(engine::JsonArray& a, engine::Value memo, const engine::ScriptFunction& f);
  // f([l, r]) returns a number whose integer part gives the order: negative if l comes first.
  static void ArraySortBy(engine::JsonArray& a, const engine::ScriptFunction& f);
};

}  // namespace script_bridge
