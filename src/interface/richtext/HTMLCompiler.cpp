/*
 * Turns an HTML text into pieces: runs of text and pictures, each with its place and style.
 * litehtml parses the text and lays it out, while `Container` tells it the sizes of fonts, words
 * and pictures. Its drawing calls are recorded as pieces instead of being painted. Words too long
 * for their line are cut after the first layout, which is then repeated. Compilers are kept in a
 * pool between uses.
 */
#include "interface/richtext/HTMLCompiler.h"

#include <litehtml/litehtml.h>

// el_anchor.h needs litehtml.h, but doesn't include it.
#include <litehtml/el_anchor.h>
#include <litehtml/el_text.h>

#include "engine/scene/rendering/QuadBatch.h"
#include "engine/ui/FontFace.h"
#include "engine/ui/TextLayout.h"
#include "interface/richtext/HTMLLayout.h"
#include "interface/richtext/TagDepth.h"

namespace interface {

using engine::Color;
using engine::ui::FontFace;

namespace {

// The master style sheet. Tags that it doesn't name have the initial values of CSS, so they are
// inline.
constexpr const char* kStyles =
    "html { color: white } html, body, p, div, center { display: block } br, img { display: inline-block }"
    "center { text-align: center }"
    "b, strong { font-weight: bold } i, em { font-style: italic } u { text-decoration: underline }"
    "head, style, script, title { display: none }";

// Created at first use, so it doesn't depend on the order in which other statics are set up.
// Nothing here locks it, so take and return compilers on one thread.
std::vector<std::unique_ptr<HTMLCompiler>>& Pool() {
  static std::vector<std::unique_ptr<HTMLCompiler>> pool;
  return pool;
}

std::string ToHex(Color color) {
  // The shifts below rely on red being in the lowest byte, then green, then blue. Alpha is left
  // out: opaque red gives `#FF0000`.
  const uint32_t packed = engine::QuadBatch::Pack(color);
  // Exactly enough for the `#`, six digits and the closing zero.
  char text[8];
  snprintf(text, sizeof text, "#%02X%02X%02X", packed & 255, packed >> 8 & 255, packed >> 16 & 255);
  return text;
}

// The tag `font`. Its attribute `size` is in pixels; in HTML it would be a level from 1 to 7.
class FontTag final : public litehtml::html_tag {
 public:
  using html_tag::html_tag;
  void parse_attributes() override {
    const std::pair<const char*, const char*> attributes[] = {{"color", "color"}, {"face", "font-family"}};
    for (const auto& [attribute, property] : attributes) Set(property, get_attr(attribute), "");
    Set("font-size", get_attr("size"), "px");
    // The base passes the call on to the children. Without it, tags inside this one wouldn't read
    // their attributes.
    html_tag::parse_attributes();
  }

 private:
  void Set(const char* property, const char* value, const char* unit) {
    // A missing attribute is null and adds nothing, so the value of the surrounding text is
    // inherited. `size="20"` becomes `font-size: 20px`.
    if (value) m_style.add_property(property, (std::string(value) + unit).c_str(), nullptr, false, this);
  }
};

}  // namespace

// The host that litehtml calls while it parses, lays out and draws. Its width, fonts and default
// font belong to the current run of `Compile`; the results go to `owner_`.
class HTMLCompiler::Container final : public litehtml::document_container {
 public:
  explicit Container(HTMLCompiler& owner) : owner_(owner) { styles_.load_master_stylesheet(kStyles); }

  void Compile(const std::string& html, int32_t width, engine::Font* defaultFont, bool links) {
    width_ = std::max(width, 1);
    links_ = links;
    defaultFont_ = defaultFont;
    // Must come before the document is created, because that already asks for fonts and gets
    // handles into this list.
    fonts_.clear();
    const auto document = litehtml::document::createFromUTF8(LimitTagDepth(html).c_str(), this, &styles_);
    if (!document) return;
    owner_.width_ = document->render(width_);
    // The parts of a cut word have no places yet, so the whole document is laid out again.
    if (CutLongWords(document->root())) owner_.width_ = document->render(width_);
    owner_.height_ = document->height();
    // Paints nothing: it leads to `draw_text` and `draw_background`, which add the pieces. It must
    // follow the last layout, as the places are taken from there.
    document->draw(0, 0, 0, nullptr);
  }

  // target of the link that is being drawn; null outside links
  const std::string* currentLink = nullptr;

 private:
  struct UsedFont {
    Style style;
    const FontFace* face;
  };
  // A handle is the font's place in the list counted from 1, so 0 never stands for a font. The
  // reference holds until `create_font` adds another one, which may move the list.
  const UsedFont& Get(litehtml::uint_ptr font) const { return fonts_[font - 1]; }

  litehtml::uint_ptr create_font(const char* name, int size, int weight, litehtml::font_style italic,
                                 unsigned decoration, litehtml::font_metrics* metrics) override {
    UsedFont used;
    std::string wanted = name;
    // CSS lets a name stand in quotes, but `findFont` gets it without them.
    std::erase_if(wanted, [](char c) { return c == '"' || c == '\''; });
    if (!wanted.empty() && HTMLLayout::findFont) used.style.font = HTMLLayout::findFont(wanted);
    if (!used.style.font) used.style.font = defaultFont_;
    used.style.size = std::max(size, 1);
    // In CSS normal text has the weight 400 and bold text 700.
    used.style.bold = weight >= 600;
    used.style.italic = italic == litehtml::fontStyleItalic;
    used.style.underlined = decoration & litehtml::font_decoration_underline;
    used.face = FontFace::Find(used.style.font.Get());
    metrics->height = used.style.size;
    // The part of the line below the base line. Without a face it is a fifth: size 20 gives a
    // descent of 4 and an ascent of 16.
    metrics->descent =
        static_cast<int>(std::lround((used.face ? used.face->GetBaseLine() : 0.2f) * metrics->height));
    metrics->ascent = metrics->height - metrics->descent;
    metrics->x_height = metrics->height / 2;
    // Makes litehtml pass spaces to `draw_text` too. Otherwise the words of a line would have gaps
    // between them and couldn't be joined into one piece.
    metrics->draw_spaces = true;
    fonts_.push_back(std::move(used));
    return fonts_.size();
  }
  // Single fonts aren't released; the next `Compile` empties the whole list.
  void delete_font(litehtml::uint_ptr) override {}

  // Leaves the letters in `layout_`, where they last until the next call. Measuring and cutting
  // both use it, so they agree on the widths.
  void ReadLetters(const char* text, const UsedFont& used) {
    markup_.Read(text, false);
    layout_.Read(markup_, {used.face, nullptr, used.style.bold, false});
  }

  // Splits words that are longer than their line into parts that fit. Returns whether there were any. Needs a
  // rendered document, as only that knows the lengths of its lines.
  bool CutLongWords(const litehtml::element::ptr& element) {
    auto* const tag = dynamic_cast<litehtml::html_tag*>(element.get());
    // Texts have no children to look through, so the descent ends here.
    if (!tag) return false;
    bool hasCut = false;
    litehtml::elements_vector children;
    for (const auto& child : tag->children()) {
      const std::vector<std::string> parts = CutWord(*child);
      // The child isn't a text that is too long, or it can't be divided. It stays, and its own
      // children are searched.
      if (parts.size() < 2) {
        hasCut |= CutLongWords(child);
        children.push_back(child);
        continue;
      }
      hasCut = true;
      for (const std::string& part : parts) {
        children.push_back(std::make_shared<litehtml::el_text>(part.c_str(), element->get_document()));
        // The parent must be set before `parse_styles`, because a text takes its font from its
        // parent.
        children.back()->parent(element);
        children.back()->parse_styles();
      }
    }
    // Exchanged after the loop, which still reads the old list.
    tag->children() = std::move(children);
    return hasCut;
  }

  std::vector<std::string> CutWord(litehtml::element& word) {
    if (!dynamic_cast<litehtml::el_text*>(&word) || word.is_white_space()) return {};
    int line = width_;
    // Looks for the nearest tag around the word that isn't inline, since that one determines the
    // line's width. A box may have grown beyond the text's width because of the word, hence the
    // minimum: 340 in a text of 300 counts as 300.
    for (auto above = word.parent(); above; above = above->parent()) {
      if (above->get_display() == litehtml::display_inline) continue;
      line = std::min(line, above->get_position().width);
      break;
    }
    litehtml::size size;
    word.get_content_size(size, line);
    // An empty result means that the word needs no cutting, or that its line has no width to fit
    // into.
    if (size.width <= line || line <= 0) return {};
    std::string text;
    word.get_text(text);
    const UsedFont& used = Get(word.get_font());
    ReadLetters(text.c_str(), used);
    layout_.Wrap(static_cast<float>(used.style.size), 0, static_cast<float>(line));
    std::vector<std::string> parts;
    for (const auto& one : layout_.lines) {
      // Converts a letter's index into a byte offset, so a character of several bytes stays whole.
      // The end of the last line lies behind the last letter and gives the text's length. Three
      // characters of 3 bytes, split after the second, give the bytes 0 to 6 and 6 to 9.
      const auto offset = [&](size_t letter) {
        return letter < layout_.letters.size() ? layout_.letters[letter].byteOffset : text.size();
      };
      parts.push_back(text.substr(offset(one.first), offset(one.end) - offset(one.first)));
    }
    return parts;
  }

  int text_width(const char* text, litehtml::uint_ptr font) override {
    const UsedFont& used = Get(font);
    ReadLetters(text, used);
    float width = 0;
    // Advances are fractions of the font size: 0.5 and 0.6 at size 20 make 22 pixels. litehtml
    // takes whole pixels, hence the rounding.
    for (const auto& letter : layout_.letters) width += letter.advance;
    return static_cast<int>(std::lround(width * static_cast<float>(used.style.size)));
  }

  // Adds a word or space to the result. Appends it to the last piece if that has the same line and style.
  void draw_text(litehtml::uint_ptr, const char* text, litehtml::uint_ptr font, litehtml::web_color color,
                 const litehtml::position& place) override {
    Piece piece;
    piece.place = ToRect(place);
    piece.text = text;
    piece.style = Get(font).style;
    const auto part = [](litehtml::byte value) { return static_cast<float>(value) / 255; };
    piece.style.color = {part(color.red), part(color.green), part(color.blue), part(color.alpha)};
    piece.style.isLink = currentLink != nullptr;
    if (currentLink) piece.style.link = *currentLink;
    if (!owner_.pieces_.empty()) {
      Piece& last = owner_.pieces_.back();
      // Exact comparison works because the places come from whole pixels: a piece at 10 with the
      // width 30 is continued by one at 40. A picture has an atlas and is never extended with
      // text.
      if (last.style == piece.style && !last.atlas && last.place.y == piece.place.y &&
          last.place.x + last.place.width == piece.place.x) {
        last.text += piece.text;
        last.place.width += piece.place.width;
        return;
      }
    }
    owner_.pieces_.push_back(std::move(piece));
  }

  struct Found {
    engine::Atlas* atlas = nullptr;
    const engine::Atlas::Sprite* sprite = nullptr;
  };
  Found FindPicture(const std::string& source) const {
    // The first slash separates atlas and sprite: `icons/coin` is the sprite `coin` in the atlas
    // `icons`. Further slashes belong to the sprite's name.
    const size_t slash = source.find('/');
    Found found;
    if (slash == source.npos || !HTMLLayout::findAtlas) return found;
    found.atlas = HTMLLayout::findAtlas(source.substr(0, slash));
    if (found.atlas) found.sprite = found.atlas->Find(source.substr(slash + 1));
    // Records that an atlas wasn't found. A sprite missing from an atlas that was found doesn't
    // count.
    owner_.lacksPictures_ |= !found.atlas;
    return found;
  }
  void get_image_size(const char* source, const char*, litehtml::size& size) override {
    const auto* const sprite = FindPicture(source).sprite;
    // An unknown picture takes no room in the layout.
    size.width = sprite ? static_cast<int>(sprite->rect.width) : 0;
    size.height = sprite ? static_cast<int>(sprite->rect.height) : 0;
  }
  void draw_background(litehtml::uint_ptr, const litehtml::background_paint& paint) override {
    // litehtml draws the tag `img` through this function as well. Backgrounds without a known
    // picture add no piece.
    const Found found = FindPicture(paint.image);
    if (!found.sprite) return;
    Piece piece;
    piece.place = {static_cast<float>(paint.position_x), static_cast<float>(paint.position_y),
                   static_cast<float>(paint.image_size.width), static_cast<float>(paint.image_size.height)};
    piece.atlas = found.atlas;
    piece.sprite = found.sprite->name;
    piece.style.isLink = currentLink != nullptr;
    if (currentLink) piece.style.link = *currentLink;
    owner_.pieces_.push_back(std::move(piece));
  }

  // Defined below `LinkTag`, because it creates one and needs the complete class.
  std::shared_ptr<litehtml::element> create_element(
      const char* tag, const litehtml::string_map&,
      const std::shared_ptr<litehtml::document>& document) override;

  static engine::Rect ToRect(const litehtml::position& place) {
    return {static_cast<float>(place.x), static_cast<float>(place.y), static_cast<float>(place.width),
            static_cast<float>(place.height)};
  }

  // Splits a text into parts between which a line may break. Chinese text may break after each character, but
  // not before punctuation.
  void split_text(const char* text, const std::function<void(const char*)>& onWord,
                  const std::function<void(const char*)>& onSpace) override {
    const std::string_view all = text;
    engine::ui::FindLineBreaks(all, breaks_);
    std::string word;
    const auto endWord = [&] {
      if (!word.empty()) onWord(word.c_str());
      word.clear();
    };
    for (size_t i = 0; i < all.size(); ++i) {
      if (std::string_view(" \t\n\r\f").find(all[i]) != std::string_view::npos) {
        endWord();
        // Each white space character is reported by itself and as a plain space, even a line
        // break.
        onSpace(" ");
        continue;
      }
      word += all[i];
      // `breaks_` has an entry for each byte, which tells whether a line may break after it. A
      // word that ends here is followed by the next without a space.
      if (breaks_[i]) endWord();
    }
    // The last word may have neither a space nor a break behind it.
    endWord();
  }

  // Points count as pixels, so `12pt` is as large as `12px`.
  int pt_to_px(int points) const override { return points; }
  int get_default_font_size() const override {
    return HTMLLayout::getFontSize ? HTMLLayout::getFontSize() : HTMLLayout::defaultFontSize;
  }
  const char* get_default_font_name() const override { return ""; }
  void get_client_rect(litehtml::position& client) const override { client = {0, 0, width_, 0}; }
  void get_media_features(litehtml::media_features& media) const override {
    media.type = litehtml::media_type_screen;
    media.width = media.device_width = width_;
    media.color = 8;
  }
  void get_language(std::string& language, std::string& culture) const override { language = culture = ""; }

  // The functions below do nothing. They would draw lists, borders and other parts of web pages, which these
  // texts don't have.
  void draw_list_marker(litehtml::uint_ptr, const litehtml::list_marker&) override {}
  void load_image(const char*, const char*, bool) override {}
  void draw_borders(litehtml::uint_ptr, const litehtml::borders&, const litehtml::position&, bool) override {}
  void set_caption(const char*) override {}
  void set_base_url(const char*) override {}
  void link(const std::shared_ptr<litehtml::document>&, const litehtml::element::ptr&) override {}
  void on_anchor_click(const char*, const litehtml::element::ptr&) override {}
  void set_cursor(const char*) override {}
  void transform_text(std::string&, litehtml::text_transform) override {}
  void import_css(std::string&, const std::string&, std::string&) override {}
  void set_clip(const litehtml::position&, const litehtml::border_radiuses&, bool, bool) override {}
  void del_clip() override {}

  HTMLCompiler& owner_;
  litehtml::context styles_;
  int32_t width_ = 1;
  bool links_ = true;
  engine::Ref<engine::Font> defaultFont_;
  std::vector<UsedFont> fonts_;
  engine::ui::Markup markup_;
  engine::ui::TextLayout layout_;
  std::vector<char> breaks_;
};

// The tag `a`. Sets `currentLink` while its text is drawn.
class HTMLCompiler::LinkTag final : public litehtml::el_anchor {
 public:
  LinkTag(const std::shared_ptr<litehtml::document>& document, Container& container)
      : el_anchor(document), container_(container) {}
  void parse_attributes() override {
    // Set on the tag itself, so it wins over the inherited colour. A `font` tag inside the link
    // can still choose another.
    m_style.add_property("color", ToHex(HTMLLayout::linkColor).c_str(), nullptr, false, this);
    el_anchor::parse_attributes();
  }
  void draw_children(litehtml::uint_ptr target, int x, int y, const litehtml::position* clip,
                     litehtml::draw_flag flag, int z) override {
    const std::string link = get_attr("href", "");
    // Points to a local string, so it must be reset before this function returns. The outer value
    // is put back instead of null, so that an enclosing link continues after this one.
    const std::string* const outer = std::exchange(container_.currentLink, &link);
    el_anchor::draw_children(target, x, y, clip, flag, z);
    container_.currentLink = outer;
  }

 private:
  Container& container_;
};

std::shared_ptr<litehtml::element> HTMLCompiler::Container::create_element(
    const char* tag, const litehtml::string_map&, const std::shared_ptr<litehtml::document>& document) {
  const std::string_view name = tag;
  // Without `links_` litehtml creates its usual element for `a`, and the text gets neither the
  // link colour nor a target.
  if (name == "a" && links_) return std::make_shared<LinkTag>(document, *this);
  if (name == "font") return std::make_shared<FontTag>(document);
  // Null lets litehtml create its own element for the tag.
  return nullptr;
}

// The container just stores the reference here and uses it first during `Compile`.
HTMLCompiler::HTMLCompiler() : container_(std::make_unique<Container>(*this)) {}
// Stands here because `unique_ptr` needs the complete `Container` to delete it.
HTMLCompiler::~HTMLCompiler() = default;

std::unique_ptr<HTMLCompiler> HTMLCompiler::Take() {
  // Callers must expect null for as long as `HTMLLayout` isn't ready.
  if (!HTMLLayout::ready) return nullptr;
  if (Pool().empty()) return std::make_unique<HTMLCompiler>();
  std::unique_ptr<HTMLCompiler> taken = std::move(Pool().back());
  Pool().pop_back();
  return taken;
}

void HTMLCompiler::Return(std::unique_ptr<HTMLCompiler> compiler) {
  if (!compiler) return;
  // Cleared before it goes into the pool, so `Take` hands out compilers without old pieces.
  compiler->Clear();
  Pool().push_back(std::move(compiler));
}

void HTMLCompiler::Clear() {
  pieces_.clear();
  width_ = height_ = 0;
  lacksPictures_ = false;
}

void HTMLCompiler::Compile(const std::string& html, int32_t width, engine::Font* defaultFont, bool links) {
  // Old pieces must be gone first, as `draw_text` may extend the last one. If no document can be
  // created, the result stays empty.
  Clear();
  container_->Compile(html, width, defaultFont, links);
}

}  // namespace interface
