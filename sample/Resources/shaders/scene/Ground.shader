shader Scene/Ground
queue 2000
tag RenderType Opaque
texture _MainTex white
color _Color 1 1 1 1
global color _GroundColor 1 1 1 1

pass
fragment
vec4 Fragment() {
  vec4 c = MainTex() * _Color;
  return vec4(c.rgb * Light() * _GroundColor.rgb, c.a);
}
