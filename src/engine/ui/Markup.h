// Texts with marks: [RRGGBB] or [RRGGBBAA] colours what follows up to [-]; [b], [i] and [u] up to their [/b],
// [/i] and [/u]; [url=...] up to [/url] makes a link. Other brackets are text.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine::ui {

struct Markup {
  struct Style {
    bool operator==(const Style&) const = default;
    bool colored = false;
    Color color;
    bool bold = false;
    bool italic = false;
    bool underlined = false;
    int32_t link = -1;  // index in `links`; -1 for none
  };
  // A stretch of the text with one colour and style.
  struct Span {
    size_t end;
    Style style;
  };

  // Parses `marked`; without `enabled` all marks stay plain text. Reuses the memory of the last call.
  void Read(std::string_view marked, bool enabled);

  std::string text;
  std::vector<Span> spans;  // in order, up to the end of the text
  std::vector<std::string> links;
};

}  // namespace engine::ui
