// Helper functions: lists in texts, cached number texts, cached component look-ups, and debug texts.
#pragma once

#include "core/EncryptedNumber.h"
#include "core/SceneOperations.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Split.h"
#include "math/LVector3.h"

namespace UtilEx {

using engine::SceneObject;
using Lockstep::Math::LVector3;

// Means that a target has no position.
inline constexpr LVector3 INVALID_POS = LVector3::FromRaw(0, -100000000, 0);

std::string ToStr(const std::string& text);

// Splits the text at each ';' and converts the parts. Empty parts are skipped, or replaced by `defaultValue`
// if given.
template <class T, class Converter>
void GetList(std::string_view rawStr, std::vector<T>& list, Converter&& converter,
             const T* defaultValue = nullptr) {
  list.clear();
  if (rawStr.empty()) return;
  for (const std::string& piece : engine::Split(rawStr, ';')) {
    if (!piece.empty()) {
      list.push_back(converter(piece));
    } else if (defaultValue) {
      list.push_back(*defaultValue);
    }
  }
}
template <class T, class Converter>
void GetList(std::string_view rawStr, std::vector<T>& list, Converter&& converter,
             const std::type_identity_t<T>& defaultValue) {
  GetList(rawStr, list, converter, &defaultValue);
}
void GetListLFloat(const engine::ScriptTable& lt, std::vector<Lockstep::Math::LFloat>& list);

// An index beyond the end returns the last element; an empty list returns `defaultValue`.
template <class T>
T GetValueByIndex(const std::vector<T>& list, int32_t idx, const std::type_identity_t<T>& defaultValue) {
  if (list.empty()) return defaultValue;
  return list.at(std::min(static_cast<size_t>(idx), list.size() - 1));
}
// Converts an index that starts at 1 to one that starts at 0.
constexpr int32_t GetIndexToArray(int32_t num) {
  return num > 0 ? num - 1 : num;
}

// Parses three numbers, two (the third is then 1), or one for all three.
engine::Vector3 ParseVector3(std::string_view v, char splitter);
std::string FormatVector3(engine::Vector3 v);

template <class State>
State* FindState(const std::vector<State*>& list, std::string_view name) {
  for (State* state : list) {
    if (state->name == name) return state;
  }
  return nullptr;
}

bool IsInteger(const engine::Value& value);
bool IsFloat(const engine::Value& value);
bool IsNumberic(const engine::Value& value);

// Cached texts for counters that change every frame. `v` is clamped to 0..100.
const std::string& ConvertIntToStringNoGC_0_To_100(int32_t v);
const std::string& ConvertIntToStringNoGC_x0_To_x100(int32_t v);
const std::string& ConvertIntToStringNoGC_0P_To_100P(int32_t v);

// These search the component only while `result` is empty. True if `result` is set afterwards.
template <class T>
bool GetComponentAndAssignOnce(const SceneObject* go, engine::Ref<T>& result) {
  if (!result && go) result = go->GetComponent<T>();
  return static_cast<bool>(result);
}

// The object's own collider if it is solid, or else the first solid one below the object. Without any solid
// one its own trigger; null if it has none.
template <class Collider, class IsTrigger>
Collider* ChooseCollider(const SceneObject& go, IsTrigger&& isTrigger) {
  Collider* const own = go.GetComponent<Collider>();
  if (own && !isTrigger(*own)) return own;
  for (Collider* collider : go.GetComponentsInChildren<Collider>(true)) {
    if (!isTrigger(*collider)) return collider;
  }
  return own;
}

constexpr bool IsValidScale(engine::Vector3 scale) {
  return scale.x > 0 && scale.y > 0 && scale.z > 0;
}

std::string RemoveClonePostfix(std::string str);
// Lower-case digits, padded with zeros in front to a length of 32.
std::string toHexString(std::span<const uint8_t> data);
bool ContainChinese(std::string_view input);

// Empty unless the log level is Info, to save time.
template <class Dictionary>
std::string MakeDebugString(const Dictionary& dictionary) {
  if (!engine::Log::Accepts(engine::LogLevel::Info)) return {};
  std::string text = "{";
  for (const auto& [key, value] : dictionary) {
    if (text.size() > 1) text += ',';
    text += engine::Format("{0}={1}", key, value);
  }
  return text + "}";
}
void PrintJsonObject(std::string_view header, const engine::Json& object);

// The scripts' call stack; empty if no scripts run.
std::string DumpLuaStack();
engine::ScriptTable NewLuaTable(int32_t arrayCap, int32_t dictCap);
constexpr bool Is64BitOS() {
  return sizeof(void*) == 8;
}

// ---- Nothing in the program calls these.
float ToFloat(const std::string& text);
// 0 for an empty text.
int32_t ToInt(const std::string& text);
core::EncryptedInt ToEInt(const std::string& text);
template <class T>
bool GetComponentInChildrenAndAssignOnce(const SceneObject* go, engine::Ref<T>& result) {
  if (!GetComponentAndAssignOnce(go, result) && go) result = go->GetComponentInChildren<T>();
  return static_cast<bool>(result);
}
template <class T>
bool GetComponentsInChildrenAndAssignOnce(const SceneObject* go,
                                          std::optional<std::vector<engine::Ref<T>>>& result) {
  if (!result && go) {
    const auto found = go->GetComponentsInChildren<T>();
    result.emplace(found.begin(), found.end());
  }
  return result.has_value();
}
template <class T>
T* GetComponentSafe(const engine::Component* owner) {
  return owner ? owner->GetComponent<T>() : nullptr;
}

}  // namespace UtilEx
