// Glass, decals and other scenery with a partly transparent texture.
shader Scene/Blended
queue 3000
tag RenderType Transparent
texture _MainTex white
color _Color 1 1 1 1
global color _SceneColor 1 1 1 1

pass
blend alpha
depth test
fragment
vec4 Fragment() {
  vec4 c = MainTex() * _Color;
  return vec4(c.rgb * Light() * _SceneColor.rgb, c.a);
}
