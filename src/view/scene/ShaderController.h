// The light of a whole scene as all shaders share it: the colours of scenery, water, plants and ground, a
// second sky, fog, and darker characters behind a window of the interface. Whoever wants a change says where
// it shall lead; the controller of the scene gets there over a while.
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
  // `Normal` is the fog of the scene's own setting.
  static void SetFog(FgMode mode);
  static void SetLowerBright(bool lower) { isCharactBrightnessLower = lower; }
  static bool IsLowerBright() { return isCharactBrightnessLower; }
  // The fog that is drawn now, and back.
  static void FogStoreSetting() { fogStore.Store(); }
  static void FogResetSetting() { fogStore.Restore(); }

  float fogSmoothTime = 1.5f;  // seconds
  float lowerBrightPower = 0.6f;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  // A value on its way to another one.
  template <class Value>
  struct Blending {
    std::string shaderValueName;  // of the property that all shaders share
    Value curCol{};
    Value srcCol = curCol;
    Value destCol = curCol;
    double startTime = 0;
    float curTime = 0;  // into the blend, when it was last written

    void Begin(Value value) { curCol = srcCol = destCol = value; }
    // Whether the value is another one now.
    bool Advance(Value wanted, float seconds);
  };
  using GlobalColorSetting = Blending<engine::Color>;

  bool FindShaders() const;
  void TakeFog();
  void Brighten();
  void BlendColors(float seconds);
  // Too short a time to see it is a mistake, and told once.
  bool IsLongEnough(float seconds, const char* complaint);
  // As if nobody had ever asked for anything.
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
