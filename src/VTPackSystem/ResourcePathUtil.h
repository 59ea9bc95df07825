// Finds the file of a resource's bundle: its name, the folder of its type, and whether to use the shipped or
// the downloaded copy.
#pragma once

#include <filesystem>
#include <functional>
#include <map>

#include "VTPackSystem/ResourceConfig.h"
#include "engine/SceneObject.h"

namespace VTPackSystem {

struct AssetBundleConst {
  static constexpr std::string_view ABExt = ".ab";
};

class ResourcePathUtil {
 public:
  static void Init(const ResourceConfig& config);
  // Removes the configuration that was passed to `Init`.
  static void Reset() { resType2Config.clear(); }

  static const std::filesystem::path& StreamingPath();
  static const std::filesystem::path& PersistentPath();

  // Empty for a type without configuration.
  static std::string GetResFolderName(ResourceType type);
  // "Big Boss" becomes "big_boss.ab".
  static std::string GetResAssetBundleName(std::string_view resName);
  static std::string GetMainResFullPath(std::string_view resName, ResourceType type);
  static std::string GetDependencyPath(std::string_view abName, ResourceType type);
  // Path of a bundle folder's manifest, a file with the same name as the folder.
  static std::string GetManifestPath(const std::string& folder);
  // Path of the downloaded copy of a file. If there is none, or the shipped content is newer, path of the
  // shipped copy.
  static std::string GetResPath(std::string_view path);
  static std::string GetResFullPath(std::string_view path) { return CheckPath(GetResPath(path)); }
  // Call for a damaged bundle; works on any thread. If the bundle was downloaded, deletes the version file of
  // the downloaded content. The next update then checks every downloaded file and fetches the damaged ones;
  // with the version file it would take the content for current.
  static void OnDamaged(const std::string& bundle);

#ifdef __ANDROID__
  static constexpr bool kAndroid = true;
#else
  static constexpr bool kAndroid = false;
#endif
  // Changes the path of a bundle inside an Android package, "jar:file://...!/assets/...", to the form in
  // which it can be opened. Without `android` returns the path unchanged.
  static std::string CheckPath(std::string path, bool android = kAndroid);
  static std::string CheckLocalPathSeparator(std::string path);
  static std::string GetAbsoluteUri(std::string_view path);

  // Whether the shipped content is newer than the downloaded one; set by the hot update.
  static inline std::function<bool()> streamingVersionNewer;

 private:
  static inline std::map<ResourceType, ResourceConfigData> resType2Config;
};

// One part of a character's appearance.
struct ResInfo {
  std::string resName;
  engine::Ref<engine::SceneObject> prefab;
  engine::Ref<engine::SceneObject> resObj;
  bool IsSame(std::string_view name) const { return resName == name && resObj; }
};

}  // namespace VTPackSystem
