// Settings that all texts of a small HTML share. They are set once, by the manager; before that no text
// shows.
#pragma once

#include <functional>
#include <string>

#include "engine/stage/assets/Atlas.h"
#include "engine/stage/assets/Font.h"

namespace interface {

struct HTMLLayout {
  static inline bool ready = false;
  static inline engine::Color linkColor;
  static inline engine::Color linkHoverColor;
  static inline float linkPressedFactor = 1;
  static inline int32_t defaultFontSize = 20;
  static inline std::function<int32_t()> getFontSize;  // of a text that names none
  static inline std::string linkFunctionName;          // what a click calls

  // A font that a text names; null for an unknown one.
  static inline std::function<engine::Font*(const std::string& name)> findFont;
  // The atlas of a picture "atlas/sprite". Null while it isn't there; `atlasesLoaded` rises when one has
  // come.
  static inline std::function<engine::Atlas*(const std::string& name)> findAtlas;
  static inline int32_t atlasesLoaded = 0;
};

}  // namespace interface
