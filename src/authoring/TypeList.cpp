/*
 * Builds the text from the registry of types: it picks the types that content can create, sorts
 * them by name and adds the note of each. Without a search text it only lists field names.
 * Otherwise it creates an object of each type, writes its fields as JSON and lets Fields print
 * them, so the defaults shown are those that the program really uses.
 */
#include "authoring/TypeList.h"

#include <algorithm>
#include <cctype>

#include "authoring/TypeNotes.h"
#include "engine/NoNames.h"
#include "engine/World.h"

namespace authoring {
namespace {

using engine::Format;
using engine::Json;
using engine::Type;
using engine::TypeOf;

// The characters are compared as unsigned because `std::tolower` is undefined for negative values.
// The test for an empty text matters only for an empty name, where the search returns the end.
bool Contains(std::string_view name, std::string_view wanted) {
  const auto same = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
  return std::ranges::search(name, wanted, same).begin() != name.end() || wanted.empty();
}

// Notes are found by the spelled name with its namespace. A type without a note gets an empty
// text.
std::string GetNote(const Type& type) {
  const auto notes = GetTypeNotes();
  const auto note = std::ranges::find(notes, type.GetSpelledName(), &TypeNote::type);
  return note == notes.end() ? std::string() : std::string(note->text);
}

// Lists the types of fields, with their defaults in an object.
class Fields {
 public:
  explicit Fields(std::string& text) : text_(text) {}

  void Add(const Type& type, const Json& defaults, const std::string& indent) {
    above_.push_back(&type);
    for (const engine::Field& field : type.GetAllFields()) {
      // Inside a list the defaults are an array and not an object, so the fields of its records
      // are shown without defaults.
      const Json value = defaults.IsObject() ? defaults[field.name] : Json();
      const Type& element = *field.element;
      // Plain records are expanded on the following lines, which show their defaults, so none is
      // written on the line of the record itself. Types derived from Object are not expanded.
      const bool isRecord = !element.Is(TypeOf<engine::Object>()) && !element.GetAllFields().empty();
      text_ += Format("{0}{1}: {2}{3}\n", indent, field.name, Describe(field, isRecord ? Json() : value),
                      field.isInert ? " (without effect)" : "");
      // A record may contain a list of its own type. `above_` contains the types that are being listed, to
      // prevent endless recursion.
      if (isRecord && !field.isInert && std::ranges::count(above_, &element) == 0)
        Add(element, value, indent + "    ");
    }
    above_.pop_back();
  }

 private:
  // The field's type, followed by its default.
  static std::string Describe(const engine::Field& field, const Json& value) {
    const Type& element = *field.element;
    std::string text;
    for (const engine::EnumName& one : element.GetEnumNames())
      text += (text.empty() ? "" : " or ") + one.name;
    const bool hasName = element.IsRegistered() || element.GetNative().scalar != Type::Scalar::None;
    if (text.empty() && hasName) text = element.GetName();
    // Only the default value shows that the field is a list. The second condition leaves out types
    // that are themselves written as an array.
    if (value.IsArray() && &element != field.type) text = "list of " + text;
    if (!value.IsNull()) text += (text.empty() ? "" : ", ") + value.Write();
    return text;
  }

  std::string& text_;
  std::vector<const Type*> above_;
};

}  // namespace

std::string ListTypes(std::string_view wanted) {
  std::vector<const Type*> types;
  for (const Type* const type : engine::Registry::All()) {
    const bool isContent = type->Is(TypeOf<engine::Object>()) && type->CanCreate() &&
                           type != &TypeOf<engine::Transform>() && type != &TypeOf<engine::SceneObject>();
    if (isContent && Contains(type->GetName(), wanted)) types.push_back(type);
  }
  // Makes the output independent of the order in which the types were registered.
  std::ranges::sort(types, {}, &Type::GetName);
  std::string text;
  engine::World world;
  engine::NoNames names;
  for (const Type* const type : types) {
    text += Format("{0}: {1}\n", type->GetName(), GetNote(*type));
    if (wanted.empty()) {
      std::string fields;
      for (const engine::Field& field : type->GetAllFields()) {
        // Skip "enabled", which all components have.
        if (field.name != "enabled") fields += (fields.empty() ? "    " : ", ") + field.name;
      }
      if (!fields.empty()) text += fields + "\n";
      continue;
    }
    // A component is created on an object. As the object isn't part of a scene, it doesn't start.
    std::unique_ptr<engine::Object> record;
    // Either `record` or the world owns the new object, and both outlast its use below. Each
    // component gets a blank object of its own, so they don't affect each other.
    if (!type->Is(TypeOf<engine::Component>())) record = type->Create();
    const engine::Object& made = record ? *record : world.CreateBlank("").AddComponent(*type);
    Fields(text).Add(*type, engine::WriteFields(made.GetStart(), *type, names), "    ");
  }
  return text;
}

}  // namespace authoring
