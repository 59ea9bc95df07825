// JSON in a `Value`: scalars are copied, objects and arrays are references that are edited in place.
#pragma once

#include "engine/Value.h"
#include "engine/base/Json.h"

namespace engine {

template <>
struct ValueTraits<Json> {
  static constexpr ParameterKind kKind = ParameterKind::Any;
  static constexpr const Type* GetType() { return nullptr; }
  static Value To(const Json& json);
  static Json Strict(const Value& value) { return From(value); }
  static Json From(const Value& value);
};

}  // namespace engine
