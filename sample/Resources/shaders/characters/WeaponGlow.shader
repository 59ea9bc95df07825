shader GlowShader/WeaponWithFlow
queue 2000
tag RenderType Glow
texture _MainTex white
color _Color 1 1 1 1
global float _BrightForColorMask 1
color _FlowColor 1 1 1 0.5
float _FlowSpeed 0.5
texture _GlowTex white
color _GlowColor 0.5 0.5 0.5 1

pass
fragment
#include "Lit.glsl"
#include "Flow.glsl"
vec4 Fragment() { return WithFlow(Lit()); }
