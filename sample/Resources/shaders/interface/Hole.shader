// Darkens the screen except for a hole over the one widget that players are meant to touch. The hole is a
// circle, a rectangle or has the shape of the widget's picture.
shader Interface/Hole
queue 3000
tag RenderType Transparent
texture _MainTex white
texture _ImageMask clear
float _HaveImageMask
float _IsCircle
float _IsSprite
float _IsSimpleOrFilledType
float _left
float _right
float _top
float _bottom
float _WidthRate
float _HeightRate
float _XOffset
float _YOffset
vector _BorderSourceRate  // the picture's borders, as fractions of its size: left, right, top, bottom
vector _BorderTargetRate

pass
blend alpha
depth test
cull none
fog off
fragment
// Converts a position in the widget to one in its picture, both from 0 to 1. Borders of the picture aren't
// stretched: they are `first` and `last` wide in the picture, `shownFirst` and `shownLast` in the widget.
float Stretch(float at, float first, float last, float shownFirst, float shownLast) {
  if (at < shownFirst) return at / shownFirst * first;
  if (at > 1.0 - shownLast) return 1.0 - (1.0 - at) / shownLast * last;
  return mix(first, 1.0 - last, (at - shownFirst) / max(1.0 - shownFirst - shownLast, 0.0001));
}

float Hole() {
  if (_IsCircle > 0.5) {
    // For a circle, (_left, _right) is the centre, and _XOffset is the radius as a fraction of the dark
    // area's width.
    vec2 size = 1.0 / vec2(dFdx(uv.x), dFdy(uv.y));
    vec2 away = (uv - vec2(_left, _right)) * vec2(1.0, abs(size.y / size.x));
    return step(length(away), _XOffset);
  }
  vec2 at = (uv - vec2(_left, _top)) / max(vec2(_right - _left, _bottom - _top), vec2(0.0001));
  if (at.x < 0.0 || at.y < 0.0 || at.x > 1.0 || at.y > 1.0) return 0.0;
  if (_HaveImageMask < 0.5) return 1.0;
  if (_IsSimpleOrFilledType < 0.5) {
    at = vec2(Stretch(at.x, _BorderSourceRate.x, _BorderSourceRate.y, _BorderTargetRate.x, _BorderTargetRate.y),
              Stretch(at.y, _BorderSourceRate.w, _BorderSourceRate.z, _BorderTargetRate.w, _BorderTargetRate.z));
  }
  if (_IsSprite > 0.5) at = at * vec2(_WidthRate, _HeightRate) + vec2(_XOffset, _YOffset);
  return ImageMask(at).a;
}

vec4 Fragment() {
  vec4 c = MainTex() * color;
  return vec4(c.rgb, c.a * (1.0 - Hole()));
}
