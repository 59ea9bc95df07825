shader Hidden/Unlit/Transparent Masked 1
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
vec4 Fragment() { return ThroughWindow(MainTex() * color, Mask(uv).a); }
