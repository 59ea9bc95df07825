// Lets stored fields have fixed-point types: numbers are stored as raw integers, vectors as lists of them.
#pragma once

#include "engine/FieldCodec.h"
#include "math/LQuaternion.h"

namespace engine {

// The JSON number is `_val` itself, not the decimal value that it represents. Neither direction
// converts it to floating point here, so no rounding is added.
template <>
struct FieldFormat<Lockstep::Math::LFloat> : PlainFormat<Lockstep::Math::LFloat> {
  static void Read(Lockstep::Math::LFloat& value, const Json& json, LoadContext&) {
    value._val = json.ToInt64();
  }
  static Json Write(const Lockstep::Math::LFloat& value, SaveContext&) { return value._val; }
};

// The order of `Members` is the stored layout: an LVector3 with the raw values 5, 6 and 7 becomes
// the list [5, 6, 7]. Another order in a specialization would mix up the components of data that
// is already stored.
template <class T, auto... Members>
struct RawsFormat : PlainFormat<T> {
  static void Read(T& value, const Json& json, LoadContext&) {
    // The comma fold runs from left to right, so the first member reads element 0, the second
    // element 1, as `Write` placed them.
    size_t index = 0;
    (((value.*Members)._val = json[index++].ToInt64()), ...);
  }
  static Json Write(const T& value, SaveContext&) { return Json::Array({Json((value.*Members)._val)...}); }
};
template <>
struct FieldFormat<Lockstep::Math::LVector2>
    : RawsFormat<Lockstep::Math::LVector2, &Lockstep::Math::LVector2::x, &Lockstep::Math::LVector2::y> {};
template <>
struct FieldFormat<Lockstep::Math::LVector3>
    : RawsFormat<Lockstep::Math::LVector3, &Lockstep::Math::LVector3::x, &Lockstep::Math::LVector3::y,
                 &Lockstep::Math::LVector3::z> {};
template <>
struct FieldFormat<Lockstep::Math::LQuaternion>
    : RawsFormat<Lockstep::Math::LQuaternion, &Lockstep::Math::LQuaternion::x,
                 &Lockstep::Math::LQuaternion::y, &Lockstep::Math::LQuaternion::z,
                 &Lockstep::Math::LQuaternion::w> {};

}  // namespace engine
