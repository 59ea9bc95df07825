/*
 * Describes the classes of the package system to the engine's type registry, so that content and
 * scripts can use them by name. RegisterTypes lists the types, and the Describe function of a
 * class adds its base, properties and methods to the builder it gets. Small types that scripts
 * receive only through another class, such as BundleRequest and LoadedScene, are registered by
 * that class's Describe function instead of the list. Members go in directly where a member
 * pointer is enough. A lambda stands in where an overload must be chosen, a value converted or
 * writing prevented.
 */
#include "VTPackSystem/Types.h"

#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/ResourceConfig.h"
#include "VTPackSystem/ResourceManager.h"
#include "engine/lua/ScriptBehaviour.h"

namespace VTPackSystem {

// Both fields are atomics that a loading thread may write while a script polls them. Each getter
// therefore takes one load() and returns a plain value.
void DescribeType(engine::TypeBuilder<BundleRequest>& type) {
  type.Property("isDone", [](BundleRequest& self) { return self.done.load(); });
  type.Property("progress", [](BundleRequest& self) { return self.progress.load(); });
}

void ABFile::Describe(engine::TypeBuilder<ABFile>& type) {
  using Self = ABFile;
  // The property "abRequest" below hands out a BundleRequest, and RegisterTypes doesn't list that
  // type.
  engine::Registry::Add<BundleRequest>();
  type.Properties<&Self::resName, &Self::abPath, &Self::abName, &Self::isLoading, &Self::loadABCompleted,
                  &Self::loadCompleted, &Self::refCount, &Self::minLifeTime, &Self::gameObject,
                  &Self::onBundleLoaded, &Self::onUnloaded>()
      .Property("mainObject", &Self::mainObject, &Self::SetMainObject)
      .Methods<&Self::GetObject>();
  // Scripts can only read these properties, as the loader relies on their values.
  type.Property("abRequest", [](Self& self) { return self.abRequest; });
  type.Property("refABFile", [](Self& self) { return self.refABFile; });
  // The users are held as weak pointers, so that a file doesn't keep alive the files that use it.
  // The list returned here holds shared pointers instead: a script that keeps it also keeps those
  // files.
  type.Property("parentABFiles", [](Self& self) {
    std::vector<std::shared_ptr<ABFile>> files;
    for (const auto& user : self.parentABFiles) {
      // A user that has been destroyed gives null and is left out, so the list can be shorter than
      // the stored one.
      if (auto file = user.lock()) files.push_back(std::move(file));
    }
    return files;
  });
  // A member pointer carries no default arguments and can't name one of several overloads. Each
  // way to call Retain, Release and LoadBundle therefore gets its own lambda, and scripts choose
  // between them by their arguments.
  type.Method("Retain", [](ABFile& self) { self.Retain(); });
  type.Method("Retain", [](ABFile& self, engine::Object* owner) { self.Retain(owner); });
  type.Method("Release", [](ABFile& self) { self.Release(); });
  type.Method("Release", [](ABFile& self, engine::Object* owner) { self.Release(owner); });
  type.Property("references", &Self::GetOwners);
  type.Method("LoadBundle", [](ABFile& self) { self.LoadBundle(); });
  type.Method("LoadBundle", [](ABFile& self, const std::string& path) { self.LoadBundle(path); });
  type.Method("UnloadBundle", [](ABFile& self) { self.UnloadBundle(); });
  type.Method("Dispose", [](ABFile& self) { self.Dispose(); });
  type.Methods<&Self::IsUnused, &Self::UpdateReference, &Self::GetProgress, &Self::IsDone, &Self::ToString>();
}

void Resource::Describe(engine::TypeBuilder<Resource>& type) {
  using Self = Resource;
  engine::AddTypes<LoadedScene, ABDependency>();
  type.Base<ABFile>().Properties<&Self::type, &Self::SceneLoadComplete, &Self::loadingDepCount>();
  type.Methods<&Self::AddLoadCompleteHandler, &Self::LoadProgress>();
  // The lambda returns by value, so scripts get a copy of the member and can't replace the
  // resource's own.
  type.Property("dependencies", [](Self& self) { return self.dependencies; });
  // Scripts get scene resources as Resource, so this property of SceneResource is registered here.
  type.Property("isSceneAssets", [](Self& self) {
    // The cast gives null for a resource that isn't a SceneResource. Scripts then read false and
    // need not check the kind of resource first.
    const auto* const scene = dynamic_cast<SceneResource*>(&self);
    return scene && scene->isSceneAssets;
  });
  // Scripts see a scene as a LoadedScene, a small record with its name, and not as the engine's
  // object. Writing the property stores just that name, and writing null clears it.
  type.Property(
      "scene",
      [](Self& self) {
        // Without a scene the script gets an empty value, not a LoadedScene with an empty name.
        const engine::Scene* const scene = self.scene();
        return scene ? engine::Value::Of(LoadedScene{scene->GetName()}) : engine::Value();
      },
      [](Self& self, const LoadedScene* scene) { self.sceneName_ = scene ? scene->name : std::string(); });
}

void ABDependency::Describe(engine::TypeBuilder<ABDependency>& type) {
  type.Base<ABFile>();
}

void LoadedScene::Describe(engine::TypeBuilder<LoadedScene>& type) {
  type.Properties<&LoadedScene::name, &LoadedScene::isLoaded>();
}

void SceneResource::Describe(engine::TypeBuilder<SceneResource>& type) {
  type.Base<Resource>();
}

void ResourceLoader::Describe(engine::TypeBuilder<ResourceLoader>& type) {
  type.Base<Component>();
}

void ResourceManager::Describe(engine::TypeBuilder<ResourceManager>& type) {
  using Self = ResourceManager;
  // The parameter type fixes the signature, so `&Self::LoadCommon` and the others resolve to the
  // overload that takes a name and a TemplateLoaded callback. A loader without such an overload
  // doesn't compile here.
  const auto ofTemplate = [&type](const char* name,
                                  ResourcePtr (Self::*load)(const std::string&, TemplateLoaded)) {
    type.Method(name, load);
  };
  type.Base<Component>();
  // isValid() has to return a reference to a static variable, because the template takes its
  // address at compile time.
  type.StaticProperty("Instance", [] { return &*Instance; }).StaticProperties<&isValid>();
  type.Property("EnableLog", &Self::GetEnableLog, &Self::SetEnableLog);
  type.Methods<&Self::Initialize, &Self::LoadLocalization, &Self::LoadResourceGameObject>();
  ofTemplate("LoadCommon", &Self::LoadCommon);
  ofTemplate("LoadUITexture", &Self::LoadUITexture);
  ofTemplate("LoadCharacter", &Self::LoadCharacter);
  ofTemplate("LoadReward", &Self::LoadReward);
  ofTemplate("LoadEffect", &Self::LoadEffect);
  ofTemplate("LoadGlobalEffect", &Self::LoadGlobalEffect);
  ofTemplate("LoadEquipment", &Self::LoadEquipment);
  ofTemplate("LoadWeaponAI", &Self::LoadWeaponAI);
  ofTemplate("LoadRidePlayerAI", &Self::LoadRidePlayerAI);
  ofTemplate("LoadRobotAI", &Self::LoadRobotAI);
  ofTemplate("LoadAnimation", &Self::LoadAnimation);
  ofTemplate("LoadUI", &Self::LoadUI);
  ofTemplate("LoadUIEquipment", &Self::LoadUIEquipment);
  ofTemplate("LoadStoreyMap", &Self::LoadStoreyMap);

  type.Methods<&Self::LoadResource, &Self::LoadTreasureBox, &Self::LoadScene, &Self::PreloadUI>();
  // Takes an ObjectLoaded callback and so doesn't fit the signature that ofTemplate expects.
  type.Method("LoadAtlas", [](Self& self, const std::string& name, ObjectLoaded loaded) {
    return self.LoadAtlas(name, std::move(loaded));
  });
  type.Methods<&Self::LoadConfigPackage, &Self::LoadConfigBundle, &Self::LoadLuaPackage,
               &Self::LoadLuaBundle>();
  // LoadProgress is static in C++. The unused first parameter lets scripts call it on the manager
  // like the other methods.
  type.Method("LoadProgress", [](Self&, const ResourcePtr& resource) { return LoadProgress(resource); });

  type.Methods<&Self::LoadJsonFile, &Self::LoadTextFile, &Self::LoadCSVFileInJson, &Self::LoadCSVFileInLua,
               &Self::CreateGameObject, &Self::Unload>();
  // The casts choose between two overloads: this one returns a new resource, while the next one
  // works on a given resource and scene object and returns nothing.
  type.Method("CreateCharacter",
              static_cast<ResourcePtr (Self::*)(int32_t, const std::string&, bool, TemplateLoaded)>(
                  &Self::CreateCharacter));
  type.Method(
      "CreateCharacter",
      static_cast<void (Self::*)(const ResourcePtr&, engine::SceneObject*, bool, const TemplateLoaded&,
                                 int32_t, const std::string&)>(&Self::CreateCharacter));
  type.Methods<&Self::CreateRuntimeAtlas, &Self::ClearRuntimeAtlases, &Self::ClearScene,
               &Self::UnloadUnusedAssets, &Self::UnloadLauncherUI, &Self::OnLogout,
               &Self::EnableSceneStaticBatching>();
}

void LuaLoader::Describe(engine::TypeBuilder<LuaLoader>& type) {
  // A file that isn't found gives an empty value, and an empty file gives an empty string, so
  // scripts can tell them apart. Both names below share this function and behave the same.
  const auto read = [](LuaLoader& self, const std::string& fileName) {
    const std::optional<std::string> content = self.ReadFile(fileName);
    return content ? engine::Value::Of(*content) : engine::Value();
  };
  type.Methods<&LuaLoader::Init>().Method("ReadFile", read).Method("LoadFileInLuaHolder", read);
}

void OpenTypes(engine::LuaState& scripts) {
  scripts.OpenNamespace("VTPackSystem");
}

// Besides this layer's own types, the list contains three of the engine: LuaState, ScriptLooper
// and ScriptBehaviour.
void RegisterTypes() {
  engine::AddTypes<ResourceType, ConfigHolder, LuaHolder, ResourceConfigManager, Resource, SceneResource,
                   ResourceLoader, ConfigLoader, engine::LuaState, LuaLoader, LuaManager,
                   engine::ScriptLooper, engine::ScriptBehaviour, ResourceManager, ResourceMonitor>();
}

}  // namespace VTPackSystem
