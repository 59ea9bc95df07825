/*
 * Turns scene objects and single records into readable JSON text. A Writer walks an object, its
 * components and then its children depth first, and leaves out what equals the default. It hands
 * itself to each field's codec as the SaveContext, whose Name turns a reference into JSON: by its
 * place in the FileTree if there is one, otherwise by asset name. A reference that gets no name
 * ends the whole write with a FileError.
 */
#include "engine/ObjectFile.h"

#include "engine/FileTree.h"
#include "engine/Layers.h"
#include "engine/base/JsonText.h"

namespace engine {
namespace {

class Writer : public SaveContext {
 public:
  explicit Writer(const Assets& assets, const FileTree* tree = nullptr) : assets_(assets), tree_(tree) {}

  Json WriteObject(const SceneObject& object) {
    Json json = Json::Object({{"name", object.GetName()}});
    JsonObject& members = json.Members();
    if (object.GetTag() != kUntagged) members.Set("tag", object.GetTag());
    if (const int32_t layer = object.GetLayer(); layer != 0) {
      const std::string_view name = Layers::GetName(layer);
      // A layer without a name is written as its number, so layer 9 becomes 9 or its name.
      members.Set("layer", name.empty() ? Json(layer) : Json(name));
    }
    if (!object.IsActiveSelf()) members.Set("active", false);
    AddFields(members, object.GetTransform(), TypeOf<Transform>().GetFields());

    Json components = Json::Array();
    // The first component is skipped: the transform's fields already stand among the object's own
    // members.
    for (const Component* component : object.GetComponents().subspan(1)) {
      // Lets the error in Name tell which component holds the reference.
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

  Json WriteTyped(const Object& record) {
    Json json = Json::Object({{"type", record.GetType().GetName()}});
    Json fields = Json::Object();
    AddFields(fields.Members(), record, record.GetType().GetAllFields());
    if (fields.Members().Size() > 0) json.Members().Set("fields", fields);
    return json;
  }

  // The reference must have a living object, as it is dereferenced unchecked.
  Json Name(const RefBase& reference, const Type& wanted) override {
    const Object& target = *reference.GetObject();
    const auto* component = dynamic_cast<const Component*>(&target);
    const bool inTree = component || dynamic_cast<const SceneObject*>(&target);
    if (inTree && tree_) {
      if (const Json name = tree_->NameOf(target, wanted); !name.IsNull()) return name;
    }
    // A reference into another template can only name the template's root, or the root's first component of a
    // type.
    const Object& asset = component ? component->GetSceneObject() : target;
    const std::string name = assets_.NameOf(asset);
    // The result holds just the asset's name, so a component must be the one that GetComponent
    // finds for `wanted`. The second of two components of that type would be read back as the
    // first, hence the error.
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
  // Adds the fields whose values differ from a new object's.
  void AddFields(JsonObject& members, const Object& record, std::span<const Field> fields) {
    const std::unique_ptr<Object> fresh = record.GetType().Create();
    for (const Field& field : fields) {
      Json value = field.codec->write(field.In(record.GetStart()), *this);
      // Compares the written texts, so values that a codec writes alike count as equal, whatever
      // their type.
      if (value.Write() != field.codec->write(field.In(fresh->GetStart()), *this).Write())
        members.Set(field.name, std::move(value));
    }
  }

  const Assets& assets_;
  const FileTree* tree_;
  const Component* at_ = nullptr;
};

}  // namespace

std::string WriteTemplate(const SceneObject& root, const Assets& assets) {
  const FileTree tree(root.GetTransform());
  return WriteReadable(Writer(assets, &tree).WriteObject(root));
}

std::string WriteScene(const Scene& scene, const Assets& assets) {
  const FileTree tree(scene.GetRoots());
  // One tree over all roots lets an object refer to objects under another root.
  Writer writer(assets, &tree);
  Json json = Json::Object();
  if (!scene.GetSettings().IsNull()) json.Members().Set("settings", scene.GetSettings());
  Json objects = Json::Array();
  for (const Transform* root : scene.GetRoots())
    objects.Elements().Add(writer.WriteObject(root->GetSceneObject()));
  json.Members().Set("objects", objects);
  return WriteReadable(json);
}

std::string WriteRecord(const Object& record, const Assets& assets) {
  // Without a tree, references to scene objects and components can only be written as asset names.
  return WriteReadable(Writer(assets).WriteTyped(record));
}

}  // namespace engine
