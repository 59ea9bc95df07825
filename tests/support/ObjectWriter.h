// Writes templates, scenes and records as the files that engine/ObjectFile.h reads.
#pragma once

#include <algorithm>
#include <map>

#include "engine/FileTree.h"
#include "engine/Layers.h"
#include "engine/ObjectFile.h"

namespace engine {

// Writes a value that fits a line on one line, and indents others by two spaces a level. Ends with a newline.
class ReadableJson {
 public:
  static std::string Write(const Json& json) {
    ReadableJson writer;
    writer.Add(json, 0, 0);
    return writer.text_ + "\n";
  }

 private:
  static constexpr size_t kLineLength = 110;

  static std::string WriteKey(const std::string& key) { return Json(key).Write() + ": "; }

  static std::string WriteLine(const Json& json) {
    if (!json.IsArray() && !json.IsObject()) return json.Write();
    std::string text;
    const auto add = [&](const std::string& item) { text += (text.empty() ? "" : ", ") + item; };
    if (json.IsArray()) {
      for (const Json& element : json.Elements()) add(WriteLine(element));
      return "[" + text + "]";
    }
    for (const auto& [key, value] : json.Members()) add(WriteKey(key) + WriteLine(value));
    return "{" + text + "}";
  }

  // `used` is the number of characters on the first line that the indentation and a key already take.
  void Add(const Json& json, size_t indent, size_t used) {
    const std::string line = WriteLine(json);
    if (used + line.size() <= kLineLength || !(json.IsArray() || json.IsObject())) {
      text_ += line;
      return;
    }
    const std::string margin(indent + 2, ' ');
    const char* separator = "\n";
    const auto add = [&](const std::string& key, const Json& value) {
      text_ += separator + margin + key;
      separator = ",\n";
      Add(value, indent + 2, margin.size() + key.size() + 1);
    };
    text_ += json.IsArray() ? '[' : '{';
    if (json.IsArray()) {
      for (const Json& element : json.Elements()) add("", element);
    } else {
      for (const auto& [key, value] : json.Members()) add(WriteKey(key), value);
    }
    text_ += "\n" + std::string(indent, ' ') + (json.IsArray() ? ']' : '}');
  }

  std::string text_;
};

class ObjectWriter : public SaveContext {
 public:
  // The assets that references may lead to, with their names.
  using AssetNames = std::map<const Object*, std::string>;

  // Returns the text from which ReadTemplate makes the same tree. Throws FileError if the tree refers to an
  // object outside that has no name.
  static std::string WriteTemplate(const SceneObject& root, const AssetNames& assets = {}) {
    return ReadableJson::Write(ObjectWriter(assets, &root.GetTransform(), {}).WriteObject(root));
  }

  static std::string WriteScene(const Scene& scene, const AssetNames& assets = {}) {
    ObjectWriter writer(assets, nullptr, scene.GetRoots());
    Json json = Json::Object();
    if (!scene.GetSettings().IsNull()) json.Members().Set("settings", scene.GetSettings());
    Json objects = Json::Array();
    for (const Transform* root : scene.GetRoots())
      objects.Elements().Add(writer.WriteObject(root->GetSceneObject()));
    json.Members().Set("objects", objects);
    return ReadableJson::Write(json);
  }

  static std::string WriteRecord(const Object& record, const AssetNames& assets = {}) {
    return ReadableJson::Write(ObjectWriter(assets, nullptr, {}).WriteTyped(record));
  }

 private:
  ObjectWriter(const AssetNames& assets, const Transform* root, std::span<Transform* const> roots)
      : assets_(assets), root_(root), roots_(roots), tree_(root ? FileTree(*root) : FileTree(roots)) {}

  Json WriteObject(const SceneObject& object) {
    Json json = Json::Object({{"name", object.GetName()}});
    JsonObject& members = json.Members();
    if (object.GetTag() != kUntagged) members.Set("tag", object.GetTag());
    if (const int32_t layer = object.GetLayer(); layer != 0) {
      const std::string_view name = Layers::GetName(layer);
      members.Set("layer", name.empty() ? Json(layer) : Json(name));
    }
    if (!object.IsActiveSelf()) members.Set("active", false);
    AddFields(members, object.GetTransform(), TypeOf<Transform>().GetFields());

    Json components = Json::Array();
    for (const Component* component : object.GetComponents().subspan(1)) {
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

  // Adds the fields whose values differ from a new object's.
  void AddFields(JsonObject& members, const Object& record, std::span<const Field> fields) {
    const std::unique_ptr<Object> fresh = record.GetType().Create();
    for (const Field& field : fields) {
      Json value = field.codec->write(field.In(record.GetStart()), *this);
      if (value.Write() != field.codec->write(field.In(fresh->GetStart()), *this).Write())
        members.Set(field.name, std::move(value));
    }
  }

  Json Name(const RefBase& reference, const Type& wanted) override {
    const Object& target = *reference.GetObject();
    const auto* component = dynamic_cast<const Component*>(&target);
    const auto* object = component ? &component->GetSceneObject() : dynamic_cast<const SceneObject*>(&target);
    if (object) {
      if (const Json name = NameInTree(target, *object, wanted); !name.IsNull()) return name;
    }
    // A reference into another template can only name the template's root, or the root's first component of a
    // type.
    const auto asset = assets_.find(component ? object : &target);
    if (asset == assets_.end() || (component && object->GetComponent(wanted) != component)) {
      throw FileError(
          Format("{0} refers to a {1} outside that has no name",
                 at_ ? Format("{0} on [{1}]", at_->GetType().GetName(), at_->GetSceneObject().GetName())
                     : "The record",
                 target.GetType().GetName()));
    }
    return Json::Object({{"asset", asset->second}});
  }

  // The shortest reference for which FileTree::Find returns `target`, which is `object` or a component of it;
  // null when `object` isn't in this tree.
  Json NameInTree(const Object& target, const SceneObject& object, const Type& wanted) const {
    std::string path;
    std::vector<Json> indices;
    const Transform* at = &object.GetTransform();
    for (; at && at != root_; at = at->GetParent()) {
      const auto siblings = at->GetParent() ? at->GetParent()->GetChildren() : roots_;
      const auto index = std::ranges::find(siblings, at) - siblings.begin();
      if (index == std::ssize(siblings)) return {};
      indices.insert(indices.begin(), index);
      path = at->GetSceneObject().GetName() + (path.empty() ? "" : "/" + path);
    }
    if (at != root_) return {};

    Json place = path.empty() ? "." : path;
    if (tree_.Find(place, wanted) == &target) return place;
    if (tree_.Find(place, TypeOf<SceneObject>()) != &object) {
      place = Json::Array();
      place.Elements().Replace(std::move(indices));
    }
    Json reference = Json::Object({{"object", place}});
    if (&target != &object) {
      const auto components = object.GetComponents();
      reference.Members().Set("component", std::ranges::find(components, &target) - components.begin());
    }
    return reference;
  }

  const AssetNames& assets_;
  const Transform* root_;              // of a template; null for scenes and records
  std::span<Transform* const> roots_;  // of a scene
  FileTree tree_;
  const Component* at_ = nullptr;
};

}  // namespace engine
