#include "engine/ui/Image.h"

namespace engine::ui {
namespace {

// A rectangle on the screen and the part of the texture that fills it.
class Region {
 public:
  Region(Vector2 low, Vector2 high, Rect uv, uint32_t color, std::vector<QuadBatch::Corner>& corners)
      : low_(low), size_(high - low), uv_(uv), color_(color), corners_(corners) {}

  // Adds a point of the region, in fractions from its bottom left.
  void Add(Vector2 at) const {
    corners_.push_back({{low_.x + size_.x * at.x, low_.y + size_.y * at.y, 0},
                        {uv_.x + uv_.width * at.x, uv_.y + uv_.height * at.y},
                        color_});
  }
  void AddRectangle(Vector2 low, Vector2 high) const {
    if (low.x >= high.x || low.y >= high.y) return;
    Add(low);
    Add({low.x, high.y});
    Add(high);
    Add({high.x, low.y});
  }
  // Adds the part of a rectangle that a clock hand sweeps over. The hand is fixed at the corner `around`. It
  // starts along the side `from` and turns towards the side `to`, by `part` of a quarter turn.
  void AddTurn(Vector2 around, Vector2 from, Vector2 to, float part) const {
    if (part <= 0) return;
    const float angle = std::min(part, 1.0f) * 90 * kDegreesToRadians;
    const Vector2 far = around + from + to;
    Add(around);
    Add(around + from);
    if (part <= 0.5f) {
      const Vector2 end = around + from + to * std::tan(angle);
      Add(end);
      Add(end);
    } else {
      Add(far);
      Add(around + to + from * (part >= 1 ? 0 : 1 / std::tan(angle)));
    }
  }

 private:
  Vector2 low_, size_;
  Rect uv_;
  uint32_t color_;
  std::vector<QuadBatch::Corner>& corners_;
};

void AddFilled(const Region& region, Image::FillDirection direction, float amount, bool inverted) {
  using Direction = Image::FillDirection;
  const float from = inverted ? 1 - amount : 0, to = inverted ? 1 : amount;
  const Vector2 up{0, 1}, right{1, 0};
  switch (direction) {
    case Direction::Horizontal:
      return region.AddRectangle({from, 0}, {to, 1});
    case Direction::Vertical:
      return region.AddRectangle({0, from}, {1, to});
    case Direction::Radial90:
      return inverted ? region.AddTurn({}, right, up, amount) : region.AddTurn({}, up, right, amount);
    case Direction::Radial180: {
      // Fills a sector around the middle of the lower side; at `amount` 1 it is half a turn wide.
      const Vector2 middle{0.5f, 0}, side = right * (inverted ? 0.5f : -0.5f);
      region.AddTurn(middle, side, up, amount * 2);
      return region.AddTurn(middle, up, -side, amount * 2 - 1);
    }
    case Direction::Radial360: {
      const Vector2 halfUp = up * 0.5f, side = right * (inverted ? -0.5f : 0.5f);
      const Vector2 turn[] = {halfUp, side, -halfUp, -side, halfUp};
      for (int i = 0; i < 4; ++i)
        region.AddTurn({0.5f, 0.5f}, turn[i], turn[i + 1], amount * 4 - static_cast<float>(i));
      return;
    }
  }
}

// Where to cut the picture along one axis: its start, the end of the first border, the start of the second
// border, its end. `screen` has fractions of the length on the screen, `texture` of that in the texture.
// Borders that are too long for the screen are shortened in proportion.
struct Cuts {
  float screen[4];
  float texture[4];
};
Cuts Cut(float first, float second, float length, float pixels) {
  const float scale = first + second > length ? length / (first + second) : 1;
  const auto part = [](float value, float of) { return of > 0 ? value / of : 0; };
  return {{0, part(first * scale, length), 1 - part(second * scale, length), 1},
          {0, part(first, pixels), 1 - part(second, pixels), 1}};
}

}  // namespace

void DescribeType(TypeBuilder<Image::Kind>& type) {
  type.Name("Engine.UI.ImageKind");
}

void DescribeType(TypeBuilder<Image::FillDirection>& type) {
  type.Name("Engine.UI.FillDirection");
}

void Image::Describe(TypeBuilder<Image>& type) {
  using Self = Image;
  type.In("Engine.UI").Base<Widget>();
  type.Field("type", &Self::kind_)
      .Fields<&Self::fillDirection_, &Self::fillAmount_>()
      .Field("invert", &Self::fillInverted_);
  type.Field("fillCenter", &Self::centerShown_).Fields<&Self::coveredPart_>();
  type.Property("type", &Self::GetKind, &Self::SetKind);
  type.Property("fillDirection", &Self::GetFillDirection, &Self::SetFillDirection);
  type.Property("fillAmount", &Self::GetFillAmount, &Self::SetFillAmount);
  type.Property("invert", &Self::IsFillInverted, &Self::SetFillInverted);
  type.Property("fillCenter", &Self::IsCenterShown, &Self::SetCenterShown);
  type.Property("border", &Self::GetBorder);
}

void Image::Fill(std::vector<QuadBatch::Corner>& corners) {
  const Source source = GetSource();
  if (source.pixels.x <= 0 || source.pixels.y <= 0) return;
  const auto edges = GetLocalCorners();
  Vector2 low{edges[0].x, edges[0].y}, high{edges[2].x, edges[2].y};
  // `padding` is the empty space around the picture. It grows with a stretched picture.
  const Vector4 pad = source.padding;
  const bool stretched = kind_ == Kind::Simple || kind_ == Kind::Filled;
  const Vector2 grown = stretched ? Vector2{(high.x - low.x) / (source.pixels.x + pad.x + pad.z),
                                            (high.y - low.y) / (source.pixels.y + pad.y + pad.w)}
                                  : Vector2{1, 1};
  low = low + Vector2{pad.x * grown.x, pad.y * grown.y};
  high = high - Vector2{pad.z * grown.x, pad.w * grown.y};
  const Vector2 tilesFrom = low;
  if (kind_ != Kind::Filled) {
    const Vector2 whole = high - low;
    low = low + Vector2{whole.x * coveredPart_.x, whole.y * coveredPart_.y};
    high = low + Vector2{whole.x * coveredPart_.width, whole.y * coveredPart_.height};
  }
  const Vector2 size = high - low;
  if (size.x <= 0 || size.y <= 0) return;

  const uint32_t color = QuadBatch::Pack(GetColor());
  const Region whole(low, high, source.uv, color, corners);
  switch (kind_) {
    case Kind::Simple:
      return whole.AddRectangle({0, 0}, {1, 1});
    case Kind::Filled:
      return AddFilled(whole, fillDirection_, fillAmount_, fillInverted_);
    case Kind::Tiled: {
      // A tile is at least 2 pixels wide and high, as smaller ones would be too many to draw.
      const Vector2 tile{std::max(source.pixels.x, 2.0f), std::max(source.pixels.y, 2.0f)};
      for (float y = tilesFrom.y; y < high.y; y += tile.y) {
        for (float x = tilesFrom.x; x < high.x; x += tile.x) {
          Region({x, y}, Vector2{x, y} + tile, source.uv, color, corners)
              .AddRectangle({std::max((low.x - x) / tile.x, 0.0f), std::max((low.y - y) / tile.y, 0.0f)},
                            {std::min((high.x - x) / tile.x, 1.0f), std::min((high.y - y) / tile.y, 1.0f)});
        }
      }
      return;
    }
    case Kind::Sliced: {
      const Vector4 border = GetBorder();
      const Cuts x = Cut(border.x, border.z, size.x, source.pixels.x);
      const Cuts y = Cut(border.y, border.w, size.y, source.pixels.y);
      for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
          if (row == 1 && column == 1 && !centerShown_) continue;
          const Rect uv{source.uv.x + source.uv.width * x.texture[column],
                        source.uv.y + source.uv.height * y.texture[row],
                        source.uv.width * (x.texture[column + 1] - x.texture[column]),
                        source.uv.height * (y.texture[row + 1] - y.texture[row])};
          const Vector2 from{low.x + size.x * x.screen[column], low.y + size.y * y.screen[row]};
          const Vector2 to{low.x + size.x * x.screen[column + 1], low.y + size.y * y.screen[row + 1]};
          if (to.x > from.x && to.y > from.y)
            Region(from, to, uv, color, corners).AddRectangle({0, 0}, {1, 1});
        }
      }
      return;
    }
  }
}

}  // namespace engine::ui
