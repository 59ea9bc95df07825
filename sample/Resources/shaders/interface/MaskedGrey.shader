shader Hidden/Unlit/Transparent Colored Gray 1
queue 3000
tag RenderType Transparent
texture _MainTex white
texture _Mask clear
color _MaskColor
float _UVPosX
float _UVPosY
float _Radius
float _RectX
float _RectY
float _CircleMode
float _RectMode
float _ImageMode

pass
blend alpha
depth test
cull none
fog off
fragment
#include "Window.glsl"
vec4 Fragment() {
  vec4 c = MainTex() * color;
  return ThroughWindow(vec4(vec3(Grey(c.rgb)), c.a), Mask(uv).a);
}
