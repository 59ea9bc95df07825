#include "engine/stage/StageTypes.h"

#include "engine/ProjectSettings.h"
#include "engine/stage/animation/LayeredAnimation.h"
#include "engine/stage/animation/LegacyAnimation.h"

namespace engine {

void RegisterStageTypes() {
  Registry::Add<ProjectSettings>();
  Registry::Add<LayeredAnimation>();
  Registry::Add<LegacyAnimation>();
}

}  // namespace engine
