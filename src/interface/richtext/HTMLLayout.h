// Settings shared by all HTML texts. Set by `HTMLManager`; before that no text is shown.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/assets/Atlas.h"
#include "engine/scene/assets/Font.h"

namespace interface {

struct HTMLLayout {
  static inline bool ready = false;
  static inline engine::Color linkColor;
  static inline engine::Color linkHoverColor;
  static inline float linkPressedFactor = 1;
  static inline int32_t defaultFontSize = 20;
  static inline std::function<int32_t()> getFontSize;  // for texts without a size
  static inline std::string linkFunctionName;          // method called by a click on a link

  // The font by its name; null if unknown.
  static inline std::function<engine::Font*(const std::string& name)> findFont;
  // The atlas of a picture "atlas/sprite"; null until it is loaded, which increments `atlasesLoaded`.
  static inline std::function<engine::Atlas*(const std::string& name)> findAtlas;
  static inline int32_t atlasesLoaded = 0;
};

}  // namespace interface
