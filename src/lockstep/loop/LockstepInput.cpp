#include "lockstep/loop/LockstepInput.h"

namespace battle {
namespace {

using engine::Json;
using engine::JsonKind;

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

// Objects travel as lists of their members, anything else as it is.
Json WriteParameters(const Json& parameters) {
  if (!parameters.IsObject()) return parameters;
  Json list = Json::Array();
  for (const auto& [name, value] : parameters.Members()) {
    list.Elements().Add(
        Json::Object({{"name", name}, {"value", value}, {"valueType", KindName(value.Kind())}}));
  }
  return list;
}

}  // namespace

void DescribeType(engine::TypeBuilder<BattleKeyType>& type) {
  type.Name("BattleKeyType")
      .Enumerator("Attack", BattleKeyType::Attack)
      .Enumerator("Move", BattleKeyType::Move)
      .Enumerator("Skill", BattleKeyType::Skill)
      .Enumerator("ChangeDir", BattleKeyType::ChangeDir)
      .Enumerator("SkillAxis", BattleKeyType::SkillAxis)
      .Enumerator("None", BattleKeyType::None)
      .Enumerator("KeyCount", BattleKeyType::KeyCount);
}
void DescribeType(engine::TypeBuilder<BattleKeyState>& type) {
  type.Name("BattleKeyState")
      .Enumerator("KeyNone", BattleKeyState::KeyNone)
      .Enumerator("KeyDown", BattleKeyState::KeyDown)
      .Enumerator("KeyUp", BattleKeyState::KeyUp);
}

bool LockstepInput::IsEquals(const LockstepInput& other) const {
  return key == other.key && state == other.state && dir == other.dir && storageValue == other.storageValue;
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
  const bool empty = eventParams.IsNull() || (eventParams.IsObject() && eventParams.Members().Size() == 0);
  if (!empty) json.Members().Add("eventParams", WriteParameters(eventParams));
  return json;
}

LockstepInput LockstepInput::FromJson(const Json& json) {
  const engine::JsonObject& members = json.Members();
  LockstepInput input;
  input.eventParams = members.Get("eventParams");
  input.eventID = members.Get("eventID").ToInt32();
  if (input.eventID != 0) {
    // An event must not touch the state of any key.
    input.key = BattleKeyType::None;
    return input;
  }
  input.key = static_cast<BattleKeyType>(members.Get("key").ToInt32());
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
  return input;
}

}  // namespace battle
