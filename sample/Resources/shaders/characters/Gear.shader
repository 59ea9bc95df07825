// Characters' bodies and the equipment that they wear.
shader Custom/Character/CharacterGearX
queue 2000
tag RenderType Opaque
keyword _GRAY
texture _MainTex white
color _Color 1 1 1 1
color _GlowColor 0 0 0 0
color _Eom 1 1 1 1
float _Brightness 1
global float _BrightForColorMask 1

pass
fragment
#include "Lit.glsl"
#include "Flash.glsl"
vec4 Fragment() { return Flashing(Lit()); }
