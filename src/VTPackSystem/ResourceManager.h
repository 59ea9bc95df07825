// Loads everything that has a resource name: templates, panels, atlases, effects, scenes, tables and scripts.
// Templates are cached, so the second request for one is answered immediately. Failed loads raise no error:
// the callback gets null, and the next request tries again.
#pragma once

#include <array>
#include <chrono>

#include "VTPackSystem/ConfigHolder.h"
#include "VTPackSystem/ResourceLoader.h"
#include "core/ManagerRef.h"
#include "engine/JsonValue.h"

namespace VTPackSystem {

using TemplateLoaded = engine::Delegate<void(engine::SceneObject*)>;
using ObjectLoaded = engine::Delegate<void(engine::Object*)>;
using BytesLoaded = engine::Delegate<void(std::string)>;
using InstanceLoaded = engine::Delegate<void(ResourcePtr, engine::SceneObject*)>;

class ResourceManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceManager>& type);
  static inline core::ManagerRef<ResourceManager> Instance{"resource manager is not started or deleted"};
  static bool isValid() { return static_cast<bool>(Instance); }

  // Loads what the game needs to start: the "Managers" object, the configuration, message schemas, sound
  // banks, texts and scripts.
  void Initialize();
  void LoadLocalization();

  // Loads a template. If it is cached, `loaded` is called immediately and the result is null. While it loads,
  // a running battle's `IsPaused` is true, but its ticks go on.
  ResourcePtr LoadResourceGameObject(const std::string& resName, ResourceType type, TemplateLoaded loaded);
  // Returns a template immediately. For code in a tick, where every client needs the template in the same
  // tick. If it isn't loaded yet, this call loads it, which blocks the frame.
  engine::SceneObject* GetPreloaded(const std::string& resName, ResourceType type);
  // Loads a template for an object of the simulation, such as a character. In a running battle it acts like
  // `GetPreloaded`. Before a battle it makes all devices create objects in the same order, whatever templates
  // they have cached: callbacks run one at a time, in the order of the requests. Requests made by a callback
  // come directly after it.
  ResourcePtr LoadForBattle(const std::string& resName, ResourceType type, const TemplateLoaded& loaded);
  // Calls `then` after the callbacks of all LoadForBattle requests so far, including requests made by those
  // callbacks.
  void AfterLoadsForBattle(std::function<void()> then);
  // Caches a template that is loaded already.
  void Keep(const std::string& resName, ResourceType type, engine::SceneObject& original);
  // Call when a battle begins: finishes all LoadForBattle requests and waits for them. False when there were
  // none.
  bool CompleteForBattle();
  // Returns a callback that calls `loaded` only if the room is still the same as now.
  static TemplateLoaded InThisRoom(TemplateLoaded loaded);
  ResourcePtr LoadCommon(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Common, std::move(loaded));
  }
  ResourcePtr LoadUITexture(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::UITexture, std::move(loaded));
  }
  ResourcePtr LoadCharacter(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Character, std::move(loaded));
  }
  ResourcePtr LoadReward(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Reward, std::move(loaded));
  }
  ResourcePtr LoadEffect(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Effect, std::move(loaded));
  }
  // The template stays cached when the scene is cleared.
  ResourcePtr LoadGlobalEffect(const std::string& resName, TemplateLoaded loaded);
  ResourcePtr LoadEquipment(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Equipment, std::move(loaded));
  }
  ResourcePtr LoadWeaponAI(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::WeaponAI, std::move(loaded));
  }
  ResourcePtr LoadRidePlayerAI(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::RidePlayerAI, std::move(loaded));
  }
  ResourcePtr LoadRobotAI(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::RobotAI, std::move(loaded));
  }
  ResourcePtr LoadAnimation(const std::string& resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Animation, std::move(loaded));
  }
  // Loads an atlas that is stored as a template, for callbacks that take an engine::SceneObject*. The
  // overload for callbacks with an engine::Object* loads the first asset of the atlas's bundle, of any type.
  template <class F>
  requires(std::is_invocable_v<F&, engine::SceneObject*> &&
           !std::is_invocable_v<F&, engine::Object*>) ResourcePtr
      LoadAtlas(const std::string& resName, F loaded) {
    return LoadResourceGameObject(resName, ResourceType::Atlas, TemplateLoaded(std::move(loaded)));
  }

  // Loads a resource. Unlike LoadResourceGameObject it caches no template, and doesn't mark a running battle
  // as loading.
  ResourcePtr LoadResource(const std::string& resName, ResourceType type, ResourceLoaded loaded) {
    return resLoader_->LoadResource(resName, type, std::move(loaded));
  }
  ResourcePtr LoadCharacter(const std::string& resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::Character, std::move(loaded));
  }
  ResourcePtr LoadReward(const std::string& resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::Reward, std::move(loaded));
  }
  ResourcePtr LoadEquipment(const std::string& resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::Equipment, std::move(loaded));
  }
  ResourcePtr LoadWeaponAI(const std::string& resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::WeaponAI, std::move(loaded));
  }
  ResourcePtr LoadAnimation(const std::string& resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::Animation, std::move(loaded));
  }
  ResourcePtr LoadTreasureBox(const std::string& resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::TreasureBox, std::move(loaded));
  }
  ResourcePtr LoadScene(const std::string& sceneName, ResourceLoaded loaded);

  // These create a new copy of the template for each call.
  ResourcePtr LoadUI(const std::string& resName, TemplateLoaded loaded);
  ResourcePtr PreloadUI(const std::string& resName, InstanceLoaded loaded) {
    return LoadInstance(resName, ResourceType::UI, std::move(loaded));
  }
  ResourcePtr LoadUIEquipment(const std::string& resName, TemplateLoaded loaded);
  ResourcePtr LoadStoreyMap(const std::string& resName, TemplateLoaded loaded);

  // These functions load the main asset of a resource. All but the first call `loaded` only if the asset has
  // the right type.
  ResourcePtr LoadAtlas(const std::string& resName, ObjectLoaded loaded);
  ResourcePtr LoadConfigPackage(const std::string& resName, ResourceType rType, BytesLoaded loaded);
  ResourcePtr LoadConfigBundle(const std::string& resName, ResourceType rType,
                               engine::Delegate<void(ConfigHolder*)> loaded);
  ResourcePtr LoadLuaPackage(const std::string& resName, ResourceType rType, BytesLoaded loaded);
  ResourcePtr LoadLuaBundle(const std::string& resName, ResourceType rType,
                            engine::Delegate<void(LuaHolder*)> loaded);
  // For assets without which the program can't start: the player sees an error when one is missing.
  template <class T>
  void LoadForStart(const std::string& resName, ResourceType type, engine::Delegate<void(const T&)> loaded) {
    LoadResource(resName, type, [loaded](const ResourcePtr& resource) {
      if (const T* const content = dynamic_cast<T*>(resource->mainObject())) return loaded(*content);
      FailStart(engine::Format("The start cannot go on: the bundle \"{0}\" is missing or damaged",
                               resource->resName));
    });
  }

  // These functions read a file of the configuration bundle and call `func` before they return.
  void LoadJsonFile(const std::string& fileName, const engine::Delegate<void(engine::Json)>& func);
  void LoadCSVFileInJson(const std::string& fileName, const engine::Delegate<void(engine::Json)>& func);
  void LoadCSVFileInLua(const std::string& fileName, const engine::Delegate<void(engine::ScriptTable)>& func);
  void LoadTextFile(const std::string& fileName, const BytesLoaded& func);

  // Progress of loading, from 0 to 1. It is 1 for null, which load functions return for a cached template.
  static float LoadProgress(const ResourcePtr& resource) { return resource ? resource->LoadProgress() : 1; }

  // A new copy of the resource's main asset. Logs an error and returns null without one.
  engine::SceneObject* CreateGameObject(const ResourcePtr& res);
  // Releases the resource from which `obj` was created; `force` also destroys `obj`.
  void Unload(engine::SceneObject* obj, bool force);

  // Loads a template and creates a character from it. If the object pool "Creature" exists, the character
  // comes from there.
  ResourcePtr CreateCharacter(int32_t playerID, const std::string& resName, bool ignoreCache,
                              TemplateLoaded created);
  // Names a character and places it in the room. Copies `prefab` first unless it comes from a pool.
  void CreateCharacter(const ResourcePtr& resource, engine::SceneObject* prefab, bool isPoolObj,
                       const TemplateLoaded& created, int32_t playerID, const std::string& name);

  // Passes a greyscale copy of an atlas to `loaded`; the copy is created on first use.
  void CreateRuntimeAtlas(const std::string& atlasName, const std::string& rawAtlasName, ObjectLoaded loaded);
  void ClearRuntimeAtlases();

  // Unloads the scene and removes all templates from the cache except global ones.
  void ClearScene(const ResourcePtr& res);
  // Unloads what nothing uses, in the next frame in which no load request is queued: until then the objects
  // destroyed in this one keep their assets in use.
  void UnloadUnusedAssets();
  void UnloadLauncherUI();
  void OnLogout() {}
  void EnableSceneStaticBatching(bool /*enabled*/) {}

  // Whether every load is logged in detail.
  bool GetEnableLog() const { return resLoader_->EnableLog; }
  void SetEnableLog(bool enabled) { resLoader_->EnableLog = enabled; }
  ResourceLoader& GetLoader() const { return *resLoader_; }

  void OnCreated() override;
  // Checks the LoadForBattle requests each frame: a cancelled load must not block the requests behind it.
  void OnFrame() override { HandOverWanted(); }

 private:
  using Templates = std::map<std::string, engine::Ref<engine::SceneObject>, std::less<>>;
  using TemplatesByType = std::array<Templates, kResourceTypes>;
  // A copy and the resource from which it was created.
  struct MadeCopy {
    engine::Ref<engine::SceneObject> object;
    ResourcePtr resource;
  };

  // A pending LoadForBattle request.
  struct BattleLoad {
    std::string resName;
    TemplateLoaded loaded;
    std::weak_ptr<void> load;  // expires when the load completes or is cancelled
    bool came = false;
    engine::Ref<engine::SceneObject> original;
  };

  engine::Routine UnloadAfterFrame();
  void HandOverWanted();
  ResourcePtr LoadInstance(const std::string& resName, ResourceType type, InstanceLoaded loaded);
  template <class T>
  ResourcePtr LoadContent(const std::string& resName, ResourceType type, engine::Delegate<void(T*)> loaded);
  void ForgetDestroyed();
  static void FailStart(const std::string& message);
  void OnManagersLoaded(engine::SceneObject* managers, std::chrono::nanoseconds start);
  void OnConfigLoaded(std::chrono::nanoseconds start);

  engine::Ref<ResourceLoader> resLoader_;
  TemplatesByType name2ObjectDatabase_;
  TemplatesByType globalName2ObjectDatabase_;
  std::map<std::string, engine::Ref<engine::Object>> runtimeAtlases_;
  std::vector<std::unique_ptr<engine::Object>> ownAtlases_;
  std::unordered_map<int32_t, MadeCopy> objectDatabase_;  // copies by instance id
  size_t cleanUpAt_ = 64;
  bool willUnload_ = false;  // `UnloadUnusedAssets` was called in this frame
  // Pending requests in the order of their callbacks.
  std::vector<std::shared_ptr<BattleLoad>> wantedForBattle_;
  bool isHandingOver_ = false;
  // how many requests at the front of `wantedForBattle_` the running callback made
  size_t wantedByCallback_ = 0;
};

// Releases the object's resource when the object is destroyed.
class ResourceMonitor final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceMonitor>& type);
  void OnDestroyed() override;
};

}  // namespace VTPackSystem
