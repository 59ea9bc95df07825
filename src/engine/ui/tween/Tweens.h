// The tween classes. They change an object's position, rotation or scale, or the look or size of its widget
// or panel:
//
//   TweenAlpha::Begin(object, 0.3f, 0).SetOnFinished(...);   // fades out in 0.3 seconds
#pragma once

#include "engine/ui/Widget.h"
#include "engine/ui/tween/Tweener.h"

namespace engine::ui {

template <class Self, class V>
class ValueTween : public Tweener {
 public:
  V from{};
  V to{};
  // Starts a tween from the current value.
  static Self& Begin(SceneObject& object, float duration, V to) {
    Self& tween = Prepare<Self>(object, duration);
    tween.from = tween.GetValue();
    tween.to = to;
    return tween;
  }

 protected:
  static void DescribeValues(TypeBuilder<Self>& type) {
    type.template Fields<&Self::from, &Self::to>();
    type.template Properties<&Self::from, &Self::to>();
    type.Property("value", &Self::GetValue, &Self::SetValue);
  }
  // Interpolates between `a` and `b`; exact at both ends.
  static float Mix(float a, float b, float part) { return a * (1 - part) + b * part; }
  static Vector3 Mix(Vector3 a, Vector3 b, float part) { return a * (1 - part) + b * part; }
};

// Moves its object.
class TweenPosition final : public ValueTween<TweenPosition, Vector3> {
 public:
  static void Describe(TypeBuilder<TweenPosition>& type);
  Vector3 GetValue() const;
  void SetValue(Vector3 position);

 private:
  void Apply(float part) override { SetValue(Mix(from, to, part)); }
};

// Changes each Euler angle by itself, in degrees, so that full turns are possible.
class TweenRotation final : public ValueTween<TweenRotation, Vector3> {
 public:
  static void Describe(TypeBuilder<TweenRotation>& type);
  Vector3 GetValue() const;
  void SetValue(Vector3 degrees);

 private:
  void Apply(float part) override { SetValue(Mix(from, to, part)); }
};

// Changes its object's size.
class TweenScale final : public ValueTween<TweenScale, Vector3> {
 public:
  static void Describe(TypeBuilder<TweenScale>& type);
  TweenScale() { from = to = Vector3::One(); }
  Vector3 GetValue() const;
  void SetValue(Vector3 scale);

 private:
  void Apply(float part) override { SetValue(Mix(from, to, part)); }
};

// Changes the alpha of the panel on the object, else of its widget, else of the first widget below.
class TweenAlpha final : public ValueTween<TweenAlpha, float> {
 public:
  static void Describe(TypeBuilder<TweenAlpha>& type);
  TweenAlpha() { from = to = 1; }
  float GetValue() const;
  void SetValue(float alpha);
  // Whether the tween is running and changes the alpha of `widget` itself, not of a panel above it.
  bool IsFading(const Widget& widget) const;

 private:
  void Apply(float part) override { SetValue(Mix(from, to, part)); }
};

// Changes its widget's colour.
class TweenColor final : public ValueTween<TweenColor, Color> {
 public:
  static void Describe(TypeBuilder<TweenColor>& type);
  Color GetValue() const;
  void SetValue(Color color);
  // For a tween that a control has just begun: until it ends, a colour or an alpha that somebody else gives
  // the widget stays. A colour also ends the tween.
  void Yield() {
    applied_ = GetValue();
    lostAlpha_ = false;
  }
  // The widget's colour after the last step of a tween that yields; nothing for other tweens.
  std::optional<Color> GetApplied() const { return applied_; }
  // Whether somebody else has set the widget's alpha since `Yield`. `GetApplied` has that alpha, too.
  bool HasLostAlpha() const { return lostAlpha_; }

  void OnDisabled() override { applied_.reset(); }

 private:
  void Apply(float part) override;
  std::optional<Color> applied_;
  bool lostAlpha_ = false;
};

// Changes its widget's width.
class TweenWidth final : public ValueTween<TweenWidth, int32_t> {
 public:
  static void Describe(TypeBuilder<TweenWidth>& type);
  TweenWidth() { from = to = 100; }
  int32_t GetValue() const;
  void SetValue(int32_t width);

 private:
  void Apply(float part) override;
};

// Changes its widget's height.
class TweenHeight final : public ValueTween<TweenHeight, int32_t> {
 public:
  static void Describe(TypeBuilder<TweenHeight>& type);
  TweenHeight() { from = to = 100; }
  int32_t GetValue() const;
  void SetValue(int32_t height);

 private:
  void Apply(float part) override;
};

}  // namespace engine::ui
