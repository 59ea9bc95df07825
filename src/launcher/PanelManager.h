// Opens panels of the user interface for scripts.
#pragma once

#include "VTPackSystem/ResourceManager.h"

namespace Vantorel {

class PanelManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<PanelManager>& type);

  // Loads a panel and passes it to `created`. A script table with the panel's name receives its events: see
  // ScriptBehaviour. `created` isn't called if loading fails.
  VTPackSystem::ResourcePtr CreatePanel(const std::string& name, VTPackSystem::TemplateLoaded created);
  // Passes the resource and a new panel to `loaded`. Without `loaded` only the resource is loaded.
  VTPackSystem::ResourcePtr PreloadPanel(const std::string& name, VTPackSystem::InstanceLoaded loaded);
};

}  // namespace Vantorel
