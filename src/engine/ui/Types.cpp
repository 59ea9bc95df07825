#include "engine/ui/Types.h"

#include "engine/ui/Area.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Root.h"

namespace engine::ui {

void RegisterTypes() {
  Registry::Add<Root>();
  Registry::Add<Panel>();
  Registry::Add<Area>();
}

}  // namespace engine::ui
