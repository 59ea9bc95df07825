/*
 * Describes the resource configuration to the engine's type registry and hands it to
 * ResourcePathUtil when the component that holds it is created.
 */
#include "VTPackSystem/ResourceConfig.h"

#include "VTPackSystem/ResourcePathUtil.h"

namespace VTPackSystem {

void ResourceConfigData::Describe(engine::TypeBuilder<ResourceConfigData>& type) {
  using Self = ResourceConfigData;
  engine::AddTypes<ResourceType, BuildBundleType, SearchOption>();
  type.Fields<&Self::valid, &Self::resType, &Self::bundleType, &Self::path, &Self::relativePath,
              &Self::filters, &Self::bundleFolder, &Self::searchOption>();
}

void ResourceConfig::Describe(engine::TypeBuilder<ResourceConfig>& type) {
  // ResourceConfigData is the element type of `configs`, so adding ResourceConfig brings it along.
  engine::Registry::Add<ResourceConfigData>();
  type.Base<Object>().Fields<&ResourceConfig::configs>();
}

void ResourceConfigManager::Describe(engine::TypeBuilder<ResourceConfigManager>& type) {
  engine::Registry::Add<ResourceConfig>();
  type.Base<Component>();
  type.Fields<&ResourceConfigManager::resourceConfig>();
}

// `resourceConfig` must be set by the time this runs, since it is dereferenced here.
void ResourceConfigManager::OnCreated() {
  ResourcePathUtil::Init(*resourceConfig);
}

}  // namespace VTPackSystem
