/*
 * Converts a single input to JSON and back, and limits its values. Keys travel as raw fixed-point
 * integers, so no rounding can make clients differ. Events travel with their parameters as a list
 * of names, values and type names, which `WriteParameters` builds and `ReadParameters` turns into
 * an object again. `FromJson` leaves the parameters as received, so whoever hands them to a
 * handler has to call `ReadParameters`.
 */
#include "lockstep/loop/LockstepInput.h"

#include <algorithm>

#include "engine/base/JsonBuilder.h"

namespace battle {
namespace {

using engine::Json;
using engine::JsonKind;

// These names are part of the sent and recorded form: `WriteParameters` stores them and
// `ReadValue` compares with them, so changing one breaks the reading of existing recordings.
const char* KindName(JsonKind kind) {
  switch (kind) {
    case JsonKind::Null:
      return "Null";
    case JsonKind::Boolean:
      return "Boolean";
    case JsonKind::Integer:
      return "Int64";
    case JsonKind::Single:
      return "Single";
    case JsonKind::Double:
      return "Double";
    case JsonKind::String:
      return "String";
    case JsonKind::Array:
      return "Array";
    case JsonKind::Object:
      return "Object";
  }
  return "";
}

// Converts back from text: some servers pass on texts only.
Json ReadValue(const Json& value, std::string_view kind) {
  if (kind == KindName(JsonKind::Integer)) return value.ToInt64();
  if (kind == KindName(JsonKind::Boolean)) return value.ToBool();
  if (kind == KindName(JsonKind::Single)) return value.ToFloat();
  if (kind == KindName(JsonKind::Double)) return value.ToDouble();
  const bool isContainer = kind == KindName(JsonKind::Array) || kind == KindName(JsonKind::Object);
  // Texts, nulls, values of an unknown kind and containers that arrived as such stay as they are.
  // Only a container that arrived as text is parsed below.
  if (!isContainer || !value.IsString()) return value;
  // More values than any input needs. The nesting is limited because a recording can't hold more.
  constexpr engine::JsonLimits kLimits{.values = 4096, .depth = 128};
  return ParseJson(value.String(), kLimits);
}

bool IsParameter(const Json& element) {
  return element.IsObject() && element.Members().Contains("name") && element.Members().Contains("value");
}

}  // namespace

bool LockstepInput::IsEquals(const LockstepInput& other) const {
  return key == other.key && state == other.state && dir == other.dir && storageValue == other.storageValue;
}

void LockstepInput::Clamp() {
  // A unit direction may be slightly longer than 1 after rounding; it must arrive unchanged.
  constexpr LFloat kLongest = LFloat::FromRaw(10010);
  storageValue = std::clamp(storageValue, LFloat::zero, LFloat::one);
  // Larger values would overflow in `magnitude`.
  dir.x = std::clamp(dir.x, -LFloat::two, LFloat::two);
  dir.z = std::clamp(dir.z, -LFloat::two, LFloat::two);
  // Set before the length is measured, so that only the horizontal part counts.
  dir.y = LFloat::zero;
  // Shorter directions keep their length, and zero is never normalized. For example, (3, 0, 4) is
  // first cut to (2, 0, 2) and then becomes about (0.71, 0, 0.71).
  if (dir.magnitude() > kLongest) dir.Normalize();
}

Json LockstepInput::WriteParameters(const Json& parameters) {
  // An object such as {"id": 7} becomes [{"name": "id", "value": 7, "valueType": "Int64"}];
  // anything else is sent unchanged.
  if (!parameters.IsObject()) return parameters;
  Json list = Json::Array();
  for (const auto& [name, value] : parameters.Members()) {
    list.Elements().Add(
        Json::Object({{"name", name}, {"value", value}, {"valueType", KindName(value.Kind())}}));
  }
  return list;
}

Json LockstepInput::ReadParameters(const Json& parameters) {
  if (parameters.IsNull()) return Json::Object();
  if (!parameters.IsArray()) return parameters;
  const std::vector<Json>& list = parameters.Elements().Items();
  // If one element lacks a name or a value, the list is taken for the event's own array and passed
  // on whole. An empty list passes the test and becomes an empty object.
  if (!std::ranges::all_of(list, IsParameter)) return parameters;
  Json object = Json::Object();
  for (const Json& parameter : list) {
    object.Members().Set(parameter["name"].ToText(),
                         ReadValue(parameter["value"], parameter["valueType"].ToText()));
  }
  return object;
}

Json LockstepInput::ToJson() const {
  if (eventID == 0) {
    return Json::Object({{"key", static_cast<int32_t>(key)},
                         {"state", static_cast<int32_t>(state)},
                         {"dirX", dir.x.RawValue()},
                         {"dirZ", dir.z.RawValue()},
                         {"storageValue", storageValue.RawValue()}});
  }
  Json json = Json::Object({{"eventID", eventID}});
  // Empty parameters can be left out because `ReadParameters` makes an empty object of missing
  // ones.
  const bool empty = eventParams.IsNull() || (eventParams.IsObject() && eventParams.Members().Size() == 0);
  if (!empty) json.Members().Add("eventParams", WriteParameters(eventParams));
  return json;
}

LockstepInput LockstepInput::FromJson(const Json& json) {
  const engine::JsonObject& members = json.Members();
  LockstepInput input;
  // `ToJson` writes no `eventID` for a key, so reading relies on a missing one counting as 0.
  input.eventID = members.Get("eventID").ToInt32();
  if (input.eventID != 0) {
    input.eventParams = members.Get("eventParams");
    // Without this the event would also change the state of a key.
    input.key = BattleKeyType::None;
    return input;
  }
  input.key = static_cast<BattleKeyType>(members.Get("key").ToInt32());
  // The cast accepts any 32-bit number, so the range is tested after it, before the value can be
  // used as a key.
  if (input.key < BattleKeyType::Attack || input.key >= BattleKeyType::KeyCount) {
    throw std::runtime_error(engine::Format("there is no key {0}", input.key));
  }
  input.state = static_cast<BattleKeyState>(members.Get("state").ToInt32());
  if (input.state < BattleKeyState::KeyNone || input.state > BattleKeyState::KeyUp) {
    throw std::runtime_error(engine::Format("no key is in state {0}", static_cast<int32_t>(input.state)));
  }
  input.dir.x = LFloat::FromRaw(members.Get("dirX").ToInt64());
  input.dir.z = LFloat::FromRaw(members.Get("dirZ").ToInt64());
  input.storageValue = LFloat::FromRaw(members.Get("storageValue").ToInt64());
  // `AddInput` applies the same limits to local inputs before they are sent, so the sender and its
  // peers work with the same values.
  input.Clamp();
  return input;
}

}  // namespace battle
