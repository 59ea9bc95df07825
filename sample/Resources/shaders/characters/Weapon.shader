shader Custom/Character/WeaponWithFlow
queue 2000
tag RenderType Opaque
keyword _GRAY
texture _MainTex white
color _Color 1 1 1 1
color _Eom 1 1 1 1
float _Brightness 1
global float _BrightForColorMask 1
float _Power 0.5        // how strong the band of light is
float _Power2 12        // how narrow
float _Speed 0.5        // surfaces a second
color _Color3 1 1 1 1   // its middle
color _Color4 1 1 1 1   // its edges

pass
fragment
#include "Lit.glsl"
#include "Flow.glsl"
vec4 Fragment() { return WithFlow(Lit()); }
