// Sets the fog of a scene until the scene ends.
#pragma once

#include "engine/Component.h"
#include "engine/scene/rendering/RenderSettings.h"

namespace battle {

class FogSetting final : public engine::Component {
 public:
  struct FogArgs {
    static void Describe(engine::TypeBuilder<FogArgs>& type);
    // `Store` reads the present render settings; `Restore` writes them back with linear fog.
    void Store();
    void Restore() const;
    engine::Color color;
    float start = 0;
    float end = 100;
    engine::RenderSettings::FogMode mode = engine::RenderSettings::FogMode::Linear;
  };

  static void Describe(engine::TypeBuilder<FogSetting>& type);

  FogArgs fog;
  // The current scene's fog; null for none.
  static const FogArgs* fogForShader() { return current ? &current->fog : nullptr; }

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  // Set by the scene that started last.
  static inline engine::Ref<FogSetting> current;
  FogArgs origin_;
};

}  // namespace battle
