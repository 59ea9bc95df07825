/*
 * Checks a font with FreeType and turns it into two assets: a record with its names, and the
 * unchanged bytes that the record refers to.
 */
#include <ft2build.h>
#include FT_FREETYPE_H

#include <memory>

#include "engine/scene/assets/Font.h"
#include "packer/import/Imported.h"

namespace packer {
namespace {

void Check(FT_Error error) {
  if (error) throw std::runtime_error(engine::Format("a damaged font (FreeType's error {0})", error));
}

}  // namespace

std::vector<ImportedAsset> ImportFont(const std::string& bytes, const std::string& name) {
  FT_Library library = nullptr;
  Check(FT_Init_FreeType(&library));
  // Declared before the face's guard, so that the face is released first and the library after it.
  const std::unique_ptr<FT_LibraryRec_, decltype(&FT_Done_FreeType)> libraryEnd(library, &FT_Done_FreeType);
  FT_Face face = nullptr;
  // FreeType doesn't copy the bytes, so they must outlive the face.
  Check(FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(bytes.data()),
                           static_cast<FT_Long>(bytes.size()), 0, &face));
  const std::unique_ptr<FT_FaceRec_, decltype(&FT_Done_Face)> faceEnd(face, &FT_Done_Face);
  // Loads each glyph only to find damage now. Without scaling, no font size has to be set.
  for (FT_Long glyph = 0; glyph < face->num_glyphs; ++glyph)
    Check(FT_Load_Glyph(face, static_cast<FT_UInt>(glyph), FT_LOAD_NO_SCALE));
  return {MakeRecord(engine::TypeOf<engine::Font>(), name,
                     engine::Json::Object({{"name", name},
                                           {"family", face->family_name ? face->family_name : ""},
                                           {"file", ReferTo(name + "/file")}})),
          {engine::ContentKind::Text, name + "/file", bytes}};
}

}  // namespace packer
