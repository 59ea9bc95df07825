// Darkens all but one widget, which players shall touch. The hole has the widget's own picture as its edge.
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
vector _BorderSourceRate  // left, right, top, bottom
vector _BorderTargetRate

pass
blend alpha
depth test
cull none
fog off
fragment
// Where a place of the widget lies in its picture, whose borders keep their size.
float Stretch(float at, float first, float last, float shownFirst, float shownLast) {
  if (at < shownFirst) return at / shownFirst * first;
  if (at > 1.0 - shownLast) return 1.0 - (1.0 - at) / shownLast * last;
  return mix(first, 1.0 - last, (at - shownFirst) / max(1.0 - shownFirst - shownLast, 0.0001));
}

float Hole() {
  if (_IsCircle > 0.5) {
    // _left and _right are the middle, _XOffset is the radius as a share of the width.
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
