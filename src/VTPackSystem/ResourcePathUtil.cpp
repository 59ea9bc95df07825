/*
 * Turns resource names and types into bundle paths, using a folder table that must be filled
 * before any lookup by type. Main bundles, dependencies and manifests all become a relative path
 * first, which is then resolved to the downloaded or shipped copy and adapted to the platform. The
 * hook that compares versions must be set before a lookup finds a downloaded file.
 */
#include "VTPackSystem/ResourcePathUtil.h"

#include <algorithm>

#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Split.h"

namespace VTPackSystem {

namespace fs = std::filesystem;

// A later rule for the same type replaces the earlier one. Types missing from `config` keep the
// rule they had.
void ResourcePathUtil::Init(const ResourceConfig& config) {
  for (const ResourceConfigData& rule : config.configs) resType2Config[rule.resType] = rule;
}

const fs::path& ResourcePathUtil::StreamingPath() {
  return engine::Service<engine::Folders>().shippedAssets;
}

const fs::path& ResourcePathUtil::PersistentPath() {
  return engine::Service<engine::Folders>().persistentData;
}

std::string ResourcePathUtil::GetResFolderName(ResourceType type) {
  const auto rule = resType2Config.find(type);
  return rule == resType2Config.end() ? std::string() : rule->second.bundleFolder;
}

std::string ResourcePathUtil::GetResAssetBundleName(std::string_view resName) {
  std::string name(resName);
  name += AssetBundleConst::ABExt;
  // Changes only ASCII letters, whatever the locale, so the bytes of UTF-8 characters stay intact.
  for (char& letter : name) {
    if (letter == ' ') letter = '_';
    if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
  }
  return name;
}

std::string ResourcePathUtil::GetMainResFullPath(std::string_view resName, ResourceType type) {
  return GetResFullPath((fs::path(GetResFolderName(type)) / GetResAssetBundleName(resName)).string());
}

// Uses `abName` as it is, so it must already be in lower case and have its extension.
std::string ResourcePathUtil::GetDependencyPath(std::string_view abName, ResourceType type) {
  return GetResFullPath(engine::Format("{0}/{1}", GetResFolderName(type), abName));
}

std::string ResourcePathUtil::GetManifestPath(const std::string& folder) {
  return GetResFullPath(engine::Format("{0}/{0}", folder));
}

std::string ResourcePathUtil::GetResPath(std::string_view path) {
  const std::string downloaded = CheckLocalPathSeparator((PersistentPath() / "android" / path).string());
  std::error_code error;
  // With `error`, a file that can't be checked counts as not downloaded instead of throwing.
  if (fs::is_regular_file(downloaded, error)) {
    if (!streamingVersionNewer) throw std::logic_error("ResourceUpdater is not ready");
    if (!streamingVersionNewer()) return downloaded;
  }
  return (StreamingPath() / "android" / path).string();
}

void ResourcePathUtil::OnDamaged(const std::string& bundle) {
  // The empty last part adds a separator, so a sibling folder such as "android2" doesn't match.
  if (!bundle.starts_with((PersistentPath() / "android" / "").string())) return;
  std::error_code ignored;
  fs::remove(PersistentPath() / "version.xml", ignored);
}

std::string ResourcePathUtil::CheckPath(std::string path, bool android) {
  constexpr std::string_view kPackage = "jar:file://";
  if (!android) return path;
  if (path.starts_with(kPackage)) {
    engine::ReplaceAll(path, kPackage, "");
    engine::ReplaceAll(path, "!/assets", "!assets");
  }
  return CheckLocalPathSeparator(std::move(path));
}

std::string ResourcePathUtil::CheckLocalPathSeparator(std::string path) {
  std::ranges::replace(path, '\\', static_cast<char>(fs::path::preferred_separator));
  return path;
}

std::string ResourcePathUtil::GetAbsoluteUri(std::string_view path) {
  if (path.find("://") != std::string_view::npos) return std::string(path);
  constexpr std::string_view kPlain = "-._~!$&'()*+,;=:@/";
  constexpr std::string_view kDigits = "0123456789ABCDEF";
  std::string uri = "file://";
  for (const char letter : path) {
    // Unsigned, because a negative value is invalid for `isalnum` and would give a wrong digit
    // index.
    const auto byte = static_cast<uint8_t>(letter);
    if (std::isalnum(byte) || kPlain.find(letter) != std::string_view::npos) {
      uri += letter;
    } else {
      // A space, byte 0x20, becomes "%20"; "%" itself becomes "%25".
      uri += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
    }
  }
  return uri;
}

}  // namespace VTPackSystem
