// The root manager: decides how the game starts, takes over when the launcher is done, and starts the scripts
// once everything that they need is loaded. Later it only does what must follow the simulation in each frame.
#pragma once

#include <memory>

#include "engine/Component.h"
#include "engine/InterfaceParts.h"
#include "launcher/framework/Main.h"

namespace Vantorel {

class GameManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<GameManager>& type);
  static inline engine::Ref<GameManager> Instance;

  // Finds the scene's "GUI" and its cameras.
  void InitGui();
  // Resources and scripts are loaded.
  void OnResourceInited();
  void EnableGUIAudioListener(bool enabled);
  // Called when the phone's back key is pressed; none takes it away.
  void OnEscapeKeyPress(engine::ScriptFunction callback) { onEscapeKeyPressCB_ = std::move(callback); }
  // Whether the interface gets touches.
  void EnableUIEvent(bool value);
  // It gets none either while anybody keeps what this returns.
  std::shared_ptr<void> HoldUIEvents();
  // Hides the interface, but for what lies above everything.
  void EnableGUI(bool enabled);
  // Tells scripts which event of the scene has happened.
  void OnEventExecute(const std::string& handlerName);

  engine::Ref<engine::SceneObject> GUIObj;
  launcher::MainSettings mainSettings;
  bool enableEscapeKey = true;
  engine::Ref<engine::SceneObject> reporter;  // the log on the screen
  // Set by scripts for their debugging pages; debug builds call them for F8, the back-quote key and Q.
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
  void ApplyUIEvents();

  uint32_t uiAwaysShowLayer_ = 0;
  engine::ScriptFunction onEscapeKeyPressCB_;
  bool uiEventsEnabled_ = true;
  std::weak_ptr<void> uiEventsHeld_;
};

}  // namespace Vantorel
