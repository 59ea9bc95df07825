// Finds assets by name in all open bundles. Loaded assets remain after their bundle is closed.
#pragma once

#include "VTPackSystem/AssetBundle.h"

namespace VTPackSystem {

class BundleAssets final : public engine::ContentSource {
 public:
  void Add(const std::shared_ptr<AssetBundle>& bundle);
  // Null when the bundle is empty or damaged; damage is logged.
  engine::Object* LoadMainAsset(const AssetBundle& bundle);
  engine::Content& GetContent() { return content_; }

  std::optional<std::string> Read(std::string_view name, engine::ContentKind kind) override;

 private:
  std::vector<std::weak_ptr<AssetBundle>> open_;
  engine::Content content_{*this};
};

}  // namespace VTPackSystem
