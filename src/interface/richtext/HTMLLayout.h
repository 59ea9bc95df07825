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
  static inline std::function<int32_t()> getFontSize;  // returns the size of texts whose HTML gives none
  static inline std::string linkFunctionName;          // a click on a link calls this method

  // Returns the font with this name; null if there is none.
  static inline std::function<engine::Font*(const std::string& name)> findFont;
  // Returns the atlas for a picture, which is named "atlas/sprite". Returns null while the atlas is loading.
  // `atlasesLoaded` grows by 1 when an atlas has been loaded.
  static inline std::function<engine::Atlas*(const std::string& name)> findAtlas;
  static inline int32_t atlasesLoaded = 0;
};

}  // namespace interface
