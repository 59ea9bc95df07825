#include "interface/launcher/UILauncher.h"

#include "core/Messenger.h"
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

using engine::Log;
using engine::SceneObject;
using engine::ui::Label;
using engine::ui::Localization;
using VTPackSystem::ResourceUpdaterHelper;

void UILauncher::Describe(engine::TypeBuilder<UILauncher>& type) {
  using Self = UILauncher;
  type.Name("UILauncher").Base<Component>().Method("Init", &Self::Init);
  type.Method("OnTipClickToStart", &Self::OnTipClickToStart).Method("OnBtnAction", &Self::OnBtnAction);
  type.Method("GoToAppStore", &Self::GoToAppStore).Method("OnLog", &Self::OnLog);
  type.Method("SetSysNoticeContent", &Self::SetSysNoticeContent);
  type.Method("OnBtnSysNotice", &Self::OnBtnSysNotice);
  type.Method("OnBtnSysNoticeClose", &Self::OnBtnSysNoticeClose);
}

SceneObject* UILauncher::Load(const std::string& name) {
  const auto* const screen = launcher::BuiltIn::Find<SceneObject>(name);
  if (!screen) return nullptr;
  SceneObject* const interface = engine::World::Get().Find("GUI");
  SceneObject& shown = engine::Instantiate(*screen, interface ? &interface->GetTransform() : nullptr);
  shown.AddComponent<UILauncher>().Init();
  return &shown;
}

// --- Its parts ---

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
  btnAction = Find("Launcher/Update/BtnAction");
  btnQuit = Find("Launcher/Update/BtnQuit");
  btnReCheck = Find("Launcher/Update/BtnReCheck");
  btnGotoAppStore = Find("Launcher/Update/BtnAppStore");
  progressGo = Find("Launcher/Update/Progress");
  updateProgTotalNum = FindPart<Label>("Launcher/Update/Progress/Total/Progress/Num");
  updateProgTotalProgSlider = FindPart<engine::ui::ProgressBar>("Launcher/Update/Progress/Total/Progress");
  updateStateLabel = FindPart<Label>("Launcher/Update/State");

  if (updateProgTotalNum) updateProgTotalNum->SetText("...");
  for (const ObjectRef& hidden : {progressGo, btnAction, btnQuit, btnReCheck, btnGotoAppStore}) {
    if (hidden) hidden->SetActive(false);
  }
  if (auto* const label = FindPart<Label>("Launcher/Update/BtnAction/Label"))
    label->SetText(Localization::Get("ButtonConfirm"));
  if (updateStateLabel) updateStateLabel->SetText("...");
  if (updateProgTotalProgSlider) updateProgTotalProgSlider->SetValue(0);

  OnClick(btnAction, &UILauncher::OnBtnAction);
  OnClick(btnReCheck, &UILauncher::ReCheck);
  OnClick(btnGotoAppStore, &UILauncher::GotoStore);
  OnClick(btnQuit, &UILauncher::Quit);
}

void UILauncher::Init() {
  launcherManager = ScriptFramework::Facade::GetManager<LauncherManager>("LauncherManager");
  if (!launcherManager) return Log::Error("The launcher's screen finds no launcher");
  Listen(launcherManager->onUpdateState, &UILauncher::OnUpdateState);
  Listen(VTPackSystem::ResourceUpdater::Instance().onDownloadProgress, &UILauncher::OnDownloadProgress);
}

void UILauncher::OnStarted() {
  if (launcherManager) launcherManager->FetchServerConfig();
}

// --- What the player does ---

void UILauncher::OnBtnAction() {
  if (launcherManager) launcherManager->StartUpdate();
}

void UILauncher::ReCheck() {
  if (!launcherManager) return;
  launcherManager->SetUpdateState(UpdateState::CheckVersion);
  launcherManager->FetchServerConfig();
}

void UILauncher::GotoStore() {
  if (launcherManager) launcherManager->GotoAppStore();
}

void UILauncher::Quit() {
  engine::Service<engine::Application>().Quit();
}

void UILauncher::OnTipClickToStart() {
  if (!launcherManager || launcherManager->GetUpdateState() != UpdateState::CheckVersionOK) return;
  if (SceneObject* const tip = Find("Frame/TipClickToStart")) {
    if (auto* const label = tip->GetComponentInChildren<Label>(true)) label->SetEnabled(false);
    tip->SetActive(false);
  }
  launcherManager->CheckUpdate();
}

void UILauncher::GoToAppStore() {
  const std::string url = AppData::gameChannel ? AppData::gameChannel->GetAppUpdateUrl() : std::string();
  if (!url.empty()) engine::Service<engine::Device>().OpenUrl(url);
}

void UILauncher::OnLog() {
  core::Messenger::Broadcast("OpenLogConsole");
}

void UILauncher::SetSysNoticeContent() {
  auto* const notice = FindPart<Label>("SysNotice/SysNoticePanel/Content/ScrollView/Label");
  if (notice && Const::serverConfig.IsObject()) notice->SetText(Const::serverConfig["announcement"].ToText());
}

// --- What the launcher does ---

void UILauncher::OnUpdateState(UpdateState state, std::string text) {
  const std::string name = NameOf(state);
  Log::Info("----- OnUpdateState:{0}", name);
  Show("Launcher/Update", true);
  const std::string known = Localization::Exists(name) ? Localization::Get(name) : std::string();
  if (const std::string& shown = text.empty() ? known : text; !shown.empty() && updateStateLabel)
    updateStateLabel->SetText(shown);

  const auto show = [](const auto& part, bool shown) {
    if (part) part->SetActive(shown);
  };
  show(btnAction, state == UpdateState::Prepare && !Const::AutoDownloadUpdatezip);
  show(btnReCheck, state == UpdateState::CheckVersionFailed && text.empty());
  show(btnQuit, state == UpdateState::CheckSumFailed);
  show(btnGotoAppStore, state == UpdateState::ForceUpdate || state == UpdateState::HasNewMainVersion);
  show(progressGo, state == UpdateState::Downloading || state == UpdateState::UnzipUpdateZip);
  Show("Launcher/Update/State", state != UpdateState::CheckVersionOK);
}

void UILauncher::OnDownloadProgress(int64_t completed, int64_t total) {
  if (total == 0) completed = total = 1;
  const auto size = [](int64_t bytes) {
    return VTPackSystem::ResourceUtil::HumanReadableFilesize(static_cast<double>(bytes));
  };
  if (updateProgTotalNum) updateProgTotalNum->SetText(size(completed) + "/" + size(total));
  if (updateProgTotalProgSlider)
    updateProgTotalProgSlider->SetValue(static_cast<float>(completed) / static_cast<float>(total));
}

void UILauncher::OnFrame() {
  if (!launcherManager || launcherManager->GetUpdateState() != UpdateState::UnzipUpdateZip) return;
  const int64_t length = ResourceUpdaterHelper::updateZipFileLen;
  if (length == 0 || !updateProgTotalProgSlider) return;
  updateProgTotalProgSlider->SetValue(static_cast<float>(ResourceUpdaterHelper::extractProc) /
                                      static_cast<float>(length));
}
