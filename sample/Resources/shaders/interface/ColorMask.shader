shader Custom/QJ/ColorMask
queue 3000
tag RenderType Transparent
texture _MainTex white
texture _ImageMask clear
color _MaskColor
float _UVPosX
float _UVPosY
float _Radius
float _RectX
float _RectY
float _CircleMode
float _RectMode
float _ImageMode
float _IsGray

pass
blend alpha
depth test
cull none
fog off
fragment
#include "Window.glsl"
vec4 Fragment() {
  vec4 c = MainTex() * color;
  c.rgb = mix(c.rgb, vec3(Grey(c.rgb)), _IsGray);
  return ThroughWindow(c, ImageMask(uv).a);
}
