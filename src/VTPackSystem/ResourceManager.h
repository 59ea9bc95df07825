// Everything that is loaded by name is asked for here: templates, panels, atlases, effects, scenes, tables
// and scripts. Templates are kept, so that they are handed out at once from the second time on.
//
// No load reports failure: a callback gets null for what could not be loaded, and the next request tries
// again.
#pragma once

#include <array>
#include <chrono>

#include "VTPackSystem/ConfigHolder.h"
#include "VTPackSystem/ResourceLoader.h"
#include "engine/JsonValue.h"

namespace VTPackSystem {

using TemplateLoaded = engine::Delegate<void(engine::SceneObject*)>;
using ObjectLoaded = engine::Delegate<void(engine::Object*)>;
using BytesLoaded = engine::Delegate<void(std::string)>;
using InstanceLoaded = engine::Delegate<void(ResourcePtr, engine::SceneObject*)>;

class ResourceManager final : public engine::Component {
 public:
  using Name = const std::string&;

  static void Describe(engine::TypeBuilder<ResourceManager>& type);
  // Throws before its start and after its end.
  static ResourceManager& Instance();
  static bool isValid() { return static_cast<bool>(_instance); }

  // Loads what everything later takes for granted: the "Managers" object, the configuration, message schemas,
  // sound banks, texts and scripts.
  void Initialize();
  void LoadLocalization();

  // Templates. For a known one the callback runs in this call and the result is null. A running battle is
  // held while one loads.
  ResourcePtr LoadResourceGameObject(Name resName, ResourceType type, TemplateLoaded loaded);
  // For a running simulation, where it must be there in the same tick on every client. What wasn't loaded
  // before is loaded in this call, and the frame waits for it.
  engine::SceneObject* GetPreloaded(Name resName, ResourceType type);
  // For what joins the simulation whenever it comes, such as characters: by GetPreloaded in a running battle.
  // Before that each device has loaded something else, so the callbacks come one after another, none within
  // another, in the order in which they would if all was known: first what the last one has asked for, then
  // what was asked for next.
  ResourcePtr LoadForBattle(Name resName, ResourceType type, const TemplateLoaded& loaded);
  // Once all has come that LoadForBattle was asked for until now, and what its callbacks ask for.
  void AfterLoadsForBattle(std::function<void()> then);
  // A template that outlived its scene needs no load.
  void Keep(Name resName, ResourceType type, engine::SceneObject& original);
  // A battle is to begin: what LoadForBattle was asked for is there when this returns. False when nothing was
  // missing.
  bool CompleteForBattle();
  // For what is made in the current room, or outside of any: once that has changed nobody is called.
  static TemplateLoaded InThisRoom(TemplateLoaded loaded);
  ResourcePtr LoadCommon(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Common, std::move(loaded));
  }
  ResourcePtr LoadUITexture(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::UITexture, std::move(loaded));
  }
  ResourcePtr LoadCharacter(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Character, std::move(loaded));
  }
  ResourcePtr LoadReward(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Reward, std::move(loaded));
  }
  ResourcePtr LoadEffect(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Effect, std::move(loaded));
  }
  // Kept when the scene is cleared.
  ResourcePtr LoadGlobalEffect(Name resName, TemplateLoaded loaded);
  ResourcePtr LoadEquipment(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Equipment, std::move(loaded));
  }
  ResourcePtr LoadWeaponAI(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::WeaponAI, std::move(loaded));
  }
  ResourcePtr LoadRidePlayerAI(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::RidePlayerAI, std::move(loaded));
  }
  ResourcePtr LoadRobotAI(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::RobotAI, std::move(loaded));
  }
  ResourcePtr LoadAnimation(Name resName, TemplateLoaded loaded) {
    return LoadResourceGameObject(resName, ResourceType::Animation, std::move(loaded));
  }
  // An atlas that is a template; a callback that takes any object gets the main asset instead.
  template <class F>
  requires(std::is_invocable_v<F&, engine::SceneObject*> &&
           !std::is_invocable_v<F&, engine::Object*>) ResourcePtr LoadAtlas(Name resName, F loaded) {
    return LoadResourceGameObject(resName, ResourceType::Atlas, TemplateLoaded(std::move(loaded)));
  }

  // Resources as they are: none is kept and no battle held.
  ResourcePtr LoadResource(Name resName, ResourceType type, ResourceLoaded loaded) {
    return resLoader_->LoadResource(resName, type, std::move(loaded));
  }
  ResourcePtr LoadCharacter(Name resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::Character, std::move(loaded));
  }
  ResourcePtr LoadReward(Name resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::Reward, std::move(loaded));
  }
  ResourcePtr LoadEquipment(Name resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::Equipment, std::move(loaded));
  }
  ResourcePtr LoadWeaponAI(Name resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::WeaponAI, std::move(loaded));
  }
  ResourcePtr LoadAnimation(Name resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::Animation, std::move(loaded));
  }
  ResourcePtr LoadTreasureBox(Name resName, ResourceLoaded loaded) {
    return LoadResource(resName, ResourceType::TreasureBox, std::move(loaded));
  }
  ResourcePtr LoadScene(Name sceneName, ResourceLoaded loaded);

  // New copies of templates.
  ResourcePtr LoadUI(Name resName, TemplateLoaded loaded);
  ResourcePtr PreloadUI(Name resName, InstanceLoaded loaded) {
    return LoadInstance(resName, ResourceType::UI, std::move(loaded));
  }
  ResourcePtr LoadUIEquipment(Name resName, TemplateLoaded loaded);
  ResourcePtr LoadStoreyMap(Name resName, TemplateLoaded loaded);

  // Main assets and what is in them. The last four call only for an asset of the right kind.
  ResourcePtr LoadAtlas(Name resName, ObjectLoaded loaded);
  ResourcePtr LoadConfigPackage(Name resName, ResourceType rType, BytesLoaded loaded);
  ResourcePtr LoadConfigBundle(Name resName, ResourceType rType,
                               engine::Delegate<void(ConfigHolder*)> loaded);
  ResourcePtr LoadLuaPackage(Name resName, ResourceType rType, BytesLoaded loaded);
  ResourcePtr LoadLuaBundle(Name resName, ResourceType rType, engine::Delegate<void(LuaHolder*)> loaded);
  // For what the program cannot start without, which the player is told when it is missing.
  template <class T>
  void LoadForStart(Name resName, ResourceType type, engine::Delegate<void(const T&)> loaded) {
    LoadResource(resName, type, [loaded](const ResourcePtr& resource) {
      if (const T* const content = dynamic_cast<T*>(resource->mainObject())) return loaded(*content);
      FailStart(engine::Format("The start cannot go on: the bundle \"{0}\" is missing or damaged",
                               resource->resName));
    });
  }

  // Configuration files for scripts, within the call.
  void LoadJsonFile(Name fileName, const engine::Delegate<void(engine::Json)>& func);
  void LoadCSVFileInJson(Name fileName, const engine::Delegate<void(engine::Json)>& func);
  void LoadCSVFileInLua(Name fileName, const engine::Delegate<void(engine::ScriptTable)>& func);
  void LoadTextFile(Name fileName, const BytesLoaded& func);

  // Loads of known templates give no resource: they are complete.
  static float LoadProgress(const ResourcePtr& resource) { return resource ? resource->LoadProgress() : 1; }

  // A new copy of the resource's main asset; null, with an error, when there is none.
  engine::SceneObject* CreateGameObject(const ResourcePtr& res);
  // Lets go of the resource that the object was made from.
  void Unload(engine::SceneObject* obj, bool force);

  // Loads the template and makes a character of it, from the pool of creatures where there is one.
  ResourcePtr CreateCharacter(int32_t playerID, Name resName, bool ignoreCache, TemplateLoaded created);
  // Names a character and brings it into the room. One that isn't pooled is copied first.
  void CreateCharacter(const ResourcePtr& resource, engine::SceneObject* prefab, bool isPoolObj,
                       const TemplateLoaded& created, int32_t playerID, Name name);

  // The grey copy of an atlas, made when it is first asked for.
  void CreateRuntimeAtlas(Name atlasName, Name rawAtlasName, ObjectLoaded loaded);
  void ClearRuntimeAtlases();

  // Unloads the scene, and forgets every template but the global ones.
  void ClearScene(const ResourcePtr& res);
  void UnloadUnusedAssets();
  void UnloadLauncherUI();
  void OnLogout() {}
  void EnableSceneStaticBatching(bool /*enabled*/) {}

  // Detailed logs of every load.
  bool GetEnableLog() const { return resLoader_->EnableLog; }
  void SetEnableLog(bool enabled) { resLoader_->EnableLog = enabled; }
  ResourceLoader& GetLoader() const { return *resLoader_; }

  void OnCreated() override;
  // Dropped loads must not hold up those behind them.
  void OnFrame() override { HandOverWanted(); }

 private:
  using Templates = std::map<std::string, engine::Ref<engine::SceneObject>, std::less<>>;
  using TemplatesByType = std::array<Templates, kResourceTypes>;
  // A copy and what it was made from.
  struct Made {
    engine::Ref<engine::SceneObject> object;
    ResourcePtr resource;
  };

  // What a battle that is to begin has asked for.
  struct Wanted {
    std::string resName;
    TemplateLoaded loaded;
    std::weak_ptr<void> load;  // expires with the load, also when that is dropped
    bool came = false;
    engine::Ref<engine::SceneObject> original;
  };

  void HandOverWanted();
  ResourcePtr LoadInstance(Name resName, ResourceType type, InstanceLoaded loaded);
  template <class T>
  ResourcePtr LoadContent(Name resName, ResourceType type, engine::Delegate<void(T*)> loaded);
  void ForgetDestroyed();
  static void FailStart(const std::string& message);
  void OnManagersLoaded(engine::SceneObject* managers, std::chrono::nanoseconds start);
  void OnConfigLoaded(std::chrono::nanoseconds start);

  engine::Ref<ResourceLoader> resLoader_;
  TemplatesByType name2ObjectDatabase_;
  TemplatesByType globalName2ObjectDatabase_;
  std::map<std::string, engine::Ref<engine::Object>> runtimeAtlases_;
  std::vector<std::unique_ptr<engine::Object>> ownAtlases_;
  std::unordered_map<int32_t, Made> objectDatabase_;  // by instance id
  size_t forgetAt_ = 64;
  std::vector<std::shared_ptr<Wanted>> wantedForBattle_;  // the next first
  bool isHandingOver_ = false;
  size_t wantedByCallback_ = 0;  // the first of them, by the one that runs
  static inline engine::Ref<ResourceManager> _instance;
};

// Ends the resource that its object was made from together with that object.
class ResourceMonitor final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceMonitor>& type);
  void OnDestroyed() override;
};

}  // namespace VTPackSystem
