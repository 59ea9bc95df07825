// Characters that hide or stand in the way. The depth comes first, so that inner faces don't
// show; effects come before, so that those behind show through.
shader Custom/OcclusionTransparentCharacter
queue 3100
tag RenderType Transparent
keyword _GRAY
texture _MainTex white
color _Color 1 1 1 1
color _Eom 1 1 1 1
float _Brightness 1
global float _BrightForColorMask 1

pass
color off
fragment
vec4 Fragment() { return vec4(0.0); }

pass
blend alpha
depth test
fragment
#include "Lit.glsl"
vec4 Fragment() { return Lit(); }
