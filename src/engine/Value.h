// A value of any type: scalars and copied records inline, engine objects by checked handle, other records by
// shared pointer. It knows its exact type, and through the registry all base types of an object.
#pragma once

#include <memory>
#include <string>
#include <type_traits>

#include "engine/Object.h"
#include "engine/Type.h"
#include "engine/base/Convert.h"

namespace engine {

template <class T>
struct ValueTraits;

// The address of a record that is part of an object or list.
class PartPlace {
 public:
  virtual ~PartPlace() = default;
  // Null once the object was destroyed or the list is too short.
  virtual void* Get() const = 0;
};

class Value {
 public:
  Value() = default;
  Value(const Value& other) { CopyFrom(other); }
  Value(Value&& other) noexcept { MoveFrom(other); }
  Value& operator=(const Value& other) {
    if (this != &other) {
      Reset();
      CopyFrom(other);
    }
    return *this;
  }
  Value& operator=(Value&& other) noexcept {
    if (this != &other) {
      Reset();
      MoveFrom(other);
    }
    return *this;
  }
  ~Value() { Reset(); }

  // Makes a value of anything; see ValueTraits at the end for how each kind is kept.
  template <class T>
  static Value Of(T&& value) {
    return ValueTraits<std::remove_cvref_t<T>>::To(std::forward<T>(value));
  }

  // Whether the value is empty or a handle to a destroyed object.
  bool IsNone() const { return holding_ == Holding::None || IsGone(); }
  // Whether the value is a handle to a destroyed object, or to a part of one.
  bool IsGone() const {
    return (holding_ == Holding::Object && !Handle().GetObject()) ||
           (holding_ == Holding::Part && !PlaceOfPart().Get());
  }
  // The exact type of the content (for an engine object its own class); null for none.
  const Type* GetType() const;
  Type::Scalar GetScalar() const {
    return holding_ == Holding::Inline ? type_->GetNative().scalar : Type::Scalar::None;
  }
  bool IsNumber() const { return GetScalar() >= Type::Scalar::Signed && GetScalar() <= Type::Scalar::Double; }
  bool IsObject() const { return holding_ == Holding::Object; }

  // The content when it is exactly `type` or, for objects and records, derived from it; else null.
  void* Find(const Type& type) const;
  template <class T>
  T* Find() const {
    return static_cast<T*>(Find(TypeOf<T>()));
  }
  // The content as T, not converted; if it has another type, throws ConversionError naming both types.
  template <class T>
  decltype(auto) As() const {
    return ValueTraits<std::remove_cvref_t<T>>::Strict(*this);
  }
  // The content as T, converted as in scripts: numbers, texts and booleans convert into each other, and an
  // empty value gives 0, an empty text, false or null.
  template <class T>
  decltype(auto) To() const {
    return ValueTraits<std::remove_cvref_t<T>>::From(*this);
  }

  double ToDouble() const;
  int64_t ToInt64() const;
  int32_t ToInt32() const;
  bool ToBool() const;
  // Whether a script's answer means yes: anything but none, false and 0.
  bool IsTrue() const;
  std::string ToText() const;

  // Numbers and texts by value, objects and shared records by identity.
  bool operator==(const Value& other) const;

  // The Keep functions store content by value, as a part of an owner, by checked handle or by shared pointer.
  // ValueTraits chooses one.
  template <class T>
  static Value Keep(T value) {
    static_assert(std::is_copy_constructible_v<T>);
    Value result;
    result.type_ = &TypeOf<T>();
    if constexpr (FitsInline<T>()) {
      result.holding_ = Holding::Inline;
      new (result.storage_) T(std::move(value));
    } else {
      result.holding_ = Holding::Heap;
      result.Pointer() = new (Allocate(TypeOf<T>())) T(std::move(value));
    }
    return result;
  }
  // Makes a value that refers to `part`, a record inside `owner`. If the owner is a shared record, the value
  // keeps it alive; if it is an engine object, the value reads as none once that is destroyed. With an empty
  // `owner` the part must outlive every use. If `owner` holds its content by value, the part is copied.
  template <class T>
  static Value KeepPart(const Value& owner, T& part) {
    if (owner.IsCopy()) return Keep(part);
    if (owner.holding_ == Holding::Object || owner.holding_ == Holding::Part)
      return KeepPart(TypeOf<T>(), PlaceInside(owner, &part));
    return KeepShared(std::shared_ptr<T>(owner.GetShared(), &part));
  }
  static Value KeepPart(const Type& type, std::shared_ptr<const PartPlace> place) {
    Value result;
    result.type_ = &type;
    result.holding_ = Holding::Part;
    new (result.storage_) std::shared_ptr<void>(std::const_pointer_cast<PartPlace>(std::move(place)));
    return result;
  }
  static Value KeepObject(const Object* object) {
    RefBase handle(object);
    if (!handle.GetObject()) return {};
    Value result;
    result.type_ = &object->GetType();
    result.holding_ = Holding::Object;
    new (result.storage_) RefBase(std::move(handle));
    return result;
  }
  template <class T>
  static Value KeepShared(std::shared_ptr<T> record) {
    if (!record) return {};
    Value result;
    result.type_ = &TypeOf<T>();
    result.holding_ = Holding::Shared;
    new (result.storage_)
        std::shared_ptr<void>(std::const_pointer_cast<std::remove_const_t<T>>(std::move(record)));
    return result;
  }
  std::shared_ptr<void> GetShared() const {
    return holding_ == Holding::Shared ? SharedPointer() : std::shared_ptr<void>{};
  }
  bool IsShared() const { return holding_ == Holding::Shared; }
  // Whether the content belongs to this value alone.
  bool IsCopy() const { return holding_ >= Holding::Inline && holding_ <= Holding::Borrowed; }
  // Whether the content lies inline and needs no destructor.
  bool IsPlain() const { return holding_ == Holding::Inline && type_->GetNative().trivial; }
  // A value that points to the content of `other`, which must outlive it; copies of it own their content.
  static Value Borrow(const Value& other) {
    const bool byValue = other.holding_ == Holding::Inline || other.holding_ == Holding::Heap;
    if (!byValue || other.GetScalar() != Type::Scalar::None) return other;
    Value result;
    result.type_ = other.type_;
    result.holding_ = Holding::Borrowed;
    result.Pointer() = other.Content();
    return result;
  }

  // Address that identifies a referenced object or record; null for content kept by value.
  const void* GetIdentity() const;
  // Whether both refer to the same object or record, held the same way.
  bool SameReference(const Value& other) const;

 private:
  enum class Holding : uint8_t { None, Inline, Heap, Borrowed, Object, Shared, Part };
  static constexpr size_t kInline = 32;
  static constexpr size_t kAlign = 8;  // alignment that the script runtime's memory has

  template <class T>
  static constexpr bool FitsInline() {
    return sizeof(T) <= kInline && alignof(T) <= kAlign && std::is_nothrow_move_constructible_v<T>;
  }
  RefBase& Handle() const { return *std::launder(reinterpret_cast<RefBase*>(storage_)); }
  std::shared_ptr<void>& SharedPointer() const {
    return *std::launder(reinterpret_cast<std::shared_ptr<void>*>(storage_));
  }
  const PartPlace& PlaceOfPart() const { return *static_cast<const PartPlace*>(SharedPointer().get()); }
  static std::shared_ptr<const PartPlace> PlaceInside(const Value& owner, const void* part);
  void*& Pointer() const { return *reinterpret_cast<void**>(storage_); }
  void* Content() const { return holding_ == Holding::Inline ? storage_ : Pointer(); }

  static void* Allocate(const Type& type);
  void CopyFrom(const Value& other);
  void MoveFrom(Value& other) noexcept;
  void Reset() {
    if (holding_ != Holding::None && !IsPlain()) Destroy();
    holding_ = Holding::None;
  }
  void Destroy();

  const Type* type_ = nullptr;
  Holding holding_ = Holding::None;
  alignas(kAlign) mutable std::byte storage_[kInline];
};

// Thrown when a value has another type than the one asked for.
class MismatchError : public ConversionError {
 public:
  MismatchError(const std::string& message, const Value& v) : ConversionError(message), value(&v) {}
  // The value that didn't match. Only compare its address, to find which argument it was: the value may be
  // gone.
  const Value* value;
};
[[noreturn]] void ThrowMismatch(const Value& value, const Type& wanted);

// Values that hold a record. Copies of such a value share the record, unless the record's type is Copied().
template <class T>
struct ValueTraits {
  static constexpr ParameterKind kKind = ParameterKind::Instance;
  static constexpr bool kIsRecord = true;
  static constexpr const Type* GetType() { return &TypeOf<T>(); }
  static Value To(T value) {
    if (TypeOf<T>().IsCopied()) return Value::Keep(std::move(value));
    return Value::KeepShared(std::make_shared<T>(std::move(value)));
  }
  static Value Inside(const Value& owner, T& member) {
    return TypeOf<T>().IsCopied() ? Value::Keep(member) : Value::KeepPart(owner, member);
  }
  static T& Strict(const Value& value) {
    if (T* found = value.Find<T>()) return *found;
    ThrowMismatch(value, TypeOf<T>());
  }
  static T& From(const Value& value) { return Strict(value); }
};

template <class T>
requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) struct ValueTraits<T> {
  static constexpr ParameterKind kKind =
      std::is_same_v<T, bool> ? ParameterKind::Boolean : ParameterKind::Number;
  static constexpr const Type* GetType() { return &TypeOf<T>(); }
  static Value To(T value) { return Value::Keep(value); }
  static T Strict(const Value& value) {
    if (const T* found = value.Find<T>()) return *found;
    ThrowMismatch(value, TypeOf<T>());
  }
  static T From(const Value& value) {
    if constexpr (std::is_same_v<T, bool>) {
      return value.ToBool();
    } else if constexpr (std::is_floating_point_v<T>) {
      return static_cast<T>(value.ToDouble());
    } else if constexpr (sizeof(T) == 8) {
      return static_cast<T>(value.ToInt64());
    } else {
      const int64_t number = value.ToInt64();
      if constexpr (!std::is_enum_v<T>) {
        if (number < static_cast<int64_t>(std::numeric_limits<T>::min()) ||
            number > static_cast<int64_t>(std::numeric_limits<T>::max())) {
          throw ConversionError(engine::ToText(number) + " is outside the range of the argument");
        }
      }
      return static_cast<T>(number);
    }
  }
};

template <>
struct ValueTraits<std::string> {
  static constexpr ParameterKind kKind = ParameterKind::Text;
  static constexpr const Type* GetType() { return &TypeOf<std::string>(); }
  static Value To(std::string value) { return Value::Keep(std::move(value)); }
  static const std::string& Strict(const Value& value) {
    if (const auto* found = value.Find<std::string>()) return *found;
    ThrowMismatch(value, TypeOf<std::string>());
  }
  static std::string From(const Value& value) { return value.ToText(); }
};

// Text views and literals are stored as std::string; reading returns a view of the stored text.
template <>
struct ValueTraits<std::string_view> {
  static constexpr ParameterKind kKind = ParameterKind::Text;
  static constexpr const Type* GetType() { return &TypeOf<std::string>(); }
  static Value To(std::string_view value) { return Value::Keep(std::string(value)); }
  static std::string_view Strict(const Value& value) { return ValueTraits<std::string>::Strict(value); }
  static std::string_view From(const Value& value) { return Strict(value); }
};
template <>
struct ValueTraits<const char*> : ValueTraits<std::string_view> {};
template <size_t N>
struct ValueTraits<char[N]> : ValueTraits<std::string_view> {};

// Scripts get an empty `text` as nil.
inline Value TextOrNone(const std::string& text) {
  return text.empty() ? Value() : Value::Of(text);
}

template <>
struct ValueTraits<Value> {
  static constexpr ParameterKind kKind = ParameterKind::Any;
  static constexpr const Type* GetType() { return nullptr; }
  static Value To(Value value) { return value; }
  static const Value& Strict(const Value& value) { return value; }
  static const Value& From(const Value& value) { return value; }
};

// Pointers to engine objects are kept as checked handles; other records must outlive all values that point to
// them.
template <class T>
struct ValueTraits<T*> {
  static constexpr ParameterKind kKind = ParameterKind::Instance;
  static constexpr const Type* GetType() { return &TypeOf<T>(); }
  static Value To(T* value) {
    if constexpr (std::is_base_of_v<Object, T>) {
      return Value::KeepObject(value);
    } else {
      return Value::KeepShared(std::shared_ptr<T>(std::shared_ptr<void>(), value));
    }
  }
  static T* Strict(const Value& value) {
    if (value.IsNone()) return nullptr;
    if (auto* found = value.Find<std::remove_const_t<T>>()) return found;
    ThrowMismatch(value, TypeOf<T>());
  }
  static T* From(const Value& value) { return Strict(value); }
};

template <class T>
struct ValueTraits<Ref<T>> {
  static constexpr ParameterKind kKind = ParameterKind::Instance;
  static constexpr const Type* GetType() { return &TypeOf<T>(); }
  static Value To(const Ref<T>& value) { return Value::KeepObject(value.GetObject()); }
  static Ref<T> Strict(const Value& value) { return ValueTraits<T*>::Strict(value); }
  static Ref<T> From(const Value& value) { return Strict(value); }
};

template <class T>
struct ValueTraits<std::shared_ptr<T>> {
  static constexpr ParameterKind kKind = ParameterKind::Instance;
  static constexpr const Type* GetType() { return &TypeOf<T>(); }
  static Value To(std::shared_ptr<T> value) { return Value::KeepShared(std::move(value)); }
  static std::shared_ptr<T> Strict(const Value& value) {
    if (value.IsNone()) return nullptr;
    auto* const found = value.Find<std::remove_const_t<T>>();
    if (!found) ThrowMismatch(value, TypeOf<T>());
    if (value.IsShared()) return {value.GetShared(), found};
    // Return a copy, as a record that only this value holds is destroyed with the value.
    if constexpr (std::is_copy_constructible_v<T> && !std::is_abstract_v<T>) {
      return std::make_shared<std::remove_const_t<T>>(*found);
    } else {
      ThrowMismatch(value, TypeOf<T>());
    }
  }
  static std::shared_ptr<T> From(const Value& value) { return Strict(value); }
};

}  // namespace engine
