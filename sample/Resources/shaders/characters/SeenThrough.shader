// Transparent characters: cloaked ones, and those that hide the player from the camera. The first pass writes
// only depth, so that surfaces inside the character stay hidden. Queue 3100 comes after the effects, so that
// effects behind the character stay visible.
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
