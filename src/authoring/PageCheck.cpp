#include "authoring/PageCheck.h"

#include "engine/base/Names.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace authoring {

// Reports widgets that show nothing. These are only warnings, as a script may set the missing parts later.
void CheckWidgets(const engine::SceneObject& root, packer::Content& content) {
  for (const auto* const sprite : root.GetComponentsInChildren<engine::ui::Sprite>(true)) {
    const std::string& name = sprite->GetSpriteName();
    if (!sprite->GetAtlas() || name.empty() || sprite->GetEntry()) continue;
    content.Warn(*sprite,
                 engine::Format("its atlas has no sprite \"{0}\"{1}", name,
                                engine::SuggestNames(name, sprite->GetAtlas()->sprites)),
                 "spriteName");
  }
  for (const auto* const label : root.GetComponentsInChildren<engine::ui::Label>(true)) {
    if (!label->GetFont() && !label->GetBitmapFont())
      content.Warn(*label, "a text without a font doesn't show: write \"font\" or \"bitmapFont\"");
  }
}

}  // namespace authoring
