/*
 * Takes the program from its start to the point where the game may load. Init starts a routine
 * that prepares application data, SDK, updater and texts in turn and then loads the launcher's
 * page. The page calls FetchServerConfig, and from there SetUpdateState drives the process: it
 * stores each state, tells the listeners and takes the step that follows, such as CheckUpdate
 * after CheckVersionOK. The updater's results come back as states too. Completed ends the chain
 * and runs the callback given to Init. Callbacks and routines meet in shared results, which the
 * routines poll once a frame.
 */
#include "launcher/LauncherManager.h"

#include <algorithm>
#include <system_error>

#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/GameServices.h"
#include "VTPackSystem/ResourceManager.h"
#include "engine/Application.h"
#include "engine/Device.h"
#include "engine/FailureReport.h"
#include "engine/Service.h"
#include "engine/TextAsset.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/ScriptRoutines.h"
#include "launcher/GameInterface.h"
#include "launcher/HostServices.h"
#include "launcher/ServerQuery.h"
#include "launcher/files/ResourceUtil.h"
#include "launcher/framework/BuiltIn.h"
#include "launcher/identity/AppData.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameConfig.h"
#include "launcher/update/PatchServer.h"
#include "net/messages/ReceivedJson.h"

namespace launcher {

using engine::Json;
using engine::Log;
using launcher::GameInterface;
using launcher::HostServices;
using VTPackSystem::ResourceUpdater;
using VTPackSystem::VersionCheckResult;

namespace {

constexpr double kSdkTimeoutSeconds = 30;
// Applies to each server separately: three servers that don't answer take up to 3 * 10,000 ms, or
// 30 seconds, one after the other.
constexpr int64_t kServerTimeoutMs = 10'000;

void ShowStartError(const std::string& message) {
  Log::Error("{0}", message);
  engine::FailureReport::Write("update", message);
  VTPackSystem::GameServices::current->ShowStartError(message);
}

// The telemetry service defines these names.
void ReportStep(int32_t step, const std::string& result) {
  constexpr const char* kSteps[] = {"sdk初始化", "loading界面", "检查版本号", "更新成功", "登陆界面"};
  // Steps count from 1, so `step` must be 1 to 5: step 3 sends kSteps[2]. A new step needs a new
  // entry in the table.
  HostServices::current->ReportModule(step, kSteps[step - 1], result);
}

void ReportAbort(UpdateState state) {
  HostServices::current->ReportEvent("abort_load", "crash", "updateState:" + NameOf(state));
}

std::string GetText(const std::string& key) {
  return GameInterface::current ? GameInterface::current->GetText(key) : std::string();
}

// Returns the translated text for `key` with `value` inserted. If there is none, returns the key followed by
// the value.
std::string Localize(const std::string& key, const std::string& value) {
  std::string text = GetText(key);
  if (text.empty()) text = key + " {0}";
  try {
    return engine::Format(text, value);
  } catch (const engine::FormatError&) {
    // A translation with a broken placeholder is shown as it is; a faulty text must not stop the
    // launcher.
    return text;
  }
}

std::string DiskFullText() {
  const std::string text = GetText("DiskFull");
  return text.empty() ? "There is no space left on this device" : text;
}

std::string WhyNoStart(const std::exception& error) {
  const auto* const refused = dynamic_cast<const std::system_error*>(&error);
  // Compares with a portable condition, so the platform's own error code for a full disk matches
  // as well. Errors of std::filesystem derive from std::system_error and get here too.
  if (refused && refused->code() == std::errc::no_space_on_device) return DiskFullText();
  return engine::Format("The start cannot go on: {0}", error.what());
}

bool GetFlag(const char* name) {
  const Json& value = Const::serverConfig[name];
  // Only a real boolean counts: the number 1 or the text "true" gives false.
  return value.Kind() == engine::JsonKind::Boolean && value.ToBool();
}

void LoadLauncherTexts() {
  // The first language with a text file wins. With "de" and the default "en", this tries
  // "Loc/de/launcher" and then "Loc/en/launcher". The warning below is reached only if both are
  // missing.
  for (const std::string& language : {GameConfig::language, AppData::appDataInfo.defaultLang}) {
    if (language.empty()) continue;
    if (const auto* const text =
            launcher::BuiltIn::Find<engine::TextAsset>(engine::Format("Loc/{0}/launcher", language)))
      return VTPackSystem::ConfigLoader::LoadLocalization(text->GetText());
  }
  Log::Warning("The launcher has no texts for {0}", GameConfig::language);
}

// Takes the pointer by value, so the routine itself keeps the result alive while it waits.
engine::Routine AwaitResult(std::shared_ptr<std::optional<UpdateState>> result) {
  while (!*result) co_await engine::NextFrame();
}

}  // namespace

void ServerConfigRequest::Describe(engine::TypeBuilder<ServerConfigRequest>& type) {
  type.Base<engine::RoutineHandle>();
  type.Property("Result", [](ServerConfigRequest& self) {
    // Empty until the fetch has ended, then the final UpdateState.
    return *self.result ? engine::Value::Of(**self.result) : engine::Value();
  });
}

void LauncherManager::Describe(engine::TypeBuilder<LauncherManager>& type) {
  using Self = LauncherManager;
  engine::AddTypes<UpdateState, VersionCheckResult, ServerConfigRequest>();
  type.Base<Component>().StaticProperties<&Instance>();
  type.Property("updateState", [](LauncherManager& self) { return self.updateState_; });
  type.Properties<&Self::versionCheckResult>();
  type.Method("Init", [](Self& self, engine::Delegate<void()> onLaunchDone) {
    // The delegate from the script may be null, so it is tested when the launch is done.
    self.Init([onLaunchDone] {
      if (onLaunchDone) onLaunchDone();
    });
  });
  // Scripts get FetchServerConfig under this name, not the private routine that is really called
  // so. Starting that routine directly would bypass the result shared in `fetching_`.
  type.Method("FetchServerConfigAsync", &Self::FetchServerConfig);
  type.Methods<&Self::SetUpdateState, &Self::CheckUpdate, &Self::StartUpdate, &Self::GotoAppStore,
               &Self::UnloadLauncherUI, &Self::GetChannelAPIUrl>();
  // The property `onUpdateState` holds one listener: setting it replaces only the listener set before.
  // Listeners added by AddUpdateStateListener remain.
  type.Property(
      "onUpdateState", [](Self& self) { return self.scriptListener_; },
      [](Self& self, ScriptListener call) {
        // Remove the old listener while `scriptListener_` still names it; after the assignment it
        // could no longer be found. Setting null only removes.
        if (self.scriptListener_) self.scriptListeners_.Remove(self.scriptListener_);
        self.scriptListener_ = std::move(call);
        if (self.scriptListener_) self.scriptListeners_.Add(self.scriptListener_);
      });
  type.Method("AddUpdateStateListener",
              [](Self& self, ScriptListener call) { self.scriptListeners_.Add(std::move(call)); });
  type.Method("RemoveUpdateStateListener",
              [](Self& self, const ScriptListener& call) { self.scriptListeners_.Remove(call); });
}

void LauncherManager::OnCreated() {
  Instance = this;
  ResourceUpdater::onState = [](UpdateState state) {
    if (!Instance) return;
    // Only a failed checksum gets a text here, and only when a full disk is the cause. The other
    // states arrive with an empty text.
    const bool full = state == UpdateState::CheckSumFailed && ResourceUpdater::IsDiskFull();
    Instance->SetUpdateState(state, full ? DiskFullText() : std::string());
  };
}

// ---- Start

void LauncherManager::Init(std::function<void()> done) {
  // Stored before the routine starts, because the routine leads to the state Completed, which
  // takes the callback.
  onLaunchDone_ = std::move(done);
  StartRoutine(DoInitAsync(), "init", engine::RoutineLife::WhileItExists);
}

engine::Routine LauncherManager::DoInitAsync() {
  // The order matters: OnSdkStarted and LoadLauncherTexts read the application data that
  // InitAppDataAsync prepares. An exception from a step skips the remaining ones and shows the
  // start error. After the page has loaded, this routine ends, and the page's call of
  // FetchServerConfig carries the start on.
  try {
    HostServices::current->EnableDebugLog(Const::logType);
    co_await AppData::InitAppDataAsync();
    HostServices::current->ReportEvent("activity");
    HostServices::current->InitPlugins();
    co_await StartSdk();
    co_await ResourceUpdater::Instance->InitAsync();
    LoadLauncherTexts();
    co_await LoadLaucherUIAsync();
    Log::Info("----- DoInitAsync updateStateData:{0}", NameOf(UpdateState::CheckVersion));
  } catch (const std::exception& error) {
    ShowStartError(WhyNoStart(error));
  }
}

// Shared by StartSdk and the SDK's callback. Both hold it through a shared pointer, because the
// SDK may still call back when the routine no longer exists.
struct LauncherManager::SdkAnswer {
  bool started = false;
  std::optional<std::string> channelID;
};

engine::Routine LauncherManager::StartSdk() {
  const auto answer = std::make_shared<SdkAnswer>();
  // The SDK may call this inside OnGameBegin, as the default host does, or in a later frame. In
  // the first case both loops below end without waiting a frame.
  HostServices::current->OnGameBegin([answer](bool success, const std::optional<std::string>& channelID) {
    HostServices::current->ReportEvent("game_load");
    Log::Info("===>>> ThirdPartyManager.OnGameBegin success:{0}", success);
    if (!success) {
      ReportStep(1, "fail");
      // A failure that the SDK reports after it has started is only logged.
      if (answer->started) return Log::Error("Failed to init game!");
      return ShowStartError("Failed to init game!");
    }
    // The first success counts: a repeated one finds `started` already true and leaves the channel
    // as it was.
    if (!std::exchange(answer->started, true)) answer->channelID = channelID;
  });
  // Measures the time-out in `GetPlayedDelta`, which leaves out pauses: pages of the SDK pause the game.
  const engine::FrameTime& time = engine::Service<engine::World>().GetTime();
  // Only a success ends this loop early. A reported failure shows its error at once, but the wait
  // goes on, since the SDK may succeed at a later attempt.
  for (double waited = 0; !answer->started && waited < kSdkTimeoutSeconds;) {
    co_await engine::NextFrame();
    waited += time.GetPlayedDelta();
  }
  if (!answer->started) ShowStartError("Failed to init game!");
  // The SDK may still start after the time-out; the launcher then continues.
  while (!answer->started) co_await engine::NextFrame();
  OnSdkStarted(answer->channelID);
}

void LauncherManager::OnSdkStarted(const std::optional<std::string>& channelID) {
  ReportStep(1, "success");
  // Uses the channel of the application data if the SDK gave none, so that data must be loaded by
  // now.
  GameConfig::channelID = channelID.value_or(AppData::appDataInfo.channelID);
  HostServices& host = *HostServices::current;
  Const::YvImSdkAppId = host.CallSDK("getYvImSdkAppId", "");
  Const::TroopsAppId = host.CallSDK("getTroopsAppId", "");
  Const::SharePlatformName = host.CallSDK("getSharePlatformName", "");
  Log::Info("===>>> ThirdPartyManager.OnGameBegin imSdkAppId:{0}, troopsAppId:{1}", Const::YvImSdkAppId,
            Const::TroopsAppId);
}

engine::Routine LauncherManager::LoadLaucherUIAsync() {
  Log::Info("----- LoadLaucherUIAsync before");
  if (!GameInterface::current) throw std::runtime_error("nothing shows the launcher's screen");
  // Two levels of empty: an empty optional means that the page hasn't answered yet, a null
  // reference inside it that the page doesn't exist. With one level, a missing page would be
  // waited for forever.
  const auto loaded = std::make_shared<std::optional<engine::Ref<engine::SceneObject>>>();
  GameInterface::current->LoadScreen(Const::EnableChangeLogin ? "UILauncherChannel" : "UILauncher",
                                     [loaded](engine::SceneObject* screen) { loaded->emplace(screen); });
  Log::Info("----- LoadLaucherUIAsync after");
  while (!*loaded) co_await engine::NextFrame();
  // A launcher page from an earlier Init is still there. It must go through UnloadLauncherUI
  // before another one may take its place.
  if (uiLauncher_) {
    ReportStep(2, "fail");
    throw std::runtime_error("----- LoadLaucherUIAsync uiLauncher error");
  }
  if (!**loaded) {
    ReportStep(2, "fail");
    throw std::runtime_error("the launcher's screen is missing");
  }
  Log::Info("----- LoadLaucherUIAsync CB");
  uiLauncher_ = **loaded;
  ReportStep(2, "success");
  // Comes last, when `uiLauncher_` is set, so listeners find the page in place.
  SetUpdateState(UpdateState::CheckVersion);
}

void LauncherManager::UnloadLauncherUI() {
  ReportStep(5, "success");
  if (uiLauncher_) VTPackSystem::ResourceManager::Instance->Unload(uiLauncher_.Get(), true);
  // Lets a later Init load the page again, since LoadLaucherUIAsync refuses to while this is set.
  uiLauncher_ = nullptr;
}

// ---- Configuration

std::string LauncherManager::GetChannelAPIUrl() const {
  // Uses the first server only, while AskServers goes through the whole list. With an empty list,
  // at() throws std::out_of_range.
  return VTPackSystem::ResourceUtil::CombineUrl(
      {launcher::GetConfigServers().at(0), launcher::MakeServerQuery()});
}

ServerConfigRequest LauncherManager::FetchServerConfig() {
  ServerConfigRequest request;
  // Calls during a fetch share one result. If a second call comes while the first fetch runs, it
  // takes over the first call's result and restarts the fetch below; when the new fetch ends, both
  // callers get the same state. A call after that starts with a fresh result.
  if (fetching_) {
    request.result = fetching_;
  } else {
    fetching_ = request.result;
  }
  StopRoutine("fetch");
  StartRoutine(FetchServerConfigAsync(), "fetch", engine::RoutineLife::WhileItExists);
  // Assigns only the base part, the handle of the waiting routine; `request.result` is kept.
  static_cast<engine::RoutineHandle&>(request) =
      StartRoutine(AwaitResult(request.result), "fetched", engine::RoutineLife::WhileItExists);
  return request;
}

// Asks the servers, then hands the state to all waiting callers and clears `fetching_` before
// SetUpdateState, so that a listener which fetches again gets a new result. Callers and listeners
// see only CheckVersionOK or CheckVersionFailed: a Timeout of the last server is turned into the
// latter.
engine::Routine LauncherManager::FetchServerConfigAsync() {
  UpdateState state = UpdateState::CheckVersionFailed;
  try {
    co_await AskServers(state);
  } catch (const std::exception& error) {
    Log::Error("The configuration can't be asked for: {0}", error.what());
  }
  if (state != UpdateState::CheckVersionOK) {
    state = UpdateState::CheckVersionFailed;
    ReportAbort(state);
    ReportStep(3, "fail:" + NameOf(state));
    Log::Error("check version timeout");
  }
  *std::exchange(fetching_, nullptr) = state;
  // Call SetUpdateState last: it may start the whole game.
  SetUpdateState(state);
}

engine::Routine LauncherManager::AskServers(UpdateState& state) {
  // Without a server to ask, the check succeeds at once with an empty configuration. CheckUpdate
  // tests the same setting and then reads no flags from it.
  if (!AppData::appDataInfo.requestChannelAPIUrl) {
    Const::serverConfig = Json::Object();
    state = UpdateState::CheckVersionOK;
    co_return;
  }
  const std::vector<std::string> servers = launcher::GetConfigServers();
  const std::string query = launcher::MakeServerQuery();
  // Asks the servers in their order until one gives a valid configuration. If none does, the state
  // of the last one remains; with an empty list it is the failure that the caller set.
  for (const std::string& server : servers) {
    const std::string url = VTPackSystem::ResourceUtil::CombineUrl({server, query});
    co_await AskServer(url, state);
    if (state == UpdateState::CheckVersionOK) break;
  }
}

engine::Routine LauncherManager::AskServer(std::string url, UpdateState& state) {
  // Holds for each early return below: a refused address, a failed request or an empty answer.
  // AskServers then goes on to the next server. `state` lives in the frame of
  // FetchServerConfigAsync, which waits for this routine.
  state = UpdateState::Timeout;
  if (const std::string refused = launcher::PatchServer::WhyRefused(url); !refused.empty()) {
    Log::Warning("{0}", refused);
    co_return;
  }
  net::WebRequest::Options options = launcher::PatchServer::MakeOptions();
  options.timeoutMs = kServerTimeoutMs;
  net::WebRequest request(url, std::move(options));
  co_await request;
  if (!request.Error().empty()) {
    Log::Warning("WWW {0} error {1}", url, request.Error());
    co_return;
  }
  if (request.Text().empty()) co_return;
  Log::Info("{0}", request.Text());
  Json config;
  try {
    config = PomeloNet::ParseReceived(request.Text());
  } catch (const std::exception&) {
    // `config` stays empty; the error is logged below.
  }
  // The kind is tested before the conversion, so an answer with the text "200" as its code is
  // rejected like one with another number.
  if (config.IsObject() && config["code"].IsNumber() && config["code"].ToDouble() == 200) {
    // Store the configuration before reporting success: CheckUpdate reads its flags as soon as the
    // state is CheckVersionOK.
    AcceptServerConfig(config);
    state = UpdateState::CheckVersionOK;
  } else {
    Log::Error("error:{0}", request.Text());
    state = UpdateState::CheckVersionFailed;
  }
}

void LauncherManager::AcceptServerConfig(const Json& config) {
  Const::serverConfig = config;
  launcher::ParseServerConfig(config);
  ReportStep(3, "success");
}

// ---- States

void LauncherManager::SetUpdateState(UpdateState state, const std::string& text) {
  // Set before the listeners are called, because they may act on it. If a listener answers Prepare
  // with StartUpdate, the state is Downloading afterwards, and the automatic StartUpdate below
  // normally finds nothing to do. The tests below use the parameter, since nested calls may have
  // changed `updateState_`.
  updateState_ = state;
  Log::Info("launcher: {0} {1}", NameOf(state), text);
  if (state == UpdateState::CheckSumFailed || state == UpdateState::CheckVersionFailed)
    engine::FailureReport::Write("update", engine::Format("{0} {1}", NameOf(state), text));
  onUpdateState(state, text);
  scriptListeners_(state, engine::TextOrNone(text));
  if (state == UpdateState::CheckSumFailed) {
    ReportAbort(state);
    ReportStep(4, "fail:" + NameOf(state));
  }
  if (state == UpdateState::Completed) {
    HostServices::current->ReportEvent("load_complete");
    ReportStep(4, "success");
    // `onLaunchDone_` is empty if the game runs already and scripts check for updates again.
    if (const auto done = std::exchange(onLaunchDone_, nullptr)) done();
  }
  if (state == UpdateState::Prepare && Const::AutoDownloadUpdatezip) StartUpdate();
  if (state == UpdateState::CheckVersionOK) CheckUpdate();
}

void LauncherManager::CheckUpdate() {
  // Numbers the checks. If check 1 is still running when a second call raises `checks_` to 2, the
  // result of check 1 no longer matches and is dropped. This comes before the forced update, which
  // thus invalidates a running check too.
  const auto check = ++checks_;
  ResourceUpdater& updater = *ResourceUpdater::Instance;
  const bool configured = AppData::appDataInfo.requestChannelAPIUrl && Const::serverConfig.IsObject();
  updater.enableCheckUpdate = configured && GetFlag("enableUpdate");
  // A forced update ends the process here: no check is started, and Completed is not reached from
  // this call.
  if (configured && GetFlag("forceUpdate")) {
    std::string version = updater.CurrentMainVersion;
    // The updater may not know its main version yet; the version built into the program then
    // stands in.
    if (version.empty() && updater.localBuildVersion)
      version = updater.localBuildVersion->versionInfo->MainVersion;
    return SetUpdateState(UpdateState::ForceUpdate, Localize("MajorVersionOutdated", version));
  }
  updater.SetRemoteUrl(AppData::gameChannel ? AppData::gameChannel->AssetBundleUrl() : std::string());
  // Set before the check starts, so that a result which arrives inside the call below is not
  // overwritten by Check.
  SetUpdateState(UpdateState::Check);
  updater.StartCheckBuildVersion(
      [self = engine::Ref(this), check](VersionCheckResult result, int64_t totalSize) {
        // Ignores the result if another check was requested meanwhile.
        if (self && check == self->checks_) self->OnVersionCheck(result, totalSize);
      });
}

void LauncherManager::OnVersionCheck(VersionCheckResult result, int64_t totalSize) {
  // Stored before any state is set, so listeners can read the result that led to the state.
  versionCheckResult = result;
  if (result == VersionCheckResult::IsLatestVersion) {
    SetUpdateState(UpdateState::Completed);
  } else if (result == VersionCheckResult::HasNewPatch) {
    const std::string size =
        VTPackSystem::ResourceUtil::HumanReadableFilesize(static_cast<double>(totalSize));
    Log::Info("OnVersionCheck totalSizeHR={0}", size);
    SetUpdateState(UpdateState::Prepare, Localize("Prepare", size));
  } else if (result == VersionCheckResult::MajorVersionOutdated) {
    SetUpdateState(UpdateState::HasNewMainVersion,
                   Localize("HasNewMainVersion", ResourceUpdater::Instance->CurrentMainVersion));
  } else if (ResourceUpdater::IsDiskFull()) {
    // The file lists did not fit on the disk; a new check would fail too.
    SetUpdateState(UpdateState::CheckSumFailed, DiskFullText());
  } else {
    SetUpdateState(UpdateState::CheckVersionFailed);
  }
}

void LauncherManager::StartUpdate() {
  // Ignores calls outside Prepare, such as a second click while the download runs.
  if (updateState_ != UpdateState::Prepare) return;
  // Set the state first: the update may fail inside `StartUpdate`.
  SetUpdateState(UpdateState::Downloading);
  ResourceUpdater::Instance->StartUpdate();
}

void LauncherManager::GotoAppStore() {
  auto& device = engine::Service<engine::Device>();
  const std::string update = AppData::gameChannel ? AppData::gameChannel->GetAppUpdateUrl() : std::string();
  // With an update address the program stays open. Otherwise it opens the store's page, if there
  // is one, and quits in either case.
  if (!update.empty()) return device.OpenUrl(update);
  if (const std::string store = launcher::GetAppUrl(Const::serverConfig); !store.empty())
    device.OpenUrl(store);
  engine::Service<engine::Application>().Quit();
}

}  // namespace launcher
