/*
 * Stores, copies, compares and converts the content of a Value. holding_ says how storage_ must be
 * read: as the content itself, a pointer to it, an object handle or a shared pointer. CopyFrom,
 * MoveFrom and Destroy must therefore agree on each kind, since they build and end what lies in
 * storage_ by hand. The conversions pick a path by scalar type and reach content mostly through
 * Find; what they can't convert ends in ThrowMismatch.
 */
#include "engine/Value.h"

#include <cstring>

#include "engine/ValueArray.h"
#include "engine/base/Format.h"

namespace engine {

// The method passes itself along because an invoker made by TypeBuilder is shared by all functions
// of one signature and takes the actual function from it. Those invokers index the arguments
// unchecked, so the caller must supply one for each parameter.
Value Method::Call(void* self, std::span<const Value> arguments) const {
  return invoke(*this, self, arguments);
}

const Type* Value::GetType() const {
  if (holding_ == Holding::None) return nullptr;
  return type_;
}

void* Value::Find(const Type& type) const {
  switch (holding_) {
    case Holding::None:
      return nullptr;
    case Holding::Inline:
    case Holding::Heap:
    case Holding::Borrowed:
      return type_->Cast(Content(), type);
    case Holding::Shared:
      return type_->Cast(SharedPointer().get(), type);
    case Holding::Object: {
      Object* const object = Handle().GetObject();
      if (!object) return nullptr;
      // The handle gives the address of the Object part, which needn't be where the whole type_
      // object begins, so the cast has to start from Object.
      return type_->CastPart(object, TypeOf<Object>(), type);
    }
    case Holding::Part: {
      void* const part = PlaceOfPart().Get();
      return part ? type_->Cast(part, type) : nullptr;
    }
  }
  return nullptr;
}

// The owner must be an object or itself a part, and must exist now, since the distance is measured
// here. For a part 24 bytes into an item at 1000, Get returns 1024, and 2024 once the item has
// moved to 2000. Nested parts resolve through their owners in turn.
std::shared_ptr<const PartPlace> Value::PlaceInside(const Value& owner, const void* part) {
  // Store the part's distance from its owner, not its address: the owner may be an item of a list, which
  // moves its items.
  struct Inside final : PartPlace {
    Inside(const Value& o, const void* part)
        : owner(o), distance(static_cast<const std::byte*>(part) - static_cast<const std::byte*>(Begin())) {}
    void* Begin() const { return owner.IsObject() ? owner.Handle().GetObject() : owner.PlaceOfPart().Get(); }
    void* Get() const override {
      void* const begin = Begin();
      return begin ? static_cast<std::byte*>(begin) + distance : nullptr;
    }
    // Must stay declared before distance, whose initializer calls Begin and so reads the owner.
    Value owner;
    ptrdiff_t distance;
  };
  return std::make_shared<const Inside>(owner, part);
}

// Returns raw memory: the caller constructs the content, and Destroy frees it with the same
// alignment.
void* Value::Allocate(const Type& type) {
  return ::operator new (type.GetNative().size, std::align_val_t{type.GetNative().align});
}

const void* Value::GetIdentity() const {
  switch (holding_) {
    case Holding::Object:
      return Handle().Identity();
    case Holding::Part:
      return PlaceOfPart().Get();
    case Holding::Shared:
      return SharedPointer().get();
    // Inline, heap and borrowed contents are plain values without identity, so operator== compares
    // what they contain.
    default:
      return nullptr;
  }
}

bool Value::SameReference(const Value& other) const {
  if (holding_ != other.holding_ || type_ != other.type_ || GetIdentity() != other.GetIdentity())
    return false;
  if (holding_ != Holding::Shared) return GetIdentity() != nullptr;
  // Equal addresses aren't enough, as shared pointers to one address can have different owners.
  // Neither ordering before the other means that they share ownership.
  const auto &a = SharedPointer(), &b = other.SharedPointer();
  return !a.owner_before(b) && !b.owner_before(a);
}

// Writes over storage_ without ending what was there, so this value must hold nothing that needs
// destroying.
void Value::CopyFrom(const Value& other) {
  type_ = other.type_;
  Holding holding = other.holding_;
  switch (holding) {
    case Holding::None:
      break;
    // A copy never stays borrowed, as it may outlive the memory it was taken from. Small trivial
    // content goes inline, the rest to the heap.
    case Holding::Borrowed:
      if (const auto& native = type_->GetNative();
          native.trivial && native.size <= kInline && native.align <= kAlign) {
        std::memcpy(storage_, other.Pointer(), native.size);
        holding = Holding::Inline;
        break;
      }
      // The heap case works for both, because a borrowed value also keeps a pointer to its
      // content.
      holding = Holding::Heap;
      [[fallthrough]];
    case Holding::Heap:
      Pointer() = Allocate(*type_);
      if (const auto& native = type_->GetNative(); native.trivial) {
        std::memcpy(Pointer(), other.Pointer(), native.size);
      } else {
        native.copy(Pointer(), other.Pointer());
      }
      break;
    case Holding::Inline:
      if (const auto& native = type_->GetNative(); native.trivial) {
        std::memcpy(storage_, other.storage_, kInline);
      } else {
        native.copy(storage_, other.storage_);
      }
      break;
    case Holding::Object:
      new (storage_) RefBase(other.Handle());
      break;
    case Holding::Shared:
    case Holding::Part:
      // For a part this shares the place, not the content, so both values refer to the same part.
      new (storage_) std::shared_ptr<void>(other.SharedPointer());
      break;
  }
  holding_ = holding;
}

void Value::MoveFrom(Value& other) noexcept {
  type_ = other.type_;
  holding_ = other.holding_;
  switch (holding_) {
    case Holding::None:
      return;
    case Holding::Inline:
      if (const auto& native = type_->GetNative(); native.trivial) {
        std::memcpy(storage_, other.storage_, kInline);
      } else {
        native.move(storage_, other.storage_);
        native.destroy(other.storage_);
      }
      break;
    case Holding::Heap:
    // Only the pointer changes hands; unlike a copy, a borrowed value stays borrowed after a move.
    case Holding::Borrowed:
      Pointer() = other.Pointer();
      break;
    case Holding::Object:
      new (storage_) RefBase(std::move(other.Handle()));
      // The emptied handle still needs its destructor here: other becomes None below, and Destroy
      // then skips it.
      other.Handle().~RefBase();
      break;
    case Holding::Shared:
    case Holding::Part:
      new (storage_) std::shared_ptr<void>(std::move(other.SharedPointer()));
      std::destroy_at(&other.SharedPointer());
      break;
  }
  other.holding_ = Holding::None;
}

// Leaves holding_ as it was, so the caller must reset it before this value is used or destroyed
// again.
void Value::Destroy() {
  switch (holding_) {
    case Holding::None:
    case Holding::Borrowed:
      break;
    case Holding::Inline:
      type_->GetNative().destroy(storage_);
      break;
    case Holding::Heap:
      if (!type_->GetNative().trivial) type_->GetNative().destroy(Pointer());
      ::operator delete (Pointer(), std::align_val_t{type_->GetNative().align});
      break;
    case Holding::Object:
      Handle().~RefBase();
      break;
    case Holding::Shared:
    case Holding::Part:
      std::destroy_at(&SharedPointer());
      break;
  }
}

namespace {

// An integer of any width, read from its bytes.
int64_t ReadInteger(const void* content, const Type::Native& native) {
  int64_t value = 0;
  std::memcpy(&value, content, native.size);
  if (native.scalar != Type::Scalar::Signed) return value;
  // Widens the sign bit. A one-byte -2 is read as 254; shifted up by 56 and back down, it becomes
  // -2 again.
  const int unused = 64 - 8 * static_cast<int>(native.size);
  return static_cast<int64_t>(static_cast<uint64_t>(value) << unused) >> unused;
}

}  // namespace

int64_t Value::ToInt64() const {
  switch (GetScalar()) {
    case Type::Scalar::Boolean:
    case Type::Scalar::Signed:
    case Type::Scalar::Unsigned:
      return ReadInteger(storage_, type_->GetNative());
    case Type::Scalar::Single:
    case Type::Scalar::Double:
      return RoundToInt64(ToDouble());
    case Type::Scalar::Text:
      return ParseInt64(*Find<std::string>());
    case Type::Scalar::None:
      break;
  }
  if (IsNone()) return 0;
  ThrowMismatch(*this, TypeOf<int64_t>());
}

int32_t Value::ToInt32() const {
  if (const auto* text = Find<std::string>()) return ParseInt32(*text);
  if (GetScalar() == Type::Scalar::Single || GetScalar() == Type::Scalar::Double)
    return RoundToInt32(ToDouble());
  const int64_t wide = ToInt64();
  // For example, 3000000000 narrows to -1294967296, which differs, so it throws instead of
  // wrapping.
  if (wide != static_cast<int32_t>(wide))
    throw ConversionError(engine::ToText(wide) + " is outside the range of a 32-bit integer");
  return static_cast<int32_t>(wide);
}

double Value::ToDouble() const {
  switch (GetScalar()) {
    case Type::Scalar::Single:
      return *Find<float>();
    case Type::Scalar::Double:
      return *Find<double>();
    case Type::Scalar::Text:
      return ParseDouble(*Find<std::string>());
    case Type::Scalar::Unsigned:
      return static_cast<double>(static_cast<uint64_t>(ToInt64()));
    case Type::Scalar::None:
      if (IsNone()) return 0;
      ThrowMismatch(*this, TypeOf<double>());
    default:
      return static_cast<double>(ToInt64());
  }
}

bool Value::ToBool() const {
  if (const auto* flag = Find<bool>()) return *flag;
  if (const auto* text = Find<std::string>()) return ParseBool(*text);
  if (!IsNumber() && !IsNone()) ThrowMismatch(*this, TypeOf<bool>());
  return ToDouble() != 0;
}

// Unlike ToBool, this doesn't parse text: the text "false" counts as true here.
bool Value::IsTrue() const {
  if (GetScalar() == Type::Scalar::Boolean || IsNumber()) return ToDouble() != 0;
  return !IsNone();
}

std::string Value::ToText() const {
  switch (GetScalar()) {
    case Type::Scalar::Boolean:
      return engine::ToText(ToBool());
    case Type::Scalar::Signed:
      return std::to_string(ToInt64());
    case Type::Scalar::Unsigned:
      return std::to_string(static_cast<uint64_t>(ToInt64()));
    case Type::Scalar::Single:
      return engine::ToText(*Find<float>());
    case Type::Scalar::Double:
      return engine::ToText(*Find<double>());
    case Type::Scalar::Text:
      return *Find<std::string>();
    case Type::Scalar::None:
      break;
  }
  if (IsNone()) return {};
  ThrowMismatch(*this, TypeOf<std::string>());
}

bool Value::operator==(const Value& other) const {
  if (IsNone() || other.IsNone()) return IsNone() && other.IsNone();
  if (IsNumber() && other.IsNumber()) {
    // Relies on the whole-number scalars coming before Single in the enum. Comparing as doubles
    // would make 9007199254740993 equal to 9007199254740992.
    const bool whole = GetScalar() <= Type::Scalar::Unsigned && other.GetScalar() <= Type::Scalar::Unsigned;
    return whole ? ToInt64() == other.ToInt64() : ToDouble() == other.ToDouble();
  }
  // References are equal only if they refer to the same thing in the same way, whatever their
  // contents.
  if (const void* const identity = GetIdentity(); identity || other.GetIdentity()) {
    return holding_ == other.holding_ && identity == other.GetIdentity();
  }
  // Content whose type has no equal function is unequal to everything, even to its own copy.
  return type_ == other.type_ && type_->GetNative().equal &&
         type_->GetNative().equal(Content(), other.Content());
}

void ThrowMismatch(const Value& value, const Type& wanted) {
  const Type* type = value.GetType();
  throw MismatchError(
      Format("A value of type {0} is not {1}", type ? type->GetName() : "none", wanted.GetName()), value);
}

// Puts the item's number before its message and reports the whole list as the mismatched value.
void ThrowMismatch(const Value& list, size_t number, const MismatchError& item) {
  throw MismatchError(Format("item {0}: {1}", number, item.what()), list);
}

}  // namespace engine
