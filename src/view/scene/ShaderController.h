// Changes the look of a whole scene gradually: colours of scenery, water, plants and ground, a second sky,
// and fog. Also darkens the characters behind a window of the interface. The static functions set the wanted
// look. The controller in the scene changes the shaders' values step by step.
#pragma once

#include "view/scene/FogSetting.h"

namespace battle {

class ShaderController final : public engine::Component {
 public:
  enum class ColorMode : int32_t { Normal, All, Scene, Water, Plant, Ground };
  enum class SkyBoxMode : int32_t { Normal, Dusky };
  enum class FgMode : int32_t { Normal, Dusky };

  static void Describe(engine::TypeBuilder<ShaderController>& type);

  static void SetColor(ColorMode mode);
  static void SetSkyBox(SkyBoxMode mode);
  // `Normal` returns to the fog that the scene has set.
  static void SetFog(FgMode mode);
  static void SetLowerBright(bool lower) { isCharactBrightnessLower = lower; }
  static bool IsLowerBright() { return isCharactBrightnessLower; }
  static void FogStoreSetting() { fogStore.Store(); }
  static void FogResetSetting();

  float fogSmoothTime = 1.5f;  // seconds for a change of the fog
  float lowerBrightPower = 0.6f;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  // A value that changes gradually to another one.
  template <class Value>
  struct Blending {
    std::string shaderValueName;  // name of the value in all shaders
    Value curCol{};
    Value srcCol = curCol;
    Value destCol = curCol;
    double startTime = 0;
    float curTime = 0;  // seconds from `startTime` to the latest change of `curCol`

    void Begin(Value value) { curCol = srcCol = destCol = value; }
    // Moves the value towards `wanted`, which it reaches after `seconds`. Returns whether it has changed now.
    bool Advance(Value wanted, float seconds);
  };
  using GlobalColorSetting = Blending<engine::Color>;

  bool FindShaders() const;
  void TakeFog();
  void Brighten();
  void BlendColors(float seconds);
  // Returns whether a change that takes this long is visible. If not, logs `complaint`, but only once.
  bool IsLongEnough(float seconds, const char* complaint);
  // Sets all values to their defaults at once.
  void Reset();

  static inline bool isCharactBrightnessLower = false;
  static inline engine::Color sceneDestColor, waterDestColor, plantDestColor, groundDestColor;
  static inline float destRateSkyBoxSwitched = 0;
  static inline engine::Color fogDestColor;
  static inline FogSetting::FogArgs fogStore;

  bool isInit_ = false;
  float brightPowerForColorMask_ = 1;
  GlobalColorSetting sceneColorSetting_{"_SceneColor"};
  GlobalColorSetting waterColorSetting_{"_WaterColor"};
  GlobalColorSetting plantColorSetting_{"_PlanteColor"};
  GlobalColorSetting groundColorSetting_{"_GroundColor"};
  Blending<float> sky_{"_SkyBoxRate"};
  Blending<engine::Color> fog_;
  bool hasFog_ = false;
  std::vector<const char*> complaints_;
};

}  // namespace battle
