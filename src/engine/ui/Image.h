// A widget that shows a picture: stretched, with borders that keep their size, repeated, or only a part of
// it, as for a progress or cooldown display.
#pragma once

#include "engine/ui/Widget.h"

namespace engine::ui {

class Image : public Widget {
 public:
  enum class Kind : int32_t { Simple, Sliced, Tiled, Filled };
  enum class FillDirection : int32_t { Horizontal, Vertical, Radial90, Radial180, Radial360 };
  static void Describe(TypeBuilder<Image>& type);

  Kind GetKind() const { return kind_; }
  void SetKind(Kind kind) { Change(kind_, kind); }
  // For Kind::Filled: how much of the picture shows, from 0 to 1. Depending on the fill direction, the shown
  // part grows from the left, from the bottom, or clockwise.
  float GetFillAmount() const { return fillAmount_; }
  void SetFillAmount(float amount) { Change(fillAmount_, amount > 0 ? Clamp01(amount) : 0); }
  FillDirection GetFillDirection() const { return fillDirection_; }
  void SetFillDirection(FillDirection direction) { Change(fillDirection_, direction); }
  bool IsFillInverted() const { return fillInverted_; }
  void SetFillInverted(bool inverted) { Change(fillInverted_, inverted); }
  // For Kind::Sliced: whether the part between the borders is drawn.
  bool IsCenterShown() const { return centerShown_; }
  void SetCenterShown(bool shown) { Change(centerShown_, shown); }
  // For Kind::Sliced: sizes of the left, bottom, right and top border in pixels.
  virtual Vector4 GetBorder() const = 0;
  // The part of the widget's rectangle that the picture covers, in fractions from the bottom left. Tiles keep
  // their places and are cut. Ignored for Kind::Filled.
  Rect GetCoveredPart() const { return coveredPart_; }
  void SetCoveredPart(Rect part) { Change(coveredPart_, part); }

  void Fill(std::vector<QuadBatch::Corner>& corners) final;

 protected:
  // The part of the texture that holds the picture.
  struct Source {
    Rect uv;          // in texture coordinates, from the bottom left
    Vector2 pixels;   // the picture's size
    Vector4 padding;  // empty pixels around the picture that the texture leaves out: left, bottom, right, top
  };
  // Nothing is drawn when `pixels` is zero.
  virtual Source GetSource() const = 0;

  template <class T>
  void Change(T& field, T value) {
    if (field == value) return;
    field = std::move(value);
    MarkChanged();
  }

 private:
  Kind kind_ = Kind::Simple;
  FillDirection fillDirection_ = FillDirection::Radial360;
  float fillAmount_ = 1;
  bool fillInverted_ = false;
  bool centerShown_ = true;
  Rect coveredPart_{0, 0, 1, 1};
};
void DescribeType(TypeBuilder<Image::Kind>& type);
void DescribeType(TypeBuilder<Image::FillDirection>& type);

}  // namespace engine::ui
