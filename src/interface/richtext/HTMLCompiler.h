// Lays out a text in a small part of HTML: p, div, br, center, b, i, u, <font color= face= size=>, <a href=>,
// <img src="atlas/sprite" width= height=>, style= and what CSS can do for these. What comes out are pieces
// that look the same all over. Compilers are used again.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/stage/assets/Atlas.h"
#include "engine/stage/assets/Font.h"

namespace interface {

class HTMLCompiler {
 public:
  struct Style {
    bool operator==(const Style&) const = default;
    engine::Ref<engine::Font> font;
    int32_t size = 0;
    bool bold = false;
    bool italic = false;
    bool underlined = false;
    engine::Color color;
    bool isLink = false;
    std::string link;
  };
  struct Piece {
    engine::Rect place;  // from the upper left of the text, down
    std::string text;
    Style style;
    // Of a picture.
    engine::Ref<engine::Atlas> atlas;
    std::string sprite;
  };

  HTMLCompiler();
  ~HTMLCompiler();
  // Null as long as the layout isn't set up.
  static std::unique_ptr<HTMLCompiler> Take();
  static void Return(std::unique_ptr<HTMLCompiler> compiler);

  // Without `links` they are text like any other.
  void Compile(const std::string& html, int32_t width, engine::Font* defaultFont, bool links = true);
  int32_t GetWidth() const { return width_; }
  int32_t GetHeight() const { return height_; }
  const std::vector<Piece>& GetPieces() const { return pieces_; }
  // Some picture's atlas was not there.
  bool LacksPictures() const { return lacksPictures_; }

 private:
  class Container;
  class LinkTag;
  void Clear();

  std::unique_ptr<Container> container_;
  std::vector<Piece> pieces_;
  int32_t width_ = 0, height_ = 0;
  bool lacksPictures_ = false;
};

}  // namespace interface
