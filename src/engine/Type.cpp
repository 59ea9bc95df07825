/*
 * Builds one description for each registered type and answers lookups from it. Registry::Add
 * creates the description and lets the class fill it through the Add functions; Finish then
 * assigns an id, merges in the tables of the bases and attaches the result to the type, which
 * counts as registered from that moment. Bases must be registered first, since their finished
 * tables are copied. Casts can then read one offset by id, while searches for members by name
 * still walk the bases.
 */
#include "engine/Type.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <mutex>
#include <stdexcept>

#include "engine/Object.h"
#include "engine/base/Format.h"
#include "engine/base/Scoped.h"

namespace engine {
namespace {

struct Types {
  std::vector<const Type*> all;
  // std::less<> lets Find search with a string_view without building a std::string.
  std::map<std::string, const Type*, std::less<>> byName;
};

Types& GetTypes() {
  // Made at first use, so registration doesn't depend on the order in which globals of different
  // files are initialized.
  static Types types;
  return types;
}

bool SameIgnoringCase(std::string_view a, std::string_view b) {
  // The characters are taken as unsigned because std::tolower is undefined for negative values
  // other than EOF, which a signed char can hold.
  return std::ranges::equal(
      a, b, [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

// Returns the class's name with a note that it isn't registered, for messages about such a class.
const std::string& NameUnregistered(const Type& type) {
  static std::mutex mutex;
  // GetName returns a reference, so the text must outlive the call. Elements of a std::map stay in
  // place when others are added, and none is erased here.
  static std::map<const Type*, std::string> names;
  const std::lock_guard guard(mutex);
  std::string& name = names[&type];
  if (name.empty()) {
    name = Format("{0} (not registered: the AddTypes of its folder lacks it)",
                  detail::OutsideName(type.GetSpelledName()));
  }
  return name;
}

}  // namespace

// Replaces the name that Add derived from the namespaces: the place "Engine" turns
// engine::TextAsset into "Engine.TextAsset".
void Type::Description::SetPlace(std::string_view place) {
  name = Format("{0}.{1}", place, detail::LastName(type->GetSpelledName()));
}

void Type::Description::AddBase(const Type& base, ptrdiff_t offset) {
  // Finish copies the base's offsets and fields, which exist only once the base is registered.
  if (!base.IsRegistered())
    throw std::logic_error(Format("{0} holds a class derived from it", base.GetName()));
  bases.push_back(&base);
  ownOffsets.push_back(static_cast<int32_t>(offset));
}

void Type::Description::AddField(std::string_view field, ptrdiff_t offset, const FieldKind& kind) {
  if (kind.addContent) kind.addContent();
  fields.push_back({std::string(field), static_cast<size_t>(offset), kind.type, kind.codec, kind.element});
}

void Type::Description::AddMethod(std::string_view method, const Signature& signature,
                                  const AnyPointer& function) {
  methods.push_back({signature, std::string(method), type, function});
}

void Type::Description::AddConstructor(const Signature& signature, const AnyPointer& function) {
  constructors.push_back({signature, "new", type, function});
}

void Type::Description::AddProperty(std::string_view property, const Signature& getter, const AnyPointer& get,
                                    const Signature& setter, const AnyPointer& set) {
  const std::string text(property);
  properties.push_back({text, type, getter.isStatic, {getter, text, type, get}, {setter, text, type, set}});
}

const Type::Description& Type::Describe() const {
  // Types without a description share this empty one, so the getters return empty lists for them.
  static const Description kNothing;
  return description_ ? *description_ : kNothing;
}

const std::string& Type::GetName() const {
  if (description_) return description_->name;
  // Scalars get a plain word even when unregistered, and so do unregistered enums, which count as
  // integers: one over uint8_t is Unsigned, index 3, "integer".
  if (native_.scalar == Scalar::None) return NameUnregistered(*this);
  static const std::string kPlain[] = {"", "boolean", "integer", "integer", "number", "number", "text"};
  return kPlain[static_cast<size_t>(native_.scalar)];  // `kPlain` is indexed by Scalar
}

std::string_view Type::GetShortName() const {
  const std::string_view name = GetName();
  // Without a dot, rfind gives npos, and adding 1 wraps to 0, so the whole name is returned.
  return name.substr(name.rfind('.') + 1);
}

// A type's own methods hide those of its bases, which are searched depth first in their order. Of
// several overloads, the one added first is returned.
const Method* Type::FindMethod(std::string_view name) const {
  for (const Method& method : GetMethods()) {
    if (method.name == name) return &method;
  }
  for (const Type* base : GetBases()) {
    if (const Method* method = base->FindMethod(name)) return method;
  }
  return nullptr;
}

const Property* Type::FindProperty(std::string_view name) const {
  for (const Property& property : GetProperties()) {
    if (property.name == name) return &property;
  }
  for (const Type* base : GetBases()) {
    if (const Property* property = base->FindProperty(name)) return property;
  }
  return nullptr;
}

std::string Type::EnumToName(int64_t value) const {
  for (const EnumName& entry : GetEnumNames()) {
    if (entry.value == value) return entry.name;
  }
  return ToText(value);
}

// `value` keeps its old content when no name matches.
bool Type::EnumFromName(std::string_view name, int64_t& value) const {
  for (const EnumName& entry : GetEnumNames()) {
    if (!SameIgnoringCase(entry.name, name)) continue;
    value = entry.value;
    return true;
  }
  return false;
}

std::unique_ptr<Object> Type::Create() const {
  // Fails for an unregistered type too, so `description_` isn't null below.
  if (!CanCreate()) throw std::logic_error(Format("An object of type {0} cannot be made", GetName()));
  std::unique_ptr<Object> object(description_->create());
  object->type_ = this;
  return object;
}

const Type* Registry::Find(std::string_view name) {
  const auto& names = GetTypes().byName;
  const auto found = names.find(name);
  return found == names.end() ? nullptr : found->second;
}

std::span<const Type* const> Registry::All() {
  return GetTypes().all;
}

void Registry::Add(Type& type, const Type::Registration& registration) {
  if (type.IsRegistered() || type.isBeingDescribed_) return;
  auto description = std::make_unique<Type::Description>();
  description->type = &type;
  description->name = detail::OutsideName(type.GetSpelledName());
  description->create = registration.create;
  description->callbackMask = registration.callbackMask;
  if (registration.enumerators) description->enumNames = registration.enumerators();
  // Set before `describe` runs, since adding a field can register the records it holds and so lead
  // back to Add for this same type.
  const Scoped describing(type.isBeingDescribed_, true);
  if (registration.describe) registration.describe(*description);
  Finish(type, std::move(description));
}

void Registry::Finish(Type& type, std::unique_ptr<Type::Description> description) {
  Types& types = GetTypes();
  if (description->name.empty()) throw std::logic_error("A registered type has no name");
  // The name is claimed before the id is given out, so a duplicate throws without taking a place
  // in `all`.
  if (!types.byName.emplace(description->name, &type).second) {
    throw std::logic_error(Format("Two types are registered as {0}", description->name));
  }
  type.id_ = static_cast<uint32_t>(types.all.size());
  types.all.push_back(&type);

  auto& offsets = description->offsets;
  // The table covers the types known so far. That suffices, as bases have lower ids; OffsetOf
  // answers kNoBase for ids beyond its end.
  offsets.assign(types.all.size(), Type::kNoBase);
  offsets[type.id_] = 0;
  for (size_t i = 0; i < description->bases.size(); ++i) {
    const Type& base = *description->bases[i];
    const int32_t shift = description->ownOffsets[i];
    const auto& inherited = base.Describe().offsets;
    for (size_t id = 0; id < inherited.size(); ++id) {
      // Offsets add up along the chain: a base at 16 that has its own base at 8 puts the latter at
      // 24. If a type is reached through several bases, the first offset stays.
      if (inherited[id] != Type::kNoBase && offsets[id] == Type::kNoBase) offsets[id] = inherited[id] + shift;
    }
    // Copies each field, so that the shift leaves the base's own list alone: offset 8 in a base at
    // 16 becomes 24.
    for (Field field : base.GetAllFields()) {
      field.offset += static_cast<size_t>(shift);
      description->allFields.push_back(std::move(field));
    }
    // A callback that a base overrides counts for the derived class too: masks 1 and 4 give 5.
    description->callbackMask |= base.GetCallbacks();
  }
  description->allFields.insert(description->allFields.end(), description->fields.begin(),
                                description->fields.end());
  // The description lives as long as the process, like the type.
  type.description_ = description.release();
}

}  // namespace engine
