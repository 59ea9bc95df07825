// Reads templates, records and tables directly from the content files of the sample game in `sample/`.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "VTPackSystem/CSVParser.h"
#include "engine/ObjectFile.h"
#include "engine/TextAsset.h"
#include "engine/base/Files.h"
#include "engine/base/JsonText.h"
#include "engine/lua/LuaState.h"

namespace digest {

// Removes components whose types aren't registered here, as they are only for rendering and sound.
inline void DropUnknown(const engine::Json& object) {
  // Members() gives write access in spite of the const reference, so the edits show up in the
  // document that the caller writes out afterwards.
  engine::JsonObject& members = object.Members();
  if (const engine::Json* const components = members.Find("components")) {
    engine::Json known = engine::Json::Array();
    for (const engine::Json& component : components->Elements()) {
      if (engine::Registry::Find(component["type"].ToText())) known.Elements().Add(component);
    }
    // Set only after the loop, which still reads the old list.
    members.Set("components", std::move(known));
  }
  if (const engine::Json* const children = members.Find("children")) {
    for (const engine::Json& child : children->Elements()) DropUnknown(child);
  }
}

// Finds assets by name in all folders. Templates exist as long as the world, other assets as long as this
// object.
class SampleContent final : public engine::Assets {
 public:
  explicit SampleContent(const std::filesystem::path& folder = "sample") {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      // The key is the name without folder and extension: sample/lua/BattleTables.lua becomes
      // "BattleTables". try_emplace keeps the first file of a name and the order of iteration is
      // unspecified, so names must be unique across folders.
      if (entry.is_regular_file()) files_.try_emplace(entry.path().stem().string(), entry.path().string());
    }
  }

  engine::Object* Find(std::string_view name, const engine::Type& wanted) override {
    const std::string key(name);
    // A name is read once, and the type of that first request decides what is made of it. Later
    // requests get the same object, or null if it doesn't fit their type.
    if (!found_.contains(key) && !Read(key, wanted)) return nullptr;
    engine::Object* const asset = found_[key];
    if (asset->GetType().Is(wanted)) return asset;
    auto* const object = dynamic_cast<engine::SceneObject*>(asset);
    // Templates are stored as scene objects, so a request for a component type is answered with
    // the component on the template.
    return object ? object->GetComponent(wanted) : nullptr;
  }
  // The name must belong to a template, since Find returns null for unknown names.
  engine::SceneObject& Template(std::string_view name) {
    return dynamic_cast<engine::SceneObject&>(*Find(name, engine::TypeOf<engine::SceneObject>()));
  }
  const std::string& PathOf(const std::string& name) const { return files_.at(name); }

 private:
  // Puts the asset for `name` into found_. Returns false only for a name without a slash that no
  // file has.
  bool Read(const std::string& name, const engine::Type& wanted) {
    const bool isText = wanted.Is(engine::TypeOf<engine::TextAsset>());
    const auto file = files_.find(name);
    // Parts of models, and pictures, are replaced by empty assets.
    const bool isLook = name.find('/') != std::string::npos ||
                        (file != files_.end() && !isText && !file->second.ends_with(".json"));
    if (isLook) {
      records_[name] = isText ? std::make_unique<engine::TextAsset>(name, "") : wanted.Create();
      found_[name] = records_[name].get();
      return true;
    }
    if (file == files_.end()) return false;
    const std::string text = engine::ReadFile(file->second);
    if (isText) {
      found_[name] = (records_[name] = std::make_unique<engine::TextAsset>(name, text)).get();
    } else if (wanted.Is(engine::TypeOf<engine::SceneObject>()) ||
               wanted.Is(engine::TypeOf<engine::Component>())) {
      const engine::Json object = engine::ParseReadable(text);
      // Must come before ReadTemplate, which gets the reduced object as text.
      DropUnknown(object);
      // Templates go only into found_, not into records_, because this object doesn't own them.
      engine::ReadTemplate(object.Write(), file->second, *this,
                           [&](engine::SceneObject& made) { found_[name] = &made; });
    } else {
      found_[name] = (records_[name] = engine::ReadRecord(text, file->second, *this)).get();
    }
    return true;
  }

  std::map<std::string, std::string> files_;
  // Plain pointers, either to objects owned by records_ or to templates, which are valid only
  // while the world exists.
  std::map<std::string, engine::Object*> found_;
  std::map<std::string, std::unique_ptr<engine::Object>> records_;
};

// Runs the sample's script that loads the battle tables, with files from the sample.
inline void LoadSampleTables() {
  using engine::ScriptTable;
  using engine::Value;
  const auto script =
      engine::LuaState::current->DoString(engine::ReadFile("sample/lua/BattleTables.lua"), "sample");
  const auto load = [](std::string name, engine::ScriptFunction done) {
    // Drops everything up to the first dot, so "a.b" reads b.csv. Without a dot, npos + 1 wraps to
    // 0 and the whole name is kept.
    const std::string file = "sample/config/battle/" + name.substr(name.find('.') + 1) + ".csv";
    const Value rows = Value::Of(VTPackSystem::CSVParser::ParseInLua(engine::ReadFile(file)));
    if (rows.As<ScriptTable>()->Length() == 0) throw std::runtime_error(file + " has no rows");
    // Runs the callback before load returns. It gets a pointer to the local `rows`, which is valid
    // only during the call.
    done({&rows, 1});
  };
  const Value argument = Value::Of(engine::Delegate<void(std::string, engine::ScriptFunction)>(load));
  script.at(0).As<ScriptTable>()->Get("Load").As<engine::ScriptFunction>()({&argument, 1});
}

}  // namespace digest
