// The root manager. It starts the launcher, loads the game when the launcher is done, and starts the scripts
// when all resources are loaded. Afterwards it runs the frame updates that must follow the simulation.
#pragma once

#include "core/HeldSwitch.h"
#include "engine/Component.h"
#include "engine/InterfaceParts.h"
#include "launcher/framework/Main.h"

namespace Vantorel {

class GameManager final : public engine::Component {
 public:
  GameManager();
  static void Describe(engine::TypeBuilder<GameManager>& type);
  static inline engine::Ref<GameManager> Instance;

  // Finds the scene's "GUI" and its cameras.
  void InitGui();
  // Called when resources and scripts are loaded.
  void OnResourceInited();
  void EnableGUIAudioListener(bool enabled);
  // Sets the callback for the phone's back key; null removes it.
  void OnEscapeKeyPress(engine::ScriptFunction callback) { onEscapeKeyPressCB_ = std::move(callback); }
  // Sets whether the user interface receives touches.
  void EnableUIEvent(bool value);
  // Disables touches on the user interface until all copies of the result are released.
  std::shared_ptr<void> HoldUIEvents() { return uiEvents_.Hold(); }
  // Shows or hides the user interface, except for the layer "UITop".
  void EnableGUI(bool enabled);
  // Hides the user interface until all copies of the result are released.
  std::shared_ptr<void> HoldGUI() { return gui_.Hold(); }
  // Broadcasts the message ON_EVENT_EXECUTE with the name of a scene event handler. Does nothing without a
  // battle.
  void OnEventExecute(const std::string& handlerName);

  engine::Ref<engine::SceneObject> GUIObj;
  launcher::MainSettings mainSettings;
  bool enableEscapeKey = true;
  engine::Ref<engine::SceneObject> reporter;  // the on-screen log
  // Debug pages that scripts provide; debug builds open them with F8, the back-quote key and Q.
  engine::Delegate<void()> showGMOrder;
  engine::Delegate<void()> showDamageWindow;
  engine::Delegate<void()> resetDamage;

  void OnCreated() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnQuit() override;
  void OnDestroyed() override;

 private:
  void LoadGame();
  void PollDebugKeys() const;
  void StartScripts();
  void OnLogout();
  template <class F>
  void ForEachCamera(F&& call) const;

  uint32_t uiAwaysShowLayer_ = 0;
  engine::ScriptFunction onEscapeKeyPressCB_;
  // Objects of the cameras below "GUI" when InitGui was called. Pages opened later switch their own cameras
  // on and off.
  std::vector<engine::Ref<engine::SceneObject>> uiCameras_;
  core::HeldSwitch uiEvents_;
  core::HeldSwitch gui_;
};

}  // namespace Vantorel
