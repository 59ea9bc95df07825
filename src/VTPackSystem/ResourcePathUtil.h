// Where the bundle of a resource lies: its name, the folder of its type, and whether the shipped copy or a
// downloaded one counts.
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
  // Forgets the rules.
  static void Reset() { resType2Config.clear(); }

  static const std::filesystem::path& StreamingPath();
  static const std::filesystem::path& PersistentPath();

  // Empty for a type without a rule.
  static std::string GetResFolderName(ResourceType type);
  // "Big Boss" is in "big_boss.ab".
  static std::string GetResAssetBundleName(std::string_view resName);
  static std::string GetMainResFullPath(std::string_view resName, ResourceType type);
  static std::string GetDependencyPath(std::string_view abName, ResourceType type);
  // The manifest lies in its folder under the folder's own name.
  static std::string GetManifestPath(const std::string& folder);
  // The downloaded copy where there is one, unless the program was shipped with newer content.
  static std::string GetResPath(std::string_view path);
  static std::string GetResFullPath(std::string_view path) { return CheckPath(GetResPath(path)); }

#ifdef __ANDROID__
  static constexpr bool kAndroid = true;
#else
  static constexpr bool kAndroid = false;
#endif
  // The form in which a bundle inside the application package is opened.
  static std::string CheckPath(std::string path, bool android = kAndroid);
  static std::string CheckLocalPathSeparator(std::string path);
  static std::string GetAbsoluteUri(std::string_view path);

  // Whether the shipped build is newer than what was downloaded; the hot update fills it in.
  static inline std::function<bool()> streamingVersionNewer;

 private:
  static inline std::map<ResourceType, ResourceConfigData> resType2Config;
};

// One part of a character's looks.
struct ResInfo {
  std::string resName;
  engine::Ref<engine::SceneObject> prefab;
  engine::Ref<engine::SceneObject> resObj;
  bool IsSame(std::string_view name) const { return resName == name && resObj; }
};

}  // namespace VTPackSystem
