// The list in the lobby that turns the camera as it is dragged. The interface's parts implement these.
#pragma once

#include "engine/TypeBuilder.h"

namespace battle {

class LobbyScrollBar {
 public:
  static void Describe(engine::TypeBuilder<LobbyScrollBar>& type) { type.Name("LobbyScrollBar"); }
  virtual ~LobbyScrollBar() = default;
  // From 0 to 1.
  virtual float GetScrollValue() const = 0;
};

class LobbyScrollView {
 public:
  static void Describe(engine::TypeBuilder<LobbyScrollView>& type) { type.Name("LobbyScrollView"); }
  virtual ~LobbyScrollView() = default;
  virtual bool IsDragging() const = 0;
};

}  // namespace battle
