// A widget that can be drawn grey, and that a band of light can pass over. Used by UIEffect.
shader Interface/Sweep
queue 3000
tag RenderType Transparent
texture _MainTex white
float _IsGray
float _IsFLow
float _SpeedX
float _SpeedY
float _TimeStart
float _WidthRate
float _HeightRate
float _XOffset
float _YOffset

pass
blend alpha
depth test
cull none
fog off
fragment
vec4 Fragment() {
  vec4 c = MainTex() * color;
  if (_IsGray > 0.5) c.rgb = vec3(Grey(c.rgb));
  if (_IsFLow < 0.5) return c;
  vec2 at = (uv - vec2(_XOffset, _YOffset)) / vec2(_WidthRate, _HeightRate);
  // `way.x + way.y` grows by 1 each time the light crosses the widget. At the start and the end of a
  // crossing, the light is outside the widget.
  vec2 way = (sceneTime - _TimeStart) * abs(vec2(_SpeedX, _SpeedY));
  float far = abs(at.x + 0.3 * at.y - 1.7 * fract(way.x + way.y) + 0.2);
  return c + vec4(vec3(0.45 * c.a * smoothstep(0.16, 0.0, far)), 0);
}
