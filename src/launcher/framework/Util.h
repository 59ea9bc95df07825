// Small services for scripts and game code: numbers, texts, checksums, objects, preferences, places, and
// calls into the scripts.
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
  static constexpr int32_t GameFrameRate = 30;  // of the framework; the game sets its own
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
  // Where developers have the framework's own files.
  static std::string FrameworkRoot();
};

class Util {
 public:
  static void Describe(engine::TypeBuilder<Util>& type);

  // --- Numbers and texts ---
  // To two decimals.
  static float Float(double number);
  // What follows the last '_'.
  static std::string Uid(const std::string& uid);
  // Base64.
  static std::string Encode(const std::string& message);
  static std::string Decode(const std::string& message);
  // Only what counts as a number in some script, as "½" does; not for an empty text.
  static bool IsNumeric(const std::string& str);
  // Only '0' to '9'; also for an empty text.
  static bool IsNumber(const std::string& strNumber);
  static std::string md5(const std::string& source);
  static std::string md5file(const std::string& file);
  static int64_t GetTime();

  // --- Objects ---
  static engine::SceneObject* Child(engine::SceneObject* go, const std::string& subnode);
  static engine::SceneObject* Peer(engine::SceneObject* go, const std::string& subnode);
  static void ClearChild(engine::SceneObject* go);
  // A new component in place of those that are there.
  template <class T>
  static T* Add(engine::SceneObject* go) {
    if (!go) return nullptr;
    for (T* const old : go->GetComponents<T>()) engine::World::Get().Destroy(*old);
    return &go->AddComponent<T>();
  }
  template <class T>
  static T* Get(engine::SceneObject* go, const std::string& subnode) {
    engine::SceneObject* const child = Child(go, subnode);
    return child ? child->GetComponent<T>() : nullptr;
  }
  static engine::Component* AddComponent(engine::SceneObject* go, const std::string& assembly,
                                         const std::string& classname);
  // Any template of a bundle that is loaded, as resources are; null when there is none.
  static engine::SceneObject* LoadAsset(VTPackSystem::ABFile* bundle, const std::string& name);
  static engine::SceneObject* LoadPrefab(const std::string& name);

  // --- Preferences of the player who is logged in ---
  static std::string GetKey(const std::string& key);
  static int32_t GetInt(const std::string& key);
  static std::string GetString(const std::string& key);
  static bool HasKey(const std::string& key);
  static void SetInt(const std::string& key, int32_t value);
  static void SetString(const std::string& key, const std::string& value);
  static void RemoveData(const std::string& key);

  // --- Places ---
  static std::string DataPath();
  static std::string GetRelativePath();
  static std::string AppContentPath();

  // --- The device ---
  // "en-US"; empty, with a warning, for a language that the game doesn't know.
  static std::string GetSystemLanguageCode();

  // --- Scripts ---
  // Calls the script function "module.func"; nothing without scripts.
  static std::vector<engine::Value> CallMethod(std::string_view module, std::string_view func,
                                               std::span<const engine::Value> args = {});
  static void ClearMemory();
};

}  // namespace ScriptFramework
