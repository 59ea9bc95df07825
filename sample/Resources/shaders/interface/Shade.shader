// Covers a camera's whole view with a colour, for example while the view fades in.
shader Interface/Shade
queue 4000
tag RenderType Transparent
texture _MainTex white
color _Color 0 0 0 1
float _Alpha

pass
blend alpha
depth none
cull none
fog off
fragment
vec4 Fragment() {
  vec4 c = MainTex() * _Color;
  return vec4(c.rgb, c.a * _Alpha);
}
