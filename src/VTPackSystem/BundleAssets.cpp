/*
 * Finds assets by name and kind in the bundles that are open. It refers to them weakly, so a
 * bundle closed elsewhere drops out of the search by itself.
 */
#include "VTPackSystem/BundleAssets.h"

#include "engine/base/Log.h"

namespace VTPackSystem {

using engine::ContentKind;

void BundleAssets::Add(const std::shared_ptr<AssetBundle>& bundle) {
  // Removes closed bundles here, so the list doesn't grow with each one ever opened.
  std::erase_if(open_, [](const auto& open) { return open.expired(); });
  open_.push_back(bundle);
}

engine::Object* BundleAssets::LoadMainAsset(const AssetBundle& bundle) {
  if (bundle.GetEntries().empty()) {
    engine::Log::Error("The bundle {0} holds nothing", bundle.GetName());
    return nullptr;
  }
  const AssetBundle::Entry& main = bundle.GetEntries().front();
  const engine::Type& type = main.kind == ContentKind::Template ? engine::TypeOf<engine::SceneObject>()
                             : main.kind == ContentKind::Text   ? engine::TypeOf<engine::TextAsset>()
                                                                : engine::TypeOf<engine::Object>();
  return content_.Find(main.name, type);
}

std::optional<std::string> BundleAssets::Read(std::string_view name, ContentKind kind) {
  for (const auto& open : open_) {
    const std::shared_ptr<AssetBundle> bundle = open.lock();
    const AssetBundle::Entry* const entry = bundle ? bundle->Find(name, kind) : nullptr;
    // The bundle added first wins if several hold the name. The locked pointer keeps it open
    // during the read.
    if (entry) return bundle->Read(*entry);
  }
  return {};
}

}  // namespace VTPackSystem
