/*
 * Opens font files with two libraries: HarfBuzz turns text into placed glyphs in Shape, and
 * FreeType paints single glyphs in Paint. Find is the way in; it remembers the face of each file,
 * and FindSame lets files with equal bytes share one. Both libraries read the same bytes, which
 * the face keeps in Parts. Shape and Paint are const but reuse the buffer and the FreeType face,
 * so calls on one face must not overlap.
 */
#include "engine/ui/FontFace.h"

#include <ft2build.h>
#include <hb.h>

#include <map>

#include "engine/base/Log.h"
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace engine::ui {
namespace {

// A deleter with the function in its type, so that a handle needs no room for a function pointer.
template <auto kFree>
struct Free {
  template <class T>
  void operator()(T* object) const {
    kFree(object);
  }
};
template <class T, auto kFree>
using Handle = std::unique_ptr<T, Free<kFree>>;

// Starts FreeType on the first call. If that throws, the static stays unset and the next call
// tries again.
FT_Library GetPainter() {
  static const Handle<FT_LibraryRec_, FT_Done_FreeType> library([] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) throw std::runtime_error("The font painter doesn't start");
    return made;
  }());
  return library.get();
}

bool IsControl(char character) {
  // Where char is signed, the bytes of characters beyond ASCII are negative and would pass for
  // control characters without the cast.
  return static_cast<unsigned char>(character) < ' ';
}

}  // namespace

struct FontFace::Parts {
  // Comes first so that it is destroyed last: face and shaper read these bytes without copying
  // them. The string must not change once they are made.
  std::string bytes;
  Handle<FT_FaceRec_, FT_Done_Face> face;
  Handle<hb_font_t, hb_font_destroy> shaper;
  Handle<hb_buffer_t, hb_buffer_destroy> buffer{hb_buffer_create()};
  // Font size divided by font units: with 1000 units to the em, an advance of 500 becomes 0.5.
  float unit = 1;
};

FontFace* FontFace::Find(const Font* font) {
  GetPainter();  // created before the static faces, so that it is destroyed after them
  struct Known {
    Ref<TextAsset> file;
    FontFace* face = nullptr;
  };
  static std::map<int32_t, Known> known;
  if (!font || !font->file) return nullptr;
  const auto [entry, fresh] = known.try_emplace(font->file->GetInstanceID());
  // A file that failed before has an entry with a null face, so it is neither read nor logged
  // again.
  if (!fresh) return entry->second.face;
  // Forgets files that have ended. The new entry's own file is still null here, hence the
  // exception for its key; erasing others leaves `entry` valid.
  std::erase_if(known, [&](const auto& old) { return old.first != entry->first && !old.second.file; });
  entry->second.file = font->file;
  try {
    entry->second.face = &FindSame(*font->file);
  } catch (const std::exception& error) {
    Log::Error("Font [{0}]: {1}", font->name, error.what());
  }
  return entry->second.face;
}

// Returns one face for all files with equal bytes, as content is loaded again and several bundles may hold
// the same font.
FontFace& FontFace::FindSame(const TextAsset& file) {
  // Faces stay for the rest of the run, and the pointers keep their addresses while the vector
  // grows. A constructor that throws adds nothing.
  static std::vector<std::unique_ptr<FontFace>> faces;
  for (const auto& face : faces)
    if (face->parts_->bytes == file.GetText()) return *face;
  return *faces.emplace_back(std::make_unique<FontFace>(file));
}

FontFace::FontFace(const TextAsset& file) : parts_(std::make_unique<Parts>()) {
  static uint32_t lastId = 0;
  // Numbers start at 1 and aren't reused, so the glyph sheet can tell faces apart by them.
  id_ = ++lastId;
  parts_->bytes = file.GetText();
  FT_Face face = nullptr;
  if (FT_New_Memory_Face(GetPainter(), reinterpret_cast<const FT_Byte*>(parts_->bytes.data()),
                         static_cast<FT_Long>(parts_->bytes.size()), 0, &face))
    throw std::runtime_error(Format("\"{0}\" is no font", file.GetName()));
  // Owned from here on, so the exceptions below release it.
  parts_->face.reset(face);
  if (!FT_IS_SCALABLE(face) || face->units_per_EM == 0)
    throw std::runtime_error(Format("\"{0}\" has no outlines", file.GetName()));

  const Handle<hb_blob_t, hb_blob_destroy> blob(hb_blob_create(parts_->bytes.data(),
                                                               static_cast<unsigned>(parts_->bytes.size()),
                                                               HB_MEMORY_MODE_READONLY, nullptr, nullptr));
  // The font made below holds its own reference to the face, and the face to the blob, so the
  // local handles may go when the constructor ends.
  const Handle<hb_face_t, hb_face_destroy> shaped(hb_face_create(blob.get(), 0));
  parts_->shaper.reset(hb_font_create(shaped.get()));
  parts_->unit = 1 / static_cast<float>(hb_face_get_upem(shaped.get()));
  // FreeType gives the descender as a negative number. An ascender of 800 and a descender of -200
  // put the base line at 200 / 1000 = 0.2; without any height the default stays.
  const auto up = static_cast<float>(face->ascender), down = static_cast<float>(-face->descender);
  if (up + down > 0) baseLine_ = down / (up + down);
  FindSubstitute();
}

// Finds the glyph that is shown for characters that the font lacks. Tries the font's own sign for this, then
// a square, U+FFFD and "?", and takes the first that isn't blank.
void FontFace::FindSubstitute() {
  FT_Face const face = parts_->face.get();
  const auto isDrawn = [face](uint32_t glyph) {
    // Unscaled loading works before a pixel size has been set. A glyph without contours is blank.
    return FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE) == 0 && face->glyph->outline.n_contours > 0;
  };
  constexpr uint32_t kWhiteSquare = 0x25A1, kReplacement = 0xFFFD;
  for (const uint32_t character : {uint32_t{0}, kWhiteSquare, kReplacement, uint32_t{'?'}}) {
    // Glyph 0 is the font's own sign, so it is taken without a lookup. A character that the font
    // lacks also gives 0, which has already proved blank by then. If nothing is drawn, the result
    // for \"?\" remains.
    substitute_ = character == 0 ? 0 : FT_Get_Char_Index(face, character);
    if (isDrawn(substitute_)) return;
  }
}

// Stands here because Parts must be complete where its unique_ptr is destroyed.
FontFace::~FontFace() = default;

// Appends to `letters` without clearing it. HarfBuzz returns glyphs from left to right as seen, so
// byteOffset may fall along right-to-left text.
void FontFace::Shape(std::string_view text, std::vector<Letter>& letters) const {
  hb_buffer_t* const buffer = parts_->buffer.get();
  hb_buffer_clear_contents(buffer);
  hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), 0, static_cast<int>(text.size()));
  hb_buffer_guess_segment_properties(buffer);
  // Use no ligatures: letters joined into one glyph could not be coloured or selected one by one.
  const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                   {HB_TAG('c', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END}};
  hb_shape(parts_->shaper.get(), buffer, features, 2);
  unsigned count = 0;
  const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, &count);
  const auto part = [&](hb_position_t value) { return static_cast<float>(value) * parts_->unit; };
  for (unsigned i = 0; i < count; ++i) {
    // Glyph 0 means that the font has no such character. The cluster is a byte offset into `text`;
    // control characters there keep glyph 0, so they get no visible sign.
    const bool isMissing = infos[i].codepoint == 0 && !IsControl(text[infos[i].cluster]);
    const uint32_t glyph = isMissing ? substitute_ : infos[i].codepoint;
    // The shaped advance of a missing character belongs to glyph 0, so the width is asked anew for
    // the substitute.
    letters.push_back(
        {glyph,
         infos[i].cluster,
         part(isMissing ? hb_font_get_glyph_h_advance(parts_->shaper.get(), glyph) : places[i].x_advance),
         {part(places[i].x_offset), part(places[i].y_offset)}});
  }
}

FontFace::Picture FontFace::Paint(uint32_t glyph, int32_t pixels, bool bold, bool italic) const {
  const FT_Face face = parts_->face.get();
  const auto size = static_cast<FT_UInt>(pixels);
  // A width of 0 means the same as the height. Any failure gives an empty picture, which callers
  // notice by its zero width.
  if (FT_Set_Pixel_Sizes(face, 0, size) ||
      FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) ||
      face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
    return {};
  FT_Outline& outline = face->glyph->outline;
  // The strength is in 64ths of a pixel: at 24 pixels it is 64, one whole pixel, and at 48 it is
  // two.
  if (bold) FT_Outline_Embolden(&outline, pixels * 64 / 24);
  if (italic) {
    // Fixed-point numbers with 0x10000 as 1. The slant is 0x3000 / 0x10000 = 0.1875, so a point 16
    // pixels above the base line moves 3 to the right.
    const FT_Matrix slant{0x10000, 0x3000, 0, 0x10000};
    FT_Outline_Transform(&outline, &slant);
  }
  if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL)) return {};
  const FT_Bitmap& bitmap = face->glyph->bitmap;
  return {face->glyph->bitmap_left,
          face->glyph->bitmap_top,
          static_cast<int32_t>(bitmap.width),
          static_cast<int32_t>(bitmap.rows),
          bitmap.pitch,
          bitmap.buffer};
}

}  // namespace engine::ui
