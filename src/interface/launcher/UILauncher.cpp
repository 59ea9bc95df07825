/*
 * Connects the launcher's screen with the launcher manager. `OnCreated` finds the parts and puts
 * them in a neutral state, `Init` subscribes to state changes and download progress, and
 * `OnStarted` asks for the server's configuration. From then on `OnUpdateState` decides which
 * parts are visible, and the buttons pass the player's choices back to the manager.
 * `ShowStartError` uses the same screen without `Init`, so the functions that need the manager
 * check for null first.
 */
#include "interface/launcher/UILauncher.h"

#include "core/MessengerEvents.h"
#include "engine/Application.h"
#include "engine/Device.h"
#include "engine/Instantiate.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/ui/Localization.h"
#include "engine/ui/input/EventListener.h"
#include "launcher/files/ResourceUtil.h"
#include "launcher/framework/BuiltIn.h"
#include "launcher/framework/Facade.h"
#include "launcher/identity/AppData.h"
#include "launcher/identity/Const.h"
#include "launcher/update/ResourceUpdaterHelper.h"

namespace interface {

using engine::Log;
using engine::SceneObject;
using engine::ui::Label;
using engine::ui::Localization;
using VTPackSystem::ResourceUpdaterHelper;

void UILauncher::Describe(engine::TypeBuilder<UILauncher>& type) {
  using Self = UILauncher;
  type.Base<Component>()
      .Methods<&Self::Init, &Self::OnTipClickToStart, &Self::OnBtnAction, &Self::GoToAppStore, &Self::OnLog,
               &Self::SetSysNoticeContent, &Self::OnBtnSysNotice, &Self::OnBtnSysNoticeClose>();
}

bool UILauncher::ShowStartError(const std::string& message) {
  UILauncher* screen = shown_.Get();
  if (!screen) {
    // The update screen isn't open: create it, to show only the message.
    const auto* const built = launcher::BuiltIn::Find<SceneObject>("UILauncher");
    if (!built) return false;
    // `Init` isn't called here, so this screen has no manager and doesn't follow the launcher's
    // state. The lines below rely on `OnCreated` having found the parts already.
    screen = &Place(*built).AddComponent<UILauncher>();
  }
  screen->Show("Launcher/Update", true);
  // The label may be hidden, as `OnUpdateState` hides it once the version check has succeeded.
  screen->Show("Launcher/Update/State", true);
  if (screen->updateStateLabel_) screen->updateStateLabel_->SetText(message);
  if (screen->btnQuit_) screen->btnQuit_->SetActive(true);
  // Reports whether the player got a button to quit. A missing label for the message doesn't make
  // the result false.
  return static_cast<bool>(screen->btnQuit_);
}

SceneObject& UILauncher::Place(const SceneObject& screen) {
  // If the scene has no object "GUI", the screen is created without a parent.
  SceneObject* const interface = engine::Service<engine::World>().Find("GUI");
  return engine::Instantiate(screen, interface ? &interface->GetTransform() : nullptr);
}

SceneObject* UILauncher::Load(const std::string& name) {
  // Remove the screen if it is still showing an earlier error.
  if (shown_) engine::Service<engine::World>().Destroy(shown_->GetSceneObject());
  const auto* const screen = launcher::BuiltIn::Find<SceneObject>(name);
  if (!screen) return nullptr;
  SceneObject& shown = Place(*screen);
  shown.AddComponent<UILauncher>().Init();
  return &shown;
}

// ---- Parts

SceneObject* UILauncher::Find(const char* path) const {
  const engine::Transform* const found = GetTransform().Find(path);
  return found ? &found->GetSceneObject() : nullptr;
}

void UILauncher::Show(const char* path, bool shown) const {
  if (SceneObject* const object = Find(path)) object->SetActive(shown);
}

void UILauncher::OnClick(const ObjectRef& button, void (UILauncher::*action)()) {
  if (!button) return;
  engine::ui::EventListener::Of(*button).onClick = {this,
                                                    [this, action](SceneObject*) { (this->*action)(); }};
}

void UILauncher::OnCreated() {
  // The newest screen takes this place, and `Load` and `ShowStartError` work on it.
  shown_ = this;
  btnAction_ = Find("Launcher/Update/BtnAction");
  btnQuit_ = Find("Launcher/Update/BtnQuit");
  btnReCheck_ = Find("Launcher/Update/BtnReCheck");
  btnGotoAppStore_ = Find("Launcher/Update/BtnAppStore");
  progressGo_ = Find("Launcher/Update/Progress");
  updateProgTotalNum_ = FindPart<Label>("Launcher/Update/Progress/Total/Progress/Num");
  updateProgTotalProgSlider_ = FindPart<engine::ui::ProgressBar>("Launcher/Update/Progress/Total/Progress");
  updateStateLabel_ = FindPart<Label>("Launcher/Update/State");

  if (updateProgTotalNum_) updateProgTotalNum_->SetText("...");
  // Hide the buttons and the progress until a state calls for them. Parts that the scene lacks are
  // null and are skipped here, as elsewhere in this class.
  for (const ObjectRef& hidden : {progressGo_, btnAction_, btnQuit_, btnReCheck_, btnGotoAppStore_}) {
    if (hidden) hidden->SetActive(false);
  }
  if (auto* const label = FindPart<Label>("Launcher/Update/BtnAction/Label"))
    label->SetText(Localization::Get("ButtonConfirm"));
  if (updateStateLabel_) updateStateLabel_->SetText("...");
  if (updateProgTotalProgSlider_) updateProgTotalProgSlider_->SetValue(0);

  OnClick(btnAction_, &UILauncher::OnBtnAction);
  OnClick(btnReCheck_, &UILauncher::ReCheck);
  OnClick(btnGotoAppStore_, &UILauncher::GotoStore);
  OnClick(btnQuit_, &UILauncher::Quit);
}

// Must run before `OnStarted` for the configuration to be fetched, since that function does
// nothing without a manager. If no manager is found, the screen stays as `OnCreated` left it and
// gets no events.
void UILauncher::Init() {
  launcherManager_ = ScriptFramework::Facade::GetManager<launcher::LauncherManager>("LauncherManager");
  if (!launcherManager_) return Log::Error("The launcher's screen finds no launcher");
  Listen(launcherManager_->onUpdateState, &UILauncher::OnUpdateState);
  Listen(VTPackSystem::ResourceUpdater::Instance->onDownloadProgress, &UILauncher::OnDownloadProgress);
}

void UILauncher::OnStarted() {
  if (launcherManager_) launcherManager_->FetchServerConfig();
}

// ---- Buttons

void UILauncher::OnBtnAction() {
  if (launcherManager_) launcherManager_->StartUpdate();
}

void UILauncher::ReCheck() {
  if (!launcherManager_) return;
  // Go back to the state of checking before fetching again, so that the check starts over from
  // there.
  launcherManager_->SetUpdateState(launcher::UpdateState::CheckVersion);
  launcherManager_->FetchServerConfig();
}

void UILauncher::GotoStore() {
  if (launcherManager_) launcherManager_->GotoAppStore();
}

void UILauncher::Quit() {
  engine::Service<engine::Application>().Quit();
}

void UILauncher::OnTipClickToStart() {
  // A click counts only after the version check has succeeded; in other states it is ignored and
  // the tip stays.
  if (!launcherManager_ || launcherManager_->GetUpdateState() != launcher::UpdateState::CheckVersionOK)
    return;
  if (SceneObject* const tip = Find("Frame/TipClickToStart")) {
    if (auto* const label = tip->GetComponentInChildren<Label>(true)) label->SetEnabled(false);
    tip->SetActive(false);
  }
  launcherManager_->CheckUpdate();
}

// Asks the game channel for the address and opens it directly, whereas `GotoStore` leaves this to
// the manager. Without a channel or an address nothing happens.
void UILauncher::GoToAppStore() {
  const std::string url =
      launcher::AppData::gameChannel ? launcher::AppData::gameChannel->GetAppUpdateUrl() : std::string();
  if (!url.empty()) engine::Service<engine::Device>().OpenUrl(url);
}

void UILauncher::OnLog() {
  core::Messenger::Broadcast(MessengerEvents::OPEN_LOG_CONSOLE);
}

void UILauncher::SetSysNoticeContent() {
  auto* const notice = FindPart<Label>("SysNotice/SysNoticePanel/Content/ScrollView/Label");
  // The label keeps its text as long as the server's configuration isn't an object, for example
  // before it has been loaded.
  if (notice && launcher::Const::serverConfig.IsObject())
    notice->SetText(launcher::Const::serverConfig["announcement"].ToText());
}

// ---- Events of the launcher

void UILauncher::OnUpdateState(launcher::UpdateState state, std::string text) {
  // The state's name is also the key of its localized text.
  const std::string name = NameOf(state);
  Log::Info("----- OnUpdateState:{0}", name);
  Show("Launcher/Update", true);
  const std::string known = Localization::Exists(name) ? Localization::Get(name) : std::string();
  // A text sent with the event takes precedence over the localized one. If both are empty, the
  // label keeps what it showed before.
  if (const std::string& shown = text.empty() ? known : text; !shown.empty() && updateStateLabel_)
    updateStateLabel_->SetText(shown);

  const auto show = [](const auto& part, bool shown) {
    if (part) part->SetActive(shown);
  };
  // The player has to confirm the download only if it doesn't start automatically.
  show(btnAction_, state == launcher::UpdateState::Prepare && !launcher::Const::AutoDownloadUpdatezip);
  // Checking again is offered only for a failure that came without a text. If `CheckVersionFailed`
  // brings its own message, the message appears without this button.
  show(btnReCheck_, state == launcher::UpdateState::CheckVersionFailed && text.empty());
  show(btnQuit_, state == launcher::UpdateState::CheckSumFailed);
  show(btnGotoAppStore_,
       state == launcher::UpdateState::ForceUpdate || state == launcher::UpdateState::HasNewMainVersion);
  // Downloading and unpacking share one progress bar: `OnDownloadProgress` fills it in the first
  // case, `OnFrame` in the second.
  show(progressGo_,
       state == launcher::UpdateState::Downloading || state == launcher::UpdateState::UnzipUpdateZip);
  Show("Launcher/Update/State", state != launcher::UpdateState::CheckVersionOK);
}

void UILauncher::OnDownloadProgress(int64_t completed, int64_t total) {
  // A total of 0 would divide by zero below. Treating it as 1 of 1 shows a full bar instead.
  // Otherwise the bar gets the plain fraction: 512 of 2048 bytes gives 0.25.
  if (total == 0) completed = total = 1;
  const auto size = [](int64_t bytes) {
    return VTPackSystem::ResourceUtil::HumanReadableFilesize(static_cast<double>(bytes));
  };
  if (updateProgTotalNum_) updateProgTotalNum_->SetText(size(completed) + "/" + size(total));
  if (updateProgTotalProgSlider_)
    updateProgTotalProgSlider_->SetValue(static_cast<float>(completed) / static_cast<float>(total));
}

void UILauncher::OnFrame() {
  // Unpacking is polled in each frame from the updater's counters rather than reported by an
  // event. In other states the bar is left alone, so that this doesn't overwrite the download's
  // progress.
  if (!launcherManager_ || launcherManager_->GetUpdateState() != launcher::UpdateState::UnzipUpdateZip)
    return;
  const int64_t length = ResourceUpdaterHelper::updateZipFileLen;
  // The length serves as the divisor, so the bar waits until it is known. Only the bar moves here;
  // the label with the sizes keeps its last text.
  if (length == 0 || !updateProgTotalProgSlider_) return;
  updateProgTotalProgSlider_->SetValue(static_cast<float>(ResourceUpdaterHelper::extractProc) /
                                       static_cast<float>(length));
}

}  // namespace interface
