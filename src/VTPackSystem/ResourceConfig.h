// Maps each resource type to its bundle folder and to the source files from which its bundles are packed.
#pragma once

#include "VTPackSystem/ResourceType.h"
#include "engine/Component.h"

namespace VTPackSystem {

// How source files become bundles: Lua and Config pack all files into one bundle, the others one bundle a
// file.
enum class BuildBundleType : int32_t {
  None = 0,
  Lua = 1,
  Config = 2,
  Common = 4,
  UI = 8,
  Character = 16,
  Scene = 32,
  Effect = 64,
  AudioBank = 128,
};

enum class SearchOption : int32_t { TopDirectoryOnly = 0, AllDirectories = 1 };

// The client reads only `resType` and `bundleFolder`; the other fields are for the packer.
struct ResourceConfigData {
  static void Describe(engine::TypeBuilder<ResourceConfigData>& type);
  bool valid = true;
  ResourceType resType = ResourceType::UI;
  BuildBundleType bundleType = BuildBundleType::None;
  std::string path;           // the source folder
  bool relativePath = false;  // if true, resource names contain their path below `path`
  std::string filters = "*.json";
  std::string bundleFolder;
  SearchOption searchOption = SearchOption::TopDirectoryOnly;
};

class ResourceConfig final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<ResourceConfig>& type);
  std::vector<ResourceConfigData> configs;
};

// Passes `resourceConfig` to ResourcePathUtil when this component is created. It belongs to the first scene,
// as no bundle can be found without that configuration.
class ResourceConfigManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceConfigManager>& type);
  engine::Ref<ResourceConfig> resourceConfig;
  void OnCreated() override;
};

}  // namespace VTPackSystem
