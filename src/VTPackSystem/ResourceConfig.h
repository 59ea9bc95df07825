// Which folder holds the bundles of each resource type, and from which source files they are packed.
#pragma once

#include "VTPackSystem/ResourceType.h"
#include "engine/Component.h"

namespace VTPackSystem {

// How the files of a rule become bundles: Lua and Config make one bundle of all, the others one each.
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

// The client reads only `resType` and `bundleFolder`; the rest is for packing.
struct ResourceConfigData {
  static void Describe(engine::TypeBuilder<ResourceConfigData>& type);
  bool valid = true;
  ResourceType resType = ResourceType::UI;
  BuildBundleType bundleType = BuildBundleType::None;
  std::string path;           // the source folder
  bool relativePath = false;  // resources are named by their path below it, not by the file alone
  std::string filters = "*.json";
  std::string bundleFolder;
  SearchOption searchOption = SearchOption::TopDirectoryOnly;
};

class ResourceConfig final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<ResourceConfig>& type);
  std::vector<ResourceConfigData> configs;
};

// Hands the rules over when it is created. It stands in the first scene, so that they are known before the
// first bundle is asked for.
class ResourceConfigManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceConfigManager>& type);
  engine::Ref<ResourceConfig> resourceConfig;
  void OnCreated() override;
};

}  // namespace VTPackSystem
