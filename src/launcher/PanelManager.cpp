#include "launcher/PanelManager.h"

#include "core/UtilExTools.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "engine/lua/ScriptBehaviour.h"

namespace Vantorel {

using VTPackSystem::ResourceManager;

namespace {

// If scripts have a global table with the panel's name, adds a component that passes the panel's events to
// it.
void AddScript(engine::SceneObject& panel) {
  engine::LuaState* const scripts = engine::LuaState::current;
  if (!scripts) return;
  const std::string name = UtilEx::RemoveClonePostfix(panel.GetName());
  // Uses rawget, as scripts may forbid reading undefined globals.
  const engine::Value arguments[] = {scripts->Get("_G"), engine::Value::Of(name)};
  if (!scripts->FindFunction("rawget").CallOne(arguments).Find<engine::ScriptTable>()) return;
  panel.AddComponent(engine::TypeOf<engine::ScriptBehaviour>(), [&](engine::Component& script) {
    static_cast<engine::ScriptBehaviour&>(script).SetScript(name);
  });
}

}  // namespace

void PanelManager::Describe(engine::TypeBuilder<PanelManager>& type) {
  type.Base<Component>().Methods<&PanelManager::CreatePanel, &PanelManager::PreloadPanel>();
  type.Method("OnRequestResource",
              [](PanelManager&, const engine::Value&, const engine::Value&, const std::string&) {});
}

VTPackSystem::ResourcePtr PanelManager::CreatePanel(const std::string& name,
                                                    VTPackSystem::TemplateLoaded created) {
  engine::Log::Info("CreatePanel::>> {0}", name);
  return ResourceManager::Instance->LoadUI(name, [created](engine::SceneObject* panel) {
    if (!panel) return;
    AddScript(*panel);
    // Fits the panel to the screen and its safe area, if these component types are registered.
    for (const char* fitting : {"UIAutoFit", "Engine.UI.SafeArea"}) {
      if (const engine::Type* const type = engine::Registry::Find(fitting)) panel->AddComponent(*type);
    }
    if (created) created(panel);
  });
}

VTPackSystem::ResourcePtr PanelManager::PreloadPanel(const std::string& name,
                                                     VTPackSystem::InstanceLoaded loaded) {
  auto& resources = *ResourceManager::Instance;
  if (loaded) return resources.PreloadUI(name, std::move(loaded));
  return resources.LoadResource(name, VTPackSystem::ResourceType::UI,
                                [](const VTPackSystem::ResourcePtr&) {});
}

}  // namespace Vantorel
