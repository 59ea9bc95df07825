/*
 * Builds templates, scenes and records from JSON text, with much of the code spent on helpful
 * messages. Objects and components are made first; the component fields wait in pending_ until the
 * tree is complete and Fill can follow references in it. Try turns errors into a FileError with
 * file, line and object path, and helpers add similar names or a full example. Unknown members and
 * missing assets are logged and reading goes on. If reading a template or scene fails, Whole
 * removes the objects made so far.
 */
#include "engine/ObjectFile.h"

#include <algorithm>

#include "engine/FileTree.h"
#include "engine/Layers.h"
#include "engine/NoNames.h"
#include "engine/base/JsonText.h"
#include "engine/base/Log.h"
#include "engine/base/Names.h"

namespace engine {
namespace {

// Position in the file: JSON path of the value, and the path of its object for messages.
struct Place {
  // For example "/children/0/layer", which FindLine turns into a line number.
  std::string json;
  std::string object;
  Place Below(std::string_view key) const { return {json + "/" + std::string(key), object}; }
  Place Below(size_t index) const { return Below(std::to_string(index)); }
};

// Completes the error of an unknown enumeration name with names that exist.
std::string WithValues(const std::string& error) {
  // Begins with the quote that closes the unknown name. In "Rad" is no value of Color, the mark is
  // found at 4 and the opening quote at 0, so the three characters between them are the name and
  // the rest after the mark is the type. The wording must match that of the error, or the message
  // stays without suggestions.
  constexpr std::string_view kMark = "\" is no value of ";
  const size_t mark = error.rfind(kMark);
  const size_t start = mark == error.npos ? mark : error.rfind('"', mark - 1);
  if (start == error.npos) return error;
  const Type* const type = Registry::Find(error.substr(mark + kMark.size()));
  return type ? error + SuggestNames(error.substr(start + 1, mark - start - 1), type->GetEnumNames()) : error;
}

// Adds a complete list as an example to the error about a list that is too short.
std::string WithExample(const std::string& error, const Json& written, const Json& example) {
  // Applies just to a list with too few values: [0, 1] for a field of three gives "it takes 3
  // values" and the example in place of the original error. Other errors keep their text.
  const bool isShort =
      written.IsArray() && example.IsArray() && written.Elements().Size() < example.Elements().Size();
  return isShort ? Format("it takes {0} values, as {1}", example.Elements().Size(), example.Write()) : error;
}

std::vector<std::string> ListTypes(const Type& base) {
  std::vector<std::string> names;
  for (const Type* const type : Registry::All()) {
    // Used for suggestions, so that a misspelt component isn't answered with the name of a record.
    if (type->Is(base)) names.push_back(type->GetName());
  }
  return names;
}

// Keeps views of the text and the file name, so both must outlive it. It serves for one file,
// since roots_ and pending_ are never cleared.
class Reader : public LoadContext {
 public:
  Reader(std::string_view text, std::string_view file, Assets& assets)
      : text_(text), file_(file), assets_(assets) {
    try {
      json_ = ParseReadable(text);
      // Called for its error alone: a top value that isn't an object is refused here, before a
      // place inside the file is needed.
      json_.Members();
    } catch (const JsonError& error) {
      throw FileError(Format("{0}: {1}", file, error.what()));
    }
  }
  const Json& GetJson() const { return json_; }

  // Makes the objects with their components; `Fill` reads the fields later.
  SceneObject& MakeObject(const Json& json, const Place& above, Transform* parent = nullptr) {
    const std::string name = Try(above, [&] { return json["name"].ToText(); });
    // The JSON path stays the one passed in, as it already leads to this object; the name extends
    // just the object path.
    const Place place{above.json, above.object.empty() ? name : above.object + "/" + name};
    SceneObject& object = Service<World>().CreateBlank(name, parent);
    // Comes before the members are read, so that Whole finds this root even when one of them
    // throws.
    if (!parent) roots_.push_back(&object.GetTransform());
    for (const auto& [key, value] : json.Members()) {
      const Place at = place.Below(key);
      Try(at, [&, &key = key, &value = value] { ReadMember(object, key, value, at); });
    }
    return object;
  }

  void Fill(const FileTree& tree) {
    tree_ = &tree;
    // Runs in the order in which the components were added, when each object that a path or an
    // index may name exists.
    for (const Pending& pending : pending_) FillRecord(*pending.component, pending.fields, pending.place);
  }

  // Reads each field by itself, so that an error names its line.
  void FillRecord(Object& record, const Json& fields, const Place& place) {
    if (fields.IsNull()) return;
    const Type& type = record.GetType();
    // Checks that "fields" is an object, under the place of the whole block, before the loop gives
    // each field a place of its own.
    Try(place, [&] { fields.Members(); });
    for (const auto& [key, value] : fields.Members()) {
      const auto field = std::ranges::find(type.GetAllFields(), key, &Field::name);
      // Link and the warning below both report this place, so it has to be set before either can
      // run.
      at_ = place.Below(key);
      at_.object += (at_.object.empty() ? "" : ", ") + type.GetName() + "." + key;
      if (field == type.GetAllFields().end()) {
        Log::Warning("{0}", Message(at_, "unknown field" + SuggestNames(key, type.GetAllFields())));
        // A misspelt field is no reason to refuse the file: its default stays and the next field
        // is read.
        continue;
      }
      Try(at_, [&, &value = value] { ReadField(*field, record, value); });
    }
  }

  // Warns of every member except "type" and "fields".
  void CheckMembers(const Json& json, const Place& place) {
    const std::vector<std::string> known{"type", "fields"};
    for (const auto& [key, ignored] : json.Members()) {
      // Only warns, so a stray member doesn't stop the reading.
      if (std::ranges::find(known, key) == known.end()) WarnOfMember(place.Below(key), key, known);
    }
  }

  void Link(RefBase& target, const Json& reference, const Type& wanted) override {
    const bool isAsset = reference.IsObject() && reference.Members().Contains("asset");
    Object* found = nullptr;
    if (isAsset) {
      const std::string name = reference["asset"].ToText();
      found = assets_.Find(name, wanted);
      // An object of another type counts as missing, so that the field never holds something it
      // wasn't declared for.
      if (found && !found->GetType().Is(wanted)) found = nullptr;
      if (!found)
        Log::Error("{0}", Message(at_, Format("there is no {0} \"{1}\"", wanted.GetShortName(), name)));
    } else {
      // A record has no tree, so there a reference must name an asset.
      found = tree_ ? tree_->Find(reference, wanted) : nullptr;
      if (!found) throw JsonError(Format("there is no {0} at {1}", wanted.GetShortName(), reference.Write()));
    }
    // Also runs for a missing asset, where it empties the reference. A missing object of the file
    // has thrown by now and leaves the target as it was.
    target = RefBase(found);
  }

  template <class F>
  auto Try(const Place& place, F&& call) -> decltype(call()) {
    try {
      return call();
    } catch (const FileError&) {
      // Keeps the place of the innermost Try, which is the most exact one. This handler must come
      // first, because FileError is a std::exception too.
      throw;
    } catch (const std::exception& error) {
      // Errors about unknown enumeration names get their suggestions here, whichever step raised
      // them.
      throw FileError(Message(place, WithValues(error.what())));
    }
  }

  // Runs `read`; when it throws, all objects made so far are destroyed.
  template <class F>
  auto Whole(F&& read) -> decltype(read()) {
    try {
      return read();
    } catch (...) {
      // Destroying the roots is enough, as the other objects hang below them.
      for (Transform* root : roots_) Service<World>().DestroyNow(root->GetSceneObject());
      throw;
    }
  }
  std::span<Transform* const> GetRoots() const { return roots_; }

 private:
  struct Pending {
    Component* component;
    Json fields;
    Place place;
  };

  // Adds an example to the codec's error and throws it on as a JsonError; the caller's Try then
  // adds the place.
  void ReadField(const Field& field, Object& record, const Json& value) {
    void* const target = field.In(record.GetStart());
    try {
      field.codec->read(target, value, *this);
    } catch (const JsonError& error) {
      NoNames names;
      // The example is the value that the field holds, written by its own codec, so it has the
      // form that the codec reads.
      throw JsonError(WithExample(error.what(), value, field.codec->write(target, names)));
    }
  }

  void WarnOfMember(const Place& place, std::string_view key, std::vector<std::string> known) const {
    Log::Warning(
        "{0}", Message(place, Format("unknown member \"{0}\"{1}", key, SuggestNames(key, std::move(known)))));
  }

  std::string Message(const Place& place, std::string_view what) const {
    // Asks the assets for the line, so that text generated from other files can still lead to the
    // line that people edit.
    return Format("{0}, line {1}: {2}{3}{4}", file_, assets_.FindLine(text_, place.json), place.object,
                  place.object.empty() ? "" : ": ", what);
  }

  void ReadMember(SceneObject& object, const std::string& key, const Json& value, const Place& place) {
    // "model" names a 3D model. The packer inserts its objects here; files that weren't packed are read
    // without them.
    if (key == "name" || key == "model") return;
    if (key == "tag") {
      object.SetTag(value.String());
    } else if (key == "layer") {
      const int32_t layer = value.IsString() ? Layers::Find(value.String()) : value.ToInt32();
      // Catches a number out of range and a name that gave a negative index with the same message.
      if (layer < 0 || layer >= Layers::kCount)
        throw JsonError(Format("there is no layer {0}", value.Write()));
      object.SetLayer(layer);
    } else if (key == "active") {
      object.SetActive(value.ToBool());
    } else if (key == "components") {
      // The index becomes part of the path, as in "/components/1", so an error points to the entry
      // and not to the list.
      for (size_t i = 0; i < value.Elements().Size(); ++i) ReadComponent(object, value[i], place.Below(i));
    } else if (key == "children") {
      for (size_t i = 0; i < value.Elements().Size(); ++i)
        MakeObject(value[i], place.Below(i), &object.GetTransform());
    } else {
      const auto fields = TypeOf<Transform>().GetFields();
      const auto field = std::ranges::find(fields, key, &Field::name);
      if (field == fields.end()) {
        // This list feeds the suggestions and nothing else. A member that gets a branch above has
        // to be added here by hand, while the transform's fields join by themselves.
        std::vector<std::string> known{"name", "model", "tag", "layer", "active", "components", "children"};
        for (const Field& one : fields) known.push_back(one.name);
        WarnOfMember(place, key, std::move(known));
      } else {
        field->codec->read(field->In(object.GetTransform().GetStart()), value, *this);
      }
    }
  }

  void ReadComponent(SceneObject& object, const Json& json, const Place& place) {
    // Has its own Try, so that an unknown type is reported at the component's line.
    Try(place, [&] {
      const std::string name = json["type"].ToText();
      const Type* const type = Registry::Find(name);
      if (!type) {
        throw JsonError(Format("there is no component type \"{0}\"{1}", name,
                               SuggestNames(name, ListTypes(TypeOf<Component>()))));
      }
      CheckMembers(json, place);
      // Adding the component at once settles its index for references; its fields must wait for
      // the complete tree. Without "fields" the value is null and Fill passes over it.
      pending_.push_back({&object.AddComponent(*type), json["fields"], place.Below("fields")});
    });
  }

  std::string_view text_;
  std::string_view file_;
  Assets& assets_;
  Json json_;
  std::vector<Transform*> roots_;
  std::vector<Pending> pending_;
  // Set by Fill. While it is null, references inside the file can't be followed.
  const FileTree* tree_ = nullptr;
  Place at_;
};

}  // namespace

size_t Assets::FindLine(std::string_view text, std::string_view place) const {
  return FindJsonLine(text, place);
}

SceneObject& ReadTemplate(std::string_view text, std::string_view file, Assets& assets,
                          const std::function<void(SceneObject&)>& made) {
  Reader reader(text, file, assets);
  return reader.Whole([&]() -> SceneObject& {
    SceneObject& root = reader.MakeObject(reader.GetJson(), {});
    // Lets the caller make the template known while its component fields are still at their
    // defaults, so that another file read during Fill can already refer to it.
    if (made) made(root);
    // The temporary tree lives until Fill returns, which is as long as the reader uses it.
    reader.Fill(FileTree(root.GetTransform()));
    return root;
  });
}

Scene& ReadScene(std::string name, std::string_view text, std::string_view file, Assets& assets) {
  Reader reader(text, file, assets);
  reader.Whole([&] {
    const Json& objects = reader.GetJson()["objects"];
    const Place place{"/objects", ""};
    if (!objects.IsNull()) {
      // Reports an "objects" that isn't a list at its own line; without it the loop below would
      // throw outside a Try.
      reader.Try(place, [&] { objects.Elements(); });
      for (size_t i = 0; i < objects.Elements().Size(); ++i) reader.MakeObject(objects[i], place.Below(i));
    }
    // The tree covers all roots together, so references may cross from one root to another.
    reader.Fill(FileTree(reader.GetRoots()));
  });
  World& world = Service<World>();
  Scene& scene = world.CreateScene(std::move(name), reader.GetJson()["settings"]);
  // The roots have belonged to no scene until now; placing them comes last, when their fields are
  // filled.
  world.Place(reader.GetRoots(), scene);
  return scene;
}

std::unique_ptr<Object> ReadRecord(std::string_view text, std::string_view file, Assets& assets,
                                   const std::function<void(Object&)>& made) {
  Reader reader(text, file, assets);
  // Places a missing or unknown type at "/type". The record is created inside, so a failure there
  // gets the same place.
  std::unique_ptr<Object> record = reader.Try({"/type", ""}, [&] {
    const std::string name = reader.GetJson()["type"].ToText();
    const Type* const type = Registry::Find(name);
    if (!type) throw JsonError(Format("there is no type \"{0}\"", name));
    return type->Create();
  });
  // Runs before the fields are read. If one of them throws, the record is freed, and what `made`
  // has stored must not be used.
  if (made) made(*record);
  reader.CheckMembers(reader.GetJson(), {});
  reader.FillRecord(*record, reader.GetJson()["fields"], {"/fields", ""});
  return record;
}

}  // namespace engine
