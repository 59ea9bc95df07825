// Objects that burn away in the pattern of `_NoiseTex`. At `_Progress` 0 the whole object is visible, at 1
// nothing of it.
shader Scene/Dissolve
queue 2450
tag RenderType Opaque
texture _MainTex white
texture _NoiseTex grey
color _Color 1 1 1 1
color _EdgeColor 1 0.5 0.1 1
float _Progress

pass
cull none
fragment
vec4 Fragment() {
  float left = NoiseTex(uv).r * 0.98 + 0.01 - _Progress * 1.0;
  if (left < 0.0 && _Progress > 0.0) discard;
  vec4 c = MainTex() * _Color;
  float edge = _Progress > 0.0 ? 1.0 - smoothstep(0.0, 0.08, left) : 0.0;
  return vec4(mix(c.rgb * Light(), _EdgeColor.rgb, edge), 1.0);
}
