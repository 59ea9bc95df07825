// Runs between program start and game start: reads the build data, starts the SDK layer, fetches the
// channel's configuration and runs the hot update. The game starts when the content is current.
#pragma once

#include "engine/Component.h"
#include "launcher/UpdateState.h"
#include "launcher/update/ResourceUpdater.h"

namespace launcher {

// A running request to the configuration servers; scripts can wait for it like for any routine.
struct ServerConfigRequest : engine::RoutineHandle {
  static void Describe(engine::TypeBuilder<ServerConfigRequest>& type);
  // The final state; empty while the request runs.
  std::shared_ptr<std::optional<UpdateState>> result = std::make_shared<std::optional<UpdateState>>();
};

class LauncherManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LauncherManager>& type);
  static inline engine::Ref<LauncherManager> Instance;

  // Runs the launcher and calls `onLaunchDone` once, when the content is up to date.
  void Init(std::function<void()> onLaunchDone);

  // Asks the configuration servers one after another until one answers. If a request is still running, it
  // starts again, and callers that wait for it get the new result.
  ServerConfigRequest FetchServerConfig();
  // Sends the state to all listeners, then does what follows from it: checks for updates, may download them,
  // and starts the game once the content is up to date.
  void SetUpdateState(UpdateState state, const std::string& text = {});
  void CheckUpdate();
  // Does nothing unless an update waits for the player's consent.
  void StartUpdate();
  // Opens the store page of this edition of the client. If it has none, opens the page that the server
  // configuration names, if any, and quits the program.
  void GotoAppStore();
  void UnloadLauncherUI();
  // Address of the first configuration server with the query that describes this client.
  std::string GetChannelAPIUrl() const;

  UpdateState GetUpdateState() const { return updateState_; }
  engine::Event<UpdateState, std::string> onUpdateState;
  VTPackSystem::VersionCheckResult versionCheckResult = VTPackSystem::VersionCheckResult::IsLatestVersion;

  void OnCreated() override;

 private:
  struct SdkAnswer;

  engine::Routine DoInitAsync();
  engine::Routine StartSdk();
  void OnSdkStarted(const std::optional<std::string>& channelID);
  engine::Routine LoadLaucherUIAsync();
  engine::Routine FetchServerConfigAsync();
  engine::Routine AskServers(UpdateState& state);
  engine::Routine AskServer(std::string url, UpdateState& state);
  void AcceptServerConfig(const engine::Json& config);
  void OnVersionCheck(VTPackSystem::VersionCheckResult result, int64_t totalSize);

  UpdateState updateState_ = UpdateState::Check;
  // Result that all callers of FetchServerConfig wait for; null when no request runs.
  std::shared_ptr<std::optional<UpdateState>> fetching_;
  int32_t checks_ = 0;  // number of update checks started; only the last one's result counts
  std::function<void()> onLaunchDone_;
  // Listeners of scripts. They are called like `onUpdateState`, but get nil instead of an empty text.
  using ScriptListener = engine::Delegate<void(UpdateState, engine::Value)>;
  engine::Event<UpdateState, engine::Value> scriptListeners_;
  ScriptListener scriptListener_;
  engine::Ref<engine::SceneObject> uiLauncher_;
};

}  // namespace launcher
