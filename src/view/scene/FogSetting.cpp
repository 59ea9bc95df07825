/*
 * Switches on the scene's fog at the start and puts back the earlier colour and distances at the
 * end, with a static reference to tell which setting is in force.
 */
#include "view/scene/FogSetting.h"

#include "engine/Service.h"
#include "engine/World.h"

namespace battle {

using engine::RenderSettings;

void FogSetting::FogArgs::Describe(engine::TypeBuilder<FogArgs>& type) {
  using Self = FogArgs;
  type.Fields<&Self::color, &Self::start, &Self::end, &Self::mode>();
}

void FogSetting::FogArgs::Store() {
  const auto& settings = engine::Service<RenderSettings>();
  color = settings.fogColor;
  start = settings.fogStartDistance;
  end = settings.fogEndDistance;
  mode = settings.fogMode;
}

void FogSetting::FogArgs::Restore() const {
  auto& settings = engine::Service<RenderSettings>();
  settings.fogColor = color;
  settings.fogStartDistance = start;
  settings.fogEndDistance = end;
  settings.fogMode = RenderSettings::FogMode::Linear;
}

void FogSetting::Describe(engine::TypeBuilder<FogSetting>& type) {
  type.Base<Component>().Fields<&FogSetting::fog>();
}

void FogSetting::OnStarted() {
  origin_.Store();
  // If another setting is still in force, the values just stored are its fog, so the ones from
  // before it are taken over.
  if (current) origin_ = current->origin_;
  current = this;
  engine::Service<RenderSettings>().fog = true;
  fog.Restore();
}

void FogSetting::OnDestroyed() {
  // An older setting that goes after a newer one has started must leave the newer fog alone.
  if (current != this) return;
  current = nullptr;
  engine::Service<RenderSettings>().fog = false;
  origin_.Restore();
}

}  // namespace battle
