/*
 * Requests for colours, sky and fog just store targets in statics that all instances share.
 * OnFrame compares them with the controller's own blends and writes a shared shader value or the
 * fog colour only when a blend has moved. The scene's fog reaches the blend through TakeFog, which
 * must run before the fog is advanced. Enabling and disabling both write the defaults, because the
 * shared values outlive the component. None of this happens unless OnCreated has found every
 * shader in the list.
 */
#include "view/scene/ShaderController.h"

#include <algorithm>

#include "battle/data/GameGlobalSettings.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "view/ScenePath.h"

namespace battle {
namespace {

using engine::Color;

constexpr float kShortestBlend = 0.1f;  // seconds; a blend must take longer to be visible
// A blend of 2 seconds therefore writes its value at most about every 2 / 40 = 0.05 seconds,
// however high the frame rate is.
constexpr float kChangeTimes = 40;      // number of steps in which a value changes to another one
constexpr const char* kBrightness = "_BrightForColorMask";
constexpr const char* kShaderNames[] = {
    "Custom/QJ/MoblieDiffuseScene",    "GlowTool/RenderType",
    "Custom/Character/CharacterGearX", "GlowShader/CharacterGearX",
    "Custom/Character/CharacterFace",  "GlowShader/WeaponWithFlow",
    "Custom/Character/WeaponWithFlow",
};

const GameGlobalSettings::ShaderControllerOptions& GetLookOptions() {
  return GameGlobalSettings::GetPart(&GameGlobalSettings::shaderControllerOptions);
}

void SetGlobal(const std::string& name, float value) {
  engine::Service<engine::RenderSettings>().globals.Set(name, value);
}
void SetGlobal(const std::string& name, Color value) {
  engine::Service<engine::RenderSettings>().globals.Set(name, value.AsVector());
}

}  // namespace

void ShaderController::Describe(engine::TypeBuilder<ShaderController>& type) {
  using C = ShaderController;
  type.Base<Component>().Fields<&C::fogSmoothTime, &C::lowerBrightPower>();
  type.StaticMethods<&C::SetColor, &C::SetSkyBox, &C::SetFog, &C::SetLowerBright, &C::FogStoreSetting,
                     &C::FogResetSetting>();
}

// ---- Requests

void ShaderController::SetColor(ColorMode mode) {
  const auto& options = GetLookOptions();
  const bool all = mode == ColorMode::All;
  // Normal clears all four targets. The mode of a single layer leaves the other three alone, so
  // Water followed by Plant keeps both colours.
  if (mode == ColorMode::Normal) sceneDestColor = waterDestColor = plantDestColor = groundDestColor = {};
  if (all || mode == ColorMode::Scene) sceneDestColor = options.sceneColor;
  if (all || mode == ColorMode::Water) waterDestColor = options.waterColor;
  if (all || mode == ColorMode::Plant) plantDestColor = options.plantColor;
  if (all || mode == ColorMode::Ground) groundDestColor = options.groundColor;
}

void ShaderController::SetSkyBox(SkyBoxMode mode) {
  const auto& options = GetLookOptions();
  if (mode == SkyBoxMode::Normal) destRateSkyBoxSwitched = options.skyBoxSrcRate;
  if (mode == SkyBoxMode::Dusky) destRateSkyBoxSwitched = options.skyBoxDestRate;
}

void ShaderController::SetFog(FgMode mode) {
  // The stored colour comes from the scene's fog, see TakeFog. Only the target changes here;
  // OnFrame does the blending.
  if (mode == FgMode::Normal) fogDestColor = fogStore.color;
  if (mode == FgMode::Dusky) fogDestColor = GetLookOptions().FogColor;
}

void ShaderController::FogResetSetting() {
  fogStore.Restore();
  // `Restore` makes the fog linear.
  engine::Service<engine::RenderSettings>().fogMode = fogStore.mode;
}

// ---- Blending

template <class Value>
bool ShaderController::Blending<Value>::Advance(Value wanted, float seconds) {
  const double now = engine::Service<engine::World>().GetTime().now;
  // A new target restarts the blend from the value reached so far, so a request in the middle of a
  // change causes no jump.
  if (destCol != wanted) {
    destCol = wanted;
    srcCol = curCol;
    startTime = now;
    curTime = 0;
  }
  if (curCol == destCol) return false;
  const auto passed = static_cast<float>(now - startTime);
  // Skips steps that are too small, but not the last one. With 2 seconds, a call after 0.03
  // seconds changes nothing, one after 0.06 does, and the next change comes from about 0.11 on.
  if (passed < seconds && passed - curTime < seconds / kChangeTimes) return false;
  curTime = passed;
  // At the end the target is assigned instead of interpolated, so that the comparison above finds
  // both equal and the blend stops.
  curCol = passed < seconds ? engine::Lerp(srcCol, destCol, passed / seconds) : destCol;
  return true;
}

void ShaderController::OnCreated() {
  isInit_ = FindShaders();
}

bool ShaderController::FindShaders() const {
  // The search goes on after a miss, so that the log names each missing shader.
  bool all = true;
  for (const char* const name : kShaderNames) {
    if (engine::Shader::Find(name)) continue;
    engine::Log::Error("[{0}] can't find the shader of [{1}]", GetSceneObject().GetName(), name);
    all = false;
  }
  return all;
}

void ShaderController::OnEnabled() {
  Reset();
}

// Resets the values that all shaders share, so that the next scene starts with its own look.
void ShaderController::OnDisabled() {
  Reset();
  // Reset leaves these targets alone. If they stayed, the next controller would blend towards the
  // old look from its first frame. The fog's target needs no clearing, since TakeFog sets it when
  // it first meets a fog.
  sceneDestColor = waterDestColor = plantDestColor = groundDestColor = {};
  destRateSkyBoxSwitched = 0;
}

void ShaderController::Reset() {
  if (!isInit_) return;
  isCharactBrightnessLower = false;
  SetGlobal(kBrightness, brightPowerForColorMask_ = 1);
  for (auto* const layer :
       {&sceneColorSetting_, &waterColorSetting_, &plantColorSetting_, &groundColorSetting_}) {
    // Start, current value and target become equal, so no blend is running. A static target that
    // still differs starts one in the next frame.
    layer->Begin({});
    SetGlobal(layer->shaderValueName, layer->curCol);
  }
  sky_.Begin(0);
  SetGlobal(sky_.shaderValueName, sky_.curCol);
  if (const auto* const fog = FogSetting::fogForShader())
    engine::Service<engine::RenderSettings>().fogColor = fog->color;
  hasFog_ = false;
}

void ShaderController::OnFrame() {
  if (!isInit_) return;
  const auto& options = GetLookOptions();
  TakeFog();
  Brighten();
  // Each time is checked separately, so one that is too short stops just its own blend.
  if (IsLongEnough(options.skyBoxSmoothTime, "{0}'s SkyBoxSmoothTime is too small") &&
      sky_.Advance(destRateSkyBoxSwitched, options.skyBoxSmoothTime))
    SetGlobal(sky_.shaderValueName, sky_.curCol);
  if (hasFog_ && IsLongEnough(fogSmoothTime, "{0}'s FogSmoothTime is too small") &&
      fog_.Advance(fogDestColor, fogSmoothTime))
    engine::Service<engine::RenderSettings>().fogColor = fog_.curCol;
  if (IsLongEnough(options.colorSmoothTime, "{0}'s ColorSmoothTime is too small"))
    BlendColors(options.colorSmoothTime);
}

// Takes over the fog of the scene when it is first known, and whenever its colour changes.
void ShaderController::TakeFog() {
  const FogSetting::FogArgs* const fog = FogSetting::fogForShader();
  // A new colour in the scene's fog replaces the stored colour, the target and the running blend
  // at once. This also cancels an earlier request for Dusky.
  if (fog && (!hasFog_ || fog->color != fogStore.color)) {
    fogStore = *fog;
    fogDestColor = fog->color;
    fog_.Begin(fog->color);
  }
  hasFog_ = fog != nullptr;
}

void ShaderController::Brighten() {
  const float power = isCharactBrightnessLower ? lowerBrightPower : 1;
  // The brightness jumps without a blend. The member remembers the value written last, so the
  // shared one is set only on a change.
  if (power != brightPowerForColorMask_) SetGlobal(kBrightness, brightPowerForColorMask_ = power);
}

void ShaderController::BlendColors(float seconds) {
  const auto blend = [seconds](GlobalColorSetting& layer, Color wanted) {
    if (layer.Advance(wanted, seconds)) SetGlobal(layer.shaderValueName, layer.curCol);
  };
  blend(sceneColorSetting_, sceneDestColor);
  blend(waterColorSetting_, waterDestColor);
  blend(plantColorSetting_, plantDestColor);
  blend(groundColorSetting_, groundDestColor);
}

bool ShaderController::IsLongEnough(float seconds, const char* complaint) {
  if (seconds >= kShortestBlend) return true;
  // This compares addresses, not texts. It works because each caller passes the same literal in
  // every frame.
  if (std::ranges::find(complaints_, complaint) == complaints_.end()) {
    complaints_.push_back(complaint);
    engine::Log::Error(complaint, GetScenePath(GetSceneObject()));
  }
  return false;
}

}  // namespace battle
