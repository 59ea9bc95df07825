// A bar that shows a fighter's health and, beside it, the shield. Used by HpBar.
shader Interface/HealthBar
queue 3000
tag RenderType Transparent
texture _MainTex white
texture _HpTex white
texture _ShieldTex white
color _HpCol 1 1 1 1
color _ShieldCol 1 1 1 1
float _Hp
float _Shield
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
  // The position within the bar's picture, from 0 to 1. The picture is a part of an atlas.
  vec2 at = (uv - vec2(_XOffset, _YOffset)) / vec2(_WidthRate, _HeightRate);
  vec4 c = MainTex() * color;
  // If both together exceed the bar, _Shield is 1.
  float end = min(_Hp + _Shield, 1.0);
  if (at.x < _Hp) return HpTex(at) * _HpCol * vec4(1, 1, 1, c.a);
  if (at.x < end) return ShieldTex(at) * _ShieldCol * vec4(1, 1, 1, c.a);
  return c;
}
