// Reads templates, scenes and records with the program's registered types, as the game will, and reports
// errors with the lines of the source files.
#pragma once

#include <map>
#include <set>

#include "engine/Content.h"
#include "engine/World.h"
#include "engine/scene/assets/Atlas.h"
#include "packer/check/Findings.h"

namespace packer {

struct CheckedFile {
  std::string name;
  engine::ContentKind kind = engine::ContentKind::Text;
  std::string path;     // path for messages
  std::string written;  // the source text; empty for assets converted from files of other tools
  std::string packed;   // the text that the client reads
  // For an asset converted from a file of another tool: the key of the asset's own settings in the settings
  // file. `path` and `written` then belong to the settings file. Not set if there are no settings.
  std::optional<std::string> part{};
};

class ContentCheck final : public engine::Assets {
 public:
  // `sceneSettings` is the required type of the records with a scene's settings; null accepts any.
  ContentCheck(std::vector<CheckedFile> files, const engine::Type* sceneSettings);

  Findings Run();
  // Visits each template, and each scene as one object.
  void ForEachObject(const std::function<void(const engine::SceneObject& root)>& visit) const;
  // Adds file and line to a message about a component or one of its fields.
  std::string Describe(const engine::Component& part, std::string_view what,
                       std::string_view field = {}) const;

  engine::Object* Find(std::string_view name, const engine::Type& wanted) override;
  size_t FindLine(std::string_view text, std::string_view place) const override;

 private:
  struct Place {
    const CheckedFile* file;
    std::string json;
  };
  using Fields = std::span<const engine::Field>;
  using Key = std::pair<engine::ContentKind, std::string>;
  engine::Object* Read(const CheckedFile& file);
  void CheckShader(const engine::Material& material, const CheckedFile& file);
  void CheckAtlas(const engine::Atlas& atlas, const CheckedFile& file);
  void ReadSettings(const CheckedFile& scene);
  void LookAt(const engine::Json& object, const engine::SceneObject& made, const std::string& place,
              const CheckedFile& file);
  void LookAt(const engine::Json& fields, const engine::Object& made, const std::string& place,
              const CheckedFile& file);
  void CompareField(const engine::Field& field, const engine::Json& written, const engine::Json& known,
                    const std::string& place, const CheckedFile& file);
  void Compare(const engine::Json& written, const engine::Json& known, Fields fields,
               const std::string& place, const CheckedFile& file);
  static size_t FindLineIn(const CheckedFile& file, std::string_view place);
  static std::string Describe(const CheckedFile& file, const std::string& place, std::string_view what);

  std::vector<CheckedFile> files_;
  std::map<Key, const CheckedFile*> byName_;
  std::map<const CheckedFile*, engine::Ref<engine::Object>> read_;
  std::vector<std::unique_ptr<engine::Object>> records_;
  std::set<std::string> broken_;
  std::map<const engine::Component*, Place> places_;
  const CheckedFile* reading_ = nullptr;
  const engine::Type* const sceneSettings_;
  Findings findings_;
  engine::World world_;  // last member: destroyed first, with all objects
};

}  // namespace packer
