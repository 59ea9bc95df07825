/*
 * Runs the start of the game in stages and hands out loaded resources as shared templates, as
 * copies or as main assets. Requests go to `resLoader_`; templates are remembered by type and
 * name, and copies by instance ID together with their resource, so that Unload can release it.
 * Loads for a battle also pass through `wantedForBattle_`, which hands templates over in the order
 * of the requests, whatever order they arrive in. Leaving a scene drops its templates and starts a
 * routine that closes unused bundles.
 */
#include "VTPackSystem/ResourceManager.h"

#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/GameServices.h"
#include "VTPackSystem/LuaManager.h"
#include "engine/Clock.h"
#include "engine/Folders.h"
#include "engine/Guard.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "engine/Service.h"
#include "engine/Unowned.h"

namespace VTPackSystem {

using engine::Log;
using engine::Object;
using engine::SceneObject;
using engine::SecondsSince;
using engine::TextAsset;
using engine::World;

namespace {

using Moment = std::chrono::nanoseconds;

Moment Now() {
  return engine::Service<engine::Clock>().Monotonic();
}

}  // namespace

void ResourceManager::OnCreated() {
  engine::Service<World>().KeepAcrossScenes(GetSceneObject());
  Instance = this;
  resLoader_ = &GetSceneObject().AddComponent<ResourceLoader>();
  const auto& folders = engine::Service<engine::Folders>();
  Log::Info("----- ResourceManager.Init streamingAssetsPath:{0}, persistentDataPath:{1}, dataPath:{2}",
            folders.shippedAssets.string(), folders.persistentData.string(),
            folders.applicationData.string());
}

// ---- Start-up

void ResourceManager::Initialize() {
  Log::Info("===>>> loading managers!");
  const Moment start = Now();
  // Each stage of the start begins in the callback of the one before, so a stage that fails ends
  // the chain. `self` is tested because this component may be gone when the load completes.
  LoadCommon("Managers", [self = engine::Ref(this), start](SceneObject* managers) {
    if (self) self->OnManagersLoaded(managers, start);
  });
}

void ResourceManager::FailStart(const std::string& message) {
  Log::Error("{0}", message);
  GameServices::current->ShowStartError(message);
}

void ResourceManager::OnManagersLoaded(SceneObject* managers, Moment start) {
  if (!managers) return FailStart("The start cannot go on: there is no \"Managers\" object");
  Log::Info("===>>> ResourceManager loading managers time:{0}", SecondsSince(start));
  engine::Instantiate(*managers).SetName("Managers");
  Log::Info("===>>> ResourceManager loading managers OK!");
  const Moment next = Now();
  ConfigLoader::Init([self = engine::Ref(this), next] {
    if (self) self->OnConfigLoaded(next);
  });
}

void ResourceManager::OnConfigLoaded(Moment start) {
  Log::Info("===>>> ResourceManager ConfigLoader.Init time:{0}", SecondsSince(start));
  start = Now();
  // An exception here ends the start before sound banks, texts and scripts are loaded.
  try {
    GameServices::current->LoadProtos();
  } catch (const std::exception& error) {
    return FailStart(
        engine::Format("The start cannot go on: the message tables cannot be used: {0}", error.what()));
  }
  Log::Info("===>>> ResourceManager LoadProtos time:{0}", SecondsSince(start));
  GameServices::current->LoadBanks();
  start = Now();
  // Texts are loaded before the scripts start, so that scripts find them in place.
  LoadLocalization();
  if (auto* const scripts = GetComponent<LuaManager>()) scripts->Init();
  Log::Info("===>>> ResourceManager LuaLoader.Init time:{0}", SecondsSince(start));
}

void ResourceManager::LoadLocalization() {
  GameServices& game = *GameServices::current;
  // The first language with a text wins. If the player's language is "fr" and the default "en",
  // "locales.fr.loc" is tried first, and "locales.en.loc" only if that is empty. If both are
  // empty, no texts are loaded.
  for (const std::string& language : {game.GetLanguage(), game.GetDefaultLanguage()}) {
    const std::string text = ConfigLoader::GetConfigFileContent(engine::Format("locales.{0}.loc", language));
    if (!text.empty()) return ConfigLoader::LoadLocalization(text);
  }
}

// ---- Templates

ResourcePtr ResourceManager::LoadResourceGameObject(const std::string& resName, ResourceType type,
                                                    TemplateLoaded loaded) {
  const auto index = static_cast<size_t>(type);
  // On a hit the callback runs immediately and the result is null, so null doesn't mean failure
  // here. An entry whose template no longer exists counts as a miss.
  for (const TemplatesByType* cache : {&globalName2ObjectDatabase_, &name2ObjectDatabase_}) {
    const auto known = cache->at(index).find(resName);
    if (known == cache->at(index).end() || !known->second) continue;
    if (loaded) loaded(known->second.Get());
    return nullptr;
  }
  // `pause` marks the battle as loading. The callback owns it, so that a cancelled load removes the mark too.
  const auto pause = std::make_shared<std::shared_ptr<void>>(GameServices::current->PauseBattle());
  // Copies of this callback share the inner pointer of `pause`, so one reset ends the hold for all
  // of them. It comes first so that this load no longer holds the battle while `loaded` runs. The
  // template is stored before `loaded` is called, which lets a nested request for the same name
  // find it. `loaded` gets null if the main asset is missing or isn't a scene object.
  const auto keep = [self = engine::Ref(this), type, pause, loaded](const ResourcePtr& resource) {
    pause->reset();
    auto* const original = dynamic_cast<SceneObject*>(resource->mainObject());
    if (self && original) self->Keep(resource->resName, type, *original);
    if (loaded) loaded(original);
  };
  return resLoader_->LoadResource(resName, type, keep, static_cast<bool>(loaded));
}

// Returns the template at once, blocking if it has yet to be loaded. The result lives in shared
// memory because the callback may run either inside the request or during CompleteNow. It stays
// null for an empty name or a failed load.
SceneObject* ResourceManager::GetPreloaded(const std::string& resName, ResourceType type) {
  const auto original = std::make_shared<SceneObject*>(nullptr);
  const ResourcePtr resource =
      LoadResourceGameObject(resName, type, [original](SceneObject* loaded) { *original = loaded; });
  if (resource && !resource->loadCompleted) {
    Log::Warning("{0} was not preloaded, so the battle waits for it", resName);
    resource->CompleteNow();
  }
  return *original;
}

// While a battle runs, the template is fetched with blocking and `loaded` is called before this
// returns null. Otherwise the request joins `wantedForBattle_` and `loaded` waits for its turn.
// The pause taken for the test ends with the test itself.
ResourcePtr ResourceManager::LoadForBattle(const std::string& resName, ResourceType type,
                                           const TemplateLoaded& loaded) {
  if (GameServices::current->PauseBattle()) {
    SceneObject* const original = GetPreloaded(resName, type);
    if (loaded) loaded(original);
    return nullptr;
  }
  if (resName.empty()) return nullptr;
  // A token that shows whether the load is still alive. After this function returns, the load's
  // callback holds it; when a cancelled load drops that callback, the token expires and
  // HandOverWanted skips the entry.
  const auto load = std::make_shared<char>();
  const auto wanted = std::make_shared<BattleLoad>(BattleLoad{resName, loaded, load, false, nullptr});
  // Requests made inside a callback go ahead of those already waiting, in their own order. If B
  // and C wait while the callback of A requests D and E, the list becomes D, E, B, C. Other
  // requests go to the end.
  const size_t turn = isHandingOver_ ? wantedByCallback_++ : wantedForBattle_.size();
  wantedForBattle_.insert(wantedForBattle_.begin() + static_cast<std::ptrdiff_t>(turn), wanted);
  // The entry must be in the list before this call, since a remembered template calls back
  // immediately.
  return LoadResourceGameObject(resName, type,
                                [self = engine::Ref(this), wanted, load](SceneObject* original) {
                                  wanted->came = true;
                                  wanted->original = original;
                                  if (self) self->HandOverWanted();
                                });
}

void ResourceManager::AfterLoadsForBattle(std::function<void()> then) {
  const TemplateLoaded loaded = [then = std::move(then)](SceneObject*) { then(); };
  // This entry counts as arrived from the start, so its expired token doesn't matter. It runs once
  // the entries before it are handed over or dropped, or immediately if none wait and no callback
  // is running.
  wantedForBattle_.push_back(std::make_shared<BattleLoad>(BattleLoad{{}, loaded, {}, true, nullptr}));
  HandOverWanted();
}

void ResourceManager::Keep(const std::string& resName, ResourceType type, SceneObject& original) {
  engine::Ref<SceneObject>& kept = name2ObjectDatabase_[static_cast<size_t>(type)][resName];
  // The first template stays while it exists, so requests for one name keep getting the same
  // object.
  if (!kept) kept = &original;
}

// Callbacks never run inside another callback: that would depend on which templates a device has cached.
void ResourceManager::HandOverWanted() {
  if (isHandingOver_) return;
  while (!wantedForBattle_.empty()) {
    const auto wanted = wantedForBattle_.front();
    // The front entry holds up the rest until it arrives or is cancelled. If B arrives before A,
    // which was requested first, B waits here for A.
    if (!wanted->came && !wanted->load.expired()) return;
    // Removed before its callback runs, as the callback may insert entries at the front. The loop
    // then picks those up.
    wantedForBattle_.erase(wantedForBattle_.begin());
    if (!wanted->came) continue;
    isHandingOver_ = true;
    wantedByCallback_ = 0;
    engine::Guard(*this, [&] {
      if (wanted->loaded) wanted->loaded(wanted->original.Get());
    });
    isHandingOver_ = false;
  }
}

bool ResourceManager::CompleteForBattle() {
  const bool missed = !wantedForBattle_.empty();
  // A callback that HandOverWanted runs may start the battle and so call this function. `isHandingOver_` is
  // true then, and HandOverWanted would do nothing.
  const bool isInCallback = std::exchange(isHandingOver_, false);
  for (HandOverWanted(); !wantedForBattle_.empty(); HandOverWanted()) {
    // This is the entry that holds up the list. Completing it may already hand it over and remove
    // it, so `next` keeps its own pointer. If no resource is known for the name, the entry still
    // counts as arrived and its callback gets null, so the loop always moves on.
    const auto next = wantedForBattle_.front();
    const ResourcePtr resource = resLoader_->FindResource(next->resName);
    if (resource) resource->CompleteNow();
    // If `came` is false, the request hasn't received its template yet, so take the template from the
    // resource.
    if (!std::exchange(next->came, true) && resource)
      next->original = dynamic_cast<SceneObject*>(resource->mainObject());
  }
  isHandingOver_ = isInCallback;
  // The list is empty now, so an insert position left from earlier requests of the running
  // callback would lie beyond its end.
  wantedByCallback_ = 0;
  return missed;
}

// Wraps `loaded` so that it is skipped when the room has changed since the request. `hadRoom`
// tells two cases apart in which both pointers are null: if there was no room then and is none
// now, `loaded` runs; if the old room has been destroyed and no new one exists, it doesn't.
TemplateLoaded ResourceManager::InThisRoom(TemplateLoaded loaded) {
  const auto find = [] { return GameServices::current->GetSceneRoot(); };
  const bool hadRoom = find();
  return [find, hadRoom, room = engine::Ref<engine::Transform>(find()),
          loaded = std::move(loaded)](SceneObject* original) {
    if (loaded && find() == room.Get() && hadRoom == static_cast<bool>(room)) loaded(original);
  };
}

ResourcePtr ResourceManager::LoadGlobalEffect(const std::string& resName, TemplateLoaded loaded) {
  return LoadEffect(resName, [self = engine::Ref(this), resName, loaded](SceneObject* effect) {
    if (self && effect) {
      const auto index = static_cast<size_t>(ResourceType::Effect);
      // ClearScene leaves this table alone, so these effects stay known across scenes.
      engine::Ref<SceneObject>& kept = self->globalName2ObjectDatabase_[index][resName];
      if (!kept) kept = effect;
    }
    if (loaded) loaded(effect);
  });
}

// ---- Copies

ResourcePtr ResourceManager::LoadInstance(const std::string& resName, ResourceType type,
                                          InstanceLoaded loaded) {
  return LoadResource(resName, type, [self = engine::Ref(this), loaded](const ResourcePtr& resource) {
    if (!self) return;
    SceneObject* const copy = self->CreateGameObject(resource);
    if (loaded) loaded(resource, copy);
  });
}

ResourcePtr ResourceManager::LoadUI(const std::string& resName, TemplateLoaded loaded) {
  const Moment start = Now();
  // Using `this` in the callback relies on LoadInstance, which calls back only while the manager
  // exists.
  return LoadInstance(resName, ResourceType::UI,
                      [this, start, loaded](const ResourcePtr& resource, SceneObject* copy) {
                        if (GetEnableLog())
                          Log::Info("----- LoadUI {0},{1}", resource->resName, SecondsSince(start));
                        if (loaded) loaded(copy);
                      });
}

ResourcePtr ResourceManager::LoadUIEquipment(const std::string& resName, TemplateLoaded loaded) {
  return LoadInstance(resName, ResourceType::UIEquipment, [loaded](const ResourcePtr&, SceneObject* copy) {
    if (loaded) loaded(copy);
  });
}

ResourcePtr ResourceManager::LoadStoreyMap(const std::string& resName, TemplateLoaded loaded) {
  return LoadInstance(resName, ResourceType::StoreyMap, [loaded](const ResourcePtr&, SceneObject* copy) {
    if (loaded) loaded(copy);
  });
}

SceneObject* ResourceManager::CreateGameObject(const ResourcePtr& res) {
  if (!res) throw std::invalid_argument("there is no resource to copy");
  SceneObject* const copy = res->GetObject();
  if (!copy) {
    Log::Error("-----ResourceManger.CreateGameObject Failed to load resourceName: {0}", res->resName);
    return nullptr;
  }
  // Entries of destroyed copies are swept out when the table reaches a limit, which then becomes
  // twice what is left, but at least 64. With 50 copies left the next sweep comes at 100, with 10
  // left at 64. Sweeping thus stays rare however many copies are made.
  if (objectDatabase_.size() >= cleanUpAt_) {
    ForgetDestroyed();
    cleanUpAt_ = 2 * std::max<size_t>(objectDatabase_.size(), 32);
  }
  objectDatabase_.try_emplace(copy->GetInstanceID(), MadeCopy{copy, res});
  return copy;
}

void ResourceManager::ForgetDestroyed() {
  std::erase_if(objectDatabase_, [](const auto& made) { return !made.second.object; });
}

// The entry is erased before the release, so a second call for the same object releases nothing.
// Without `force` the object itself stays; with it, objects that aren't registered here are
// destroyed too.
void ResourceManager::Unload(SceneObject* obj, bool force) {
  if (!obj) return;
  if (const auto made = objectDatabase_.find(obj->GetInstanceID()); made != objectDatabase_.end()) {
    const ResourcePtr resource = made->second.resource;
    objectDatabase_.erase(made);
    resource->Release(obj);
    Log::Info("-----ResourceManger.Unload resourceName:{0}", resource->resName);
  }
  if (force) engine::Service<World>().Destroy(*obj);
}

void ResourceMonitor::Describe(engine::TypeBuilder<ResourceMonitor>& type) {
  type.Base<Component>();
}

// Releases the resource of a copy when the copy is destroyed by other means than Unload. The
// manager may already be gone by then, hence the test.
void ResourceMonitor::OnDestroyed() {
  if (ResourceManager::isValid()) ResourceManager::Instance->Unload(&GetSceneObject(), true);
}

// ---- Characters

ResourcePtr ResourceManager::CreateCharacter(int32_t playerID, const std::string& resName,
                                             bool /*ignoreCache*/, TemplateLoaded created) {
  const auto create = [self = engine::Ref(this), playerID, created](SceneObject* original) {
    if (!self) return;
    engine::ObjectPool* const pool = engine::ObjectPool::Find("Creature");
    SceneObject* const pooled = pool ? pool->Spawn(original) : nullptr;
    // The name comes from the template, because a pooled object may still carry the name of its
    // last use: player 9 would get "Wolf(7)(9)" instead of "Wolf(9)".
    self->CreateCharacter(nullptr, pooled ? pooled : original, pooled != nullptr, created, playerID,
                          original ? original->GetName() : "");
  };
  return LoadForBattle(resName, ResourceType::Character, InThisRoom(create));
}

// A pooled object is used as it is. Otherwise a copy is made, from `resource` if there is one,
// else from the template in `prefab`. Copies from a resource are registered for Unload; those from
// a template aren't. `created` is called even if there is nothing to create, and gets null then.
void ResourceManager::CreateCharacter(const ResourcePtr& resource, SceneObject* prefab, bool isPoolObj,
                                      const TemplateLoaded& created, int32_t playerID,
                                      const std::string& name) {
  if (!isPoolObj) {
    if (resource) {
      prefab = CreateGameObject(resource);
    } else if (prefab) {
      prefab = &engine::Instantiate(*prefab);
    }
  }
  if (prefab) {
    prefab->SetName(engine::Format("{0}({1})", name, playerID));
    if (engine::Transform* const root = GameServices::current->GetSceneRoot())
      prefab->GetTransform().SetParent(root);
  }
  if (created) created(prefab);
}

// ---- Main assets

ResourcePtr ResourceManager::LoadAtlas(const std::string& resName, ObjectLoaded loaded) {
  const auto handOver = [loaded](const ResourcePtr& resource) {
    if (loaded) loaded(resource->mainObject());
  };
  return resLoader_->LoadResource(resName, ResourceType::Atlas, handOver, static_cast<bool>(loaded));
}

// Unlike LoadAtlas, this doesn't call `loaded` if the main asset is missing or of another type, so
// callers get no word of a failure.
template <class T>
ResourcePtr ResourceManager::LoadContent(const std::string& resName, ResourceType type,
                                         engine::Delegate<void(T*)> loaded) {
  const auto handOver = [loaded](const ResourcePtr& resource) {
    T* const content = dynamic_cast<T*>(resource->mainObject());
    if (content && loaded) loaded(content);
  };
  return resLoader_->LoadResource(resName, type, handOver, static_cast<bool>(loaded));
}

ResourcePtr ResourceManager::LoadConfigBundle(const std::string& resName, ResourceType rType,
                                              engine::Delegate<void(ConfigHolder*)> loaded) {
  return LoadContent(resName, rType, std::move(loaded));
}

ResourcePtr ResourceManager::LoadLuaBundle(const std::string& resName, ResourceType /*rType*/,
                                           engine::Delegate<void(LuaHolder*)> loaded) {
  return LoadContent(resName, ResourceType::Lua, std::move(loaded));
}

ResourcePtr ResourceManager::LoadConfigPackage(const std::string& resName, ResourceType rType,
                                               BytesLoaded loaded) {
  const auto handOver = [loaded](const ResourcePtr& resource) {
    const auto* const text = dynamic_cast<TextAsset*>(resource->mainObject());
    if (text && loaded) loaded(text->GetText());
  };
  return resLoader_->LoadResource(resName, rType, handOver, static_cast<bool>(loaded));
}

ResourcePtr ResourceManager::LoadLuaPackage(const std::string& resName, ResourceType /*rType*/,
                                            BytesLoaded loaded) {
  return LoadConfigPackage(resName, ResourceType::Lua, std::move(loaded));
}

// `func` runs before this returns, as do those of the three functions below;
// ConfigLoader::Instance must exist by then.
void ResourceManager::LoadJsonFile(const std::string& fileName,
                                   const engine::Delegate<void(engine::Json)>& func) {
  func(ConfigLoader::Instance->LoadJsonFile(fileName, engine::JsonKind::Object));
}

void ResourceManager::LoadCSVFileInJson(const std::string& fileName,
                                        const engine::Delegate<void(engine::Json)>& func) {
  func(ConfigLoader::Instance->LoadCSVFileInJson(fileName));
}

void ResourceManager::LoadCSVFileInLua(const std::string& fileName,
                                       const engine::Delegate<void(engine::ScriptTable)>& func) {
  func(ConfigLoader::Instance->LoadCSVFileInLua(fileName));
}

void ResourceManager::LoadTextFile(const std::string& fileName, const BytesLoaded& func) {
  func(ConfigLoader::Instance->LoadTxtFile(fileName));
}

void ResourceManager::CreateRuntimeAtlas(const std::string& atlasName, const std::string& rawAtlasName,
                                         ObjectLoaded loaded) {
  const auto handOver = [self = engine::Ref(this), atlasName, loaded](Object* raw) {
    if (!self) return;
    // Looked up again, because two requests for the same atlas may both have started loading. The
    // first to finish makes the grey copy and the second gets that one.
    Object* atlas = self->runtimeAtlases_[atlasName].Get();
    if (!atlas) {
      atlas = self->ownAtlases_.emplace_back(GameServices::current->MakeGrayAtlas(atlasName, raw)).get();
      // An atlas made without its source isn't remembered, so the next request tries again.
      // `ownAtlases_` still owns it, which keeps the pointer given to `loaded` valid until the
      // atlases are cleared.
      if (raw) self->runtimeAtlases_[atlasName] = atlas;
    }
    if (loaded) loaded(atlas);
  };
  const auto known = runtimeAtlases_.find(atlasName);
  if (known != runtimeAtlases_.end() && known->second) {
    handOver(nullptr);
  } else {
    LoadAtlas(rawAtlasName, ObjectLoaded(handOver));
  }
}

void ResourceManager::ClearRuntimeAtlases() {
  runtimeAtlases_.clear();
  // Panels that outlive the scene may still show these atlases, so destroy each one only when nothing refers
  // to it.
  for (auto& atlas : std::exchange(ownAtlases_, {})) engine::KeepWhileHeld(std::move(atlas));
}

// ---- Scenes and memory

ResourcePtr ResourceManager::LoadScene(const std::string& sceneName, ResourceLoaded loaded) {
  const Moment start = Now();
  // `loaded` is also called when loading fails; SceneLoadComplete is false then.
  return LoadResource(sceneName, ResourceType::Scene, [start, loaded](const ResourcePtr& resource) {
    Log::Info("----- LoadScene{0}, useTime:{1}, isloaded:{2}", resource->resName, SecondsSince(start),
              resource->SceneLoadComplete());
    if (loaded) loaded(resource);
  });
}

void ResourceManager::ClearScene(const ResourcePtr& res) {
  // The scene must be fetched before the loader disposes the resource, which is empty afterwards.
  // With a null `res` this step is skipped, but templates, atlases and unused assets are still
  // cleared.
  if (engine::Scene* const scene = res ? res->scene() : nullptr) engine::Service<World>().UnloadScene(*scene);
  for (Templates& templates : name2ObjectDatabase_) templates.clear();
  resLoader_->ClearScene(res);
  ClearRuntimeAtlases();
  UnloadUnusedAssets();
}

void ResourceManager::UnloadUnusedAssets() {
  // Calls made before the routine passes the end of the frame share one clean-up. The flag is
  // reset there, so a later call starts another.
  if (!std::exchange(willUnload_, true))
    StartRoutine(UnloadAfterFrame(), {}, engine::RoutineLife::WhileItExists);
}

engine::Routine ResourceManager::UnloadAfterFrame() {
  co_await engine::EndOfFrame();
  willUnload_ = false;
  // Bundles can't be closed while load requests are queued.
  do co_await engine::NextFrame();
  while (resLoader_->HaveLoadBundleRequest());
  // Scripts are collected first, since their garbage may still refer to copies and resources.
  // After that bundles are closed in rounds of up to 20 until a round closes none: 45 unused ones
  // take rounds of 20, 20, 5 and 0.
  if (engine::LuaState* const scripts = engine::LuaState::current) scripts->CollectGarbage();
  // Forget the copies that were destroyed: their entries in `objectDatabase_` would keep resources and
  // templates loaded.
  ForgetDestroyed();
  // Open bundles keep their main assets.
  while (resLoader_->CheckUnusedBundles() > 0) continue;
  // Comes last, so that main assets of the bundles just closed can go as well.
  resLoader_->GetAssets().GetContent().UnloadUnused();
}

void ResourceManager::UnloadLauncherUI() {
  GameServices::current->UnloadLauncherUI();
}

}  // namespace VTPackSystem
