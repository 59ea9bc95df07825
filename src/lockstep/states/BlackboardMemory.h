// Values shared between parts of a battle under numeric keys; some expire.
#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "engine/TypeBuilder.h"
#include "lockstep/states/Expiry.h"

namespace battle {

class BlackboardMemory {
 public:
  // ---- Nothing in the program calls these.
  // The value expires after `expiredTime` seconds of simulation time; a negative time means never.
  void SetValue(int32_t key, engine::Value value, float expiredTime = -1);
  bool HasValue(int32_t key) const { return Find(key) != nullptr; }
  // Returns `defaultValue` without a value. Throws when the value has another type.
  template <class T>
  T GetValue(int32_t key, T defaultValue = {}) const {
    const engine::Value* const value = Find(key);
    return value ? value->As<T>() : std::move(defaultValue);
  }
  // Null without a value, or when it has expired.
  const engine::Value* Find(int32_t key) const;
  void DelValue(int32_t key) { mItems_.erase(key); }
  void Clear() { mItems_.clear(); }

 private:
  struct BlackboardItem {
    engine::Value m_Value;
    std::optional<Expiry> m_ExpiredTime;
  };
  std::unordered_map<int32_t, BlackboardItem> mItems_;
};

// Shared data of a character. Keys that were never set read as 0 or empty.
class BloackboardMemoryNoGC {
 public:
  // ---- Nothing in the program calls these.
  void SetIntegerValue(int32_t key, int32_t value) { integerValues_[key] = value; }
  void SetFloatValue(int32_t key, float value) { floatValues_[key] = value; }
  void SetStringValue(int32_t key, std::string value) { stringValues_[key] = std::move(value); }
  int32_t GetIntegerValue(int32_t key) const { return Get(integerValues_, key); }
  float GetFloatValue(int32_t key) const { return Get(floatValues_, key); }
  std::string GetStringValue(int32_t key) const { return Get(stringValues_, key); }

 private:
  template <class T>
  static T Get(const std::unordered_map<int32_t, T>& values, int32_t key) {
    const auto found = values.find(key);
    return found == values.end() ? T{} : found->second;
  }
  std::unordered_map<int32_t, int32_t> integerValues_;
  std::unordered_map<int32_t, float> floatValues_;
  std::unordered_map<int32_t, std::string> stringValues_;
};

}  // namespace battle
