// Lets scripts make, test, walk, change and sort the JSON values of messages in place.
// Most operations call a script function with one argument: an array object of the values that they list.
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
  // Stands before the first member until MoveNext; `Current` is the member.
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
  // f([key, value, index])
  static void ObjectEach(engine::JsonObject& o, const engine::ScriptFunction& f);
  // Leaves out empty results, as ArrayMap does.
  static engine::Json ObjectMap(engine::JsonObject& o, const engine::ScriptFunction& f);
  // f([memo, key, value]); an empty result ends it, here and in ArrayReduce.
  static engine::Value ObjectReduce(engine::JsonObject& o, engine::Value memo,
                                    const engine::ScriptFunction& f);

  // The first element that f([element]) accepts, when that is an object.
  static engine::Json ArrayFindIf(engine::JsonArray& a, const engine::ScriptFunction& f);
  static void ArrayRemove(engine::JsonArray& a, const engine::Json& o);
  static void ArrayInsert(engine::JsonArray& a, const engine::Json& o);
  static void ArrayRemoveIf(engine::JsonArray& a, const engine::ScriptFunction& f);
  // f(element, index); the array may grow meanwhile.
  static void ArrayEach(engine::JsonArray& a, const engine::ScriptFunction& f);
  static bool ArrayAllOf(engine::JsonArray& a, const engine::ScriptFunction& f);
  static bool ArrayAnyOf(engine::JsonArray& a, const engine::ScriptFunction& f);
  static int32_t ArrayIndexOf(const engine::JsonArray& a, const engine::Json& o);
  // f([element, index])
  static engine::Json ArrayMap(engine::JsonArray& a, const engine::ScriptFunction& f);
  // f([memo, element])
  static engine::Value ArrayReduce(engine::JsonArray& a, engine::Value memo, const engine::ScriptFunction& f);
  // f([l, r]) gives a number; its whole part tells the order.
  static void ArraySortBy(engine::JsonArray& a, const engine::ScriptFunction& f);
};

}  // namespace script_bridge
