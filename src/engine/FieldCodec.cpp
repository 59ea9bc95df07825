/*
 * Walks a type's field list and hands each field to its codec, which reads, writes, copies or
 * visits it in place. The codec of a nested record calls these functions again, so an error
 * message gains one type and field name per level on its way out. Enumerations and layer masks
 * have their own conversions here, which prefer names but accept numbers too.
 */
#include "engine/FieldCodec.h"

#include "engine/Layers.h"
#include "engine/base/Format.h"

namespace engine {
namespace {

int64_t ReadEnumerator(const Type& type, const Json& json) {
  if (!json.IsString()) return json.ToInt64();
  int64_t value = 0;
  if (!type.EnumFromName(json.String(), value))
    throw ConversionError(Format("\"{0}\" is no value of {1}", json.String(), type.GetName()));
  return value;
}

}  // namespace

void ReadFields(void* object, const Type& type, const Json& json, LoadContext& context) {
  JsonObject& members = json.Members();
  for (const Field& field : type.GetAllFields()) {
    const Json* member = members.Find(field.name);
    // A field without a member in the JSON keeps the value it had before the call.
    if (!member) continue;
    try {
      field.codec->read(field.In(object), *member, context);
    } catch (const std::exception& error) {
      throw JsonError(Format("{0}.{1}: {2}", type.GetName(), field.name, error.what()));
    }
  }
}

Json WriteFields(const void* object, const Type& type, SaveContext& context) {
  Json json = Json::Object();
  for (const Field& field : type.GetAllFields())
    json.Members().Set(field.name, field.codec->write(field.In(object), context));
  return json;
}

void CopyFields(void* to, const void* from, const Type& type) {
  for (const Field& field : type.GetAllFields()) field.codec->copy(field.In(to), field.In(from));
}

void VisitReferences(void* object, const Type& type, RefVisitor visitor, void* context) {
  for (const Field& field : type.GetAllFields()) {
    // The visitor is null for types whose format derives from PlainFormat.
    if (field.codec->visit) field.codec->visit(field.In(object), visitor, context);
  }
}

int64_t ReadEnum(const Type& type, const Json& json) {
  if (!json.IsArray()) return ReadEnumerator(type, json);
  int64_t flags = 0;
  // With A = 1 and B = 4, the list ["A", "B"] gives 5; an empty list gives 0.
  for (const Json& flag : json.Elements()) flags |= ReadEnumerator(type, flag);
  return flags;
}

Json WriteEnum(const Type& type, int64_t value) {
  for (const EnumName& entry : type.GetEnumNames()) {
    // Only an exact match gets a name: a combination of flags without an entry of its own is
    // stored as a number.
    if (entry.value == value) return entry.name;
  }
  return value;
}

void FieldFormat<LayerMask>::Read(LayerMask& value, const Json& json, LoadContext&) {
  if (!json.IsArray()) {
    value.bits = json.ToInt32();
    return;
  }
  value.bits = 0;
  for (const Json& name : json.Elements()) {
    const int32_t layer = Layers::Find(name.String());
    if (layer < 0) throw ConversionError(Format("there is no layer \"{0}\"", name.String()));
    value.bits |= LayerMask::Bit(layer);
  }
}

Json FieldFormat<LayerMask>::Write(const LayerMask& value, SaveContext&) {
  Json names = Json::Array();
  for (int32_t layer = 0; layer < Layers::kCount; ++layer) {
    if (!value.Has(layer)) continue;
    const std::string_view name = Layers::GetName(layer);
    // One layer without a name turns the whole mask into a number, which Read takes back as it is.
    if (name.empty()) return value.bits;
    names.Elements().Add(name);
  }
  return names;
}

}  // namespace engine
