// The type registry: each class describes itself once and everything else reads that description - lookups
// by name and base, templates, JSON records, messages by name and the script binding.
// A class registers by an explicit call, Registry::Add<T>(); see TypeBuilder.h for how it describes itself.
#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>
#include <new>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/SpelledNames.h"

namespace engine {

class Json;
class Object;
class RefBase;
class Type;
class Value;

// Resolves references inside stored content while it is loaded.
class LoadContext {
 public:
  virtual ~LoadContext() = default;
  // Points `target` at the object that `reference` names, once the whole hierarchy exists.
  virtual void Link(RefBase& target, const Json& reference, const Type& wanted) = 0;
};

class SaveContext {
 public:
  virtual ~SaveContext() = default;
  // The JSON from which `Link` finds the same object for a field of type `wanted`.
  virtual Json Name(const RefBase& reference, const Type& wanted) = 0;
};

using RefVisitor = void (*)(RefBase& reference, void* context);

// How the values of one field type are stored, copied and searched for references.
struct FieldCodec {
  void (*read)(void* value, const Json& json, LoadContext& context);
  Json (*write)(const void* value, SaveContext& context);
  void (*copy)(void* to, const void* from);
  void (*visit)(void* value, RefVisitor visitor, void* context);  // null for types without references
};

// What kind of argument a parameter takes; scripts tell overloads apart by it.
enum class ParameterKind : uint8_t { Any, Boolean, Number, Text, Table, Function, Instance };

struct Parameter {
  ParameterKind kind = ParameterKind::Any;
  const Type* type = nullptr;
};

// How fields of one C++ type are stored and registered; constant, one for each type.
struct FieldKind {
  const Type* type;
  const FieldCodec* codec;
  const Type* element;   // type of a list's items or of a reference's target, else the same as `type`
  void (*addContent)();  // registers the records that the field holds; null if it holds none
};

// A designer-set field.
struct Field {
  std::string name;
  size_t offset;
  const Type* type;
  const FieldCodec* codec;
  const Type* element;   // see FieldKind
  bool isInert = false;  // stored content may set the field, without effect
  void* In(void* owner) const { return static_cast<std::byte*>(owner) + offset; }
  const void* In(const void* owner) const { return static_cast<const std::byte*>(owner) + offset; }
};

// A copy of any function pointer or member pointer.
class AnyPointer {
 public:
  AnyPointer() = default;
  template <class F>
  requires(!std::is_same_v<F, AnyPointer>) explicit AnyPointer(F pointer) {
    static_assert(sizeof(F) <= sizeof bytes_ && std::is_trivially_copyable_v<F>);
    new (bytes_.data()) F(pointer);
  }
  template <class F>
  F As() const {
    return *std::launder(reinterpret_cast<const F*>(bytes_.data()));
  }

 private:
  alignas(std::max_align_t) std::array<std::byte, 16> bytes_{};
};

struct Method;

// How a member is called; known when the program is compiled.
struct Signature {
  using Invoke = Value (*)(const Method& method, void* self, std::span<const Value> arguments);
  Invoke invoke = nullptr;
  std::span<const Parameter> parameters = {};
  bool isStatic = false;
};

// A callable member. A method with the name of a script operator ("__add", "__eq", "__index", "__tostring")
// defines that operator for the type; if static, it gets all operands in their order.
struct Method : Signature {
  std::string name;
  const Type* owner = nullptr;
  AnyPointer function;

  // `self` points to the object's base part of type `owner`; static methods ignore it.
  Value Call(void* self, std::span<const Value> arguments) const;
};

// A readable, perhaps writable member for scripts; static ones ignore `self`.
struct Property {
  std::string name;
  const Type* owner = nullptr;
  bool isStatic = false;
  Method get;  // called with the owner as argument, it may return a reference into the owner, not a copy
  Method set;  // its `invoke` is null for a read-only property
};

class Type {
 public:
  enum class Scalar : uint8_t { None, Boolean, Signed, Unsigned, Single, Double, Text };

  // What is known of a C++ type even before it is registered.
  struct Native {
    uint32_t size;
    uint32_t align;
    Scalar scalar;
    bool trivial;  // its bytes may be copied, and it has no destructor
    // Null for trivial types, and for types without a copy constructor.
    void (*copy)(void* to, const void* from);
    void (*move)(void* to, void* from);
    void (*destroy)(void* value);
    bool (*equal)(const void* a, const void* b);
    std::string_view spelledName;  // full name, such as "engine::Door"
  };

  constexpr explicit Type(const Native& native) : native_(native) {}
  Type(const Type&) = delete;

  const Native& GetNative() const { return native_; }
  bool IsRegistered() const { return description_ != nullptr; }
  // Scripts get copies of records of this type; other registered records are shared with them.
  bool IsCopied() const { return !description_ || description_->copied; }
  // Index in Registry::All(), once registered.
  uint32_t GetID() const { return id_; }
  // The name for scripts and content with its namespace, such as "Lockstep.Collision.Triangle".
  const std::string& GetName() const;
  // The name as the code spells it, such as "engine::ui::Panel".
  std::string_view GetSpelledName() const { return native_.spelledName; }
  // The part of the name after the last dot.
  std::string_view GetShortName() const;

  // Offset of the `base` part in an object of this type, in bytes; kNoBase when it is no base.
  static constexpr int32_t kNoBase = std::numeric_limits<int32_t>::min();
  int32_t OffsetOf(const Type& base) const {
    if (&base == this) return 0;
    return description_ && base.id_ < description_->offsets.size() ? description_->offsets[base.id_]
                                                                   : kNoBase;
  }
  bool Is(const Type& base) const { return OffsetOf(base) != kNoBase; }
  // Pointer to the base class `base` inside `object`; null when it is no base.
  void* Cast(void* object, const Type& base) const {
    const int32_t offset = OffsetOf(base);
    return offset == kNoBase ? nullptr : static_cast<std::byte*>(object) + offset;
  }

  // Like `Cast`, but `part` points to the object's base class `partType`.
  void* CastPart(void* part, const Type& partType, const Type& wanted) const {
    const int32_t offset = OffsetOf(partType);
    return offset == kNoBase ? nullptr : Cast(static_cast<std::byte*>(part) - offset, wanted);
  }

  // Direct bases in their order.
  std::span<const Type* const> GetBases() const { return Describe().bases; }
  // Members of this type without those of its bases. The Find functions search the bases too, nearest first.
  std::span<const Field> GetFields() const { return Describe().fields; }
  std::span<const Property> GetProperties() const { return Describe().properties; }
  std::span<const Method> GetMethods() const { return Describe().methods; }
  std::span<const Method> GetConstructors() const { return Describe().constructors; }
  std::span<const EnumName> GetEnumNames() const { return Describe().enumNames; }
  const Method* FindMethod(std::string_view name) const;
  const Property* FindProperty(std::string_view name) const;
  // Every designer-set field with the offset from the start of this type, those of the bases first.
  std::span<const Field> GetAllFields() const { return Describe().allFields; }

  // The name of an enumerator, or its number as text.
  std::string EnumToName(int64_t value) const;
  // Finds an enumerator by its name in any letter case; false when there is none.
  bool EnumFromName(std::string_view name, int64_t& value) const;

  // Makes an engine object of this type; throws for a type that cannot be made.
  std::unique_ptr<Object> Create() const;
  bool CanCreate() const { return description_ && description_->create; }
  // Bits of Component::Callback: the per-frame callbacks that the class overrides.
  uint32_t GetCallbacks() const { return description_ ? description_->callbackMask : 0; }

 private:
  friend class Registry;
  template <class T>
  friend class TypeBuilder;

  // Name, bases and members of a registered class. The functions are not templates and not inline:
  // TypeBuilder calls them thousands of times, so each call should compile to little code.
  struct Description {
    void SetPlace(std::string_view place);
    void AddBase(const Type& base, ptrdiff_t offset);
    void AddField(std::string_view field, ptrdiff_t offset, const FieldKind& kind);
    void AddMethod(std::string_view method, const Signature& signature, const AnyPointer& function);
    void AddConstructor(const Signature& signature, const AnyPointer& function);
    // Without a `setter` the property is read-only.
    void AddProperty(std::string_view property, const Signature& getter, const AnyPointer& get,
                     const Signature& setter = {}, const AnyPointer& set = {});

    const Type* type = nullptr;
    std::string name;
    std::vector<const Type*> bases;
    std::vector<int32_t> ownOffsets;  // offsets of the direct bases, in the order of `bases`
    std::vector<int32_t> offsets;     // offsets of all bases, by type id
    std::vector<Field> fields;
    std::vector<Field> allFields;
    std::vector<Property> properties;
    std::vector<Method> methods;
    std::vector<Method> constructors;
    std::vector<EnumName> enumNames;
    Object* (*create)() = nullptr;
    uint32_t callbackMask = 0;
    bool copied = false;
  };
  // How a class is registered; known when the program is compiled.
  struct Registration {
    Object* (*create)() = nullptr;
    uint32_t callbackMask = 0;
    const std::vector<EnumName>& (*enumerators)() = nullptr;
    void (*describe)(Description& description) = nullptr;
  };
  const Description& Describe() const;

  Native native_;
  uint32_t id_ = std::numeric_limits<uint32_t>::max();
  bool isBeingDescribed_ = false;
  Description* description_ = nullptr;
};

namespace detail {

template <class T>
constexpr Type::Scalar ScalarOf() {
  if constexpr (std::is_same_v<T, bool>) {
    return Type::Scalar::Boolean;
  } else if constexpr (std::is_enum_v<T>) {
    return std::is_signed_v<std::underlying_type_t<T>> ? Type::Scalar::Signed : Type::Scalar::Unsigned;
  } else if constexpr (std::is_integral_v<T>) {
    return std::is_signed_v<T> ? Type::Scalar::Signed : Type::Scalar::Unsigned;
  } else if constexpr (std::is_same_v<T, float>) {
    return Type::Scalar::Single;
  } else if constexpr (std::is_same_v<T, double>) {
    return Type::Scalar::Double;
  } else if constexpr (std::is_same_v<T, std::string>) {
    return Type::Scalar::Text;
  } else {
    return Type::Scalar::None;
  }
}

// std::vector and std::optional declare == whatever they hold, so the content is checked too.
template <class T>
constexpr bool IsComparable() {
  if constexpr (requires { typename T::value_type; }) {
    if constexpr (!std::is_same_v<typename T::value_type, T> && !IsComparable<typename T::value_type>())
      return false;
  }
  return requires(const T& a) {
    { a == a } -> std::convertible_to<bool>;
  };
}

template <class T>
constexpr Type::Native NativeOf() {
  Type::Native native{sizeof(T),       alignof(T), ScalarOf<T>(), std::is_trivially_copyable_v<T>,
                      nullptr,         nullptr,    nullptr,       nullptr,
                      SpelledType<T>()};
  if constexpr (!std::is_trivially_copyable_v<T> && std::is_copy_constructible_v<T> &&
                !std::is_abstract_v<T>) {
    native.copy = [](void* to, const void* from) { new (to) T(*static_cast<const T*>(from)); };
    native.move = [](void* to, void* from) { new (to) T(std::move(*static_cast<T*>(from))); };
    native.destroy = [](void* value) { static_cast<T*>(value)->~T(); };
  }
  if constexpr (IsComparable<T>()) {
    native.equal = [](const void* a, const void* b) {
      return *static_cast<const T*>(a) == *static_cast<const T*>(b);
    };
  }
  return native;
}

template <class T>
struct TypeSlot {
  static inline constinit Type type{NativeOf<T>()};
};

}  // namespace detail

// The only Type object of a C++ type. It exists before registration, which adds name and members.
template <class T>
constexpr Type& TypeOf() {
  return detail::TypeSlot<std::remove_cvref_t<T>>::type;
}

template <class T>
class TypeBuilder;

// All registered types. Filled by explicit calls when the program or a test starts; adding twice is harmless.
class Registry {
 public:
  // Does nothing for a type that is registered, or is describing itself: a record may hold a list of its own
  // type.
  template <class T>
  static void Add();  // defined in TypeBuilder.h

  // Finds a type by its full name; null when unknown.
  static const Type* Find(std::string_view name);
  // All registered types in the order of their registration.
  static std::span<const Type* const> All();

 private:
  template <class T>
  friend class TypeBuilder;
  static void Add(Type& type, const Type::Registration& registration);
  static void Finish(Type& type, std::unique_ptr<Type::Description> description);
};

}  // namespace engine
