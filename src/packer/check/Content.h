// Access to a content folder for the game's own checks, after all files were read.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "VTPackSystem/ResourcePathUtil.h"
#include "VTPackSystem/ResourceType.h"
#include "engine/SceneObject.h"
#include "engine/lua/LuaState.h"
#include "packer/check/Findings.h"

namespace packer {

// Whether the game finds the resource by this name. Letter case is ignored.
inline bool LeadsTo(std::string_view name, std::string_view resource) {
  using VTPackSystem::ResourcePathUtil;
  return ResourcePathUtil::GetResAssetBundleName(name) == ResourcePathUtil::GetResAssetBundleName(resource);
}

class Content {
 public:
  struct File {
    std::string name;  // name in scripts, such as "battle.monster"
    std::string path;  // path for messages
    std::string text;
  };
  virtual ~Content() = default;

  virtual std::vector<File> GetTables() const = 0;
  virtual std::vector<File> GetScripts() const = 0;
  // The resource names that ResourceManager accepts for this type.
  virtual std::vector<std::string> GetResources(VTPackSystem::ResourceType type) const = 0;
  // Whether there is an asset of this name that the game has from its start, such as "Loc/en/launcher".
  virtual bool IsBuiltIn(std::string_view name) const = 0;
  // The paths of all events in the sound banks, such as "event:/battle/step".
  virtual std::vector<std::string> GetSoundEvents() const = 0;
  // Null without such a template.
  virtual const engine::SceneObject* FindTemplate(std::string_view name) const = 0;
  // Visits all templates, and each scene as one object.
  virtual void ForEachObject(const std::function<void(const engine::SceneObject& root)>& visit) const = 0;
  // A script state in which all types of the game are registered.
  virtual engine::LuaState& GetLua() = 0;

  // Reports an error: something that can't work. `line` is 0 for the whole file.
  void Complain(const std::string& path, size_t line, std::string_view what) {
    findings_.Complain(Describe(path, line, what));
  }
  // `field` is the path of the field whose line is reported, such as "attackInfos/0/startFrame".
  void Complain(const engine::Component& part, std::string_view what, std::string_view field = {}) {
    findings_.Complain(Describe(part, what, field));
  }
  // Reports a warning: something that may be intended.
  void Warn(const std::string& path, size_t line, std::string_view what) {
    findings_.Warn(Describe(path, line, what));
  }
  void Warn(const engine::Component& part, std::string_view what, std::string_view field = {}) {
    findings_.Warn(Describe(part, what, field));
  }

 protected:
  virtual std::string Describe(const engine::Component& part, std::string_view what,
                               std::string_view field) const = 0;
  static std::string Describe(const std::string& path, size_t line, std::string_view what) {
    return engine::Format("{0}{1}: {2}", path, line > 0 ? engine::Format(", line {0}", line) : "", what);
  }

  Findings findings_;
};

// Called for each template, and for each scene as one object.
using ObjectCheck = std::function<void(const engine::SceneObject& root, Content& content)>;

}  // namespace packer
