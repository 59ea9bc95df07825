// An icon, covered by a moving liquid up to the height `_Hight`. Used by UISkillEffect.
shader Interface/Bubble
queue 3000
tag RenderType Transparent
texture _MainTex white
texture _BubbleTex white
float _IsLiquid
float _Hight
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
  if (_IsLiquid < 0.5) return c;
  vec2 at = (uv - vec2(_XOffset, _YOffset)) / vec2(_WidthRate, _HeightRate);
  float surface = _Hight + 0.02 * sin(at.x * 12.0 + time * 3.0);
  if (at.y > surface) return c;
  vec4 liquid = BubbleTex(at + vec2(0, -0.2 * time));
  return vec4(mix(c.rgb, liquid.rgb, 0.6 * liquid.a), c.a);
}
