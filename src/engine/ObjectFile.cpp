/*
 * Turns the JSON text of templates, scenes and records into objects, and objects back into text.
 * Reading takes two passes: Reader first makes the objects with their components and sets the
 * component fields aside, then Fill reads those fields, so that a reference may point to an object
 * that comes later in the text. Writer walks a finished tree once and leaves out values that a new
 * object has anyway. Both use Tree for references inside the file: Find follows a reference and
 * NameOf makes one, so the two must agree on what a path or an index means.
 */
#include "engine/ObjectFile.h"

#include <algorithm>

#include "engine/Layers.h"
#include "engine/base/JsonText.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

// The objects of one file, as references inside it name them.
class Tree {
 public:
  // A template counts from its root, a scene from its list of roots.
  explicit Tree(Transform& root) : root_(&root) {}
  // The list isn't copied, so the caller's roots must stay in place as long as the tree is used.
  explicit Tree(std::span<Transform* const> roots) : roots_(roots) {}

  // Null when nothing is there.
  Object* Find(const Json& reference, const Type& wanted) const {
    if (reference.IsString()) return PartOf(AtPath(reference.String()), wanted);
    const Json& place = reference["object"];
    const Transform* const at = place.IsString() ? AtPath(place.String()) : AtIndices(place);
    const Json& component = reference["component"];
    if (!at || component.IsNull()) return PartOf(at, wanted);
    const auto components = at->GetSceneObject().GetComponents();
    // A negative index becomes a huge unsigned number here, so the single bounds check below
    // refuses it as well.
    const auto index = static_cast<size_t>(component.ToInt64());
    Component* const found = index < components.size() ? components[index] : nullptr;
    return found && found->GetType().Is(wanted) ? found : nullptr;
  }

  // The shortest reference that Find answers with `target`; null when it isn't in this tree.
  Json NameOf(const Object& target, const Type& wanted) const {
    const auto* component = dynamic_cast<const Component*>(&target);
    const SceneObject& object =
        component ? component->GetSceneObject() : dynamic_cast<const SceneObject&>(target);
    std::string path;
    Json indices = Json::Array();
    const Transform* at = &object.GetTransform();
    // Walks up and puts each step in front, so that path and indices read from the top down. For
    // Head below Body, the root's first child, the path grows from "Head" to "Body/Head" and the
    // indices from [0] to [0, 0]. In a scene root_ is null, so the walk also takes in the scene's
    // root.
    for (; at && at != root_; at = at->GetParent()) {
      // A transform without a parent is looked up among the scene's roots. In a template that list
      // is empty, so a target outside the tree ends here without a name.
      const auto siblings = at->GetParent() ? at->GetParent()->GetChildren() : roots_;
      const auto index = std::ranges::find(siblings, at) - siblings.begin();
      if (index == std::ssize(siblings)) return {};
      indices.Elements().Insert(0, index);
      path = at->GetSceneObject().GetName() + (path.empty() ? "" : "/" + path);
    }
    if (at != root_) return {};
    Json place = path.empty() ? "." : path;
    // Asks Find itself whether the short form is enough. It may not be when siblings share a name,
    // or when the object has an earlier component of the wanted type.
    if (Find(place, wanted) == &target) return place;
    // The path stays if it at least leads to the right object, since then just the component needs
    // an index. Otherwise the child indices take its place.
    if (AtPath(place.String()) != &object.GetTransform()) place = indices;
    Json reference = Json::Object({{"object", place}});
    if (component) {
      // The index counts from the object's first component, which WriteObject leaves out of
      // "components". An index of 3 is therefore the third entry of that list.
      const auto components = object.GetComponents();
      reference.Members().Set("component", std::ranges::find(components, component) - components.begin());
    }
    return reference;
  }

  static Object* PartOf(const Transform* at, const Type& wanted) {
    if (!at) return nullptr;
    SceneObject& object = at->GetSceneObject();
    // A field that wants a scene object gets the object itself; for other types GetComponent
    // decides. NameOf relies on the same choice when it tests the short form.
    return object.GetType().Is(wanted) ? static_cast<Object*>(&object) : object.GetComponent(wanted);
  }

 private:
  const Transform* AtPath(const std::string& path) const {
    if (path == ".") return root_;
    return Transform::FindAmong(root_ ? root_->GetChildren() : roots_, path);
  }
  const Transform* AtIndices(const Json& indices) const {
    // In a scene this starts as null, and the first index picks a root. So [2, 0] is the first
    // child of the third root there, but in a template the first child of the root's third child.
    // An empty list gives the template's root, and nothing in a scene.
    const Transform* at = root_;
    for (const Json& index : indices.Elements()) {
      const auto list = at ? at->GetChildren() : roots_;
      const auto place = static_cast<size_t>(index.ToInt64());
      if (place >= list.size()) return nullptr;
      at = list[place];
    }
    return at;
  }

  // Null for a scene, where roots_ takes its place as the top level.
  const Transform* root_ = nullptr;
  std::span<Transform* const> roots_;
};

// --- Reading ---

// Where the reader is: the path of the JSON value, and that of the object for people.
struct Place {
  std::string json;
  std::string object;
  // Goes deeper in the JSON but stays at the same object: "/children/0" and "active" give
  // "/children/0/active", while the object path remains "Goblin/Body".
  Place Below(std::string_view key) const { return {json + "/" + std::string(key), object}; }
  Place Below(size_t index) const { return Below(std::to_string(index)); }
};

// Serves for one file. MakeObject must have run for the whole tree before Fill, because Fill
// follows references into that tree. Errors leave as FileError with the place where they arose.
class Reader : public LoadContext {
 public:
  Reader(std::string_view text, std::string_view file, Assets& assets)
      : text_(text), file_(file), assets_(assets) {
    try {
      json_ = Json::Parse(text);
      // The result is dropped. The call makes a file whose top value isn't an object fail here,
      // with the file's name in the message.
      json_.Members();
    } catch (const JsonError& error) {
      throw FileError(Format("{0}: {1}", file, error.what()));
    }
  }
  const Json& GetJson() const { return json_; }

  // The objects with their components; their fields keep their defaults.
  SceneObject& MakeObject(const Json& json, const Place& above, Transform* parent = nullptr) {
    // Read ahead of the other members, wherever it stands in the JSON, because the object is
    // created with it and later messages need it in their path.
    const std::string name = Try(above, [&] { return json["name"].ToText(); });
    const Place place{above.json, above.object.empty() ? name : above.object + "/" + name};
    SceneObject& object = World::Get().CreateBlank(name, parent);
    // Noted before the members are read, so that Whole can destroy a root whose own members are
    // faulty. Children aren't noted, as they go with their root.
    if (!parent) roots_.push_back(&object.GetTransform());
    for (const auto& [key, value] : json.Members()) {
      const Place at = place.Below(key);
      Try(at, [&, &key = key, &value = value] { ReadMember(object, key, value, at); });
    }
    return object;
  }

  void Fill(const Tree& tree) {
    // The tree has to live just as long as this call; the callers pass a temporary.
    tree_ = &tree;
    for (const Pending& pending : pending_) FillRecord(*pending.component, pending.fields, pending.place);
  }

  // Every field by itself, so that a fault tells its line.
  void FillRecord(Object& record, const Json& fields, const Place& place) {
    // An object without "fields" keeps its defaults.
    if (fields.IsNull()) return;
    const Type& type = record.GetType();
    Try(place, [&] { fields.Members(); });
    for (const auto& [key, value] : fields.Members()) {
      const auto field = std::ranges::find(type.GetAllFields(), key, &Field::name);
      // Set before the field is read, because Link has no place of its own to report and takes
      // this one.
      at_ = place.Below(key);
      // Gives "Goblin, Vantorel.Monster.head" for a component; a record has no object path, so its
      // message begins with the type.
      at_.object += (at_.object.empty() ? "" : ", ") + type.GetName() + "." + key;
      if (field == type.GetAllFields().end()) {
        Log::Warning("{0}", Message(at_, "unknown field"));
        continue;
      }
      Try(at_, [&, &value = value] { field->codec->read(field->In(record.GetStart()), value, *this); });
    }
  }

  void Link(RefBase& target, const Json& reference, const Type& wanted) override {
    const bool is_asset = reference.IsObject() && reference.Members().Contains("asset");
    Object* found = nullptr;
    if (is_asset) {
      const std::string name = reference["asset"].ToText();
      found = assets_.Find(name, wanted);
      if (!found)
        Log::Error("{0}", Message(at_, Format("there is no {0} \"{1}\"", wanted.GetShortName(), name)));
    } else {
      // Without a tree, as in ReadRecord, a reference that isn't an asset can't be followed and
      // fails below.
      found = tree_ ? tree_->Find(reference, wanted) : nullptr;
      // Carries no place yet: the Try around the field in FillRecord adds file, line and field.
      if (!found) throw JsonError(Format("there is no {0} at {1}", wanted.GetShortName(), reference.Write()));
    }
    target = RefBase(found);
  }

  template <class F>
  auto Try(const Place& place, F&& call) -> decltype(call()) {
    try {
      return call();
    } catch (const FileError&) {
      // Try calls are nested, from an object down to a field. The innermost one has already
      // written the exact place, so outer ones pass its error on unchanged instead of wrapping it
      // again.
      throw;
    } catch (const std::exception& error) {
      throw FileError(Message(place, error.what()));
    }
  }

  // Runs `read`; when it fails nothing stays behind.
  template <class F>
  auto Whole(F&& read) -> decltype(read()) {
    try {
      return read();
    } catch (...) {
      // Covers errors from the caller's `made` as well, since that runs inside `read`. The error
      // goes on to the caller afterwards.
      for (Transform* root : roots_) World::Get().DestroyNow(root->GetSceneObject());
      throw;
    }
  }
  std::span<Transform* const> GetRoots() const { return roots_; }

 private:
  // A component that exists already and the fields it still has to get, with their place for
  // messages.
  struct Pending {
    Component* component;
    Json fields;
    Place place;
  };

  std::string Message(const Place& place, std::string_view what) const {
    return Format("{0}, line {1}: {2}{3}{4}", file_, FindJsonLine(text_, place.json), place.object,
                  place.object.empty() ? "" : ": ", what);
  }

  void ReadMember(SceneObject& object, const std::string& key, const Json& value, const Place& place) {
    if (key == "name") return;
    if (key == "tag") {
      object.SetTag(value.String());
    } else if (key == "layer") {
      const int32_t layer = value.IsString() ? Layers::Find(value.String()) : value.ToInt32();
      // Names and numbers both end as an index, so one range check, 0 to kCount - 1, serves for
      // both.
      if (layer < 0 || layer >= Layers::kCount)
        throw JsonError(Format("there is no layer {0}", value.Write()));
      object.SetLayer(layer);
    } else if (key == "active") {
      object.SetActive(value.ToBool());
    } else if (key == "components") {
      for (size_t i = 0; i < value.Elements().Size(); ++i) ReadComponent(object, value[i], place.Below(i));
    } else if (key == "children") {
      // Each child gets the parent's object path and extends it by its own name, so "Goblin"
      // becomes "Goblin/Body". The recursion ends at objects without "children".
      for (size_t i = 0; i < value.Elements().Size(); ++i)
        MakeObject(value[i], place.Below(i), &object.GetTransform());
    } else {
      // Other keys, such as "position", are fields of the transform. They are read at once and
      // don't wait for Fill.
      const auto fields = TypeOf<Transform>().GetFields();
      const auto field = std::ranges::find(fields, key, &Field::name);
      if (field == fields.end()) {
        Log::Warning("{0}", Message(place, Format("unknown member \"{0}\"", key)));
      } else {
        field->codec->read(field->In(object.GetTransform().GetStart()), value, *this);
      }
    }
  }

  void ReadComponent(SceneObject& object, const Json& json, const Place& place) {
    Try(place, [&] {
      const std::string name = json["type"].ToText();
      const Type* const type = Registry::Find(name);
      if (!type) throw JsonError(Format("there is no component type \"{0}\"", name));
      // The component is added now, so that references can find it and component indices are
      // settled before the first field is read. Missing "fields" stay null, which FillRecord
      // skips.
      pending_.push_back({&object.AddComponent(*type), json["fields"], place.Below("fields")});
    });
  }

  std::string_view text_;
  std::string_view file_;
  Assets& assets_;
  Json json_;
  std::vector<Transform*> roots_;
  std::vector<Pending> pending_;
  // Null until Fill, and throughout for a record.
  const Tree* tree_ = nullptr;
  Place at_;
};

// --- Writing ---

class Writer : public SaveContext {
 public:
  explicit Writer(const Assets& assets, const Tree* tree = nullptr) : assets_(assets), tree_(tree) {}

  // Writes what ReadMember reads, so a new member needs a change in both. Tag, layer and active
  // state are left out at the values tested here.
  Json WriteObject(const SceneObject& object) {
    Json json = Json::Object({{"name", object.GetName()}});
    JsonObject& members = json.Members();
    if (object.GetTag() != kUntagged) members.Set("tag", object.GetTag());
    if (const int32_t layer = object.GetLayer(); layer != 0) {
      const std::string_view name = Layers::GetName(layer);
      // A layer without a name is written as its number, which ReadMember accepts too.
      members.Set("layer", name.empty() ? Json(layer) : Json(name));
    }
    if (!object.IsActiveSelf()) members.Set("active", false);
    AddFields(members, object.GetTransform(), TypeOf<Transform>().GetFields());

    Json components = Json::Array();
    // The first component is left out; the transform's fields already stand among the object's own
    // members.
    for (const Component* component : object.GetComponents().subspan(1)) {
      // Remembered so that Name can tell which component holds a reference that can't be written.
      at_ = component;
      components.Elements().Add(WriteTyped(*component));
    }
    if (components.Elements().Size() > 0) members.Set("components", components);
    Json children = Json::Array();
    for (const Transform* child : object.GetTransform().GetChildren())
      children.Elements().Add(WriteObject(child->GetSceneObject()));
    if (children.Elements().Size() > 0) members.Set("children", children);
    return json;
  }

  // The common form of components and records: "type", then "fields" if one differs from its
  // default.
  Json WriteTyped(const Object& record) {
    Json json = Json::Object({{"type", record.GetType().GetName()}});
    Json fields = Json::Object();
    AddFields(fields.Members(), record, record.GetType().GetAllFields());
    if (fields.Members().Size() > 0) json.Members().Set("fields", fields);
    return json;
  }

  Json Name(const RefBase& reference, const Type& wanted) override {
    // The reference must hold an object; it is followed without a test.
    const Object& target = *reference.GetObject();
    const auto* component = dynamic_cast<const Component*>(&target);
    const bool in_tree = component || dynamic_cast<const SceneObject*>(&target);
    // Tried first, so that references inside a tree stay inside it. A record has no tree and goes
    // straight to the asset names.
    if (in_tree && tree_) {
      if (const Json name = tree_->NameOf(target, wanted); !name.IsNull()) return name;
    }
    // Of another template only the root has a name, and with it the first component of a type.
    const Object& asset = component ? component->GetSceneObject() : target;
    const std::string name = assets_.NameOf(asset);
    // An asset name can't tell which component is meant, so it serves just for the first one of
    // the wanted type. Another one would come back as a different component, and writing fails
    // instead.
    if (name.empty() || (component && component->GetSceneObject().GetComponent(wanted) != component)) {
      throw FileError(
          Format("{0} refers to a {1} outside that has no name",
                 at_ ? Format("{0} on [{1}]", at_->GetType().GetName(), at_->GetSceneObject().GetName())
                     : "The record",
                 target.GetType().GetName()));
    }
    return Json::Object({{"asset", name}});
  }

 private:
  // Those that differ from a new object's.
  void AddFields(JsonObject& members, const Object& record, std::span<const Field> fields) {
    // A fresh object supplies the defaults, and values count as equal when their JSON text is. A
    // field that was left out follows the class, so a changed default also changes what existing
    // files mean.
    const std::unique_ptr<Object> fresh = record.GetType().Create();
    for (const Field& field : fields) {
      Json value = field.codec->write(field.In(record.GetStart()), *this);
      if (value.Write() != field.codec->write(field.In(fresh->GetStart()), *this).Write())
        members.Set(field.name, std::move(value));
    }
  }

  const Assets& assets_;
  const Tree* tree_;
  const Component* at_ = nullptr;
};

}  // namespace

SceneObject& ReadTemplate(std::string_view text, std::string_view file, Assets& assets,
                          const std::function<void(SceneObject&)>& made) {
  Reader reader(text, file, assets);
  // The return type is spelled out because a deduced one would drop the reference and try to copy
  // the object.
  return reader.Whole([&]() -> SceneObject& {
    SceneObject& root = reader.MakeObject(reader.GetJson(), {});
    // The root is already complete in objects and components here, but component fields still have
    // their defaults.
    if (made) made(root);
    reader.Fill(Tree(root.GetTransform()));
    return root;
  });
}

std::string WriteTemplate(const SceneObject& root, const Assets& assets) {
  const Tree tree(root.GetTransform());
  return WriteReadable(Writer(assets, &tree).WriteObject(root));
}

Scene& ReadScene(std::string name, std::string_view text, std::string_view file, Assets& assets) {
  Reader reader(text, file, assets);
  reader.Whole([&] {
    const Json& objects = reader.GetJson()["objects"];
    const Place place{"/objects", ""};
    // A scene without "objects" is valid and stays empty.
    if (!objects.IsNull()) {
      reader.Try(place, [&] { objects.Elements(); });
      for (size_t i = 0; i < objects.Elements().Size(); ++i) reader.MakeObject(objects[i], place.Below(i));
    }
    // One tree spans all roots, so an object may refer to one below another root. That is why it
    // is built after the loop.
    reader.Fill(Tree(reader.GetRoots()));
  });
  World& world = World::Get();
  // Reached once the file has been read in full, so a faulty file adds no scene.
  Scene& scene = world.CreateScene(std::move(name), reader.GetJson()["settings"]);
  world.Place(reader.GetRoots(), scene);
  return scene;
}

std::string WriteScene(const Scene& scene, const Assets& assets) {
  const Tree tree(scene.GetRoots());
  Writer writer(assets, &tree);
  Json json = Json::Object();
  if (!scene.GetSettings().IsNull()) json.Members().Set("settings", scene.GetSettings());
  Json objects = Json::Array();
  for (const Transform* root : scene.GetRoots())
    objects.Elements().Add(writer.WriteObject(root->GetSceneObject()));
  // Written even when empty, unlike "settings", which is left out when null.
  json.Members().Set("objects", objects);
  return WriteReadable(json);
}

std::unique_ptr<Object> ReadRecord(std::string_view text, std::string_view file, Assets& assets,
                                   const std::function<void(Object&)>& made) {
  Reader reader(text, file, assets);
  // Whole isn't needed: a record makes no objects in the world, and the unique_ptr frees it when a
  // field fails.
  std::unique_ptr<Object> record = reader.Try({"/type", ""}, [&] {
    const std::string name = reader.GetJson()["type"].ToText();
    const Type* const type = Registry::Find(name);
    if (!type) throw JsonError(Format("there is no type \"{0}\"", name));
    return type->Create();
  });
  // A pointer that `made` keeps is no longer valid if reading the fields then throws, because the
  // record ends with the error.
  if (made) made(*record);
  reader.FillRecord(*record, reader.GetJson()["fields"], {"/fields", ""});
  return record;
}

std::string WriteRecord(const Object& record, const Assets& assets) {
  return WriteReadable(Writer(assets).WriteTyped(record));
}

}  // namespace engine
