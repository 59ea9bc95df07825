// Lays out text with a small part of HTML: p, div, br, center, b, i, u, <font color= face= size=>, <a href=>,
// <img src="atlas/sprite" width= height=>, style=, and the CSS for these. The result is a list of pieces,
// each with one style. Compilers are pooled.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/assets/Atlas.h"
#include "engine/scene/assets/Font.h"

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
    engine::Rect place;  // from the text's upper left corner, y pointing down
    std::string text;
    Style style;
    // Set for pictures only.
    engine::Ref<engine::Atlas> atlas;
    std::string sprite;
  };

  HTMLCompiler();
  ~HTMLCompiler();
  // Takes a compiler from the pool. Returns null until `HTMLLayout` is set up.
  static std::unique_ptr<HTMLCompiler> Take();
  static void Return(std::unique_ptr<HTMLCompiler> compiler);

  // Lays out `html` in lines of at most `width` pixels. If `links` is false, links look like normal text and
  // can't be clicked.
  void Compile(const std::string& html, int32_t width, engine::Font* defaultFont, bool links = true);
  int32_t GetWidth() const { return width_; }
  int32_t GetHeight() const { return height_; }
  const std::vector<Piece>& GetPieces() const { return pieces_; }
  // Returns whether a picture is missing because its atlas wasn't loaded yet.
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
