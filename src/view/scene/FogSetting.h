// Sets the fog of a scene until the scene ends.
#pragma once

#include "engine/Component.h"
#include "engine/scene/rendering/RenderSettings.h"

namespace battle {

class FogSetting final : public engine::Component {
 public:
  struct FogArgs {
    static void Describe(engine::TypeBuilder<FogArgs>& type);
    // `Store` copies the fog of the present render settings into this record. `Restore` writes the record
    // back, but always with linear fog.
    void Store();
    void Restore() const;
    engine::Color color;
    float start = 0;
    float end = 100;
    engine::RenderSettings::FogMode mode = engine::RenderSettings::FogMode::Linear;
  };

  static void Describe(engine::TypeBuilder<FogSetting>& type);

  FogArgs fog;
  // Returns the fog of the current scene; null if it sets none.
  static const FogArgs* fogForShader() { return current ? &current->fog : nullptr; }

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  // The setting of the scene that started last.
  static inline engine::Ref<FogSetting> current;
  FogArgs origin_;
};

}  // namespace battle
