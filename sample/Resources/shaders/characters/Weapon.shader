shader Custom/Character/WeaponWithFlow
queue 2000
tag RenderType Opaque
texture _MainTex white
color _Color 1 1 1 1
global float _BrightForColorMask 1
color _FlowColor 1 1 1 0.5
float _FlowSpeed 0.5

pass
fragment
#include "Lit.glsl"
#include "Flow.glsl"
vec4 Fragment() { return WithFlow(Lit()); }
