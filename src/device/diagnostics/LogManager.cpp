#include "device/diagnostics/LogManager.h"

#include "core/MessengerEvents.h"
#include "engine/Instantiate.h"
#include "launcher/GameManager.h"
#include "launcher/framework/BuiltIn.h"
#include "launcher/identity/Const.h"

namespace device {

using engine::LogLevel;

namespace {

// Shows or hides the log viewer. A button on the launcher's screen calls this.
void ToggleReporter() {
  const auto* const game = Vantorel::GameManager::Instance.Get();
  LogManager::EnableReporter(!game || !game->reporter || !game->reporter->IsActiveSelf());
}

}  // namespace

void LogManager::Describe(engine::TypeBuilder<LogManager>& type) {
  type.StaticMethods<&EnableDebugLog, &SetFilterLogType, &EnableReporter>();
  type.StaticProperty("Instance", [] { return &*Instance; });
}

void LogManager::EnableDebugLog(LogLevel logType) {
  if (logType == LogLevel::Info) EnableReporter(true);
  engine::Log::SetFilter(launcher::Const::DebugBuild ? LogLevel::Info : releaseLog);
  engine::Subscribe(MessengerEvents::OPEN_LOG_CONSOLE, core::Callback<>(&ToggleReporter));
}

void LogManager::EnableReporter(bool enabled) {
  auto* const game = Vantorel::GameManager::Instance.Get();
  if (!game) return;
  if (!game->reporter) {
    const auto* const original = launcher::BuiltIn::Find<engine::SceneObject>("Reporter");
    if (!original) return engine::Log::Info("There is no log viewer: the program has no object \"Reporter\"");
    // Make the viewer a child of the interface, so that the interface's camera draws it.
    game->reporter = &engine::Instantiate(*original, game->GUIObj ? &game->GUIObj->GetTransform() : nullptr);
    game->reporter->SetName("Reporter");
  }
  game->reporter->SetActive(enabled);
}

}  // namespace device
