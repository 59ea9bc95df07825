// Helper functions for scripts and game code: numbers, texts, checksums, objects, preferences, paths, and
// calls into scripts.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/World.h"

namespace VTPackSystem {
class ABFile;
}

namespace ScriptFramework {

struct AppConst {
  static void Describe(engine::TypeBuilder<AppConst>& type);

  static constexpr bool DebugMode = false;
  static constexpr bool ExampleMode = true;
  static constexpr bool UpdateMode = false;
  static constexpr bool LuaByteMode = false;
  static constexpr bool LuaBundleMode = true;
  static constexpr int32_t TimerInterval = 1;
  static constexpr int32_t GameFrameRate = 30;  // only for scripts; the game runs at Const::GameFrameRate
  static inline const std::string AppName = "app";
  static inline const std::string LuaTempDir = "Lua/";
  static inline const std::string AppPrefix = "app_";
  static inline const std::string ExtName = ".ab";
  static inline const std::string AssetDir = "StreamingAssets";

  // Set by scripts.
  static inline std::string UserId;
  static inline int32_t SocketPort = 0;
  static inline std::string SocketAddress;
  static constexpr const char* WebUrl = "http://localhost/";
  // Path of the folder "ScriptFramework" in the application's data folder.
  static std::string FrameworkRoot();
};

class Util {
 public:
  static void Describe(engine::TypeBuilder<Util>& type);

  // ---- Numbers and texts
  // Rounds to two decimals.
  static float Float(double number);
  // The part of `uid` behind its last '_'.
  static std::string Uid(const std::string& uid);
  // Converts a text to Base64 and back.
  static std::string Encode(const std::string& message);
  static std::string Decode(const std::string& message);
  // True if all characters are numeric in Unicode, such as "½"; false for an empty text.
  static bool IsNumeric(const std::string& str);
  // True if all characters are '0' to '9', or the text is empty.
  static bool IsNumber(const std::string& strNumber);
  static std::string md5(const std::string& source);
  static std::string md5file(const std::string& file);
  static int64_t GetTime();

  // ---- Objects
  static engine::SceneObject* Child(engine::SceneObject* go, const std::string& subnode);
  static engine::SceneObject* Peer(engine::SceneObject* go, const std::string& subnode);
  static void ClearChild(engine::SceneObject* go);
  // Adds a component and removes existing ones of that type.
  template <class T>
  static T* Add(engine::SceneObject* go) {
    if (!go) return nullptr;
    for (T* const old : go->GetComponents<T>()) engine::Service<engine::World>().Destroy(*old);
    return &go->AddComponent<T>();
  }
  template <class T>
  static T* Get(engine::SceneObject* go, const std::string& subnode) {
    engine::SceneObject* const child = Child(go, subnode);
    return child ? child->GetComponent<T>() : nullptr;
  }
  static engine::Component* AddComponent(engine::SceneObject* go, const std::string& assembly,
                                         const std::string& classname);
  // Finds a template by name in a loaded bundle. Null when `bundle` is null or lacks the template.
  static engine::SceneObject* LoadAsset(VTPackSystem::ABFile* bundle, const std::string& name);
  static engine::SceneObject* LoadPrefab(const std::string& name);

  // ---- Preferences, stored separately for each logged-in player
  static std::string GetKey(const std::string& key);
  static int32_t GetInt(const std::string& key);
  static std::string GetString(const std::string& key);
  static bool HasKey(const std::string& key);
  static void SetInt(const std::string& key, int32_t value);
  static void SetString(const std::string& key, const std::string& value);
  static void RemoveData(const std::string& key);

  // ---- Paths
  static std::string DataPath();
  static std::string GetRelativePath();
  static std::string AppContentPath();

  // ---- The device
  // Like "en-US". Logs a warning and returns an empty text for a language that the game doesn't support.
  static std::string GetSystemLanguageCode();

  // ---- Scripts
  // Calls the script function "module.func"; does nothing without scripts.
  static std::vector<engine::Value> CallMethod(std::string_view module, std::string_view func,
                                               std::span<const engine::Value> args = {});
  static void ClearMemory();
};

}  // namespace ScriptFramework
