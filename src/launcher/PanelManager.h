// Opens panels of the interface for scripts.
#pragma once

#include "VTPackSystem/ResourceManager.h"

namespace Vantorel {

class PanelManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<PanelManager>& type);

  // Calls back with the new panel. The scripts' table of its name, where there is one, hears of its life: see
  // ScriptBehaviour. Nothing is called when it cannot be loaded.
  VTPackSystem::ResourcePtr CreatePanel(const std::string& name, VTPackSystem::TemplateLoaded created);
  // Calls back with the resource and a panel. Without anybody to take it none is made.
  VTPackSystem::ResourcePtr PreloadPanel(const std::string& name, VTPackSystem::InstanceLoaded loaded);
};

}  // namespace Vantorel
