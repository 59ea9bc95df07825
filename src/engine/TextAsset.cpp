/*
 * Shows a text asset to scripts as read-only `name` and `text`.
 */
#include "engine/TextAsset.h"

namespace engine {

void TextAsset::Describe(TypeBuilder<TextAsset>& type) {
  type.In("Engine").Base<Object>();
  type.Property("name", &TextAsset::GetName).Property("text", &TextAsset::GetText);
}

}  // namespace engine
