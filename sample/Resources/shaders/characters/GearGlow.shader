// Like Gear.shader, but with a glow around the object, in the colour `_GlowColor`.
shader GlowShader/CharacterGearX
queue 2000
tag RenderType Glow
keyword _GRAY
texture _MainTex white
color _Color 1 1 1 1
color _Eom 1 1 1 1
float _Brightness 1
global float _BrightForColorMask 1
texture _GlowTex white
color _GlowColor 0.5 0.5 0.5 1

pass
fragment
#include "Lit.glsl"
vec4 Fragment() { return Lit(); }
