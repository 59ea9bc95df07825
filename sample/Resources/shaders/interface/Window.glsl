// Returns `picture` inside a window around (_UVPosX, _UVPosY), and `_MaskColor` outside. The three modes set
// the window's shape; without any of them, everything is inside.
vec4 ThroughWindow(vec4 picture, float mask) {
  vec2 away = abs(uv - vec2(_UVPosX, _UVPosY));
  float inside = 1.0;
  if (_CircleMode > 0.5) inside = step(length(away), _Radius);
  if (_RectMode > 0.5) inside *= step(away.x, _RectX) * step(away.y, _RectY);
  if (_ImageMode > 0.5) inside *= mask;
  return mix(_MaskColor * vec4(1.0, 1.0, 1.0, color.a), picture, inside);
}
