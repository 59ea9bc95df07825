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

  // Calls `onLaunchDone` once, when the content is current.
  void Init(std::function<void()> onLaunchDone);

  // Asks the configuration servers one after another. A request that still runs is restarted, and its handle
  // gets the new result.
  ServerConfigRequest FetchServerConfig();
  void SetUpdateState(UpdateState state, const std::string& text = {});
  void CheckUpdate();
  // Does nothing unless an update waits for the player's consent.
  void StartUpdate();
  // Opens the store page of a newer application. Quits the program if the channel has no such address.
  void GotoAppStore();
  void UnloadLauncherUI();
  // Address of the first configuration server, with the query about this client.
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
  std::shared_ptr<std::optional<UpdateState>> fetching_;  // result shared by all running requests
  int32_t checks_ = 0;                                    // number of checks requested
  std::function<void()> onLaunchDone_;
  // `onUpdateState` for scripts, which get nil instead of an empty text.
  using ScriptListener = engine::Delegate<void(UpdateState, engine::Value)>;
  engine::Event<UpdateState, engine::Value> scriptListeners_;
  ScriptListener scriptListener_;
  engine::Ref<engine::SceneObject> uiLauncher_;
};

}  // namespace launcher
