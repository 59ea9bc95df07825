// Runs between the start of the program and the start of the game: build data, SDK layer, version, the
// configuration of the player's channel, and the hot update. The game goes on once the content is current.
#pragma once

#include "engine/Component.h"
#include "launcher/UpdateState.h"
#include "launcher/update/ResourceUpdater.h"

namespace launcher {

// The question to the configuration servers, for scripts to wait for as for any routine.
struct ServerConfigRequest : engine::RoutineHandle {
  static void Describe(engine::TypeBuilder<ServerConfigRequest>& type);
  // The state that it ended in; none before.
  std::shared_ptr<std::optional<UpdateState>> result = std::make_shared<std::optional<UpdateState>>();
};

class LauncherManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LauncherManager>& type);
  static inline engine::Ref<LauncherManager> Instance;

  // Calls `onLaunchDone` when the content is current, once in a process.
  void Init(std::function<void()> onLaunchDone);

  // Asks the configuration servers, one after the other. An earlier request that still runs ends with the new
  // one's result.
  ServerConfigRequest FetchServerConfig();
  void SetUpdateState(UpdateState state, const std::string& text = {});
  void CheckUpdate();
  // Only while an update waits for the player's word.
  void StartUpdate();
  // Opens the page of a newer application. Without an address of the channel the program ends.
  void GotoAppStore();
  void UnloadLauncherUI();
  // The first server's address with all that it is told.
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
  std::shared_ptr<std::optional<UpdateState>> fetching_;  // where all running requests find their result
  int32_t checks_ = 0;                                    // asked for
  std::function<void()> onLaunchDone_;
  engine::Delegate<void(UpdateState, std::string)> scriptListener_;
  engine::Ref<engine::SceneObject> uiLauncher_;
};

}  // namespace launcher
