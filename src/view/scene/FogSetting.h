// The fog of a scene, for as long as the scene lasts.
#pragma once

#include "engine/Component.h"
#include "engine/stage/rendering/RenderSettings.h"

namespace battle {

class FogSetting final : public engine::Component {
 public:
  struct FogArgs {
    static void Describe(engine::TypeBuilder<FogArgs>& type);
    // From what is drawn now, and back; then the fog is always linear.
    void Store();
    void Restore() const;
    engine::Color color;
    float start = 0;
    float end = 100;
    engine::RenderSettings::FogMode mode = engine::RenderSettings::FogMode::Linear;
  };

  static void Describe(engine::TypeBuilder<FogSetting>& type);

  FogArgs fog;
  // Of the current scene, or null.
  static const FogArgs* fogForShader() { return current ? &current->fog : nullptr; }

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  // The scene that began last has its way.
  static inline engine::Ref<FogSetting> current;
  FogArgs origin_;
};

}  // namespace battle
