/*
 * Connects the battle to what the player sees. `Install` creates the camera adapter, the looks and
 * the move marker and publishes them through static `current` pointers, by which battle code
 * reaches them without knowing these classes. From then on, camera requests pass through
 * `BattleCamera` to the shared `GameMainCamera`, while `UpdateEffects` and `UpdateCamera` advance
 * the view and do nothing unless installed. `Uninstall` withdraws the pointers before it destroys
 * the objects behind them.
 */
#include "view/BattleView.h"

#include <set>

#include "battle/combat/AttackStateEx.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/fighters/ports/MainCamera.h"
#include "engine/Guard.h"
#include "engine/Instantiate.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/rendering/Graphics.h"
#include "launcher/GameManager.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/states/CustomizedCamera.h"
#include "view/aim/DrawMeshManager.h"
#include "view/camera/CameraSettings.h"
#include "view/camera/GameMainCamera.h"
#include "view/effects/FXManager.h"
#include "view/looks/BattleLooks.h"
#include "view/looks/CameraOcclusionHandler.h"
#include "view/looks/MoveMarker.h"
#include "view/scene/SceneSettings.h"

namespace battle {
namespace {

// Applies the settings in the file of the camera's scene. Scenes without a battle room may have them, too. A
// value that can't be read keeps its default.
void ApplySettings(engine::Camera* camera) {
  // Without a camera or a scene, the ambient light stays as it is.
  const engine::Scene* const scene = camera ? camera->GetSceneObject().GetScene() : nullptr;
  if (!scene) return;
  SceneSettings settings;
  // If the scene has no settings object, the defaults in `settings` are still applied below, so
  // the light of the previous scene doesn't carry over.
  const engine::Json& written = scene->GetSettings();
  engine::Guard("Scene settings", [&] {
    if (written.IsObject())
      Lockstep::Util::JsonUtil::Read(&settings, engine::TypeOf<SceneSettings>(), written.Write());
  });
  const engine::Vector3 light = settings.ambientLight;
  engine::Service<engine::RenderSettings>().ambientLight = {light.x, light.y, light.z, 1};
}

// Gives the battle access to the main camera. Called inside ticks, so errors are only logged.
class BattleCamera final : public MainCamera, public CameraStage {
 public:
  void SetGameMainCamera(engine::SceneObject* room, engine::SceneObject* camera,
                         engine::Transform* target) override {
    auto* const found = camera ? camera->GetComponent<engine::Camera>() : nullptr;
    Do([&](GameMainCamera& main) {
      // A room may contain several configurations, each with settings. Only the one that is played is active,
      // so this finds its settings.
      const auto* const settings = room ? room->GetComponentInChildren<CameraSettings>() : nullptr;
      // Done before `main` takes over the camera, so that it gets it with these settings in place.
      if (found && settings) settings->Apply(*found);
      main.SetGameMainCamera(found, target);
    });
  }
  void SetFollowTarget(Player& player) override {
    Do([&](GameMainCamera& main) { main.SetFollowTarget(&player.GetTransform()); });
  }
  engine::Transform* GetCamera() const override {
    // Doesn't use `Do`, which returns nothing. The result is null while no main camera is set.
    const engine::Camera* const camera = GameMainCamera::Instance->camera();
    return camera ? &camera->GetTransform() : nullptr;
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
      // Without a positioner the request is dropped, not stored for later.
      if (main.positioner()) main.positioner()->StartCustomState(state);
    });
  }
  void StopCustomState() override {
    Do([](GameMainCamera& main) {
      if (main.positioner()) main.positioner()->StopCustomState();
    });
  }
  void Shake(CameraShakeIntensity intensity) override {
    // Otherwise the shakes of many ticks that are run in quick succession would pile up.
    if (LockstepManager::IsCatchingUp()) return;
    Do([&](GameMainCamera& main) {
      if (main.shaker()) main.shaker()->Shake(intensity);
    });
  }
  // These do nothing: this camera never turns by itself.
  void DoRunRot(float) override {}
  bool DoRunRotOppo(const engine::Transform&, const engine::Transform&, bool) override { return false; }

  std::shared_ptr<void> HoldMainCamera() override { return GameMainCamera::Instance->HoldOff(); }
  std::shared_ptr<void> HoldGUI() override {
    // Without a game manager the result is null, so callers must accept an empty handle.
    const auto& game = Vantorel::GameManager::Instance;
    return game ? game->HoldGUI() : nullptr;
  }
  void RecoverFrom(engine::Vector3 position, engine::Quaternion rotation,
                   std::function<void()> completed) override {
    // `completed` can be moved although it is captured by reference, because `Do` runs the lambda
    // before it returns.
    Do([&](GameMainCamera& main) { main.RecoverFrom(position, rotation, std::move(completed)); });
  }

 private:
  template <class F>
  static void Do(F&& call) {
    // The instance is accessed inside the guard, so that an error there is caught as well.
    engine::Guard("Main camera", [&] { call(*GameMainCamera::Instance); });
  }
};

// Lists the materials that are first needed during the battle, so that they can be prepared: those of objects
// that hide the followed player, and those of skills' target areas.
void CollectLooks(std::vector<engine::Graphics::Look>& looks) {
  for (const auto* const handler :
       engine::Service<engine::World>().FindComponents<CameraOcclusionHandler>(true))
    looks.push_back({engine::Shader::Find(handler->shader), 0, false});
  // Many skills may share a material; the set makes sure that each name is looked up once.
  std::set<std::string> names;
  for (const engine::Transform* const root : engine::GetBlanks()) {
    // `true` includes inactive objects, which the search for `CameraSettings` above leaves out.
    for (const auto* const state : root->GetSceneObject().GetComponentsInChildren<AttackStateEx>(true)) {
      names.insert(state->sectorInfo.materialName);
      names.insert(state->lineInfo.materialName);
      names.insert(state->parabolaInfo.materialName);
      for (const LineInfo& line : state->lineInfos) names.insert(line.materialName);
    }
  }
  names.erase("");
  for (const std::string& name : names) {
    // Names without a material are skipped. Two materials with the same shader still give two
    // entries.
    const engine::Material* const found = DrawMeshManager::FindMaterial(name);
    if (found) looks.push_back({found->GetShader(), 0, false});
  }
}

// Owns the objects that the `current` pointers refer to, so that they are created and destroyed
// together.
struct Installed {
  BattleCamera camera;
  BattleLooks looks;
  MoveMarker moveMarker;
};
// Null means not installed; the update functions test this.
std::unique_ptr<Installed> installed;

}  // namespace

void BattleView::Install() {
  installed = std::make_unique<Installed>();
  // One object serves both interfaces, so this pointer and the next lead to the same camera.
  MainCamera::current = &installed->camera;
  CameraStage::current = &installed->camera;
  CharacterView::current = &installed->looks;
  // Not part of `Installed`: the effects manager is a shared instance, which `Uninstall` releases
  // separately.
  EffectPlayer::current = &*FXManager::Instance;
  GameMainCamera::Instance->onGameMainCameraChanged.Add(&ApplySettings);
  engine::Graphics::onPrepare.Add(&CollectLooks);
}

void BattleView::Uninstall() {
  // `onPrepare` is static and outlasts this view, so the function must be removed by hand.
  // `ApplySettings` was added to the camera instance, which is released below.
  engine::Graphics::onPrepare.Remove(&CollectLooks);
  MainCamera::current = nullptr;
  CameraStage::current = nullptr;
  CharacterView::current = nullptr;
  EffectPlayer::current = nullptr;
  GameMainCamera::Instance.Release();
  FXManager::Instance.Release();
  installed.reset();
}

void BattleView::UpdateEffects() {
  if (!installed) return;
  // Has its own guard, so that an error in the marker doesn't keep the effects from being updated.
  engine::Guard("Move marker", [] { installed->moveMarker.Update(); });
  FXManager::Instance->UpdateEffects();
}

void BattleView::UpdateCamera(bool testScene) {
  if (!installed) return;
  GameMainCamera& camera = *GameMainCamera::Instance;
  if (testScene) {
    // Only while no camera is set, so later calls keep the one found. The target is null here
    // because the next line sets the player to follow, on each call.
    if (!camera.camera()) camera.SetGameMainCamera(engine::Camera::GetMain(), nullptr);
    camera.SetFollowTarget(Battlefield::current->GetSelfPlayer());
  }
  // Comes last, so that a target set above already counts in this update.
  camera.UpdateLate();
}

}  // namespace battle
