// The launcher's screen: it shows the launcher's state and the progress of the update, and has buttons for
// the player. It finds its parts by path; scene files decide how they look.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/input/ProgressBar.h"
#include "launcher/LauncherManager.h"

namespace interface {

class UILauncher final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UILauncher>& type);
  // Shows the built-in screen `name` in the interface; null if there is none.
  static engine::SceneObject* Load(const std::string& name);

  // Shows the reason why the game can't start, and a button to quit. Returns false if the program has no
  // screen for this.
  static bool ShowStartError(const std::string& message);

  void Init();
  // Buttons of the screen call these functions by name.
  void OnTipClickToStart();
  void OnBtnAction();
  void GoToAppStore();
  void OnLog();
  void SetSysNoticeContent();
  void OnBtnSysNotice() { Show("SysNotice/SysNoticePanel", true); }
  void OnBtnSysNoticeClose() { Show("SysNotice/SysNoticePanel", false); }

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  static engine::SceneObject& Place(const engine::SceneObject& screen);
  using ObjectRef = engine::Ref<engine::SceneObject>;
  // Finds a part of the screen by its path; null if there is none.
  engine::SceneObject* Find(const char* path) const;
  template <class T>
  T* FindPart(const char* path) const {
    const engine::SceneObject* const object = Find(path);
    return object ? object->GetComponent<T>() : nullptr;
  }
  void Show(const char* path, bool shown) const;
  void OnClick(const ObjectRef& button, void (UILauncher::*action)());
  void ReCheck();
  void GotoStore();
  void Quit();
  void OnUpdateState(launcher::UpdateState state, std::string text);
  void OnDownloadProgress(int64_t completed, int64_t total);

  ObjectRef btnAction_, btnQuit_, btnReCheck_, btnGotoAppStore_, progressGo_;
  engine::Ref<engine::ui::Label> updateProgTotalNum_, updateStateLabel_;
  engine::Ref<engine::ui::ProgressBar> updateProgTotalProgSlider_;
  engine::Ref<launcher::LauncherManager> launcherManager_;
  static inline engine::Ref<UILauncher> shown_;
};

}  // namespace interface
