#include "VTPackSystem/Types.h"

#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/ResourceConfig.h"
#include "VTPackSystem/ResourceManager.h"
#include "engine/lua/ScriptBehaviour.h"

namespace VTPackSystem {

void ABFile::Describe(engine::TypeBuilder<ABFile>& type) {
  type.Name("VTPackSystem.ABFile");
  type.Property("resName", &ABFile::resName).Property("abPath", &ABFile::abPath);
  type.Property("abName", &ABFile::abName).Property("isLoading", &ABFile::isLoading);
  type.Property("loadABCompleted", &ABFile::loadABCompleted);
  type.Property("loadCompleted", &ABFile::loadCompleted).Property("refCount", &ABFile::refCount);
  type.Property("minLifeTime", &ABFile::minLifeTime).Property("gameObject", &ABFile::gameObject);
  type.Property("mainObject", &ABFile::mainObject).Method("GetObject", &ABFile::GetObject);
  type.Method(
      "Retain", +[](ABFile& self) { self.Retain(); });
  type.Method(
      "Retain", +[](ABFile& self, engine::Object* owner) { self.Retain(owner); });
  type.Method(
      "Release", +[](ABFile& self) { self.Release(); });
  type.Method(
      "Release", +[](ABFile& self, engine::Object* owner) { self.Release(owner); });
  type.Method("IsUnused", &ABFile::IsUnused).Method("UpdateReference", &ABFile::UpdateReference);
  type.Method("GetProgress", &ABFile::GetProgress).Method("IsDone", &ABFile::IsDone);
  type.Method("ToString", &ABFile::ToString);
}

void Resource::Describe(engine::TypeBuilder<Resource>& type) {
  type.Name("VTPackSystem.Resource").Base<ABFile>().Property("type", &Resource::type);
  type.Property("SceneLoadComplete", &Resource::SceneLoadComplete);
  type.Method("AddLoadCompleteHandler", &Resource::AddLoadCompleteHandler);
  type.Method("LoadProgress", &Resource::LoadProgress);
}

void SceneResource::Describe(engine::TypeBuilder<SceneResource>& type) {
  type.Name("VTPackSystem.SceneResource").Base<Resource>();
}

void ResourceLoader::Describe(engine::TypeBuilder<ResourceLoader>& type) {
  type.Name("VTPackSystem.ResourceLoader").Base<Component>();
}

void ResourceManager::Describe(engine::TypeBuilder<ResourceManager>& type) {
  using Self = ResourceManager;
  const auto of_template = [&type](const char* name, ResourcePtr (Self::*load)(Name, TemplateLoaded)) {
    type.Method(name, load);
  };
  type.Name("VTPackSystem.ResourceManager").Base<Component>();
  type.StaticProperty(
          "Instance", +[] { return &Instance(); })
      .StaticProperty("isValid", &isValid);
  type.Property("EnableLog", &Self::GetEnableLog, &Self::SetEnableLog);
  type.Method("Initialize", &Self::Initialize).Method("LoadLocalization", &Self::LoadLocalization);

  type.Method("LoadResourceGameObject", &Self::LoadResourceGameObject);
  of_template("LoadCommon", &Self::LoadCommon);
  of_template("LoadUITexture", &Self::LoadUITexture);
  of_template("LoadCharacter", &Self::LoadCharacter);
  of_template("LoadReward", &Self::LoadReward);
  of_template("LoadEffect", &Self::LoadEffect);
  of_template("LoadGlobalEffect", &Self::LoadGlobalEffect);
  of_template("LoadEquipment", &Self::LoadEquipment);
  of_template("LoadWeaponAI", &Self::LoadWeaponAI);
  of_template("LoadRidePlayerAI", &Self::LoadRidePlayerAI);
  of_template("LoadRobotAI", &Self::LoadRobotAI);
  of_template("LoadAnimation", &Self::LoadAnimation);
  of_template("LoadUI", &Self::LoadUI);
  of_template("LoadUIEquipment", &Self::LoadUIEquipment);
  of_template("LoadStoreyMap", &Self::LoadStoreyMap);

  type.Method("LoadResource", &Self::LoadResource).Method("LoadTreasureBox", &Self::LoadTreasureBox);
  type.Method("LoadScene", &Self::LoadScene).Method("PreloadUI", &Self::PreloadUI);
  type.Method(
      "LoadAtlas", +[](Self& self, const std::string& name, ObjectLoaded loaded) {
        return self.LoadAtlas(name, std::move(loaded));
      });
  type.Method("LoadConfigPackage", &Self::LoadConfigPackage);
  type.Method("LoadConfigBundle", &Self::LoadConfigBundle);
  type.Method("LoadLuaPackage", &Self::LoadLuaPackage).Method("LoadLuaBundle", &Self::LoadLuaBundle);
  type.Method(
      "LoadProgress", +[](Self&, const ResourcePtr& resource) { return LoadProgress(resource); });

  type.Method("LoadJsonFile", &Self::LoadJsonFile).Method("LoadTextFile", &Self::LoadTextFile);
  type.Method("LoadCSVFileInJson", &Self::LoadCSVFileInJson);
  type.Method("LoadCSVFileInLua", &Self::LoadCSVFileInLua);

  type.Method("CreateGameObject", &Self::CreateGameObject).Method("Unload", &Self::Unload);
  type.Method("CreateCharacter", static_cast<ResourcePtr (Self::*)(int32_t, Name, bool, TemplateLoaded)>(
                                     &Self::CreateCharacter));
  type.Method("CreateCharacter",
              static_cast<void (Self::*)(const ResourcePtr&, engine::SceneObject*, bool,
                                         const TemplateLoaded&, int32_t, Name)>(&Self::CreateCharacter));
  type.Method("CreateRuntimeAtlas", &Self::CreateRuntimeAtlas);
  type.Method("ClearRuntimeAtlases", &Self::ClearRuntimeAtlases).Method("ClearScene", &Self::ClearScene);
  type.Method("UnloadUnusedAssets", &Self::UnloadUnusedAssets);
  type.Method("UnloadLauncherUI", &Self::UnloadLauncherUI).Method("OnLogout", &Self::OnLogout);
  type.Method("EnableSceneStaticBatching", &Self::EnableSceneStaticBatching);
}

void RegisterTypes() {
  engine::Registry::Add<ResourceType>();
  engine::Registry::Add<ConfigHolder>();
  engine::Registry::Add<LuaHolder>();
  engine::Registry::Add<ResourceConfigManager>();
  engine::Registry::Add<Resource>();
  engine::Registry::Add<SceneResource>();
  engine::Registry::Add<ResourceLoader>();
  engine::Registry::Add<ConfigLoader>();
  engine::Registry::Add<LuaManager>();
  engine::Registry::Add<engine::ScriptLooper>();
  engine::Registry::Add<engine::ScriptBehaviour>();
  engine::Registry::Add<ResourceManager>();
  engine::Registry::Add<ResourceMonitor>();
}

}  // namespace VTPackSystem
