// How designer-set fields of each type are stored as JSON, copied and searched for references.
// Specialise FieldFormat to support another type; registered records are stored field by field.
#pragma once

#include <optional>

#include "engine/LayerMask.h"
#include "engine/Value.h"
#include "engine/base/Curve.h"
#include "engine/base/Geometry.h"
#include "engine/base/Json.h"

namespace engine {

// Reads or writes all designer-set fields of a registered class. Unknown JSON members are ignored, as the
// content may be newer than the program. Errors name the member.
void ReadFields(void* object, const Type& type, const Json& json, LoadContext& context);
Json WriteFields(const void* object, const Type& type, SaveContext& context);
void CopyFields(void* to, const void* from, const Type& type);
void VisitReferences(void* object, const Type& type, RefVisitor visitor, void* context);

template <class T>
struct FieldFormat {
  static void Read(T& value, const Json& json, LoadContext& context) {
    ReadFields(&value, TypeOf<T>(), json, context);
  }
  static Json Write(const T& value, SaveContext& context) {
    return WriteFields(&value, TypeOf<T>(), context);
  }
  static void Visit(T& value, RefVisitor visitor, void* context) {
    VisitReferences(&value, TypeOf<T>(), visitor, context);
  }
};

// Base of the formats of types that hold no references to objects.
template <class T>
struct PlainFormat {
  static void Visit(T&, RefVisitor, void*) {}
};

// JSON has no infinite numbers, so they are written as texts. All numbers may be read from texts too.
template <class T>
Json WriteNumber(T value) {
  if constexpr (std::is_floating_point_v<T>) {
    if (!std::isfinite(value)) return ToText(value);
  }
  return value;
}

template <class T>
requires std::is_arithmetic_v<T>
struct FieldFormat<T> : PlainFormat<T> {
  static void Read(T& value, const Json& json, LoadContext&) {
    if constexpr (std::is_same_v<T, bool>) {
      value = json.ToBool();
    } else if constexpr (std::is_same_v<T, float>) {
      value = json.ToFloat();
    } else if constexpr (std::is_same_v<T, double>) {
      value = json.ToDouble();
    } else {
      const int64_t number = json.ToInt64();
      if (static_cast<int64_t>(static_cast<T>(number)) != number)
        throw ConversionError(ToText(number) + " does not fit");
      value = static_cast<T>(number);
    }
  }
  static Json Write(const T& value, SaveContext&) { return WriteNumber(value); }
};

// An enumeration reads from a number, a name or a list of these for several flags. It is written as a name
// when its value has one.
int64_t ReadEnum(const Type& type, const Json& json);
Json WriteEnum(const Type& type, int64_t value);

template <class T>
requires std::is_enum_v<T>
struct FieldFormat<T> : PlainFormat<T> {
  static void Read(T& value, const Json& json, LoadContext&) {
    value = static_cast<T>(ReadEnum(TypeOf<T>(), json));
  }
  static Json Write(const T& value, SaveContext&) {
    return WriteEnum(TypeOf<T>(), static_cast<int64_t>(value));
  }
};

template <>
struct FieldFormat<std::string> : PlainFormat<std::string> {
  static void Read(std::string& value, const Json& json, LoadContext&) { value = json.ToText(); }
  static Json Write(const std::string& value, SaveContext&) { return value; }
};

template <>
struct FieldFormat<Json> : PlainFormat<Json> {
  static void Read(Json& value, const Json& json, LoadContext&) { value = json.Clone(); }
  static Json Write(const Json& value, SaveContext&) { return value; }
  // A copied Json shares its objects and arrays, which copies of a template must not.
  static void Copy(Json& to, const Json& from) { to = from.Clone(); }
};

template <class T>
struct FieldFormat<Ref<T>> {
  static void Read(Ref<T>& value, const Json& json, LoadContext& context) {
    value = nullptr;
    if (!json.IsNull()) context.Link(value, json, TypeOf<T>());
  }
  static Json Write(const Ref<T>& value, SaveContext& context) {
    return value ? context.Name(value, TypeOf<T>()) : Json();
  }
  static void Visit(Ref<T>& value, RefVisitor visitor, void* context) { visitor(value, context); }
};

template <class T>
struct FieldFormat<std::vector<T>> {
  static_assert(!std::is_same_v<T, bool>, "use std::vector<uint8_t>");
  static void Read(std::vector<T>& value, const Json& json, LoadContext& context) {
    value.clear();
    if (json.IsNull()) return;
    // Set the list's size first: references inside the items are linked by address later.
    value.resize(json.Elements().Size());
    for (size_t i = 0; i < value.size(); ++i) FieldFormat<T>::Read(value[i], json[i], context);
  }
  static Json Write(const std::vector<T>& value, SaveContext& context) {
    Json json = Json::Array();
    for (const T& element : value) json.Elements().Add(FieldFormat<T>::Write(element, context));
    return json;
  }
  static void Visit(std::vector<T>& value, RefVisitor visitor, void* context) {
    for (T& element : value) FieldFormat<T>::Visit(element, visitor, context);
  }
};

template <class T>
struct FieldFormat<std::optional<T>> {
  static void Read(std::optional<T>& value, const Json& json, LoadContext& context) {
    value.reset();
    if (!json.IsNull()) FieldFormat<T>::Read(value.emplace(), json, context);
  }
  static Json Write(const std::optional<T>& value, SaveContext& context) {
    return value ? FieldFormat<T>::Write(*value, context) : Json();
  }
  static void Visit(std::optional<T>& value, RefVisitor visitor, void* context) {
    if (value) FieldFormat<T>::Visit(*value, visitor, context);
  }
};

// Stores types with a few numbers, such as vectors, rotations and colours, as a JSON list of these numbers.
template <class T, auto... Members>
struct NumbersFormat : PlainFormat<T> {
  static void Read(T& value, const Json& json, LoadContext&) {
    size_t index = 0;
    ((value.*Members =
          static_cast<std::remove_reference_t<decltype(value.*Members)>>(json[index++].ToFloat())),
     ...);
  }
  static Json Write(const T& value, SaveContext&) { return Json::Array({WriteNumber(value.*Members)...}); }
};
template <>
struct FieldFormat<Vector2> : NumbersFormat<Vector2, &Vector2::x, &Vector2::y> {};
template <>
struct FieldFormat<Vector3> : NumbersFormat<Vector3, &Vector3::x, &Vector3::y, &Vector3::z> {};
template <>
struct FieldFormat<Vector4> : NumbersFormat<Vector4, &Vector4::x, &Vector4::y, &Vector4::z, &Vector4::w> {};
template <>
struct FieldFormat<Quaternion>
    : NumbersFormat<Quaternion, &Quaternion::x, &Quaternion::y, &Quaternion::z, &Quaternion::w> {};
template <>
struct FieldFormat<Rect> : NumbersFormat<Rect, &Rect::x, &Rect::y, &Rect::width, &Rect::height> {};
template <>
struct FieldFormat<Color> : NumbersFormat<Color, &Color::r, &Color::g, &Color::b, &Color::a> {};

template <>
struct FieldFormat<CurveKey> : NumbersFormat<CurveKey, &CurveKey::time, &CurveKey::value,
                                             &CurveKey::inTangent, &CurveKey::outTangent> {};

// A curve is stored as the list of its keys.
template <>
struct FieldFormat<Curve> : PlainFormat<Curve> {
  using Keys = FieldFormat<std::vector<CurveKey>>;
  static void Read(Curve& value, const Json& json, LoadContext& context) {
    std::vector<CurveKey> keys;
    Keys::Read(keys, json, context);
    value = Curve(std::move(keys));
  }
  static Json Write(const Curve& value, SaveContext& context) {
    return Keys::Write({value.GetKeys().begin(), value.GetKeys().end()}, context);
  }
};

// A list of layer names, or a number when the mask has layers without a name.
template <>
struct FieldFormat<LayerMask> : PlainFormat<LayerMask> {
  static void Read(LayerMask& value, const Json& json, LoadContext&);
  static Json Write(const LayerMask& value, SaveContext&);
};

// Null for a type without references.
template <class T>
constexpr auto VisitorOf() -> decltype(FieldCodec::visit) {
  if constexpr (std::is_base_of_v<PlainFormat<T>, FieldFormat<T>>) {
    return nullptr;
  } else {
    return [](void* value, RefVisitor visitor, void* context) {
      FieldFormat<T>::Visit(*static_cast<T*>(value), visitor, context);
    };
  }
}

template <class T>
inline constexpr FieldCodec kCodecOf{
    .read = [](void* value, const Json& json,
               LoadContext& context) { FieldFormat<T>::Read(*static_cast<T*>(value), json, context); },
    .write =
        [](const void* value, SaveContext& context) {
          return FieldFormat<T>::Write(*static_cast<const T*>(value), context);
        },
    .copy =
        [](void* to, const void* from) {
          if constexpr (requires { FieldFormat<T>::Copy; }) {
            FieldFormat<T>::Copy(*static_cast<T*>(to), *static_cast<const T*>(from));
          } else {
            *static_cast<T*>(to) = *static_cast<const T*>(from);
          }
        },
    .visit = VisitorOf<T>()};

}  // namespace engine
