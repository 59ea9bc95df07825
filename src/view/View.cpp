/*
 * Connects the battle to the screen. `Install` creates one object that holds the camera and the
 * looks, and points the battle's `current` pointers at them and at the effects manager;
 * `Uninstall` takes them back. What the battle asks of the camera goes through `BattleCamera::Do`
 * to the one `GameMainCamera`, and exceptions on that way are logged instead of reaching the
 * battle. The two updates of a frame use the same singletons directly, without that guard.
 */
#include "view/View.h"

#include "battle/fighters/ports/Battlefield.h"
#include "battle/fighters/ports/MainCamera.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/stage/rendering/RenderSettings.h"
#include "lockstep/states/CustomizedCamera.h"
#include "view/Safely.h"
#include "view/camera/CameraSettings.h"
#include "view/camera/GameMainCamera.h"
#include "view/effects/FXManager.h"
#include "view/looks/BattleLooks.h"

namespace battle {
namespace {

// What the scene's file says of its light, beside the objects.
void ApplyLight(const engine::SceneObject& room) {
  // Starts from the default colour, so that a room without an `ambientLight` of its own doesn't
  // keep the light of the room before.
  engine::Color light = engine::RenderSettings().ambientLight;
  const engine::Json settings = room.GetScene() ? room.GetScene()->GetSettings() : engine::Json();
  if (settings.IsObject() && settings.Members().Contains("ambientLight")) {
    // Reads the first three entries; the fourth part is fixed at 1. So [0.2, 0.3, 0.4] becomes
    // (0.2, 0.3, 0.4, 1).
    const auto part = [&](size_t i) { return settings["ambientLight"][i].ToFloat(); };
    light = {part(0), part(1), part(2), 1};
  }
  engine::Service<engine::RenderSettings>().ambientLight = light;
}

// What the battle asks of the main camera, from inside its ticks.
class BattleCamera final : public MainCamera, public CameraStage {
 public:
  void SetGameMainCamera(engine::SceneObject* room, engine::SceneObject* camera,
                         engine::Transform* target) override {
    auto* const found = camera ? camera->GetComponent<engine::Camera>() : nullptr;
    Do([&](GameMainCamera& main) {
      const auto* const settings = room ? room->GetComponentInChildren<CameraSettings>(true) : nullptr;
      // Needs both a camera and settings, while the light below needs only the room. The settings
      // go on the camera before the rig takes it over.
      if (found && settings) settings->Apply(*found);
      if (room) ApplyLight(*room);
      main.SetGameMainCamera(found, target);
    });
  }
  void SetFollowTarget(Player& player) override {
    Do([&](GameMainCamera& main) { main.SetFollowTarget(&player.GetTransform()); });
  }
  void ResetToInitPosition() override {
    Do([](GameMainCamera& main) { main.ResetToInitPosition(); });
  }
  void StartFreeMove(const engine::Transform& target, float moveToTime, bool keepOffset) override {
    Do([&](GameMainCamera& main) { main.StartFreeMove(&target, moveToTime, keepOffset); });
  }
  void StopFreeMove(float moveBackTime) override {
    Do([&](GameMainCamera& main) { main.StopFreeMove(moveBackTime); });
  }
  void StartCustomState(const CameraStateData& state) override {
    Do([&](GameMainCamera& main) {
      // A rig without a positioner ignores the request. `StopCustomState` and `Shake` skip a
      // missing part in the same way.
      if (main.positioner()) main.positioner()->StartCustomState(state);
    });
  }
  void StopCustomState() override {
    Do([](GameMainCamera& main) {
      if (main.positioner()) main.positioner()->StopCustomState();
    });
  }
  void Shake(CameraShakeIntensity intensity) override {
    Do([&](GameMainCamera& main) {
      if (main.shaker()) main.shaker()->Shake(intensity);
    });
  }
  // The rig never turns by itself.
  void DoRunRot(float) override {}
  bool DoRunRotOppo(const engine::Transform&, const engine::Transform&, bool) override { return false; }

  void EnableMainCamera(bool enabled) override {
    Do([&](GameMainCamera& main) { main.SetEnabled(enabled); });
  }
  void EnableGUI(bool enabled) override {
    if (View::EnableGUI) Safely("Interface", [&] { View::EnableGUI(enabled); });
  }
  void RecoverFrom(engine::Vector3 position, engine::Quaternion rotation,
                   std::function<void()> completed) override {
    Do([&](GameMainCamera& main) { main.RecoverFrom(position, rotation, std::move(completed)); });
  }

 private:
  template <class F>
  static void Do(F&& call) {
    // `instance()` is called inside the guarded lambda, so that its own exceptions are logged too.
    // An exception skips the rest of the request.
    Safely("Main camera", [&] { call(GameMainCamera::instance()); });
  }
};

struct Installed {
  BattleCamera camera;
  BattleLooks looks;
};
std::unique_ptr<Installed> installed;

}  // namespace

void View::Install() {
  installed = std::make_unique<Installed>();
  MainCamera::current = &installed->camera;
  CameraStage::current = &installed->camera;
  CharacterView::current = &installed->looks;
  EffectPlayer::current = &FXManager::instance();
  GameMainCamera::instance();
}

void View::Uninstall() {
  // Clears the pointers first, so that none of them is left pointing to an object that the lines
  // below destroy.
  MainCamera::current = nullptr;
  CameraStage::current = nullptr;
  CharacterView::current = nullptr;
  EffectPlayer::current = nullptr;
  GameMainCamera::Release();
  FXManager::Release();
  installed.reset();
}

void View::UpdateEffects() {
  FXManager::instance().UpdateEffects();
}

void View::UpdateCamera(bool testScene) {
  GameMainCamera& camera = GameMainCamera::instance();
  if (testScene) {
    // Takes the engine's main camera only while the rig has none. The player is set again in each
    // frame, before `UpdateLate` runs.
    if (!camera.camera()) camera.SetGameMainCamera(engine::Camera::GetMain(), nullptr);
    camera.SetFollowTarget(Battlefield::Get().GetSelfPlayer());
  }
  camera.UpdateLate();
}

}  // namespace battle
