// Fences and nets. Each pixel is either opaque or invisible, depending on the alpha of the texture.
shader Scene/Cut
queue 2450
tag RenderType Opaque
texture _MainTex white
color _Color 1 1 1 1
float _Cutoff 0.5
global color _SceneColor 1 1 1 1

pass
cull none
fragment
vec4 Fragment() {
  vec4 c = MainTex() * _Color;
  if (c.a < _Cutoff) discard;
  return vec4(c.rgb * Light() * _SceneColor.rgb, 1.0);
}
