// Puts assets into bundles, each with everything that its assets refer to.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "VTPackSystem/AssetBundle.h"
#include "packer/Asset.h"
#include "packer/SourceFolder.h"

namespace packer {

class Bundler {
 public:
  // The bundles of a bundle folder, each with its dependencies.
  using Folder = std::map<std::string, std::vector<std::string>>;
  // Receives each bundle and its path in the packed folder.
  using Emit = std::function<void(const std::string& path, const std::string& bytes)>;

  // Keeps references to all three.
  Bundler(const SourceFolder& source, const std::vector<Asset>& assets, const Emit& emit);

  // Packs the built-in assets and the resources.
  void PackAssets();
  // Packs a bundle to which no other one refers.
  void Add(const std::string& folder, const std::string& bundle,
           std::span<const VTPackSystem::BundleAsset> assets);
  // Packs a manifest for each bundle folder. Call it last.
  void PackManifests();

  // Whether any bundle contains the asset.
  bool IsPacked(const Asset& asset) const { return packed_.contains(&asset); }

 private:
  struct Contents;
  void CheckNames();
  void PackBuiltIn();
  void PackResource(const Asset& asset);
  bool Follow(Contents& contents, const std::string& folder, const std::string& ownBundle);
  void BlameReference(const Asset& asset, const Asset::Reference& reference, std::string_view what,
                      std::string_view hint = {});
  void Write(const std::string& path, const Contents& contents);

  const SourceFolder& source_;
  const std::vector<Asset>& assets_;
  const Emit& emit_;
  std::map<std::string, std::vector<const Asset*>> byName_;
  std::map<std::string, Folder> folders_;
  std::set<const Asset*> packed_;
};

}  // namespace packer
