#include "VTPackSystem/ResourceConfig.h"

#include "VTPackSystem/ResourcePathUtil.h"

namespace VTPackSystem {

void DescribeType(engine::TypeBuilder<BuildBundleType>& type) {
  using enum BuildBundleType;
  type.Name("VTPackSystem.BuildBundleType");
  type.Enumerator("None", None).Enumerator("Lua", Lua).Enumerator("Config", Config);
  type.Enumerator("Common", Common).Enumerator("UI", UI).Enumerator("Character", Character);
  type.Enumerator("Scene", Scene).Enumerator("Effect", Effect).Enumerator("AudioBank", AudioBank);
}

void DescribeType(engine::TypeBuilder<SearchOption>& type) {
  type.Name("VTPackSystem.SearchOption");
  type.Enumerator("TopDirectoryOnly", SearchOption::TopDirectoryOnly);
  type.Enumerator("AllDirectories", SearchOption::AllDirectories);
}

void ResourceConfigData::Describe(engine::TypeBuilder<ResourceConfigData>& type) {
  using Self = ResourceConfigData;
  engine::Registry::Add<ResourceType>();
  engine::Registry::Add<BuildBundleType>();
  engine::Registry::Add<SearchOption>();
  type.Name("VTPackSystem.ResourceConfigData");
  type.Fields<&Self::valid, &Self::resType, &Self::bundleType, &Self::path, &Self::relativePath,
              &Self::filters, &Self::bundleFolder, &Self::searchOption>();
}

void ResourceConfig::Describe(engine::TypeBuilder<ResourceConfig>& type) {
  engine::Registry::Add<ResourceConfigData>();
  type.Name("VTPackSystem.ResourceConfig").Base<Object>().Fields<&ResourceConfig::configs>();
}

void ResourceConfigManager::Describe(engine::TypeBuilder<ResourceConfigManager>& type) {
  engine::Registry::Add<ResourceConfig>();
  type.Name("VTPackSystem.ResourceConfigManager").Base<Component>();
  type.Fields<&ResourceConfigManager::resourceConfig>();
}

void ResourceConfigManager::OnCreated() {
  ResourcePathUtil::Init(*resourceConfig);
}

}  // namespace VTPackSystem
