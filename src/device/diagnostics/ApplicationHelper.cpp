/*
 * Passes a request to quit, from a script or from the Escape and Q keys, on to the engine's
 * application, so that both ways end the program alike.
 */
#include "device/diagnostics/ApplicationHelper.h"

#include "engine/Application.h"
#include "engine/Input.h"
#include "engine/Service.h"

namespace device {

void ApplicationHelper::Describe(engine::TypeBuilder<ApplicationHelper>& type) {
  type.StaticMethods<&Quit>();
}

void ApplicationHelper::Quit() {
  engine::Service<engine::Application>().Quit();
}

void QuitController::OnFrame() {
  const auto& input = engine::Service<engine::Input>();
  if (input.WentDown(engine::Key::Escape) || input.WentDown(engine::Key::Q)) ApplicationHelper::Quit();
}

}  // namespace device
