/*
 * Turns the asset list into bundles and hands them to `emit_` one by one. For each resource and
 * for the built-in set, `Follow` walks the references and either pulls the target into the bundle
 * or notes the target's bundle as a dependency. `folders_` collects these dependencies, from which
 * `PackManifests` makes the manifests at the end. Assets are held by pointer, so the vector passed
 * in must not change while the bundler is in use.
 */
#include "packer/Bundler.h"

#include <algorithm>

#include "engine/base/JsonText.h"
#include "engine/base/Names.h"

namespace packer {
namespace {

namespace fs = std::filesystem;
using engine::ContentKind;
using engine::Format;
using engine::Json;
using VTPackSystem::BundleAsset;
using VTPackSystem::MakeBundle;

std::string InFolder(const std::string& folder, const std::string& bundle) {
  return (fs::path("android") / folder / bundle).generic_string();
}

// Lists all dependencies of each bundle in the folder, direct and indirect ones.
Json MakeManifest(const Bundler::Folder& folder) {
  Json manifest = Json::Object();
  for (const auto& [bundle, direct] : folder) {
    std::vector<std::string> all = direct;
    // The list is its own work queue: names appended below are visited later in this loop, and
    // growth would invalidate iterators, hence the index. If "menu" needs "icons", and "icons"
    // needs "font" and "menu", the list for "menu" starts with "icons", gains "font" and leaves
    // out "menu" itself.
    for (size_t i = 0; i < all.size(); ++i) {
      const auto further = folder.find(all[i]);
      if (further == folder.end()) continue;
      for (const std::string& next : further->second) {
        if (next != bundle && std::ranges::find(all, next) == all.end()) all.push_back(next);
      }
    }
    Json list = Json::Array();
    for (const std::string& needed : all) list.Elements().Add(needed);
    manifest.Members().Set(bundle, list);
  }
  return manifest;
}

}  // namespace

// The assets of a bundle: the initial ones and everything that they refer to.
struct Bundler::Contents {
  std::vector<const Asset*> assets;
  std::vector<std::string> needed;  // dependencies in the same folder

  void Add(const Asset& asset) {
    // Compares addresses, so assets that share a name but not a kind both get in. Dropping repeats
    // also ends the loop in `Follow` when assets refer to each other in a circle.
    if (std::ranges::find(assets, &asset) == assets.end()) assets.push_back(&asset);
  }
  void Need(const std::string& bundle) {
    if (std::ranges::find(needed, bundle) == needed.end()) needed.push_back(bundle);
  }
};

Bundler::Bundler(const SourceFolder& source, const std::vector<Asset>& assets, const Emit& emit)
    : source_(source), assets_(assets), emit_(emit) {
  // Create a manifest for every folder, as the client expects one.
  for (const auto& rule : source_.rules) folders_[rule.bundleFolder];
  for (const Asset& asset : assets_) byName_[asset.name].push_back(&asset);
}

void Bundler::PackAssets() {
  CheckNames();
  PackBuiltIn();
  for (const Asset& asset : assets_) {
    if (!asset.bundle.empty()) PackResource(asset);
  }
}

void Bundler::Add(const std::string& folder, const std::string& bundle, std::span<const BundleAsset> assets) {
  emit_(InFolder(folder, bundle), MakeBundle(assets));
  // The lookup alone creates the entry, so that the manifest lists the bundle, without
  // dependencies.
  folders_[folder][bundle];
}

void Bundler::PackManifests() {
  for (const auto& [name, folder] : folders_) {
    if (name.empty()) continue;
    const BundleAsset asset{ContentKind::Text, "AssetBundleManifest", MakeManifest(folder).Write()};
    emit_(InFolder(name, name), MakeBundle({&asset, 1}));
  }
}

void Bundler::CheckNames() {
  std::map<std::string, const Asset*> bundles;
  for (const Asset& asset : assets_) {
    if (asset.bundle.empty()) continue;
    const auto [other, is_new] = bundles.try_emplace(asset.bundle, &asset);
    if (!is_new) {
      source_.findings.Complain(Format("{0}: {1} makes the bundle {2} already", source_.Where(asset.file),
                                       source_.Where(other->second->file), asset.bundle));
    }
  }
}

void Bundler::PackBuiltIn() {
  Contents contents;
  for (const Asset& asset : assets_) {
    if (IsBelow(asset.file, kBuiltIn)) contents.Add(asset);
  }
  // With an empty folder no target counts as a dependency, so everything referred to is included.
  if (Follow(contents, "", "")) Write("builtin.ab", contents);
}

void Bundler::PackResource(const Asset& asset) {
  Contents contents;
  contents.Add(asset);
  if (!Follow(contents, asset.folder, asset.bundle)) return;
  Write(InFolder(asset.folder, asset.bundle), contents);
  folders_[asset.folder][asset.bundle] = contents.needed;
}

// Adds everything that the assets in `contents` refer to; false if a reference can't be resolved.
bool Bundler::Follow(Contents& contents, const std::string& folder, const std::string& ownBundle) {
  bool good = true;
  // `Add` may append to the vector during the loop, which is how indirect references are reached.
  // `asset` refers to the object behind the pointer, so it stays valid when the vector grows.
  for (size_t i = 0; i < contents.assets.size(); ++i) {
    const Asset& asset = *contents.assets[i];
    for (const Asset::Reference& reference : asset.references) {
      const auto found = byName_.find(reference.name);
      if (found == byName_.end()) {
        good = false;
        std::vector<std::string> names;
        for (const auto& [name, ignored] : byName_) names.push_back(name);
        BlameReference(asset, reference, "there is no", engine::SuggestNames(reference.name, names));
        continue;
      }
      std::set<ContentKind> kinds;
      for (const Asset* target : found->second) {
        // One name may stand for assets of different kinds, and all of them are taken. A second
        // one of the same kind is reported but doesn't make the result false.
        if (!kinds.insert(target->kind).second)
          BlameReference(asset, reference, "there are several files for");
        // A resource of the same folder stays in its own bundle and is only noted. One of another
        // folder is copied in, as a manifest covers a single folder.
        if (!folder.empty() && !target->bundle.empty() && target->folder == folder) {
          if (target->bundle != ownBundle) contents.Need(target->bundle);
        } else {
          contents.Add(*target);
        }
      }
    }
  }
  return good;
}

void Bundler::BlameReference(const Asset& asset, const Asset::Reference& reference, std::string_view what,
                             std::string_view hint) {
  const size_t line = engine::FindJsonLine(source_.Read(asset.file), reference.place);
  // `line` is 0 for assets converted from files of other tools.
  const std::string error = Format("{0}{1}: {2} \"{3}\"{4}", source_.Where(asset.file),
                                   line > 0 ? Format(", line {0}", line) : "", what, reference.name, hint);
  source_.findings.Complain(error);
}

void Bundler::Write(const std::string& path, const Contents& contents) {
  // `IsPacked` answers from this set, so ask it only after `PackAssets`. Bundles made through
  // `Bundler::Add` don't appear in it.
  packed_.insert(contents.assets.begin(), contents.assets.end());
  std::vector<BundleAsset> packed;
  for (const Asset* asset : contents.assets)
    packed.push_back(
        {asset->kind, asset->name, asset->content ? *asset->content : source_.Read(asset->file)});
  emit_(path, MakeBundle(packed));
}

}  // namespace packer
