// Parameters for entering a state: a target's id, an offset, an animation. Only values whose flag is set
// count.
#pragma once

#include <string>

#include "engine/base/Geometry.h"

namespace battle {

class InitParam {
 public:
  enum Type : uint32_t { NONE = 0, BOOL = 1, INT = 2, STR = 4, FLOAT = 8, VECTOR3 = 16 };

  // Values remain readable after this.
  void ClearFlags() { type_ = NONE; }
  void CopyFrom(const InitParam* other) {
    if (!other) {
      ClearFlags();
    } else if (other != this) {
      *this = *other;
    }
  }

  void SetBool(bool value) { Set(bool_, value, BOOL); }
  void SetInt(int32_t value) { Set(int_, value, INT); }
  void SetStr(std::string value) { Set(str_, std::move(value), STR); }
  void SetFloat(float value) { Set(float_, value, FLOAT); }
  void SetVec3(engine::Vector3 value) { Set(vec3_, value, VECTOR3); }

  // ---- Nothing in the program calls these.
  uint32_t GetType() const { return type_; }
  bool HasFlag(Type type) const { return (type & type_) != 0; }
  bool GetBool() const { return bool_; }
  int32_t GetInt() const { return int_; }
  const std::string& GetStr() const { return str_; }
  float GetFloat() const { return float_; }
  engine::Vector3 GetVec3() const { return vec3_; }

 private:
  template <class T>
  void Set(T& field, T value, Type type) {
    field = std::move(value);
    type_ |= type;
  }

  uint32_t type_ = NONE;
  bool bool_ = false;
  int32_t int_ = 0;
  std::string str_;
  float float_ = 0;
  engine::Vector3 vec3_;
};

}  // namespace battle
